#pragma once

#include "games/creative/session/CreativeRunner.h"

/// The texts' keys for what the server tells.
namespace Zuvo::Games::Creative::Names
{

inline const char* Role(CreativeRole role)
{
    constexpr const char* Keys[] = {"creative.role.visitor", "creative.role.editor", "creative.role.owner", "creative.role.builder"};
    return Keys[static_cast<size_t>(role)];
}
inline const char* Save(SaveState state)
{
    constexpr const char* Keys[] = {"creative.save.saved", "creative.save.saving", "creative.save.unsaved", "creative.save.failed"};
    return Keys[static_cast<size_t>(state)];
}
inline const char* Phase(ChallengePhase phase)
{
    constexpr const char* Keys[] = {"creative.phase.lobby", "creative.phase.building", "creative.phase.showcase", "creative.phase.over"};
    return Keys[static_cast<size_t>(phase)];
}
inline std::string Theme(std::string_view theme)
{
    return "creative.theme." + std::string(theme);
}

}
