#pragma once

#include <initializer_list>
#include <vector>

#include "platform/audio/Synth.h"

/// What many recipes share: voices, instruments, textures and calls of nature. Pure functions: what is left to chance comes
/// from the seed. Times in seconds, frequencies in Hz.
namespace Zuvo::Platform::SoundBank
{

/// A frequency that stays, or glides evenly to another: 440, or {440, 880}. Any kind of number will do.
struct Pitch
{
    template <typename Number>
    constexpr Pitch(Number hz) : From(static_cast<float>(hz))
    {
    }
    template <typename A, typename B>
    constexpr Pitch(A from, B to) : From(static_cast<float>(from)), To(static_cast<float>(to))
    {
    }

    float From, To = -1.0f;
};

/// How long a note takes to rise at its start and to fall at its end.
struct Envelope
{
    double Attack = 0.0, Release = 0.0;
};

/// What a mouth does from Start to End: the two resonances that make an "a" an "a".
struct Vowel
{
    double Start, End, F1, F2;
};
using Vowels = std::vector<Vowel>;

// Voices. Of a mouth that speaks the vowels one after another, each melting into the next; with a click of the tongue if
// there is a time for it.
Sound Voice(double seconds, Pitch hz, const Vowels& vowels, int seed, double click = -1);
Sound Quack(int seed);
Sound Yip(int seed);
/// One swell from a dead throat.
Sound Groan(int seed, double seconds = 1.6, double amp = 0.6);
/// Three singers on one note; formant is the resonance of their vowel.
Sound Choir(double seconds, double hz, double amp, Envelope envelope, double formant);

struct Formants
{
    float F1, F2;
};
/// The vowels of Whisk's babble.
inline constexpr Formants WhiskVowels[] = {{900, 1450}, {580, 2150}, {360, 2600}, {600, 1080}, {400, 920}};
/// Consonants: 0 none, 1 a bright click, 2 a hiss, 3 a soft low burst. Any vowel number finds its place in WhiskVowels.
Sound WhiskSyllable(double seconds, Pitch hz, int vowel, int consonant, double breath, int seed);
/// Babbles that many syllables, with a pitch that moves from one to the other. Says when it is over.
double WhiskPhrase(Sound& into, double at, int syllables, double fromHz, double toHz, int seed, double gain);

// Instruments
void Ring(Sound& into, double hz, double at, double gain);
/// A blow on metal.
void Clank(Sound& into, double hz, double at, double gain, int seed);
Sound KotoNote(double hz, double seconds, double amp);
Sound Harp(double hz, double seconds, double amp);
Sound LuteNote(double hz, double seconds, double amp);
Sound Brass(double seconds, double hz, double amp);
/// C D E G A, one for each mushroom of the ring.
inline constexpr double MushroomPitches[] = {523.25, 587.33, 659.26, 783.99, 880};
Sound MushroomTone(double hz, double amp);
Sound Bloop(double hz, double amp);
Sound FarDrum(double hz, int seed);
Sound Klaxon(int seed);
/// The motor of a joint.
Sound Servo(double seconds, Pitch hz, int seed, double amp);
void WindChimes(Sound& into, int seed, double from, double to, int count, double amp);
void GlassChimes(Sound& into, int seed, double from, double to, int count, double amp);
/// A snare's roll, growing louder.
void RaceRoll(Sound& into, double at, double seconds, int seed, double gain);

// Textures
/// With a falling pitch, it falls.
Sound RisingWhoosh(double seconds, int seed, Pitch hz, double amp);
Sound Crackle(double seconds, int seed);
Sound Crunch(int seed);
Sound Spark(int seed);
/// The flutter of small wings.
Sound Flutter(double seconds, int seed, double amp);
Sound Breeze(double seconds, int seed, double amp, double lowHz, double highHz);
Sound Wind(double seconds, int seed, double amp, double cutoffHz);
Sound Creak(int seed);
/// Small water that runs on.
void Trickle(Sound& into, double seconds, int seed, double amp);

// What a phone's small speaker plays of a warning: between 500 Hz and 2 kHz, quiet beside the bass that others hear
/// The edge of a dull blow.
void Knock(Sound& into, double at, double gain, int seed);
/// The breath in a growl that flutters as fast.
Sound Rasp(double seconds, int seed, double amp, double flutterHz);

// Nature
Sound Crickets(double seconds, int seed, double amp);
void BellCrickets(Sound& into, double seconds, int seed, double amp);
Sound Bee(double seconds, int seed, double amp);
Sound Owl();
Sound Gull();
Sound Cuckoo();
Sound Chirp(int seed);
Sound Crow(int seed);
Sound Chicken();
Sound Woodpecker(int seed);
Sound Warbler(int seed);
void Songbird(Sound& into, double seconds, int seed, double amp);
/// A fish breaks the surface of a pond.
Sound KoiPlop(int seed);
/// A water-filled cane tips over and knocks on its stone.
Sound BambooKnock(int seed);

}
