#pragma once

#include <set>

#include "games/quillnap/hud/HudMoment.h"

namespace Zuvo::Games::Quillnap
{

/// Tells the player what is worth doing next: a tip on arrival, what a closed gate asks for and when it opens, and what begins in
/// half a minute.
class HudHints
{
public:
    void Refresh(const HudMoment& m);
    /// The player has a body now: tips follow.
    void PlayerCame();

private:
    void GateHint(const HudMoment& m);
    void Training(const HudMoment& m);
    void FirstSteps(const HudMoment& m);
    void Tips(const HudMoment& m);
    void Keys(const HudMoment& m);
    /// Everybody starts on a farm of their own.
    void FriendsFarms(const HudMoment& m);

    double _gateHintAt = 0.0, _goalAt = 0.0;
    int _openTo = -1;    ///< The farthest open biome when last seen.
    bool _isTraining = false;
    std::optional<double> _cameAt;
    bool _isTipTold = false, _areKeysTold = false, _isBoostTold = false, _isTreadmillTold = false;
    std::set<std::string> _friendsTold;
    int _bloomWarned = -1, _butterfliesWarned = -1, _pumpkinsWarned = -1;    ///< Which one, counted from the room's beginning.
};

}
