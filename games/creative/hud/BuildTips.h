#pragma once

#include <string_view>

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Creative
{

class CreativeAgent;
class CreativeRunner;

/// What there is beyond the first block: told one by one while somebody builds, and each only once on a device.
class BuildTips
{
public:
    BuildTips(const Platform::App& app, const CreativeRunner& runner, bool touch) : _app(app), _runner(runner), _touch(touch) {}

    /// Now and then, for players who may build.
    void Follow(const CreativeAgent& me, std::string_view kindInHand);

private:
    void Tell(const char* key);

    const Platform::App& _app;
    const CreativeRunner& _runner;
    const bool _touch;
    double _next = 0.0;
};

}
