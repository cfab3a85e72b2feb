// What each night sends, where it rises, and how the night is cleared.

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

std::optional<CraftStage::Walkers> CraftStage::WalkersNow() const
{
    const int night = Spec.ZombiesOn(Now.Night);
    if (Now.Part == DayPart::Night && !FinaleQuiet())
        return Walkers{night, Spec.NightSeconds};
    if (Now.Part != DayPart::Day)
        return std::nullopt;
    if (_stormDay == Now.Night)
        return Walkers{std::max(1, night / 2), Spec.DaySeconds};
    if (Spec.Realm == Realm::EmberDeep && Now.Night >= 2)
        return Walkers{std::max(1, night / 4), Spec.DaySeconds};
    return std::nullopt;
}

void CraftStage::TickZombies(float dt)
{
    constexpr float LeastWait = 3.0f, ShareOfPart = 0.55f;  // all are out after little more than half of the night
    TickCrumbling(dt);
    if (const std::optional<Walkers> walkers = WalkersNow();
        walkers && std::count_if(Mobs.begin(), Mobs.end(), InNightBudget) < walkers->Count)
    {
        _spawnIn -= dt;
        if (_spawnIn <= 0.0f)
        {
            _spawnIn = std::max(LeastWait, ShareOfPart * walkers->Seconds / static_cast<float>(std::max(1, walkers->Count)));
            SpawnNightThing();
        }
    }
    for (Mob& m : Mobs)
        if (m.Kind == MobKind::Zombie && !m.Is(MobState::Crumble))
            ThinkZombie(m, dt);
}

MobKind CraftStage::NightKindFor(const StageSpec& spec, float roll)
{
    const struct
    {
        MobKind Kind;
        float Share;
    } shares[] = {
        {MobKind::BoneArcher, spec.ArcherShare},
        {MobKind::Hisser, spec.HisserShare},
        {MobKind::Weaver, spec.WeaverShare},
        {MobKind::BlackBone, spec.BlackBoneShare},
    };
    for (const auto& [kind, share] : shares)
    {
        if (roll < share)
            return kind;
        roll -= share;
    }
    return MobKind::Zombie;
}

MobKind CraftStage::RollNightKind()
{
    if (Spec.ArcherShare + Spec.HisserShare + Spec.WeaverShare + Spec.BlackBoneShare <= 0.0f)
        return MobKind::Zombie;
    return NightKindFor(Spec, _rng.NextFloat());
}

bool CraftStage::InNightBudget(const Mob& m)
{
    return MobKinds::IsNightThing(m.Kind) && m.Kind != MobKind::NightFlyer && !m.FromSpawner && !m.Is(MobState::Crumble);
}

void CraftStage::SpawnNightThing()
{
    constexpr int Tries = 40;
    constexpr float Near = 12.0f, Far = 24.0f, BeaconClear = 12.0f, PlayerClear = 9.0f;
    const std::vector<CraftPlayer*>& anchors = Anchors();
    if (anchors.empty())
        return;
    const MobKind kind = RollNightKind();
    for (int i = 0; i < Tries; ++i)
    {
        const CraftPlayer& anchor = *anchors[_rng.Range(0, static_cast<int>(anchors.size()))];
        const Cell column = Cell::Of(Around(anchor.Position, _rng, Near, Far));
        const Cell c{column.X, StandingNear(column.X, column.Y, column.Z, MobKinds::BodyCells(kind), 8), column.Z};
        const Vec3 feet = c.Feet();
        if (c.Y < 0 || LitAt(feet, 1.0f) || KeepsOutOfLava(c) || glm::distance(feet, Gen.Beacon.Center()) < BeaconClear ||
            SomeoneWithin(feet, PlayerClear))
            continue;
        const Mob& m = MakeCreature(kind, feet);
        if (kind == MobKind::Zombie)
            EmitMob(CraftEventKind::ZombieRises, m);
        return;
    }
}

void CraftStage::ClearTheNight(bool end)
{
    for (auto m = Mobs.begin(); m != Mobs.end();)
    {
        const bool cleared = MobKinds::IsNightThing(m->Kind) || (end && m->Kind == MobKind::FlameSpirit);
        if (m->Leaving())
            ++m;
        else if (m->Kind == MobKind::Watcher)
        {
            EmitMob(CraftEventKind::WatcherBlink, *m);
            m = Mobs.erase(m);
        }
        else
        {
            if (cleared && (end || !m->FromSpawner))
                SendAway(*m, end);
            ++m;
        }
    }
    if (end)
    {
        EndListener();
        std::erase_if(Mobs, [](const Mob& m) { return m.Kind == MobKind::Wailer && !m.Is(MobState::Crumble); });
        EndFinale();
    }
    if (Mob* silent = Silent())
        Vanish(*silent);
}

void CraftStage::SendAway(Mob& m, bool end)
{
    if (m.Kind == MobKind::NightFlyer && !end)
    {
        if (!m.Is(MobState::Burn))
            StartBurning(m);
        return;
    }
    m.State = MobState::Crumble;
    m.CrumbleFor = 1.5f;
}

}
