/*
 * Looks a map id up among the rules' arenas; when none matches, logs a warning and hands out the
 * first listed.
 */
#include "games/vantorbel/world/ClashMap.h"

#include <fmt/format.h>

#include "platform/core/Log.h"

namespace Zuvo::Games::Vantorbel
{

const ClashArena& ClashMap::Select(std::string_view mapId)
{
    if (const ClashArena* arena = ClashArenas::ById(mapId))
        return *arena;
    Platform::Log::Warn(fmt::format("Vantorbel: map {} is no arena; playing {}.", mapId.empty() ? "(none)" : mapId, ClashArenas::GraveyardId));
    return ClashArenas::All().front();
}

}
