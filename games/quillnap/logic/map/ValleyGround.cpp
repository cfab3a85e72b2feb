/*
 * Answers whether a point lies in water and finds free spots for the valley's builders, in whole
 * centimetres. FindSpot joins the pieces: it draws from a RoadSides area, asks the caller's test,
 * and falls back to ScanSides.
 */
#include "games/quillnap/logic/map/ValleyGround.h"

#include <algorithm>
#include <iterator>

namespace Zuvo::Games::Quillnap::Logic
{

bool InPondCm(const Pool& pond, int x, int z, int margin)
{
    const int64_t rx = static_cast<int>(pond.RadiusX * 100.0f) + margin, rz = static_cast<int>(pond.RadiusZ * 100.0f) + margin;
    const int64_t dx = x - static_cast<int>(pond.Centre.x * 100.0f), dz = z - static_cast<int>(pond.Centre.z * 100.0f);
    // The ellipse equation multiplied out, so nothing is divided. With radii 1000 and 500, the
    // offset (800, 300) gives 2.5e11 on both sides: the edge counts as outside. Such products need
    // 64 bits.
    return Sq(rz * dx) + Sq(rx * dz) < Sq(rx) * Sq(rz);
}

bool InPondCm(int biome, int x, int z, int margin)
{
    const Pool* pond = ValleyLayout::PondOf(biome);
    return pond && InPondCm(*pond, x, z, margin);
}

bool InBrookCm(int x, int z, int margin)
{
    constexpr int BrookHalfWidthCm = static_cast<int>(ValleyLayout::BrookHalfWidth * 100.0f);
    for (size_t i = 1; i < BrookCm.size(); ++i)
        if (SegmentWithin(BrookCm[i - 1], BrookCm[i], {x, z}, margin + BrookHalfWidthCm))
            return true;
    return false;
}

std::array<Cm, 2> StatuesCm()
{
    const auto statue = [](const Vec3& p) { return Cm{ToCm(p.x), ToCm(p.z), BaseRadiusCmOf(PropKind::GiantStatue)}; };
    return {statue(ValleyLayout::StatuePositions[0]), statue(ValleyLayout::StatuePositions[1])};
}

// Tree first, then shrine: PlaceForest unpacks them by position.
std::array<Cm, 2> ForestFixedCm()
{
    const auto piece = [](const Vec3& p, PropKind kind) { return Cm{ToCm(p.x), ToCm(p.z), BaseRadiusCmOf(kind)}; };
    return {piece(ValleyLayout::TreeSpot, PropKind::EnchantedTree),
            piece(ValleyLayout::EnchantShrineSpot, PropKind::EnchantShrine)};
}

std::vector<Cm> BiomeGround::BlockingProps() const
{
    std::vector<Cm> blocking;
    std::copy_if(Props.begin(), Props.end(), std::back_inserter(blocking), [](const Cm& c) { return c.R >= BlockingCm; });
    return blocking;
}

Cm RoadSides::Draw(Platform::Logic::SimRandom& rng) const
{
    // Separate statements fix the order of the draws, on which every later number from this stream
    // depends.
    const int side = rng.Range(0, 2) == 1 ? 1 : -1;
    const int x = rng.Range(MinX, MaxX + 1);
    const int z = rng.Range(MinZ, MaxZ + 1);
    return {side * x, z};
}

// The step must be above zero or the loops never end. At each distance the negative side is asked
// first.
bool ScanSides(const RoadSides& area, int step, const FitsAt& visit)
{
    for (int z = area.MinZ; z <= area.MaxZ; z += step)
        for (int x = area.MinX; x <= area.MaxX; x += step)
            if (visit(-x, z) || visit(x, z))
                return true;
    return false;
}

// The generator is a copy, so the caller's own doesn't advance.
Cm FindSpot(Platform::Logic::SimRandom rng, int draws, const RoadSides& area, const FitsAt& fits)
{
    for (int i = 0; i < draws; ++i)
        if (const Cm spot = area.Draw(rng); fits(spot.X, spot.Z))
            return spot;
    // Returned even though it failed the test, when the grid holds no fitting point either.
    Cm found{area.MinX, (area.MinZ + area.MaxZ) / 2};
    ScanSides(area, 100, [&](int x, int z) {
        if (!fits(x, z))
            return false;
        found = {x, z};
        return true;
    });
    return found;
}

}
