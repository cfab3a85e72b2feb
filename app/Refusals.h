#pragma once

#include <span>
#include <string_view>

#include "app/Names.h"
#include "base/Task.h"

/// Calls of the backend that a button makes. When one is refused, the player reads why.
namespace Zuvo::App
{

/// Instead of the general text of that code.
struct RefusalText
{
    std::string_view Code;
    std::string_view Key;
    float Seconds = 5.0f;    ///< On the screen.
};

/// False when the backend refused. Any other failure is the caller's.
Task<bool> Tell(App& app, Task<> call, float seconds = 3.5f, std::span<const RefusalText> texts = {});

/// A call that nobody waits for.
void Safe(App& app, Task<> call);
/// The same for one that queues for a game.
void Enter(App& app, Task<> call);

}
