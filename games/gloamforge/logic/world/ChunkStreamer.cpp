/*
 * Keeps, for each chunk and square, what is wanted, built and stale, and turns the difference into
 * a sorted queue of tasks. Plan sets the wants from the distances to camera and bodies, and hands
 * back what has gone out of reach; Order then lists what is missing, and Peek, Built and Pump work
 * through that list. Call Plan whenever NeedsPlan says so, before pumping: moving the camera or
 * the bodies changes no wants by itself. Edits arrive through Stale and StaleSquare, which only
 * mark things and have the queue sorted again.
 */
#include "games/gloamforge/logic/world/ChunkStreamer.h"

#include <algorithm>
#include <limits>
#include <stdexcept>
#include <tuple>

#include "games/gloamforge/logic/stage/sky/CraftFog.h"
#include "games/gloamforge/logic/world/VoxelMesher.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

// The distance to a camera or body that isn't there: it fails every radius test and sorts last.
constexpr float Never = std::numeric_limits<float>::infinity();
constexpr int Chunk = VoxelMesher::Chunk;

/// From a coordinate to a stretch of cells; 0 within.
float Outside(float at, int first, int cells)
{
    const float low = static_cast<float>(first), high = static_cast<float>(first + cells);
    return at < low ? low - at : at > high ? at - high : 0.0f;
}

/// On the ground, to a square of cells.
float FlatDistance(const Vec3& at, int x, int z, int cells)
{
    const float dx = Outside(at.x, x, cells), dz = Outside(at.z, z, cells);
    return std::sqrt(dx * dx + dz * dz);
}

bool Moved(const Vec3& from, const Vec3& to)
{
    return glm::distance(from, to) >= ChunkStreamer::ReplanStep;
}

/// Urgent before seen before the rest, then the nearest. No two tasks are equal, so every device works in the same order.
auto TaskOrder(const StreamTask& task)
{
    return std::tuple(task.Urgent ? 0 : task.StaleNear ? 1 : 2, task.Distance, task.Square, task.Index);
}

}

ChunkStreamer ChunkStreamer::For(const VoxelGrid& grid)
{
    const Int3 chunks = VoxelMesher::Chunks(grid);
    return {chunks.x, chunks.y, chunks.z};
}

// Squares are rounded up, so an odd last column still belongs to one: 5 chunks across give 3
// squares.
ChunkStreamer::ChunkStreamer(int chunksX, int chunksY, int chunksZ)
    : _chunksX(chunksX), _chunksY(chunksY), _chunksZ(chunksZ), _squaresX((chunksX + 1) / SquareColumns),
      _squaresZ((chunksZ + 1) / SquareColumns)
{
    if (chunksX < 1 || chunksY < 1 || chunksZ < 1)
        throw std::out_of_range("chunksX");
    _chunks.resize(static_cast<size_t>(ColumnCount()) * chunksY);
    _squares.resize(static_cast<size_t>(_squaresX) * _squaresZ);
    _toBody.resize(ColumnCount(), Never);
}

void ChunkStreamer::WantEverything(bool drawn)
{
    _everything = true;
    _everythingDrawn = drawn;
    // Without this, a camera and bodies that stand still would never bring about the new plan.
    _planned = false;
}

// Compares with the positions of the last plan, not of the last frame, so small steps add up until
// they reach ReplanStep. Bodies are matched by their place in the list, so swapping two distant
// ones also asks for a plan.
bool ChunkStreamer::NeedsPlan() const
{
    if (!_planned || _camera.has_value() != _plannedCamera.has_value() || _bodies.size() != _plannedBodies.size() ||
        (_camera && Moved(*_plannedCamera, *_camera)))
        return true;
    return !std::equal(_bodies.begin(), _bodies.end(), _plannedBodies.begin(),
                       [](const Vec3& now, const Vec3& then) { return !Moved(then, now); });
}

StreamNeed ChunkStreamer::WantedOf(const ChunkState& chunk, float toCamera, float toBody) const
{
    if (_everything)
        return _everythingDrawn ? StreamNeed::Both : StreamNeed::Collider;
    const bool render = toCamera <= (Any(chunk.Built & StreamNeed::Render) ? DrawKeep : DrawRadius);
    // With a body 40 m away, a collider that stands is kept, but a missing one isn't begun until
    // the body is within 32 m.
    const bool collider = toBody <= (Any(chunk.Built & StreamNeed::Collider) ? ColliderKeep : ColliderRadius);
    return (render ? StreamNeed::Render : StreamNeed::None) | (collider ? StreamNeed::Collider : StreamNeed::None);
}

bool ChunkStreamer::WantsSquare(const SquareState& square) const
{
    return square.Used && (_everything ? _everythingDrawn : square.ToCamera <= (square.Built ? DrawKeep : DrawRadius));
}

void ChunkStreamer::Plan(std::vector<StreamTask>& released)
{
    _planned = true;
    _plannedCamera = _camera;
    _plannedBodies = _bodies;
    _wanted = _done = 0;
    for (int column = 0; column < ColumnCount(); ++column)
    {
        const int x = column % _chunksX * Chunk, z = column / _chunksX * Chunk;
        const float toCamera = _camera ? FlatDistance(*_camera, x, z, Chunk) : Never;
        float& toBody = _toBody[column];
        toBody = Never;
        for (const Vec3& body : _bodies)
            toBody = std::min(toBody, FlatDistance(body, x, z, Chunk));
        for (int index = column * _chunksY; index < (column + 1) * _chunksY; ++index)
        {
            ChunkState& chunk = _chunks[index];
            chunk.Wanted = WantedOf(chunk, toCamera, toBody);
            // Dropped parts lose their stale mark as well, so Stale stays within Built. This must
            // come before the counting below, which reads Built.
            if (const StreamNeed dropped = Without(chunk.Built, chunk.Wanted); Any(dropped))
            {
                chunk.Built = Without(chunk.Built, dropped);
                chunk.Stale = Without(chunk.Stale, dropped);
                released.push_back({false, index, dropped});
            }
            _wanted += Any(chunk.Wanted);
            // A stale chunk still counts as done, since IsDone asks only whether it is built. An
            // edit therefore doesn't turn IsComplete false again.
            _done += chunk.IsDone();
        }
    }
    for (int index = 0; index < SquareCount(); ++index)
    {
        SquareState& square = _squares[index];
        const Int2 at = SquareOf(index) * SquareCells;
        square.ToCamera = _camera ? FlatDistance(*_camera, at.x, at.y, SquareCells) : Never;
        square.Wanted = WantsSquare(square);
        if (!square.Wanted && square.Built)
        {
            square.Built = square.Stale = false;
            released.push_back({true, index, StreamNeed::Render});
        }
        _wanted += square.Wanted;
        _done += square.Wanted && square.Built;
    }
    _orderDue = true;
}

float ChunkStreamer::ToChunk(const Vec3& point, int chunk) const
{
    const Int3 at = ChunkOf(chunk) * Chunk;
    const Vec3 away(Outside(point.x, at.x, Chunk), Outside(point.y, at.y, Chunk), Outside(point.z, at.z, Chunk));
    return glm::length(away);
}

StreamTask ChunkStreamer::TaskFor(int index) const
{
    const ChunkState& chunk = _chunks[index];
    StreamTask task{false, index, chunk.Missing()};
    const bool collider = Any(task.Need & StreamNeed::Collider);
    task.Distance = Any(task.Need & StreamNeed::Render) && _camera ? ToChunk(*_camera, index) : Never;
    for (const Vec3& body : _bodies)
        if (collider)
            task.Distance = std::min(task.Distance, ToChunk(body, index));
    // Takes the ground distance stored by the last plan, so the chunks of a column become urgent
    // together, whatever their height. Distance above is measured in three dimensions from the
    // present positions, and so puts the chunks nearest in height first.
    task.Urgent = collider && _toBody[index / _chunksY] <= CoreRadius;
    task.StaleNear = !task.Urgent && task.Distance <= StaleReach && Any(chunk.Built & chunk.Stale);
    return task;
}

void ChunkStreamer::Order()
{
    _orderDue = false;
    _pending.clear();
    _next = 0;
    for (int index = 0; index < ChunkCount(); ++index)
        if (Any(_chunks[index].Missing()))
            _pending.push_back(TaskFor(index));
    for (int index = 0; index < SquareCount(); ++index)
        if (const SquareState& square = _squares[index]; square.NeedsWork())
            _pending.push_back(
                {true, index, StreamNeed::Render, false, square.Built && square.ToCamera <= StaleReach, square.ToCamera});
    std::sort(_pending.begin(), _pending.end(),
              [](const StreamTask& a, const StreamTask& b) { return TaskOrder(a) < TaskOrder(b); });
}

// Leaves the task at the front, so asking twice gives the same one until Built is told. Entries
// that were finished in the meantime are skipped, and one that was half finished, say with its
// collider built but not its mesh, is cut down to the rest.
std::optional<StreamTask> ChunkStreamer::Peek()
{
    if (_orderDue)
        Order();
    for (; _next < _pending.size(); ++_next)
    {
        StreamTask& task = _pending[_next];
        if (!task.Square)
            task.Need = task.Need & _chunks[task.Index].Missing();
        if (task.Square ? _squares[task.Index].NeedsWork() : Any(task.Need))
            return task;
    }
    return std::nullopt;
}

void ChunkStreamer::Built(const StreamTask& task)
{
    if (task.Square)
    {
        SquareState& square = _squares[task.Index];
        // Must run before Built is set: only a first build raises the count, not a rebuild.
        _done += square.Wanted && !square.Built;
        square.Built = true;
        square.Stale = false;
    }
    else
        Built(task.Index, task.Need);
    if (_next < _pending.size() && _pending[_next].Index == task.Index && _pending[_next].Square == task.Square)
        ++_next;
}

void ChunkStreamer::Built(int index, StreamNeed need)
{
    ChunkState& chunk = _chunks[index];
    const bool was = chunk.IsDone();
    chunk.Built = chunk.Built | need;
    chunk.Stale = Without(chunk.Stale, need);
    _done += !was && chunk.IsDone();
}

int ChunkStreamer::Pump(const Build& build, const std::function<double()>& elapsedMs, double budgetMs)
{
    int done = 0, staleNear = 0;
    while (const std::optional<StreamTask> task = Peek())
    {
        // With no budget left, 2 urgent tasks, 8 rebuilds nearby and 5 others, this builds the 2
        // and then 6 rebuilds, and stops at the seventh. Stopping there passes over nothing
        // urgent, because urgent tasks are sorted to the front. If only the 5 others were waiting,
        // one would be built.
        const bool mayWait = !task->Urgent && (task->StaleNear ? staleNear >= StaleNearPerFrame : done >= 1);
        if (mayWait && elapsedMs() >= budgetMs)
            break;
        build(*task);
        Built(*task);
        staleNear += task->StaleNear;
        ++done;
    }
    return done;
}

void ChunkStreamer::Stale(const Int3& at, bool geometry)
{
    // Positions off the island are ignored, so a caller may name the neighbours of a border chunk
    // without checking.
    if (at.x < 0 || at.y < 0 || at.z < 0 || at.x >= _chunksX || at.y >= _chunksY || at.z >= _chunksZ)
        return;
    ChunkState& chunk = _chunks[ChunkIndex(at)];
    // Only what is built can go stale; the rest is either missing already or not wanted.
    const StreamNeed stale = chunk.Built & (geometry ? StreamNeed::Both : StreamNeed::Render);
    if (!Any(Without(stale, chunk.Stale)))
        return;
    chunk.Stale = chunk.Stale | stale;
    _orderDue = true;
}

void ChunkStreamer::StaleSquare(int index)
{
    if (index < 0 || index >= SquareCount() || !_squares[index].Built || _squares[index].Stale)
        return;
    _squares[index].Stale = true;
    _orderDue = true;
}

void ChunkStreamer::SetSquareUsed(int index, bool used)
{
    if (index < 0 || index >= SquareCount() || _squares[index].Used == used)
        return;
    SquareState& square = _squares[index];
    square.Used = used;
    // One that is no longer used goes with the next plan.
    if (!used || !_planned || square.Wanted || !(_everything ? _everythingDrawn : square.ToCamera <= DrawRadius))
        return;
    // The square joins at once instead of waiting for the next plan, so the counts that Plan would
    // set are adjusted by hand.
    square.Wanted = true;
    ++_wanted;
    _done += square.Built;
    _orderDue = true;
}

/// Visits the columns of chunks that come this close on the ground, until one fails.
template <typename Visit>
bool ChunkStreamer::AllColumnsWithin(const Vec3& at, float radius, Visit&& visit) const
{
    // Clamping moves a point off the island to its border columns, which the distance test then
    // rejects if they are too far. With no column visited the answer is true, so GroundReady also
    // holds far outside the land.
    const auto chunk = [](float v, int count) { return std::clamp(Cell::Of({v / Chunk, 0.0f, 0.0f}).X, 0, count - 1); };
    for (int cz = chunk(at.z - radius, _chunksZ); cz <= chunk(at.z + radius, _chunksZ); ++cz)
        for (int cx = chunk(at.x - radius, _chunksX); cx <= chunk(at.x + radius, _chunksX); ++cx)
            if (FlatDistance(at, cx * Chunk, cz * Chunk, Chunk) <= radius && !visit(cx + cz * _chunksX))
                return false;
    return true;
}

bool ChunkStreamer::GroundReady(const Vec3& feet) const
{
    // The whole column must have colliders, not just the chunk at the feet. A stale collider still
    // counts.
    return AllColumnsWithin(feet, GroundRadius, [this](int column) {
        const auto first = _chunks.begin() + column * _chunksY;
        return std::all_of(first, first + _chunksY,
                           [](const ChunkState& chunk) { return Any(chunk.Built & StreamNeed::Collider); });
    });
}

std::vector<StreamTask> ChunkStreamer::StaleWork() const
{
    // Comes in index order, not by urgency, and holds chunks only; Urgent, StaleNear and Distance
    // keep their defaults.
    std::vector<StreamTask> work;
    for (int index = 0; index < ChunkCount(); ++index)
        if (const ChunkState& chunk = _chunks[index]; Any(chunk.Stale & chunk.Built & chunk.Wanted))
            work.push_back({false, index, chunk.Stale & chunk.Built & chunk.Wanted});
    return work;
}

}
