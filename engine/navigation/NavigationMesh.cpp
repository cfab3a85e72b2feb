/*
 * Bakes the colliders under an object into a tiled Detour mesh, finds places and paths on it, and
 * carves obstacles out of it. Bake keeps compressed layers in a tile cache, so that a carved hole
 * rebuilds only the tiles it touches. Changed obstacles gather in _changed; ApplyObstacles turns
 * them into holes or barriers before a search or an agent update, so these work on the current
 * mesh. The crowd refers to the mesh and query inside Tiles and must go before them.
 */
#include "engine/navigation/NavigationMesh.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <stdexcept>

#include <DetourCommon.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <DetourTileCache.h>
#include <DetourTileCacheBuilder.h>
#include <zlib.h>

#include "engine/navigation/AgentCrowd.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/TileBaker.h"
#include "engine/physics/Physics.h"

namespace Zuvo
{

namespace
{

// Meshes in the order of their creation. In searches from the back, so the newest mesh of a world
// is the one that counts.
std::vector<NavigationMesh*> Meshes;

void Check(dtStatus status)
{
    if (dtStatusFailed(status))
        throw std::runtime_error("The navigation mesh can't be made");
}

/// Keeps the cells of all tiles small: they are needed again when an obstacle carves.
struct Compressor final : dtTileCacheCompressor
{
    int maxCompressedSize(int size) override { return static_cast<int>(compressBound(static_cast<uLong>(size))); }
    dtStatus compress(const unsigned char* from, int size, unsigned char* to, int room, int* written) override
    {
        // zlib reads the room from length and writes back the bytes it used. Level 1 favours speed
        // over size.
        uLongf length = static_cast<uLongf>(room);
        const int result = compress2(to, &length, from, static_cast<uLong>(size), 1);
        *written = static_cast<int>(length);
        return result == Z_OK ? DT_SUCCESS : DT_FAILURE;
    }
    dtStatus decompress(const unsigned char* from, int size, unsigned char* to, int room, int* written) override
    {
        uLongf length = static_cast<uLongf>(room);
        const int result = uncompress(to, &length, from, static_cast<uLong>(size));
        *written = static_cast<int>(length);
        return result == Z_OK ? DT_SUCCESS : DT_FAILURE;
    }
};

struct WalkableGround final : dtTileCacheMeshProcess
{
    void process(dtNavMeshCreateParams* tile, unsigned char* areas, unsigned short* flags) override
    {
        std::fill_n(areas, tile->polyCount, static_cast<unsigned char>(0));
        // A query filter passes over polygons without any flag, so each must have at least one bit
        // set.
        std::fill_n(flags, tile->polyCount, static_cast<unsigned short>(1));
    }
};

struct DetourDeleter
{
    void operator()(dtNavMesh* mesh) const { dtFreeNavMesh(mesh); }
    void operator()(dtTileCache* cache) const { dtFreeTileCache(cache); }
    void operator()(dtNavMeshQuery* query) const { dtFreeNavMeshQuery(query); }
};

// Detour's tile y is the column along z here. Floors above each other share x and z and differ by
// index. Sizes go into single bytes, so a layer can't be wider than 255 cells.
dtTileCacheLayerHeader HeaderOf(const rcHeightfieldLayer& layer, int x, int z, int index)
{
    dtTileCacheLayerHeader header{};
    header.magic = DT_TILECACHE_MAGIC;
    header.version = DT_TILECACHE_VERSION;
    header.tx = x;
    header.ty = z;
    header.tlayer = index;
    dtVcopy(header.bmin, layer.bmin);
    dtVcopy(header.bmax, layer.bmax);
    header.width = static_cast<unsigned char>(layer.width);
    header.height = static_cast<unsigned char>(layer.height);
    header.minx = static_cast<unsigned char>(layer.minx);
    header.maxx = static_cast<unsigned char>(layer.maxx);
    header.miny = static_cast<unsigned char>(layer.miny);
    header.maxy = static_cast<unsigned char>(layer.maxy);
    header.hmin = static_cast<unsigned short>(layer.hmin);
    header.hmax = static_cast<unsigned short>(layer.hmax);
    return header;
}

std::vector<BakeSource> FindSources(const Object& root, LayerMask layers)
{
    std::vector<BakeSource> sources;
    root.ForEach<Collider>(
        [&](const Collider& collider)
        {
            if (!collider.IsLive() || collider.IsTrigger || !(layers & Layers::Only(collider.Owner().Layer())))
                return;
            // NotWalkable doesn't leave the collider out: it is still baked, with its last flag
            // false.
            BakeSource source{{}, collider.WorldBounds(), collider.IsConvex(), !collider.Owner().GetInParents<NotWalkable>()};
            collider.Triangulate(source.Corners);
            if (!source.Corners.empty())
                sources.push_back(std::move(source));
        });
    return sources;
}

}

// The order of the members matters: the cache keeps pointers to Memory, Packing and Ground, and
// the query one to Mesh, so those stand first and are destroyed last.
struct NavigationMesh::Tiles
{
    NavigationSettings Settings;
    dtTileCacheAlloc Memory;
    Compressor Packing;
    WalkableGround Ground;
    dtQueryFilter Everywhere;
    std::unique_ptr<dtNavMesh, DetourDeleter> Mesh{dtAllocNavMesh()};
    std::unique_ptr<dtTileCache, DetourDeleter> Cache{dtAllocTileCache()};
    std::unique_ptr<dtNavMeshQuery, DetourDeleter> Query{dtAllocNavMeshQuery()};
    // Kept between searches to save the allocation. It also limits a path to 4096 polygons.
    std::vector<dtPolyRef> Way = std::vector<dtPolyRef>(4096);

    void Build(const std::vector<BakeSource>& sources)
    {
        Bounds world;
        for (const BakeSource& source : sources)
            world.Grow(source.Box);
        // Level ground at a whole cell's height must not round up into the next one.
        const float cell = Settings.CellHeight;
        // With cells of 0.2 and a lowest point of 0, this gives floor(-1) * 0.2 + 0.001 = -0.199.
        // Level ground then lies 0.995 cells up and rounds to 1; a small error can't lift it to 2.
        world.Min.y = std::floor(world.Min.y / cell - 1.0f) * cell + 0.001f;
        const int columns = static_cast<int>(std::ceil(world.Size().x / Settings.TileSize()));
        const int rows = static_cast<int>(std::ceil(world.Size().z / Settings.TileSize()));

        struct Layer
        {
            unsigned char* Data;
            int Size;
        };
        // All layers are baked before the cache and the mesh are set up, because both need to know
        // the number of tiles at the start.
        std::vector<Layer> layers;
        TileBaker baker(Settings, world, sources);
        for (int z = 0; z < rows; ++z)
            for (int x = 0; x < columns; ++x)
            {
                const TileBaker::Layers baked = baker.Bake(x, z);
                for (int i = 0; i < baked->nlayers; ++i)
                {
                    const rcHeightfieldLayer& layer = baked->layers[i];
                    dtTileCacheLayerHeader header = HeaderOf(layer, x, z, i);
                    Layer& packed = layers.emplace_back();
                    Check(dtBuildTileCacheLayer(&Packing, &header, layer.heights, layer.areas, layer.cons, &packed.Data,
                                                &packed.Size));
                }
            }

        // A power of two, so that its trailing zeros are the bits a tile number takes. 40 layers
        // give 64 tiles, or 6 bits, which leaves 16 bits and thus 65536 polygons for a tile.
        const auto count = std::bit_ceil(static_cast<unsigned>(layers.size() + 1));
        dtTileCacheParams cache{};
        dtVcopy(cache.orig, &world.Min.x);
        cache.cs = Settings.CellSize;
        cache.ch = Settings.CellHeight;
        cache.width = cache.height = Settings.TileCells;
        cache.walkableHeight = Settings.Height;
        cache.walkableRadius = Settings.Radius;
        cache.walkableClimb = Settings.Climb;
        cache.maxSimplificationError = 1.3f;
        cache.maxTiles = static_cast<int>(count);
        // This many holes can exist at a time; one more makes Request throw.
        cache.maxObstacles = 256;
        Check(Cache->init(&cache, &Memory, &Packing, &Ground));

        dtNavMeshParams mesh{};
        dtVcopy(mesh.orig, &world.Min.x);
        mesh.tileWidth = mesh.tileHeight = Settings.TileSize();
        mesh.maxTiles = static_cast<int>(count);
        mesh.maxPolys = 1 << (22 - std::countr_zero(count));    // a place in the mesh has 22 bits
        Check(Mesh->init(&mesh));

        // With this flag the cache takes over the data and frees it; nothing here may touch it
        // afterwards.
        for (const Layer& layer : layers)
            Check(Cache->addTile(layer.Data, layer.Size, DT_COMPRESSEDTILE_FREE_DATA, nullptr));
        // Sets the number of search nodes: 4000 polygons give 4000 + 1000 = 5000. Detour counts
        // nodes in 16 bits, hence the upper limit.
        int polygons = 0;
        for (int z = 0; z < rows; ++z)
            for (int x = 0; x < columns; ++x)
                Check(Cache->buildNavMeshTilesAt(x, z, Mesh.get()));
        // Unused places have no header. The const overload of getTile is the public one.
        for (int i = 0; i < Mesh->getMaxTiles(); ++i)
            if (const dtMeshTile* tile = std::as_const(*Mesh).getTile(i); tile->header)
                polygons += tile->header->polyCount;
        // As many as it takes to search everywhere: the way around a long wall must be found.
        Check(Query->init(Mesh.get(), std::clamp(polygons + polygons / 4, 1024, 65535)));
    }

    /// The cache takes 64 requests before it has to work.
    template <typename Call>
    void Request(const Call& call)
    {
        // A full queue has refused the call without taking it, so it is made once more after
        // Rebuild has emptied the queue. Any other failure throws.
        if (const dtStatus status = call(); dtStatusDetail(status, DT_BUFFER_TOO_SMALL))
        {
            Rebuild();
            Check(call());
        }
        else
            Check(status);
    }

    /// All tiles that requests have touched.
    void Rebuild()
    {
        // One update builds a single tile at most, so it is repeated until the cache reports that
        // nothing is left.
        for (bool done = false; !done;)
            Check(Cache->update(0.0f, Mesh.get(), &done));
    }

    // Reach is half the size of the box that is searched. Returns 0 when no polygon is in it, and
    // nearest must not be used then.
    dtPolyRef FindNearest(const Vec3& position, const Vec3& reach, Vec3& nearest) const
    {
        dtPolyRef found = 0;
        Query->findNearestPoly(&position.x, &reach.x, &Everywhere, &found, &nearest.x);
        return found;
    }
};

// Defined here because destroying Tiles needs its full definition.
NavigationMesh::NavigationMesh() = default;
NavigationMesh::~NavigationMesh() = default;

NavigationMesh* NavigationMesh::In(World& world)
{
    const auto found = std::find_if(Meshes.rbegin(), Meshes.rend(), [&](const auto* mesh) { return &mesh->InWorld() == &world; });
    return found == Meshes.rend() ? nullptr : *found;
}

void NavigationMesh::Created()
{
    Meshes.push_back(this);
}

void NavigationMesh::Destroyed()
{
    std::erase(Meshes, this);
}

void NavigationMesh::Bake(LayerMask layers, const NavigationSettings& settings)
{
    // The crowd goes first, since it uses the old mesh and query. Its agents are off the mesh
    // afterwards and must be warped back.
    _agents.reset();
    _tiles = std::make_unique<Tiles>();
    _tiles->Settings = settings;
    _layers = layers;
    const std::vector<BakeSource> sources = FindSources(Owner(), layers);
    if (sources.empty())
    {
        _tiles.reset();
        return;
    }
    _tiles->Build(sources);
    _changed.clear();
    _barriers.clear();
    InWorld().ForEach<NavigationObstacle>(
        [&](NavigationObstacle& obstacle)
        {
            // The old number belonged to the former cache and would remove a wrong hole from the
            // new one. Queued again, the obstacle is carved by the next ApplyObstacles.
            obstacle._hole = 0;
            _changed.push_back(obstacle);
        });
}

// Needs a baked mesh, which its callers check first.
void NavigationMesh::ApplyObstacles()
{
    for (size_t i = 0; i < _changed.size(); ++i)
        if (const Ref<NavigationObstacle> obstacle = _changed[i])
            Apply(*obstacle);
    _changed.clear();
    // Also true when a destroyed obstacle left a hole behind. Barriers don't set it, since they
    // leave the mesh as it is.
    if (!std::exchange(_groundChanged, false))
        return;
    _tiles->Rebuild();
    if (_agents)
        _agents->LookAgain();
}

void NavigationMesh::Apply(NavigationObstacle& obstacle)
{
    // Whatever the obstacle did before is undone first, so an obstacle that was queued twice ends
    // up with one hole or one barrier.
    RemoveHole(obstacle);
    std::erase(_barriers, Ref(obstacle));
    const Object& owner = obstacle.Owner();
    const Vec3 center = TransformPoint(owner.LocalToWorld(), obstacle.Center());
    if (!obstacle.IsLive())
        return;
    if (!obstacle.Carves())
    {
        _barriers.push_back(obstacle);
        return;
    }
    const float radius = _tiles->Settings.Radius;
    // Widened by the radius, because a path is walked by an agent's middle: a box 2 m wide with
    // Radius 0.5 gets half 1.5.
    const Vec3 half = obstacle.Size() * 0.5f + Vec3(radius, 0.0f, radius);
    const float heading = HeadingOf(owner.ForwardAxis()) * DegToRad;
    _tiles->Request([&] { return _tiles->Cache->addBoxObstacle(&center.x, &half.x, heading, &obstacle._hole); });
    _groundChanged = true;
}

void NavigationMesh::RemoveHole(NavigationObstacle& obstacle)
{
    // Cleared at once, so a second call does nothing. The ground itself closes at the next
    // Rebuild.
    const unsigned hole = std::exchange(obstacle._hole, 0);
    if (!hole)
        return;
    _tiles->Request([&] { return _tiles->Cache->removeObstacle(hole); });
    _groundChanged = true;
}

// Made when first asked for. The mesh must be baked by then.
AgentCrowd& NavigationMesh::Agents()
{
    if (!_agents)
        _agents = std::make_unique<AgentCrowd>(*_tiles->Mesh, *_tiles->Query, _layers);
    return *_agents;
}

std::optional<Vec3> NavigationMesh::FindNearest(const Vec3& position, float maxDistance)
{
    if (!IsBaked())
        return std::nullopt;
    ApplyObstacles();
    Vec3 nearest;
    // The search covers a box, whose corners lie farther off than its sides: with 2 m, up to 3.46
    // m. The distance test cuts it down to a sphere.
    if (!_tiles->FindNearest(position, Vec3(maxDistance), nearest) || glm::distance(position, nearest) > maxDistance)
        return std::nullopt;
    return PutOnGround(nearest, _layers, Physics::In(InWorld()));
}

NavigationPath NavigationMesh::FindPath(const Vec3& from, const Vec3& to)
{
    constexpr Vec3 Beside{1.0f, 2.0f, 1.0f};
    NavigationPath path;
    if (!IsBaked())
        return path;
    ApplyObstacles();
    Vec3 start, end;
    const dtPolyRef first = _tiles->FindNearest(from, Beside, start), last = _tiles->FindNearest(to, Beside, end);
    if (!first || !last)
        return path;

    std::vector<dtPolyRef>& way = _tiles->Way;
    int count = 0;
    const dtNavMeshQuery& query = *_tiles->Query;
    Check(query.findPath(first, last, &start.x, &end.x, &_tiles->Everywhere, way.data(), &count, static_cast<int>(way.size())));
    // Detour also succeeds when the goal can't be reached, and gives the way to the polygon
    // nearest to it.
    path.Status = way[count - 1] == last ? PathStatus::Complete : PathStatus::Partial;
    // The end moves to the polygon that was reached, or the last stretch would leave the way. The
    // copy keeps input and output apart.
    if (const Vec3 wanted = end; path.Status == PathStatus::Partial)
        query.closestPointOnPoly(way[count - 1], &wanted.x, &end.x, nullptr);

    // Three polygons have two crossings between them; with start and end that makes 4 corners at
    // most, and there is room for 5.
    path.Corners.resize(static_cast<size_t>(count) + 2);
    int corners = 0;
    Check(query.findStraightPath(&start.x, &end.x, way.data(), count, &path.Corners[0].x, nullptr, nullptr, &corners,
                                 static_cast<int>(path.Corners.size())));
    path.Corners.resize(static_cast<size_t>(corners));
    return path;
}

void NavigationMesh::Update()
{
    if (!IsBaked())
        return;
    // Before the agents, so that they plan on the changed ground and meet the current barriers.
    ApplyObstacles();
    if (_agents)
        _agents->Update(static_cast<float>(InWorld().FrameSeconds()), _barriers, Physics::In(InWorld()));
}

void NavigationObstacle::Set(const Vec3& size, const Vec3& center, bool carves)
{
    _size = size;
    _center = center;
    _carves = carves;
    MarkChanged();
}

void NavigationObstacle::MarkChanged()
{
    // Without a baked mesh nothing needs noting, as Bake queues all obstacles of the world by
    // itself.
    if (NavigationMesh* mesh = NavigationMesh::In(InWorld()); mesh && mesh->IsBaked())
        mesh->_changed.push_back(this);
}

void NavigationObstacle::Destroyed()
{
    // The hole must be given up now, while its number is still known. A barrier needs nothing:
    // Update skips references that have become empty.
    if (NavigationMesh* mesh = NavigationMesh::In(InWorld()); mesh && mesh->IsBaked())
        mesh->RemoveHole(*this);
}

}
