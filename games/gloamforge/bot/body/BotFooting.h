#pragma once

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Where the bot may put its feet: out of lava, away from the void, and at work not under an icicle or in a storm.
class BotFooting
{
public:
    explicit BotFooting(BotMind& bot) : _bot(bot) {}

    /// Whether something that burns touches a body there, made wider by a margin.
    static bool LavaAt(const VoxelGrid& world, const Vec3& feet, float margin, bool below);
    /// True while it steers out of it.
    bool OutOfLava(const Moment& m);

    /// 0 over the void, 1 on an isle's rim, 2 inside. 2 everywhere else.
    int VoidGap(int x, int z) const;
    /// Whether a step into the column keeps clear of the void: a rim may be walked along, but not entered from inside.
    bool OffVoid(const Vec3& feet, int x, int z) const;
    /// Lifted by an orb, it steers back over its isle. True meanwhile.
    bool Float(const Moment& m);

    /// Whether an icicle that falls would hit somebody.
    static bool Beneath(const VoxelGrid& world, const Cell& icicle, const Vec3& feet, float radius);
    bool UnderIcicle(const VoxelGrid& world, const Vec3& feet) const;

    /// At its target, moves to a better place to work from. True while it steps there.
    bool ShiftSpot(const Moment& m);
    void NewJob() { _shiftSince.reset(); _shiftTo.reset(); }

private:
    std::optional<Vec3> SafeStand(const Moment& m, int reach, int rise) const;
    std::optional<Cell> FindSpot(const Moment& m, bool covered) const;

    BotMind& _bot;
    bool _floatNoted = false;

    std::optional<Cell> _shiftTo;
    std::optional<double> _shiftSince;
    double _nextShiftLook = 0.0;
};

}
