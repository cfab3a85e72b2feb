#include "platform/logic/MapIds.h"

#include "base/Text.h"

namespace Zuvo::Platform::Logic
{

std::string MapIds::StagePrefix(std::string_view gameId)
{
    return std::string(gameId) + ".stage.";
}

std::string MapIds::Stage(std::string_view gameId, int stage)
{
    return StagePrefix(gameId) + std::to_string(stage);
}

int MapIds::StageOf(std::string_view gameId, std::string_view mapId, int stages)
{
    const int stage = ParseNumber<int>(mapId.substr(mapId.rfind('.') + 1)).value_or(0);
    return stage >= 1 && stage <= stages && mapId == Stage(gameId, stage) ? stage : 0;
}

}
