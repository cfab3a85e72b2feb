/*
 * Turns laid ground into coal, crystal, iron and diamond ore. Coal and crystals draw from the
 * generator handed in, iron and diamonds share one on a stream of their own. Veins are random
 * walks that write ore only over stone, so open caves and ore set earlier stay as they are;
 * crystals are single cells that may take grass or dirt too. Heights bound the draws, but the grid
 * decides whether a cell is taken.
 */
#include "games/gloamforge/logic/generation/Ores.h"

#include <optional>

#include "games/gloamforge/logic/generation/Near.h"
#include "games/gloamforge/logic/generation/OrderedBits.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr uint64_t OreStream = 0x2F6A3C91D5E7B04B;
constexpr int CrystalsNear = 10;    ///< Crystals farther apart than this don't mind one another.

/// Iron and diamonds of one stage.
class Veins
{
public:
    Veins(Site& site, const std::vector<int>& height) : _site(site), _height(height), _rng(site.Stream(OreStream)) {}

    void PlaceIron();
    void PlaceDiamonds();

private:
    // The highest stone of a column as laid: with height 20, grass is at 19, dirt at 18 and 17,
    // stone from 16 down. A height of 0 gives -4, under the lowest cell a vein may take, which
    // leaves the column out.
    int IronTop(int x, int z) const { return _height[_site.Column(x, z)] - 4; }
    int DiamondTop(int x, int z) const { return std::min(7, _height[_site.Column(x, z)] - 6); }
    int Top(int x, int z, bool deep) const { return deep ? DiamondTop(x, z) : IronTop(x, z); }

    OrderedBits ExposedStone() const;
    std::optional<Cell> RandomStone(bool deep);
    void Vein(Cell at, int cells, Block ore, bool deep);

    Site& _site;
    const std::vector<int>& _height;
    SimRandom _rng;
};

OrderedBits Veins::ExposedStone() const
{
    const StageSpec& s = _site.Spec;
    // Without the clamps, two negative sizes would multiply to a positive number of lines.
    const int across = std::max(0, s.SizeX - 4), along = std::max(0, s.SizeZ - 4);
    OrderedBits exposed(across * along, s.SizeY);
    for (int y = 2; y < s.SizeY; ++y)
        for (int z = 2; z < s.SizeZ - 2; ++z)
            for (int x = 2; x < s.SizeX - 2; ++x)
                if (y <= IronTop(x, z) && _site.Grid.Get(x, y, z) == Block::Stone && Exposed(_site.Grid, {x, y, z}))
                    exposed.Put(x - 2 + across * (z - 2), y);
    exposed.Build();
    return exposed;
}

std::optional<Cell> Veins::RandomStone(bool deep)
{
    const StageSpec& s = _site.Spec;
    for (int tries = 0; tries < 30; ++tries)
    {
        const int x = _rng.Range(2, s.SizeX - 2);
        const int z = _rng.Range(2, s.SizeZ - 2);
        const int top = Top(x, z, deep);
        // The range for y starts at 2 and would be empty.
        if (top <= 1)
            continue;
        const int y = _rng.Range(2, top + 1);
        if (_site.Grid.Get(x, y, z) == Block::Stone)
            return Cell{x, y, z};
    }
    return std::nullopt;
}

// Takes `cells` steps, and those onto air, ore or dirt count too, so a vein can come out smaller
// than asked. The limit is asked anew each time, as the walk changes columns.
void Veins::Vein(Cell at, int cells, Block ore, bool deep)
{
    for (int i = 0; i < cells; ++i)
    {
        if (at.Y > 1 && at.Y <= Top(at.X, at.Z, deep) && _site.Grid.Get(at) == Block::Stone)
            _site.Grid.SetQuiet(at, ore);
        at = Stray(at, _site.Spec, 2, 2, _rng);
    }
}

void Veins::PlaceIron()
{
    const int across = std::max(0, _site.Spec.SizeX - 4);
    const OrderedBits exposed = ExposedStone();
    for (int i = 0; i < _site.Spec.IronVeins; ++i)
    {
        std::optional<Cell> start;
        if (i % 2 == 0 && exposed.Count() > 0)
        {
            const OrderedBits::Place place = exposed.Find(_rng.Range(0, exposed.Count()));
            start = Cell{place.Line % across + 2, place.Bit, place.Line / across + 2};
        }
        else
            start = RandomStone(false);
        // An earlier vein may have taken an exposed one.
        if (start && _site.Grid.Get(*start) == Block::Stone)
            Vein(*start, _rng.Range(2, 6), Block::IronOre, false);
    }
}

void Veins::PlaceDiamonds()
{
    for (int i = 0; i < _site.Spec.DiamondVeins; ++i)
        if (const std::optional<Cell> start = RandomStone(true))
            Vein(*start, _rng.Range(1, 3), Block::DiamondOre, true);
}

}

void PlaceCoal(Site& site, SimRandom& rng)
{
    const StageSpec& s = site.Spec;
    for (int vein = 0; vein < s.CoalVeins; ++vein)
    {
        Cell at;
        at.X = rng.Range(2, s.SizeX - 2);
        at.Z = rng.Range(2, s.SizeZ - 2);
        // The highest start is the top stone, height - 4; the 3 keeps the range from being empty
        // in low columns.
        at.Y = rng.Range(2, std::max(3, site.HeightAt(at.X, at.Z) - 3));
        const int length = rng.Range(3, 8);
        for (int i = 0; i < length; ++i)
        {
            if (site.Grid.Get(at) == Block::Stone)
                site.Grid.SetQuiet(at, Block::CoalOre);
            at = Stray(at, s, 1, 1, rng);
        }
    }
}

void PlaceCrystals(Site& site, SimRandom& rng)
{
    const StageSpec& s = site.Spec;
    Near placed(s.SizeX, s.SizeZ, CrystalsNear);
    for (int i = 0; i < s.CrystalOres; ++i)
    {
        std::optional<Cell> best;
        float bestScore = 0.0f;
        for (int tries = 0; tries < 40; ++tries)
        {
            const int x = rng.Range(2, s.SizeX - 2);
            const int z = rng.Range(2, s.SizeZ - 2);
            if (site.SquaredFromCenter(x, z) < 81)
                continue;
            const int h = site.HeightAt(x, z);
            const float depth = Clamp01(s.CrystalDepth + rng.Range(-0.25f, 0.25f));
            // From the surface block at depth 0 down to y = 3 at depth 1: with h = 20, depth 0.5
            // gives 0.5 * -16 + 19 = 11.
            const Cell at{x, std::clamp(RoundToInt(depth * static_cast<float>(4 - h) + static_cast<float>(h - 1)), 2, h - 1), z};
            if (!IsSoil(site.Grid.Get(at)))
                continue;
            // Squared and capped at 100, so crystals 10 or more cells away count alike. The test
            // returns false each time because it only gathers the minimum.
            int nearest = CrystalsNear * CrystalsNear;
            placed.Any(x, z, CrystalsNear, [&](const Cell& c) {
                nearest = std::min(nearest, SquaredDistance(c, at));
                return false;
            });
            if (nearest < 4)
                continue;
            // Distance adds between 0.5 and 2.5, so the 3 for an exposed cell outweighs even the
            // widest spacing.
            const float score =
                (Exposed(site.Grid, at) ? 3.0f : 0.0f) + (std::sqrt(static_cast<float>(nearest)) * 0.25f + rng.NextFloat());
            if (!best || score > bestScore)
            {
                best = at;
                bestScore = score;
            }
        }
        if (!best)
            continue;
        site.Grid.SetQuiet(*best, Block::CrystalOre);
        site.World.Crystals.push_back(*best);
        placed.Add(*best);
    }
}

void PlaceNewOres(Site& site, const std::vector<int>& height)
{
    Veins veins(site, height);
    veins.PlaceIron();
    veins.PlaceDiamonds();
}

}
