#pragma once

#include <unordered_set>

#include <boost/describe/enum.hpp>

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

/// What a bot can be doing, the most urgent first.
enum class Job : uint8_t
{
    None, Beacon, Fight, Heart, Climb, Spawner, Smelt, Pickup, Hunt, Bloom, Chest, Station, Log, Stone, Iron, Coal, Crystal, Pillar, Rest,
};
BOOST_DESCRIBE_ENUM(Job, None, Beacon, Fight, Heart, Climb, Spawner, Smelt, Pickup, Hunt, Bloom, Chest, Station, Log, Stone, Iron, Coal, Crystal,
                    Pillar, Rest)

/// What the bot is doing, and what it leaves alone until the time of day changes.
class BotTask
{
public:
    Job What() const { return _job; }
    bool Is(Job job) const { return _job == job; }
    /// A job on a cell; others have creatures or nothing.
    const std::optional<Cell>& Target() const { return _target; }
    /// What stood there when the job began.
    Block TargetBlock() const { return _targetBlock; }
    uint16_t Prey() const { return _huntId; }
    bool ChasesMob() const { return Is(Job::Hunt) || Is(Job::Fight); }
    static bool OnCell(Job job) { return job != Job::Beacon && job != Job::Fight && job != Job::Hunt && job != Job::Rest; }
    static int Rank(Job job) { return job == Job::None ? 99 : static_cast<int>(job); }

    void Begin(Job job, const std::optional<Cell>& target, uint16_t prey, const VoxelGrid& world, double now);
    void End() { _job = Job::None; }
    /// Time in which nothing can be done doesn't count.
    void Wait(double now) { _jobSince = now; }
    bool TookTooLong(double now) const { return now - _jobSince > Limit(_job); }
    bool TargetGone(const VoxelGrid& world) const;
    static double Limit(Job job);

    // Let be
    void LetBe(const VoxelGrid& world);
    bool Skip(int cell) { return _skip.insert(cell).second; }
    void Unskip(int cell) { _skip.erase(cell); }
    void SkipMob(uint16_t mob) { _skipMobs.insert(mob); }
    bool Skipped(const VoxelGrid& world, const Cell& c) const { return _skip.contains(world.Index(c)); }
    bool MobSkipped(uint16_t mob) const { return _skipMobs.contains(mob); }
    void ForgetSkips()
    {
        _skip.clear();
        _skipMobs.clear();
    }

private:
    Job _job = Job::None;
    std::optional<Cell> _target;
    Block _targetBlock = Block::Air;
    uint16_t _huntId = 0;
    double _jobSince = 0.0;

    std::unordered_set<int> _skip;            ///< Cells, by their index in the grid.
    std::unordered_set<uint16_t> _skipMobs;
};

/// Targets that are let be for a reason that will pass, such as a creature beside them.
class Postponed
{
public:
    explicit Postponed(BotTask& task) : _task(task) {}

    void Add(int cell)
    {
        if (_task.Skip(cell))
            _cells.push_back(cell);
    }
    /// How many are free again.
    template <typename StillBad>
    int Review(const VoxelGrid& world, const StillBad& stillBad)
    {
        return static_cast<int>(std::erase_if(_cells, [&](int cell)
        {
            const bool frees = !stillBad(world.CellAt(cell));
            if (frees)
                _task.Unskip(cell);
            return frees;
        }));
    }
    bool IsEmpty() const { return _cells.empty(); }
    void Clear() { _cells.clear(); }

private:
    BotTask& _task;
    std::vector<int> _cells;
};

}
