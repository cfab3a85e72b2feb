#pragma once

#include <array>
#include <span>

#include "games/quillnap/session/wire/RiftNet.h"

namespace Zuvo::Games::Quillnap
{

/// A strike of the rift's boss, from its warning until a moment after it has hit.
struct Strike
{
    Logic::TelegraphKind Kind{};
    Vec3 Middle{0.0f};
    float Radius = 0.0f;
    double HitAt = 0.0;
    uint64_t Target = 0;     ///< Player it was aimed at.
    int Side = 0;            ///< Side of the boss as it stood then: 0 left, 1 right.

    // What whoever keeps the memory has made of it
    bool Announced = false;
    bool Landed = false;
};

/// The room forgets a strike as soon as it has hit, and that news may come before the picture is there. Views and sounds each
/// remember it a little longer.
class StrikeMemory
{
public:
    static constexpr size_t Most = 8;             ///< At a time; a new one takes the place of whichever hits first.
    static constexpr double KeepSeconds = 2.0;    ///< After the hit.

    void Clear() { _count = 0; }
    /// Takes in what the boss has announced, and drops what is long past.
    void Learn(const RiftNet& rift, double now)
    {
        const auto old = std::remove_if(_all.begin(), _all.begin() + _count, [now](const Strike& s) { return s.HitAt < now - KeepSeconds; });
        _count = static_cast<size_t>(old - _all.begin());
        for (int i = 0; i < 3; ++i)
            if (const TelegraphNet warned = rift.Telegraph(i); warned.Active() && !Knows(warned))
                Place() = {.Kind = warned.Strike(), .Middle = warned.Middle(), .Radius = warned.Radius(), .HitAt = warned.HitAt, .Target = warned.Target,
                           .Side = glm::dot(warned.Middle() - rift.Position(), HeadingVector(rift.Yaw() + 90)) >= 0};
    }

    std::span<Strike> All() { return {_all.data(), _count}; }
    std::span<const Strike> All() const { return {_all.data(), _count}; }

private:
    bool Knows(const TelegraphNet& warned) const
    {
        return std::ranges::any_of(All(), [&](const Strike& s)
        {
            return s.HitAt == warned.HitAt && s.Kind == warned.Strike() && glm::distance(s.Middle, warned.Middle()) < 0.15f;
        });
    }
    Strike& Place() { return _count < Most ? _all[_count++] : *std::ranges::min_element(_all, {}, &Strike::HitAt); }

    std::array<Strike, Most> _all;
    size_t _count = 0;
};

}
