/*
 * Picks the cells for animals and sets pumpkins on grass. Each part draws columns from a stream of
 * its own and keeps those that pass its tests, with a cap on tries, so a crowded island may end
 * with fewer than wanted. Animal spots are only listed and not written to the grid, so pumpkins
 * must come second and look them up to stay off them.
 */
#include "games/gloamforge/logic/generation/SurfaceLife.h"

#include <optional>
#include <unordered_set>

#include "games/gloamforge/logic/generation/Near.h"
#include "games/gloamforge/logic/rules/CraftScale.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr uint64_t AnimalStream = 0x6A09E667F3BCC909, PumpkinStream = 0x3C6EF372FE94F82B;
constexpr int AnimalsApart = 4;
constexpr int PumpkinsLeast = 300, PumpkinsMost = 600;

/// Where a pumpkin can lie in a column.
std::optional<Cell> PumpkinSpot(const Site& site, const std::unordered_set<Cell>& animals, int x, int z)
{
    const StageSpec& s = site.Spec;
    if (x <= 1 || z <= 1 || x >= s.SizeX - 2 || z >= s.SizeZ - 2 || site.SquaredFromCenter(x, z) <= 63)
        return std::nullopt;
    const Cell at{x, site.Grid.Surface(x, z), z};
    if (at.Y <= 0 || site.Grid.Get(x, at.Y - 1, z) != Block::Grass || site.Grid.Get(at) != Block::Air || animals.contains(at))
        return std::nullopt;
    return at;
}

}

void FindAnimalSpots(Site& site)
{
    const StageSpec& s = site.Spec;
    std::vector<Cell>& spots = site.World.AnimalSpots;
    SimRandom rng = site.Stream(AnimalStream);
    Near placed(s.SizeX, s.SizeZ, AnimalsApart);
    for (int tries = std::max(1, s.Animals) * 60; tries > 0 && static_cast<int>(spots.size()) < s.Animals; --tries)
    {
        const int x = rng.Range(2, s.SizeX - 2);
        const int z = rng.Range(2, s.SizeZ - 2);
        if (site.SquaredFromCenter(x, z) < 64)
            continue;
        const Cell at{x, site.Grid.Surface(x, z), z};
        // Less than 5 columns apart. An offset of 5 on one axis already gives 25, so only offsets
        // up to 4 can be too near.
        const auto tooNear = [&](const Cell& c) { return (c.X - x) * (c.X - x) + (c.Z - z) * (c.Z - z) < 25; };
        if (at.Y <= 0 || site.Grid.Get(x, at.Y - 1, z) != Block::Grass || !site.Grid.CanStand(at, 2) ||
            placed.Any(x, z, AnimalsApart, tooNear))
            continue;
        spots.push_back(at);
        placed.Add(at);
    }
}

void PlacePumpkins(Site& site)
{
    const StageSpec& s = site.Spec;
    const std::unordered_set<Cell> animals(site.World.AnimalSpots.begin(), site.World.AnimalSpots.end());
    SimRandom rng = site.Stream(PumpkinStream);
    const int wanted = rng.Range(PumpkinsLeast, PumpkinsMost + 1);
    const size_t patches = wanted < CraftScale::ByArea(6) ? CraftScale::ByArea(1) : CraftScale::ByArea(2);

    std::vector<Cell> centers;
    for (int tries = CraftScale::ByArea(80); tries > 0 && centers.size() < patches; --tries)
    {
        // Pumpkins lie up to 3 columns from a center, so 4 from the edge keeps their columns on
        // the map.
        const int x = rng.Range(4, s.SizeX - 4);
        const int z = rng.Range(4, s.SizeZ - 4);
        const std::optional<Cell> at = PumpkinSpot(site, animals, x, z);
        const auto tooNear = [&](const Cell& c) { return (c.X - x) * (c.X - x) + (c.Z - z) * (c.Z - z) < 100; };
        if (at && std::none_of(centers.begin(), centers.end(), tooNear))
            centers.push_back(*at);
    }

    std::vector<Cell>& pumpkins = site.World.Pumpkins;
    for (int i = 0; i < CraftScale::ByArea(400) && static_cast<int>(pumpkins.size()) < wanted; ++i)
    {
        int x, z;
        // The check for centers also keeps the remainder below from dividing by zero.
        if (!centers.empty() && i < CraftScale::ByArea(200))
        {
            // Moves on only when a pumpkin was placed, so the patches fill evenly: with 3 centers
            // and 7 pumpkins the next goes to center 1.
            const Cell& center = centers[pumpkins.size() % centers.size()];
            x = center.X + rng.Range(-3, 4);
            z = center.Z + rng.Range(-3, 4);
        }
        else
        {
            x = rng.Range(2, s.SizeX - 2);
            z = rng.Range(2, s.SizeZ - 2);
        }
        if (const std::optional<Cell> at = PumpkinSpot(site, animals, x, z))
        {
            // A later draw of this cell fails, as it is no longer air.
            site.Grid.SetQuiet(*at, Block::Pumpkin);
            pumpkins.push_back(*at);
        }
    }
}

}
