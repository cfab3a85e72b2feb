#pragma once

#include <functional>

#include "engine/world/Component.h"

namespace Zuvo::Platform
{

/// Brings actions of other threads onto the main one. Clients have it, game servers don't: there, tasks do.
class MainThread : public Component
{
public:
    static constexpr int ActionsPerFrame = 256;

    /// Makes the one that pumps, unless it lives already.
    static void Ensure(Object& host);
    /// Any thread, also before Ensure. An action that throws is logged, and the next one runs.
    static void Post(std::function<void()> action);

    void Update() override;
};

}
