#pragma once

namespace Zuvo::Platform
{
class App;
}

/// The program itself: start-up, the screens outside games, and the tools that come with it. Platform names are used as if they
/// were its own.
namespace Zuvo::Shell
{
using namespace Platform;
}
