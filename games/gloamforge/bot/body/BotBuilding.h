#pragma once

#include <array>

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Gets up to what is out of reach from the ground: picks a column beside it, and builds up there a block for each hop. Knows which
/// blocks may be spent on that, and how many it takes.
class BotBuilding
{
public:
    explicit BotBuilding(BotMind& bot) : _bot(bot) {}

    /// One frame of getting up to the job's target and digging it.
    void Climb(const Moment& m);
    void NewJob();
    void StopHop() { _hopping = false; }
    bool OnColumn(const Vec3& feet) const;
    /// It is putting a block under its feet in this frame, and so looks down.
    bool BuildsNow(double now) const { return _buildLookAt == now; }

    /// Whether it could get up there now. Otherwise notes how many blocks that takes, or lets the target be.
    bool ClimbReady(const Moment& m, const Cell& target);
    /// The crystal on a pillar of the far isles, when it could get up there.
    std::optional<Cell> PillarCrystal(const Moment& m);
    /// Blocks that it should carry.
    int BlocksWanted(const Moment& m);
    int BuildBlocks(const Moment& m) const;
    /// A block to dig, so that it has more to build with.
    std::optional<Cell> FindBuildBlock(const Moment& m) const;
    void NeedNothing() { _climbNeed = 0; }
    bool PillarDone() const { return _pillarDone; }
    void Took(const Cell& crystal);
    /// It got up there by itself, not on foot.
    void Climbed() { _climbedUp = true; }

    void OnResult(ActionResult result, uint32_t request);

private:
    static constexpr int BlocksMost = 48;

    struct Column
    {
        Cell Foot;
        int Top = -1;    ///< The level to stand at; −1 for no column.

        int Blocks() const { return Top - Foot.Y; }
    };

    bool DigFromHere(const Moment& m);
    bool FindColumn(const Moment& m);
    void GoToColumn(const Moment& m);
    void Hop(const Moment& m);
    void FinishHop(const Moment& m);
    void BeginHop(const Moment& m);
    void SendBuild(const Moment& m);
    void NewColumn();
    void FetchBlocks(int need);
    void LetTargetBe(const Moment& m, const char* why);

    Column ClimbSpot(const Moment& m, const Cell& target) const;
    Column ClimbSpotCached(const Moment& m, const Cell& target);
    int ClimbHeight(const Moment& m, const Cell& foot, const Cell& target) const;
    static bool HopOnto(const VoxelGrid& world, const Cell& c);
    int SpareStone(const Moment& m) const;
    Item BuildItem(const Moment& m) const;

    BotMind& _bot;

    // The column
    bool _hasClimb = false;
    Column _climb;
    bool _climbReached = false, _climbedUp = false;
    bool _pillarDone = false;                 ///< The crystal of one was fetched.
    bool _climbRefused = false;
    int _climbTries = 0;                      ///< Hops that came to nothing.
    int _climbBest = -1;                      ///< The highest cell it has hopped from.
    int _climbNeed = 0;                       ///< Blocks to fetch first.
    struct Known
    {
        Cell Target;
        Column Spot;
        double At = -100.0;
    };
    std::array<Known, 6> _climbCache;
    size_t _climbCacheNext = 0;

    // The hop
    bool _hopping = false, _hopSent = false;
    float _hopPeak = 0.0f;
    double _hopAt = 0.0, _nextHop = 0.0;
    Cell _hopCell;
    uint32_t _hopSeq = 0;
    double _buildLookAt = -1.0;
};

}
