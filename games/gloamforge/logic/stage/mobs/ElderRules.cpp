/*
 * Runs a stalker that rises at the dark rim of the land on a finale night, closes in on a quarry
 * in jumps and sinks away when the night is over. Tick owns its coming and going: it counts the
 * rising and sinking time and tries Rise when none is out. Think owns the hunt and stands aside in
 * those two states. Looks from players decide whether it may take, step or put out lights. Both
 * halves share the mob's id, and _round remembers the way around an obstacle from one step to the
 * next.
 */
#include "games/gloamforge/logic/stage/mobs/ElderRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float ElderStepSeconds = 2.0f;
constexpr float ElderStopShort = 2.4f;    ///< metres from its quarry
constexpr float ElderLightMargin = 0.5f;
constexpr float ElderRimClear = 12.0f;    ///< It rises this far from every player.

}

Mob* ElderRules::Out()
{
    // An id may outlive its mob, so a set _id doesn't prove that one is found. Tick clears such an
    // id.
    return _id == 0 ? nullptr : Stage.FindMob(_id);
}

void ElderRules::Made(Mob& m)
{
    m.State = MobState::Emerge;
    // Tick counts these three seconds down and then changes the state to Lurk.
    m.StateEndsIn = 3.0f;
    m.Stalker.StepIn = ElderStepSeconds;
    _id = m.Id;
    _roseAt = Stage.Time;
}

void ElderRules::Think(Mob& e, float dt)
{
    constexpr float ElderCreep = 0.25f;
    constexpr SnuffRules ElderSnuffs{.Reach = 8.0f, .Seconds = 2.5f, .Rods = true};
    // Rising and sinking are timed in Tick, so there is no hunt, gaze or target change here
    // meanwhile.
    if (e.Is(MobState::Sink) || e.Is(MobState::Emerge))
        return e.DropPath();
    Stage.Walking.Settle(e, dt);
    if (!e.Target || !e.Target->Alive())
    {
        e.Target = Stage.Silent.PickTarget(nullptr);
        e.Stalker.TargetLitFor = 0.0f;
    }
    const Seen gaze = GazeAt(e);
    e.State = gaze == Seen::Held ? MobState::Watched : MobState::Lurk;
    if (e.Target)
        Stage.Walking.Face(e, e.Target->Position);
    // The rest follows a taking. Facing and gaze are already up to date by then, but the countdown
    // to the next step stands still.
    if (e.Elder.RestFor > 0.0f)
    {
        e.Elder.RestFor -= dt;
        e.Stalker.NearTorchFor = 0.0f;
        return;
    }
    // Takes acts as well as answers, so the gaze has to be tested before it. With no target left
    // there is nobody to step towards either.
    if ((gaze == Seen::Not && Takes(e)) || !e.Target)
        return;
    Stage.Silent.LeaveLitTarget(e, dt);
    // Being held freezes the countdown, and a far look lets through a quarter of dt. Unseen, it
    // runs at full pace.
    e.Stalker.StepIn -= gaze == Seen::Held ? 0.0f : gaze == Seen::Far ? ElderCreep * dt : dt;
    if (e.Stalker.StepIn <= 0.0f)
    {
        Step(e, *e.Target);
        // A blocked step costs the full wait too, so it doesn't search for a way again on each
        // tick.
        e.Stalker.StepIn = StepEvery();
    }
    if (gaze == Seen::Not)
        Stage.Silent.SnuffLight(e, e.Position + Up, ElderSnuffs, dt);
    else
        e.Stalker.NearTorchFor = 0.0f;
}

float ElderRules::StepEvery() const
{
    constexpr float ElderBolder = 0.8f;
    // With no broken heart this is 2 seconds, with one 1.6 and with three about 1.02.
    return ElderStepSeconds * std::pow(ElderBolder, static_cast<float>(Stage.Finale.HeartsBroken()));
}

ElderRules::Seen ElderRules::GazeAt(const Mob& e) const
{
    const float fog = CraftWeather::FogNow(Spec, Stage.Now);
    Seen seen = Seen::Not;
    for (const CraftPlayer& p : Stage.Players)
    {
        if (!p.Alive() || !Gaze::LooksAtElder(Gen.World, p.Looking(), e.Position, Gaze::ElderSeen(fog)))
            continue;
        // The nearest kind of look outranks the rest, whoever gives it, so the loop can end here
        // but not at a far look.
        if (glm::distance(p.Eye(), e.Position + Up * Gaze::ElderHead) <= Gaze::ElderHold(fog))
            return Seen::Held;
        seen = Seen::Far;
    }
    return seen;
}

bool ElderRules::Takes(Mob& e)
{
    constexpr float ElderTakeReach = 3.2f, ElderTakeRise = 4.0f, ElderRestSeconds = 6.0f;
    // Whoever is nearest is taken, not only the quarry, as long as they stand in the dark and
    // within 4 metres of its height.
    CraftPlayer* t =
        Stage.Nearest([&](const CraftPlayer& p) { return Flat::DistanceXZ(p.Position, e.Position); }, ElderTakeReach + 0.0001f,
                      [&](const CraftPlayer& p) {
                          return std::abs(p.Position.y - e.Position.y) <= ElderTakeRise && !Stage.LitAt(p.Position);
                      });
    if (!t)
        return false;
    Stage.Walking.Face(e, t->Position);
    Stage.Silent.TakePlayer(*t, e);
    e.DropPath();
    // For six seconds Think gets no further than the rest check, which gives the other players
    // time.
    e.Elder.RestFor = ElderRestSeconds;
    e.Stalker.NearTorchFor = 0.0f;
    return true;
}

// How it walks

void ElderRules::Step(Mob& e, const CraftPlayer& t)
{
    constexpr float ElderStepMeters = 3.5f, LeastStep = 0.4f;
    const Vec3 way = Flat::OnGround(t.Position - e.Position);
    const float distance = glm::length(way);
    // At 10 metres the full 3.5 is used, at 5 only 2.6. The 2.4 metres kept free are less than the
    // reach of Takes, so it can still take from where it stops.
    const float step = std::min(ElderStepMeters, distance - ElderStopShort);
    if (distance < 0.1f || step < LeastStep)
        return;
    const Vec3 direction = way / distance;
    bool whole = false;
    if (const std::optional<Vec3> feet = StepTo(e, direction, step, &whole))
    {
        // A shortened step keeps the remembered side, so it doesn't swing back and forth along the
        // same obstacle.
        if (whole)
            _round = {};
        return MoveTo(e, *feet);
    }
    if (!Stage.LitAt(t.Position))    // it doesn't go round for somebody it can't take
        GoRound(e, t, direction, step);
}

void ElderRules::GoRound(Mob& e, const CraftPlayer& t, const Vec3& direction, float step)
{
    const auto turn = [&](int turns, int side) {
        // Eighths of a turn to either side
        const float angle = static_cast<float>((turns + 1) * side) * Pi / 4.0f, c = std::cos(angle), s = std::sin(angle);
        return StepTo(e, {direction.x * c - direction.z * s, 0.0f, direction.z * c + direction.x * s}, step);
    };
    // Once it has chosen a side it keeps to it as long as there is a way.
    if (_round.Side != 0 && _round.Elder == e.Id && _round.Quarry == &t)
    {
        // Turns 0, 1 and 2 mean 45, 90 and 135 degrees. The kept side comes first for the two
        // smaller ones, and leading back at 135 degrees is the last resort.
        constexpr struct
        {
            int Turns, Side;
        } Tries[]{{0, 1}, {1, 1}, {0, -1}, {1, -1}, {2, 1}, {2, -1}};
        for (const auto& [turns, same] : Tries)
            if (const std::optional<Vec3> feet = turn(turns, same * _round.Side))
            {
                // Side is 1 or -1, so multiplying by -1 switches the memory to the side that
                // worked.
                _round.Side *= same;
                return MoveTo(e, *feet);
            }
        return;
    }
    for (int turns = 0; turns < 3; ++turns)
    {
        const std::optional<Vec3> left = turn(turns, 1), right = turn(turns, -1);
        if (!left && !right)
            continue;
        // Both sides are tried at each angle before a wider one, and the spot nearer to the quarry
        // is chosen. If all three angles fail, it stays and remembers no side.
        const bool toLeft = left && (!right || Flat::DistanceXZ(*left, t.Position) <= Flat::DistanceXZ(*right, t.Position));
        _round = {toLeft ? 1 : -1, e.Id, &t};
        return MoveTo(e, toLeft ? *left : *right);
    }
}

std::optional<Vec3> ElderRules::StepTo(const Mob& e, const Vec3& direction, float step, bool* whole)
{
    constexpr float Shorter = 0.6f;
    const Cell own = Cell::Of(e.Position);
    // Each try is 0.6 times the one before, so 3.5 metres become 2.1 and then 1.26. The height
    // searched from stays that of its present stand cell.
    for (int i = 0; i < 3; ++i, step *= Shorter)
        if (const std::optional<Vec3> feet =
                Stage.Silent.StalkerSpot(e.Position + direction * step, Bodies::StandCellOf(e.Position).Y, &own, true))
        {
            if (whole)
                *whole = i == 0;
            return feet;
        }
    return std::nullopt;
}

void ElderRules::MoveTo(Mob& e, const Vec3& feet)
{
    e.DropPath();
    e.Position = feet;
}

// How it comes and goes

bool ElderRules::Rise()
{
    // This first search asks only for any dark spot and returns at the first, before a quarry is
    // chosen.
    if (!RimSpot(nullptr))
        return false;
    CraftPlayer* quarry = Stage.Silent.PickTarget(nullptr);
    // With a quarry the whole rim is weighed. No quarry or no spot means no Elder is made.
    const std::optional<Vec3> feet = quarry ? RimSpot(quarry) : std::nullopt;
    if (!feet)
        return false;
    Mob& e = Stage.Creatures.Make(MobKind::ElderSilent, *feet);
    e.Target = quarry;
    Stage.Walking.Face(e, quarry->Position);
    Stage.EmitMob(CraftEventKind::ElderRises, e, quarry);
    return true;
}

/// At the edge of the land, in the dark. With a quarry: where a dark way leads to them, as far from everybody as can be.
std::optional<Vec3> ElderRules::RimSpot(const CraftPlayer* quarry)
{
    const std::vector<CraftPlayer*>& anchors = Stage.Anchors();
    if (anchors.empty())
        return std::nullopt;
    // An empty list means not yet searched. Later calls use the columns found then.
    if (_rim.empty())
        FindRim();
    std::optional<Vec3> best;
    bool darkWay = false;
    float farthest = 0.0f, nearest = Unlimited;
    for (const Int2& column : _rim)
    {
        const Vec3 middle = Cell{column.x, 0, column.y}.Feet();
        float near = Unlimited;
        for (const CraftPlayer* p : anchors)
            near = std::min(near, Flat::DistanceXZ(p->Position, middle));
        // A column within 12 metres of an anchor is out. After a dark way is found, so is one no
        // farther from its nearest anchor than the best so far.
        if (near < ElderRimClear || (darkWay && near <= farthest))
            continue;
        const Cell c{column.x, Stage.Walking.StandingNear(column.x, Gen.Plateau, column.y, StalkerCells, 6), column.y};
        if (c.Y < 0 || Stage.Walking.KeepsOutOfLava(c) || Stage.LitAt(c.Feet(), 1.0f))
            continue;
        if (!quarry)
            return c.Feet();
        const float toQuarry = Flat::DistanceXZ(c.Feet(), quarry->Position);
        // A dark way beats any spot without one. Among dark ways the farthest from everybody wins,
        // among the others the nearest to the quarry.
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

void ElderRules::FindRim()
{
    for (int z = 0; z < World().SizeZ(); ++z)
        for (int x = 0; x < World().SizeX(); ++x)
            if (Stage.Crystals.OnHomeLand(x, z) && std::any_of(std::begin(Sides), std::end(Sides), [&](const Int2& side) {
                    return !Stage.Crystals.OnHomeLand(x + side.x, z + side.y);
                }))
                _rim.push_back({x, z});
}

bool ElderRules::DarkWay(const Vec3& from, const Vec3& to)
{
    constexpr float ElderWayStep = 0.5f;
    const Vec3 way = to - from;
    const float length = Flat::DistanceXZ(from, to), last = length - ElderStopShort;
    // The starting point isn't tested here, as RimSpot has already checked its light. The half
    // step added to the end lets min place a last sample exactly at the stopping point.
    for (float s = ElderWayStep; s < last + ElderWayStep / 2.0f; s += ElderWayStep)
    {
        const Vec3 at = from + way * (std::min(s, last) / length);
        const Cell c = Cell::Of(at);
        if (!Stage.Crystals.OnHomeLand(c.X, c.Z) || Stage.LitAt(at, ElderLightMargin))
            return false;
    }
    return true;
}

void ElderRules::End(Mob& e, MobState how)
{
    constexpr float ElderSinkSeconds = 3.0f;    // and as long to crumble
    // Used for sinking at the end of the night and for crumbling, with the same three seconds.
    // Clearing the rest and the target ends the hunt at once.
    e.State = how;
    e.StateEndsIn = ElderSinkSeconds;
    e.Elder.RestFor = 0.0f;
    e.DropPath();
    e.Target = nullptr;
}

void ElderRules::Tick(float dt)
{
    constexpr float ElderComesAfter = 10.0f, ElderRiseRetry = 1.0f;    // seconds into the night; between attempts
    // In other stages this goes on only while an Elder is out, so one made there is still timed
    // and sent away.
    if (!Stage.Running() || (Spec.Kind != StageKind::Finale && _id == 0))
        return;
    const bool night = Stage.Now.Part == DayPart::Night;
    if (Mob* e = Out(); e && !e->Is(MobState::Crumble))
    {
        if (e->Is(MobState::Sink) || e->Is(MobState::Emerge))
            e->StateEndsIn -= dt;
        if (e->Is(MobState::Sink) && e->StateEndsIn <= 0.0f)
            Leave(*e);
        else if (!e->Is(MobState::Sink))
        {
            // The rise ends before the night is checked, but a rise still under way is cut short
            // as well when the night is over.
            if (e->Is(MobState::Emerge) && e->StateEndsIn <= 0.0f)
                e->State = MobState::Lurk;
            if (!night)
                End(*e, MobState::Sink);
        }
    }
    else if (_id != 0)
    {
        // Reached when the mob is crumbling or no longer found. Forgetting the id lets Tick go on
        // without it, and the next try waits at least a second.
        _id = 0;
        _retryAt = Stage.Time + ElderRiseRetry;
    }
    // A new one comes only in a finale, at least 10 seconds into the night, with none out and none
    // fallen for good.
    if (Spec.Kind != StageKind::Finale || _id != 0 || Stage.Finale.ElderFallen() || !night ||
        Stage.Now.PartElapsed < ElderComesAfter || Stage.Time < _retryAt)
        return;
    // The next attempt is set before this one, so a failed Rise, which may search the whole rim,
    // runs at most once a second.
    _retryAt = Stage.Time + ElderRiseRetry;
    Rise();
}

void ElderRules::Leave(Mob& e)
{
    // The event needs the mob, so it goes out first. After the erase, e refers to nothing and must
    // not be used by the caller.
    Stage.EmitMob(CraftEventKind::ElderGone, e);
    _id = 0;
    std::erase_if(Stage.Mobs, [&](const Mob& m) { return &m == &e; });
}

void ElderRules::NightEnds()
{
    // Here it vanishes at once, without sinking. A crumbling one is left to finish.
    if (Mob* e = Out(); e && !e->Is(MobState::Crumble))
        Leave(*e);
}

bool ElderRules::JustRose() const
{
    constexpr float ElderAwe = 3.0f;
    // True for the first three seconds after Made, as long as the rising itself is set to last.
    return Stage.Time - _roseAt < ElderAwe;
}

}
