#pragma once

#include <string>

#include "backend/Core.h"

namespace Zuvo::Backend
{

/// Conversations of two, of a party, of a clan, and the talk of a match.
namespace Chat
{

std::string Create(Database& db, std::string_view kind);
void Join(Database& db, const std::string& conversation, const std::string& user);
void Leave(Database& db, const std::string& conversation, const std::string& user);
void Delete(Database& db, const std::string& conversation);

JsonObject Conversations(Call& call);
JsonObject Messages(Call& call);
JsonObject SessionMessages(Call& call);
JsonObject OpenDirect(Call& call);

// Also requests of the realtime channel, their data as the body
JsonObject Send(Call& call);
JsonObject Acknowledge(Call& call);

}

}
