#include "platform/core/Log.h"

#include "base/LogOutput.h"
#include "base/Text.h"

namespace Zuvo::Platform::Log
{

namespace
{

void Tagged(LogLevel level, std::string_view message)
{
    LogLine(level, std::string("[zuvo] ").append(message));
}

}

void Info(std::string_view message) { Tagged(LogLevel::Info, message); }
void Warn(std::string_view message) { Tagged(LogLevel::Warning, message); }
void Error(std::string_view message) { Tagged(LogLevel::Error, message); }

std::string Short(std::string_view id)
{
    if (id.empty())
        return "-";
    const std::u32string characters = ToUtf32(id);
    return characters.size() <= 6 ? std::string(id) : FromUtf32(characters.substr(0, 6)) + "…";
}

}
