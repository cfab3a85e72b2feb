#include "backend/Program.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>

#include <sys/file.h>
#include <sys/stat.h>
#include <fcntl.h>

#include "backend/Core.h"
#include "backend/Launcher.h"
#include "backend/Service.h"
#include "base/LogOutput.h"
#include "base/Text.h"

namespace Zuvo::Backend
{

namespace
{

constexpr const char* Usage = R"(zuvo-backend: accounts, parties, matches and everything else that players share.

  --port N         HTTP and realtime channel (8080)
  --data DIR       database, keys and logs (data/backend)
  --workers N      game servers that wait for a match (2)
  --bots N         standby bots that fill up small matches, at most 8 (3)
  --address A      who can reach it; 0.0.0.0 is everybody (127.0.0.1)
  --min-version N  version codes below it are asked to update (0: none)
)";

struct Options
{
    int Port = 8080, Workers = 2, Bots = 3, MinVersion = 0;
    std::string Data = "data/backend", Address = "127.0.0.1";
};

/// False when something is not understood.
bool Read(int count, char** words, Options& options)
{
    for (int i = 1; i + 1 < count; i += 2)
    {
        const std::string_view name = words[i], value = words[i + 1];
        const std::pair<std::string_view, int*> numbers[] = {{"--port", &options.Port},
                                                             {"--workers", &options.Workers},
                                                             {"--bots", &options.Bots},
                                                             {"--min-version", &options.MinVersion}};
        const std::pair<std::string_view, std::string*> texts[] = {{"--data", &options.Data}, {"--address", &options.Address}};
        bool known = false;
        for (const auto& [option, number] : numbers)
            if (option == name)
            {
                const auto parsed = ParseNumber<int>(value);
                known = parsed && *parsed >= 0;
                *number = parsed.value_or(0);
            }
        for (const auto& [option, text] : texts)
            if (option == name)
            {
                *text = value;
                known = !value.empty();
            }
        if (!known)
            return false;
    }
    return count % 2 == 1;
}

}

int RunProgram(int count, char** words)
{
    Options options;
    if (!Read(count, words, options))
    {
        std::fputs(Usage, stderr);
        return 2;
    }

    // Signals are taken one by one below, by the only thread that starts and ends other processes.
    sigset_t signals;
    sigemptyset(&signals);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP})
        sigaddset(&signals, signal);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    std::signal(SIGPIPE, SIG_IGN);

    try
    {
        const std::filesystem::path folder = std::filesystem::absolute(options.Data);
        std::filesystem::create_directories(folder);
        ::umask(077);
        const int lock = ::open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
        if (::flock(lock, LOCK_EX | LOCK_NB) != 0)
            throw std::runtime_error("Another backend uses " + folder.string());

        Core core(folder, Secrets::Load(folder / "secrets.json"));
        core.MinVersionCode = options.MinVersion;
        const Service service(core, options.Address, options.Port);
        const std::string address = "http://127.0.0.1:" + std::to_string(service.Port());
        LogLine(LogLevel::Info, "Backend on " + address + ", data in " + folder.string());
        {
            const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "zuvo";
            Launcher launcher(core, {program, folder, address, options.Workers, std::min(options.Bots, 8)});
            const timespec pause{0, 250'000'000};
            while (sigtimedwait(&signals, nullptr, &pause) < 0)
                launcher.Step();
        }
        core.Stop();
        LogLine(LogLevel::Info, "Goodbye");
        // Requests may still be on their way through other threads; all that was answered is on disk.
        std::_Exit(0);
    }
    catch (const std::exception& failure)
    {
        LogLine(LogLevel::Error, failure.what());
        std::_Exit(1);
    }
}

}
