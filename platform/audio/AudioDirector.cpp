/*
 * Turns the scene's name and a few levels between 0 and 1 into what is heard. Each Update asks
 * SceneSource for the scene, moves the levels towards their targets and derives from them the
 * volumes of music, ambience, dread and silence. Music runs on two decks: the calm layer starts a
 * tune, and the others join in step once the mix calls for them. Single effects don't wait for
 * Update; the static calls reach their sources through `_instance`, which Created sets and
 * Destroyed clears. Music, ambience and loops whose clip isn't there yet ask again on a later
 * Update.
 */
#include "platform/audio/AudioDirector.h"

#include <algorithm>
#include <map>

#include <fmt/format.h>

#include "base/Random.h"
#include "engine/audio/AudioOutput.h"
#include "engine/world/World.h"
#include "platform/audio/MusicStyles.h"
#include "platform/audio/bank/SoundBank.h"
#include "platform/core/DeviceSettings.h"
#include "platform/core/Log.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Platform
{

namespace
{

constexpr float MusicFadeSeconds = 2.5f;
constexpr float AmbienceFadeSeconds = 2.0f;
// At or below this a loop is stopped, and a layer that has no clip doesn't ask for one.
constexpr float Audible = 0.001f;
constexpr double StartAhead = 0.08;    ///< Seconds to plan a start by: more than the sound device takes at a time.

constexpr float WorldMinDistance = 2.0f, WorldMaxDistance = 36.0f;
constexpr float EmitterMinDistance = 3.0f, EmitterMaxDistance = 48.0f;

constexpr double StepPause = 0.09;     ///< Between the player's own footsteps: two at once sound like a stumble.

// What a raid adds, and what it takes from the other layers.
constexpr float RaidLevel = 0.8f, RaidCalmStep = 0.2f, RaidTenseStep = 0.4f;
constexpr float RaidUnderChase = 0.6f;    ///< Share of it that gives way to a chase.

/// Filled while the program loads, in no fixed order.
std::map<std::string, AudioDirector::Sounds, std::less<>>& SceneSounds()
{
    // A local static is made on first use, so a scene that registers before this file's own
    // globals are set up still finds a map.
    static std::map<std::string, AudioDirector::Sounds, std::less<>> sounds;
    return sounds;
}

/// Clips are called after the id they were made from.
bool Holds(const AudioSource& source, const std::string& id)
{
    return source.Clip && source.Clip->Name.ends_with(id);
}

}

AudioDirector* AudioDirector::Ensure(Object& host, const DeviceSettings& settings)
{
    // Created fills `_instance`, not this method. A further call finds it set and adds nothing,
    // whatever host it is given.
    if (!_instance && !Build::Headless())
        host.Add<AudioDirector>(settings);
    return _instance;
}

void AudioDirector::Created()
{
    _instance = this;
    // Names run from MusicA0 to MusicB3. All of them loop and start silent; MixLayers brings them
    // up.
    for (size_t deck = 0; deck < _decks.size(); ++deck)
        for (size_t layer = 0; layer < LayerCount; ++layer)
            _decks[deck].Layers[layer] = &Flat(fmt::format("Music{}{}", "AB"[deck], layer), true, 0.0f);
    _ambience = {&Flat("AmbienceA", true, 0.0f), &Flat("AmbienceB", true, 0.0f)};
    _dread = &Flat("Dread", true, 0.0f);
    _silence = &Flat("Silence", true, 0.0f);
    _flat = &Flat("Effects", false, 1.0f);
    _flatPitched = &Flat("EffectsPitched", false, 1.0f);
    for (size_t i = 0; i < _world.size(); ++i)
    {
        AudioSource& source = Flat(fmt::format("World{}", i), false, 1.0f);
        source.Positioned = true;
        source.MinDistance = WorldMinDistance;
        source.MaxDistance = WorldMaxDistance;
        _world[i].Source = &source;
    }
}

AudioSource& AudioDirector::Flat(std::string name, bool loops, float volume)
{
    AudioSource& source = Owner().AddChild(std::move(name)).Add<AudioSource>();
    source.Loops = loops;
    source.Volume = volume;
    return source;
}

void AudioDirector::Destroyed()
{
    // A director that isn't the current one must not clear the pointer to the one that is.
    if (_instance == this)
        _instance = nullptr;
}

AudioDirector::Sounds AudioDirector::SoundsFor(std::string_view scene)
{
    const auto own = SceneSounds().find(scene);
    return own == SceneSounds().end() ? HomeSounds() : own->second;
}

void AudioDirector::SetSounds(std::string scene, Sounds sounds)
{
    SceneSounds().insert_or_assign(std::move(scene), std::move(sounds));
}

void AudioDirector::SetPlace(std::string song, std::string ambience)
{
    _placeSong = std::move(song);
    _placeAmbience = std::move(ambience);
}

void AudioDirector::EnterScene(const std::string& scene)
{
    // Levels and place belong to the scene that set them, so they drop at once. What already plays
    // isn't stopped here: the rest of Update fades it over to the new sounds.
    _scene = scene;
    _sceneSounds = SoundsFor(scene);
    SetPlace({}, {});
    for (Follower* level : {&_tension, &_danger, &_raid, &_hush})
        level->Reset();
    _dreadScale = 1.0f;
}

void AudioDirector::Update()
{
    const float dt = Clock::Delta();
    // Without a source the scene is home. `_scene` starts empty, so even home is entered properly
    // on the first Update.
    const SceneNow now = SceneSource ? SceneSource() : SceneNow();
    if (now.Name != _scene)
        EnterScene(now.Name);
    // Repeated on each Update while results show, so targets that a game goes on setting have no
    // effect. Hush is left as it is.
    if (now.Results)
        _tension.Target = _danger.Target = _raid.Target = 0.0f;

    // At half a unit a second, the 0.6 of a stinger is gone after 1.2 seconds.
    _duck = MoveTowards(_duck, 0.0f, 0.5f * dt);
    for (Follower* level : {&_tension, &_danger, &_raid, &_hush})
        level->Step(dt);

    // A full hush takes all of the music, but leaves a tenth of the ambience and three tenths of
    // the dread, while the silence loop comes up in their place.
    const float sfx = Sfx(), hush = _hush.Value;
    const float music = _settings.MusicVolume * 0.55f * (now.Results ? 0.5f : 1.0f);
    PlayMusic(_placeSong.empty() ? _sceneSounds.Song : _placeSong, music * (1.0f - _duck) * (1.0f - hush), dt);
    PlayAmbience(_placeAmbience.empty() ? _sceneSounds.Ambience : _placeAmbience, sfx * 0.7f * (1.0f - 0.9f * hush), dt);
    // The larger one counts, not the sum: tension 0.5 and danger 1 give 0.7 before the scale.
    const float dread = _dreadScale * std::max(_tension.Value, 0.7f * _danger.Value);
    PlayLoop(*_dread, "amb.dread", sfx * 0.55f * dread * (1.0f - 0.7f * hush), 1.5f, dt);
    PlayLoop(*_silence, "amb.silence", sfx * 0.6f * hush, 1.0f, dt);
}

// Music

AudioDirector::LayerMix AudioDirector::Mixes(float tension, float danger, float raid)
{
    // Tense comes in between 0.18 and 0.55, chase between 0.55 and 0.92 of danger. Tension counts
    // only three quarters and has no part in the chase: tension 1 alone gives 0.65 calm, 1 tense
    // and no chase. Danger 1 gives 0.35, 0.65 and 1; a full raid on top changes that to 0.27,
    // 0.546, 1 and 0.32.
    const float tenseness = SmoothStep(0.0f, 1.0f, (std::max(0.75f * tension, danger) - 0.18f) / 0.37f);
    const float chase = SmoothStep(0.0f, 1.0f, (danger - 0.55f) / 0.37f);
    const float march = raid * (1.0f - RaidUnderChase * chase);
    return {1.0f - 0.35f * tenseness - 0.3f * chase - RaidCalmStep * march,
            tenseness * (1.0f - 0.35f * chase) * (1.0f - RaidTenseStep * march), chase, RaidLevel * march};
}

void AudioDirector::PlayMusic(const std::string& song, float level, float dt)
{
    // The wanted song is prepared on the second deck, and the decks change places once it has
    // started. Until its clip is there, the current song already fades out. If the wanted song is
    // the one still fading, the swap happens at once and it rises from where it was.
    if (_decks[0].Song != song)
    {
        Deck& next = _decks[1];
        if (next.Song != song)
        {
            // There are only two decks, so a third song ends the one that was still fading.
            Stop(next);
            next.Song = song;
        }
        if (StartTune(next))
            std::swap(_decks[0], _decks[1]);
    }
    auto& [current, other] = _decks;
    const bool wanted = current.Song == song && current.Started();
    current.Fade = MoveTowards(current.Fade, wanted ? 1.0f : 0.0f, dt / MusicFadeSeconds);
    other.Fade = MoveTowards(other.Fade, 0.0f, dt / MusicFadeSeconds);

    const LayerMix mix = Mixes(_tension.Value, _danger.Value, _raid.Value);
    for (Deck& deck : _decks)
        MixLayers(deck, deck.Fade * level, mix, dt);
    // The song test spares a deck that still waits for its clip. Its fade is 0 too, and stopping
    // it would drop the request on each Update.
    if (other.Fade <= 0.0f && other.Song != song)
        Stop(other);
}

bool AudioDirector::StartTune(Deck& deck) const
{
    if (deck.Started())
        return true;
    const SoundClipPtr clip = SoundBank::Clip(deck.Song);
    if (!clip)
        return false;
    const AudioOutput* const output = AudioOutput::Current();
    // This moment is kept because later layers are lined up with it. Without a sound device it is
    // 0.08, which still counts as started.
    deck.StartedAt = (output ? output->Clock() : 0.0) + StartAhead;
    AudioSource& calm = *deck.Layers[0];
    calm.Clip = clip;
    calm.Volume = 0.0f;
    calm.PlayScheduled(deck.StartedAt);

    // The others are made meanwhile.
    SoundBank::Clip(SoundBank::LayerOf(deck.Song, MusicLayer::Tense));
    SoundBank::Clip(SoundBank::LayerOf(deck.Song, MusicLayer::Chase));
    // Asked for ahead only when a raid is on its way. Otherwise Join asks for it when its gain
    // first becomes audible.
    if (_raid.Target > 0.0f)
        SoundBank::Clip(SoundBank::LayerOf(deck.Song, MusicLayer::Raid));
    return true;
}

void AudioDirector::MixLayers(Deck& deck, float level, const LayerMix& mix, float dt)
{
    if (!deck.Started())
        return;
    // The calm layer takes its gain at once, so the dip for a stinger is heard on the next Update;
    // the other layers move at a limited pace.
    deck.Layers[0]->Volume = level * mix[0];
    for (size_t i = 1; i < LayerCount; ++i)
    {
        AudioSource& layer = *deck.Layers[i];
        const float wanted = level * mix[i];
        if (wanted > Audible && !layer.Clip)
            Join(deck, i);
        // Up by 1.2 a second, down by 0.5: from 0 to 0.6 takes half a second, the way back 1.2
        // seconds. A layer without a clip is kept at 0.
        layer.Volume = MoveTowards(layer.Volume, layer.Clip ? wanted : 0.0f, (wanted > layer.Volume ? 1.2f : 0.5f) * dt);
    }
}

void AudioDirector::Join(Deck& deck, size_t layer)
{
    const std::string id = SoundBank::LayerOf(deck.Song, static_cast<MusicLayer>(layer));
    const SoundClipPtr clip = SoundBank::Clip(id), &calm = deck.Layers[0]->Clip;
    if (!clip || !calm)
        return;
    // Each layer loops on its own, so one of another length would slip further out of step with
    // every round.
    if (clip->Samples.size() != calm->Samples.size())
    {
        Log::Warn(fmt::format("[audio] {} is {} samples, its tune {}: not layered", id, clip->Samples.size(),
                              calm->Samples.size()));
        return;
    }
    // As if it had begun with the calm layer: what comes late joins in where it would be by now, to a fraction of a sample.
    deck.Layers[layer]->Clip = clip;
    deck.Layers[layer]->Volume = 0.0f;
    deck.Layers[layer]->PlayScheduled(deck.StartedAt);
}

void AudioDirector::Stop(Deck& deck)
{
    if (deck.Song.empty())
        return;
    for (size_t i = 0; i < LayerCount; ++i)
    {
        deck.Layers[i]->Stop();
        deck.Layers[i]->Clip = nullptr;
        deck.Layers[i]->Volume = 0.0f;
        // This needs the song's name, which is why it is cleared only after the loop. Layers that
        // never joined are released too, since StartTune may have asked for them.
        SoundBank::Release(SoundBank::LayerOf(deck.Song, static_cast<MusicLayer>(i)));
    }
    deck.Song.clear();
    deck.Fade = 0.0f;
    deck.StartedAt = -1.0;
}

// Ambience and loops

void AudioDirector::PlayAmbience(const std::string& id, float volume, float dt)
{
    if (!Holds(*_ambience[0], id))
    {
        // What still fades out keeps its clip, or one would hear a click: it is turned round, or the new one waits until it is quiet.
        AudioSource& other = *_ambience[1];
        const bool isBack = other.IsPlaying() && Holds(other, id);
        // A clip is asked for only when the second source is quiet. Until then the old pair goes
        // on fading and a later Update tries again.
        const SoundClipPtr clip = isBack || other.IsPlaying() ? nullptr : SoundBank::Clip(id);
        if (isBack || clip)
            std::swap(_ambience[0], _ambience[1]);
        if (clip)
        {
            _ambience[0]->Clip = clip;
            _ambience[0]->Volume = 0.0f;
            _ambience[0]->Play();
        }
    }
    const float step = dt / AmbienceFadeSeconds;
    for (AudioSource* source : _ambience)
    {
        const bool wanted = source == _ambience[0] && Holds(*source, id);
        // The step grows with the volume, so a fade in takes two seconds whether it ends at 0.7 or
        // at 0.3. The floor of 0.2 keeps it moving when the wanted volume is 0; without it the
        // step would be 0 as well and the source would stay as loud as it was.
        source->Volume = MoveTowards(source->Volume, wanted ? volume : 0.0f, wanted ? step * std::max(volume, 0.2f) : step);
        // Stopping is what frees the source: one that still plays makes the next ambience wait.
        if (!wanted && source->Volume == 0.0f && source->IsPlaying())
            source->Stop();
    }
}

void AudioDirector::PlayLoop(AudioSource& source, const std::string& id, float volume, float seconds, float dt)
{
    // The clip is fetched when the loop is first to be heard and then kept, so later starts don't
    // wait. `seconds` is the time for the whole way from 0 to 1, so shorter ways take less.
    if (volume > Audible && !source.Clip)
    {
        source.Clip = SoundBank::Clip(id);
        if (!source.Clip)
            return;
    }
    source.Volume = MoveTowards(source.Volume, volume, dt / seconds);
    if (source.Volume <= Audible && source.IsPlaying())
        source.Stop();
    else if (source.Volume > Audible && source.Clip && !source.IsPlaying())
        source.Play();
}

// Effects

float AudioDirector::Sfx() const
{
    return _settings.SfxVolume;
}

void AudioDirector::Play(const std::string& id, float volume, float pitch)
{
    if (!_instance)
        return;
    // Pitch applies to all that a source plays, so plain sounds have a source whose pitch never changes.
    AudioSource& source = std::abs(1.0f - pitch) < 1e-6f ? *_instance->_flat : *_instance->_flatPitched;
    source.Pitch = pitch;
    source.PlayOneShot(SoundBank::ClipNow(id), _instance->Sfx() * volume);
}

void AudioDirector::Hit(const std::string& id, const Vec3& position, float volume, float pitch)
{
    const SoundClipPtr clip = _instance ? SoundBank::ClipNow(id) : nullptr;
    if (!clip)
        return;
    // A clip of one second at pitch 2 keeps its source for half a second. The floor keeps a pitch
    // of 0 from dividing by zero.
    AudioSource& source = _instance->WorldSource(clip->Seconds() / std::max(pitch, 0.05f));
    source.Owner().SetPosition(position);
    source.Pitch = pitch;
    source.PlayOneShot(clip, _instance->Sfx() * volume);
}

AudioSource& AudioDirector::WorldSource(double seconds)
{
    const double now = Clock::Time();
    // Takes the next source in turn if it is free, else the first free one after it. When all are
    // busy, the search ends at the one that is done soonest; its old sound then moves and changes
    // pitch along with the new one. With ends at 5, 3 and 4 seconds, that is the second.
    size_t chosen = _nextWorld;
    for (size_t i = 0; i < _world.size() && _world[chosen].BusyUntil > now; ++i)
        if (const size_t at = (_nextWorld + i) % _world.size(); _world[at].BusyUntil < _world[chosen].BusyUntil)
            chosen = at;
    _nextWorld = (chosen + 1) % _world.size();
    _world[chosen].BusyUntil = now + seconds;
    return *_world[chosen].Source;
}

void AudioDirector::Stinger(const std::string& id, float volume)
{
    // The larger value, not the sum: a second stinger soon after the first sets the dip back to
    // 0.6 and takes no more than that.
    if (_instance)
        _instance->_duck = std::max(_instance->_duck, 0.6f);
    Play(id, volume);
}

void AudioDirector::Footstep(const Vec3& position, bool local, bool heavy)
{
    if (!_instance)
        return;
    const std::optional<std::string> surface = StepSurface ? StepSurface(position) : std::nullopt;
    const std::string id = surface.value_or(heavy ? "step.heavy" : "step");
    if (id.empty())
        return;
    // Steps of others are placed in the world and may fall together; the pause below holds only
    // for the player's own, which are played flat. `_lastStep` starts at −1, so a first step at
    // time 0 passes.
    if (!local)
        return Hit(id, position, heavy ? 0.55f : 0.3f, Random::Shared().Range(0.9f, 1.1f));
    const double now = Clock::Time();
    if (now - _instance->_lastStep < StepPause)
        return;
    _instance->_lastStep = now;
    Play(id, heavy ? 0.5f : 0.35f, Random::Shared().Range(0.92f, 1.08f));
}

float AudioDirector::EffectsVolume()
{
    return _instance ? _instance->Sfx() : 0.0f;
}

AudioSource* AudioDirector::Attach(const std::string& id, Object& parent)
{
    const SoundClipPtr clip = _instance ? SoundBank::ClipNow(id) : nullptr;
    if (!clip)
        return nullptr;
    // The source hangs on the parent, not on the director, so the pointer is good only as long as
    // that child exists.
    AudioSource& source = parent.AddChild("Loop " + id).Add<AudioSource>();
    source.Clip = clip;
    source.Loops = true;
    source.Volume = 0.0f;
    source.Positioned = true;
    source.MinDistance = EmitterMinDistance;
    source.MaxDistance = EmitterMaxDistance;
    return &source;
}

std::vector<std::string> AudioDirector::AllSounds()
{
    std::vector<std::string> all;
    for (const auto* ids : {&SoundBank::Effects(), &SoundBank::Ambiences(), &SoundBank::Songs()})
        all.insert(all.end(), ids->begin(), ids->end());
    for (const std::string_view style : MusicStyles::Names())
        all.push_back(fmt::format("song.{}.1", style));
    for (const char* style : {"facility", "manor", "caves"})
        for (const char* layer : {"tense", "chase"})
            all.push_back(fmt::format("song.{}.1.{}", style, layer));
    // The empty suffix stands for the calm tune itself, so 16 places give 64 ids.
    for (const int place : {100, 0, 1, 2, 3, 4, 5, 6, 7, 8, 208, 9, 10, 11, 12, 101})
        for (const char* layer : {"", ".tense", ".chase", ".raid"})
            all.push_back(fmt::format("song.quillnap.{}{}", MusicStyles::QuillnapSeed + place, layer));
    all.push_back("song.facility.1.raid");
    return all;
}

}
