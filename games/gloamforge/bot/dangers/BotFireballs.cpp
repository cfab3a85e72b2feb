/*
 * Keeps track of shots in flight, picks the one that will reach the bot soonest and strikes it
 * back. OnFlight, MarkReturned and ForgetFire keep the slots up to date. Watch has to run before
 * Comes and ReturnFire, which rely on the threat it leaves behind.
 */
#include "games/gloamforge/bot/dangers/BotFireballs.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"

namespace Zuvo::Games::Gloamforge
{

void BotFireballs::OnFlight(const LaunchNet& launch)
{
    // Watch reckons with a straight course, which a falling shot doesn't keep.
    if (Flight::Falls(launch.Kind))
        return;
    auto slot = std::ranges::find_if(_fires, [&](const Fire& fire) { return fire.Live && fire.Launch.Id == launch.Id; });
    // News of a known shot keeps the time it was first seen, so the reaction time doesn't start
    // over. One sent by a player starts unseen.
    const bool isKnown = slot != _fires.end() && !launch.ByPlayer;
    // Free slots count as -1 and are taken first; when all are live, the oldest gives way.
    if (slot == _fires.end())
        slot = std::ranges::min_element(_fires, {}, [](const Fire& fire) { return fire.Live ? fire.At : -1.0; });
    *slot = {true, launch, _bot.Now(), isKnown ? slot->SeenAt : std::nullopt};
}

void BotFireballs::MarkReturned(uint16_t id)
{
    for (Fire& fire : _fires)
        if (fire.Live && fire.Launch.Id == id)
            fire.Launch.ByPlayer = true;
}

void BotFireballs::ForgetFire(uint16_t id)
{
    for (Fire& fire : _fires)
        fire.Live &= fire.Launch.Id != id;
}

void BotFireballs::Watch(const Moment& m)
{
    constexpr double FireLife = 9.0;
    constexpr float FireMiss = 1.8f;
    const Vec3 chest = m.Feet + Up * FireChest;
    _threat = nullptr;
    _threatIn = BlockIndex::Everywhere;
    for (Fire& fire : _fires)
    {
        const Vec3 at = fire.Place(m.Now), velocity = fire.Launch.Velocity;
        fire.Live = fire.Live && m.Now - fire.At <= FireLife && !m.World.IsSolid(Cell::Of(at));
        if (!fire.Live || fire.Launch.ByPlayer || (fire.Launch.Kind != ProjectileKind::Fireball && fire.Launch.Kind != ProjectileKind::Orb))
            continue;
        if (!fire.SeenAt && m.World.LineOfSight(m.Eye(), at))
            fire.SeenAt = m.Now;
        const float speed2 = glm::dot(velocity, velocity);
        // Seconds until the shot is closest to the chest: 10 m straight ahead at 5 m/s gives 50 /
        // 25 = 2. Below zero it has already passed, and one that hardly moves gets -1, so both are
        // skipped.
        const float in = speed2 >= 0.0001f ? glm::dot(chest - at, velocity) / speed2 : -1.0f;
        // The shot must pass within 1.8 m of the chest, sooner than the threat found so far, with
        // nothing solid between.
        if (in < 0.0f || in >= _threatIn || glm::distance(chest, at + velocity * in) > FireMiss || !m.World.LineOfSight(at, chest))
            continue;
        _threat = &fire;
        _threatIn = in;
        _threatAt = at;
    }
}

bool BotFireballs::Comes(const Moment& m) const
{
    return _threat && _threat->Launch.Kind == ProjectileKind::Fireball && _threat->SeenAt && m.Now - *_threat->SeenAt >= _bot.Reaction();
}

bool BotFireballs::ReturnFire(const Moment& m)
{
    constexpr float FireFace = 1.0f;
    constexpr CraftReach::StrikeLimits ReturnReach{2.0f, 0.36f, 0.36f};
    if (!_threat || _threatIn > FireFace || !_threat->SeenAt || m.Now - *_threat->SeenAt < _bot.Reaction())
        return false;
    m.Hands.Look = _bot.Aim.YawTo(m, _threatAt);
    // The look has to stay on the fireball to settle, so the frame is taken even while the blow
    // can't be sent yet.
    if (!_bot.Strikes.IsReady(m.Now) || !_bot.Aim.Steady(m.Now) ||
        !CraftReach::FireballInReach(m.World, m.Eye(), *_bot.Aim.Yaw(), _threatAt, ReturnReach))
        return true;
    // A creature in the line of the look would take the blow instead of the fireball.
    if (const MobNet* const met = _bot.Strikes.StrikePick(m, *_bot.Aim.Yaw()); met && !_bot.Strikes.Fair(*met, m))
        return true;
    if (!_bot.Budget(m.Now))
        return true;
    _bot.Strikes.NextStrikeAt(m.Now + 0.5);
    _returnSeq = m.Me.AttackRpc();
    _bot.Say("strike the fireball {} back ({:.1f} m off)", _threat->Launch.Id, glm::distance(m.Eye(), _threatAt));
    return true;
}

void BotFireballs::OnResult(ActionResult result, uint32_t request)
{
    // A blow that met nothing or came too early asks for another in 0.1 s, rather than the half
    // second asked for when it was sent.
    if (request == _returnSeq && (result == ActionResult::NothingToHit || result == ActionResult::Cooldown))
        _bot.Strikes.NextStrikeAt(_bot.Now() + 0.1);
}

}
