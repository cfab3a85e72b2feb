/*
 * Throws short bursts of sparks in answer to game events. A table maps kinds of event to a place,
 * a height and up to three sprays; OnEvent walks it, and React finds the place and hands the
 * sprays to the stage's bursts. Events whose colour, amount or place depends on more than their
 * kind are dealt with in a chain of conditions after the table. The view keeps no state of its
 * own, and an event whose place can't be found is passed over in silence.
 */
#include "games/quillnap/views/EggViews.h"
#include "games/quillnap/views/valley/Places.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace SparkColours;
using Kind = EggEventKind;

// PlaceOf turns these into a position. IncubatorOrHead is the one value that React treats
// differently, as it may change both the place and the number of sprays.
enum class Where : uint8_t
{
    Head,         ///< Over the player whom it concerns.
    Feet,
    Nest,
    Incubator,
    IncubatorOrHead,    ///< Over the head when the incubator is too far away; then it is only the first spray.
    Plot,         ///< At the gate.
    Altar,
    Shrine,
};

// One row of the table. A kind may stand in several rows, and then all of them answer, which is
// how one event throws at two heights.
struct Reaction
{
    Kind On;
    Where At;
    // Added along Up to the place found; negative goes below it. Caught, with -0.9, bursts that
    // much under the point over the player's head.
    float Above;
    // Rows may name fewer than three; the rest are value-initialised and are handed on with the
    // others.
    Spray Sprays[3];
};

// Shared by the three rows for gifts, so that they look alike. Gold stands first because the first
// spray is the one that remains when the incubator is out of range.
constexpr Spray Gift[] = {{Gold, 22, 3.2f, 1.2f, 0.15f, -1}, {Green, 10, 2.4f, 1, 0.12f, -1}};

// What belongs to one view is thrown there
constexpr Reaction Reactions[] = {
    // Eggs and farms
    {Kind::Grabbed, Where::Nest, 0, {{0xFFF3C4, 10, 2.2f, 0.6f, 0.12f, -5}}},
    {Kind::Caught, Where::Head, -0.9f, {{0xEDE6DA, 14, 3, 0.7f, 0.22f, -2}}},
    {Kind::Snatched, Where::Head, 0.4f, {{0xFF8FC8, 12, 2.6f, 0.6f, 0.12f, -5}}},
    {Kind::FarmAlarm, Where::Incubator, 0, {{0xFF5A4F, 12, 2.4f, 0.8f, 0.13f, -5}}},
    {Kind::RareEgg, Where::Nest, 0.5f, {{Star, 24, 4, 1.2f, 0.18f, -3}}},
    {Kind::Reborn, Where::Head, 0, {{0xFFE066, 30, 4.5f, 1.4f, 0.2f, -1.5f}}},
    {Kind::Fused, Where::Head, 0, {{0xC77DFF, 20, 3, 1, 0.16f, -5}}},
    {Kind::Locked, Where::Plot, 1.4f, {{0xFFC93C, 16, 2.4f, 0.8f, 0.14f, -5}}},
    {Kind::Deposited, Where::Incubator, 0, {{Star, 10, 1.8f, 0.6f, 0.12f, -5}}},
    {Kind::Stolen, Where::Incubator, 0, {{Star, 10, 1.8f, 0.6f, 0.12f, -5}}},
    {Kind::Returned, Where::Incubator, 0, {{Green, 10, 1.8f, 0.6f, 0.12f, -5}}},
    {Kind::FlewHome, Where::Incubator, 0, {{Green, 10, 1.8f, 0.6f, 0.12f, -5}}},
    {Kind::ParasiteFound, Where::Incubator, 0, {{0x8BD13B, 12, 1.8f, 0.9f, 0.1f, -2}}},
    // Bosses and what they pay for
    {Kind::TokensWon, Where::Head, 0, {{0xF2C14E, 14, 2.4f, 1, 0.13f, -3}, {Violet, 10, 2, 0.9f, 0.12f, -2}}},
    {Kind::MasteryUp, Where::Head, 0, {{Star, 16, 2.8f, 1.2f, 0.16f, -1}}},
    {Kind::AltarOffered, Where::Altar, 1.6f, {{Violet, 28, 3.6f, 1.3f, 0.17f, -1}, {Sky, 10, 2.4f, 1, 0.12f, -1}}},
    {Kind::ShrineFused, Where::Shrine, 1.2f,
     {{Gold, 22, 3.6f, 1.5f, 0.17f, -1}, {Violet, 22, 3.6f, 1.5f, 0.17f, -1}, {Ember, 12, 3, 1.2f, 0.13f, -1}}},
    {Kind::CharmOn, Where::Head, 0, {{0xF2C14E, 18, 2.6f, 1, 0.13f, -3}}},
    // Drones, vault, laboratory
    {Kind::DroneDown, Where::Head, 0, {{Green, 10, 2.2f, 0.9f, 0.11f, -3}}},
    {Kind::Zapped, Where::Head, -0.6f, {{Electric, 16, 3, 0.6f, 0.1f, -2}}},
    {Kind::DronePart, Where::Head, 0, {{Gold, 14, 2.4f, 1, 0.13f, -2}, {Electric, 8, 2, 0.9f, 0.11f, -2}}},
    {Kind::VaultOpened, Where::Head, 0, {{Gold, 24, 3.4f, 1.3f, 0.15f, -1.5f}}},
    {Kind::ChompyEgg, Where::Incubator, 0, {{0xF0A24A, 18, 2.8f, 1, 0.14f, -1.5f}, {0xD9A35A, 10, 2, 0.9f, 0.1f, -4}}},
    {Kind::LabOffered, Where::Incubator, 0, {{Green, 18, 2.8f, 1, 0.14f, -1.5f}}},
    {Kind::SamplesWon, Where::Head, 0, {{Green, 16, 2.6f, 1.1f, 0.13f, -3}, {Electric, 8, 2.2f, 0.9f, 0.11f, -2}}},
    {Kind::DivineDrop, Where::IncubatorOrHead, 0, {Gift[0], Gift[1]}},
    {Kind::LabEggGiven, Where::IncubatorOrHead, 0, {Gift[0], Gift[1]}},
    {Kind::OwedGiftPlaced, Where::IncubatorOrHead, 0, {Gift[0], Gift[1]}},
    // Forest and mounts
    {Kind::ForestOpened, Where::Head, 0, {{Mint, 26, 3.4f, 1.4f, 0.15f, -1}, {Lilac, 14, 2.8f, 1.2f, 0.13f, -1}}},
    {Kind::TreeBloomed, Where::Head, 0, {{Mint, 26, 3.4f, 1.4f, 0.15f, -1}, {Lilac, 14, 2.8f, 1.2f, 0.13f, -1}}},
    {Kind::PetEnchanted, Where::Head, 0, {{Mint, 20, 3, 1.2f, 0.14f, -1.5f}, {Lilac, 16, 2.6f, 1.1f, 0.12f, -1.5f}}},
    {Kind::SecretEgg, Where::IncubatorOrHead, 0, {{Gold, 22, 3.2f, 1.2f, 0.15f, -1}, {Mint, 12, 2.4f, 1, 0.12f, -1}}},
    {Kind::MountMade, Where::Head, 0, {{Gold, 20, 3, 1.1f, 0.14f, -2}}},
    {Kind::Mounted, Where::Feet, 0.6f, {{Gold, 18, 2.6f, 0.9f, 0.13f, -2}}},
    {Kind::Dismounted, Where::Feet, 0.3f, {{Grain::Dust, 6, 1.6f, 0.8f, 0.45f, -1}}},
    {Kind::Unseated, Where::Feet, 0.3f, {{Grain::Dust, 6, 1.6f, 0.8f, 0.45f, -1}}},
    {Kind::Unseated, Where::Feet, 1.2f, {{Star, 10, 2.4f, 0.8f, 0.13f, -3}}},
    {Kind::RaceJoined, Where::Head, 0, {{0x6AE3FF, 12, 2.2f, 0.8f, 0.12f, -2}}},
    // Dimension
    {Kind::CandyEarned, Where::Head, 0, {{Orange, 8, 2, 0.8f, 0.1f, -3}, {Candle, 5, 1.6f, 0.7f, 0.09f, -3}}},
    {Kind::TicketBought, Where::Head, 0, {{Candle, 10, 2, 0.8f, 0.11f, -2}}},
    {Kind::EchoEgg, Where::IncubatorOrHead, 0, {{Ghost, 22, 3, 1.2f, 0.14f, -0.5f}, {Gold, 10, 2.4f, 1, 0.12f, -1}}},
};

/// Answers most of what happens with a few sparks where it happens.
class EventSparks final : public EggView
{
public:
    using EggView::EggView;

    // Has nothing to do: once thrown, the sparks belong to the stage's bursts.
    void Draw(const Moment&) override {}

    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        // Goes through the whole table without stopping at the first match. Unseated needs that:
        // its dust at 0.3 and its stars at 1.2 are separate rows.
        for (const Reaction& reaction : Reactions)
            if (reaction.On == e.Kind)
                React(reaction, e, now);
        // These depend on more than the kind
        const std::optional<Vec3> head = Places::OverHeadOf(e.Who());
        // Without a head the player's sparks are left out, while the rift warning at the end needs
        // no player. Luck has to be tested before the general booster branch, which would
        // otherwise take it. The biome of a warning is checked before it is used to look up the
        // arena.
        if (e.Kind == Kind::GatePassed && head)
            Stage.Bursts.Throw(*head, {ColourOfGate(e.Biome()), 18, 3, 0.9f, 0.14f, -5});
        else if (e.Kind == Kind::MechPoint && head)
            Stage.Bursts.Throw(*head, {Star, e.Milestone() > 0 ? 24 : 12, 2.8f, 1.2f, 0.16f, -1});
        else if (e.Kind == Kind::BoosterOn && head && e.Item() == static_cast<int>(BoosterKind::Luck))
            Stage.Bursts.Throw(*head, {Green, 20, 2.6f, 1.1f, 0.13f, -2});
        else if (e.Kind == Kind::BoosterOn && head)
            Stage.Bursts.Throw(*head, {{Yolk, 16, 3, 0.9f, 0.13f, -2}, {0xFF8A3D, 10, 3.4f, 0.8f, 0.11f, -2}});
        else if (e.Kind == Kind::RiftWarned && e.Biome() >= 0 && e.Biome() < ValleyLayout::BiomeCount)
            Stage.Bursts.Throw(ValleyLayout::Current().ArenaOf(e.Biome()).Centre + Up * 1.2f,
                               {e.Boss() == RiftBoss::Mech ? Electric : Violet, 26, 4.2f, 1.5f, 0.2f, 0.4f});
    }

private:
    // Finds the place, swaps it for the player's head where the row allows that, and throws if
    // there is a place in the end.
    void React(const Reaction& reaction, const EggEvent& e, const Moment& now)
    {
        std::optional<Vec3> at = PlaceOf(reaction.At, e);
        std::span<const Spray> sprays = reaction.Sprays;
        // Taken both when the event names no usable incubator and when that incubator is beyond
        // the range of sparks. EchoEgg far from home then shows its ghostly spray over the player
        // and drops the golden one.
        if (reaction.At == Where::IncubatorOrHead && !(at && now.Eye.Near(*at, Sparks::Range)))
        {
            at = Places::OverHeadOf(e.Who());
            sprays = sprays.first(1);
        }
        // Still empty if the player couldn't be found either; then nothing is thrown.
        if (at)
            Stage.Bursts.Throw(*at + Up * reaction.Above, sprays);
    }

    // Packs the colour as the table writes its literals, red in the highest of the three bytes:
    // 255, 143, 200 becomes 0xFF8FC8.
    static uint32_t ColourOfGate(int biome)
    {
        const Color32 c = GateColour(biome);
        return static_cast<uint32_t>(c.R) << 16 | static_cast<uint32_t>(c.G) << 8 | c.B;
    }

    // Empty means that there is nowhere to throw. The plot's number is checked here, before the
    // layout is asked for its gate; altar and shrine are fixed places and need nothing from the
    // event.
    static std::optional<Vec3> PlaceOf(Where where, const EggEvent& e)
    {
        switch (where)
        {
        case Where::Head: return Places::OverHeadOf(e.Who());
        case Where::Feet: return Places::FeetOf(e.Who());
        case Where::Nest: return Places::NestTop(e.Nest());
        case Where::Incubator:
        case Where::IncubatorOrHead: return Places::IncubatorAt(e.Incubator());
        case Where::Plot:
            return e.Plot() >= 0 && e.Plot() < ValleyLayout::PlotCount ? std::optional(ValleyLayout::Plot(e.Plot()).Gate) : std::nullopt;
        case Where::Altar: return ValleyLayout::StallOf(StallKind::RiftAltar).Position;
        case Where::Shrine: return ValleyLayout::Current().ShrineSpot;
        }
        // Reached only by a value outside the enum, since all of its names return above.
        return std::nullopt;
    }
};

// Initialising this constant is what calls Join. The class sits in an unnamed namespace, so other
// code can't name it to do so.
const bool Joined = EggViews::Join<EventSparks>();

}

}
