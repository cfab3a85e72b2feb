#include "app/probe/ProbeStatistics.h"

#include <algorithm>
#include <ctime>
#include <numeric>

#include <fmt/chrono.h>

#include "app/StateNames.h"
#include "base/Text.h"
#include "engine/device/Device.h"
#include "engine/graphics/FrameCounters.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Renderer.h"
#include "engine/world/World.h"
#include "platform/core/ApiTimings.h"
#include "platform/core/App.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/account/AccountService.h"
#include "platform/net/client/NetQuality.h"

namespace Zuvo::Shell
{

namespace
{

constexpr float SlowFrame = 0.05f;

struct CounterEntry
{
    std::string_view Name;
    FrameCounter Counter;
    double Scale;
};
constexpr CounterEntry Counters[] = {
    {"drawCalls", FrameCounter::DrawCalls, 1.0},
    {"batches", FrameCounter::Batches, 1.0},
    {"setPass", FrameCounter::StateChanges, 1.0},
    {"triangles", FrameCounter::Triangles, 1.0},
    {"shadowCasters", FrameCounter::ShadowCasters, 1.0},
    {"gcAllocKB", FrameCounter::AllocatedBytes, 1.0 / 1024.0},
    {"gcAllocs", FrameCounter::Allocations, 1.0},
    {"mainThreadMs", FrameCounter::MainThreadTime, 1e-6},
};

double Rounded(double value, double steps = 10.0)
{
    return std::nearbyint(value * steps) / steps;
}

/// Average and highest.
JsonObject CounterAverages()
{
    JsonObject all;
    for (const CounterEntry& entry : Counters)
        if (const auto reading = FrameCounters::Read(entry.Counter))
            all[entry.Name] = JsonArray{Rounded(reading->Average * entry.Scale, 100.0), Rounded(reading->Highest * entry.Scale, 100.0)};
    return all;
}

JsonArray Calls()
{
    JsonArray calls;
    for (const ApiTimings::Entry& call : ApiTimings::Recent())
        calls.push_back(JsonObject{{"at", Rounded(call.At)}, {"m", call.Method}, {"p", call.Path}, {"s", call.Status}, {"wait", call.WaitMs},
                                   {"parse", call.ParseMs}, {"chars", call.Chars}});
    return calls;
}

int LiveRenderers(const World& world)
{
    int count = 0;
    world.ForEach<Renderer>([&](const Renderer& renderer) { count += renderer.Owner().IsActive(); });
    return count;
}

}

ProbeStatistics::ProbeStatistics()
{
    SetLogListener([this](LogLevel level, std::string_view text) { OnLog(level, text); });
}

ProbeStatistics::~ProbeStatistics()
{
    SetLogListener(nullptr);
}

void ProbeStatistics::OnLog(LogLevel level, std::string_view text)
{
    if (level == LogLevel::Info)
        return;
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    ::localtime_r(&now, &local);
    const std::string line = fmt::format("{:%H:%M:%S} {}: {}", local, level == LogLevel::Error ? "Error" : "Warning", text);
    const std::lock_guard lock(_logLock);
    _log.emplace_back(CutUtf8(line, LineLength));
    if (_log.size() > LogLines)
        _log.pop_front();
}

void ProbeStatistics::Clear()
{
    {
        const std::lock_guard lock(_logLock);
        _log.clear();
    }
    ApiTimings::Clear();
    _frameCount = 0;
}

JsonObject ProbeStatistics::FrameTimes() const
{
    std::vector<float> times(_frames.begin(), _frames.begin() + static_cast<std::ptrdiff_t>(std::min(_frameCount, Frames)));
    std::ranges::sort(times);
    const size_t n = times.size(), late = static_cast<size_t>(static_cast<double>(n) * 0.95);
    const auto ms = [](double seconds) { return Rounded(seconds * 1000.0); };
    return {{"n", n},
            {"avgMs", n ? ms(std::accumulate(times.begin(), times.end(), 0.0) / static_cast<double>(n)) : 0.0},
            {"p95Ms", n ? ms(times[std::min(n - 1, late)]) : 0.0},
            {"maxMs", n ? ms(times.back()) : 0.0},
            {"over50ms", std::ranges::count_if(times, [](float seconds) { return seconds > SlowFrame; })}};
}

JsonArray ProbeStatistics::TakeLog()
{
    const std::lock_guard lock(_logLock);
    return JsonArray(_log.begin(), _log.end());
}

void ProbeStatistics::Write(JsonObject& reply, const World& world, App* app)
{
    const Device::MemoryFacts memory = Device::Memory();
    reply["frames"] = FrameTimes();
    reply["perFrame"] = CounterAverages();
    reply["renderers"] = LiveRenderers(world);
    reply["targetFps"] = world.FrameRate;
    reply["quality"] = Quality::Levels()[static_cast<size_t>(Quality::Index())].Name;
    reply["gfx"] = GraphicsDevice::Description();
    reply["memMB"] = memory.Resident >> 20;
    reply["heapMB"] = memory.HeapInUse >> 20;
    reply["gc0"] = 0;
    if (NetQuality::Connected() && NetQuality::Samples() > 0)
    {
        reply["rtt"] = NetQuality::Rtt();
        reply["rttAvg"] = NetQuality::AverageRtt();
        reply["rttMax"] = NetQuality::MaxRtt();
    }
    if (app)
    {
        reply["realtime"] = NameOf(app->Realtime.State());
        reply["signedIn"] = app->Account.IsSignedIn();
        if (const ThirdPersonCamera* camera = app->CurrentCamera(); camera && camera->Target)
        {
            const Vec3 at = camera->Target->Position();
            reply["player"] = JsonArray{Rounded(at.x, 100.0), Rounded(at.y, 100.0), Rounded(at.z, 100.0)};
            reply["cameraYaw"] = Rounded(camera->Yaw());
        }
    }
    reply["api"] = Calls();
    reply["logs"] = TakeLog();
    reply["time"] = Rounded(Clock::Real());
}

}
