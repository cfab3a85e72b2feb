/*
 * Answers what creatures ask about the current frame: distances to camera and players, the colour
 * of the ground, and what was dug close by. It also plays their sounds. Without a camera nothing
 * counts as near, and without a world the ground is stone.
 */
#include "games/gloamforge/mobs/Surroundings.h"

#include <limits>

#include "games/gloamforge/blocks/atlas/BlockAtlas.h"
#include "platform/audio/AudioDirector.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

bool Surroundings::Near(const Vec3& at, float reach) const
{
    return Eye && glm::distance(*Eye, at) < reach;
}

float Surroundings::NearestPlayer(const Vec3& at) const
{
    // Stays this large when nobody is standing, so a test for a player within some reach fails.
    float nearest = std::numeric_limits<float>::max();
    for (const Player& player : Players)
        if (!player.Down)
            nearest = std::min(nearest, glm::distance(player.Feet, at));
    return nearest;
}

Color Surroundings::ColorOf(Block block) const
{
    return BlockAtlas::ColorOf(block, Spec ? Spec->Biome : Biome::Meadow);
}

Color Surroundings::GroundColor(const Vec3& feet) const
{
    // Feet at exactly 64 would lie in the cell above the ground; 63.95 lies in the block that
    // carries them.
    const Cell below = Cell::Of(feet - Vec3(0, 0.05f, 0));
    for (int down = 0; Gen && down < 3; ++down)
        if (const Block block = Gen->World.Get(below.Offset(0, -down, 0)); Blocks::IsSolid(block))
            return ColorOf(block);
    return ColorOf(Block::Stone);
}

void Surroundings::Sound(const char* id, const Vec3& at, float volume, const FloatRange& pitch)
{
    Platform::AudioDirector::Hit(id, at, volume, pitch.Pick(Random::Shared()));
}

void Surroundings::SoundWithin(float reach, const char* id, const Vec3& at, float volume, const FloatRange& pitch) const
{
    if (Near(at, reach))
        Sound(id, at, volume, pitch);
}

void Surroundings::Taken(const Cell& cell, Block block)
{
    // The seventeenth block overwrites the first.
    _taken[_nextTaken] = {cell.Center(), block, Now};
    _nextTaken = (_nextTaken + 1) % _taken.size();
}

std::optional<Block> Surroundings::TakenNear(const Vec3& at) const
{
    constexpr double Fresh = 2.5;
    // Doubles as the reach: what is 3.5 m away or farther is never found.
    float nearest = 3.5f;
    std::optional<Block> found;
    for (const TakenBlock& taken : _taken)
        if (const float distance = glm::distance(taken.At, at); Now - taken.When <= Fresh && distance < nearest)
        {
            nearest = distance;
            found = taken.Block;
        }
    return found;
}

}
