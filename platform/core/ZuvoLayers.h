#pragma once

#include <string_view>

#include "engine/physics/Layers.h"

/// What kinds of things the games' worlds are made of.
namespace Zuvo::Platform::ZuvoLayers
{

inline constexpr std::string_view WorldName = "World";                  ///< Ground, walls, buildings.
inline constexpr std::string_view PlayerName = "Player";
inline constexpr std::string_view ZombieName = "Zombie";                ///< Hostile creatures.
inline constexpr std::string_view InteractableName = "Interactable";    ///< What players use.
inline constexpr std::string_view BarricadeName = "Barricade";          ///< Blocks like a wall.
inline constexpr std::string_view OverheadName = "Overhead";            ///< Signs and beams that nobody reaches. Only cameras stop at them.

inline int World() { return Layers::Find(WorldName); }
inline int Player() { return Layers::Find(PlayerName); }
inline int Zombie() { return Layers::Find(ZombieName); }
inline int Interactable() { return Layers::Find(InteractableName); }
inline int Barricade() { return Layers::Find(BarricadeName); }
inline int Overhead() { return Layers::Find(OverheadName); }

/// What sight lines stop at: the default layer too.
inline LayerMask SolidMask() { return Layers::Only(World()) | Layers::Only(Barricade()) | Layers::Only(0); }

/// Players pass through each other and through creatures. Once at start-up, on clients and workers alike.
void ConfigureCollisions();

}
