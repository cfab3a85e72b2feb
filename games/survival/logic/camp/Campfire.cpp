#include "games/survival/logic/camp/Campfire.h"

#include <algorithm>
#include <cmath>

#include "base/Math.h"
#include "games/survival/logic/items/ItemRules.h"

namespace Zuvo::Games::Survival::Logic
{

namespace
{

constexpr FireLevelSpec Levels[Campfire::MaxLevel] = {
    // level, bar, light, fog wall, barricades, burning, logs
    {1, 6, 14, 69, 150, 1, 1},
    {2, 14, 16, 95, 180, 0.85f, 1},
    {3, 50, 18, 121, 210, 0.7225f, 0.5f},
    {4, 100, 20, 147, 240, 0.614f, 0.5f},
    {5, 250, 22, 173, 280, 0.522f, 0.25f},
    {6, 250, 24, 210, 320, 0.444f, 0.25f},
};

}

Campfire::Campfire(const SurvivalConfig& config) : _config(config) { Restore(1, config.FireStartFill); }

const FireLevelSpec& Campfire::Spec(int level) { return Levels[std::clamp(level, 1, MaxLevel) - 1]; }

float Campfire::Fill() const { return Bar() <= 0 ? 0.0f : std::min(1.0f, Fuel / Bar()); }

void Campfire::SetTeam(int survivors)
{
    const float scale = ScaleFor(survivors);
    if (std::abs(scale - TeamScale) < 0.001f)
        return;
    const float fill = Fill();
    TeamScale = scale;
    Fuel = fill * Bar();
}

void Campfire::Restore(int level, float fill)
{
    Level = std::clamp(level, 1, MaxLevel);
    Fuel = Bar() * Clamp01(fill);
    _warned = Fill() <= LowFraction;
}

float Campfire::RateIn(DayPhase phase, float gust) const
{
    if (phase == DayPhase::Briefing || phase == DayPhase::Finished)
        return 0.0f;
    const float rate = phase == DayPhase::Day ? _config.FireBurnDayPerSecond : _config.FireBurnNightPerSecond;
    return rate * Spec(Level).BurnFactor * gust * std::max(1.0f, WeatherFactor);
}

FireTick Campfire::Tick(const ClockReading& clock, float dt)
{
    if (dt <= 0 || !Lit() || clock.Phase == DayPhase::Briefing || clock.Phase == DayPhase::Finished)
        return FireTick::None;
    if (clock.Phase == DayPhase::Day || clock.Cycle != _gustCycle)
        _gustFactor = 1;
    Fuel = std::max(0.0f, Fuel - RateIn(clock.Phase, _gustFactor) * dt);
    if (!Lit())
        return FireTick::WentOut;
    if (_warned || Fill() > LowFraction || LastsTillDawn(clock))    // A quarter of a large fire lasts for days.
        return FireTick::None;
    _warned = true;
    return FireTick::Low;
}

void Campfire::Gust(int cycle)
{
    Fuel *= std::max(0.0f, 1 - _config.FireGustDrain);
    _gustCycle = cycle;
    _gustFactor = _config.FireGustBurnFactor;
}

float Campfire::ValueOf(ItemId item, int count) const
{
    const float each = static_cast<float>(ItemRules::FuelValue(item)) * (item == ItemId::Wood ? Spec(Level).LogValue : 1.0f);
    return each * static_cast<float>(std::max(0, count));
}

int Campfire::Feed(ItemId item, int count)
{
    if (!ItemRules::IsFuel(item) || count < 1)
        return 0;
    const int before = Level;
    for (int i = 0; i < count; ++i)
    {
        Fuel += ValueOf(item, 1);
        while (Fuel >= Bar() && Level < MaxLevel)
        {
            const float over = Fuel - Bar();
            ++Level;
            Fuel = over + RestartFraction * Bar();
        }
        if (Level == MaxLevel)
            Fuel = std::min(Fuel, Bar());
    }
    if (Level > before)
        _warned = Fill() <= LowFraction;
    else if (Fill() > RearmFraction)
        _warned = false;
    return Level - before;
}

float Campfire::SecondsLeft(const ClockReading& now, float cap) const
{
    if (!Lit())
        return 0.0f;
    DayPhase phase = now.Phase;
    int cycle = now.Cycle;
    float fuel = Fuel, span = std::max(0.0f, now.PhaseRemaining), total = 0.0f;
    float gust = phase == DayPhase::Day || cycle != _gustCycle ? 1.0f : _gustFactor;

    for (int phases = 0; phases < 64 && total < cap; ++phases)
    {
        const float rate = RateIn(phase, gust);
        if (rate > 0 && fuel <= span * rate)
            return std::min(cap, total + fuel / rate);
        total += span;
        fuel -= span * rate;
        switch (phase)
        {
            case DayPhase::Briefing:
                phase = DayPhase::Day;
                cycle = std::max(cycle + 1, _config.FirstCycle);
                span = _config.DaySeconds;
                break;
            case DayPhase::Day:
                phase = DayPhase::Dusk;
                span = _config.DuskSeconds;
                break;
            case DayPhase::Dusk:
                phase = DayPhase::Night;
                span = _config.NightSeconds;
                break;
            case DayPhase::Night:
                phase = DayPhase::Dawn;
                span = _config.DawnSeconds;
                break;
            case DayPhase::Dawn:
                if (++cycle > _config.Cycles)
                    return cap;
                phase = DayPhase::Day;
                span = _config.DaySeconds;
                gust = 1;
                break;
            case DayPhase::Finished:
                return cap;
        }
    }
    return std::min(cap, total);
}

bool Campfire::LastsTillDawn(const ClockReading& now) const
{
    const float toDawn = SecondsToDawn(_config, now);
    return SecondsLeft(now, toDawn) >= toDawn;
}

float Campfire::SecondsToDawn(const SurvivalConfig& config, const ClockReading& now)
{
    float seconds = std::max(0.0f, now.PhaseRemaining);
    switch (now.Phase)
    {
        case DayPhase::Briefing:
            seconds += config.DaySeconds;
            [[fallthrough]];
        case DayPhase::Day:
            seconds += config.DuskSeconds;
            [[fallthrough]];
        case DayPhase::Dusk:
            return seconds + config.NightSeconds;
        case DayPhase::Night:
            return seconds;
        default:
            return 0.0f;
    }
}

}
