/*
 * Picks music and ambience for the player's place and turns what threatens there into tension,
 * dread, danger and raid levels for the AudioDirector. Each Listen compares zone, night and side
 * of the hill with the last place, names a song only when they differ, and then sets all four
 * levels afresh. The helpers each rate one kind of threat, and danger is the highest of them, not
 * their sum. Quiet forgets the place, so the next Listen names it again.
 */
#include <fmt/format.h>

#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/sounds/EggSounds.h"
#include "games/quillnap/sounds/Voices.h"
#include "platform/audio/AudioDirector.h"
#include "platform/audio/MusicStyles.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

// Numbers of the game's songs: a biome's is its own number
constexpr int FarmSong = 100, HollowSong = 101, ShadowSong = 208;

// Tension at full night
constexpr float NightOut = 0.4f, NightSafe = 0.12f;
constexpr float BloodMoonOut = 0.5f, BloodMoonSafe = 0.2f;
// Danger
constexpr float Sneaking = 0.38f, Robbed = 0.42f;
constexpr float Alerted = 0.62f, ChaseNear = 3, ChaseFar = 28, StuckFactor = 0.6f;
constexpr float HeadJumps = 0.5f, UnderDrone = 0.5f;
constexpr float InArena = 0.72f, InRing = 1, NearWarning = 0.42f, WarningMetres = 20, RingMargin = 0.5f, ArenaMargin = 2;
constexpr float RaceWaits = 0.45f, RaceRuns = 0.8f;
// The raid's own music
constexpr float RaidWarned = 0.35f, RaidOut = 1, RaidHome = 0.7f, RaidAway = 0.3f;

constexpr std::string_view DayAmbience[] = {"amb.meadow", "amb.pinewoods", "amb.lake",   "amb.dunes",     "amb.snow",
                                            "amb.crater", "amb.garden",    "amb.temple", "amb.hilllight", "amb.enchanted"};
// Both tables are read by biome number, so an entry's position is what ties it to its biome.
constexpr std::string_view NightAmbience[] = {"amb.camp",   "amb.pinenight",   "amb.lakenight",   "amb.dunes",          "amb.snow",
                                              "amb.crater", "amb.gardennight", "amb.templenight", "amb.hilllightnight", "amb.enchantednight"};
constexpr std::string_view DimensionAmbience[] = {"amb.dimension.graveyard", "amb.dimension.swamp", "amb.dimension.manor"};

std::string_view AmbienceOf(int zone, bool night, HillForm face)
{
    // Special zones are sorted out before the tables are read: the hollow, then the farm's
    // negative numbers, then the dimension, whose biomes are counted from its first one.
    if (zone == Hearing::Hollow)
        return "amb.dimension.hollow";
    if (zone < 0)
        return night ? "amb.camp" : "amb.farm";
    if (zone >= DimensionLayout::FirstBiome)
        return DimensionAmbience[zone - DimensionLayout::FirstBiome];
    if (zone == ValleyLayout::HillBiome && face == HillForm::Shadow)
        return night ? "amb.hillshadownight" : "amb.hillshadow";
    return night ? NightAmbience[zone] : DayAmbience[zone];
}

int SongOf(int zone, HillForm face)
{
    if (zone == Hearing::Hollow)
        return HollowSong;
    if (zone < 0)
        return FarmSong;
    return zone == ValleyLayout::HillBiome && face == HillForm::Shadow ? ShadowSong : zone;
}

/// Music and ambience: of the place, and of what threatens the player there.
class Mood final : public EggSound
{
public:
    using EggSound::EggSound;
    // Quiet is virtual, but in a destructor the call goes to this class's own version, while Room
    // can still be asked.
    ~Mood() override { Quiet(); }

    void Listen(const Hearing& now) override
    {
        AudioDirector& director = *AudioDirector::Instance();
        const double elapsed = Room.Elapsed();
        const Place place{now.Zone, EggClock::LanternsLit(elapsed), FaceHere(now.Feet.x)};
        // An empty _place differs from every place, so the first pass and the one after Quiet
        // always set it.
        if (place != _place)    // names are made anew only for a new place
            director.SetPlace(fmt::format("song.quillnap.{}", MusicStyles::QuillnapSeed + SongOf(place.Zone, place.Face)),
                              std::string(AmbienceOf(place.Zone, place.Night, place.Face)));
        _place = place;

        // Outside the valley there is no day: `dark` stays 1 there.
        const float race = now.Me ? Race(now) : 0, dark = now.InValley() ? 1 - EggClock::Daylight(elapsed) : 1;
        // Out means in some biome, unless it is the safe zone of the dimension. The farm's zones
        // are negative and so count as safe.
        const bool out = now.Zone >= 0 && !(now.Space == EggSpace::Dimension && DimensionLayout::InSafeZone(now.Feet));
        const float moon = now.InValley() || !Room.BloodMoonOn() ? 0 : out ? BloodMoonOut : BloodMoonSafe;
        // With daylight at 0.25, out in the valley, this gives 0.4 * 0.75 = 0.3. The blood moon
        // sets a floor and isn't added; it works only outside the valley.
        director.SetTension(std::max((out ? NightOut : NightSafe) * dark, moon));
        // From 0.3 in daylight to 0.7 in the dark when out; a race silences it.
        director.SetDread(race > 0 ? 0 : out ? 0.3f + 0.4f * dark : 0.2f);
        // Eggs reads the player's own state through now.Me, so nothing is rated without a player.
        director.SetDanger(now.Me ? std::max({Guardians(now), Heads(now), Eggs(now), Rift(now), Drones(now), race}) : 0);
        director.SetRaid(Raid(now));
    }

    void Quiet() override
    {
        _place.reset();
        AudioDirector* director = AudioDirector::Instance();
        // On the way out the director may be gone or already play for another scene, whose levels
        // must be left alone.
        if (!director || director->Scene() != Room.GameId())
            return;
        director->SetTension(0);
        director->SetDanger(0);
        director->SetRaid(0);
    }

private:
    struct Place
    {
        int Zone;
        bool Night;
        HillForm Face;

        bool operator==(const Place&) const = default;
    };

    /// A merged hill has both, left and right of its middle. On the line nothing changes.
    HillForm FaceHere(float x)
    {
        // Within 4 metres of the middle the last side holds, so walking along the line doesn't
        // switch songs back and forth: coming from x = -5 it is still Light at 3 and turns to
        // Shadow beyond 4.
        if (Room.Hill() != HillForm::Merged)
            _face = Room.Hill();
        else if (std::abs(x) > 4)
            _face = x < 0 ? HillForm::Light : HillForm::Shadow;
        return _face;
    }

    float Guardians(const Hearing& now) const
    {
        float danger = 0;
        for (int i = 0; i < Room.Guardians.Count(); ++i)
        {
            const GuardianNet& guardian = Room.Guardians[i];
            // Zero is a guardian without a target. It is ruled out by itself, so that it can't
            // match a player whose own target number is 0; Heads does the same with `me`.
            if (guardian.Target == 0 || guardian.Target != Wire::TargetOf(now.MyId()) || guardian.Asleep(now.Now))
                continue;
            float closeness = 0;
            // Halfway between 3 and 28 metres, at 15.5, closeness is 0.5 and danger 0.81; a stuck
            // guardian brings 0.6 of that. An alerted one keeps closeness 0 and gives 0.62 at any
            // distance.
            if (guardian.Phase() == GuardianState::Chase)
                closeness = 1 - InverseLerp(ChaseNear, ChaseFar, now.FromFeet(guardian.Position()));
            else if (guardian.Phase() != GuardianState::Alert)
                continue;
            danger = std::max(danger, Lerp(Alerted, 1, closeness) * (guardian.Stuck ? StuckFactor : 1));
        }
        return danger;
    }

    float Heads(const Hearing& now) const
    {
        const uint32_t me = Wire::TargetOf(now.MyId());
        const bool jumps = std::ranges::any_of(Room.Monsters.begin(), Room.Monsters.end(),
                                               [me](const MonsterNet& head) { return head.Target == me && (head.Telegraphing() || head.Lunging()); });
        return me && jumps ? HeadJumps : 0;
    }

    /// The player carries one through foreign ground, or somebody carries one of theirs.
    float Eggs(const Hearing& now) const
    {
        const int home = now.Me->PlotIndex();
        // Someone without a plot is on foreign ground everywhere. Height is left out, as plots are
        // looked up on the ground.
        float danger = now.Me->Carrying() && (home < 0 || ValleyLayout::PlotAt({now.Feet.x, 0, now.Feet.z}) != home) ? Sneaking : 0;
        if (home >= 0)
            for (const EggAgent* a : EggAgent::All())
                if (a != now.Me && a->Carry->Carrying() && a->Carry->FromPlot() == home)
                    danger = std::max(danger, Robbed);
        return danger;
    }

    float Rift(const Hearing& now) const
    {
        const RiftNet& rift = Room.Rift;
        // During the warning only nearness counts, up to 20 metres around the arena. Later a ring
        // about to hit outranks merely standing in the arena, and while the rift is still rising
        // there are no rings to ask for.
        if (rift.Warning())
            return rift.InArena(now.Feet, WarningMetres) ? NearWarning : 0;
        if (!rift.Fighting() && rift.StageKind() != RiftStage::Rising)
            return 0;
        if (rift.Fighting() && rift.Threatens(now.Feet, now.Now, RingMargin))
            return InRing;
        return rift.InArena(now.Feet, ArenaMargin) ? InArena : 0;
    }

    float Drones(const Hearing& now) const
    {
        const bool under = Room.Raid->On() && std::ranges::any_of(Room.Drones.begin(), Room.Drones.end(), [&](const DroneNet& drone)
        {
            return drone.Charging() && drone.InZap(now.Feet, now.Now);
        });
        return under ? UnderDrone : 0;
    }

    float Race(const Hearing& now) const { return !Room.Race->InIt(now.MyId()) ? 0 : Room.Race->Running() ? RaceRuns : RaceWaits; }

    float Raid(const Hearing& now) const
    {
        if (!Room.Raid->Active())
            return 0;
        if (!now.InValley())
            return RaidAway;
        // The order decides: out of the valley a raid is always faint, a warning sounds the same
        // at home and outside, and only then does the zone matter.
        return Room.Raid->Warning() ? RaidWarned : now.Zone < 0 ? RaidHome : RaidOut;
    }

    std::optional<Place> _place;
    HillForm _face = HillForm::Light;
};

const bool Joined = EggSounds::Join<Mood>();

}

}
