/*
 * Decides how many creatures should be walking now, brings them out one at a time and sends them
 * off again. Tick compares the count from WalkersNow with the living that InBudget admits, and
 * lets _spawnIn run only while there are too few. Clear ends it, with end set for the thorough
 * form that also takes what came from spawners.
 */
#include "games/gloamforge/logic/stage/features/NightRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

// No value means nothing is due. With 10 zombies for the night, a stormy day gets 5 and a plain
// EmberDeep day from night 2 on gets 2; storms are asked first, so they win there too.
std::optional<NightRules::Walkers> NightRules::WalkersNow() const
{
    const int night = Spec.ZombiesOn(Stage.Now.Night);
    if (Stage.Now.Part == DayPart::Night && !Stage.Finale.Quiet())
        return Walkers{night, Spec.NightSeconds};
    if (Stage.Now.Part != DayPart::Day)
        return std::nullopt;
    if (Stage.Storms.StormyDay())
        return Walkers{std::max(1, night / 2), Spec.DaySeconds};
    if (Spec.Realm == Realm::EmberDeep && Stage.Now.Night >= 2)
        return Walkers{std::max(1, night / 4), Spec.DaySeconds};
    return std::nullopt;
}

void NightRules::Tick(float dt)
{
    constexpr float LeastWait = 3.0f, ShareOfPart = 0.55f;    // all are out after little more than half of the night
    // Goes first, so a creature that turns from Burn to Crumble in this tick no longer fills a
    // place in the count below.
    Stage.Harm.TickCrumbling(dt);
    if (const std::optional<Walkers> walkers = WalkersNow();
        walkers && std::count_if(Stage.Mobs.begin(), Stage.Mobs.end(), InBudget) < walkers->Count)
    {
        _spawnIn -= dt;
        if (_spawnIn <= 0.0f)
        {
            // For 10 walkers over 120 s the wait is 6.6 s; for 40 it would be 1.65 s and is held
            // at 3. It starts anew even if Spawn finds no place.
            _spawnIn = std::max(LeastWait, ShareOfPart * walkers->Seconds / static_cast<float>(std::max(1, walkers->Count)));
            Spawn();
        }
    }
    for (Mob& m : Stage.Mobs)
        if (m.Kind == MobKind::Zombie && !m.Is(MobState::Crumble))
            Stage.Zombies.Think(m, dt);
}

MobKind NightRules::KindFor(const StageSpec& spec, float roll)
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
    // The roll walks through the shares: with archers 0.2 and hissers 0.1, a roll of 0.25 leaves
    // 0.05 after the archers and gives a Hisser. Whatever the shares leave over is Zombie.
    for (const auto& [kind, share] : shares)
    {
        if (roll < share)
            return kind;
        roll -= share;
    }
    return MobKind::Zombie;
}

MobKind NightRules::RollKind()
{
    // Without shares no number is drawn, so the stage's random sequence stays as it was.
    if (Spec.ArcherShare + Spec.HisserShare + Spec.WeaverShare + Spec.BlackBoneShare <= 0.0f)
        return MobKind::Zombie;
    return KindFor(Spec, Stage.Rng.NextFloat());
}

bool NightRules::InBudget(const Mob& m)
{
    return MobKinds::IsNightThing(m.Kind) && m.Kind != MobKind::NightFlyer && !m.FromSpawner && !m.Is(MobState::Crumble);
}

void NightRules::Spawn()
{
    constexpr int Tries = 40;
    constexpr float Near = 12.0f, Far = 24.0f, BeaconClear = 12.0f, PlayerClear = 9.0f;
    const std::vector<CraftPlayer*>& anchors = Stage.Anchors();
    if (anchors.empty())
        return;
    // Rolled once for all tries, so a kind that is harder to place isn't swapped for an easier
    // one.
    const MobKind kind = RollKind();
    for (int i = 0; i < Tries; ++i)
    {
        const CraftPlayer& anchor = *anchors[Stage.Rng.Range(0, static_cast<int>(anchors.size()))];
        const Cell column = Cell::Of(Stage.Walking.Around(anchor.Position, Stage.Rng, Near, Far));
        const Cell c{column.X, Stage.Walking.StandingNear(column.X, column.Y, column.Z, MobKinds::BodyCells(kind), 8),
                     column.Z};
        const Vec3 feet = c.Feet();
        // A negative height means no place to stand was found in the column. If all 40 tries fail,
        // nothing rises until the next wait is over.
        if (c.Y < 0 || Stage.LitAt(feet, 1.0f) || Stage.Walking.KeepsOutOfLava(c) ||
            glm::distance(feet, Gen.Beacon.Center()) < BeaconClear || Stage.SomeoneWithin(feet, PlayerClear))
            continue;
        const Mob& m = Stage.Creatures.Make(kind, feet);
        if (kind == MobKind::Zombie)
            Stage.EmitMob(CraftEventKind::ZombieRises, m);
        return;
    }
}

void NightRules::Clear(bool end)
{
    for (auto m = Stage.Mobs.begin(); m != Stage.Mobs.end();)
    {
        const bool cleared = MobKinds::IsNightThing(m->Kind) || (end && m->Kind == MobKind::FlameSpirit);
        // Those already leaving keep their own timers.
        if (m->Leaving())
            ++m;
        else if (m->Kind == MobKind::Watcher)
        {
            Stage.EmitMob(CraftEventKind::WatcherBlink, *m);
            m = Stage.Mobs.erase(m);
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
        Stage.Listener.End();
        std::erase_if(Stage.Mobs, [](const Mob& m) { return m.Kind == MobKind::Wailer && !m.Is(MobState::Crumble); });
        Stage.Elder.NightEnds();
    }
    if (Mob* silent = Stage.Silent.Out())
        Stage.Silent.Vanish(*silent);
}

void NightRules::SendAway(Mob& m, bool end)
{
    if (m.Kind == MobKind::NightFlyer && !end)
    {
        // One that burns already isn't lit again, as that would restart its two seconds.
        if (!m.Is(MobState::Burn))
            Stage.Harm.StartBurning(m);
        return;
    }
    m.State = MobState::Crumble;
    m.StateEndsIn = 1.5f;
}

}
