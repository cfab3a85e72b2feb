/*
 * Writes the bot's counters, together with the stage's state, as one line of `key=value` pairs
 * behind the outcome's name.
 */
#include "games/gloamforge/bot/BotTally.h"

#include <fmt/format.h>

namespace Zuvo::Games::Gloamforge
{

std::string BotTally::Summary(const CraftStateNet& state, int delivered, Logic::ToolTier pickaxe) const
{
    // The enums' numbers are the indices here, so both tables must keep the order of their enum. A
    // value past the end makes `at` throw.
    constexpr std::array OutcomeNames{"playing", "victory", "defeat", "aborted"};
    constexpr std::array TierNames{"hand", "wood", "stone", "iron", "diamond"};
    return fmt::format("{}:stage={},crystals={}/{},mine={},taken={},downs={},pick={},ate={},crafted={},chests={},shots={},heart={},returned={},"
                       "withered={},gates={},void={},hearts={},orbs={},floats={},blinks={},eyes={},pillars={}",
                       OutcomeNames.at(static_cast<size_t>(state.Outcome)), state.Stage, state.Delivered, state.Needed, delivered, Taken, Downs,
                       TierNames.at(static_cast<size_t>(pickaxe)), Ate, Crafted, ChestsOpened, Shots, int(HeartBroken), Returned, Withered, Gates,
                       VoidFalls, Hearts, Orbs, Floats, Blinks, Eyes, Pillars);
}

}
