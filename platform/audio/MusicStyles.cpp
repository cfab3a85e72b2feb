/*
 * Turns the name of a style and a seed into a Song, the full recipe for one piece of music,
 * without making any sound itself. Constant tables hold scales, chord progressions, instruments
 * and, built from these, the styles. Song looks the name up, lets the style swap in another for
 * certain seeds, then draws tempo, root, progression and density from a generator started by the
 * seed, and copies the rest. The tables are filled at start-up from top to bottom, so what a style
 * uses must stand above it.
 */
#include "platform/audio/MusicStyles.h"

#include <algorithm>
#include <stdexcept>

#include "base/Math.h"

namespace Zuvo::Platform::MusicStyles
{

namespace
{

using enum Wave;
using Progressions = std::vector<std::vector<int>>;

using Music::Major;
// The entry at index 2, the third, matters beyond its sound: Song calls a scale minor when it is
// 3. Here that holds for this one, Dorian, Phrygian, HarmonicMinor and Locrian.
constexpr MusicScale Minor = Music::MinorScale;
constexpr MusicScale Dorian{0, 2, 3, 5, 7, 9, 10};
constexpr MusicScale Phrygian{0, 1, 3, 5, 7, 8, 10};
// The 11 in place of 10 lies a semitone below the next root. It makes a triad on degree 4 major:
// 7, 11 and 14.
constexpr MusicScale HarmonicMinor{0, 2, 3, 5, 7, 8, 11};
// With 6 in place of 7 there is no perfect fifth above the root, so even the home chord, 0, 3, 6,
// sounds unsettled.
constexpr MusicScale Locrian{0, 1, 3, 5, 6, 8, 10};
constexpr MusicScale Lydian{0, 2, 4, 6, 7, 9, 11};
constexpr MusicScale Mixolydian{0, 2, 4, 5, 7, 9, 10};
// Degree 3 sounds like degree 2, and 6 like 5. There must still be seven entries, for progressions
// and melodies count in sevens whatever the scale.
constexpr MusicScale Pentatonic{0, 2, 4, 4, 7, 9, 9};    ///< Five notes in the seven places that the degrees count by.

// The chord of each bar, as a degree; a seed takes one of them.
const Progressions DarkProgressions{{0, 5, 3, 4}, {0, 6, 5, 6}, {0, 3, 5, 4}, {0, 1, 0, 5},
                                    {0, 5, 6, 4}, {0, 3, 0, 6}, {0, 4, 5, 3}, {0, 6, 3, 5}};
// Eight chords fill the usual eight bars once, where a list of four goes round twice. Each list in
// these tables starts on degree 0, so a loop comes home when it begins again. Keep lengths that
// divide the style's Bars, or the last round is cut short.
const Progressions WaltzProgressions{{0, 5, 3, 4, 0, 5, 6, 4}, {0, 3, 4, 0, 5, 3, 4, 4}, {0, 4, 5, 3, 0, 1, 4, 0}};
const Progressions BrightProgressions{{0, 4, 5, 3}, {0, 3, 4, 4}, {0, 5, 3, 4}, {0, 3, 0, 4}, {0, 1, 4, 0}, {0, 3, 1, 4}};
// Each list visits degree 6, which in Mixolydian lies a whole tone below the root, at 10, and
// carries a major triad.
const Progressions FolkProgressions{{0, 6, 3, 0}, {0, 3, 6, 0}, {0, 6, 0, 3}, {0, 4, 6, 3}};
// Each list uses degree 1, since a triad there holds the raised fourth that sets Lydian apart from
// Major: 2, 6 and 9.
const Progressions LydianProgressions{{0, 1, 0, 4}, {0, 1, 5, 4}, {0, 5, 1, 0}, {0, 1, 4, 5}};
const Progressions SandProgressions{{0, 4, 0, 4}, {0, 5, 4, 0}, {0, 3, 4, 0}, {0, 5, 3, 4}};
// Degree 3 comes up in each list: its triad, 5, 9 and 12, is major thanks to Dorian's 9, where the
// plain minor scale has 8.
const Progressions DorianProgressions{{0, 3, 0, 3}, {0, 6, 3, 0}, {0, 3, 6, 4}, {0, 2, 3, 0}};
// These keep off degrees 3 and 6, which in Pentatonic have the same pitch as 2 and 5, so no chord
// change between such neighbours is lost.
const Progressions GardenProgressions{{0, 5, 2, 4}, {0, 2, 5, 4}, {0, 4, 5, 0}, {0, 5, 1, 4}};
const Progressions TempleProgressions{{0, 5, 6, 0}, {0, 6, 5, 6}, {0, 3, 6, 2}, {0, 5, 2, 6}};
const Progressions HymnProgressions{{0, 3, 4, 0}, {0, 5, 3, 4}, {0, 3, 0, 4}, {0, 2, 3, 4}};
const Progressions EmberProgressions{{0, 5, 4, 0}, {0, 3, 4, 0}, {0, 3, 5, 4}, {0, 5, 3, 4}};
// The style that takes these has 16 bars, so the eight chords go round twice.
const Progressions ForestProgressions{{0, 1, 0, 4, 0, 1, 5, 4}, {0, 5, 1, 4, 0, 5, 1, 0},
                                      {0, 1, 6, 5, 0, 1, 4, 0}, {0, 2, 1, 4, 0, 2, 5, 4}};
const Progressions GraveProgressions{{0, 3, 4, 0}, {0, 5, 3, 4}, {0, 3, 6, 0}, {0, 5, 6, 4}};
const Progressions BayouProgressions{{0, 3, 0, 6}, {0, 6, 3, 0}, {0, 3, 4, 0}, {0, 2, 3, 6}};
const Progressions BallroomProgressions{{0, 3, 4, 0, 5, 1, 4, 0}, {0, 5, 3, 4, 0, 5, 6, 4}, {0, 4, 0, 3, 5, 3, 4, 0}};
const Progressions HollowProgressions{{0, 5, 2, 6}, {0, 3, 5, 4}, {0, 5, 3, 6}};
const Progressions StoreProgressions{{0, 3, 4, 0}, {0, 5, 3, 4}, {0, 4, 5, 3}};

// The order differs from that of the fields in Instrument, and all but the wave are floats, so two
// swapped numbers still compile. A decay of 0 gives a sung note shaped by attack and release;
// above 0 the note is plucked and those two are passed as 0. EchoBell, for example, dies away in
// 0.8 seconds, with 0.3 of second partial and 0.55 of echo.
Instrument Ins(Wave wave, float gain, float attack, float release, float cutoff, float decay = 0, float detune = 0,
               float partial2 = 0, float echo = 0)
{
    // Voices, Formant, Bell and Vibrato keep their defaults of zero; Choir, Bells and Wobble set
    // them afterwards.
    return {.Wave = wave, .Decay = decay, .Attack = attack, .Release = release, .Gain = gain, .Cutoff = cutoff, .Detune = detune,
            .Partial2 = partial2, .Echo = echo};
}

// Takes the instrument by value and returns the changed copy, so a shared constant can be passed
// in without altering the other styles that use it. Fewer than 2 voices make no choir.
Instrument Choir(Instrument ins, int voices, float formant)
{
    ins.Voices = voices;
    ins.Formant = formant;
    return ins;
}

// The overtones belong to plucked notes, so the instrument passed in needs a decay above 0.
Instrument Bells(Instrument ins, float share)
{
    ins.Bell = share;
    return ins;
}

// For a vibrato of a chosen depth, apart from the slight one that Detune brings. The swamp's lead
// leaves Detune at 0, so its 0.014 is all the vibrato it has.
Instrument Wobble(Instrument ins, float depth)
{
    ins.Vibrato = depth;
    return ins;
}

// The instruments from here on are shared by several styles or named for clarity; a change to one
// is heard wherever it is used. They are copied into the tables below, so they must be defined
// before them.
const Instrument LowBass = Ins(Triangle, 0.22f, 0.02f, 0.5f, 380);
// Swells slowly: at 64 beats per minute a bar of four lasts 3.75 seconds, of which the attack
// takes 1.6. Such a pad suits long chords and not Stabs.
const Instrument ColdPad = Ins(Saw, 0.05f, 1.6f, 1.6f, 700, 0, 0.012f);
const Instrument SoftPad = Ins(Sine, 0.1f, 1.4f, 1.4f, 3000, 0, 0.006f);
const Instrument StringPad = Ins(Triangle, 0.08f, 1.2f, 1.2f, 1400, 0, 0.008f);
const Instrument Organ = Ins(Square, 0.05f, 0.4f, 0.6f, 1100, 0, 0.01f);
// Long decay and strong echo let single notes fill the gaps of a sparse melody, as in the styles
// with a Density of 0.2 or less.
const Instrument EchoBell = Ins(Sine, 0.16f, 0, 0, 3000, 0.8f, 0.004f, 0.3f, 0.55f);
const Instrument MusicBox = Ins(Sine, 0.2f, 0, 0, 3000, 0.55f, 0.007f, 0.5f, 0.4f);
const Instrument Piano = Ins(Triangle, 0.22f, 0, 0, 2400, 0.6f, 0.003f, 0.25f, 0.3f);
const Instrument Harpsichord = Ins(Square, 0.12f, 0, 0, 2600, 0.35f, 0.004f);
// Decay is left at 0, so this is a sung lead in spite of its quick attack, and it lasts as long as
// the melody holds the note.
const Instrument PulseLead = Ins(Pulse, 0.11f, 0.005f, 0.06f, 2400);

/// The character of a place's music. A seed picks one song within it; most fields are those of Song.
struct Style
{
    // Song draws a tempo between the two and rounds it to a whole number.
    float BpmLo = 0.0f, BpmHi = 0.0f;
    // MIDI notes. They set the register of the whole piece, as the parts are counted from the
    // root: 33 is a low A, 60 is middle C.
    int RootLo = 0, RootHi = 0;    ///< Both may come up.
    MusicScale Scale = Minor;
    int Beats = 4;
    // A reference, so styles share the lists instead of copying them. It must be bound to
    // something that lives as long as the program, such as the tables above. It also means that a
    // Style can't be assigned to. The type is written with its namespace because the member has
    // the same name.
    const MusicStyles::Progressions& Progressions = DarkProgressions;
    float Density = 0.25f;         ///< Songs differ from it by up to 0.06.
    int Hold = 3;
    int LeadOctave = 1;
    int Drums = 0;
    float Swing = 0.0f;
    float Drone = 0.0f;
    // Wants a pad that speaks at once: the styles that set it have pads with an attack of 0.02
    // seconds or less, since a short chord would be over before a slow one had swelled.
    bool Stabs = false;
    // Notes on every half beat follow closely, so the styles that set it use a bass with a release
    // of 0.05 seconds, which keeps the notes apart.
    bool Driving = false;
    int Tense = 0;
    int Chase = 0;
    int Raid = 0;
    // Decides how soon the loop repeats. Three beats at 120 per minute make a bar of 1.5 seconds,
    // so eight bars would last only 12 seconds; the enchanted place takes 16 and gets 24.
    int Bars = 8;
    // The enchanted place pairs it with a plucked pad, so that each note of the chord is struck
    // and fades by itself.
    bool Arp = false;
    // Gets the same seed as Song and returns null where the seed has no style of its own. The
    // result must stay valid after the call; Song reads it without copying. It stands before the
    // instruments, and initialisers that name their fields must keep to this order.
    const Style* (*Variant)(int seed) = nullptr;    ///< Some seeds have a style of their own, except for Tense, Chase and Raid.
    // Left out, the part is silent in every song of the style: the ward has no bass and the cells
    // have no pad.
    std::optional<Instrument> Bass;
    std::optional<Instrument> Pad;
    std::optional<Instrument> Lead;
};

struct Place
{
    // Compared for equality with the seed of the song, so it must be unique in the table; of two
    // equal ones the first would win.
    int Seed;
    // The type is spelled out because the member bears its name, and would otherwise change what
    // that name means inside the struct.
    Platform::MusicStyles::Style Style;
};

// They tiptoe, run and march like the style they belong to.
const Place QuillnapPlaces[] = {
    // meadow
    {QuillnapSeed + 0, {.BpmLo = 108, .BpmHi = 116, .RootLo = 60, .RootHi = 64, .Scale = Major, .Progressions = BrightProgressions,
     .Density = 0.5f, .Hold = 2, .Drums = 1, .Swing = 0.1f, .Stabs = true,
     .Bass = Ins(Triangle, 0.24f, 0, 0, 900, 0.22f), .Pad = Ins(Triangle, 0.055f, 0.01f, 0.06f, 1800, 0, 0.006f),
     .Lead = Ins(Sine, 0.16f, 0.03f, 0.08f, 3000, 0, 0.004f, 0.15f, 0.25f)}},
    // pinewoods
    {QuillnapSeed + 1, {.BpmLo = 98, .BpmHi = 106, .RootLo = 55, .RootHi = 59, .Scale = Mixolydian,
     .Progressions = FolkProgressions, .Density = 0.6f, .Hold = 1, .Drums = 1, .Swing = 0.16f,
     .Bass = Ins(Triangle, 0.26f, 0, 0, 700, 0.25f), .Pad = StringPad,
     .Lead = Ins(Triangle, 0.2f, 0, 0, 2600, 0.2f, 0.004f, 0.35f, 0.15f)}},
    // lake
    {QuillnapSeed + 2, {.BpmLo = 88, .BpmHi = 96, .RootLo = 57, .RootHi = 62, .Scale = Lydian, .Progressions = LydianProgressions,
     .Density = 0.45f, .Hold = 2, .LeadOctave = 2, .Drums = 1, .Swing = 0.08f,
     .Bass = Ins(Sine, 0.22f, 0.02f, 0.3f, 3000), .Pad = SoftPad, .Lead = Ins(Sine, 0.18f, 0, 0, 3000, 0.5f, 0.004f, 0.35f, 0.4f)}},
    // dunes
    {QuillnapSeed + 3, {.BpmLo = 100, .BpmHi = 110, .RootLo = 53, .RootHi = 57, .Scale = HarmonicMinor,
     .Progressions = SandProgressions, .Density = 0.55f, .Hold = 1, .Drums = 1, .Swing = 0.12f, .Stabs = true,
     .Bass = Ins(Triangle, 0.26f, 0, 0, 700, 0.22f), .Pad = Ins(Saw, 0.045f, 0.01f, 0.06f, 1400, 0, 0.008f),
     .Lead = Ins(Square, 0.1f, 0, 0, 1600, 0.3f, 0.004f, 0.2f, 0.25f)}},
    // snow
    {QuillnapSeed + 4, {.BpmLo = 92, .BpmHi = 100, .RootLo = 62, .RootHi = 67, .Scale = Major, .Progressions = BrightProgressions,
     .Density = 0.5f, .Hold = 1, .LeadOctave = 2, .Drums = 1, .Swing = 0.06f,
     .Bass = Ins(Sine, 0.2f, 0.01f, 0.25f, 3000), .Pad = StringPad, .Lead = Ins(Sine, 0.2f, 0, 0, 3000, 0.6f, 0.005f, 0.55f, 0.35f)}},
    // crater
    {QuillnapSeed + 5, {.BpmLo = 112, .BpmHi = 120, .RootLo = 50, .RootHi = 54, .Scale = Dorian, .Progressions = DorianProgressions,
     .Density = 0.6f, .Hold = 1, .Drums = 2, .Stabs = true, .Driving = true,
     .Bass = Ins(Saw, 0.2f, 0.005f, 0.05f, 900), .Pad = Ins(Saw, 0.045f, 0.01f, 0.06f, 1300, 0, 0.01f),
     .Lead = Ins(Square, 0.11f, 0, 0, 2200, 0.2f, 0.004f, 0, 0.2f)}},
    // garden
    {QuillnapSeed + 6, {.BpmLo = 84, .BpmHi = 92, .RootLo = 57, .RootHi = 62, .Scale = Pentatonic,
     .Progressions = GardenProgressions, .Density = 0.5f, .Hold = 1, .Drums = 1, .Swing = 0.08f,
     .Bass = Ins(Triangle, 0.19f, 0, 0, 800, 0.3f), .Pad = Ins(Triangle, 0.06f, 0.9f, 1.1f, 2000, 0, 0.008f),
     .Lead = Ins(Saw, 0.17f, 0, 0, 3000, 0.3f, 0.004f, 0.3f, 0.3f)}},
    // temple
    {QuillnapSeed + 7, {.BpmLo = 100, .BpmHi = 106, .RootLo = 52, .RootHi = 56, .Progressions = TempleProgressions,
     .Density = 0.55f, .Hold = 1, .Drums = 3,
     .Bass = Ins(Triangle, 0.22f, 0, 0, 900, 0.26f), .Pad = Ins(Saw, 0.05f, 0.5f, 0.7f, 1300, 0, 0.01f),
     .Lead = Ins(Sine, 0.23f, 0, 0, 3000, 0.24f, 0.003f, 0.6f, 0.18f)}},
    // hill, its light side
    {QuillnapSeed + 8, {.BpmLo = 84, .BpmHi = 90, .RootLo = 57, .RootHi = 61, .Scale = Major, .Progressions = HymnProgressions,
     .Density = 0.42f, .Hold = 2, .Drums = 1, .Swing = 0.05f,
     .Bass = Ins(Sine, 0.2f, 0.03f, 0.45f, 3000), .Pad = Choir(Ins(Saw, 0.075f, 0.45f, 0.7f, 2200, 0, 0.007f), 3, 820),
     .Lead = Bells(Ins(Sine, 0.2f, 0, 0, 3000, 0.85f, 0.003f, 0.15f, 0.35f), 0.45f)}},
    // enchanted
    {QuillnapSeed + 9, {.BpmLo = 120, .BpmHi = 126, .RootLo = 60, .RootHi = 64, .Scale = Lydian, .Beats = 3,
     .Progressions = ForestProgressions, .Density = 0.42f, .Drums = 1, .Bars = 16, .Arp = true,
     .Bass = Ins(Triangle, 0.2f, 0, 0, 900, 0.32f), .Pad = Bells(Ins(Triangle, 0.1f, 0, 0, 3600, 0.42f, 0, 0.3f, 0.2f), 0.22f),
     .Lead = Ins(Sine, 0.17f, 0.05f, 0.16f, 3000, 0, 0.003f, 0, 0.3f)}},
    // graveyard
    {QuillnapSeed + 10, {.BpmLo = 116, .BpmHi = 124, .RootLo = 55, .RootHi = 59, .Scale = HarmonicMinor,
     .Progressions = GraveProgressions, .Density = 0.55f, .Hold = 1, .Drums = 5, .Swing = 0.12f, .Stabs = true,
     .Bass = Ins(Triangle, 0.24f, 0, 0, 900, 0.2f), .Pad = Ins(Square, 0.035f, 0.005f, 0.05f, 1500, 0, 0.006f),
     .Lead = Ins(Triangle, 0.22f, 0, 0, 5000, 0.1f, 0.002f, 0.55f, 0.15f)}},
    // swamp
    {QuillnapSeed + 11, {.BpmLo = 84, .BpmHi = 92, .RootLo = 52, .RootHi = 56, .Scale = Dorian, .Progressions = BayouProgressions,
     .Density = 0.35f, .Drums = 1, .Swing = 0.22f, .Stabs = true,
     .Bass = Ins(Triangle, 0.26f, 0, 0, 700, 0.26f), .Pad = Ins(Saw, 0.045f, 0.01f, 0.08f, 1300, 0, 0.012f),
     .Lead = Wobble(Ins(Sine, 0.17f, 0.09f, 0.22f, 3000, 0, 0, 0, 0.3f), 0.014f)}},
    // manor
    {QuillnapSeed + 12, {.BpmLo = 96, .BpmHi = 104, .RootLo = 53, .RootHi = 57, .Scale = HarmonicMinor, .Beats = 3,
     .Progressions = BallroomProgressions, .Density = 0.45f, .Hold = 2,
     .Bass = Ins(Triangle, 0.22f, 0, 0, 800, 0.3f), .Pad = Choir(Ins(Saw, 0.06f, 0.6f, 0.8f, 1600, 0, 0.008f), 3, 520),
     .Lead = Ins(Triangle, 0.22f, 0, 0, 2400, 0.6f, 0.003f, 0.25f, 0.38f)}},
    // hollow
    {QuillnapHollowSeed, {.BpmLo = 72, .BpmHi = 78, .RootLo = 57, .RootHi = 61, .Progressions = HollowProgressions,
     .Density = 0.35f, .Hold = 2, .LeadOctave = 2,
     .Bass = Ins(Sine, 0.18f, 0.02f, 0.5f, 3000), .Pad = StringPad,
     .Lead = Bells(Ins(Sine, 0.2f, 0, 0, 3000, 0.7f, 0.004f, 0.35f, 0.5f), 0.3f)}},
    // hill, its shadow side
    {QuillnapShadowSeed + 8, {.BpmLo = 96, .BpmHi = 102, .RootLo = 55, .RootHi = 58, .Scale = HarmonicMinor,
     .Progressions = EmberProgressions, .Density = 0.52f, .Hold = 1, .Drums = 4, .Swing = 0.1f,
     .Bass = Ins(Triangle, 0.15f, 0, 0, 1000, 0.24f), .Pad = Ins(Saw, 0.07f, 0.35f, 0.6f, 1700, 0, 0.01f),
     .Lead = Ins(Saw, 0.19f, 0.02f, 0.14f, 2400, 0, 0.006f, 0, 0.25f)}},
};

// The Variant of the quillnap style. It finds a place by its exact seed, so QuillnapSeed + 7 gives
// the temple, and a seed that isn't listed gives null, which leaves Song with the general style.
// The pointer leads into the table and stays valid.
const Style* QuillnapPlace(int seed)
{
    const auto place = std::ranges::find(QuillnapPlaces, seed, &Place::Seed);
    return place == std::end(QuillnapPlaces) ? nullptr : &place->Style;
}

// One entry of the table by which styles are known outside. The name is a view of a string
// literal, so it needs no owner.
struct Named
{
    std::string_view Name;
    Platform::MusicStyles::Style Style;
};

// The order is the one in which Names lists them. Names must be unique, as Find stops at the first
// match. Fields that an entry leaves out take the defaults of Style, such as the minor scale,
// DarkProgressions and four beats; Tense, Chase and Raid then are 0, the first kind of each.
const Named Styles[] = {
    {"facility", {.BpmLo = 64, .BpmHi = 80, .RootLo = 40, .RootHi = 48, .Density = 0.2f,
     .Bass = LowBass, .Pad = ColdPad, .Lead = EchoBell}},
    {"cells", {.BpmLo = 70, .BpmHi = 84, .RootLo = 38, .RootHi = 45, .Density = 0.3f, .Tense = 1, .Chase = 2,
     .Bass = LowBass, .Lead = Ins(Square, 0.09f, 0.04f, 0.2f, 1300, 0, 0.009f, 0, 0.3f)}},
    {"steel", {.BpmLo = 60, .BpmHi = 72, .RootLo = 36, .RootHi = 42, .Scale = Locrian, .Density = 0.15f,
     .Bass = LowBass, .Pad = ColdPad, .Lead = PulseLead}},
    {"ward", {.BpmLo = 56, .BpmHi = 66, .RootLo = 45, .RootHi = 52, .Density = 0.15f, .Hold = 1, .LeadOctave = 2, .Tense = 1,
     .Chase = 1,
     .Pad = SoftPad, .Lead = Ins(Sine, 0.12f, 0, 0, 3000, 0.25f, 0, 0, 0.35f)}},
    {"lab", {.BpmLo = 72, .BpmHi = 90, .RootLo = 48, .RootHi = 55, .Scale = Dorian, .Density = 0.6f, .Hold = 1, .LeadOctave = 2,
     .Tense = 2,
     .Bass = LowBass, .Pad = StringPad, .Lead = Ins(Sine, 0.14f, 0, 0, 3000, 0.3f, 0.003f, 0.35f, 0.4f)}},
    {"servers", {.BpmLo = 96, .BpmHi = 112, .RootLo = 40, .RootHi = 46, .Density = 0.7f, .Hold = 1, .LeadOctave = 2, .Drums = 1,
     .Driving = true, .Chase = 2,
     .Bass = Ins(Pulse, 0.18f, 0.005f, 0.05f, 700), .Pad = ColdPad, .Lead = PulseLead}},
    {"office", {.BpmLo = 80, .BpmHi = 92, .RootLo = 50, .RootHi = 57, .Scale = Dorian, .Density = 0.45f, .Hold = 2, .Drums = 1,
     .Swing = 0.1f, .Tense = 2,
     .Bass = Ins(Sine, 0.2f, 0.02f, 0.3f, 3000), .Pad = SoftPad, .Lead = Ins(Triangle, 0.15f, 0.02f, 0.2f, 2000, 0, 0.006f, 0, 0.3f)}},
    {"archive", {.BpmLo = 60, .BpmHi = 70, .RootLo = 45, .RootHi = 52, .Scale = HarmonicMinor, .Beats = 3,
     .Progressions = WaltzProgressions, .Density = 0.45f, .Hold = 1, .Tense = 2, .Chase = 1,
     .Bass = LowBass, .Pad = StringPad, .Lead = Harpsichord}},
    {"warehouse", {.BpmLo = 70, .BpmHi = 84, .RootLo = 36, .RootHi = 43, .Density = 0.2f, .Drums = 1, .Chase = 2,
     .Bass = Ins(Saw, 0.2f, 0.01f, 0.2f, 420), .Pad = ColdPad, .Lead = EchoBell}},
    {"boiler", {.BpmLo = 66, .BpmHi = 80, .RootLo = 34, .RootHi = 40, .Scale = Phrygian, .Drone = 0.05f, .Chase = 2,
     .Bass = Ins(Saw, 0.22f, 0.01f, 0.3f, 360), .Pad = ColdPad, .Lead = Ins(Square, 0.08f, 0.03f, 0.3f, 900, 0, 0.01f)}},
    {"power", {.BpmLo = 84, .BpmHi = 100, .RootLo = 38, .RootHi = 45, .Density = 0.55f, .Hold = 1, .Driving = true,
     .Bass = Ins(Saw, 0.22f, 0.005f, 0.05f, 600), .Pad = ColdPad, .Lead = PulseLead}},
    {"acid", {.BpmLo = 70, .BpmHi = 84, .RootLo = 38, .RootHi = 44, .Scale = Locrian, .Density = 0.6f, .Hold = 0, .LeadOctave = 2,
     .Tense = 3, .Chase = 2,
     .Bass = LowBass, .Pad = ColdPad, .Lead = Ins(Sine, 0.13f, 0, 0, 3000, 0.18f, 0, 0.4f, 0.3f)}},
    {"decay", {.BpmLo = 54, .BpmHi = 64, .RootLo = 34, .RootHi = 40, .Scale = Locrian, .Density = 0.15f, .Hold = 4, .LeadOctave = 0,
     .Drone = 0.08f, .Tense = 1, .Chase = 1,
     .Pad = Ins(Saw, 0.07f, 2, 2, 600, 0, 0.02f), .Lead = Ins(Sine, 0.14f, 0.3f, 0.6f, 900, 0, 0.01f, 0, 0.5f)}},
    {"caves", {.BpmLo = 52, .BpmHi = 62, .RootLo = 33, .RootHi = 40, .Scale = Phrygian, .Density = 0.18f, .Hold = 0,
     .LeadOctave = 3, .Drone = 0.07f, .Tense = 3,
     .Pad = StringPad, .Lead = Ins(Sine, 0.12f, 0, 0, 3000, 0.2f, 0, 0, 0.7f)}},
    {"sewers", {.BpmLo = 60, .BpmHi = 70, .RootLo = 33, .RootHi = 39, .Density = 0.2f, .Drone = 0.04f, .Tense = 1, .Chase = 2,
     .Bass = Ins(Triangle, 0.26f, 0.05f, 0.4f, 420, 0, 0.008f), .Lead = EchoBell}},
    {"barracks", {.BpmLo = 70, .BpmHi = 80, .RootLo = 43, .RootHi = 50, .Drums = 1, .Tense = 1,
     .Bass = LowBass, .Pad = StringPad, .Lead = Ins(Square, 0.08f, 0.03f, 0.2f, 1600)}},
    {"manor", {.BpmLo = 66, .BpmHi = 78, .RootLo = 45, .RootHi = 52, .Scale = HarmonicMinor, .Beats = 3,
     .Progressions = WaltzProgressions, .Density = 0.45f, .Hold = 1, .Tense = 2, .Chase = 1,
     .Bass = LowBass, .Pad = Organ, .Lead = Harpsichord}},
    {"attic", {.BpmLo = 58, .BpmHi = 68, .RootLo = 55, .RootHi = 62, .Scale = Major, .Beats = 3, .Progressions = WaltzProgressions,
     .Density = 0.4f, .Hold = 1, .LeadOctave = 2, .Tense = 2, .Chase = 1,
     .Lead = Ins(Sine, 0.2f, 0, 0, 3000, 0.55f, 0.016f, 0.5f, 0.4f)}},
    {"theater", {.BpmLo = 84, .BpmHi = 96, .RootLo = 45, .RootHi = 52, .Scale = HarmonicMinor, .Beats = 3,
     .Progressions = WaltzProgressions, .Density = 0.6f, .Hold = 2, .Stabs = true, .Tense = 1, .Chase = 1,
     .Bass = Ins(Triangle, 0.24f, 0.01f, 0.12f, 700), .Pad = Ins(Saw, 0.06f, 0.01f, 0.06f, 1600, 0, 0.01f),
     .Lead = Ins(Triangle, 0.15f, 0.02f, 0.15f, 2400, 0, 0.006f, 0, 0.3f)}},
    {"studio", {.BpmLo = 90, .BpmHi = 110, .RootLo = 38, .RootHi = 45, .Density = 0.55f, .Hold = 1, .LeadOctave = 2, .Driving = true,
     .Bass = Ins(Saw, 0.22f, 0.005f, 0.05f, 650), .Pad = Ins(Saw, 0.06f, 0.4f, 0.6f, 1200, 0, 0.012f),
     .Lead = Ins(Pulse, 0.12f, 0.005f, 0.12f, 2600, 0, 0, 0, 0.35f)}},
    {"museum", {.BpmLo = 60, .BpmHi = 72, .RootLo = 43, .RootHi = 50, .Density = 0.3f, .Hold = 2, .Tense = 3, .Chase = 1,
     .Bass = LowBass, .Pad = StringPad, .Lead = Piano}},
    {"gallery", {.BpmLo = 58, .BpmHi = 68, .RootLo = 52, .RootHi = 58, .Scale = Lydian, .Density = 0.22f, .Hold = 2, .Tense = 2,
     .Chase = 1,
     .Pad = SoftPad, .Lead = Piano}},
    {"tomb", {.BpmLo = 64, .BpmHi = 76, .RootLo = 38, .RootHi = 45, .Scale = Phrygian, .Density = 0.5f, .Hold = 1, .Drums = 1,
     .Drone = 0.06f, .Tense = 3,
     .Bass = LowBass, .Lead = Ins(Square, 0.1f, 0, 0, 1500, 0.3f, 0.004f, 0.2f, 0.25f)}},
    {"school", {.BpmLo = 70, .BpmHi = 84, .RootLo = 52, .RootHi = 59, .Scale = Dorian, .Density = 0.4f, .Hold = 2, .Tense = 2,
     .Chase = 1,
     .Pad = SoftPad, .Lead = Ins(Triangle, 0.2f, 0, 0, 2400, 0.6f, 0.012f, 0.25f, 0.3f)}},
    {"nursery", {.BpmLo = 60, .BpmHi = 72, .RootLo = 60, .RootHi = 67, .Scale = Major, .Beats = 3,
     .Progressions = WaltzProgressions, .Density = 0.45f, .Hold = 1, .Tense = 2, .Chase = 1,
     .Pad = SoftPad, .Lead = MusicBox}},
    {"hotel", {.BpmLo = 76, .BpmHi = 88, .RootLo = 43, .RootHi = 50, .Scale = Dorian, .Density = 0.45f, .Hold = 2, .Drums = 1,
     .Swing = 0.18f, .Tense = 2,
     .Bass = Ins(Triangle, 0.22f, 0.01f, 0.2f, 700), .Pad = SoftPad, .Lead = Ins(Sine, 0.16f, 0, 0, 3000, 0.5f, 0.005f, 0.3f, 0.3f)}},
    {"home", {.BpmLo = 66, .BpmHi = 76, .RootLo = 50, .RootHi = 57, .Density = 0.35f, .Hold = 2, .Tense = 1, .Chase = 1,
     .Pad = StringPad, .Lead = Ins(Sine, 0.18f, 0, 0, 3000, 0.6f, 0.004f, 0.3f, 0.35f)}},
    {"frost", {.BpmLo = 56, .BpmHi = 64, .RootLo = 50, .RootHi = 57, .Scale = Lydian, .LeadOctave = 2, .Tense = 3, .Chase = 1,
     .Bass = Ins(Sine, 0.16f, 0.6f, 0.8f, 500), .Pad = StringPad, .Lead = Ins(Sine, 0.18f, 0, 0, 3000, 0.9f, 0.004f, 0.35f, 0.5f)}},
    {"hive", {.BpmLo = 60, .BpmHi = 72, .RootLo = 36, .RootHi = 43, .Scale = Locrian, .Density = 0.5f, .Hold = 0, .LeadOctave = 2,
     .Drone = 0.06f, .Chase = 2,
     .Pad = Ins(Saw, 0.06f, 1, 1, 900, 0, 0.025f), .Lead = Ins(Pulse, 0.08f, 0.01f, 0.1f, 1800, 0, 0.03f)}},
    {"dressing", {.BpmLo = 72, .BpmHi = 84, .RootLo = 48, .RootHi = 55, .Scale = HarmonicMinor, .Beats = 3,
     .Progressions = WaltzProgressions, .Density = 0.5f, .Hold = 2, .Stabs = true, .Tense = 2, .Chase = 1,
     .Bass = Ins(Triangle, 0.2f, 0.01f, 0.15f, 600), .Pad = Ins(Triangle, 0.06f, 0.01f, 0.06f, 1200, 0, 0.014f),
     .Lead = Ins(Triangle, 0.14f, 0.02f, 0.2f, 1500, 0, 0.014f, 0, 0.3f)}},
    {"chapel", {.BpmLo = 52, .BpmHi = 62, .RootLo = 41, .RootHi = 48, .Density = 0.2f, .Tense = 3, .Chase = 1,
     .Bass = Ins(Square, 0.12f, 0.3f, 0.6f, 500, 0, 0.008f), .Pad = Organ,
     .Lead = Ins(Sine, 0.16f, 0, 0, 3000, 1, 0.003f, 0.6f, 0.5f)}},
    {"kitchen", {.BpmLo = 84, .BpmHi = 96, .RootLo = 45, .RootHi = 52, .Density = 0.5f, .Hold = 1, .Drums = 1, .Tense = 2,
     .Chase = 2,
     .Bass = LowBass, .Lead = Ins(Triangle, 0.18f, 0, 0, 2400, 0.3f)}},
    {"garage", {.BpmLo = 74, .BpmHi = 86, .RootLo = 36, .RootHi = 43, .Density = 0.22f, .Drums = 1, .Chase = 2,
     .Bass = Ins(Saw, 0.2f, 0.01f, 0.2f, 420), .Pad = ColdPad, .Lead = PulseLead}},
    {"store", {.BpmLo = 100, .BpmHi = 112, .RootLo = 60, .RootHi = 67, .Scale = Major, .Progressions = StoreProgressions,
     .Density = 0.6f, .Hold = 1, .Drums = 1, .Swing = 0.12f, .Stabs = true,
     .Bass = Ins(Sine, 0.2f, 0.01f, 0.2f, 3000), .Pad = Ins(Triangle, 0.06f, 0.01f, 0.05f, 1800),
     .Lead = Ins(Triangle, 0.15f, 0.01f, 0.1f, 2600, 0, 0.004f)}},
    {"woods", {.BpmLo = 54, .BpmHi = 62, .RootLo = 38, .RootHi = 45, .Density = 0.15f, .Drone = 0.06f, .Tense = 1, .Chase = 1,
     .Pad = StringPad, .Lead = EchoBell}},
    {"stairs", {.BpmLo = 48, .BpmHi = 56, .RootLo = 33, .RootHi = 38, .Scale = Locrian, .Density = 0.08f, .Hold = 4, .Drone = 0.08f,
     .Tense = 1, .Chase = 1,
     .Pad = ColdPad, .Lead = EchoBell}},
    {"maze", {.BpmLo = 60, .BpmHi = 70, .RootLo = 36, .RootHi = 42, .Scale = Phrygian, .Density = 0.3f, .Hold = 1, .Drone = 0.05f,
     .Chase = 2,
     .Bass = LowBass, .Lead = Ins(Square, 0.08f, 0, 0, 1700, 0.25f, 0.006f, 0.4f, 0.4f)}},
    {"forest", {.BpmLo = 74, .BpmHi = 86, .RootLo = 47, .RootHi = 53, .Density = 0.22f, .Hold = 4, .Tense = 1,
     .Bass = Ins(Triangle, 0.24f, 0.05f, 0.4f, 500), .Pad = Ins(Sine, 0.12f, 1.2f, 1.2f, 3000, 0, 0.006f),
     .Lead = Ins(Triangle, 0.16f, 0.08f, 0.5f, 1800, 0, 0, 0, 0.4f)}},
    {"craft", {.BpmLo = 62, .BpmHi = 70, .RootLo = 55, .RootHi = 59, .Beats = 3, .Progressions = WaltzProgressions, .Density = 0.3f,
     .Hold = 2, .LeadOctave = 2, .Tense = 1, .Chase = 1,
     .Pad = Ins(Sine, 0.09f, 1.4f, 1.4f, 3000, 0, 0.009f), .Lead = Ins(Sine, 0.2f, 0, 0, 3000, 0.7f, 0.006f, 0.5f, 0.45f)}},
    {"ember", {.BpmLo = 54, .BpmHi = 64, .RootLo = 33, .RootHi = 39, .Scale = Phrygian, .Density = 0.18f, .Hold = 2, .Drone = 0.07f,
     .Tense = 3, .Chase = 2,
     .Bass = Ins(Saw, 0.22f, 0.02f, 0.4f, 340), .Pad = ColdPad, .Lead = Ins(Sine, 0.13f, 0, 0, 3000, 0.9f, 0.004f, 0.35f, 0.5f)}},
    {"soul", {.BpmLo = 52, .BpmHi = 60, .RootLo = 40, .RootHi = 46, .Scale = HarmonicMinor, .Density = 0.2f, .Hold = 4,
     .Drone = 0.05f, .Tense = 1, .Chase = 1,
     .Pad = Ins(Sine, 0.1f, 1.8f, 1.8f, 3000, 0, 0.01f), .Lead = Ins(Triangle, 0.15f, 0.25f, 0.6f, 1400, 0, 0.008f, 0, 0.55f)}},
    {"deltas", {.BpmLo = 66, .BpmHi = 78, .RootLo = 34, .RootHi = 40, .Scale = Locrian, .Density = 0.3f, .Hold = 1, .Drums = 1,
     .Drone = 0.06f, .Chase = 2,
     .Bass = LowBass, .Lead = Ins(Square, 0.08f, 0, 0, 1500, 0.3f, 0.006f, 0.4f, 0.4f)}},
    {"crimson", {.BpmLo = 70, .BpmHi = 82, .RootLo = 36, .RootHi = 42, .Scale = HarmonicMinor, .Density = 0.35f, .Hold = 2,
     .Drums = 1, .Stabs = true, .Tense = 1,
     .Bass = Ins(Triangle, 0.26f, 0.02f, 0.3f, 480, 0, 0.008f), .Pad = Ins(Saw, 0.06f, 0.02f, 0.08f, 900, 0, 0.012f),
     .Lead = Ins(Triangle, 0.14f, 0.03f, 0.25f, 1600, 0, 0.006f, 0, 0.35f)}},
    {"warped", {.BpmLo = 60, .BpmHi = 72, .RootLo = 47, .RootHi = 54, .Scale = Dorian, .Density = 0.45f, .Hold = 1, .LeadOctave = 2,
     .Tense = 2, .Chase = 1,
     .Pad = Ins(Triangle, 0.07f, 1.4f, 1.4f, 1300, 0, 0.02f), .Lead = Ins(Sine, 0.14f, 0, 0, 3000, 0.4f, 0.01f, 0.4f, 0.45f)}},
    {"isles", {.BpmLo = 50, .BpmHi = 58, .RootLo = 50, .RootHi = 56, .Scale = Lydian, .Density = 0.16f, .LeadOctave = 2,
     .Drone = 0.04f, .Tense = 3, .Chase = 1,
     .Pad = SoftPad, .Lead = EchoBell}},
    {"echo", {.BpmLo = 62, .BpmHi = 72, .RootLo = 48, .RootHi = 55, .Scale = Dorian, .Density = 0.35f, .Hold = 1, .LeadOctave = 2,
     .Tense = 2, .Chase = 1,
     .Pad = StringPad, .Lead = Ins(Triangle, 0.16f, 0, 0, 2400, 0.35f, 0.004f, 0.3f, 0.65f)}},
    {"spires", {.BpmLo = 60, .BpmHi = 70, .RootLo = 43, .RootHi = 50, .Scale = HarmonicMinor, .Beats = 3,
     .Progressions = WaltzProgressions, .Density = 0.35f, .Hold = 1, .Tense = 2, .Chase = 2,
     .Bass = LowBass, .Pad = Organ, .Lead = Harpsichord}},
    {"shards", {.BpmLo = 56, .BpmHi = 66, .RootLo = 38, .RootHi = 44, .Scale = Locrian, .Density = 0.14f, .Hold = 2, .Drone = 0.05f,
     .Chase = 2,
     .Bass = LowBass, .Pad = ColdPad, .Lead = PulseLead}},
    {"hollows", {.BpmLo = 48, .BpmHi = 56, .RootLo = 33, .RootHi = 38, .Scale = Phrygian, .Density = 0.14f, .LeadOctave = 3,
     .Drone = 0.08f, .Tense = 1, .Chase = 1,
     .Pad = StringPad, .Lead = Ins(Sine, 0.13f, 0, 0, 3000, 0.9f, 0, 0.4f, 0.7f)}},
    {"last", {.BpmLo = 42, .BpmHi = 48, .RootLo = 38, .RootHi = 43, .Density = 0.12f, .Hold = 4, .Drone = 0.06f, .Tense = 3,
     .Chase = 1,
     .Bass = Ins(Square, 0.1f, 0.4f, 0.8f, 420, 0, 0.008f), .Pad = Ins(Sine, 0.11f, 2, 2, 3000, 0, 0.012f),
     .Lead = Ins(Sine, 0.15f, 0, 0, 3000, 1.2f, 0.003f, 0.6f, 0.55f)}},
    {"village", {.BpmLo = 80, .BpmHi = 88, .RootLo = 48, .RootHi = 53, .Beats = 3, .Progressions = WaltzProgressions,
     .Density = 0.4f, .Hold = 2, .Stabs = true, .Tense = 1, .Chase = 1,
     .Bass = Ins(Triangle, 0.2f, 0.01f, 0.2f, 600), .Pad = Ins(Saw, 0.06f, 0.02f, 0.08f, 1300, 0, 0.012f),
     .Lead = Ins(Square, 0.1f, 0.04f, 0.2f, 1700, 0, 0.009f, 0, 0.35f)}},
    {"quillnap", {.BpmLo = 100, .BpmHi = 108, .RootLo = 55, .RootHi = 60, .Scale = Major, .Progressions = BrightProgressions,
     .Density = 0.55f, .Hold = 1, .Drums = 1, .Swing = 0.14f, .Stabs = true, .Tense = 4, .Chase = 3, .Raid = 1,
     .Variant = QuillnapPlace,
     .Bass = Ins(Triangle, 0.24f, 0, 0, 900, 0.22f), .Pad = Ins(Triangle, 0.06f, 0.01f, 0.06f, 1800, 0, 0.006f),
     .Lead = Ins(Sine, 0.2f, 0, 0, 3000, 0.28f, 0.003f, 0.5f, 0.2f)}},
};

// Goes through the table in order and compares the whole name, upper and lower case included. Null
// means unknown; Song turns that into an exception and Has into false.
const Style* Find(std::string_view name)
{
    const auto style = std::ranges::find(Styles, name, &Named::Name);
    return style == std::end(Styles) ? nullptr : &style->Style;
}

}

// The same name and seed give the same song each time, as nothing else goes in. Inside this
// namespace the function hides the type of the same name, hence Platform::Song.
Platform::Song Song(std::string_view name, int seed)
{
    const Style* const named = Find(name);
    // Must come before the next step, which reads through the pointer.
    if (!named)
        throw std::invalid_argument("Unknown music style " + std::string(name));
    const Style* const own = named->Variant ? named->Variant(seed) : nullptr;
    // A place replaces the general style as a whole. Nothing is merged, so a field that it leaves
    // out falls back to the default of Style and not to the value of the named style.
    const Style* const style = own ? own : named;

    constexpr int MinorThird = 3;
    // The name plays no part, so one seed draws the same fractions in every style. The four draws
    // below share this generator: adding, removing or reordering one changes the later ones, and
    // with them the songs that existing seeds stand for. A negative seed wraps round as an
    // unsigned number, which is well defined.
    Random random(static_cast<uint64_t>(seed) * 31 + 7);
    Platform::Song song;
    // For the facility, with 64 to 80, a draw of 0.25 gives 64 + 16 * 0.25 = 68.
    song.Bpm = std::nearbyint(style->BpmLo + (style->BpmHi - style->BpmLo) * random.NextFloat());
    // Range leaves out its upper end, so one is added to let RootHi come up too.
    song.Root = random.Range(style->RootLo, style->RootHi + 1);
    // The index depends on the number of lists, so adding one to a table changes which list a seed
    // gets. A table must hold at least one.
    song.Progression = style->Progressions[static_cast<size_t>(random.Below(static_cast<int>(style->Progressions.size())))];
    // A draw from 0 to 1 becomes -0.06 to 0.06. The limits keep a sparse style from falling
    // silent: the stairs, at 0.08, could sink to 0.02 and are held at 0.05.
    song.Density = std::clamp(style->Density + (random.NextFloat() - 0.5f) * 0.12f, 0.05f, 0.9f);
    // Handed on unchanged, because the melody is chosen from it when the song is rendered.
    song.Seed = seed;
    song.BeatsPerBar = style->Beats;
    song.Bars = style->Bars;
    song.Scale = style->Scale;
    // Derived from the scale, so the two can't disagree: Dorian has 3 at this index and counts as
    // minor, Lydian has 4 and doesn't.
    song.Minor = style->Scale[2] == MinorThird;
    song.Bass = style->Bass;
    song.Pad = style->Pad;
    song.Lead = style->Lead;
    song.LeadHold = style->Hold;
    song.LeadOctave = style->LeadOctave;
    song.DrivingBass = style->Driving;
    song.Stabs = style->Stabs;
    song.Arpeggio = style->Arp;
    song.Drums = style->Drums;
    song.Swing = style->Swing;
    song.Drone = style->Drone;
    // These three come from the named style even when a place supplied the rest. All places of
    // quillnap thus share 4, 3 and 1, and setting them in a place has no effect.
    song.Tense = named->Tense;
    song.Chase = named->Chase;
    song.Raid = named->Raid;
    return song;
}

// Lets a caller test a name first, since Song throws for one that isn't in the table.
bool Has(std::string_view style)
{
    return Find(style) != nullptr;
}

// The list is built on the first call and kept, so the reference and the views in it stay valid.
// The language makes sure that it is built only once, even when several threads call at the same
// time.
const std::vector<std::string_view>& Names()
{
    static const std::vector<std::string_view> names = []
    {
        std::vector<std::string_view> all;
        // Only the named styles are listed; the places have no name and are reached by seed
        // through quillnap.
        for (const Named& style : Styles)
            all.push_back(style.Name);
        return all;
    }();
    return names;
}

}
