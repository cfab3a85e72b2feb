/*
 * Builds every door as two moving leaves plus one joined mesh for the shut state, and animates
 * between them. Set only records what a door should do; Update then moves Open towards 0 or 1, and
 * Place turns that share into positions, angles and visibility. Snap skips the movement. On a
 * cabinet map the doors get no objects, yet their records are kept, so Set and WantsOpen still
 * work there.
 */
#include "games/scp/views/DoorViews.h"

#include <fmt/format.h>

#include "games/scp/views/PieceModel.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;
using namespace Platform;

namespace
{

constexpr float DoorHeight = CellBuilder::DoorHeight;

/// Sizes are told along the door, up and through it.
Vec3 Turned(const SiteDoor& door, const Vec3& size) { return door.AcrossX ? size : Vec3(size.z, size.y, size.x); }

// Gates are decided first, so no look can restyle them, and outside a facility the look isn't
// asked at all.
SiteSurface PanelOf(const SiteShell& shell, const SiteDoor& door)
{
    if (door.Gate)
        return SiteSurface::Gate;
    if (!shell.IsFacility())
        return SiteSurface::Door;
    return shell.Look().Doors == DoorStyle::Glass  ? SiteSurface::Pod
           : shell.Look().Doors == DoorStyle::Bars ? SiteSurface::Grating
                                                   : shell.Look().DoorPanel;
}

}

DoorViews::DoorViews(SiteShell& shell)
    : _red(ZuvoMaterials::Glow(Color::Hex(0xFF2A1A))), _dark(ZuvoMaterials::Lit(Color::Hex(0x4A1612), 0.3f))
{
    for (const SiteDoor& door : shell.Map().Doors)
    {
        // Set and WantsOpen use a door's id as an index into this list, so ids must equal
        // positions in the map's list.
        _doors.push_back({.Place = &door});
        if (!shell.Map().Cabinet())    // whose entrances are doors of another kind
            Build(shell, _doors.back());
    }
}

void DoorViews::Build(SiteShell& shell, Door& door)
{
    const SiteDoor& place = *door.Place;
    FaceMesh& faces = shell.Builder().Faces();
    const bool rural = shell.Map().Rural();
    const Vec3 axis = place.AcrossX ? Right : Forward;
    Object& root = shell.CellRoot(place.CellA).AddChild(place.Gate ? "Gate" : fmt::format("Door {}", place.Id));
    root.SetLocalPosition({place.Center.x, 0.0f, place.Center.z});

    door.Hinged = rural || (shell.IsFacility() && shell.Look().Doors == DoorStyle::Wood && !place.Gate);
    if (door.Hinged)
    {
        const float height = !rural ? 2.65f : place.Gate ? 2.2f : 2.1f;
        const SiteSurface wood = place.Gate ? SiteSurface::Olive : SiteSurface::WoodDoor;
        const auto leaf = [&](const char* name, float side)
        {
            Object& hinge = root.AddChild(name);
            // Hinges sit at the outer edges and the leaves reach back to the middle: with a width
            // of 2, HingeA is at -1 and its leaf spans -1 to 0. The joined mesh repeats the leaf
            // at the same spot, so the swap between them doesn't show.
            hinge.SetLocalPosition(axis * (place.Width / 2 * side));
            const Vec3 size = Turned(place, {place.Width / 2, height, 0.08f}),
                       at = Up * (height / 2) - axis * (place.Width / 4 * side);
            shell.Box(hinge, "Leaf", size, wood, at);
            faces.Box(hinge.LocalPosition() + at, size, wood);
            return &hinge;
        };
        door.A = leaf("HingeA", -1.0f);
        door.B = leaf("HingeB", 1.0f);
    }
    else
    {
        const Vec3 size = Turned(place, {place.Width / 2, DoorHeight, 0.18f});
        door.A = &shell.Box(root, "PanelA", size, PanelOf(shell, place), Zero);
        door.B = &shell.Box(root, "PanelB", size, PanelOf(shell, place), Zero);
        // A quarter of the width to each side is where Place puts the panels when Open is 0, so
        // both forms of a shut door coincide.
        for (const float side : {-0.25f, 0.25f})
            faces.Box(Up * (DoorHeight / 2) + axis * (place.Width * side), size, PanelOf(shell, place));
    }
    door.Shut = &shell.Show(root, faces.Take("Shut")).Owner();
    if (!rural)
        door.Lamp = &AddCube(root, "Red", _dark, Up * 2.62f, Turned(place, {0.36f, 0.1f, 0.56f}));
    // Until this call both leaves and the joined mesh would show at once.
    Place(door);
}

void DoorViews::Set(int id, DoorState state)
{
    if (id < 0 || id >= std::ssize(_doors))
        return;
    Door& door = _doors[static_cast<size_t>(id)];
    door.Want = state == DoorState::Open || state == DoorState::Broken;
    // A locked gate doesn't count as locked here, so its lamp turns red only when the power is
    // out.
    door.Locked = state == DoorState::Locked && !door.Place->Gate;
}

void DoorViews::Snap()
{
    for (Door& door : _doors)
    {
        door.Open = door.Want ? 1.0f : 0.0f;
        Place(door);
    }
}

void DoorViews::Update(float dt, bool powered)
{
    for (Door& door : _doors)
    {
        // Doors at rest are skipped. Place tests for exactly 0 and 1, so Open has to land on its
        // target and not just near it. The whole way takes about 0.56 s, or 2.2 s for a gate.
        if (const float target = door.Want ? 1.0f : 0.0f; door.A && door.Open != target)
        {
            door.Open = MoveTowards(door.Open, target, dt * (door.Place->Gate ? GateSpeed : Speed));
            Place(door);
        }
        // Power and locks can change while a door stands still, so the lamp is set outside the
        // test for movement.
        if (door.Lamp)
            Wear(*door.Lamp, !powered || door.Locked ? _red : _dark);
    }
}

void DoorViews::Place(const Door& door)
{
    if (!door.A)
        return;
    // Panels that have slid in all the way lie in the wall, and would flicker through it.
    const bool isShut = door.Open == 0.0f, isSeen = !isShut && (door.Hinged || door.Open < 1.0f);
    door.Shut->SetActive(isShut);
    door.A->SetActive(isSeen);
    door.B->SetActive(isSeen);
    if (door.Hinged)
    {
        // The leaves turn by opposite angles because they hang from opposite edges; that swings
        // both to the same side.
        const float turn = (door.Place->AcrossX ? -90.0f : 90.0f) * door.Open;
        door.A->SetLocalRotation(AngleAxis(turn, Up));
        door.B->SetLocalRotation(AngleAxis(-turn, Up));
        return;
    }
    // With a width of 2 each panel's middle goes from 0.5 when shut to 1.5 when open, where it
    // spans 1 to 2 and has cleared the opening.
    const Vec3 way = (door.Place->AcrossX ? Right : Forward) * (door.Place->Width / 2 * (0.5f + door.Open));
    door.A->SetLocalPosition(Up * (DoorHeight / 2) - way);
    door.B->SetLocalPosition(Up * (DoorHeight / 2) + way);
}

}
