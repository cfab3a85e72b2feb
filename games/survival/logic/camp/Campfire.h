#pragma once

#include "games/survival/logic/items/ItemId.h"
#include "games/survival/logic/mission/SurvivalConfig.h"

namespace Zuvo::Games::Survival::Logic
{

struct FireLevelSpec
{
    int Level;
    float Bar;                ///< fuel that fills it, for one survivor
    float LightRadius;        ///< metres
    float RevealRadius;       ///< metres that the fog wall stands back
    float BarricadeHealth;    ///< of those built now
    float BurnFactor;
    float LogValue;    ///< fuel of one log
};

enum class FireTick : uint8_t { None, Low, WentOut };

/// The fire in the middle of the camp. It burns down, is fed, and grows through six levels; creatures keep out of its light.
class Campfire
{
public:
    static constexpr int MaxLevel = 6;
    static constexpr float StartFraction = 0.6f;       ///< Fill of a new camp's fire.
    static constexpr float LowFraction = 0.25f;        ///< Warns at this fill ...
    static constexpr float RearmFraction = 0.4f;       ///< ... and again once it was fed above this.
    static constexpr float RestartFraction = 0.35f;    ///< Fill of a new level.

    explicit Campfire(const SurvivalConfig& config);

    int Level = 1;
    float Fuel = 0;
    float TeamScale = 1;        ///< More survivors, larger bar.
    float WeatherFactor = 1;    ///< How fast it burns in this weather; below 1 counts as 1.

    static const FireLevelSpec& Spec(int level);
    static float ScaleFor(int team) { return team <= 1 ? 1.0f : team == 2 ? 1.25f : 1.5f; }

    float Bar() const { return Spec(Level).Bar * TeamScale; }
    float Fill() const;
    bool Lit() const { return Fuel > 0; }
    float LightRadius() const { return Lit() ? Spec(Level).LightRadius : _config.EmberLightRadius; }
    float RevealRadius() const { return Spec(Level).RevealRadius; }

    /// The fill stays as it is.
    void SetTeam(int survivors);
    void Restore(int level, float fill);
    FireTick Tick(const ClockReading& clock, float dt);
    /// Burns `count` of an item, one by one: each is worth what the level at that moment makes of it. Returns the levels gained.
    int Feed(ItemId item, int count);
    void Gust(int cycle);

    /// Whether one more would burn whole. Only the largest fire ever has enough.
    bool HasRoomFor(ItemId fuel) const { return Level < MaxLevel || Fuel + ValueOf(fuel, 1) <= Bar(); }
    float ValueOf(ItemId item, int count) const;
    /// Fuel a second.
    float RateIn(DayPhase phase, float gust) const;
    /// Until it goes out, if nobody feeds it; at most `cap`.
    float SecondsLeft(const ClockReading& now, float cap) const;
    /// Whether it burns that long if nobody feeds it.
    bool LastsTillDawn(const ClockReading& now) const;
    static float SecondsToDawn(const SurvivalConfig& config, const ClockReading& now);

private:
    const SurvivalConfig& _config;
    float _gustFactor = 1;
    int _gustCycle = -1;
    bool _warned = false;
};

}
