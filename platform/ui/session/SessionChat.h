#pragma once

#include <memory>

#include "base/Math.h"
#include "platform/ui/ChatPanel.h"

namespace Zuvo::Platform
{

/// The chat over a running game, which a button of its HUD opens and closes: everybody here, and the party.
class SessionChat
{
public:
    /// `corner`: how far it stands from the HUD's right and upper edge.
    SessionChat(App& app, Element& hud, const Vec2& corner) : _app(app), _hud(hud), _corner(corner) {}
    ~SessionChat() { Close(); }

    bool IsOpen() const { return _panel != nullptr; }
    void Toggle();
    void Close();

private:
    /// Above the touch buttons.
    float MostHeight() const;

    App& _app;
    Ref<Element> _hud;
    const Vec2 _corner;
    std::unique_ptr<ChatPanel> _panel;
};

}
