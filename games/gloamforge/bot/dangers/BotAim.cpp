/*
 * Remembers the yaw the hands last sent and since when it has held without a big jump, so that
 * blows and shots can wait for it to settle.
 */
#include "games/gloamforge/bot/dangers/BotAim.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

std::optional<float> BotAim::YawOf(const BotHands& hands)
{
    if (hands.Look)
        return hands.Look;
    return glm::length(Flat::OnGround(hands.Move)) > 0.01f ? std::optional(HeadingOf(hands.Move)) : std::nullopt;
}

void BotAim::NoteYaw(const BotHands& hands, double now)
{
    constexpr float Jump = 20.0f;
    const std::optional<float> yaw = YawOf(hands);
    if (!yaw)
        return;
    // Compared with the last noted yaw, so a turn of 15 degrees a frame doesn't restart the clock.
    if (!_sentYaw || std::abs(DeltaAngle(*_sentYaw, *yaw)) > Jump)
        _yawSince = now;
    _sentYaw = yaw;
}

bool BotAim::Steady(double now) const
{
    constexpr double Lag = 0.15;
    return _sentYaw && now - _yawSince >= Lag;
}

bool BotAim::Aimed(float yaw, double now, float within) const
{
    return Steady(now) && std::abs(DeltaAngle(*_sentYaw, yaw)) <= within;
}

}
