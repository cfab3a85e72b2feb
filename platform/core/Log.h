#pragma once

#include <string>
#include <string_view>

/// The app's log lines, each tagged "[zuvo] ". Any thread.
namespace Zuvo::Platform::Log
{

void Info(std::string_view message);
void Warn(std::string_view message);
void Error(std::string_view message);

/// An id as logs show it: its first 6 characters and "…", "-" for none. Logs never hold whole ids, tokens or tickets.
std::string Short(std::string_view id);

}
