/*
 * Builds the ground, scenery and sky around a station from its plan. Build lays the ground, then
 * runs one of five landscape methods picked by the plan's look. Things near the station are
 * collected in _parts and merged cell by cell, while distant ones go to _sky, which paints them in
 * the order they are added. Scattered things come from generators with constant seeds, so one more
 * or one fewer draw shifts whatever is drawn after it.
 */
#include "games/mystery/world/Outside.h"

#include <optional>

#include "base/Random.h"
#include "platform/scenery/Scenery.h"
#include "games/mystery/world/StationSky.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/ZuvoMaterials.h"
#include "platform/logic/MapScale.h"

namespace Zuvo::Games::Mystery
{

using namespace Logic;
using namespace Platform;
using Platform::Logic::MapScale::ByArea;
using Platform::Logic::MapScale::M;
using ZuvoMaterials::Glow;
using ZuvoMaterials::Lit;
using enum PrimitiveType;

namespace
{

constexpr Color Hex(uint32_t rgb) { return Color::Hex(rgb); }

class Landscape
{
public:
    // The plan is kept by reference and must outlive this object. _middle is worked out from
    // _look, so _look has to be declared before it: members are set in the order of their
    // declaration, not of this list.
    Landscape(Object& root, const StationPlan& plan)
        : _root(root), _plan(plan), _look(plan.Look), _sky(root.AddChild("Sky").Add<StationSky>()), _middle(_look.GroundX, 0, _look.GroundZ)
    {
    }

    void Build()
    {
        using Kind = void (Landscape::*)();
        // The value of _look.Outside is the index, so this order has to match the enum, and a new
        // kind needs its entry here at the same place.
        constexpr Kind Kinds[] = {&Landscape::Polar, &Landscape::DeepSea, &Landscape::Orbital, &Landscape::Desert, &Landscape::Mountain};
        // Goes first because it finishes and empties _parts itself, which keeps the soil apart
        // from the meshes named "Scenery" that are made below.
        Ground();
        (this->*Kinds[static_cast<size_t>(_look.Outside)])();
        _parts.FinishCells(_root, "Scenery");
    }

private:
    const Area& Zone(int zone) const { return _plan.RoomOf(zone).Area; }
    // The turn is given in degrees around the three axes.
    void Add(PrimitiveType shape, const std::shared_ptr<Material>& material, const Vec3& position, const Vec3& scale, const Vec3& turn = Zero)
    {
        _parts.Add(shape, material, position, scale, Euler(turn));
    }
    void AddBlob(const std::shared_ptr<Material>& material, const Vec3& position, const Vec3& scale, float heading = 0.0f)
    {
        _parts.Add(PrimitiveMeshes::LowSphere(), material, position, scale, AngleAxis(heading, Up));
    }
    void AddGlobe(const Color& tint, const Vec3& position, float size) const { _sky.Add(PrimitiveMeshes::Get(Sphere), tint, position, Vec3(size)); }
    void AddShine(const Color& tint, const Vec3& position, float size) const
    {
        // The quad looks along the line from the ground's middle, so it is seen square on from the
        // station and not as a thin sliver.
        _sky.Add(PrimitiveMeshes::Get(Quad), tint, position, Vec3(size), LookRotation(position - _middle), Halo::Picture());
    }

    /// Hills all along the horizon.
    void AddRidge(const Color& tint, uint64_t seed) const
    {
        Random random(seed);
        constexpr int Hills = 52;
        for (int i = 0; i < Hills; ++i)
        {
            // The hills stand 360 / 52, or about 6.9, degrees apart before the shift of up to 4
            // either way, so the row looks uneven but still goes all the way round.
            const float size = random.Range(M(14), M(30)), heading = 360.0f / Hills * static_cast<float>(i) + random.Range(-4.0f, 4.0f);
            // A cube turned by 45 degrees shows a corner as its peak. Half its diagonal is 0.71 of
            // its size and it is sunk by 0.35, so a cube of size 20 rises about 7 above the
            // ground.
            _sky.Add(PrimitiveMeshes::Get(Cube), tint * random.Range(0.85f, 1.15f), _middle + HeadingVector(heading) * M(165) - Up * (size * 0.35f),
                     {size, size, 1}, AngleAxis(heading, Up) * AngleAxis(45.0f + random.Range(-6.0f, 6.0f), Forward));
        }
    }

    /// In squares, so that each takes the light of the lamps around it.
    void Ground()
    {
        constexpr float Square = 24.0f;
        // Rounded up, so that squares are at most 24 wide and still fill the ground exactly: a
        // width of 100 gives 5 columns of 20. Their centres then lie at -40, -20, 0, 20 and 40
        // from the middle.
        const int columns = static_cast<int>(std::ceil(_look.GroundWidth / Square)), rows = static_cast<int>(std::ceil(_look.GroundDepth / Square));
        const Vec3 size(_look.GroundWidth / static_cast<float>(columns), 0.2f, _look.GroundDepth / static_cast<float>(rows));
        // The queue is changed on a copy, which leaves the material that Lit returned as it was.
        const auto soil = std::make_shared<Material>(*Lit(_look.Ground));
        soil->Queue = QueueOpaque + 1;    // The station hides most of it: none of that is lit in vain.
        // With a thickness of 0.2 and the centre at -0.1, the top of the ground lies at height 0,
        // where the landscapes put their things.
        for (int x = 0; x < columns; ++x)
            for (int z = 0; z < rows; ++z)
                Add(Cube, soil, _middle + Vec3((static_cast<float>(x) + 0.5f) * size.x - _look.GroundWidth / 2, -0.1f,
                                               (static_cast<float>(z) + 0.5f) * size.z - _look.GroundDepth / 2), size);
        _parts.FinishCells(_root, "Ground");
    }

    /// A place on the ground that far from every room and corridor; none after twelve tries.
    std::optional<Vec3> Place(Random& random, float clearance, float edge = 6.0f) const
    {
        for (int i = 0; i < 12; ++i)
        {
            // Drawn one by one into names, since C++ leaves the order in which arguments are
            // evaluated open: drawn inside the call, x and z could swap with another compiler.
            const float u1 = random.NextFloat(), u2 = random.NextFloat();
            // The edge is kept free on both sides: a width of 100 and an edge of 6 give places up
            // to 44 from the middle.
            const Vec3 place = _middle + Vec3((_look.GroundWidth - 2 * edge) * (u1 - 0.5f), 0, (_look.GroundDepth - 2 * edge) * (u2 - 0.5f));
            if (!_plan.Inside(place, clearance))
                return place;
        }
        return std::nullopt;
    }
    // Makes at most as many things as there are tries, since a try without a place is skipped. The
    // callers' make functions draw from the same generator as Place, so a changed draw in one of
    // them moves all later things, also those of the next Scatter.
    template <typename Make>
    void Scatter(Random& random, int tries, float clearance, const Make& make, float edge = 6.0f)
    {
        for (int i = 0; i < tries; ++i)
            if (const std::optional<Vec3> place = Place(random, clearance, edge))
                make(*place);
    }

    void Polar();
    void DeepSea();
    void Orbital();
    void Desert();
    void Mountain();

    Object& _root;
    const StationPlan& _plan;
    const StationLook& _look;
    StationSky& _sky;
    // Has to stay below _look, from which it is set.
    const Vec3 _middle;    ///< The ground's middle.
    // Filled by Add and AddBlob, and emptied by each FinishCells.
    Scenery _parts;
};

void Landscape::Polar()
{
    // Three rooms serve as anchors, so what is placed by them moves along when the plan changes.
    const Area &dock = Zone(Station::Dock), &comms = Zone(Station::Comms), &observatory = Zone(Station::Observatory);
    const auto &steel = Lit(_look.Steel), &snow = Lit(Hex(0xC9D6E3));
    Add(Cube, Lit(Hex(0x8C5A3C)), {dock.Center().x, 0.3f, dock.MinZ - 2.5f}, {3, 0.4f, 1.4f});
    // The bars reach up to 0.11 and the slab above starts at 0.1, so it rests on them without a
    // gap.
    for (const float side : {-0.55f, 0.55f})
        Add(Cube, steel, {dock.Center().x, 0.06f, dock.MinZ - 2.5f + side}, {3.8f, 0.1f, 0.1f});
    Add(Cylinder, steel, {comms.MinX - 4, 6, comms.Center().z}, {0.4f, 6, 0.4f});
    Add(Sphere, Glow(Hex(0xE2574C)), {comms.MinX - 4, 12.2f, comms.Center().z}, Vec3(0.5f));
    Add(Sphere, Lit(Hex(0x8A97AD), 0.7f), {observatory.Center().x, 3, observatory.MaxZ + 7}, {M(6), 7, M(6)});

    Random random(7);
    // Unlike Scatter, this spreads things around the origin and not _middle, and gives each a
    // single try: a place within 3 of the station is dropped, so fewer than ByArea(40) may appear.
    for (int i = 0; i < ByArea(40); ++i)
    {
        const float u1 = random.NextFloat(), u2 = random.NextFloat();
        const Vec3 place(M(65) * (2 * u1 - 1), 0, Lerp(M(-28), M(72), u2));
        if (_plan.Inside(place, 3))
            continue;
        // Drawn after the test, so a dropped place uses two numbers and a kept one three. A
        // changed room thus shifts the places that follow as well.
        const float s = 3 * random.NextFloat() + 1;
        AddBlob(snow, place, Vec3(1.6f, 0.6f, 1) * s);
    }

    // The dome comes before everything else in the sky. Later layers are painted over earlier
    // ones, so a dome added last would cover the stars.
    _sky.AddDome(Hex(0x0A1236));
    _sky.AddStars(220, 11, {0.85f, 0.9f, 1}, 0.9f, true, _middle);
    AddRidge({0.16f, 0.21f, 0.34f}, 13);
    // The aurora: curtains low over the ice
    constexpr int Curtains = 22;
    for (int i = 0; i < Curtains; ++i)
    {
        // Divided by one less than the count, so that the last curtain gets exactly 1 and the
        // colours run their full range. There must be at least two curtains, or this divides zero
        // by zero.
        const float t = static_cast<float>(i) / (Curtains - 1);
        const Color tint{0.2f + 0.4f * t, 0.9f - 0.45f * t, 0.6f + 0.3f * t, 0.4f + 0.25f * static_cast<float>(i % 3)};
        // Headings run from -70 to 70 degrees in steps of about 6.7. The wave passes through about
        // one and three quarter periods on the way, moving the height between M(21) and M(33) and
        // the tilt by up to 10 degrees.
        const float heading = -70.0f + 140.0f * t, wave = std::sin(t * 11.0f);
        const Vec3 place = _middle + HeadingVector(heading) * M(140) + Up * M(27.0f + 6 * wave);
        _sky.Add(PrimitiveMeshes::Get(Quad), tint, place, {M(24), M(58), 1}, AngleAxis(heading, Up) * AngleAxis(10.0f * wave, Forward),
                 Halo::Picture());
    }
}

void Landscape::DeepSea()
{
    const Vec3 pool = Zone(Station::Dock).Center() + Vec3(-M(4.5f), 0, M(4.5f));
    Add(Cylinder, Lit(_look.Steel, 0.6f), pool + Up * 0.08f, {4.8f, 0.08f, 4.8f});
    // Narrower than the steel below and ending a little higher, so the steel shows as a rim around
    // it and does not cover it.
    Add(Cylinder, Glow({0.12f, 0.5f, 0.75f}), pool + Up * 0.13f, {4.2f, 0.04f, 4.2f});

    Random random(23);
    Scatter(random, ByArea(28), 4, [&](const Vec3& at)
    {
        // Heights run from 6 to 11. The centre is raised by half the height, so a stalk of 8 is
        // centred at 4 and has its foot on the ground; the lean stays within 7 degrees.
        const float height = 5 * random.NextFloat() + 6, u2 = random.NextFloat(), u3 = random.NextFloat(), u4 = random.NextFloat();
        Add(Cube, Lit(Hex(0x1F5E3A), 0.3f), at + Up * (height / 2), {0.45f, height, 0.45f}, {14 * u2 - 7, 360 * u3, 14 * u4 - 7});
    });
    Scatter(random, ByArea(16), 3, [&](const Vec3& at)
    {
        const float s = 3 * random.NextFloat() + 1.5f;
        AddBlob(Lit(Hex(0x2A3A3F), 0.2f), at, Vec3(1.4f, 0.7f, 1) * s);
    });
    Scatter(random, ByArea(8), 3, [&](const Vec3& at)
    {
        const float s = 0.6f * random.NextFloat() + 0.5f;
        AddBlob(Glow({0.15f, 0.42f, 0.7f}), at + Up * (0.4f * s), Vec3(s));
    });
    // Each room gets two discs, turned by 90 degrees to lie flat against the wall. The side picks
    // both the wall and the shift along it, so the two sit diagonally across from each other.
    for (const Room& room : _plan.Rooms)
        for (const float side : {1.0f, -1.0f})
            Add(Cylinder, Glow({0.2f, 0.5f, 0.8f}), {room.Area.Center().x + side * M(3.5f), 1.8f, side > 0 ? room.Area.MaxZ : room.Area.MinZ},
                {0.9f, 0.2f, 0.9f}, {90, 0, 0});

    // The surface, far above
    _sky.AddDome({0.05f, 0.22f, 0.34f});
    AddShine({0.2f, 0.6f, 0.75f, 0.5f}, _middle + Vec3(-60, 70, 220), 330);
    AddShine({0.12f, 0.42f, 0.6f, 0.45f}, _middle + Vec3(200, 60, -60), 300);
}

void Landscape::Orbital()
{
    for (const float row : {1.0f, -1.0f})
        Add(Cube, Lit(Hex(0x4A4F62), 0.3f), _middle + Vec3(0, 0.6f, row * M(38)), {M(110), 0.6f, 0.6f});
    for (const float row : {-1.0f, 1.0f})
        for (int j = -4; j <= 4; ++j)
        {
            // Nine posts in each row, from -4 to 4 steps of M(12), so the middle one stands level
            // with the ground's middle.
            const Vec3 foot = _middle + Vec3(M(12) * static_cast<float>(j), 0, M(38) * row);
            Add(Cylinder, Lit(_look.Steel, 0.4f), foot + Up * 2.5f, {0.35f, 2.5f, 0.35f});
            // The tilt takes the sign of the row, so the two rows lean in opposite ways as mirror
            // images.
            Add(Cube, Lit(Hex(0x1B2A4A), 0.85f), foot + Up * 5.2f, {9, 0.15f, 4}, {-30 * row, 0, 0});
        }

    // There is no dome here, so the stars are the lowest layer.
    _sky.AddStars(420, 29, {0.9f, 0.93f, 1}, 0.8f, true, _middle);
    const Vec3 planet = _middle + Vec3(0, -M(52), M(178));
    // Painted from back to front: the shine, a darker globe, then the planet. The darker globe is
    // slightly larger and shifted up, so what remains of it is a thin rim, thicker at the top. In
    // another order it would cover the planet.
    AddShine({0.25f, 0.5f, 0.85f, 0.5f}, planet, M(250));
    AddGlobe({0.1f, 0.2f, 0.34f}, planet + Vec3(0, M(2), M(2)), M(176));
    AddGlobe({0.2f, 0.42f, 0.66f}, planet, M(170));
}

void Landscape::Desert()
{
    Random random(31);
    // These are far wider than what the other landscapes scatter, with x scales from 14 to 26, so
    // clearance and edge are larger too. With a clearance of 3 they could reach into the rooms.
    Scatter(random, ByArea(18), 16, [&](const Vec3& at)
    {
        const float u1 = random.NextFloat(), height = 1.2f * random.NextFloat() + 1.2f, u3 = random.NextFloat(), u4 = random.NextFloat();
        AddBlob(Lit(Hex(0xD2B07A), 0.1f), at, {12 * u1 + 14, height * 2, 4 * u3 + 9}, 180 * u4);
    }, 10);
    Scatter(random, ByArea(10), 3, [&](const Vec3& at)
    {
        const float s = 2 * random.NextFloat() + 1, u2 = random.NextFloat(), u3 = random.NextFloat(), u4 = random.NextFloat();
        Add(Cube, Lit(Hex(0x8B6B4A), 0.2f), at + Up * (0.3f * s), Vec3(1.3f, 0.8f, 1) * s, {20 * u2 - 10, 360 * u3, 20 * u4 - 10});
    });
    // Takes x from one room and z from another, so moving either one moves the whole dish.
    const Vec3 dish(Zone(Station::Lab).Center().x + M(14), 0, Zone(Station::Dock).Center().z - M(8));
    const auto& white = Lit(Hex(0xC8CDD6), 0.6f);
    Add(Cylinder, white, dish + Up * 3.0f, {1, 3, 1});
    Add(Sphere, white, dish + Up * 7.0f, {12, 2.6f, 12}, {-35, 0, 0});
    // Has the same tilt as the bowl, so that it points along the bowl's axis.
    Add(Cylinder, white, dish + Vec3(0, 9.5f, -2.5f), {0.25f, 2.5f, 0.25f}, {-35, 0, 0});

    _sky.AddDome(Hex(0x3B3560));
    // The raised middle lifts all the stars by 60, away from the horizon.
    _sky.AddStars(70, 33, {1, 0.9f, 0.8f}, 0.6f, true, _middle + Up * 60.0f);
    const Vec3 sun = _middle + Vec3(-M(150), M(10), M(150));
    // The shine first and the globe after it, so that the globe is painted on top of its own glow.
    AddShine({1, 0.6f, 0.3f, 0.75f}, sun, M(210));
    AddGlobe({1, 0.78f, 0.5f}, sun, M(38));
    AddRidge({0.36f, 0.21f, 0.17f}, 35);
}

void Landscape::Mountain()
{
    Random random(37);
    Scatter(random, ByArea(22), 5, [&](const Vec3& at)
    {
        const float s = 4 * random.NextFloat() + 2, u2 = random.NextFloat(), u3 = random.NextFloat(), u4 = random.NextFloat();
        Add(Cube, Lit(Hex(0x5E666A), 0.2f), at + Up * (0.25f * s), Vec3(1.2f, 0.7f, 1) * s, {24 * u2 - 12, 360 * u3, 24 * u4 - 12});
    });
    Scatter(random, ByArea(16), 5, [&](const Vec3& at)
    {
        const float c = 3 * random.NextFloat() + 5;
        Add(Cylinder, Lit(Hex(0x4A3728), 0.2f), at + Up * 0.8f, {0.4f, 0.8f, 0.4f});
        for (int j = 0; j < 3; ++j)
        {
            // Three cones, each narrower, higher and lighter than the last. With c at 6 the widths
            // are 3.6, 2.6 and 1.6 and the heights 1.2, 2.82 and 4.44. The step of 1.62 is less
            // than a cone's y scale of 2.7, so they overlap.
            const float tier = static_cast<float>(j), width = c * (3.6f - tier) / 6;
            _parts.Add(PrimitiveMeshes::Cone(), Lit(Hex(0x1F3D2B) * (1 + 0.15f * tier)), at + Up * (0.27f * c * tier + 1.2f),
                       {width, 0.45f * c, width}, AngleAxis(36 * tier, Up));
        }
    });
    const Area& observatory = Zone(Station::Observatory);
    const Vec3 mast(observatory.Center().x + 2, 0, observatory.MaxZ + M(12));
    const auto& steel = Lit(_look.Steel, 0.4f);
    Add(Cylinder, steel, mast + Up * 14.0f, {0.6f, 14, 0.6f});
    Add(Cube, steel, mast + Up * 20.0f, {5, 0.3f, 0.3f});
    // Turned by 90 degrees, so it crosses the lower bar at a right angle.
    Add(Cube, steel, mast + Up * 25.0f, {3.5f, 0.3f, 0.3f}, {0, 90, 0});
    Add(Cube, Lit(Hex(0xC8CDD6), 0.6f), mast + Vec3(1.2f, 17, 0), {0.3f, 2, 1.6f});
    Add(Sphere, Glow(Hex(0xE2574C)), mast + Up * 28.4f, Vec3(0.6f));

    _sky.AddDome(Hex(0x152A33));
    _sky.AddStars(160, 41, {0.75f, 0.82f, 0.8f}, 0.7f, true, _middle);
    for (int i = 0; i < 5; ++i)
    {
        // Continues the generator of the scatters above, so the peaks change with the number of
        // tries there and with the places found.
        const float u1 = random.NextFloat(), u2 = random.NextFloat(), u3 = random.NextFloat(), u4 = random.NextFloat();
        const float s = Lerp(M(34), M(48), u3);
        // u2 sets both depth and brightness: at 0 a peak is nearest and has 0.85 of the colour, at
        // 1 it is furthest and has 1.15. The turn by 45 degrees makes a corner the summit.
        _sky.Add(PrimitiveMeshes::Get(Cube), Hex(0x22302F) * (0.85f + 0.3f * u2),
                 _middle + Vec3(M(32) * static_cast<float>(i) - M(40) + (2 * u1 - 1) * M(6), -M(12), M(95) + (2 * u2 - 1) * M(8)), {s, s, 0.5f * s},
                 Euler(0, 30 * u4 - 15, 45));
    }
}

}

void Outside::Build(Object& root, const StationPlan& plan)
{
    // The Landscape is gone after this statement and what it made stays under root, so this class
    // needs the plan only during the call.
    Landscape(root, plan).Build();
}

}
