#pragma once

#include "platform/scenery/Scenery.h"

/// Trees in as few triangles as look like one: there are hundreds in sight, and each is drawn again for its shadow.
namespace Zuvo::Games::Survival::TreeModels
{

enum class TreeLook : uint8_t { Pine, SnowyPine, Dead, SnowyDead, Sapling, Stump };

constexpr TreeLook LookOf(bool dead, bool snowy)
{
    return dead ? snowy ? TreeLook::SnowyDead : TreeLook::Dead : snowy ? TreeLook::SnowyPine : TreeLook::Pine;
}

/// A pine of size 1 is six metres high. Those that can be felled have a pale trunk, so that nobody tries each of the hundreds.
void Add(Platform::Scenery& scenery, TreeLook look, const Vec3& place, float heading, float size, bool canBeFelled = false);

}
