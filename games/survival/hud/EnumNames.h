#pragma once

#include <boost/describe/enum.hpp>

#include "games/survival/logic/camp/SurvivalCamp.h"
#include "games/survival/logic/items/Crafting.h"
#include "games/survival/logic/mission/Outcomes.h"
#include "games/survival/logic/mission/SurvivalTutorial.h"
#include "games/survival/logic/sky/WeatherPlan.h"
#include "games/survival/session/Feedback.h"
#include "platform/logic/TextKey.h"

// Texts are found by these names: `TextKey("survival.phase.", DayPhase::Dusk)` is "survival.phase.dusk".
namespace Zuvo::Games::Survival::Logic
{

BOOST_DESCRIBE_ENUM(DayPhase, Briefing, Day, Dusk, Night, Dawn, Finished)
BOOST_DESCRIBE_ENUM(FogState, Clear, LightFog, HeavyFog, Clearing)
BOOST_DESCRIBE_ENUM(WeatherKind, Clear, Rain, Storm, Snow, Blizzard)
BOOST_DESCRIBE_ENUM(Difficulty, Normal, Hard, Nightmare)
BOOST_DESCRIBE_ENUM(CampNightKind, Calm, LightFog, HeavyFog, Gust, Horde)
BOOST_DESCRIBE_ENUM(DefeatReason, None, Overrun, NoSignal, Abandoned)
BOOST_DESCRIBE_ENUM(TutorialStep, ChopWood, PickUpWood, FeedFire, OpenChest, StoreIt, Barricade, Night, Done)
BOOST_DESCRIBE_ENUM(CropKind, None, Carrot, Pumpkin)
BOOST_DESCRIBE_ENUM(RecipeId, None, Barricade, Lantern, Trap, Bandage, Bed, Medkit, GoodSack, GoodAxe, BigSack, StrongAxe, Arrows, Bow, Crossbow,
                    OldRod, GoodRod, FarmPlot, WateringCan)
BOOST_DESCRIBE_ENUM(CraftResult, Ok, UnknownRecipe, MissingMaterials, InventoryFull, NoFreeSocket, NotAtWorkbench, BenchTooLow, NotNeeded)

}

namespace Zuvo::Games::Survival
{

BOOST_DESCRIBE_ENUM(FeedbackKind, FireOut, FireLit, BarricadeBroken, RadioPart, SignalSent, Downed, Revived, NightFalls, Dawn, FogRolling,
                    Victory, Defeat, ZombieGroan, BloodMoon, FireLevelUp, CampSaved, CampSaveFailed, FireLow, Gust, JunkGround, ClueFound,
                    ScoutFollowing, ScoutRescued, BenchUpgraded, DenUnlocked, PeddlerArrived, BedBuilt, WalkerHunts, WalkerRepelled, WalkerTook,
                    RaidComing, RaidRepelled, GemsEarned, CropRipe, PlotBuilt, WeatherChanged, CampNotSaved)

}
