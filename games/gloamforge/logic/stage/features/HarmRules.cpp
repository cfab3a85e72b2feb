/*
 * Takes health from players and sees creatures out of the world. Strike and HurtPastArmor both end
 * in Hurt, the only place here that lowers a player's health and puts them down. Fell and
 * StartBurning don't remove a creature; they set a state and StateEndsIn, and TickCrumbling, run
 * from NightRules::Tick, counts that down and erases. Reach and sight are asked separately through
 * InReachOf, as Strike itself checks neither.
 */
#include "games/gloamforge/logic/stage/features/HarmRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float WatcherEyeChance = 0.5f;

}

void HarmRules::Hurt(CraftPlayer& p, float amount, int mob)
{
    if (amount <= 0.0f || !p.Alive() || p.Invulnerable)
        return;
    const float lost = amount * Tools::ArmorScale(p.Armor());
    p.LastHurtAt = Stage.Time;
    p.Health -= lost;
    // The event carries whole points, cut down: a loss of 2.9 is told as 2, though health falls by
    // 2.9.
    Stage.EmitPlayer(CraftEventKind::PlayerHurt, p, static_cast<int>(lost), mob);
    if (p.Health > 0.0f)
        return;
    p.Health = 0.0f;
    p.GoDown(RespawnSeconds);
    ++p.Downs;
    Stage.EmitPlayer(CraftEventKind::PlayerDown, p, 0, mob);
}

/// Burns and lightning have their own rule for armour.
void HarmRules::HurtPastArmor(CraftPlayer& p, float amount)
{
    // Hurt multiplies by the same scale, so the division cancels it: at scale 0.5 an amount of 4
    // goes in as 8 and costs 4. The scale must not be 0.
    Hurt(p, amount / Tools::ArmorScale(p.Armor()), 0);
}

float HarmRules::HurtScale(const Mob& m)
{
    if (m.Kind == MobKind::Shell)
        return m.Is(MobState::Shut) ? 0.0f : 1.0f;
    if (m.Kind == MobKind::Listener)
        return m.Is(MobState::Sink) || m.Is(MobState::Emerge) ? 0.0f : 0.25f;
    return 1.0f;
}

void HarmRules::Fell(Mob& m, CraftPlayer* by)
{
    m.DropPath();
    m.State = MobState::Crumble;
    m.StateEndsIn = 1.2f;
    if (by)
    {
        GiveDrops(*by, m.Kind);
        by->Items.Add(Blocks::Drop(m.Watcher.Carrying, ToolTier::Diamond), 1);
        // The kind is tested before the roll, so the eye stream advances only for Watchers felled
        // by a player.
        if (m.Kind == MobKind::Watcher && _eyeRng.Chance(WatcherEyeChance))
            by->Items.Add(Item::WatcherEye, 1);
    }
    // Cleared only after the drop above has read it.
    m.Watcher.Carrying = Block::Air;
    Stage.EmitMob(CraftEventKind::ZombieCrumbles, m, by, static_cast<int>(m.Kind));
}

void HarmRules::GiveDrops(CraftPlayer& p, MobKind kind)
{
    for (const ItemCount& drop : MobKinds::Drops(kind))
        p.Items.Add(drop);
}

void HarmRules::Knockback(Mob& m, const Vec3& from, float metres)
{
    constexpr float KnockbackStep = 0.5f;
    const Vec3 way = Flat::OnGround(m.Position - from);
    // Someone right at the source has no direction to be pushed in, and normalizing a zero vector
    // would give NaN.
    if (metres <= 0.0f || glm::dot(way, way) < 0.0001f)
        return;
    const Vec3 direction = glm::normalize(way), start = m.Position;
    const int tall = MobKinds::BodyCells(m.Kind);
    // Steps are at most half a metre, so no column is jumped: 1.2 m gives 3 steps of 0.4 m. The
    // 0.001 keeps rounding from adding a step to an even 1.0 m.
    const int steps = std::max(1, static_cast<int>(std::ceil(metres / KnockbackStep - 0.001f)));
    const auto after = [&](int step) {
        return start + direction * (static_cast<float>(step) * metres / static_cast<float>(steps));
    };

    Cell at = Bodies::StandCellOf(start);
    float y = start.y;
    int done = 0;
    for (int i = 1; i <= steps; ++i)
    {
        const Cell to = Cell::Of(after(i));
        if (to.X != at.X || to.Z != at.Z)
        {
            const int floor = Stage.Walking.StepInto(at, to.X, to.Z, tall, false);
            if (floor < 0)
            {
                // A little over the edge of an isle, and the void has it.
                if (World().OverVoid(to.X, to.Z, at.Y) && !Stage.Walking.SolidIn(to.X, to.Z, at.Y, at.Y + tall - 1))
                    done = i;
                break;
            }
            // Breaking before done is raised leaves the creature one step short of the gate.
            if (Bodies::GateIn(World(), {to.X, floor, to.Z}, tall))
                break;
            at = {to.X, floor, to.Z};
            y = static_cast<float>(floor);
        }
        done = i;
    }
    if (done == 0)
        return;
    const Vec3 end = after(done);
    m.Position = {end.x, y, end.z};
    m.DropPath();
}

bool HarmRules::BlowLands(const Mob& m, const CraftPlayer& p) const
{
    const float half = MobKinds::BodyHeight(m.Kind) / 2.0f;
    // For a height of 1.8 this gives 0.9 and 1.55, two lines of sight; for 0.4 both are 0.2 and
    // the second is skipped.
    const float head = m.Kind == MobKind::Watcher ? Gaze::WatcherHead : std::max(half, 2.0f * half - 0.25f);
    for (float mark : {1.1f, 1.55f, 0.5f})
    {
        const Vec3 to = p.Position + Up * mark;
        if (Gen.World.LineOfSight(m.Position + Up * half, to) ||
            (head > half + 0.05f && Gen.World.LineOfSight(m.Position + Up * head, to)))
            return true;
    }
    return false;
}

bool HarmRules::InReachOf(const Mob& m, const CraftPlayer& p, const Blow& blow) const
{
    return Flat::DistanceXZ(m.Position, p.Position) <= blow.Reach && std::abs(m.Position.y - p.Position.y) <= blow.Rise &&
           BlowLands(m, p);
}

void HarmRules::Strike(const Mob& m, CraftPlayer& p)
{
    Stage.EmitMob(CraftEventKind::ZombieAttacks, m, &p, static_cast<int>(m.Kind));
    Hurt(p, m.Damage, m.Id);
}

void HarmRules::TickCrumbling(float dt)
{
    for (auto m = Stage.Mobs.begin(); m != Stage.Mobs.end();)
    {
        if (m->Leaving() || m->Is(MobState::Burn))
            m->StateEndsIn -= dt;
        if (m->Leaving() && m->StateEndsIn <= 0.0f)
        {
            m = Stage.Mobs.erase(m);
            continue;
        }
        if (m->Is(MobState::Burn) && m->StateEndsIn <= 0.0f)
        {
            // Burning goes over into one more second of Crumble, so it takes three seconds from
            // StartBurning to the end.
            m->State = MobState::Crumble;
            m->StateEndsIn = 1.0f;
        }
        ++m;
    }
}

void HarmRules::StartBurning(Mob& m)
{
    m.State = MobState::Burn;
    m.StateEndsIn = 2.0f;
    m.Hisser.FuseFor = 0.0f;
    Stage.EmitMob(CraftEventKind::MobBurns, m, nullptr, static_cast<int>(m.Kind));
}

}
