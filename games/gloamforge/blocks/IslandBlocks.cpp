/*
 * Ties a generated stage to its ground and, unless headless, its drawing. UseWorld sets everything
 * up once; after that LateUpdate keeps building around Focus.
 */
#include "games/gloamforge/blocks/IslandBlocks.h"

#include "games/gloamforge/blocks/IslandDrawing.h"
#include "games/gloamforge/blocks/VoxelCollider.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::Gloamforge
{

IslandBlocks::IslandBlocks() = default;
IslandBlocks::~IslandBlocks() = default;

void IslandBlocks::UseWorld(std::shared_ptr<Logic::StageWorld> gen, const Logic::StageSpec& spec)
{
    // The first world stays; later calls do nothing and don't raise Used.
    if (_gen)
        return;
    _gen = std::move(gen);
    _spec = spec;
    // This pointer to the world shares ownership of the whole stage, so the stage lives as long as
    // its holder.
    IslandGround::Build(Owner(), {_gen, &_gen->World});
    if (!Platform::Build::Headless())
    {
        IslandGround::StopCameras(Owner(), {_gen, &_gen->World});
        _drawing = std::make_unique<IslandDrawing>(Owner(), World(), _spec);
    }
    Used.Raise();
}

float IslandBlocks::MeshedShare() const
{
    // Without drawing there is nothing to wait for, so the share counts as complete.
    return _drawing ? _drawing->Share() : 1.0f;
}

void IslandBlocks::LateUpdate()
{
    if (_drawing)
        _drawing->Build(Focus());
}

/// The camera, while it follows the player. One that is far off, as in a cut scene, doesn't pull the island along.
Vec3 IslandBlocks::Focus() const
{
    constexpr float Follows = 16.0f, EyeHeight = 1.6f;
    const Vec3 at = Player.value_or(_gen->Beacon.Feet() + Up);
    const Camera* camera = Camera::Main();
    if (camera && glm::distance(camera->Owner().Position(), at) <= Follows)
        return camera->Owner().Position();
    return at + Up * EyeHeight;
}

}
