#pragma once

#include <optional>
#include <string>

#include "games/survival/logic/camp/Fishing.h"
#include "games/survival/logic/items/Inventory.h"
#include "games/survival/logic/survivors/ClassPerks.h"
#include "games/survival/logic/survivors/SurvivorVitals.h"

namespace Zuvo::Games::Survival::Logic
{

/// A player in the mission.
struct Survivor
{
    Survivor(int id, std::string userId, ClassKit kit, bool bot, const SurvivalConfig& config)
        : Id(id), UserId(std::move(userId)), Kit(kit), IsBot(bot), Vitals(config),
          Inventory(config.SackStart, ClassPerks::SackBonus(kit))
    {
    }

    const int Id;    ///< from 1, never used again
    const std::string UserId;
    const ClassKit Kit;
    const bool IsBot;

    SurvivorVitals Vitals;
    Logic::Inventory Inventory;
    std::optional<FishingLine> Line;    ///< while it fishes

    // Written by the server
    bool Connected = true;
    bool HasLitLantern = false;
    bool Sprinting = false;

    // Toward its result
    int DeedA = 0, DeedB = 0;
    float ActiveSeconds = 0;
    float CycleActiveSeconds = 0;    ///< since the last dawn
    int NightsSurvived = 0;
    int Gems = 0;

    float ReviveCooldown = 0;    ///< seconds until it can lift somebody again
};

}
