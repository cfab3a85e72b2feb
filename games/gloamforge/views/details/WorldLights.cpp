#include "games/gloamforge/views/details/WorldLights.h"

#include "engine/graphics/Quality.h"
#include "games/gloamforge/logic/world/VoxelMesher.h"
#include "games/gloamforge/views/details/Gates.h"
#include "games/gloamforge/views/details/LavaSurface.h"
#include "games/gloamforge/views/sky/CraftWeatherView.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

using Kind = WorldLights::Kind;

constexpr float PickFar = 3600.0f;    // squared: 60 m
constexpr float RealmFar = 2.25f;     // as if 1.5 times as far away
constexpr int RealmLights = 4;        // of all kinds that have a share

/// How one kind of block shines. Metres.
struct Shine
{
    Kind What;
    Block Source;          ///< Air: not a block of its own.
    bool EmberOnly;
    float Weight;
    Color Tint;
    float Range;
    Vec3 Spot;             ///< In the cell, unless it has to be looked for.
    float Apart;           ///< Two of a kind stand at least this far from each other.
    int Share;             ///< Most lights of this kind; 0 for all.
    // How bright: steady, or at least `Least` and a swing on top of it
    float Steady, Least, Swing, Rate;
    bool Breathes = false;    ///< Evenly, instead of flickering.
};
constexpr Shine Shines[] = {
    // kind,        source,                ember, weight,   colour,              range, spot,                apart, share, steady, least, swing, rate
    {Kind::Torch, Block::Torch, false, 1.0f, {1, 0.706f, 0.353f}, 7.0f, {0.5f, 0.75f, 0.5f}, 0.0f, 0, 1.8f, 1.6f, 0.5f, 6.0f},
    {Kind::Furnace, Block::FurnaceLit, false, 1.0f, {1, 0.478f, 0.18f}, 5.0f, {0.5f, 0.55f, 0.5f}, 0.0f, 0, 1.4f, 1.05f, 0.8f, 9.0f},
    {Kind::Lantern, Block::JackOLantern, false, 1.0f, {1, 0.604f, 0.251f}, 7.0f, {0.5f, 0.55f, 0.5f}, 0.0f, 0, 1.5f, 1.3f, 0.45f, 3.5f},
    {Kind::Lava, Block::Lava, false, 1.0f, {1, 0.353f, 0.118f}, 6.5f, {0.5f, 1.1f, 0.5f}, 3.5f, 0, 1.25f, 0.9f, 0.5f, 1.3f},
    {Kind::Soul, Block::SoulFlame, true, RealmFar, {0.31f, 0.722f, 1}, 5.0f, {0.5f, 0.45f, 0.5f}, 3.5f, 2, 1.1f, 0.8f, 0.6f, 5.5f},
    {Kind::Glow, Block::GlowCluster, true, RealmFar, {1, 0.784f, 0.376f}, 8.0f, {0.5f, 0.5f, 0.5f}, 4.0f, 2, 1.0f, 0.92f, 0.12f, 0.9f, true},
    {Kind::Crying, Block::CryingObsidian, true, RealmFar, {0.706f, 0.353f, 1}, 3.5f, {0.5f, 0.5f, 0.5f}, 3.0f, 1, 0.6f, 0.45f, 0.3f, 0.8f},
    {Kind::Sea, Block::Air, true, RealmFar, {1, 0.416f, 0.141f}, 10.0f, {0.5f, 1.6f, 0.5f}, 6.0f, 2, 1.1f, 0.85f, 0.45f, 0.6f},
    {Kind::Rod, Block::LightRod, false, 1.0f, {0.902f, 0.933f, 1}, 6.5f, {0.5f, 0.7f, 0.5f}, 0.0f, 0, 1.3f, 1.22f, 0.1f, 1.6f, true},
    {Kind::Gate, Block::Air, false, RealmFar, {0.612f, 0.494f, 1}, 4.5f, {0.5f, 0.5f, 0.5f}, 3.0f, 2, 0.75f, 0.55f, 0.4f, 0.7f},
};

constexpr const Shine& Of(Kind kind)
{
    return Shines[static_cast<size_t>(kind)];
}

}

WorldLights::WorldLights(IslandView& view, const Gates& gates, const LavaSurface& lava) : IslandDetail(view), _gates(gates), _lava(lava)
{
    for (Slot& slot : _slots)
    {
        slot.Lamp = &view.Root.AddChild("TorchLight").Add<Light>();
        slot.Lamp->Intensity = 0.0f;
    }
}

void WorldLights::Placed(const Cell&, Block block)
{
    View.LightsChanged |= std::ranges::any_of(Shines, [block](const Shine& shine) { return shine.Source == block; });
}

void WorldLights::Update()
{
    constexpr float Seconds = 0.5f;
    if (std::exchange(View.LightsChanged, false))
        _pick.Now();
    if (_pick.Due(View.Now, Seconds))
        Choose();
    HandOut();
    for (size_t i = 0; i < _slots.size(); ++i)
        Flicker(_slots[i], static_cast<float>(i));
}

void WorldLights::Offer(std::span<const Cell> cells, Kind kind)
{
    for (const Cell& cell : cells)
    {
        const Vec3 way = cell.Center() - View.Focus;
        if (const float far = Of(kind).Weight * glm::dot(way, way); far < PickFar)
            _near.push_back({cell, kind, far});
    }
}

void WorldLights::Choose()
{
    _near.clear();
    for (const Shine& shine : Shines)
        if (shine.Source != Block::Air && (!shine.EmberOnly || View.IsIn(Realm::EmberDeep)))
            Offer(View.Cells.Of(shine.Source), shine.What);
    Offer(_gates.Feet(), Kind::Gate);
    Offer(_lava.SeaLights(), Kind::Sea);
    std::ranges::sort(_near, {}, &Source::Far);

    _chosen.clear();
    for (Source& source : _near)
    {
        if (_chosen.size() == TorchLights)
            break;
        if (!MayShine(source))
            continue;
        source.Spot = SpotOf(source);
        if (!IsCrowded(source))
            _chosen.push_back(source);
    }
}

bool WorldLights::MayShine(const Source& source) const
{
    const Shine& shine = Of(source.What);
    const float apart = shine.Apart * shine.Apart;
    int ofKind = 0, ofRealm = 0;
    for (const Source& lit : _chosen)
    {
        ofRealm += Of(lit.What).Share > 0;
        if (lit.What != source.What)
            continue;
        ++ofKind;
        if (static_cast<float>(SquaredDistance(lit.Cell, source.Cell)) < apart)
            return false;
    }
    return shine.Share == 0 || (ofRealm < RealmLights && ofKind < shine.Share);
}

/// Whether some chunk that it would light has as many lights already as it can show. Two are kept for the player's own glow and the
/// beacon, or one where there are few.
bool WorldLights::IsCrowded(const Source& source) const
{
    constexpr int Side = VoxelMesher::Chunk;
    const int most = std::max(3, Quality::Current().LightsPerObject - 2);
    const auto reaches = [](const Source& light, const Int3& chunk)
    {
        const Vec3 low = Vec3(chunk * Side), near = glm::clamp(light.Spot, low, low + static_cast<float>(Side));
        return glm::distance(near, light.Spot) < Of(light.What).Range;
    };
    const Int3 first(glm::floor((source.Spot - Of(source.What).Range) / static_cast<float>(Side)));
    const Int3 last(glm::floor((source.Spot + Of(source.What).Range) / static_cast<float>(Side)));
    for (int y = first.y; y <= last.y; ++y)
        for (int z = first.z; z <= last.z; ++z)
            for (int x = first.x; x <= last.x; ++x)
                if (const Int3 chunk(x, y, z); reaches(source, chunk) &&
                                               std::ranges::count_if(_chosen, [&](const Source& lit) { return reaches(lit, chunk); }) >= most)
                    return true;
    return false;
}

/// Whoever has a light keeps it; the others wait until one is free.
void WorldLights::HandOut()
{
    for (const Source& source : _chosen)
    {
        if (std::ranges::any_of(_slots, [&](const Slot& slot) { return slot.Level > 0.0f && slot.From.Is(source); }))
            continue;
        const auto free = std::ranges::find(_slots, 0.0f, &Slot::Level);
        if (free == _slots.end())
            return;
        free->From = source;
        free->Level = 0.01f;
        free->Lamp->Owner().SetLocalPosition(source.Spot);
        free->Lamp->Tint = Of(source.What).Tint;
        free->Lamp->Range = Of(source.What).Range;
    }
}

void WorldLights::Flicker(Slot& slot, float i) const
{
    constexpr float Fades = 4.0f;
    const bool wanted = std::ranges::any_of(_chosen, [&](const Source& source) { return source.Is(slot.From); });
    slot.Level = MoveTowards(slot.Level, wanted && slot.Level > 0.0f ? 1.0f : 0.0f, Fades * View.Dt);
    slot.Lamp->Intensity = slot.Level <= 0.0f ? 0.0f : slot.Level * IntensityOf(slot.From.What, i) * ContrastAt(slot.From.Spot);
}

/// The sun outshines what stands in the open, and eyes get used to a cave.
float WorldLights::ContrastAt(const Vec3& spot) const
{
    constexpr float ByDay = 0.15f, InCaves = 1.5f;
    if (!View.IsIn(Realm::Overworld))
        return 1.0f;
    const float dark = View.Look.Darkness;
    return CraftWeatherView::IsCovered(View.World, spot) ? InCaves / View.CaveLight : Lerp(ByDay, 1.0f, dark * dark);
}

Vec3 WorldLights::SpotOf(const Source& source) const
{
    switch (source.What)
    {
    case Kind::Glow:
    case Kind::Crying: return OpenSpot(source.Cell);
    case Kind::Gate: return _gates.LightSpot(source.Cell);
    default: return CornerOf(source.Cell) + Of(source.What).Spot;
    }
}

/// A light inside a solid block would light nothing: it stands where there is air.
Vec3 WorldLights::OpenSpot(const Cell& cell) const
{
    constexpr float Out = 0.9f;
    constexpr Cell Order[] = {{0, -1, 0}, {0, 1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    for (const Cell& side : Order)
        if (!View.World.IsSolid(cell + side))
            return cell.Center() + WayOf(side) * Out;
    return cell.Center();
}

float WorldLights::IntensityOf(Kind kind, float i) const
{
    const Shine& shine = Of(kind);
    const float lava = kind == Kind::Lava || kind == Kind::Sea ? View.LavaGlow : 1.0f;
    if (View.Calm)
        return shine.Steady * lava;
    const float breath = shine.Breathes ? View.Wave(shine.Rate, 1.3f * i) : View.Flicker(shine.Rate, 1.7f * i);
    const float crackle = kind == Kind::Lava ? 0.18f * View.Flicker(7.0f, 3.1f * i) : 0.0f;
    return (shine.Least + shine.Swing * breath + crackle) * lava;
}

}
