/*
 * Builds the background sound of a named place by mixing generated layers into one buffer. A table
 * pairs each name with a function that fills a Bed: steady layers such as hum and air run its full
 * length, while drips, knocks and the like are scattered over it by a seeded random sequence.
 * Ambience looks the name up, hands the function a silent Bed of the wanted length and moves the
 * finished mix out. Fixed seeds make a place repeat exactly for the same length, and adding a
 * layer leaves the others as they were.
 */
#include "platform/audio/PlaceSounds.h"

#include <algorithm>

#include "base/Math.h"
#include "platform/audio/bank/Blocks.h"

namespace Zuvo::Platform::PlaceSounds
{

using namespace Synth;

namespace
{

/// The sound of a place while it is put together from layers that many places share.
class Bed
{
public:
    // The buffer gets its full length here and Add doesn't lengthen it, so whatever runs past the
    // end is cut off.
    explicit Bed(float seconds) : Length(seconds), Mixed(Silence(seconds)) {}

    const float Length;
    Sound Mixed;

    void Add(const Sound& layer, float at = 0.0f, float gain = 1.0f) { Mixed.Mix(layer, at, gain); }

    /// Calls `event` with a time and chance, which returns how long until the next one.
    template <class Event>
    void Scatter(int seed, float first, float firstSpread, float margin, const Event& event)
    {
        // Each call has its own generator, so the events of one layer don't shift when another
        // layer changes. Within a layer the order of draws matters: one more draw in an event
        // moves all that follow.
        Random chance(seed);
        // No number is drawn for the start if firstSpread is 0. The margin holds back events that
        // would be cut by the end: with a Length of 10 and a margin of 1, the last one starts
        // before 9 s. An event must return more than 0, or the loop doesn't end.
        for (float t = first + (firstSpread > 0.0f ? chance.NextFloat() * firstSpread : 0.0f); t < Length - margin;)
            t += event(t, chance);
    }

    /// Mains hum, with overtones.
    void Hum(float hz, float amp, float harmonics)
    {
        // With 60 Hz, amp 0.06 and harmonics 0.4, this gives 60 Hz at 0.06, 120 Hz at 0.024 and
        // 180 Hz at 0.012.
        Add(Tone(Length, hz, Wave::Sine, amp, 0.5f, 0.5f));
        Add(Tone(Length, 2 * hz, Wave::Triangle, amp * harmonics, 0.5f, 0.5f));
        // The detuning of 0.3 % sets a second tone beside this one, at 180.54 for 180 Hz, and the
        // two beat about once in two seconds. That keeps the hum from standing still.
        Add(Tone(Length, 3 * hz, Wave::Sine, 0.5f * amp * harmonics, 0.5f, 0.5f, -1, 0, 0, 0.003f));
    }

    /// Ventilation that comes and goes.
    void Air(int seed, float amp, float cutoff, float sway)
    {
        // The level sways between half and full. A sway of 0.13 Hz takes nearly 8 s for one round.
        Add(Noise(Length, seed, amp).LowPass(cutoff, 2).Tremolo(sway, 0.5f));
    }

    /// Fluorescent light.
    void Buzz(float amp) { Add(Tone(Length, 120, Wave::Square, amp, 0.5f, 0.5f).LowPass(900)); }

    void Drips(int seed, float every, float amp, float hzLo, float hzHi, float echo)
    {
        // A drop lasts 0.2 s and its echo 0.7 s more, which fits in the margin of 1 s. Longer
        // echoes need a wider margin.
        Scatter(seed, 0.5f, 1, 1, [&](float t, Random& chance)
        {
            // The pitch is drawn before the gap, and the drop then glides up to one and a half
            // times that pitch.
            const float hz = chance.Range(hzLo, hzHi);
            Add(Pluck(0.2f, hz, Wave::Sine, amp, 0.05f, 1.5f * hz).Echo(echo, 0.4f, 0.5f, 0.7f), t);
            // The gap is 0.6 to 1.5 times `every`: for 1.2 s, between 0.72 and 1.8 s.
            return (chance.NextFloat() * 0.9f + 0.6f) * every;
        });
    }

    /// Pipes.
    void Knocks(int seed, float every, float amp, float hzLo, float hzHi)
    {
        Scatter(seed, 1, 1.5f, 1, [&](float t, Random& chance)
        {
            // Knocks start at different pitches but all fall to half of hzLo, as if from the same
            // pipe: 160 to 260 Hz end at 80.
            Add(Pluck(0.3f, chance.Range(hzLo, hzHi), Wave::Triangle, amp, 0.07f, 0.5f * hzLo).Echo(0.19f, 0.4f, 0.5f, 0.5f), t);
            return (chance.NextFloat() * 0.8f + 0.7f) * every;
        });
    }

    /// Steam.
    void Hisses(int seed, float every, float amp)
    {
        Scatter(seed, 1, 1, 2, [&](float t, Random& chance)
        {
            // A hiss lasts 0.8 to 1.7 s, so the margin of 2 s leaves room for the longest. It
            // fades out over the last 60 % of its time.
            const float seconds = chance.NextFloat() * 0.9f + 0.8f;
            Add(Noise(seconds, chance.Next(), amp).HighPass(2500).Fade(0.08f, 0.6f * seconds), t);
            return (chance.NextFloat() * 0.8f + 0.6f) * every;
        });
    }

    /// Something heavy, far away.
    void Thuds(int seed, float every, float amp)
    {
        Scatter(seed, 2, 2, 1.5f, [&](float t, Random& chance)
        {
            // The pitch drops from 55 to 75 Hz down to 30. With the echo a thud takes 1.3 s,
            // within the margin of 1.5.
            Add(Pluck(0.5f, chance.NextFloat() * 20 + 55, Wave::Sine, amp, 0.12f, 30).Echo(0.33f, 0.35f, 0.5f, 0.8f), t);
            return (chance.NextFloat() * 0.6f + 0.7f) * every;
        });
    }

    void Creaks(int seed, float every, float amp)
    {
        Scatter(seed, 1.5f, 2, 1.5f, [&](float t, Random& chance)
        {
            // The seed comes from the time in tenths of a second, so that creaks differ: at 3.27 s
            // it is seed + 32. The volume is set by the mix, since Creak is given a seed alone.
            Add(SoundBank::Creak(seed + static_cast<int>(10 * t)), t, amp);
            return (chance.NextFloat() * 0.7f + 0.7f) * every;
        });
    }

    void Bubbles(int seed, float every, float amp)
    {
        Scatter(seed, 0.3f, 0, 0.5f, [&](float t, Random& chance)
        {
            const float hz = chance.NextFloat() * 500 + 300;
            // The pitch more than doubles within 0.06 s, which makes the blip sound like a bubble.
            Add(Tone(0.06f, hz, Wave::Sine, amp, 0.005f, 0.03f, 2.2f * hz), t);
            return (chance.NextFloat() * 1.2f + 0.4f) * every;
        });
    }

    /// Tick, tock.
    void Ticks(float every, float amp, float hz, int seed)
    {
        // Kept outside the event so that it lasts from one tick to the next.
        bool tock = false;
        Scatter(seed, 0.25f, 0, 0.1f, [&](float t, Random& chance)
        {
            // The tock is lower than the tick: 1804 Hz against 2200. The random number picks only
            // the noise, while the gap stays even.
            Add(Noise(0.025f, chance.Next(), 0.6f).BandPass(tock ? 0.82f * hz : hz, 3).Fade(0.001f, 0.02f), t, amp);
            tock = !tock;
            return every;
        });
    }

    /// A monitor.
    void Beeps(float every, float hz, float amp, float first)
    {
        // Nothing random here: the beeps come at first, first + every and so on, so `every` must
        // be above 0.
        for (float t = first; t < Length - 0.3f; t += every)
            Add(Tone(0.09f, hz, Wave::Sine, amp, 0.004f, 0.03f), t);
    }

    void Rain(int seed, float amp)
    {
        // The body of the rain swells slowly, and a thinner hiss above it flickers seven times a
        // second. The second layer takes seed + 1 so that it isn't the same noise filtered twice.
        Add(Noise(Length, seed, amp).BandPass(2800, 0.5f).Tremolo(0.11f, 0.25f));
        Add(Noise(Length, seed + 1, 0.6f * amp).HighPass(5000).Tremolo(7, 0.5f));
    }

    void Wind(int seed, float amp, float cutoff) { Add(SoundBank::Wind(Length, seed, amp, cutoff)); }
};

void Frogs(Bed& bed)
{
    // Croaks of 180 to 300 Hz that sag to 85 % of their pitch. The tremolo of 28 Hz chops each
    // into about six pulses.
    bed.Scatter(901, 0.6f, 0, 1, [&](float t, Random& chance)
    {
        const float hz = chance.NextFloat() * 120 + 180;
        bed.Add(Tone(0.22f, hz, Wave::Square, 0.06f, 0.01f, 0.08f, 0.85f * hz).LowPass(900).Tremolo(28, 0.8f), t);
        return chance.NextFloat() * 1.6f + 1.1f;
    });
}

void SlowMusicBox(Bed& bed)
{
    // The notes are picked at random, so their order here means nothing, but 1175 and 1319 stand
    // twice and come up more often. The count in Below must match this list.
    constexpr float Notes[] = {1568, 1319, 1175, 1047, 1175, 1319};
    bed.Scatter(812, 1.5f, 0, 1, [&](float t, Random& chance)
    {
        bed.Add(Pluck(0.6f, Notes[chance.Below(6)], Wave::Sine, 0.05f, 0.3f, -1, 0.4f).Echo(0.23f, 0.35f, 0.4f, 0.5f), t);
        return chance.NextFloat() * 1.5f + 2.6f;
    });
}

void StepsNextDoor(Bed& bed)
{
    // Three steps, a pause of about 5 s, then two more. The times are fixed, so a bed of 8 s has
    // just the first three.
    for (const float t : {3.1f, 3.7f, 4.3f, 9.2f, 9.8f})
        bed.Add(Noise(0.06f, static_cast<int>(100 * t), 0.4f).LowPass(1200, 2).Fade(0.002f, 0.05f).Echo(0.29f, 0.45f, 0.55f, 0.9f),
                t, 0.25f);
}

/// Twelve a second, as of a tape that runs.
void FastClock(Bed& bed)
{
    // A tick of 0.012 s leaves most of the 0.083 s between ticks silent, so they stay apart.
    bed.Scatter(761, 0.2f, 0, 0.1f, [&](float t, Random& chance)
    {
        bed.Add(Noise(0.012f, chance.Next(), 0.3f).BandPass(1800, 2), t, 0.35f);
        return 1.0f / 12;
    });
}

void Groans(Bed& bed)
{
    // Dull bursts of noise, 3.5 to 6.5 s apart, that swell quickly and die away slowly.
    bed.Scatter(692, 2.5f, 0, 1, [&](float t, Random& chance)
    {
        bed.Add(Noise(0.35f, chance.Next(), 0.35f).LowPass(500, 2).Fade(0.03f, 0.25f), t);
        return chance.NextFloat() * 3 + 3.5f;
    });
}

void Arcs(Bed& bed)
{
    // Each arc is a quarter of a second of bright noise, which the 40 Hz tremolo splits into ten
    // crackling bursts.
    bed.Scatter(671, 2, 0, 1, [&](float t, Random& chance)
    {
        bed.Add(Noise(0.25f, chance.Next(), 0.25f).HighPass(3000).Tremolo(40, 0.9f).Fade(0.005f, 0.15f), t);
        return chance.NextFloat() * 3 + 3;
    });
}

struct Place
{
    std::string_view Name;
    // A plain function pointer: the lambdas in the table must capture nothing and work through the
    // bed alone.
    void (*Fill)(Bed& bed);
};

// The search takes the first entry of a name, so a second one with the same name would not be
// reached.
constexpr Place Places[] = {
    {"boiler", [](Bed& bed)
     {
         bed.Air(661, 0.2f, 160, 0.07f);
         bed.Hisses(662, 3.5f, 0.12f);
         bed.Knocks(663, 2.2f, 0.2f, 160, 260);
         bed.Add(SoundBank::Crackle(bed.Length, 664), 0, 0.25f);
     }},
    {"theater", [](Bed& bed)
     {
         bed.Air(751, 0.07f, 300, 0.13f);
         bed.Creaks(752, 4, 0.14f);
         // A low minor chord that follows the length of the bed: in 10 s it sounds from 3 to 8 s.
         // It takes 2 s to rise and 2 s to fall, so in a bed shorter than 8 s it doesn't reach its
         // full level.
         for (const float hz : {110.0f, 130.8f, 164.8f})
             bed.Add(Tone(0.5f * bed.Length, hz, Wave::Square, 0.012f, 2, 2).LowPass(700), 0.3f * bed.Length);
     }},
    {"swamp", [](Bed& bed)
     {
         Frogs(bed);
         // A thin, high chirr: the vibrato moves it by 58 Hz either way, and the slow tremolo lets
         // it sink to a tenth.
         bed.Add(Tone(bed.Length, 2900, Wave::Sine, 0.008f, 0.5f, 0.5f, -1, 6, 0.02f).Tremolo(0.21f, 0.9f));
         bed.Add(Noise(bed.Length, 902, 0.08f).BandPass(500, 0.8f).Tremolo(0.4f, 0.7f));
         bed.Drips(903, 2.5f, 0.07f, 900, 1300, 0.2f);
     }},
    {"desert", [](Bed& bed)
     {
         bed.Wind(891, 0.45f, 520);
         bed.Add(Noise(bed.Length, 892, 0.06f).HighPass(4000).Tremolo(0.13f, 0.8f));
     }},
    {"hive", [](Bed& bed)
     {
         // The fast vibrato roughens the tone, and the second one, 3 % higher, beats with it about
         // six times a second.
         bed.Add(Tone(bed.Length, 196, Wave::Square, 0.015f, 0.5f, 0.5f, -1, 23, 0.02f, 0.03f).LowPass(1400).Tremolo(0.3f, 0.7f));
         bed.Ticks(0.23f, 0.05f, 3000, 841);
         bed.Bubbles(842, 1.5f, 0.02f);
     }},
    {"caves", [](Bed& bed)
     {
         bed.Add(Brown(bed.Length, 701, 0.5f).LowPass(90, 2).Tremolo(0.08f, 0.7f), 0, 0.6f);
         bed.Drips(702, 1.2f, 0.18f, 1300, 2200, 0.27f);
         bed.Wind(703, 0.2f, 200);
     }},
    {"kitchen", [](Bed& bed)
     {
         bed.Hum(60, 0.06f, 0.4f);
         bed.Drips(861, 1.8f, 0.1f, 1800, 2400, 0.1f);
         bed.Knocks(862, 5, 0.12f, 500, 800);
     }},
    {"tomb", [](Bed& bed)
     {
         bed.Wind(791, 0.3f, 240);
         bed.Add(Noise(bed.Length, 792, 0.05f).HighPass(3500).Tremolo(0.2f, 0.85f));
         bed.Drips(793, 3, 0.08f, 1100, 1500, 0.3f);
     }},
    {"acid", [](Bed& bed)
     {
         bed.Hum(45, 0.08f, 0.4f);
         bed.Bubbles(681, 0.18f, 0.04f);
         bed.Hisses(682, 4, 0.06f);
     }},
    {"nursery", [](Bed& bed)
     {
         bed.Air(811, 0.04f, 300, 0.13f);
         SlowMusicBox(bed);
         bed.Creaks(813, 5, 0.1f);
     }},
    {"lab", [](Bed& bed)
     {
         bed.Hum(50, 0.07f, 0.6f);
         bed.Air(611, 0.1f, 800, 0.13f);
         // The two monitors have different periods so that they drift against each other: 1.2, 4.9
         // and 8.6 s against 2.9 and 8.2 s.
         bed.Beeps(3.7f, 1568, 0.04f, 1.2f);
         bed.Beeps(5.3f, 1175, 0.035f, 2.9f);
     }},
    {"warehouse", [](Bed& bed)
     {
         bed.Wind(651, 0.35f, 300);
         // The two tremolos multiply, a quick flutter inside a slow swell, so the level can drop
         // to 0.3 * 0.2 = 0.06.
         bed.Add(Noise(bed.Length, 652, 0.05f).BandPass(1200, 2).Tremolo(9, 0.7f).Tremolo(0.15f, 0.8f));
         bed.Buzz(0.02f);
         bed.Thuds(653, 5, 0.25f);
     }},
    {"servers", [](Bed& bed)
     {
         bed.Add(Noise(bed.Length, 621, 0.18f).BandPass(420, 0.8f).Tremolo(0.37f, 0.15f));
         bed.Add(Tone(bed.Length, 7600, Wave::Sine, 0.01f, 0.5f, 0.5f));
         bed.Hum(60, 0.05f, 0.4f);
         bed.Ticks(0.37f, 0.12f, 3400, 622);
     }},
    {"gallery", [](Bed& bed)
     {
         bed.Air(781, 0.04f, 300, 0.13f);
         bed.Buzz(0.012f);
         StepsNextDoor(bed);
     }},
    {"ward", [](Bed& bed)
     {
         bed.Hum(60, 0.05f, 0.4f);
         bed.Air(601, 0.08f, 600, 0.13f);
         bed.Beeps(1.15f, 1046, 0.05f, 0.6f);
         bed.Creaks(602, 6, 0.08f);
     }},
    {"hotel", [](Bed& bed)
     {
         bed.Air(821, 0.1f, 450, 0.13f);
         // A chime of two notes, the lower one 0.35 s after the first. The echo comes after the
         // mix so that it repeats both. A bed shorter than 5.4 s has no chime.
         bed.Add(Pluck(1.2f, 1319, Wave::Sine, 0.06f, 0.5f, -1, 0.3f)
                     .Mix(Pluck(1.2f, 1047, Wave::Sine, 0.06f, 0.5f, -1, 0.3f), 0.35f).Echo(0.25f, 0.4f, 0.5f, 0.8f), 5.4f);
         bed.Thuds(822, 6, 0.15f);
     }},
    {"rain", [](Bed& bed)
     {
         bed.Rain(881, 0.16f);
         bed.Drips(882, 0.7f, 0.07f, 1400, 2200, 0.12f);
         bed.Thuds(883, 7, 0.3f);
     }},
    {"garage", [](Bed& bed)
     {
         bed.Buzz(0.025f);
         bed.Drips(871, 2.2f, 0.1f, 1000, 1600, 0.3f);
         bed.Air(872, 0.12f, 140, 0.05f);
     }},
    {"archive", [](Bed& bed)
     {
         bed.Air(641, 0.05f, 350, 0.13f);
         bed.Ticks(1, 0.16f, 1700, 642);
         bed.Creaks(643, 5, 0.12f);
     }},
    {"school", [](Bed& bed)
     {
         bed.Buzz(0.025f);
         bed.Ticks(1, 0.14f, 2300, 801);
         bed.Thuds(802, 7, 0.18f);
     }},
    {"sewers", [](Bed& bed)
     {
         bed.Add(Noise(bed.Length, 711, 0.14f).BandPass(650, 0.6f).Tremolo(0.3f, 0.4f));
         bed.Drips(712, 1, 0.14f, 1100, 1900, 0.18f);
         bed.Knocks(713, 4, 0.14f, 140, 220);
     }},
    {"office", [](Bed& bed)
     {
         bed.Air(631, 0.12f, 500, 0.09f);
         bed.Buzz(0.025f);
         bed.Ticks(1, 0.12f, 2200, 632);
     }},
    {"museum", [](Bed& bed)
     {
         bed.Air(771, 0.05f, 280, 0.13f);
         bed.Ticks(1, 0.12f, 1500, 772);
         bed.Thuds(773, 6, 0.2f);
     }},
    {"studio", [](Bed& bed)
     {
         FastClock(bed);
         bed.Add(Noise(bed.Length, 762, 0.06f).BandPass(900, 1.5f));
         bed.Buzz(0.02f);
     }},
    {"barracks", [](Bed& bed)
     {
         bed.Wind(721, 0.3f, 350);
         bed.Creaks(722, 4, 0.15f);
         bed.Ticks(1, 0.08f, 2000, 723);
     }},
    {"home", [](Bed& bed)
     {
         bed.Hum(55, 0.05f, 0.4f);
         bed.Ticks(1, 0.08f, 2100, 831);
         bed.Add(Noise(bed.Length, 832, 0.03f).BandPass(2200, 0.8f).Tremolo(0.4f, 0.6f));
     }},
    {"decay", [](Bed& bed)
     {
         bed.Add(Tone(bed.Length, 42, Wave::Saw, 0.06f, 1, 1).LowPass(160, 2).Tremolo(0.08f, 0.5f));
         bed.Drips(691, 1.4f, 0.12f, 900, 1500, 0.25f);
         Groans(bed);
     }},
    {"manor", [](Bed& bed)
     {
         bed.Wind(731, 0.25f, 420);
         bed.Ticks(1, 0.2f, 1300, 732);
         bed.Creaks(733, 3.5f, 0.16f);
     }},
    {"attic", [](Bed& bed)
     {
         bed.Wind(741, 0.4f, 500);
         bed.Creaks(742, 3, 0.2f);
         bed.Ticks(0.11f, 0.02f, 4200, 743);
     }},
    {"power", [](Bed& bed)
     {
         bed.Hum(50, 0.12f, 0.8f);
         bed.Add(Tone(bed.Length, 840, Wave::Sine, 0.02f, 0.5f, 0.5f, -1, 0.2f, 0.004f));
         Arcs(bed);
     }},
    {"chapel", [](Bed& bed)
     {
         bed.Air(851, 0.05f, 250, 0.13f);
         // The detuning of 0.4 % makes a slow beat, about once in 2.6 s, like two organ pipes not
         // quite in tune.
         bed.Add(Tone(bed.Length, 98, Wave::Square, 0.015f, 1, 1, -1, 0, 0, 0.004f).LowPass(600).Tremolo(0.06f, 0.6f));
         bed.Add(SoundBank::Crackle(bed.Length, 852), 0, 0.08f);
     }},
};

}

std::optional<Sound> Ambience(std::string_view place, float seconds)
{
    // An unknown name ends here, before any sound is computed.
    const auto found = std::ranges::find(Places, place, &Place::Name);
    if (found == std::end(Places))
        return std::nullopt;
    Bed bed(seconds);
    found->Fill(bed);
    // Mixed is a member, not a local variable, so without the move the samples would be copied.
    // The level is the plain sum of the layers; nothing normalizes it here.
    return std::move(bed.Mixed);
}

}
