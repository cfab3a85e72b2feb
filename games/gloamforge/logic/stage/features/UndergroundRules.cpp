#include "games/gloamforge/logic/stage/features/UndergroundRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float SpawnerEveryMin = 6.0f, SpawnerEveryMax = 9.0f;
constexpr float LavaBurnDamage = 6.0f, SoulFlameBurnDamage = 3.0f;

}

UndergroundRules::UndergroundRules(CraftStage& stage) : StageFeature(stage)
{
    for (const Dungeon& d : Gen.Dungeons)
        _cages.push_back(
            {d.Spawner, d.Kind, _cageRng.Range(SpawnerEveryMin, SpawnerEveryMax), World().Get(d.Spawner) != Block::Spawner});
}

void UndergroundRules::TickLava()
{
    for (CraftPlayer& p : Stage.Players)
        if (p.Alive() && Bodies::TouchesLava(World(), p.Position))
            Burn(p, p.LavaBurnsAt, LavaBurnDamage);
    LavaTakesCreatures();
    TickIcicles();
}

void UndergroundRules::TickFlames()
{
    for (CraftPlayer& p : Stage.Players)
    {
        if (p.Down)
            p.WitherUntil = std::min(p.WitherUntil, Stage.Time);
        if (p.Alive() && Bodies::TouchesSoulFlame(World(), p.Position))
            Burn(p, p.FlameBurnsAt, SoulFlameBurnDamage);
    }
}

/// Any armour halves a burn.
void UndergroundRules::Burn(CraftPlayer& p, float& burnsAt, float damage)
{
    constexpr float BurnSeconds = 0.5f;
    if (Stage.Time + TimerSlack < burnsAt)
        return;
    burnsAt = Stage.Time + BurnSeconds;
    const float burn = p.Armor() < 1 ? damage : damage / 2.0f;
    Stage.EmitPlayer(CraftEventKind::LavaBurn, p, RoundToInt(burn));
    Stage.Harm.HurtPastArmor(p, burn);
}

void UndergroundRules::LavaTakesCreatures()
{
    for (Mob& m : Stage.Mobs)
    {
        if (m.Leaving() || m.Is(MobState::Burn) || m.Kind == MobKind::SilentHead || m.Kind == MobKind::Listener ||
            !Bodies::LavaIn(World(), Bodies::StandCellOf(m.Position), MobKinds::BodyCells(m.Kind)))
            continue;
        m.Halt();
        if (MobKinds::IsAnimal(m.Kind))
        {
            Stage.Animals.Falls(m, nullptr);
            continue;
        }
        Stage.Harm.StartBurning(m);
        m.Weaver.LeapFor = m.Flyer.SwoopFor = 0.0f;
        m.Stun = 3.0f;
    }
}

void UndergroundRules::TickIcicles()
{
    constexpr float IcicleFallSeconds = 0.8f;
    for (size_t i = _cracked.size(); i-- > 0;)
        if (Stage.Time + TimerSlack >= _cracked[i].FallsAt)
        {
            const Cell c = _cracked[i].Cell;
            _cracked.erase(_cracked.begin() + static_cast<ptrdiff_t>(i));
            IcicleFalls(c);
        }
    for (const Cell& c : Gen.Icicles)
    {
        const CraftPlayer* below = Beneath(c);
        if (!below || World().Get(c) != Block::Icicle ||
            std::any_of(_cracked.begin(), _cracked.end(), [&](const CrackedIcicle& cracked) { return cracked.Cell == c; }))
            continue;
        _cracked.push_back({c, Stage.Time + IcicleFallSeconds});
        Stage.EmitCell(CraftEventKind::IcicleCrack, c, below);
    }
}

const CraftPlayer* UndergroundRules::Beneath(const Cell& icicle) const
{
    constexpr float IcicleCrackReach = 1.2f, Head = 1.7f;
    const Vec3 tip = icicle.Center();
    for (const CraftPlayer& p : Stage.Players)
    {
        const float hangs = static_cast<float>(icicle.Y);
        const float dx = p.Position.x - tip.x, dz = p.Position.z - tip.z;
        if (dx * dx + dz * dz > IcicleCrackReach * IcicleCrackReach || p.Position.y >= hangs || !p.Alive())
            continue;
        if (Gen.World.LineOfSight(tip, {p.Position.x, std::min(p.Position.y + Head, hangs - 0.05f), p.Position.z}))
            return &p;
    }
    return nullptr;
}

void UndergroundRules::IcicleFalls(const Cell& c)
{
    constexpr float IcicleHitReach = 0.8f, IcicleDamage = 12.0f, IcicleDamageLater = 6.0f;
    if (World().Get(c) != Block::Icicle)
        return;
    World().Set(c, Block::Air);
    int floor = c.Y;
    while (floor > 0 && !World().IsSolid(c.X, floor - 1, c.Z))
        --floor;
    const Vec3 landing = Cell{c.X, floor, c.Z}.Feet();
    const float hung = static_cast<float>(c.Y);
    const CraftPlayer* first = nullptr;
    for (CraftPlayer& p : Stage.Players)
    {
        const Vec3 chest = p.Position + Up * 1.1f;
        const Vec3 past{landing.x, std::max(landing.y + 0.1f, std::min(hung + 0.5f, chest.y)), landing.z};
        if (!p.Alive() || Flat::DistanceXZ(p.Position, landing) > IcicleHitReach || p.Position.y > hung ||
            p.Position.y + Bodies::PlayerHeight < landing.y || !World().LineOfSight(past, chest))
            continue;
        Stage.Harm.Hurt(p, IcicleDamage + IcicleDamageLater * StageSpec::FirstHalf(Spec.Stage), 0);
        if (!first)
            first = &p;
    }
    Stage.Emit(CraftEventKind::IcicleFell, {.Player = first, .Cell = c, .Value = first ? 1 : 0, .At = landing});
}

// Dungeons

void UndergroundRules::TickDungeons(float dt)
{
    for (CraftPlayer& p : Stage.Players)
        p.WearsPumpkin = p.WearsPumpkin && p.Items.Has(Item::CarvedPumpkin);
    Stage.Hands.TickLitTnt(dt);
    for (Cage& cage : _cages)
        TickCage(cage, dt);
}

void UndergroundRules::TickCage(Cage& cage, float dt)
{
    constexpr float SpotRetry = 1.0f;
    if (cage.Broken)
        return;
    if (World().Get(cage.Cell) != Block::Spawner)
        return BreakCage(nullptr, cage.Cell);
    if (!CageAwake(cage))
        return;
    cage.SpawnIn -= dt;
    if (cage.SpawnIn > 0.0f)
        return;
    const std::optional<Cell> spot = CageSpot(cage);
    cage.SpawnIn = spot ? _cageRng.Range(SpawnerEveryMin, SpawnerEveryMax) : SpotRetry;
    if (!spot)
        return;
    const Mob& m = Stage.Creatures.Make(cage.Kind, spot->Feet(), cage.Cell);
    if (m.Kind == MobKind::Zombie)
        Stage.EmitMob(CraftEventKind::ZombieRises, m);
}

void UndergroundRules::BreakCage(const CraftPlayer* by, const Cell& c)
{
    int kind = 0;
    for (Cage& cage : _cages)
        if (cage.Cell == c)
        {
            cage.Broken = true;
            kind = static_cast<int>(cage.Kind);
        }
    Stage.EmitCell(CraftEventKind::SpawnerBroken, c, by, kind);
}

/// In the dark, with somebody near, and not too many of its own about.
bool UndergroundRules::CageAwake(const Cage& cage) const
{
    constexpr float SpawnerWakeRange = 9.0f;
    constexpr int SpawnerMost = 3;
    return Stage.SomeoneWithin(cage.Cell.Center(), SpawnerWakeRange) && !Gen.World.LitCell(cage.Cell) &&
           std::count_if(Stage.Mobs.begin(), Stage.Mobs.end(), [&](const Mob& m) {
               return m.FromSpawner && m.Spawner == cage.Cell && !m.Is(MobState::Crumble) && !m.Is(MobState::Burn);
           }) < SpawnerMost;
}

std::optional<Cell> UndergroundRules::CageSpot(const Cage& cage)
{
    constexpr int SpawnerSpread = 3, Rise = 2;
    const int tall = MobKinds::BodyCells(cage.Kind);
    const auto fits = [&](const Cell& c) {
        if (!World().CanStand(c, tall))
            return false;
        for (int up = 0; up < tall; ++up)
            if (const Cell body = c.Offset(0, up, 0); World().LitCell(body) || Stage.SomeoneIn(body))
                return false;
        return true;
    };
    std::optional<Cell> spot;
    int found = 0;
    for (int dy = -Rise; dy <= Rise; ++dy)
        for (int dz = -SpawnerSpread; dz <= SpawnerSpread; ++dz)
            for (int dx = -SpawnerSpread; dx <= SpawnerSpread; ++dx)
            {
                const Cell c = cage.Cell.Offset(dx, dy, dz);
                // Each that fits replaces the last with an even chance among all so far.
                if (dx * dx + dz * dz <= SpawnerSpread * SpawnerSpread && fits(c) && _cageRng.Range(0, ++found) == 0)
                    spot = c;
            }
    return spot;
}

}
