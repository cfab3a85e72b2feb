#pragma once

#include <vector>

#include "engine/graphics/Mesh.h"
#include "games/scp/logic/site/Shadows.h"

namespace Zuvo
{
class Object;
}

namespace Zuvo::Games::Scp
{

using namespace Logic;

class ScpRunner;

/// The shadows that players throw on the floor, from lamps and from each other's flashlights: the same ones that the rules
/// count with. One mesh, made anew each frame.
class FloorShadows
{
public:
    explicit FloorShadows(Object& owner);

    void Draw(const ScpRunner& session);

private:
    void Add(const CastShadow& shadow, float reach, float height);
    void Patch(const CastShadow& shadow, float height, float from, float to, float width);

    std::shared_ptr<Mesh> _mesh;
    std::vector<CastShadow> _cast;
    std::vector<ShadowLight> _beams;
};

}
