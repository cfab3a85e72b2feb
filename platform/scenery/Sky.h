#pragma once

#include "base/Event.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/world/Component.h"

namespace Zuvo
{
class Camera;
}

namespace Zuvo::Platform
{

/// What is too far away to ever come nearer: the dome, stars, a moon, a skyline. It stays around whoever looks, under no fog and
/// behind everything else. Directions are those of the world; what is added later lies in front. Each part's material is
/// returned: its colour may change with the hours.
class Sky final : public Component
{
public:
    static constexpr float Radius = 6.0f;    ///< Metres that everything here is away. Sizes are seen from there.

    /// One colour overhead, another below one's feet. Toward the horizon both run into the fog, which should be the camera's
    /// background.
    std::shared_ptr<Material> AddDome(const Color& above, const Color& below = Clear);
    std::shared_ptr<Material> AddStars(int count, uint64_t seed, const Color& tint);
    struct Moon
    {
        std::shared_ptr<Material> Disc, Shine;
    };
    /// A disc, with a shine around it when that has any alpha.
    Moon AddMoon(const Vec3& way, float size, const Color& tint, const Color& shine);
    /// Soft puffs that overlap, low all around.
    std::shared_ptr<Material> AddClouds(uint64_t seed, const Color& tint);
    /// Hills all round, that many, their tops between the two heights.
    void AddRidge(int hills, float low, float high, const Color& tint, uint64_t seed);
    /// A flat shape that stands upright and faces the middle, its origin at that heading and that height above the horizon.
    void AddShape(std::shared_ptr<Mesh> mesh, const Color& tint, float heading, float height, const Vec3& scale = Vec3(1.0f),
                  float roll = 0.0f);

    void Created() override;

private:
    std::shared_ptr<Material> Add(std::shared_ptr<Mesh> mesh, std::shared_ptr<Texture> texture, const Color& tint, const Vec3& position,
                                  const Vec3& scale, const Quat& rotation);
    void Follow(const Camera& camera);

    int _layers = 0;
    Subscription _rendering;
};

}
