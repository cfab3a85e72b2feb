#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Task.h"
#include "engine/world/Ref.h"

namespace Zuvo::Games::Quillnap
{

class EggRoom;
class EggRunner;

/// Some moments of play earn coins of the app. The backend decides on them: the room reports what somebody has done, and tells
/// them what it was worth.
class ActivityPay
{
public:
    explicit ActivityPay(EggRoom& room) : _room(room) {}

    /// `seconds`: how long it took.
    void Pay(const std::string& userId, std::string_view kind, double seconds);
    /// Each step: a biome that was reached too soon after the last counts later.
    void RetryPayments();
    /// A player who has left isn't paid any more.
    void Forget(std::string_view userId);

    int PaidReports = 0, PaidCoins = 0;

private:
    struct Activity
    {
        std::string UserId;
        std::string Kind;
        double Seconds;
        int Seq;          ///< Counted for each user, so that the backend pays each activity once.
        int Tries = 0;    ///< How often it was refused.
    };
    struct Unpaid
    {
        Activity What;
        double DueAt;    ///< World time.
    };

    void Report(Activity activity);
    static Task<> Ask(Ref<EggRunner> runner, std::string sessionId, Activity activity);
    bool PayLater(Activity activity);

    EggRoom& _room;
    std::map<std::string, int, std::less<>> _activitySeq;
    std::vector<Unpaid> _unpaid;
};

}
