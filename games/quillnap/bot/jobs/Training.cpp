#include "games/quillnap/bot/jobs/Training.h"

#include "games/quillnap/bot/EggBotBrain.h"
#include "games/quillnap/logic/map/Plots.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr double Stint = 240.0, Break = 60.0, AtLeast = 5.0;
constexpr int LastEarlyGate = 5;               ///< Up to here trails and treadmills are never all bought.
constexpr float PadHold = 6.3f;                ///< Depth in its farm where it runs.
constexpr float PadFront = 3.2f;               ///< Nearer to the belt's end it runs straight in.

}

std::optional<int> Training::NextGate() const
{
    const int next = Gates::OpenTo(_view.SpeedStat) + 1;
    return next < ValleyLayout::BiomeCount && !ValleyLayout::Biomes[next].OpensByTrail() ? std::optional(next) : std::nullopt;
}

double Training::SecondsToNextGate() const
{
    const auto next = NextGate();
    const double gain = Economy::SpeedGain(_view.Farm.Treadmill, _view.Farm.Trails, _view.Farm.Rebirths);
    return next && gain > 0.0 ? (ValleyLayout::GateOf(*next) - _view.SpeedStat) / gain : std::numeric_limits<double>::infinity();
}

bool Training::StintAhead() const
{
    const auto next = NextGate();
    if (!next || *next <= LastEarlyGate || _view.Farm.Treadmill < 1)
        return false;
    const int need = *next > 7 ? 12 : 10;
    return _view.Farm.Treadmill >= need && Economy::NextTrail(_view.Farm.Trails) >= need;
}

bool Training::TrainNow()
{
    if (_view.Farm.Treadmill < 1)
        return false;
    if (IsGateNear())
    {
        _rush = true;
        _self.Set(Job::Train, "the next gate is near");
        return true;
    }
    // A raid may take longer than the break.
    if (_self.Clock < _breakUntil || _self.Is(Job::Raid) || !StintAhead())
        return false;
    // What calls it away doesn't begin the stint anew, or a bot with busy neighbours would never come to its break.
    if (!_stintFrom)
        _stintFrom = _self.Clock;
    if (_self.Clock - *_stintFrom < Stint)
    {
        _rush = true;
        _self.Set(Job::Train, "past the crater only training opens the next gate");
        return true;
    }
    _rush = false;
    _stintFrom.reset();
    _breakUntil = _self.Clock + Break;
    return false;
}

void Training::TrainOrWait(std::string_view why)
{
    _rush = false;
    _self.Set(_view.Farm.Treadmill > 0 ? Job::Train : Job::Wait, std::string(why));
}

bool Training::HasJustBegun() const
{
    return _self.Is(Job::Train) && !_rush && _self.Age() < AtLeast;
}

void Training::TrainAct()
{
    const PlotSpec& home = _view.Home();
    const double passed = _self.Clock - std::exchange(_lastStep, _self.Clock);
    if (_view.Farm.Treadmill < 1 || _view.Position.y > EggAgent::FeetOnGround || Treadmill::PadAt(_view.Position) != _view.Plot)
    {
        if (!_self.Walk(home.Local(PadHold, PlotSpec::PadX), 0.6f) && _self.Nav.Blocked())
            _self.Nav.Clear();
        return;
    }
    const PlotPoint at = home.ToLocal(_view.Position);
    const float back = at.Depth < PadFront ? 0.0f : std::clamp((PlotSpec::PadX - at.X) * 0.35f, -0.35f, 0.35f);
    _self.Head(Normalize(home.Inward + home.Across * back));
    _self.Tally.TrainedSeconds += std::min(passed, 1.0);
}

// A biome that the next rebirth needs

std::optional<int> Training::ScoutsBiome() const
{
    const FarmNet& farm = _view.Farm;
    const int need = Economy::RebirthNeedsBiome(farm.Rebirths);
    const bool wants = _self.Options.AimRebirth && farm.Rebirths < Economy::MaxRebirths && farm.BestBiome < need && _view.BiomeOpen(need);
    return wants ? std::optional(need) : std::nullopt;
}

bool Training::ScoutNow()
{
    if (!ScoutStill())
        return false;
    _self.Set(Job::Scout, "the next rebirth needs a farther biome");
    return true;
}

void Training::ScoutAct()
{
    const auto biome = ScoutsBiome();
    if (!biome || _self.Walk({0.0f, 0.0f, ValleyLayout::Biomes[*biome].Near + 6.0f}, 3.0f) || _self.Nav.Blocked())
        _self.Finish(Job::Scout, "scouted");
}

}
