#pragma once

#include <filesystem>
#include <stdexcept>

#include "app/Names.h"
#include "base/Task.h"

/// Makes two bots friends and a party, so that they play together. They find each other by a file in a folder that both reach;
/// everything else goes through the backend, as between people.
namespace Zuvo::Shell::BotPairing
{

/// The other one didn't do its part in time.
struct TimedOut : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

/// Ends with the guest in the host's party, ready. Both give up at `deadline`, a time of `Clock::Real`.
Task<> Host(App& app, std::filesystem::path folder, double deadline);
Task<> Guest(App& app, std::filesystem::path folder, double deadline);

}
