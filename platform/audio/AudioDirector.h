#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Math.h"
#include "engine/audio/AudioSource.h"

namespace Zuvo::Platform
{

struct DeviceSettings;

/// Plays everything that a client hears but voices: the music and ambience of the scene, and effects by their ids
/// (SoundBank.h). Games only say how things stand: how tense it is, how dangerous, where the player is.
///
/// A song plays in four layers, in step to the sample, whose mix follows the game. Processes without sound have no director:
/// the static operations do nothing there.
class AudioDirector final : public Component
{
public:
    explicit AudioDirector(const DeviceSettings& settings) : _settings(settings) {}

    /// Makes the only one, on an object that stays; none for a process that nobody hears.
    static AudioDirector* Ensure(Object& host, const DeviceSettings& settings);
    static AudioDirector* Instance() { return _instance; }

    struct SceneNow
    {
        std::string Name = "home";    ///< A game's id, or home.
        bool Results = false;         ///< The game is over: music steps back.
    };
    std::function<SceneNow()> SceneSource;
    const std::string& Scene() const { return _scene; }

    // How things stand, 0..1. All fall to 0 with a new scene.
    void SetTension(float t) { _tension.Target = Clamp01(t); }
    void SetDanger(float d) { _danger.Target = Clamp01(d); }
    /// Silences the rest of the world.
    void SetHush(float h) { _hush.Target = Clamp01(h); }
    void SetRaid(float r) { _raid.Target = Clamp01(r); }
    /// How much is heard of the dread that comes with tension; 1 in a new scene.
    void SetDread(float scale) { _dreadScale = Clamp01(scale); }
    /// Music and ambience for this place, until the scene changes. Empty ones are the scene's own.
    void SetPlace(std::string song, std::string ambience);
    float Hush() const { return _hush.Value; }

    // Effects
    static void Play(const std::string& id, float volume = 1.0f, float pitch = 1.0f);
    static void Hit(const std::string& id, const Vec3& position, float volume = 1.0f, float pitch = 1.0f);
    static void Ui(const std::string& id) { Play(id, 0.8f); }
    /// Music makes room for it.
    static void Stinger(const std::string& id, float volume = 1.0f);
    static void Footstep(const Vec3& position, bool local, bool heavy);
    /// What a step sounds like there: an id, "" for no sound, none for the usual one. Whoever sets it takes it back.
    inline static std::function<std::optional<std::string>(const Vec3&)> StepSurface;
    /// For sources that games hold themselves; 0 without a director.
    static float EffectsVolume();
    /// A looping source on a new child, silent until it gets a volume and is played. None without a director.
    static AudioSource* Attach(const std::string& id, Object& parent);

    struct Sounds
    {
        std::string Song, Ambience;
    };
    /// A scene's own; home's for all others.
    static Sounds SoundsFor(std::string_view scene);
    static void SetSounds(std::string scene, Sounds sounds);
    static Sounds HomeSounds() { return {"song.home", "amb.camp"}; }
    /// Gain of the layers calm, tense, chase and raid.
    using LayerMix = std::array<float, 4>;
    static LayerMix Mixes(float tension, float danger, float raid);
    /// Every id there is, with a song of each music style, for tools that listen to them all.
    static std::vector<std::string> AllSounds();

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    static constexpr size_t LayerCount = 4;

    /// A level that follows its target at a steady pace.
    struct Follower
    {
        float Rise, Fall;    ///< A second.
        float Value = 0.0f, Target = 0.0f;

        void Step(float dt) { Value = MoveTowards(Value, Target, (Target > Value ? Rise : Fall) * dt); }
        void Reset() { Value = Target = 0.0f; }
    };

    /// One song. Two decks take turns, so that one can fade out while the other comes.
    struct Deck
    {
        std::string Song;
        std::array<AudioSource*, LayerCount> Layers{};
        double StartedAt = -1.0;    ///< By the clock of the sound device.
        float Fade = 0.0f;

        bool Started() const { return StartedAt >= 0.0; }
    };

    float Sfx() const;
    AudioSource& Flat(std::string name, bool loops, float volume);
    void EnterScene(const std::string& scene);

    void PlayMusic(const std::string& song, float level, float dt);
    bool StartTune(Deck& deck) const;
    void MixLayers(Deck& deck, float level, const LayerMix& mix, float dt);
    void Join(Deck& deck, size_t layer);
    void Stop(Deck& deck);

    void PlayAmbience(const std::string& id, float volume, float dt);
    void PlayLoop(AudioSource& source, const std::string& id, float volume, float seconds, float dt);
    AudioSource& WorldSource(double seconds);

    inline static AudioDirector* _instance = nullptr;

    const DeviceSettings& _settings;
    std::string _scene;
    Sounds _sceneSounds;
    std::string _placeSong, _placeAmbience;

    Follower _tension{0.35f, 0.35f}, _danger{1.4f, 0.22f}, _raid{0.6f, 0.35f}, _hush{0.8f, 0.8f};
    float _dreadScale = 1.0f;
    float _duck = 0.0f;    ///< Taken off the music after a stinger.

    // All sources are children of this object and live as long.
    std::array<Deck, 2> _decks;    ///< The current one first.
    std::array<AudioSource*, 2> _ambience{};
    AudioSource* _dread = nullptr;
    AudioSource* _silence = nullptr;
    AudioSource* _flat = nullptr;
    AudioSource* _flatPitched = nullptr;

    struct WorldSlot
    {
        AudioSource* Source = nullptr;
        double BusyUntil = 0.0;
    };
    std::array<WorldSlot, 10> _world;
    size_t _nextWorld = 0;
    double _lastStep = -1.0;
};

}
