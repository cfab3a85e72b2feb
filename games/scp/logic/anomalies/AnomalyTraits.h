#pragma once

#include <algorithm>
#include <cstdint>

#include "games/scp/logic/site/SiteFixtures.h"
#include "games/scp/logic/site/SiteSpec.h"

// What clients know of anomalies: the meaning of `State`, `Param` and `Ref` for each kind, and the figures that pictures,
// HUD and bots go by. Each anomaly's class inherits its traits and adds what only the rules need.
namespace Zuvo::Games::Scp::Logic
{

struct SculptureTraits
{
    enum : uint8_t { Contained, Still, Moving, Taking };
    static constexpr float SeenHeight = 1.3f;    ///< metres above its feet that players must see
};

struct ShyGuyTraits
{
    enum : uint8_t { Sitting, Wandering, Distressed, Charging, Calming };
    static constexpr float FaceHeight = 2.15f;
};

struct OldManTraits
{
    enum : uint8_t { Hidden, Rising, Hunting, Sinking };    // `Param`: how far he is out of the floor
};

struct DoctorTraits
{
    enum : uint8_t { Wandering, Pursuing, Curing };
};

struct PatientTraits
{
    enum : uint8_t { Shambling, Chasing };
};

struct VoicesTraits
{
    enum : uint8_t { Roaming, Hunting, Searching };
};

struct SleepKillerTraits
{
    enum : uint8_t { Roaming, Stalking };
    static constexpr float DrainNear = 3.5f;    ///< metres within which it drains rest fastest
};

struct BurningTraits
{
    enum : uint8_t { Burning, Out };    // `Param`: its size
};

struct PlagueTraits
{
    enum : uint8_t { Shambling, Chasing, Forcing };
};

struct ShadowTraits
{
    enum : uint8_t { Lurking, Creeping, Gone };
};

struct HauntTraits
{
    enum : uint8_t { Away, Watching, Closing };
    static constexpr float SeenHeight = 1.7f;
};

/// All who roam, hunt and smash doors. Each kind adds states from 3 on.
struct BruteTraits
{
    enum : uint8_t { Roaming, Hunting, Bashing };
};

struct ReptileTraits : BruteTraits
{
    enum : uint8_t { Dissolving = 3, Submerged, Eating };    // `Param`: doses of acid so far
};

struct OnlookerTraits
{
    enum : uint8_t { Wandering, Curious, Hostile };
};

struct JumperTraits
{
    enum : uint8_t { Lurking, Closing, Fled };
};

struct DoormanTraits
{
    enum : uint8_t { Away, Waiting, Holding };    // `Ref`: its door
};

struct AiTraits
{
    enum : uint8_t { Dormant, Watching, Acting, Booting };    // `Param`: its power
    static constexpr float RebootCooldown = 40.0f;            ///< seconds after a reboot until players can start another
};

struct StaffTraits
{
    enum : uint8_t { Wandering, Staring, Hunting, Searching };
};

struct MaskTraits
{
    enum : uint8_t { Lying, Worn, Sealed };
};

struct MannequinTraits
{
    enum : uint8_t { Idle, Possessed, Collapsed };    // `Param`: how much of its time is over
};

struct BreederTraits : BruteTraits
{
    enum : uint8_t { Eating = 3, Laying };
};

struct EggTraits
{
    enum : uint8_t { Whole, Frozen, Gone };    // `Param`: how far it has come
    static constexpr float Height = 0.35f;     ///< metres above the floor where spray must hit it
};

struct WoodsTraits
{
    static constexpr float MistFactor = 2.0f;     ///< steps come faster in a blackout
    static constexpr float BrushSpeed = 0.55f;    ///< share of a player's speed off the trail

    static float StepEvery(const SiteSpec& spec) { return 3.4f - 1.2f * spec.T; }
    static int StepsToTake(const SiteSpec& spec) { return spec.Stage < 11 ? 5 : spec.Stage < 21 ? 4 : 3; }
};

struct SkeletonTraits : BruteTraits
{
    enum : uint8_t { Feeding = 3, Dormant };
    static constexpr float SightHalfAngle = 75.0f;
};

struct ShroudTraits
{
    enum : uint8_t { Drifting, Leaping, Held, Wrapping };    // `Param`: how near it is to a leap
    static constexpr float Radius = 0.3f;
};

struct FaceTraits
{
    enum : uint8_t { Away, Watching, Lunging, Chasing };
};

struct VaseTraits
{
    enum : uint8_t { Calm, Stirring, Boiling };    // `Param`: its agitation
};

struct PotlingTraits
{
    // `Param`: how far it has climbed out, where on the player it clings (0..2), or its age.
    enum : uint8_t { Emerging, Roaming, Hunting, Prying, Clinging, Scattering, Crumbled };
    static constexpr float Height = 0.55f;
    static constexpr int ClingLimit = 3;
    static constexpr float ClingSlow = 0.2f;    ///< share of a player's speed that each one on them costs
    static constexpr float SwatReach = 1.8f, SwatHalfAngle = 70.0f;

    /// Share of a player's speed with that many on them.
    static float SpeedWith(int clinging) { return 1.0f - ClingSlow * static_cast<float>(std::clamp(clinging, 0, 2)); }
};

struct MaloTraits
{
    enum : uint8_t { Away, Following };
    /// Where a photo shows it: in a room where the player often is, in one just left, behind the player now.
    enum Photo { OftenPhoto, RecentPhoto, LivePhoto };
    static constexpr float Visions = 90.0f;    ///< exposure from which a player has them
};

struct YarnTraits
{
    // `Param`: tenths of a second left to answer, notes played (with `BirthdayBit`), or the liar's number + 1.
    // `Ref` while `Dark`: the cell.
    enum : uint8_t { Rolling, Asking, Playing, Song, Kitten, Cupcake, Dark, Blast, Hostile, Resting };
    enum Effect { SongEffect, KittenEffect, CupcakeEffect, BeeEffect, DarkEffect, BlastEffect };
    static constexpr uint8_t BirthdayBit = 128;
    static constexpr int BirthdayNote = 10, DissonantNote = 20;    ///< first note of each tune; single notes are 0..6
    static constexpr int Notes = 6;                                ///< notes that it plays before the effect
    static constexpr float Radius = 0.3f;

    static float BlastReach(const SiteSpec& spec) { return 8.0f + 3.0f * spec.T; }    ///< metres that its blast reaches; half as far through walls
};

struct BeeTraits
{
    enum : uint8_t { Flying, Leaving, Gone };
};

struct StartlerTraits
{
    enum : uint8_t { Contained, Reaching, Behind, Lounging };
    enum : uint8_t { Sitting, Reclining, Huddled, Poses };    ///< `Param` while it lounges
    static constexpr float SeenHeight = 1.1f;
};

struct ProwlerTraits
{
    enum : uint8_t { Roaming, Listening, Stalking, Roaring, Charging, Away, Smashing };
};

struct VolgaTraits
{
    enum : uint8_t { Away, Cruising, Following, Charging, Idling, Leaving, Sinking };
    // `Param`: bits.
    static constexpr uint8_t SilentBit = 1;    ///< neither heard nor lit
    static constexpr uint8_t DoorBit = 2;      ///< its door is open
    static constexpr uint8_t DarkBit = 4;      ///< sinks in the lake
    static constexpr float CloseNotice = 10.0f;            ///< metres within which it notices anybody, seen or not
    static constexpr int SilentFrom = 6, PairsFrom = 8;    ///< first stages on which it can be silent, and hunts pairs

    /// A player with nobody nearer than this is alone.
    static float LoneRadius(const SiteSpec& spec) { return 8.0f - 2.0f * spec.T; }
    static bool HuntsPairs(const SiteSpec& spec) { return spec.Stage >= PairsFrom; }
    static bool SilentInDark(const SiteSpec& spec) { return spec.Stage >= SilentFrom; }
};

struct JarTraits
{
    enum : uint8_t { Capped, Pouring };
    static constexpr float Thin = 0.25f;    ///< density of fog, 0..1, below which air counts as clear

    static float ColdRate(const SiteSpec& spec) { return 2.0f + 1.5f * spec.T; }    ///< cold that a second in the thickest fog brings
    /// Players warm up where they start.
    static bool Heated(const SiteCell& cell) { return cell.Kind == RoomKind::Spawn; }
};

struct ChillTraits
{
    enum : uint8_t { Forming, Drifting, Seeking, Gone };    // `Param`: a hundred times its size
    static constexpr float Radius = 1.2f;                   ///< metres for each unit of size
};

struct ReflectionTraits
{
    enum : uint8_t { Resting, Creeping, Jumped, Fleeing, Dark, Gone };    // `Ref`: its mirror
    static constexpr int SpreadFrom = 3;                                  ///< first stage on which dots spread

    static float GazeReach(const SiteSpec& spec) { return 4.0f + 2.0f * spec.T; }
};

}
