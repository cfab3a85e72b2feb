/*
 * Builds what is seen of the town once, in Created, and afterwards changes only a few parts of it.
 * Fixed pieces are gathered in `_scenery` and finished together, while whatever changes later is
 * kept in members: lamps, shines, hook lanterns, wisps and the café's roof. ApplyDarkness blends
 * all light between day at 0 and night at 1, Update moves the wisps and hides the roof, and
 * ShowFestival shows the lanterns on the hooks and the garlands. The building steps depend on each
 * other's members, so their order matters.
 */
#include "games/townlife/world/TownScenery.h"

#include "base/Random.h"
#include "engine/graphics/Environment.h"
#include "engine/world/World.h"
#include "games/townlife/logic/TownLayout.h"
#include "games/townlife/world/CarriedThings.h"
#include "games/townlife/world/TownHouses.h"
#include "games/townlife/world/TownNooks.h"
#include "platform/logic/Flat.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/DaySky.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/Lamps.h"
#include "platform/scenery/Mosaic.h"
#include "platform/scenery/Plants.h"
#include "platform/scenery/Props.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::TownLife
{

using namespace Platform;
using namespace Logic;
using namespace TownLayout;
using namespace Platform::Logic::Flat;

namespace
{

using enum Shape;

constexpr uint32_t Iron = 0x1F1C24, Wood = 0x6B4A33, Leaf = 0x3F7358;

}

void TownScenery::Created()
{
    // BuildSquare has to come before BuildLamps, which puts halos around the candles it collects.
    BuildGround();
    BuildSquare();
    AddKiosk(_scenery);
    AddHomesArch(_scenery);
    AddCafe(_scenery);
    for (int house = 0; house < Doors; ++house)
        AddHouse(_scenery, house);
    Props::AddLooks(_scenery, TownNooks());
    BuildLamps();
    BuildGardens();
    // Whatever goes into `_scenery` has to be added before this line, gardens and lamp posts
    // included.
    _scenery.FinishCells(Owner(), "Scenery");
    // A Scenery and an object of its own, so that Update can switch the roof off without touching
    // the rest.
    Scenery roof;
    AddCafeRoof(roof);
    _cafeRoof = Owner().AddChild("CafeRoof");
    roof.FinishCells(*_cafeRoof, "Roof");
    BuildWisps();
    // Last, because it sets the light for the first time and so needs all lamps, shines and wisps.
    BuildSky();
}

void TownScenery::BuildGround()
{
    constexpr uint32_t Meadow[] = {0x3F6B45, 0x47754C, 0x3A6341, 0x4F7E52}, Street[] = {0x6B6474, 0x736B7B, 0x78707F, 0x6F6777},
                       Cobbles[] = {0x857B8B, 0x8F8594, 0x958B98, 0x8A808F}, Rim[] = {0xA8834E, 0xB48E58};
    Mosaic grass(Meadow);
    // Reaches past the outermost pines of BuildGardens, which stand up to 11 beyond the bound.
    grass.AddMeadow(Bound + 14, 2.4f, 0, 9);
    grass.Finish(Owner(), "Meadow");

    // The inner edge of the rim around the square: lanes stop where the rim begins.
    const float edge = SquareRadius - 0.5f;
    Mosaic streets(Street, 0.3f);
    // Takes the edges of a rectangle and turns them into middle and size: from -2 to 2 and from 10
    // to 14 gives the middle (0, 12) and a size of 4 by 4. The lower edge has to come first, or
    // the size turns negative.
    const auto pave = [&](float fromX, float toX, float fromZ, float toZ)
    { streets.AddRows({(fromX + toX) / 2, 0.02f, (fromZ + toZ) / 2}, {toX - fromX, toZ - fromZ}, {0.9f, 1.3f}, 0.05f, 4); };
    for (const float side : {-1.0f, 1.0f})
    {
        const float middle = side * StreetZ, near = side * edge, far = side * (StreetZ - StreetWidth / 2);
        pave(-StreetLength / 2, StreetLength / 2, middle - StreetWidth / 2, middle + StreetWidth / 2);
        // On the negative side `near` is the greater number, say -9 against -15, so the two are
        // sorted for `pave`.
        pave(-LaneWidth / 2, LaneWidth / 2, std::min(near, far), std::max(near, far));
    }
    // From the kiosk's front to the square, and below from the square to the café, whose floor is
    // 9 wide and so starts 4.5 before its middle.
    pave(KioskBox().Center.x + KioskBox().SizeX / 2, -edge, -LaneWidth / 2, LaneWidth / 2);
    pave(edge, CafeCenter.x - 4.5f, -LaneWidth / 2, LaneWidth / 2);
    streets.Finish(Owner(), "Street");

    // A dark ground that shows between the cobbles. Its edge lies 0.3 inside the square's radius,
    // hidden under the rim.
    Build::Part(Owner(), "Cobbles", PrimitiveType::Cylinder, ZuvoMaterials::Lit(Color::Hex(0x57505E), 0.3f), {0, -0.02f, 0},
                {2 * SquareRadius - 0.6f, 0.035f, 2 * SquareRadius - 0.6f});
    Mosaic square(Cobbles, 0.3f);
    square.AddRings({0, 0.03f, 0}, FountainRadius, SquareRadius - 0.5f, 1.2f, 0.05f, 6);
    square.Finish(Owner(), "Cobbles");
    Mosaic border(Rim, 0.4f);
    // Slightly higher than the cobbles at 0.03 and the streets at 0.02, so that the rim wins where
    // they meet.
    border.AddRings({0, 0.035f, 0}, SquareRadius - 0.5f, SquareRadius, 0.5f, 0.05f, 5);
    border.AddRings({0, 0.035f, 0}, HookRadius - 0.3f, HookRadius, 0.3f, 0.05f, 7);
    border.Finish(Owner(), "Rim");
}

void TownScenery::BuildSquare()
{
    constexpr Piece Fountain[] = {
        {Cylinder, 0x8B8496, {0, 0.3f, 0}, {2 * FountainRadius, 0.3f, 2 * FountainRadius}, Vec3(0.0f), 0.4f},
        {Cylinder, 0x4FA3C7, {0, 0.57f, 0}, {3, 0.05f, 3}, Vec3(0.0f), 0.9f},
        {Cylinder, 0x9A93A4, {0, 1.0f, 0}, {0.4f, 0.6f, 0.4f}, Vec3(0.0f), 0.4f},
        {Cylinder, 0x8B8496, {0, 1.55f, 0}, {1.3f, 0.08f, 1.3f}, Vec3(0.0f), 0.4f},
        {Cylinder, 0x4FA3C7, {0, 1.63f, 0}, {1.1f, 0.03f, 1.1f}, Vec3(0.0f), 0.9f},
        {Cylinder, 0x9A93A4, {0, 1.85f, 0}, {0.2f, 0.25f, 0.2f}, Vec3(0.0f), 0.4f}};
    _scenery.Add(Fountain, Zero);
    // An object of its own, since its drops move and cannot be part of the fixed scenery.
    Object& spring = Owner().AddChild("Spring");
    spring.SetLocalPosition({0, 2.1f, 0});
    ParticleSystem& water = spring.Add<ParticleSystem>(ParticleSettings{
        .Max = 90, .Rate = 70, .Prewarm = true, .Radius = 0.05f, .Lifetime = {0.7f, 0.95f}, .Speed = {0.3f, 1.1f},
        .Size = {0.05f, 0.1f}, .Gravity = 0.8f, .Drift = VectorRange({0, 1.4f, 0}, {0, 2.2f, 0}),
    });
    water.Materials = {ZuvoMaterials::Glow(Color::Hex(0xBFE6F5))};

    for (int hook = 0; hook < LanternHooks; ++hook)
    {
        const Vec3 foot = HookPosition(hook);
        constexpr Piece Post[] = {{Cylinder, Iron, {0, 1.3f, 0}, {0.12f, 1.3f, 0.12f}},
                                  {Cylinder, Iron, {0, 0.08f, 0}, {0.36f, 0.08f, 0.36f}},
                                  {Cube, Iron, {0, 2.55f, 0.25f}, {0.06f, 0.06f, 0.55f}},
                                  {Ball, 0xC9A227, {0, 2.64f, 0}, {0.16f, 0.16f, 0.16f}, Vec3(0.0f), 0.7f}};
        _scenery.Add(Post, foot);
        // Hangs under the end of the post's arm, which reaches 0.525 along z. It is built lit,
        // with its light and its pool, so showing it later is a mere switch.
        Object& lantern = MakeLantern(Owner(), foot + Vec3(0, 2.15f, 0.5f), 0.55f, true);
        Lamps::AddPools(lantern, std::array{Zero}, 6, Lamps::Warm.WithAlpha(0.3f));
        lantern.SetActive(false);
        // The position in this list is the hook's number, by which ShowFestival finds the lantern.
        _hookLanterns.push_back(lantern);
    }
    const TownSolid crate = CrateBox();
    _scenery.Add(Piece{Cube, 0x8A6244, crate.Center + Up * (crate.Height / 2), {crate.SizeX, crate.Height, crate.SizeZ}});
    // A band 0.02 proud of the crate on each side, so that it shows.
    _scenery.Add(Piece{Cube, Wood, crate.Center + Up * 0.35f, {crate.SizeX + 0.04f, 0.1f, crate.SizeZ + 0.04f}});
    MakeLantern(Owner(), LanternCrate + Vec3(0, 0.85f, -0.9f), 0.45f, false);

    constexpr Piece Bench[] = {{Cube, 0x8A6244, {0, 0.42f, 0}, {2, 0.1f, 0.5f}},
                               {Cube, 0x8A6244, {0, 0.8f, 0.25f}, {2, 0.5f, 0.08f}},
                               {Cube, Iron, {-0.85f, 0.2f, 0}, {0.08f, 0.4f, 0.45f}},
                               {Cube, Iron, {0.85f, 0.2f, 0}, {0.08f, 0.4f, 0.45f}}};
    for (int i = 0; i < Benches; ++i)
    {
        float degrees = 0.0f;
        const Vec3 place = BenchCenter(i, degrees);
        // With 0 degrees the heading is 90, which turns the bench's back from +z to +x. Planters
        // and candle use the same turn, so they keep their places beside the bench.
        _scenery.Add(Bench, place, 90 - degrees);
        for (const float side : {-1.7f, 1.7f})
            _scenery.Add(Props::Planter(), place + AngleAxis(90 - degrees, Up) * Vec3(side, 0, 0.1f), 90 - degrees);
        // A candle lantern on the ground, for the evenings
        const Vec3 candle = place + AngleAxis(90 - degrees, Up) * Vec3(1.05f, 0, -0.55f);
        constexpr Piece Lantern[] = {{Cube, 0xFFC857, {0, 0.2f, 0}, {0.2f, 0.26f, 0.2f}, Vec3(0.0f), Glows},
                                     {Cone, Iron, {0, 0.33f, 0}, {0.34f, 0.14f, 0.34f}},
                                     {Cube, Iron, {0, 0.04f, 0}, {0.26f, 0.08f, 0.26f}}};
        _scenery.Add(Lantern, candle);
        // The height of the lantern's glass; BuildLamps puts halo and pool there.
        _candles.push_back(candle + Up * 0.2f);
    }
}

void TownScenery::BuildLamps()
{
    std::vector<Vec3> heads;
    for (const Vec3& foot : LampSpots())
    {
        Lamps::AddPost(_scenery, foot, 0.32f);
        _lamps.push_back(Lamps::AddLight(Owner(), "LampLight", foot + Up * Lamps::LightHeight, Lamps::Warm, 12, 0.4f));
        // The loop below joins neighbours among the first eight heads but leaves out the pair 3
        // and 4, which makes two separate rows of four. LampSpots therefore has to give at least
        // eight, row by row.
        heads.push_back(foot + Up * 3.1f);
    }
    // Along the streets
    for (size_t i = 0; i + 1 < 8; ++i)
        if (i != 3)
            Lamps::AddString(_scenery, heads[i] - Up * 0.2f, heads[i + 1] - Up * 0.2f, 15, 0.7f);
    // As members of `_lamps` these two follow the darkness like the street lamps, so the
    // brightness given here lasts only until ApplyDarkness sets its own.
    _lamps.push_back(Lamps::AddLight(Owner(), "CafeLight", CafeCenter + Up * 2.8f, Color::Hex(0xFFD8A0), 11, 1.8f));
    _lamps.push_back(Lamps::AddLight(Owner(), "FountainLight", {0, 2.6f, 0}, Color::Hex(0xFFB877), 17, 1.0f));
    // Only the materials are kept: ApplyDarkness fades halos and pools through them.
    _shines = {Halo::Add(Owner(), heads, 3.4f, Lamps::Warm).Materials[0], Lamps::AddPools(Owner(), heads, 9, Lamps::Warm),
               Halo::Add(Owner(), _candles, 2, Lamps::Warm).Materials[0], Lamps::AddPools(Owner(), _candles, 7, Lamps::Warm)};

    // What shines from the windows onto the street
    std::vector<Vec3> windows;
    for (int house = 0; house < Doors; ++house)
        windows.push_back(Station(FirstDoor + house));
    _shines.push_back(Lamps::AddPools(Owner(), windows, 7, Lamps::Warm));
}

void TownScenery::BuildGardens()
{
    // A fixed seed gives the same garden on each run. All plants draw from this one sequence, so
    // an extra draw anywhere changes those after it.
    Random random(3);
    for (const auto& [foot, size] : PineSpots())
        Plants::AddPine(_scenery, foot, size * 0.9f, random.Range(0.0f, 360.0f));
    // More wood beyond the edge, which hides where the ground ends
    for (int i = 0; i < 70; ++i)
    {
        const float along = random.Range(-Bound, Bound), out = Bound + random.Range(3.0f, 11.0f);
        // One place for each side of the town. Taking them in turn spreads the 70 pines evenly, 17
        // or 18 to a side.
        const Vec3 places[] = {{along, 0, out}, {along, 0, -out}, {out, 0, along}, {-out, 0, along}};
        Plants::AddPine(_scenery, places[i % 4], random.Range(1.0f, 1.5f), along);
    }
    // Wherever nobody built
    const auto isFree = [](const Vec3& place)
    {
        const float fromMiddle = LengthXZ(place);
        // The inner `abs` folds both streets into one test; 0.3 more keeps plants off the edge.
        const bool onStreet = std::abs(std::abs(place.z) - StreetZ) < StreetWidth / 2 + 0.3f;
        // The lane along z ends at the streets, but the one along x is kept free over its whole
        // length.
        const bool onLane = (std::abs(place.x) < LaneWidth / 2 + 0.3f && std::abs(place.z) < StreetZ) ||
                            (std::abs(place.z) < LaneWidth / 2 + 0.3f);
        // Has no far limit in x, so nothing grows behind the café either.
        const bool inCafe = place.x > CafeCenter.x - 5.5f && std::abs(place.z) < 7.5f;
        return fromMiddle > SquareRadius + 0.4f && !onStreet && !onLane && !inCafe;
    };
    const std::vector<TownSolid> solids = Solids();
    // These are tries and not plants: a place that is taken is skipped without a new one, so wider
    // streets mean fewer plants.
    for (int i = 0; i < 620; ++i)
    {
        const Vec3 place(random.Range(-Bound, Bound), 0, random.Range(-Bound, Bound));
        if (isFree(place) && std::ranges::all_of(solids, [&](const TownSolid& solid) { return solid.DistanceTo(place) > 0.4f; }))
            Plants::AddUndergrowth(_scenery, place, random);
    }
    for (const Vec3& bush : {Vec3(-16, 0, 22), Vec3(-12.5f, 0, 23.4f), Vec3(12, 0, 23.2f), Vec3(17, 0, 21.6f),
                             Vec3(-17, 0, -21.5f), Vec3(15, 0, -22.4f), Vec3(23, 0, 12), Vec3(-24, 0, -10)})
        for (int i = 0; i < 3; ++i)
            _scenery.Add(Piece{Ball, i % 2 ? Leaf : 0x4B8262,
                               bush + Vec3(0.7f * static_cast<float>(i - 1), 0.24f, 0.3f * static_cast<float>(i % 2)),
                               Vec3(1.1f, 0.8f, 1.0f)});
}

void TownScenery::BuildWisps()
{
    // A generator of its own, so that changes to the gardens do not move the wisps.
    Random random(9);
    for (int i = 0; i < WispCount; ++i)
    {
        const float x = WispSpread * random.Range(-1.0f, 1.0f), z = random.Below(2) == 0 ? StreetZ : -StreetZ;
        Object& wisp = Build::Part(Owner(), "Wisp", PrimitiveMeshes::LowSphere(), ZuvoMaterials::Glow(Color::Hex(0x9FE3FF)),
                                   {x, 1.6f, z}, Vec3(0.18f));
        // Hidden until ApplyDarkness finds it dark enough.
        wisp.SetActive(false);
        _wisps.push_back(wisp);
    }
}

void TownScenery::BuildSky()
{
    Environment::Fog = {.Enabled = true, .Mode = FogMode::Exponential};
    Object& sun = Owner().AddChild("SunMoon");
    sun.SetLocalRotation(Euler(50, -40, 0));
    _sun = sun.Add<Light>();
    _sun->Kind = LightKind::Directional;
    _sky = Owner().AddChild("Sky").Add<DaySky>();
    // Starts as full day. It writes to `_sun` and `_sky`, so both have to exist by now.
    ApplyDarkness(0);
}

// The hour

void TownScenery::ApplyDarkness(float dark)
{
    // 0 gives the day's tint and 1 the night's.
    const auto mix = [dark](uint32_t day, uint32_t night) { return Lerp(Color::Hex(day), Color::Hex(night), dark); };
    _sun->Tint = mix(0xFFE6C2, 0x8DA2D6);
    _sun->Intensity = Lerp(1.05f, 0.35f, dark);
    Environment::Ambient = AmbientSettings(mix(0x8C93B4, 0x5E60A0), mix(0x7A7F99, 0x484A82), mix(0x6A6C80, 0x302F58));
    Environment::Fog.Tint = mix(0xB4C3E2, 0x222950);
    Environment::Fog.Density = Lerp(DayFog, NightFog / 2, dark);
    // All lamps get the same brightness: 0.4 by day, 1.4 at half dark and 2.4 at night.
    for (const Ref<Light>& lamp : _lamps)
        lamp->Intensity = Lerp(0.4f, 2.4f, dark);
    // By day the alpha is 0 and nothing shines; half dark gives 0.17.
    for (const auto& shine : _shines)
        shine->BaseColor = Lamps::Warm.WithAlpha(0.34f * Clamp01(dark));
    _sky->SetDarkness(Clamp01(dark));
    // Wisps appear at once past 0.6 instead of fading in.
    for (const Ref<Object>& wisp : _wisps)
        wisp->SetActive(dark > 0.6f);
}

void TownScenery::Update()
{
    // Without a local player the roof stays as it was.
    if (const NetPlayer* player = NetPlayer::Local())
        _cafeRoof->SetActive(!IsInCafe(player->Owner().Position()));
    const float dt = Clock::Delta();
    _time += dt;
    for (size_t i = 0; i < _wisps.size(); ++i)
    {
        if (!_wisps[i]->IsActive())
            continue;
        const float n = static_cast<float>(i);
        Vec3 place = _wisps[i]->LocalPosition();
        // x adds up a changing speed, so a wisp sways around its starting place, about 4 from end
        // to end, while y is set outright between 1.25 and 1.75. The index shifts both waves, so
        // that the wisps do not move in step.
        place.x += dt * 0.8f * std::sin(0.4f * _time + n);
        place.y = 1.5f + 0.25f * std::sin(2 * n + 1.3f * _time);
        _wisps[i]->SetLocalPosition(place);
    }
}

// The festival

void TownScenery::ShowFestival(uint8_t hooks, bool lit)
{
    // Bit by bit: 5 shows the lanterns on hooks 0 and 2 and hides the others.
    for (size_t hook = 0; hook < _hookLanterns.size(); ++hook)
        _hookLanterns[hook]->SetActive(hooks >> hook & 1);
    // `_garland` itself tells whether the garlands hang, so calling this again with the same `lit`
    // builds nothing twice.
    if (lit && !_garland)
        BuildGarlands();
    else if (!lit && _garland)
        _garland->DestroyNow();
}

void TownScenery::BuildGarlands()
{
    Object& garland = Owner().AddChild("Garlands");
    _garland = garland;
    Scenery beads;
    for (int hook = 0; hook < LanternHooks; ++hook)
    {
        // The remainder closes the ring: the last hook is joined to hook 0.
        const Vec3 from = HookPosition(hook) + Up * 2.5f, to = HookPosition((hook + 1) % LanternHooks) + Up * 2.5f;
        for (int bulb = 1; bulb <= GarlandBulbs; ++bulb)
        {
            // Dividing by one more than the number of bulbs keeps them off the posts: four bulbs
            // would sit at 0.2, 0.4, 0.6 and 0.8 of the way.
            const float t = static_cast<float>(bulb) / static_cast<float>(GarlandBulbs + 1);
            // The sine makes the string sag: nothing at the posts, 0.6 in the middle.
            beads.Add({Ball, bulb % 2 ? 0xE57F9Au : 0xFFC857u, Lerp(from, to, t) - Up * (0.6f * std::sin(Pi * t)), Vec3(0.16f),
                       Zero, Glows});
        }
    }
    beads.FinishCells(garland, "Garlands");
}

}
