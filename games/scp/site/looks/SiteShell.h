#pragma once

#include <map>
#include <tuple>
#include <vector>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "games/scp/site/looks/CellBuilder.h"

namespace Zuvo::Games::Scp
{

/// All of a site that is seen and never moves. What lies around the players' start stands at once, the rest follows within a few
/// milliseconds of each frame. Cells beyond the fog, or around too many corners, are switched off with everything that was put
/// under their roots.
class SiteShell
{
public:
    static constexpr double BuildBudget = 0.004;    ///< Seconds of a frame.
    static constexpr float FirstView = 20.0f;       ///< Metres around the start that are built at once.
    static constexpr float CellRadius = 6.5f;

    /// `spread` over frames, or all at once. The map must outlive it.
    SiteShell(Object& site, const Logic::SiteMap& map, bool spread);

    const Logic::SiteMap& Map() const { return _builder.Map(); }
    const ZoneLook& Look() const { return _builder.Look(); }
    float Height() const { return _builder.Height(); }
    bool IsFacility() const { return Logic::SiteZones::IsSite(Map().Spec.Zone); }
    CellBuilder& Builder() { return _builder; }

    Object& Site() const { return _site; }
    /// The parent of everything that belongs to one cell; the site itself where there is no cell, and in a stairwell.
    Object& CellRoot(int cell);

    /// Call it each frame.
    void BuildPending();
    bool CellsBuilt() const { return _nextPending == _pending.size(); }
    void Cull(const Camera& camera);
    /// Cells seen from there as well, for a picture taken elsewhere.
    void ShowAround(const Vec3& at, float radius);
    void EndShowAround();
    bool Near(int cell) const;
    /// Whether anybody in one facility cell could see into the other, were all doors open.
    static std::vector<bool> SeenFrom(const Logic::SiteMap& map, int cell);

    const std::shared_ptr<Material>& Lit() const { return _lit; }
    const std::shared_ptr<Material>& Glowing() const { return _glowing; }

    // What is made of it shows the atlas and throws no shadows
    MeshRenderer& Show(Object& parent, std::shared_ptr<Mesh> mesh) const;
    /// A child box with the whole picture on each side, around that place.
    Object& Box(Object& parent, std::string name, const Vec3& size, SiteSurface surface, const Vec3& at);

private:
    void BuildNext();
    float CellDistance2(int cell, const Vec3& at) const;

    Object& _site;
    CellBuilder _builder;
    std::shared_ptr<Material> _lit, _glowing;

    std::map<std::tuple<float, float, float, SiteSurface>, std::shared_ptr<Mesh>> _boxes;

    std::vector<Object*> _roots;    ///< By cell; none until used.
    std::vector<int> _pending;      ///< Cells, or the first of some flights.
    size_t _nextPending = 0;

    std::vector<bool> _near;        ///< By cell; empty before the first look around.
    std::vector<bool> _seen;        ///< The same, from `_seenFrom`.
    int _seenFrom = -1;
    std::vector<int> _shown;        ///< Cells that are on only for a picture.
};

}
