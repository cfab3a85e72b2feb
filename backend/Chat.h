#pragma once

#include <string>

#include "backend/Core.h"
#include "platform/records/ChatRecords.h"

namespace Zuvo::Backend
{

/// Conversations of two, of a party, of a clan, and the talk of a match.
namespace Chat
{

std::string Create(Database& db, std::string_view kind);
void Join(Database& db, const std::string& conversation, const std::string& user);
void Leave(Database& db, const std::string& conversation, const std::string& user);
void Delete(Database& db, const std::string& conversation);

ConversationsResponse Conversations(Call& call);
ChatHistory Messages(Call& call);
ChatHistory SessionMessages(Call& call);
ConversationOpened OpenDirect(Call& call);

// Also requests of the realtime channel, their data as the body
ChatSendResult Send(Call& call);
JsonObject Acknowledge(Call& call);

}

}
