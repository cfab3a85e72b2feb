/*
 * Builds all that is seen of a course in `Created` and poses what moves in `LateUpdate`. Still
 * pieces gather in one `Scenery` that is joined at the end, while movers, blinkers and arms get an
 * object apiece, and the gates and the bridge one for each group. The lists of objects keep the
 * order of the course's lists, because `LateUpdate` pairs them by index. Time comes from the
 * world, so what is seen follows the same clock as the local runner.
 */
#include "games/parkour/world/CourseView.h"

#include "base/Random.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Light.h"
#include "games/parkour/logic/course/CloudShape.h"
#include "games/parkour/world/ParkourWorld.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/Lamps.h"

namespace Zuvo::Games::Parkour
{

namespace
{

constexpr Color Mint = Color::Hex(0x94D2BD), GatePurple{0.55f, 0.42f, 0.94f}, Bulb = Color::Hex(0xFFF1B0);

constexpr float Tile = 1.75f;            ///< Metres along a side, about.
constexpr float TrimWidth = 0.14f;
constexpr int CloudsPerLeg = 40;
constexpr double FlickerRate = 6.0;      ///< Blinkers that are gone show through, so that nobody forgets where they were.

/// What all clouds are made of: one large puff, and small ones on it.
const std::shared_ptr<Mesh>& PuffMesh(bool isLarge)
{
    const auto make = [](int splits)
    {
        const CloudShape shape = CloudShape::Build(splits);
        MeshData data;
        data.Clear();
        for (const uint32_t corner : shape.Triangles)    // each with corners of its own, so that it has edges
        {
            // Corners are copied rather than shared, so the indices simply count 0, 1, 2 and so
            // on. Shared corners would get averaged normals and the facets would look round.
            data.Triangles[0].push_back(static_cast<uint32_t>(data.Positions.size()));
            data.Positions.push_back(shape.Corners[corner]);
        }
        data.RecalculateNormals();
        return MakeMesh("Cloud", std::move(data));
    };
    // Both meshes are built at the first call, whichever is asked for, and then shared by all
    // clouds.
    static const std::shared_ptr<Mesh> large = make(2), small = make(1);
    return isLarge ? large : small;
}

}

void CourseView::Created()
{
    const std::unique_ptr<CourseTheme> theme = CourseTheme::For(*_course);
    Scenery still;
    for (const StaticBlock& block : _course->Blocks)
        block.Decor ? theme->AddBlock(still, block) : AddDeck(still, block, theme->Accent);
    theme->AddScenery(still);
    AddMovers(*theme);
    AddBlinkers(still);
    AddArms(*theme);
    AddGates();
    AddBridge();
    AddMarkers(still, *theme);
    AddStart(still);
    AddFinish(still);
    // The last use of `still`: whatever should be joined with the still scenery has to be added
    // above this line.
    still.FinishCells(Owner(), "Scenery");
    AddClouds(theme->Haze);
    // Needs the theme's list of lanterns complete, so it comes after the blocks, the scenery and
    // the markers, all of which can put up lamps.
    AddLight(*theme);
    theme->AddSkyline(Owner().AddChild("Sky").Add<Platform::Sky>());
    _rendering = Camera::Rendering.Subscribe([this](Camera& camera) { KeepSkyBehind(camera); });
}

void CourseView::Destroyed()
{
    // The fog is a global setting and no child of this object, so it would otherwise outlast the
    // course.
    Environment::Fog.Enabled = false;
}

/// What the fog has taken must not stand out against the sky.
void CourseView::KeepSkyBehind(Camera& camera)
{
    if (camera.Owner().IsMainCamera)
        camera.Background = _look.Fog;
}

// What stands still

void CourseView::AddDeck(Scenery& to, const StaticBlock& deck, const Color& accent) const
{
    to.Add(PrimitiveType::Cube, Lit(_look.Deck * 0.8f, 0.3f), deck.Center, deck.Size);
    AddTrim(to, deck.Center, deck.Size);

    // Tiles of three shades, never twice in the same pattern
    const int columns = std::max(1, RoundToInt(deck.Size.x / Tile)), rows = std::max(1, RoundToInt(deck.Size.z / Tile));
    const float width = deck.Size.x / static_cast<float>(columns), depth = deck.Size.z / static_cast<float>(rows);
    // Seeded from the deck itself and not from a clock, so a deck keeps its tiles when the course
    // is built again.
    Random random(static_cast<uint64_t>(deck.Center.z * 64.0f) + static_cast<uint64_t>(columns));
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
        {
            // The share of the arch colour is 0.2, 0.28 or 0.36 on one half of the chequerboard
            // and 0.34, 0.42 or 0.5 on the other. About one tile in four then takes 30 % of the
            // accent.
            Color tint =
                Lerp(_look.Deck, _look.Arch, 0.2f + 0.14f * static_cast<float>((row + column) % 2) + 0.08f * static_cast<float>(random.Below(3)));
            if (random.Below(4) == 0)
                tint = Lerp(tint, accent, 0.3f);
            // Centres start half a tile in from the edge: 8 m in 5 columns gives -3.2, -1.6, 0,
            // 1.6 and 3.2. The 2 cm of height keep the tiles from flickering against the top of
            // the deck.
            const Vec3 place(deck.Center.x - deck.Size.x * 0.5f + width * (static_cast<float>(column) + 0.5f), deck.Top() + 0.02f,
                             deck.Center.z - deck.Size.z * 0.5f + depth * (static_cast<float>(row) + 0.5f));
            // The plane is scaled by a tenth of the wanted size, as its mesh measures 10 m a side:
            // 1.6 m becomes 0.16.
            to.Add(PrimitiveType::Plane, Lit(tint, 0.3f), place, {width * 0.1f, 1, depth * 0.1f});
        }
}

void CourseView::AddTrim(Scenery& to, const Vec3& center, const Vec3& size) const
{
    const bool isSnow = _look.Decor == DecorKind::Frost;
    const float height = isSnow ? 0.2f : 0.1f;
    const auto& paint = isSnow ? Lit(_look.Trim, 0.05f) : Glow(_look.Trim);
    // Lifts the upper side of the frame 3 cm above the box, 1 cm higher than the tiles of a deck,
    // so it covers their edges.
    const Vec3 top = center + Up * (size.y * 0.5f - height * 0.5f + 0.03f);
    for (const float side : {-1.0f, 1.0f})
    {
        // The bars stick out 2.5 cm beyond the box, so that their faces don't coincide with its
        // sides. On a box 8 m wide the centre is at 3.955 and the outer face at 4.025.
        to.Add(PrimitiveType::Cube, paint, top + Vec3(side * (size.x - TrimWidth + 0.05f) * 0.5f, 0, 0), {TrimWidth, height, size.z + 0.05f});
        to.Add(PrimitiveType::Cube, paint, top + Vec3(0, 0, side * (size.z - TrimWidth + 0.05f) * 0.5f), {size.x + 0.05f, height, TrimWidth});
    }
}

// Takes the theme as changeable because `AddLamp` adds to its lanterns; the lamps at checkpoints
// thereby get light of their own.
void CourseView::AddMarkers(Scenery& to, CourseTheme& theme) const
{
    for (const Vec3& place : _course->CheckpointMarkers)
    {
        theme.AddLamp(to, place - Right * 1.2f, CourseTheme::PolePurple, _look.Blink, PrimitiveType::Cube, 0.35f);
        to.Add(PrimitiveType::Cylinder, Glow(Mint), place + Up * 0.03f, {2.2f, 0.02f, 2.2f});
    }
    // The positions of the switches lie above the floor, so their discs are drawn 0.55 m lower.
    if (_course->HasShortcut)
        for (const Vec3& place : {_course->SwitchA, _course->SwitchB})
            to.Add(PrimitiveType::Cylinder, Glow(Mint), place - Up * 0.55f, {1.6f, 0.05f, 1.6f});
}

void CourseView::AddArch(Scenery& to, const Vec3& place, float halfWidth, float height, const std::shared_ptr<Material>& posts) const
{
    const float beam = 0.8f;
    // From here on places are relative to the foot of the arch. The move back to zero at the end
    // matters, as the caller goes on using the same scenery.
    to.MoveTo(place);
    for (const float side : {-halfWidth, halfWidth})
        to.Add(PrimitiveType::Cube, posts, {side, height * 0.5f, 0}, {0.6f, height, 0.6f});
    to.Add(PrimitiveType::Cube, Lit(_look.Arch, 0.3f), {0, height + beam * 0.5f, 0}, {2 * halfWidth + 0.6f, beam, 0.7f});
    // At least three bulbs, so the division by `bulbs - 1` below can't be by zero. A half width of
    // 4 gives four bulbs at about -3.44, -1.15, 1.15 and 3.44; the factor 0.86 keeps the outer
    // ones off the ends of the beam.
    const int bulbs = std::max(3, RoundToInt(halfWidth));
    for (int i = 0; i < bulbs; ++i)
        to.Add(Platform::PrimitiveMeshes::LowSphere(), Glow(Bulb),
               {halfWidth * (2.0f * static_cast<float>(i) / static_cast<float>(bulbs - 1) - 1.0f) * 0.86f, height + beam * 0.5f, -0.35f},
               Vec3(0.42f));
    to.MoveTo(Zero);
}

void CourseView::AddStart(Scenery& to)
{
    if (_course->UserMade)
        return;
    // A course that is not user made must have a start gate, as the first one is taken unchecked.
    // The arch begins 0.2 m above the bottom of the gate, with its posts 0.4 m inside the gate's
    // ends.
    const StaticBlock& gate = _course->StartGates.front();
    AddArch(to, gate.Center - Up * (gate.Size.y * 0.5f - 0.2f), gate.Size.x * 0.5f - 0.4f, 6.4f, Lit(_look.Arch, 0.3f));
}

void CourseView::AddFinish(Scenery& to) const
{
    // The point is where feet count; the deck lies a little lower.
    const Vec3 place = _course->Finish();
    const float half = _course->FinishArchHalfWidth;
    AddArch(to, place, half, 4.2f, Glow(_look.Trim));

    // A chequered line across, and a chequered cloth under the beam
    constexpr float Square = 0.5f;
    to.MoveTo(place);
    // Half a width of 4 m gives 16 columns, centred from -3.75 to 3.75. The two rows are centred
    // at 3.95 and 3.45, so the cloth hangs from 4.2, where the beam begins, down to 3.2.
    for (int i = 0; i * Square < 2 * half; ++i)
        for (int row = 0; row < 2; ++row)
        {
            const auto& paint = Lit((i + row) % 2 == 0 ? White : Color::Hex(0x1A1824), 0.1f);
            const float x = -half + Square * (static_cast<float>(i) + 0.5f);
            to.Add(PrimitiveType::Cube, paint, {x, 3.95f - Square * static_cast<float>(row), 0}, {Square, Square, 0.06f});
        }
    to.MoveTo(Zero);
}

void CourseView::AddClouds(const Color& haze)
{
    const CourseDefinition& rules = _course->Definition;
    const int legs = std::max(1, _course->Legs);
    const float pitch = legs > 1 ? _course->LegPitch : 0.0f;
    // What remains of the depth for one leg once the offsets of the others are taken off. With
    // bounds of 300 m and three legs 100 m apart, the legs start at 0, 100 and 200 and span 100 m
    // each.
    const float span = rules.BoundsMax.z - rules.BoundsMin.z - pitch * static_cast<float>(legs - 1);
    Scenery clouds;
    for (int leg = 0; leg < legs; ++leg)
    {
        // A fixed seed per leg: the clouds are the same at each build, yet differ from leg to leg.
        Random random(static_cast<uint64_t>(leg + 1) * 7919);
        const float start = rules.BoundsMin.z + pitch * static_cast<float>(leg);
        for (int i = 0; i < CloudsPerLeg; ++i)
        {
            // Clouds lie from 2 m below to 3 m above the kill height, so they mark the depth at
            // which a fall ends.
            const Vec3 place(random.Range(rules.BoundsMin.x, rules.BoundsMax.x), _course->KillHeight() + random.Range(-2.0f, 3.0f),
                             random.Range(start, start + span));
            const Vec3 size(random.Range(8.0f, 18.0f), random.Range(2.0f, 4.0f), random.Range(8.0f, 18.0f));
            const auto& paint = Lit(Lerp(_look.Cloud, haze, 0.5f + 0.12f * static_cast<float>(random.Below(3))));
            clouds.Add(PuffMesh(true), paint, place, size);
            // Two small puffs sit on the upper part of the large one. Their offset and size are
            // shares of its size, so they stay attached however large it is.
            for (int puff = 0; puff < 2; ++puff)
                clouds.Add(PuffMesh(false), paint, place + size * Vec3(random.Range(-0.35f, 0.35f), 0.3f, random.Range(-0.35f, 0.35f)),
                           size * Vec3(0.5f, random.Range(0.7f, 1.1f), 0.5f));
        }
    }
    clouds.FinishCells(Owner(), "CloudBand");
}

void CourseView::AddLight(const CourseTheme& theme)
{
    Environment::Fog = {.Enabled = true, .Mode = FogMode::Linear, .Tint = _look.Fog, .Start = _look.FogStart, .End = _look.FogEnd};
    // By day the two together would burn everything white.
    const float brightest =
        std::max({_look.Ambient.R, _look.Ambient.G, _look.Ambient.B}) + _look.MoonIntensity * std::sin(_look.MoonPitch * DegToRad);
    // Dims only what is above 1.05: a brightness of 1.2 gives 0.875, while 0.5 stays at 1.
    // Ambient, moon and lanterns share the factor, so their balance remains.
    const float exposure = std::min(1.0f, 1.05f / brightest);
    Environment::Ambient = AmbientSettings(_look.Ambient * exposure);
    Platform::Lamps::AddMoonlight(Owner(), _look.MoonPitch, _look.MoonYaw, _look.Moon, _look.MoonIntensity * exposure);

    if (theme.Lanterns.empty())
        return;
    for (const Vec3& lantern : theme.Lanterns)
    {
        Object& object = Owner().AddChild("LanternLight");
        object.SetLocalPosition(lantern);
        Light& shine = object.Add<Light>();
        shine.Tint = theme.LanternLight;
        shine.Intensity = 1.5f * exposure;
        shine.Range = 9.0f;
    }
    Platform::Halo::Add(Owner(), theme.Lanterns, 3.4f, theme.LanternLight.WithAlpha(0.4f));
}

// What moves, comes or goes

void CourseView::AddMovers(const CourseTheme& theme)
{
    for (const MovingPlatform& mover : _course->Movers)
    {
        Scenery parts;
        parts.Add(PrimitiveType::Cube, Lit(_look.Mover, 0.3f), Zero, mover.Size);
        // Its top is paler: in a dark course the rest of it can't be told from the sky
        parts.Add(PrimitiveType::Plane, Glow(Lerp(_look.Mover, _look.Trim, 0.3f)), Up * (mover.Size.y * 0.5f + 0.01f),
                  {mover.Size.x * 0.1f, 1, mover.Size.z * 0.1f});
        AddTrim(parts, Zero, mover.Size);
        theme.AddFittings(parts, mover);
        // Parts are built around zero, as the object is carried to the platform's place by
        // `LateUpdate`. One object per mover, none skipped, or the indices there would no longer
        // match.
        parts.Finish(*_movers.emplace_back(&Owner().AddChild("Mover")));
    }
}

void CourseView::AddBlinkers(Scenery& still)
{
    for (const TimedPlatform& blinker : _course->Blinkers)
    {
        Scenery body;
        // 5 cm smaller on each side than the solid, so the body sits inside the frame that stays
        // behind.
        body.Add(PrimitiveType::Cube, Lit(_look.Blink, 0.3f), Zero, blinker.Size - Vec3(0.1f));
        // The plane lies 2 cm above the shrunken body; taking 0.01 off the scale is the same 10 cm
        // off its width.
        body.Add(PrimitiveType::Plane, Glow(Lerp(_look.Blink, _look.Fog, 0.25f)), Up * (blinker.Size.y * 0.5f - 0.03f),
                 {blinker.Size.x * 0.1f - 0.01f, 1, blinker.Size.z * 0.1f - 0.01f});
        Object& object = *_blinkers.emplace_back(&Owner().AddChild("Blink"));
        object.SetLocalPosition(blinker.Center);
        body.Finish(object);
        // Its frame stays when it goes, so that everybody knows where to wait for it
        AddTrim(still, blinker.Center, blinker.Size);
    }
}

void CourseView::AddArms(const CourseTheme& theme)
{
    for (const Sweeper& arm : _course->Sweepers)
    {
        Scenery parts;
        theme.AddArm(parts, arm);
        Object& object = *_arms.emplace_back(&Owner().AddChild("Scythe"));
        // Set once, since the pivot stands still and `LateUpdate` merely turns the arm.
        object.SetLocalPosition(arm.Pivot);
        parts.Finish(object);
    }
}

void CourseView::AddGates()
{
    Scenery parts;
    // Two bars per gate, 0.3 m and 1.1 m above its bottom. The height is measured from the centre,
    // so half the gate's height is taken off. All gates share one object because they open
    // together.
    for (const StaticBlock& gate : _course->StartGates)
        for (const float height : {0.3f, 1.1f})
            parts.Add(PrimitiveType::Cube, Glow(GatePurple), gate.Center + Up * (height - gate.Size.y * 0.5f), {gate.Size.x, 0.08f, gate.Size.z});
    _gates = &Owner().AddChild("StartGate");
    parts.Finish(*_gates);
}

void CourseView::AddBridge()
{
    // `_bridge` then stays null, which `LateUpdate` checks before it touches it.
    if (!_course->HasShortcut)
        return;
    Scenery planks;
    for (const StaticBlock& plank : {_course->ShortcutBridge, _course->ShortcutBridgeEnd})
        planks.Add(PrimitiveType::Cube, Lit(Mint, 0.3f), plank.Center, plank.Size);
    _bridge = &Owner().AddChild("ShortcutBridge");
    planks.Finish(*_bridge);
}

void CourseView::LateUpdate()
{
    const double t = _world.ShownTime();
    const bool flickers = !Platform::App::Instance() || !Platform::App::Instance()->Settings.ReduceFlashing;
    // Six times a second, true for the first quarter of the cycle. At t = 10.02 the cycle stands
    // at 0.12 and a missing blinker shows; at 10.1 it stands at 0.6 and it doesn't. With reduced
    // flashing this is never true, and only the frame marks the place.
    const bool shines = flickers && std::fmod(t * FlickerRate, 1.0) < 0.25;
    for (size_t i = 0; i < _movers.size(); ++i)
        _movers[i]->SetLocalPosition(_course->Movers[i].At(t));
    for (size_t i = 0; i < _blinkers.size(); ++i)
        _blinkers[i]->SetActive(shines || _course->Blinkers[i].Solid(t));
    // The logic counts its angle the other way round from the engine's rotation about up, hence
    // the minus.
    for (size_t i = 0; i < _arms.size(); ++i)
        _arms[i]->SetLocalRotation(AngleAxis(-_course->Sweepers[i].Angle(t), Up));
    _gates->SetActive(_world.GateClosed(t));
    if (_bridge)
        _bridge->SetActive(t < _world.ShortcutOpenUntil());
}

}
