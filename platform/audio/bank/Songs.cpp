#include <utility>

#include "base/Text.h"
#include "platform/audio/MusicStyles.h"
#include "platform/audio/bank/SoundBank.h"

namespace Zuvo::Platform::SoundBank
{

namespace
{

using enum Wave;

const std::pair<std::string_view, Song> NamedSongs[] = {
    {"parkour",
     {.Bpm = 150, .BeatsPerBar = 3, .Root = 60, .Seed = 3, .Progression = {0, 0, 4, 4, 0, 3, 4, 0},
      .Bass = Instrument{.Wave = Triangle, .Attack = 0.01, .Release = 0.1, .Gain = 0.3, .Cutoff = 700},
      .Pad = Instrument{.Wave = Square, .Attack = 0.01, .Release = 0.05, .Gain = 0.1, .Cutoff = 2200, .Detune = 0.008},
      .Lead = Instrument{.Wave = Square, .Attack = 0.01, .Release = 0.06, .Gain = 0.13, .Cutoff = 2600, .Detune = 0.011},
      .Stabs = true, .Density = 0.75, .LeadHold = 2, .LeadOctave = 1}},
    {"mystery",
     {.Bpm = 68, .Root = 52, .Minor = true, .Seed = 4, .Progression = {0, 3, 5, 4},
      .Pad = Instrument{.Wave = Sine, .Attack = 1.5, .Release = 1.5, .Gain = 0.1, .Detune = 0.004},
      .Lead = Instrument{.Wave = Sine, .Decay = 0.9, .Gain = 0.22, .Partial2 = 0.35, .Echo = 0.5},
      .Density = 0.25, .LeadHold = 3, .LeadOctave = 2}},
    {"creative",
     {.Bpm = 92, .Root = 55, .Seed = 5, .Progression = {0, 3, 5, 4},
      .Bass = Instrument{.Wave = Sine, .Attack = 0.02, .Release = 0.3, .Gain = 0.26},
      .Pad = Instrument{.Wave = Triangle, .Attack = 0.8, .Release = 0.8, .Gain = 0.08, .Cutoff = 1500, .Detune = 0.005},
      .Lead = Instrument{.Wave = Triangle, .Decay = 0.45, .Gain = 0.22, .Cutoff = 2500, .Echo = 0.3},
      .Density = 0.5, .LeadHold = 2, .LeadOctave = 1, .Drums = 1, .Swing = 0.12}},
    {"scp244",
     {.Bpm = 58, .Root = 52, .Minor = true, .Seed = 244, .Progression = {0, 6, 5, 4, 0, 3, 5, 6},
      .Bass = Instrument{.Wave = Sine, .Attack = 0.6, .Release = 0.8, .Gain = 0.16, .Cutoff = 500},
      .Pad = Instrument{.Wave = Triangle, .Attack = 1.6, .Release = 1.6, .Gain = 0.07, .Cutoff = 1400, .Detune = 0.006},
      .Lead = Instrument{.Wave = Sine, .Decay = 0.9, .Gain = 0.18, .Detune = 0.004, .Partial2 = 0.35, .Echo = 0.5},
      .Density = 0.25, .LeadHold = 3, .LeadOctave = 2}},
    {"gloamforge",
     {.Bpm = 66, .BeatsPerBar = 3, .Root = 57, .Minor = true, .Seed = 8, .Progression = {0, 5, 3, 4, 0, 5, 6, 4},
      .Pad = Instrument{.Wave = Sine, .Attack = 1.4, .Release = 1.4, .Gain = 0.09, .Detune = 0.009},
      .Lead = Instrument{.Wave = Sine, .Decay = 0.7, .Gain = 0.2, .Detune = 0.006, .Partial2 = 0.5, .Echo = 0.45},
      .Density = 0.3, .LeadHold = 2, .LeadOctave = 2}},
    {"scp125",
     {.Bpm = 72, .BeatsPerBar = 3, .Root = 59, .Minor = true, .Seed = 125, .Progression = {0, 3, 6, 4, 0, 5, 3, 4},
      .Bass = Instrument{.Wave = Sine, .Attack = 0.4, .Release = 0.6, .Gain = 0.14, .Cutoff = 450},
      .Pad = Instrument{.Wave = Triangle, .Attack = 1.4, .Release = 1.4, .Gain = 0.06, .Cutoff = 1200, .Detune = 0.008},
      .Lead = Instrument{.Wave = Sine, .Decay = 0.5, .Gain = 0.17, .Detune = 0.003, .Partial2 = 0.45, .Echo = 0.6},
      .Density = 0.4, .LeadHold = 1, .LeadOctave = 2}},
    {"vantorbel",
     {.Bpm = 128, .Root = 45, .Minor = true, .Seed = 7, .Progression = {0, 0, 5, 6},
      .Bass = Instrument{.Wave = Saw, .Attack = 0.005, .Release = 0.05, .Gain = 0.28, .Cutoff = 600},
      .Pad = Instrument{.Wave = Saw, .Attack = 0.3, .Release = 0.3, .Gain = 0.06, .Cutoff = 900, .Detune = 0.01},
      .Lead = Instrument{.Wave = Pulse, .Attack = 0.005, .Release = 0.05, .Gain = 0.12, .Cutoff = 3000},
      .DrivingBass = true, .Density = 0.85, .LeadHold = 1, .LeadOctave = 2, .Drums = 2}},
    {"scp265",
     {.Bpm = 84, .BeatsPerBar = 3, .Root = 50, .Minor = true, .Seed = 265, .Progression = {0, 5, 3, 4, 0, 3, 6, 4},
      .Bass = Instrument{.Wave = Triangle, .Attack = 0.01, .Release = 0.2, .Gain = 0.2, .Cutoff = 600},
      .Pad = Instrument{.Wave = Saw, .Attack = 0.02, .Release = 0.08, .Gain = 0.06, .Cutoff = 1300, .Detune = 0.012},
      .Lead = Instrument{.Wave = Square, .Attack = 0.04, .Release = 0.2, .Gain = 0.1, .Cutoff = 1700, .Detune = 0.009,
                         .Echo = 0.35},
      .Stabs = true, .Density = 0.4, .LeadHold = 2, .LeadOctave = 1}},
    {"townlife",
     {.Bpm = 112, .Root = 62, .Seed = 6, .Progression = {0, 3, 0, 4, 0, 3, 4, 0},
      .Bass = Instrument{.Wave = Triangle, .Attack = 0.01, .Release = 0.15, .Gain = 0.26, .Cutoff = 800},
      .Pad = Instrument{.Wave = Saw, .Attack = 0.01, .Release = 0.05, .Gain = 0.07, .Cutoff = 1600, .Detune = 0.009},
      .Lead = Instrument{.Wave = Square, .Attack = 0.01, .Release = 0.08, .Gain = 0.12, .Cutoff = 2400, .Detune = 0.007},
      .Stabs = true, .Density = 0.65, .LeadHold = 2, .LeadOctave = 1, .Drums = 1}},
    {"survival",
     {.Bpm = 82, .Root = 50, .Minor = true, .Seed = 2, .Progression = {0, 5, 2, 6},
      .Bass = Instrument{.Wave = Triangle, .Attack = 0.05, .Release = 0.4, .Gain = 0.24, .Cutoff = 500},
      .Pad = Instrument{.Wave = Sine, .Attack = 1.2, .Release = 1.2, .Gain = 0.12, .Detune = 0.006},
      .Lead = Instrument{.Wave = Triangle, .Attack = 0.08, .Release = 0.5, .Gain = 0.16, .Cutoff = 1800, .Echo = 0.4},
      .Density = 0.22, .LeadHold = 4, .LeadOctave = 1}},
};

/// That of "song.home", too.
const Song DefaultSong{
    .Bpm = 76, .Root = 57, .Seed = 1, .Progression = {0, 5, 3, 4},
    .Bass = Instrument{.Wave = Sine, .Attack = 0.03, .Release = 0.4, .Gain = 0.22},
    .Pad = Instrument{.Wave = Triangle, .Attack = 1, .Release = 1, .Gain = 0.09, .Cutoff = 1200, .Detune = 0.005},
    .Lead = Instrument{.Wave = Triangle, .Decay = 0.6, .Gain = 0.2, .Cutoff = 2200, .Echo = 0.35},
    .Density = 0.35, .LeadHold = 3, .LeadOctave = 1};

}

Song SongOf(std::string_view name)
{
    if (const size_t dot = name.find('.'); dot != std::string_view::npos && dot > 0)
    {
        const std::string_view style = name.substr(0, dot);
        std::string_view number = Trim(name.substr(dot + 1));
        if (number.starts_with('+') && !number.starts_with("+-"))
            number.remove_prefix(1);
        if (const auto seed = ParseNumber<int>(number); seed && MusicStyles::Has(style))
            return MusicStyles::Song(style, *seed);
    }
    return SongFor(name);
}

Song SongFor(std::string_view game)
{
    for (const auto& [name, song] : NamedSongs)
        if (name == game)
            return song;
    return game.starts_with("scp") ? ScpSong(game) : DefaultSong;
}

Song ScpSong(std::string_view game)
{
    constexpr int Progressions[][4] = {{0, 5, 3, 4}, {0, 6, 5, 6}, {0, 3, 5, 4}, {0, 1, 0, 5}};
    uint32_t number = 0;
    for (const char c : game)
        if (c >= '0' && c <= '9')
            number = number * 10 + static_cast<uint32_t>(c - '0');

    const auto& progression = Progressions[number % 4];
    return {.Bpm = 64.0f + 4.0f * static_cast<float>(number % 5),
            .Root = 40 + static_cast<int>(number % 9),
            .Minor = true,
            .Seed = static_cast<int>(number + 100),
            .Progression = {std::begin(progression), std::end(progression)},
            .Bass = Instrument{.Wave = Triangle, .Attack = 0.02, .Release = 0.5, .Gain = 0.22, .Cutoff = 380},
            .Pad = Instrument{.Wave = Saw, .Attack = 1.6, .Release = 1.6, .Gain = 0.05, .Cutoff = 700, .Detune = 0.012},
            .Lead = Instrument{.Wave = Sine, .Decay = 0.8, .Gain = 0.16, .Detune = 0.004, .Partial2 = 0.3, .Echo = 0.55},
            .Density = 0.2,
            .LeadHold = 3,
            .LeadOctave = 1};
}

const std::vector<std::string_view>& Songs()
{
    static const std::vector<std::string_view> ids{
        "song.home", "song.survival", "song.parkour", "song.mystery", "song.creative", "song.townlife", "song.vantorbel",
        "song.gloamforge", "song.scp173", "song.scp096", "song.scp106", "song.scp049", "song.scp939", "song.scp966",
        "song.scp457", "song.scp008", "song.scp280", "song.scp513", "song.scp2006", "song.scp682", "song.scp178",
        "song.scp372", "song.scp303", "song.scp079", "song.scp3008", "song.scp035", "song.scp3199", "song.scp860",
        "song.scp250", "song.scp017", "song.scp087", "song.scp019", "song.scp1471", "song.scp066", "song.scp650",
        "song.scp432", "song.scp265", "song.scp244", "song.scp125"};
    return ids;
}

}
