#include "platform/audio/bank/Notation.h"

namespace Zuvo::Platform::SoundBank
{

namespace
{

/// Effects of the interface, of bodies, and cues that many games share.
constexpr Recipe Recipes[] = {
    {"ui.tap", [] {
        auto s = Noise(0.03, 3, 0.5).HighPass(1800).Fade(0.001, 0.025);
        s.Mix(Pluck(Sine, 0.05, 1400, 0.35, 0.012));
        return s;
    }},
    {"ui.open", [] { return Join({Pluck(Triangle, 0.07, 660, 0.3, 0.03), Pluck(Triangle, 0.12, 990, 0.3, 0.05)}); }},
    {"ui.close", [] { return Join({Pluck(Triangle, 0.07, 990, 0.25, 0.03), Pluck(Triangle, 0.12, 660, 0.25, 0.05)}); }},
    {"ui.error", [] { return Tone(Square, 0.28, 180, 0.18, {0.005, 0.05}).LowPass(900).Tremolo(14, 1); }},
    {"ui.success", [] {
        return Join({Pluck(Triangle, 0.1, 523, 0.3, 0.06), Pluck(Triangle, 0.1, 659, 0.3, 0.06),
                     Pluck(Triangle, 0.3, 784, 0.3, 0.14, 0.3)});
    }},
    {"step", [] {
        auto s = Noise(0.07, 5, 0.5).LowPass(900, 2).Fade(0.002, 0.05);
        s.Mix(Pluck(Sine, 0.06, {140, 70}, 0.35, 0.02));
        return s;
    }},
    {"step.heavy", [] {
        auto s = Noise(0.12, 6, 0.5).LowPass(500, 2).Fade(0.002, 0.09);
        s.Mix(Pluck(Sine, 0.12, {90, 40}, 0.6, 0.04));
        return s;
    }},
    {"jump", [] {
        auto s = Noise(0.14, 7, 0.3).BandPass(1200, 2).Fade(0.02, 0.08);
        s.Mix(Tone(Triangle, 0.12, {300, 620}, 0.2, {0.01, 0.06}));
        return s;
    }},
    {"land", [] {
        auto s = Noise(0.1, 8, 0.4).LowPass(700, 2).Fade(0.001, 0.08);
        s.Mix(Pluck(Sine, 0.14, {110, 50}, 0.6, 0.04));
        return s.Fade(0, 0.01);
    }},
    {"pickup", [] {
        auto s = Pluck(Sine, 0.22, 880, 0.35, 0.07, 0.4);
        s.Mix(Pluck(Sine, 0.22, 1320, 0.25, 0.09), 0.05);
        return s;
    }},
    {"coin", [] {
        auto s = Pluck(Sine, 0.3, 1760, 0.3, 0.09, 0.5);
        s.Mix(Pluck(Sine, 0.25, 2349, 0.2, 0.08), 0.06);
        return s;
    }},
    {"chime", [] {
        auto s = Silence(0.7);
        s.Mix(Pluck(Sine, 0.5, 1047, 0.3, 0.18, 0.4));
        s.Mix(Pluck(Sine, 0.5, 1319, 0.3, 0.18, 0.4), 0.09);
        s.Mix(Pluck(Sine, 0.55, 1568, 0.3, 0.22, 0.4), 0.18);
        return s;
    }},
    {"fanfare", [] {
        auto s = Silence(1.6);
        for (auto [i, m] : Numbered({60, 64, 67, 72, 76}))
        {
            const double len = i < 4 ? 0.16 : 0.8;
            s.Mix(Tone(Square, len, Note(m), 0.16, {0.01, 0.06}, {6, 0.004}, 0.006), 0.14 * i);
            s.Mix(Tone(Triangle, len, 0.5 * Note(m), 0.14, {0.01, 0.06}), 0.14 * i);
        }
        return s.LowPass(2600).Echo(0.2, 0.35, 0.4, 0.4);
    }},
    {"countdown", [] { return Tone(Square, 0.12, 880, 0.2, {0.005, 0.03}); }},
    {"go", [] { return Tone(Square, 0.35, 1319, 0.22, {0.005, 0.1}); }},
    {"whoosh", [] { return Noise(0.25, 9, 0.5).BandPass(900, 1.5).Tremolo(2, 0.9, 3.1415927).Fade(0.03, 0.1); }},
    {"place", [] {
        auto s = Noise(0.06, 10, 0.5).LowPass(600, 2).Fade(0.001, 0.05);
        s.Mix(Pluck(Triangle, 0.07, 220, 0.4, 0.025));
        return s;
    }},
    {"break", [] { return Noise(0.16, 11, 0.6).BandPass(700, 0.8).Tremolo(22, 0.7).Fade(0.002, 0.1); }},
    {"zombie.groan", [] { return Groan(12, 1.6, 0.6).Mix(Rasp(1.6, 121, 0.35, 9)); }},
    {"zombie.hit", [] {
        auto s = Noise(0.12, 13, 0.5).LowPass(500, 2).Fade(0.001, 0.09);
        s.Mix(Pluck(Sine, 0.2, {120, 60}, 0.6, 0.06));
        s.Mix(Groan(14, 0.5, 0.5), 0.05);
        Knock(s, 0, 0.4, 131);
        return s.Fade(0, 0.01);
    }},
    {"powerdown", [] { return Tone(Saw, 1.1, {420, 50}, 0.25, {0.02, 0.3}).LowPass(1200); }},
    {"powerup", [] {
        auto s = Tone(Saw, 0.7, {120, 520}, 0.22, {0.05, 0.2}).LowPass(1400);
        s.Mix(Pluck(Sine, 0.4, 1047, 0.25, 0.12), 0.45);
        return s.Fade(0, 0.01);
    }},
    {"alarm", [] {
        auto s = Silence(1.2);
        for (auto [f, t] : Rows<2>{{740, 0}, {554, 0.3}, {740, 0.6}, {554, 0.9}})
            s.Mix(Tone(Square, 0.3, f, 0.16, {0.01, 0.05}), t);
        return s.LowPass(2500);
    }},
    {"gong", [] {
        auto s = Pluck(Sine, 2.6, 110, 0.6, 0.9, 0.5);
        s.Mix(Pluck(Sine, 2.2, 165, 0.25, 0.6));
        s.Mix(Pluck(Triangle, 1.2, 440, 0.12, 0.3));
        return s.Normalize(0.8);
    }},
    {"task", [] { return Join({Pluck(Sine, 0.12, 784, 0.3, 0.07, 0.3), Pluck(Sine, 0.35, 1175, 0.3, 0.15, 0.3)}); }},
    {"sabotage", [] {
        auto s = Tone(Saw, 0.9, {185, 175}, 0.2, {0.02, 0.3});
        s.Mix(Tone(Saw, 0.9, {196, 186}, 0.2, {0.02, 0.3}));
        s.LowPass(1000);
        s.Mix(Tone(Square, 0.5, 988, 0.1, {0.005, 0.2}), 0.05);
        return s;
    }},
    {"shot", [] {
        auto s = Noise(0.09, 15, 0.6).HighPass(1200).Fade(0.001, 0.07);
        s.Mix(Tone(Saw, 0.1, {1300, 220}, 0.3, {0.002, 0.05}));
        return s;
    }},
    {"hit", [] {
        auto s = Noise(0.08, 16, 0.5).BandPass(1500, 1.2).Fade(0.001, 0.06);
        s.Mix(Pluck(Sine, 0.1, {260, 120}, 0.5, 0.03));
        return s;
    }},
    {"barrier", [] {
        auto s = Noise(0.14, 17, 0.5).LowPass(400, 2).Fade(0.001, 0.1);
        s.Mix(Pluck(Sine, 0.2, {80, 50}, 0.7, 0.06));
        return s.Fade(0, 0.01);
    }},
    {"win", [] {
        auto s = Silence(2);
        for (auto [i, m] : Numbered({64, 67, 72, 76, 79}))
            s.Mix(Pluck(Triangle, 0.9, Note(m), 0.28, 0.35, 0.3), 0.13 * i);
        s.Mix(Tone(Triangle, 1.2, Note(48), 0.2, {0.05, 0.5}), 0.5);
        return s.Echo(0.22, 0.3, 0.35, 0.3);
    }},
    {"lose", [] {
        auto s = Silence(1.6);
        s.Mix(Tone(Triangle, 0.5, Note(62), 0.25, {0.02, 0.2}));
        s.Mix(Tone(Triangle, 0.5, Note(60), 0.25, {0.02, 0.2}), 0.45);
        s.Mix(Tone(Triangle, 0.7, Note(56), 0.25, {0.02, 0.4}), 0.9);
        return s.LowPass(1800);
    }},
    {"bell", [] {
        auto s = Pluck(Sine, 1.6, 660, 0.4, 0.5, 0.45);
        s.Mix(Pluck(Sine, 1.2, 1656, 0.12, 0.3));
        return s;
    }},
    {"festival", [] {
        auto s = Silence(1.8);
        for (auto [f, t] : Rows<2>{{660, 0}, {880, 0.18}, {990, 0.36}, {1320, 0.54}, {880, 0.8}, {1320, 1.0}})
            s.Mix(Pluck(Sine, 0.8, f, 0.3, 0.3, 0.4), t);
        return s;
    }},
    {"sit", [] { return Tone(Saw, 0.22, {95, 70}, 0.2, {0.02, 0.12}).BandPass(400, 2); }},
    {"down", [] {
        auto s = Noise(0.2, 18, 0.4).LowPass(350, 2).Fade(0.001, 0.15);
        s.Mix(Tone(Triangle, 0.6, {160, 60}, 0.25, {0.01, 0.4}));
        Knock(s, 0, 0.5, 181);
        return s.Fade(0, 0.01);
    }},
    {"revive", [] {
        auto s = Tone(Triangle, 0.6, {330, 660}, 0.2, {0.05, 0.3});
        s.Mix(Pluck(Sine, 0.5, 1319, 0.25, 0.18), 0.35);
        return s.Fade(0, 0.01);
    }},
};

const bool Joined = Register(Recipes, 0);

}

}
