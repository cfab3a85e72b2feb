#pragma once

#include <memory>

#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{
class App;
class ChatPanel;
class TouchControls;
}

namespace Zuvo::Games::Creative
{

using namespace Platform;

/// The buttons in the upper right corner: leave, chat, photo, and an invitation for friends.
class HudCorner
{
public:
    HudCorner(App& app, Element& hud);
    ~HudCorner();

    Element& Column() const { return *_column; }
    /// The chat ends above their buttons.
    void SetTouch(const TouchControls* touch) { _touch = touch; }
    /// Into the photos of the app's data folder.
    static void TakePhoto(App& app);

private:
    void ToggleChat();
    float ChatHeight() const;

    App& _app;
    Element& _hud;
    Element* _column = nullptr;
    const TouchControls* _touch = nullptr;
    std::unique_ptr<ChatPanel> _chat;
};

}
