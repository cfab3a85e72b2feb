#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "games/scp/logic/site/SiteMap.h"

namespace Zuvo::Games::Scp::Logic
{

struct CastShadow
{
    Vec3 From{};    ///< the feet of whoever casts it
    Vec3 Dir{};     ///< away from the light
    float Length = 0.0f;
    std::string_view By;    ///< whose flashlight; empty for a lamp

    Vec3 End() const { return From + Dir * Length; }
};

struct ShadowLight
{
    std::string_view Player;    ///< an id that outlives the shadows
    Vec3 Eye{};
    float Yaw = 0.0f;
};

/// The shadows that figures cast on the floor. Some anomalies live in them, and clients draw the same ones.
namespace Shadows
{

inline constexpr float BodyHeight = 1.75f, HalfWidth = 0.3f;
inline constexpr float LampMax = 6.0f, BeamLength = 8.0f;
inline constexpr float UnderLamp = 0.3f;    ///< this near to a lamp there is no shadow

/// `light` is the light of lit cells now.
void FromLamps(const SiteMap& map, float light, const Vec3& feet, std::vector<CastShadow>& into);
std::optional<CastShadow> FromBeam(const SiteMap& map, DoorTest doorOpen, const Vec3& eye, float yaw, const Vec3& feet);
/// All shadows of the player `who`, whose own flashlight casts none.
void Of(const SiteMap& map, DoorTest doorOpen, float light, std::string_view who, const Vec3& feet,
        std::span<const ShadowLight> lights, std::vector<CastShadow>& into);
/// From a body to the shadow; infinite when a wall hides one from the other.
float Gap(const CastShadow& shadow, const Vec3& p, float radius, const SiteMap& map, DoorTest doorOpen);
bool Covers(const CastShadow& shadow, const Vec3& p, float radius, const SiteMap& map, DoorTest doorOpen);

}

}
