#pragma once

#include "games/quillnap/bot/jobs/JobFamily.h"

namespace Zuvo::Games::Quillnap
{

/// The race on mounts: to the gate in time, through ten rings by way of the nitro pads. Pool bots let people in first.
class Racing final : public JobFamily
{
public:
    explicit Racing(EggBotBrain& brain) : JobFamily(brain) {}

    bool RaceNow();
    void RaceAct();
    void OnJoin(ActionResult result);
    /// A test wants to see a race, and the bot could ride in one at any moment.
    bool TestDue();

private:
    static Vec3 Stand();
    /// The boost pad on the way to a ring, or -1.
    static int PadOfLeg(int leg);
    void Join();
    void Run(const RacerNet& racer);
    bool RingIn(int ring);
    bool LetsPeopleIn(int ring);

    int _race = -1, _counted = -1;           ///< Numbers of races.
    int _ring = -1;
    std::optional<double> _inRingSince;      ///< And it hasn't counted yet.
    double _notBefore = 0.0;
    bool _saidTooSlow = false;
};

}
