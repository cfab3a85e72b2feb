#include "platform/ui/session/SessionChat.h"

#include <algorithm>

#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/ZuvoInput.h"
#include "platform/core/account/AccountService.h"
#include "platform/core/social/ChatClient.h"
#include "platform/core/social/PartyClient.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/TouchControls.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Platform
{

namespace
{

constexpr float Gap = 12.0f, LeastHeight = 160.0f, MostOnTouch = 360.0f;
constexpr float OnDesktop = 500.0f;    ///< Room for several lines above the phrases.

}

SessionChat::SessionChat(App& app, Element& hud, const Vec2& corner, std::string_view here, int touchRows)
    : _app(app), _hud(hud), _corner(corner), _here(here), _touchRows(touchRows)
{
    _key = app.Input.Asset.Performed.Subscribe([this](const InputAction& action)
    {
        if (&action != &_app.Input.Chat || _app.Input.TypingInChat() || !_hud || !_hud->IsShown())
            return;
        if (!IsOpen())
            Open();
        else
            _panel->Write();
    });
    _heard = app.Chat.MessageReceived.Subscribe([this](const ChatMessageDto& message)
    {
        if (IsOpen() || message.SenderId == _app.Account.UserId())
            return;
        ++_unread[ChatPanel::KeyOf(message)];
        ShowUnread();
    });
}

void SessionChat::Toggle()
{
    IsOpen() ? Close() : Open();
}

void SessionChat::Open()
{
    _panel = std::make_unique<ChatPanel>(_app);
    _panel->Root->Style().Position(Placement::Absolute).Right(_corner.x).Top(_corner.y).MaxHeight(MostHeight());
    _hud->Add(_panel->Root);
    _panel->SetChannels(Channels());
    _unread.clear();
    ShowUnread();
    UiRoot::Instance()->Opened(*_panel->Root, [this] { Close(); });
    _panel->Write();
}

std::vector<ChatPanel::Channel> SessionChat::Channels() const
{
    std::vector<ChatPanel::Channel> channels;
    if (const SessionCoordinator* session = SessionCoordinator::Instance(); session && session->Current())
        channels.push_back({"session:" + session->Current()->SessionId, _app.Loc.T(_here)});
    if (const auto& party = _app.Party.Current(); party && !party->ConversationId.empty())
        channels.push_back({"party:" + party->ConversationId, _app.Loc.T("chat.party")});
    for (ChatPanel::Channel& channel : channels)
        if (const auto unread = _unread.find(channel.Key); unread != _unread.end())
            channel.Unread = unread->second;
    return channels;
}

void SessionChat::Close()
{
    if (!_panel)
        return;
    for (const ChatPanel::Channel& channel : _panel->Channels())
        _unread[channel.Key] = channel.Unread;
    _panel->Root->Remove();
    _panel.reset();
    ShowUnread();
}

void SessionChat::ShowUnread()
{
    int count = 0;
    for (const ChatPanel::Channel& channel : Channels())
        count += channel.Unread;
    Label* const badge = count > 0 || _badge ? Badge() : nullptr;
    if (!badge)
        return;
    badge->SetText(_app.Loc.Number(count));
    Ui::Toggle(*badge, count > 0);
}

Label* SessionChat::Badge()
{
    if (_badge || !_hud)
        return _badge.Get();
    std::vector<IconView*> icons;
    _hud->FindAll(icons);
    const auto chat = std::ranges::find(icons, IconId::Chat, &IconView::Icon);
    if (chat != icons.end())
    {
        _badge = (*chat)->Parent()->Add(Ui::Label("", "touch-btn__badge"));
        _badge->SetPickable(false);
    }
    return _badge.Get();
}

float SessionChat::MostHeight() const
{
    const TouchControls* touch = UiRoot::Instance()->Column().Touch();
    if (!touch || _hud->Layout().IsEmpty())
        return OnDesktop;
    const float buttons = touch->Scale() * (static_cast<float>(_touchRows) * (TouchControls::ButtonSize + TouchControls::ButtonGap) - TouchControls::ButtonGap) + TouchControls::Edge;
    return std::clamp(_hud->Layout().Height - _corner.y - buttons - Gap, LeastHeight, MostOnTouch);
}

}
