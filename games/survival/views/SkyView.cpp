#include "games/survival/views/SkyView.h"

#include "engine/graphics/Environment.h"
#include "engine/graphics/Renderer.h"
#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/logic/camp/SurvivalCamp.h"
#include "games/survival/views/WeatherView.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/scenery/Sky.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr Color DaySky = Color::Hex(0x8FA6B8), DuskSky = Color::Hex(0x6B4A63), NightSky = Color::Hex(0x0A0E1C);
constexpr Color DayFog = Color::Hex(0xA9B6B4), DuskFog = Color::Hex(0xE09468), NightFog = Color::Hex(0x1B2333);
constexpr Color SunDay = Color::Hex(0xFFE2B8), SunDusk = Color::Hex(0xFF9E6A), MoonCold = Color::Hex(0x7F9BD6), MoonBlood = Color::Hex(0xC2464A);
constexpr Color FogBlizzard = Color::Hex(0xC9D3DB), FogSnow = Color::Hex(0xAEB8C2), FogRain = Color::Hex(0x5E6873);
constexpr Color AmbientDay = Color::Hex(0x7C8C96), AmbientNight = Color::Hex(0x1C2440);

constexpr float FarClip = 130;      // metres
constexpr float ClosedAt = 2.4f;    // ÷ density: 0.3 % is left behind it, so nothing is drawn there

constexpr float ClearedWay = 0.4f;    // of the way to the player

/// In the order in which the sky is painted.
enum Layer : size_t { Dome, Stars, SunShine, SunDisc, FarHills, NearHills };

bool IsTwilight(const Moment& now)
{
    return now.Clock.Phase == DayPhase::Dusk || now.Clock.Phase == DayPhase::Dawn;
}

/// What the weather makes of the fog: it shifts toward the weather's own colour.
Color Weathered(const Color& fog, WeatherKind weather, float darkness)
{
    // Snow and rain are lit by the same sky: at night they aren't pale
    const float light = Lerp(1.0f, 0.28f, darkness);
    const auto toward = [&](const Color& color, float share) { return Lerp(fog, (color * light).WithAlpha(1), share); };
    switch (weather)
    {
    case WeatherKind::Blizzard: return toward(FogBlizzard, 0.8f);
    case WeatherKind::Snow: return toward(FogSnow, 0.45f);
    case WeatherKind::Rain:
    case WeatherKind::Storm: return toward(FogRain, 0.4f);
    case WeatherKind::Clear: break;
    }
    return fog;
}

}

SkyView::SkyView(const SurvivalRunner& runner, Object& root, const WeatherView& weather) : _runner(runner), _weather(weather)
{
    const App* app = App::Instance();
    _sun = root.AddChild("Sun").Add<Light>();
    _sun->Kind = LightKind::Directional;
    _sun->Shadows = app && app->Settings.Quality == QualityPreset::Low ? LightShadows::None : LightShadows::Soft;

    _sky = root.AddChild("Sky");
    Sky& sky = _sky->Add<Sky>();
    sky.AddDome(DaySky);
    sky.AddStars(420, 5, White);
    sky.AddMoon(Forward, 0.42f, White, White);
    sky.AddRidge(17, 0.35f, 0.85f, White, 11);
    sky.AddRidge(31, 0.12f, 0.4f, White, 12);
}

SkyView::~SkyView()
{
    GiveBackCamera();
    Environment::Fog.Enabled = false;
}

void SkyView::TakeCamera()
{
    Camera* camera = Camera::Main();
    if (!camera || camera == _camera.Get())
        return;
    GiveBackCamera();
    _camera = *camera;
    _cameraNear = camera->Near;
    _cameraFar = camera->Far;
    _cameraBackground = camera->Background;
}

void SkyView::GiveBackCamera()
{
    if (!_camera)
        return;
    _camera->Near = _cameraNear;
    _camera->Far = _cameraFar;
    _camera->Background = _cameraBackground;
}

void SkyView::Show(const Moment& now)
{
    TakeCamera();
    const Hues hues = Mix(now);
    const float flash = now.IsCalm ? 0 : _weather.Flash();
    _sun->Tint = Lerp(hues.Sun, White, flash);
    TurnSun(now);
    const float density = FogDensity(now);
    const Color ambient = Lerp(Color::Hex(0xB8C4E8), Lerp(AmbientDay, AmbientNight * 1.6f, now.Darkness), 1 - 0.5f * flash);
    Environment::Fog = {.Enabled = true, .Tint = hues.Fog, .Density = density};
    Environment::Ambient = {ambient * 1.35f, ambient, ambient * 0.75f};
    if (_camera)
    {
        _camera->Background = hues.Fog;
        _camera->Far = std::min(FarClip, ClosedAt / density);
        // Branches between camera and player are only in the way
        const float toPlayer = now.Me ? glm::distance(now.Eye, *now.Me + Up * 1.6f) : 0;
        _camera->Near = std::clamp(ClearedWay * toPlayer, _cameraNear, 2.2f);
    }
    PaintSky(now, hues);
}

SkyView::Hues SkyView::Mix(const Moment& now) const
{
    const bool isTwilight = IsTwilight(now);
    const bool isBlood = _runner.IsCamp() && (now.Clock.Phase == DayPhase::Dusk || now.Clock.IsDark()) &&
                         SurvivalCamp::KindOf(now.Clock.Cycle) == CampNightKind::Horde;
    const float dark = isTwilight ? now.Darkness * now.Darkness : now.Darkness;    // The glow lasts.
    Hues hues;
    hues.Sun = Lerp(isTwilight ? SunDusk : SunDay, isBlood ? MoonBlood : MoonCold, dark);
    hues.Sky = Lerp(isTwilight ? DuskSky : DaySky, NightSky, dark);
    hues.Fog = Weathered(Lerp(isTwilight ? DuskFog : DayFog, NightFog, dark), now.Mission->Weather, dark);
    return hues;
}

/// By how far one sees, which is less near the fog wall and in bad weather.
float SkyView::FogDensity(const Moment& now) const
{
    constexpr float WallHaze = 14, AtWall = 0.11f;
    const float reach = now.Darkness > 0.5f ? 1.15f : 1.6f;
    float density = 1.73f / std::max(reach * _runner.Config().Visibility(now.Mission->FogDensity), 5.0f);
    const float wall = SurvivalLayout::FogWall(_runner.FireLevel);
    if (now.Me && !SurvivalLayout::WallDown(_runner.FireLevel))
    {
        const float away = DistanceXZ(*now.Me, SurvivalLayout::CampCenter);
        density = std::max(density, Lerp(density, AtWall, InverseLerp(wall - WallHaze, wall, away)));
    }
    const App* app = App::Instance();
    const float quality = app && app->Settings.Quality == QualityPreset::Low ? 0.8f : 1.0f;
    return density / WeatherPlan::VisibilityFactor(now.Mission->Weather) * quality;
}

/// From the east over the day; at night the moon stands where the sun went down.
void SkyView::TurnSun(const Moment& now)
{
    const ClockReading& clock = now.Clock;
    const float day = clock.Phase == DayPhase::Day        ? clock.PhaseElapsed / _runner.Config().DaySeconds
                      : clock.Phase == DayPhase::Briefing ? 0.2f
                                                          : 1.0f;
    const float height = 25 + 30 * std::max(std::sin(Pi * day), 0.0f) - 10 * now.Darkness;
    _sun->Owner().SetLocalRotation(Euler(height, 120 * day - 30, 0));

    const WeatherKind weather = now.Mission->Weather;
    const float covered = weather == WeatherKind::Rain ? 0.8f : weather == WeatherKind::Storm || weather == WeatherKind::Blizzard ? 0.65f : 1.0f;
    _sun->Intensity = (1.05f - 0.62f * now.Darkness) * covered + (now.IsCalm ? 0 : 1.6f * _weather.Flash());
}

void SkyView::PaintSky(const Moment& now, const Hues& hues)
{
    const auto paint = [this](Layer layer, const Color& color, float alpha)
    { _sky->Child(layer).Get<MeshRenderer>()->SetColor(color.WithAlpha(Clamp01(alpha))); };
    const float open = Clamp01(1 - now.Mission->FogDensity * 1.2f) * (now.Mission->Weather == WeatherKind::Clear ? 1.0f : 0.25f);
    const float flash = now.IsCalm ? 0 : _weather.Flash();
    paint(Dome, Lerp(hues.Sky, White, 0.5f * flash), 0.35f + 0.65f * open);
    paint(Stars, Color::Hex(0xDCE6FF), 0.9f * open * (now.Darkness - 0.35f) / 0.65f);
    paint(SunShine, hues.Sun, 0.5f * open);
    paint(SunDisc, Lerp(hues.Sun, White, 0.55f), open);
    paint(FarHills, Lerp(hues.Fog, hues.Sky, 0.35f), 0.8f * open);
    paint(NearHills, Lerp(hues.Fog, hues.Sky, 0.7f), 0.8f * open);

    const Vec3 way = -_sun->Owner().ForwardAxis() * Sky::Radius;
    const Quat facing = LookRotation(way);
    _sky->Child(SunShine).SetLocalPose(way, facing);
    _sky->Child(SunDisc).SetLocalPose(way, facing * Euler(90, 0, 0));
}

}
