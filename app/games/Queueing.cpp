#include "app/games/Queueing.h"

#include "platform/core/App.h"
#include "platform/core/ZuvoInput.h"
#include "platform/core/account/AccountService.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::App
{

QueueRequest RequestFor(const App& app, std::string_view gameId, std::string_view mode, std::optional<std::string> mapId)
{
    return {.GameId = std::string(gameId),
            .ProtocolVersion = Logic::ProtocolVersions::For(gameId),
            .Mode = std::string(mode),
            .Platform = AccountService::PlatformId,
            .InputType = std::string(app.Input.BackendInputType()),
            .MapId = std::move(mapId)};
}

Task<> QueueFor(App& app, QueueRequest request)
{
    co_await Matchmaking::Queue(app, std::move(request));
}

}
