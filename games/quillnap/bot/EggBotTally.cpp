/*
 * Turns each event that the bot hears into changes of its running totals. Nothing is checked for
 * repeats, so an event must be passed in once.
 */
#include "games/quillnap/bot/EggBotTally.h"

#include <algorithm>

#include "games/quillnap/session/wire/EggEvent.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

void EggBotTally::Hear(const EggEvent& e)
{
    using Kind = SimEventKind;
    switch (e.Kind)
    {
    case Kind::Deposited: ++Eggs; break;
    case Kind::Stolen: ++Stolen; break;
    case Kind::Caught: ++Caught; break;
    case Kind::Slammed: ++Struck; break;
    case Kind::Zapped: ++Zapped; break;
    case Kind::HeadStunned: ++Lunged; break;
    case Kind::Unseated: ++Unseated; break;

    case Kind::CrystalTaken: ++CrystalsTaken; break;
    case Kind::StarTaken: ++StarsTaken; break;
    case Kind::PumpkinTaken: ++PumpkinsTaken; break;
    case Kind::LostPart: ++LostPartsFound; break;
    case Kind::CrateOpened: ++CratesOpened; break;
    case Kind::MemoryFound: ++MemoriesFound; break;
    case Kind::LuteFound: ++LuteFound; break;

    // Tokens, Samples and candy add up the amount earned, where most kinds just count one.
    case Kind::TokensWon: TokensWon += e.Earned(); break;
    case Kind::SamplesWon: SamplesWon += e.Earned(); break;
    case Kind::MechPoint: ++MechWon; break;
    // A downed drone counts as such and also pays into the same Samples total as SamplesWon.
    case Kind::DroneDown:
        ++DronesDowned;
        SamplesWon += e.Earned();
        break;
    case Kind::DronePart: ++DronePartsGot; break;

    case Kind::WispMoved: case Kind::ForestOpened: ++WispReached; break;
    case Kind::TreeEgg: ++TreeEggs; break;
    case Kind::TreeBloomed: ++TreeBloomed; break;
    case Kind::MushroomStarted: ++MushroomGames; break;
    case Kind::MushroomWon: ++MushroomWins; break;
    // 0 means no race yet, so it can't go into the minimum: places 3, 5, 2 leave 3, 3, 2.
    case Kind::RaceFinished: BestPlace = BestPlace == 0 ? e.Place() : std::min(BestPlace, e.Place()); break;

    case Kind::PortalIn: ++DimensionTrips; break;
    case Kind::PortalStation: ++HollowWalks; break;
    case Kind::CandyEarned:
        CandyWon += e.Earned();
        // The comparison adds 1 or 0, so candy from any other source raises only the sum.
        DimensionEggs += e.CandyFrom() == CandySource::Egg;
        HeadsDowned += e.CandyFrom() == CandySource::Head;
        break;
    // Kinds without a counter here are passed over.
    default: break;
    }
}

}
