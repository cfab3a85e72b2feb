#include "engine/graphics/Renderer.h"

#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/RenderScene.h"
#include "engine/world/World.h"

namespace Zuvo
{

Renderer::~Renderer()
{
    if (_scene)
        _scene->Leave(*this);
}

void Renderer::Created()
{
    LiveChanged();
}

void Renderer::LiveChanged()
{
    if (IsLive())
        RenderScene::Of(InWorld()).Enter(*this);
    else if (_scene)
        _scene->Leave(*this);
}

void Renderer::Destroyed()
{
    if (_scene)
        _scene->Leave(*this);
}

void Renderer::SetColor(const Color& color)
{
    _color = color;
}

void Renderer::SetColor(int subMesh, const Color& color)
{
    if (_colors.size() <= static_cast<size_t>(subMesh))
        _colors.resize(static_cast<size_t>(subMesh) + 1);
    _colors[static_cast<size_t>(subMesh)] = color;
}

void Renderer::ClearColors()
{
    _color.reset();
    _colors.clear();
}

Color Renderer::ColorOf(int subMesh) const
{
    const auto index = static_cast<size_t>(subMesh);
    if (index < _colors.size() && _colors[index])
        return *_colors[index];
    if (_color)
        return *_color;
    return index < Materials.size() && Materials[index] ? Materials[index]->BaseColor : White;
}

const Bounds& Renderer::WorldBounds() const
{
    const uint64_t version = ShapeVersion();
    if (_boundsStale || version != _boundsVersion)
    {
        _bounds = FindWorldBounds();
        _boundsVersion = version;
        _boundsStale = false;
    }
    return _bounds;
}

MeshRenderer::MeshRenderer(std::shared_ptr<Zuvo::Mesh> mesh, std::shared_ptr<Material> material) : Mesh(std::move(mesh))
{
    Materials.push_back(std::move(material));
}

void MeshRenderer::Collect(DrawList& list, const View&)
{
    if (Mesh)
        list.Add({*Mesh, Materials, WorldBounds(), this, ReceivesShadows, 0, IsScenery}, Owner().LocalToWorld());
}

Bounds MeshRenderer::FindWorldBounds() const
{
    // Reading the matrix is also what makes the object report its next move.
    const Mat4& place = Owner().LocalToWorld();
    return Mesh ? Mesh->LocalBounds().Transformed(place) : Bounds();
}

uint64_t MeshRenderer::ShapeVersion() const
{
    return Mesh ? Mesh->Version() : 0;
}

void SkinnedRenderer::Collect(DrawList& list, const View&)
{
    if (!Mesh)
        return;
    static std::vector<Mat4> places;    // by bone
    const std::vector<Mat4>& poses = Mesh->Data().BindPoses;
    const Mat4& root = (Root ? *Root : Owner()).LocalToWorld();
    places.clear();
    for (size_t i = 0; i < poses.size(); ++i)
        places.push_back(i < Bones.size() && Bones[i] ? Bones[i]->LocalToWorld() * poses[i] : root);
    list.AddSkinned({*Mesh, Materials, WorldBounds(), this, ReceivesShadows}, places);
}

Bounds SkinnedRenderer::FindWorldBounds() const
{
    return Reach.Transformed((Root ? *Root : Owner()).LocalToWorld());
}

uint64_t SkinnedRenderer::ShapeVersion() const
{
    // The root may be another object, whose moves this one isn't told of.
    static uint64_t asked = 0;
    return ++asked;
}

void LineRenderer::Collect(DrawList& list, const View& view)
{
    if (Points.size() < 2 || Materials.empty())
        return;
    if (!_ribbon)
        _ribbon = MakeMesh("Line");
    MeshData& data = _ribbon->Edit();
    data.Clear(1);
    const Mat4& place = Owner().LocalToWorld();
    const size_t count = Points.size(), joints = Loop ? count + 1 : count;
    const auto at = [&](size_t i) { return TransformPoint(place, Points[i % count]); };
    for (size_t i = 0; i < joints; ++i)
    {
        const Vec3 here = at(i);
        const Vec3 before = i > 0 ? at(i - 1) : Loop ? at(count - 1) : here;
        const Vec3 after = i + 1 < count || Loop ? at(i + 1) : here;
        const Vec3 toEye = Normalize(view.Position - here);
        const Vec3 side = Normalize(glm::cross(toEye, after - before)) * (Width * 0.5f);
        for (const float edge : {-1.0f, 1.0f})
        {
            data.Positions.push_back(here + side * edge);
            data.Normals.push_back(toEye);
            data.Uvs.push_back({static_cast<float>(i) / static_cast<float>(joints - 1), edge * 0.5f + 0.5f});
        }
        if (i > 0)
        {
            const auto corner = static_cast<uint32_t>(i * 2);
            data.Triangles[0].insert(data.Triangles[0].end(), {corner - 2, corner, corner - 1, corner - 1, corner, corner + 1});
        }
    }
    list.Add({*_ribbon, Materials, WorldBounds(), this, ReceivesShadows}, Mat4(1.0f));
}

Bounds LineRenderer::FindWorldBounds() const
{
    Bounds bounds;
    for (const Vec3& point : Points)
        bounds.Grow(TransformPoint(Owner().LocalToWorld(), point));
    bounds.Min -= Vec3(Width * 0.5f);
    bounds.Max += Vec3(Width * 0.5f);
    return bounds;
}

uint64_t LineRenderer::ShapeVersion() const
{
    static uint64_t asked = 0;
    return ++asked;
}

void DrawInstances(const InstancedDraw& draw, std::span<const Mat4> places)
{
    if (draw.Mesh && draw.Material && !places.empty() && !GraphicsDevice::IsNull())
        RenderScene::Of(World::Current()).AddCopies(draw, places);
}

}
