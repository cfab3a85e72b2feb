#include "games/survival/views/CampView.h"

#include "games/survival/forest/ForestColors.h"
#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "games/survival/logic/items/Crafting.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/Scenery.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace ForestColors;
using enum Platform::Shape;

namespace
{

constexpr Color BuildHere = Color::Hex(0xFFD966, 0.3f), PlantHere = Color::Hex(0xBFE673, 0.3f);
constexpr uint32_t Blankets[] = {0x3F6A5A, 0x7A4B6B, 0x8A5A2E, 0x3E557E};
constexpr uint8_t AllRadioParts = 7;

constexpr Piece Barricade[] = {
    {Cube, Rgb(Wood), {0, 0.4f, 0}, {4, 0.35f, 0.2f}, {0, 0, 4}},
    {Cube, Rgb(LogBark), {0, 0.85f, 0}, {4, 0.35f, 0.2f}, {0, 0, -4}},
    {Cube, Rgb(Wood), {0, 1.3f, 0}, {4, 0.35f, 0.2f}, {0, 0, 4}},
    {Cube, Rgb(LogBark), {0, 1.75f, 0}, {4, 0.35f, 0.2f}, {0, 0, -4}},
    {Cylinder, Rgb(WoodDark), {-1.5f, 1.05f, -0.16f}, {0.2f, 1.05f, 0.2f}},
    {Cylinder, Rgb(WoodDark), {1.5f, 1.05f, -0.16f}, {0.2f, 1.05f, 0.2f}},
    {Cone, Rgb(LogEnd), {-0.8f, 0.5f, 0.1f}, {0.16f, 1.3f, 0.16f}, {62, 0, 0}},
    {Cone, Rgb(LogEnd), {0, 0.5f, 0.1f}, {0.16f, 1.3f, 0.16f}, {62, 0, 0}},
    {Cone, Rgb(LogEnd), {0.8f, 0.5f, 0.1f}, {0.16f, 1.3f, 0.16f}, {62, 0, 0}},
};

/// Its outline shines on the ground where something could be built.
Object& AddGhost(Object& parent, const Vec3& place, const Vec3& size, const Quat& turn, const Color& color)
{
    constexpr float Thin = 0.045f;
    const auto light = ZuvoMaterials::NewFade(nullptr, color);
    Scenery outline;
    for (const float side : {-0.5f, 0.5f})
    {
        outline.Add(PrimitiveType::Cube, light, Forward * (side * size.z), {size.x, 0.01f, Thin});
        outline.Add(PrimitiveType::Cube, light, Right * (side * size.x), {Thin, 0.01f, size.z});
    }
    Object& ghost = parent.AddChild("Ghost");
    ghost.SetLocalPose(place + Up * 0.05f, turn);
    outline.Finish(ghost, false);
    return ghost;
}

}

CampView::CampView(const SurvivalRunner& runner, Object& root) : _runner(runner), _root(root)
{
    AddBarricades();
    _radioBeacon = Build::Part(root, "RadioBeacon", PrimitiveType::Sphere, ZuvoMaterials::Glow(Color::Hex(0xE2574C)),
                               SurvivalLayout::RadioTower + Up * 10.4f, Vec3(0.6f));
    Halo::Add(*_radioBeacon, std::span(&Zero, 1), 7, Color::Hex(0xE2574C, 0.6f));
}

void CampView::AddBarricades()
{
    for (int socket = 1; BarricadeView* place = _runner.Forest()->Barricade(socket); ++socket)
    {
        Scenery planks;
        planks.Add(Barricade, Mat4(1.0f));
        place->Built = place->Owner().AddChild("Built");
        planks.Finish(*place->Built);
        place->Ghost = AddGhost(place->Owner(), Zero, BarricadeView::Size, NoRotation, BuildHere);
        place->Set(place->IsBuilt(), 1);
    }
    for (const BarricadeNetState& state : _runner.Barricades)
        if (BarricadeView* place = _runner.Forest()->Barricade(state.SocketId))
            place->Set(state.Built, static_cast<float>(state.Health) / _runner.Config().BarricadeHealth);
}

void CampView::Show(const Moment& now)
{
    const MissionNetState& mission = *now.Mission;
    const bool someoneWaits =
        std::ranges::any_of(_runner.ScoutStates, [](const ScoutNetState& scout) { return scout.State == ScoutState::WaitingForBed; });
    SetBeds(mission.BedMask, _runner.ScoutStates.Count() > 0 && (someoneWaits || mission.BenchLevel > 1));
    SetPlots(mission.BenchLevel >= Crafting::Get(RecipeId::FarmPlot)->MinBench);
    ShowRadio(now);
}

/// It blinks once it could call, and shines once it has.
void CampView::ShowRadio(const Moment& now)
{
    constexpr float Blink = 1.2f;
    _radioBeacon->SetActive(now.Mission->RadioMask == AllRadioParts && (now.Mission->Transmitted || Wrap(now.Time, Blink) < Blink / 2));
}

// Beds

void CampView::SetBeds(int mask, bool ghosts)
{
    for (size_t bed = 0; bed < _beds.size(); ++bed)
    {
        const Vec3& spot = ScoutPlan::BedSpots[bed];
        const bool isBuilt = mask >> bed & 1, isGhost = ghosts && !isBuilt;
        if (isBuilt && !_beds[bed])
            _beds[bed] = MakeBed(bed);
        if (isGhost && !_bedGhosts[bed])
            _bedGhosts[bed] = AddGhost(_root, spot, {1, 0, 2}, AngleAxis(ForestLayout::FacingCamp(spot), Up), BuildHere);
        if (_beds[bed])
            _beds[bed]->SetActive(isBuilt);
        if (_bedGhosts[bed])
            _bedGhosts[bed]->SetActive(isGhost);
    }
}

Object& CampView::MakeBed(size_t bed) const
{
    const Piece pieces[] = {
        {Cube, Rgb(Wood), {0, 0.16f, 0}, {1, 0.18f, 2}},
        {Cube, Rgb(WoodDark), {0, 0.4f, -0.96f}, {1, 0.62f, 0.1f}},
        {Cube, Rgb(Canvas), {0, 0.3f, 0.02f}, {0.9f, 0.1f, 1.84f}},
        {Cube, Blankets[bed % std::size(Blankets)], {0, 0.36f, 0.32f}, {0.94f, 0.06f, 1.16f}},
        {Cube, 0xE6DFD0, {0, 0.41f, -0.68f}, {0.6f, 0.1f, 0.32f}},
    };
    const Vec3& spot = ScoutPlan::BedSpots[bed];
    Object& object = _root.AddChild("Bed");
    object.SetLocalPose(spot, AngleAxis(ForestLayout::FacingCamp(spot), Up));
    Scenery made;
    made.Add(pieces, Mat4(1.0f));
    made.Finish(object);
    return object;
}

// Garden

void CampView::SetPlots(bool ghosts)
{
    for (size_t id = 0; id < _plots.size(); ++id)
    {
        PlotNetState state;
        for (const PlotNetState& plot : _runner.Plots)
            if (plot.Id == id)
                state = plot;
        Plot& plot = _plots[id];
        const bool isGhost = ghosts && !state.Built;
        if (isGhost && !plot.Ghost)
            plot.Ghost = AddGhost(_root, Farming::PlotSpots[id], {Farming::PlotWidth, 0, Farming::PlotDepth}, NoRotation, PlantHere);
        if (plot.Ghost)
            plot.Ghost->SetActive(isGhost);
        if (state == plot.State)
            continue;
        plot.State = state;
        if (plot.Shown)
            plot.Shown->Destroy();
        plot.Shown = state.Built ? Ref<Object>(MakePlot(state)) : Ref<Object>();
    }
}

Object& CampView::MakePlot(const PlotNetState& plot) const
{
    const float growth = static_cast<float>(plot.Growth) / 255;
    Scenery pieces;
    const auto add = [&](Platform::Shape shape, const Color& color, const Vec3& place, const Vec3& size)
    { pieces.Add(Piece{shape, Rgb(color), place, size}); };
    add(Cube, Wood, {0, 0.06f, 0}, {1.56f, 0.12f, 1.76f});
    add(Cube, plot.Watered ? SoilWet : Soil, {0, 0.125f, 0}, {1.4f, 0.03f, 1.6f});
    if (plot.Crop == CropKind::Pumpkin)
    {
        const float size = 0.46f * growth + 0.14f;
        add(Cube, Leaf, {0, 0.16f, 0}, {1.12f, 0.04f, 0.12f});
        add(Cube, Leaf, {0.32f, 0.17f, 0.3f}, {0.32f, 0.03f, 0.3f});
        add(Cube, Leaf, {-0.35f, 0.17f, -0.28f}, {0.3f, 0.03f, 0.3f});
        add(Gourd, plot.Ripe() ? PumpkinRipe : Lerp(PumpkinYoung, PumpkinRipe, 0.6f * growth), {0, 0.4f * size + 0.14f, 0}, Vec3(1, 0.8f, 1) * size);
        add(Cube, WoodDark, {0, 0.8f * size + 0.18f, 0}, {0.05f, 0.1f, 0.05f});
    }
    if (plot.Crop == CropKind::Carrot)
        for (const float x : {-0.3f, 0.3f})
            for (const float z : {-0.5f, 0.0f, 0.5f})
            {
                const float high = 0.32f * growth + 0.05f;
                add(Cone, Leaf, {x, 0.14f, z}, {0.2f, high, 0.2f});
                if (plot.Ripe())
                    add(Cube, CarrotTop, {x, 0.165f, z}, {0.11f, 0.05f, 0.11f});
            }
    Object& object = _root.AddChild("Plot");
    object.SetLocalPosition(Farming::PlotSpots[plot.Id]);
    pieces.Finish(object);
    return object;
}

}
