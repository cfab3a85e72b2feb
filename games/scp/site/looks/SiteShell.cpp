/*
 * Builds the unmoving parts of a site piece by piece and switches its cells on and off as the
 * camera moves. The constructor fills `_pending`, builds the first pieces at once and leaves the
 * rest to `BuildPending`, which has to run each frame until `CellsBuilt`. Meshes of cells hang
 * under roots made on demand by `CellRoot`, and `Cull` toggles those roots by distance and, in
 * facilities, by sight. A stairwell has no cell roots, so its meshes hang under the site and are
 * not culled.
 */
#include "games/scp/site/looks/SiteShell.h"

#include <algorithm>
#include <numeric>

#include <fmt/format.h>

#include "engine/world/World.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;
using namespace Platform;

SiteShell::SiteShell(Object& site, const SiteMap& map, bool spread) : _site(site), _builder(map)
{
    _lit = ZuvoMaterials::NewLitTextured(SiteAtlas::Texture(), 0.08f);
    if (IsFacility())
        _lit->BaseColor = SiteLooks::Tint(Look(), map.Spec.ZoneVisit);
    _glowing = ZuvoMaterials::NewUnlitTextured(SiteAtlas::Texture());

    if (map.Stairwell())
    {
        Show(_site, _builder.StairTop());
        for (int flight = 0; flight < map.Stairs->Flights; flight += CellBuilder::FlightsAtOnce)
            _pending.push_back(flight);
        // `CellsBuilt` is tested first, as it guards the index into `_pending`. When spread, this
        // builds the pieces that start at flight 0 and at `FlightsAtOnce`; otherwise it builds
        // them all.
        while (!CellsBuilt() && (!spread || _pending[_nextPending] < 2 * CellBuilder::FlightsAtOnce))
            BuildNext();
        return;
    }

    _roots.resize(map.Cells.size());
    _pending.resize(map.Cells.size());
    std::iota(_pending.begin(), _pending.end(), 0);
    const Vec3 start = map.Spawns.empty() ? map.AnomalyStart : map.Spawns.front();
    // Nearest cells come first, so the loop below can stop at the first cell beyond `FirstView`,
    // and later frames go on outwards from the start.
    std::ranges::sort(_pending, {}, [&](int cell) { return CellDistance2(cell, start); });
    while (!CellsBuilt() && (!spread || CellDistance2(_pending[_nextPending], start) < FirstView * FirstView))
        BuildNext();
    if (map.HasPocket)
        Show(_site, _builder.PocketDimension());
}

// Squared and flat: height is ignored, so compare it with squared distances.
float SiteShell::CellDistance2(int cell, const Vec3& at) const
{
    const Vec3 way = Map().Cells[static_cast<size_t>(cell)].Center() - at;
    return way.x * way.x + way.z * way.z;
}

// Takes one piece off the queue, so callers check `CellsBuilt` before. A cell without a mesh gets
// no root here.
void SiteShell::BuildNext()
{
    const int next = _pending[_nextPending++];
    if (Map().Stairwell())
        Show(_site, _builder.Stairs(next, std::min(next + CellBuilder::FlightsAtOnce, Map().Stairs->Flights)));
    else if (auto mesh = _builder.Cell(Map().Cells[static_cast<size_t>(next)]))
        Show(CellRoot(next), std::move(mesh));
}

void SiteShell::BuildPending()
{
    // The clock is read between pieces, not within one, so a slow piece can run past the budget.
    for (const double began = Clock::Real(); !CellsBuilt() && Clock::Real() - began < BuildBudget;)
        BuildNext();
}

Object& SiteShell::CellRoot(int cell)
{
    if (cell < 0 || cell >= std::ssize(_roots))
        return _site;
    Object*& root = _roots[static_cast<size_t>(cell)];
    if (!root)
    {
        const SiteCell& place = Map().Cells[static_cast<size_t>(cell)];
        root = &_site.AddChild(fmt::format("Cell {},{}", place.X, place.Z));
        // `Cull` touches a root only when its state changes, so a root made late must take over
        // the present state, or a far cell would not be switched off.
        root->SetActive(Near(cell));
    }
    return *root;
}

// Far cells

bool SiteShell::Near(int cell) const
{
    // Cells out of range, and all cells before the first `Cull`, count as near. So do those that
    // `ShowAround` has switched on.
    return cell < 0 || cell >= std::ssize(_near) || _near[static_cast<size_t>(cell)] ||
           std::ranges::find(_shown, cell) != _shown.end();
}

/// Sight is straight: from cell to cell it never turns back. So whatever can be seen lies on a way through linked cells that goes
/// only two ways, such as north and east.
std::vector<bool> SiteShell::SeenFrom(const SiteMap& map, int cell)
{
    std::vector<bool> seen(map.Cells.size());
    std::vector<int> open;
    for (const Links northSouth : {Links::North, Links::South})
        for (const Links eastWest : {Links::East, Links::West})
        {
            // Each pair of directions needs its own marks: a cell already reached by north and
            // east must still be passed through by north and west. A way north, east and north
            // again is followed, but one north, east and south is not.
            std::vector<bool> reached(map.Cells.size());
            for (open = {cell}; !open.empty();)
            {
                const SiteCell& from = map.Cells[static_cast<size_t>(open.back())];
                open.pop_back();
                reached[static_cast<size_t>(from.Index)] = seen[static_cast<size_t>(from.Index)] = true;
                for (const Links side : {northSouth, eastWest})
                    if (const SiteCell* next =
                            Has(from.Links, side) ? map.Cell(from.X + StepX(side), from.Z + StepZ(side)) : nullptr;
                        next && !reached[static_cast<size_t>(next->Index)])
                        open.push_back(next->Index);
            }
        }
    return seen;
}

/// A cell goes on and off at two distances, so that nobody can make it flicker by stepping to and fro.
void SiteShell::Cull(const Camera& camera)
{
    if (_roots.empty())
        return;
    _near.resize(_roots.size(), true);
    const float slope = std::tan(camera.FieldOfView / 2 * DegToRad), aspect = camera.CurrentAspect();
    // The distance from the eye to a far corner of the view, plus a margin. With a field of view
    // of 90 degrees, aspect 1 and `Far` 100, it is 100 * sqrt(3) + 13, about 186.
    const float corner = camera.Far * std::sqrt(slope * slope * (aspect * aspect + 1.0f) + 1.0f) + 13.0f;
    const Vec3 eye = TransformPoint(_site.WorldToLocal(), camera.Owner().Position());

    // Outside facilities this stays null, all cells count as seen, and distance alone decides.
    const SiteCell* here = IsFacility() ? Map().CellAt(eye) : nullptr;
    if (const int from = here ? here->Index : -1; _seen.empty() || from != std::exchange(_seenFrom, from))
        _seen = here ? SeenFrom(Map(), from) : std::vector<bool>(_roots.size(), true);

    for (int cell = 0; cell < std::ssize(_roots); ++cell)
    {
        const float away = std::sqrt(CellDistance2(cell, eye)) - CellRadius;
        const size_t place = static_cast<size_t>(cell);
        // With a corner of 186, a cell comes on below 186 and stays on up to 195. Losing sight of
        // it switches it off at once, whatever the distance.
        const bool near = _seen[place] && (away < corner || (_near[place] && away <= corner + 9.0f));
        if (near == _near[place])
            continue;
        _near[place] = near;
        if (_roots[place])
            _roots[place]->SetActive(near);
    }
}

// `at` is compared with cell centres as it is, so it must be in the site's own space. A former
// call is undone first. Before the first `Cull` there is nothing to do, as `_near` is empty and no
// cell is off.
void SiteShell::ShowAround(const Vec3& at, float radius)
{
    EndShowAround();
    for (int cell = 0; cell < std::ssize(_near); ++cell)
        if (Object* root = _roots[static_cast<size_t>(cell)];
            root && !Near(cell) && CellDistance2(cell, at) <= (radius + CellRadius) * (radius + CellRadius))
        {
            root->SetActive(true);
            _shown.push_back(cell);
        }
}

void SiteShell::EndShowAround()
{
    // The list must be emptied before the loop, because `Near` also looks into `_shown` and would
    // keep them all on. Cells that `Cull` has found near in the meantime stay on.
    for (const int cell : std::exchange(_shown, {}))
        if (!Near(cell))
            _roots[static_cast<size_t>(cell)]->SetActive(false);
}

// Things of the atlas

MeshRenderer& SiteShell::Show(Object& parent, std::shared_ptr<Mesh> mesh) const
{
    Object& thing = parent.AddChild(mesh ? mesh->Name : "Nothing");
    auto& renderer = thing.Add<MeshRenderer>(mesh, _lit);
    renderer.Materials.push_back(_glowing);
    renderer.Casting = ShadowCasting::Off;
    return renderer;
}

// Boxes of the same size and surface share one cached mesh, built around zero. Name and place
// belong to the child object, so changing the mesh itself would change all its boxes.
Object& SiteShell::Box(Object& parent, std::string name, const Vec3& size, SiteSurface surface, const Vec3& at)
{
    auto& mesh = _boxes[{size.x, size.y, size.z, surface}];
    if (!mesh)
    {
        _builder.Faces().Box(Zero, size, surface);
        mesh = _builder.Faces().Take("Box");
    }
    Object& box = Show(parent, mesh).Owner();
    box.Name = std::move(name);
    box.SetLocalPosition(at);
    return box;
}

}
