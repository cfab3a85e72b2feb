#pragma once

#include <functional>
#include <optional>

#include "base/Math.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Survival::Logic
{

enum class LightningEvent : uint8_t { None, Warned, Struck };

/// Strikes of a storm: each picks its place, warns there, and hits whoever stays.
class Lightning
{
public:
    static constexpr float WarnSeconds = 3.0f;
    static constexpr float Radius = 3.0f;    ///< metres
    static constexpr float Damage = 35.0f;
    static constexpr float GapMin = 18.0f, GapMax = 30.0f;    ///< seconds between two strikes; half as long before the first

    explicit Lightning(uint64_t seed) : _rng(seed ^ 0x51A70B01) {}

    Vec3 At = Zero;        ///< of the warning or the last strike
    float Left = -1.0f;    ///< seconds of warning; below 0 there is none
    int Strikes = 0;

    bool Warning() const { return Left >= 0; }
    /// A warning always ends in a strike, even after the storm. `target` may find no place: that strike is left out.
    LightningEvent Tick(float dt, bool storm, const std::function<std::optional<Vec3>()>& target);

private:
    Platform::Logic::SimRandom _rng;
    float _next = -1.0f;
};

}
