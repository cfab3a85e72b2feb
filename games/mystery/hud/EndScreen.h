#pragma once

#include <memory>

#include "games/mystery/hud/ChatBox.h"
#include "platform/ui/session/ResultsPanel.h"

namespace Zuvo::Games::Mystery
{

class MysteryClient;

/// How it ended: who won and why, who was who, what it earned, and a last talk.
class EndScreen
{
public:
    /// `votedOut` is the seat that the vote before it has sent out, or −1.
    EndScreen(Element& hud, Platform::App& app, const MysteryClient& client, const MutedSeats& muted, int votedOut);

    void RedrawChat() { _chat->Redraw(); }

private:
    Platform::ResultsPanel _panel;
    std::unique_ptr<ChatBox> _chat;
    Subscription _listening;
};

}
