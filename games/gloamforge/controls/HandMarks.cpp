#include "games/gloamforge/controls/HandMarks.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/world/World.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/MeshMerge.h"
#include "platform/scenery/PrimitiveMeshes.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

namespace
{

constexpr float EdgeLength = 1.01f, Thin = 0.035f, Thick = 0.07f;    // metres; of a block at a hole's end one sees the inner half
constexpr Color Aims{0.92f, 0.95f, 1.0f}, Digs{1.0f, 0.62f, 0.3f}, Leads{1.0f, 0.78f, 0.15f}, Warm{1.0f, 0.85f, 0.62f};

/// Metres from an edge to a point.
float ToEdge(const Object& edge, const Vec3& point)
{
    const Vec3 half = edge.LocalScale() * 0.5f, off = point - edge.Position();
    return glm::distance(off, glm::clamp(off, -half, half));
}

/// Its handle runs ahead from the fist.
void AddPickaxe(Object& tool, const Color& head)
{
    constexpr float Length = 0.62f, Thick = 0.05f, Head = 0.46f;
    Build::Part(tool, "Handle", PrimitiveType::Cube, ZuvoMaterials::Lit(Color::Hex(0x7A5230)), Forward * (Length * 0.36f), {Thick, Thick, Length});
    const auto metal = ZuvoMaterials::Lit(head, 0.4f);
    const float top = Length * 0.82f;
    Build::Part(tool, "Head", PrimitiveType::Cube, metal, Forward * top, {Thick * 1.4f, Head * 0.6f, Thick * 1.7f});
    for (const float side : {-1.0f, 1.0f})
        Build::Part(tool, "Tip", PrimitiveType::Cube, metal, {0.0f, side * Head * 0.4f, top - 0.03f}, {Thick, Head * 0.26f, Thick * 1.2f},
                    Euler(side * 22.0f, 0.0f, 0.0f));
    MeshMerge::Collapse(tool);
}

}

HandMarks::Frame::Frame(Object& player, float thick) : _thick(thick)
{
    constexpr float Half = EdgeLength / 2.0f;
    Object& box = player.InWorld().Create("AimGhost");
    for (int axis = 0; axis < 3; ++axis)
        for (const float a : {-Half, Half})
            for (const float b : {-Half, Half})
            {
                Vec3 center(0.0f), size(_thick);
                center[(axis + 1) % 3] = a;
                center[(axis + 2) % 3] = b;
                size[axis] = EdgeLength;
                Object& edge = Build::Part(box, "Edge", PrimitiveType::Cube, ZuvoMaterials::Glow(White), center, size);
                edge.Get<MeshRenderer>()->Casting = ShadowCasting::Off;
                _edges.emplace_back(edge);
            }
    _box = box;
    box.SetActive(false);
}

HandMarks::Frame::~Frame()
{
    if (_box)
        _box->Destroy();
}

HandMarks::HandMarks(Object& player) : _aimed(player, Thin), _way(player, Thick)
{
    Object& lamp = player.AddChild("NightGlow");
    lamp.SetLocalPosition({0.0f, 1.7f, 0.2f});
    Light& glow = lamp.Add<Light>();
    glow.Tint = Warm;
    glow.Range = 4.2f;
    glow.Intensity = 0.0f;
    _glow = glow;
}

void HandMarks::Outline(const std::optional<Logic::Cell>& cell, float dug)
{
    constexpr float ClosesIn = 0.12f, Around = 0.05f;    // never into the block, or the other frame, where nobody would see it
    const float least = cell && cell == _next ? 1.0f + Around : 1.0f;
    _aimed.Show(cell, dug > 0.0f ? least + ClosesIn * (1.0f - dug) : least, dug > 0.0f ? Digs : Aims);
}

void HandMarks::MarkWay(const std::optional<Logic::Cell>& cell)
{
    _next = cell;
    _way.Show(cell, 1.0f, Leads);
}

void HandMarks::Frame::Show(const std::optional<Logic::Cell>& cell, float scale, const Color& tint)
{
    constexpr float Thins = 1.5f, Thinnest = 0.2f;    // metres, share: right before the camera it would be a plank across the picture
    if (!_box)
        return;
    _box->SetActive(cell.has_value());
    if (!cell)
        return;
    _box->SetPosition(cell->Center());
    _box->SetLocalScale(Vec3(scale));
    const Camera* const camera = Camera::Main();
    for (const Ref<Object>& edge : _edges)
    {
        const float share = camera ? std::clamp(ToEdge(*edge, camera->Owner().Position()) / Thins, Thinnest, 1.0f) : 1.0f;
        Vec3 size = edge->LocalScale();
        for (int axis = 0; axis < 3; ++axis)
            if (size[axis] < EdgeLength)
                size[axis] = _thick * share;
        edge->SetLocalScale(size);
        edge->Get<MeshRenderer>()->SetColor(tint);
    }
}

void HandMarks::Glow(float darkness, float dt)
{
    constexpr float AtNight = 0.55f;
    if (_glow)
        _glow->Intensity = MoveTowards(_glow->Intensity, AtNight * darkness, dt);
}

void HandMarks::Hold(Object* hand, Logic::ToolTier pickaxe)
{
    constexpr Color Heads[] = {White, Color::Hex(0xB08A55), Color::Hex(0x8F959C), Color::Hex(0xDDE3E8), Color::Hex(0x63E6E0)};    // by tier
    if (!hand || (_held == pickaxe && (_tool || pickaxe == Logic::ToolTier::Hand)))
        return;
    if (_tool)
        _tool->Destroy();
    _tool = nullptr;
    _held = pickaxe;
    if (pickaxe == Logic::ToolTier::Hand)
        return;
    _tool = hand->AddChild("Pickaxe");
    _tool->SetLocalRotation(Euler(-50.0f, 35.0f, 0.0f));    // up and aside, where one sees it past one's own arm
    AddPickaxe(*_tool, Heads[static_cast<size_t>(pickaxe)]);
}

}
