#pragma once

#include <optional>
#include <string>
#include <vector>

#include "games/quillnap/session/EggRequests.h"

namespace Zuvo::Games::Quillnap::Logic
{
enum class ActionResult : uint8_t;
struct SimPlayer;
}

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

class EggRoom;
struct Guest;

/// What a player could take at this moment, and since when without a break.
struct Reach
{
    struct Target
    {
        int Key;
        double Since;
    };
    std::vector<Target> Targets;

    /// The one thing that the player holds the button for.
    struct Hold
    {
        EggInteract Kind;
        int Arg;
        double Until;    ///< Then it has failed.
    };
    std::optional<Hold> Pending;
};

/// Taking an egg needs a moment beside it. The phone shows that moment as a ring that fills; the server measures it by where the
/// player has stood, so a request may come early and then waits here.
class Holds
{
public:
    static constexpr float DwellShare = 0.75f;    ///< The share of a hold that is enough: the rest was lost on the way.
    static constexpr double HoldGrace = 1.5;      ///< Seconds beyond the hold that a request may wait.

    explicit Holds(EggRoom& room) : _room(room) {}

    /// Ok when it was held long enough and may be done now; none when the player has to stay a little. `Arg` as the request has it.
    std::optional<ActionResult> Check(SimPlayer& p, EggInteract kind, int arg, double now);
    /// After each step: what is in reach, and who has held out.
    void UpdateDwell(double now);

    /// Does what was held for.
    ActionResult Perform(SimPlayer& p, EggInteract kind, int arg);

private:
    /// The first reason against it wherever the player stands, or Ok.
    ActionResult Before(const SimPlayer& p, EggInteract kind, int arg, double now) const;
    bool HeldLongEnough(const Reach& reach, EggInteract kind, int arg, double now) const;
    void FindInReach(const SimPlayer& p, double now);
    void Settle(Guest& guest, SimPlayer& p, double now);

    EggRoom& _room;
    std::vector<int> _inReach;    ///< What the player looked at has in reach.
};

}
