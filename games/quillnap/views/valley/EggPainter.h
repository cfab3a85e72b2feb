#pragma once

#include "games/quillnap/views/EggView.h"

namespace Zuvo::Games::Quillnap
{

/// An egg as it is shown, wherever it is.
struct ShownEgg
{
    int Species = -1;    ///< One outside the catalogue isn't drawn.
    Logic::Rarity Rarity{};
    EggKind Kind = EggKind::Nest;
    bool Infested = false, Luminous = false;

    ShownEgg() = default;
    explicit ShownEgg(const NestNet& nest)
        : Species(nest.Species), Rarity(static_cast<Logic::Rarity>(nest.Rarity)), Infested(nest.IsInfested())
    {
    }
    /// From an incubator or a player's hands.
    template <typename Net>
    explicit ShownEgg(const Net& egg)
        : Species(egg.Species), Rarity(static_cast<Logic::Rarity>(egg.Rarity)), Kind(egg.EggKindOf()), Infested(egg.IsInfested()),
          Luminous(egg.IsLuminous())
    {
    }
};

/// Draws eggs: the shell by kind, the outline of the rare ones, and what flies around the special ones.
class EggPainter
{
public:
    explicit EggPainter(ViewStage& stage);

    void Draw(const ShownEgg& egg, const Vec3& at, const Quat& turn, float scale, float time);

private:
    /// The lost dog's.
    static bool IsGhost(const ShownEgg& egg);
    InstanceSet& ShellOf(const ShownEgg& egg);
    void Rim(const ShownEgg& egg, const Vec3& at, const Quat& turn, float scale);
    /// One golden grain that winds up around the egg, again and again.
    void Wind(const Vec3& at, float scale, float share, float from, float height);
    /// A wisp that leaves a ghost's egg at its tip.
    void Breathe(const Vec3& at, float scale, float time);
    void Shine(const Vec3& at, float scale, float time);

    ViewStage& _stage;
    EggArtKit& _kit;
    std::array<InstanceSet*, SpeciesCatalog::Count> _shells{};    // made when first seen
    InstanceSet& _gold;
    InstanceSet& _ghost;
    InstanceSet& _spots;
    InstanceSet& _halos;
    InstanceSet& _cages;
};

}
