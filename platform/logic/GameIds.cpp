#include "platform/logic/GameIds.h"

#include <algorithm>
#include <map>
#include <stdexcept>

namespace Zuvo::Platform::Logic
{

namespace
{

struct Known
{
    std::string_view Id;
    int Version;
};

constexpr Known BuiltIn[] = {
    {GameIds::Survival, ProtocolVersions::Survival},     {GameIds::Parkour, ProtocolVersions::Parkour},
    {GameIds::Mystery, ProtocolVersions::Mystery},       {GameIds::Creative, ProtocolVersions::Creative},
    {GameIds::TownLife, ProtocolVersions::TownLife},     {GameIds::Vantorbel, ProtocolVersions::Vantorbel},
    {GameIds::Gloamforge, ProtocolVersions::Gloamforge}, {GameIds::Quillnap, ProtocolVersions::Quillnap},
    {GameIds::Hub, ProtocolVersions::Hub},               {GameIds::House, ProtocolVersions::House},
};

std::map<std::string, int, std::less<>>& Registered()
{
    static std::map<std::string, int, std::less<>> versions;
    return versions;
}

}

bool GameIds::IsSpace(std::string_view gameId)
{
    return gameId == Hub || gameId == House;
}

bool GameIds::IsScp(std::string_view gameId)
{
    return gameId.size() >= 6 && gameId.starts_with("scp") &&
           std::all_of(gameId.begin() + 3, gameId.end(), [](char c) { return c >= '0' && c <= '9'; });
}

bool GameIds::IsStaged(std::string_view gameId)
{
    return gameId == Gloamforge || IsScp(gameId);
}

void ProtocolVersions::Register(const std::string& gameId, int version)
{
    if (gameId.empty())
        throw std::invalid_argument("A game id is needed");
    Registered()[gameId] = version;
}

int ProtocolVersions::For(std::string_view gameId)
{
    for (const Known& game : BuiltIn)
        if (game.Id == gameId)
            return game.Version;
    const auto found = Registered().find(gameId);
    return found == Registered().end() ? -1 : found->second;
}

}
