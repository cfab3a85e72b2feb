#pragma once

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <optional>
#include <string>
#include <vector>

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Zuvo::Platform::Testing
{

/// This program once more, in another role, or the one whose whole path is the first word. It ends with the test.
class ChildProcess
{
public:
    /// What it writes goes into the log. `variable` is NAME=value for its environment, for what no list of processes may show.
    ChildProcess(std::vector<std::string> words, std::filesystem::path log, std::string variable = {}) : Log(std::move(log))
    {
        std::vector<char*> arguments;
        for (std::string& word : words)
            arguments.push_back(word.data());
        arguments.push_back(nullptr);
        std::filesystem::remove(Log);    // Nobody should read what the one before wrote.
        _process = ::fork();
        if (_process == 0)
        {
            ::prctl(PR_SET_PDEATHSIG, SIGKILL);
            if (!variable.empty())
                ::putenv(variable.data());
            const int file = ::open(Log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
            ::dup2(file, 1);
            ::dup2(file, 2);
            ::execv(words.front().starts_with('/') ? arguments[0] : "/proc/self/exe", arguments.data());
            ::_exit(127);
        }
    }
    ~ChildProcess()
    {
        if (_process == 0)
            return;
        ::kill(_process, SIGKILL);
        ::waitpid(_process, nullptr, 0);
    }
    ChildProcess(const ChildProcess&) = delete;
    ChildProcess& operator=(const ChildProcess&) = delete;

    const std::filesystem::path Log;

    void Signal(int signal) const { ::kill(_process, signal); }
    /// None while it runs; negative when a signal has ended it.
    std::optional<int> ExitCode()
    {
        int status = 0;
        if (_process != 0 && ::waitpid(_process, &status, WNOHANG) == _process)
        {
            _process = 0;
            _exitCode = WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
        }
        return _exitCode;
    }

    struct Costs
    {
        double Cpu = 0.0;       ///< Seconds so far.
        double Memory = 0.0;    ///< Megabytes at the most; 0 with a sanitizer, which needs several times as much.
    };
    Costs Measure() const
    {
        const std::string folder = "/proc/" + std::to_string(_process);
        Costs costs;
        std::ifstream stat(folder + "/stat"), status(folder + "/status");
        std::string word;
        for (int field = 1; field <= 15 && stat >> word; ++field)
            if (field >= 14)
                costs.Cpu += std::stod(word) / static_cast<double>(::sysconf(_SC_CLK_TCK));
#ifndef ZUVO_SANITIZE
        while (status >> word && word != "VmHWM:")
        {
        }
        if (double kilobytes = 0.0; status >> kilobytes)
            costs.Memory = kilobytes / 1024.0;
#endif
        return costs;
    }

private:
    pid_t _process = 0;
    std::optional<int> _exitCode;
};

}
