/*
 * Gets the bot away from hissing creatures and lit TNT, and out from under cracking icicles. The
 * Note methods record what happens, while Flee and DodgeIcicle act on it frame by frame until
 * their own end condition holds. Both head straight away from the danger, let the legs find a
 * direction near that one in which the bot may step, and drop the planned way at the end, since
 * the bot then stands elsewhere.
 */
#include "games/gloamforge/bot/dangers/BotEscapes.h"

#include "games/gloamforge/bot/BotMind.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

constexpr float FleeFrom = 5.0f, TntFlee = 6.0f;    ///< Metres that are far enough.

}

// Hissers and TNT

void BotEscapes::NoteTnt(const Cell& c)
{
    constexpr double TntSeconds = 5.0;
    // A cell already noted has its time renewed. Otherwise the slot that runs out first is
    // overwritten; unused ones have time 0 and so go first.
    auto slot = std::ranges::find(_tnt, c, &Tnt::At);
    if (slot == _tnt.end())
        slot = std::ranges::min_element(_tnt, {}, &Tnt::Until);
    *slot = {c, _bot.Now() + TntSeconds};
}

std::optional<Cell> BotEscapes::TntNear(const Moment& m) const
{
    for (const Tnt& tnt : _tnt)
        if (m.Now < tnt.Until && m.World.Get(tnt.At) == Block::TntLit && glm::distance(tnt.At.Center(), m.Feet + Up) <= TntFlee)
            return tnt.At;
    return std::nullopt;
}

const MobNet* BotEscapes::HisserHissing(const Moment& m) const
{
    constexpr float Rise = 3.0f;
    const MobNet* best = nullptr;
    float least = FleeFrom;
    for (const MobNet& mob : _bot.Runner.Mobs)
        if (mob.Kind == MobKind::Hisser && mob.State == MobState::Fuse && std::abs(mob.Position().y - m.Feet.y) <= Rise)
            if (const float distance = Flat::DistanceXZ(m.Feet, mob.Position()); distance < least)
            {
                best = &mob;
                least = distance;
            }
    return best;
}

bool BotEscapes::BeginFleeing(const Moment& m)
{
    constexpr double FleeSeconds = 3.5;
    const MobNet* const hisser = HisserHissing(m);
    // TNT is looked for only when no creature hisses, so below exactly one of the two is set.
    const std::optional<Cell> tnt = hisser ? std::nullopt : TntNear(m);
    if (!hisser && !tnt)
        return false;
    _bot.Interrupt();
    _fleeing = true;
    _fleeMob = hisser ? std::optional(hisser->Id) : std::nullopt;
    _fleeTnt = tnt.value_or(Cell());
    _fleeFrom = hisser ? hisser->Position() : tnt->Center();
    _fleeStart = m.Feet;
    _fleeUntil = m.Now + FleeSeconds;
    if (hisser)
        _bot.Say("creature {} hisses beside me: back off", hisser->Id);
    else
        _bot.Say("lit TNT at {}: away", *tnt);
    return true;
}

/// Once it runs it covers some ground, even when the threat has calmed down.
bool BotEscapes::GoesOn(const Moment& m)
{
    constexpr float FleeMeters = 3.0f;
    bool threatens = true;
    if (_fleeMob)
    {
        const MobNet* const hisser = _bot.FindMob(*_fleeMob);
        if (!hisser)
            return false;
        // The creature may move, so the bot backs off from where it is now, not from where it
        // began to hiss.
        _fleeFrom = hisser->Position();
        threatens = hisser->State == MobState::Fuse;
    }
    else if (m.World.Get(_fleeTnt) != Block::TntLit)
        return false;
    const float enough = _fleeMob ? FleeFrom : TntFlee;
    // If the creature calms down after 1 m, the bot still runs on to 3 m from its start. If it
    // keeps hissing, the bot must also be 5 m away from it. After 3.5 s it ends in either case.
    return m.Now < _fleeUntil &&
           (Flat::DistanceXZ(m.Feet, _fleeStart) < FleeMeters || (threatens && Flat::DistanceXZ(m.Feet, _fleeFrom) < enough));
}

bool BotEscapes::Flee(const Moment& m)
{
    if (!_fleeing && !BeginFleeing(m))
        return false;
    if (!GoesOn(m))
    {
        _bot.Legs.Forget();
        _fleeing = false;
        return false;
    }
    const std::optional<Vec3> way = _bot.Legs.SafeWay(m, _bot.Aim.AwayFrom(m, _fleeFrom));
    // With no way to step the frame is free for other things, but the flight isn't over: the next
    // call tries again until the time is up.
    if (!way)
        return false;
    m.Hands.Sprint = true;
    m.Step(*way);
    if (_fleeMob)
    {
        m.LookAt(_fleeFrom);
        _bot.Strikes.StrikeInPassing(m);
    }
    return true;
}

// Icicles

void BotEscapes::NoteCrack(const Vec3& at)
{
    constexpr float IcicleFrom = 2.0f, Rise = 6.0f;
    constexpr int Above = 8;
    constexpr double IcicleSeconds = 2.2;
    const VoxelGrid& world = _bot.World();
    const Vec3 feet = _bot.Feet();
    Cell icicle = Cell::Of(at);
    bool danger = Flat::DistanceXZ(icicle.Center(), feet) <= IcicleFrom && std::abs(feet.y - at.y) < Rise;
    // Looks upward from the reported cell, that one included, and the first icicle found replaces
    // the estimate made above from distance alone. When there is none, the estimate stands.
    for (int up = 0; up <= Above; ++up)
        if (const Cell c = Cell::Of(at).Offset(0, up, 0); world.Get(c) == Block::Icicle)
        {
            icicle = c;
            danger = BotFooting::Beneath(world, c, feet, IcicleFrom);
            break;
        }
    if (!danger)
        return;
    _bot.Interrupt();
    _dodging = true;
    _dodgeFrom = _bot.Now();
    _dodgeUntil = _dodgeFrom + IcicleSeconds;
    _dodgeIcicle = icicle;
    _bot.Say("the icicle at {} cracks over me: out from under it", icicle);
}

void BotEscapes::NoteFall(const Vec3& at)
{
    constexpr float Same = 1.5f;
    _dodging = _dodging && Flat::DistanceXZ(_dodgeIcicle.Center(), at) > Same;
}

bool BotEscapes::DodgeIcicle(const Moment& m)
{
    constexpr float IcicleClear = 1.7f;
    constexpr double IcicleFalls = 1.1;
    if (!_dodging)
        return false;
    // A missing icicle counts only after 1.1 s. Without that wait the dodge would end at once
    // whenever NoteCrack found no icicle block and kept the reported cell.
    const bool hasFallen = m.Now - _dodgeFrom >= IcicleFalls && m.World.Get(_dodgeIcicle) != Block::Icicle;
    if (m.Now >= _dodgeUntil || hasFallen)
    {
        _bot.Legs.Forget();
        _dodging = false;
        return false;
    }
    if (Flat::DistanceXZ(m.Feet, _dodgeIcicle.Center()) < IcicleClear)
        if (const std::optional<Vec3> way = _bot.Legs.SafeWay(m, _bot.Aim.AwayFrom(m, _dodgeIcicle.Center())))
            m.Step(*way);
    // Also true when already clear or with no way to step: the frame stays taken, so no work leads
    // the bot back underneath.
    return true;
}

}
