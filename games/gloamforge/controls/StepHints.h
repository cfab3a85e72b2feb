#pragma once

#include <optional>
#include <string_view>

#include "base/Pace.h"
#include "games/gloamforge/controls/PlayerView.h"

namespace Zuvo::Platform
{
class ZuvoInput;
}

namespace Zuvo::Games::Gloamforge
{

/// What keeps a player from a step.
struct StepHint
{
    std::string_view Text;               ///< Its key; empty for nothing.
    std::optional<Logic::Cell> Block;    ///< The one that has to go.
};

/// Notices whoever jumps in a low tunnel, or under a tree's crown, and gets nowhere; or pushes on against a step.
class StepHints
{
public:
    /// They stand in a pit that nobody can jump out of before one block of its wall is dug away.
    bool IsInLowPit = false;

    /// In each frame. `isBusy`: the player digs or builds, and is told nothing.
    StepHint Look(const PlayerView& view, const Platform::ZuvoInput& input, bool isBusy);

private:
    /// Straight ahead for a while, and on the spot.
    bool PushesInVain(const PlayerView& view, const Platform::ZuvoInput& input, double now);

    Logic::Cell _tookOff;
    Vec3 _pushedFrom{0.0f};
    Pace _inVain{0.8}, _sameAgain{8.0};
    std::string_view _told;
};

}
