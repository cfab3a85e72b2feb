/*
 * Turns a user id into fixed traits, without any state or chance. A hash gives the skill, from
 * which straight lines give the margins and delays; separately seeded tastes vary nests, drones
 * and the side taken at a boss.
 */
#include "games/quillnap/bot/EggBotSkill.h"

#include "base/Text.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Quillnap
{

using Platform::Logic::SimRandom;

namespace
{

/// One of a user's tastes: 0 to 1, the same every time.
float Taste(const std::string& userId, const std::string& what)
{
    return static_cast<float>(SimRandom::SeedFrom(userId + "#" + what) % 1000) / 999.0f;
}

}

float EggBotSkill::SkillOf(const std::string& userId)
{
    // FNV-1a over UTF-16 units; the unsigned overflow is part of it.
    uint32_t hash = 2166136261;
    for (const char16_t unit : ToUtf16(userId))
        hash = (hash ^ unit) * 16777619;
    return static_cast<float>(hash % 1000) / 999.0f;
}

EggBotSkill::EggBotSkill(const std::string& userId)
    : Skill(SkillOf(userId)), Margin(1.6f - 0.6f * Skill), Misjudge(0.86f + 0.14f * Skill), NestWait(15.0f - 7.0f * Skill),
      Reaction(0.6f - 0.45f * Skill), LockReaction(1.6f - 1.2f * Skill), DodgeBase(0.6f - 0.35f * Skill), ShotPace(0.5f + 0.12f * (1.0f - Skill)),
      Lean(static_cast<float>(SimRandom::SeedFrom(userId + "#rift") % 3600) / 10.0f), NestLean(Logic::Spaces::NestCount())
{
    // Taste fades with skill: 0.825 to 1.175 at skill 0, exactly 1 at skill 1. Drones keep 0.85 to
    // 1.15 whatever the skill.
    for (size_t i = 0; i < NestLean.size(); ++i)
        NestLean[i] = 1.0f + 0.35f * (1.0f - Skill) * (Taste(userId, "nest" + std::to_string(i)) - 0.5f);
    for (size_t i = 0; i < DroneLean.size(); ++i)
        DroneLean[i] = 1.0f + 0.3f * (Taste(userId, "drone" + std::to_string(i)) - 0.5f);
}

}
