#pragma once

#include <vector>

#include "engine/graphics/Light.h"
#include "games/gloamforge/logic/rules/Item.h"
#include "games/gloamforge/logic/world/Cell.h"

namespace Zuvo::Games::Gloamforge
{

/// What only the player here sees of their own hands: their pickaxe, an outline of the block they aim at, and a faint glow about them
/// at night.
class HandMarks
{
public:
    explicit HandMarks(Object& player);
    ~HandMarks();
    HandMarks(const HandMarks&) = delete;
    HandMarks& operator=(const HandMarks&) = delete;

    /// Closes in on the block while that is being dug, 0..1.
    void Outline(const std::optional<Logic::Cell>& cell, float dug);
    void Glow(float darkness, float dt);
    /// The best pickaxe they own, in their fist. A bare hand holds nothing.
    void Hold(Object* hand, Logic::ToolTier pickaxe);

private:
    Ref<Object> _box;
    std::vector<Ref<Object>> _edges;    ///< Twelve, of the box.
    Ref<Light> _glow;
    Ref<Object> _tool;
    Logic::ToolTier _held{};
};

}
