#include "games/survival/views/NodeView.h"

#include "games/survival/forest/ForestColors.h"
#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/views/TreesToChop.h"
#include "platform/audio/AudioDirector.h"
#include "platform/scenery/Scenery.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace ForestColors;
using enum Platform::Shape;

namespace
{

constexpr uint32_t Bush = 0x2F5D3A, BushLight = 0x3D7046, Berry = 0xC2185B, Barrel = 0xB23A2E, Cloth = 0xD9CBB0, Case = 0x3E4A52;

constexpr Piece ScrapPile[] = {
    {Cube, Rgb(Metal), {-0.3f, 0.2f, 0}, {0.6f, 0.25f, 0.5f}, {0, 0, 10}, 0.5f},
    {Cube, Rgb(Metal), {0, 0.3f, 0}, {0.6f, 0.25f, 0.5f}, {0, 35, 10}, 0.5f},
    {Cube, Rgb(Rust), {0.3f, 0.4f, 0}, {0.6f, 0.25f, 0.5f}, {0, 70, 10}, 0.3f},
    {Cylinder, Rgb(Rust), {0.35f, 0.16f, 0.4f}, {0.5f, 0.07f, 0.5f}, {78, 20, 0}, 0.3f},
    {Cube, Rgb(StoneDark), {-0.2f, 0.45f, 0.1f}, {0.08f, 0.08f, 0.95f}, {18, 50, 0}, 0.5f},
};
constexpr Piece BerryBush[] = {
    {Ball, Bush, {0, 0.45f, 0}, {1.3f, 0.9f, 1.3f}},
    {Ball, BushLight, {0.25f, 0.62f, 0.2f}, {0.8f, 0.6f, 0.8f}},
    {Cube, Berry, {0.5f, 0.66f, 0}, Vec3(0.1f), {30, 30, 0}, Glows},
    {Cube, Berry, {0.3f, 0.88f, 0.45f}, Vec3(0.1f), {30, 30, 0}, Glows},
    {Cube, Berry, {-0.25f, 0.76f, 0.48f}, Vec3(0.1f), {30, 30, 0}, Glows},
    {Cube, Berry, {-0.55f, 0.68f, 0.1f}, Vec3(0.1f), {30, 30, 0}, Glows},
    {Cube, Berry, {-0.33f, 0.78f, -0.38f}, Vec3(0.1f), {30, 30, 0}, Glows},
};
constexpr Piece FuelBarrel[] = {
    {Cylinder, Barrel, {0, 0.5f, 0}, {0.6f, 0.5f, 0.6f}, {}, 0.4f},
    {Cylinder, 0x7E241D, {0, 0.34f, 0}, {0.63f, 0.025f, 0.63f}, {}, 0.4f},
    {Cylinder, 0x7E241D, {0, 0.68f, 0}, {0.63f, 0.025f, 0.63f}, {}, 0.4f},
    {Cylinder, Rgb(Metal), {0.14f, 1.02f, 0}, {0.12f, 0.03f, 0.12f}, {}, 0.5f},
};
constexpr Piece ClothPile[] = {
    {Cube, Cloth, {0, 0.1f, 0}, {0.9f, 0.2f, 0.7f}, {0, 20, 0}},
    {Cube, 0x9C6B5A, {0.02f, 0.25f, 0}, {0.76f, 0.12f, 0.6f}, {0, 8, 0}},
    {Cube, 0x6F8494, {-0.03f, 0.35f, 0.02f}, {0.66f, 0.1f, 0.52f}, {0, 32, 0}},
};
constexpr Piece RadioCase[] = {
    {Cube, Case, {0, 0.3f, 0}, {0.8f, 0.5f, 0.55f}, {}, 0.6f},
    {Cube, 0x5B6B75, {0, 0.42f, 0}, {0.83f, 0.05f, 0.58f}, {}, 0.6f},
    {Cube, 0x94D2BD, {0.2f, 0.26f, 0.28f}, {0.16f, 0.1f, 0.02f}, {}, Glows},
    {Cylinder, Rgb(Metal), {-0.3f, 0.8f, 0}, {0.03f, 0.28f, 0.03f}, {0, 0, 12}, 0.5f},
};
constexpr Piece CoalPile[] = {
    {Cube, Rgb(Coal), {0.32f, 0.15f, 0}, Vec3(0.3f), {}, 0.55f},
    {Cube, Rgb(Coal), {0.1f, 0.27f, 0.3f}, Vec3(0.36f), {23, 47, 11}, 0.55f},
    {Cube, Rgb(Coal), {-0.26f, 0.15f, 0.19f}, Vec3(0.42f), {46, 94, 22}, 0.55f},
    {Cube, Rgb(Coal), {-0.26f, 0.27f, -0.19f}, Vec3(0.3f), {69, 141, 33}, 0.55f},
    {Cube, Rgb(Coal), {0.1f, 0.15f, -0.3f}, Vec3(0.36f), {92, 188, 44}, 0.55f},
};

std::span<const Piece> ModelOf(NodeKind kind)
{
    switch (kind)
    {
    case NodeKind::ScrapPile: return ScrapPile;
    case NodeKind::BerryBush: return BerryBush;
    case NodeKind::FuelBarrel: return FuelBarrel;
    case NodeKind::ClothPile: return ClothPile;
    case NodeKind::RadioCache: return RadioCase;
    case NodeKind::CoalPile: return CoalPile;
    case NodeKind::Tree:
    case NodeKind::Crate:
    case NodeKind::Chest: break;
    }
    return {};
}

/// What a chest is made of, by its tier.
struct ChestLook
{
    uint32_t Body, Band;
    uint32_t Gleam = 0;    ///< On the lid of the precious ones.
    Vec3 Size = One;
};
constexpr ChestLook Chests[] = {
    {0x8C6239, Rgb(WoodDark)},
    {0x4A4F55, 0x9AA1A8},
    {0x7A4A1E, Rgb(Gold), 0xFFE08A},
    {0x2F4A3E, 0x7CFFB0, 0x7CFFB0, {1.4f, 1.3f, 1.4f}},
    {0x4E6E86, 0xCFEFFF, 0xAEE6FF},
};

}

NodeView::NodeView(const NodeSpec& spec, Object& root, TreesToChop& trees) : _trees(trees)
{
    _state = {.NodeId = static_cast<int16_t>(spec.Id), .Remaining = 1, .Kind = spec.Kind};
    _place = root.AddChild("Node");
    _place->SetLocalPose(spec.Position, AngleAxis(spec.Yaw, Up));
    if (spec.Kind != NodeKind::Tree)
        MakeVisual();
}

void NodeView::MakeVisual()
{
    if (_visual)
        _visual->Destroy();
    _visual = _place->AddChild("Visual");
    if (Kind() == NodeKind::Chest)
        return MakeChest();
    Scenery pieces;
    pieces.Add(ModelOf(Kind()), Mat4(1.0f));
    pieces.Finish(*_visual, Kind() == NodeKind::BerryBush || Kind() == NodeKind::FuelBarrel);    // The others lie flat.
}

/// The hinge of its lid is at the back.
void NodeView::MakeChest()
{
    const ChestLook& look = Chests[static_cast<size_t>(_state.Tier) % std::size(Chests)];
    const float shine = _state.Tier == ChestTier::Wooden ? 0.15f : 0.6f;
    _visual->SetLocalScale(look.Size);
    Scenery pieces;
    pieces.Add(Piece{Cube, look.Body, {0, 0.24f, 0}, {0.95f, 0.48f, 0.6f}});
    pieces.Add(Piece{Cube, look.Band, {0, 0.24f, 0}, {0.97f, 0.08f, 0.62f}, {}, shine});
    pieces.Add(Piece{Cube, 0x17130F, {0, 0.482f, 0}, {0.85f, 0.01f, 0.5f}});
    for (const float x : {-0.36f, 0.36f})
        pieces.Add(Piece{Cube, look.Band, {x, 0.24f, 0}, {0.09f, 0.485f, 0.62f}, {}, shine});
    pieces.Finish(*_visual);

    _lid = _visual->AddChild("Lid");
    _lid->SetLocalPosition({0, 0.48f, -0.3f});
    pieces.Add(Piece{Cube, look.Body, {0, 0.08f, 0.3f}, {0.95f, 0.16f, 0.6f}});
    for (const float x : {-0.36f, 0.36f})
        pieces.Add(Piece{Cube, look.Band, {x, 0.085f, 0.3f}, {0.09f, 0.17f, 0.62f}, {}, shine});
    pieces.Add(Piece{Cube, look.Band, {0, 0.02f, 0.61f}, {0.14f, 0.16f, 0.04f}, {}, 0.6f});
    if (look.Gleam != 0)
        pieces.Add(Piece{Cube, look.Gleam, {0, 0.17f, 0.3f}, {0.5f, 0.01f, 0.3f}, {}, Glows});
    pieces.Finish(*_lid);
}

void NodeView::Set(const NodeNetState& state)
{
    const bool isFirst = !std::exchange(_isKnown, true);
    if (state == _state && !isFirst)
        return;
    const bool wasOpen = IsOpen(), isNew = state.Kind != _state.Kind || state.Tier != _state.Tier;
    _state = state;
    if (Kind() == NodeKind::Tree)
        return _trees.SetFelled(NodeId(), Felled(), !isFirst);
    if (isNew)
        MakeVisual();
    if (Kind() == NodeKind::Chest)
    {
        _visual->SetActive(!_state.Absent);
        _lid->SetLocalRotation(Euler(IsOpen() ? -105.0f : 0.0f, 0, 0));
        if (IsOpen() && !wasOpen && !isFirst)
            AudioDirector::Hit("chest.open", Position(), 0.8f);
    }
    else
        _visual->SetActive(!IsEmpty());
}

float NodeView::Sparkle() const
{
    return Kind() == NodeKind::Tree || IsEmpty() || _state.Absent ? 0.0f : ItemRules::IsRadioPart(_state.Loot) ? 0.3f : 0.12f;
}

}
