/*
 * Keeps burning or corroded tiles and thrown flares in step with lists from the session. For both,
 * Set compares the list with what stands, destroys what has gone and creates what is new, while
 * Update animates the models and hands their places to a small pool of lights. Those lights are
 * made when first needed and then kept. Corrosion takes the place of flames on maps of the Mask
 * kind, and gives no light.
 */
#include "games/scp/views/FireViews.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/world/World.h"
#include "platform/audio/AudioDirector.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;
using namespace Platform;

namespace
{

constexpr uint32_t Red = 0xF0501A, Orange = 0xFF8A1E, Yellow = 0xFFD24A;

/// Tongues around a bright heart, on charred ground.
constexpr Piece Flame[] = {{Shape::Cylinder, 0x16100C, {0, 0.01f, 0}, {0.86f, 0.006f, 0.86f}, Zero, 0.1f},
                           {Shape::Cone, Yellow, {0, 0, 0}, {0.34f, 0.86f, 0.34f}, {3, 0, -4}, Glows},
                           {Shape::Cone, Orange, {0.17f, 0, 0.1f}, {0.28f, 0.62f, 0.28f}, {6, 0, -12}, Glows},
                           {Shape::Cone, Orange, {-0.16f, 0, 0.12f}, {0.26f, 0.54f, 0.26f}, {8, 0, 12}, Glows},
                           {Shape::Cone, Orange, {0.02f, 0, -0.19f}, {0.28f, 0.58f, 0.28f}, {-12, 0, 0}, Glows},
                           {Shape::Cone, Red, {0.3f, 0, -0.08f}, {0.18f, 0.34f, 0.18f}, {-4, 0, -18}, Glows},
                           {Shape::Cone, Red, {-0.3f, 0, -0.04f}, {0.18f, 0.36f, 0.18f}, {-4, 0, 18}, Glows},
                           {Shape::Cone, Red, {0.02f, 0, 0.31f}, {0.18f, 0.32f, 0.18f}, {18, 0, 0}, Glows}};

/// A pool with a sickly rim, turned by its tile.
PieceModel Corrosion(uint16_t tile)
{
    // The rim is wider than the pool and lies 0.005 lower, so only its edge shows around it.
    constexpr uint32_t Pool = 0x1B140C, Rim = 0x4E5A1E;
    // The angle comes from the tile alone, so a pool looks the same whenever it is rebuilt: tile
    // 10 gives 470 % 360, or 110 degrees.
    const float turn = static_cast<float>(47 * tile % 360);
    std::vector<Piece> pieces{{Shape::Cylinder, Pool, {0, 0.015f, 0}, {0.72f, 0.008f, 0.58f}, {0, turn, 0}, 0.95f},
                              {Shape::Cylinder, Rim, {0, 0.01f, 0}, {0.8f, 0.006f, 0.66f}, {0, turn, 0}, Glows}};
    for (const float way : {turn, turn + 2.4f})
        pieces.push_back(
            {Shape::Cylinder, Pool, {0.5f * std::sin(way), 0.015f, 0.45f * std::cos(way)}, {0.14f, 0.008f, 0.12f}, Zero, 0.95f});
    return {"Corrosion", pieces};
}

// Used for the pitch of sounds only. The seed is fixed, so the sequence repeats from run to run.
Random Chance(457);

}

// Fires

FireViews::FireViews(SiteShell& shell) : _shell(shell), _corrodes(shell.Map().Spec.Kind() == AnomalyKind::Mask) {}

// The tile indexes the map's list unchecked, so callers must test its range first, as Set does.
void FireViews::Ignite(uint16_t tile)
{
    static const PieceModel flame("Flame", Flame);
    const SiteMap& map = _shell.Map();
    const Vec3 at = map.CenterOf(tile);
    const bool onFurniture = map.Tiles[tile] == Tile::Prop;
    _fires[tile] = &(_corrodes ? Corrosion(tile) : flame).Show(_shell.Site(), at + Up * (onFurniture ? 0.8f : 0.0f)).Owner();
    // The new fire is already counted here. Beyond MostHeard, further ones appear silently, so a
    // large blaze doesn't pile up sounds.
    if (_fires.size() > MostHeard)
        return;
    const float pitch = Chance.Range(0.85f, 1.15f);
    if (_corrodes)
        AudioDirector::Hit("scp035.drip", at + Up * 0.3f, 0.3f, pitch);
    else
        AudioDirector::Hit("scp457.ignite", at + Up * 0.5f, 0.35f, pitch);
}

void FireViews::Set(std::span<const uint16_t> tiles)
{
    // With tiles 3 and 7 alight and a list of 7 and 9, this puts out 3, leaves 7 untouched, and
    // the loop below lights 9. The object is destroyed before its entry goes, as the entry holds
    // the pointer to it.
    std::erase_if(_fires, [&](const auto& fire)
    {
        const bool out = std::ranges::find(tiles, fire.first) == tiles.end();
        if (out)
            fire.second->DestroyNow();
        return out;
    });
    // A tile listed twice is lit once, since the first Ignite has already entered it.
    for (const uint16_t tile : tiles)
        if (!_fires.contains(tile) && tile < _shell.Map().Tiles.size())
            Ignite(tile);
}

void FireViews::Update(const Vec3& eye)
{
    const float t = static_cast<float>(Clock::Time());
    std::vector<Vec3> places;
    for (const auto& [tile, fire] : _fires)
    {
        // Each tile reads the noise at its own offset, so neighbours don't flicker in unison.
        const float own = 0.37f * static_cast<float>(tile);
        if (_corrodes)
        {
            const float size = 0.94f + 0.08f * Zuvo::Noise(0.8f * t, own);
            fire->SetLocalScale({size, 1.0f, size});
            continue;
        }
        // Only the height changes; the tongues start at y 0, so their feet stay on the ground.
        fire->SetLocalScale({1.0f, 0.85f + 0.3f * Zuvo::Noise(5.0f * t, own), 1.0f});
        places.push_back(fire->LocalPosition() + Up * 0.8f);
    }
    // With no fires left but lights already made, the code must go on: StandAt needs the empty
    // list to learn that no place is lit.
    if (_corrodes || (places.empty() && !_lights))
        return;
    if (!_lights)
        _lights.emplace(_shell.Site(), "FireLight", 3, Color::Hex(0xFF8A2A), 5.0f);
    _lights->StandAt(places, eye, 30.0f);
    for (int i = 0; i < _lights->Count(); ++i)
        if (_lights->PlaceOf(i) != LightPool::Nobody)
            _lights->SetIntensity(i, 1.6f + 0.6f * Zuvo::Noise(8.0f * t, static_cast<float>(i)));
}

// Flares

Object& FlareViews::Make(const Vec3& at)
{
    static constexpr Piece Stick[] = {{Shape::Cylinder, 0xB2231B, {0, 0.035f, 0}, {0.05f, 0.14f, 0.05f}, {90, 0, 0}, 0.45f},
                                      {Shape::Cube, 0xFF5A3A, {0, 0.06f, 0.16f}, {0.09f, 0.09f, 0.09f}, Zero, Glows}};
    static const PieceModel model("Flare", Stick);
    // The heading is derived from the position, so a flare made again at the same spot lies the
    // same way: x 10 and z 4 give 582, which wraps to 222 degrees.
    Object& flare = model.Show(_shell.Site(), at, AngleAxis(std::fmod(37.0f * at.x + 53.0f * at.z, 360.0f), Up)).Owner();
    // Update finds the sparks as children 0 to Sparks - 1, so nothing may be added to the flare
    // before them.
    for (int i = 0; i < Sparks; ++i)
        AddCube(flare, "Spark", MaterialOf(0xFFE2A6, Glows), {0.0f, 0.15f + 0.08f * static_cast<float>(i), 0.16f}, Vec3(0.03f));
    return flare;
}

void FlareViews::Set(std::span<const FlareNet> flares, float elapsed)
{
    // Every flare is unmarked first, the list marks those that still burn, and the rest are swept
    // out at the end. Expired entries are passed over, so their flares go in the same call.
    for (Flare& flare : _flares)
        flare.Listed = false;
    for (const FlareNet& now : flares)
    {
        if (now.Until <= elapsed)
            continue;
        const Vec3 at = now.Position();
        // A flare is recognised by its end time and a position within 0.1. A new one is added
        // without a value for Listed, so that member must default to true or the sweep would
        // destroy it at once.
        const auto known =
            std::ranges::find_if(_flares, [&](const Flare& f) { return f.Until == now.Until && glm::distance(f.At, at) < 0.1f; });
        if (known != _flares.end())
            known->Listed = true;
        else
            _flares.push_back({&Make(at), at, now.Until});
    }
    std::erase_if(_flares, [](const Flare& flare)
    {
        if (!flare.Listed)
            flare.Root->DestroyNow();
        return !flare.Listed;
    });
}

void FlareViews::Update(const Vec3& eye)
{
    const float t = static_cast<float>(Clock::Time());
    std::vector<Vec3> places;
    for (const Flare& flare : _flares)
    {
        places.push_back(flare.At + Up * 0.6f);
        for (int i = 0; i < Sparks; ++i)
        {
            // Each spark climbs from 0.12 to 0.57 and starts over 2.2 times a second, shifted by
            // its own c. Sway grows with rise, so sparks leave the burning end together and spread
            // on the way up.
            const float c = static_cast<float>(i + 2), rise = Wrap(2.2f * t + 0.37f * c, 1.0f);
            flare.Root->Child(static_cast<size_t>(i))
                .SetLocalPosition({0.08f * rise * std::sin(9.0f * t + 7.0f * c), 0.12f + 0.45f * rise,
                                   0.16f + 0.08f * rise * std::cos(7.0f * t + 5.0f * c)});
        }
    }
    if (places.empty() && !_lights)
        return;
    if (!_lights)
        _lights.emplace(_shell.Site(), "FlareLight", 3, Color::Hex(0xFF4A2E), 5.0f);
    _lights->StandAt(places, eye, 1000.0f);
    for (int i = 0; i < _lights->Count(); ++i)
        if (_lights->PlaceOf(i) != LightPool::Nobody)
            _lights->SetIntensity(i, 1.2f + 0.5f * Zuvo::Noise(11.0f * t, 3.1f * static_cast<float>(i)));
}

}
