#pragma once

#include <memory>

#include "games/mystery/MysteryWire.h"
#include "games/mystery/hud/ChatBox.h"

namespace Zuvo::Platform
{
struct RewardDto;
}

namespace Zuvo::Games::Mystery
{

class MysteryClient;

/// How it ended: who won and why, who was who, what it earned, and a last talk.
class EndScreen
{
public:
    EndScreen(Element& hud, App& app, const MysteryClient& client, const MutedSeats& muted);

    void RedrawChat() { _chat->Redraw(); }

private:
    void ShowRewards(const RewardDto& rewards);

    App& _app;
    Ref<Label> _rewards;
    Ref<Button> _share;
    std::unique_ptr<ChatBox> _chat;
    Subscription _rewarded;
};

}
