#pragma once

namespace Zuvo::Platform
{

class App;

/// The dialog behind the voice bar's cheat button, for players whom the backend allows some cheats.
namespace CheatMenu
{

/// Once, when the client starts.
void Install(App& app);
/// Nothing for players without any.
void Open(App& app);

}

}
