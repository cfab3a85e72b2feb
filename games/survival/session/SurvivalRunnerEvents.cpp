/*
 * Decides what follows from each mission event: a notice to the players, a value that clients see,
 * a save of the camp, or several of these. Events that mark lasting progress of a camp, such as a
 * night survived or a bed built, also queue a save under a short reason. Where such an event sets
 * a value or tells the players, that comes before the save.
 */
#include "games/survival/logic/camp/SurvivalCamp.h"
#include "games/survival/session/CampKeeper.h"
#include "games/survival/session/CultLife.h"
#include "games/survival/session/ForestLife.h"
#include "games/survival/session/SurvivalRunner.h"

// What players are told of, and when a camp is saved.
namespace Zuvo::Games::Survival
{

void SurvivalRunner::SaveCamp(std::string why)
{
    // Without a camp keeper nothing is exported, so `OnEvent` can ask for a save in any kind of
    // session.
    if (_camp)
        _camp->Queue(_sim->ExportCamp(), std::move(why));
}

void SurvivalRunner::OnEvent(const MissionEvent& event)
{
    using enum MissionEventKind;
    /// Two small numbers as one.
    const int pair = event.B + 10 * event.A;
    // `A` and `B` mean something else for each kind. Where both must reach the players they travel
    // as `pair`: A 2 and B 3 give 23, which can be taken apart again only while B stays between 0
    // and 9.
    switch (event.Kind)
    {
    case PhaseChanged:
        if (event.B == static_cast<int>(DayPhase::Dawn))
            Tell(FeedbackKind::Dawn, event.A);
        else if (event.B == static_cast<int>(DayPhase::Night))
        {
            // Only camps have horde nights, so elsewhere the number of the night isn't looked up
            // and the plain nightfall is told.
            const bool horde = Config().Camp && SurvivalCamp::KindOf(event.A) == CampNightKind::Horde;
            Tell(horde ? FeedbackKind::BloodMoon : FeedbackKind::NightFalls, event.A);
        }
        else if (event.B == static_cast<int>(DayPhase::Day) && _life && _cult)
        {
            // Animals and cultists get their morning together, or not at all while either is
            // missing.
            _life->OnMorning();
            _cult->OnMorning();
        }
        break;
    case CampNightSurvived:
        // Players get no notice from this case, just the new count.
        CampNights = static_cast<uint8_t>(event.A);
        SaveCamp("dawn");
        break;
    case FireLevelUp:
        FireLevel = static_cast<uint8_t>(event.A);
        Tell(FeedbackKind::FireLevelUp, event.A);
        SaveCamp("fire");
        break;
    case ClueFound:
        Tell(FeedbackKind::ClueFound, event.A);
        SaveCamp("clue");
        break;
    case ScoutRescued:
        Tell(FeedbackKind::ScoutRescued, event.A);
        SaveCamp("scout");
        break;
    case BenchUpgraded:
        Tell(FeedbackKind::BenchUpgraded, event.A);
        SaveCamp("bench");
        break;
    case BedBuilt:
        Tell(FeedbackKind::BedBuilt, event.A);
        SaveCamp("bed");
        break;
    case PlotBuilt:
        Tell(FeedbackKind::PlotBuilt, event.A);
        SaveCamp("plot");
        break;
    case WeatherChanged:
        // Counted apart from the notice, so a change can be noticed even when the kind of weather
        // is the same as some time before.
        ++_weatherChanges;
        Tell(FeedbackKind::WeatherChanged, event.A);
        break;
    case Gust: Tell(FeedbackKind::Gust); break;
    case FireLit: Tell(FeedbackKind::FireLit, event.SurvivorId); break;
    case FireLow: Tell(FeedbackKind::FireLow); break;
    case FireOut: Tell(FeedbackKind::FireOut); break;
    case BarricadeDestroyed: Tell(FeedbackKind::BarricadeBroken, event.A); break;
    case RadioPartInstalled: Tell(FeedbackKind::RadioPart, event.B); break;
    case SignalSent: Tell(FeedbackKind::SignalSent); break;
    case Revived: Tell(FeedbackKind::Revived, event.A); break;
    case Victory: Tell(FeedbackKind::Victory); break;
    case Defeat: Tell(FeedbackKind::Defeat, event.A); break;
    case ScoutFollowing: Tell(FeedbackKind::ScoutFollowing, event.A); break;
    case DenUnlocked: Tell(FeedbackKind::DenUnlocked, event.A); break;
    case GemsAwarded: Tell(FeedbackKind::GemsEarned, pair); break;
    case RaidRepelled: Tell(FeedbackKind::RaidRepelled, event.A); break;
    case CropRipe: Tell(FeedbackKind::CropRipe, pair); break;
    // Bodies tell who is down; the rest is seen in the lists.
    case Downed:
    // Kinds without a case end here too and are ignored without an error.
    default: break;
    }
}

}
