#include "games/survival/views/GroundItems.h"

#include "games/survival/forest/ForestColors.h"
#include "games/survival/logic/items/ItemRules.h"
#include "platform/audio/AudioDirector.h"
#include "platform/scenery/Scenery.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace ForestColors;
using enum Platform::Shape;

namespace
{

constexpr float Heard = 8;    // metres: what is dropped nearer makes a sound

constexpr Piece Glint{Ball, 0xFFE9A8, {0, 0.7f, 0}, Vec3(0.08f), {}, Glows};

constexpr Piece Log[] = {
    {Cylinder, Rgb(LogBark), {0, 0, 0}, {0.32f, 0.55f, 0.32f}, {0, 0, 90}},
    {Cylinder, Rgb(LogEnd), {0, 0, 0}, {0.27f, 0.565f, 0.27f}, {0, 0, 90}},    // seen at both ends
};
constexpr Piece ScrapMetal[] = {
    {Cube, Rgb(Metal), {0, 0.05f, 0}, {0.45f, 0.06f, 0.32f}, {0, 0, 8}, 0.5f},
    {Cube, Rgb(Rust), {0.05f, 0.12f, 0}, {0.5f, 0.06f, 0.08f}, {0, 35, 0}},
};
constexpr Piece FoldedCloth[] = {
    {Cube, 0xD9CBB0, {0, 0.06f, 0}, {0.5f, 0.12f, 0.4f}, {0, 0, 4}},
    {Cube, 0x6F8494, {0, 0.125f, 0}, {0.12f, 0.02f, 0.42f}, {0, 0, 4}},
};
constexpr Piece TinCan[] = {
    {Cylinder, 0xB8332B, {0, 0.13f, 0}, {0.2f, 0.13f, 0.2f}, {}, 0.4f},
    {Cylinder, 0xEFE6D2, {0, 0.13f, 0}, {0.205f, 0.05f, 0.205f}},
    Glint,
};
constexpr Piece Jerrycan[] = {
    {Cube, 0xB23A2E, {0, 0.22f, 0}, {0.3f, 0.44f, 0.16f}, {}, 0.35f},
    {Cube, 0x7E241D, {0, 0.48f, 0}, {0.16f, 0.06f, 0.05f}},
    Glint,
};
constexpr Piece BandageRoll[] = {
    {Cylinder, 0xF2F0EA, {0, 0.09f, 0}, {0.18f, 0.09f, 0.18f}, {0, 0, 90}},
    {Cube, 0xD6463C, {0, 0.19f, 0}, {0.1f, 0.01f, 0.03f}},
    {Cube, 0xD6463C, {0, 0.19f, 0}, {0.03f, 0.01f, 0.1f}},
    Glint,
};
constexpr Piece HandLantern[] = {
    {Cube, 0x3A3A3E, {0, 0.03f, 0}, {0.2f, 0.06f, 0.2f}},
    {Cube, 0x3A3A3E, {0, 0.29f, 0}, {0.2f, 0.05f, 0.2f}},
    {Cube, Rgb(ForestColors::Lantern), {0, 0.16f, 0}, {0.16f, 0.2f, 0.16f}, {}, Glows},
    Glint,
};
constexpr Piece SpringTrap[] = {
    {Cylinder, 0x4B4B50, {0, 0.03f, 0}, {0.5f, 0.03f, 0.5f}, {}, 0.5f},
    {Cone, 0x9AA1A8, {0.2f, 0.05f, 0}, {0.08f, 0.16f, 0.08f}, {}, 0.5f},
    {Cone, 0x9AA1A8, {-0.2f, 0.05f, 0}, {0.08f, 0.16f, 0.08f}, {}, 0.5f},
    {Cone, 0x9AA1A8, {0, 0.05f, 0.2f}, {0.08f, 0.16f, 0.08f}, {}, 0.5f},
    {Cone, 0x9AA1A8, {0, 0.05f, -0.2f}, {0.08f, 0.16f, 0.08f}, {}, 0.5f},
    Glint,
};
constexpr Piece CoalLumps[] = {
    {Cube, Rgb(ForestColors::Coal), {0, 0.12f, 0}, Vec3(0.24f), {20, 10, 35}, 0.55f},
    {Cube, Rgb(ForestColors::Coal), {0.18f, 0.08f, 0.06f}, Vec3(0.16f), {40, 30, 10}, 0.55f},
};
constexpr std::array<Piece, 3> Sack(uint32_t tint, float size)
{
    return {{{Ball, tint, Vec3(0, 0.22f, 0) * size, Vec3(0.45f, 0.45f, 0.4f) * size},
             {Cylinder, 0x3B2C24, Vec3(0, 0.45f, 0) * size, Vec3(0.12f, 0.05f, 0.12f) * size},
             Glint}};
}
constexpr std::array<Piece, 3> Meat(uint32_t tint)
{
    return {{{Ball, tint, {0, 0.1f, 0}, {0.36f, 0.18f, 0.26f}}, {Cylinder, 0xEFE6D2, {0.2f, 0.1f, 0}, {0.05f, 0.08f, 0.05f}, {0, 0, 90}}, Glint}};
}
constexpr auto SmallSack = Sack(0x8A7350, 1), LargeSack = Sack(0x6E5B3A, 1.25f), Raw = Meat(0xC2565A), Cooked = Meat(0x8A4A26);
constexpr Piece Case[] = {
    {Cube, 0x3E4A52, {0, 0.15f, 0}, {0.4f, 0.3f, 0.28f}, {}, 0.6f},
    {Cube, 0x94A3AC, {0, 0.2f, 0}, {0.42f, 0.03f, 0.3f}, {}, 0.6f},
    Glint,
};

std::span<const Piece> PiecesOf(ItemId item)
{
    switch (item)
    {
    case ItemId::Wood: return Log;
    case ItemId::Scrap: return ScrapMetal;
    case ItemId::Cloth: return FoldedCloth;
    case ItemId::Food: return TinCan;
    case ItemId::FuelCan: return Jerrycan;
    case ItemId::Bandage: return BandageRoll;
    case ItemId::Lantern: return HandLantern;
    case ItemId::Trap: return SpringTrap;
    case ItemId::Coal: return CoalLumps;
    case ItemId::GoodSack: return SmallSack;
    case ItemId::BigSack: return LargeSack;
    case ItemId::RawMeat: return Raw;
    case ItemId::CookedMeat: return Cooked;
    default: return Case;
    }
}

template <typename Map>
void RemoveMissing(Map& shown)
{
    for (auto at = shown.begin(); at != shown.end();)
        if (std::exchange(at->second.IsThere, false))
            ++at;
        else
        {
            at->second.Shown->Destroy();
            at = shown.erase(at);
        }
}

}

const GroundItems::GroundLook& GroundItems::LookOf(ItemId item)
{
    const auto [found, isNew] = _looks.try_emplace(item);
    if (isNew)
    {
        Object& model = _root.AddChild("GroundLook");
        Scenery pieces;
        pieces.Add(PiecesOf(item), Mat4(1.0f));
        pieces.Finish(model, false);
        const MeshRenderer& made = *model.Get<MeshRenderer>();
        found->second = {made.Mesh, made.Materials};
        model.DestroyNow();
    }
    return found->second;
}

Object& GroundItems::MakeGroundItem(int id, ItemId item, const Vec3& place)
{
    const bool isLog = item == ItemId::Wood;
    const GroundLook& look = LookOf(item);
    Object& object = _root.AddChild(isLog ? "Log" : "Ground");
    object.SetLocalPose(place + Up * (isLog ? 0.16f : 0.0f), AngleAxis(static_cast<float>(id * 53 % (isLog ? 180 : 360)), Up));
    MeshMerge::Place(object, look.Shape, look.Materials, false);
    return object;
}

Object* GroundItems::Get(int id) const
{
    const auto item = _items.find(id);
    return item == _items.end() ? nullptr : item->second.Shown.Get();
}

void GroundItems::Show(const Moment& now)
{
    bool isHeard = false;
    for (const GroundNetState& item : _runner.Ground)
    {
        Lying& lying = _items[item.Id];
        lying.IsThere = true;
        if (lying.Shown)
            continue;
        const Vec3 place(item.X, 0, item.Z);
        lying.Shown = MakeGroundItem(item.Id, item.Item, place);
        isHeard |= !_isFirst && now.Me && glm::distance(*now.Me, place) < Heard;
    }
    RemoveMissing(_items);
    if (isHeard)
        AudioDirector::Play("place", 0.9f, 0.7f);
    _isFirst = false;
    ShowTraps();
}

/// One that is sprung has closed.
void GroundItems::ShowTraps()
{
    for (const TrapNetState& trap : _runner.Traps)
    {
        Lying& lying = _traps[trap.Id];
        lying.IsThere = true;
        if (!lying.Shown)
            lying.Shown = MakeGroundItem(trap.Id, ItemId::Trap, {trap.X, 0, trap.Z});
        lying.Shown->SetLocalScale(trap.Armed ? One : Vec3(0.5f, 1.8f, 1));
    }
    RemoveMissing(_traps);
}

}
