#include "games/gloamforge/logic/generation/Geodes.h"

#include <optional>

#include "games/gloamforge/logic/generation/DeepLayer.h"
#include "games/gloamforge/logic/generation/Near.h"
#include "games/gloamforge/logic/generation/OrderedBits.h"
#include "games/gloamforge/logic/world/CellMap.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr uint64_t GeodeStream = 0x3956C25BF348B538;
constexpr int GeodesLeast = 75, GeodesMost = 150;
constexpr int GeodeRadiusLeast = 12, GeodeRadiusMost = 16;    ///< quarter cells
constexpr int GeodeTries = 900, GeodeEnough = 30;             ///< After enough tries a good place ends the search.
constexpr int GeodeGoodAir = 20, GeodeMostAir = 35;           ///< per cent of the ball that may be cave already
constexpr int GeodeBeaconGap4 = 48;                           ///< quarter cells between the ball and the beacon's column
constexpr int GeodeLookMost = 6000;
constexpr int CrackMost = 12;
constexpr int GeodeCrystalsLeast = 2, GeodeCrystalsMost = 3;

/// A ball on the grid. Distances are compared as 16 times their square, so quarter cells stay whole.
struct GeodeBall
{
    Cell At;
    int R4 = 0;    ///< radius in quarter cells

    int D16(const Cell& c) const { return 16 * SquaredDistance(At, c); }
    int Outer() const { return R4 * R4; }
    int Lining() const { return (R4 - 4) * (R4 - 4); }
    int Hollow() const { return (R4 - 8) * (R4 - 8); }
    int Around() const { return (R4 + 4) * (R4 + 4); }
    int Span() const { return (R4 + 7) / 4; }

    /// Every cell of the cube that holds the ball and a margin, bottom first.
    template <typename Visit>
    void EachCell(Visit&& visit) const
    {
        EachCell(Span(), visit);
    }
    template <typename Visit>
    void EachCell(int span, Visit&& visit) const
    {
        for (int y = At.Y - span; y <= At.Y + span; ++y)
            for (int z = At.Z - span; z <= At.Z + span; ++z)
                for (int x = At.X - span; x <= At.X + span; ++x)
                    visit(Cell{x, y, z});
    }
};

/// The cave cells that a geode may open into, in the order y, z, x.
class GeodeCaves
{
public:
    GeodeCaves(const Site& site, const CellSet& keep, const AirPieces& air)
        : _site(site), _keep(keep), _air(air), _along(std::max(0, site.Spec.SizeZ - 2 * Rim)),
          _bits(std::max(0, site.Spec.SizeY - Lowest) * _along, site.Spec.SizeX)
    {
        for (int y = Lowest; y < site.Spec.SizeY; ++y)
            for (int z = Rim; z < site.Spec.SizeZ - Rim; ++z)
                for (int x = Rim; x < site.Spec.SizeX - Rim; ++x)
                    if (IsCave({x, y, z}))
                        _bits.Put(Line(y, z), x - Rim);
        _bits.Build();
    }

    int Count() const { return _bits.Count(); }
    Cell At(int k) const
    {
        const OrderedBits::Place place = _bits.Find(k);
        return {place.Bit + Rim, place.Line / _along + Lowest, place.Line % _along + Rim};
    }
    /// After something changed between two corners.
    void Refresh(const Cell& lo, const Cell& hi)
    {
        for (int y = std::max(Lowest, lo.Y - 1); y <= std::min(_site.Spec.SizeY - 1, hi.Y + 1); ++y)
            for (int z = std::max(Rim, lo.Z - 1); z <= std::min(_site.Spec.SizeZ - Rim - 1, hi.Z + 1); ++z)
                for (int x = std::max(Rim, lo.X - 1); x <= std::min(_site.Spec.SizeX - Rim - 1, hi.X + 1); ++x)
                    _bits.Set(Line(y, z), x - Rim, IsCave({x, y, z}));
    }

private:
    static constexpr int Lowest = 3, Rim = 2;

    int Line(int y, int z) const { return (y - Lowest) * _along + z - Rim; }
    bool IsCave(const Cell& c) const
    {
        return c.Y < _site.HeightAt(c.X, c.Z) - 4 && _air.Worth(c) > 0 && !_keep.Has(_site.Grid.Index(c));
    }

    const Site& _site;
    const CellSet& _keep;
    const AirPieces& _air;
    int _along;
    OrderedBits _bits;
};

/// A walk outward through cells, which remembers the way back.
class GeodeSearch
{
public:
    struct Node
    {
        Cell At;
        int Parent, Depth;
    };

    void Begin()
    {
        _seen.Clear();
        _nodes.clear();
    }
    void Push(const VoxelGrid& grid, const Cell& c, int parent, int depth)
    {
        _seen.Set(grid.Index(c), 0);
        _nodes.push_back({c, parent, depth});
    }
    bool Seen(const VoxelGrid& grid, const Cell& c) const { return _seen.Has(grid.Index(c)); }
    int Count() const { return static_cast<int>(_nodes.size()); }
    Node operator[](int i) const { return _nodes[i]; }

private:
    CellMap _seen;
    std::vector<Node> _nodes;
};

class GeodeDigger
{
public:
    GeodeDigger(Site& site, AirPieces& air, CellSet& keep)
        : _site(site), _grid(site.Grid), _air(air), _keep(keep), _rng(site.Stream(GeodeStream))
    {
    }

    void Run();

private:
    /// A place for a geode: its ball, and the crack that joins it to a cave when it doesn't open by itself.
    struct Place
    {
        GeodeBall Ball;
        std::vector<Cell> Crack;
        int Score = 0;
    };

    std::optional<Place> FindPlace(const GeodeCaves& caves);
    std::optional<int> AirShare(const GeodeBall& ball) const;
    bool GeodeScore(Place& place);
    void PushHollow(const GeodeBall& ball);
    bool GeodeOpens(const GeodeBall& ball);
    bool GeodeCrack(const GeodeBall& ball, std::vector<Cell>& crack);
    void DigGeode(const Place& place);
    void ShellInOnePiece(const GeodeBall& ball);
    void MoveCrystals(const GeodeBall& ball);
    Block GroundAt(const Cell& c) const;

    Site& _site;
    VoxelGrid& _grid;
    AirPieces& _air;
    CellSet& _keep;
    SimRandom _rng;
    GeodeSearch _flood;
    std::vector<GeodeBall> _dug;
};

void GeodeDigger::Run()
{
    const int turns = _rng.Range(GeodesLeast, GeodesMost + 1);
    _air.Find(_site);
    GeodeCaves caves(_site, _keep, _air);
    for (int turn = 0; turn < turns && caves.Count() > 0; ++turn)
    {
        const std::optional<Place> place = FindPlace(caves);
        if (!place)
            continue;
        DigGeode(*place);
        const int span = place->Ball.Span();
        Cell lo = place->Ball.At.Offset(-span, -span, -span), hi = place->Ball.At.Offset(span, span, span);
        for (const Cell& c : place->Crack)
        {
            lo = {std::min(lo.X, c.X - 1), std::min(lo.Y, c.Y - 1), std::min(lo.Z, c.Z - 1)};
            hi = {std::max(hi.X, c.X + 1), std::max(hi.Y, c.Y + 1), std::max(hi.Z, c.Z + 1)};
        }
        caves.Refresh(lo, hi);
    }
}

std::optional<GeodeDigger::Place> GeodeDigger::FindPlace(const GeodeCaves& caves)
{
    std::optional<Place> best;
    for (int tries = 0; tries < GeodeTries && !(tries >= GeodeEnough && best && best->Score >= 10000 - GeodeGoodAir); ++tries)
    {
        const Cell cave = caves.At(_rng.Range(0, caves.Count()));
        Place place;
        place.Ball.R4 = _rng.Range(GeodeRadiusLeast, GeodeRadiusMost + 1);
        const int off = (place.Ball.R4 - 4) / 4;
        const int dx = _rng.Range(-off, off + 1);
        const int dy = _rng.Range(-off, off + 1);
        const int dz = _rng.Range(-off, off + 1);
        place.Ball.At = cave.Offset(-dx, -dy, -dz);
        if (place.Ball.D16(cave) <= place.Ball.Lining() && GeodeScore(place) && (!best || place.Score > best->Score))
            best = std::move(place);
    }
    return best;
}

/// How much of the ball is air already, in per cent, or none where it can't be.
std::optional<int> GeodeDigger::AirShare(const GeodeBall& ball) const
{
    const StageSpec& s = _site.Spec;
    const int reach = ball.R4 + GeodeBeaconGap4;
    if (16 * _site.SquaredFromCenter(ball.At.X, ball.At.Z) < reach * reach)
        return std::nullopt;
    int body = 0, air = 0;
    const int span = ball.Span(), around = ball.Around(), outer = ball.Outer(), hollow = ball.Hollow();
    for (int y = ball.At.Y - span; y <= ball.At.Y + span; ++y)
        for (int z = ball.At.Z - span; z <= ball.At.Z + span; ++z)
            for (int x = ball.At.X - span; x <= ball.At.X + span; ++x)
            {
                const int distance = ball.D16({x, y, z});
                if (distance > around)
                    continue;
                const bool inside = distance <= outer;
                if (x < 2 || z < 2 || x >= s.SizeX - 2 || z >= s.SizeZ - 2 || y < 0 || y >= s.SizeY - 1 || (y == 0 && inside) ||
                    _keep.Has(_grid.Index(x, y, z)))
                    return std::nullopt;
                const Block b = _grid.Get(x, y, z);
                body += inside;
                if (b == Block::Air)
                {
                    if (y >= _site.HeightAt(x, z) - 1)
                        return std::nullopt;
                    air += inside;
                }
                else if (!IsRock(b) &&
                         !(inside ? IsOre(b) && b != Block::CrystalOre && distance > hollow : IsOre(b) || b == Block::Bedrock))
                    return std::nullopt;
            }
    const int share = body == 0 ? 100 : air * 100 / body;
    return share > GeodeMostAir ? std::nullopt : std::optional(share);
}

bool GeodeDigger::GeodeScore(Place& place)
{
    const std::optional<int> air = AirShare(place.Ball);
    if (!air)
        return false;
    if (GeodeOpens(place.Ball))
    {
        place.Score = 10000 - *air;
        return true;
    }
    if (!GeodeCrack(place.Ball, place.Crack))
        return false;
    place.Score = 5000 - *air - 100 * static_cast<int>(place.Crack.size());
    return true;
}

void GeodeDigger::PushHollow(const GeodeBall& ball)
{
    _flood.Begin();
    ball.EachCell((ball.R4 - 5) / 4, [&](const Cell& c) {
        if (_grid.In(c) && ball.D16(c) <= ball.Hollow())
            _flood.Push(_grid, c, -1, 0);
    });
}

/// Whether the hollow already touches, through air, a cave that players can reach.
bool GeodeDigger::GeodeOpens(const GeodeBall& ball)
{
    PushHollow(ball);
    for (int next = 0; next < _flood.Count() && next < GeodeLookMost; ++next)
    {
        const Cell at = _flood[next].At;
        for (const Cell& side : Sides6)
        {
            const Cell to = at + side;
            if (!_grid.In(to) || _flood.Seen(_grid, to))
                continue;
            const Block b = _grid.Get(to);
            if (b == Block::Air && ball.D16(to) > ball.Outer() && _air.Worth(to) > 0)
                return true;
            if (b == Block::Air || (IsRock(b) && ball.D16(to) <= ball.Hollow()))
                _flood.Push(_grid, to, next, 0);
        }
    }
    return false;
}

/// The shortest way through rock from the hollow to such a cave.
bool GeodeDigger::GeodeCrack(const GeodeBall& ball, std::vector<Cell>& crack)
{
    const StageSpec& s = _site.Spec;
    crack.clear();
    PushHollow(ball);
    for (int next = 0; next < _flood.Count(); ++next)
    {
        const GeodeSearch::Node from = _flood[next];
        for (const Cell& side : Sides6)
        {
            const Cell to = from.At + side;
            if (!_grid.In(to) || _flood.Seen(_grid, to))
                continue;
            const Block b = _grid.Get(to);
            const bool outside = ball.D16(to) > ball.Outer();
            if (b == Block::Air && outside && _air.Worth(to) > 0)
            {
                for (GeodeSearch::Node node = from; node.Depth > 0; node = _flood[node.Parent])
                    crack.push_back(node.At);
                std::reverse(crack.begin(), crack.end());
                return true;
            }
            if (from.Depth >= CrackMost)
                continue;
            const bool diggable = IsRock(b) && !_keep.Has(_grid.Index(to)) && to.Y >= 1 && to.X >= 2 && to.X < s.SizeX - 2 &&
                                  to.Z >= 2 && to.Z < s.SizeZ - 2;
            if (diggable || (b == Block::Air && !outside))
                _flood.Push(_grid, to, next, from.Depth + 1);
        }
    }
    return false;
}

void GeodeDigger::DigGeode(const Place& place)
{
    const GeodeBall& ball = place.Ball;
    ball.EachCell([&](const Cell& c) {
        const int distance = ball.D16(c);
        if (_grid.In(c) && distance <= ball.Outer() && IsRock(_grid.Get(c)))
            _grid.SetQuiet(c, distance <= ball.Hollow()   ? Block::Air
                              : distance <= ball.Lining() ? Block::Amethyst
                                                          : Block::Calcite);
    });
    ShellInOnePiece(ball);
    for (const Cell& c : place.Crack)
        _grid.SetQuiet(c, Block::Air);
    MoveCrystals(ball);
    _dug.push_back(ball);

    ball.EachCell([&](const Cell& c) {
        if (_grid.In(c) && ball.D16(c) <= ball.Around())
            _keep.Add(_grid.Index(c));
    });
    for (const Cell& c : place.Crack)
        KeepBox(_grid, _keep, c, c, 1);
}

/// Turns bits of shell that ores or caves cut off back into rock.
void GeodeDigger::ShellInOnePiece(const GeodeBall& ball)
{
    std::vector<Cell> shell;
    ball.EachCell([&](const Cell& c) {
        const Block b = _grid.Get(c);
        if (_grid.In(c) && ball.D16(c) <= ball.Outer() && (b == Block::Amethyst || b == Block::Calcite))
            shell.push_back(c);
    });
    CellMap at;
    for (int i = 0; i < static_cast<int>(shell.size()); ++i)
        at.Set(_grid.Index(shell[i]), i);

    std::vector<int> piece(shell.size(), -1), queue;
    int pieces = 0, best = 0;
    size_t bestSize = 0;
    for (int start = 0; start < static_cast<int>(shell.size()); ++start)
    {
        if (piece[start] >= 0)
            continue;
        queue.assign(1, start);
        piece[start] = pieces;
        for (size_t next = 0; next < queue.size(); ++next)
        {
            const Cell c = shell[queue[next]];
            for (int near = 0; near < 27; ++near)
            {
                const Cell to = c.Offset(near % 3 - 1, near / 9 - 1, near / 3 % 3 - 1);
                const int* i = _grid.In(to) ? at.Find(_grid.Index(to)) : nullptr;
                if (!i || piece[*i] >= 0)
                    continue;
                piece[*i] = pieces;
                queue.push_back(*i);
            }
        }
        if (queue.size() > bestSize)
        {
            bestSize = queue.size();
            best = pieces;
        }
        ++pieces;
    }
    for (size_t i = 0; i < shell.size(); ++i)
        if (piece[i] != best)
            _grid.SetQuiet(shell[i], shell[i].Y < DeepslateBelow ? Block::Deepslate : Block::Stone);
}

/// The island keeps its number of crystals: the nearest ones move into the lining.
void GeodeDigger::MoveCrystals(const GeodeBall& ball)
{
    std::vector<Cell>& crystals = _site.World.Crystals;
    std::vector<Cell> spots, chosen;
    ball.EachCell([&](const Cell& c) {
        if (_grid.In(c) && _grid.Get(c) == Block::Amethyst && std::any_of(Sides6.begin(), Sides6.end(), [&](const Cell& side) {
                return ball.D16(c + side) <= ball.Outer() && _grid.Get(c + side) == Block::Air;
            }))
            spots.push_back(c);
    });
    const size_t wanted = _rng.Range(GeodeCrystalsLeast, GeodeCrystalsMost + 1);
    for (int tries = 0; tries < 80 && chosen.size() < wanted && !spots.empty(); ++tries)
    {
        const Cell spot = spots[_rng.Range(0, static_cast<int>(spots.size()))];
        const auto tooNear = [&](const Cell& c) { return SquaredDistance(c, spot) < 4; };
        if (std::none_of(chosen.begin(), chosen.end(), tooNear) && std::none_of(crystals.begin(), crystals.end(), tooNear))
            chosen.push_back(spot);
    }
    for (const Cell& spot : chosen)
    {
        Cell* nearest = nullptr;
        for (Cell& crystal : crystals)
        {
            const int distance = ball.D16(crystal);
            if (distance > ball.Outer() && (!nearest || distance < ball.D16(*nearest)) &&
                std::none_of(_dug.begin(), _dug.end(),
                             [&](const GeodeBall& earlier) { return earlier.D16(crystal) <= earlier.Outer(); }))
                nearest = &crystal;
        }
        if (!nearest)
            return;
        _grid.SetQuiet(*nearest, GroundAt(*nearest));
        _grid.SetQuiet(spot, Block::CrystalOre);
        _keep.Add(_grid.Index(*nearest));
        *nearest = spot;
    }
}

Block GeodeDigger::GroundAt(const Cell& c) const
{
    const int h = _site.HeightAt(c.X, c.Z);
    if (c.Y >= h - 1)
        return Block::Grass;
    if (c.Y >= h - 3)
        return Block::Dirt;
    return c.Y < DeepslateBelow ? Block::Deepslate : Block::Stone;
}

}

void PlaceGeodes(Site& site, AirPieces& air, CellSet& keep)
{
    GeodeDigger(site, air, keep).Run();
}

}
