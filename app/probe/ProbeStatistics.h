#pragma once

#include <array>
#include <deque>
#include <mutex>
#include <string>

#include "app/Names.h"
#include "base/LogOutput.h"
#include "engine/web/Json.h"

namespace Zuvo
{
class World;
}

namespace Zuvo::Shell
{

/// How the client is doing while somebody looks on: its frames, its calls of the backend, its warnings.
class ProbeStatistics
{
public:
    static constexpr size_t Frames = 600;        ///< The latest.
    static constexpr size_t LogLines = 120;
    static constexpr size_t LineLength = 600;    ///< Bytes.

    ProbeStatistics();
    ~ProbeStatistics();
    ProbeStatistics(const ProbeStatistics&) = delete;
    ProbeStatistics& operator=(const ProbeStatistics&) = delete;

    void AddFrame(float seconds) { _frames[_frameCount++ % Frames] = seconds; }
    /// Everything, added to what the reply holds already.
    void Write(JsonObject& reply, const World& world, App* app);
    void Clear();

private:
    /// On whatever thread has logged.
    void OnLog(LogLevel level, std::string_view text);
    JsonObject FrameTimes() const;
    JsonArray TakeLog();

    std::array<float, Frames> _frames{};
    size_t _frameCount = 0;
    std::mutex _logLock;
    std::deque<std::string> _log;    ///< The oldest first.
};

}
