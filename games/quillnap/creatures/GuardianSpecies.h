#pragma once

#include "games/quillnap/creatures/Creature.h"

namespace Zuvo::Games::Quillnap
{

/// What a guardian is up to in this frame, each from 0 to 1 but for the first four.
struct GuardianMood
{
    float Time;       ///< Seconds.
    float Gait;       ///< Radians: the leg with phase 0 stands straight at 0.
    float Beat;       ///< sin(Gait)
    float Wiggle;     ///< Degrees, while it is stuck in jam.
    float Moving, Alert, Chase, Stuck, Sleep;

    /// One after the other, `speed` in radians a second.
    float Sway(float speed, float after = 0) const { return std::sin(speed * Time + after); }
};

/// One guardian: its shape, how it moves, and the numbers that go with them.
struct GuardianSpecies
{
    float (*Build)(RigBuilder& b);    ///< Returns its height. Bones first, then shapes.
    void (*Pose)(Creature& body, const GuardianMood& mood);
    float Scale = 1.0f;
    float Stride = 1.0f;              ///< Radians of gait on each metre. Larger for shorter steps.
    Bounds Reach;                     ///< Holds it in every pose.
    uint32_t Eyes = 0xFFFFFF;         ///< At night.
    uint32_t DayEyes = 0x1A1414;

    // Asleep
    int SleepBone = 0;                ///< Nods...
    float SleepPitch = 28.0f;         ///< ...this far, in degrees.
    float Sink = 0.04f;               ///< How far the body lowers itself.
    Vec3 Spread{0.0f};                ///< Where the feet go meanwhile.
};

/// What the seraph's halves look like: `Dark` is the hill's shadow.
enum class SeraphLook : uint8_t { Light, Dark, Split };
inline constexpr int SeraphLooks = 3;
inline constexpr std::array<uint32_t, SeraphLooks> SeraphEyes{0xFFE38A, 0xFF5A2E, 0xE6A8FF};
/// Its shapes in one look, on the bones that it has already.
void DressSeraph(RigBuilder& b, SeraphLook look);

extern const GuardianSpecies Hen, Boar, Swan, Scorpion, Yeti, Salamander, Kitsune, Golem, Seraph, Treant, BoneHound, BogLurker,
    PhantomButler;

/// Cartoon eyes with brows that slant down toward the middle, at the right eye's place and its mirror.
void Face(RigBuilder& b, int head, const Vec3& right, float eye, uint32_t brow);

}
