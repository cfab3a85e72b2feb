/*
 * Adds solids and ornaments to a pet's mesh. Most members pass the wanted colour through Of, then
 * hand the shape to the mesh or to EggModels; eyes and stickers go to the mesh directly and keep
 * their colours. Some also leave frames behind, which later steps use to find the body and the
 * eyes. Between LegOn and LegOff, a mount's parts are tied to that leg's bone.
 */
#include "games/quillnap/art/pets/PetParts.h"

namespace Zuvo::Games::Quillnap::PetModels
{

namespace
{

Vec3 Axis(int i, float length)
{
    Vec3 axis(0);
    axis[i] = length;
    return axis;
}

/// A box whose edges are planed off: softer than a crate, and still flat to look at.
void SoftBox(PaletteMesh& mesh, const Vec3& centre, const Vec3& half, float edge, const Quat& turn, Paint colour, int slot)
{
    // Half extents of the flat faces, which stop one edge width short of the full box.
    const Vec3 flat = half - Vec3(edge);
    // Takes half vectors around the box's own centre. A face must wind outward, so `right` is
    // flipped when needed: for the +z face with right +x and up +y, the cross product points to
    // -z, and right becomes -x.
    const auto quad = [&](const Vec3& at, const Vec3& right, const Vec3& up)
    {
        const bool outside = glm::dot(glm::cross(up, right), at) > 0;
        mesh.Quad(centre + turn * at, turn * (outside ? right : -right), turn * up, colour, slot);
    };
    for (int a = 0; a < 3; ++a)
        for (const float s : Sides)
        {
            const int b = (a + 1) % 3, c = (a + 2) % 3;
            quad(Axis(a, s * half[a]), Axis(b, flat[b]), Axis(c, flat[c]));
            // Each strip joins two faces exactly: with half sizes 0.1 and edge 0.02 its middle
            // lies at (0.09, 0.09) and it runs from (0.1, 0.08) to (0.08, 0.1).
            for (const float t : Sides)    // the four edges along c
                quad(Axis(a, s * (half[a] - edge / 2)) + Axis(b, t * (half[b] - edge / 2)), Axis(a, s * edge / 2) - Axis(b, t * edge / 2),
                     Axis(c, flat[c]));
        }
    for (const float x : Sides)
        for (const float y : Sides)
            for (const float z : Sides)
            {
                const Vec3 side(x, y, z), corner = centre + turn * (side * flat);
                const Vec3 onX = corner + turn * Vec3(x * edge, 0, 0), onY = corner + turn * Vec3(0, y * edge, 0), onZ = corner + turn * Vec3(0,
                    0, z * edge);
                // Mirroring a corner along one axis reverses its winding, so corners with an odd
                // number of negative signs swap two points.
                if (x * y * z > 0)
                    mesh.Triangle(onX, onY, onZ, colour, slot);
                else
                    mesh.Triangle(onX, onZ, onY, colour, slot);
            }
}

}

// Without a list of legs this does nothing, and the leg stays part of the rigid body. With one,
// LegOff has to follow, or later parts swing with this leg.
void PetParts::LegOn(const Vec3& top)
{
    if (!_legs)
        return;
    _legs->push_back(top);
    Mesh.Bone = static_cast<int>(_legs->size());
}

void PetParts::LegOff() { Mesh.Bone = 0; }

Frame PetParts::Box(const Vec3& centre, const Vec3& size, const Quat& turn, Paint colour, int slot)
{
    constexpr float Thick = 0.1f;
    const float thinnest = std::min({size.x, size.y, size.z});
    if (thinnest < Thick)
        Mesh.Box(centre, size, turn, Of(colour), slot);
    else
        SoftBox(Mesh, centre, size * 0.5f, std::min(0.16f * thinnest, 0.06f), turn, Of(colour), slot);
    // The turn is left out, so Top() of a tilted box is still straight above its centre.
    return {centre, size};
}

Frame PetParts::Ball(const Vec3& centre, const Vec3& size, Paint colour, int slot)
{
    Mesh.Ball(centre, size, Of(colour), slot);
    return {centre, size};
}

void PetParts::Prism(const Vec3& base, float bottomRadius, float topRadius, float height, int sides, const Quat& turn, Paint colour,
                     int slot, bool caps)
{
    Mesh.Prism(base, bottomRadius, topRadius, height, sides, turn, Of(colour), slot, caps);
}

void PetParts::Disc(const Vec3& centre, float radiusX, float radiusZ, int sides, Paint colour, int slot, float phase)
{
    Mesh.Disc(centre, radiusX, radiusZ, sides, Of(colour), slot, phase);
}

void PetParts::Stick(const Vec3& from, const Vec3& to, float thickness, Paint colour, int slot)
{
    EggModels::Stick(Mesh, from, to, thickness, Of(colour), slot);
}

void PetParts::Gem(const Vec3& centre, float height, Paint colour, int slot) { EggModels::Gem(Mesh, centre, height, Of(colour), slot); }

void PetParts::Eyes(float x, float y, float z, float size)
{
    for (const float s : Sides)
    {
        Mesh.Box({s * x, y, z - 0.01f}, {size, 1.15f * size, 0.04f}, Eye);
        // The shine is shifted the same way on both eyes, as if lit from one side. It stands 0.007
        // in front of the dark box, which keeps the two surfaces from flickering.
        Mesh.Box({s * x + 0.18f * size, y + 0.22f * size, z + 0.012f}, {0.32f * size, 0.32f * size, 0.01f}, White);
    }
    EyeFrame = {{x, y, z}, size};
}

// Here x and y are in the pet's space, not relative to the ball. The colour is used as it is,
// without a call to Of.
void PetParts::Sticker(const Frame& ball, float x, float y, const Vec2& size, Paint colour, int slot)
{
    const Vec3 half = ball.Size * 0.5f, flat(x - ball.Centre.x, y - ball.Centre.y, 0), share = flat / half;
    // Height of the ellipsoid at that point: 0.12 off the centre of a ball 0.4 wide, the share is
    // 0.6 and z is 0.8 * 0.2 = 0.16. Points beyond the outline are clamped to z = 0, as the root
    // of a negative number would be NaN.
    const Vec3 on = flat + Vec3(0, 0, half.z * std::sqrt(std::max(0.0f, 1 - glm::dot(share, share))));
    // Dividing by the squared half sizes gives the surface normal of an ellipsoid, which differs
    // from the direction to the centre unless the ball is round.
    Mesh.Box(ball.Centre + on, {size, 0.02f}, LookRotation(on / (half * half)), colour, slot);
}

void PetParts::RoundEyes(const Frame& ball, float x, float y, float size)
{
    for (const float s : Sides)
    {
        Sticker(ball, s * x, y, {size, 1.15f * size}, Eye);
        const Frame shell{ball.Centre, ball.Size + Vec3(0.014f)};
        Sticker(shell, s * x + 0.18f * size, y + 0.22f * size, Vec2(0.36f * size), White);
    }
    EyeFrame = {{x, y, ball.Centre.z + 0.49f * ball.Size.z}, size};
}

void PetParts::GlowingEyes(const Vec3& right, const Vec3& size)
{
    for (const float s : Sides)
        Box({s * right.x, right.y, right.z}, size, Accent, Glow);
}

void PetParts::Halo(const Vec3& centre, float across)
{
    // Asked for once, so the whole ring counts as one part and has one colour.
    const Color32 colour = Of(Accent);
    for (int i = 0; i < 8; ++i)
        Mesh.Box(centre + EggModels::Around(i * Pi / 4, across / 2), {0.42f * across, 0.014f, 0.022f}, Yaw(-45 * i - 90), colour, Glow);
}

void PetParts::Note(const Vec3& at, float size, Paint colour)
{
    const Color32 own = Of(colour);
    Mesh.Box(at + size * Vec3(0, 0.15f, 0), size * Vec3(0.4f, 0.3f, 0.12f), Roll(20), own, Glow);
    Mesh.Box(at + size * Vec3(0.17f, 0.6f, 0), size * Vec3(0.08f, 0.85f, 0.08f), own, Glow);
    Mesh.Box(at + size * Vec3(0.3f, 0.92f, 0), size * Vec3(0.26f, 0.08f, 0.08f), Roll(-30), own, Glow);
}

// The disc, each of the eight teeth and the hub ask for their own colour, so a gear uses up ten
// steps of a rainbow pet.
void PetParts::Gear(const Vec3& centre, float radius, const Quat& turn, Paint colour)
{
    const Vec3 axle = turn * Up;
    // A prism grows from its base, so it starts half its height below the centre.
    Prism(centre - 0.008f * axle, 0.8f * radius, 0.8f * radius, 0.016f, 8, turn, colour);
    for (int i = 0; i < 8; ++i)
    {
        const Quat tooth = turn * Yaw(45 * i);
        Box(centre + 0.92f * radius * (tooth * Forward), {0.34f * radius, 0.016f, 0.34f * radius}, tooth, colour);
    }
    Box(centre - 0.0095f * axle, {0.3f * radius, 0.006f, 0.3f * radius}, turn, Palette::Shade(colour, 0.6f));
}

void Zigzag(PaletteMesh& mesh, Vec3 from, const Vec3& direction, float length, const Quat& facing, Paint colour)
{
    const Vec3 way = Normalize(direction), normal = facing * Forward;
    const float step = length / 3;
    for (const float bend : {28, -34, 28})
    {
        // Each bend is measured from the original direction, not from the piece before, so the
        // bolt keeps heading the same way.
        const Vec3 along = AngleAxis(bend, normal) * way;
        // The extra 0.01 makes neighbouring pieces overlap at the bends.
        mesh.Box(from + along * step * 0.5f, {std::max(0.012f, 0.05f * length), step + 0.01f, 0.006f}, LookRotation(normal, along), colour, Glow);
        from += along * step;
    }
}

void Sparkle(PaletteMesh& mesh, const Vec3& at, float size, const Quat& turn, Paint colour)
{
    mesh.Box(at, {size, 0.22f * size, 0.008f}, turn, colour, Glow);
    mesh.Box(at, {0.22f * size, size, 0.008f}, turn, colour, Glow);
}

}
