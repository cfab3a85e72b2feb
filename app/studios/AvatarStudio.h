#pragma once

#include <array>
#include <filesystem>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "app/Names.h"
#include "base/Task.h"
#include "engine/graphics/Camera.h"
#include "platform/avatar/AvatarAnimator.h"
#include "platform/avatar/AvatarCatalog.h"

namespace Zuvo::Shell
{

/// Photographs players from all sides, in every costume and in every pose, for whoever works on them. Writes what their meshes
/// cost into the log.
class AvatarStudio final : public Component
{
public:
    using Looks = std::span<const Platform::AvatarConfig>;

    /// Eight people who look different, also for posters.
    static const std::array<Platform::AvatarConfig, 8>& Outfits();
    /// Each costume once.
    static std::vector<Platform::AvatarConfig> Skins();

    void Run(const std::filesystem::path& folder);

private:
    Task<> Shoot();
    Task<> SkinPages();
    Task<> OutfitPages();
    Task<> Pages(const char* name, Looks looks);
    Task<> Faces(std::string name, Looks looks, size_t first);
    Task<> Cycle(const char* name, float speed, bool sprint);
    Task<> Poses();

    void Stage();
    void TellCosts();
    Platform::AvatarAnimator& Spawn(const Platform::AvatarConfig& look, const Vec3& position, float yaw = 0.0f, bool zombie = false);
    void Row(Looks looks, size_t first, size_t count, float spacing, float yaw = 0.0f);
    void Clear();
    void Snap(const std::string& name, const Vec3& eye, const Vec3& target, float fieldOfView = 30.0f) const;

    std::filesystem::path _folder;
    Ref<Camera> _camera;
    Ref<Object> _people;
};

}
