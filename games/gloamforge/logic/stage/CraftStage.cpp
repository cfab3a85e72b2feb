#include "games/gloamforge/logic/stage/CraftStage.h"

#include "games/gloamforge/logic/generation/WorldGen.h"
#include "games/gloamforge/logic/world/IslesMap.h"

namespace Zuvo::Games::Gloamforge::Logic
{

CraftStage::CraftStage(const StageSpec& spec, int expectedPlayers, uint64_t rngSeed)
    : CraftStage(spec, WorldGen::Build(spec), expectedPlayers, rngSeed)
{
}

CraftStage::CraftStage(const StageSpec& spec, StageWorld world, int expectedPlayers, uint64_t rngSeed)
    : Spec(spec), Gen(std::move(world)), Now(CraftClock::Read(Spec, 0.0f)), _rng(rngSeed), _lastNight(Now.Night)
{
    SetExpectedPlayers(expectedPlayers);
    // What fills up while the stage runs has its room now: steps don't allocate.
    Events.reserve(256);
    Projectiles.reserve(64);
    _anchors.reserve(8);
    _chestLoot.reserve(16);
    World().Changed.Always([this](const Cell&, Block, Block) { ++_edits; });
    if (Gen.Gateways.empty() && World().VoidBelow)
        Gen.Gateways = IslesMap::Read(World(), Gen.Beacon).Gates;
    for (const Dungeon& d : Gen.Dungeons)
        _cages.push_back(
            {d.Spawner, d.Kind, _cageRng.Range(SpawnerEveryMin, SpawnerEveryMax), World().Get(d.Spawner) != Block::Spawner});
    for (const Cell& heart : Gen.FinaleHearts)
        _heartBeats.push_back(World().Get(heart) == Block::Heart);
    if (Spec.Realm != Realm::Overworld)
        FindHomeLand();
    SpawnAnimals();
}

void CraftStage::SetExpectedPlayers(int players)
{
    Needed = Spec.NeededFor(std::max(1, players));
}

void CraftStage::Tick(float dt)
{
    Time += dt;
    if (!Running())
        return TickCrumbling(dt);

    Elapsed += dt;
    Now = CraftClock::Read(Spec, Elapsed);
    Now.Darkness = CraftWeather::DayDark(Spec, Now);
    if (Now.Part != _lastPart || Now.Night != _lastNight)
        OnPartChanged();
    _lastPart = Now.Part;
    _lastNight = Now.Night;
    if (!Running())
        return;
    if (Now.Part == DayPart::Night)
        _nightElapsed += dt;

    TickPlayers(dt);
    TickFurnaces();
    TickZombies(dt);
    TickCreatures(dt);
    TickProjectiles(dt);
    TickDungeons(dt);
    TickEmber();
    TickWailers(dt);
    TickIsles(dt);
    TickShells();
    TickFinale(dt);
    TickDeep();
    TickDark(dt);
    TickWeather(dt);
    TickAnimals(dt);
    TickSilent(dt);
}

void CraftStage::OnPartChanged()
{
    switch (Now.Part)
    {
    case DayPart::Over:
        if (End(StageOutcome::Defeat))
            Emit(CraftEventKind::Defeat, {.Cell = Gen.Beacon, .Value = Delivered});
        break;
    case DayPart::Dawn:
        ClearTheNight(false);
        Emit(CraftEventKind::DawnBreaks, {.Value = Now.Night});
        break;
    case DayPart::Night:
        _silentCooldown = 0.0f;
        _flyerIn = FlyerFirstSeconds;
        _spawnIn = FirstRiseSeconds;
        _nightElapsed = 0.0f;
        Gen.World.LightScale = Spec.TorchScaleOn(Now.Night);
        ++_edits;
        Emit(CraftEventKind::NightFalls, {.Value = Now.Night});
        break;
    case DayPart::Day:
    case DayPart::Dusk: break;
    }
}

bool CraftStage::End(StageOutcome outcome)
{
    if (Outcome != StageOutcome::Playing)
        return false;
    Outcome = outcome;
    if (outcome != StageOutcome::Aborted)
        ClearTheNight(true);
    PutOutFurnaces();
    PutOutTnt();
    return true;
}

void CraftStage::Win()
{
    if (!End(StageOutcome::Victory))
        return;
    Emit(CraftEventKind::BeaconLit, {.Cell = Gen.Beacon, .Value = Delivered});
    Emit(CraftEventKind::Victory, {.Cell = Gen.Beacon, .Value = Delivered});
}

void CraftStage::Abort()
{
    End(StageOutcome::Aborted);
}

void CraftStage::Emit(CraftEventKind kind, CraftEvent event)
{
    event.Kind = kind;
    Events.push_back(event);
}

void CraftStage::EmitMob(CraftEventKind kind, const Mob& m, const CraftPlayer* player, int value)
{
    Emit(kind, {.Player = player, .Cell = Cell::Of(m.Position), .Value = value, .Mob = m.Id, .At = m.Position});
}

void CraftStage::EmitPlayer(CraftEventKind kind, const CraftPlayer& p, int value, int mob)
{
    Emit(kind, {.Player = &p, .Cell = Cell::Of(p.Position), .Value = value, .Mob = mob, .At = p.Position});
}

void CraftStage::EmitCell(CraftEventKind kind, const Cell& c, const CraftPlayer* player, int value, int mob)
{
    Emit(kind, {.Player = player, .Cell = c, .Value = value, .Mob = mob, .At = c.Center()});
}

void CraftStage::ClearEvents()
{
    Events.clear();
    _eventsFelt = 0;
}

}
