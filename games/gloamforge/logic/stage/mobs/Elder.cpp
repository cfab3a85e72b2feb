// The Elder of the last night. Nothing hurts it. A near look holds it, a far one slows it; unseen it steps through the dark,
// puts lights out and carries off whoever it reaches. Each broken heart makes it bolder, the last one fells it.

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float ElderStopShort = 2.4f;    ///< metres from its quarry
constexpr float ElderLightMargin = 0.5f;
constexpr float ElderRimClear = 12.0f;    ///< It rises this far from every player.

}

Mob* CraftStage::Elder()
{
    // It is looked up by id on each call rather than kept as a pointer, so a mob gone from the
    // list isn't reached through an old address.
    return _elder == 0 ? nullptr : FindMob(_elder);
}

void CraftStage::ElderMade(Mob& m)
{
    // It begins in Emerge, and ThinkElder does nothing but drop its path in that state.
    m.State = MobState::Emerge;
    m.CrumbleFor = 3.0f;
    m.StepIn = ElderStepSeconds;
    _elder = m.Id;
    _elderRoseAt = Time;
}

void CraftStage::ThinkElder(Mob& e, float dt)
{
    constexpr float ElderCreep = 0.25f;
    constexpr SnuffRules ElderSnuffs{.Reach = 8.0f, .Seconds = 2.5f, .Rods = true};
    if (e.Is(MobState::Sink) || e.Is(MobState::Emerge))
        return e.DropPath();
    Settle(e, dt);
    // A dead or missing quarry is replaced before anything else looks at it, and the time the old
    // one stood in light is forgotten.
    if (!e.Target || !e.Target->Alive())
    {
        e.Target = PickSilentTarget(nullptr);
        e.TargetLitFor = 0.0f;
    }
    const Seen gaze = ElderGaze(e);
    e.State = gaze == Seen::Held ? MobState::Watched : MobState::Lurk;
    if (e.Target)
        Face(e, e.Target->Position);
    // After taking somebody it rests. It still turns and shows whether it is watched, but it
    // neither takes, steps nor puts out lights.
    if (e.OpenFor > 0.0f)
    {
        e.OpenFor -= dt;
        e.NearTorchFor = 0.0f;
        return;
    }
    // ElderTakes does the taking itself, so it must be asked only when nobody looks. Having taken
    // somebody, the Elder is done for this turn.
    if ((gaze == Seen::Not && ElderTakes(e)) || !e.Target)
        return;
    LeaveLitTarget(e, dt);
    // A near look stops the countdown and a far one lets it run at a quarter of its pace, so a
    // wait of 2 seconds lasts 8.
    e.StepIn -= gaze == Seen::Held ? 0.0f : gaze == Seen::Far ? ElderCreep * dt : dt;
    if (e.StepIn <= 0.0f)
    {
        ElderStep(e, *e.Target);
        // The wait starts over even when ElderStep found no way to go.
        e.StepIn = ElderStepEvery();
    }
    // Any look, near or far, also loses it the time it has spent on a light.
    if (gaze == Seen::Not)
        SnuffLight(e, e.Position + Up, ElderSnuffs, dt);
    else
        e.NearTorchFor = 0.0f;
}

float CraftStage::ElderStepEvery() const
{
    constexpr float ElderBolder = 0.8f;
    // Each broken heart takes a fifth off the wait. After three, 0.8 * 0.8 * 0.8 leaves about 51
    // percent.
    return ElderStepSeconds * std::pow(ElderBolder, static_cast<float>(_heartsBroken));
}

CraftStage::Seen CraftStage::ElderGaze(const Mob& e) const
{
    const float fog = CraftWeather::FogNow(Spec, Now);
    Seen seen = Seen::Not;
    for (const CraftPlayer& p : Players)
    {
        if (!p.Alive() || !Gaze::LooksAtElder(Gen.World, p.Looking(), e.Position, Gaze::ElderSeen(fog)))
            continue;
        // One near look settles it, so the search ends. A far look is only noted, since a later
        // player may still hold it.
        if (glm::distance(p.Eye(), e.Position + Up * Gaze::ElderHead) <= Gaze::ElderHold(fog))
            return Seen::Held;
        seen = Seen::Far;
    }
    return seen;
}

bool CraftStage::ElderTakes(Mob& e)
{
    constexpr float ElderTakeReach = 3.2f, ElderTakeRise = 4.0f, ElderRestSeconds = 6.0f;
    // Reach is measured on the ground and height apart, up to 4 metres up or down. Somebody
    // standing in light can't be taken.
    CraftPlayer* t = Nearest(
        [&](const CraftPlayer& p) { return Flat::DistanceXZ(p.Position, e.Position); }, ElderTakeReach + 0.0001f,
        [&](const CraftPlayer& p) { return std::abs(p.Position.y - e.Position.y) <= ElderTakeRise && !LitAt(p.Position); });
    if (!t)
        return false;
    Face(e, t->Position);
    TakePlayer(*t, e);
    e.DropPath();
    e.OpenFor = ElderRestSeconds;
    e.NearTorchFor = 0.0f;
    return true;
}

// How it walks

void CraftStage::ElderStep(Mob& e, const CraftPlayer& t)
{
    constexpr float ElderStepMeters = 3.5f, LeastStep = 0.4f;
    const Vec3 way = Flat::OnGround(t.Position - e.Position);
    const float distance = glm::length(way);
    // From 5 metres away it goes 2.6 and stops 2.4 short, which is within its taking reach of 3.2.
    // From 2.7 metres only 0.3 would be left, too little for a step. Nearer than 2.4 the step is
    // negative and it stays put as well.
    const float step = std::min(ElderStepMeters, distance - ElderStopShort);
    if (distance < 0.1f || step < LeastStep)
        return;
    const Vec3 direction = way / distance;
    bool whole = false;
    if (const std::optional<Vec3> feet = ElderStepTo(e, direction, step, &whole))
    {
        // Only a full step straight ahead forgets the side it was going round by. After a
        // shortened one the obstacle may still be in the way.
        if (whole)
            _elderRound = {};
        return ElderMoves(e, *feet);
    }
    if (!LitAt(t.Position))  // it doesn't go round for somebody it can't take
        ElderGoesRound(e, t, direction, step);
}

void CraftStage::ElderGoesRound(Mob& e, const CraftPlayer& t, const Vec3& direction, float step)
{
    const auto turn = [&](int turns, int side) {
        // Eighths of a turn to either side
        const float angle = static_cast<float>((turns + 1) * side) * Pi / 4.0f, c = std::cos(angle), s = std::sin(angle);
        return ElderStepTo(e, {direction.x * c - direction.z * s, 0.0f, direction.z * c + direction.x * s}, step);
    };
    // Once it has chosen a side it keeps to it as long as there is a way.
    if (_elderRound.Side != 0 && _elderRound.Elder == e.Id && _elderRound.Quarry == &t)
    {
        // Sides here are relative to the remembered one. It tries 45 and 90 degrees on that side,
        // then the same on the other, and 135 degrees to either side last.
        constexpr struct
        {
            int Turns, Side;
        } Tries[]{{0, 1}, {1, 1}, {0, -1}, {1, -1}, {2, 1}, {2, -1}};
        for (const auto& [turns, same] : Tries)
            if (const std::optional<Vec3> feet = turn(turns, same * _elderRound.Side))
            {
                // A way found on the other side makes that one the remembered side.
                _elderRound.Side *= same;
                return ElderMoves(e, *feet);
            }
        return;
    }
    for (int turns = 0; turns < 3; ++turns)
    {
        const std::optional<Vec3> left = turn(turns, 1), right = turn(turns, -1);
        if (!left && !right)
            continue;
        // At the same angle the spot nearer to the quarry wins, and a tie goes to side 1. A wider
        // angle is tried only if both sides are blocked.
        const bool toLeft = left && (!right || Flat::DistanceXZ(*left, t.Position) <= Flat::DistanceXZ(*right, t.Position));
        _elderRound = {toLeft ? 1 : -1, e.Id, &t};
        return ElderMoves(e, toLeft ? *left : *right);
    }
}

std::optional<Vec3> CraftStage::ElderStepTo(const Mob& e, const Vec3& direction, float step, bool* whole)
{
    constexpr float Shorter = 0.6f;
    const Cell own = Cell::Of(e.Position);
    // A step of 3.5 metres is tried at 3.5, 2.1 and 1.26. The whole flag is written only on
    // success, so callers set it to false first.
    for (int i = 0; i < 3; ++i, step *= Shorter)
        if (const std::optional<Vec3> feet =
                StalkerSpot(e.Position + direction * step, Bodies::StandCellOf(e.Position).Y, &own, true))
        {
            if (whole)
                *whole = i == 0;
            return feet;
        }
    return std::nullopt;
}

void CraftStage::ElderMoves(Mob& e, const Vec3& feet)
{
    // The position jumps, so a path laid from the old place no longer fits.
    e.DropPath();
    e.Position = feet;
}

// How it comes and goes

bool CraftStage::RiseElder()
{
    // Without a quarry the search stops at the first dark spot, so a rim with none is found out
    // before a quarry is picked.
    if (!ElderRimSpot(nullptr))
        return false;
    CraftPlayer* quarry = PickSilentTarget(nullptr);
    const std::optional<Vec3> feet = quarry ? ElderRimSpot(quarry) : std::nullopt;
    if (!feet)
        return false;
    Mob& e = MakeCreature(MobKind::ElderSilent, *feet);
    e.Target = quarry;
    Face(e, quarry->Position);
    EmitMob(CraftEventKind::ElderRises, e, quarry);
    return true;
}

/// At the edge of the land, in the dark. With a quarry: where a dark way leads to them, as far from everybody as can be.
std::optional<Vec3> CraftStage::ElderRimSpot(const CraftPlayer* quarry)
{
    if (Anchors().empty())
        return std::nullopt;
    // The rim is collected once and then reused, as the search runs over each column of the world.
    if (_elderRim.empty())
        FindElderRim();
    std::optional<Vec3> best;
    bool darkWay = false;
    float farthest = 0.0f, nearest = Unlimited;
    for (const Int2& column : _elderRim)
    {
        const Vec3 middle = Cell{column.x, 0, column.y}.Feet();
        float near = Unlimited;
        for (const CraftPlayer* p : _anchors)
            near = std::min(near, Flat::DistanceXZ(p->Position, middle));
        // Once a dark way is known, only a column farther from its nearest player can beat it.
        // With the best at 20 metres, one at 18 is skipped before the costlier tests.
        if (near < ElderRimClear || (darkWay && near <= farthest))
            continue;
        const Cell c{column.x, StandingNear(column.x, Gen.Plateau, column.y, StalkerCells, 6), column.y};
        if (c.Y < 0 || KeepsOutOfLava(c) || LitAt(c.Feet(), 1.0f))
            continue;
        if (!quarry)
            return c.Feet();
        const float toQuarry = Flat::DistanceXZ(c.Feet(), quarry->Position);
        if (DarkWay(c.Feet(), quarry->Position))
        {
            darkWay = true;
            farthest = near;
            best = c.Feet();
        }
        else if (!darkWay && toQuarry < nearest)
        {
            nearest = toQuarry;
            best = c.Feet();
        }
    }
    return best;
}

void CraftStage::FindElderRim()
{
    for (int z = 0; z < World().SizeZ(); ++z)
        for (int x = 0; x < World().SizeX(); ++x)
            if (OnHomeLand(x, z) && std::any_of(std::begin(Sides), std::end(Sides),
                                                [&](const Int2& side) { return !OnHomeLand(x + side.x, z + side.y); }))
                _elderRim.push_back({x, z});
}

bool CraftStage::DarkWay(const Vec3& from, const Vec3& to)
{
    constexpr float ElderWayStep = 0.5f;
    const Vec3 way = to - from;
    const float length = Flat::DistanceXZ(from, to), last = length - ElderStopShort;
    // The way is sampled each half metre up to 2.4 metres before the goal. For 5.3 metres that
    // gives 0.5 to 2.5 and then 2.9, where min cuts off the last sample. A very short way has no
    // samples and counts as dark.
    for (float s = ElderWayStep; s < last + ElderWayStep / 2.0f; s += ElderWayStep)
    {
        const Vec3 at = from + way * (std::min(s, last) / length);
        const Cell c = Cell::Of(at);
        if (!OnHomeLand(c.X, c.Z) || LitAt(at, ElderLightMargin))
            return false;
    }
    return true;
}

void CraftStage::ElderEnds(Mob& e, MobState how)
{
    constexpr float ElderSinkSeconds = 3.0f;  // and as long to crumble
    e.State = how;
    e.CrumbleFor = ElderSinkSeconds;
    e.OpenFor = 0.0f;
    e.DropPath();
    // Without a target it no longer holds on to a player while it goes.
    e.Target = nullptr;
}

}
