#include "games/creative/hud/HudCorner.h"

#include <algorithm>
#include <ctime>
#include <filesystem>

#include <fmt/chrono.h>

#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/Files.h"
#include "engine/world/Tasks.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/Log.h"
#include "platform/core/social/FeedClient.h"
#include "platform/core/social/PartyClient.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/ChatPanel.h"
#include "platform/ui/TouchControls.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Creative
{

namespace
{

constexpr float ChatTop = 96.0f, ChatLeast = 160.0f, ChatMost = 360.0f;

Task<> Invite(App& app)
{
    std::string text = app.Loc.T("feed.invite_posted");
    bool failed = false;
    try
    {
        co_await app.Feed.InviteAsync({});
    }
    catch (const ApiException& refusal)
    {
        text = ErrorText::For(app.Loc, refusal);
        failed = true;
    }
    if (UiRoot* ui = UiRoot::Instance())
        ui->Toast(text, failed);
}

}

HudCorner::HudCorner(App& app, Element& hud) : _app(app), _hud(hud)
{
    _column = &hud.Add(Ui::Column());
    _column->Style().Position(Placement::Absolute).Right(12).Top(12).AlignItems(Align::End);
    const auto add = [&](IconId icon, const char* word, std::function<void()> click)
    { _column->Add(Ui::IconButton(icon, app.Loc.T(word), std::move(click), "btn--ghost")); };
    add(IconId::Home, "social.leave", []
    {
        if (SessionCoordinator* session = SessionCoordinator::Instance())
            session->Leave();
    });
    add(IconId::Chat, "chat.title", [this] { ToggleChat(); });
    add(IconId::Photo, "social.photo", [&app] { TakePhoto(app); });
    add(IconId::Invite, "social.invite_friends", [&app] { Start(Invite(app)); });
}

HudCorner::~HudCorner() = default;

void HudCorner::TakePhoto(App& app)
{
    const std::filesystem::path folder = DataFolder() / "photos";
    std::string problem;
    try
    {
        std::filesystem::create_directories(folder);
        GraphicsDevice::Capture(folder / fmt::format("zuvo-{:%Y%m%d-%H%M%S}.png", fmt::localtime(std::time(nullptr))));
    }
    catch (const std::exception& failure)
    {
        problem = failure.what();
        Log::Warn("Photo failed: " + problem);
    }
    if (UiRoot* ui = UiRoot::Instance())
        ui->Toast(app.Loc.T(problem.empty() ? "social.photo_saved" : "social.photo_failed"), !problem.empty());
}

float HudCorner::ChatHeight() const
{
    const float buttons = _touch->Scale() * (2 * TouchControls::ButtonSize + TouchControls::ButtonGap) + TouchControls::Edge + 12.0f;
    return std::clamp(_hud.Layout().Height - ChatTop - buttons, ChatLeast, ChatMost);
}

void HudCorner::ToggleChat()
{
    if (_chat)
    {
        _chat->Root->Remove();
        _chat.reset();
        return;
    }
    _chat = std::make_unique<ChatPanel>(_app);
    _chat->Root->Style().Position(Placement::Absolute).Right(std::max(76.0f, _column->Layout().Width) + 20).Top(ChatTop);
    if (_touch)
        _chat->Root->Style().MaxHeight(ChatHeight());

    std::vector<ChatPanel::Channel> channels;
    if (const SessionCoordinator* session = SessionCoordinator::Instance(); session && session->Current())
        channels.push_back({"session:" + session->Current()->SessionId, _app.Loc.T("social.chat.here")});
    if (const auto& party = _app.Party.Current(); party && !party->ConversationId.empty())
        channels.push_back({"party:" + party->ConversationId, _app.Loc.T("chat.party")});
    _hud.Add(_chat->Root);
    _chat->SetChannels(std::move(channels));
}

}
