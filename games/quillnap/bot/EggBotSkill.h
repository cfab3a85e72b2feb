#pragma once

#include <array>
#include <string>
#include <vector>

namespace Zuvo::Games::Quillnap
{

/// How well a bot plays, and what it likes. The same user always plays alike.
struct EggBotSkill
{
    explicit EggBotSkill(const std::string& userId);

    static float SkillOf(const std::string& userId);

    float Skill;           ///< 0 to 1. What follows is given from the clumsiest to the best.
    float Margin;          ///< Metres that it wants between itself and a guardian: 1.6 to 1.
    float Misjudge;        ///< Share of a guardian's speed that it reckons with: 0.86 to 1.
    float NestWait;        ///< Seconds that it waits at a nest for the guardian to go: 15 to 8.
    float Reaction;        ///< Seconds: 0.6 to 0.15.
    float LockReaction;    ///< Seconds until it locks its farm: 1.6 to 0.4.
    float DodgeBase;       ///< Seconds until it steps out of the way: 0.6 to 0.25.
    float ShotPace;        ///< Seconds between shots: 0.62 to 0.5.
    float Lean;            ///< Heading, in degrees, of the side that it takes around a boss: so bots spread.
    std::vector<float> NestLean;         ///< Factor of each nest's worth, around 1.
    std::array<float, 16> DroneLean;     ///< Factor of each drone's cost, around 1.
};

}
