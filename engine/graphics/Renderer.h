#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/world/Component.h"
#include "engine/world/Object.h"

namespace Zuvo
{

class DrawList;
class RenderScene;
struct View;

enum class ShadowCasting : uint8_t
{
    Off,
    On,
    Only    ///< Throws its shadow but isn't seen itself.
};

/// Shows something at its object's place. Cameras skip it when its bounds are out of sight, and a renderer that is off costs
/// nothing. Without a mesh or a material it draws nothing.
class Renderer : public Component
{
public:
    ~Renderer() override;

    /// Material k draws sub-mesh k.
    std::vector<std::shared_ptr<Material>> Materials;
    ShadowCasting Casting = ShadowCasting::On;
    bool ReceivesShadows = true;
    /// Turns see-through where it hides whoever the camera follows: see Camera::Followed.
    bool IsScenery = false;

    /// In place of its materials' own colours, for this renderer or one sub-mesh of it; the materials stay as they are.
    void SetColor(const Color& color);
    void SetColor(int subMesh, const Color& color);
    void ClearColors();
    /// The colour that sub-mesh is drawn with.
    Color ColorOf(int subMesh) const;

    /// The box it can be seen in.
    const Bounds& WorldBounds() const;

    /// Adds what this camera needs to see of it.
    virtual void Collect(DrawList& list, const View& view) = 0;

    void Created() override;
    void LiveChanged() override;
    void Destroyed() override;
    void PoseChanged() override { _boundsStale = true; }

protected:
    virtual Bounds FindWorldBounds() const = 0;
    /// Another number whenever the shape itself has changed, so that the bounds are found anew.
    virtual uint64_t ShapeVersion() const = 0;

private:
    friend class RenderScene;

    std::vector<std::optional<Color>> _colors;    // by sub-mesh
    std::optional<Color> _color;
    mutable Bounds _bounds;
    mutable uint64_t _boundsVersion = 0;
    mutable bool _boundsStale = true;
    RenderScene* _scene = nullptr;    // while live
    size_t _sceneIndex = 0;
};

class MeshRenderer final : public Renderer
{
public:
    MeshRenderer() = default;
    MeshRenderer(std::shared_ptr<Zuvo::Mesh> mesh, std::shared_ptr<Material> material);

    std::shared_ptr<Zuvo::Mesh> Mesh;

    void Collect(DrawList& list, const View& view) override;

protected:
    Bounds FindWorldBounds() const override;
    uint64_t ShapeVersion() const override;
};

/// A figure whose corners follow bones, each corner one bone. Several may share a skeleton.
class SkinnedRenderer final : public Renderer
{
public:
    std::shared_ptr<Zuvo::Mesh> Mesh;
    std::vector<Ref<Object>> Bones;    ///< In the order of the mesh's bind poses. A bone that is gone leaves its corners at the root.
    Ref<Object> Root;                  ///< What `Reach` is relative to; none: the renderer's own object.
    /// The box that holds the figure in every pose, in the root's space. Too small, and it vanishes at the screen's edge.
    Bounds Reach = Bounds::FromCenter({0.0f, 1.0f, 0.0f}, {2.0f, 2.0f, 2.0f});

    void Collect(DrawList& list, const View& view) override;

protected:
    Bounds FindWorldBounds() const override;
    uint64_t ShapeVersion() const override;
};

/// A ribbon through points that always turns its flat side to the camera.
class LineRenderer final : public Renderer
{
public:
    std::vector<Vec3> Points;    ///< In the object's space.
    float Width = 0.1f;          ///< Metres.
    bool Loop = false;           ///< Joins the last point to the first.

    void Collect(DrawList& list, const View& view) override;

protected:
    Bounds FindWorldBounds() const override;
    uint64_t ShapeVersion() const override;

private:
    std::shared_ptr<Zuvo::Mesh> _ribbon;
};

/// Copies of one sub-mesh that live for this frame only.
struct InstancedDraw
{
    std::shared_ptr<Zuvo::Mesh> Mesh;
    int SubMesh = 0;
    std::shared_ptr<Zuvo::Material> Material;
    Bounds WorldBounds;                          ///< Around all copies: they are shown or skipped together.
    ShadowCasting Casting = ShadowCasting::Off;
    bool ReceivesShadows = true;
};

/// Draws the copies in every camera of this frame. The matrices are copied: reuse the array at once.
void DrawInstances(const InstancedDraw& draw, std::span<const Mat4> places);

}
