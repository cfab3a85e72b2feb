/*
 * Holds the land beyond the biome strip and finds its props and landforms by area. The constructor
 * sorts both into a grid of buckets, and the queries visit just the buckets that a rectangle
 * touches. Other helpers split the valley's length into bands and measure how far out a position
 * lies. The indexes store positions in Props and Landforms, so neither list may change afterwards.
 */
#include "games/quillnap/logic/map/ValleySides.h"

#include <algorithm>

#include "games/quillnap/logic/map/Spaces.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace
{

constexpr float BucketSize = 50.0f;
// 36 rows of 50 m span the 1800 m from MinZ to MaxZ.
constexpr int BucketColumns = 66, BucketRows = 36;

int BucketColumn(float x)
{
    // Points outside the grid land in its edge buckets. Queries clamp in the same way, so they
    // still find them.
    return static_cast<int>(std::clamp(std::floor((x + ValleySides::CliffX) / BucketSize), 0.0f, BucketColumns - 1.0f));
}
int BucketRow(float z)
{
    return static_cast<int>(std::clamp(std::floor((z - ValleyLayout::MinZ) / BucketSize), 0.0f, BucketRows - 1.0f));
}

/// Where one band ends and the next begins: in the middle of the gate between their biomes.
float BorderAfter(int biome) { return (ValleyLayout::Biomes[biome].Far + ValleyLayout::Biomes[biome + 1].Near) / 2.0f; }

}

bool SidesDress::HasFields() const
{
    return std::any_of(CoverKinds.begin(), CoverKinds.end(),
                       [](const PropShare& share) { return share.Of == PropKind::CropField; });
}

// The counts and indexes read the members, because the parameters have been moved from. Props,
// Landforms and Ice must therefore be declared before the members made from them.
ValleySides::ValleySides(std::vector<Prop> props, std::vector<Landform> landforms, std::vector<LandformPart> parts,
                         std::vector<LandformPart> ice)
    : Props(std::move(props)), Landforms(std::move(landforms)), Parts(std::move(parts)), Ice(std::move(ice)),
      BlockingCount(static_cast<int>(std::count_if(Props.begin(), Props.end(), [](const Prop& p) { return p.Blocks(); }))),
      _iceOf(Landforms.size(), -1),
      _props(MakeIndex(static_cast<int>(Props.size()), [this](int i) { return Props[i].Position; })),
      _landforms(MakeIndex(static_cast<int>(Landforms.size()), [this](int i) { return Landforms[i].Centre; }))
{
    for (int i = 0; i < static_cast<int>(Ice.size()); ++i)
        _iceOf[Ice[i].Landform] = i;
}

int ValleySides::BandAt(float z)
{
    if (z < ValleyLayout::SafeLineZ)
        return FarmsteadBand;
    // Stops one short, since BorderAfter reads the next biome too. Everything past the last border
    // belongs to the last biome.
    for (int biome = 0; biome < ValleyLayout::BiomeCount - 1; ++biome)
        if (z < BorderAfter(biome))
            return biome;
    return ValleyLayout::BiomeCount - 1;
}

ValleySides::ZRange ValleySides::BandRange(int band)
{
    if (band < 0)
        return {ValleyLayout::MinZ, ValleyLayout::SafeLineZ};
    // Uses the same borders as BandAt, so bands meet without gaps, and a border itself belongs to
    // the band after it.
    return {band == 0 ? ValleyLayout::SafeLineZ : BorderAfter(band - 1),
            band == ValleyLayout::BiomeCount - 1 ? ValleyLayout::MaxZ : BorderAfter(band)};
}

std::string_view ValleySides::BandId(int band) { return band < 0 ? "farmstead" : ValleyLayout::Biomes.at(band).Id; }

bool ValleySides::FarOut(const Vec3& position, bool shown)
{
    // The limit depends on the present state: if BackInMetres is the smaller, someone near the
    // edge doesn't flip back and forth.
    return Spaces::Of(position) == EggSpace::Main &&
           std::abs(position.x) - (InnerX - EdgeGap) > (shown ? BackInMetres : FarOutMetres);
}

Vec3 ValleySides::RoadPoint(const Vec3& position)
{
    return {0.0f, 0.0f, std::clamp(position.z, ValleyLayout::BoundMinZ, ValleyLayout::BoundMaxZ)};
}

float ValleySides::MetresToRoad(const Vec3& position)
{
    return std::max(0.0f, std::abs(position.x) - ValleyLayout::RoadHalfWidth);
}

int ValleySides::IceOf(int landform) const
{
    return landform >= 0 && landform < static_cast<int>(_iceOf.size()) ? _iceOf[landform] : -1;
}

template <typename Place>
ValleySides::BucketIndex ValleySides::MakeIndex(int count, Place place)
{
    const auto bucket = [&](int i) { return BucketColumn(place(i).x) + BucketRow(place(i).z) * BucketColumns; };
    BucketIndex index;
    // One entry more than there are buckets, so the last one has an end too.
    index.Start.resize(BucketColumns * BucketRows + 1);
    for (int i = 0; i < count; ++i)
        ++index.Start[bucket(i) + 1];
    for (size_t b = 1; b < index.Start.size(); ++b)
        index.Start[b] += index.Start[b - 1];
    index.Items.resize(count);
    // A copy serves as write positions, because Start itself must keep the bounds.
    std::vector<int> next = index.Start;
    for (int i = 0; i < count; ++i)
        index.Items[next[bucket(i)]++] = i;
    return index;
}

template <typename Place>
void ValleySides::Collect(const BucketIndex& index, Place place, float minX, float minZ, float maxX, float maxZ,
                          std::vector<int>& into)
{
    into.clear();
    // Written as a negation so that NaN bounds are refused along with empty rectangles. An index
    // never filled has no starts to read.
    if (!(minX < maxX && minZ < maxZ) || index.Start.empty())
        return;
    for (int row = BucketRow(minZ); row <= BucketRow(maxZ); ++row)
        for (int column = BucketColumn(minX); column <= BucketColumn(maxX); ++column)
        {
            const int bucket = column + row * BucketColumns;
            for (int i = index.Start[bucket]; i < index.Start[bucket + 1]; ++i)
            {
                const Vec3& p = place(index.Items[i]);
                // Buckets reach past the rectangle, so each point is tested again. The upper edges
                // are left out, so rectangles side by side never report an item twice.
                if (p.x >= minX && p.x < maxX && p.z >= minZ && p.z < maxZ)
                    into.push_back(index.Items[i]);
            }
        }
}

void ValleySides::PropsIn(float minX, float minZ, float maxX, float maxZ, std::vector<int>& into) const
{
    Collect(_props, [this](int i) -> const Vec3& { return Props[i].Position; }, minX, minZ, maxX, maxZ, into);
}

void ValleySides::LandformsIn(float minX, float minZ, float maxX, float maxZ, std::vector<int>& into) const
{
    // Goes by centre alone: a landform that merely reaches into the rectangle isn't found, so
    // callers must widen it for those.
    Collect(_landforms, [this](int i) -> const Vec3& { return Landforms[i].Centre; }, minX, minZ, maxX, maxZ, into);
}

}
