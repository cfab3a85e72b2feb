#pragma once

#include <memory>

#include "app/Names.h"
#include "base/Task.h"
#include "engine/world/Component.h"

namespace Zuvo::Platform
{
class SessionCoordinator;
class UiRoot;
class VoiceBarView;
class VoiceService;
}

namespace Zuvo::Shell
{

class HomeFlow;

/// The first thing there is, and the only one that lives as long as the process. It decides what the process is: a tool that
/// draws and quits, a game server, a test bot, or the game that players see. Of the game it keeps the services running.
class AppRoot final : public Component
{
public:
    static constexpr std::string_view BootScene = "Boot";

    /// A player made of code, for tests and to keep people company. It has no window unless it asks for one.
    static bool IsBotProcess();
    static bool NeedsWindow();
    /// Draws without a window, writes its pictures and quits.
    static bool IsStudio();
    /// Plays, but for the pictures that are kept of it: they mustn't depend on how fast the machine is.
    static bool IsPhotographed();

    /// None in every other process than the game that players see.
    HomeFlow* Flow() const { return _flow.get(); }

    AppRoot();
    ~AppRoot() override;

    void Created() override;
    void Started() override;
    void Update() override;
    void Paused(bool paused) override;
    void Quitting() override;
    void Destroyed() override;

private:
    bool StartOfflineTool();
    void StartBot();
    void StartClient();
    void SetUpVoice(bool bot);
    /// Where the player's voice comes from, how it travels, and where the others are heard.
    void ConnectVoice(bool bot);
    /// Tells the voice service who the people in a game are, and whether they may talk now.
    void IntroducePlayersToVoice();
    void SetUpSound();

    Task<> FirstFrame();
    Task<> LoadHome();
    Task<> Resume();
    Task<> CheckForUpdateAsync();
    void OnSignedOut();
    void TickVoiceBar();
    void RestWhenIdle();

    std::unique_ptr<App> _app;                  ///< None for offline tools and game servers.
    UiRoot* _ui = nullptr;
    SessionCoordinator* _session = nullptr;
    std::unique_ptr<HomeFlow> _flow;
    std::unique_ptr<VoiceBarView> _voiceBar;    ///< While they play.
    bool _checkingUpdate = false;
    double _lastUse = 0.0;    ///< When the player last did something, by `Clock::Real`.
    bool _rests = false;      ///< Few frames are drawn.
};

}
