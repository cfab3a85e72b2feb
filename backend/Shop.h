#pragma once

#include <functional>
#include <set>

#include "backend/Core.h"

namespace Zuvo::Backend
{

/// What coins buy.
namespace Shop
{

std::set<std::string> Owned(Database& db, const std::string& user);
/// Buys once per `requestId`: a repeat gets the first answer again, marked as a duplicate. Refusals are not remembered.
JsonObject Once(Call& call, const std::function<JsonObject()>& buy);

JsonObject Page(Call& call);
JsonObject Buy(Call& call);

}

}
