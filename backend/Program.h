#pragma once

namespace Zuvo::Backend
{

/// The whole backend until a signal ends it. Takes the words of the command line; returns only when they make no sense.
int RunProgram(int count, char** words);

}
