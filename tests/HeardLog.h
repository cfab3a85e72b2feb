#pragma once

#include <algorithm>
#include <mutex>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/LogOutput.h"

namespace Zuvo
{

/// Every line that this process logs while it lives, from all threads. One at a time.
class HeardLog
{
public:
    HeardLog()
    {
        SetLogListener([this](LogLevel level, std::string_view line)
        {
            const std::lock_guard lock(_guard);
            _lines.emplace_back(level, line);
        });
    }
    ~HeardLog() { SetLogListener(nullptr); }
    HeardLog(const HeardLog&) = delete;
    HeardLog& operator=(const HeardLog&) = delete;

    std::vector<std::string> Lines(LogLevel least = LogLevel::Info) const
    {
        const std::lock_guard lock(_guard);
        std::vector<std::string> lines;
        for (const auto& [level, line] : _lines)
            if (level >= least)
                lines.push_back(line);
        return lines;
    }
    bool Says(std::string_view text) const
    {
        return std::ranges::any_of(Lines(), [text](const std::string& line) { return line.find(text) != std::string::npos; });
    }

private:
    mutable std::mutex _guard;
    std::vector<std::pair<LogLevel, std::string>> _lines;
};

}
