#pragma once

#include <map>
#include <optional>
#include <span>
#include <unordered_map>

#include "engine/physics/Collider.h"
#include "engine/world/Object.h"
#include "games/vantorbel/world/BarrierNet.h"

namespace Zuvo::Games::Vantorbel
{

class ArenaEffects;
class ArenaView;

/// What a collider of the arena belongs to.
enum class ArenaPart : uint8_t
{
    Solid,      ///< Ground, walls, cover.
    Core,
    Barrier
};

struct ArenaPiece
{
    ArenaPart Part = ArenaPart::Solid;
    int Team = -1;    ///< −1 for what is nobody's.
    int Id = 0;       ///< The barrier's id.
};

/// The arena as it stands in the scene: something solid for ground, walls, cover, cores and barriers, the same on the server and on
/// every client. Where somebody looks, an `ArenaView` beside it shows it all.
class ClashWorld final : public Component
{
public:
    /// Once: a scene keeps its arena.
    void Build(const ClashArena& arena);
    bool IsBuilt() const { return _arena != nullptr; }

    /// None for what isn't the arena's, such as players.
    std::optional<ArenaPiece> PartOf(const Collider* collider) const;
    /// As last shown; none when no such barrier stands.
    const BarrierNet* Barrier(int id) const;
    void SyncBarriers(std::span<const BarrierNet> standing);

    // Nothing where nobody looks
    /// What is left of the cores, 0..1.
    void ShowState(float coreA, float coreB, bool wellOpen);
    /// Some end in the air, because that is how far they get.
    void Bolt(const Vec3& from, const Vec3& to, int team, bool hasHit);
    /// Each frame for each fighter who gains energy there.
    void Energy(const Vec3& fighter);

private:
    struct Standing
    {
        BarrierNet Net;
        Object* Place;
        const Collider* Solid;
    };

    void AddSolid(const char* name, const ArenaBox& box);
    void AddCore(int team);
    void AddBarrier(const BarrierNet& barrier);
    std::map<int, Standing>::iterator RemoveBarrier(std::map<int, Standing>::iterator barrier);

    const ClashArena* _arena = nullptr;
    std::unordered_map<const Collider*, ArenaPiece> _parts;
    std::map<int, Standing> _barriers;    ///< By id.
    // None where nobody looks
    ArenaView* _view = nullptr;
    ArenaEffects* _effects = nullptr;
};

}
