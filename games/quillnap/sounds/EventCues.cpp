/*
 * Turns room events into cues, mostly by table. OnEvent works out whom the event concerns, plays
 * every matching row of Reactions, and then adds what a row can't express: Returned depends on
 * whether the thief is still there, and ByNumbers looks at items, species, incubators or progress
 * in the player's own events. Rows with a place go through PlaceOf, which turns the event's
 * numbers into a position or into nothing. Coins paid out come by another way, as messages of the
 * local player, which Listen subscribes to.
 */
#include "games/quillnap/logic/economy/Mutations.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/sounds/EggSounds.h"
#include "games/quillnap/sounds/Voices.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

using Kind = EggEventKind;

/// Whom an event concerns, as seen from this device.
enum Whose : uint8_t { Mine = 1, ToMe = 2, Strangers = 4, Others = ToMe | Strangers, Everybodys = 7 };

// Says where a cue is heard from. PlaceOf needs a case for each value, while Everywhere stands for
// a cue without any place.
enum class Where : uint8_t
{
    Everywhere, Agent, AgentOrGuardian, Nest, Incubator, LockPost, Guardian, Crystal, Point, Altar, Laboratory, ExperimentShop, Shrine, Vault,
    Frog, GiantPumpkin, MainPortal, HomePortal, HollowPortal,
};

constexpr Cue Sting(std::string_view id, float volume, float delay = 0) { return {id, volume, 1, delay, true}; }
// Takes the delay first, unlike Sting, which takes it last; both are plain floats, so swapping it
// with the volume would still compile.
constexpr Cue Soon(float delay, std::string_view id, float volume) { return {id, volume, 1, delay}; }

// One row of the table. Rows don't exclude each other: each one that fits the event and the
// listener plays, which is how one event gets two sounds.
struct Reaction
{
    Kind On;
    // A mask of Whose bits. Others is 2 | 4 = 6, so it fits the one it was done to and strangers,
    // but not the one who did it.
    uint8_t For;
    Cue What;
    Where From = Where::Everywhere;
    float Above = 0;       ///< Metres.
    bool Close = false;    ///< As if it happened beside the player.
};

/// Most of what happens. What depends on more than whom it concerns stands below, or with its own kind of sound.
constexpr Reaction Reactions[] = {
    // Eggs and thieves
    {Kind::Grabbed, Mine, {"egg.grab", 0.85f}},
    {Kind::Grabbed, Others, {"egg.grab", 0.75f}, Where::Nest},
    {Kind::Caught, Mine, Sting("guardian.catch", 0.9f)},
    {Kind::Caught, Others, {"guardian.catch", 0.85f}, Where::AgentOrGuardian},
    {Kind::Snatched, Mine, {"egg.snatch", 0.9f}},
    {Kind::Snatched, ToMe, {"egg.snatch", 0.8f, 0.85f}},
    {Kind::Snatched, Strangers, {"egg.snatch", 0.75f}, Where::Agent},
    {Kind::FarmAlarm, ToMe, Sting("farm.alarm", 1)},
    {Kind::FarmAlarm, Mine, {"egg.grab", 0.85f}},
    {Kind::FarmAlarm, Mine, {"farm.alarm", 0.6f}, Where::Incubator},
    {Kind::FarmAlarm, Strangers, {"farm.alarm", 0.9f}, Where::Incubator},
    {Kind::RareEgg, Everybodys, Sting("egg.rare", 0.8f)},
    {Kind::Trapped, Mine, {"trap.snap", 0.95f}, Where::Guardian, 0, true},
    {Kind::Trapped, Others, {"trap.snap", 0.85f}, Where::Guardian},
    {Kind::TrapPlaced, Mine, {"trap.place", 0.8f}},
    {Kind::TrapPlaced, Others, {"trap.place", 0.7f}, Where::Agent},
    {Kind::Deposited, Mine, {"egg.home", 0.85f}},
    {Kind::Deposited, Others, {"egg.home", 0.7f}, Where::Incubator},
    {Kind::Stolen, ToMe, {"egg.lost", 0.85f}},
    {Kind::FlewHome, Mine, {"egg.home", 0.7f}},
    {Kind::FlewHome, ToMe, {"egg.lost", 0.85f}},
    {Kind::FlewHome, Strangers, {"egg.home", 0.6f}, Where::Incubator},
    {Kind::GatePassed, Mine, Sting("gate.pass", 0.9f)},
    // Farm
    {Kind::Hatched, Others, {"egg.hatch", 0.7f}, Where::Agent},
    {Kind::Reborn, Mine, Sting("rebirth", 1)},
    {Kind::Reborn, Others, {"rebirth", 0.8f}, Where::Agent},
    {Kind::Fused, Mine, {"pet.fuse", 0.85f}},
    {Kind::Fused, Others, {"pet.fuse", 0.7f}, Where::Agent},
    {Kind::Locked, Mine, {"farm.lock", 0.85f}},
    {Kind::Locked, Others, {"farm.lock", 0.85f}, Where::LockPost},
    {Kind::Bought, Mine, {"buy", 0.8f}},
    {Kind::Sold, Mine, {"coin", 0.8f}},
    {Kind::LuminousUsed, Mine, {"hatch.luminous", 0.75f}},
    {Kind::CharmOn, Mine, {"charm.on", 0.8f}},
    {Kind::BoosterOn, Mine, {"charm.on", 0.8f}},
    {Kind::CharmOff, Mine, {"charm.off", 0.6f}},
    {Kind::BoosterOff, Mine, {"charm.off", 0.6f}},
    // Great bloom and frog
    {Kind::BloomStarted, Everybodys, Sting("bloom.start", 0.8f)},
    {Kind::BloomEnded, Everybodys, {"bloom.end", 0.6f}},
    {Kind::CrystalTaken, Mine, {"crystal.pickup", 0.85f}},
    {Kind::CrystalTaken, Others, {"crystal.pickup", 0.6f}, Where::Crystal},
    {Kind::FrogFed, Mine, {"frog.gulp", 0.85f}},
    {Kind::FrogFed, Mine, Soon(0.9f, "chest.catch", 0.85f)},
    {Kind::FrogFed, Others, {"frog.gulp", 0.75f}, Where::Frog, 1.2f},
    {Kind::ChestOpened, Mine, {"chest.monster", 0.9f}},
    {Kind::ChestOpened, Others, {"chest.monster", 0.75f}, Where::Incubator},
    {Kind::ParasiteFound, Mine, Soon(0.6f, "parasite.found", 0.75f)},
    {Kind::ParasiteFound, Others, Soon(0.6f, "parasite.found", 0.6f), Where::Incubator},
    // Shops, altar, shrine, laboratory
    {Kind::BossBought, Mine, {"buy", 0.8f}},
    {Kind::AltarOffered, Mine, Sting("altar.chime", 0.9f)},
    {Kind::AltarOffered, Others, {"altar.chime", 0.75f}, Where::Altar, 1.5f},
    {Kind::ShrineFused, Mine, Sting("shrine.fuse", 1)},
    {Kind::ShrineFused, Others, {"shrine.fuse", 0.8f}, Where::Shrine, 1},
    {Kind::LostPart, Mine, {"part.get", 0.85f}},
    {Kind::VaultOpened, Mine, Sting("vault.open", 0.95f)},
    {Kind::VaultOpened, Others, {"vault.open", 0.85f}, Where::Vault, 1},
    {Kind::CrateOpened, Mine, {"crate.open", 0.9f}, Where::Point, 0.6f, true},
    {Kind::LabOffered, Mine, {"lab.offer", 0.9f}},
    {Kind::LabOffered, Others, {"lab.offer", 0.75f}, Where::Laboratory, 1.2f},
    {Kind::PityTop, Mine, Sting("pity.top", 0.85f, 1.8f)},
    {Kind::ExperimentBought, Others, {"shop.chime", 0.7f}, Where::ExperimentShop, 1.5f},
    // Forest
    {Kind::ForestOpened, Mine, Sting("forest.open", 0.95f)},
    {Kind::TreeBloomed, Mine, Sting("tree.bloom", 0.95f)},
    {Kind::ButterfliesStarted, Everybodys, Sting("butterflies.start", 0.75f)},
    {Kind::ButterfliesEnded, Everybodys, {"butterflies.end", 0.5f}},
    {Kind::ButterflyCaught, Mine, {"net.swish", 0.85f, {0.97f, 1.04f}}},
    {Kind::ButterflyCaught, Others, {"net.swish", 0.6f}, Where::Point, 1.3f},
    {Kind::EssenceMade, Mine, Sting("essence.made", 0.9f)},
    {Kind::PetEnchanted, Mine, {"hatch.enchanted", 0.8f}},
    {Kind::LuteFound, Mine, Sting("lute.found", 0.85f)},
    {Kind::LutePlayed, Mine, {"lute.tune", 0.85f}},
    {Kind::LutePlayed, Others, {"lute.tune", 0.75f}, Where::Agent},
    {Kind::StarTaken, Mine, Sting("star.take", 0.9f)},
    {Kind::StarTaken, Others, {"star.take", 0.6f}, Where::Point, 0.6f},
    // Mounts and race
    {Kind::MountMade, Mine, Sting("mount.made", 0.9f)},
    {Kind::Mounted, Mine, {"mount.up", 0.75f}},
    {Kind::Mounted, Others, {"mount.up", 0.6f}, Where::Agent},
    {Kind::Dismounted, Mine, {"mount.down", 0.7f}},
    {Kind::Dismounted, Others, {"mount.down", 0.55f}, Where::Agent},
    {Kind::Unseated, Mine, Soon(0.15f, "mount.unseat", 0.8f)},
    {Kind::Unseated, Others, Soon(0.15f, "mount.unseat", 0.6f), Where::Agent},
    {Kind::RaceCalled, Everybodys, Sting("race.call", 0.8f)},
    {Kind::RaceJoined, Mine, {"race.join", 0.8f}},
    {Kind::Nitro, Mine, {"race.nitro", 0.85f}},
    {Kind::Nitro, Others, {"race.nitro", 0.6f}, Where::Agent},
    {Kind::RaceLeft, Mine, {"race.out", 0.7f}},
    // Dimension
    {Kind::PortalIn, Mine, Sting("portal.whoosh", 0.85f)},
    {Kind::PortalIn, Others, {"portal.whoosh", 0.6f}, Where::MainPortal, 1.5f},
    {Kind::PortalIn, Others, {"portal.whoosh", 0.6f}, Where::Point, 1.2f},
    {Kind::PortalHome, Mine, Sting("portal.whoosh.home", 0.85f)},
    {Kind::PortalHome, Others, {"portal.whoosh.home", 0.6f}, Where::HomePortal, 1.5f},
    {Kind::PortalHome, Others, {"portal.whoosh.home", 0.6f}, Where::Point, 1.2f},
    {Kind::PortalStation, Mine, Sting("portal.whoosh.home", 0.85f)},
    {Kind::PortalStation, Others, {"portal.whoosh.home", 0.6f}, Where::HollowPortal, 1.5f},
    {Kind::PortalStation, Others, {"portal.whoosh.home", 0.6f}, Where::Point, 1.2f},
    {Kind::HeadStunned, Mine, {"rift.stun", 0.8f}},
    {Kind::PumpkinTaken, Mine, {"pumpkin.pick", 0.85f, {0.97f, 1.05f}}},
    {Kind::PumpkinTaken, Others, {"pumpkin.pick", 0.55f}, Where::Point, 0.4f},
    {Kind::TicketBought, Mine, {"ticket.buy", 0.85f}},
    {Kind::Boarded, Mine, {"train.board", 0.8f}},
    {Kind::Boarded, Others, {"train.board", 0.6f}, Where::Agent},
    {Kind::LeftTrain, Mine, {"mount.down", 0.7f}},
    {Kind::LeftTrain, Others, {"mount.down", 0.5f}, Where::Point, 1},
    {Kind::PumpkinEggBought, Mine, Sting("pumpkin.thud", 0.95f)},
    {Kind::PumpkinEggBought, Mine, Sting("pumpkin.egg", 0.85f, 0.6f)},
    {Kind::PumpkinEggBought, Others, {"pumpkin.thud", 0.85f}, Where::GiantPumpkin, 3},
};

/// What a mutation adds to a hatch.
constexpr std::string_view FlourishOf(Mutation mutation)
{
    // A mutation without a case, None among them, gives an empty id.
    switch (mutation)
    {
    case Mutation::Bloom: case Mutation::SpiritBloom: return "hatch.bloom";
    case Mutation::Mecha: return "hatch.mecha";
    case Mutation::Fractured: return "hatch.fractured";
    case Mutation::Luminous: return "hatch.luminous";
    case Mutation::Scrambled: return "hatch.scrambled";
    case Mutation::Skeletal: return "hatch.skeletal";
    case Mutation::Enchanted: return "hatch.enchanted";
    case Mutation::Spectral: return "hatch.spectral";
    case Mutation::Zombified: return "hatch.zombified";
    default: return {};
    }
}

// Keeps almost no state: whose messages are subscribed to, and whether a chompy egg still waits
// for an incubator.
class EventCues final : public EggSound
{
public:
    using EggSound::EggSound;

    void Listen(const Hearing& now) override
    {
        // The local player's object can appear late, go, or be replaced. Comparing it in each
        // frame moves the subscription along with it.
        if (now.Me == _paid)
            return;
        _paid = now.Me;
        // The old subscription is dropped even if there is no new player, so that coins of a
        // former one can't sound here.
        _messages.Reset();
        if (now.Me)
            _messages = now.Me->MessageReceived.Subscribe([this](EggMessage message, int coins)
            {
                // Both kinds of message can come with no coins at all, and then there is nothing
                // to ring for.
                if ((message == EggMessage::Paid || message == EggMessage::Capped) && coins > 0)
                    Out.Play({"coin", 0.8f});
            });
    }

    void OnEvent(const EggEvent& e, const Hearing& now) override
    {
        // Exactly one of the three holds. Mine wins if the player is on both sides, and a device
        // without a player counts as a stranger, because IsMe is false for every id then.
        const Whose whose = now.IsMe(e.Who()) ? Mine : now.IsMe(e.Other()) ? ToMe : Strangers;
        // No early exit, as several rows may fit. A thief's own FarmAlarm plays egg.grab plainly
        // and farm.alarm at the incubator; a stranger's PortalIn sounds at the main portal and
        // again at the event's point.
        for (const Reaction& reaction : Reactions)
            if (reaction.On == e.Kind && (reaction.For & whose))
                React(reaction, e);
        // Returned concerns all listeners and so handles whose itself. ByNumbers is only for the
        // one who acted, and runs after the table, so its cues come on top of the rows.
        if (e.Kind == Kind::Returned)
            Returned(e, whose);
        else if (whose == Mine)
            ByNumbers(e);
    }

private:
    void React(const Reaction& reaction, const EggEvent& e)
    {
        if (reaction.From == Where::Everywhere)
            return Out.Play(reaction.What);
        // Empty when the agent has left or a number is out of range; the row is then skipped
        // without a sound.
        const std::optional<Vec3> place = PlaceOf(reaction.From, e);
        if (place)
            reaction.Close ? Out.Near(*place + Up * reaction.Above, reaction.What) : Out.Here(*place + Up * reaction.Above, reaction.What);
    }

    /// A player who gets an egg back from a thief hears the thief lose it.
    void Returned(const EggEvent& e, Whose whose)
    {
        // Null if no such agent is here. The owner then hears the egg come home instead of being
        // snatched back, and strangers hear it at the incubator instead of at the thief.
        const EggAgent* thief = EggAgent::ById(e.Other());
        if (whose == Mine)
            Out.Play(thief ? Cue{"egg.snatch", 0.85f} : Cue{"egg.home", 0.7f});
        else if (whose == ToMe)
            Out.Play({"egg.snatch", 0.75f, 0.85f});
        else if (const std::optional<Vec3> at = thief ? thief->Feet() + Up * 1.0f : PlaceOf(Where::Incubator, e))
            Out.Here(*at, {"egg.snatch", 0.7f});
    }

    void ByNumbers(const EggEvent& e)
    {
        switch (e.Kind)
        {
        case Kind::Hatched:
            return Hatch(e);
        // The table has already played "buy"; this only adds the blossom 0.3 s later. BossBought
        // below works the same way.
        case Kind::Bought:
            if (e.Item() == static_cast<int>(BuyItem::Sakura))
                Out.Play(Soon(0.3f, "hatch.bloom", 0.7f));
            return;
        case Kind::BossBought:
            if (e.Item() == static_cast<int>(BossItem::RiftEgg))
                Out.Play(Soon(0.35f, "altar.chime", 0.65f));
            return;
        // Has no row for Mine in the table, because the form of the chime depends on the item. A
        // species of 0 or more adds egg.home after 0.7 s.
        case Kind::ExperimentBought:
            Out.Play(e.Item() == static_cast<int>(ExperimentItem::Experiment001) ? Sting("shop.chime", 0.9f) : Cue{"shop.chime", 0.85f});
            if (e.Species() >= 0)
                Out.Play(Soon(0.7f, "egg.home", 0.7f));
            return;
        case Kind::LabOffered:
            // The catalogue may not know the species, so the pointer is tested before its slot.
            // The sting waits 1.7 s to follow lab.offer from the table.
            if (const Species* species = SpeciesCatalog::At(e.Species()); species && SpeciesCatalog::LabBannerSlotOf(species) == 4)
                Out.Play(Sting("egg.rare", 0.8f, 1.7f));
            return;
        case Kind::ChompyEgg:    // the second time it has found a free incubator
            // Reads the flag that the next line replaces, so the order matters. Without a free
            // incubator the sting plays and the flag is set; the following event with an incubator
            // plays only egg.home. An egg that finds room at once gets the sting and leaves
            // nothing waiting.
            Out.Play(_chompyWaits && e.Incubator() >= 0 ? Cue{"egg.home", 0.8f} : Sting("chompy.egg", 0.9f, 0.9f));
            _chompyWaits = e.Incubator() < 0;
            return;
        case Kind::OwedGiftPlaced:
            if (e.Incubator() >= 0)
                Out.Play({"egg.home", 0.8f});
            return;
        case Kind::TreeEgg:
            // Each step raises the pitch by two semitones: progress 1 gives 2^0 = 1, progress 2
            // gives 2^(2/12) = 1.12, progress 3 gives 2^(4/12) = 1.26. The clamp holds anything
            // beyond at these ends.
            return Out.Play({"tree.egg", 0.8f, std::exp2(2 * std::clamp(e.Progress() - 1, 0, 2) / 12.0f), 0.55f});
        case Kind::CandyEarned:
            if (e.CandyFrom() == CandySource::Egg)
                Out.Play(Soon(0.55f, "candy.get", 0.75f));
            return;
        default:
            return;
        }
    }

    // Layers up to three cues: the hatch itself, a fanfare for an eternal species, and the
    // mutation's flourish. Other players' hatches are a plain row in the table.
    void Hatch(const EggEvent& e)
    {
        const Species* species = SpeciesCatalog::At(e.Species());
        const bool isNew = e.NewSpecies(), mutated = e.Mutated() != Mutation::None;
        // One reason is enough: rarer than Rare, mutated, new to the player, or from an egg that
        // isn't a nest egg. An unknown species can still be special by the last three.
        const bool special = (species && species->Rarity > Rarity::Rare) || mutated || isNew || e.HatchedFrom() != EggKind::Nest;
        Out.Play(special ? Sting("egg.hatch", 0.95f) : Cue{"egg.hatch", 0.85f});
        const bool eternal = species && species->Rarity == Rarity::Eternal;
        if (eternal)
            Out.Play(Sting("hatch.eternal", 0.85f, 0.9f));
        // The flourish normally comes after 1.2 s. An eternal hatch starts its fanfare at 0.9 s,
        // so there it is held back to 3.5 s.
        Out.Play(Soon(eternal ? 3.5f : 1.2f, FlourishOf(e.Mutated()), 0.7f));
    }

    /// None for what isn't there: then there is nothing to hear.
    std::optional<Vec3> PlaceOf(Where where, const EggEvent& e) const
    {
        const ValleyLayout& valley = ValleyLayout::Current();
        const auto incubator = [](int key)
        {
            // The key counts through all plots, Spots to each: key Spots - 1 is the last incubator
            // of plot 0 and key Spots the first of plot 1. A negative key means none, and the test
            // must come before the division picks a plot.
            constexpr int Spots = PlotSpec::IncubatorSpots;
            return key >= 0 && key < ValleyLayout::PlotCount * Spots
                       ? std::optional(ValleyLayout::Plot(key / Spots).Incubators[key % Spots] + Up * 0.6f)
                       : std::nullopt;
        };
        const EggAgent* agent = EggAgent::ById(e.Who());
        switch (where)
        {
        case Where::Agent: return agent ? std::optional(agent->Feet() + Up * 1.0f) : std::nullopt;
        // With the agent gone, the sound comes from the mouth of the guardian of the event's
        // biome.
        case Where::AgentOrGuardian: return agent ? agent->Feet() + Up * 1.0f : Voices::MouthOf(e.Biome(), Room);
        case Where::Guardian: return Voices::MouthOf(e.Biome(), Room);
        case Where::Nest:
            return e.Nest() >= 0 && e.Nest() < Spaces::NestCount() ? std::optional(Spaces::NestAt(e.Nest()).Position + Up * 0.4f) : std::nullopt;
        case Where::Incubator: return incubator(e.Incubator());
        case Where::LockPost:
            // Numbers from an event are checked before they index anything. Those out of range
            // leave the switch and end at the nullopt below.
            if (e.Plot() >= 0 && e.Plot() < ValleyLayout::PlotCount)
                return ValleyLayout::Plot(e.Plot()).LockPost + Up * 1.0f;
            break;
        case Where::Crystal:
            // Tested against the list as this device has it now, which may be shorter than it was
            // when the event was sent.
            if (e.Which() >= 0 && e.Which() < Room.Crystals.Count())
                return Room.Crystals[e.Which()].Position() + Up * 0.5f;
            break;
        case Where::Point: return e.Point();
        case Where::Altar: return ValleyLayout::StallOf(StallKind::RiftAltar).Position;
        case Where::Laboratory: return ValleyLayout::StallOf(StallKind::Laboratory).Position;
        case Where::ExperimentShop: return ValleyLayout::StallOf(StallKind::ExperimentShop).Position;
        case Where::Shrine: return valley.ShrineSpot;
        case Where::Vault: return valley.VaultSpot;
        case Where::Frog: return ValleyLayout::FrogPosition();
        case Where::GiantPumpkin: return GiantPumpkin::Position();
        case Where::MainPortal: return PortalRules::MainPortal();
        case Where::HomePortal: return PortalRules::HomePortal();
        case Where::HollowPortal: return PortalRules::HollowPortal();
        // React plays such cues before it asks for a place, so this case only completes the
        // switch.
        case Where::Everywhere: break;
        }
        return std::nullopt;
    }

    // Only compared, never followed, so it may outlive the player it points to.
    const EggAgent* _paid = nullptr;
    Subscription _messages;
    bool _chompyWaits = false;
};

const bool Joined = EggSounds::Join<EventCues>();

}

}
