/*
 * Turns a description of an egg and its pose into instances for the stage: shell first, then cage
 * or spots, outline, and whatever moves around it. Nothing is remembered about an egg between
 * calls; the moving parts are formulas of the time and place that the caller hands in. The one
 * thing kept is a table of shell sets by species, filled as species turn up.
 */
#include "games/quillnap/views/valley/EggPainter.h"

namespace Zuvo::Games::Quillnap
{

EggPainter::EggPainter(ViewStage& stage)
    : _stage(stage), _kit(stage.Kit), _gold(stage.Gems(SparkColours::Gold)), _ghost(stage.Gems(SparkColours::Ghost)),
      _spots(stage.Set(_kit.SpotsMesh())), _halos(stage.Set(_kit.HaloMesh())), _cages(stage.Set(_kit.ExperimentCageMesh()))
{
}

bool EggPainter::IsGhost(const ShownEgg& egg)
{
    return egg.Kind == EggKind::Secret && egg.Species == SpeciesCatalog::Echo.Index;
}

void EggPainter::Draw(const ShownEgg& egg, const Vec3& at, const Quat& turn, float scale, float time)
{
    // Has to come first: ShellOf uses the species as an index into _shells without a check of its
    // own.
    if (!SpeciesCatalog::At(egg.Species))
        return;
    const Mat4 place = Compose(at, turn, Vec3(scale));
    ShellOf(egg).Add(place);
    if (egg.Kind == EggKind::Experiment)
        _cages.Add(place);
    if (egg.Kind == EggKind::Nest && egg.Infested)
        _spots.Add(place);
    Rim(egg, at, turn, scale);
    if (egg.Luminous)
        Shine(at, scale, time);
    // A ghost's egg is of the Secret kind too, so it must be asked for first, or it would get the
    // golden grain instead of the wisp.
    if (IsGhost(egg))
        Breathe(at, scale, time);
    else if (egg.Kind == EggKind::Secret)
        Wind(at, scale, Wrap(0.07f * at.z + 0.5f * time, 1), -0.05f, 0.55f);
}

InstanceSet& EggPainter::ShellOf(const ShownEgg& egg)
{
    switch (egg.Kind)
    {
    case EggKind::Monster: return _stage.Set(_kit.MonsterEggMesh());
    case EggKind::Rift: return _stage.Set(_kit.RiftEggMesh());
    case EggKind::Lab: return _stage.Set(_kit.LabEggMesh());
    case EggKind::Extinct: return _stage.Set(_kit.ExtinctEggMesh());
    case EggKind::Pumpkin: return _stage.Set(_kit.PumpkinEggMesh());
    case EggKind::Secret: return _stage.Set(IsGhost(egg) ? _kit.GhostEggMesh() : _kit.SecretEggMesh());
    default:
        break;
    }
    // A reference to the table's slot, so that the assignment below fills it for the next egg of
    // this species.
    InstanceSet*& shell = _shells[egg.Species];
    if (!shell)
        shell = &_stage.Set(_kit.EggMesh(egg.Species));
    return *shell;
}

/// The outline stands off as far as the shell is thick.
void EggPainter::Rim(const ShownEgg& egg, const Vec3& at, const Quat& turn, float scale)
{
    float off = 1;
    Rarity rarity = egg.Rarity;
    switch (egg.Kind)
    {
    case EggKind::Nest: break;
    case EggKind::Experiment: off = 1.05f; break;
    case EggKind::Pumpkin: off = 1.06f; break;
    case EggKind::Secret: off = 1.1f; rarity = Rarity::Secret; break;
    case EggKind::Monster: off = 1.08f; [[fallthrough]];
    default: rarity = Rarity::Common; break;
    }
    const int index = static_cast<int>(rarity);
    // Being luminous wins over rarity, so a luminous egg has a rim even where the switch made it
    // Common. The index is tested before it picks from Rims; without a material there is no rim.
    const MaterialPtr& material = egg.Luminous                                     ? _kit.LuminousRim
                                  : Rarities::Glows(rarity) && index < Rarities::Count ? _kit.Rims[index]
                                                                                   : nullptr;
    if (material)
        _stage.Batch(_kit.RimMesh(), material).Add(at, turn, Vec3(scale * off));
}

void EggPainter::Wind(const Vec3& at, float scale, float share, float from, float height)
{
    // As share goes from 0 to 1 the grain turns 8 radians, about one and a quarter rounds, and
    // shrinks to nothing, which hides its jump back to the start. Halfway its size is 0.025 of the
    // scale.
    const Vec3 way = EggModels::Around(8 * share, 0.19f, from + height * share);
    _gold.Add(at + way * scale, Euler(45, 360 * share, 45), Vec3(0.05f * scale * (1 - share)));
}

void EggPainter::Breathe(const Vec3& at, float scale, float time)
{
    // The x of the place shifts the cycle, so that neighbours don't breathe in step; one takes
    // about 2.2 seconds.
    const float rise = Wrap(0.05f * at.x + 0.45f * time, 1), size = 0.05f * scale * (1 - rise);
    _ghost.Add(at + Vec3(0.1f * std::sin(6 * rise), 0.15f + 0.5f * rise, 0) * scale, Euler(45, 80 * time, 45), {size, 1.5f * size, size});
}

void EggPainter::Shine(const Vec3& at, float scale, float time)
{
    _halos.Add(at + Up * (scale * 0.36f + 0.03f * std::sin(2.4f * time)), Euler(0, 30 * time, 0), Vec3(0.28f * scale));
    Wind(at, scale, Wrap(0.13f * at.x + 0.6f * time, 1), -0.1f, 0.6f);
}

}
