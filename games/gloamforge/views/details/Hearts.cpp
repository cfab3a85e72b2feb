/*
 * Makes hearts throb with light, and in the Far Isles beat aloud with halos. There BeatForElder
 * sets tempo, sound and _phase first, and Throb then lights the nearest heart by that phase.
 * Elsewhere Throb runs on a fixed beat of 1.6 seconds and adds a creak now and then. The closer an
 * elder is to a player who still stands, the faster the beat.
 */
#include "games/gloamforge/views/details/Hearts.h"

#include "games/gloamforge/controls/CraftLocalControls.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "platform/scenery/Halo.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

constexpr float DeepBeatSeconds = 1.6f, RestTempo = 48.0f;
constexpr Color HaloColor(1.0f, 0.204f, 0.282f);

/// A stroke that fades at that rate, and a softer one after it.
float Strokes(float t, float second, float softer, float rate)
{
    // With Pulse's numbers this is 1 at the start, falls to 0.28 by 0.18, jumps to 0.93 with the
    // second stroke and is near 0.1 at 0.5.
    return Clamp01(std::exp(-rate * t) + (t > second ? softer * std::exp(-rate * (t - second)) : 0.0f));
}

}

Hearts::Hearts(IslandView& view)
    : IslandDetail(view),
      _isles(view.IsIn(Realm::FarIsles)),
      _light(view.Root.AddChild("HeartLight").Add<Light>()),
      _beat(view.Root, "heart.beat", {.Reach = 24.0f, .Full = 3.0f})
{
    _light.Tint = _isles ? Color(1.0f, 0.18f, 0.267f) : Color(1.0f, 0.541f, 0.165f);
    _light.Range = 4.5f;
    _light.Intensity = 0.0f;
}

float Hearts::Pulse(float phase)
{
    return Strokes(phase, 0.18f, 0.65f, 7.0f);
}

float Hearts::TempoAt(float distance)
{
    // From 30 away or farther it is 48 beats a minute, at 10 it is 88, and at 0 it reaches 108.
    return std::clamp(RestTempo + 2.0f * (30.0f - distance), RestTempo, 108.0f);
}

void Hearts::Happens(const StageEventNet& event)
{
    if (event.Kind == CraftEventKind::HeartBroken)
        CraftSounds::At("heart.break", event.At, 1.0f);
}

void Hearts::Update()
{
    const std::vector<Cell>& hearts = View.Cells.Of(Block::Heart);
    // With the last heart gone, this still runs until the light is dark and the halos are removed.
    if (hearts.empty() && !_halos && _light.Intensity == 0.0f)
        return;
    const bool awake = (View.HeartsAwake || View.AllAwake) && !View.Over && !hearts.empty();
    if (_isles)
        BeatForElder(awake);
    Throb(awake ? NearestOf(hearts, View.Focus, 45.0f) : std::nullopt);
}

void Hearts::Throb(const std::optional<Cell>& heart)
{
    // Dark unless a heart is found below, so the light does not linger at its last place.
    _light.Intensity = 0.0f;
    if (!heart)
        return;
    const Vec3 at = heart->Center();
    const auto beat = static_cast<float>(std::fmod(View.Now, DeepBeatSeconds));
    _light.Owner().SetLocalPosition(at);
    _light.Intensity = View.Calm ? 0.9f : 0.3f + 1.5f * (_isles ? Pulse(_phase) : Strokes(beat, 0.24f, 0.7f, 9.0f));
    if (!_isles && _creak.Due(View.Now, {7.0f, 14.0f}) && View.Near(at, 18.0f))
        CraftSounds::At("heart.creak", at, 0.5f, {0.92f, 1.05f});
}

void Hearts::BeatForElder(bool awake)
{
    const std::vector<Cell>& hearts = View.Cells.Of(Block::Heart);
    if (_listen.Due(View.Now, 0.25f))
    {
        _tempo = Tempo();
        const std::optional<Cell> dug = Dug();
        _isDug = dug.has_value();
        // A heart being dug takes the sound even if another is nearer.
        _beating = _isDug ? dug : NearestOf(hearts, View.Focus, 24.0f);
    }
    // What is seen keeps time with what is heard: the clip holds one beat in 1.25 s.
    constexpr float BeatsPerClipSecond = 0.8f;
    const AudioSource* const loop = _beat.Source();
    // The position in samples over the rate gives clip seconds: one second is 0.8 of a beat.
    // Without a playing clip the phase runs on by tempo, so the halos keep beating in silence.
    if (loop && loop->IsPlaying() && loop->Clip)
        _phase = static_cast<float>(loop->Position()) / static_cast<float>(loop->Clip->Rate) * BeatsPerClipSecond;
    else
        _phase += View.Dt * _tempo / 60.0f;
    _phase = Wrap(_phase, 1.0f);
    // The choice may be a quarter second old, so the block is checked again in case the heart has
    // been broken since.
    const bool isHeard = awake && _beating && View.World.Get(*_beating) == Block::Heart;
    // The clip holds 48 beats a minute at normal speed, so a tempo of 96 plays it twice as fast.
    _beat.Play(isHeard ? std::optional(_beating->Center()) : std::nullopt, View.Focus, _isDug ? 0.7f : 0.5f, _tempo / RestTempo);
    ShowHalos(awake);
}

float Hearts::Tempo() const
{
    // Stays this large with no runner, no elder or nobody standing, and TempoAt turns that into
    // the resting tempo.
    float nearest = 1e9f;
    if (View.Runner)
        for (const MobNet& mob : View.Runner->Mobs)
            for (const CraftAgent* agent : View.Runner->Agents())
                if (mob.Kind == MobKind::ElderSilent && !agent->Down)
                    nearest = std::min(nearest, glm::distance(mob.Position(), agent->Owner().Position()));
    return TempoAt(nearest);
}

/// The one that the player here is breaking.
std::optional<Cell> Hearts::Dug() const
{
    const CraftAgent* const agent = View.Runner ? View.Runner->LocalAgent() : nullptr;
    const CraftLocalControls* const hands = agent ? agent->Owner().Get<CraftLocalControls>() : nullptr;
    // Progress alone is not enough: the block in sight must be a heart, or digging any other block
    // would count.
    if (!hands || hands->DigProgress() <= 0.0f || !hands->Sight().Target || hands->Sight().Target->Block != Block::Heart)
        return std::nullopt;
    return hands->Sight().Target->Cell;
}

void Hearts::ShowHalos(bool shown)
{
    constexpr float Size = 2.6f;
    const std::vector<Cell>& hearts = View.Cells.Of(Block::Heart);
    // The halos get their spots when made, so a changed list of hearts means building them anew.
    // An emptied list leaves none.
    if (hearts != _haloed)
    {
        if (_halos)
            _halos->Owner().Destroy();
        std::vector<Vec3> spots;
        for (const Cell& heart : hearts)
            spots.push_back(heart.Center());
        _halos = spots.empty() ? nullptr : &Platform::Halo::Add(View.Root, spots, Size, HaloColor);
        _haloed = hearts;
    }
    if (!_halos)
        return;
    _halos->SetEnabled(shown);
    _halos->Materials[0]->BaseColor = HaloColor.WithAlpha(View.Calm ? 0.22f : 0.07f + 0.3f * Pulse(_phase));
}

}
