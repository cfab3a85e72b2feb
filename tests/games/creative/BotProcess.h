#pragma once

#include "platform/net/Play.h"

namespace Zuvo::Games::Creative::Testing
{

using namespace Platform::Testing;

/// This program once more, as somebody who signs in, goes to an island or a challenge, and plays with the game's own pilot. It
/// stays there afterwards: others may need its company.
class BotProcess : public ChildProcess
{
public:
    static constexpr const char* Option = "-zuvo-test-bot";
    static constexpr const char* Visits = "-zuvo-test-visits";    ///< Whose island, by the name of their process.

    /// The same name again is the same account.
    BotProcess(const LocalBackend& backend, const std::string& name, std::vector<std::string> options = {})
        : ChildProcess(Words(backend, name, std::move(options)), backend.Folder() / (name + ".log"))
    {
    }

    /// Of its pilot; empty while it plays.
    std::string Outcome() const;
    static int Main();

private:
    static std::vector<std::string> Words(const LocalBackend& backend, const std::string& name, std::vector<std::string> options)
    {
        options.insert(options.begin(), {"bot", Option, (backend.Folder() / name).string(), "-zuvo-backend", backend.Url()});
        return options;
    }
};

}
