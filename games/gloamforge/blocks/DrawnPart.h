#pragma once

#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"

namespace Zuvo::Games::Gloamforge
{

/// How far a camera sees into the fog, along its axis.
struct FogReach
{
    static constexpr float Least = 32.0f;      ///< Metres. Nearer things are drawn whatever the fog says.
    static constexpr float Slack = 6.0f;       ///< What is shown stays this much longer, or it would flicker at the border.
    static constexpr float Phones = 0.85f;     ///< At the lowest quality: there 4 % of a thing are left to see, instead of 1 %.
    static constexpr float Shadows = 48.0f;    ///< From the eye. Shadows of what stands farther off cost more than they show.

    Vec3 Eye, Ahead;
    float Depth;

    /// In the fog as it is now.
    explicit FogReach(const Camera& camera);
};

/// A chunk or a square of the island on the screen. It isn't drawn while all of it lies behind the fog.
class DrawnPart
{
public:
    struct Look
    {
        const char* Name;
        std::vector<std::shared_ptr<Material>> Materials;
        bool Shadows;
    };

    /// Its object is made on first use and kept: walking back and forth costs nothing new. No mesh, or an empty one, hides it.
    /// Buried ones throw no shadow.
    void Show(Object& island, const Look& look, const Bounds& box, MeshData mesh, bool buried = false);
    void Hide();
    bool HasFaces() const { return _renderer && _renderer->Mesh; }

    void Cull(const FogReach& reach);

private:
    MeshRenderer* _renderer = nullptr;    // lives as long as the island's object
    Bounds _box;
    bool _near = true, _casts = false;
};

}
