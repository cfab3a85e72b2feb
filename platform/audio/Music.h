#pragma once

#include <array>
#include <optional>
#include <vector>

#include "platform/audio/Synth.h"

namespace Zuvo::Platform
{

/// A song has four recordings of the same length, which play in step and are faded by what happens in the game.
enum class MusicLayer
{
    Calm,
    Tense,    ///< Danger is near.
    Chase,
    Raid
};

struct Instrument
{
    Platform::Wave Wave = Platform::Wave::Triangle;
    float Decay = 0.0f;         ///< Above 0 it is plucked and dies away in this time; else it sings on for the note's length.
    float Attack = 0.02f;       ///< Seconds; for sung notes.
    float Release = 0.1f;
    float Gain = 0.3f;
    float Cutoff = 3000.0f;     ///< Hz of a low-pass on every note; from 8000 on there is none.
    float Detune = 0.0f;        ///< Ratio between two voices, which also brings a slight vibrato.
    float Partial2 = 0.0f;      ///< Share of a plucked note's second partial.
    float Echo = 0.0f;
    int Voices = 0;             ///< From 2 on a choir sings each note.
    float Formant = 0.0f;       ///< Hz of the choir's vowel.
    float Bell = 0.0f;          ///< Share of a plucked note's metallic overtones.
    float Vibrato = 0.0f;
};

/// Semitones of the seven degrees above the root.
using MusicScale = std::array<int, 7>;

/// All that there is to know of one piece of music.
struct Song
{
    float Bpm = 90.0f;
    int BeatsPerBar = 4;
    int Bars = 8;
    int Root = 60;                        ///< MIDI note of degree 0.
    bool Minor = false;                   ///< For songs without a Scale.
    int Seed = 1;                         ///< Chooses the melody and what else is left to chance.
    std::vector<int> Progression{0, 5, 3, 4};    ///< Degree of the chord of each bar, over and over.
    std::optional<Instrument> Bass;       ///< A part without an instrument rests.
    std::optional<Instrument> Pad;
    std::optional<Instrument> Lead;
    bool DrivingBass = false;             ///< On every half beat.
    bool Stabs = false;                   ///< Short chords after the first beat, in place of one long one.
    bool Arpeggio = false;                ///< Chords note by note.
    float Density = 0.5f;                 ///< Chance of a melody note on each step.
    int LeadHold = 2;                     ///< Steps of the longest melody note.
    int LeadOctave = 1;
    int Drums = 0;                        ///< 1 soft hat, 2 kit, 3 toms, 4 low drums with embers, 5 bones.
    float Swing = 0.0f;                   ///< Delay of every second step, in steps.
    std::optional<MusicScale> Scale;
    float Drone = 0.0f;
    int Tense = 0;                        ///< 0 pulsing bass, 1 heartbeat, 2 ticking, 3 tolling bell, 4 tiptoe.
    int Chase = 0;                        ///< 0 dissonant stabs, 1 alarm, 2 scramble, 3 cartoon chase.
    int Raid = 0;                         ///< 1 a march with fife and fanfare, else a plain one.
};

/// Renders songs, on a worker: a layer takes about a tenth of a second, more on phones.
namespace Music
{

inline constexpr MusicScale Major{0, 2, 4, 5, 7, 9, 11};
inline constexpr MusicScale MinorScale{0, 2, 3, 5, 7, 8, 10};

/// A loop without a seam, just as long as the song's other layers.
Sound Render(const Song& song, MusicLayer layer);

/// MIDI note of a degree, which may lie below 0 or above 6.
int PitchOf(const Song& song, int degree, int octave);

}

}
