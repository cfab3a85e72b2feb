#pragma once

#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/events/NitroRace.h"
#include "games/quillnap/logic/events/RiftFight.h"
#include "games/quillnap/logic/events/Sling.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "games/quillnap/logic/room/SimEvent.h"
#include "games/quillnap/session/wire/Units.h"

namespace Zuvo::Games::Quillnap
{

using EggEventKind = Logic::SimEventKind;

/// Something that has happened in the room, as clients hear of it. What the three numbers mean depends on the kind: `Of` in
/// EventTranslation.cpp writes them, the readers below take them apart. A reader asked about another kind answers none, -1 or false.
struct EggEvent
{
    EggEventKind Kind{};
    uint64_t A = 0;  ///< player whom it concerns; 0 for nobody, and for one who has left
    uint64_t B = 0;  ///< the other player; the boss for what rifts do
    int32_t C = 0;
    int32_t D = 0;
    int32_t E = 0;

    /// `now`: room time.
    static EggEvent Of(const Logic::SimEvent& event, double now, const Wire::AgentOf& agentOf);
    /// For the player it concerns alone.
    static bool IsPersonal(EggEventKind kind);

    // Several values in one number
    static constexpr int PointXOffsetDm = 17000, PointZOffsetDm = 2048;
    /// 16, 8 and 7 bits.
    static int32_t Pack(int species, int b2, int b3 = 0);
    /// A point of the ground in decimetres; what lies beyond x -1700 to 4853 or z -204 to 6348 is moved to the edge.
    static int32_t PackPoint(const Vec3& point);
    static Vec3 UnpackPoint(int32_t packed);
    /// Others: how many the shot splashed; -1 when it was none that does.
    static int32_t PackShot(int damage, int splashedOthers);
    static int32_t PackSeat(int seat, bool flag);
    static int32_t PackPumpkin(int index, int count);
    static int32_t PackCandy(Logic::CandySource source, int biome);

    // Species, for kinds that have one; and what is packed beside it
    int Species() const { return C < 0 ? -1 : Bits(C, 0, 16); }
    int CByte2() const { return C < 0 ? 0 : Bits(C, 16, 8); }
    int CByte3() const { return C < 0 ? 0 : Bits(C, 24, 7); }

    // Where; for kinds that have a place
    Vec3 Point() const { return UnpackPoint(E); }
    Logic::EggSpace PointSpace() const { return Logic::Spaces::Of(Point()); }

    // Eggs and pets
    Logic::EggKind HatchedFrom() const { return Wire::KindOf<Logic::EggKind>(Is(EggEventKind::Hatched) ? E : 0, 8); }
    bool MonsterEgg() const { return HatchedFrom() == Logic::EggKind::Monster; }
    bool RiftEgg() const { return HatchedFrom() == Logic::EggKind::Rift; }
    Logic::Mutation MutationBefore() const { return static_cast<Logic::Mutation>(Is(EggEventKind::PetEnchanted) ? CByte3() : 0); }
    /// A lab egg of the rarest species, since the counter was full.
    bool ByPity() const { return (Is(EggEventKind::LabOffered) || Is(EggEventKind::LabEggGiven)) && CByte3() != 0; }
    /// Not a lab egg but the mech's last gift.
    bool Eternal() const { return Is(EggEventKind::LabEggGiven) && CByte2() == 1; }
    /// No incubator was free for a gift.
    bool GiftOwed() const;

    // Fights
    Logic::RiftBoss Boss() const;
    bool Hit() const { return Is(EggEventKind::SlingShot) && C >= 0; }
    bool HitPart() const { return Hit() && Logic::SlingTargets::IsPart(C); }
    bool HitDrone() const { return Hit() && Logic::SlingTargets::IsDrone(C); }
    bool HitCrate() const { return Hit() && Logic::SlingTargets::IsCrate(C); }
    bool HitHead() const { return Hit() && Logic::SlingTargets::IsHead(C); }
    // Which one was hit, or did something
    int Drone() const;
    int Crate() const;
    int Head() const;
    int ShotDamage() const { return Is(EggEventKind::SlingShot) ? Bits(D, 0, 16) : 0; }
    bool Splashed() const { return Is(EggEventKind::SlingShot) && Bits(D, 16, 8) != 0; }
    int SplashedOthers() const { return Splashed() ? Bits(D, 16, 8) - 1 : 0; }

    // Mounts and races
    Logic::UnseatCause UnseatWhy() const { return Wire::KindOf<Logic::UnseatCause>(Is(EggEventKind::Unseated) ? D : 0, 6); }
    Logic::RaceOut RaceOutWhy() const { return Wire::KindOf<Logic::RaceOut>(Is(EggEventKind::RaceLeft) ? C : 0, 4); }

    // Dimension
    Logic::ActionResult PortalWhy() const;
    bool PortalHomeward() const { return Is(EggEventKind::PortalHome) || Is(EggEventKind::PortalStation); }
    Logic::CandySource CandyFrom() const;
    int CandyBiome() const { return Is(EggEventKind::CandyEarned) ? Bits(E, 8, 8) - 1 : -1; }
    int HeadCandy() const { return Is(EggEventKind::HeadDown) ? Bits(D, 0, 16) : 0; }
    bool UnderBloodMoon() const { return Is(EggEventKind::HeadDown) && Bits(D, 16, 1) != 0; }
    int PumpkinIndex() const { return Is(EggEventKind::PumpkinTaken) && C >= 0 ? Bits(C, 0, 8) : -1; }
    int PumpkinCount() const { return Is(EggEventKind::PumpkinTaken) && C >= 0 ? Bits(C, 8, 8) : 0; }
    int Seat() const { return Is(EggEventKind::Boarded) || Is(EggEventKind::LeftTrain) ? Bits(D, 0, 8) : -1; }
    bool TicketUsed() const { return Is(EggEventKind::Boarded) && Bits(D, 8, 1) != 0; }
    bool TicketBack() const { return Is(EggEventKind::LeftTrain) && Bits(D, 8, 1) != 0; }

    /// For logs.
    std::string ToString() const;

private:
    bool Is(EggEventKind kind) const { return Kind == kind; }
    static constexpr int Bits(int32_t value, int from, int count)
    {
        return static_cast<int>(static_cast<uint32_t>(value) >> from & ((1u << count) - 1));
    }
};

}
