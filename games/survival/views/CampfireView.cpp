#include "games/survival/views/CampfireView.h"

#include "base/Random.h"
#include "games/survival/forest/ForestColors.h"
#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/forest/looks/ForestLooks.h"
#include "games/survival/logic/camp/Campfire.h"
#include "games/survival/views/CampDecor.h"
#include "platform/audio/AudioDirector.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace ForestColors;

namespace
{

constexpr Color FireLight = Color::Hex(0xFFA552), FireShine = Color::Hex(0xFF9A4A);
constexpr float CrackleVolume = 0.7f;    // of a full fire

/// One of the flames: where it stands in the fire, and its size at level 1. The outer ones let the core shine through.
struct Tongue
{
    Vec3 Place, Size;
    float Lean;
    Color Tint;
};
constexpr Tongue Flames[] = {
    {{0, 0, 0}, {1.1f, 1.5f, 1.1f}, 0, Flame.WithAlpha(0.62f)},
    {{-0.3f, 0, 0.2f}, {0.7f, 1, 0.7f}, 10, Flame.WithAlpha(0.7f)},
    {{0.32f, 0, 0.12f}, {0.6f, 0.85f, 0.6f}, -12, Flame.WithAlpha(0.7f)},
    {{0.02f, 0, -0.34f}, {0.6f, 0.95f, 0.6f}, 6, Color::Hex(0xF0622E, 0.7f)},
    {{0.1f, 0, -0.1f}, {0.55f, 1.1f, 0.55f}, 0, FlameCore},
    {{-0.14f, 0, 0.14f}, {0.42f, 0.8f, 0.42f}, 5, FlameCore},
    {{0, 0, 0.02f}, {0.32f, 0.55f, 0.32f}, 0, Color::Hex(0xFFF1C4)},
};

}

CampfireView::CampfireView(const SurvivalRunner& runner, Object& root) : _runner(runner), _root(root)
{
    static_assert(std::size(Flames) == Tongues);
    _fire = root.AddChild("Flames");
    _fire->SetLocalPosition(SurvivalLayout::Fire + Up * 0.34f);
    AddFlames();
    AddEmbers();
    _light = _fire->AddChild("CampLight").Add<Light>();
    _light->Owner().SetLocalPosition(Up * 2.2f);
    _light->Tint = FireLight;
    _light->Intensity = 0;
    _crackle = AudioDirector::Attach("fire.burn", *_fire);
    if (_crackle)
        _crackle->Play();
}

void CampfireView::AddFlames()
{
    for (size_t i = 0; i < Tongues; ++i)
    {
        const Tongue& tongue = Flames[i];
        const bool isCore = tongue.Tint.A == 1;
        _flames[i] = Build::Part(*_fire, "Flame", PrimitiveMeshes::Cone(),
                                 isCore ? ZuvoMaterials::Glow(tongue.Tint) : ZuvoMaterials::NewFade(nullptr, tongue.Tint), tongue.Place, tongue.Size,
                                 Euler(0, 0, tongue.Lean));
    }
    const Vec3 heart = Up * 0.8f;
    _shine = Halo::Add(*_fire, std::span(&heart, 1), 7, FireShine);

    Object& above = _fire->AddChild("Sparks");
    above.SetLocalPosition(Up * 0.7f);
    _sparks = above.Add<ParticleSystem>(ParticleSettings{.Max = 60, .Radius = 0.35f, .Lifetime = {1.2f, 2.6f}, .Speed = {0.1f, 0.5f}, .Size = {0.025f, 0.055f},
                                                         .Gravity = -0.06f, .Drift = {{-0.3f, 0.9f, -0.3f}, {0.4f, 1.9f, 0.4f}},
                                                         .SizeCurve = {{0, 1}, {0.7f, 0.8f}, {1, 0}}});
    _sparks->Materials = {ZuvoMaterials::Glow(Color::Hex(0xFFB45C))};
    Object& higher = _fire->AddChild("Smoke");
    higher.SetLocalPosition(Up * 1.9f);
    _smoke = higher.Add<ParticleSystem>(ParticleSettings{.Max = 40, .Radius = 0.25f, .Lifetime = {4, 6}, .Size = {1, 1.6f},
                                                         .Drift = {{0.1f, 0.9f, 0}, {0.5f, 1.4f, 0.25f}}, .SizeCurve = {{0, 0.4f}, {1, 2.6f}}});
    _smoke->Materials = {ZuvoMaterials::NewFade(Halo::Picture())};
}

void CampfireView::AddEmbers()
{
    Scenery embers;
    for (int i = 0; i < 5; ++i)
    {
        const float turn = 1.3f * static_cast<float>(i);
        embers.Add(Piece{Platform::Shape::Ball, Rgb(Ember), {0.3f * std::cos(turn), 0.02f, 0.3f * std::sin(turn)}, Vec3(0.16f), {}, Glows});
    }
    _embers = _fire->AddChild("Embers");
    embers.Finish(*_embers, false);
}

void CampfireView::Show(const Moment& now)
{
    SetFireLevel(_runner.FireLevel);
    const float fill = now.Mission->FireFill, full = std::sqrt(Clamp01(fill));
    const bool isLit = fill > 0;
    _flicker += (now.IsCalm ? 2.0f : isLit ? 6.0f : 9.0f) * now.Delta;
    const float wobble = now.IsCalm ? 1.0f : (isLit ? 0.3f : 0.8f) * Zuvo::Noise(_flicker, 0.3f) + 0.85f;
    SetFlames(isLit ? 0.45f + 0.55f * full : 0, wobble, now);
    SetLight(fill, wobble, now);
    if (_crackle)
        _crackle->Volume = CrackleVolume * full * AudioDirector::EffectsVolume();
}

void CampfireView::SetLight(float fill, float wobble, const Moment& now)
{
    const bool isLit = fill > 0;
    const float strength = isLit ? 1.4f + std::sqrt(Clamp01(fill)) : 0.35f;
    _light->Intensity = Approach(_light->Intensity, (0.6f + 1.9f * now.Darkness) * wobble * strength, 8, now.Delta);
    _light->Range = 2 + (isLit ? Campfire::Spec(_level).LightRadius : _runner.Config().EmberLightRadius);
    _shine->Materials[0]->BaseColor = FireShine.WithAlpha(isLit ? (0.12f + 0.38f * now.Darkness) * wobble : 0.05f);
    _smoke->Materials[0]->BaseColor = Lerp(Color::Hex(0x9AA0A0), Color::Hex(0x2A2F3C), now.Darkness).WithAlpha(0.12f);
}

/// From 0, which is out, to 1. The wobble makes them breathe, the core more than the rest.
void CampfireView::SetFlames(float size, float wobble, const Moment& now)
{
    const bool isLit = size > 0.01f;
    _embers->SetActive(!isLit);
    _sparks->Settings.Rate = isLit ? 8 + 10 * size : 0;
    _smoke->Settings.Rate = isLit ? 4 : 2;
    const float base = (0.75f + 0.12f * static_cast<float>(std::clamp(_level - 1, 0, 5))) * size;
    for (size_t i = 0; i < Tongues; ++i)
    {
        Object& flame = *_flames[i];
        flame.SetActive(isLit);
        if (!isLit)
            continue;
        const float own = now.IsCalm ? 0.5f : Zuvo::Noise(_flicker * 0.8f, 3.1f * static_cast<float>(i));
        const float breath = base * (1 + (wobble - 1) * (Flames[i].Tint.A < 1 ? 1.0f : 1.5f));
        flame.SetLocalScale(Flames[i].Size * breath * Vec3(1, 0.75f + 0.5f * own, 1));
        flame.SetLocalPosition(Flames[i].Place * base);
        flame.SetLocalRotation(Euler(16 * (own - 0.5f), 0, Flames[i].Lean + 14 * (0.5f - own)));
    }
}

// How it grows

void CampfireView::SetFireLevel(int level)
{
    level = std::clamp(level, 1, Campfire::MaxLevel);
    if (std::exchange(_level, level) == level)
        return;
    BuildFireLook(level);
    BuildCampDecor(level);
}

void CampfireView::BuildFireLook(int level)
{
    if (_look)
        _look->Destroy();
    _look = _root.AddChild("FireLook");
    _look->SetLocalPosition(SurvivalLayout::Fire);
    const auto grown = static_cast<float>(level);
    const float ring = 1.05f + 0.05f * grown, stone = 0.32f + 0.03f * grown;
    Scenery pieces;
    const int stones = 2 * level + 7, logs = level + 3;
    for (int i = 0; i < stones; ++i)
    {
        const float turn = 2 * Pi * static_cast<float>(i) / static_cast<float>(stones);
        pieces.Add(ForestLooks::Boulder(), ZuvoMaterials::Lit(i % 3 == 0 ? StoneDark : Stone), {ring * std::cos(turn), 0.36f, ring * std::sin(turn)},
                   Vec3(1, 0.7f, 0.9f) * stone, AngleAxis(67.0f * static_cast<float>(i), Up));
    }
    for (int i = 0; i < logs; ++i)
    {
        const float turn = 2 * Pi * static_cast<float>(i) / static_cast<float>(logs) + 0.3f;
        const Vec3 out(std::cos(turn), 0, std::sin(turn));
        pieces.Add(PrimitiveType::Cylinder, ZuvoMaterials::Lit(LogBark), out * 0.42f + Up * 0.62f, {0.16f, 0.55f, 0.16f},
                   LookRotation(out) * Euler(-62, 0, 0));
    }
    if (level > 4)
        pieces.Add(PrimitiveType::Cylinder, ZuvoMaterials::Lit(StoneDark), Up * 0.37f, {2.5f * ring, 0.02f, 2.5f * ring});
    pieces.Finish(*_look);
}

void CampfireView::BuildCampDecor(int level)
{
    if (_decor)
        _decor->Destroy();
    _decor = _root.AddChild("CampLevel");
    Scenery pieces;
    const std::vector<Vec3> lanterns = CampDecor::Add(pieces, level);
    pieces.Finish(*_decor);
    if (!lanterns.empty())
        Halo::Add(*_decor, lanterns, 2.4f, FireShine.WithAlpha(0.3f));
}

}
