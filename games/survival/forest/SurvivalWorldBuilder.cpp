/*
 * Creates the colliders of the forest under one root object, and later changes the few that can
 * change. Build makes the list of solids, places a body for each, adds doors and barricades, and
 * then raises Built. Doors, barricades and trunks are kept by number, so that the session can
 * open, find or fell them. The navigation mesh is baked on demand from the World layer alone;
 * doors and barricades are on another layer and act on it as obstacles.
 */
#include "games/survival/forest/SurvivalWorldBuilder.h"

#include <fmt/format.h>

#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/world/World.h"
#include "games/survival/forest/PathCheck.h"
#include "platform/core/Log.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

/// Shared by all worlds of the process: they are sorted for searching, which takes a while.
const std::shared_ptr<const CollisionMesh>& SolidMesh(PrimitiveType shape)
{
    const auto make = [](const Mesh& mesh) { return std::make_shared<const CollisionMesh>(mesh.Data().Positions, mesh.Data().Triangles[0]); };
    // Made on the first call and kept until the process ends. Any shape but a sphere gets the
    // column, which suits water, the one other shape sent here.
    static const std::shared_ptr<const CollisionMesh> ball = make(*PrimitiveMeshes::LowSphere());
    static const std::shared_ptr<const CollisionMesh> column = make(*PrimitiveMeshes::Get(PrimitiveType::Cylinder));
    return shape == PrimitiveType::Sphere ? ball : column;
}

}

void SurvivalWorldBuilder::Build(uint64_t seed, std::span<const ScoutDen> dens)
{
    if (IsBuilt())
        return;
    _seed = seed;
    // A copy, as the span doesn't own its dens and Dens() is asked for long after this call.
    _dens.assign(dens.begin(), dens.end());
    _solids = ForestSolids::Find(seed, dens);
    // From here on IsBuilt() is true, though the pieces are still to come. Whoever needs them all
    // must wait for Built.
    _root = Owner().AddChild("RavoroZorev");
    for (size_t i = 0; i < _solids.size(); ++i)
    {
        Object& body = Place(_solids[i]);
        // The index is kept to look up the tree's full size again, so the list of solids must not
        // be reordered or cut after this.
        if (_solids[i].Node != 0)
            _trunks[_solids[i].Node] = {body, i};
    }
    for (const ScoutDen& den : _dens)
        AddDoor(den);
    AddBarricades();
    // Last, so that listeners find doors, barricades and solids in place.
    Built.Raise();
}

Object& SurvivalWorldBuilder::Place(const SolidPiece& piece)
{
    Object& object = _root->AddChild(std::string(piece.Name));
    object.SetLayer(ZuvoLayers::World());
    object.SetLocalPose(piece.Position, piece.Rotation);
    object.SetLocalScale(piece.Size);
    AddCollider(object, piece);
    return object;
}

void SurvivalWorldBuilder::AddCollider(Object& object, const SolidPiece& piece) const
{
    // Comes first because a pond is a cylinder and would otherwise get a capsule, whose round ends
    // don't fit flat water.
    if (piece.IsWater)
    {
        object.Add<MeshCollider>(SolidMesh(piece.Shape));
        object.Add<NotWalkable>();
    }
    else if (piece.Shape == PrimitiveType::Sphere)
        object.Add<MeshCollider>(SolidMesh(piece.Shape));
    else if (piece.Shape == PrimitiveType::Cube)
        object.Add<BoxCollider>();
    else
        object.Add<CapsuleCollider>();
}

NavigationMesh* SurvivalWorldBuilder::EnsureNavMesh()
{
    if (!IsBuilt())
        return nullptr;
    // The mesh is a component of the root, so a later call finds it there and doesn't bake again.
    if (NavigationMesh* mesh = _root->Get<NavigationMesh>())
        return mesh;
    const double start = Clock::Real();
    NavigationMesh& mesh = _root->Add<NavigationMesh>();
    // Doors and barricades are left out, so the ground beneath them is part of the mesh and a way
    // opens without another bake.
    mesh.Bake(Layers::Only(ZuvoLayers::World()));
    Log::Info(fmt::format("[survival] navmesh baked in {:.0f} ms", (Clock::Real() - start) * 1000));
#ifndef ZUVO_RELEASE
    CheckPaths(mesh, _seed);
#endif
    return &mesh;
}

// What changes

/// It carves: while it is shut, no way leads inside.
void SurvivalWorldBuilder::AddDoor(const ScoutDen& den)
{
    constexpr float Width = ScoutPlan::DoorWidth, Height = 2.4f;
    Object& door = _root->AddChild("Door");
    door.SetLayer(ZuvoLayers::Barricade());
    // Sits in the middle of the gap that AddHouse leaves in the front wall: half the den's size
    // towards +z, turned with the den.
    door.SetLocalPose(den.Center + AngleAxis(den.Yaw, Up) * Vec3(0, Height / 2, ScoutPlan::DenSize / 2), AngleAxis(den.Yaw, Up));
    door.Add<BoxCollider>(Vec3(Width, Height, 0.3f));
    // Wider and thicker than the collider, by 0.1 on each side of the doorway, so that the cut
    // overlaps the walls.
    door.Add<NavigationObstacle>(Vec3(Width + 0.2f, Height, 0.6f), Zero, true);
    door.SetActive(den.Locked);
    _doors[den.Scout] = door;
}

void SurvivalWorldBuilder::SetDenOpen(int scout, bool open)
{
    if (const auto door = _doors.find(scout); door != _doors.end())
        door->second->SetActive(!open);
}

bool SurvivalWorldBuilder::IsDenOpen(int scout) const
{
    const auto door = _doors.find(scout);
    // A scout without a den counts as not open.
    return door != _doors.end() && !door->second->IsActiveSelf();
}

void SurvivalWorldBuilder::AddBarricades()
{
    for (const Vec3& socket : SurvivalLayout::BarricadeSockets())
    {
        const int id = static_cast<int>(_barricades.size()) + 1;
        Object& place = _root->AddChild(fmt::format("Barricade{}", id));
        // Faces away from the fire, which lays the 4 metre side across the way in.
        place.SetLocalPose(socket, LookRotation(socket - SurvivalLayout::Fire));
        _barricades.push_back(place.Add<BarricadeView>(id));
    }
}

BarricadeView* SurvivalWorldBuilder::Barricade(int socket) const
{
    // The range is tested on the signed number, before the cast would turn a negative one into a
    // huge index.
    return socket >= 1 && socket <= static_cast<int>(_barricades.size()) ? _barricades[static_cast<size_t>(socket) - 1].Get() : nullptr;
}

void SurvivalWorldBuilder::SetFelled(int node, bool felled)
{
    const auto found = _trunks.find(node);
    // The exchange stores the new state and hands back the old one, so a repeated message ends
    // here. It runs only if the node was found.
    if (found == _trunks.end() || std::exchange(found->second.Felled, felled) == felled)
        return;
    const SolidPiece& tree = _solids[found->second.Piece];
    // Always starts from the full tree in the list, which is never changed, so felling can be
    // undone exactly. Width and depth stay the same.
    const SolidPiece now = felled ? ForestSolids::Stump(tree) : tree;
    found->second.Body->SetLocalPosition(now.Position);
    found->second.Body->SetLocalScale(now.Size);
}

}
