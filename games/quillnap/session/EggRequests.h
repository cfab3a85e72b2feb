#pragma once

#include <array>
#include <cstdint>

// What a player asks of the room, and what the room answers. The numbers travel: append, never reorder.
namespace Zuvo::Games::Quillnap
{

/// What an answer belongs to.
enum class EggRequest : uint8_t
{
    Grab, Snatch, Hatch, TakeEgg, Lock, Trap, Buy, EquipBest, Equip, Sell, Fuse, Rebirth, Debug, FeedFrog, OpenChest, Fire, Offer,
    BossShop, UseLuminous, UseCharm, FuseShrine, LabOffer, ExperimentShop, UseBooster, OpenVault, Catch, ShrineTrade, UseEssence,
    UseStar, Mount, StartRace, JoinRace, PlayLute, BuyTicket, Board, PumpkinBuy, Boost,
};
static_assert(static_cast<int>(EggRequest::Boost) == 36);

/// What a request came with: pets, eggs, wares, yes or no. Zeros where it needs fewer.
using RequestNumbers = std::array<int, 3>;

/// What the one button for all that stands around can do. The first five are answered under the request of the same number,
/// the others under that of the action they lead to.
enum class EggInteract : uint8_t
{
    Grab,        ///< Takes a global nest index.
    Snatch,      ///< Takes the client id of the carrier.
    Hatch,       ///< Takes an incubator of one's own.
    TakeEgg,     ///< Takes plot × 8 + incubator, on somebody else's plot.
    Lock, FeedFrog, Shrine, Vault,
    Catch,       ///< Takes the butterfly that was aimed at, or a negative number.
    Race,        ///< Calls a race, or joins the one that is called.
    EnchantShrine,
    Board,       ///< Takes 0 to get off.
};
static_assert(static_cast<int>(EggInteract::Board) == 11);

/// What the server tells a player besides answers, with a number.
enum class EggMessage : uint8_t
{
    Paid,             ///< Coins for an activity.
    Capped,           ///< The same, and there are no more today.
    NotPaid, Cooldown,
    FarmLoaded,
    FarmTemporary,    ///< The saved farm can't be had: this visit is not kept.
    SaveFailed,
    FarmElsewhere,    ///< Another room has the farm now.
    TestGrant,
    Cheated,          ///< From now on this visit is not kept.
};
static_assert(static_cast<int>(EggMessage::Cheated) == 9);

}
