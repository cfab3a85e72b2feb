/*
 * Dresses the land beside the valley from a map id, in whole centimetres until a result is stored
 * in metres. Each band uses two random streams seeded from the map id and the band's name, one for
 * landforms and one for orchards, blocking props and cover. A Region remembers what already stands
 * on one side; each placing step tests its candidates against that record and adds to it, so the
 * steps must keep their order. Accepted pieces collect in lists shared by all bands, which are
 * moved into the ValleySides at the end.
 */
#include <algorithm>
#include <string>

#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/SimRandom.h"

// How the sides are dressed: band after band, west before east, landforms first. Everything that a candidate needs is drawn
// even when it is turned down, so that one more rock does not move all that follow.
namespace Zuvo::Games::Quillnap::Logic
{

using Platform::Logic::SimRandom;

namespace
{

// These are numbers of tries, not of results: a side ends up with fewer pieces than its dress asks
// for when too few candidates fit.
constexpr int LandformCandidates = 40, OrchardCandidates = 12;
// Must not be less than the largest part count in Shapes, the tarn's 8, because PartsOf indexes
// the ring by part number. Changing it also changes how many numbers each landform draws, which
// moves the landforms after it.
constexpr int MaxRing = 8;    ///< parts around a landform's middle
constexpr int LandformGapCm = 3000, LandformGateGapCm = 1000, LandformPropGapCm = 300;
constexpr int BlockingGapCm = 120, GateGapCm = 150;
constexpr int CoverGapCm = 30, CoverLandformCm = 50, FieldGapCm = 100;
constexpr int OrchardRowCm = 600, OrchardTreeCm = 500;
// Bands are dressed without looking at each other. Where two meet, this inset on both sides of the
// border adds up to 120 cm, the same as BlockingGapCm.
constexpr int BandInsetCm = 60;
constexpr int IceHeightCm = 10;
// These and the next pair equal InnerX, OuterX, LandformInnerX and LandformOuterX of ValleySides
// in centimetres; change them together.
constexpr int InnerCm = 17000, OuterCm = 164300;
constexpr int LandformInnerCm = 20000, LandformOuterCm = 160000;
constexpr int SouthCm = -9300, NorthCm = 169300;    ///< what players can reach, and no prop sticks out of

struct IntRange
{
    int Min, Max;

    // Linear from Min, with the fraction cut off. Draws run from 0 to 999, so Max itself isn't
    // reached: {900, 1300} gives 900 at 0, 1100 at 500 and 1299 at 999.
    int At(int thousandths) const { return Min + (Max - Min) * thousandths / 1000; }
};

/// How a landform is put together, in centimetres and in percent of the middle part's radius.
struct Shape
{
    IntRange Middle;      ///< radius of the middle part
    IntRange Parts;       ///< how many stand around it
    // Distance and Radius are zero for a spur, because its row of parts is laid out without them.
    IntRange Distance;    ///< percent
    IntRange Radius;      ///< percent
    // One height for the whole landform. Parts other than the middle take 60 to 100 percent of it,
    // as do all parts of a spur.
    IntRange Height;
};

/// By kind.
constexpr Shape Shapes[] = {
    {{400, 800}, {3, 5}, {45, 75}, {50, 80}, {250, 600}},      // outcrop
    {{900, 1300}, {3, 4}, {45, 65}, {50, 70}, {800, 1400}},    // mesa
    {{500, 800}, {4, 7}, {0, 0}, {0, 0}, {400, 900}},          // spur
    {{700, 1100}, {4, 6}, {50, 75}, {55, 80}, {900, 1400}},    // grove
    {{300, 500}, {4, 6}, {70, 95}, {55, 80}, {900, 2000}},     // spires
    {{700, 1100}, {6, 8}, {90, 100}, {30, 45}, {200, 450}},    // tarn
    {{500, 900}, {4, 6}, {45, 75}, {50, 80}, {300, 700}},      // ruin
};

/// Sixteen directions, in thousandths.
constexpr int DirX[] = {1000, 924, 707, 383, 0, -383, -707, -924, -1000, -924, -707, -383, 0, 383, 707, 924};
// Index 0 points along +x and each step turns 22.5 degrees towards +z, so index 4 is +z. Whole
// numbers keep the positions independent of a machine's sine and cosine.
constexpr int DirZ[] = {0, 383, 707, 924, 1000, 924, 707, 383, 0, -383, -707, -924, -1000, -924, -707, -383};

/// One side of a band while it is being dressed. X counts outward from the road on both sides.
struct Region
{
    int Band;
    int Sign;    ///< -1 west, +1 east
    int Z0, Z1;
    // Holds single parts, so props may stand in the gaps between them. Landforms are tested
    // against each other by the enclosing circles instead.
    std::vector<Cm> Parts;            ///< of landforms, ice too
    std::vector<Cm> LandformCircles;
    std::vector<Cm> Blocking;
    std::vector<Cm> Fields;
    std::vector<Cm> Cover;    ///< only kept where fields must stay off it
    struct Orchard
    {
        int X0, Z0, X1, Z1;    ///< of its corner trees
    };
    std::vector<Orchard> Orchards;

    // Turns the outward x into a map position: x of 20000 on the west side becomes -200 m.
    Vec3 Place(int x, int z) const { return Cm{Sign * x, z}.ToMetres(); }
};

// Whether a circle keeps clear of the near edge of each biome, whatever its x. For the woods' edge
// at 250 m, a radius of 80 and a gap of 150 need z to be at most 24770 or at least 25230.
bool OffGates(int z, int r, int gap)
{
    return std::all_of(ValleyLayout::Biomes.begin(), ValleyLayout::Biomes.end(),
                       [&](const BiomeSpec& biome) { return std::abs(z - static_cast<int>(biome.Near) * 100) >= r + gap; });
}

// Shared by orchard trees and single blocking props. It only reads the region: the caller must add
// the accepted circle to Blocking, or later props could overlap it.
bool BlockingFits(const Region& region, int x, int z, int r)
{
    return x - r >= InnerCm && x + r <= OuterCm && z - r >= std::max(region.Z0 + BandInsetCm, SouthCm) &&
           z + r <= std::min(region.Z1 - BandInsetCm, NorthCm) && OffGates(z, r, GateGapCm) &&
           ClearOf(region.Parts, x, z, r + LandformPropGapCm) && ClearOf(region.Blocking, x, z, r + BlockingGapCm);
}

// Call DressBand for each band, then Finish. Landforms and parts refer to each other by index into
// the growing lists, so nothing in these may be removed or reordered.
class SidesBuilder
{
public:
    // The seeds depend on the key and the band's name alone, so changing the dress of one band
    // leaves the positions in the others as they are.
    void DressBand(const std::string& key, int band)
    {
        const std::string id(ValleySides::BandId(band));
        const auto [from, to] = ValleySides::BandRange(band);
        Region sides[] = {{band, -1, ToCm(from), ToCm(to)}, {band, 1, ToCm(from), ToCm(to)}};
        const SidesDress& dress = ValleySides::DressOf(band);

        // With a stream of their own, landforms can draw more or fewer numbers without shifting
        // the candidates for props.
        SimRandom land(SimRandom::SeedFrom(key + "landforms/" + id));
        for (Region& region : sides)
            PlaceLandforms(land, region, dress);
        SimRandom rng(SimRandom::SeedFrom(key + id));
        for (Region& region : sides)
        {
            // Blocking props must avoid the orchard trees, and cover must avoid both, so each call
            // relies on what the ones before it left in the region.
            PlaceOrchards(rng, region, dress);
            PlaceBlocking(rng, region, dress);
            PlaceCover(rng, region, dress);
        }
    }

    // Leaves the builder's lists moved from, so it is for one call after the last band.
    ValleySides Finish() { return {std::move(_props), std::move(_landforms), std::move(_parts), std::move(_ice)}; }

private:
    struct Part
    {
        // X and Z count from the landform's middle; R is the part's own radius.
        Cm Offset;
        int Height;
        bool Ice = false;
    };

    /// Everything drawn for one landform.
    struct LandformDraw
    {
        int Roll, X, Z, Dir, Size, Count, Height;
        struct
        {
            int Jitter, Distance, Radius, Height;
        } Ring[MaxRing];

        // Takes 7 + 4 * 8 = 39 draws whatever the kind and part count turn out to be, so a change
        // to one shape can't shift later candidates. The order of these lines matters too:
        // swapping two would change the land of existing maps.
        LandformDraw(SimRandom& rng, const Region& region)
        {
            Roll = rng.Range(0, 100);
            X = rng.Range(LandformInnerCm, LandformOuterCm + 1);
            Z = rng.Range(region.Z0, region.Z1);
            Dir = rng.Range(0, 16);
            Size = rng.Range(0, 1000);
            Count = rng.Range(0, 100);
            Height = rng.Range(0, 1000);
            for (auto& part : Ring)
            {
                // A shift of -1, 0 or 1 steps of 22.5 degrees.
                part.Jitter = rng.Range(0, 3) - 1;
                part.Distance = rng.Range(0, 1000);
                part.Radius = rng.Range(0, 1000);
                part.Height = rng.Range(60, 101);
            }
        }
    };

    // Lays out the parts around (0, 0) purely from numbers drawn before, so the same draw gives
    // the same parts.
    static std::vector<Part> PartsOf(const LandformDraw& draw, LandformKind kind)
    {
        const Shape& shape = Shapes[static_cast<int>(kind)];
        const int middle = shape.Middle.At(draw.Size), height = shape.Height.At(draw.Height);
        // Spreads 0 to 99 over Min to Max, both included. For a grove's {4, 6}, a draw of 33 gives
        // 4, 34 gives 5 and 99 gives 6.
        const int count = shape.Parts.Min + draw.Count * (shape.Parts.Max - shape.Parts.Min + 1) / 100;
        std::vector<Part> parts;
        if (kind == LandformKind::Spur)
        {
            // A row of parts, thinner toward both ends
            const int step = middle * 80 / 100;
            for (int i = 0; i < count; ++i)
            {
                // Counts in half steps from the centre, so even counts are centred too. Four parts
                // with a middle of 500 and a step of 400 get -3, -1, 1 and 3, hence t of -600,
                // -200, 200 and 600 and radii of 380, 460, 460 and 380. With seven parts the ends
                // keep 52 percent.
                const int fromMiddle = 1 - count + 2 * i, t = step * fromMiddle / 2;
                parts.push_back(
                    {{DirX[draw.Dir] * t / 1000, DirZ[draw.Dir] * t / 1000, middle * (100 - 8 * std::abs(fromMiddle)) / 100},
                     draw.Ring[i].Height * height / 100});
            }
            return parts;
        }
        const bool tarn = kind == LandformKind::Tarn;
        parts.push_back({{0, 0, middle}, tarn ? IceHeightCm : height, tarn});
        for (int k = 0; k < count; ++k)
        {
            const auto& ring = draw.Ring[k];
            // Spaces the parts evenly, then turns them by the landform's direction and the jitter;
            // five parts start from steps 0, 3, 6, 9 and 12. The added 16 keeps the sum from going
            // negative: direction 0 with jitter -1 gives 15 for the first part, not an index of
            // -1.
            const int dir = (draw.Dir + ring.Jitter + 16 * k / count + 16) % 16;
            const int distance = middle * shape.Distance.At(ring.Distance) / 100;
            parts.push_back(
                {{DirX[dir] * distance / 1000, DirZ[dir] * distance / 1000, middle * shape.Radius.At(ring.Radius) / 100},
                 ring.Height * height / 100});
        }
        return parts;
    }

    void PlaceLandforms(SimRandom& rng, Region& region, const SidesDress& dress)
    {
        const int south = std::max(region.Z0 + 800, SouthCm), north = std::min(region.Z1 - 800, NorthCm);
        for (int i = 0; i < LandformCandidates; ++i)
        {
            const LandformDraw draw(rng, region);
            // Continues instead of leaving the loop because the east side goes on with the same
            // stream and would otherwise start from a different number.
            if (static_cast<int>(region.LandformCircles.size()) >= dress.Landforms)
                continue;
            const LandformKind kind = KindFor(dress.LandformKinds, draw.Roll);
            const std::vector<Part> parts = PartsOf(draw, kind);
            // Becomes the radius of the circle around the middle that holds all parts: a part at
            // offset (600, 800) with radius 300 reaches 1000 + 300 = 1300. As a circle it also
            // holds once AddLandform flips the offsets.
            int extent = 0;
            for (const Part& part : parts)
                extent = std::max(extent, IntSqrt(Sq(part.Offset.X) + Sq(part.Offset.Z)) + part.Offset.R);

            if (draw.X - extent >= LandformInnerCm && draw.X + extent <= LandformOuterCm && draw.Z - extent >= south &&
                draw.Z + extent <= north && OffGates(draw.Z, extent, LandformGateGapCm) &&
                ClearOf(region.LandformCircles, draw.X, draw.Z, extent + LandformGapCm))
                AddLandform(region, kind, draw, parts, extent);
        }
    }

    void AddLandform(Region& region, LandformKind kind, const LandformDraw& draw, const std::vector<Part>& parts, int extent)
    {
        region.LandformCircles.push_back({draw.X, draw.Z, extent});
        // Taken before the parts are added: the growth of the solid list since then is the
        // landform's part count. Ice goes to the other list and is not counted.
        const int index = static_cast<int>(_landforms.size()), first = static_cast<int>(_parts.size());
        int tallest = 0;
        for (const Part& part : parts)
        {
            // Parts lie as they do on the map, on both sides; only the middle is mirrored.
            const Cm place{draw.X + region.Sign * part.Offset.X, draw.Z + part.Offset.Z, part.Offset.R};
            // The sign was applied to the offset above and is applied again by Place, so it
            // cancels there. In the west, X 30000 with offset 500 gives 29500 and lands at -295 m,
            // 5 m to the +x side of the middle at -300 m.
            region.Parts.push_back(place);
            (part.Ice ? _ice : _parts)
                .push_back({region.Place(place.X, place.Z), place.Radius(), static_cast<float>(part.Height) / 100.0f, index});
            if (!part.Ice)
                tallest = std::max(tallest, part.Height);
        }
        // Turns the direction index into degrees that run the other way from 90: index 0 gives 90,
        // 4 gives 0 and 5 gives 337.5. Starting at 450 keeps the value positive even at index 15.
        const float yaw = std::fmod(450.0f - 22.5f * static_cast<float>(draw.Dir), 360.0f);
        _landforms.push_back({kind, region.Band, region.Place(draw.X, draw.Z), static_cast<float>(extent) / 100.0f, yaw,
                              static_cast<float>(tallest) / 100.0f, first, static_cast<int>(_parts.size()) - first});
    }

    // The radius must already include the scale, which is in percent. The caller records the
    // circle in the region itself.
    void AddProp(const Region& region, PropKind kind, int x, int z, int r, int yaw, int scale)
    {
        _props.push_back({kind, region.Band, region.Place(x, z), static_cast<float>(r) / 100.0f, static_cast<float>(yaw),
                          static_cast<float>(scale) / 100.0f});
    }

    void PlaceOrchards(SimRandom& rng, Region& region, const SidesDress& dress)
    {
        // A band without orchards draws nothing here, so giving it one shifts the props and cover
        // that follow in the stream.
        for (int i = 0; i < OrchardCandidates && dress.Orchards > 0; ++i)
        {
            const int x = rng.Range(InnerCm, OuterCm + 1), z = rng.Range(region.Z0, region.Z1);
            const int rows = rng.Range(4, 7), columns = rng.Range(5, 9), scale = rng.Range(90, 111);
            if (static_cast<int>(region.Orchards.size()) >= dress.Orchards)
                continue;

            const int r = scale * BaseRadiusCmOf(PropKind::FruitTree) / 100;
            // The drawn point is the corner tree nearest the road with the lowest z. Five columns
            // reach 2000 cm further out and four rows 1800 cm further along z.
            const int x1 = x + (columns - 1) * OrchardTreeCm, z1 = z + (rows - 1) * OrchardRowCm;
            const bool meets = std::any_of(region.Orchards.begin(), region.Orchards.end(), [&](const Region::Orchard& o) {
                return x - 600 < o.X1 && z - 600 < o.Z1 && x1 + 600 > o.X0 && z1 + 600 > o.Z0;
            });
            std::vector<Cm> trees;
            for (int tz = z; tz <= z1; tz += OrchardRowCm)
                for (int tx = x; tx <= x1; tx += OrchardTreeCm)
                    trees.push_back({tx, tz, r});
            // An orchard is placed whole or not at all. Its own trees are not in Blocking yet, so
            // they are tested only against what stood before.
            if (meets ||
                !std::all_of(trees.begin(), trees.end(), [&](const Cm& t) { return BlockingFits(region, t.X, t.Z, r); }))
                continue;

            const int orchard = static_cast<int>(region.Orchards.size());
            region.Orchards.push_back({x, z, x1, z1});
            region.Blocking.insert(region.Blocking.end(), trees.begin(), trees.end());
            for (const Cm& tree : trees)
            {
                // The yaw comes from the tree's place in the grid and takes no draws: orchard 1,
                // row 2, column 3 gives 29 + 302 + 219 = 550, hence 190.
                const int row = (tree.Z - z) / OrchardRowCm, column = (tree.X - x) / OrchardTreeCm;
                AddProp(region, PropKind::FruitTree, tree.X, tree.Z, r, (29 * orchard + 151 * row + 73 * column) % 360, scale);
            }
        }
    }

    /// A candidate for a prop.
    struct PropDraw
    {
        int X, Z, Roll, Yaw, Scale;

        PropDraw(SimRandom& rng, const Region& region)
        {
            X = rng.Range(InnerCm, OuterCm + 1);
            Z = rng.Range(region.Z0, region.Z1);
            Roll = rng.Range(0, 100);
            Yaw = rng.Range(0, 360);
            Scale = rng.Range(80, 121);
        }
    };
    // Half as many tries again as wanted, and eight more: 60 props get 98 tries.
    static int DrawsFor(int count) { return count * 3 / 2 + 8; }

    void PlaceBlocking(SimRandom& rng, Region& region, const SidesDress& dress)
    {
        int left = dress.Blocking;
        for (int i = 0; i < DrawsFor(dress.Blocking); ++i)
        {
            PropDraw draw(rng, region);
            // Keeps drawing after the last prop is placed, since PlaceCover reads the same stream
            // next.
            if (left == 0)
                continue;
            const PropKind kind = KindFor(dress.BlockingKinds, draw.Roll);
            // Halves a barn's deviation from full size, so 80 becomes 90 and 120 becomes 110. It
            // must come before the radius is worked out.
            if (kind == PropKind::Barn)
                draw.Scale = (draw.Scale + 100) / 2;
            const int r = draw.Scale * BaseRadiusCmOf(kind) / 100;
            if (!BlockingFits(region, draw.X, draw.Z, r))
                continue;
            region.Blocking.push_back({draw.X, draw.Z, r});
            AddProp(region, kind, draw.X, draw.Z, r, draw.Yaw, draw.Scale);
            --left;
        }
    }

    void PlaceCover(SimRandom& rng, Region& region, const SidesDress& dress)
    {
        constexpr int FieldCm = static_cast<int>(ValleySides::FieldRadius * 100.0f);
        const int south = std::max(region.Z0, SouthCm), north = std::min(region.Z1 - 1, NorthCm);
        int left = dress.Cover;
        for (int i = 0; i < DrawsFor(dress.Cover); ++i)
        {
            const PropDraw draw(rng, region);
            if (left == 0)
                continue;
            // Binds by position, so it depends on the order in which PropDraw declares its fields.
            const auto [x, z, roll, yaw, scale] = draw;
            const PropKind kind = KindFor(dress.CoverKinds, roll);
            const bool field = kind == PropKind::CropField;
            // Only a field counts with an extent; other cover is tested as a point against edges,
            // gates and landforms. A field at scale 80 gets f = 560 and a margin of 660.
            const int f = field ? scale * FieldCm / 100 : 0, margin = field ? f + FieldGapCm : 0;
            const int r = scale * BaseRadiusCmOf(kind) / 100;

            if (x - f < InnerCm || x + f > OuterCm || z - margin < south || z + margin > north)
                continue;
            const int landGap = field ? FieldGapCm : CoverLandformCm;
            if (!OffGates(z, f, landGap) || !ClearOf(region.Parts, x, z, f + landGap))
                continue;
            if (!ClearOf(region.Blocking, x, z, f + (field ? FieldGapCm : CoverGapCm)) ||
                !ClearOf(region.Fields, x, z, (field ? f : r) + FieldGapCm))
                continue;
            // Fields and other cover come mixed, so both directions need a test: the one above
            // keeps new cover off older fields, this one keeps a new field off older cover.
            if (field && !ClearOf(region.Cover, x, z, f + FieldGapCm))
                continue;
            if (field)
                region.Fields.push_back({x, z, f});
            else if (dress.HasFields())
                region.Cover.push_back({x, z, r});
            // Takes r for a field too; f serves only the placing.
            AddProp(region, kind, x, z, r, yaw, scale);
            --left;
        }
    }

    std::vector<Prop> _props;
    std::vector<Landform> _landforms;
    std::vector<LandformPart> _parts, _ice;
};

}

// The bands run in ascending order, which fixes the order of the props and the landform indices in
// the result.
ValleySides ValleySides::Build(std::string_view mapId)
{
    const std::string key = std::string(mapId) + "/sides/";
    SidesBuilder builder;
    for (int band = FarmsteadBand; band < ValleyLayout::BiomeCount; ++band)
        builder.DressBand(key, band);
    return builder.Finish();
}

}
