/*
 * Shapes the ember land and its roof, then fills the grid from them. EmberHeights draws a plan of
 * round masses, turns each column's distance inland into a height and redraws until the lands are
 * large enough. The roof follows from the final heights, and LayEmber needs both to choose its
 * blocks. Height is the first cell above the ground, so a column of 9 has its top block at 8,
 * level with the sea's surface. EmberHome then floods the land from the centre.
 */
#include "games/gloamforge/logic/generation/Ember.h"
#include "games/gloamforge/logic/generation/Noise.h"
#include "games/gloamforge/logic/rules/CraftScale.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr uint64_t EmberLandStream = 0xD807AA98A3030242, EmberRoofStream = 0xE49B69C19EF14AD2;

const float HomeRadiusLeast = CraftScale::M(19.0f), HomeRadiusMost = CraftScale::M(23.0f);
const float MassRadiusLeast = CraftScale::M(7.5f), MassRadiusMost = CraftScale::M(11.5f);
const float JoinedLeast = CraftScale::M(4.0f), JoinedMost = CraftScale::M(7.0f);    ///< how far a joined mass overlaps the home
const float HomeKept = CraftScale::M(12.0f);    ///< This near the beacon there is land, whatever the masses say.
constexpr float ApartLeast = 2.5f, ApartMost = 4.5f, ApartShare = 0.45f;
constexpr float CoastWobble = 2.5f, ChannelLeast = 1.5f, ChannelMore = 1.2f;
constexpr float RimWidth = 5.0f, RimSlope = 1.6f;    ///< The sea closes in on the map's edge.
constexpr int HillsLeast = 14;
constexpr int RoofLeast = 3, RoofMost = 8;    ///< cells of rock

constexpr int MassTries = 8;
constexpr int HomeLeast = 52500, ApartLeastColumns = 2250;

/// A round piece of land. One that stands apart is cut off by lava wherever it meets another.
struct EmberMass
{
    float X, Z, R;
    bool Apart;
};

// The home mass comes first, in the centre, with 3 to 5 others spread around it at even angles
// plus some jitter. With three others and apartOne at 2, mass 2 stands apart, mass 0 is joined,
// and mass 1 is left to chance.
std::vector<EmberMass> EmberMasses(const EmberSite& site, SimRandom& rng)
{
    const StageSpec& s = site.Spec;
    const float cx = static_cast<float>(site.CenterX) + 0.5f, cz = static_cast<float>(site.CenterZ) + 0.5f;
    const float home = rng.Range(HomeRadiusLeast, HomeRadiusMost);
    std::vector<EmberMass> masses{{cx, cz, home, false}};
    const int others = rng.Range(3, 6);
    const int apartOne = rng.Range(0, others);    // Its neighbour is always joined: every plan has one of each.
    const float turn = rng.Range(0.0f, FullTurn);
    for (int i = 0; i < others; ++i)
    {
        const bool apart = i == apartOne || (i != (apartOne + 1) % others && rng.Chance(ApartShare));
        const float radius = rng.Range(MassRadiusLeast, MassRadiusMost);
        const float jitter = rng.Range(-0.3f, 0.3f);
        // An apart mass leaves a gap of 2.5 to 4.5 cells between the two rims, while a joined one
        // overlaps the home.
        const float away =
            apart ? home + radius + rng.Range(ApartLeast, ApartMost) : home + radius - rng.Range(JoinedLeast, JoinedMost);
        const float angle = turn + static_cast<float>(i) * HalfTurn * 2.0f / static_cast<float>(others) + jitter;
        const float half = radius / 2.0f;
        // The centre stays half a radius inside the map. This can pull a mass closer to the home
        // than planned, even an apart one, which the channel in EmberLandness then cuts off.
        masses.push_back({std::clamp(cx + Cos(angle) * away, half, static_cast<float>(s.SizeX) - half),
                          std::clamp(cz + Sin(angle) * away, half, static_cast<float>(s.SizeZ) - half), radius, apart});
    }
    return masses;
}

/// How far inland a column lies; negative in the sea.
float EmberLandness(const EmberSite& site, const std::vector<EmberMass>& masses, int x, int z, uint64_t coast, uint64_t channel)
{
    constexpr float None = -1e30f;
    // The two masses that a column lies deepest in. The runner-up is needed to find the border
    // between them.
    float best = None, second = None;
    bool bestApart = false, secondApart = false;
    for (const EmberMass& mass : masses)
    {
        const float dx = static_cast<float>(x) + 0.5f - mass.X, dz = static_cast<float>(z) + 0.5f - mass.Z;
        const float inside = mass.R - std::sqrt(dx * dx + dz * dz);
        if (inside > best)
        {
            second = std::exchange(best, inside);
            secondApart = std::exchange(bestApart, mass.Apart);
        }
        else if (inside > second)
        {
            second = inside;
            secondApart = mass.Apart;
        }
    }
    float land = best + (Noise(x, z, 7.0f, coast) - 0.5f) * 2.0f * CoastWobble;
    // Half the difference is small near the line where both masses reach equally deep, and taking
    // the channel's width from it makes sea there. With best 6, second 4 and no noise this gives 1
    // - 1.5 = -0.5, so lava runs through although the column lies 6 cells inside. Two joined
    // masses skip this and merge.
    if (bestApart || secondApart)
        land = std::min(land, (best - second) * 0.5f - (Noise(x, z, 5.0f, channel) * ChannelMore + ChannelLeast));
    const float edge = static_cast<float>(std::min({x, z, site.Spec.SizeX - 1 - x, site.Spec.SizeZ - 1 - z}));
    // On the edge itself this takes off 5 * 1.6 = 8, and 3 cells inside it 3.2.
    if (edge < RimWidth)
        land -= (RimWidth - edge) * RimSlope;
    // Comes last so that neither a channel nor the rim can cut into the land around the beacon.
    return std::max(land, HomeKept - std::sqrt(static_cast<float>(site.SquaredFromCenter(x, z))));
}

/// Adds the land that hangs together with a column, and says how much it is.
int FloodLand(const EmberSite& site, int x, int z, std::vector<char>& marked)
{
    // Returns 0 for sea, for a column outside the map and for one already marked. The queue is
    // read by index because visit appends to it during the loop, which may move its storage.
    std::vector<Side> queue;
    const auto visit = [&](int vx, int vz) {
        if (vx < 0 || vz < 0 || vx >= site.Spec.SizeX || vz >= site.Spec.SizeZ || !site.IsLand(vx, vz) ||
            marked[site.Column(vx, vz)])
            return;
        marked[site.Column(vx, vz)] = true;
        queue.push_back({vx, vz});
    };
    visit(x, z);
    for (size_t next = 0; next < queue.size(); ++next)
        for (const Side& side : Sides)
            visit(queue[next].X + side.X, queue[next].Z + side.Z);
    return static_cast<int>(queue.size());
}

/// Whether there is a home large enough to live on, and a land large enough to bridge over to.
bool EmberMassesFit(const EmberSite& site)
{
    // Home is flooded first into the same marks, so the loop below finds just the lands that don't
    // hang together with it, and counts each of them once.
    std::vector<char> marked(site.Height.size());
    if (FloodLand(site, site.CenterX, site.CenterZ, marked) < HomeLeast)
        return false;
    for (int z = 0; z < site.Spec.SizeZ; ++z)
        for (int x = 0; x < site.Spec.SizeX; ++x)
            if (FloodLand(site, x, z, marked) >= ApartLeastColumns)
                return true;
    return false;
}

void EmberRoof(EmberSite& site)
{
    const StageSpec& s = site.Spec;
    SimRandom rng = site.Stream(EmberRoofStream);
    const uint64_t wide = rng.NextULong(), fine = rng.NextULong();
    const int thinnest = s.SizeY - 1 - RoofLeast;
    site.Roof.resize(site.Height.size());
    for (int z = 0; z < s.SizeZ; ++z)
        for (int x = 0; x < s.SizeX; ++x)
        {
            const float n = (Noise(x, z, 6.0f, wide) * 0.7f + Noise(x, z, 2.5f, fine) * 0.3f) * static_cast<float>(RoofMost - RoofLeast + 1);
            const int more = std::clamp(static_cast<int>(n), 0, RoofMost - RoofLeast);
            // The rock is 3 to 8 cells thick without the bedrock on top. In a map 64 high,
            // thinnest is 60, which leaves stone at 60 to 62, and 5 more cells bring the roof down
            // to 55. Clearance over the ground may thin the rock, but not below 3 cells.
            site.Roof[site.Column(x, z)] = std::min(thinnest, std::max(thinnest - more, site.EmberClearOf(x, z)));
        }
}

}

void EmberHeights(EmberSite& site)
{
    const StageSpec& s = site.Spec;
    SimRandom rng = site.Stream(EmberLandStream);
    // Drawn once, before the tries, so a new try changes the masses while coast, channels and
    // hills keep their noise.
    const uint64_t coast = rng.NextULong(), channel = rng.NextULong(), width = rng.NextULong(), sea = rng.NextULong();
    const HillNoise noise = HillNoise::Draw(rng);
    const float hills = s.Hills * Biomes::HillScale(s.Biome);
    constexpr float Base = EmberPlateau, Coast = SeaLevel + 1;

    const auto seaFloor = [&](int x, int z, float land) {
        const float h = land * 0.9f + static_cast<float>(SeaLevel) + 2.0f * (Noise(x, z, 5.0f, sea) - 0.5f);
        // The upper limit keeps a sea column from rising to land through noise: 8 still counts as
        // sea.
        return std::clamp(RoundToInt(h), 2, SeaLevel);
    };
    const auto ground = [&](int x, int z, float land) {
        float h = hills * noise.At(x, z) + Base;
        if (s.Biome == Biome::BasaltDeltas)
            h += (Noise(x, z, 2.0f, noise.Fine ^ 0x5A5A5A5A) - 0.5f) * 2.4f;
        h = std::max(static_cast<float>(HillsLeast), h);
        // Up from the coast, and level around the beacon.
        const float shore = Smooth(land / (Noise(x, z, 9.0f, width) * 3.5f + 1.5f));
        // Level at 17 up to 5 cells from the centre, then blending into the hills until 10 cells
        // out.
        const float away = Smooth((std::sqrt(static_cast<float>(site.SquaredFromCenter(x, z))) - 5.0f) / 5.0f);
        h = ((h - Coast) * shore + Coast - Base) * away + Base;
        // The upper limit fits the roof: in a map 64 high, ground at 52 plus 8 cells of clearance
        // gives 60, just where the roof is thinnest.
        return std::clamp(RoundToInt(h), SeaLevel + 1, s.SizeY - 12);
    };
    // If no plan fits within the eight tries, the heights of the last one stay.
    for (int tries = 0; tries < MassTries; ++tries)
    {
        const std::vector<EmberMass> masses = EmberMasses(site, rng);
        for (int z = 0; z < s.SizeZ; ++z)
            for (int x = 0; x < s.SizeX; ++x)
            {
                const float land = EmberLandness(site, masses, x, z, coast, channel);
                site.Height[site.Column(x, z)] = land < 0.0f ? seaFloor(x, z, land) : ground(x, z, land);
            }
        if (EmberMassesFit(site))
            break;
    }
    EmberRoof(site);
}

void LayEmber(EmberSite& site)
{
    const StageSpec& s = site.Spec;
    // The order of the tests decides: bedrock, roof, whatever lies above the ground, then the
    // ground itself. In the woods, land of height 17 has grass at 16, dirt at 15 and 14, and stone
    // below.
    const auto blockAt = [&](int y, int h, int roof) {
        if (y == 0 || y == s.SizeY - 1)
            return Block::Bedrock;
        if (y >= roof)
            return Block::Stone;
        if (y >= h)
            return h <= SeaLevel && y <= SeaLevel ? Block::LavaSea : Block::Air;
        if (h <= SeaLevel || !site.EmberWoods || y < h - 3)
            return Block::Stone;
        return y == h - 1 ? Block::Grass : Block::Dirt;
    };
    for (int y = 0; y < s.SizeY; ++y)
        for (int z = 0; z < s.SizeZ; ++z)
            for (int x = 0; x < s.SizeX; ++x)
                if (const Block b = blockAt(y, site.HeightAt(x, z), site.RoofAt(x, z)); b != Block::Air)
                    site.Grid.SetQuiet(x, y, z, b);
}

// A snapshot by column, joined over the four sides without regard to how steep the steps are.
// Later changes to Height don't alter it.
std::vector<char> EmberHome(const EmberSite& site)
{
    std::vector<char> home(site.Height.size());
    FloodLand(site, site.CenterX, site.CenterZ, home);
    return home;
}

}
