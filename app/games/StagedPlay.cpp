#include "app/games/StagedPlay.h"

#include "games/gloamforge/logic/rules/StageSpec.h"
#include "games/scp/session/ScpPlay.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::App
{

std::optional<StagedPlay> StagedPlay::Of(std::string_view gameId)
{
    if (gameId == Logic::GameIds::Gloamforge)
        return StagedPlay{{std::string(gameId), Games::Gloamforge::Logic::StageSpec::MaxStage, "gloamforge"}};
    if (const auto* anomaly = Games::Scp::Logic::ScpGames::Find(gameId))
        return StagedPlay{Games::Scp::ScpPlay::Of(*anomaly)};
    return std::nullopt;
}

}
