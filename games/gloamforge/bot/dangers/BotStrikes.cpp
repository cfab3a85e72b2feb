/*
 * Picks a creature to fight, turns to it, closes in, and sends a blow once whoever the blow would
 * really meet is worth hitting. Strike takes the nearest from Target, and HoldTarget gives up when
 * no blow comes of it. StrikePick answers another question, whom a given yaw meets, and Fair
 * judges that one. SendStrike sets the arm's wait and remembers request and creature; OnResult
 * matches the server's answer to them, and two misses keep the creature out of Target for a while.
 */
#include "games/gloamforge/bot/dangers/BotStrikes.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

bool IsGoing(const MobNet& mob)
{
    return mob.State == MobState::Crumble || mob.State == MobState::Burn;
}

}

// Whom

bool BotStrikes::Fair(const MobNet& mob, const Moment& m) const
{
    // The conditions here and in FightRange belong together: a target that is in range but not
    // fair would be held without a blow until HoldTarget gives up.
    switch (mob.Kind)
    {
    case MobKind::Shell: return ShellOpen(mob);
    case MobKind::EmberBoar: return mob.State == MobState::Rush;
    case MobKind::Listener: return _bot.Listener.Cornered(m.Now);
    case MobKind::Watcher: return _bot.Watchers.MyWatcher(mob, m.Feet);
    default: return MobKinds::IsHostile(mob.Kind);
    }
}

/// How near it may come before it is struck.
float BotStrikes::FightRange(const MobNet& mob, const Moment& m) const
{
    // Zero means no fight: Target passes over the creature at any distance.
    if (IsGoing(mob))
        return 0.0f;
    const auto when = [](bool holds, float range) { return holds ? range : 0.0f; };
    switch (mob.Kind)
    {
    case MobKind::Zombie:
    case MobKind::FlameSpirit: return 2.4f;
    case MobKind::Hisser: return 3.2f;
    case MobKind::BoneArcher:
    case MobKind::BlackBone: return 2.6f;
    case MobKind::Weaver: return 3.0f;
    case MobKind::Watcher: return when(_bot.Watchers.MyWatcher(mob, m.Feet), 3.0f);
    case MobKind::NightFlyer: return when(mob.State == MobState::Swoop, 2.8f);
    case MobKind::Listener: return when(_bot.Listener.Cornered(m.Now), 2.6f);
    case MobKind::EmberBoar: return when(mob.State == MobState::Rush, 2.4f);
    case MobKind::Shell: return when(ShellOpen(mob), 3.0f);
    default: return 0.0f;
    }
}

/// How near it may come before the bot turns to it.
float BotStrikes::ComingRange(const MobNet& mob, const Moment& m) const
{
    if (IsGoing(mob))
        return 0.0f;
    const auto when = [](bool holds, float range) { return holds ? range : 0.0f; };
    // Wider than FightRange, so the bot already faces the creature when it comes into range. A
    // Shell counts here even while closed, a Zombie not at all.
    switch (mob.Kind)
    {
    case MobKind::Hisser:
    case MobKind::BlackBone:
    case MobKind::Shell: return 6.0f;
    case MobKind::Weaver: return 5.5f;
    case MobKind::Watcher: return when(_bot.Watchers.MyWatcher(mob, m.Feet), 8.0f);
    case MobKind::NightFlyer: return when(mob.State == MobState::Swoop, 10.0f);
    case MobKind::EmberBoar: return when(mob.State == MobState::Rush, 6.0f);
    default: return 0.0f;
    }
}

const MobNet* BotStrikes::StrikePick(const Moment& m, float yaw) const
{
    const MobNet* best = nullptr;
    float least = BlockIndex::Everywhere;
    for (const MobNet& mob : _bot.Runner.Mobs)
    {
        const Vec3 at = mob.Position();
        const float order = CraftReach::StrikeOrder(m.Feet, at, mob.Kind);
        // Harmless creatures stay in, since one of them in front would take the blow, and Strike
        // has to know of it. The order is compared first, so reach is checked only for one that
        // could still win.
        if (order >= least || !MobKinds::IsStrikeable(mob.Kind) || mob.State == MobState::Crumble ||
            CraftReach::StrikeCheck(m.World, m.Feet, at, mob.Kind, yaw, CraftReach::ServerStrike) != StrikeReach::InReach)
            continue;
        best = &mob;
        least = order;
    }
    return best;
}

const MobNet* BotStrikes::Target(const Moment& m) const
{
    constexpr float Rise = 1.6f, FlyerRise = 1.7f;
    const MobNet* best = nullptr;
    float least = BlockIndex::Everywhere;
    for (const MobNet& mob : _bot.Runner.Mobs)
    {
        const Vec3 at = mob.Position();
        const float distance = Flat::DistanceXZ(m.Feet, at);
        if (distance >= least || std::abs(at.y - m.Feet.y) > (mob.Kind == MobKind::NightFlyer ? FlyerRise : Rise) || JustMissed(mob.Id, m.Now))
            continue;
        const float range = FightRange(mob, m);
        // Sight comes last, so a line is traced only for a creature that is in range and nearer
        // than the best so far.
        if (range <= 0.0f || distance > range || !BotSenses::InSight(m, mob))
            continue;
        best = &mob;
        least = distance;
    }
    return best;
}

// Blows

bool BotStrikes::Strike(const Moment& m)
{
    constexpr float BoneKeep = 2.0f, CloseEnough = 0.3f;
    const MobNet* const target = m.Now >= _strikeOffUntil ? Target(m) : nullptr;
    if (!target)
    {
        LetGo();
        return false;
    }
    if (!HoldTarget(m, *target))
        return false;
    const Vec3 at = target->Position();
    const float yaw = _bot.Aim.YawTo(m, at), distance = Flat::DistanceXZ(m.Feet, at);
    m.Hands.Look = yaw;

    const bool isBone = target->Kind == MobKind::BlackBone;
    // A BlackBone is kept at 2 to 2.6 m: nearer than that the bot steps back while its arm is not
    // ready, and further down it takes no step towards it.
    if (isBone && distance < BoneKeep && !IsReady(m.Now))
        if (const std::optional<Vec3> way = _bot.Legs.SafeWay(m, _bot.Aim.AwayFrom(m, at)))
            m.Step(*way);
    // Asked with the yaw the bot wants, which its head may not have reached yet. StrikeInPassing
    // asks again with the yaw it has.
    const MobNet* const met = StrikePick(m, yaw);
    if (!met)
    {
        const Vec3 closer = Flat::DirectionXZ(m.Feet, at);
        if (!isBone && !_bot.Senses.Withered() && distance > CloseEnough && _bot.Legs.StepAhead(m, closer))
            m.Step(closer);
    }
    else if (!Fair(*met, m))
    {
        // Somebody harmless stands in the way: around them.
        const Vec3 aside = Flat::DirectionXZ(met->Position(), m.Feet);
        if (aside != Zero && _bot.Legs.StepAhead(m, aside))
            m.Step(aside);
    }
    else
        StrikeInPassing(m);
    return true;
}

/// False when it has held on to them for long without a single blow.
bool BotStrikes::HoldTarget(const Moment& m, const MobNet& target)
{
    constexpr double HoldMost = 3.0, StrikeOff = 2.0;
    // The clock is not tied to one creature: a change of target does not restart it, while a blow
    // does.
    if (!_heldSince)
        _heldSince = m.Now;
    if (m.Now - *_heldSince <= HoldMost)
        return true;
    LetGo();
    _strikeOffUntil = m.Now + StrikeOff;
    _bot.Say("no blow at creature {} for {:.0f} s: on with the work a moment", target.Id, HoldMost);
    return false;
}

void BotStrikes::StrikeInPassing(const Moment& m)
{
    if (!IsReady(m.Now) || !_bot.Aim.Steady(m.Now))
        return;
    const MobNet* const met = StrikePick(m, *_bot.Aim.Yaw());
    // Budget is asked last, so only when a blow would really go out.
    if (met && Fair(*met, m) && _bot.Budget(m.Now))
        SendStrike(m, met->Id);
}

void BotStrikes::HoldAndStrike(const Moment& m, const MobNet& mob)
{
    // While the Silent Head or the Elder is being watched, the look stays there, and the blow goes
    // to whoever stands in that line.
    if (!_bot.Stalkers.IsWatching())
        m.LookAt(mob.Position());
    StrikeInPassing(m);
}

void BotStrikes::SendStrike(const Moment& m, uint16_t mob)
{
    constexpr double Every = 0.5;
    _heldSince = m.Now;
    _nextStrike = m.Now + Every;
    _strikeSeq = m.Me.AttackRpc();
    // Misses count against one creature, so another one starts from zero.
    if (mob != _strikeMob)
        _misses = 0;
    _strikeMob = mob;
}

void BotStrikes::Missed(uint16_t mob)
{
    constexpr double Alone = 4.0;
    // There is room for one creature only: a new one takes the place of the last, which may then
    // be a target again at once.
    _missMob = mob;
    _missUntil = _bot.Now() + Alone;
}

void BotStrikes::OnResult(ActionResult result, uint32_t request)
{
    // Answers to earlier blows are ignored; only the latest request counts.
    if (request != _strikeSeq)
        return;
    if (result == ActionResult::Ok)
        _misses = 0;
    if (result != ActionResult::NothingToHit)
        return;
    // After a blow at 10.0 s the arm is ready at 10.5; word at 10.1 that nothing was hit moves
    // this to 10.9. A later time that is already set stays.
    _nextStrike = std::max(_nextStrike, _bot.Now() + 0.8);
    // Other failures neither add to the count nor clear it, so the two misses need not follow
    // directly on each other.
    if (++_misses < 2)
        return;
    _misses = 0;
    Missed(_strikeMob);
    _bot.Say("nothing to hit at creature {} twice: left alone a moment", _strikeMob);
}

void BotStrikes::FaceComing(const Moment& m) const
{
    constexpr float Rise = 3.0f;
    const MobNet* best = nullptr;
    float least = BlockIndex::Everywhere;
    for (const MobNet& mob : _bot.Runner.Mobs)
    {
        const Vec3 at = mob.Position();
        const bool flies = mob.Kind == MobKind::NightFlyer;
        const float distance = flies ? glm::distance(m.Feet, at) : Flat::DistanceXZ(m.Feet, at);
        // For a flyer, height is part of the distance itself. For the others it is a limit: one 2
        // m away but 4 m below is passed over.
        if (distance >= least || (!flies && std::abs(at.y - m.Feet.y) > Rise))
            continue;
        const float range = ComingRange(mob, m);
        if (range <= 0.0f || distance > range || !BotSenses::InSight(m, mob))
            continue;
        best = &mob;
        least = distance;
    }
    if (best)
        m.LookAt(best->Position());
}

}
