#pragma once

#include <array>

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Quick ways out: from a Hisser about to burst, from lit TNT, from under an icicle that cracks.
class BotEscapes
{
public:
    explicit BotEscapes(BotMind& bot) : _bot(bot) {}

    void NoteTnt(const Cell& c);
    void NoteCrack(const Vec3& at);
    void NoteFall(const Vec3& at);

    /// True while it runs.
    bool Flee(const Moment& m);
    /// True until the icicle is down.
    bool DodgeIcicle(const Moment& m);
    void Forget() { _fleeing = _dodging = false; }

private:
    struct Tnt
    {
        Cell At;
        double Until = 0.0;
    };

    bool BeginFleeing(const Moment& m);
    const MobNet* HisserHissing(const Moment& m) const;
    std::optional<Cell> TntNear(const Moment& m) const;
    bool GoesOn(const Moment& m);

    BotMind& _bot;
    std::array<Tnt, 4> _tnt;

    bool _fleeing = false;
    std::optional<uint16_t> _fleeMob;    ///< The Hisser; otherwise it is TNT.
    Cell _fleeTnt;
    Vec3 _fleeFrom = Zero, _fleeStart = Zero;
    double _fleeUntil = 0.0;

    bool _dodging = false;
    Cell _dodgeIcicle;
    double _dodgeFrom = 0.0, _dodgeUntil = 0.0;
};

}
