/*
 * Works out the light of the moment and applies it. Each Update turns the stage's darkness and
 * night number into blend factors, lets the realm's own method mix them into an Hour, and hands
 * that to Apply and then ShowSky. Only the overworld also takes in rain, storm and lightning,
 * through values kept in the view. Apply has to come first, since ShowSky places sun and moon by
 * the light's rotation. Fog and ambient light are global settings, not the view's own.
 */
#include "games/gloamforge/views/sky/TimeOfDay.h"

#include "engine/graphics/Environment.h"
#include "engine/graphics/Quality.h"
#include "games/gloamforge/logic/stage/sky/CraftFog.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

// The sun adds to the ambient light: together they come to about 1 by day, or bright blocks would lose their pattern.
constexpr float OverworldMost = 0.55f;
// Nights that one can walk through. The overworld's moon wanes from night to night.
constexpr float FullMoon = 0.55f, LastMoon = 0.36f, NightAmbient = 1.9f;
constexpr float CaveByDay = 0.5f, CaveByNight = 0.85f;
constexpr float EmberNoon = 0.45f, EmberMidnight = 0.34f;
constexpr float IslesNoon = 0.45f, IslesMidnight = 0.5f;

constexpr Color DayZenith = Color::Hex(0x3F78B8), NightZenith = Color::Hex(0x0A0D24);
constexpr Color DuskGlow = Color::Hex(0xFF9452), DuskSun = Color::Hex(0xFF9A50);
constexpr Color GloomDay(0.353f, 0.376f, 0.408f), GloomNight(0.027f, 0.031f, 0.043f), FlashSky(0.784f, 0.831f, 0.941f);
constexpr Color DeepestSky = Color::Hex(0x05060A), DeepestAmbient = Color::Hex(0x0B0E19), MoonLight = Color::Hex(0x6F86C0);
constexpr Color EmberDeepSky(0.039f, 0.012f, 0.008f), EmberDeepAmbient(0.055f, 0.024f, 0.024f);
constexpr Color IslesDeepSky(0.016f, 0.012f, 0.035f), IslesDeepAmbient(0.039f, 0.035f, 0.071f), IslesNightLight(0.416f, 0.4f, 0.565f);

Color Opaque(const Color& color)
{
    return color.WithAlpha(1.0f);
}

}

// Of all the view holds, the star seed depends on the stage alone, so a stage keeps its pattern of
// stars.
TimeOfDay::TimeOfDay(IslandView& view)
    : IslandDetail(view),
      _land(LandSky::Of(view.Spec.Biome)),
      _sun(view.Root.AddChild("Sun").Add<Light>()),
      _dome(view.Root, static_cast<uint64_t>(view.Spec.Stage) + 9001, view.IsIn(Realm::Overworld))
{
    _sun.Kind = LightKind::Directional;
    if (Quality::Index() > 0 && !view.IsIn(Realm::EmberDeep))
        _sun.Shadows = LightShadows::Soft;
    Environment::Fog.Enabled = true;
}

TimeOfDay::~TimeOfDay()
{
    // The fog is global and would otherwise stay on after the view is gone.
    Environment::Fog = {};
}

void TimeOfDay::Update()
{
    const float dark = Clamp01(View.Look.Darkness), nights = static_cast<float>(View.Look.Night - 1);
    // From the first night on, deep goes 0, 0.5, 1 and stays there, while share goes 0.85, 0.92,
    // 0.99, 1.
    const float deep = Clamp01(nights * 0.5f), share = Clamp01(0.85f + 0.07f * nights);
    // The ambient light darkens a little less than the sky on early nights: full darkness gives
    // 0.85 + 0.15 * 0.6 = 0.94 on the first night and 1 from the fourth.
    const float ambientDark = Clamp01(share * dark + (1.0f - share) * dark * 0.6f);
    const Hour hour = View.IsIn(Realm::Overworld) ? Overworld(dark, deep, ambientDark)
                      : View.IsIn(Realm::EmberDeep) ? Ember(dark, deep, ambientDark)
                                                    : Isles(dark, deep, ambientDark);
    Apply(hour);
    ShowSky(hour, dark);
}

TimeOfDay::Hour TimeOfDay::Overworld(float dark, float deep, float ambientDark) const
{
    const float wet = View.Wet, storm = View.Storm, flash = View.Flash;
    Hour hour;
    // The blends build on one another, so their order counts: land, dusk, gloom, and the flash
    // last so that it shines through rain.
    hour.Sky = Lerp(_land.DaySky, Lerp(_land.NightSky, DeepestSky, deep), dark);
    // Dusk and dawn glow, unless it rains. Stormy days are as dark, but grey.
    const DayPart part = View.Look.Clock.Part;
    // The curve is 0 at both ends and 1 at half darkness, so the glow joins day and night without
    // a jump.
    const float dusk = part == DayPart::Dusk || part == DayPart::Dawn ? 4.0f * dark * (1.0f - dark) * (1.0f - wet) : 0.0f;
    hour.Sky = Lerp(hour.Sky, DuskGlow * (1.0f - 0.4f * dark), 0.6f * dusk);
    hour.Sky = Lerp(hour.Sky, Lerp(GloomDay, GloomNight, dark), 0.35f * wet + 0.25f * storm);
    hour.Sky = Lerp(hour.Sky, FlashSky, 0.55f * flash);
    hour.Ambient = Lerp(_land.DayAmbient, Lerp(_land.NightAmbient, DeepestAmbient, deep) * NightAmbient, ambientDark) * Lerp(1.0f, 0.78f, wet);
    hour.Ambient = Lerp(hour.Ambient, FlashSky * 0.8f, 0.6f * flash);
    hour.SunTint = Lerp(Lerp(_land.Sun, MoonLight, dark), DuskSun, 0.7f * dusk);
    // A bright ambient leaves less room for the sun: a green of 0.58 gives 0.42, while 0.3 would
    // give 0.7 and is held at 0.55.
    const float noon = std::min(OverworldMost, 1.0f - _land.DayAmbient.G);
    // The flash is added after the weather's dimming, so a full storm with rain, which leaves 0.45
    // of the light, doesn't weaken it.
    hour.SunIntensity = Lerp(noon, Lerp(FullMoon, LastMoon, deep), dark) * (1.0f - 0.4f * wet - 0.15f * storm) + 1.4f * flash;
    hour.SunAngles = {52.0f - 22.0f * dark, 60.0f * dark - 30.0f, 0.0f};
    hour.Density = (1.0f - 0.3f * flash) * CraftFog::Density(View.Spec, View.Look.Darkness, View.Look.Fog);
    return hour;
}

TimeOfDay::Hour TimeOfDay::Ember(float dark, float deep, float ambientDark) const
{
    const Color night = _land.Sun * Color(0.55f, 0.5f, 0.6f);
    return {.Sky = Lerp(_land.DaySky, Lerp(_land.NightSky, EmberDeepSky, deep), dark),
            .Ambient = Lerp(_land.DayAmbient, Lerp(_land.NightAmbient, EmberDeepAmbient, deep) * NightAmbient, ambientDark),
            .SunTint = Lerp(_land.Sun, night, dark),
            .SunIntensity = Lerp(EmberNoon, EmberMidnight, dark),
            .SunAngles = {70.0f, -35.0f, 0.0f},
            .Density = CraftFog::Density(View.Spec, View.Look.Darkness, View.Look.Fog)};
}

TimeOfDay::Hour TimeOfDay::Isles(float dark, float deep, float ambientDark) const
{
    return {.Sky = Lerp(_land.DaySky, Lerp(_land.NightSky, IslesDeepSky, deep), dark),
            .Ambient = Lerp(_land.DayAmbient, Lerp(_land.NightAmbient, IslesDeepAmbient, deep) * NightAmbient, ambientDark),
            .SunTint = Lerp(_land.Sun, IslesNightLight, dark),
            .SunIntensity = Lerp(IslesNoon, IslesMidnight, dark),
            .SunAngles = {66.0f, -40.0f, 0.0f},
            .Density = CraftFog::Density(View.Spec, View.Look.Darkness, View.Look.Fog)};
}

void TimeOfDay::Apply(const Hour& hour)
{
    View.LavaGlow = View.IsIn(Realm::EmberDeep) ? 1.0f - 0.4f * Clamp01(View.Look.Darkness) : 1.0f;
    View.CaveLight = Lerp(CaveByDay, CaveByNight, View.Look.Darkness);
    View.Drawing.SetCaveLight(View.CaveLight);
    // Fog and camera background share the sky's colour, so that distant land fades into it with no
    // visible edge.
    Environment::Fog.Tint = Opaque(hour.Sky);
    Environment::Ambient = AmbientSettings(Opaque(hour.Ambient));
    View.Drawing.ApplyFog(hour.Density);
    _sun.Tint = Opaque(hour.SunTint);
    _sun.Intensity = hour.SunIntensity;
    _sun.Owner().SetRotation(Euler(hour.SunAngles));
    if (View.Camera)
        View.Camera->Background = Opaque(hour.Sky);
}

void TimeOfDay::ShowSky(const Hour& hour, float dark)
{
    if (View.IsIn(Realm::EmberDeep))
        return _dome.SetZenith(Clear);
    if (View.IsIn(Realm::FarIsles))
    {
        // The sky turns slowly about an axis that leans.
        constexpr float Tilt = 24.0f, Speed = 0.4f;
        _dome.SetZenith(Clear);
        _dome.SetStars(0.1f + 0.85f * dark);
        // At 0.4 degrees a second a turn takes 900 seconds. The spin is applied first and the tilt
        // after it, so the leaning axis itself stays put.
        _dome.Turn(AngleAxis(Tilt, Right) * AngleAxis(Wrap(static_cast<float>(Speed * View.Now), 360.0f), Up));
        return;
    }
    // The sun shows fully up to a darkness of 0.2 and is gone at 0.45; the moon starts at 0.6 and
    // is full at 0.95. As both stand in the light's one direction, the gap keeps them from showing
    // together.
    const float clear = 1.0f - View.Wet, night = SmoothStep(0.0f, 1.0f, InverseLerp(0.6f, 0.95f, dark)),
                day = SmoothStep(1.0f, 0.0f, InverseLerp(0.2f, 0.45f, dark));
    const Color above = Lerp(DayZenith, NightZenith, dark);
    _dome.SetZenith(Lerp(hour.Sky, above, 0.6f).WithAlpha(clear));
    _dome.SetStars(0.9f * night * clear);
    // The light shines along its forward axis, so its source lies the other way.
    _dome.SetSun(-_sun.Owner().ForwardAxis(), day * clear);
    _dome.SetMoon(-_sun.Owner().ForwardAxis(), night * clear);
}

}
