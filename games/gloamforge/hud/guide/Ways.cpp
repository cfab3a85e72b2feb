#include "games/gloamforge/hud/guide/Ways.h"

#include "games/gloamforge/logic/stage/shared/Bodies.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

/// With one foot on an edge too, but not in the middle of a jump.
std::optional<Cell> StandsIn(const CraftMoment& m)
{
    constexpr float Foot = 0.3f;    // metres
    for (const Vec3& foot : {Vec3(0.0f), Vec3(Foot, 0, Foot), Vec3(-Foot, 0, Foot), Vec3(Foot, 0, -Foot), Vec3(-Foot, 0, -Foot)})
        if (const Cell cell = Bodies::StandCellOf(m.Feet + foot); m.Grid->CanStand(cell, 2) && (foot.x == 0.0f || m.Me->Motor()->IsGrounded()))
            return cell;
    return std::nullopt;
}

/// Rock around them, or over them. A ditch goes on to both sides.
bool IsInCave(const VoxelGrid& grid, const Cell& feet)
{
    constexpr int Near = 4, NearlyAll = 6;    // blocks, of eight directions
    int walls = 0;
    for (int x = -1; x <= 1; ++x)
        for (int z = -1; z <= 1; ++z)
            for (int away = 1; away <= Near && (x != 0 || z != 0); ++away)
                if (Footpath::HasRoof(grid, feet.Offset(x * away, 1, z * away)))
                {
                    ++walls;
                    break;
                }
    return walls >= NearlyAll;
}

}

bool Ways::IsCrystalDone(const CraftMoment& m) const
{
    return Crystal && m.Clock.Part == DayPart::Day && !Crystal->IsAwake && m.Session.IsLit(Crystal->At);
}

void Ways::Look(const CraftMoment& m, const CraftWorldView* view)
{
    if (!m.Grid)
        return;
    if (view)
        Choose(m, *view);
    if (m.Me)
        Find(m);
}

void Ways::Choose(const CraftMoment& m, const CraftWorldView& view)
{
    constexpr float Reach = 40.0f;    // metres
    const auto isLit = [&m](const Vec3& crystal) { return m.Session.IsLit(crystal); };
    Crystal = NextCrystal{*m.Grid, m.Spec, m.Clock, view.Crystals(), isLit}.From(m.Feet, Reach, Crystal);
    Awake = view.AwakeCrystalsWithin(m.Feet, Reach);
}

/// Out of a cave they dig to a buried one; over ground they come to the place above it.
void Ways::Find(const CraftMoment& m)
{
    constexpr float Near = 4.0f;    // metres
    const std::optional<Cell> feet = StandsIn(m);
    if (!feet)
        return;
    InCave = IsInCave(*m.Grid, *feet);
    const bool canDigIt = m.Pack.Pickaxe() >= m.Spec.CrystalTier;
    if (!Crystal || IsCrystalDone(m) || !canDigIt || m.Pack.Has(Item::Crystal) || m.GroundTo(Crystal->At) <= Near)
    {
        _toCrystal.Forget();
        _crystal.reset();
        ToCrystal.reset();
        Home = m.Pack.Has(Item::Crystal) || InCave ? _home.To(m.Gen->Beacon, m, *feet) : std::nullopt;
        return;
    }
    const Cell at = Cell::Of(Crystal->At);
    if (std::exchange(_crystal, at) != at)
        _besideCrystal = Crystal->IsOpen || InCave ? at : Cell{at.X, m.Grid->Surface(at.X, at.Z), at.Z};
    ToCrystal = _toCrystal.To(_besideCrystal, m, *feet);
    _home.Forget();
    Home.reset();
}

}
