#include "games/scp/hud/MapPicture.h"

#include "engine/world/World.h"

namespace Zuvo::Games::Scp
{

namespace
{

constexpr Color32 Nothing{0, 0, 0, 0}, DoorColor{212, 170, 52, 240}, PropColor{80, 84, 92, 230}, FloorColor{118, 124, 134, 230};
constexpr Color32 HidingColor{176, 120, 66, 245}, TeslaColor{110, 186, 232, 240}, AcidColor{96, 150, 60, 235}, GasColor{150, 146, 58, 235};
constexpr Color32 TreeColor{18, 30, 26, 210}, TrailColor{214, 196, 150, 245}, BrushColor{52, 74, 92, 200};
constexpr int FogLevels = 15;

Color32 VillageColor(Ground ground)
{
    switch (ground)
    {
    case Ground::Asphalt:
    case Ground::RoadLine: return {132, 136, 142, 235};
    case Ground::Earth: return {118, 96, 68, 225};
    case Ground::Boards: return {156, 120, 80, 235};
    case Ground::Water: return {46, 84, 132, 235};
    case Ground::Fence: return {92, 74, 54, 220};
    case Ground::Hay: return {186, 160, 84, 235};
    case Ground::Tree: return {16, 32, 22, 220};
    case Ground::HouseWall: return {208, 198, 178, 245};
    case Ground::BarnWall: return {122, 62, 46, 240};
    case Ground::Truck: return {72, 98, 72, 245};
    case Ground::TruckFloor: return {84, 150, 98, 235};
    case Ground::Furniture: return {108, 82, 58, 235};
    case Ground::Furrows: return {94, 76, 52, 220};
    default: return {44, 68, 42, 205};
    }
}

Color32 OfRoom(const SiteMap& map, const SiteCell* cell)
{
    if (!cell)
        return FloorColor;
    switch (cell->Kind)
    {
    case RoomKind::Spawn: return {178, 112, 62, 235};
    case RoomKind::Exit: return {84, 150, 98, 235};
    case RoomKind::Chamber: return {150, 64, 58, 235};
    default: break;
    }
    if (std::ranges::find(map.AcidRooms, cell->Index, &AcidRoom::Cell) == map.AcidRooms.end())
        return FloorColor;
    return map.Spec.Kind() == AnomalyKind::Ai ? GasColor : AcidColor;
}

}

MapPicture::MapPicture(const SiteMap& map)
    : _map(map), _clear(map.Spec.Width(), map.Spec.Depth()), _levels(map.Cells.size(), 0)
{
    for (int z = 0; z < _clear.Height; ++z)
        for (int x = 0; x < _clear.Width; ++x)
            _clear.At(x, z) = ColorOf(map, x, z);
    const auto mark = [&](int tile, const Color32& color) { _clear.At(tile % map.W, tile / map.W) = color; };
    for (const TeslaGate& gate : map.Teslas)
        for (const int tile : gate.Tiles)
            mark(tile, TeslaColor);
    for (const HideSpot& spot : map.HideSpots)
        mark(spot.Tile, HidingColor);
    _texture = MakeTexture("zuvo-scp-map", _clear, {.Filter = TextureFilter::Point, .Wrap = TextureWrap::Clamp});
}

Color32 MapPicture::ColorOf(const SiteMap& map, int x, int z)
{
    const Tile tile = map.At(x, z);
    if (map.Village)
        return tile == Tile::Door ? DoorColor : VillageColor(map.Village->GroundAt(x, z));
    if (tile == Tile::Wall)
        return map.Forest() && !map.Concrete(x, z) ? TreeColor : Nothing;
    if (tile == Tile::Door)
        return DoorColor;
    const Vec3 middle = SiteMap::Center(x, z);
    if (map.Forest() && !map.InEscape(middle))
        return map.Trail[static_cast<size_t>(map.Index(x, z))] ? TrailColor : BrushColor;
    return tile == Tile::Prop ? PropColor : OfRoom(map, map.CellAt(middle));
}

void MapPicture::ShowFog(const NetList<uint8_t>& fog)
{
    if (Clock::Real() < _nextFog)
        return;
    constexpr int Size = SiteSpec::CellSize;
    const Color white = Color32(222, 234, 246, 245).ToColor();
    for (const SiteCell& cell : _map.Cells)
    {
        const uint8_t level = cell.Index < fog.Count() ? fog[cell.Index] / 16 : 0;
        if (std::exchange(_levels[static_cast<size_t>(cell.Index)], level) == level)
            continue;
        _nextFog = Clock::Real() + FogEvery;
        Picture& shown = _texture->EditRows(cell.Z * Size, Size);
        for (int z = cell.Z * Size; z < (cell.Z + 1) * Size; ++z)
            for (int x = cell.X * Size; x < (cell.X + 1) * Size; ++x)
                if (const Color32& clear = _clear.At(x, z); clear.A != 0)
                    shown.At(x, z) = Lerp(clear.ToColor(), white, 0.7f * static_cast<float>(level) / FogLevels);
    }
}

}
