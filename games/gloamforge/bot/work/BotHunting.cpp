/*
 * Picks a creature to follow and moves the bot after it, one frame at a time. The two searches
 * give an id for a new job; from then on the prey is looked up in the task by that id each frame,
 * because a creature can vanish in between. Hunt strikes an animal once it is in reach and in
 * sight, while Close just keeps up with a foe. Both move through Chase, which shares its goal cell
 * between frames, so NewJob has to clear it before another creature is followed.
 */
#include "games/gloamforge/bot/work/BotHunting.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"

namespace Zuvo::Games::Gloamforge
{

std::optional<uint16_t> BotHunting::NearestAnimal(const Moment& m, float max) const
{
    // Distance is measured flat, so height has a limit of its own: an animal on a ledge 7 up is
    // passed over however near it is.
    constexpr float Rise = 6.0f;
    std::optional<uint16_t> best;
    for (const MobNet& mob : _bot.Runner.Mobs)
    {
        const float distance = Flat::DistanceXZ(m.Feet, mob.Position());
        if (!MobKinds::IsAnimal(mob.Kind) || mob.State == MobState::Crumble || _bot.Task.MobSkipped(mob.Id) || distance >= max ||
            std::abs(mob.Position().y - m.Feet.y) > Rise)
            continue;
        best = mob.Id;
        // The limit shrinks to the best distance so far, which leaves the nearest one at the end.
        // At equal distance the first one found stays.
        max = distance;
    }
    return best;
}

std::optional<uint16_t> BotHunting::ArcherToFight(const Moment& m) const
{
    constexpr float Rise = 6.0f;
    std::optional<uint16_t> best;
    float least = 14.0f;
    for (const MobNet& mob : _bot.Runner.Mobs)
    {
        const float distance = Flat::DistanceXZ(m.Feet, mob.Position());
        if (mob.Kind != MobKind::BoneArcher || distance >= least || mob.State == MobState::Crumble || mob.State == MobState::Burn ||
            _bot.Task.MobSkipped(mob.Id) || std::abs(mob.Position().y - m.Feet.y) > Rise || _bot.Isles.OnOther(Cell::Of(mob.Position())) ||
            !BotSenses::InSight(m, mob))
            continue;
        best = mob.Id;
        least = distance;
    }
    return best;
}

// Sight renews the time, and four seconds without it end the fight. NewJob sets the same time, so
// a new fight has its full four seconds even if the archer steps behind a wall at once.
bool BotHunting::FightGoesOn(const Moment& m)
{
    constexpr float Far = 22.0f;
    constexpr double Unseen = 4.0;
    const MobNet* const foe = _bot.FindMob(_bot.Task.Prey());
    if (!foe || foe->State == MobState::Crumble || foe->State == MobState::Burn || Flat::DistanceXZ(m.Feet, foe->Position()) > Far)
        return false;
    if (BotSenses::InSight(m, *foe))
        _fightSeenAt = m.Now;
    return m.Now - _fightSeenAt < Unseen;
}

void BotHunting::Hunt(const Moment& m)
{
    constexpr float HuntReach = 2.6f, HuntRise = 1.4f;
    const MobNet* const animal = _bot.FindMob(_bot.Task.Prey());
    if (!animal || animal->State == MobState::Crumble)
        return _bot.Task.End();
    const Vec3 at = animal->Position();
    const float distance = Flat::DistanceXZ(m.Feet, at);
    const bool inReach = distance <= HuntReach && std::abs(at.y - m.Feet.y) <= HuntRise;
    // StrikeAnimal reads this look without asking whether it is set, so it has to be there before
    // the call.
    if (inReach)
        m.Hands.Look = _bot.Aim.YawTo(m, at);
    if (inReach && BotSenses::InSight(m, *animal))
        StrikeAnimal(m, *animal, distance);
    else
        Chase(m, at, 5.0f, inReach);
}

void BotHunting::StrikeAnimal(const Moment& m, const MobNet& animal, float distance)
{
    constexpr float StrikeFrom = 1.6f, AfterMiss = 1.0f, AnimalAim = 12.0f;
    const bool missed = _bot.Strikes.JustMissed(animal.Id, m.Now);
    const Vec3 way = Flat::DirectionXZ(m.Feet, animal.Position());
    // After a miss it closes in to 1.0 instead of 1.6 before it stops stepping.
    if (distance > (missed ? AfterMiss : StrikeFrom) && _bot.Legs.StepAhead(m, way))
        m.Step(way);
    if (missed || !_bot.Strikes.IsReady(m.Now) || !_bot.Aim.Aimed(*m.Hands.Look, m.Now, AnimalAim))
        return;
    // The blow goes out only if the pick along the present yaw is this very animal, not another in
    // front of it. The budget is asked last, so that it isn't drawn on for a blow that can't be
    // sent.
    if (_bot.Strikes.StrikePick(m, *_bot.Aim.Yaw()) == &animal && _bot.Budget(m.Now))
        _bot.Strikes.SendStrike(m, animal.Id);
}

void BotHunting::Close(const Moment& m)
{
    const MobNet* const foe = _bot.FindMob(_bot.Task.Prey());
    if (!foe)
        return _bot.Task.End();
    m.LookAt(foe->Position());
    Chase(m, foe->Position(), 6.0f, false);
}

/// By a way, and the last metres straight on.
void BotHunting::Chase(const Moment& m, const Vec3& at, float straightFrom, bool straight)
{
    constexpr float Level = 0.6f, SprintFrom = 3.0f, There = 0.3f, Near = 1.5f;
    const Cell under = BotLegs::StandCell(m.World, at);
    // A new way is planned only when the creature has moved three cells from the old goal, counted
    // along X plus Z. From 10, 10 to 11, 11 makes two and keeps the way; 12, 11 makes three and
    // replaces it.
    if (!_huntGoal || std::abs(under.X - _huntGoal->X) + std::abs(under.Z - _huntGoal->Z) >= 3)
    {
        _huntGoal = under;
        _bot.Legs.NewGoal();
    }
    const float distance = Flat::DistanceXZ(m.Feet, at);
    const Vec3 way = Flat::DirectionXZ(m.Feet, at);
    const bool isClose = distance <= straightFrom && std::abs(at.y - m.Feet.y) <= Level;
    if (distance > There && (straight || _bot.Legs.HasArrived() || isClose) && _bot.Legs.StepAhead(m, way))
    {
        m.Step(way);
        m.Hands.Sprint = distance > SprintFrom;
        // Walking straight leaves the planned way behind, so it is dropped. The half second keeps
        // it from planning again at each switch between the two.
        if (_bot.Legs.HasPath())
        {
            _bot.Legs.Forget();
            _bot.Legs.PlanNotBefore(m.Now + 0.5);
        }
        return;
    }
    _bot.Legs.Walk(m, *_huntGoal, Near, BotLegs::Errand::Job);
}

}
