#pragma once

#include <array>
#include <string>

#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/economy/HillForms.h"
#include "games/quillnap/logic/events/NitroRace.h"
#include "games/quillnap/logic/events/RiftFight.h"
#include "games/quillnap/logic/events/Sling.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "games/quillnap/logic/room/EventValue.h"
#include "games/quillnap/logic/room/SimEvent.h"
#include "games/quillnap/logic/room/WireNumbers.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Something that has happened in the room. It is a few numbers whose meaning depends on the kind, as `EventTable.h` lists them;
/// everybody, from the server's log to the bots, asks the readers below. A reader asked about a kind that has no such value
/// answers none, -1 or false.
struct RoomEvent
{
    SimEventKind Kind{};
    std::array<int32_t, 4> Numbers{};

    /// What the numbers of a kind say.
    static std::array<EventValue, 4> ValuesOf(SimEventKind kind);
    /// For the player it concerns alone.
    static bool IsPersonal(SimEventKind kind);

    // Places
    int Biome() const { return Get(EventValue::Biome); }
    int Nest() const { return Get(EventValue::Nest); }
    int Plot() const { return Get(EventValue::Plot); }
    int Station() const { return Get(EventValue::Station); }
    /// Counted through all farms. A gift that found none free says `Gifts::OwedSlot` or `Gifts::TicketSlot`.
    int Incubator() const { return Get(EventValue::Incubator); }
    Vec3 Point() const { return UnpackPoint(Get(EventValue::Point, 0)); }

    // Things
    int Species() const;
    int Pet() const { return Get(EventValue::Pet); }
    int Item() const { return Get(EventValue::Item); }      ///< The shop's number for it.
    int Which() const { return Get(EventValue::Which); }    ///< The crystal, ring, mushroom, memory or boss part.
    int Banner() const { return Get(EventValue::Banner); }
    Logic::HillForm Hill() const { return Wire::KindOf<Logic::HillForm>(Get(EventValue::Hill), 3); }

    // Counts
    int Count() const { return Get(EventValue::Count); }            ///< How many things or players take part, or are left at the end.
    int Number() const { return Get(EventValue::Number); }          ///< The raid, race or night, counted since the room began.
    int Level() const { return Get(EventValue::Level); }            ///< How far a lock, an upgrade, mastery or rebirths have come.
    int Place() const { return Get(EventValue::Place); }            ///< In a race: 1 for the winner.
    int Progress() const { return Get(EventValue::Progress); }      ///< Steps of a quest that are done.
    int OutOf() const { return Get(EventValue::OutOf); }            ///< Steps that the quest has.
    int Milestone() const { return Get(EventValue::Milestone); }    ///< Mech points that brought a reward just now.
    int FoundBits() const { return Get(EventValue::FoundBits); }    ///< A bit for each part or memory that the player has found.
    int Seconds() const { return Get(EventValue::Seconds); }        ///< Until it begins or ends.

    // Money and stores
    int Price() const { return Get(EventValue::Price); }
    int Earned() const { return Get(EventValue::Earned); }      ///< Boss tokens, Samples or candy corn.
    int Tokens() const { return Get(EventValue::Tokens); }      ///< A racer's, besides the Samples.
    int Purse() const { return Get(EventValue::Purse); }        ///< What the player has left of the currency.
    int Owned() const { return Get(EventValue::Owned); }        ///< How many of these the player has now.
    int Waiting() const { return Get(EventValue::Waiting); }    ///< Gifts or tickets that wait for a free incubator.

    // Eggs and pets
    Logic::EggKind HatchedFrom() const { return Wire::KindOf<Logic::EggKind>(Get(EventValue::EggKind), 8); }
    Logic::Mutation Mutated() const;
    Logic::Mutation MutationBefore() const { return static_cast<Logic::Mutation>(Is(SimEventKind::PetEnchanted) ? Beside3() : 0); }
    int Stars() const { return Is(SimEventKind::Fused) ? Beside2() : 0; }
    /// The player has never had one.
    bool NewSpecies() const { return (Is(SimEventKind::Hatched) || Is(SimEventKind::ShrineFused)) && Beside3() != 0; }
    /// A lab egg of the rarest species, since the counter was full.
    bool ByPity() const { return (Is(SimEventKind::LabOffered) || Is(SimEventKind::LabEggGiven)) && Beside3() != 0; }
    /// Not a lab egg but the mech's last gift.
    bool Eternal() const { return Is(SimEventKind::LabEggGiven) && Beside2() == 1; }
    /// No incubator was free for a gift.
    bool GiftOwed() const;

    // Fights
    Logic::RiftBoss Boss() const { return Wire::KindOf<Logic::RiftBoss>(Get(EventValue::Boss), 2); }
    int Phase() const { return Get(EventValue::Phase); }
    Logic::TelegraphKind Strike() const { return Wire::KindOf<Logic::TelegraphKind>(Get(EventValue::Strike), 4); }
    int Damage() const { return Get(EventValue::Damage); }        ///< What all players did to the boss.
    int DamageShare() const { return Get(EventValue::Share); }    ///< The player's part of the damage, in thousandths.
    int Downed() const { return Get(EventValue::Downed); }        ///< Drones that were shot down in a raid.
    int Target() const { return Get(EventValue::Target); }        ///< What a shot has hit, from `SlingTargets`.
    bool Hit() const { return Target() >= 0; }
    bool HitDrone() const { return Logic::SlingTargets::IsDrone(Target()); }
    // Which one was hit, or did something
    int Drone() const;
    int Crate() const;
    int Head() const;
    int ShotDamage() const { return Part(EventValue::Shot, 0, 16); }
    bool Splashed() const { return Part(EventValue::Shot, 16, 8) != 0; }
    int SplashedOthers() const { return Splashed() ? Part(EventValue::Shot, 16, 8) - 1 : 0; }

    // Mounts and races
    Logic::UnseatCause UnseatWhy() const { return Wire::KindOf<Logic::UnseatCause>(Get(EventValue::UnseatCause), 6); }
    Logic::RaceOut RaceOutWhy() const { return Wire::KindOf<Logic::RaceOut>(Get(EventValue::RaceOut), 4); }
    bool WasRiding() const { return Get(EventValue::Riding) == 1; }

    // Dimension
    Logic::ActionResult PortalWhy() const;
    bool PortalHomeward() const { return Is(SimEventKind::PortalHome) || Is(SimEventKind::PortalStation); }
    Logic::CandySource CandyFrom() const { return Wire::KindOf<Logic::CandySource>(Part(EventValue::Candy, 0, 8), 3); }
    int CandyBiome() const { return Part(EventValue::Candy, 8, 8) - 1; }
    int HeadCandy() const { return Part(EventValue::HeadCandy, 0, 16); }
    bool UnderBloodMoon() const { return Part(EventValue::HeadCandy, 16, 1) != 0; }
    int PumpkinCount() const { return Get(EventValue::Pumpkin) < 0 ? 0 : Part(EventValue::Pumpkin, 8, 8); }
    int Seat() const { return Get(EventValue::Seat) < 0 ? -1 : Part(EventValue::Seat, 0, 8); }
    bool TicketBack() const { return Is(SimEventKind::LeftTrain) && Part(EventValue::Seat, 8, 1) != 0; }

    // Several values in one number
    static constexpr int PointXOffsetDm = 17000, PointZOffsetDm = 2048;
    /// 16, 8 and 7 bits.
    static int32_t Pack(int species, int b2, int b3 = 0);
    /// A point of the ground in decimetres; what lies beyond x -1700 to 4853 or z -204 to 6348 is moved to the edge.
    static int32_t PackPoint(const Vec3& point);
    static Vec3 UnpackPoint(int32_t packed);
    /// `splashedOthers`: how many others the shot splashed; -1 for a shot that doesn't splash.
    static int32_t PackShot(int damage, int splashedOthers);
    static int32_t PackSeat(int seat, bool flag);
    static int32_t PackPumpkin(int index, int count);
    static int32_t PackCandy(Logic::CandySource source, int biome);
    static int32_t PackHeadCandy(int candy, bool underBloodMoon);

protected:
    int32_t Get(EventValue value, int32_t none = -1) const;

private:
    bool Is(SimEventKind kind) const { return Kind == kind; }
    int Part(EventValue value, int from, int count) const { return Bits(Get(value, 0), from, count); }
    // What is packed beside the species
    int Beside2() const { return Species() < 0 ? 0 : Part(EventValue::Species, 16, 8); }
    int Beside3() const { return Species() < 0 ? 0 : Part(EventValue::Species, 24, 7); }
    static constexpr int Bits(int32_t value, int from, int count)
    {
        return static_cast<int>(static_cast<uint32_t>(value) >> from & ((1u << count) - 1));
    }
};

/// An event as the room keeps it until players are told. `EventTable::Told` makes one.
struct SimEvent : RoomEvent
{
    std::string UserId;         ///< whom it concerns
    std::string OtherUserId;    ///< the other party
    double Took = 0.0;          ///< seconds that the player spent on it, for which the app pays coins; players aren't told
};

}
