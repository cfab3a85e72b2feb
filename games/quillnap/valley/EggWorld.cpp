/*
 * Makes the colliders of the valley, the dimension and the hollow, in one go and only once. The
 * wide land at the sides is handled by chunks: a server builds them all in Build, while a client's
 * Update builds those near its player at once and those farther out a few each frame. SidesReady
 * tells whether the closest ones stand, without building any itself. The boss is one capsule that
 * is made when first needed and then moved, resized and switched on or off.
 */
#include "games/quillnap/valley/EggWorld.h"

#include <algorithm>
#include <utility>

#include <boost/describe/enum.hpp>
#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "games/quillnap/logic/events/PhantomExpress.h"
#include "platform/core/Log.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Quillnap::Logic
{
// Has to stand in the enum's own namespace for the description to be found. A kind that is left
// out of the list gets the name "?" for its collider.
BOOST_DESCRIBE_ENUM(StallKind, TrailShop, SellStand, FuseMachine, IndexBoard, TrapStall, Frog, RiftAltar, BossShop, ExperimentShop, Laboratory,
                    RaceGate, Portal, HomePortal, TicketBooth, GiantPumpkin, HollowPortal)
}

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr float FenceHeight = 1.6f, FenceThickness = 0.3f;
constexpr float RidgeHeight = 6, RidgeThickness = 1, RidgeGap = 0.9f;    // outside the ground where players may stand
constexpr float TallPropHeight = 4, LowPropHeight = 1.8f, StallHeight = 2.6f, LavaWallHeight = 2.4f;
constexpr float TrackGapHalf = 3;
constexpr float ConsoleDepth = 9.95f;    // of a treadmill, into its farm
constexpr Vec3 ConsoleSize{0.3f, 3.2f, 2.9f};

// A client's sides, in metres around the player
constexpr float SideMustRadius = 90, SideReadyRadius = 60, SideAheadRadius = 160;
// Counted in colliders and not in chunks, since chunks hold very different numbers of them.
constexpr int SideAheadPerFrame = 24;    ///< Colliders.
// After a full look ahead the player may move just under 20 m before the next one. At least 140 m
// of the 160 are then still built ahead, well beyond the 90 that must stand.
constexpr float SideAheadRescan = 20;

// Sets only the height of a prop's pillar: 4 m for the kinds listed, 1.8 m for the rest. A new
// tall kind has to be added here.
bool Tall(PropKind kind)
{
    switch (kind)
    {
    case PropKind::Oak: case PropKind::Pine: case PropKind::Willow: case PropKind::Cactus: case PropKind::SnowPine: case PropKind::CherryTree:
    case PropKind::Column: case PropKind::GiantStatue: case PropKind::TwinTree: case PropKind::Obelisk: case PropKind::GlowTree:
    case PropKind::CrystalTree: case PropKind::EnchantedTree: case PropKind::Crypt: case PropKind::DeadTree: case PropKind::BogTree:
    case PropKind::RuinedWall: case PropKind::BrokenStatue: case PropKind::ManorHouse: case PropKind::Barn: case PropKind::FruitTree: return true;
    default: return false;
    }
}

/// A column with 24 sides, of radius 1 from −1 to 1.
std::shared_ptr<const CollisionMesh> PrismMesh()
{
    // Even indices are the bottom rim and odd ones the top rim, 0 to 47; the two middles follow as
    // 48 and 49. They are pushed after the loop, so the order of the pushes must match these
    // numbers.
    constexpr uint32_t Sides = 24, Bottom = 2 * Sides, Top = Bottom + 1;
    std::vector<Vec3> positions;
    std::vector<uint32_t> indices;
    for (uint32_t i = 0; i < Sides; ++i)
    {
        const float angle = 2 * Pi * i / Sides;
        positions.push_back({std::cos(angle), -1, std::sin(angle)});
        positions.push_back({std::cos(angle), 1, std::sin(angle)});
        // The last side wraps round to the first: i = 23 gives here = 46 and next = 0. Each side
        // adds two triangles for the wall, one for the top and one for the bottom.
        const uint32_t here = 2 * i, next = 2 * ((i + 1) % Sides);
        indices.insert(indices.end(), {here, here + 1, next + 1, here, next + 1, next, Top, next + 1, here + 1, Bottom, here, next});
    }
    positions.push_back({0, -1, 0});
    positions.push_back({0, 1, 0});
    return std::make_shared<CollisionMesh>(positions, indices);
}

/// Where the train crosses a line from south to north.
float TrackZAt(float x)
{
    constexpr auto& Track = ExpressTrack::Points;
    // Relies on the track's points running from west to east. Between a point at x = 10, z = 0 and
    // one at x = 20, z = 40, x = 15 gives z = 20. Beyond either end the z of the end point holds.
    for (size_t i = 1; i < std::size(Track); ++i)
        if (x >= Track[i - 1].x && x <= Track[i].x)
            return Lerp(Track[i - 1].z, Track[i].z, InverseLerp(Track[i - 1].x, Track[i].x, x));
    return x < Track[0].x ? Track[0].z : Track[std::size(Track) - 1].z;
}

std::string StallName(StallKind kind)
{
    return boost::describe::enum_to_string(kind, "?");
}

}

Object& EggWorld::Solid(Object& parent, std::string name, const Vec3& at)
{
    Object& solid = parent.AddChild(std::move(name));
    solid.SetLayer(Platform::ZuvoLayers::World());
    solid.SetLocalPosition(at);
    // Counts everything that is made through here, the boss and the side chunks included.
    ++_colliders;
    return solid;
}

void EggWorld::Box(std::string name, const Vec3& centre, const Vec3& size) { Solid(*_root, std::move(name), centre).Add<BoxCollider>(size); }

void EggWorld::Pillar(Object& parent, std::string name, const Vec3& feet, float radius, float height)
{
    // The capsule's middle lies on the ground, so its lower half is buried and the sides rise
    // straight from the floor. Radius 0.5 and height 4 make it 9 long: straight up to 4, with the
    // round top ending at 4.5. The height of the feet is ignored.
    Solid(parent, std::move(name), {feet.x, 0, feet.z}).Add<CapsuleCollider>(radius, 2 * (radius + height));
}

void EggWorld::PropPillar(Object& parent, const Prop& prop)
{
    // EggSideChunks counts props by the same test, so a chunk's collider count matches what is
    // built from it.
    if (prop.Blocks())
        Pillar(parent, std::string(NameOf(prop.Kind)), prop.Position, prop.Radius, Tall(prop.Kind) ? TallPropHeight : LowPropHeight);
}

void EggWorld::Wall(const std::string& name, float x, float minZ, float maxZ, std::optional<float> gapZ)
{
    const auto piece = [&](float from, float to) { Box(name, {x, RidgeHeight / 2, (from + to) / 2}, {RidgeThickness, RidgeHeight, to - from}); };
    // The gap is cut only if some wall remains on both sides of it; otherwise the wall stays
    // whole, and no piece gets a length of zero or less. From 0 to 100 with a gap at 50, the
    // pieces run from 0 to 47 and from 53 to 100.
    if (!gapZ || *gapZ - TrackGapHalf <= minZ || *gapZ + TrackGapHalf >= maxZ)
        return piece(minZ, maxZ);
    piece(minZ, *gapZ - TrackGapHalf);
    piece(*gapZ + TrackGapHalf, maxZ);
}

void EggWorld::Ridge(const std::string& name, const SpaceBounds& bounds, std::optional<float> eastGapZ, std::optional<float> westGapZ)
{
    // From the bounds to a wall's outer face: 0.9 + 0.5 = 1.4 m. All four walls are lengthened by
    // this at both ends, so they overlap at the corners and leave no hole there.
    const float out = RidgeGap + RidgeThickness / 2, middle = (bounds.MinX + bounds.MaxX) / 2;
    Wall(name + "RidgeWest", bounds.MinX - RidgeGap, bounds.MinZ - out, bounds.MaxZ + out, westGapZ);
    Wall(name + "RidgeEast", bounds.MaxX + RidgeGap, bounds.MinZ - out, bounds.MaxZ + out, eastGapZ);
    const Vec3 size(bounds.MaxX - bounds.MinX + 2 * out, RidgeHeight, RidgeThickness);
    Box(name + "RidgeNear", {middle, RidgeHeight / 2, bounds.MinZ - RidgeGap}, size);
    Box(name + "RidgeFar", {middle, RidgeHeight / 2, bounds.MaxZ + RidgeGap}, size);
}

void EggWorld::BuildStall(const Stall& stall)
{
    const float round = std::min(stall.Width, stall.Depth) / 2;
    // For the round stalls: half the shorter side, so the pillar doesn't stick out of the stall's
    // ground. Each kind then has its own upper limit.
    if (stall.WalkIn())
        return;
    if (stall.Kind == StallKind::Frog)
        Pillar(*_root, StallName(stall.Kind), stall.Position, std::min(round, 1.5f), 1.8f);
    else if (stall.Kind == StallKind::GiantPumpkin)
        Pillar(*_root, StallName(stall.Kind), stall.Position, std::min(round, 3.2f), 1.6f);
    else
        Box(StallName(stall.Kind), stall.Position + Vec3(0, StallHeight / 2, 0), {stall.Width, StallHeight, stall.Depth});
}

void EggWorld::BuildArches(std::span<const BiomeSpec> biomes)
{
    // Two pillars for each gate, half the arch's width to either side of the road. Their middle is
    // at 3.5 of 7 m, so they stand on the ground.
    for (const BiomeSpec& biome : biomes)
        for (const float side : {-ValleyLayout::GateArchWidth / 2, ValleyLayout::GateArchWidth / 2})
            Box("ArchPillar", {biome.RoadX + side, 3.5f, biome.Near}, {1.2f, 7, 1.2f});
}

void EggWorld::Build(bool allSides)
{
    if (Built())
        return;
    _root = &Owner().AddChild("Colliders");
    const ValleyLayout& layout = ValleyLayout::Current();
    // The top lies at y = 0. It reaches from −1660 to 1660 in x and from −110 to 1710 in z, 10 m
    // past the grid of the side chunks all round.
    Box("Ground", {0, -0.5f, 800}, {3320, 1, 1820});
    Ridge("", Spaces::Bounds(EggSpace::Main));
    for (int plot = 0; plot < ValleyLayout::PlotCount; ++plot)
    {
        Box("TreadmillConsole", ValleyLayout::Plot(plot).Local(ConsoleDepth, PlotSpec::PadX) + Up * (ConsoleSize.y / 2), ConsoleSize);
        for (const FenceSegment& fence : ValleyLayout::Plot(plot).Fences)
        {
            // A fence is taken to run along x or z, whichever is longer. It is lengthened by its
            // thickness so that fences meeting at a corner close it: 10 m along x becomes a box of
            // 10.3 by 1.6 by 0.3.
            const Vec3 size = glm::abs(fence.B - fence.A);
            Box("Fence" + std::to_string(plot), (fence.A + fence.B) * 0.5f + Vec3(0, FenceHeight / 2, 0),
                size.x >= size.z ? Vec3(size.x + FenceThickness, FenceHeight, FenceThickness)
                                 : Vec3(FenceThickness, FenceHeight, size.z + FenceThickness));
        }
    }
    for (const Prop& prop : layout.Props)
        PropPillar(*_root, prop);
    // One mesh serves all pools; each scales it to its own size.
    const auto prism = PrismMesh();
    for (const Pool& pool : layout.LavaPools)
    {
        // The wall is a circle of the longer radius, so an oval pool of 4 by 3 is closed off at 4
        // all round. The mesh goes from −1 to 1, so it stands 2.4 m above the ground and as far
        // below.
        const float radius = std::max(pool.RadiusX, pool.RadiusZ);
        Object& lava = Solid(*_root, "Lava", {pool.Centre.x, 0, pool.Centre.z});
        lava.SetLocalScale({radius, LavaWallHeight, radius});
        lava.Add<MeshCollider>(prism);
    }
    for (const Stall& stall : ValleyLayout::Stalls)
        BuildStall(stall);
    BuildArches(ValleyLayout::Biomes);
    Box("Vault", {layout.VaultSpot.x, 0.75f, layout.VaultSpot.z}, {1.3f, 1.5f, 1.3f});
    BuildDimension();

    _sides = std::make_unique<EggSideChunks>(layout.Sides);
    _sideRoot = &_root->AddChild("Sides");
    // Stays false until the sides exist, so Update and Destroyed can test it alone before they use
    // them.
    _streams = !allSides;
    if (allSides)
        for (EggSideChunks::Chunk* chunk : _sides->All())
            BuildChunk(*chunk);
}

void EggWorld::BuildDimension()
{
    const SpaceBounds dimension = Spaces::Bounds(EggSpace::Dimension), hollow = Spaces::Bounds(EggSpace::Hollow);
    Box("DimensionGround", {2150, -0.5f, 355}, {320, 1, 710});
    // The track is read at the wall's own x, just outside the bounds, so that the gap sits where
    // the train really goes through.
    Ridge("Dimension", dimension, TrackZAt(dimension.MaxX + RidgeGap));    // the train leaves here…
    for (const Prop& prop : DimensionLayout::Current().Props)
        PropPillar(*_root, prop);
    BuildArches(DimensionLayout::Biomes);
    for (const Stall& stall : DimensionLayout::Stalls)
        BuildStall(stall);
    // Over heads, for cameras: one would stand behind it when its player comes back from the hollow.
    Box("TicketSign", DimensionLayout::StallOf(StallKind::TicketBooth).Position + Vec3(-1.45f, 3.3f, 0), {0.1f, 0.7f, 1.5f});
    Box("HollowGround", {2610, -0.5f, 45}, {64, 1, 64});
    Ridge("Hollow", hollow, {}, TrackZAt(hollow.MinX - RidgeGap));    // …and arrives here
}

void EggWorld::BuildChunk(EggSideChunks::Chunk& chunk)
{
    // Chunks come up again while the player stays near, so a second call has to do nothing.
    if (std::exchange(chunk.Built, true))
        return;
    const ValleySides& sides = ValleyLayout::Current().Sides;
    Object& root = _sideRoot->AddChild(fmt::format("SideChunk{}_{}", chunk.Column, chunk.Row));
    for (const int i : chunk.Props)
        PropPillar(root, sides.Props[i]);
    for (const int i : chunk.Landforms)
        for (int k = 0; k < sides.Landforms[i].PartCount; ++k)
        {
            const LandformPart& part = sides.Parts[sides.Landforms[i].FirstPart + k];
            // Low parts are raised to 4 m, so that a landform of height 2 can't be jumped onto
            // more easily than a tall prop.
            Pillar(root, "Landform", part.Centre, part.Radius, std::max(part.Height, TallPropHeight));
        }
    _sideColliders += chunk.Colliders;
    ++_chunksBuilt;
}

void EggWorld::Update()
{
    // Once all the side colliders stand there is nothing left to look for.
    if (!_streams || _sideColliders >= _sides->Colliders())
        return;
    const std::optional<Vec3> body = LocalBody();
    if (!body)
        return;
    // These are built in this very frame, whatever they cost, because the player could soon touch
    // them.
    _sides->Near(body->x, body->z, SideMustRadius, _near);
    for (EggSideChunks::Chunk* chunk : _near)
        BuildChunk(*chunk);
    // Skips the wider search while the last one was finished and the player is still close to
    // where it was made.
    if (_ringWhole && glm::distance(_ringFrom, *body) < SideAheadRescan)
        return;

    _sides->Near(body->x, body->z, SideAheadRadius, _near);
    std::erase_if(_near, [](const EggSideChunks::Chunk* chunk) { return chunk->Built; });
    // The nearest come first, so the budget goes where the player could arrive soonest.
    std::sort(_near.begin(), _near.end(), [&](const EggSideChunks::Chunk* a, const EggSideChunks::Chunk* b)
    {
        return a->DistanceSq(body->x, body->z) < b->DistanceSq(body->x, body->z);
    });
    size_t next = 0;
    // The budget is tested before a chunk and not after, so the last one may exceed it: chunks of
    // 10, 10 and 9 leave 14, 4 and −5, and all three are built. A chunk of more than 24 is
    // therefore still built and can't block the rest.
    for (int budget = SideAheadPerFrame; next < _near.size() && budget > 0; ++next)
    {
        BuildChunk(*_near[next]);
        budget -= _near[next]->Colliders;
    }
    // False if the budget ran out first; the next frame then goes on with the remainder, even if
    // the player stands still.
    _ringWhole = next == _near.size();
    _ringFrom = *body;
}

bool EggWorld::SidesReady()
{
    // A server has everything, and a player outside the main valley needs no sides, so neither has
    // to wait.
    const std::optional<Vec3> body = _streams ? LocalBody() : std::nullopt;
    if (!body)
        return true;
    // Smaller than the radius that Update builds at once, so one Update at this place is enough to
    // make it true.
    _sides->Near(body->x, body->z, SideReadyRadius, _near);
    return std::all_of(_near.begin(), _near.end(), [](const EggSideChunks::Chunk* chunk) { return chunk->Built; });
}

void EggWorld::SetBoss(bool up, const Vec3& centre, RiftBoss boss)
{
    if (!up)
    {
        // Only switched off, so that the next boss can use the same object.
        if (_boss)
            _boss->SetActive(false);
        return;
    }
    if (!Built())
        return;
    const bool isNew = !_boss;
    if (isNew)
    {
        _boss = &Solid(*_root, "RiftBoss", Zero);
        _boss->Add<CapsuleCollider>();
    }
    // The first time has to set the size even if the kind equals the initial value of _bossKind,
    // as the new capsule has no size of ours yet. The length follows the same rule as in Pillar.
    if (isNew || boss != _bossKind)
        _boss->Get<CapsuleCollider>()->Set(BossRadius(boss), 2 * (BossRadius(boss) + BossRules::Height(boss)));
    _bossKind = boss;
    // Moves of up to 1 cm are left out, so a boss that stands still doesn't have its collider
    // placed anew each frame.
    if (const Vec3 at(centre.x, 0, centre.z); glm::distance(_boss->LocalPosition(), at) > 0.01f)
        _boss->SetLocalPosition(at);
    _boss->SetActive(true);
}

void EggWorld::Destroyed()
{
    // Only a client that streams has something to tell here; a server built all chunks at the
    // start.
    if (_streams)
        Platform::Log::Info(fmt::format("[quillnap] the sides' colliders built round this body: {} of {} ({} of {} chunk(s)).", _sideColliders,
                                        _sides->Colliders(), _chunksBuilt, _sides->All().size()));
}

}
