#pragma once

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Which log, stone, ore or crystal is the cheapest to fetch.
class BotTargets
{
public:
    explicit BotTargets(BotMind& bot) : _bot(bot) {}

    /// Ore of a kind within `max` metres, but none beside lava.
    std::optional<Cell> Ore(const Moment& m, int kind, float max);
    std::optional<Cell> NearestLog(const Moment& m);
    std::optional<Cell> FindStone(const Moment& m) const;
    int IronNear(const Moment& m, float max) const;

    std::optional<Cell> NearestCrystal(const Moment& m);
    bool CrystalAwakeNear(const Moment& m);
    void Took(const Cell& crystal);

    /// Leaves that bear fruit, and where one stands to pick it.
    std::optional<Cell> NearestBloom(const Moment& m) const;
    static Cell BloomGround(const VoxelGrid& world, const Cell& leaves);

    /// What a block near the bot costs to dig.
    static float DigCost(const VoxelGrid& world, const Cell& c, const Cell& at);

private:
    template <typename CostOf>
    std::optional<Cell> Cheapest(const Moment& m, int kind, float max, const CostOf& costOf, bool outerFirst = false);

    BotMind& _bot;
    bool _outerDone = false;    ///< A crystal of an outer isle was fetched.
};

}
