#pragma once

#include <array>
#include <span>
#include <string_view>
#include <vector>

#include "games/quillnap/logic/map/MapRecords.h"

namespace Zuvo::Games::Quillnap::Logic
{

enum class LandformKind : uint8_t { Outcrop, Mesa, Spur, Grove, Spires, Tarn, Ruin };

/// A hill, ruin or frozen lake: a cluster of round parts.
struct Landform
{
    LandformKind Kind;
    int Band;
    Vec3 Centre;
    float Radius;    ///< of the circle that holds all parts
    float Yaw;
    float Height;    ///< of its tallest part
    int FirstPart, PartCount;

    bool operator==(const Landform&) const = default;
};

struct LandformPart
{
    Vec3 Centre;
    float Radius, Height;
    int Landform;

    bool operator==(const LandformPart&) const = default;
};

/// What one band of the sides is dressed with. Counts are for each side of the valley.
struct SidesDress
{
    int Blocking, Cover, Landforms, Orchards;
    std::span<const PropShare> BlockingKinds, CoverKinds;
    std::span<const Share<LandformKind>> LandformKinds;

    bool HasFields() const;
};

/// The wide land on both sides of the valley's strip, out to the cliffs. It is cut into bands along z: one before the first
/// biome (-1, the farmstead) and one for each biome.
class ValleySides
{
public:
    static constexpr float InnerX = 170.0f, OuterX = 1643.0f, CliffX = 1650.0f;
    static constexpr float EdgeGap = 5.0f;    ///< a player is in the sides this much before the first prop
    static constexpr float LandformInnerX = 200.0f, LandformOuterX = 1600.0f;
    static constexpr float FieldRadius = 7.0f;
    static constexpr float IceHeight = 0.1f;
    static constexpr int FarmsteadBand = -1;
    static constexpr int BandCount = 11;
    static constexpr float FarOutMetres = 60.0f, BackInMetres = 50.0f;    ///< apart, or the way back would flicker at the edge

    /// The same land for the same map id, on every machine.
    static ValleySides Build(std::string_view mapId);

    ValleySides() = default;
    ValleySides(std::vector<Prop> props, std::vector<Landform> landforms, std::vector<LandformPart> parts,
                std::vector<LandformPart> ice);

    static int BandAt(float z);
    struct ZRange
    {
        float From, To;
    };
    static ZRange BandRange(int band);
    static std::string_view BandId(int band);
    static const SidesDress& DressOf(int band);

    /// Whether a player needs to be shown the way to the road. `shown`: the way is up already.
    static bool FarOut(const Vec3& position, bool shown);
    /// The road beside a point.
    static Vec3 RoadPoint(const Vec3& position);
    static float MetresToRoad(const Vec3& position);

    std::vector<Prop> Props;    ///< their biome is the band
    std::vector<Landform> Landforms;
    std::vector<LandformPart> Parts;    ///< solid ones, each landform's in a row
    std::vector<LandformPart> Ice;      ///< the frozen middles of tarns
    int BlockingCount = 0;              ///< props that block

    int ColliderCount() const { return BlockingCount + static_cast<int>(Parts.size()); }
    /// Its part in `Ice`, or -1.
    int IceOf(int landform) const;

    /// What stands in a rectangle, its lower edges included: neighbouring rectangles share nothing.
    void PropsIn(float minX, float minZ, float maxX, float maxZ, std::vector<int>& into) const;
    void LandformsIn(float minX, float minZ, float maxX, float maxZ, std::vector<int>& into) const;

private:
    /// Items by the 50 m square they stand in: those of square b are `Items` from `Start[b]` to `Start[b + 1]`.
    struct BucketIndex
    {
        std::vector<int> Start, Items;
    };
    template <typename Place>
    static BucketIndex MakeIndex(int count, Place place);
    template <typename Place>
    static void Collect(const BucketIndex& index, Place place, float minX, float minZ, float maxX, float maxZ,
                        std::vector<int>& into);

    std::vector<int> _iceOf;
    BucketIndex _props, _landforms;
};

}
