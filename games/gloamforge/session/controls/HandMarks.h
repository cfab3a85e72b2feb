#pragma once

#include "engine/graphics/Light.h"
#include "engine/graphics/Renderer.h"
#include "games/gloamforge/logic/world/Cell.h"

namespace Zuvo::Games::Gloamforge
{

/// What only the player here sees of their own hands: an outline of the block they aim at, and a faint glow about them at night.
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

private:
    Ref<Object> _box;
    Ref<MeshRenderer> _edges;
    Ref<Light> _glow;
};

}
