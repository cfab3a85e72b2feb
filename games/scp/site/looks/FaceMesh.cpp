/*
 * Gathers corners and triangle indices in _data until Take turns them into a mesh and empties the
 * collector for the next one. Nearly all shapes come down to Quad, which adds four corners through
 * Corner and two triangles to the sub-mesh chosen by Use; Dome writes its own triangles so that
 * its corners can be shared. Callers must give corners in the order lower left, lower right, upper
 * right, upper left as seen from the front, since the winding follows from that order and not from
 * the normal.
 */
#include "games/scp/site/looks/FaceMesh.h"

#include <algorithm>

#include "games/scp/site/looks/ZoneLook.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// The lower left part of a picture.
Vec4 PartOf(const Vec4& picture, float across, float up)
{
    return {picture.x, picture.y, picture.x + (picture.z - picture.x) * Clamp01(across),
            picture.y + (picture.w - picture.y) * Clamp01(up)};
}

}

FaceMesh::FaceMesh(Logic::ZoneKind zone, float ceiling) : Ceiling(ceiling)
{
    // The zone's replacements are looked up once here, so Rect is a plain array access and callers
    // can name the general surface.
    for (int i = 0; i < SurfaceCount; ++i)
        _rects[static_cast<size_t>(i)] = SiteAtlas::Rect(SiteLooks::Swap(zone, static_cast<SiteSurface>(i)));
    _data.Clear(2);
}

// Adds to the three arrays together, which keeps them equally long, and returns the index for the
// triangles.
uint32_t FaceMesh::Corner(const Vec3& at, const Vec3& normal, const Vec2& uv)
{
    _data.Positions.push_back(at);
    _data.Normals.push_back(normal);
    _data.Uvs.push_back(uv);
    return static_cast<uint32_t>(_data.Positions.size() - 1);
}

void FaceMesh::Quad(const Vec3& bl, const Vec3& br, const Vec3& tr, const Vec3& tl, const Vec3& normal, const Vec4& picture,
                    float share)
{
    // The share counts from the bottom, so a low face shows the foot of the picture instead of
    // squeezing all of it.
    const float top = picture.y + (picture.w - picture.y) * share;
    const uint32_t first = Corner(bl, normal, {picture.x, picture.y});
    Corner(br, normal, {picture.z, picture.y});
    Corner(tr, normal, {picture.z, top});
    Corner(tl, normal, {picture.x, top});
    auto& triangles = _data.Triangles[static_cast<size_t>(_subMesh)];
    // Relies on the four corners having been added one after the other. The order runs clockwise
    // as seen from the front.
    triangles.insert(triangles.end(), {first, first + 3, first + 2, first, first + 2, first + 1});
}

void FaceMesh::Glow(const Vec3& bl, const Vec3& br, const Vec3& tr, const Vec3& tl, const Vec3& normal, SiteSurface surface)
{
    Use(1);
    Quad(bl, br, tr, tl, normal, surface);
    // Goes back to the first sub-mesh whatever was chosen before, so a caller filling the second
    // must call Use(1) again.
    Use(0);
}

void FaceMesh::Sheet(const Vec3& bl, const Vec3& br, const Vec3& tr, const Vec3& tl, const Vec3& normal, const Vec4& picture)
{
    Quad(bl, br, tr, tl, normal, picture);
    // Left and right are exchanged for the back, which turns the winding round and keeps the
    // picture from being mirrored there.
    Quad(br, bl, tl, tr, -normal, picture);
}

// Faces up only while x0 < x1 and z0 < z1.
void FaceMesh::Floor(float x0, float z0, float x1, float z1, float y, SiteSurface surface)
{
    Quad({x0, y, z0}, {x1, y, z0}, {x1, y, z1}, {x0, y, z1}, Up, surface);
}

void FaceMesh::FloorTile(int x, int z, float y, SiteSurface surface)
{
    const Vec3 corner(x, y, z);
    Quad(corner, corner + Right, corner + Vec3(1, 0, 1), corner + Forward, Up, surface);
}

void FaceMesh::CeilingTile(int x, int z, float y, SiteSurface surface)
{
    const Vec3 corner(x, y, z);
    // Starts at the right corner, the reverse of FloorTile, so that the face is seen from below.
    Quad(corner + Right, corner, corner + Forward, corner + Vec3(1, 0, 1), -Up, surface);
}

void FaceMesh::Wall(const Vec3& a, const Vec3& b, const Vec3& normal, float from, float to, const Vec4& picture, float share)
{
    Quad(a + Up * from, b + Up * from, b + Up * to, a + Up * to, normal, picture, share);
}

// The direction must point to the right as seen from the front, or the plate faces backwards.
void FaceMesh::Plate(const Vec3& foot, const Vec3& along, const Vec3& normal, float halfWidth, float from, float to,
                     SiteSurface surface)
{
    Wall(foot - along * halfWidth, foot + along * halfWidth, normal, from, to, surface);
}

void FaceMesh::Cuboid(const Vec3& low, const Vec3& high, SiteSurface surface, Caps caps)
{
    // A body of 1.5 m under a ceiling of 3 m shows the lower half of the picture.
    const float share = Clamp01((high.y - low.y) / Ceiling), height = high.y - low.y;
    const Vec3 a = low, b(high.x, low.y, low.z), c(high.x, low.y, high.z), d(low.x, low.y, high.z);
    // The corners already lie at low.y, so the walls are measured from there and start at 0.
    Wall(a, b, -Forward, 0.0f, height, surface, share);
    Wall(c, d, Forward, 0.0f, height, surface, share);
    Wall(b, c, Right, 0.0f, height, surface, share);
    Wall(d, a, -Right, 0.0f, height, surface, share);
    const Vec3 up = Up * height;
    if (caps == Caps::Top || caps == Caps::Both)
        Quad(a + up, b + up, c + up, d + up, Up, surface, 0.5f);
    if (caps == Caps::Bottom || caps == Caps::Both)
        Quad(b, a, d, c, -Up, surface, 0.5f);
}

void FaceMesh::Post(const Vec3& at, float half, float from, float to, SiteSurface surface, Caps caps)
{
    Cuboid(at + Vec3(-half, from, -half), at + Vec3(half, to, half), surface, caps);
}

void FaceMesh::Block(const Vec3& low, const Vec3& high, SiteSurface surface)
{
    const Vec3 size = high - low;
    const Vec4& picture = Rect(surface);
    const Vec3 a = low, b(high.x, low.y, low.z), c(high.x, low.y, high.z), d(low.x, low.y, high.z);
    // A block 0.5 wide, 0.75 high and 1 deep shows half the picture's width on its front and all
    // of it on its sides, both up to three quarters.
    const Vec4 alongX = PartOf(picture, size.x, size.y), alongZ = PartOf(picture, size.z, size.y),
               flat = PartOf(picture, size.x, size.z);
    Wall(a, b, -Forward, 0.0f, size.y, alongX);
    Wall(c, d, Forward, 0.0f, size.y, alongX);
    Wall(b, c, Right, 0.0f, size.y, alongZ);
    Wall(d, a, -Right, 0.0f, size.y, alongZ);
    const Vec3 up = Up * size.y;
    Quad(a + up, b + up, c + up, d + up, Up, flat);
    // The underside is left out where the block stands on the floor and nobody can see it.
    if (low.y > 0.02f)
        Quad(b, a, d, c, -Up, flat);
}

void FaceMesh::Box(const Vec3& center, const Vec3& size, SiteSurface surface)
{
    const Vec3 h = size * 0.5f, up = Up * size.y;
    const Vec3 a = center - h, b = center + Vec3(h.x, -h.y, -h.z), c = center + Vec3(h.x, -h.y, h.z),
               d = center + Vec3(-h.x, -h.y, h.z);
    Wall(a, b, -Forward, 0.0f, size.y, surface);
    Wall(c, d, Forward, 0.0f, size.y, surface);
    Wall(b, c, Right, 0.0f, size.y, surface);
    Wall(d, a, -Right, 0.0f, size.y, surface);
    Quad(a + up, b + up, c + up, d + up, Up, surface);
    Quad(d, c, b, a, -Up, surface);
}

void FaceMesh::Drum(const Vec3& foot, float radius, float topRadius, float height, SiteSurface surface)
{
    constexpr int Around = 8;
    const Vec4 side = PartOf(Rect(surface), radius, height), lid = PartOf(Rect(surface), 2.0f * topRadius, 2.0f * topRadius);
    // One entry more than there are sides: the last repeats the first, so i + 1 needs no wrapping.
    std::array<Vec3, Around + 1> way;
    for (int i = 0; i <= Around; ++i)
        way[static_cast<size_t>(i)] = HeadingVector(22.5f - 45.0f * static_cast<float>(i));
    const auto top = [&](size_t i) { return foot + way[i] * topRadius + Up * height; };
    // The normal stays level even where the radii differ, so a cone is lit like an upright drum.
    for (size_t i = 0; i < Around; ++i)
        Quad(foot + way[i] * radius, foot + way[i + 1] * radius, top(i + 1), top(i), Normalize(way[i] + way[i + 1]), side);
    // Runs for i = 1, 3 and 5: three quads from corner 0 cover the octagon. There is no underside.
    for (size_t i = 1; i < Around - 1; i += 2)
        Quad(top(0), top(i), top(i + 1), top(i + 2), Up, lid);
}

void FaceMesh::Dome(const Vec3& center, float rx, float rz, float height, SiteSurface surface)
{
    const Vec4& picture = Rect(surface);
    const auto uv = [&](float u, float v)
    { return Vec2(Zuvo::Lerp(picture.x, picture.z, u), Zuvo::Lerp(picture.y, picture.w, v)); };
    // Taken before any corner is added; the rings then lie at first + 0 to 7 and first + 8 to 15,
    // and the tip after them.
    const uint32_t first = static_cast<uint32_t>(_data.Positions.size());
    for (int ring = 0; ring < 2; ++ring)
        for (int k = 0; k < 8; ++k)
        {
            const float up = static_cast<float>(ring) * Pi / 4, around = static_cast<float>(k) * Pi / 4;
            const Vec3 way(std::cos(up) * std::cos(around), std::sin(up), std::cos(up) * std::sin(around));
            // Dividing by the radii gives the true normal of a squashed sphere, so none of the
            // three may be zero.
            Corner(center + way * Vec3(rx, height, rz), Normalize(way / Vec3(rx, height, rz)),
                   uv(static_cast<float>(k) / 8.0f, static_cast<float>(ring) / 2.0f));
        }
    const uint32_t top = Corner(center + Up * height, Up, uv(0.5f, 1.0f));
    auto& triangles = _data.Triangles[static_cast<size_t>(_subMesh)];
    for (uint32_t k = 0; k < 8; ++k)
    {
        // The modulo joins the eighth segment to the first.
        const uint32_t a = first + k, b = first + (k + 1) % 8;
        triangles.insert(triangles.end(), {a, a + 8, b + 8, a, b + 8, b, a + 8, top, b + 8});
    }
}

int FaceMesh::TriangleCount() const
{
    return static_cast<int>((_data.Triangles[0].size() + _data.Triangles[1].size()) / 3);
}

std::shared_ptr<Mesh> FaceMesh::Take(std::string name, bool both)
{
    // Copied, not moved, so that the collector keeps its own arrays for the next mesh.
    MeshData data = _data;
    // Has to be asked before the Clear below, which empties the second sub-mesh.
    if (!both && !HasSecond())
        data.Triangles.resize(1);
    _data.Clear(2);
    _subMesh = 0;
    auto mesh = MakeMesh(std::move(name), std::move(data));
    mesh->Release();
    return mesh;
}

}
