#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The last requests and how long they took, kept by debug builds for the test bots' reports.
namespace Zuvo::Platform::ApiTimings
{

struct Entry
{
    float At = 0.0f;       ///< Seconds since the start, when the answer was complete.
    std::string Method;
    std::string Path;      ///< Without its query.
    int Status = 0;        ///< 0 when no answer came.
    int WaitMs = 0;
    int ParseMs = 0;
    int Chars = 0;         ///< Size of the answer in bytes.
};

void Add(std::string_view method, std::string_view path, int status, double waitSeconds, size_t chars);
/// Adds the time it lives to the newest entry: an answer is read as soon as it is there.
class Parsing
{
public:
    Parsing();
    ~Parsing();

private:
    double _began;
};
/// The oldest first, 96 at most.
std::vector<Entry> Recent();
void Clear();

}
