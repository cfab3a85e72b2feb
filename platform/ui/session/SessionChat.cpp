#include "platform/ui/session/SessionChat.h"

#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/social/PartyClient.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/TouchControls.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Platform
{

namespace
{

constexpr float Gap = 12.0f, LeastHeight = 160.0f, FullHeight = 360.0f;

}

void SessionChat::Toggle()
{
    if (IsOpen())
        return Close();
    _panel = std::make_unique<ChatPanel>(_app);
    _panel->Root->Style().Position(Placement::Absolute).Right(_corner.x).Top(_corner.y).MaxHeight(MostHeight());
    std::vector<ChatPanel::Channel> channels;
    if (const SessionCoordinator* session = SessionCoordinator::Instance(); session && session->Current())
        channels.push_back({"session:" + session->Current()->SessionId, _app.Loc.T("chat.session")});
    if (const auto& party = _app.Party.Current(); party && !party->ConversationId.empty())
        channels.push_back({"party:" + party->ConversationId, _app.Loc.T("chat.party")});
    _hud->Add(_panel->Root);
    _panel->SetChannels(std::move(channels));
}

void SessionChat::Close()
{
    if (!_panel)
        return;
    _panel->Root->Remove();
    _panel.reset();
}

float SessionChat::MostHeight() const
{
    const TouchControls* touch = UiRoot::Instance()->Column().Touch();
    if (!touch || _hud->Layout().IsEmpty())
        return FullHeight;
    const float buttons = touch->Scale() * TouchControls::ButtonSize + TouchControls::Edge;
    return std::clamp(_hud->Layout().Height - _corner.y - buttons - Gap, LeastHeight, FullHeight);
}

}
