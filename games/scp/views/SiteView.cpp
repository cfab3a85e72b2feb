#include "games/scp/views/SiteView.h"

#include "engine/graphics/Environment.h"
#include "engine/world/World.h"
#include "games/scp/views/DeviceViews.h"
#include "games/scp/views/DoorViews.h"
#include "games/scp/views/ExitView.h"
#include "games/scp/views/FireViews.h"
#include "games/scp/views/FogView.h"
#include "games/scp/views/ItemViews.h"
#include "games/scp/views/LampViews.h"
#include "games/scp/views/Landmarks.h"
#include "games/scp/views/MazeView.h"
#include "games/scp/views/MirrorViews.h"
#include "games/scp/views/StairViews.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/scenery/Sky.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

struct SiteView::Parts
{
    Parts(Object& site, const SiteMap& map, bool spread) : Shell(site, map, spread)
    {
        if (map.Cabinet())
            Maze.emplace(Shell);
        if (map.Stairwell())
            Stairs.emplace(Shell);
        if (map.Forest())
            SealEntry();
        if (map.Forest() || map.Rural())
            RaiseMoon();
    }

    /// Where the weather lets one see it.
    void RaiseMoon()
    {
        const ZoneKind zone = Shell.Map().Spec.Zone;
        if (zone == ZoneKind::VillageRain || zone == ZoneKind::VillageFog || zone == ZoneKind::ForestSwamp)
            return;
        Sky& sky = Shell.Site().AddChild("Sky").Add<Sky>();
        sky.AddStars(260, Shell.Map().Spec.Seed, Color::Hex(0xB8C8E8));
        sky.AddMoon(Normalize(Vec3(0.5f, 0.42f, 0.8f)), 0.42f, Color::Hex(0xE8ECF4), Color::Hex(0xA8BCE0, 0.3f));
    }

    /// Nobody goes back into the forest's entrance.
    void SealEntry()
    {
        Object& door = Shell.Site().AddChild("SealedDoor");
        door.SetLocalPosition({1.04f, 0.0f, Shell.Map().EntryDoor.z});
        Shell.Box(door, "Door", {0.08f, 2.2f, 1.2f}, SiteSurface::Door, Up * 1.1f);
        Shell.Box(door, "PostA", {0.12f, 2.4f, 0.12f}, SiteSurface::DarkWall, {0.0f, 1.2f, -0.66f});
        Shell.Box(door, "PostB", {0.12f, 2.4f, 0.12f}, SiteSurface::DarkWall, {0.0f, 1.2f, 0.66f});
        Shell.Box(door, "Lintel", {0.12f, 0.12f, 1.44f}, SiteSurface::DarkWall, Up * 2.36f);
    }

    SiteShell Shell;
    DoorViews Doors{Shell};
    LampViews Lamps{Shell};
    ExitView Exit{Shell};
    ItemViews Items{Shell};
    FireViews Fires{Shell};
    FlareViews Flares{Shell};
    FogView Fog{Shell};
    MirrorViews Mirrors{Shell};
    CameraViews Cameras{Shell};
    TeslaViews Teslas{Shell};
    AcidViews Acid{Shell};
    BellView Bell{Shell};
    PocketView Pocket{Shell};
    std::optional<MazeView> Maze;
    std::optional<StairViews> Stairs;
};

SiteView::SiteView() = default;
SiteView::~SiteView() = default;

void SiteView::Build(const SiteMap& map, bool spread)
{
    if (!_parts)
        _parts = std::make_unique<Parts>(Owner(), map, spread);
}

const SiteMap* SiteView::Map() const { return _parts ? &_parts->Shell.Map() : nullptr; }
SiteShell& SiteView::Shell() const { return _parts->Shell; }
bool SiteView::CellsBuilt() const { return _parts && _parts->Shell.CellsBuilt(); }

bool SiteView::Calm() { return App::Instance() && App::Instance()->Settings.ReduceFlashing; }

void SiteView::LateUpdate()
{
    if (!_parts)
        return;
    Parts& site = *_parts;
    site.Shell.BuildPending();

    Camera* const camera = Camera::Main();
    const Vec3 eye = LightFocus ? *LightFocus
                     : camera   ? TransformPoint(Owner().WorldToLocal(), camera->Owner().Position())
                                : Zero;
    const float dt = Clock::Delta();
    if (camera && !LightFocus)
        site.Shell.Cull(*camera);

    site.Doors.Update(dt, !_clock || !_clock->Blackout);
    site.Lamps.Update(_clock, DarkCell);
    if (Clock::Time() >= _nextPick)
    {
        _nextPick = Clock::Time() + 0.4;
        site.Lamps.PickLights(eye);
        if (site.Stairs)
            site.Stairs->PickLights(eye);
    }
    site.Lamps.Shine();
    site.Fog.Update(eye, dt);
    site.Mirrors.Update(_clock && _clock->Breached, dt);
    site.Items.Update();
    site.Fires.Update(eye);
    site.Flares.Update(eye);
    site.Bell.Update();
    site.Exit.Update(eye);
    if (site.Stairs)
        site.Stairs->Update();
    if (site.Maze)
        site.Maze->Update(site.Doors, dt);

    // What stands at the eye decides about air and sky
    if (!_clock)
        return;
    const SiteAir air = SiteAir::Of(site.Shell.Map(), *_clock, _victory, Eyes, site.Fog.Here());
    Environment::Ambient = air.Ambient;
    Environment::Fog = {.Enabled = true, .Mode = FogMode::ExponentialSquared, .Tint = air.Fog, .Density = air.Density};
    if (camera)
    {
        camera->Background = air.Fog;
        camera->Far = SiteAir::FarClip(air.Density);
    }
}

void SiteView::Destroyed()
{
    if (_parts)
        Environment::Fog = {};
}

void SiteView::SetDoor(int id, DoorState state) { _parts->Doors.Set(id, state); }
void SiteView::SnapDoors() { _parts->Doors.Snap(); }

void SiteView::SetClock(const SiteClockReading& reading, bool victory)
{
    _clock = reading;
    _victory = victory;
    // On harder stages nobody is told the right way out of the pocket dimension
    _parts->Pocket.Hint(Eyes.InPocket && Map()->Spec.T < 0.7f ? Eyes.PocketExit : -1);
}

void SiteView::SetGate(int delivered, int needed, bool open) { _parts->Exit.Set(delivered, needed, open); }
void SiteView::SetItems(std::span<const ItemNet> items) { _parts->Items.Set(items); }
void SiteView::SetFires(std::span<const uint16_t> tiles) { _parts->Fires.Set(tiles); }
void SiteView::SetAcid(std::span<const AcidNet> acid, float elapsed) { _parts->Acid.Set(acid, elapsed); }
void SiteView::SetCameras(std::span<const CameraNet> cameras, float elapsed)
{
    _parts->Cameras.Set(cameras, elapsed, Clock::Delta());
}
void SiteView::SetTeslas(std::span<const TeslaNet> teslas, float elapsed) { _parts->Teslas.Set(teslas, elapsed); }

void SiteView::SetLeds(std::span<const uint16_t> landings)
{
    if (_parts->Stairs)
        _parts->Stairs->SetLeds(landings);
}

void SiteView::SetFog(std::span<const uint8_t> fog, std::span<const FlareNet> flares, float elapsed)
{
    for (size_t cell = 0; cell < fog.size(); ++cell)
        _parts->Fog.Set(static_cast<int>(cell), static_cast<float>(fog[cell]) / 255.0f);
    _parts->Flares.Set(flares, elapsed);
}

void SiteView::BreakMirror(int id) { _parts->Mirrors.Break(id); }

void SiteView::SetGlass()
{
    if (_parts->Maze)
        _parts->Maze->SetGlass();
}

void SiteView::AddChalk(int tile, uint8_t direction)
{
    if (_parts->Maze)
        _parts->Maze->AddChalk(tile, direction);
}

void SiteView::RingBell() { _parts->Bell.Ring(); }

Object& SiteView::MakeItem(ItemKind kind, const Vec3& at) { return _parts->Items.Make(kind, at); }
Object& SiteView::MakeFlare(const Vec3& at) { return _parts->Flares.Make(at); }
void SiteView::ShowFog(float level) { _parts->Fog.Fill(level); }
void SiteView::ShowAround(const Vec3& at, float radius) { _parts->Shell.ShowAround(at, radius); }
void SiteView::EndShowAround() { _parts->Shell.EndShowAround(); }

}
