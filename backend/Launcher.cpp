#include "backend/Launcher.h"

#include <algorithm>
#include <csignal>
#include <cstring>
#include <set>

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include "backend/Workers.h"
#include "base/LogOutput.h"

namespace Zuvo::Backend
{

namespace
{

constexpr int FirstPort = 7800, Ports = 200;
constexpr int MostWorkers = 32;
constexpr auto ShortLife = std::chrono::seconds(5);

bool IsFree(int port)
{
    const int socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_ANY);
    const bool free = ::bind(socket, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
    ::close(socket);
    return free;
}

}

Launcher::Launcher(Core& core, Options options) : _core(core), _options(std::move(options))
{
    std::error_code none;
    if ((_options.Workers > 0 || _options.Bots > 0) && !std::filesystem::exists(_options.Program, none))
    {
        LogLine(LogLevel::Warning,
                "There is no " + _options.Program.string() + ": nobody can play until game servers register");
        _options.Workers = _options.Bots = 0;
    }
    std::filesystem::create_directories(_options.Folder / "logs");
}

Launcher::~Launcher()
{
    for (const auto& [process, child] : _children)
        ::kill(process, SIGTERM);
    for (int i = 0; i < 20 && !_children.empty(); ++i)
    {
        ::usleep(50000);
        for (auto at = _children.begin(); at != _children.end();)
            at = ::waitpid(at->first, nullptr, WNOHANG) != 0 ? _children.erase(at) : std::next(at);
    }
    for (const auto& [process, child] : _children)
    {
        ::kill(process, SIGKILL);
        ::waitpid(process, nullptr, 0);
    }
}

void Launcher::Step()
{
    Reap();
    if (Clock::now() < _pauseUntil)
        return;

    const auto busy = _core.Ask([this] { return _core.Db.All<int>("SELECT port FROM workers WHERE session IS NOT NULL"); });
    std::set<int> ports, slots;
    for (const auto& [process, child] : _children)
        child.Port ? ports.insert(child.Port) : slots.insert(child.Slot);
    int waiting = static_cast<int>(std::count_if(
        ports.begin(), ports.end(), [&](int port) { return std::find(busy.begin(), busy.end(), port) == busy.end(); }));
    for (int port = FirstPort;
         port < FirstPort + Ports && waiting < _options.Workers && static_cast<int>(ports.size()) < MostWorkers; ++port)
        if (!ports.contains(port) && IsFree(port))
        {
            ports.insert(port);
            ++waiting;
            Start({port, 0, Clock::now()},
                  {"-zuvo-worker", "-zuvo-backend", _options.Backend, "-zuvo-port", std::to_string(port)},
                  "ZUVO_WORKER_SECRET=" + _core.Keys.WorkerSecret);
        }
    for (int slot = 1; slot <= _options.Bots; ++slot)
        if (!slots.contains(slot))
            Start({0, slot, Clock::now()},
                  {"-zuvo-bot", "-zuvo-bot-standby", std::to_string(slot), "-zuvo-backend", _options.Backend, "-zuvo-no3d"},
                  "ZUVO_BOT_KEY=" + _core.Keys.BotKey);
}

void Launcher::Start(Child child, const std::vector<std::string>& arguments, const std::string& secret)
{
    const std::string name = child.Port ? "worker-" + std::to_string(child.Port) : "bot-" + std::to_string(child.Slot);
    const std::string log = (_options.Folder / "logs" / (name + ".log")).string();
    std::vector<std::string> texts = arguments, settings = {secret, "ZUVO_DATA=" + (_options.Folder / name).string()};
    texts.insert(texts.begin(), _options.Program.string());
    for (char** setting = environ; *setting; ++setting)
        if (!std::string_view(*setting).starts_with("ZUVO_WORKER_SECRET=") &&
            !std::string_view(*setting).starts_with("ZUVO_BOT_KEY=") && !std::string_view(*setting).starts_with("ZUVO_DATA="))
            settings.emplace_back(*setting);
    std::vector<char*> argv, envp;
    for (std::string& text : texts)
        argv.push_back(text.data());
    for (std::string& setting : settings)
        envp.push_back(setting.data());
    argv.push_back(nullptr);
    envp.push_back(nullptr);

    // Between fork and exec only calls that are safe in a copy of a program with threads.
    const pid_t parent = ::getpid(), process = ::fork();
    if (process == 0)
    {
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        if (::getppid() != parent)
            ::_exit(1);
        sigset_t none;
        ::sigemptyset(&none);
        ::sigprocmask(SIG_SETMASK, &none, nullptr);
        const int file = ::open(log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
        const int input = ::open("/dev/null", O_RDONLY);
        ::dup2(input, 0);
        ::dup2(file, 1);
        ::dup2(file, 2);
        ::close_range(3, ~0U, 0);
        ::execve(argv[0], argv.data(), envp.data());
        ::_exit(127);
    }
    if (process > 0)
        _children[process] = child;
    else
        LogLine(LogLevel::Error, std::string("Cannot start a process: ") + std::strerror(errno));
}

void Launcher::Reap()
{
    for (auto at = _children.begin(); at != _children.end();)
    {
        int status = 0;
        if (::waitpid(at->first, &status, WNOHANG) == 0)
        {
            ++at;
            continue;
        }
        const Child child = at->second;
        at = _children.erase(at);
        const bool healthy = WIFEXITED(status) && WEXITSTATUS(status) == 0;
        if (!healthy)
            LogLine(LogLevel::Warning, (child.Port ? "The worker on port " + std::to_string(child.Port)
                                                   : "Standby bot " + std::to_string(child.Slot)) +
                                           (WIFEXITED(status) ? " ended with code " + std::to_string(WEXITSTATUS(status))
                                                              : " was ended by signal " + std::to_string(WTERMSIG(status))));
        if (!healthy && Clock::now() - child.Started < ShortLife)
        {
            _failures = std::min(_failures + 1, 6);
            _pauseUntil = Clock::now() + std::chrono::seconds(1 << _failures);
        }
        else
            _failures = 0;
        Ended(child);
    }
}

void Launcher::Ended(const Child& child)
{
    if (!child.Port)
        return;
    // Sooner than its silence would tell.
    _core.Submit({[this, port = child.Port]
                  {
                      if (const auto worker = _core.Db.One<std::string>(
                              "SELECT id FROM workers WHERE host = '127.0.0.1' AND port = ?", port))
                          Workers::Lost(_core, *worker);
                  },
                  [](std::exception_ptr) {}});
}

}
