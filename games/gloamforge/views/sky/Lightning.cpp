/*
 * Draws a bolt as a jagged mesh, lights the land with it and lets thunder follow. A strike builds
 * the mesh once and notes the time; Update then works out bolt, light and sky flash from the age
 * of that strike, so a new strike simply replaces the old one. Thunder instead waits in a list of
 * its own and can outlast the bolt it belongs to. The flash leaves through the view, where
 * TimeOfDay reads it for the overworld.
 */
#include "games/gloamforge/views/sky/Lightning.h"

#include "games/gloamforge/blocks/CraftParticles.h"
#include "games/gloamforge/views/CraftSounds.h"
#include "platform/audio/AudioDirector.h"
#include "platform/audio/bank/SoundBank.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

namespace
{

/// A square tube from one point to another.
void AddStick(MeshData& mesh, const Vec3& from, const Vec3& to, float half)
{
    // A nearly upright stick can't be crossed with Up, as the product would come close to zero and
    // have no usable direction, so Right stands in.
    const Vec3 way = Normalize(to - from), across = Normalize(glm::cross(way, std::abs(way.y) >= 0.95f ? Right : Up));
    for (int side = 0; side < 4; ++side)
    {
        const Vec3 out = AngleAxis(90.0f * static_cast<float>(side), way) * across;
        AddQuad(mesh, (from + to) * 0.5f + out * half, out, way, half, glm::distance(from, to) * 0.5f, Vec2(0.0f), Vec2(0.0f));
    }
}

Vec3 Anywhere(float reach)
{
    return {Random::Shared().Range(-reach, reach), 0.0f, Random::Shared().Range(-reach, reach)};
}

}

Lightning::Lightning(IslandView& view)
    : _view(view), _bolt(view.Root, "Bolt", ZuvoMaterials::Glow(Color(0.93f, 0.96f, 1.0f))), _light(view.Root.AddChild("Bolt light").Add<Light>())
{
    _light.Tint = Color(0.867f, 0.902f, 1.0f);
    _light.Range = 40.0f;
    _light.Intensity = 0.0f;
}

void Lightning::Happens(const StageEventNet& event, bool covered)
{
    if (event.Kind == Logic::CraftEventKind::Lightning)
        Strike(event.At, covered);
}

void Lightning::Strike(const Vec3& at, bool covered)
{
    Draw(at);
    _struckAt = _view.Now;
    // Under a roof the peak of 0 puts out light and sky flash, while the bolt is still drawn.
    _peak = covered ? 0.0f : _view.Calm ? 0.25f : 1.0f;
    _light.Owner().SetPosition(at + Up * 4.0f);
    CraftParticles::Emit(CraftFx::Sparks, Color(1.0f, 0.957f, 0.784f), at + Up * 0.2f, 18);
    CraftParticles::Emit(CraftFx::Smoke, Color(0.18f, 0.18f, 0.2f), at + Up * 0.3f, 8);

    constexpr float Near = 20.0f;
    const float distance = _view.Camera ? glm::distance(_view.Focus, at) : 0.0f;
    if (distance < Near && !covered)
        CraftSounds::At("lightning.strike", at, 1.0f - 0.5f * distance / Near, {0.95f, 1.05f});
    QueueThunder(distance, covered);
}

void Lightning::Draw(const Vec3& at)
{
    constexpr int Sticks = 9;
    MeshData& mesh = _bolt.Refill();
    const Vec3 top = at + Anywhere(3.0f) + Up * 34.0f;
    Vec3 last = top;
    for (int i = 1; i <= Sticks; ++i)
    {
        const float share = static_cast<float>(i) / Sticks;
        Vec3 next = Lerp(top, at, share);
        // The path wanders less toward the ground, by up to about 1.2 on each axis at the first
        // joint and 0.49 at the eighth. The last joint is left alone so that the bolt ends exactly
        // at the struck point.
        if (i < Sticks)
            next += Anywhere(1.3f * (1.0f - 0.7f * share));
        AddStick(mesh, last, next, 0.07f);
        if (i == 3 || i == 5)
            AddStick(mesh, next, next + Anywhere(3.5f) - Up * Random::Shared().Range(2.5f, 5.0f), 0.04f);
        last = next;
    }
}

void Lightning::QueueThunder(float distance, bool covered)
{
    constexpr size_t Most = 4;
    constexpr float SpeedOfSound = 343.0f;
    const float far = std::min(distance / 60.0f, 1.0f);
    if (_thunders.size() == Most)
        _thunders.erase(std::ranges::min_element(_thunders, {}, &Thunder::At));
    // At 60 metres in the open, thunder comes 0.06 + 60 / 343, or about 0.235 seconds later, at
    // volume 0.45 and pitch 0.86. Farther away only the delay still grows.
    _thunders.push_back({_view.Now + 0.06 + distance / SpeedOfSound, (1.0f - 0.55f * far) * (covered ? 0.4f : 1.0f),
                         (1.04f - 0.18f * far) * (covered ? 0.9f : 1.0f)});
}

void Lightning::Roll()
{
    constexpr float Loud = 0.8f;    // Music makes room for it.
    // The test also plays what is due, and returning true removes it, so a thunder sounds once.
    std::erase_if(_thunders, [&](const Thunder& thunder)
    {
        if (_view.Now < thunder.At)
            return false;
        if (thunder.Volume > Loud)
            AudioDirector::Stinger("thunder", thunder.Volume);
        else
            AudioDirector::Play("thunder", thunder.Volume, thunder.Pitch);
        return true;
    });
}

void Lightning::Update()
{
    constexpr float BoltSeconds = 0.26f, LightSeconds = 0.38f, FlashSeconds = 0.5f;
    if (_view.Storm > 0.0f && AudioDirector::Instance())
        SoundBank::Clip("thunder");    // Made before it is needed.
    Roll();
    const auto age = static_cast<float>(_view.Now - _struckAt);
    // For 0.04 seconds the bolt vanishes and its light dims, then both return. A calm view is
    // spared this.
    const bool flickers = !_view.Calm && age >= 0.07f && age < 0.11f;
    const float left = 1.0f - Clamp01(age / LightSeconds), sky = 1.0f - Clamp01(age / FlashSeconds);
    _bolt.Show(age < BoltSeconds && !flickers);
    // Squaring makes the light drop fast and then linger: at 0.19 seconds half the time is left,
    // but only a quarter of the light, 1.75 of 7.
    _light.Intensity = _peak > 0.0f ? (_view.Calm ? 2.0f : 7.0f) * left * left * (flickers ? 0.2f : 1.0f) : 0.0f;
    _view.Flash = sky * sky * _peak * (flickers ? 0.3f : 1.0f);
}

}
