#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/server/SurvivalRoom.h"

// What players are told of, and when a camp is saved.
namespace Zuvo::Games::Survival
{

void SurvivalRoom::Tell(FeedbackKind kind, int number)
{
    Runner.FeedbackRpc.ToAll(kind, number);
}

void SurvivalRoom::SaveCamp(std::string why)
{
    if (_camp)
        _camp->Queue(Sim.ExportCamp(), std::move(why));
}

void SurvivalRoom::OnPhase(int cycle, DayPhase phase)
{
    if (phase == DayPhase::Dawn)
        Tell(FeedbackKind::Dawn, cycle);
    else if (phase == DayPhase::Night)
        Tell(IsHorde(cycle) ? FeedbackKind::BloodMoon : FeedbackKind::NightFalls, cycle);
    else if (phase == DayPhase::Day)
    {
        Life->OnMorning();
        Cult->OnMorning();
    }
}

void SurvivalRoom::OnEvent(const MissionEvent& event)
{
    using enum MissionEventKind;
    switch (event.Kind)
    {
    case PhaseChanged: OnPhase(event.Cycle, event.Phase); break;
    case CampNightSurvived:
        Runner.CampNights = static_cast<uint8_t>(event.Cycle);
        SaveCamp("dawn");
        break;
    case FireLevelUp:
        Runner.FireLevel = static_cast<uint8_t>(event.Level);
        Tell(FeedbackKind::FireLevelUp, event.Level);
        SaveCamp("fire");
        break;
    case ClueFound:
        Tell(FeedbackKind::ClueFound, event.Scout);
        SaveCamp("clue");
        break;
    case ScoutRescued:
        Tell(FeedbackKind::ScoutRescued, event.Scout);
        SaveCamp("scout");
        break;
    case BenchUpgraded:
        Tell(FeedbackKind::BenchUpgraded, event.Level);
        SaveCamp("bench");
        break;
    case BedBuilt:
        Tell(FeedbackKind::BedBuilt, event.Bed);
        SaveCamp("bed");
        break;
    case PlotBuilt:
        Tell(FeedbackKind::PlotBuilt, event.Plot);
        SaveCamp("plot");
        break;
    case WeatherChanged:
        ++_weatherChanges;
        Tell(FeedbackKind::WeatherChanged, static_cast<int>(event.Weather));
        break;
    case Gust: Tell(FeedbackKind::Gust); break;
    case FireLit: Tell(FeedbackKind::FireLit, event.SurvivorId); break;
    case FireLow: Tell(FeedbackKind::FireLow); break;
    case FireOut: Tell(FeedbackKind::FireOut); break;
    case BarricadeDestroyed: Tell(FeedbackKind::BarricadeBroken, event.Socket); break;
    case RadioPartInstalled: Tell(FeedbackKind::RadioPart, event.Count); break;
    case SignalSent: Tell(FeedbackKind::SignalSent); break;
    case Revived: Tell(FeedbackKind::Revived, event.OtherId); break;
    case Victory: Tell(FeedbackKind::Victory); break;
    case Defeat: Tell(FeedbackKind::Defeat, static_cast<int>(event.Reason)); break;
    case ScoutFollowing: Tell(FeedbackKind::ScoutFollowing, event.Scout); break;
    case DenUnlocked: Tell(FeedbackKind::DenUnlocked, event.Scout); break;
    case GemsAwarded: Tell(FeedbackKind::GemsEarned, Feedback::Both(event.Count, event.Source)); break;
    case RaidRepelled: Tell(FeedbackKind::RaidRepelled, event.Count); break;
    case CropRipe: Tell(FeedbackKind::CropRipe, Feedback::Both(event.Plot, event.Crop)); break;
    // Bodies tell who is down; the rest is seen in the lists.
    case Downed:
    default: break;
    }
}

}
