/*
 * Turns an action's result into a name for the log, and gives each job family its references to
 * the brain, the bot and its view.
 */
#include "games/quillnap/bot/jobs/JobFamily.h"

#include "games/quillnap/bot/EggBotBrain.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

/// By the number of the `ActionResult`.
constexpr std::string_view ResultNames[] = {
    "Ok", "TooFar", "NotCarrying", "Busy", "Locked", "NoMoney", "Full", "NotReady", "NotOwner", "Stunned", "Gate", "Max", "Empty",
    "Immune", "Cooldown", "Unknown", "LastPet", "NoMatch", "NotHere", "NotAllowed", "NoTraps", "TrapsOut", "LeftForPeople", "Self",
    "Unsaved", "NoCrystals", "NoParasites", "NoChest", "NoIncubator", "NotInArena", "HandsFull", "Reloading", "NoTokens", "TooCommon",
    "SamePet", "NoItem", "AlreadyLuminous", "NoDivines", "FarmLoading", "NoSamples", "SoldOut", "NoParts", "SameEgg", "NoNet",
    "NoButterflies", "NoEssence", "AlreadyEnchanted", "NoStar", "MountsFull", "NoMount", "NotMounted", "InArena", "MountCooldown",
    "RaceOn", "RaceCooldown", "NotJoining", "Racing", "NoLute", "LuteCooldown", "ShrineShut", "NoBloom", "TooSlow", "NoCandy", "NoTicket",
    "NotBoarding", "NoSeat", "OnTrain", "BoostResting",
};
// Compares lengths alone: a result inserted before `BoostResting` stops the build until the table
// grows, but names in the wrong order still compile.
static_assert(std::size(ResultNames) == static_cast<size_t>(ActionResult::BoostResting) + 1);

}

// Keeps references and copies nothing, so the brain has to outlive the family.
JobFamily::JobFamily(EggBotBrain& brain) : _brain(brain), _self(brain.Self), _view(brain.Self.View) {}

std::string JobFamily::Refusal(std::string_view what, ActionResult result)
{
    // A number past the table's end prints "?", as in "lock: ?", instead of reading beyond it.
    const auto number = static_cast<size_t>(result);
    return fmt::format("{}: {}", what, number < std::size(ResultNames) ? ResultNames[number] : "?");
}

}
