#include "games/survival/logic/mission/SurvivalTutorial.h"

#include <algorithm>

#include "games/survival/logic/mission/SurvivalMission.h"

namespace Zuvo::Games::Survival::Logic
{

SurvivalConfig SurvivalTutorial::Config()
{
    SurvivalConfig c;
    c.Cycles = 1;
    c.BriefingSeconds = 3;
    c.DaySeconds = 900;
    c.DuskSeconds = 8;
    c.NightSeconds = 45;
    c.DawnSeconds = 6;
    c.FogSchedule.clear();
    c.OutageSchedule.clear();
    c.FireBurnDayPerSecond = 0;
    c.FireStartFill = 1.0f / 3.0f;
    c.HungerDrainPerSecond = 1.0f / 12.0f;
    c.StarvingDamagePerSecond = 0;
    c.AllChests = true;
    c.NightZombiesBase = 2;
    c.NightZombiesPerExtraPlayer = 1;
    c.NightZombiesPerCycle = 0;
    c.DayWanderersPerPlayer = 0;
    c.Peddler = false;
    c.Raids = false;
    c.Weather = false;
    c.TransmitFromCycle = 99;
    return c;
}

void SurvivalTutorial::Tick()
{
    // The day is as long as it takes: evening waits for something to stand behind.
    constexpr double LastLight = 1;
    if (Step <= TutorialStep::Barricade)
        _m.Clock.Elapsed = std::min(_m.Clock.Elapsed, MissionClock::PhaseStart(_m.Config, 1, DayPhase::Dusk) - LastLight);
    while (!Complete() && Met(Step))
    {
        Step = static_cast<TutorialStep>(static_cast<int>(Step) + 1);
        if (Complete())
            _m.CompleteTutorial();
    }
    if (Step == TutorialStep::Night)
        _m.EndDayNow();
}

bool SurvivalTutorial::Met(TutorialStep step) const
{
    switch (step)
    {
        case TutorialStep::ChopWood:
            return _m.TreesChopped > 0 || WoodInHand() || Grown();
        case TutorialStep::PickUpWood:
            return WoodInHand() || Grown();
        case TutorialStep::FeedFire:
            return Grown();
        case TutorialStep::OpenChest:
            return _m.ChestsOpened > 0;
        case TutorialStep::StoreIt:
            return _m.Deposited > 0 || AnyBarricade();
        case TutorialStep::Barricade:
            return AnyBarricade();
        case TutorialStep::Night:
            return _m.Now().Phase == DayPhase::Dawn || _m.Now().Phase == DayPhase::Finished;
        default:
            return false;
    }
}

bool SurvivalTutorial::WoodInHand() const
{
    return std::any_of(_m.Survivors.begin(), _m.Survivors.end(),
                       [](const auto& it) { return it.second.Inventory.Count(ItemId::Wood) > 0; });
}

bool SurvivalTutorial::AnyBarricade() const
{
    return std::any_of(_m.Sockets.begin(), _m.Sockets.end(), [](const BarricadeSocket& socket) { return socket.Built; });
}

bool SurvivalTutorial::Grown() const { return _m.Fire.Level > 1; }

}
