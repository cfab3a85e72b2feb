// What hurts under ground: lava, soul flame, icicles, and the cages of the dungeons.

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

void CraftStage::TickDeep()
{
    for (CraftPlayer& p : Players)
        if (p.Alive() && Bodies::TouchesLava(World(), p.Position))
            Burn(p, p.LavaBurnsAt, LavaBurnDamage);
    LavaTakesCreatures();
    TickIcicles();
}

void CraftStage::TickEmber()
{
    for (CraftPlayer& p : Players)
    {
        if (p.Down)
            p.WitherUntil = std::min(p.WitherUntil, Time);
        if (p.Alive() && Bodies::TouchesSoulFlame(World(), p.Position))
            Burn(p, p.FlameBurnsAt, SoulFlameBurnDamage);
    }
}

/// Any armour halves a burn.
void CraftStage::Burn(CraftPlayer& p, float& burnsAt, float damage)
{
    constexpr float BurnSeconds = 0.5f;
    if (Time + TimerSlack < burnsAt)
        return;
    burnsAt = Time + BurnSeconds;
    const float burn = p.Armor() < 1 ? damage : damage / 2.0f;
    EmitPlayer(CraftEventKind::LavaBurn, p, RoundToInt(burn));
    HurtPastArmor(p, burn);
}

void CraftStage::LavaTakesCreatures()
{
    for (Mob& m : Mobs)
    {
        if (m.Leaving() || m.Is(MobState::Burn) || m.Kind == MobKind::SilentHead || m.Kind == MobKind::Listener ||
            !Bodies::LavaIn(World(), Bodies::StandCellOf(m.Position), MobKinds::BodyCells(m.Kind)))
            continue;
        m.Halt();
        if (MobKinds::IsAnimal(m.Kind))
        {
            AnimalFalls(m, nullptr);
            continue;
        }
        StartBurning(m);
        m.LeapFor = m.SwoopFor = 0.0f;
        m.Stun = 3.0f;
    }
}

void CraftStage::TickIcicles()
{
    constexpr float IcicleFallSeconds = 0.8f;
    for (size_t i = _cracked.size(); i-- > 0;)
        if (Time + TimerSlack >= _cracked[i].FallsAt)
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
        _cracked.push_back({c, Time + IcicleFallSeconds});
        EmitCell(CraftEventKind::IcicleCrack, c, below);
    }
}

const CraftPlayer* CraftStage::Beneath(const Cell& icicle) const
{
    constexpr float IcicleCrackReach = 1.2f, Head = 1.7f;
    const Vec3 tip = icicle.Center();
    for (const CraftPlayer& p : Players)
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

void CraftStage::IcicleFalls(const Cell& c)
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
    for (CraftPlayer& p : Players)
    {
        const Vec3 chest = p.Position + Up * 1.1f;
        const Vec3 past{landing.x, std::max(landing.y + 0.1f, std::min(hung + 0.5f, chest.y)), landing.z};
        if (!p.Alive() || Flat::DistanceXZ(p.Position, landing) > IcicleHitReach || p.Position.y > hung ||
            p.Position.y + Bodies::PlayerHeight < landing.y || !World().LineOfSight(past, chest))
            continue;
        Hurt(p, IcicleDamage + IcicleDamageLater * StageSpec::FirstHalf(Spec.Stage), 0);
        if (!first)
            first = &p;
    }
    Emit(CraftEventKind::IcicleFell, {.Player = first, .Cell = c, .Value = first ? 1 : 0, .At = landing});
}

// Dungeons

void CraftStage::TickDungeons(float dt)
{
    for (CraftPlayer& p : Players)
        p.WearsPumpkin = p.WearsPumpkin && p.Items.Has(Item::CarvedPumpkin);
    TickLitTnt(dt);
    for (Cage& cage : _cages)
        TickCage(cage, dt);
}

void CraftStage::TickCage(Cage& cage, float dt)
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
    const Mob& m = MakeCreature(cage.Kind, spot->Feet(), cage.Cell);
    if (m.Kind == MobKind::Zombie)
        EmitMob(CraftEventKind::ZombieRises, m);
}

void CraftStage::BreakCage(const CraftPlayer* by, const Cell& c)
{
    int kind = 0;
    for (Cage& cage : _cages)
        if (cage.Cell == c)
        {
            cage.Broken = true;
            kind = static_cast<int>(cage.Kind);
        }
    EmitCell(CraftEventKind::SpawnerBroken, c, by, kind);
}

/// In the dark, with somebody near, and not too many of its own about.
bool CraftStage::CageAwake(const Cage& cage) const
{
    constexpr float SpawnerWakeRange = 9.0f;
    constexpr int SpawnerMost = 3;
    return SomeoneWithin(cage.Cell.Center(), SpawnerWakeRange) && !Gen.World.LitCell(cage.Cell) &&
           std::count_if(Mobs.begin(), Mobs.end(), [&](const Mob& m) {
               return m.FromSpawner && m.Spawner == cage.Cell && !m.Is(MobState::Crumble) && !m.Is(MobState::Burn);
           }) < SpawnerMost;
}

std::optional<Cell> CraftStage::CageSpot(const Cage& cage)
{
    constexpr int SpawnerSpread = 3, Rise = 2;
    const int tall = MobKinds::BodyCells(cage.Kind);
    const auto fits = [&](const Cell& c) {
        if (!World().CanStand(c, tall))
            return false;
        for (int up = 0; up < tall; ++up)
            if (const Cell body = c.Offset(0, up, 0); World().LitCell(body) || SomeoneIn(body))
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
