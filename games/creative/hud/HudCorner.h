#pragma once

#include "platform/ui/session/FeedInvite.h"
#include "platform/ui/session/SessionChat.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Creative
{

/// The buttons in the upper right corner: leave, chat, photo, and an invitation for friends.
class HudCorner
{
public:
    /// `width`: what its column may grow to. The chat opens beside it.
    HudCorner(Platform::App& app, Element& hud, float width);

    Element& Column() const { return *_column; }

private:
    Element* _column = nullptr;
    Platform::SessionChat _chat;
    Platform::FeedInvite _invite;
};

}
