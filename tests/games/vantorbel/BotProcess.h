#pragma once

#include "platform/net/Play.h"

namespace Zuvo::Games::Vantorbel::Testing
{

using namespace Platform::Testing;

/// This program once more, as somebody who signs in, fights with the game's own pilot, and tells how it went.
class BotProcess : public ChildProcess
{
public:
    static constexpr const char* Option = "-zuvo-test-bot";

    BotProcess(const LocalBackend& backend, const std::string& name, std::string_view mapId, std::vector<std::string> options = {})
        : ChildProcess(Words(backend, name, mapId, std::move(options)), backend.Folder() / (name + ".log"))
    {
    }

    /// Of its log, with that text in it; empty while there is none.
    std::string Line(std::string_view with) const;

    /// What the process does.
    static int Main();

private:
    static std::vector<std::string> Words(const LocalBackend& backend, const std::string& name, std::string_view mapId,
                                          std::vector<std::string> options)
    {
        options.insert(options.begin(), {"bot", Option, (backend.Folder() / name).string(), "-zuvo-backend", backend.Url(), "-zuvo-bot-map",
                                         std::string(mapId)});
        return options;
    }
};

}
