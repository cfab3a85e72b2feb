#pragma once

namespace Zuvo::Platform
{

class App;

/// What the app shows around every game session: names over heads, a cover while it loads, the cheat menu, and why playing again was refused. Once, when
/// the client starts, behind the UiRoot and the SessionCoordinator.
void InstallSessionUi(App& app);

}
