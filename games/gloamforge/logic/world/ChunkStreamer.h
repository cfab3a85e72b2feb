#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "games/gloamforge/logic/world/VoxelGrid.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// What a chunk can be built for.
enum class StreamNeed : uint8_t { None = 0, Render = 1, Collider = 2, Both = 3 };

constexpr StreamNeed operator|(StreamNeed a, StreamNeed b)
{
    return static_cast<StreamNeed>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr StreamNeed operator&(StreamNeed a, StreamNeed b)
{
    return static_cast<StreamNeed>(static_cast<int>(a) & static_cast<int>(b));
}
constexpr StreamNeed Without(StreamNeed a, StreamNeed b)
{
    return static_cast<StreamNeed>(static_cast<int>(a) & ~static_cast<int>(b));
}
constexpr bool Any(StreamNeed a) { return a != StreamNeed::None; }

/// One unit of work: what to build of a chunk, or the extras of a square. When released: what to let go of.
struct StreamTask
{
    bool Square = false;
    int Index = 0;
    StreamNeed Need = StreamNeed::None;
    bool Urgent = false;       ///< ground that somebody is about to step on
    bool StaleNear = false;    ///< a rebuild that somebody sees
    float Distance = 0.0f;
};

/// Decides which chunks of an island are worth a mesh or a collider, and in which order. Builds nothing itself: its owner
/// tells it where camera and bodies are, pumps it once a frame, and builds what it names. Chunks are those of the mesher;
/// squares are 2 × 2 columns of them, for what is drawn by the piece of land: the lava sea, the isles' rims.
class ChunkStreamer
{
public:
    // Metres. What is built is kept a little longer than it would be wanted, or a step back and forth would rebuild it.
    static constexpr float DrawRadius = 128.0f, DrawKeep = 144.0f;
    static constexpr float ColliderRadius = 32.0f, ColliderKeep = 44.0f;
    static constexpr float CoreRadius = 6.0f;    ///< Colliders this close can't wait.
    static constexpr float GroundRadius = 2.0f;
    static constexpr float ReplanStep = 2.0f;
    static constexpr float StaleReach = 24.0f;
    static constexpr int StaleNearPerFrame = 6;    ///< over budget
    static constexpr int SmallCells = 16384;       ///< Islands of at most this many columns are built whole.

    using Build = std::function<void(const StreamTask&)>;

    static ChunkStreamer For(const VoxelGrid& grid);
    /// std::out_of_range for a count below 1.
    ChunkStreamer(int chunksX, int chunksY, int chunksZ);

    int ChunkCount() const { return static_cast<int>(_chunks.size()); }
    int SquareCount() const { return static_cast<int>(_squares.size()); }
    int ChunkIndex(const Int3& chunk) const { return chunk.y + _chunksY * (chunk.x + chunk.z * _chunksX); }
    Int3 ChunkOf(int index) const { return {index / _chunksY % _chunksX, index % _chunksY, index / _chunksY / _chunksX}; }
    int SquareIndex(const Int2& square) const { return square.x + square.y * _squaresX; }
    Int2 SquareOf(int index) const { return {index % _squaresX, index / _squaresX}; }
    int SquareOfCell(int x, int z) const { return SquareIndex({x / SquareCells, z / SquareCells}); }

    void SetCamera(const std::optional<Vec3>& position) { _camera = position; }
    void SetBodies(std::vector<Vec3> bodies) { _bodies = std::move(bodies); }
    /// From the next plan on every chunk wants a collider, and everything is drawn too if so asked. There is no way back.
    void WantEverything(bool drawn);

    bool NeedsPlan() const;
    /// Decides anew. `released` gets what its owner can now destroy.
    void Plan(std::vector<StreamTask>& released);
    bool IsComplete() const { return _planned && _done >= _wanted; }
    /// How much of what is wanted stands, 0..1.
    float Share() const
    {
        return !_planned ? 0.0f : _wanted == 0 ? 1.0f : static_cast<float>(_done) / static_cast<float>(_wanted);
    }
    int Wanted() const { return _wanted; }
    int Done() const { return _done; }

    /// The next task; `Built` tells that it was done.
    std::optional<StreamTask> Peek();
    void Built(const StreamTask& task);
    void Built(int chunk, StreamNeed need);
    /// Has tasks built until the budget is spent: at least one, whatever is urgent, and a few rebuilds nearby in any case.
    /// Answers how many.
    int Pump(const Build& build, const std::function<double()>& elapsedMs, double budgetMs);

    /// After an edit: `geometry` when bodies could tell, otherwise only the picture changed.
    void Stale(const Int3& chunk, bool geometry);
    void StaleSquare(int square);
    void SetSquareUsed(int square, bool used);

    bool Has(int chunk, StreamNeed need) const { return (_chunks[chunk].Built & need) == need; }
    bool Wants(int chunk, StreamNeed need) const { return (_chunks[chunk].Wanted & need) == need; }
    bool SquareBuilt(int square) const { return _squares[square].Built; }

    /// Whether one can stand here without falling through.
    bool GroundReady(const Vec3& feet) const;
    /// What is built, wanted and out of date.
    std::vector<StreamTask> StaleWork() const;

    static bool SmallIsland(int sizeX, int sizeZ) { return int64_t(sizeX) * sizeZ <= SmallCells; }

private:
    static constexpr int SquareColumns = 2, SquareCells = 32;

    struct ChunkState
    {
        StreamNeed Wanted = StreamNeed::None, Built = StreamNeed::None, Stale = StreamNeed::None;

        StreamNeed Missing() const { return Without(Wanted, Built) | (Wanted & Stale); }
        bool IsDone() const { return Any(Wanted) && !Any(Without(Wanted, Built)); }
    };
    struct SquareState
    {
        bool Used = false, Wanted = false, Built = false, Stale = false;
        float ToCamera = 0.0f;

        bool NeedsWork() const { return Wanted && (!Built || Stale); }
    };

    int ColumnCount() const { return _chunksX * _chunksZ; }
    StreamNeed WantedOf(const ChunkState& chunk, float toCamera, float toBody) const;
    bool WantsSquare(const SquareState& square) const;
    void Order();
    float ToChunk(const Vec3& point, int chunk) const;
    StreamTask TaskFor(int chunk) const;
    template <typename Visit>
    bool AllColumnsWithin(const Vec3& at, float radius, Visit&& visit) const;

    int _chunksX, _chunksY, _chunksZ;
    int _squaresX, _squaresZ;
    std::vector<ChunkState> _chunks;
    std::vector<SquareState> _squares;
    std::vector<float> _toBody;    ///< per column of chunks

    std::optional<Vec3> _camera, _plannedCamera;
    std::vector<Vec3> _bodies, _plannedBodies;
    bool _planned = false, _everything = false, _everythingDrawn = false;
    int _wanted = 0, _done = 0;

    std::vector<StreamTask> _pending;
    size_t _next = 0;
    bool _orderDue = true;
};

}
