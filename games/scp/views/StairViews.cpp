#include "games/scp/views/StairViews.h"

#include <algorithm>

#include "engine/world/World.h"
#include "games/scp/views/PieceModel.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;
using namespace Platform;

/// Metres from a hole to the light in it. Further down the fog swallows it.
constexpr float DeepDown = 15.0f;

/// Before the flashlights of friends, of which most shine elsewhere: a phone draws only four lights on a landing.
constexpr float BeforeFriends = 2.0f;

StairViews::StairViews(SiteShell& shell) : _shell(shell), _lights(shell.Site(), "LedLight", 3, Color::Hex(0xDCEBFF), 5.0f, BeforeFriends)
{
    const SiteMap& map = shell.Map();
    FaceMesh& faces = shell.Builder().Faces();
    for (int tile = 0; tile < map.W * map.D; ++tile)
    {
        if (!map.Stairs->Hole[static_cast<size_t>(tile)])
            continue;
        const Vec3 center = map.CenterOf(tile);
        const Vec3 at(center.x, map.Stairs->Landings[static_cast<size_t>(map.Stairs->LandingOf[static_cast<size_t>(tile)])].Y,
                      center.z);
        for (const float side : {-0.5f, 0.5f})
        {
            faces.Block({-0.52f, -0.01f, side - 0.04f}, {0.52f, 0.05f, side + 0.04f}, SiteSurface::DarkWall);
            faces.Block({side - 0.04f, -0.01f, -0.52f}, {side + 0.04f, 0.05f, 0.52f}, SiteSurface::DarkWall);
        }
        Object& hole = shell.Show(shell.Site(), faces.Take("Hole")).Owner();
        hole.SetLocalPosition(at);
        _deep.push_back(&AddCube(hole, "Deep", ZuvoMaterials::Glow(Color::Hex(0xC9D6FF)), {0.0f, -DeepDown, 0.0f}, Vec3(0.045f)));
    }
}

void StairViews::SetLeds(std::span<const uint16_t> landings)
{
    std::erase_if(_leds, [&](const auto& led)
    {
        const bool gone = std::ranges::find(landings, led.first) == landings.end();
        if (gone)
            led.second.Body->DestroyNow();
        return gone;
    });
    const std::vector<StairLanding>& all = _shell.Map().Stairs->Landings;
    for (const uint16_t k : landings)
    {
        if (_leds.contains(k) || k >= all.size())
            continue;
        const StairLanding& landing = all[k];
        const bool north = landing.OuterZ == StairPlan::NorthZ1;
        const Vec3 at(landing.Center.x, landing.Y + 1.9f, north ? 16.96f : static_cast<float>(landing.OuterZ) + 0.04f);
        Object& body =
            AddCube(_shell.Site(), "Led", ZuvoMaterials::Glow(Color::Hex(0xE8F4FF)), at, {0.12f, 0.05f, 0.04f}).Owner();
        _leds[k] = {&body, at + Forward * (north ? -0.4f : 0.4f)};
    }
}

void StairViews::PickLights(const Vec3& eye)
{
    std::vector<Vec3> places;
    for (const auto& [landing, led] : _leds)
        places.push_back(led.LightAt);
    _lights.StandAt(places, eye, 1000.0f);
    for (int i = 0; i < _lights.Count(); ++i)
        if (_lights.PlaceOf(i) != LightPool::Nobody)
            _lights.SetIntensity(i, 1.3f);
}

/// Far below something shines for two seconds now and then.
void StairViews::Update()
{
    for (size_t i = 0; i < _deep.size(); ++i)
        _deep[i]->SetEnabled(Wrap(static_cast<float>(Clock::Time()) + 3.7f * static_cast<float>(i), 11.0f) < 2.0f);
}

}
