#pragma once

#include <array>
#include <vector>

#include "engine/graphics/Light.h"
#include "engine/graphics/Particles.h"
#include "engine/world/Object.h"
#include "games/vantorbel/world/ClashMap.h"

namespace Zuvo::Games::Vantorbel
{

/// What flies and flashes in an arena: bolts and their sparks, cores that fail, energy on its way from a shard.
class ArenaEffects final : public Component
{
public:
    explicit ArenaEffects(const ClashArena& arena) : _arena(arena) {}

    void ShowBolt(const Vec3& from, const Vec3& to, int team, bool hasHit);
    /// Each frame: what is left of the cores, 0..1.
    void ShowCores(const std::array<float, 2>& left);
    /// Each frame for each fighter who gains energy, at their feet.
    void ShowEnergy(const Vec3& fighter);

    void Created() override;
    void Update() override;

private:
    struct Beam
    {
        Ref<Object> Shown;
        double Until;
    };
    /// Those of a team's colour.
    struct TeamSparks
    {
        ParticleSystem* Bolt = nullptr;
        ParticleSystem* Rising = nullptr;    ///< From a core that won't last.
        ParticleSystem* Burst = nullptr;     ///< Splinters of a core: a few at each hit, more at each quarter, all when it falls.
        Light* Flash = nullptr;
        float Left = 0.0f;                   ///< Of the core, when last shown.
    };
    struct Shard
    {
        Vec3 Place{0.0f};
        Material* Shine = nullptr;
        double GivesUntil = 0.0;
    };

    ParticleSystem& AddSparks(const ParticleSettings& settings, const Color& color);
    void Pulse(const Shard& shard) const;

    const ClashArena& _arena;
    std::vector<Beam> _beams;
    std::array<TeamSparks, 2> _teams;
    std::vector<Shard> _shards;
    ParticleSystem* _energy = nullptr;
};

}
