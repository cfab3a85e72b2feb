#pragma once

#include "games/parkour/BotInput.h"
#include "platform/net/Play.h"

namespace Zuvo::Games::Parkour::Testing
{

using namespace Platform::Testing;

/// This program once more, as somebody who signs in, races with the game's own pilot, and tells how it went.
class BotProcess : public ChildProcess
{
public:
    static constexpr const char* Option = "-zuvo-test-bot";
    /// As the map: the bot builds a level of its own and tries it out.
    static constexpr const char* OwnLevel = "own level";

    BotProcess(const LocalBackend& backend, const std::string& name, const std::string& mapId, std::vector<std::string> options = {})
        : ChildProcess(Words(backend, name, mapId, std::move(options)), backend.Folder() / (name + ".log"))
    {
    }

    /// A number of what it has told; −1 while it hasn't.
    double Told(const std::string& what) const;
    bool HasLogged(std::string_view text) const;

    /// What the process does.
    static int Main();

private:
    static std::vector<std::string> Words(const LocalBackend& backend, const std::string& name, const std::string& mapId,
                                          std::vector<std::string> options)
    {
        options.insert(options.begin(), {"bot", Option, (backend.Folder() / name).string(), "-zuvo-backend", backend.Url(), "-zuvo-bot-map", mapId});
        return options;
    }
};

}
