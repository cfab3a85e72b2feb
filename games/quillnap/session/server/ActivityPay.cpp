#include "games/quillnap/session/server/ActivityPay.h"

#include <fmt/format.h>

#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/session/server/EggRoom.h"
#include "platform/core/Log.h"
#include "platform/net/server/BackendWorkerClient.h"
#include "platform/net/server/Retry.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr double LongestActivity = 86400.0;    ///< Seconds that the backend accepts.
constexpr int CallTries = 3;
constexpr double PayRetryAfter = 35.0;         ///< Seconds: two biomes are paid no sooner after each other.
constexpr int PayRetries = 3;
constexpr int UnpaidPerPlayer = 5;

}

void ActivityPay::Pay(const std::string& userId, std::string_view kind, double seconds)
{
    Report({userId, std::string(kind), seconds, 0});
}

void ActivityPay::Report(Activity activity)
{
    const auto guest = _room.Guests.find(activity.UserId);
    if (!_room.Runner.Backend || guest == _room.Guests.end() || guest->second.Identity->IsBot)
        return;
    if (activity.Seq == 0)
        activity.Seq = ++_activitySeq[activity.UserId];
    activity.Seconds = std::clamp(activity.Seconds, 0.0, LongestActivity);
    Start(Ask(_room.Runner, _room.Assignment.SessionId, std::move(activity)));
}

Task<> ActivityPay::Ask(Ref<EggRunner> runner, std::string sessionId, Activity activity)
{
    ActivityPaid paid;
    try
    {
        BackendWorkerClient& backend = *runner->Backend;
        const auto call = [&] { return backend.Activity(sessionId, activity.UserId, activity.Kind, activity.Seconds, activity.Seq); };
        ActivityPaid reply = co_await RetrySome(call, "[quillnap] activity report", CallTries);
        paid = std::move(reply);
    }
    catch (const std::exception& failure)
    {
        const auto* refusal = dynamic_cast<const ApiException*>(&failure);
        Log::Warn(fmt::format("[quillnap] activity {} of {} not paid ({}).", activity.Kind, Log::Short(activity.UserId),
                              refusal ? refusal->Code : failure.what()));
        co_return;
    }
    if (!runner || !runner->Room())
        co_return;
    EggRoom& room = *runner->Room();
    ActivityPay& pay = room.Payments;
    if (paid.Granted)
    {
        const int coins = paid.Coins.value_or(0);
        ++pay.PaidReports;
        pay.PaidCoins += coins;
        room.Tell(activity.UserId, paid.Capped.value_or(false) ? EggMessage::Capped : EggMessage::Paid, coins);
        co_return;
    }
    const std::string& reason = paid.Reason;
    const bool tooSoon = reason == "cooldown" || reason == "too_fast";
    if (activity.Kind == "biome" && tooSoon && activity.Tries < PayRetries && pay.PayLater(activity))
        co_return;
    room.Tell(activity.UserId, reason == "cooldown" ? EggMessage::Cooldown : EggMessage::NotPaid);
}

bool ActivityPay::PayLater(Activity activity)
{
    const double now = _room.Runner.InWorld().Time();
    double due = now + PayRetryAfter;
    int waiting = 0;
    for (const Unpaid& other : _unpaid)
        if (other.What.UserId == activity.UserId)
        {
            due = std::max(due, other.DueAt + PayRetryAfter);
            ++waiting;
        }
    if (waiting >= UnpaidPerPlayer)
        return false;
    ++activity.Tries;
    Log::Info(fmt::format("[quillnap] activity {} of {} asked again in {:.0f} s (try {}).", activity.Kind, Log::Short(activity.UserId), due - now,
                          activity.Tries + 1));
    _unpaid.push_back({std::move(activity), due});
    return true;
}

void ActivityPay::RetryPayments()
{
    const double now = _room.Runner.InWorld().Time();
    for (size_t i = _unpaid.size(); i-- > 0;)
    {
        const SimPlayer* p = now >= _unpaid[i].DueAt ? _room.Sim.Find(_unpaid[i].What.UserId) : nullptr;
        if (!p || p->Away)
            continue;
        Activity activity = std::move(_unpaid[i].What);
        _unpaid.erase(_unpaid.begin() + static_cast<std::ptrdiff_t>(i));
        activity.Seconds = _room.SecondsHere(activity.UserId);
        Report(std::move(activity));
    }
}

void ActivityPay::Forget(std::string_view userId)
{
    std::erase_if(_unpaid, [userId](const Unpaid& entry) { return entry.What.UserId == userId; });
}

}
