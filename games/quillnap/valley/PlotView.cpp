/*
 * Keeps the changing parts of the farms in shared meshes, one per Group. Set stores a farm's new
 * PlotLook and marks the groups whose Changed test sees a difference; Rebuild then draws each
 * marked group afresh into _scratch and copies it to that group's renderer. Nothing shows until
 * Rebuild runs, so several Set calls can come before it. A Group ties its drawing function to the
 * test for the fields that function reads.
 */
#include "games/quillnap/valley/PlotView.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr int Glow = PaletteMesh::Glow, Lit = PaletteMesh::Lit;

// Every field read here must also stand in the PlotDressing test in Groups, or a change to it
// won't be drawn.
void Dressing(PaletteMesh& mesh, const PlotSpec& spec, const PlotLook& look)
{
    const ModelFrame plot{mesh, spec.Local(0, 0), LookRotation(spec.Inward)};
    const Paint colour = PlotColour(spec.Index);
    if (look.Owned)
    {
        // A flag that both ways along the road see
        const ModelFrame flag{mesh, plot.Point(-7.85f, 0, -0.5f), LookRotation(glm::cross(spec.Across, Up))};
        flag.Box({0, 3.9f, 0}, {1.4f, 0.85f, 0.05f}, colour);
        flag.Box({0, 3.6f, 0}, {1.4f, 0.12f, 0.06f}, 0xFFFFFF);
        // Locked comes before Cooling: a farm that is both shows yellow, and green is left for one
        // that is neither.
        plot.Ball({-5, 1.58f, 2}, Vec3(0.6f), look.Locked ? 0xFFC93C : look.Cooling ? 0xFF5A4F : 0x7CFF8A, Glow);
    }
    else
        plot.Ball({-5, 1.58f, 2}, Vec3(0.52f), 0x59606B);
    // Level 11 lights ten green cells and one gold, and leaves one dark; levels above 12 look like
    // 12.
    for (int i = 0; i < 12; ++i)
    {
        const bool reached = i < look.Treadmill;
        plot.Box({5.9f + 0.2f * i, 1.66f, 9.78f}, {0.15f, 0.14f, 0.04f}, !reached ? 0x2B2F38 : i < 10 ? 0x7CFF8A : 0xFFD36B, reached ? Glow : Lit);
    }
    if (look.Treadmill == 0)
        plot.Box({7, 2.1f, 9.75f}, {0.36f, 0.3f, 0.08f}, 0xE8C547, Glow);
    for (int i = 0; i < PlotSpec::IncubatorSpots; ++i)
        EggModels::IncubatorBase(mesh, spec.Incubators[i], look.Owned && i < look.Incubators, colour);
    if (look.Owned && look.Sakura && look.Incubators > 0)
        EggModels::SakuraDressing(mesh, spec.Incubators[0], plot.Turn);
    if (look.Mine)
    {
        EggModels::Gem(mesh, plot.Point(0, 5.35f, 0), 1.1f, 0xFFD36B, Glow);    // on top of the gate: the camera passes below
        plot.Ring({0, 0.04f, 0.4f}, 2.3f, 2.7f, 20, 0xFFD36B, Glow);
    }
}

// The two versions share out the domes, so each is drawn once, in one material: with three
// incubators and Sakura set, Domes<true> draws number 0 and Domes<false> draws 1 and 2.
template <bool Sakura>
void Domes(PaletteMesh& mesh, const PlotSpec& spec, const PlotLook& look)
{
    for (int i = 0; look.Owned && i < std::min<int>(look.Incubators, PlotSpec::IncubatorSpots); ++i)
        if ((look.Sakura && i == 0) == Sakura)
            EggModels::Dome(mesh, spec.Incubators[i]);
}

void Barrier(PaletteMesh& mesh, const PlotSpec& spec, const PlotLook& look)
{
    if (look.Locked)
        mesh.QuadCorners(spec.Gate + Vec3(0, 1.35f, 0), 3.0f * spec.Across, 1.35f * Up, {0, 1}, {3, 1}, {3, 0}, {0, 0});
}

template <int State>
void Belt(PaletteMesh& mesh, const PlotSpec& spec, const PlotLook& look)
{
    // The quad is 2 * 3.45 = 6.9 metres long, and 6.9 / 0.5 = 13.8; a new length needs a new
    // count.
    constexpr float Repeats = 13.8f;    // a stripe each half metre
    if (look.Belt == State)
        mesh.QuadCorners(spec.PadCentre + Vec3(0, 0.075f, 0), 1.45f * spec.Across, 3.45f * spec.Inward, {0, Repeats}, {1, Repeats}, {1, 0}, {0, 0});
}

void Screen(PaletteMesh& mesh, const PlotSpec& spec, const PlotLook& look)
{
    mesh.QuadUv(spec.Local(9.96f, 7) + Vec3(0, 2.5f, 0), 0.9f * spec.Across, 0.65f * Up,
                EggArtKit::PortraitRect(look.Treadmill > 0 ? look.Portrait : EggArtKit::OffPortrait));
}

}

/// One mesh of all farms.
struct PlotView::Group
{
    const char* Name;
    MaterialPtr KitMaterials::*Material;    ///< Null: those of its parts.
    void (*Draw)(PaletteMesh&, const PlotSpec&, const PlotLook&);
    /// Whether it looks another way now.
    bool (*Changed)(const PlotLook& a, const PlotLook& b);
};

const std::array<PlotView::Group, 8> PlotView::Groups{{
    {"PlotDressing", nullptr, Dressing,
     [](const PlotLook& a, const PlotLook& b)
     {
         return a.Owned != b.Owned || a.Locked != b.Locked || a.Mine != b.Mine || a.Cooling != b.Cooling || a.Treadmill != b.Treadmill ||
                a.Incubators != b.Incubators || a.Sakura != b.Sakura;
     }},
    {"IncubatorDomes", &KitMaterials::Glass, Domes<false>,
     [](const PlotLook& a, const PlotLook& b) { return a.Owned != b.Owned || a.Incubators != b.Incubators || a.Sakura != b.Sakura; }},
    {"SakuraDomes", &KitMaterials::SakuraGlass, Domes<true>,
     [](const PlotLook& a, const PlotLook& b) { return a.Owned != b.Owned || a.Incubators != b.Incubators || a.Sakura != b.Sakura; }},
    {"LockBarriers", &KitMaterials::Barrier, Barrier, [](const PlotLook& a, const PlotLook& b) { return a.Locked != b.Locked; }},
    {"BeltsRunning", &KitMaterials::BeltFast, Belt<2>, [](const PlotLook& a, const PlotLook& b) { return a.Belt != b.Belt; }},
    {"BeltsIdle", &KitMaterials::BeltSlow, Belt<1>, [](const PlotLook& a, const PlotLook& b) { return a.Belt != b.Belt; }},
    {"BeltsStill", &KitMaterials::BeltStill, Belt<0>, [](const PlotLook& a, const PlotLook& b) { return a.Belt != b.Belt; }},
    {"TreadmillScreens", &KitMaterials::PortraitGlow, Screen,
     [](const PlotLook& a, const PlotLook& b) { return a.Portrait != b.Portrait || (a.Treadmill == 0) != (b.Treadmill == 0); }},
}};

PlotView::PlotView(Object& root, EggArtKit& kit) : _root(root.AddChild("Plots")), _kit(kit), _scratch(kit)
{
    for (size_t i = 0; i < Groups.size(); ++i)
    {
        const MaterialPtr material = Groups[i].Material ? kit.*Groups[i].Material : nullptr;
        _renderers[i] = &_root.AddChild(Groups[i].Name).Add<MeshRenderer>(MakeMesh(Groups[i].Name), material);
        _renderers[i]->Casting = material ? ShadowCasting::Off : ShadowCasting::On;
    }
    _looks.fill({.Incubators = 2, .Portrait = EggArtKit::OffPortrait});
    // With all marked, the first Rebuild builds each mesh from these looks even if Set was never
    // called.
    _dirty.fill(true);
}

void PlotView::Set(int plot, const PlotLook& look)
{
    if (plot < 0 || plot >= Plots || look == _looks[plot])
        return;
    // Runs before the old look is overwritten, as the tests compare old with new. |= keeps marks
    // from earlier calls that no Rebuild has served yet.
    for (size_t i = 0; i < Groups.size(); ++i)
        _dirty[i] |= Groups[i].Changed(_looks[plot], look);
    _looks[plot] = look;
}

const PlotLook& PlotView::LookOf(int plot) const
{
    static const PlotLook None;
    // The reference leads into _looks, so a later Set shows through it; copy the look to keep the
    // old state.
    return plot >= 0 && plot < Plots ? _looks[plot] : None;
}

void PlotView::Rebuild()
{
    for (size_t i = 0; i < Groups.size(); ++i)
    {
        if (!_dirty[i])
            continue;
        _dirty[i] = false;
        _scratch.Clear();
        for (int plot = 0; plot < Plots; ++plot)
            Groups[i].Draw(_scratch, ValleyLayout::Plot(plot), _looks[plot]);
        std::vector<int> slots;
        _scratch.Fill(*_renderers[i]->Mesh, &slots);
        // A group without a material of its own can use several palette slots, so its list must
        // follow the slots that this build filled.
        if (!Groups[i].Material)
            _renderers[i]->Materials = PaletteMesh::MaterialsOf(_kit, slots);
        // A group with nothing to draw, such as the barriers when no farm is locked, is switched
        // off.
        _renderers[i]->SetEnabled(!slots.empty());
    }
}

}
