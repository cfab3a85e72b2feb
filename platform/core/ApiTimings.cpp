#include "platform/core/ApiTimings.h"

#include "engine/device/Device.h"
#include "engine/world/World.h"

namespace Zuvo::Platform::ApiTimings
{

namespace
{

constexpr size_t Kept = 96;
std::vector<Entry> Ring;
size_t Count = 0;

}

void Add(std::string_view method, std::string_view path, int status, double waitSeconds, size_t chars)
{
    if (!Device::IsDebugBuild())
        return;
    Ring.resize(Kept);
    Ring[Count++ % Kept] = {static_cast<float>(Clock::Real()), std::string(method), std::string(path.substr(0, path.find('?'))), status,
                            static_cast<int>(waitSeconds * 1000.0), 0, static_cast<int>(chars)};
}

Parsing::Parsing() : _began(Clock::Real()) {}

Parsing::~Parsing()
{
    if (Count > 0)
        Ring[(Count - 1) % Kept].ParseMs = static_cast<int>((Clock::Real() - _began) * 1000.0);
}

std::vector<Entry> Recent()
{
    std::vector<Entry> entries;
    for (size_t i = Count - std::min(Count, Kept); i < Count; ++i)
        entries.push_back(Ring[i % Kept]);
    return entries;
}

void Clear()
{
    Count = 0;
}

}
