#include "games/scp/logic/site/Shadows.h"

#include <limits>

#include "games/scp/logic/match/SiteRules.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp::Logic
{

namespace Flat = Platform::Logic::Flat;

namespace
{

float AlongShadow(const CastShadow& s, const Vec3& p)
{
    return (p.x - s.From.x) * s.Dir.x + (p.z - s.From.z) * s.Dir.z;
}

}

void Shadows::FromLamps(const SiteMap& map, float light, const Vec3& feet, std::vector<CastShadow>& into)
{
    const SiteCell* cell = map.CellAt(feet);
    if (light < SiteRules::SeeLight || cell == nullptr || cell->Dark)
        return;
    for (const SiteLamp& lamp : map.Lamps)
    {
        if (lamp.Cell != cell->Index)
            continue;
        const float away = Flat::DistanceXZ(lamp.Position, feet);
        if (away < UnderLamp)
            continue;
        const float length = away * BodyHeight / std::max(0.4f, lamp.Position.y - BodyHeight);
        into.push_back({feet, Flat::DirectionXZ(lamp.Position, feet), std::min(LampMax, length), {}});
    }
}

std::optional<CastShadow> Shadows::FromBeam(const SiteMap& map, DoorTest doorOpen, const Vec3& eye, float yaw, const Vec3& feet)
{
    const Vec3 chest = feet + Vec3(0.0f, 1.2f, 0.0f);
    if (!SiteRules::InCone(eye, yaw, chest, SiteRules::FlashRange, SiteRules::FlashHalfAngle))
        return std::nullopt;
    if (Flat::DistanceXZ(eye, feet) < 0.4f || !map.ClearLine(eye, chest, doorOpen))
        return std::nullopt;
    return CastShadow{feet, Flat::DirectionXZ(eye, feet), BeamLength, {}};
}

void Shadows::Of(const SiteMap& map, DoorTest doorOpen, float light, std::string_view who, const Vec3& feet,
                 std::span<const ShadowLight> lights, std::vector<CastShadow>& into)
{
    FromLamps(map, light, feet, into);
    for (const ShadowLight& torch : lights)
    {
        if (torch.Player == who)
            continue;
        if (std::optional<CastShadow> shadow = FromBeam(map, doorOpen, torch.Eye, torch.Yaw, feet))
        {
            shadow->By = torch.Player;
            into.push_back(std::move(*shadow));
        }
    }
}

float Shadows::Gap(const CastShadow& s, const Vec3& p, float radius, const SiteMap& map, DoorTest doorOpen)
{
    const float along = AlongShadow(s, p);
    const float beyond = along < 0.0f ? -along : std::max(0.0f, along - s.Length);
    const float beside = std::max(0.0f, std::abs((p.x - s.From.x) * s.Dir.z - (p.z - s.From.z) * s.Dir.x) - HalfWidth);
    const float gap = std::sqrt(beyond * beyond + beside * beside) - radius;
    if (gap > 3.0f)
        return gap;

    const Vec3 ankle(0.0f, 0.3f, 0.0f);
    return map.ClearLine(s.From + ankle, p + ankle, doorOpen) ? std::max(0.0f, gap) : std::numeric_limits<float>::infinity();
}

/// The figure's own feet, and what stands behind them, are not in its shadow.
bool Shadows::Covers(const CastShadow& s, const Vec3& p, float radius, const SiteMap& map, DoorTest doorOpen)
{
    return AlongShadow(s, p) >= 0.2f && Gap(s, p, radius, map, doorOpen) <= 0.0f;
}

}
