/*
 * Hands a stage to the builder of its realm, with the overworld falling through to the longer
 * overload with every optional pass on. Flat uses no generator and sets its few layers by hand.
 */
#include "games/gloamforge/logic/generation/WorldGen.h"

#include "games/gloamforge/logic/generation/Realms.h"
#include "games/gloamforge/logic/generation/Plateau.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

StageWorld Build(const StageSpec& spec)
{
    switch (spec.Realm)
    {
    case Realm::EmberDeep: return BuildEmber(spec);
    case Realm::FarIsles: return BuildIsles(spec);
    case Realm::Overworld: break;
    }
    return Build(spec, true, true, true);
}

StageWorld Flat(int size, int height, int ground)
{
    StageWorld world(VoxelGrid(size, height, size));
    // Bedrock is tested first: a ground of 4 gives bedrock, stone, dirt and grass from the bottom
    // up, a ground of 1 bedrock alone.
    for (int z = 0; z < size; ++z)
        for (int x = 0; x < size; ++x)
            for (int y = 0; y < ground; ++y)
                world.World.SetQuiet(x, y, z,
                                     y == 0            ? Block::Bedrock
                                     : y == ground - 1 ? Block::Grass
                                     : y == ground - 2 ? Block::Dirt
                                                       : Block::Stone);
    const int middle = size / 2;
    // The top layer lies at ground - 1, so the beacon stands on it, and the spawns share its
    // height.
    world.Beacon = {middle, ground, middle};
    world.World.SetQuiet(world.Beacon, Block::Beacon);
    world.Plateau = ground;
    for (size_t i = 0; i < EastFirst.size(); ++i)
        world.Spawns[i] = world.Beacon.Offset(2 * EastFirst[i].X, 0, 2 * EastFirst[i].Z);
    return world;
}

}
