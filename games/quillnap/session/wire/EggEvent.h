#pragma once

#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/economy/HillForms.h"
#include "games/quillnap/logic/events/NitroRace.h"
#include "games/quillnap/logic/events/RiftFight.h"
#include "games/quillnap/logic/events/Sling.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "games/quillnap/logic/room/SimEvent.h"
#include "games/quillnap/session/wire/EventValue.h"
#include "games/quillnap/session/wire/Units.h"

namespace Zuvo::Games::Quillnap
{

using EggEventKind = Logic::SimEventKind;

/// Something that has happened in the room, as clients hear of it. It travels as a few numbers whose meaning depends on the kind;
/// everybody but the network asks the readers below. A reader asked about a kind that has no such value answers none, -1 or false.
struct EggEvent
{
    EggEventKind Kind{};

    /// The numbers as they travel. `Of` writes them from what the simulation tells.
    EggEvent(EggEventKind kind, uint64_t who = 0, uint64_t other = 0, int32_t first = 0, int32_t second = 0, int32_t third = 0)
        : Kind(kind), _who(who), _other(other), _first(first), _second(second), _third(third)
    {
    }
    /// `now`: room time.
    static EggEvent Of(const Logic::SimEvent& event, double now, const Wire::AgentOf& agentOf);
    /// Calls `send` with the kind and the numbers, in the constructor's order.
    template <typename Send>
    void Travel(const Send& send) const
    {
        send(Kind, _who, _other, _first, _second, _third);
    }
    /// For the player it concerns alone.
    static bool IsPersonal(EggEventKind kind);

    // Players, by their agent; 0 for nobody, and for one who has left
    uint64_t Who() const { return _who; }                           ///< The player whom it concerns.
    uint64_t Other() const { return OfRift(Kind) ? 0 : _other; }    ///< The victim or the thief, where there are two players.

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
    Logic::HillForm Hill() const { return Wire::KindOf<Logic::HillForm>(Get(EventValue::HillForm), 3); }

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
    int Tokens() const { return Get(EventValue::Tokens); }      ///< A racer's, beside the Samples.
    int Purse() const { return Get(EventValue::Purse); }        ///< What the player has left of the currency.
    int Owned() const { return Get(EventValue::Owned); }        ///< How many of these the player has now.
    int Waiting() const { return Get(EventValue::Waiting); }    ///< Gifts or tickets that wait for a free incubator.

    // Eggs and pets
    Logic::EggKind HatchedFrom() const { return Wire::KindOf<Logic::EggKind>(Get(EventValue::EggKind), 8); }
    Logic::Mutation Mutated() const;
    Logic::Mutation MutationBefore() const { return static_cast<Logic::Mutation>(Is(EggEventKind::PetEnchanted) ? Beside3() : 0); }
    int Stars() const { return Is(EggEventKind::Fused) ? Beside2() : 0; }
    /// The player has never had one.
    bool NewSpecies() const { return (Is(EggEventKind::Hatched) || Is(EggEventKind::ShrineFused)) && Beside3() != 0; }
    /// A lab egg of the rarest species, since the counter was full.
    bool ByPity() const { return (Is(EggEventKind::LabOffered) || Is(EggEventKind::LabEggGiven)) && Beside3() != 0; }
    /// Not a lab egg but the mech's last gift.
    bool Eternal() const { return Is(EggEventKind::LabEggGiven) && Beside2() == 1; }
    /// No incubator was free for a gift.
    bool GiftOwed() const;

    // Fights
    Logic::RiftBoss Boss() const;
    int Phase() const { return Get(EventValue::Phase); }
    Logic::TelegraphKind Strike() const { return Wire::KindOf<Logic::TelegraphKind>(Get(EventValue::Strike), 4); }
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
    bool PortalHomeward() const { return Is(EggEventKind::PortalHome) || Is(EggEventKind::PortalStation); }
    Logic::CandySource CandyFrom() const { return Wire::KindOf<Logic::CandySource>(Part(EventValue::Candy, 0, 8), 3); }
    int CandyBiome() const { return Part(EventValue::Candy, 8, 8) - 1; }
    int HeadCandy() const { return Part(EventValue::HeadCandy, 0, 16); }
    bool UnderBloodMoon() const { return Part(EventValue::HeadCandy, 16, 1) != 0; }
    int PumpkinCount() const { return Get(EventValue::Pumpkin) < 0 ? 0 : Part(EventValue::Pumpkin, 8, 8); }
    int Seat() const { return Get(EventValue::Seat) < 0 ? -1 : Part(EventValue::Seat, 0, 8); }
    bool TicketBack() const { return Is(EggEventKind::LeftTrain) && Part(EventValue::Seat, 8, 1) != 0; }

    /// For logs.
    std::string ToString() const;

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

private:
    bool Is(EggEventKind kind) const { return Kind == kind; }
    /// Those events name the boss in place of another player.
    static bool OfRift(EggEventKind kind) { return kind >= EggEventKind::RiftWarned && kind <= EggEventKind::PartBroken; }
    int32_t Get(EventValue value, int32_t none = -1) const;
    int Part(EventValue value, int from, int count) const { return Bits(Get(value, 0), from, count); }
    // What is packed beside the species
    int Beside2() const { return Species() < 0 ? 0 : Part(EventValue::Species, 16, 8); }
    int Beside3() const { return Species() < 0 ? 0 : Part(EventValue::Species, 24, 7); }
    static constexpr int Bits(int32_t value, int from, int count)
    {
        return static_cast<int>(static_cast<uint32_t>(value) >> from & ((1u << count) - 1));
    }

    uint64_t _who, _other;
    int32_t _first, _second, _third;
};

}
