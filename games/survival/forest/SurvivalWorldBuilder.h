#pragma once

#include <map>
#include <span>
#include <vector>

#include "base/Event.h"
#include "engine/navigation/NavigationMesh.h"
#include "games/survival/forest/BarricadeView.h"
#include "games/survival/forest/ForestSolids.h"

namespace Zuvo::Games::Survival
{

/// Builds the forest in its scene, from the seed alone: all that is solid, on servers and phones alike. Nothing here is seen.
/// Views wait for `Built`, and find the same pieces in `Solids`.
///
/// Some of it changes while people play; the session tells it on every machine.
class SurvivalWorldBuilder final : public Component
{
public:
    /// Once; later calls change nothing. Without dens there are no lost scouts.
    void Build(uint64_t seed, std::span<const ScoutDen> dens);
    bool IsBuilt() const { return _root.Get() != nullptr; }
    Event<> Built;

    /// The ground that creatures walk on. Finds it on the first call, which takes a second; none before the forest is built.
    NavigationMesh* EnsureNavMesh();

    uint64_t Seed() const { return _seed; }
    const std::vector<ScoutDen>& Dens() const { return _dens; }
    const std::vector<SolidPiece>& Solids() const { return _solids; }
    /// Holds everything; it stands at the origin.
    Object& Root() const { return *_root; }

    // What changes
    /// By socket, from 1; none for any other number.
    BarricadeView* Barricade(int socket) const;
    /// A scout's den.
    void SetDenOpen(int scout, bool open);
    bool IsDenOpen(int scout) const;
    /// A tree that can be felled: its stump stays.
    void SetFelled(int node, bool felled);

private:
    struct Trunk
    {
        Ref<Object> Body;
        size_t Piece;      ///< In the list of solids.
        bool Felled = false;
    };

    Object& Place(const SolidPiece& piece);
    void AddCollider(Object& object, const SolidPiece& piece) const;
    void AddDoor(const ScoutDen& den);
    void AddBarricades();

    uint64_t _seed = 0;
    std::vector<ScoutDen> _dens;
    std::vector<SolidPiece> _solids;
    Ref<Object> _root;
    std::vector<Ref<BarricadeView>> _barricades;
    std::map<int, Ref<Object>> _doors;    ///< By scout. Active while shut.
    std::map<int, Trunk> _trunks;         ///< By node.
};

}
