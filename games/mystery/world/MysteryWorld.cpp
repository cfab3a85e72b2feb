/*
 * Builds a station in the scene from its plan and runs its lamps afterwards. Build makes ground,
 * rooms, corridors and table; their colliders are made everywhere, while looks and lamps are left
 * out when running headless. Rooms and corridors gather their looks in the shared _parts and
 * finish them on a child of their own before the next one starts. Rooms also collect lamps and
 * shades, which is why the shades are built after them. Update then moves each lamp towards its
 * normal, flickering or dark intensity.
 */
#include "games/mystery/world/MysteryWorld.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/physics/Collider.h"
#include "engine/world/World.h"
#include "games/mystery/logic/StationMap.h"
#include "games/mystery/world/Furniture.h"
#include "games/mystery/world/Outside.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Mystery
{

using namespace Platform;
using ZuvoMaterials::Glow;
using ZuvoMaterials::Lit;

namespace
{

// Anything shorter is left out, such as the sliver between a door and a corner.
constexpr float ShortestWall = 0.05f;
constexpr float DarkShare = 0.08f;         // of a lamp's light that is left
constexpr float FlickersAbove = 0.82f;     // of the noise: now and then
constexpr float Plate = 1.75f;             // metres: what floors are laid of

// Floor lamps, in the corners
constexpr Color Warm = Color::Hex(0xFFD6A0);
constexpr float CornerRange = 15.0f, CornerIntensity = 1.9f;

}

// Keeps a pointer to the plan, so the plan has to outlive this component. Further calls do
// nothing, even with another plan.
void MysteryWorld::Build(const StationPlan& plan)
{
    if (_plan)
        return;
    _plan = &plan;
    // Has to be set before the first room, as all the builders below ask for it.
    _visuals = !Platform::Build::Headless();

    const StationLook& look = plan.Look;
    // Its middle is 0.1 down and it is 0.2 thick, so its top is at 0, where everything stands.
    const Vec3 ground(look.GroundX, -0.1f, look.GroundZ), size(look.GroundWidth, 0.2f, look.GroundDepth);
    AddSolid("Ground", ground, size);
    for (const Room& room : plan.Rooms)
        BuildRoom(room);
    for (const Corridor& corridor : plan.Corridors)
        BuildCorridor(corridor);
    BuildTable();
    if (!_visuals)
        return;
    BuildSpots();
    // Needs the places that BuildRoom has collected, so it comes after all the rooms.
    BuildShades();
    Outside::Build(Owner(), plan);
}

// Zones out of range get the nearest valid one's colour: -1 that of zone 0. Needs the plan, so it
// can't be used before Build.
Color MysteryWorld::Accent(int zone) const
{
    return _plan->Look.ZoneColors[static_cast<size_t>(std::clamp(zone, 0, Station::ZoneCount - 1))];
}

// A collider without a look. The box isn't turned, so callers give sizes along the world's axes,
// as Piece::Size does.
void MysteryWorld::AddSolid(const char* name, const Vec3& center, const Vec3& size) const
{
    Object& solid = Owner().AddChild(name);
    solid.SetLayer(ZuvoLayers::World());
    solid.SetLocalPosition(center);
    solid.Add<BoxCollider>(size);
}

// Rooms

void MysteryWorld::BuildRoom(const Room& room)
{
    const Area& area = room.Area;
    const Color accent = Accent(room.Zone);
    // The walls along x lie at the greatest and least z, those along z at the least and greatest
    // x.
    for (const Side& side : {Side{area.MinX, area.MaxX, area.MaxZ, true}, Side{area.MinX, area.MaxX, area.MinZ, true},
                             Side{area.MinZ, area.MaxZ, area.MinX, false}, Side{area.MinZ, area.MaxZ, area.MaxX, false}})
        BuildSide(side, DoorsAlong(room, side), accent);
    for (const Furniture::Piece& piece : Furniture::Of(*_plan, room))
    {
        // Made before asking for visuals, so servers stop players at the same furniture that is
        // seen.
        AddSolid("Furniture", piece.Center(), piece.Size());
        if (!_visuals)
            continue;
        Furniture::Show(_parts, piece, _plan->Look, accent);
        if (const std::optional<Vec3> shade = Furniture::ShadeOf(piece))
        {
            // The shade itself is built later, together with all others, so that they can go out
            // at once.
            _shades.push_back(*shade);
            AddLamp(*shade, CornerRange, Lerp(Warm, accent, 0.3f), CornerIntensity);
        }
    }
    if (!_visuals)
        return;
    Furniture::LayFloor(_parts, area, _plan->Look.Floor, accent, Plate);
    _parts.Finish(Owner().AddChild("Room"));
    const StationLook& look = _plan->Look;
    // One lamp above the middle whose range grows with the longer side: a room of 14 by 10 gets
    // 13.3.
    AddLamp(area.Center() + Up * 3.5f, 0.95f * std::max(area.Width(), area.Depth()), Lerp(look.LightTint, accent, look.LightAccent),
            look.LightIntensity);
}

void MysteryWorld::AddLamp(const Vec3& position, float range, const Color& tint, float intensity)
{
    Object& place = Owner().AddChild("RoomLight");
    place.SetLocalPosition(position);
    Light& light = place.Add<Light>();
    light.Range = range;
    light.Tint = tint;
    light.Intensity = intensity;
    // The normal intensity is kept apart, because Update overwrites the light's own. The place in
    // this list also sets how the lamp flickers.
    _lamps.push_back({light, intensity});
}

/// What is seen of the lamps: it goes out with them.
void MysteryWorld::BuildShades()
{
    // One object for all shades and their halos in the station: Update switches them with a single
    // call.
    Object& shades = Owner().AddChild("Shades");
    for (const Vec3& shade : _shades)
        _parts.Add(PrimitiveType::Cylinder, Glow(Warm), shade, {0.42f, 0.17f, 0.42f});
    _parts.Finish(shades);
    Halo::Add(shades, _shades, 2.6f, Warm.WithAlpha(0.5f));
    // Wanted just while building, and the halos have had the places by now.
    _shades.clear();
    _shadesShown = shades;
}

void MysteryWorld::BuildCorridor(const Corridor& c)
{
    const Area& area = c.Area;
    const Color accent = Lerp(Accent(c.A), Accent(c.B), 0.5f);
    // The two long sides only. The ends stay open, where DoorsAlong leaves gaps in the rooms'
    // walls.
    const std::array<Side, 2> sides = c.AlongZ
                                          ? std::array{Side{area.MinZ, area.MaxZ, area.MinX, false}, Side{area.MinZ, area.MaxZ, area.MaxX, false}}
                                          : std::array{Side{area.MinX, area.MaxX, area.MinZ, true}, Side{area.MinX, area.MaxX, area.MaxZ, true}};
    for (const Side& side : sides)
        BuildSide(side, {}, accent);
    if (!_visuals)
        return;
    Furniture::LayCorridor(_parts, c, _plan->Look.Steel * 0.8f, accent);
    _parts.Finish(Owner().AddChild("Corridor"));
}

// Walls

std::vector<MysteryWorld::Gap> MysteryWorld::DoorsAlong(const Room& room, const Side& side) const
{
    // A corridor's end counts as lying on the wall within a centimetre, which allows for rounding.
    const auto meets = [&](float end) { return std::abs(end - side.Line) < 0.01f; };
    std::vector<Gap> gaps;
    for (const Corridor& c : _plan->Corridors)
    {
        // A corridor along z can only go through walls along x, and the other way round. The rest
        // run beside this wall.
        if (!c.Joins(room.Zone) || c.AlongZ != side.AlongX)
            continue;
        if (side.AlongX && (meets(c.Area.MinZ) || meets(c.Area.MaxZ)))
            gaps.push_back({c.Area.MinX, c.Area.MaxX});
        if (!side.AlongX && (meets(c.Area.MinX) || meets(c.Area.MaxX)))
            gaps.push_back({c.Area.MinZ, c.Area.MaxZ});
    }
    // BuildSide goes along the wall once and needs the gaps in order.
    std::ranges::sort(gaps, {}, &Gap::From);
    return gaps;
}

// Builds the wall between the gaps. A side from 0 to 20 with a gap from 8 to 12 gives walls 0 to 8
// and 12 to 20; without gaps it is a single wall.
void MysteryWorld::BuildSide(const Side& side, const std::vector<Gap>& gaps, const Color& accent)
{
    float at = side.From;
    for (const Gap& gap : gaps)
    {
        BuildWall({at, gap.From, side.Line, side.AlongX}, accent);
        // Never steps back if gaps overlap. After 5 to 9, a gap from 6 to 8 asks for a wall from 9
        // to 6, which BuildWall drops, and the next one still starts at 9.
        at = std::max(at, gap.To);
    }
    BuildWall({at, side.To, side.Line, side.AlongX}, accent);
}

void MysteryWorld::BuildWall(const Side& side, const Color& accent)
{
    // Drops negative lengths too, which come from overlapping gaps.
    if (side.To - side.From < ShortestWall)
        return;
    // Half a thickness more at each end: 0 to 8 becomes -0.15 to 8.15. Doors get narrower by as
    // much on both sides, in line with the inner faces of the corridor's walls.
    const float length = side.To - side.From + WallThickness, middle = (side.From + side.To) / 2;    // walls overlap in the corners
    const auto at = [&](float along, float height, float across = 0.0f)
    { return side.AlongX ? Vec3(along, height, side.Line + across) : Vec3(side.Line + across, height, along); };
    const auto box = [&](float alongSize, float height, float thickness)
    { return side.AlongX ? Vec3(alongSize, height, thickness) : Vec3(thickness, height, alongSize); };

    AddSolid("Wall", at(middle, StationMap::WallHeight / 2), box(length, StationMap::WallHeight, WallThickness));
    if (!_visuals)
        return;
    const StationLook& look = _plan->Look;
    _parts.Add(PrimitiveType::Cube, Lit(look.Wall * 1.2f, 0.25f), at(middle, StationMap::WallHeight / 2),
               box(length, StationMap::WallHeight, WallThickness));
    // Slightly larger than the wall, as faces in the same plane would flicker.
    _parts.Add(PrimitiveType::Cube, Glow(accent * 0.7f), at(middle, StationMap::WallHeight), box(length + 0.02f, 0.08f, WallThickness + 0.02f));
    // Panels between ribs, over a skirting
    _parts.Add(PrimitiveType::Cube, Lit(look.Steel, 0.3f), at(middle, 0.15f), box(length, 0.3f, WallThickness + 0.1f));
    // Counts the spaces, so there is one rib more. A wall from 0 to 8 is 8.3 long, which rounds to
    // 2 spaces and puts ribs at 0, 4 and 8.
    const int ribs = std::max(1, static_cast<int>(std::round(length / 3.5f)));
    for (int i = 0; i <= ribs; ++i)
        _parts.Add(PrimitiveType::Cube, Lit(look.Steel, 0.3f),
                   at(side.From + (side.To - side.From) * static_cast<float>(i) / static_cast<float>(ribs), 1.5f),
                   box(0.22f, 2.92f, WallThickness + 0.16f));
    // Each layer stands out differently, panels by 0.025, rail and skirting by 0.05, ribs by 0.08,
    // so no two share a face. Furniture::Of counts on the ribs' 0.08 for its distance from the
    // wall.
    _parts.Add(PrimitiveType::Cube, Lit(accent * 0.45f, 0.3f), at(middle, 0.65f), box(length - 0.1f, 0.8f, WallThickness + 0.05f));
    _parts.Add(PrimitiveType::Cube, Lit(accent * 0.8f, 0.3f), at(middle, 1.07f), box(length - 0.1f, 0.08f, WallThickness + 0.1f));
}

// Table and spots

void MysteryWorld::BuildTable()
{
    Object& table = Owner().AddChild("MeetingTable");
    table.SetLayer(ZuvoLayers::World());
    table.SetLocalPosition(_plan->Table);
    table.Add<CapsuleCollider>(StationMap::TableRadius, 4.0f, Vec3(0, 0.5f, 0));
    if (!_visuals)
        return;
    const auto &wood = Lit(Color::Hex(0x4A3B33), 0.5f), &steel = Lit(_plan->Look.Steel);
    const auto& cushion = Lit(Lerp(_plan->Look.Steel, Accent(Station::Quarters), 0.6f));
    // Not _parts: these places are relative to the table and finished on its object.
    Scenery parts;
    parts.Add(PrimitiveType::Cylinder, wood, {0, 0.85f, 0}, {4, 0.06f, 4});
    parts.Add(PrimitiveType::Cylinder, Glow(Accent(Station::Quarters) * 0.8f), {0, 0.85f, 0}, {4.06f, 0.02f, 4.06f});
    parts.Add(PrimitiveType::Cylinder, steel, {0, 0.4f, 0}, {0.5f, 0.4f, 0.5f});
    parts.Add(PrimitiveType::Cylinder, steel, {0, 0.06f, 0}, {1.6f, 0.05f, 1.6f});
    for (int seat = 0; seat < 8; ++seat)
    {
        float facing;
        // Taking the table's place away makes the seat relative to it. The facing is filled in by
        // the call but not needed for round stools.
        const Vec3 place = _plan->Seat(seat, facing) - _plan->Table;
        const Vec3 stool = 1.2f * place;    // People stand before theirs.
        parts.Add(PrimitiveType::Cylinder, steel, {stool.x, 0.2f, stool.z}, {0.45f, 0.2f, 0.45f});
        parts.Add(PrimitiveType::Cylinder, cushion, {stool.x, 0.44f, stool.z}, {0.62f, 0.05f, 0.62f});
        // Somebody's mug
        const Vec3 mug = 0.5f * place;
        // Seats 1, 4 and 7 go without, which leaves five mugs.
        if (seat % 3 != 1)
            parts.Add(PrimitiveType::Cylinder, Lit(Accent(seat % Station::ZoneCount)), {mug.x, 0.98f, mug.z}, {0.12f, 0.07f, 0.12f});
    }
    parts.Finish(table);
}

void MysteryWorld::BuildSpots()
{
    for (const Spot& spot : _plan->Spots)
    {
        // Each spot gets a Scenery of its own, since its parts are relative to the object placed
        // below.
        Scenery parts;
        Furniture::ShowSpot(parts, spot, _plan->Look, Accent(spot.Zone));
        Object& place = Owner().AddChild(std::string(spot.Id));
        place.SetLocalPosition(spot.Position);
        parts.Finish(place);
    }
}

// Lamps

void MysteryWorld::Update()
{
    // Servers end here, as lamps are added with the visuals only.
    if (_lamps.empty())
        return;
    const float dt = Clock::Delta();
    _time += dt;
    // Active while dark, or hidden while lit, means out of step. So the object is touched just
    // when Dark changes.
    if (_shadesShown && _shadesShown->IsActiveSelf() == Dark)
        _shadesShown->SetActive(!Dark);
    // Without an app there is no setting to ask, and lamps flicker as usual.
    const bool isCalm = App::Instance() && App::Instance()->Settings.ReduceFlashing;
    for (size_t i = 0; i < _lamps.size(); ++i)
    {
        // Gives each lamp its own stretch of noise, so they don't flicker together.
        const auto seed = static_cast<float>(i);
        float target = _lamps[i].Intensity * (Dark ? DarkShare : 1.0f);
        // Slow noise decides when a lamp flickers, fast noise how far it drops: at 0.5 to 0.5 *
        // 0.45 + 0.55 = 0.775 of its light. Dark lamps stay steady.
        if (!Dark && !isCalm && Noise(_time * 0.7f, seed * 3.1f) > FlickersAbove)
            target *= Noise(_time * 14.0f, seed) * 0.45f + 0.55f;
        // The light may be gone by now, so it is looked up each time. It eases towards its target
        // instead of jumping, also when the lamps go out: 1.9 down to 0.152.
        if (Light* light = _lamps[i].Source.Get())
            light->Intensity = Approach(light->Intensity, target, 6.0f, dt);
    }
}

}
