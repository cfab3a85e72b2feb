/*
 * Turns layer names into indices and keeps one table for the whole program of which layers pass
 * through each other: a set bit means no contact, so the zeroed table begins with all of them
 * colliding.
 */
#include "engine/physics/Layers.h"

#include <algorithm>
#include <array>

namespace Zuvo::Layers
{

namespace
{

constexpr std::string_view Names[] = {"Default", "World", "Player", "Zombie", "Interactable", "Barricade", "Overhead"};

/// Per layer those it passes through.
std::array<LayerMask, 32> Passing{};

}

int Find(std::string_view name)
{
    const auto found = std::find(std::begin(Names), std::end(Names), name);
    return found == std::end(Names) ? 0 : static_cast<int>(found - std::begin(Names));
}

bool Collide(int a, int b)
{
    return (Passing[a] & Only(b)) == 0;
}

void SetColliding(int a, int b, bool colliding)
{
    // Both rows are written, so Collide answers the same whichever layer comes first.
    Passing[a] = colliding ? Passing[a] & ~Only(b) : Passing[a] | Only(b);
    Passing[b] = colliding ? Passing[b] & ~Only(a) : Passing[b] | Only(a);
}

}
