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
    : StageState(spec, std::move(world), rngSeed), _lastNight(Now.Night)
{
    SetExpectedPlayers(expectedPlayers);
    Animals.Come();
}

void CraftStage::SetExpectedPlayers(int players)
{
    Needed = Spec.NeededFor(std::max(1, players));
}

void CraftStage::Tick(float dt)
{
    Time += dt;
    if (!Running())
        return Harm.TickCrumbling(dt);

    Elapsed += dt;
    Now = CraftClock::Read(Spec, Elapsed);
    Now.Darkness = CraftWeather::DayDark(Spec, Now);
    if (Now.Part != _lastPart || Now.Night != _lastNight)
        OnPartChanged();
    _lastPart = Now.Part;
    _lastNight = Now.Night;
    if (!Running())
        return;

    TickPlayers(dt);
    Crafting.TickFurnaces();
    Night.Tick(dt);
    Creatures.Tick(dt);
    Shots.Tick(dt);
    Underground.TickDungeons(dt);
    Underground.TickFlames();
    Wailers.Come(dt);
    Isles.Tick(dt);
    Shells.Come();
    Finale.Tick();
    Elder.Tick(dt);
    Underground.TickLava();
    Listener.Tick(dt);
    Storms.Tick(dt);
    Animals.Tick(dt);
    Silent.Tick(dt);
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
        Night.Clear(false);
        Emit(CraftEventKind::DawnBreaks, {.Value = Now.Night});
        break;
    case DayPart::Night:
        Silent.NightFalls();
        Flyers.NightFalls();
        Night.WaitForFirst();
        Gen.World.LightScale = Spec.TorchScaleOn(Now.Night);
        ++Edits;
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
        Night.Clear(true);
    Crafting.PutOut();
    Hands.PutOutTnt();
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

void CraftStage::ClearEvents()
{
    Events.clear();
    Listener.EventsCleared();
}

}
