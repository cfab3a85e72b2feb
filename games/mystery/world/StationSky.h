#pragma once

#include <memory>

#include "base/Event.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/world/Component.h"
#include "engine/world/Object.h"

namespace Zuvo
{
class Camera;
}

namespace Zuvo::Games::Mystery
{

/// What is far above a station. It is shown small and near the camera, where everything looks the same as from afar, but no fog
/// comes between; and it never hides anything.
class StationSky final : public Component
{
public:
    static constexpr float Scale = 0.02f;

    /// Overhead; toward the horizon it runs into the fog.
    void AddDome(const Color& above);
    /// Places are those of the station. What is added later lies in front.
    void Add(const std::shared_ptr<Mesh>& mesh, const Color& tint, const Vec3& position, const Vec3& scale, const Quat& rotation = NoRotation,
             std::shared_ptr<Texture> texture = nullptr);
    /// Stars on every side, or only ahead of the station (+z).
    void AddStars(int count, uint64_t seed, const Color& tint, float size, bool allRound, const Vec3& middle);

    void Created() override;

private:
    void Follow(const Camera& camera);

    int _layers = 0;
    Ref<Object> _dome;
    Subscription _rendering;
};

}
