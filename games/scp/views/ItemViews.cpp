#include "games/scp/views/ItemViews.h"

#include <algorithm>

#include "engine/world/World.h"
#include "games/scp/views/LightPool.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;

namespace
{

/// An item's shapes, and its light when it has one.
struct ItemLook
{
    const char* Name;
    std::vector<Piece> Pieces;
    float Height = 0.0f;
    uint32_t Shine = 0;
    float Range = 0.0f, Intensity = 0.0f;
};

ItemLook FuseOf(const SiteMap& map)
{
    using enum Shape;
    if (map.Rural())    // a can of petrol
        return {"Fuse",
                {{Cube, 0x7A1E16, {0, 0.24f, 0}, {0.34f, 0.46f, 0.16f}, Zero, 0.5f},
                 {Cube, 0x2A2A2A, {-0.04f, 0.51f, 0}, {0.18f, 0.06f, 0.05f}, Zero, 0.4f},
                 {Cylinder, 0x2A2A2A, {0.12f, 0.53f, 0}, {0.06f, 0.05f, 0.06f}, Zero, 0.4f},
                 {Cube, 0xFFD27A, {0, 0.3f, 0}, {0.35f, 0.05f, 0.17f}, Zero, Glows}},
                0.6f, 0xFFB45A, 2.4f, 0.9f};
    if (map.Cabinet())    // a tin among dead leaves
        return {"Fuse",
                {{Cylinder, 0x6E6A62, {0, 0.15f, 0}, {0.18f, 0.15f, 0.18f}, Zero, 0.55f},
                 {Cylinder, 0x3E3B36, {0, 0.31f, 0}, {0.19f, 0.015f, 0.19f}, Zero, 0.4f},
                 {Cylinder, 0xC8FF6A, {0, 0.17f, 0}, {0.185f, 0.025f, 0.185f}, Zero, Glows},
                 {Cube, 0x8A5A2A, {0.18f, 0.01f, 0.06f}, {0.12f, 0.01f, 0.07f}, {0, 30, 0}, 0.2f},
                 {Cube, 0x8A5A2A, {-0.14f, 0.01f, -0.12f}, {0.1f, 0.01f, 0.06f}, {0, -50, 0}, 0.2f}},
                0.5f, 0xBFFF5A, 2.4f, 1.0f};
    return {"Fuse",
            {{Cylinder, 0xFFB21F, {0, 0.45f, 0}, {0.18f, 0.2f, 0.18f}, {0, 0, 90}, Glows},
             {Cylinder, 0xFFF4C2, {0, 0.45f, 0}, {0.108f, 0.216f, 0.108f}, {0, 0, 90}, Glows}},
            0.6f, 0xFFB13D, 2.6f, 1.2f};
}

ItemLook CaseLook()
{
    using enum Shape;
    ItemLook look{"Case",
                  {{Cube, 0x22262B, {0, 0.05f, 0}, {0.5f, 0.1f, 0.5f}, Zero, 0.3f},
                   {Cube, 0x5E8A96, {0, 0.32f, 0}, {0.4f, 0.42f, 0.4f}, Zero, 0.95f}}};
    for (const float a : {-0.21f, 0.21f})
    {
        for (const float b : {-0.21f, 0.21f})
            look.Pieces.push_back({Cube, 0xBFE8F2, {a, 0.32f, b}, {0.03f, 0.44f, 0.03f}, Zero, Glows});
        look.Pieces.push_back({Cube, 0xBFE8F2, {0, 0.55f, a}, {0.45f, 0.03f, 0.03f}, Zero, Glows});
        look.Pieces.push_back({Cube, 0xBFE8F2, {a, 0.55f, 0}, {0.03f, 0.03f, 0.45f}, Zero, Glows});
    }
    return look;
}

ItemLook CupcakeLook()
{
    using enum Shape;
    ItemLook look{"Cupcake",
                  {{Cylinder, 0xE9D9C4, {0, 0.06f, 0}, {0.16f, 0.06f, 0.16f}, Zero, 0.2f},
                   {Ball, 0x4A2A1A, {0, 0.14f, 0}, {0.19f, 0.12f, 0.19f}, Zero, 0.35f},
                   {Cylinder, 0x8FC8E8, {0, 0.25f, 0}, {0.022f, 0.06f, 0.022f}, Zero, 0.3f},
                   {Ball, 0xFFC85A, {0, 0.335f, 0}, {0.025f, 0.045f, 0.025f}, Zero, Glows}},
                  0.45f, 0xFFB45A, 2.2f, 0.75f};
    for (float way = 0.0f; way < 360.0f; way += 45.0f)
        look.Pieces.push_back({Cube, 0xE9D9C4, HeadingVector(way) * 0.082f + Up * 0.06f, {0.012f, 0.12f, 0.012f}, {0, way, 0}, 0.2f});
    return look;
}

ItemLook LookOf(ItemKind kind, const SiteMap& map)
{
    using enum Shape;
    switch (kind)
    {
    case ItemKind::Fuse: return FuseOf(map);
    case ItemKind::Extinguisher:
        if (map.Spec.Kind() == AnomalyKind::Breeder)    // it freezes eggs
            return {"Extinguisher",
                    {{Cylinder, 0xE4ECF0, {0, 0.32f, 0}, {0.22f, 0.3f, 0.22f}, Zero, 0.6f},
                     {Cylinder, 0x7FD4FF, {0, 0.38f, 0}, {0.235f, 0.04f, 0.235f}, Zero, Glows},
                     {Cube, 0x3A4650, {0, 0.68f, 0}, {0.12f, 0.1f, 0.12f}, Zero, 0.4f},
                     {Cube, 0x3A4650, {0.09f, 0.7f, 0}, {0.14f, 0.04f, 0.04f}, Zero, 0.4f}}};
        return {"Extinguisher",
                {{Cylinder, 0xC8261C, {0, 0.32f, 0}, {0.22f, 0.3f, 0.22f}, Zero, 0.45f},
                 {Cube, 0x1A1A1A, {0, 0.68f, 0}, {0.12f, 0.1f, 0.12f}, Zero, 0.3f},
                 {Cube, 0x1A1A1A, {0.08f, 0.58f, 0.08f}, {0.04f, 0.2f, 0.04f}, Zero, 0.3f}}};
    case ItemKind::Cure:
        return {"Cure",
                {{Cube, 0x3E7BD6, {0, 0.04f, 0}, {0.36f, 0.04f, 0.36f}, Zero, Glows},
                 {Cube, 0xD8352A, {-0.05f, 0.12f, 0}, {0.1f, 0.08f, 0.08f}, Zero, 0.6f},
                 {Cube, 0xF2F2F2, {0.05f, 0.12f, 0}, {0.1f, 0.08f, 0.08f}, Zero, 0.6f}},
                0.5f, 0x5B9BFF, 2.2f, 1.0f};
    case ItemKind::Case: return CaseLook();
    case ItemKind::Cupcake: return CupcakeLook();
    default: return {"Battery", {{Cube, 0x64F08C, {0, 0.3f, 0}, {0.16f, 0.28f, 0.16f}, Zero, Glows}}};
    }
}

}

Object& ItemViews::Make(ItemKind kind, const Vec3& at)
{
    const ItemLook look = LookOf(kind, _shell.Map());
    const PieceModel& model = _models.try_emplace(kind, look.Name, look.Pieces).first->second;
    Object& item = model.Show(_shell.Site(), at).Owner();
    if (look.Range > 0.0f)
        AddLight(item, "Glow", Color::Hex(look.Shine), look.Range, Up * look.Height, look.Intensity);
    return item;
}

void ItemViews::Set(std::span<const ItemNet> items)
{
    std::erase_if(_items, [&](const auto& entry)
    {
        const bool gone = std::ranges::find(items, entry.first, &ItemNet::Id) == items.end();
        if (gone)
            entry.second->DestroyNow();
        return gone;
    });
    for (const ItemNet& item : items)
        if (!_items.contains(item.Id))
        {
            const Vec3 at = item.Position();
            _items[item.Id] = &Make(item.Kind, {at.x, _shell.Map().HeightAt(at), at.z});
        }
}

void ItemViews::Update()
{
    for (const auto& [id, item] : _items)
        item->SetLocalRotation(AngleAxis(static_cast<float>(std::fmod(70.0 * Clock::Time() + 37.0 * id, 360.0)), Up));
}

}
