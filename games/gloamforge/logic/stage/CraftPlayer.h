#pragma once

#include <string>

#include "games/gloamforge/logic/stage/items/Recipes.h"
#include "games/gloamforge/logic/stage/shared/Gaze.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// How a player's furnace job stands. `NoInput` has ended it, the others wait for what is missing.
enum class SmeltStatus : uint8_t { Working, NoFuel, Away, NoInput, Full };

/// One player of a stage. Whoever leaves stays in the list, not present, and finds all as it was. Moments are the stage's
/// `Time`; one long past means never.
struct CraftPlayer
{
    static constexpr float MaxHealth = 100.0f, MostFood = 20.0f;
    static constexpr float Never = -100.0f;
    static constexpr float WellFed = 12.0f, StarveSeconds = 2.0f;

    std::string Id;
    int Number = 0;    ///< in order of arrival
    bool Present = true;
    Inventory Items;

    // As their phone says
    Vec3 Position{};    ///< feet
    float Yaw = 0.0f;
    float Pitch = 18.0f;
    bool Sprinting = false;

    // Health
    float Health = MaxHealth;
    bool Down = false;
    bool Taken = false;    ///< down because something carried them off
    float RespawnIn = 0.0f;
    bool Invulnerable = false;
    float LastHurtAt = Never;
    float WitherUntil = Never;
    float FloatUntil = Never;
    float LavaBurnsAt = Never, FlameBurnsAt = Never;    ///< not burnt again before
    bool HasBed = false;
    Cell Bed;

    // Food
    float Food = MostFood;
    float EatReadyAt = 0.0f;
    float StarveIn = StarveSeconds;

    // Hands
    Cell MiningCell;
    float MiningSince = -1.0f;    ///< −1 when not mining
    float AttackReadyAt = 0.0f, ShootReadyAt = 0.0f, ThrowReadyAt = 0.0f;
    bool WearsPumpkin = false;
    float OutOfGatesFor = 100.0f;    ///< seconds

    // The furnace job: it belongs to the player, any furnace at hand does it
    Recipe SmeltRecipe = Recipe::Planks;
    int SmeltLeft = 0;
    float SmeltProgress = 0.0f;    ///< seconds into the current item
    float SmeltFuel = 0.0f;
    Logic::SmeltStatus SmeltStatus = Logic::SmeltStatus::Working;
    float SmeltEndedAt = Never;

    // For the report
    float ActiveSeconds = 0.0f;
    int Delivered = 0, Mined = 0, Placed = 0, Crafted = 0, Smelted = 0, Eaten = 0, ChestsOpened = 0;
    int Hits = 0, AnimalsKilled = 0, ArrowsShot = 0, Blasts = 0, FireballsReturned = 0, OrbsBroken = 0, HeartsBroken = 0;
    int Downs = 0, TimesTaken = 0, Withered = 0, Floats = 0, VoidFalls = 0, Gates = 0, Blinks = 0, EyesThrown = 0;

    Vec3 Eye() const { return Position + Up * Gaze::EyeHeight; }
    Gaze::Look Looking() const { return {Eye(), Yaw, Pitch}; }
    bool Alive() const { return Present && !Down; }
    int Armor() const { return Tools::Armor(Items); }
    void GoDown(float seconds)
    {
        Down = true;
        RespawnIn = seconds;
        MiningSince = -1.0f;
        FloatUntil = Never;
    }
    void PutAt(const Cell& to)
    {
        Position = to.Feet();
        MiningSince = -1.0f;
    }
    void Tire(float food) { Food = std::max(0.0f, Food - food); }
};

}
