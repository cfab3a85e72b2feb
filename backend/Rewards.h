#pragma once

#include "backend/Core.h"
#include "platform/records/WorkerRecords.h"

namespace Zuvo::Backend
{

/// What playing brings: coins, experience, gems, records.
namespace Rewards
{

/// Takes a match's result once and pays everybody for it.
ResultStored Settle(Call& call, const std::string& session);
/// Pays a task that was done during play.
ActivityPaid PayActivity(Call& call, const std::string& session);
}

}
