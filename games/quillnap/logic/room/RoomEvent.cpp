/*
 * Gives the four bare numbers of an event their meaning. A table built at compile time from the
 * structs in `EventTable` says which value each slot holds for a kind. `Get` searches that list,
 * and the readers build on it, so a kind without the value yields the default. Small values share
 * one number: the Pack functions write the bit layouts that `Part` and `Bits` in the header read
 * back, so both sides must change together.
 */
#include "games/quillnap/logic/room/RoomEvent.h"

#include "games/quillnap/logic/economy/Gifts.h"
#include "games/quillnap/logic/room/EventTable.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace
{

using Values = std::array<EventValue, 4>;

// Members fill the slots in their order of declaration and slots left over stay value-initialised;
// a fifth member would not compile.
template <SimEventKind Kind>
constexpr Values Listed()
{
    using Members = EventTable::Of<Kind>;
    return []<size_t... I>(std::index_sequence<I...>) { return Values{boost::pfr::tuple_element_t<I, Members>::Says...}; }(
        std::make_index_sequence<boost::pfr::tuple_size_v<Members>>());
}

// An entry's position is the number of its kind, which lets `ValuesOf` index the table directly.
constexpr auto AllValues = []<size_t... Kind>(std::index_sequence<Kind...>) {
    return std::array{Listed<static_cast<SimEventKind>(Kind)>()...};
}(std::make_index_sequence<SimEventKinds>());
static_assert(std::ranges::all_of(AllValues, [](const Values& values) { return values[3] == EventValue::None || values[3] == EventValue::Boss; }),
              "Three numbers travel.");

constexpr uint32_t Byte(int value) { return Wire::Fit<uint8_t>(value); }

}

std::array<EventValue, 4> RoomEvent::ValuesOf(SimEventKind kind)
{
    // A number beyond the table gets default entries instead of a read past the end.
    const auto number = static_cast<size_t>(kind);
    return number < AllValues.size() ? AllValues[number] : Values{};
}

int32_t RoomEvent::Get(EventValue value, int32_t none) const
{
    const Values values = ValuesOf(Kind);
    // A value's place in this list is also its index in `Numbers`.
    const auto found = std::ranges::find(values, value);
    return found == values.end() ? none : Numbers[found - values.begin()];
}

bool RoomEvent::IsPersonal(SimEventKind kind)
{
    return std::ranges::find(EventTable::Personal, kind) != std::end(EventTable::Personal);
}

int32_t RoomEvent::Pack(int species, int b2, int b3)
{
    // High bits are cut off, not clamped. b3 gets 7 bits so that bit 31 stays clear, since
    // `Species` takes a negative number for a missing one.
    const auto bits = [](int value, uint32_t mask) { return static_cast<uint32_t>(value) & mask; };
    return static_cast<int32_t>(bits(species, 0xFFFF) | bits(b2, 0xFF) << 16 | bits(b3, 0x7F) << 24);
}

int32_t RoomEvent::PackPoint(const Vec3& point)
{
    // The offset makes negative coordinates fit an unsigned half: x = 12.3 becomes 123 + 17000 =
    // 17123.
    const auto half = [](float metres, int offset) {
        return static_cast<uint32_t>(Wire::Round<uint16_t>(std::nearbyint(double(metres * 10.0f)) + offset));
    };
    return static_cast<int32_t>(half(point.x, PointXOffsetDm) | half(point.z, PointZOffsetDm) << 16);
}

Vec3 RoomEvent::UnpackPoint(int32_t packed)
{
    return Wire::FromDm(Bits(packed, 0, 16) - PointXOffsetDm, Bits(packed, 16, 16) - PointZOffsetDm);
}

int32_t RoomEvent::PackShot(int damage, int splashedOthers)
{
    // 0 is kept for a shot without splash, so counts are stored one higher: 0 others become 1, 2
    // become 3, 254 or more become 255.
    const uint32_t splash = splashedOthers < 0 ? 0 : Byte(std::min(splashedOthers, 254) + 1);
    return static_cast<int32_t>(Wire::Fit<uint16_t>(damage) | splash << 16);
}

int32_t RoomEvent::PackSeat(int seat, bool flag) { return static_cast<int32_t>(Byte(seat) | uint32_t(flag) << 8); }
int32_t RoomEvent::PackPumpkin(int index, int count) { return static_cast<int32_t>(Byte(index) | Byte(count) << 8); }

int32_t RoomEvent::PackCandy(CandySource source, int biome)
{
    // Biome -1 is stored as 0, and `CandyBiome` subtracts the 1 again.
    return static_cast<int32_t>(static_cast<uint32_t>(source) | Byte(std::clamp(biome, -1, 254) + 1) << 8);
}

int32_t RoomEvent::PackHeadCandy(int candy, bool underBloodMoon)
{
    return static_cast<int32_t>(Wire::Fit<uint16_t>(candy) | uint32_t(underBloodMoon) << 16);
}

int RoomEvent::Species() const
{
    const int32_t species = Get(EventValue::Species);
    // Tested before unpacking, because the low 16 bits of -1 would read as species 65535.
    return species < 0 ? -1 : Bits(species, 0, 16);
}

Mutation RoomEvent::Mutated() const
{
    // A fusion has its stars in this byte, so its mutation sits in the 7 bits above.
    if (Is(SimEventKind::Hatched) || Is(SimEventKind::ShrineFused) || Is(SimEventKind::PetEnchanted))
        return static_cast<Mutation>(Beside2());
    return static_cast<Mutation>(Is(SimEventKind::Fused) ? Beside3() : 0);
}

bool RoomEvent::GiftOwed() const
{
    return (Is(SimEventKind::DivineDrop) || Is(SimEventKind::LabEggGiven) || Is(SimEventKind::SecretEgg) ||
            Is(SimEventKind::EchoEgg)) &&
           Incubator() == Gifts::OwedSlot;
}

int RoomEvent::Drone() const
{
    return Is(SimEventKind::DroneDown) || Is(SimEventKind::Zapped) ? Which() : SlingTargets::DroneOf(Target());
}

int RoomEvent::Crate() const { return Is(SimEventKind::CrateOpened) ? Which() : SlingTargets::CrateOf(Target()); }

int RoomEvent::Head() const
{
    const bool ofHead = Is(SimEventKind::HeadLunge) || Is(SimEventKind::HeadStunned) || Is(SimEventKind::HeadDown);
    return ofHead ? Which() : SlingTargets::HeadOf(Target());
}

ActionResult RoomEvent::PortalWhy() const
{
    const int32_t why = Get(EventValue::Refusal);
    // A missing value arrives as -1 and so ends as Unknown too.
    return why >= 0 && why <= 255 ? static_cast<ActionResult>(why) : ActionResult::Unknown;
}

}
