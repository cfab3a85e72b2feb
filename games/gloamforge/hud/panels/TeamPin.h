#pragma once

#include "games/gloamforge/hud/CraftMoment.h"
#include "platform/ui/HudColumn.h"

/// Teammates in trouble, by name as long as the names fit one line.
namespace Zuvo::Games::Gloamforge::TeamPin
{

inline constexpr const char* Key = "gloamforge.team";

void Refresh(const CraftMoment& m, Platform::HudColumn& column);

}
