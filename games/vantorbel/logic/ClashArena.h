#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include <boost/describe/enum.hpp>

#include "base/Color.h"
#include "platform/logic/FlatBox.h"

namespace Zuvo::Games::Vantorbel::Logic
{

/// Something to hide behind.
struct ArenaBox
{
    Vec3 Center;
    Vec3 Size;

    Platform::Logic::FlatBox Footprint() const { return Platform::Logic::FlatBox::Around(Center, Size.x, Size.z); }
    /// The same on the other team's side.
    ArenaBox Mirrored() const { return {{-Center.x, Center.y, Center.z}, Size}; }
    /// With that much more room on each of its four sides; no higher.
    ArenaBox Inflated(float by) const { return {Center, Size + Vec3(2 * by, 0.0f, 2 * by)}; }
    float FlatDistance(const Vec3& p) const { return Footprint().DistanceTo(p); }
    bool Crosses(const Vec3& a, const Vec3& b) const { return Footprint().Crosses(a, b); }
    /// "box at (-20.75, -10.5) size (3 x 2.2)"
    std::string ToString() const;
};

/// A straight way that fighters often take.
struct ArenaLane
{
    std::string_view Name;
    Vec3 From, To;

    /// "spawn to well: (-50.25, 0) -> (0, 0)"
    std::string ToString() const;
};

/// What an arena is dressed as.
enum class ArenaProps : uint8_t
{
    Graves,
    Containers,
    Furnaces,
    Ice,
    Rooftop
};
BOOST_DESCRIBE_ENUM(ArenaProps, Graves, Containers, Furnaces, Ice, Rooftop)

/// Colours, light and sound of an arena. A new one is the graveyard's.
struct ArenaLook
{
    ArenaProps Props = ArenaProps::Graves;
    Color Ground = Color::Hex(0x2A2F2B);
    float GroundShine = 0.2f;
    Color Wall = Color::Hex(0x3B3542);
    Color Cover = Color::Hex(0x55505E);
    std::optional<Color> CoverAlt;    ///< The colour of every second box, when there is one.
    Color CenterCover = Color::Hex(0x4A4553);
    Color Trim = Color::Hex(0x6E6878);
    Color Accent = Color::Hex(0xB4F0FF);    ///< The colour of what glows.
    Color Ambient = Color::Hex(0x2A2F4A);
    Color Fog = Color::Hex(0x171B2B);
    float FogDensity = 0.018f;
    Color Moon = Color::Hex(0x9FB2E6);
    float MoonIntensity = 0.7f;
    float MoonPitch = 55.0f, MoonYaw = -20.0f;    ///< Degrees.
    std::string_view Music;    ///< The style of its song; empty for an arena without one.
    std::string_view Ambience = "amb.graveyard";
};

/// What matters about where a player stands.
enum class Zone : uint8_t
{
    None = 0,
    NearShard = 1,       ///< One of the player's own team.
    InWell = 2,
    InEnemySpawn = 4
};
constexpr Zone operator|(Zone a, Zone b) { return Zone(uint8_t(a) | uint8_t(b)); }
constexpr bool Has(Zone all, Zone one) { return uint8_t(all) & uint8_t(one); }

/// One arena. The well is its middle; team 0 lives at negative x, team 1 sees the same in a mirror.
struct ClashArena
{
    static constexpr Vec3 Well{0.0f, 0.0f, 0.0f};

    std::string_view Id;
    int Index = 0;                            ///< In the catalogue.
    float HalfX = 0.0f, HalfZ = 0.0f;         ///< From the middle to the walls.
    float CoreX = 0.0f, SpawnX = 0.0f;        ///< From the middle, on the line between the cores.
    float ShardX = 0.0f, ShardZ = 0.0f;       ///< Two a team, on both sides of that line.
    std::vector<ArenaBox> Cover;              ///< In team 0's half.
    std::vector<ArenaBox> CenterCover;        ///< On the line between the halves.
    ArenaLook Look;

    Vec3 Core(int team) const { return {Side(team) * CoreX, 0.0f, 0.0f}; }
    Vec3 SpawnCenter(int team) const { return {Side(team) * SpawnX, 0.0f, 0.0f}; }
    /// Four places, by a number that may go on beyond.
    Vec3 Spawn(int team, int index) const;
    Vec3 Shard(int team, int i) const { return {Side(team) * ShardX, 0.0f, i == 0 ? -ShardZ : ShardZ}; }
    /// Where a barrier covers the team's own core.
    Vec3 BarrierSpot(int team) const { return Core(team) + Vec3(-5.0f * Side(team), 0.0f, 3.0f); }
    /// From where to fire at the enemy's core when coming from there.
    Vec3 Standoff(int team, const Vec3& from) const;

    Zone ZoneAt(const Vec3& p, int team) const;
    /// Where that team arrives.
    bool InSpawn(const Vec3& p, int team) const;

    // What holds it together, a little larger than what one can walk on
    ArenaBox Ground() const;
    std::array<ArenaBox, 4> Walls() const;
    /// Everything that stands in it: `Cover`, its mirror images, `CenterCover`.
    std::vector<ArenaBox> AllCover() const;
    /// Straight lines. Stones of the graveyard stand on some of them: `ArenaWays` leads around.
    std::vector<ArenaLane> BotLanes(int team) const;

private:
    static float Side(int team) { return team == 0 ? -1.0f : 1.0f; }
};

}
