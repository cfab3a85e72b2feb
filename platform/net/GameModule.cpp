/*
 * Keeps one module per game id in a sorted map, filling in the seat numbers as a module is
 * registered.
 */
#include "platform/net/GameModule.h"

#include <map>
#include <stdexcept>

namespace Zuvo::Platform::GameModuleRegistry
{

namespace
{

/// Made by the first who registers: games do so in no fixed order.
std::map<std::string, GameModule, std::less<>>& Modules()
{
    static std::map<std::string, GameModule, std::less<>> modules;
    return modules;
}

}

bool Register(GameModule module)
{
    if (module.GameId.empty())
        throw std::invalid_argument("A game module needs an id");
    // MaxPlayers of 0 means not given. All four values are then replaced, even a MinPlayers that
    // the module has set itself.
    if (const auto seats = Logic::GameSeats::Of(module.GameId); seats && module.MaxPlayers == 0)
    {
        module.MinPlayers = seats->MinPlayers;
        module.MaxPlayers = seats->MaxPlayers;
        module.LateJoinPolicy = seats->LateJoinPolicy;
        module.ReconnectSeconds = static_cast<float>(seats->ReconnectSeconds);
    }
    // A copy, because the stored module must keep its own GameId when the key is moved into the
    // map.
    std::string id = module.GameId;
    Modules().insert_or_assign(std::move(id), std::move(module));
    return true;
}

const GameModule* Get(std::string_view gameId)
{
    // Map entries don't move, so the pointer outlasts later registrations; registering the same id
    // again changes the module behind it.
    const auto found = Modules().find(gameId);
    return found == Modules().end() ? nullptr : &found->second;
}

std::vector<const GameModule*> All()
{
    std::vector<const GameModule*> all;
    for (const auto& [id, module] : Modules())
        all.push_back(&module);
    return all;
}

}
