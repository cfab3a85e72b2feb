#pragma once

#include "engine/graphics/Renderer.h"
#include "games/quillnap/art/EggArtKit.h"

namespace Zuvo::Games::Quillnap
{

/// The shimmering wall at the next gate a player can't pass yet. There is one, as wide as one sees: in the valley it slides
/// along with the camera, by whole stripes, so that it seems to stand still.
class GateCurtain
{
public:
    GateCurtain(Object& root, EggArtKit& kit);

    /// At that biome's gate; any other number hides it.
    void Set(int biome, const Vec3& camera, bool inDimension);
    /// The camera went to the other world or came back.
    void ChangeSpace(const Vec3& camera, bool inDimension);
    void Follow(const Vec3& camera);

    static float CurtainX(float cameraX);

private:
    static constexpr int Unset = -2;

    EggArtKit& _kit;
    MeshRenderer* _curtain;
    int _biome = Unset;
    bool _followsCamera = false;
};

}
