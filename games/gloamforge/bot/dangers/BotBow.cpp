/*
 * Picks the nearest creature worth an arrow, turns the look to it and sends the attack once the
 * aim has settled. FindMark chooses anew on each call, and HoldAim bounds how long the look may be
 * held without a shot. Shoot keeps the number of its request, by which OnResult knows the answer
 * and counts misses.
 */
#include "games/gloamforge/bot/dangers/BotBow.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"

namespace Zuvo::Games::Gloamforge
{

BotBow::Mark BotBow::FindMark(const Moment& m) const
{
    constexpr float Overhead = 0.6f, ArcherRise = 8.0f, ArcherNear = 2.6f;
    Mark best;
    for (const MobNet& mob : _bot.Runner.Mobs)
    {
        const bool isArcher = mob.Kind == MobKind::BoneArcher;
        if ((!isArcher && mob.Kind != MobKind::Wailer) || mob.State == MobState::Crumble || mob.State == MobState::Burn ||
            mob.State == MobState::Rise || _bot.Strikes.JustMissed(mob.Id, m.Now))
            continue;
        const Vec3 at = mob.Position();
        const float flat = Flat::DistanceXZ(m.Feet, at);
        // Near the zero distance a heading says little, so a Wailer almost right overhead is
        // passed over.
        if (flat < (isArcher ? ArcherNear : Overhead) || (isArcher && std::abs(at.y - m.Feet.y) > ArcherRise))
            continue;
        const Vec3 middle = at + Up * (MobKinds::BodyHeight(mob.Kind) / 2.0f);
        // An archer is measured along the ground, a Wailer from the eye to its middle: one 12 m
        // off and 16 m above the eye is 20 m away, just out of range.
        const float distance = isArcher ? flat : glm::distance(m.Eye(), middle), yaw = HeadingOf(at - m.Feet);
        if (distance >= best.Distance || !BotSenses::InSight(m, mob) || _bot.Watchers.IsInLine(m, yaw))
            continue;
        best = {&mob, distance, yaw};
    }
    return best;
}

bool BotBow::Shoot(const Moment& m)
{
    constexpr float ShootAim = 3.0f;
    constexpr double Every = 1.0;
    const bool carriesHome = _bot.Task.Is(Job::Beacon) && m.Has(Item::Crystal) > 0;
    const Mark mark = m.Has(Item::Bow) > 0 && m.Has(Item::Arrow) > 0 && m.Now >= _shootOffUntil && !carriesHome ? FindMark(m) : Mark();
    if (!mark.Mob)
    {
        LetGo();
        return false;
    }
    if (!HoldAim(m, mark))
        return false;
    m.Hands.Look = mark.Yaw;
    // True even between shots, so that the look stays on the mark and the frame stays taken.
    if (m.Now < _nextShot || !_bot.Aim.Aimed(mark.Yaw, m.Now, ShootAim))
        return true;
    // Whoever stands close in front would be struck instead.
    if (const MobNet* const met = _bot.Strikes.StrikePick(m, *_bot.Aim.Yaw()); met && !_bot.Strikes.Fair(*met, m))
        return true;
    if (!_bot.Budget(m.Now))
        return true;
    // Each shot restarts HoldAim's clock, which therefore runs out only after 3 s without one.
    _aimSince = m.Now;
    _nextShot = m.Now + Every;
    _shotMob = mark.Mob->Id;
    _shotSeq = m.Me.AttackRpc();
    _bot.Say("shoot at creature {} ({:.1f} m)", _shotMob, mark.Distance);
    return true;
}

/// False when it has aimed for long without a shot.
bool BotBow::HoldAim(const Moment& m, const Mark& mark)
{
    constexpr double AimMost = 3.0, ShootOff = 3.0;
    if (!_aimSince)
        _aimSince = m.Now;
    if (m.Now - *_aimSince <= AimMost)
        return true;
    LetGo();
    _shootOffUntil = m.Now + ShootOff;
    _bot.Say("no shot at creature {} for {:.0f} s: on with the work a moment", mark.Mob->Id, AimMost);
    return false;
}

void BotBow::OnResult(ActionResult result, uint32_t request)
{
    if (request != _shotSeq)
        return;
    if (result == ActionResult::Cooldown)
    {
        // Too early isn't a miss: the count stays, and the wait is cut to 0.3 s at most.
        _nextShot = std::min(_nextShot, _bot.Now() + 0.3);
        return;
    }
    // Only failures in a row count, as one Ok sets this back to 0.
    _shotMisses = result == ActionResult::Ok ? 0 : _shotMisses + 1;
    if (_shotMisses < 2)
        return;
    _shotMisses = 0;
    _bot.Strikes.Missed(_shotMob);
    _bot.Say("shot at creature {} for nothing twice: let be a moment", _shotMob);
}

}
