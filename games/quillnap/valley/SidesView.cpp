/*
 * Keeps the wide land on both sides of the valley drawn around the camera. The constructor makes
 * one instanced model for each kind of prop and landform part, then squares of ground are built
 * near the camera, hold the placements of what stands on them, and go to a pool for reuse once far
 * away. Update releases, builds and then calls Draw, which hands the placements in view or casting
 * a shadow to their kinds and flushes them. Draw uses the heading and half angle left by SetView,
 * so SetView belongs before Update in a frame.
 */
#include "games/quillnap/valley/SidesView.h"

#include "engine/graphics/Quality.h"
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/valley/ValleyProps.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

// The grid: column 0 lies beside the valley, row 0 at its southern end
constexpr float ChunkSize = 240, CellSize = 60, FirstX = 180, MinZ = -120;
// The last column runs from x 1620 to 1860 and the last row from z 1560 to 1800, so BuildMesh cuts
// the ground there at GroundOuterX and GroundMaxZ.
constexpr int Columns = 7, Rows = 8;
constexpr float GroundOuterX = 1700, GroundMaxZ = 1740;
constexpr float MouthBuildings[] = {300, 545, 790, 1030, 1275, 1520};    // x on both sides

// Side 1, column 2, row 3 gives (1 * 7 + 2) * 8 + 3 = 75. BuildWithin takes indices apart by the
// same layout, so the two must change together.
size_t GridIndex(int side, int column, int row) { return (side * Columns + column) * Rows + row; }

/// The variant of a prop whose colours are those of the tables.
int PlainVariant(PropKind kind)
{
    for (int i = 0; i < 64; ++i)
        if (ArtHash::Of(i, static_cast<int>(kind), 3) % 3 == 1)
            return i;
    return 0;
}

}

// The first prop met of each kind decides the biome its shared model is built with. WarmSwatches
// comes last and builds every square once in each hill form, without keeping any mesh.
SidesView::SidesView(Object& root, EggArtKit& kit, const LanternSpot& lantern)
    : _root(root.AddChild("Sides")), _kit(kit), _sides(ValleyLayout::Current().Sides), _builder(kit), _grid(2 * Columns * Rows)
{
    _builder.Coarse = true;
    for (const Prop& prop : _sides.Props)
    {
        const auto kind = static_cast<size_t>(prop.Kind);
        if (!_props[kind])
        {
            _props[kind] = AddPropKind(prop, HillLook::Light);
            if (ValleyProps::HillKind(prop.Kind))
                _propsInShadow[kind] = AddPropKind(prop, HillLook::Shadow);
        }
        // The lamp's height follows the prop's scale: a brazier of scale 2 has its light 3.2 above
        // its position.
        if (prop.Kind == PropKind::StoneLantern || prop.Kind == PropKind::Brazier)
            lantern(prop.Position + Vec3(0, (prop.Kind == PropKind::Brazier ? 1.6f : 1.33f) * prop.Scale, 0), LampKind::Warm);
        if (prop.Kind == PropKind::Obelisk)
            lantern(prop.Position + Vec3(0, 4.7f * prop.Scale, 0), prop.Position.x < 0 ? LampKind::HillWest : LampKind::HillEast);
    }
    for (const Landform& landform : _sides.Landforms)
        AddPartKind(SidesModels::LookOf(landform.Kind, landform.Band));
    if (!_sides.Ice.empty())
        AddPartKind(SidesModels::PartLook::TarnIce);
    // The lamps of the farmhouses are handed over here at once, while BuildMesh puts up the
    // buildings at the same x when their square is built.
    for (const float off : MouthBuildings)
        for (const float x : {-off, off})
            if (const auto place = SidesModels::MouthAt(x); place.Kind == SidesModels::MouthKind::Farmhouse)
                lantern(SidesModels::MouthLantern(place), LampKind::Warm);
    WarmSwatches();
}

// Returns null when no mesh comes back, and AddItem then leaves such things out. Kinds are held by
// unique_ptr so that the pointers in _props, _parts and the cells stay valid while _kinds grows.
// Without casters Top is 0, which keeps the thing out of the shadow tests in Draw.
SidesView::Kind* SidesView::AddKind(const PaletteMesh& model, const std::string& name, bool shadows, float distance, float maxScale)
{
    const MeshPtr mesh = _kit.MakeMesh(model, name);
    if (!mesh)
        return nullptr;
    const Bounds& bounds = mesh->LocalBounds();
    // The furthest the model goes from its origin along x or z: from −2 to 1 in x and −3 to 2 in z
    // gives 3.
    const float reach = std::max({-bounds.Min.x, bounds.Max.x, -bounds.Min.z, bounds.Max.z});
    auto casters = shadows ? InstanceSet::ShadowsOnly(_kit, mesh, maxScale) : std::nullopt;
    const float top = casters ? std::max(0.0f, bounds.Max.y) : 0;
    _kinds.push_back(std::make_unique<Kind>(Kind{InstanceSet(_kit, mesh, false, maxScale), std::move(casters), distance, reach, top}));
    return _kinds.back().get();
}

SidesView::Kind* SidesView::AddPropKind(const Prop& first, HillLook look)
{
    // Built at the origin with no turn and scale 1, because each placement brings its own
    // position, yaw and scale.
    const Prop prop{first.Kind, first.Biome, Zero, BaseRadius(first.Kind), 0, 1};
    _builder.Clear();
    if (ValleyProps::HillKind(prop.Kind))
        ValleyProps::HillPropInto(_builder, prop, PlainVariant(prop.Kind), look, Zero);
    else
        ValleyProps::PropInto(_builder, prop, PlainVariant(prop.Kind), Zero);
    return AddKind(_builder, "Side " + std::string(NameOf(prop.Kind)) + (look == HillLook::Shadow ? " shadow" : ""), first.Blocks(),
                   first.Blocks() ? DrawDistance : CoverDistance, 1.25f);
}

// Does nothing for a look that already has its kind, so it may be called once per landform. It
// calls itself for the twin, so that both looks are ready when the hill form changes.
void SidesView::AddPartKind(SidesModels::PartLook look)
{
    Kind*& kind = _parts[static_cast<size_t>(look)];
    if (kind)
        return;
    const bool ice = look == SidesModels::PartLook::TarnIce;
    // The largest radius or height among all parts, not just those of this look, and at least 1.
    // Ice has a list of its own.
    float maxScale = 1;
    for (const LandformPart& part : ice ? _sides.Ice : _sides.Parts)
        maxScale = std::max({maxScale, part.Radius, part.Height});
    _builder.Clear();
    SidesModels::Part(_builder, look);
    kind = AddKind(_builder, "Side part " + std::to_string(static_cast<int>(look)), !ice, DrawDistance, maxScale);
    if (const auto twin = SidesModels::HillTwin(look))
        AddPartKind(*twin);
}

/// Paints every colour that squares built later will use, so that the atlas never changes while somebody runs.
void SidesView::WarmSwatches()
{
    // This chunk has no renderer: BuildMesh reads its side, column, row and area, and leaves its
    // result in _builder. The hill colours come from _form, which is why the loop sets it and puts
    // Light back afterwards.
    Chunk chunk{};
    for (const HillForm form : {HillForm::Light, HillForm::Shadow})
    {
        _form = form;
        for (chunk.Side = 0; chunk.Side < 2; ++chunk.Side)
            for (chunk.Column = 0; chunk.Column < Columns; ++chunk.Column)
                for (chunk.Row = 0; chunk.Row < Rows; ++chunk.Row)
                {
                    chunk.Area = AreaOf(chunk.Side, chunk.Column, chunk.Row);
                    BuildMesh(chunk);
                }
    }
    _form = HillForm::Light;
}

GroundArea SidesView::AreaOf(int side, int column, int row)
{
    // Column 1, row 0 covers x 420 to 660 and z −120 to 120 in the east, and x −660 to −420 in the
    // west. Negating also swaps inner and outer, so that MinX stays the smaller one.
    const float inner = FirstX + ChunkSize * column, z = MinZ + ChunkSize * row;
    return side == 0 ? GroundArea{-inner - ChunkSize, z, -inner, z + ChunkSize} : GroundArea{inner, z, inner + ChunkSize, z + ChunkSize};
}

// Each round builds the nearest square that is empty or stale. The rounds end even with an
// unlimited budget, since Build fills the slot and clears Stale.
void SidesView::BuildWithin(float distance, int budget)
{
    for (; budget > 0; --budget)
    {
        int side = 0, column = 0, row = 0;
        // One float step above the limit, so that the strict comparison still takes a square
        // exactly at `distance`. If the value is unchanged after the scan, nothing was left to
        // build.
        float nearest = std::nextafter(distance * distance, std::numeric_limits<float>::max());
        for (int i = 0; i < 2 * Columns * Rows; ++i)
        {
            // Undoes GridIndex: 75 gives side 75 / 56 = 1, column 75 / 8 % 7 = 2 and row 75 % 8 =
            // 3.
            const int s = i / (Columns * Rows), c = i / Rows % Columns, r = i % Rows;
            const auto& slot = _grid[i];
            if (const float off = AreaOf(s, c, r).DistanceSq(_camera); off < nearest && (!slot || slot->Stale))
            {
                nearest = off;
                side = s, column = c, row = r;
            }
        }
        if (nearest > distance * distance)
            return;
        Build(_grid[GridIndex(side, column, row)], side, column, row);
    }
}

void SidesView::Build(std::unique_ptr<Chunk>& slot, int side, int column, int row)
{
    if (!slot && !_pool.empty())
    {
        slot = std::move(_pool.back());
        _pool.pop_back();
    }
    else if (!slot)
    {
        slot = std::make_unique<Chunk>();
        slot->Ground = &_root.AddChild("Sides chunk").Add<MeshRenderer>(MakeMesh("Sides chunk"), nullptr);
    }
    Chunk& chunk = *slot;
    // A stale chunk is rebuilt in its slot and is already in _live. A second entry would draw its
    // things twice and outlive the chunk's release.
    if (!chunk.Stale)
        _live.push_back(&chunk);
    chunk.Stale = false;
    chunk.Side = side, chunk.Column = column, chunk.Row = row;
    chunk.Area = chunk.Bounds = AreaOf(side, column, row);

    // BuildMesh has to come before Fill, as it clears and refills the shared _builder.
    chunk.Ground->Casting = BuildMesh(chunk) ? ShadowCasting::On : ShadowCasting::Off;
    std::vector<int> slots;
    _builder.Fill(*chunk.Ground->Mesh, &slots);
    chunk.Ground->Materials = PaletteMesh::MaterialsOf(_kit, slots);
    if (!slots.empty())
        chunk.Bounds.Grow(GroundArea::Of(chunk.Ground->Mesh->LocalBounds()));

    for (int i = 0; i < CellsAcross * CellsAcross; ++i)
    {
        Cell& cell = chunk.Cells[i];
        const float x = chunk.Area.MinX + CellSize * (i % CellsAcross), z = chunk.Area.MinZ + CellSize * (i / CellsAcross);
        cell.Area = {x, z, x + CellSize, z + CellSize};
        // What stands on the strip's very edge belongs to the innermost cells.
        if (cell.Area.MinX == FirstX)
            cell.Area.MinX = ValleyLayout::StripMaxX;
        // Comparing floats for equality works here because the edges are whole metres: −240 + 60
        // is exactly −180.
        if (cell.Area.MaxX == -FirstX)
            cell.Area.MaxX = ValleyLayout::StripMinX;
        // FillCell widens the cell by what reaches over its border, so the chunk's bounds may grow
        // only afterwards.
        FillCell(cell);
        chunk.Bounds.Grow(cell.Area);
    }
    ++_builtLastFrame;
}

/// True when something of it is high enough to throw a shadow.
bool SidesView::BuildMesh(const Chunk& chunk)
{
    constexpr float Step = 20;
    const GroundArea& area = chunk.Area;
    const int sign = chunk.Side == 0 ? -1 : 1;
    const HillLook look = HillLookOf(_form, chunk.Side == 1);
    const float x0 = std::max(area.MinX, -GroundOuterX), x1 = std::min(area.MaxX, GroundOuterX), z1 = std::min(area.MaxZ, GroundMaxZ);
    // The small deduction keeps a rounding error from adding a strip: 240 m gives 12 and the last
    // column's 80 m gives 4.
    const auto steps = [](float length) { return static_cast<int>(std::ceil(length / Step - 0.01f)); };
    _builder.Clear();
    if (x1 - x0 > 1 && z1 - area.MinZ > 1)
        _builder.Ground(x0, area.MinZ, x1, z1, steps(x1 - x0), steps(z1 - area.MinZ), 0, Palette::SidesGroundUv);
    // The range is half open, so a border lying exactly between two rows is drawn by the northern
    // one alone.
    for (const BiomeSpec& biome : ValleyLayout::Biomes)
        if (biome.Index > 0 && biome.Near >= area.MinZ && biome.Near < area.MaxZ)
            SidesModels::GateLine(_builder, x0, x1, biome.Near,
                                  Palette::Mix(biome.Index == ValleyLayout::HillBiome ? HillGrassHex(look) : biome.Ground, GateStone, 0.6f),
                                  Palette::Shade(RockHex[biome.Index], 0.7f), GateGlow[biome.Index], Step);

    const bool edge = chunk.Column == Columns - 1, mouth = chunk.Row == 0, end = chunk.Row == Rows - 1;
    for (float z = area.MinZ; edge && z < std::min(area.MaxZ, 1720.0f); z += 8)
        SidesModels::EdgeCliff(_builder, sign, z, look);

    // Both rows go on where the valley's own end: hills in the south, a wall in the north.
    const float inner = FirstX + ChunkSize * chunk.Column, outer = std::min(inner + ChunkSize, GroundOuterX + 0.5f);
    // Keeps one spacing across all columns by counting from `start` instead of from the square's
    // edge. With start 176 and every 8, the column at 420 begins at 176 + 8 * 31 = 424. The half
    // metre in `outer` lets in x = 1700, which is 174 + 14 * 109.
    const auto alongEdge = [&](int start, int every, const auto& put)
    {
        for (int x = start + every * std::max(1, static_cast<int>(std::ceil((inner - start) / every))); x < outer; x += every)
            put(sign * x);
    };
    if (mouth)
    {
        alongEdge(sign < 0 ? 176 : 174, 14, [this](int x) { MouthHill(_builder, x); });
        for (const float x : MouthBuildings)
            if (x >= inner && x < outer)
                SidesModels::MouthBuilding(_builder, sign * x);
    }
    if (end)
        alongEdge(176, 8, [this](int x) { NorthCliff(_builder, x, 1706); });
    return edge || mouth || end;
}

// Reach and top take the larger of both looks, because Draw picks between them later. The draw
// distance is lengthened by the reach, so a wide thing doesn't vanish while its near side is still
// in range. Height is dropped: everything stands at y 0.
void SidesView::AddItem(Cell& cell, const Vec3& at, float yaw, const Vec3& scale, Kind* look, Kind* inShadow)
{
    if (!look)
        return;
    const float reach = std::max(look->Reach, inShadow ? inShadow->Reach : 0) * scale.x,
                top = std::max(look->Top, inShadow ? inShadow->Top : 0) * scale.y;
    const float draw = look->Distance + reach;
    cell.Items.push_back({Compose({at.x, 0, at.z}, Euler(0, yaw, 0), scale), look, inShadow, draw * draw, reach, top});
    cell.Top = std::max(cell.Top, top);
    cell.Area.Grow(at.x, at.z, reach);
}

void SidesView::FillCell(Cell& cell)
{
    const GroundArea area = cell.Area;    // it grows with what stands there
    cell.Items.clear();
    cell.Top = 0;
    // _scratch is used for both queries, so the props must be dealt with before the landforms are
    // asked for.
    _sides.PropsIn(area.MinX, area.MinZ, area.MaxX, area.MaxZ, _scratch);
    for (const int i : _scratch)
    {
        const Prop& prop = _sides.Props[i];
        const auto kind = static_cast<size_t>(prop.Kind);
        AddItem(cell, prop.Position, prop.Yaw, Vec3(prop.Scale), _props[kind], _propsInShadow[kind]);
    }
    _sides.LandformsIn(area.MinX, area.MinZ, area.MaxX, area.MaxZ, _scratch);
    for (const int i : _scratch)
    {
        const Landform& landform = _sides.Landforms[i];
        const SidesModels::PartLook look = SidesModels::LookOf(landform.Kind, landform.Band);
        const auto twin = SidesModels::HillTwin(look);
        // The turn comes from the landform's index and the part's number, so a square built again
        // looks the same. Parts of a spur keep the landform's own yaw instead.
        const auto yaw = [&](int part) { return landform.Yaw + ArtHash::Unit(ArtHash::Of(i, part, 2647)) * 360; };
        for (int k = 0; k < landform.PartCount; ++k)
        {
            const LandformPart& part = _sides.Parts[landform.FirstPart + k];
            AddItem(cell, part.Centre, landform.Kind == LandformKind::Spur ? landform.Yaw : yaw(k),
                    glm::max(Vec3(part.Radius, part.Height, part.Radius), Vec3(0.1f)), _parts[static_cast<size_t>(look)],
                    twin ? _parts[static_cast<size_t>(*twin)] : nullptr);
        }
        if (const int ice = _sides.IceOf(i); ice >= 0)
        {
            const LandformPart& part = _sides.Ice[ice];
            AddItem(cell, part.Centre, yaw(97), {std::max(part.Radius, 0.1f), std::max(part.Height, 0.01f), std::max(part.Radius, 0.1f)},
                    _parts[static_cast<size_t>(SidesModels::PartLook::TarnIce)], nullptr);
        }
    }
}

// Emptying the grid slot is what lets BuildWithin build this square again. The reference stays
// good after the move, since only ownership of the chunk passes to the pool.
void SidesView::Release(size_t live)
{
    Chunk& chunk = *_live[live];
    _live.erase(_live.begin() + live);
    chunk.Ground->SetEnabled(false);
    chunk.Stale = false;
    _pool.push_back(std::move(_grid[GridIndex(chunk.Side, chunk.Column, chunk.Row)]));
}

void SidesView::SetView(const Quat& rotation, float fieldOfView, float aspect)
{
    constexpr float Margin = 6, Upright = 0.05f;    // nearer to straight up or down there is no heading
    const auto isLevel = [](const Vec3& way) { return std::hypot(way.x, way.z) >= Upright; };
    const Vec3 forward = rotation * Forward;
    // A half angle of 180 makes InView accept everything, which is the answer when the camera
    // looks almost straight up or down.
    _halfView = 180;
    if (!isLevel(forward))
        return;
    _viewYaw = HeadingOf(forward);
    // For a level camera with a field of view of 90 and an aspect of 2, high is 1 and wide is 2.
    // The corners then lie about 63.4 degrees off the heading, and the margin makes it 69.4.
    const float high = std::tan(std::clamp(fieldOfView, 1.0f, 170.0f) / 2 * DegToRad), wide = high * std::clamp(aspect, 0.2f, 5.0f);
    float half = 0;
    for (const Vec3& corner : {Vec3(-wide, -high, 1), Vec3(wide, -high, 1), Vec3(-wide, high, 1), Vec3(wide, high, 1)})
    {
        const Vec3 way = rotation * corner;
        half = isLevel(way) ? std::max(half, std::abs(DeltaAngle(_viewYaw, HeadingOf(way)))) : 180;
    }
    _halfView = std::min(half + Margin, 180.0f);
}

float SidesView::Bearing(float x, float z) const { return DeltaAngle(_viewYaw, HeadingOf({x - _camera.x, 0, z - _camera.z})); }

bool SidesView::InView(const GroundArea& area) const
{
    constexpr float Near = 8;    // metres in which everything is seen
    if (_halfView >= 179 || area.DistanceSq(_camera) < Near * Near)
        return true;
    // Corners at −10 and 25 span the angles between them. Corners at 170 and −160 differ by 330,
    // so the area really lies around the back, and it is seen only if the half angle reaches 160.
    float least = 180, most = -180, leastRight = 180, mostLeft = -180;
    for (const Vec2& corner : {Vec2(area.MinX, area.MinZ), Vec2(area.MaxX, area.MinZ), Vec2(area.MinX, area.MaxZ), Vec2(area.MaxX, area.MaxZ)})
    {
        const float bearing = Bearing(corner.x, corner.y);
        least = std::min(least, bearing);
        most = std::max(most, bearing);
        if (bearing >= 0)
            leastRight = std::min(leastRight, bearing);
        else
            mostLeft = std::max(mostLeft, bearing);
    }
    // More than half around: it lies across the direction behind the camera.
    return most - least <= 180 ? least <= _halfView && most >= -_halfView : leastRight <= _halfView || mostLeft >= -_halfView;
}

/// Whether the shadow on the ground, a line from the thing's foot, comes near the camera.
bool SidesView::ShadowNear(const Vec3& at, float top, float reach) const
{
    const Vec3 shadow = _shadowStep * top, off(_camera.x - at.x, 0, _camera.z - at.z);
    // Finds the point of the shadow line nearest to the camera. For a shadow 10 long and a camera
    // 12 along it, t is held at 1 and 2 metres remain. A shadow of no length takes t = 0, which
    // avoids dividing by zero.
    const float lengthSq = glm::dot(shadow, shadow), t = lengthSq > 1e-6f ? Clamp01(glm::dot(off, shadow) / lengthSq) : 0;
    const Vec3 way = off - shadow * t;
    return glm::dot(way, way) <= (reach + _shadowDistance) * (reach + _shadowDistance);
}

void SidesView::Update(const Vec3& camera, HillForm form, const Vec3& sunForward, bool sunCasts)
{
    // Must compare before _form is overwritten. Stale squares keep their old ground until
    // BuildWithin reaches them, while Draw switches the things on them at once.
    if (form != _form)
        for (Chunk* chunk : _live)
            chunk->Stale |= chunk->Area.MaxZ > HillGroundFromZ && chunk->Area.MinZ < ValleyLayout::Biomes[ValleyLayout::ForestBiome].Near + 2;
    _form = form;
    // Measured against the previous camera, so it has to come before _camera is set. The first
    // call counts as a jump and fills the whole draw distance in one go.
    const bool jumped = !_started || std::hypot(camera.x - _camera.x, camera.z - _camera.z) > JumpDistance;
    _started = true;
    _camera = camera;
    _builtLastFrame = 0;
    // Runs backwards because Release erases from _live. Doing this before building lets the freed
    // chunks be reused in the same frame.
    for (size_t i = _live.size(); i-- > 0;)
        if (_live[i]->Area.DistanceSq(camera) > ReleaseDistance * ReleaseDistance)
            Release(i);
    if (jumped)
        BuildWithin(DrawDistance, std::numeric_limits<int>::max());
    BuildWithin(BuildDistance, BuildsPerFrame);

    constexpr float LowestSun = 0.15f;    // keeps evening shadows from growing without end
    _shadowDistance = sunCasts && sunForward.y < -0.01f ? Quality::Current().ShadowDistance : 0;
    // How far a shadow moves over the ground per metre of height: with x 0.6, y −0.5 and z 0 it is
    // 1.2.
    _shadowStep = Vec3(sunForward.x, 0, sunForward.z) / std::max(-sunForward.y, LowestSun);
    Draw();
}

void SidesView::Draw()
{
    const float shadowLength = glm::length(_shadowStep);
    const auto mayCast = [&](const GroundArea& area, float top)
    {
        const float far = _shadowDistance + top * shadowLength;
        return _shadowDistance > 0 && top > 0 && area.DistanceSq(_camera) <= far * far;
    };
    _copies = 0;
    for (Chunk* chunk : _live)
    {
        const bool shown = chunk->Bounds.DistanceSq(_camera) <= DrawDistance * DrawDistance;
        chunk->Ground->SetEnabled(shown);
        if (!shown)
            continue;
        for (const Cell& cell : chunk->Cells)
        {
            if (cell.Items.empty())
                continue;
            // Seeing and casting are judged apart, because a thing behind the camera can still
            // throw its shadow into view.
            const bool seen = InView(cell.Area), casts = mayCast(cell.Area, cell.Top);
            if (!seen && !casts)
                continue;
            for (const Item& item : cell.Items)
            {
                const Vec3 at(item.Place[3]), off(at.x - _camera.x, 0, at.z - _camera.z);
                Kind& kind = item.InShadow && HillLookOf(_form, at.x >= 0) == HillLook::Shadow ? *item.InShadow : *item.Look;
                if (seen && glm::dot(off, off) <= item.DrawSq)
                {
                    kind.Set.Add(item.Place);
                    ++_copies;
                }
                if (casts && kind.Casters && ShadowNear(at, item.Top, item.Reach))
                    kind.Casters->Add(item.Place);
            }
        }
    }
    for (const auto& kind : _kinds)
    {
        kind->Set.Flush();
        if (kind->Casters)
            kind->Casters->Flush();
    }
}

// The chunks stay in _live, and the next Draw switches those in range on again.
void SidesView::Hide()
{
    for (Chunk* chunk : _live)
        chunk->Ground->SetEnabled(false);
}

}
