/*
 * Turns outlines of radius against height into round meshes for a vase, a ball of yarn and a jar,
 * and adds boxes, balls and discs for what is not round. A bank of fog and a flat dot are built
 * here as well, without a lathe. The turned meshes are held in function statics, made on the first
 * Build and shared by later ones, while joints are made anew for each model. The jar takes its
 * vapor from the fog's AddPuff, which keeps one mesh for all puffs and one material for each tint.
 */
#include <map>
#include <tuple>

#include "games/scp/anomalies/BlockMesh.h"
#include "games/scp/anomalies/ModelMaker.h"
#include "games/scp/anomalies/Things.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/ZuvoMaterials.h"

// What is made on a lathe.
namespace Zuvo::Games::Scp
{

// Vase

namespace
{

// Each point is a radius and a height, listed from the foot up: the belly is widest at 1.05, at a
// height of 1.28. MakeUrn cuts its last strip at 2.4, the height of the final point, so the two
// must change together.
constexpr Vec2 UrnProfile[] = {{0.55f, 0},     {0.55f, 0.1f},  {0.42f, 0.18f}, {0.5f, 0.3f},   {0.66f, 0.48f}, {0.82f, 0.68f},
                               {0.95f, 0.9f},  {1.03f, 1.12f}, {1.05f, 1.28f}, {1.01f, 1.45f}, {0.92f, 1.62f}, {0.78f, 1.8f},
                               {0.64f, 1.96f}, {0.58f, 2.08f}, {0.6f, 2.2f},   {0.74f, 2.31f}, {0.9f, 2.4f}};
// Lower and upper height of each dark band. They must rise without overlapping, because MakeUrn
// fills the space between one band's end and the next one's start with clay.
constexpr Vec2 GlazeBands[] = {{0, 0.1f}, {0.55f, 0.62f}, {0.9f, 0.96f}, {1.46f, 1.53f}, {1.95f, 2.26f}};

// One mesh for each paint, since a part carries a single look.
struct Urn
{
    std::shared_ptr<Mesh> Clay, Glaze;
};

// Cuts one outline into alternating strips, so clay and glaze meet without a seam. The first band
// starts at 0 and gets no clay below it; then come clay from 0.1 to 0.55, glaze to 0.62 and so on,
// until the last clay closes the rim from 2.26 to 2.4.
Urn MakeUrn()
{
    BlockMesh clay, glaze;
    float from = 0.0f;
    for (const Vec2& band : GlazeBands)
    {
        if (from < band.x)
            clay.Lathe(UrnProfile, from, band.x, 28);
        glaze.Lathe(UrnProfile, band.x, band.y, 28);
        from = band.y;
    }
    clay.Lathe(UrnProfile, from, 2.4f, 28);

    // Gives a point 6 mm off the skin at a heading and a height. The x offset runs straight along
    // the tangent and does not bend with the wall, so it only fits for small values.
    const auto on = [](float way, float x, float height)
    { return AngleAxis(way, Up) * Vec3(x, height, BlockMesh::RadiusAt(UrnProfile, height) + 0.006f); };
    // Runners around the belly
    for (int j = 0; j < 10; ++j)
    {
        // Ten figures stand 36 degrees apart. Odd ones are mirrored by side and lean by -14
        // instead of 18 degrees, so neighbours differ.
        const float way = 36.0f * static_cast<float>(j), lean = j % 2 ? -14.0f : 18.0f, side = j % 2 ? -1.0f : 1.0f;
        glaze.Box(on(way, 0, 1.16f), {0.09, 0.15, 0.02}, Euler(0, way, lean))
            .Box(on(way, -0.03f * side, 1.28f), {0.065, 0.075, 0.02}, Euler(0, way, 0))
            .Box(on(way, 0.07f * side, 1.22f), {0.14, 0.024, 0.02}, Euler(0, way, 30.0f * side))
            .Box(on(way, 0, 1.07f), {0.12, 0.024, 0.02}, Euler(0, way, -lean));
    }
    for (int j = 0; j < 20; ++j)    // and a meander around the neck
    {
        // The posts reach from 2.04 to 2.16, and the links sit in turn near their top and their
        // bottom. They go into the clay mesh because the neck is glazed from 1.95 to 2.26, where
        // dark strokes would not show.
        const float way = 18.0f * static_cast<float>(j);
        clay.Box(on(way, 0, 2.1f), {0.022, 0.12, 0.012}, Euler(0, way, 0))
            .Box(on(way, 0.05f, j % 2 ? 2.05f : 2.15f), {0.1, 0.02, 0.012}, Euler(0, way, 0));
    }
    // Three boxes make each handle. The inner ends lie inside the wall, the upper one at 0.76
    // where the radius is about 0.8, the lower one at 0.99 where it is about 1.02, so no gap
    // opens.
    for (const float side : {-1.0f, 1.0f})
        glaze.Box({0.98f * side, 1.78, 0}, {0.44, 0.09, 0.13})
            .Box({1.18f * side, 1.6, 0}, {0.09, 0.42, 0.13})
            .Box({1.09f * side, 1.41, 0}, {0.2, 0.08, 0.13});
    return {clay.ToMesh("Scp019 Clay"), glaze.ToMesh("Scp019 Glaze")};
}

}

// The dark disc lies 5 mm below the rim and closes the view into the hollow mesh. The peekers hang
// from Body, so they tip along with the vase.
VaseModel::Parts VaseModel::Build(Object& parent)
{
    constexpr Paint Clay{0xC0662F, 0.35f}, Glaze{0x17110E, 0.6f}, Mouth{0x050302}, Skin{0xB5633F, 0.2f}, Eyes{0xFFB547};
    static const Urn urn = MakeUrn();
    ModelMaker make(parent, "Scp019");
    Parts p{};
    p.Root = make.Root;
    p.Body =
        make.Joint(make.Root, "Body", Zero,
                   {Part::Of(Clay, urn.Clay), Part::Of(Glaze, urn.Glaze), Part::Disc(Mouth, {0, 2.395, 0}, {1.68, 0.002, 1.68})});
    PartList head{{Skin, {0, 0.07, 0}, {0.22, 0.17, 0.19}, {}, 0.1f}, {Skin, {0, 0.03, 0.1}, {0.12, 0.07, 0.07}}};
    for (const float side : {-1.0f, 1.0f})
    {
        head.push_back(Part::Spike(Skin, {0.09f * side, 0.12, 0}, {0.09, 0.22, 0.05}, {0, 0, -34 * side}));
        head.push_back(Part::Ball(Eyes, {0.052f * side, 0.09, 0.094}, {0.066, 0.052, 0.02}));
        head.push_back({Skin, {0.13f * side, -0.02, 0.16}, {0.05, 0.05, 0.12}});    // hands on the rim
    }
    for (size_t i = 0; i < p.Peek.size(); ++i)
    {
        // Headings come out as 35, 132, 229 and 326 degrees, a little uneven on purpose of the
        // step of 97. Each peeker stands 0.6 from the axis and is turned by the same heading, so
        // it looks outward.
        const float way = 35.0f + 97.0f * static_cast<float>(i);
        p.Peek[i] = make.Joint(p.Body, "Peeker", HeadingVector(way) * 0.6f + Up * PeekDown, head, {0, way, 0});
        p.Peek[i]->SetActive(false);
    }
    return p;
}

// Yarn

namespace
{

// Walks a half circle from the bottom pole to the top one in twelve steps. Only the radius is made
// uneven, by at most 3.5 percent: row 6 gives about 0.31 instead of 0.3. The heights stay exact,
// so the ends still match the limits given to Lathe.
std::shared_ptr<Mesh> MakeBall()
{
    std::array<Vec2, 13> profile;
    for (size_t i = 0; i < profile.size(); ++i)
    {
        const float row = static_cast<float>(i), angle = Pi * row / 12.0f;
        profile[i] = {YarnModel::Radius * std::sin(angle) * (1.0f + 0.035f * std::sin(2.3f * row)),
                      -YarnModel::Radius * std::cos(angle)};
    }
    return BlockMesh().Lathe(profile, -YarnModel::Radius, YarnModel::Radius, 20).ToMesh("Scp066 Ball");
}

// Lays ten rings of twenty short boxes around the ball. The tilts come from multiplying the index
// and taking a remainder, so they look random but are the same on each run.
std::shared_ptr<Mesh> MakeBraids()
{
    constexpr int Loops = 20;
    BlockMesh braids;
    for (int i = 0; i < 10; ++i)
    {
        // The product is taken before the remainder: for i = 4 the angles are 188 % 180 - 90 =
        // -82, then 292 and 116 % 90 = 26.
        const Quat ring =
            Euler(static_cast<float>(47 * i % 180 - 90), static_cast<float>(73 * i % 360), static_cast<float>(29 * i % 90));
        // Three slightly different radii, 0.3024, 0.3036 and 0.3048, keep many of the crossing
        // rings from lying at the same depth.
        const float radius = (1.008f + 0.004f * static_cast<float>(i % 3)) * YarnModel::Radius;
        for (int j = 0; j < Loops; ++j)
        {
            // The half step puts each box in the middle of its twentieth of the ring. Its length
            // is that twentieth plus 4 percent, about 0.099 for the smallest ring, so that
            // neighbours overlap and leave no cracks.
            const float angle = (static_cast<float>(j) + 0.5f) * 2.0f * Pi / Loops;
            // The second vector is the first one turned by a quarter, so it follows the ring.
            // LookRotation then lays a box's length along the ring and its thickness outward, and
            // the 30 degree twist of odd boxes gives the plaited look.
            const Vec3 out(std::cos(angle), 0.0f, std::sin(angle)), along(-out.z, 0.0f, out.x);
            braids.Box(ring * (out * radius), {0.022, 0.016, radius * 2.0f * Pi / Loops * 1.04f},
                       ring * LookRotation(along, out) * AngleAxis(j % 2 ? 30.0f : 0.0f, Forward));
        }
    }
    return braids.ToMesh("Scp066 Braids");
}

}

// Ball and Head share one centre but are separate joints, so the ball can roll while the face and
// the strands keep their direction.
YarnModel::Parts YarnModel::Build(Object& parent)
{
    constexpr Paint Yarn{0x9E2431, 0.1f}, Braid{0xC23D51, 0.1f}, Blue{0x3D6CC8, 0.45f}, Gold{0xD9A93C, 0.45f},
        Button{0x0B0A0B, 0.6f}, Hole{0xB8B1A4}, Pale{0xEFE8DD, 0.2f}, Orange{0xD9822E, 0.2f}, Dark{0x1E1A18, 0.2f},
        Green{0x8BD06A};
    static const std::shared_ptr<Mesh> ball = MakeBall(), braids = MakeBraids();
    ModelMaker make(parent, "Scp066");
    Parts p{};
    p.Root = make.Root;
    p.Ball = make.Joint(make.Root, "Ball", {0, Radius, 0}, {Part::Of(Yarn, ball), Part::Of(Braid, braids)});
    PartList face;
    for (const float side : {-1.0f, 1.0f})
    {
        const Vec3 turn(76, 19 * side, 0);
        // Starts from a point above the ball's top and turns it to the front. With 76 degrees
        // instead of 90 the buttons sit 14 degrees above the middle, 19 to either side. The third
        // argument is the distance from the ball: the holes at 0.018 lie above the button at
        // 0.008.
        const auto on = [&](float x, float up, float out) { return Euler(turn) * Vec3(x, Radius + out, up); };
        face.push_back(Part::Disc(Button, on(0, 0, 0.008f), {0.12, 0.009, 0.12}, turn));
        for (const float x : {-0.018f, 0.018f})
            for (const float up : {-0.018f, 0.018f})
                face.push_back({Hole, on(x, up, 0.018f), {0.014, 0.006, 0.014}, turn});
    }
    p.Head = make.Joint(make.Root, "Head", {0, Radius, 0}, face);
    // Hangs the box below its joint by half its length, -0.17 for a length of 0.34, so turning the
    // joint swings the strand from its upper end. The index must stay below the five places in
    // Strands.
    const auto strand = [&](size_t i, Paint look, const Vec3& at, const Vec3& size) {
        p.Strands[i] = make.Joint(p.Head, "Strand", at, {{look, {0, -0.5f * size.y, 0}, size}});
    };
    strand(0, Blue, {-0.24, 0.12, -0.08}, {0.05, 0.34, 0.008});
    strand(1, Gold, {0.22, 0.1, -0.12}, {0.05, 0.34, 0.008});
    strand(2, Braid, {-0.1, 0.2, -0.22}, {0.02, 0.3, 0.02});
    strand(3, Yarn, {0.12, 0.16, -0.2}, {0.02, 0.3, 0.02});
    strand(4, Braid, {0.25, -0.02, 0.06}, {0.02, 0.3, 0.02});

    PartList cat{{Pale, {0, 0.12, 0}, {0.14, 0.11, 0.28}},
                 {Orange, {0.03, 0.172, -0.04}, {0.1, 0.02, 0.12}},
                 {Orange, {0.066, 0.12, 0.06}, {0.016, 0.07, 0.08}},
                 {Dark, {-0.035, 0.172, 0.06}, {0.07, 0.02, 0.08}},
                 {Dark, {-0.066, 0.12, -0.07}, {0.016, 0.07, 0.09}}};
    // The legs reach from -0.005 to 0.075, so they enter both the ground and the belly, whose
    // underside is at 0.065.
    for (const float x : {-0.045f, 0.045f})
        for (const float z : {-0.09f, 0.09f})
            cat.push_back({Pale, {x, 0.035, z}, {0.04, 0.08, 0.04}});
    p.Kitten = make.Joint(make.Root, "Kitten", Zero, cat);
    PartList head{{Pale, Zero, {0.13, 0.11, 0.11}},
                  {Pale, {0, -0.02, 0.055}, {0.055, 0.038, 0.025}},
                  {Orange, {0.034, 0.03, 0.05}, {0.05, 0.045, 0.014}},
                  {{0xE58A8A, 0.2f}, {0, -0.008, 0.069}, {0.016, 0.01, 0.008}}};
    for (const float side : {-1.0f, 1.0f})
    {
        head.push_back(
            Part::Spike(side > 0.0f ? Orange : Dark, {0.04f * side, 0.045, -0.01}, {0.045, 0.06, 0.025}, {0, 0, -8 * side}));
        head.push_back(Part::Ball(Green, {0.031f * side, 0.012, 0.054}, {0.028, 0.028, 0.012}));
        head.push_back({Dark, {0.031f * side, 0.012, 0.061}, {0.006, 0.022, 0.004}});
    }
    p.KittenHead = make.Joint(p.Kitten, "KittenHead", {0, 0.2, 0.16}, head);
    p.KittenTail = make.Joint(p.Kitten, "KittenTail", {0, 0.17, -0.15},
                              {{Dark, {0, 0.07, -0.02}, {0.025, 0.16, 0.025}, {-25, 0, 0}},
                               {Pale, {0, 0.16, -0.062}, {0.024, 0.05, 0.024}, {-25, 0, 0}}});
    // Head and tail hang from Kitten, so hiding this one object covers the whole animal.
    p.Kitten->SetActive(false);
    return p;
}

// Fog

namespace
{

constexpr Vec2 JarProfile[] = {{0.11f, 0},     {0.12f, 0.03f}, {0.15f, 0.06f}, {0.2f, 0.12f}, {0.23f, 0.2f}, {0.235f, 0.27f},
                               {0.22f, 0.34f}, {0.18f, 0.4f},  {0.12f, 0.44f}, {0.1f, 0.47f}, {0.11f, 0.5f}, {0.125f, 0.52f}};
// The outline ends at a radius of 0.001, which all but closes the top; the silver knob made in
// Build covers that spot.
constexpr Vec2 CapProfile[] = {{0.13f, 0}, {0.13f, 0.02f}, {0.12f, 0.05f}, {0.09f, 0.08f}, {0.04f, 0.1f}, {0.001f, 0.105f}};

// Returns a widened copy with the heights unchanged. A strip turned from it wraps the original
// wall at a distance of `by`, instead of fighting with it for the same surface.
std::vector<Vec2> Grown(std::span<const Vec2> profile, float by)
{
    std::vector<Vec2> grown(profile.begin(), profile.end());
    for (Vec2& point : grown)
        point.x += by;
    return grown;
}

// Three silver rings stand 6 mm off the clay. Between them twelve short strokes, alternating in
// height and in lean, form a zigzag with an upright above each.
std::shared_ptr<Mesh> Filigree()
{
    BlockMesh silver;
    const std::vector<Vec2> skin = Grown(JarProfile, 0.006f);
    silver.Lathe(skin, 0.02f, 0.05f, 28).Lathe(skin, 0.31f, 0.345f, 28).Lathe(skin, 0.42f, 0.44f, 28);
    const auto on = [](float way, float height)
    { return HeadingVector(way) * (BlockMesh::RadiusAt(JarProfile, height) + 0.004f) + Up * height; };
    for (int i = 0; i < 12; ++i)
    {
        const float way = 30.0f * static_cast<float>(i);
        silver.Box(on(way, i % 2 ? 0.18f : 0.22f), {0.05, 0.012, 0.008}, Euler(0, way, i % 2 ? -35 : 35))
            .Box(on(way, 0.27f), {0.012, 0.06, 0.008}, Euler(0, way, 0));
    }
    return silver.ToMesh("Scp244 Filigree");
}

}

JarModel::Parts JarModel::Build(Object& parent)
{
    constexpr Paint Clay{0xB4643A, 0.35f}, Silver{0xC9CED6, 0.9f}, Frost{0xE6EEF5, 0.6f}, Mouth{0x0B1016};
    constexpr uint32_t Vapor = 0xB9C4CF;
    // The clay ends at 0.5, while the frosted lip starts at 0.48 and is 4 mm wider, so it hides
    // the cut edge.
    static const std::shared_ptr<Mesh> body = BlockMesh().Lathe(JarProfile, 0, 0.5f, 28).ToMesh("Scp244 Clay"),
                                       filigree = Filigree(),
                                       lip =
                                           BlockMesh().Lathe(Grown(JarProfile, 0.004f), 0.48f, Height, 28).ToMesh("Scp244 Frost"),
                                       cap = BlockMesh().Lathe(CapProfile, 0, 0.105f, 22).ToMesh("Scp244 Cap"),
                                       capSilver = BlockMesh()
                                                       .Lathe(Grown(CapProfile, 0.004f), 0, 0.02f, 22)
                                                       .Round({0, 0.1, 0}, 0.025f, 0.035f, 12, true)
                                                       .ToMesh("Scp244 Cap Silver");
    ModelMaker make(parent, "Scp244");
    Parts p{};
    p.Root = make.Root;
    p.Body = make.Joint(make.Root, "Body", Zero,
                        {Part::Of(Clay, body), Part::Of(Silver, filigree), Part::Of(Frost, lip),
                         Part::Disc(Mouth, {0, 0.517, 0}, {0.22, 0.002, 0.22})});
    // The cap lies beside the jar, tipped by 82 degrees. Its joint is 0.13 high, the same as the
    // cap's largest radius, so its edge just about touches the ground.
    make.Joint(make.Root, "Cap", {0.36, 0.13, 0.12}, {Part::Of(Clay, cap), Part::Of(Silver, capSilver)}, {0, 30, 82});
    // The loop variable is a reference to the pointer; without it Vapor would stay null. Puffs
    // wait hidden at the rim, with a scale of {0.12, 0.084, 0.12}.
    for (Object*& puff : p.Vapor)
    {
        puff = &ChillModel::AddPuff(*make.Root, Vapor);
        puff->SetLocalPosition({0, Height, 0});
        puff->SetLocalScale(Puff(0.12f));
        puff->SetActive(false);
    }
    return p;
}

// Adds one flat picture of mist. Puffs of equal tint share a material, so changing that material
// on one of them changes the others too.
Object& ChillModel::AddPuff(Object& parent, uint32_t tint)
{
    // The picture is empty toward its edges: it takes a bigger one to fill the place
    constexpr float Bigger = 1.9f;
    static const std::shared_ptr<Mesh> puff = []
    {
        MeshData data;
        data.Clear();
        // The quad is enlarged about a middle that is raised by half a metre. The picture
        // therefore spans -0.45 to 1.45, while the mist one sees fills roughly 0 to 1 and seems to
        // stand on the origin.
        data.Append(UnitMesh::Quad()->Data(), 0, Compose(Up * 0.5f, AngleAxis(180, Up), Vec3(Bigger)), 0);
        return MakeMesh("Puff", std::move(data));
    }();
    static std::map<uint32_t, std::shared_ptr<Material>> mists;
    // Held by reference, so filling an empty entry stores the new material in the map for the next
    // puff of this tint.
    auto& mist = mists[tint];
    if (!mist)
        mist = Platform::ZuvoMaterials::NewFade(Platform::Halo::Picture(), Color::Hex(tint));
    return BlockMesh::Piece(parent, "Puff", puff, mist);
}

// Spreads the billows in a spiral and stores the middle, width and flatness of each, so a motion
// can sway them and find the way back to rest.
ChillModel::Parts ChillModel::Build(Object& parent)
{
    constexpr uint32_t Bright = 0xA3ADB8, Mid = 0x8E99A6, Dim = 0x7C8794, Blue = 0x7A8B9E;
    ModelMaker make(parent, "Scp244-2");
    Parts p{};
    p.Root = make.Root;
    // Something in it looks where it goes
    constexpr Paint Eyes{0xDDF2FF};
    make.Joint(make.Root, "Eyes", {0, 1.25, 0.45},
               {Part::Ball(Eyes, {-0.14, 0, 0}, {0.09, 0.045, 0.03}), Part::Ball(Eyes, {0.14, 0, 0}, {0.09, 0.045, 0.03})});
    for (int i = 0; i < Billows; ++i)
    {
        const auto at = static_cast<size_t>(i);
        // Here t runs from 0 to 1 over the billows, g steps through quarters in a shuffled order,
        // and the angle grows by the golden angle, about 137.5 degrees, so that no two billows
        // line up.
        const float t = static_cast<float>(i) / (Billows - 1), g = static_cast<float>(7 * i % 5) * 0.25f,
                    angle = 2.39996f * static_cast<float>(i);
        // Odd ones lie low, even ones are a column that sinks outward
        const float radius = (i % 2 ? 1.05f : 0.75f) * std::sqrt(t), height = i % 2 ? 0.3f : 1.15f - 0.55f * t;
        // The square root in the radius spaces them evenly over the area. The first sits on the
        // axis at 1.15 and is about 0.89 wide; the last is 1.05 out at 0.3 and about 0.47 wide.
        p.Home[at] = {radius * std::cos(angle), height + 0.1f * g, radius * std::sin(angle)};
        p.Scale[at] = (0.85f + 0.3f * g) * (1.05f - 0.5f * t);
        p.Squash[at] = 0.68f + 0.16f * static_cast<float>(3 * i % 4) / 3.0f;
        // The first match wins: billows 2, 7 and 12 are blue whatever their height, then those
        // above 0.8 are bright, and of the rest each third index is dim.
        const uint32_t look = i % 5 == 2 ? Blue : p.Home[at].y > 0.8f ? Bright : i % 3 ? Mid : Dim;
        const float high = p.Scale[at] * p.Squash[at];
        p.Billow[at] = &AddPuff(*make.Root, look);
        // Home is a middle, but a puff stands on its origin, so it is lowered by half its height.
        // The first, about 0.61 high, goes from 1.15 down to about 0.85.
        p.Billow[at]->SetLocalPosition(p.Home[at] - Up * (0.5f * high));
        p.Billow[at]->SetLocalScale({p.Scale[at], high, p.Scale[at]});
    }
    return p;
}

// Both discs are turned to face +z and stand clear of the origin, where the glass is meant to be.
// The dot lies 5 mm before the wider rim, which shows as a ring 0.017 wide.
Object& DotModel::Build(Object& parent)
{
    constexpr Paint Dot{0x040404}, Rim{0x8A93A3};
    ModelMaker make(parent, "Scp125");
    make.Joint(make.Root, "Dot", Zero,
               {Part::Disc(Rim, {0, 0, 0.027}, {0.104, 0.001, 0.104}, {90, 0, 0}),
                Part::Disc(Dot, {0, 0, 0.032}, {0.07, 0.0015, 0.07}, {90, 0, 0})});
    return *make.Root;
}

}
