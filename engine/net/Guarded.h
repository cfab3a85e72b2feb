#pragma once

#include <exception>

#include "base/LogOutput.h"

namespace Zuvo
{

/// Runs a piece of the game's code that the network calls: its failure is logged and hurts nobody else.
template <typename Call>
void Guarded(const Call& call)
{
    try
    {
        call();
    }
    catch (const std::exception& failure)
    {
        LogLine(LogLevel::Error, failure.what());
    }
}

}
