#pragma once

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

/// Where the bot looks, as the server knows it: blows and shots go there, and only once the look has settled.
class BotAim
{
public:
    /// At the end of each frame.
    void NoteYaw(const Platform::BotHands& hands, double now);

    std::optional<float> Yaw() const { return _sentYaw; }
    float YawOr0() const { return _sentYaw.value_or(0.0f); }
    bool Steady(double now) const;
    /// Steady, and at most `within` degrees off.
    bool Aimed(float yaw, double now, float within) const;
    Vec3 BackOfLook() const { return HeadingVector(YawOr0() + 180.0f); }
    /// On the ground; straight back from the look when the bot stands on the very spot.
    Vec3 AwayFrom(const Moment& m, const Vec3& point) const
    {
        return Flat::DistanceXZ(m.Feet, point) > 0.01f ? Flat::DirectionXZ(point, m.Feet) : BackOfLook();
    }
    /// The yaw to a point, or the present one when the point is right above.
    float YawTo(const Moment& m, const Vec3& point) const
    {
        return Flat::DistanceXZ(m.Feet, point) > 0.01f ? HeadingOf(point - m.Feet) : YawOr0();
    }

    /// What a frame's hands look along: their look, or else the way they walk.
    static std::optional<float> YawOf(const Platform::BotHands& hands);

private:
    std::optional<float> _sentYaw;
    double _yawSince = 0.0;
};

}
