#include "games/parkour/hud/FallTips.h"

#include "games/parkour/session/RunnerAgent.h"

namespace Zuvo::Games::Parkour
{

namespace
{

constexpr float FallDepth = 3.0f;    // metres below the last footing: deeper than a jump down along the way
constexpr int RemindEvery = 6;       // falls

/// Falls. Practice gets one past the rest, but never over a gap that is too wide for a jump without a run, and nobody guesses that a
/// jump waits for decks that slide or blink.
int TipAfter(Hurdle hurdle)
{
    return hurdle == Hurdle::LongGap || hurdle == Hurdle::Mover || hurdle == Hurdle::BlinkerRow ? 1 : 3;
}

}

void FallTips::Follow(const RunnerAgent& runner)
{
    const Vec3 at = runner.Owner().Position();
    if (runner.Motor()->IsGrounded())
        _stood = {at, runner.Motor()->RenderTime()};
    else if (_stood && at.y < _stood->At.y - FallDepth)
        _leftFrom = _stood;
}

std::optional<Hurdle> FallTips::Fell(int checkpoint, const CourseLayout& course, const Surfaces& surfaces)
{
    const std::optional<Footing> from = std::exchange(_leftFrom, {});
    const int surface = from ? surfaces.SurfaceAt(from->At, from->Time) : -1;
    if (surface < 0)
        return {};
    const Hurdle hurdle = HurdleAt(course, surfaces, surface, from->At, course.GoalAfter(checkpoint));
    const int sinceTip = ++_falls[{checkpoint, hurdle}] - TipAfter(hurdle);
    return sinceTip >= 0 && sinceTip % RemindEvery == 0 ? std::optional(hurdle) : std::nullopt;
}

}
