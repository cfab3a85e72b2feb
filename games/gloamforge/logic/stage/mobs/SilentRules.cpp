/*
 * Runs a stalker that hunts players in the dark. Tick is the entry: it removes the stalker when
 * the night or its conditions end, hands one that is out to Think, or counts down to placing a new
 * one through PickTarget and Spot. Think decides between vanishing in light, taking the prey and
 * stepping closer. _cooldown and _nightElapsed carry the timing between ticks, and NightFalls has
 * to reset them for a new night, because Tick only adds to the elapsed time.
 */
#include "games/gloamforge/logic/stage/mobs/SilentRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float TakenSeconds = 4.0f;
constexpr float SilentHeadHeight = 3.3f, SilentLowMark = 1.8f;    ///< what a look can meet

}

// One that is taking somebody doesn't count, so the cooldown for the next can run while it is
// still in the list. The pointer leads into Stage.Mobs; don't keep it across changes to that list.
Mob* SilentRules::Out()
{
    const auto found = std::find_if(Stage.Mobs.begin(), Stage.Mobs.end(),
                                    [](const Mob& m) { return m.Kind == MobKind::SilentHead && !m.Is(MobState::Take); });
    return found == Stage.Mobs.end() ? nullptr : &*found;
}

Mob& SilentRules::Add(const Vec3& feet)
{
    Mob& sh = Stage.Creatures.New(MobKind::SilentHead, feet);
    sh.State = MobState::Lurk;
    sh.Stalker.StepIn = Spec.SilentStepSeconds;
    return sh;
}

void SilentRules::Tick(float dt)
{
    constexpr float FirstAfter = 15.0f;    ///< seconds into a night
    constexpr float AppearsNear = 20.0f, AppearsFar = 30.0f;
    if (Stage.Now.Part == DayPart::Night)
        _nightElapsed += dt;
    Mob* sh = Out();
    if (Stage.Now.Part != DayPart::Night || !Spec.SilentOn(Stage.Now.Night) || Stage.Storms.HeartBroken)
        return sh ? Vanish(*sh) : void();
    if (sh)
        return Think(*sh, dt);
    // Runs while none is out. It stays at or below zero when no place is found, so the search is
    // repeated on the next tick.
    _cooldown -= dt;
    if (_nightElapsed < FirstAfter || _cooldown > 0.0f)
        return;
    CraftPlayer* prey = PickTarget(nullptr);
    const std::optional<Vec3> feet = prey ? Spot(*prey, AppearsNear, AppearsFar) : std::nullopt;
    if (!feet)
        return;
    Mob& come = Add(*feet);
    come.Target = prey;
    Stage.Walking.Face(come, prey->Position);
    Stage.EmitMob(CraftEventKind::SilentAppears, come, prey);
}

void SilentRules::Think(Mob& sh, float dt)
{
    constexpr float BackAfterLight = 12.0f, TakeReach = 2.3f, TakeRise = 3.0f;
    constexpr float WatchedCreep = 0.25f, NightsBolder = 0.15f;
    constexpr SnuffRules SilentSnuffs{.Reach = 7.5f, .Seconds = 4.0f, .Rods = false};
    Stage.Walking.Settle(sh, dt);
    if (!sh.Target || !sh.Target->Alive())
        sh.Target = PickTarget(nullptr);
    if (!sh.Target)
        return;
    // The light test comes before the prey is looked at, so light ends the visit even with
    // somebody in reach. Vanish erases sh from the list, hence the immediate return.
    if (Stage.LitAt(sh.Position))
    {
        _cooldown = BackAfterLight;
        return Vanish(sh);
    }
    const bool watched = IsWatched(sh);
    sh.State = watched ? MobState::Watched : MobState::Lurk;
    Stage.Walking.Face(sh, sh.Target->Position);
    LeaveLitTarget(sh, dt);
    CraftPlayer& prey = *sh.Target;
    if (!watched && Flat::DistanceXZ(sh.Position, prey.Position) <= TakeReach &&
        std::abs(sh.Position.y - prey.Position.y) <= TakeRise && !Stage.LitAt(prey.Position))
        return Take(prey, sh);

    const float pace = !watched ? 1.0f : Spec.SilentCreepsWatched ? WatchedCreep : 0.0f;
    // Being watched slows or stops the countdown without resetting it. Each night past the first
    // adds 15 percent: on night 3 it runs at 1.3 times the pace, or at 0.325 when watched with
    // creeping on.
    sh.Stalker.StepIn -= pace * dt * (1.0f + NightsBolder * static_cast<float>(Stage.Now.Night - 1));
    if (sh.Stalker.StepIn <= 0.0f)
    {
        StepToward(sh, prey);
        sh.Stalker.StepIn = Spec.SilentStepSeconds * Stage.Rng.Range(0.8f, 1.2f);
    }
    // Not called while watched, so the time already spent on a torch is held, not reset.
    if (!watched && Spec.SilentSnuffsTorches)
        SnuffLight(sh, sh.Position, SilentSnuffs, dt);
}

void SilentRules::Vanish(Mob& sh)
{
    Stage.EmitMob(CraftEventKind::SilentGone, sh);
    std::erase_if(Stage.Mobs, [&](const Mob& m) { return &m == &sh; });
}

/// Behind them if possible.
std::optional<Vec3> SilentRules::Spot(const CraftPlayer& t, float min, float max)
{
    constexpr int Tries = 50;
    constexpr float BehindSpread = 1.1f;    ///< radians
    const Vec3 behind = -HeadingVector(t.Yaw);
    const float base = std::atan2(behind.z, behind.x);
    for (int i = 0; i < Tries; ++i)
    {
        // The first 25 tries stay within 1.1 radians of straight behind; the other 25 take the
        // full circle, so a wall at the player's back doesn't rule out a visit.
        const float spread = i < Tries / 2 ? BehindSpread : Pi;
        const float angle = base + Stage.Rng.Range(-spread, spread);
        const Cell column = Cell::Of(Stage.Walking.Toward(t.Position, angle, Stage.Rng.Range(min, max)));
        const Cell c{column.X, Stage.Walking.StandingNear(column.X, column.Y, column.Z, StalkerCells, 5), column.Z};
        if (c.Y >= 0 && !Stage.LitAt(c.Feet(), 1.0f) && !Stage.Walking.KeepsOutOfLava(c))
            return c.Feet();
    }
    return std::nullopt;
}

// Any living player counts, not just the prey. Sight reaches 45 m at a fog value of 0 and 12 m at
// 1; a cosine of 0.84 is about 33 degrees to either side. Within 0.5 m sideways the facing test is
// skipped, since the flat direction means little there.
bool SilentRules::IsWatched(const Mob& sh) const
{
    constexpr float FacingCos = 0.84f, OnTop = 0.5f;
    const float far = 12.0f + 33.0f * (1.0f - CraftWeather::FogNow(Spec, Stage.Now));
    const Vec3 head = sh.Position + Up * SilentHeadHeight;
    return std::any_of(Stage.Players.begin(), Stage.Players.end(), [&](const CraftPlayer& p) {
        const Vec3 eye = p.Eye();
        if (!p.Alive() || glm::distance(eye, head) > far ||
            (Flat::DistanceXZ(eye, head) > OnTop && Gaze::FacingCos(p.Yaw, head - eye) < FacingCos))
            return false;
        return Gen.World.LineOfSight(eye, head) || Gen.World.LineOfSight(eye, sh.Position + Up * SilentLowMark);
    });
}

void SilentRules::Take(CraftPlayer& t, Mob& sh)
{
    constexpr float RestFirst = 22.0f, RestLast = 14.0f;    ///< seconds until it is back, over the first half of the stages
    TakePlayer(t, sh);
    sh.State = MobState::Take;
    sh.StateEndsIn = 0.8f;
    // Starts to run on the next tick, because Out skips a mob in the Take state.
    _cooldown = Lerp(RestFirst, RestLast, StageSpec::FirstHalf(Spec.Stage));
}

void SilentRules::StepToward(Mob& sh, const CraftPlayer& t)
{
    constexpr float StopsShort = 1.8f, LeastStep = 0.4f, Shorter = 0.6f;
    const Vec3 way = Flat::OnGround(t.Position - sh.Position);
    const float distance = glm::length(way);
    // Nearer than 2.2 m no step is left (2.2 - 1.8 = 0.4), but that is inside the 2.3 m from which
    // Think takes somebody. From 5 m, if the spec allows such a step, the tries are 3.2, 1.92 and
    // about 1.15 m.
    float step = std::min(Spec.SilentStepMeters, distance - StopsShort);
    if (distance < 0.1f || step < LeastStep)
        return;
    // The level passed on is the target's, not its own, so that it can follow up or down.
    for (int i = 0; i < 3; ++i, step *= Shorter)
        if (const std::optional<Vec3> feet = StalkerSpot(sh.Position + way * (step / distance), Cell::Of(t.Position).Y))
        {
            sh.Position = *feet;
            return;
        }
}

/// Where a stalker can stand in the dark, in a column or the nearest ones.
std::optional<Vec3> SilentRules::StalkerSpot(const Vec3& at, int level, const Cell* butNot, bool homeLandOnly)
{
    constexpr Int2 Columns[]{{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}};
    const Cell aim = Cell::Of(at);
    for (const Int2& off : Columns)
    {
        const int x = aim.X + off.x, z = aim.Z + off.y;
        if ((butNot && butNot->X == x && butNot->Z == z) || (homeLandOnly && !Stage.Crystals.OnHomeLand(x, z)))
            continue;
        const Cell c{x, Stage.Walking.StandingNear(x, level, z, StalkerCells, 4), z};
        if (c.Y >= 0 && !Stage.LitAt(c.Feet(), 0.5f) && !Stage.Walking.KeepsOutOfLava(c))
            return c.Feet();
    }
    return std::nullopt;
}

// What the Silent and the Elder share

CraftPlayer* SilentRules::PickTarget(const CraftPlayer* except)
{
    constexpr float InLight = -100.0f, MostApart = 30.0f;
    constexpr float SilentBeaconMost = 78.0f, BeaconPull = 0.3f;    ///< metres; the score of each
    CraftPlayer* best = nullptr;
    float bestScore = -Unlimited;
    for (CraftPlayer& p : Stage.Players)
    {
        if (!p.Alive() || &p == except)
            continue;
        // It likes those in the dark who are far from the others and from the beacon.
        float apart = MostApart;
        for (const CraftPlayer& other : Stage.Players)
            if (&other != &p && other.Alive())
                apart = std::min(apart, glm::distance(other.Position, p.Position));
        const float away = std::min(glm::distance(p.Position, Gen.Beacon.Center()), SilentBeaconMost);
        // Distance to others gives at most 30, the beacon 78 * 0.3 = 23.4 and chance 4, together
        // 57.4. The -100 for light therefore puts a lit player below any dark one, yet a lit one
        // is still picked when nobody else is left.
        const float score =
            (Stage.LitAt(p.Position) ? InLight : 0.0f) + apart + away * BeaconPull + Stage.Rng.Range(0.0f, 4.0f);
        if (score > bestScore)
        {
            bestScore = score;
            best = &p;
        }
    }
    return best;
}

/// A player who stays in torchlight long enough is left alone, if somebody else stands in the dark.
void SilentRules::LeaveLitTarget(Mob& m, float dt)
{
    constexpr float Patience = 8.0f;
    m.Stalker.TargetLitFor = Stage.LitAt(m.Target->Position) ? m.Stalker.TargetLitFor + dt : 0.0f;
    if (m.Stalker.TargetLitFor <= Patience)
        return;
    // Restarts whether or not a swap follows, so the next search is at least another 8 seconds
    // away.
    m.Stalker.TargetLitFor = 0.0f;
    if (CraftPlayer* other = PickTarget(m.Target); other && !Stage.LitAt(other->Position))
        m.Target = other;
}

void SilentRules::SnuffLight(Mob& m, const Vec3& from, const SnuffRules& rules, float dt)
{
    const std::optional<Cell> light = World().NearestLight(from, rules.Reach);
    const Block b = light ? World().Get(*light) : Block::Air;
    // Just the one light that NearestLight returns is weighed. If it is of another kind, the count
    // starts over, even with a torch elsewhere in reach.
    if (b != Block::Torch && !(rules.Rods && b == Block::LightRod))
    {
        m.Stalker.NearTorchFor = 0.0f;
        return;
    }
    if (*light != m.Stalker.NearTorch)
    {
        m.Stalker.NearTorch = *light;
        m.Stalker.NearTorchFor = 0.0f;
    }
    m.Stalker.NearTorchFor += dt;
    if (m.Stalker.NearTorchFor < rules.Seconds)
        return;
    m.Stalker.NearTorchFor = 0.0f;
    World().Set(*light, Block::Air);
    Stage.EmitCell(CraftEventKind::TorchSnuffed, *light, nullptr, rules.Rods ? static_cast<int>(b) : 0, m.Id);
}

void SilentRules::TakePlayer(CraftPlayer& t, const Mob& by)
{
    if (t.Invulnerable)
        return;
    const int crystals = t.Items.Count(Item::Crystal);
    t.GoDown(TakenSeconds);
    t.Taken = true;
    ++t.TimesTaken;
    Stage.Emit(CraftEventKind::PlayerTaken,
               {.Player = &t, .Cell = Cell::Of(t.Position), .Value = crystals, .Mob = by.Id, .At = by.Position});
    Stage.Crystals.Lose(t, crystals);
}

}
