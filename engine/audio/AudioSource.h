#pragma once

#include "engine/audio/Voice.h"
#include "engine/world/Component.h"

namespace Zuvo
{

enum class RollOff : uint8_t
{
    Logarithmic,    ///< MinDistance / distance, and no quieter beyond MaxDistance.
    Linear          ///< Full up to MinDistance, silent from MaxDistance on.
};

/// A place that sounds come from. Its settings may change while it plays, every frame if you like, without a click; they
/// count from the end of the frame on.
class AudioSource final : public Component
{
public:
    /// Set another clip while it plays, and that one goes on at the same place; set none, and the sound ends.
    SoundClipPtr Clip;
    bool Loops = false;
    float Volume = 1.0f;
    float Pitch = 1.0f;

    /// In the world: quieter with distance, and heard from its side. Otherwise the same from everywhere.
    bool Positioned = false;
    RollOff Fading = RollOff::Logarithmic;
    float MinDistance = 1.0f;
    float MaxDistance = 500.0f;
    /// Voices: muting the game does not mute people.
    bool IgnoresListenerVolume = false;

    /// Makes the sound itself while the clip plays. Set before Play; it has run for the last time when Stop or Pause return,
    /// or the source is destroyed.
    VoiceFilter Filter;

    /// From the start, or from where Pause or SetPosition left it.
    void Play();
    /// To the sample, by AudioOutput's clock. Plan ahead by more than a buffer: 0.08 s will do.
    void PlayScheduled(double at);
    /// Beside the source's own clip and any number of others. They all follow its place and pitch as they are now.
    void PlayOneShot(const SoundClipPtr& clip, float scale = 1.0f);
    void Pause();
    /// Ends its one-shots as well.
    void Stop();

    /// Its own clip plays, or is about to at its time.
    bool IsPlaying() const { return _voice && _voice->IsPlaying(); }
    /// In samples of the clip.
    int64_t Position() const;
    void SetPosition(int64_t sample);

    void LateUpdate() override;
    int LateOrder() const override { return 100; }
    void LiveChanged() override;
    void Destroyed() override;

private:
    void Begin(int64_t position, double at);
    void Apply();

    std::shared_ptr<VoiceControls> _controls = std::make_shared<VoiceControls>();
    std::shared_ptr<Voice> _voice;
    int64_t _resumeAt = 0;
};

}
