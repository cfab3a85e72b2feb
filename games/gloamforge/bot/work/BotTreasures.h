#pragma once

#include <unordered_set>

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// What the bot does besides gathering: it opens chests, lights or breaks cages, breaks hearts.
class BotTreasures
{
public:
    explicit BotTreasures(BotMind& bot) : _bot(bot) {}

    void NewJob() { _tries = 0; }

    std::optional<Cell> ChestNear(const Moment& m) const;
    /// One frame in front of it.
    void OpenChest(const Moment& m);
    bool ChestDone(const VoxelGrid& world, const Cell& c) const { return _chestDone.contains(world.Index(c)); }
    void LetChestBe(int cell) { _chestDone.insert(cell); }

    std::optional<Cell> CageNear(const Moment& m) const;
    void SeeToCage(const Moment& m);
    bool CageDone(const VoxelGrid& world, const Cell& c) const;

    /// The heart of a pale garden, in the dark.
    std::optional<Cell> HeartToBreak(const Moment& m);
    void ForgetHeart() { _heart.reset(); }
    static Cell TrunkFoot(const VoxelGrid& world, const Cell& heart);
    /// One of the finale's, when the bot can get up to it.
    std::optional<Cell> FinaleHeart(const Moment& m);

    void OnResult(ActionResult result, uint32_t request);

private:
    std::optional<Cell> CageSpot(const Moment& m, const Cell& cage) const;

    BotMind& _bot;
    std::unordered_set<int> _chestDone, _cageDone;
    int _tries = 0;                 ///< At the present target.
    double _nextInteract = 0.0;
    uint32_t _interactSeq = 0, _cageSeq = 0;
    int _interactKey = -1;          ///< The chest that was asked for.
    std::optional<Cell> _heart;
};

}
