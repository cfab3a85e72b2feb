#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// Hunger, crafting and furnaces.
class CraftingRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    ActionResult Craft(std::string_view id, Recipe r);
    void TickFood(CraftPlayer& p, float dt);
    ActionResult Eat(std::string_view id, Item food);
    /// Starts a furnace job, adds to it, or with a count below 1 ends it.
    ActionResult Smelt(std::string_view id, Recipe r, int count);
    void TickSmelting(CraftPlayer& p, float dt);
    void TickFurnaces();
    void PutOut();

private:
    struct LitFurnace
    {
        Logic::Cell Cell;
        float LastWorked;
    };

    bool Stoke(CraftPlayer& p);
    void KeepLit(const Cell& furnace);

    std::vector<LitFurnace> _litFurnaces;
};

}
