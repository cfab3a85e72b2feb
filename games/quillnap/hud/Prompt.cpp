/*
 * Picks the one prompt that fits the player's situation and later turns it into words. The focus
 * comes first, then a key being held, then the place where the player stands; within each group
 * the order of the tests is the order of importance. Each helper returns a text key with typed
 * numbers, and an empty Prompt means that the next helper may try. Names and times are looked up
 * in ToText, so finding a prompt stays cheap and two of them can be compared by value.
 */
#include "games/quillnap/hud/Prompt.h"

#include "games/quillnap/logic/economy/Banners.h"
#include "games/quillnap/logic/events/ChompyRules.h"
#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/texts/Reckoning.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

using Is = PromptValue::Is;
using Key = Prompt::Key;

// Metres
constexpr float EchoRange = 3.0f, MushroomRange = 3.5f, CrateHintRange = 2.5f, CrateShotRange = 10.0f, ArenaMargin = 0.5f;

// Stands for a time that does not exist: TooSlow sends it when the best race time is not finite,
// and TextOf writes it as an infinity sign.
constexpr int Never = -1;    ///< Seconds.

// Whole seconds keep the prompt equal to the one before until the count changes, so a countdown
// does not need new text each frame.
PromptValue In(double seconds) { return {Is::Seconds, WholeSeconds(seconds)}; }

bool IsNear(const HudMoment& m, const Vec3& place, float metres) { return Platform::Logic::Flat::DistanceXZ(m.Feet, place) <= metres; }

// The index of a spot is also the crate's number on the farm, so the order of CrateSpots matters.
// Opened crates are passed over, and a closed one farther along the list still counts.
bool NearClosedCrate(const HudMoment& m, float metres)
{
    const auto& crates = ValleyLayout::Current().CrateSpots;
    for (size_t i = 0; i < crates.size(); ++i)
        if (!m.Farm.CrateOpened(static_cast<int>(i)) && IsNear(m, crates[i], metres))
            return true;
    return false;
}

// What is in focus

Prompt AboutEgg(const char* text, int species, bool isMonster, bool isInfested, PromptValue more = 0)
{
    // The kind decides how TextOf names the same species number: as a species, or as a monster's
    // egg whose content stays hidden. Where a caller has nothing more to tell, the second value is
    // a plain 0.
    return {text, {PromptValue(isMonster ? Is::Monster : Is::Species, species), more}, Key::Use, isInfested};
}

// An id outside the list gives a default incubator instead of reading past the end, so callers can
// pass the focus id on without a range check.
IncubatorNet IncubatorAt(const HudMoment& m, int i)
{
    return i >= 0 && i < m.Room.Incubators.Count() ? m.Room.Incubators[i] : IncubatorNet();
}

// A negative client id is raised to 0 before the cast, as -1 would otherwise turn into a huge
// unsigned number. The egg counts as the player's own when it came from their plot; the test for a
// plot of 0 or more keeps a player without one from matching a carrier whose plot is negative too.
Prompt Snatching(const HudMoment& m, int clientId)
{
    const EggAgent* carrier = EggAgent::ByOwner(static_cast<uint64_t>(std::max(0, clientId)));
    const bool isOwn = carrier && m.Plot >= 0 && carrier->Carry->FromPlot() == m.Plot;
    return {isOwn ? "quillnap.prompt.take_back" : "quillnap.prompt.snatch",
            {PromptValue(Is::Player, carrier ? static_cast<int64_t>(carrier->ObjectId()) : 0)}, Key::Use};
}

// For one who is aboard, the refund is mentioned just while the train boards at the dimension
// station and their seat was paid with a ticket. For one who is outside, the way back from the
// hollow asks for no ticket, so that station is tested before the tickets are.
Prompt Boarding(const HudMoment& m, const EggLocalControls& hands, bool on)
{
    if (!on)
    {
        const bool refunds = m.Room.TrainBoardingStation() == TrainRules::DimensionStation && m.Room.Train->TicketedSeat(m.Me.TrainSeat);
        return {refunds ? "quillnap.prompt.leave_train_refund" : "quillnap.prompt.leave_train", {}, Key::Use};
    }
    if (hands.StationHere() == TrainRules::HollowStation)
        return {"quillnap.prompt.board_back", {}, Key::Use};
    return m.Farm.HasTicket() ? Prompt{"quillnap.prompt.board", {m.Farm.Tickets}, Key::Use}
                              : Prompt{"quillnap.prompt.board_noticket", {TrainRules::TicketPrice}, Key::Use};
}

Prompt TooSlow(const HudMoment& m)
{
    // The best time can be infinite, so it is tested before it is made into whole seconds; an
    // infinite one goes out as Never.
    const double best = EggHudFormat::RaceBest(&m.Me);
    return {"quillnap.prompt.race_too_slow", {PromptValue(Is::Seconds, std::isfinite(best) ? WholeSeconds(best) : Never),
                                              PromptValue(Is::Seconds, static_cast<int>(RaceRules::MaxSeconds))}};
}

// Words the action that the controls have in focus. The meaning of target.Id depends on the
// action: a nest, a client, an incubator, or for the race and the train a flag that is not 0 when
// there is a race to join or the player is aboard.
Prompt ForTarget(const HudMoment& m, const EggLocalControls& hands)
{
    const EggTarget& target = hands.Focus();
    const FarmNet& farm = m.Farm;
    switch (target.Action)
    {
    case EggInteract::Grab:
    {
        // The nest is looked up again by its id, and it may have lost its egg since it came into
        // focus; then there is no prompt.
        const NestNet nest = target.Id >= 0 && target.Id < m.Room.Nests.Count() ? m.Room.Nests[target.Id] : NestNet();
        if (!nest.HasEgg())
            return {};
        return AboutEgg("quillnap.prompt.grab", nest.Species, false, nest.IsInfested(), PromptValue(Is::Rarity, nest.Rarity));
    }
    case EggInteract::Snatch: return Snatching(m, target.Id);
    case EggInteract::Hatch:
    {
        const IncubatorNet egg = IncubatorAt(m, target.Id);
        if (!egg.HasEgg())
            return {};
        const char* text = egg.IsMonster() ? "quillnap.prompt.hatch_monster" : "quillnap.prompt.hatch";
        return AboutEgg(text, egg.Species, false, egg.IsInfested());
    }
    case EggInteract::TakeEgg:
    {
        const IncubatorNet egg = IncubatorAt(m, target.Id);
        // Incubators are numbered plot by plot, so dividing gives the plot: ids 0 to
        // IncubatorSpots - 1 belong to plot 0, and the next one starts plot 1.
        const PromptValue owner(Is::Owner, target.Id / PlotSpec::IncubatorSpots);
        return AboutEgg("quillnap.prompt.take_egg", egg.HasEgg() ? egg.Species : -1, egg.IsMonster(), egg.IsInfested(), owner);
    }
    case EggInteract::Lock: return {"quillnap.prompt.lock", {static_cast<int>(Economy::LockSeconds(farm.Lock))}, Key::Use};
    case EggInteract::FeedFrog:
        // Values fill a text by position, and these two texts take the same two numbers in
        // opposite order. Swapping them here would swap what the player reads.
        return farm.CanFeedFrog() ? Prompt{"quillnap.prompt.feed_frog", {Economy::FrogFeed, farm.Parasites}, Key::Use}
                                  : Prompt{"quillnap.prompt.frog_hungry", {farm.Parasites, Economy::FrogFeed}, Key::Use};
    case EggInteract::Shrine:
        return {"quillnap.prompt.shrine",
                {PromptValue(Is::Species, SpeciesCatalog::Archon.Index), PromptValue(Is::Species, SpeciesCatalog::Burner.Index)}, Key::Use};
    case EggInteract::Vault: return {hands.OpeningVault() ? "quillnap.prompt.vault_opening" : "quillnap.prompt.vault_open", {}, Key::Use};
    case EggInteract::Catch: return {"quillnap.prompt.catch", {}, Key::Use};
    case EggInteract::Race:
        // The reason for a refusal comes before the offer to join or call. It is left out while
        // the key is held.
        if (!hands.Holding() && EggHudFormat::RaceTooSlow(&m.Me))
            return TooSlow(m);
        return target.Id != 0 ? Prompt{"quillnap.prompt.race_join", {m.Room.Race->StillRunning()}, Key::Use}
                              : Prompt{"quillnap.prompt.race_call", {}, Key::Use};
    case EggInteract::EnchantShrine:
        return {"quillnap.prompt.enchant_trade", {EnchantRules::ButterfliesPerEssence, farm.Butterflies}, Key::Use};
    case EggInteract::Board: return Boarding(m, hands, target.Id != 0);
    }
    return {};
}

// Places of the valley

Prompt ForMushrooms(const HudMoment& m)
{
    // While a game is active there is a prompt wherever the player stands in the valley: first the
    // round being shown, then the step that is due with the time left for it.
    const MushroomNet& game = m.Me.Mushroom;
    if (!game.Active())
        return {};
    if (game.Showing())
        return {"quillnap.prompt.mushroom_watch", {game.Round, MushroomRing::Rounds}};
    return {"quillnap.prompt.mushroom_step", {game.Step, game.Length(), In(game.StepSecondsLeft(m.Now))}};
}

/// At the boss: what to shoot now.
Prompt ForFight(const HudMoment& m)
{
    const RiftNet& rift = m.Room.Rift;
    const bool isMech = rift.Mech();
    if (rift.StageKind() == RiftStage::Rising)
        return {isMech ? "quillnap.prompt.mech_rising" : "quillnap.prompt.rising"};
    if (m.Me.Carrying())
        return {"quillnap.prompt.hands_full"};
    // Phases 0 and 1 aim at the crystals, phase 2 at the limbs and any later phase at the body. A
    // mech goes through the same phases and changes just the words, to cells, arms and core.
    const char* what = rift.Phase < 2    ? (isMech ? "quillnap.prompt.sling_cells" : "quillnap.prompt.sling_crystals")
                       : rift.Phase == 2 ? (isMech ? "quillnap.prompt.sling_arms" : "quillnap.prompt.sling_limbs")
                                         : (isMech ? "quillnap.prompt.sling_core" : "quillnap.prompt.sling_body");
    return {what, {}, Key::Shoot};
}

// The arena comes first, with a small margin around it, then drones, then crates. Crates need the
// blaster, while drones need a raid that is on and a player who is not at home.
Prompt ForSling(const HudMoment& m)
{
    const RiftNet& rift = m.Room.Rift;
    if ((rift.StageKind() == RiftStage::Rising || rift.Fighting()) && rift.InArena(m.Feet, ArenaMargin))
        return ForFight(m);
    const bool isDrone = m.Room.Raid->On() && !m.AtHome() && std::ranges::any_of(m.Room.Drones, [&](const DroneNet& drone)
    { return drone.Flying() && IsNear(m, drone.PositionAt(m.Now), RiftRules::Range); });
    if (!isDrone && !(m.Farm.Blaster && NearClosedCrate(m, CrateShotRange)))
        return {};
    // Full hands are mentioned after a target is found, so a carrying player is not told about
    // them where there is nothing to shoot.
    if (m.Me.Carrying())
        return {"quillnap.prompt.hands_full"};
    return {isDrone ? "quillnap.prompt.sling_drones" : "quillnap.prompt.sling_crate", {}, Key::Shoot};
}

// Tries the mushroom ring, the shrine and the tree in that order. At the ring, the rest after a
// game comes before the note that it is done; if neither holds, the code goes on to the shrine and
// the tree instead of stopping.
Prompt ForForest(const HudMoment& m)
{
    const FarmNet& farm = m.Farm;
    if (ValleyLayout::BiomeAt(m.Feet) != ValleyLayout::ForestBiome)
        return {};
    if (IsNear(m, ValleyLayout::Current().MushroomRingSpot, MushroomRange))
    {
        if (const double rest = m.Me.Mushroom->RetryIn(m.Now); rest > 0.0)
            return {"quillnap.prompt.mushroom_rest", {In(rest)}};
        if (farm.Mushrooms)
            return {"quillnap.prompt.mushroom_done"};
    }
    if (IsNear(m, ValleyLayout::EnchantShrineSpot, EnchantRules::ShrineReach))
        return farm.ShrineOpen() ? Prompt{"quillnap.prompt.enchant_shrine", {farm.Butterflies, EnchantRules::ButterfliesPerEssence}, Key::Use}
                                 : Prompt{"quillnap.prompt.enchant_shut", {}, Key::Use};
    if (!farm.Forest || !IsNear(m, ValleyLayout::TreeSpot, EnchantedTree::Reach))
        return {};
    if (farm.TreeBloomed())
        return {"quillnap.prompt.tree_bloomed"};
    return farm.TreeEggs() >= EnchantedTree::EggsNeeded ? Prompt{"quillnap.prompt.tree_ready"}
                                                        : Prompt{"quillnap.prompt.tree", {farm.TreeEggs(), EnchantedTree::EggsNeeded}};
}

Prompt ForTreadmill(const HudMoment& m)
{
    // The plot number must be tested before the pad is looked up with it. Feet above ground height
    // give no prompt even over the pad, as in a jump.
    if (m.Plot < 0 || m.Feet.y > EggAgent::FeetOnGround || !ValleyLayout::Plot(m.Plot).OnPad(m.Feet))
        return {};
    if (m.Farm.Treadmill == 0)
        return {"quillnap.prompt.treadmill_locked"};
    if (!m.Me.Training)
        return {"quillnap.prompt.treadmill_push"};
    const double gain = Economy::SpeedGain(m.Farm.Treadmill, m.Farm.Trails, m.Farm.Rebirths) * m.Farm.SpeedGainFactor();
    // The gain travels as a whole number of tenths, since a prompt holds integers: 2.34 becomes 23
    // here, and TextOf divides it back to 2.3.
    return {"quillnap.prompt.training", {PromptValue(Is::Tenths, std::llrint(gain * 10))}};
}

Prompt ForVault(const HudMoment& m)
{
    if (IsNear(m, ValleyLayout::Current().VaultSpot, VaultRules::Reach))
    {
        if (m.Farm.Blaster)
            return {"quillnap.prompt.vault_done"};
        constexpr int LostParts = VaultRules::LostPartCount, DroneParts = VaultRules::DronePartsNeeded;
        // Drone parts are capped at the number needed, so spare ones cannot make up for lost parts
        // that are still missing. With 2 more than needed, the sum still counts just the needed
        // ones.
        const int lost = EggHudFormat::LostPartsFound(m.Farm.LostParts), drones = std::min<int>(m.Farm.DroneParts, DroneParts);
        return {"quillnap.prompt.vault_parts", {lost + drones, LostParts + DroneParts, lost, LostParts, drones, DroneParts}};
    }
    // With the blaster, ForSling offers to shoot the crate instead, and from farther away.
    return !m.Farm.Blaster && NearClosedCrate(m, CrateHintRange) ? Prompt{"quillnap.prompt.crate_shut"} : Prompt();
}

// A player who has joined sees the countdown, and once the race runs, onlookers see how many are
// still in it while racers see nothing. After that come the obstacles in turn: no mount under
// them, full hands, the wait between races, too slow a mount.
Prompt ForRaceGate(const HudMoment& m)
{
    const RaceNet& race = m.Room.Race;
    if (race.Joining() && race.InIt(m.Me.ObjectId()))
        return {"quillnap.prompt.race_gate_in", {In(race.SecondsLeft(m.Now))}};
    if (race.Running())
        return race.InIt(m.Me.ObjectId()) ? Prompt() : Prompt{"quillnap.prompt.race_gate_on", {race.StillRunning(), In(race.SecondsLeft(m.Now))}};
    if (!m.Me.Riding())
        return m.Farm.HasMount() ? Prompt{"quillnap.prompt.race_gate_mount", {}, Key::Mount} : Prompt{"quillnap.prompt.race_gate_nomount"};
    if (m.Me.Carrying())
        return {"quillnap.prompt.race_gate_full"};
    // The wait applies to calling a new race. One that others can join already is open in spite of
    // it.
    if (!race.Joining() && !race.MayCall(m.Now))
        return {"quillnap.prompt.race_gate_wait", {In(race.CooldownLeft(m.Now))}};
    return EggHudFormat::RaceTooSlow(&m.Me) ? TooSlow(m) : Prompt{"quillnap.prompt.race_gate", {}, Key::Use};
}

Prompt ForStall(const HudMoment& m, StallKind kind)
{
    const bool isCarrying = m.Me.Carrying();
    switch (kind)
    {
    case StallKind::TrailShop: return {"quillnap.prompt.trail_shop", {}, Key::Use};
    case StallKind::SellStand: return {"quillnap.prompt.sell_stand", {}, Key::Use};
    case StallKind::FuseMachine: return {"quillnap.prompt.fuse_machine", {}, Key::Use};
    case StallKind::IndexBoard: return {"quillnap.prompt.index_board", {}, Key::Use};
    case StallKind::TrapStall: return {"quillnap.prompt.trap_stall", {}, Key::Use};
    case StallKind::Frog: return {"quillnap.prompt.frog", {m.Farm.Parasites, Economy::FrogFeed}};
    case StallKind::RiftAltar: return {"quillnap.prompt.rift_altar", {RiftAltar::PetsOffered}, Key::Use};
    case StallKind::BossShop: return {"quillnap.prompt.boss_shop", {}, Key::Use};
    case StallKind::ExperimentShop: return {"quillnap.prompt.experiment_shop", {}, Key::Use};
    case StallKind::Laboratory: return {"quillnap.prompt.laboratory", {LabRules::EggsOffered}, Key::Use};
    case StallKind::RaceGate: return ForRaceGate(m);
    case StallKind::Portal:
        return {isCarrying ? "quillnap.prompt.portal_full" : m.Room.Racing(&m.Me) ? "quillnap.prompt.portal_race" : "quillnap.prompt.portal"};
    case StallKind::HomePortal: return {isCarrying ? "quillnap.prompt.portal_home_carry" : "quillnap.prompt.portal_home"};
    case StallKind::TicketBooth: return {"quillnap.prompt.ticket_booth", {TrainRules::TicketPrice, m.Farm.Candy}, Key::Use};
    case StallKind::GiantPumpkin: return {"quillnap.prompt.giant_pumpkin", {GiantPumpkin::Price, m.Farm.Candy}, Key::Use};
    case StallKind::HollowPortal: return {isCarrying ? "quillnap.prompt.hollow_portal_carry" : "quillnap.prompt.hollow_portal"};
    }
    return {};
}

// Just the nearest stall is asked, even if its prompt is empty and another is in reach. The list
// must not be empty, because the result of the search is read without a test.
Prompt ForNearestStall(const HudMoment& m, std::span<const Stall> stalls)
{
    const auto distance = [&m](const Stall& stall) { return Platform::Logic::Flat::DistanceXZ(m.Feet, stall.Position); };
    const auto nearest = std::ranges::min_element(stalls, {}, distance);
    return distance(*nearest) <= StallReach ? ForStall(m, nearest->Kind) : Prompt();
}

// Places beyond the portal

Prompt ForEcho(const HudMoment& m)
{
    if (m.Space != EggSpace::Dimension || !IsNear(m, DimensionLayout::EchoSpot, EchoRange))
        return {};
    // The egg given comes before all memories found, and a negative next memory means that none is
    // left to hint at.
    if (m.Farm.EchoEggGiven())
        return {"quillnap.prompt.echo_done"};
    if (m.Farm.NextMemory() < 0)
        return {"quillnap.prompt.echo_all", {EchoRules::MemoryCount}};
    return {"quillnap.prompt.echo", {m.Farm.Memories(), EchoRules::MemoryCount, PromptValue(Is::Memory, m.Farm.NextMemory())}};
}

Prompt ForTrainDoor(const HudMoment& m)
{
    const int station = m.Space == EggSpace::Hollow ? TrainRules::HollowStation : TrainRules::DimensionStation;
    if (!m.Room.HasBegun() || !IsNear(m, TrainRules::DoorOf(station), TrainRules::BoardReach))
        return {};
    // A wait above 0 means the train is not boarding here yet. Once it boards, just full hands are
    // worth a word; the empty prompt otherwise lets the nearest stall speak.
    if (const double wait = EggHudFormat::TrainBoardsIn(m.Room.Train, m.Now, station); wait > 0.0)
        return {m.Space == EggSpace::Hollow ? "quillnap.prompt.train_door_back" : "quillnap.prompt.train_door", {In(wait)}};
    return m.Me.Carrying() ? Prompt{"quillnap.prompt.train_full"} : Prompt();
}

// The places are plain function pointers, so a lambda passed here must not capture anything. Those
// after the first answer are not run.
Prompt First(const HudMoment& m, std::initializer_list<Prompt (*)(const HudMoment&)> places)
{
    for (const auto place : places)
        if (const Prompt prompt = place(m))
            return prompt;
    return {};
}

// Being stunned and riding the train silence all places. In the dimension a drawn sling does so
// too, whereas in the valley ForSling may find no target, and then the places get their turn.
Prompt ForPlace(const HudMoment& m, const EggLocalControls& hands)
{
    if (m.Now < m.Me.StunnedUntil)
        return {"quillnap.prompt.stunned"};
    if (m.Me.OnTrain())
        return {"quillnap.prompt.riding"};
    if (!m.InValley())
    {
        if (m.Space == EggSpace::Dimension && hands.SlingShown())
            return m.Me.Carrying() ? Prompt{"quillnap.prompt.hands_full"} : Prompt{"quillnap.prompt.sling_heads", {}, Key::Shoot};
        return First(m, {ForEcho, ForTrainDoor, [](const HudMoment& at) { return ForNearestStall(at, DimensionLayout::Stalls); }});
    }
    if (const Prompt prompt = ForMushrooms(m))
        return prompt;
    if (const Prompt prompt = hands.SlingShown() ? ForSling(m) : Prompt())
        return prompt;
    return First(m, {ForForest, ForTreadmill, ForVault, [](const HudMoment& at) { return ForNearestStall(at, ValleyLayout::Stalls); }});
}

std::string TextOf(const HudMoment& m, const PromptValue& value)
{
    // Small numbers such as species and plots are read as int. Counts, tenths and object ids use
    // the full 64 bits, as narrowing could turn an object id into another one.
    const int n = static_cast<int>(value.Number);
    switch (value.Kind)
    {
    case Is::Number: return m.L.Number(value.Number);
    case Is::Seconds: return n == Never ? "∞" : m.Time(n);
    case Is::Tenths: return EggHudFormat::Small(m.L, static_cast<double>(value.Number) / 10);
    case Is::Species: return EggHudFormat::SpeciesName(m.L, n);
    case Is::Monster: return EggHudFormat::EggName(m.L, n, true);
    case Is::Rarity: return EggHudFormat::RarityName(m.L, static_cast<Rarity>(n));
    case Is::Owner: return m.OwnerOf(n);
    case Is::Player: return m.NameOf(static_cast<uint64_t>(value.Number));
    case Is::Memory: return EggHudFormat::MemoryHint(m.L, n, m.Touch);
    }
    return {};
}

}

Prompt Prompt::For(const HudMoment& m, const EggLocalControls& hands)
{
    // A focus has the last word even when its prompt is empty: the place is not asked then.
    if (hands.HasFocus())
        return ForTarget(m, hands);
    if (hands.Holding())
        return {hands.OpeningVault() ? "quillnap.prompt.vault_opening" : hands.Catching() ? "quillnap.prompt.catching" : "quillnap.prompt.holding"};
    return ForPlace(m, hands);
}

std::string Prompt::ToText(const HudMoment& m, bool namesKeys) const
{
    // Indexed by Key, so the order must match None, Use, Shoot, Mount. None has no hint.
    static constexpr const char* Hints[] = {nullptr, "quillnap.prompt.key", "quillnap.prompt.sling_key", "quillnap.prompt.mount_key"};
    if (!Text)
        return {};
    std::array<std::string, EggWords::MostValues> values;
    // All slots are filled, the unused ones with a plain 0; a text shows just those that it refers
    // to.
    std::ranges::transform(Values, values.begin(), [&m](const PromptValue& value) { return TextOf(m, value); });
    const std::string text = m.Joined({m.T(Text, values),
                                                        IsInfested ? m.T("quillnap.infested") : ""});
    const char* hint = Hints[static_cast<int>(With)];
    // The hint wraps the finished sentence as its own value, so the note about an infested egg
    // ends up inside it.
    return namesKeys && hint ? m.T(hint, {text}) : text;
}

}
