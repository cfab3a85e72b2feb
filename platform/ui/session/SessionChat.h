#pragma once

#include <map>
#include <memory>
#include <string>

#include "base/Math.h"
#include "platform/ui/ChatPanel.h"

namespace Zuvo::Platform
{

/// The chat over a running game: everybody here, and the party. A button of its HUD opens and closes it, and so do the player's
/// chat key and Escape. Opened on a computer, it waits for words at once. What comes in while it is closed is counted on the HUD's
/// button with the chat's icon.
class SessionChat
{
public:
    /// `corner`: how far it stands from the HUD's right and upper edge. `here`: the text key of the channel with everybody.
    /// `touchRows`: so many rows of touch buttons stay free below it.
    SessionChat(App& app, Element& hud, const Vec2& corner, std::string_view here = "chat.session", int touchRows = 1);
    ~SessionChat() { Close(); }

    bool IsOpen() const { return _panel != nullptr; }
    void Toggle();
    void Close();

private:
    void Open();
    std::vector<ChatPanel::Channel> Channels() const;
    void ShowUnread();
    /// On the button; none before the HUD has one.
    Label* Badge();
    /// Above the touch buttons.
    float MostHeight() const;

    App& _app;
    Ref<Element> _hud;
    const Vec2 _corner;
    const std::string_view _here;
    const int _touchRows;
    Subscription _key, _heard;
    Ref<Label> _badge;
    std::map<std::string, int> _unread;    ///< By channel.
    std::unique_ptr<ChatPanel> _panel;
};

}
