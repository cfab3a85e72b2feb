/*
 * Runs one bot: each frame it gives the brain the local player, the clock and the time left, then
 * copies the brain's controls to the hands. The first usable player creates the brain; a later one
 * only renews the subscriptions, through which results and events come back to it. Requests go the
 * other way, from the brain through Ask, Offer and LabOffer to the player's calls. Once the time
 * is up a summary is logged, while the brain keeps on being ticked.
 */
#include "games/quillnap/bot/EggBotPilot.h"

#include <limits>

#include <boost/describe/enum.hpp>
#include <boost/describe/enum_to_string.hpp>

#include "games/quillnap/bot/EggBotBrain.h"
#include "platform/core/Log.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

// Gives enum_to_string the names for OnMessage. A message that is not listed here is logged as
// "?".
BOOST_DESCRIBE_ENUM(EggMessage, Paid, Capped, NotPaid, Cooldown, FarmLoaded, FarmTemporary, SaveFailed, FarmElsewhere, TestGrant, Cheated)

namespace
{

// Registers the pilot for rooms of this type while the program's statics are initialised; the
// value itself is not read here.
const bool Registered = BotPilots::Register<EggRunner, EggBotPilot>();

// Seconds
constexpr double DoneBefore = 28.0;        ///< The end of the whole run, so that others can finish theirs.
constexpr double AtLeast = 15.0, AfterRebirth = 3.0;

}

EggBotPilot::EggBotPilot(EggRunner& room) : _room(room) {}
// Defined here, where EggBotBrain is complete: the header only declares it, and unique_ptr needs
// the whole type to delete it.
EggBotPilot::~EggBotPilot() = default;

void EggBotPilot::Tick(BotHands& hands, float dt)
{
    // Nothing starts before the player and the room are spawned and the user id is known, since
    // the brain is built with that id.
    EggAgent* const me = EggAgent::Local();
    if (!me || !me->IsSpawned() || !_room.IsSpawned() || me->UserId().empty())
        return;
    if (me != _me.Get())
        Attach(*me);
    const double clock = Clock::Time();
    // Counted from the first usable frame, so waiting for the spawn takes nothing from the bot's
    // time.
    if (!_startedAt)
        _startedAt = clock;

    EggBotSelf& self = _brain->Self;
    // Set before the brain's tick, so that it plans with this frame's value. A run of 90 seconds
    // leaves 90 - 28 - 20 = 42 after 20 seconds; a pool bot has no end.
    self.StaySeconds = _options.PoolBot ? std::numeric_limits<double>::infinity()
                                        : std::max(0.0, _options.RunSeconds - DoneBefore - (clock - *_startedAt));
    _brain->Tick(*me, clock, dt);
    hands.Move = self.Move;
    hands.Look = self.Look;
    hands.Jump = self.Jump;

    // Keeps the moment of the first rebirth seen; later ones don't move it.
    if (self.Tally.Reborn > 0 && !_rebornAt)
        _rebornAt = clock;
    // `_isDone` lets the line be logged once. Outcome builds its line anew whenever it is asked,
    // so its numbers can be later than the logged ones.
    if (!_isDone && !_options.PoolBot && IsTimeUp(clock))
    {
        _isDone = true;
        Log::Info("[egg-bot] " + Line());
    }
}

// Needs `_startedAt`, which Tick sets before it calls this.
bool EggBotPilot::IsTimeUp(double clock) const
{
    if (_options.AimRebirth && _rebornAt && clock - *_rebornAt >= AfterRebirth)
        return true;
    // A run of 90 seconds is done after 62. One of 30 would leave 2, so the minimum of 15 holds.
    return clock - *_startedAt >= std::max(AtLeast, _options.RunSeconds - DoneBefore);
}

/// At first, and when the player gets another body: the bot goes on as the same.
void EggBotPilot::Attach(EggAgent& me)
{
    _me = me;
    // The brain is made once and outlives the body, so tally, skill and job carry over to the next
    // one.
    if (!_brain)
    {
        _brain = std::make_unique<EggBotBrain>(_room, me.UserId(), _options, *this);
        Log::Info(fmt::format("[egg-bot] {} plays on plot {} (skill {:.2f}{})", Log::Short(me.UserId()), me.PlotIndex(), _brain->Self.Skill.Skill,
                              _options.Describe()));
    }
    // The room stays the same when the body changes, so a subscription kept from before would hand
    // the brain each room event twice.
    _listening.clear();
    _listening.push_back(me.ResultReceived.Subscribe([this](EggRequest request, ActionResult result) { _brain->OnResult(request, result); }));
    _listening.push_back(me.MessageReceived.Subscribe([this](EggMessage message, int value) { OnMessage(message, value); }));
    _listening.push_back(_room.ClientEvent.Subscribe([this](const EggEvent& e)
    {
        // The room tells of everybody's events; the brain hears those whose subject is its own
        // player.
        if (_me && _me->IsSpawned() && e.Who() == _me->ObjectId())
            _brain->Hear(e);
    }));
}

// Trouble with the farm or its saving is logged as a warning in any case, other messages with
// their value only under the debug option.
void EggBotPilot::OnMessage(EggMessage message, int value) const
{
    const std::string name = boost::describe::enum_to_string(message, "?");
    if (message == EggMessage::FarmTemporary || message == EggMessage::SaveFailed || message == EggMessage::FarmElsewhere)
        Log::Warn("[egg-bot] " + name);
    else if (_options.Debug)
        Log::Info(fmt::format("[egg-bot] {} {}", name, value));
}

// Asking

void EggBotPilot::Ask(EggRequest request, int arg)
{
    // Without a spawned player the request is dropped, and the brain gets no result for it from
    // here.
    EggAgent* const me = _me.Get();
    if (!me || !me->IsSpawned())
        return;
    using enum EggRequest;
    // Narrowed to 8 bits, so it must lie within 0 to 255: 300 would become 44.
    const auto slot = static_cast<uint8_t>(arg);
    switch (request)
    {
    // The cast carries the number over, so these five must have the same values in EggRequest and
    // EggInteract.
    case Grab: case Snatch: case Hatch: case TakeEgg: case Lock: return me->Interact(static_cast<EggInteract>(request), arg);
    case Trap: return me->TrapRpc();
    case Buy: return me->BuyRpc(static_cast<BuyItem>(arg));
    case EquipBest: return me->EquipBestRpc();
    case Equip: return me->EquipRpc(arg, true);
    case Sell: return me->SellRpc(arg);
    case Fuse: return me->FuseRpc(arg);
    case Rebirth: return me->RebirthRpc();
    case FeedFrog: return me->FeedFrogRpc();
    case OpenChest: return me->OpenChestRpc();
    case Fire: return me->FireRpc(arg);
    case BossShop: return me->BossShopRpc(static_cast<BossItem>(arg));
    case UseLuminous: return me->UseLuminousRpc(slot);
    case UseCharm: return me->UseCharmRpc();
    case FuseShrine: return me->FuseShrineRpc();
    case ExperimentShop: return me->ExperimentShopRpc(static_cast<ExperimentItem>(arg));
    case UseBooster: return me->UseBoosterRpc(static_cast<BoosterKind>(arg));
    case OpenVault: return me->OpenVaultRpc();
    case Catch: return me->CatchRpc(arg);
    case ShrineTrade: return me->ShrineTradeRpc();
    case UseEssence: return me->UseEssenceRpc(arg);
    case UseStar: return me->UseStarRpc(arg);
    // The sign carries the yes or no: 4 is sent as true and 4, -1 as false and 0.
    case Mount: return me->MountRpc(arg >= 0, std::max(arg, 0));
    case StartRace: return me->StartRaceRpc();
    case JoinRace: return me->JoinRaceRpc();
    case PlayLute: return me->PlayLuteRpc();
    case BuyTicket: return me->BuyTicketRpc();
    case Board: return me->BoardRpc(arg != 0);
    case PumpkinBuy: return me->PumpkinBuyRpc();
    case Boost: me->RequestBoost(); return;
    // The two offers need three numbers and have methods of their own; asked for here, they do
    // nothing.
    case EggRequest::Offer: case EggRequest::LabOffer: case Debug: return;
    }
}

void EggBotPilot::Offer(int petA, int petB, int petC)
{
    if (_me && _me->IsSpawned())
        _me->OfferRpc(petA, petB, petC);
}

void EggBotPilot::LabOffer(int slotA, int slotB, int slotC)
{
    // Slots are narrowed to 8 bits here as well.
    if (_me && _me->IsSpawned())
        _me->LabOfferRpc(static_cast<uint8_t>(slotA), static_cast<uint8_t>(slotB), static_cast<uint8_t>(slotC));
}

// How it went

std::string EggBotPilot::Line() const
{
    if (!_brain)
        return {};
    const EggBotSelf& self = _brain->Self;
    const EggBotTally& t = self.Tally;
    const FarmNet& farm = self.View.Farm;
    // Two sources are mixed: `t` is the tally the brain keeps, `farm` the state of the farm as the
    // bot sees it. A new number needs just a row, and the rows' order is that of the line.
    const std::pair<std::string_view, int> counts[] = {
        {"rebirths", farm.Rebirths}, {"biome", farm.BestBiome}, {"grabs", t.Grabs}, {"bought", t.Bought}, {"sold", t.Sold}, {"fused", t.Fused},
        {"locks", t.Locks}, {"traps", t.TrapsPlaced}, {"crystals", t.CrystalsTaken}, {"fed", t.Fed}, {"chests", t.ChestsOpened},
        {"sakura", farm.Sakura}, {"rifts", t.Rifts}, {"tokens", t.TokensWon}, {"offered", t.Offered}, {"shots", t.Shots}, {"dodges", t.Dodges},
        {"boss", t.BossBought}, {"shrine", t.ShrineFused}, {"mastery", farm.Mastery}, {"raids", t.RaidsShot}, {"drones", t.DronesDowned},
        {"samples", t.SamplesWon}, {"vault", t.VaultOpened}, {"lab", t.LabOffered}, {"mech", t.MechFought}, {"mechwon", t.MechWon},
        {"shop", t.ShopBought}, {"boosters", t.BoostersUsed}, {"lost", t.LostPartsFound}, {"parts", farm.VaultParts()}, {"crates", t.CratesOpened},
        {"zapped", t.Zapped}, {"struck", t.Struck}, {"blaster", farm.Blaster}, {"wisp", t.WispReached}, {"forest", farm.Forest},
        {"tree", farm.Tree}, {"butterflies", t.ButterfliesCaught}, {"essences", t.EssencesMade}, {"enchanted", t.PetsEnchanted},
        {"stars", t.StarsTaken}, {"mounts", t.MountsMade}, {"rides", t.Rides}, {"unseated", t.Unseated}, {"races", t.RacesRun},
        {"place", t.BestPlace}, {"lute", t.LutePlays}, {"lutefound", t.LuteFound}, {"mushrooms", t.MushroomWins},
        {"mushroomgames", t.MushroomGames}, {"dimension", t.DimensionTrips}, {"candy", t.CandyWon}, {"dimeggs", t.DimensionEggs},
        {"monsters", t.HeadsDowned}, {"headshots", t.HeadShots}, {"lunged", t.Lunged}, {"tickets", t.TicketsBought}, {"trainrides", t.TrainRides},
        {"hollowway", t.HollowWalks}, {"pumpkinegg", t.PumpkinEggs}, {"echo", t.MemoriesFound}, {"echoegg", farm.EchoEggGiven()},
        {"pumpkins", t.PumpkinsTaken}, {"boosts", t.Boosts},
    };
    std::string line = fmt::format("quillnap: eggs={} hatched={} caught={} snatched={} stolen={} speed={:.0f} money={:.0f}", t.Eggs, t.Hatched,
                                   t.Caught, t.Snatched, t.Stolen, self.View.SpeedStat, farm.Money);
    for (const auto& [name, count] : counts)
        line += fmt::format(" {}={}", name, count);
    // The player may be gone by the time the line is asked for; earned then shows 0, while the
    // brain's numbers remain.
    return line + fmt::format(" trained={:.0f}s earned={} skill={:.2f} job={}", t.TrainedSeconds, _me ? _me->Earned : 0, self.Skill.Skill,
                              NameOf(self.Current()));
}

}
