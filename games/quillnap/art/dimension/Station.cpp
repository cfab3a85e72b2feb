/*
 * Builds the station and the rails that lead from it across the void. Station and Track are
 * separate entries that meet at ExpressTrack::Points: Station sets buffers behind the first point,
 * while Track lays rails from behind that point to a little past the last one, closes them with
 * buffers and scatters floating rocks beside them. RailRun does the stretch between two points and
 * adds a Trestle where x lies over the void. Lamps are reported through the LanternSpot callback,
 * next to the shapes that show them.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"
#include "games/quillnap/logic/events/PhantomExpress.h"
#include "games/quillnap/logic/map/DimensionLayout.h"

// Where the phantom express leaves from, and its rails over the void.
namespace Zuvo::Games::Quillnap::DimensionModels
{

using namespace Platform;

namespace
{

// The range of world x in which rails get a trestle; both ends belong to it.
constexpr float VoidFrom = 2306, VoidTo = 2579;

// Window, counter and sign are on the local +z side, so the caller's turn decides where customers
// stand.
void TicketBooth(const ModelFrame& booth, const LanternSpot& lantern)
{
    constexpr uint32_t Walls = 0x5E4A44;
    booth.Box({0, 1.3f, 0}, {2.8f, 2.6f, 2.2f}, Walls);
    booth.Box({0, 2.75f, 0.2f}, {3.4f, 0.2f, 2.9f}, Wood);
    booth.Prism({0, 2.85f, 0.15f}, 2, 0, 1, 4, 0x463A56, Lit, false, Corner);
    // The wall ends at 1.1, the pane at 1.13 and the bar in front of it at 1.155. Level with each
    // other they would flicker.
    booth.Box({0, 1.5f, 1.11f}, {1.6f, 0.9f, 0.04f}, FaceGlow, Glow);
    booth.Box({0, 1.5f, 1.14f}, {0.05f, 0.9f, 0.03f}, Wood);
    booth.Box({0, 0.95f, 1.3f}, {1.9f, 0.08f, 0.42f}, Wood);

    const ModelFrame sign = booth.Part({0, 3.3f, 1.45f});    // a ticket
    sign.Box(Zero, {1.5f, 0.7f, 0.08f}, Wood);
    sign.Box({0, 0, 0.05f}, {0.9f, 0.4f, 0.02f}, 0xFFE08A, Glow);
    // Squares set on edge in the sign's own colour cover both ends of the ticket, which looks like
    // notches cut out of it.
    for (const float s : Sides)
        sign.Box({0.45f * s, 0, 0.06f}, {0.1f, 0.1f, 0.02f}, Euler(0, 0, 45), Wood);
    booth.Box({1.25f, 2.55f, 1.35f}, {0.03f, 0.2f, 0.03f}, Iron);
    // Turned upside down, so the bell widens on its way from 2.5 down to 2.3.
    booth.Prism({1.25f, 2.5f, 1.35f}, 0.06f, 0.14f, 0.2f, 8, Euler(180, 0, 0), Brass);
    Shine(lantern, booth.Point(0, 1.6f, 1.6f), LampKind::Candle);
}

/// It is always nine.
void PlatformClock(const ModelFrame& clock)
{
    // Prisms grow along y; this makes them grow along z, so that the dials look forwards and
    // backwards.
    const Quat axis = Euler(90, 0, 0);
    clock.Prism(Zero, 0.08f, 0.07f, 3, 6, Iron);
    const ModelFrame face = clock.Part({0, 3.3f, 0});
    face.Prism({0, 0, -0.08f}, 0.45f, 0.45f, 0.16f, 12, axis, Iron);
    for (const float s : Sides)
    {
        // The casing spans -0.08 to 0.08. A disc grows from its start, so the back one begins at
        // -0.092 to end at the casing. The hands, 0.01 thick at 0.097, then lie right on both
        // dials.
        face.Prism({0, 0, s > 0 ? 0.08f : -0.092f}, 0.38f, 0.38f, 0.012f, 12, axis, CandleWax, Glow);
        face.Box({0, 0.12f, 0.097f * s}, {0.03f, 0.24f, 0.01f}, Iron);
        // x flips with the side, as left and right do for somebody looking from behind, so both
        // dials show the same hour.
        face.Box({0.08f * s, 0, 0.097f * s}, {0.18f, 0.03f, 0.01f}, Iron);
    }
}

/// `facing` is where the train comes from, along x.
void Buffers(const MeshAt& into, const Vec3& at, float facing)
{
    const ModelFrame stop{into(at), at};
    for (const float s : Sides)
    {
        stop.Box({0, 0.45f, Gauge / 2 * s}, {0.3f, 0.9f, 0.3f}, 0x7A3030);
        // The pad starts at the post's face, 0.15 from its middle, and -90 * facing makes it grow
        // towards the train.
        stop.Prism({0.15f * facing, 0.55f, Gauge / 2 * s}, 0.16f, 0.16f, 0.25f, 8, Euler(0, 0, -90 * facing), 0xE8C547);
    }
    stop.Box({0, 0.75f, 0}, {0.14f, 0.14f, Gauge}, 0x7A3030);
    stop.Box({0, 0.87f, 0}, {0.06f, 0.12f, 0.06f}, Iron);
    Gem(stop, {0, 1.05f, 0}, 0.26f, 0xFF5A4F, Glow);
}

/// Holds the rails up over the void; its origin lies between them.
void Trestle(const ModelFrame& trestle, bool lit, const LanternSpot& lantern)
{
    constexpr uint32_t Timber = 0x4A4046;
    trestle.Box({0, -0.15f, 0}, {4.4f, 0.24f, 0.4f}, Timber);
    for (const float s : Sides)
    {
        // Legs spread on their way down: at a depth of 5 they are 1.75 + 3 * 4.75 / 29.75 = 2.23
        // out, at 14 about 3.14. The braces' ends follow these numbers, so move them along with
        // the legs. Their 0.2 in z lets the two braces cross without cutting through each other.
        Stick(trestle, {1.75f * s, -0.25f, 0}, {4.75f * s, -30, 0}, 0.32f, Timber);
        Stick(trestle, {-2.25f * s, -5, 0.2f * s}, {3.25f * s, -14, 0.2f * s}, 0.18f, Timber);
    }
    if (!lit)
        return;
    const ModelFrame lamp = trestle.Part({2.1f, 0, 0});
    lamp.Box({0, 1.1f, 0}, {0.1f, 2.4f, 0.1f}, Iron);
    lamp.Box({0, 2.4f, 0}, {0.24f, 0.3f, 0.24f}, GhostGreen, Glow);
    lamp.Box({0, 2.58f, 0}, {0.3f, 0.05f, 0.3f}, Iron);
    Shine(lantern, lamp.Point(0, 2.4f, 0), LampKind::Ghost);
}

/// One straight piece of rails, with trestles wherever it crosses the void.
void RailRun(const MeshAt& into, const Vec3& from, const Vec3& to, const LanternSpot& lantern)
{
    constexpr float Piece = 12, SleeperEvery = 1.2f;
    const float length = glm::distance(from, to);
    // Two equal points would mean a division by zero below, so such a run draws nothing.
    if (length < 0.01f)
        return;
    const Vec3 way = (to - from) / length;
    const Quat turn = LookRotation(way);
    // Asks for the mesh at that very spot, so a long run is shared out among the meshes it passes.
    // Local z points along the rails.
    const auto on = [&](float along) { return ModelFrame{into(from + way * along), from + way * along, turn}; };

    // Rounds up and then shares out evenly: 30 units make 3 pieces of 10 with their middles at 5,
    // 15 and 25. The extra 0.3 in a piece's length closes the seams.
    const int pieces = static_cast<int>(std::ceil(length / Piece));
    for (int i = 0; i < pieces; ++i)
    {
        const ModelFrame piece = on((i + 0.5f) * length / pieces);
        for (const float s : Sides)
        {
            piece.Box({Gauge / 2 * s, RailTop / 2, 0}, {0.12f, RailTop, length / pieces + 0.3f}, 0x6A6478);
            piece.Box({Gauge / 2 * s, RailTop + 0.004f, 0}, {0.05f, 0.012f, length / pieces + 0.3f}, GhostGreen, Glow);
        }
    }
    for (float along = SleeperEvery / 2; along < length; along += SleeperEvery)
        on(along).Box(Zero, {3.4f, 0.08f, 0.28f}, 0x4A3A36);
    bool lit = true;
    // `lit` flips for trestles that aren't drawn too, so lamps stand 24 apart counted from the
    // start of the run, not from the edge of the void.
    for (float along = 0; along <= length; along += Piece, lit = !lit)
    {
        const ModelFrame trestle = on(along);
        if (trestle.At.x >= VoidFrom && trestle.At.x <= VoidTo)
            Trestle(trestle, lit, lantern);
    }
}

// Modelled with a radius of 1; the caller's frame scales it. The cone below starts 0.01 inside the
// slab to leave no gap, and the tree stands on the turf's surface at 0.36 + 0.1.
void FloatingRock(const ModelFrame& rock, uint32_t hash)
{
    rock.Prism(Zero, 1, 0.85f, 0.4f, 7, Vary(0x4A4656, hash), Lit, false);
    rock.Prism({0, 0.01f, 0}, 1, 0, 1.8f, 7, Euler(180, 0, 0), Vary(0x3E3A48, hash >> 4), Lit, false);
    rock.Prism({0, 0.36f, 0}, 0.9f, 0.75f, 0.1f, 7, 0x4A5A3E);
    if (hash % 2 == 0)
        RidgeTree(rock.Mesh, rock.Point(0, 0.46f, 0), hash);
}

}

void BoardRing(PaletteMesh& mesh, const Vec3& at)
{
    const ModelFrame ring{mesh, at};
    ring.Ring({0, 0.05f, 0}, 1, 1.18f, 20, GhostGreen, Glow);
    for (int i = 0; i < 4; ++i)
        ring.Box(HeadingVector(45 + 90 * i) * 0.6f + Vec3(0, 0.045f, 0), {0.06f, 0.02f, 0.24f}, Euler(0, 45 + 90 * i, 0), GhostGreen, Glow);
}

void Station(const MeshAt& into, const LanternSpot& lantern)
{
    const Vec3 &booth = DimensionLayout::StallOf(StallKind::TicketBooth).Position, &door = TrainRules::DimensionDoor;
    TicketBooth({into(booth), booth, LookRotation(-Right)}, lantern);

    constexpr float EdgeZ = 42.75f;
    // Five strips, 6 long and centred on x 2231 to 2255, join into one edge from 2228 to 2258.
    for (float x = 2231; x < 2256; x += 6)
        into({x, 0, EdgeZ}).Box({x, 0.05f, EdgeZ}, {6, 0.1f, 0.2f}, Brass);
    for (const float x : {2230.0f, 2240.0f, 2250.0f})
    {
        const Vec3 at(x, 0, 38.2f);
        LampPost(into(at), at, static_cast<int>(x - DimensionLayout::DimensionShift) * 3, lantern);
    }
    const Vec3 clock(2246, 0, 38.6f), bench(2234, 0, 37.6f);
    PlatformClock({into(clock), clock});
    Bench({into(bench), bench}, 2.2f);
    BoardRing(into(door), door - Vec3(0, 0, 0.8f));
    // Track begins its rails with the same sum but 1.2, so the buffers stand 0.2 beyond the end of
    // the rails. Keep the two in step.
    Buffers(into, ExpressTrack::Points[0] - Vec3(CarHalfLength + LocoLength + 1.4f, 0, 0), 1);
}

void Track(const MeshAt& into, const LanternSpot& lantern)
{
    // The last point is read from the array's end, so the track can get more points without a
    // change here.
    const Vec3 &first = ExpressTrack::Points[0], &last = std::end(ExpressTrack::Points)[-1], end = last + Vec3(2.95f, 0, 0);
    RailRun(into, first - Vec3(CarHalfLength + LocoLength + 1.2f, 0, 0), first, lantern);
    for (size_t i = 1; i < std::size(ExpressTrack::Points); ++i)
        RailRun(into, ExpressTrack::Points[i - 1], ExpressTrack::Points[i], lantern);
    RailRun(into, last, end, lantern);
    Buffers(into, end, -1);

    constexpr int Rocks = 9;
    for (int i = 0; i < Rocks; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 77, 1129);
        const float aside = 22 + 40 * Chance(hash, 0);
        // Spreads the rocks evenly from x 2338.7 to 2542.3, within the void, and puts them by
        // turns on either side of the rails.
        const Vec3 at(2326 + 229 * (i + 0.5f) / Rocks, 22 * Chance(hash, 1) - 14, first.z + (i % 2 ? -aside : aside));
        FloatingRock({into(at), at, Euler(0, 360 * Chance(hash, 2), 0), 3 + 5 * Chance(hash, 3)}, hash);
    }
}

}
