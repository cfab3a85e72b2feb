/*
 * Computes one layer of a song as a loop of samples, from the song's data alone. Render picks a
 * function by layer; that function sets up a Score, adds notes and drum hits bar by bar, and ends
 * with Finish, which centres and levels the loop and gives it away. The loop's length depends only
 * on tempo, bars and beats, not on the layer, so that the layers of a song fit on top of each
 * other. Chance is seeded from the song, so the order in which numbers are drawn is part of how it
 * sounds.
 */
#include "platform/audio/Music.h"

#include <numeric>
#include <stdexcept>

#include "base/Math.h"

namespace Zuvo::Platform::Music
{

using namespace Synth;

namespace
{

const MusicScale& ScaleOf(const Song& song)
{
    // A scale that the song brings wins over its Minor flag. It needs seven notes, since PitchOf
    // picks them by 0 to 6.
    return song.Scale ? *song.Scale : song.Minor ? MinorScale : Major;
}

void BellOvertones(Sound& note, const Instrument& ins, float hz)
{
    // The overtones aren't whole multiples of the note, which is what makes it ring like metal.
    // One that would reach 10000 Hz is left out: a note of 2000 Hz gets its 5520 but not its
    // 10800.
    constexpr float Highest = 10000.0f;
    const float seconds = note.Seconds();
    if (hz * 2.76f < Highest)
        note.Mix(Pluck(seconds, hz * 2.76f, Wave::Sine, ins.Gain * ins.Bell, ins.Decay * 0.5f));
    if (hz * 5.4f < Highest)
        note.Mix(Pluck(std::min(seconds, ins.Decay * 1.5f), hz * 5.4f, Wave::Sine, ins.Gain * ins.Bell * 0.45f, ins.Decay * 0.22f));
}

/// Voices spread evenly around the note, each with a vibrato of its own.
Sound Choir(const Instrument& ins, float hz, float seconds)
{
    Sound choir = Silence(seconds);
    for (int i = 0; i < ins.Voices; ++i)
    {
        // Runs from −1 to 1 times Detune: three voices with 0.01 sound at 0.99, 1 and 1.01 times
        // the note. A single voice would divide by zero, so Note calls this only for two or more.
        const float off = (2.0f * i / (ins.Voices - 1) - 1.0f) * ins.Detune;
        choir.Mix(Tone(seconds, hz * (1.0f + off), ins.Wave, ins.Gain / ins.Voices, ins.Attack, ins.Release, -1, 4.4f + 0.85f * i, 0.0045f));
    }
    if (ins.Formant > 0.0f)
    {
        // The copy is taken before the choir is turned down, so the vowel is filtered from the
        // full sound and then laid over the quieter one.
        Sound vowel = choir;
        vowel.BandPass(ins.Formant, 1.1f);
        choir.Gain(0.45f).Mix(vowel, 0.0f, 1.3f);
    }
    return choir;
}

Sound Note(const Instrument& ins, float hz, float seconds)
{
    Sound note;
    // A decay makes it a struck note, which ends after four decays however long it is asked for:
    // 0.36 seconds for a decay of 0.09. Without one, the note is held for the whole time.
    if (ins.Decay > 0.0f)
    {
        note = Pluck(std::min(seconds + 0.05f, 4.0f * ins.Decay), hz, ins.Wave, ins.Gain, ins.Decay, -1, ins.Partial2);
        if (ins.Bell > 0.0f)
            BellOvertones(note, ins, hz);
    }
    else if (ins.Voices >= 2)
        note = Choir(ins, hz, seconds);
    else if (ins.Vibrato > 0.0f)
        note = Tone(seconds, hz, ins.Wave, ins.Gain, ins.Attack, ins.Release, -1, 5.5f, ins.Vibrato, ins.Detune);
    else
        note = Tone(seconds, hz, ins.Wave, ins.Gain, ins.Attack, ins.Release, -1, 5, ins.Detune > 0.0f ? 0.004f : 0.0f, ins.Detune);
    if (ins.Cutoff > 0.0f && ins.Cutoff < 8000.0f)
        note.LowPass(ins.Cutoff);
    return ins.Echo > 0.0f ? note.Echo(0.26f, 0.45f, ins.Echo, 0.8f) : note;
}

/// Some songs lie so low that their bass would only rattle: below the lowest string of a double bass, it plays octaves higher.
int Audible(int midi)
{
    constexpr int Lowest = 28;
    // May take more than one octave: 15 becomes 27, still too low, and then 39. The note keeps its
    // name.
    while (midi < Lowest)
        midi += 12;
    return midi;
}

/// The loop of one layer while its notes are written. Times are seconds from its start, steps are half beats.
///
/// What rings past the end goes on at the beginning, so the loop has no join to hear. Tones that never stop last a Ramp
/// longer than the loop and blend into themselves; the beats share what is left of the song's length.
class Score
{
public:
    // Factor and offset differ from one render function to the next, so that the layers of a song
    // don't all follow the same run of chance.
    Score(const Song& song, uint64_t seedFactor, uint64_t seedOffset)
        : Of(song), Steps(2 * song.BeatsPerBar), Chance(static_cast<uint64_t>(song.Seed) * seedFactor + seedOffset)
    {
        if (song.Progression.empty())
            throw std::invalid_argument("A song without chords");
        const int beats = song.BeatsPerBar * song.Bars;
        Length = 60.0f / song.Bpm * beats;
        Ramp = std::min(30.0f / song.Bpm, 0.25f);
        const int whole = Samples(Length);
        // Each layer has to arrive at the same number of samples here, because the AudioDirector
        // doesn't join one that differs from the calm layer. The cap keeps at least half of a very
        // short song.
        _loop.Samples.resize(whole - std::min(Samples(Ramp), whole / 2));
        // Taken from the shortened loop, so that the bars fill it exactly. Eight bars of four
        // beats at 120 a minute last 16 seconds; less a Ramp of 0.25 that is 15.75, and a beat
        // lasts 0.492 seconds instead of 0.5.
        Beat = _loop.Seconds() / beats;
        Step = Beat * 0.5f;
        Bar = Beat * song.BeatsPerBar;
        LastBeat = Bar - Beat;
    }

    // Kept by reference: the song has to outlive the score.
    const Song& Of;
    const int Steps;    ///< In a bar.
    float Beat, Step, Bar;
    float LastBeat;     ///< Where it begins within its bar.
    float Length, Ramp;
    Random Chance;

    /// Degree of a bar's chord, also of the bar after the last.
    int Chord(int bar) const { return Of.Progression[bar % Of.Progression.size()]; }
    int Pitch(int degree, int octave) const { return Audible(PitchOf(Of, degree, octave)); }
    float Hz(int semitonesAboveRoot) const { return NoteHz(Audible(Of.Root + semitonesAboveRoot)); }
    /// Odd steps come late.
    float Swing(int step) const { return step % 2 == 1 ? Step * Of.Swing : 0.0f; }

    void Hit(const Sound& hit, float at, float gain = 1.0f)
    {
        // A start past the end wraps round like the sound itself, but it must not be negative,
        // since it becomes an unsigned index.
        size_t to = static_cast<size_t>(std::lrint(at * Rate)) % _loop.Size();
        for (const float x : hit.Samples)
        {
            _loop.Samples[to] += x * gain;
            if (++to == _loop.Size())
                to = 0;
        }
    }
    void Play(const Instrument& ins, int midi, float at, float seconds) { Hit(Note(ins, NoteHz(midi), seconds), at); }
    void PlayTriad(const Instrument& ins, int root, float at, float seconds, int semitones = 0)
    {
        // Every other degree of the scale, so the song's own scale decides whether the chord is
        // major or minor. `semitones` shifts the finished notes and may leave the scale.
        for (const int third : {0, 2, 4})
            Play(ins, Pitch(root + third, 0) + semitones, at, seconds);
    }
    /// A low saw that sounds all the time.
    void Growl(int semitones, float amp, float cutoff, float tremoloHz, float depth)
    {
        Hit(Tone(Length, Hz(semitones), Wave::Saw, amp, Ramp, Ramp, -1, 0, 0, 0.004f).LowPass(cutoff).Tremolo(tremoloHz, depth), 0);
    }

    Sound Finish(float peak)
    {
        // Pulse waves lean to one side. Together they would push the loop so far off its middle that it clicks when it starts or stops.
        const float lean = std::accumulate(_loop.Samples.begin(), _loop.Samples.end(), 0.0f) / static_cast<float>(_loop.Size());
        for (float& sample : _loop.Samples)
            sample -= lean;
        // The peak is set after centring, or the lean would count as loudness. The loop is then
        // moved out, so nothing can be written to this score any more.
        _loop.Soften().Normalize(peak);
        return std::move(_loop);
    }

private:
    Sound _loop;
};

// Drums, one hit each.

Sound Kick()
{
    // The drop from 150 towards 45 Hz makes it a thump rather than a tone.
    return Pluck(0.25f, 150, Wave::Sine, 0.9f, 0.09f, 45);
}

Sound Snare(uint64_t seed)
{
    // Filtered noise for the rattle, a short falling sine for the skin. Callers draw a new seed
    // for each hit, so that no two in a row are the same noise.
    return Noise(0.16f, seed, 0.6f).HighPass(900).Fade(0.001f, 0.12f).Mix(Pluck(0.12f, 200, Wave::Sine, 0.5f, 0.05f, 120));
}

Sound Hat(uint64_t seed, float seconds)
{
    return Noise(seconds, seed, 0.5f).HighPass(5000).Fade(0.001f, 0.8f * seconds);
}

Sound Tom(float hz, uint64_t seed)
{
    // Falls to 0.62 of its pitch: a tom of 140 Hz ends near 87. The brief noise is the stick.
    return Pluck(0.32f, hz, Wave::Sine, 0.8f, 0.11f, 0.62f * hz)
        .Mix(Noise(0.03f, seed, 0.5f).BandPass(1800, 1.5f).Fade(0.0005f, 0.025f));
}

Sound LowDrum(float hz, uint64_t seed)
{
    // The higher a part lies, the quieter and shorter it is, so the hit starts bright and leaves
    // only the low tone.
    return Pluck(0.42f, hz, Wave::Sine, 0.7f, 0.13f, 0.72f * hz)
        .Mix(Pluck(0.18f, 2.4f * hz, Wave::Triangle, 0.36f, 0.045f, 1.9f * hz))
        .Mix(Pluck(0.1f, 4.3f * hz, Wave::Triangle, 0.14f, 0.03f, 3.6f * hz))
        .Mix(Noise(0.03f, seed, 0.55f).BandPass(1100, 1.3f).Fade(0.0005f, 0.025f));
}

Sound Ember(uint64_t seed)
{
    // The seed also picks one of nine pitches, from 2900 to 4020 Hz in steps of 140.
    return Pluck(0.08f, static_cast<float>(2900 + 140 * (seed % 9)), Wave::Sine, 0.3f, 0.018f)
        .Mix(Noise(0.012f, seed, 0.5f).BandPass(2100, 1.6f).Fade(0.0005f, 0.01f));
}

Sound Bone(uint64_t seed, float pitch)
{
    // `pitch` scales tones and noise alike, so the whole knock moves: at 1.45 it starts at 1276
    // Hz.
    return Pluck(0.05f, 880 * pitch, Wave::Triangle, 0.5f, 0.012f, 760 * pitch, 0.4f)
        .Mix(Noise(0.012f, seed, 0.45f).BandPass(2300 * pitch, 2).Fade(0.0005f, 0.01f));
}

Sound Woodblock(uint64_t seed)
{
    return Pluck(0.06f, 1250, Wave::Sine, 0.5f, 0.012f).Mix(Noise(0.012f, seed, 0.4f).BandPass(2400, 2).Fade(0.0005f, 0.01f));
}

Sound MarchSnare(uint64_t seed, float seconds)
{
    // The tone is capped by the hit's length, or it would outlast the noise in strokes as short as
    // 0.04 seconds.
    return Noise(seconds, seed, 0.5f).HighPass(1600).Fade(0.0008f, 0.85f * seconds)
        .Mix(Pluck(std::min(seconds, 0.06f), 240, Wave::Sine, 0.35f, 0.025f, 170));
}

// Calm: the normal music.

void PlayBass(Score& score, const Instrument& bass, int chord, float start)
{
    // A driving bass plays each step and goes to the chord's fifth on the seventh. A bar of three
    // beats has only six steps, so it stays on the root there. The other kind plays every second
    // beat, first the root, then the fifth.
    if (score.Of.DrivingBass)
        for (int j = 0; j < score.Steps; ++j)
            score.Play(bass, score.Pitch(j % 8 == 6 ? chord + 4 : chord, -2), start + score.Step * j + score.Swing(j), 0.9f * score.Step);
    else
        for (int j = 0; j < score.Of.BeatsPerBar; j += 2)
            score.Play(bass, score.Pitch(j == 0 ? chord : chord + 4, -2), start + score.Beat * j, 1.6f * score.Beat);
}

void PlayChords(Score& score, const Instrument& pad, int chord, float start)
{
    // Degree 7 is the root an octave up. The roll starts afresh with each bar, so eight steps play
    // 0 2 4 7 4 2 0 2. An arpeggio goes before stabs if a song has both.
    constexpr int Roll[] = {0, 2, 4, 7, 4, 2};
    if (score.Of.Arpeggio)
        for (int j = 0; j < score.Steps; ++j)
            score.Play(pad, score.Pitch(chord + Roll[j % 6], 0), start + score.Step * j + score.Swing(j), 1.8f * score.Step);
    else if (score.Of.Stabs)
        for (int j = 1; j < score.Of.BeatsPerBar; ++j)
            score.PlayTriad(pad, chord, start + score.Beat * j, score.Step);
    else
        score.PlayTriad(pad, chord, start, score.Bar);
}

void PlayDrums(Score& score, float start)
{
    // The melody draws from the same chance after all drums are written, so one draw more or less
    // in here also changes the tune of the song.
    Random& chance = score.Chance;
    const int beats = score.Of.BeatsPerBar;
    for (int j = 0; j < beats; ++j)
    {
        const float t = start + score.Beat * j, offBeat = t + score.Step, swung = offBeat + score.Step * score.Of.Swing;
        // The first beat and the middle one, if there is one: beats 0 and 2 of four, but only 0 of
        // three.
        const bool accent = j == 0 || 2 * j == beats, last = j == beats - 1;
        switch (score.Of.Drums)
        {
        case 2:
            score.Hit(j % 2 == 0 ? Kick() : Snare(chance.Next()), t, j % 2 == 0 ? 0.8f : 0.5f);
            score.Hit(Hat(chance.Next(), 0.045f), t, 0.18f);
            score.Hit(Hat(chance.Next(), 0.045f), swung, 0.12f);
            break;
        case 3:
            score.Hit(Tom(accent ? 140 : 210, chance.Next()), t, accent ? 0.5f : 0.34f);
            if (last)
                score.Hit(Tom(250, chance.Next()), swung, 0.28f);
            score.Hit(Hat(chance.Next(), 0.06f), swung, 0.1f);
            break;
        case 4:
            score.Hit(LowDrum(accent ? 92 : 138, chance.Next()), t, accent ? 0.36f : 0.21f);
            if (last)
                score.Hit(LowDrum(118, chance.Next()), swung, 0.23f);
            // Half of the beats get an ember; of those, half come on the swung off-beat and half
            // another half step later.
            if (chance.NextDouble() < 0.5)
            {
                const float late = chance.NextDouble() < 0.5 ? 0.0f : 0.5f * score.Step;
                score.Hit(Ember(chance.Next()), swung + late, 0.2f);
            }
            break;
        case 5:
            if (j % 2 == 1)
                score.Hit(Bone(chance.Next(), 1), t, 0.42f);
            score.Hit(Bone(chance.Next(), 1.45f), swung, 0.18f);
            // The last beat ends in a rattle of three more bones, at 1.37, 1.49 and 1.61 times the
            // pitch.
            for (int k = 1; last && k <= 3; ++k)
                score.Hit(Bone(chance.Next(), 1.25f + 0.12f * k), swung + 0.25f * score.Step * k, 0.14f);
            break;
        default:
            score.Hit(Hat(chance.Next(), 0.07f), offBeat, 0.1f);
        }
    }
}

/// Wanders by small steps and comes home to the chord with every bar.
void PlayMelody(Score& score, const Instrument& lead)
{
    constexpr int Highest = 11;
    Random& chance = score.Chance;
    int degree = 4, hold = 0;
    for (int step = 0; step < score.Of.Bars * score.Steps; ++step)
    {
        // Asked before anything else, so a note held across the bar line also swallows the first
        // step of the new bar, and that bar doesn't pull the tune back to its chord.
        if (hold >= 1)
        {
            --hold;
            continue;
        }
        const bool first = step % score.Steps == 0;
        // Density thins out all steps but a bar's first, which doesn't even draw a number for it.
        if (!first && chance.NextDouble() > score.Of.Density)
            continue;
        degree += chance.Range(-2, 3);
        if (first)
        {
            // The nearest tone of the chord wins, and of two equally near the one listed first.
            // Over chord 0, degree 5 goes to 4, one step away; degree 3 lies between 2 and 4 and
            // goes to 2.
            const int chord = score.Chord(step / score.Steps), tones[] = {chord, chord + 2, chord + 4, chord + 7, chord - 3};
            degree = *std::min_element(std::begin(tones), std::end(tones),
                                       [&](int a, int b) { return std::abs(a - degree) < std::abs(b - degree); });
        }
        degree = std::clamp(degree, 0, Highest);
        // Counts the further steps that the note covers, hence the added one in its length: a hold
        // of 2 sounds for three steps.
        hold = chance.Below(score.Of.LeadHold);
        score.Play(lead, score.Pitch(degree, score.Of.LeadOctave), score.Step * step + score.Swing(step), score.Step * (hold + 1));
    }
}

Sound RenderCalm(const Song& song)
{
    // An instrument that the song lacks leaves out its part. The melody isn't written bar by bar
    // like the rest, because its degree and hold carry over from one bar to the next.
    Score score(song, 1, 0);
    if (song.Drone > 0.0f)
        score.Hit(Tone(score.Length, score.Hz(-24), Wave::Saw, song.Drone, score.Ramp, score.Ramp, -1, 0, 0, 0.006f)
                      .LowPass(220, 2).Tremolo(0.09f, 0.4f), 0);
    for (int bar = 0; bar < song.Bars; ++bar)
    {
        const int chord = score.Chord(bar);
        const float start = score.Bar * bar;
        if (song.Bass)
            PlayBass(score, *song.Bass, chord, start);
        if (song.Pad)
            PlayChords(score, *song.Pad, chord, start);
        if (song.Drums > 0)
            PlayDrums(score, start);
    }
    if (song.Lead)
        PlayMelody(score, *song.Lead);
    return score.Finish(0.8f);
}

// Tense: danger is near.

Sound RenderTiptoe(const Song& song)
{
    const Instrument steps{.Decay = 0.09f, .Gain = 0.34f, .Cutoff = 1600}, answer{.Decay = 0.06f, .Gain = 0.24f, .Cutoff = 2600};
    Score score(song, 7, 3);
    for (int bar = 0; bar < song.Bars; ++bar)
    {
        const int chord = score.Chord(bar), next = score.Chord(bar + 1);
        const float start = score.Bar * bar;
        for (int g = 0; g < score.Steps; ++g)
        {
            const float t = start + score.Step * g + score.Swing(g);
            // In a bar of four beats, steps 0 and 4 take the root, 2 and 6 the fifth, and 7 leads
            // on to the next bar. Steps 1, 3 and 5 may answer an octave higher.
            if (g % 2 == 0)
                score.Play(steps, score.Pitch(g % 4 == 2 ? chord + 4 : chord, 0), t, 0.5f * score.Step);
            else if (g == score.Steps - 1)
                score.Play(steps, score.Pitch(next, 0) - 1, t, 0.5f * score.Step);    // Leans on the next bar's chord.
            else if (score.Chance.NextDouble() < 0.55)
                score.Play(answer, score.Pitch(chord + 2 + 2 * score.Chance.Below(2), 1), t, 0.4f * score.Step);
        }
        for (int j = 1; j < song.BeatsPerBar; ++j)
            score.Hit(Woodblock(score.Chance.Next()), start + score.Beat * j, 0.55f);
    }
    return score.Finish(0.7f);
}

Sound RenderTense(const Song& song)
{
    // Returns early because it sets up a score of its own and goes without the high tones and the
    // growl that all other kinds get below.
    if (song.Tense == 4)
        return RenderTiptoe(song);

    const Instrument bass{.Wave = Wave::Saw, .Decay = 0.16f, .Gain = 0.2f, .Cutoff = 520};
    Score score(song, 7, 1);
    for (int bar = 0; bar < song.Bars; ++bar)
    {
        const int chord = score.Chord(bar);
        const float start = score.Bar * bar;
        switch (song.Tense)
        {
        case 1:    // A heartbeat.
            for (int j = 0; j < song.BeatsPerBar; ++j)
            {
                const float t = start + score.Beat * j;
                score.Hit(Pluck(0.22f, 62, Wave::Sine, 0.8f, 0.08f, 40), t);
                // The second thump follows after 0.3 of a beat, but no later than 0.24 seconds.
                // The cap takes over when a beat lasts longer than 0.8 seconds, where the pair
                // would otherwise fall apart into two separate beats.
                score.Hit(Pluck(0.18f, 56, Wave::Sine, 0.55f, 0.07f, 38), t + std::min(0.3f * score.Beat, 0.24f));
            }
            break;
        case 2:    // A clock.
            for (int j = 0; j < song.BeatsPerBar; ++j)
                score.Hit(Noise(0.03f, score.Chance.Next(), 0.6f).BandPass(j == 0 ? 1400 : 2600, 3).Fade(0.001f, 0.025f),
                          start + score.Beat * j, j == 0 ? 0.7f : 0.45f);
            score.Play(bass, score.Pitch(chord, -2), start, score.Beat);
            break;
        case 3:    // A bell.
            score.Hit(Pluck(std::min(score.Bar, 2.4f), NoteHz(score.Pitch(chord, -1)), Wave::Sine, 0.5f, 0.9f, -1, 0.6f)
                          .Echo(0.3f, 0.35f, 0.4f), start);
            break;
        default:
            // Also taken for values without a case of their own: a bass on each step, with the
            // fifth on every fourth.
            for (int j = 0; j < score.Steps; ++j)
                score.Play(bass, score.Pitch(j % 4 == 3 ? chord + 4 : chord, -2), start + score.Step * j, 0.85f * score.Step);
        }
    }
    // Two high tones that rub against each other.
    score.Hit(Tone(score.Length, score.Hz(24), Wave::Sine, 0.05f, score.Ramp, score.Ramp)
                  .Mix(Tone(score.Length, score.Hz(25), Wave::Sine, 0.04f, score.Ramp, score.Ramp)).Tremolo(0.23f, 0.6f), 0);
    score.Growl(-12, 0.08f, 600, 7, 0.55f);
    return score.Finish(0.72f);
}

// Chase: somebody is after the player.

Sound RenderCartoonChase(const Song& song)
{
    const Instrument bass{.Decay = 0.12f, .Gain = 0.3f, .Cutoff = 1200};
    const Instrument brass{.Wave = Wave::Saw, .Attack = 0.006f, .Release = 0.08f, .Gain = 0.1f, .Cutoff = 2400, .Detune = 0.006f};
    const Instrument xylophone{.Wave = Wave::Sine, .Decay = 0.1f, .Gain = 0.26f, .Cutoff = 6000, .Partial2 = 0.6f};
    Score score(song, 13, 9);
    for (int bar = 0; bar < song.Bars; ++bar)
    {
        const int chord = score.Chord(bar);
        const float start = score.Bar * bar;
        for (int j = 0; j < song.BeatsPerBar; ++j)
        {
            const float t = start + score.Beat * j, offBeat = t + score.Step;
            const bool backBeat = j % 2 == 1;
            score.Hit(Kick(), t, backBeat ? 0.42f : 0.6f);
            if (backBeat)
                score.Hit(Snare(score.Chance.Next()), t, 0.5f);
            score.Hit(Hat(score.Chance.Next(), 0.045f), t, 0.18f);
            score.Hit(Hat(score.Chance.Next(), 0.045f), offBeat, 0.12f);
            // Low on the beat, an octave higher off it. In very low songs both may land on one
            // note: 20 is lifted to 32, where its upper octave already lies.
            score.Play(bass, score.Pitch(chord, -2), t, 0.8f * score.Step);
            score.Play(bass, score.Pitch(chord, -1), offBeat, 0.8f * score.Step);
            if (backBeat)
                score.PlayTriad(brass, chord, offBeat, 0.7f * score.Step);
        }
        // Every second bar runs up the scale over its last two beats.
        for (int k = 0; bar % 2 == 1 && song.BeatsPerBar > 1 && k < 8; ++k)
            score.Play(xylophone, score.Pitch(chord + k, 1), start + score.LastBeat + score.Beat * (0.25f * k - 1), 0.25f * score.Beat);
        // Comes in bars 3, 7 and so on, so a song of fewer than four bars has none. It slides up
        // an octave within the last beat.
        if (bar % 4 == 3)    // A slide whistle.
            score.Hit(Tone(score.Beat, score.Hz(12), Wave::Sine, 0.07f, 0.02f, 0.08f, 2 * score.Hz(12), 6, 0.01f),
                      start + score.LastBeat);
    }
    return score.Finish(0.8f);
}

void PlayAlarm(Score& score, int low, float start)
{
    const Instrument pulse{.Wave = Wave::Saw, .Attack = 0.01f, .Release = 0.05f, .Gain = 0.06f, .Cutoff = 2600, .Detune = 0.008f};
    // The upper two lie a semitone and a tritone above the lowest. They swell for 0.8 of the bar
    // and then break off within 0.05 seconds, so each bar builds up anew.
    for (const int semitones : {24, 25, 30})
        score.Hit(Tone(score.Bar, NoteHz(low + semitones), Wave::Saw, 0.035f, 0.8f * score.Bar, 0.05f, -1, 0, 0, 0.006f)
                      .LowPass(3200).Tremolo(12, 0.7f), start);
    // `low` has been lifted already, but going an octave down from it may end too deep again,
    // hence Audible once more.
    for (int j = 0; j < score.Steps; ++j)
        score.Play(pulse, Audible(low - 12), start + score.Step * j, 0.45f * score.Step);
}

void PlayScramble(Score& score, int low, float start)
{
    Random& chance = score.Chance;
    for (int j = 0; j < score.Of.BeatsPerBar; ++j)
    {
        // Each off-beat gets noise, filter and pitch of its own, so that it sounds like things
        // falling rather than a drum.
        Sound clatter = Noise(0.16f, chance.Next(), 0.5f);
        clatter.BandPass(2100 + 900 * chance.NextFloat(), 6)
            .Mix(Pluck(0.16f, 830 + 300 * chance.NextFloat(), Wave::Triangle, 0.3f, 0.05f, -1, 0.7f)).Fade(0.001f, 0.12f);
        score.Hit(clatter, start + score.Beat * j + score.Step, 0.55f);
    }
    // The bass slides up a semitone in each bar.
    const int bass = Audible(low - 12);
    // Both ends come from the note that was already lifted. Lifted one by one they could be torn
    // apart: 27 would go to 39 while 28 stays.
    score.Hit(Tone(score.Bar, NoteHz(bass), Wave::Square, 0.05f, 0.05f, 0.1f, NoteHz(bass + 1)).LowPass(450), start);
}

void PlayDissonance(Score& score, int low, float start)
{
    const Instrument stab{.Wave = Wave::Saw, .Attack = 0.008f, .Release = 0.35f, .Gain = 0.13f, .Cutoff = 1900, .Detune = 0.01f};
    // A semitone and a tritone over the low note. The stab comes on the first beat and again on
    // the bar's last step, where it runs into the next bar.
    for (const int semitones : {0, 1, 6})
    {
        score.Play(stab, low + semitones, start, 0.9f * score.Beat);
        score.Play(stab, low + semitones, start + score.LastBeat + score.Step, 0.9f * score.Step);
    }
}

Sound RenderChase(const Song& song)
{
    if (song.Chase == 3)
        return RenderCartoonChase(song);

    // Drums, climbing tone and growl are the same for all kinds but the cartoon; only the part in
    // the middle is chosen by the song.
    Score score(song, 13, 5);
    for (int bar = 0; bar < song.Bars; ++bar)
    {
        const float start = score.Bar * bar;
        for (int j = 0; j < song.BeatsPerBar; ++j)
        {
            const float t = start + score.Beat * j;
            score.Hit(Kick(), t, 0.85f);
            // Odd beats get the snare, even ones a second kick three quarters of the way to the
            // next beat, which gives the rhythm its gallop.
            if (j % 2 == 1)
                score.Hit(Snare(score.Chance.Next()), t, 0.6f);
            else
                score.Hit(Kick(), t + score.Step + 0.25f * score.Beat, 0.5f);
            for (int k = 0; k < 4; ++k)
                score.Hit(Hat(score.Chance.Next(), 0.045f), t + 0.25f * score.Beat * k, k == 0 ? 0.2f : 0.12f);
        }
        // Each step starts 12 Hz lower than the one before: over four beats from 190 down to 106.
        for (int j = 0; bar % 4 == 3 && j < score.Steps; ++j)    // Toms fall down the stairs.
            score.Hit(Pluck(0.2f, 190 - 12 * j, Wave::Sine, 0.6f, 0.08f, 90 - 5 * j), start + score.Step * j, 0.5f);

        const int low = score.Pitch(score.Chord(bar), -1);
        if (song.Chase == 1)
            PlayAlarm(score, low, start);
        else if (song.Chase == 2)
            PlayScramble(score, low, start);
        else
            PlayDissonance(score, low, start);

        // In a song with an odd number of bars, the last climb gets only one. A longer one would
        // run past the end and over the loop's beginning.
        if (bar % 2 == 0)    // Climbs an octave over two bars.
            score.Hit(Tone(score.Bar * std::min(2, song.Bars - bar), score.Hz(12), Wave::Sine, 0.04f, 0.3f, 0.2f, 2 * score.Hz(12)),
                      start);
    }
    score.Growl(-12, 0.06f, 700, 9, 0.6f);
    return score.Finish(0.8f);
}

// Raid: a march.

/// The march's tune: a fife, a horn call or a fanfare by turns.
void PlayFifeAndFanfare(Score& score, const Instrument& brass, int bar)
{
    const Instrument fife{.Wave = Wave::Square, .Attack = 0.002f, .Release = 0.015f, .Gain = 0.045f, .Cutoff = 4000};
    const int chord = score.Chord(bar), next = score.Chord(bar + 1);
    const float start = score.Bar * bar, sixteenth = 0.25f * score.Beat;
    const bool ends = bar % 4 == 3;
    // The fife starts on the second beat and has eight sixteenths, which fill two beats, so it
    // needs a bar of at least three. In such songs, four bars go horn, fife, horn, then fife and
    // fanfare together. Shorter bars have the horn three times and then the fanfare alone.
    if (score.Of.BeatsPerBar > 2 && bar % 2 == 1)
    {
        for (int k = 0; k < 8; ++k)
            if (score.Chance.NextDouble() >= 0.3)
                score.Play(fife, score.Pitch(chord + 2 * score.Chance.Below(4), 2), start + score.Beat + sixteenth * k, 0.6f * sixteenth);
    }
    else if (!ends)
    {
        // Glides from the chord's third to its fifth, starting on the second beat and ending with
        // the bar at the latest.
        const float from = NoteHz(score.Pitch(chord + 2, 1)), to = NoteHz(score.Pitch(chord + 4, 1));
        score.Hit(Tone(std::min(2.5f * score.Beat, score.LastBeat), from, Wave::Sine, 0.07f, 0.08f, 0.15f, to, 6.5f, 0.018f),
                  start + score.Beat);
    }
    if (ends)
    {
        // Two short notes, half a beat before the last beat and on it. The chord then falls on the
        // bar's last step, a semitone below the next chord, so that the next bar resolves it.
        const float t = start + score.LastBeat - score.Step;
        score.Play(brass, score.Pitch(chord + 4, 0), t, 0.6f * score.Step);
        score.Play(brass, score.Pitch(chord + 4, 0), t + score.Step, 0.6f * score.Step);
        score.PlayTriad(brass, next, t + score.Beat, 0.95f * score.Step, -1);
    }
}

Sound RenderRaid(const Song& song)
{
    const Instrument bass{.Wave = Wave::Square, .Decay = 0.1f, .Gain = 0.2f, .Cutoff = 1100};
    const Instrument brass{.Wave = Wave::Saw, .Attack = 0.006f, .Release = 0.07f, .Gain = 0.1f, .Cutoff = 2200, .Detune = 0.006f};
    Score score(song, 17, 11);
    for (int bar = 0; bar < song.Bars; ++bar)
    {
        const int chord = score.Chord(bar);
        const float start = score.Bar * bar, lastBeat = start + score.LastBeat;
        for (int j = 0; j < song.BeatsPerBar; ++j)
        {
            const float t = start + score.Beat * j;
            const bool leads = song.Raid == 1 && j == song.BeatsPerBar - 1;    // A semitone below the next chord.
            // Even beats take the root, odd ones the fifth. The leading note has the semitone
            // taken off after Pitch, since it need not belong to the scale.
            const int midi = leads ? score.Pitch(score.Chord(bar + 1), -1) - 1 : score.Pitch(chord + 4 * (j % 2), -1);
            score.Play(bass, midi, t, 0.6f * score.Step);
            if (j % 2 == 1)
                score.Hit(MarchSnare(score.Chance.Next(), 0.04f), t, 0.16f);
        }
        // Every fourth bar ends in a roll of eight strokes that grows from 0.2 to 0.445. The
        // others end in three strokes over the last half beat, a third of it apart, with the last
        // one louder.
        if (bar % 4 == 3)
            for (int k = 0; k < 8; ++k)
                score.Hit(MarchSnare(score.Chance.Next(), 0.07f), lastBeat + 0.125f * score.Beat * k, 0.2f + 0.035f * k);
        else
            for (const auto& [late, gain] : {std::pair{0.0f, 0.24f}, {score.Step / 3, 0.24f}, {score.Beat / 3, 0.34f}})
                score.Hit(MarchSnare(score.Chance.Next(), 0.07f), lastBeat + score.Step + late, gain);
        // Only kind 1 has a tune; the others mark each bar with one short chord.
        if (song.Raid == 1)
            PlayFifeAndFanfare(score, brass, bar);
        else
            score.PlayTriad(brass, chord, start, 0.9f * score.Step);
    }
    return score.Finish(0.7f);
}

}

Sound Render(const Song& song, MusicLayer layer)
{
    // Each call computes the layer from scratch and keeps nothing. A value without a case gives
    // the calm layer, the one that a tune starts with.
    switch (layer)
    {
    case MusicLayer::Tense:
        return RenderTense(song);
    case MusicLayer::Chase:
        return RenderChase(song);
    case MusicLayer::Raid:
        return RenderRaid(song);
    default:
        return RenderCalm(song);
    }
}

int PitchOf(const Song& song, int degree, int octave)
{
    // In C++ the remainder of a negative number is negative, so 7 is added to get a valid index.
    // Degree −1 gives step 6 and one octave down, the seventh just below the root; degree 9 gives
    // step 2 one octave up.
    const int step = (degree % 7 + 7) % 7;
    return song.Root + 12 * (octave + (degree - step) / 7) + ScaleOf(song)[static_cast<size_t>(step)];
}

}
