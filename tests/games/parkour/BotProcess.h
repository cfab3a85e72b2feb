#pragma once

#include "games/parkour/BotInput.h"
#include "platform/net/Play.h"

namespace Zuvo::Games::Parkour::Testing
{

using namespace Platform::Testing;

/// This program once more, as somebody who signs in, races with the game's own pilot and goes home.
///
/// It ends with 0 when it has reached the finish. Its log closes with a line of what it has been through: see `Report`.
class BotProcess : public ChildProcess
{
public:
    static constexpr const char* Option = "-zuvo-test-bot";

    BotProcess(const LocalBackend& backend, const std::string& name, const std::string& mapId, std::vector<std::string> options = {})
        : ChildProcess(Words(backend, name, mapId, std::move(options)), backend.Folder() / (name + ".log"))
    {
    }

    /// A number of its last line; −1 while it hasn't written one.
    double Report(const std::string& what) const;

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
