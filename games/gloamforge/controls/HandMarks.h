#pragma once

#include <vector>

#include "engine/graphics/Light.h"
#include "games/gloamforge/logic/rules/Item.h"
#include "games/gloamforge/logic/world/Cell.h"

namespace Zuvo::Games::Gloamforge
{

/// What only the player here sees of their own hands: their pickaxe, an outline of the block they aim at, a golden one where they are
/// led, and a faint glow about them at night.
class HandMarks
{
public:
    explicit HandMarks(Object& player);
    HandMarks(const HandMarks&) = delete;
    HandMarks& operator=(const HandMarks&) = delete;

    /// Closes in on the block while that is being dug, 0..1.
    void Outline(const std::optional<Logic::Cell>& cell, float dug);
    void MarkWay(const std::optional<Logic::Cell>& cell);
    void Glow(float darkness, float dt);
    /// The best pickaxe they own, in their fist. A bare hand holds nothing.
    void Hold(Object* hand, Logic::ToolTier pickaxe);

private:
    /// Twelve edges.
    class Frame
    {
    public:
        Frame(Object& player, float thick);
        ~Frame();
        Frame(const Frame&) = delete;
        Frame& operator=(const Frame&) = delete;
        void Show(const std::optional<Logic::Cell>& cell, float scale, const Color& tint);

    private:
        const float _thick;
        Ref<Object> _box;
        std::vector<Ref<Object>> _edges;
    };

    Frame _aimed, _way;
    std::optional<Logic::Cell> _next;    ///< Where that way leads.
    Ref<Light> _glow;
    Ref<Object> _tool;
    Logic::ToolTier _held{};
};

}
