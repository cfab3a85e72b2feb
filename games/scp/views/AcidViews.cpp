/*
 * Builds pipes, drops, a wall panel and a sheet of liquid for each acid room on the map, then
 * drives them from the session's state. The constructor makes the materials and calls Build once
 * per room. Set colours the lamps, raises the liquid and moves the drops, so it has to run every
 * frame to look smooth. States are matched to rooms by index, so both lists must keep the map's
 * order. One light is shared by all rooms.
 */
#include "engine/world/World.h"
#include "games/scp/views/DeviceViews.h"
#include "games/scp/views/LightPool.h"
#include "games/scp/views/PieceModel.h"
#include "platform/audio/AudioDirector.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

AcidViews::AcidViews(SiteShell& shell) : _fall(shell.Height() - 0.6f)
{
    // Without acid rooms _light stays null, which Set checks before it touches the light.
    if (shell.Map().AcidRooms.empty())
        return;
    const auto glow = [](uint32_t rgb) { return ZuvoMaterials::Glow(Color::Hex(rgb)); };
    const bool gas = shell.Map().Spec.Kind() == AnomalyKind::Ai;
    _ready = glow(0x7CFF4A);
    _filling = glow(0xFF3A2A);
    _alarm = glow(0xFFB21A);
    _off = ZuvoMaterials::Lit(Color::Hex(0x2A2A26), 0.3f);
    _liquid = ZuvoMaterials::NewUnlitTextured(SiteAtlas::Texture());
    _liquid->BaseColor = Color::Hex(gas ? 0xB8C23A : 0x4FB82E);
    _drop = glow(gas ? 0xF4FFA0 : 0xB6FF7A);
    // Build keeps the address of each place, so the map's list must outlive this view and stay
    // where it is in memory.
    for (const AcidRoom& place : shell.Map().AcidRooms)
        Build(shell, place);
    _light = &AddLight(shell.Site(), "AcidLight", Color::Hex(gas ? 0xE2EE5A : 0x7CFF4A), 7.0f);
}

void AcidViews::Build(SiteShell& shell, const AcidRoom& place)
{
    Object& root = shell.CellRoot(place.Cell).AddChild("AcidRoom");
    const float width = place.X1 - place.X0, depth = place.Z1 - place.Z0, height = shell.Height();
    const Vec3 center = place.Center();

    std::vector<Piece> pipes;
    Object& drops = root.AddChild("Drops");
    for (int i = 0; i < 3; ++i)
    {
        // Three rows, the outer ones 1.2 from the ends: a depth of 10 puts them 1.2, 5 and 8.8
        // from Z0. The four drops of a row keep 0.9 from the side walls in the same way.
        const float z = place.Z0 + 1.2f + (depth - 2.4f) * static_cast<float>(i) / 2;
        pipes.push_back({Shape::Cube, 0x5E6B4E, {center.x, height - 0.16f, z}, {width - 0.4f, 0.09f, 0.09f}, Zero, 0.5f});
        for (int j = 0; j < 4; ++j)
        {
            const float x = place.X0 + 0.9f + (width - 1.8f) * static_cast<float>(j) / 3;
            pipes.push_back({Shape::Cube, 0x2B3026, {x, height - 0.25f, z}, {0.12f, 0.1f, 0.12f}, Zero, 0.4f});
            AddCube(drops, "Drop", _drop, {x, height - 1.0f, z}, {0.04f, 0.7f, 0.04f});
        }
    }
    PieceModel("Pipes", pipes).Show(root);
    drops.SetActive(false);

    Object& panel = root.AddChild("AcidPanel");
    panel.SetLocalPose(Vec3(place.Panel.x, 0.0f, place.Panel.z) + HeadingVector(place.PanelYaw) * 0.09f,
                       AngleAxis(place.PanelYaw, Up));
    shell.Box(panel, "Box", {0.5f, 0.75f, 0.16f}, SiteSurface::Panel, Up * 1.3f);
    static constexpr Piece Front[] = {{Shape::Cube, 0xB8E03A, {0, 1, 0.085f}, {0.46f, 0.06f, 0.01f}, Zero, Glows},
                                      {Shape::Cube, 0xFF3A2A, {0, 1.25f, 0.09f}, {0.16f, 0.16f, 0.03f}, Zero, Glows}};
    PieceModel("Front", Front).Show(panel);
    MeshRenderer& lamp = AddCube(panel, "Lamp", _ready, {0, 1.55f, 0.085f}, {0.12f, 0.08f, 0.02f});

    // Foam drifts on it
    FaceMesh& faces = shell.Builder().Faces();
    // The floor is laid in squares of one metre, cut at the far edges: a width of 5.5 gives five
    // whole squares and a strip of 0.5.
    for (float z = place.Z0; z < place.Z1; z += 1.0f)
        for (float x = place.X0; x < place.X1; x += 1.0f)
            faces.Floor(x, z, std::min(x + 1.0f, place.X1), std::min(z + 1.0f, place.Z1), 0.0f, SiteSurface::Frost);
    MeshRenderer& surface = shell.Show(root, faces.Take("Acid"));
    surface.Materials = {_liquid};
    Object& flood = surface.Owner();
    flood.SetActive(false);
    _rooms.push_back({&place, &lamp, &flood, &drops});
}

void AcidViews::Set(std::span<const AcidNet> acid, float elapsed)
{
    const double now = Clock::Time();
    const AcidRoom* flooding = nullptr;
    for (size_t i = 0; i < std::min(acid.size(), _rooms.size()); ++i)
    {
        Room& room = _rooms[i];
        const Vec3 at = room.Place->Center() + Up * 1.5f;
        const bool alarm = acid[i].Alarm(elapsed);
        // An alarm wins over the other two states. It blinks four times a second, lit for the
        // first half of each 0.25 s.
        Wear(*room.Lamp, alarm                    ? (Wrap(static_cast<float>(now) * 4.0f, 1.0f) < 0.5f ? _alarm : _off)
                         : acid[i].Ready(elapsed) ? _ready
                                                  : _filling);
        // Only the step from quiet to alarm sounds, or the alarm would start anew on every call.
        if (alarm && !room.Alarm)
            AudioDirector::Hit("scp682.alarm", at);
        room.Alarm = alarm;

        const bool floods = acid[i].Flooding(elapsed);
        // The exchange stores the new state while comparing it with the old one, so this block
        // runs once when a flood starts and once when it ends.
        if (floods != std::exchange(room.Flooding, floods))
        {
            room.Since = now;
            room.Flood->SetActive(floods);
            room.Drops->SetActive(floods);
            if (floods)
                AudioDirector::Hit("scp682.acid", at);
        }
        if (!floods)
            continue;
        flooding = room.Place;
        const float since = static_cast<float>(now - room.Since);
        // The liquid rises 0.12 a second from 0.04 and stops at 0.34, after 2.5 seconds.
        room.Flood->SetLocalPosition(Up * (0.04f + std::min(0.3f, 0.12f * since)));
        for (size_t k = 0; k < room.Drops->ChildCount(); ++k)
        {
            Object& drop = room.Drops->Child(k);
            const Vec3 from = drop.LocalPosition();
            // A drop's x and z never change, so they serve as its own offset in the fall and keep
            // the drops out of step. Each starts again at _fall when it has covered that distance.
            drop.SetLocalPosition({from.x, _fall - Wrap(0.71f * from.z + 7.0f * since + 0.37f * from.x, _fall), from.z});
        }
    }
    if (!_light)
        return;
    // If several rooms flood at once, the last in the list gets the light. It pulses between 1.2
    // and 2.0, and goes dark by intensity alone.
    _light->Intensity = flooding ? 1.6f + 0.4f * std::sin(9.0f * static_cast<float>(now)) : 0.0f;
    if (flooding)
        _light->Owner().SetLocalPosition(flooding->Center() + Up * 1.6f);
}

}
