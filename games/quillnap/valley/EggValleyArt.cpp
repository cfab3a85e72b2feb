/*
 * Builds the visible valley once and then, each time the camera is told, decides what of it is
 * drawn and how the air looks. Created makes the kit and the light first, fills a canvas with the
 * valley, and then adds sky, plots, curtain, dimension and sides. The setters store how the room
 * stands; UpdateCamera applies most of it, taking either the valley's path or the dimension's.
 * Both paths share one fog, one sun and one set of lamps, so crossing between them has to hand
 * these over.
 */
#include "games/quillnap/valley/EggValleyArt.h"

#include "engine/graphics/Environment.h"
#include "engine/physics/Collider.h"
#include "engine/world/World.h"
#include "games/quillnap/valley/ValleyProps.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Quillnap
{

namespace
{


/// What hangs over a gate would fill the screen of everybody who runs home below it.
void KeepCamerasBelow(Object& parent, const Vec3& centre, const Vec3& size)
{
    Object& part = parent.AddChild("Overhead");
    part.SetLayer(Platform::ZuvoLayers::Overhead());
    part.SetLocalPosition(centre);
    part.Add<BoxCollider>(size);
}

// The fog is global to the engine, so the valley and the dimension each have to set their own
// range when they take over.
void SetFog(float start, float end)
{
    Environment::Fog.Enabled = true;
    Environment::Fog.Mode = FogMode::Linear;
    Environment::Fog.Start = start;
    Environment::Fog.End = end;
}

}

EggValleyArt& EggValleyArt::Build(Object& parent)
{
    Object& object = parent.AddChild("DarudoveArt");
    object.SetPose(Zero, NoRotation);
    return object.Add<EggValleyArt>();
}

void EggValleyArt::Created()
{
    const Platform::App* app = Platform::App::Instance();
    const bool persian = app && app->Loc.IsRtl();
    _kit = std::make_unique<EggArtKit>();
    _light = std::make_unique<ValleyLight>(Owner());
    BuildValley(persian);
    _sky = std::make_unique<ValleySky>(Owner());
    _plots = std::make_unique<PlotView>(Owner(), *_kit);
    _curtain = std::make_unique<GateCurtain>(Owner(), *_kit);
    _dimension = std::make_unique<DimensionArt>(Owner(), *_kit, persian);
    // Has to come after BuildValley, which replaces the whole lantern list with the canvas's;
    // lamps added by the sides before that would be lost.
    _sides = std::make_unique<SidesView>(Owner(), *_kit, [this](const Vec3& at, LampKind kind) { _lanterns.push_back({at, kind}); });

    SetFog(FogStart, FogEnd);
    SetDaylight(1, false);
    UpdateCamera({0, 2, -40}, EggSpace::Main);
}

void EggValleyArt::BuildValley(bool persian)
{
    const GroundColours ground(_hillForm);
    _kit->PaintGround([&](float x, float z) { return ground.GroundAt(x, z); });
    _kit->PaintSidesGround([&](float x, float z) { return ground.SideGroundAt(x, z); });

    constexpr float Size = ChunkGrid::ChunkSize;
    ValleyCanvas canvas(*_kit, persian);
    for (int row = 0; row < ValleyCanvas::ChunkRows; ++row)
        for (int column = 0; column < ValleyCanvas::ChunkColumns; ++column)
        {
            const float x = ValleyCanvas::ChunkMinX + Size * column, z = ValleyCanvas::ChunkMinZ + Size * row;
            // The canvas picks the chunk by position, so the point is taken 1 m inside the square
            // and not on the edge it shares with its neighbours.
            canvas.At({x + 1, 0, z + 1}).Ground(x, z, x + Size, z + Size, 6, 6);
        }
    GroundCover(canvas);
    NorthCliffs(canvas);

    const ValleyLayout& layout = ValleyLayout::Current();
    const LanternSpot lantern = canvas.LanternCallback();
    for (size_t i = 0; i < layout.Props.size(); ++i)
    {
        const Prop& prop = layout.Props[i];
        const int index = static_cast<int>(i);
        // What stands on the hill is modelled once for each look, into separate pieces. A change
        // of form then only switches renderers and builds no meshes.
        if (prop.Biome != ValleyLayout::HillBiome)
            ValleyProps::PropInto(canvas.At(prop.Position), prop, index, prop.Position, lantern);
        else
            for (const HillLook look : {HillLook::Light, HillLook::Shadow})
                ValleyProps::HillPropInto(canvas.Hill(look, prop.Position), prop, index, look, prop.Position, lantern);
    }
    for (const Nest& nest : layout.Nests)
    {
        if (nest.Biome != ValleyLayout::HillBiome)
            EggModels::Nest(canvas.At(nest.Position), nest.Position, nest.Biome, nest.Index, 0);
        else
            for (const HillLook look : {HillLook::Light, HillLook::Shadow})
                EggModels::Nest(canvas.Hill(look, nest.Position), nest.Position, nest.Biome, nest.Index, static_cast<int>(look));
    }
    for (int biome = 0; biome < ValleyLayout::BiomeCount; ++biome)
    {
        GateArch(canvas, biome);
        const float gate = ValleyLayout::Biomes[biome].Near;
        // The lower box spans heights 4.9 to 8.9 and the wide one 8.9 to 10.1, so they meet
        // without a slit between them.
        KeepCamerasBelow(Owner(), {0, 6.9f, gate}, {16.6f, 4, 0.5f});
        KeepCamerasBelow(Owner(), {0, 9.5f, gate}, {41.2f, 1.2f, 1.3f});
    }
    for (int plot = 0; plot < ValleyLayout::PlotCount; ++plot)
        PlotStatic(canvas, plot);
    Plaza(canvas);
    Mouth(canvas);
    Waters(canvas);
    Landmarks(canvas);

    _chunks.Add(Owner(), "Chunk", canvas.Chunks);
    _cover.Add(Owner(), "Cover", canvas.Cover);
    _cover.SetShadows(false);
    for (const ValleyCanvas::Surface& surface : canvas.Surfaces)
        _chunks.Add(ShowPiece(Owner(), surface.Name, surface.Shape, surface.Material));
    for (size_t i = 0; i < canvas.HillPieces.size(); ++i)
    {
        // Nothing was drawn into this piece, so it needs no renderer.
        if (!canvas.HillPieces[i])
            continue;
        // There are four pieces for each look, two sides of two halves. Index 6 gives look 6 / 4 =
        // 1, and 6 / 2 = 3 is odd, so it lies east.
        const auto look = static_cast<HillLook>(i / 4);
        const bool east = i / ValleyCanvas::HillHalves % 2 == 1;
        // The ground area is taken once from the bounds here, so the culling relies on the pieces
        // staying where they are.
        if (MeshRenderer* renderer = ShowPiece(Owner(), look == HillLook::Light ? "Hill light" : "Hill shadow", *canvas.HillPieces[i]))
            _hill.push_back({renderer, look, east, GroundArea::Of(renderer->WorldBounds())});
    }

    // Over the rift's altar
    const Vec3 altar = ValleyLayout::StallOf(StallKind::RiftAltar).Position;
    Object& tear = _kit->Spawn(Owner(), "AltarTear", _kit->TearMesh(), altar + Vec3(0, 0.3f, 0), Euler(0, 25, 0), {2.4f, 2.3f, 2.4f}, _kit->Rift);
    tear.Get<MeshRenderer>()->Casting = ShadowCasting::Off;
    // Joins the chunks so that it is culled with the valley and hidden with it when the camera
    // goes to the dimension.
    _chunks.Add(tear.Get<MeshRenderer>());

    // The canvas ends with this method, so its spots are moved out, after the last step that draws
    // into it.
    _lanterns = std::move(canvas.Lanterns);
    _lab = std::move(canvas.Lab);
}

void EggValleyArt::SetDaylight(float daylight, bool lanternsLit)
{
    // Only the change from unlit to lit forgets the lamps, as this may be called again with the
    // same state.
    if (lanternsLit && !_lit)
        _light->ForgetLamps();
    _lit = lanternsLit;
    _daylight = Clamp01(daylight);
    _kit->Lantern->BaseColor = Color::Hex(_lit ? 0xFFC857 : 0x6A5A3A);
    // The dimension uses the same lamps for its own lanterns, by day too, so they stay on there.
    // SwitchSpace calls this again on the way back, and then they go off if the valley is unlit.
    if (!_lit && !_inDimension)
        _light->SwitchLampsOff();
}

void EggValleyArt::SetHillForm(HillForm form)
{
    // A value beyond the last form is ignored, like a form that is already shown.
    if (form == _hillForm || form > HillForm::Merged)
        return;
    _hillForm = form;
    const GroundColours ground(form);
    const float to = ValleyLayout::Biomes[ValleyLayout::ForestBiome].Near + 2;
    // Only the strip from the hill's first ground to 2 m past the forest's near edge is painted
    // again. The hill's pieces are not touched here: the next UpdateCamera picks their look from
    // the stored form.
    _kit->RepaintGround([&](float x, float z) { return ground.GroundAt(x, z); }, SidesView::HillGroundFromZ, to);
    _kit->RepaintSidesGround([&](float x, float z) { return ground.SideGroundAt(x, z); }, SidesView::HillGroundFromZ, to);
    _light->ForgetLamps();
}

void EggValleyArt::UpdateCamera(const Vec3& camera, EggSpace space)
{
    // Stored before the space is switched, because SwitchSpace hands this position to the curtain.
    _camera = camera;
    if (const bool dimension = space != EggSpace::Main; dimension != _inDimension)
        SwitchSpace(dimension);
    if (_inDimension)
    {
        // The dimension's moon is the valley's sun light, lent for as long as the camera is here.
        // Nothing of the valley is culled or lit on this path.
        SetAir(_dimension->Step(camera, BloodMoon, Clock::Delta(), _light->Sun()));
        _light->PlaceLamps(camera, _dimension->Lanterns(), _hillForm);
        return;
    }
    _chunks.Cull(camera, DrawDistance);
    _cover.Cull(camera, CoverDistance);
    // The look is asked for each side of the hill, so east and west needn't show the same one.
    // Pieces of the other look stay off however near they are.
    for (const HillPiece& piece : _hill)
        piece.Renderer->SetEnabled(HillLookOf(_hillForm, piece.East) == piece.Look && piece.Area.DistanceSq(camera) <= DrawDistance * DrawDistance);
    const Air air = ValleyAir(camera.z);
    SetAir(air);
    _sky->Paint(air.Fog, _daylight);
    _light->ApplyValleySun(_daylight, air.Ambient);
    // Comes after ApplyValleySun, since the sides read the sun's direction and shadow mode from
    // the light itself.
    _sides->Update(camera, _hillForm, _light->Sun().Owner().ForwardAxis(), _light->Sun().Shadows != LightShadows::None);
    _curtain->Follow(camera);
    if (_lit)
        _light->PlaceLamps(camera, _lanterns, _hillForm);
}

void EggValleyArt::SwitchSpace(bool toDimension)
{
    // Set first, because SetDaylight below switches the lamps off only when this is already false.
    _inDimension = toDimension;
    if (toDimension)
    {
        _chunks.Hide();
        _cover.Hide();
        _sides->Hide();
        for (const HillPiece& piece : _hill)
            piece.Renderer->SetEnabled(false);
        SetFog(DimensionArt::FogStart, DimensionArt::FogEnd);
    }
    else
    {
        // Chunks, cover and hill pieces need no call to show again: UpdateCamera culls them right
        // after this returns.
        SetFog(FogStart, FogEnd);
        SetDaylight(_daylight, _lit);
    }
    _dimension->Show(toDimension);
    _sky->Show(!toDimension);
    _plots->Show(!toDimension);
    _curtain->ChangeSpace(_camera, toDimension);
    // The lamps now serve another list of lanterns, so what they stood at before no longer counts.
    _light->ForgetLamps();
}

Air EggValleyArt::ValleyAir(float z) const
{
    const Air air = ValleyLight::AirAt(z, _daylight, _hillForm);
    const float bloom = Clamp01(Bloom);
    const Color fog = Zuvo::Lerp(Color::Hex(0x4A2A48), Color::Hex(0xF9D3E2), _daylight);
    const Color ambient = Zuvo::Lerp(Color::Hex(0x4A3458), Color::Hex(0xB8909E), _daylight);
    // Even a full bloom only tints: at 0.5 the fog goes 15% of the way to its pink and the ambient
    // light 11%. The pinks themselves follow the daylight.
    return {Zuvo::Lerp(air.Fog, fog, 0.3f * bloom), Zuvo::Lerp(air.Ambient, ambient, 0.22f * bloom)};
}

void EggValleyArt::SetAir(const Air& air)
{
    // Kept as well for the camera, which clears to this colour so that the far edge melts into the
    // fog.
    _fogColour = Environment::Fog.Tint = air.Fog;
    Environment::Ambient = AmbientSettings(air.Ambient);
}

void EggValleyArt::LateUpdate()
{
    // Time counts from when this was built and is subtracted as a double, so the float stays
    // fine-grained even if the clock has run for long.
    _kit->Animate(static_cast<float>(Clock::Time() - _builtAt), Clock::Delta());
    _plots->Rebuild();
}

// The fog would outlast this object, as it belongs to the engine's environment.
void EggValleyArt::Destroyed() { Environment::Fog.Enabled = false; }

}
