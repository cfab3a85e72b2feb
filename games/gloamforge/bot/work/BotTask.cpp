/*
 * Keeps the bot's present job with its target and start time, and tells when it has run too long,
 * lost its target or should be left alone.
 */
#include "games/gloamforge/bot/work/BotTask.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

bool IsFurnace(Block b)
{
    return b == Block::Furnace || b == Block::FurnaceLit;
}

}

double BotTask::Limit(Job job)
{
    switch (job)
    {
    case Job::Pickup: return 10.0;
    case Job::Fight: return 20.0;
    case Job::Spawner:
    case Job::Chest:
    case Job::Station: return 25.0;
    case Job::Heart:
    case Job::Hunt:
    case Job::Bloom: return 30.0;
    case Job::Smelt: return 90.0;
    case Job::Climb:
    case Job::Pillar: return 150.0;
    default: return 120.0;
    }
}

void BotTask::Begin(Job job, const std::optional<Cell>& target, uint16_t prey, const VoxelGrid& world, double now)
{
    _job = job;
    _target = target;
    // Remembered so that TargetGone can compare it with what stands there later.
    _targetBlock = target ? world.Get(*target) : Block::Air;
    _huntId = prey;
    _jobSince = now;
}

/// A furnace that lights up or goes out is the same.
bool BotTask::TargetGone(const VoxelGrid& world) const
{
    if (!_target)
        return false;
    const Block now = world.Get(*_target);
    return IsFurnace(_targetBlock) ? !IsFurnace(now) : now != _targetBlock;
}

// Call it before End: that clears the job, and ChasesMob would then no longer find the creature to
// skip.
void BotTask::LetBe(const VoxelGrid& world)
{
    if (_target)
        Skip(world.Index(*_target));
    if (ChasesMob())
        SkipMob(_huntId);
}

}
