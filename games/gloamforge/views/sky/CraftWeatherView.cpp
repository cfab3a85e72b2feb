/*
 * Turns the stage's weather into falling rain or snow and the sound of rain. FollowSky runs first
 * because it eases View.Wet and View.Storm, which Fall and Sound read in the same frame; the test
 * for cover also comes before both. The particle system and the sound source are made when first
 * needed and kept from then on.
 */
#include "games/gloamforge/views/sky/CraftWeatherView.h"

#include "games/gloamforge/logic/stage/sky/CraftWeather.h"
#include "platform/audio/AudioDirector.h"
#include "platform/audio/bank/SoundBank.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

namespace
{

constexpr Color RainColor(0.72f, 0.78f, 0.88f, 0.32f), SnowColor(0.95f, 0.97f, 1.0f, 0.78f);

}

void CraftWeatherView::Update()
{
    FollowSky();
    _covered = View.Camera && IsCovered(View.World, View.Focus);
    Fall();
    Sound();
    _lightning.Update();
}

/// Weather comes within ten seconds, and takes a little longer to go.
void CraftWeatherView::FollowSky()
{
    constexpr float Comes = 10.0f, Goes = 16.0f;
    using CraftWeather::Sky;
    const ClockReading& clock = View.Look.Clock;
    const bool hasBegun = View.Playing || View.Over;
    // Before play has begun, and once the clock says the days are over, the sky is taken as clear.
    const Sky sky = hasBegun && clock.Part != DayPart::Over ? CraftWeather::SkyNow(View.Spec, clock) : Sky::Clear;
    const float wet = sky != Sky::Clear ? 1.0f : 0.0f, storm = sky == Sky::Storm ? 1.0f : 0.0f;
    // Dt over the seconds makes a full change from 0 to 1 take exactly that long. A storm counts
    // as wet too, so rain comes with it.
    View.Wet = MoveTowards(View.Wet, wet, View.Dt / (wet > View.Wet ? Comes : Goes));
    View.Storm = MoveTowards(View.Storm, storm, View.Dt / Comes);
}

bool CraftWeatherView::IsCovered(const VoxelGrid& world, const Vec3& at)
{
    constexpr int Roof = 3;
    int blocks = 0;
    // Starts one cell above the point and counts solid blocks up the column; they needn't touch.
    // Two are not yet cover, and trunks and leaves don't count, so it still rains under a tree.
    for (Cell cell = Cell::Of(at).Offset(0, 1, 0); cell.Y < world.SizeY() && blocks < Roof; ++cell.Y)
    {
        const Block block = world.Get(cell);
        blocks += Blocks::IsSolid(block) && block != Block::Log && block != Block::Leaves;
    }
    return blocks == Roof;
}

void CraftWeatherView::MakeFall()
{
    constexpr int Drops[] = {260, 520, 900};
    const App* const app = App::Instance();
    const QualityPreset quality = app ? app->Settings.Quality : QualityPreset::Medium;
    // Indexed by the value of the quality preset, so the three entries must follow its order. The
    // preset is read only here, so a later change doesn't reach a system that already exists.
    ParticleSettings fall{.Max = Drops[static_cast<int>(quality)], .Shape = ParticleShape::Box, .Box = {26.0f, 0.5f, 26.0f}};
    fall.Collides = fall.DiesOnContact = quality != QualityPreset::Low;
    if (Snows())
    {
        fall.Lifetime = 7.0f;
        fall.Size = {0.05f, 0.09f};
        fall.Drift = {{-0.5f, -2.4f, -0.5f}, {0.6f, -1.5f, 0.5f}};
    }
    else
    {
        fall.Lifetime = 1.15f;
        fall.Size = 0.022f;
        fall.Look = ParticleLook::Stretched;
        fall.StretchBySpeed = 0.045f;
        fall.StretchLength = 2.0f;
    }
    _fall = &View.Root.AddChild(Snows() ? "Snow" : "Rain").Add<ParticleSystem>(std::move(fall));
    _fall->Materials = {ZuvoMaterials::NewFade(WhiteTexture())};
}

void CraftWeatherView::Fall()
{
    // Once made, the system is kept up to date even when dry: its rate falls to zero and what is
    // still in the air can finish falling.
    if (View.Wet <= 0.0f && !_fall)
        return;
    if (!_fall)
        MakeFall();
    if (View.Camera)
    {
        const Vec3 ahead = View.Camera->Owner().ForwardAxis();
        _fall->Owner().SetPosition(View.Camera->Owner().Position() + Normalize(Vec3(ahead.x, 0.0f, ahead.z)) * 5.0f + Up * (Snows() ? 8.0f : 11.0f));
    }
    ParticleSettings& fall = _fall->Settings;
    // Dividing by the lifetime keeps about Max drops alive at full wetness: 520 drops of rain that
    // live 1.15 seconds need some 452 a second. Under cover no new ones start.
    fall.Rate = _covered ? 0.0f : View.Wet * static_cast<float>(fall.Max) / fall.Lifetime.Max;
    if (!Snows())
        fall.Drift = Vec3(View.Storm * 2.6f, -14.0f, View.Storm * 1.04f);
    // Nothing lights it: at night it must not shine.
    const Color& color = Snows() ? SnowColor : RainColor;
    // Full darkness dims the colour to 0.45, and a flash adds up to half for its moment. The alpha
    // is put back below, so the dimming doesn't thin the drops out.
    const float light = Lerp(1.0f, 0.45f, View.Look.Darkness) + 0.5f * View.Flash;
    _fall->Materials[0]->BaseColor = (color * light).WithAlpha(color.A);
}

void CraftWeatherView::Sound()
{
    constexpr float Change = 0.4f, Silent = 0.001f;    // a second
    const AudioDirector* const director = AudioDirector::Instance();
    // Plain rain aims at half the effects volume and a storm at 0.65. Cover cuts that to 0.3 of
    // it, and a full hush to 0.15. Snow is silent.
    const float target = !director || Snows() ? 0.0f
                                              : AudioDirector::EffectsVolume() * (_covered ? 0.3f : 1.0f) * View.Wet * (0.5f + 0.15f * View.Storm) *
                                                    (1.0f - 0.85f * director->Hush());
    if (target <= Silent && _volume <= Silent)
        return;
    if (!_rain)
    {
        const SoundClipPtr clip = SoundBank::Clip("amb.rain");
        // Without a clip it tries again next frame. The volume hasn't moved yet, so the fade still
        // starts from where it was.
        if (!clip)
            return;
        _rain = View.Root.AddChild("Rain sound").Add<AudioSource>();
        _rain->Clip = clip;
        _rain->Loops = true;
    }
    _volume = MoveTowards(_volume, target, Change * View.Dt);
    _rain->Volume = _volume;
    // Stops only when the fade has run out, not when the target drops, so the rain never breaks
    // off abruptly.
    if (_volume <= Silent)
        _rain->Stop();
    else if (!_rain->IsPlaying())
        _rain->Play();
}

}
