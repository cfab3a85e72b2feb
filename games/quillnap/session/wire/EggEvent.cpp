#include "games/quillnap/session/wire/EggEvent.h"

#include <fmt/format.h>

#include "games/quillnap/logic/economy/Gifts.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

namespace
{

constexpr uint32_t Byte(int value) { return Wire::Fit<uint8_t>(value); }

}

int32_t EggEvent::Pack(int species, int b2, int b3)
{
    const auto bits = [](int value, uint32_t mask) { return static_cast<uint32_t>(value) & mask; };
    return static_cast<int32_t>(bits(species, 0xFFFF) | bits(b2, 0xFF) << 16 | bits(b3, 0x7F) << 24);
}

int32_t EggEvent::PackPoint(const Vec3& point)
{
    const auto half = [](float metres, int offset) {
        return static_cast<uint32_t>(Wire::Round<uint16_t>(std::nearbyint(double(metres * 10.0f)) + offset));
    };
    return static_cast<int32_t>(half(point.x, PointXOffsetDm) | half(point.z, PointZOffsetDm) << 16);
}

Vec3 EggEvent::UnpackPoint(int32_t packed)
{
    return Wire::FromDm(Bits(packed, 0, 16) - PointXOffsetDm, Bits(packed, 16, 16) - PointZOffsetDm);
}

int32_t EggEvent::PackShot(int damage, int splashedOthers)
{
    const uint32_t splash = splashedOthers < 0 ? 0 : Byte(std::min(splashedOthers, 254) + 1);
    return static_cast<int32_t>(Wire::Fit<uint16_t>(damage) | splash << 16);
}

int32_t EggEvent::PackSeat(int seat, bool flag) { return static_cast<int32_t>(Byte(seat) | uint32_t(flag) << 8); }
int32_t EggEvent::PackPumpkin(int index, int count) { return static_cast<int32_t>(Byte(index) | Byte(count) << 8); }

int32_t EggEvent::PackCandy(CandySource source, int biome)
{
    return static_cast<int32_t>(static_cast<uint32_t>(source) | Byte(std::clamp(biome, -1, 254) + 1) << 8);
}

int EggEvent::Species() const
{
    const int32_t species = Get(EventValue::Species);
    return species < 0 ? -1 : Bits(species, 0, 16);
}

Mutation EggEvent::Mutated() const
{
    if (Is(EggEventKind::Hatched) || Is(EggEventKind::ShrineFused) || Is(EggEventKind::PetEnchanted))
        return static_cast<Mutation>(Beside2());
    return static_cast<Mutation>(Is(EggEventKind::Fused) ? Beside3() : 0);
}

bool EggEvent::GiftOwed() const
{
    return (Is(EggEventKind::DivineDrop) || Is(EggEventKind::LabEggGiven) || Is(EggEventKind::SecretEgg) ||
            Is(EggEventKind::EchoEgg)) &&
           Incubator() == Gifts::OwedSlot;
}

RiftBoss EggEvent::Boss() const { return OfRift(Kind) && _other == uint64_t(RiftBoss::Mech) ? RiftBoss::Mech : RiftBoss::Overlord; }

int EggEvent::Drone() const
{
    return Is(EggEventKind::DroneDown) || Is(EggEventKind::Zapped) ? Which() : SlingTargets::DroneOf(Target());
}

int EggEvent::Crate() const { return Is(EggEventKind::CrateOpened) ? Which() : SlingTargets::CrateOf(Target()); }

int EggEvent::Head() const
{
    const bool ofHead = Is(EggEventKind::HeadLunge) || Is(EggEventKind::HeadStunned) || Is(EggEventKind::HeadDown);
    return ofHead ? Which() : SlingTargets::HeadOf(Target());
}

ActionResult EggEvent::PortalWhy() const
{
    const int32_t why = Get(EventValue::Refusal);
    return why >= 0 && why <= 255 ? static_cast<ActionResult>(why) : ActionResult::Unknown;
}

std::string EggEvent::ToString() const
{
    return fmt::format("event {} a={} b={} c={} d={} e={}", static_cast<int>(Kind), _who, _other, _first, _second, _third);
}

}
