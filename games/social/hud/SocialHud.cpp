#include "games/social/hud/SocialHud.h"

#include <algorithm>

#include "engine/world/World.h"
#include "games/social/controls/SocialLocalControls.h"
#include "games/social/session/HouseRunner.h"
#include "games/social/session/HubRunner.h"
#include "games/social/session/SocialAgent.h"
#include "games/social/session/SocialSpaceRunner.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/core/FirstTime.h"
#include "platform/core/Loc.h"
#include "platform/core/ZuvoInput.h"
#include "platform/core/social/CatalogClient.h"
#include "platform/core/social/FriendsClient.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/core/social/PartyClient.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"
#include "platform/ui/UiRoot.h"
#include "platform/ui/session/HudStarter.h"
#include "platform/ui/session/Leaving.h"
#include "platform/ui/session/Photo.h"
#include "platform/ui/session/SessionChat.h"

namespace Zuvo::Games::Social
{

using namespace Platform;

namespace
{

constexpr double RefreshEvery = 0.5;
constexpr float TipSeconds = 7.0f;
constexpr Vec2 ChatCorner{12, 160};

const bool Joined =
    HudStarter<SocialHud, SocialSpaceRunner>::Join(HubRunner::Scene) && HudStarter<SocialHud, SocialSpaceRunner>::Join(HouseRunner::Scene);

}

SocialHud::SocialHud(SocialSpaceRunner& runner, App& app) : _runner(runner), _app(app), _invite(app) {}
SocialHud::~SocialHud() = default;

std::string SocialHud::HowTo(const std::string& action)
{
    const App* app = App::Instance();
    return app ? app->Loc.T(_usesTouch ? "social.prompt.touch" : "social.prompt.key", {action}) : action;
}

// What there is

void SocialHud::Created()
{
    _root->SetPickable(false);
    UiRoot::Instance()->Hud().Add(_root);
    BuildLines();
    BuildBar();
    BuildCorner();
    BuildTouch();
    _chat = std::make_unique<SessionChat>(_app, *_root, ChatCorner, "social.chat.here");
    _app.Input.EnableOnly(GameModuleRegistry::Get(Logic::GameIds::Hub)->InputActions);
}

void SocialHud::BuildLines()
{
    Element& lines = UiRoot::Instance()->Column().Section(*_root);
    Element& head = lines.Add(Ui::Row("wrap"));
    _title = head.Add(Ui::Label("", "hud-clock"));
    _title->Style().WhiteSpace(WhiteSpace::Normal).FlexShrink(1);
    _count = head.Add(Ui::Label("", "muted", "small"));
    _people = lines.Add(Ui::Column());
}

void SocialHud::BuildBar()
{
    Element& bottom = _root->Add(Ui::Column());
    bottom.SetPickable(false);
    bottom.Style().Position(Placement::Absolute).Bottom(16).Left(Percent(28)).Right(Percent(28)).AlignItems(Align::Center);
    _promptBox = bottom.Add(Ui::Column("prompt"));
    _promptBox->SetPickable(false);
    _prompt = _promptBox->Add(Ui::Label(""));
    _prompt->Style().WhiteSpace(WhiteSpace::Normal);
    Ui::Toggle(*_promptBox, false);

    Element& row = bottom.Add(Ui::Row());
    row.Style().MarginTop(6);
    const auto add = [&](IconId icon, const char* word, std::function<void()> click)
    { row.Add(Ui::IconButton(icon, _app.Loc.T(word), std::move(click), "btn--ghost")); };
    add(IconId::Wave, "social.emote.wave", [this] { ShowEmote(Emote::Wave); });
    add(IconId::Dance, "social.emote.dance", [this] { ShowEmote(Emote::Dance); });
    add(IconId::Cheer, "social.emote.cheer", [this] { ShowEmote(Emote::Cheer); });
    add(IconId::Photo, "social.photo", [&app = _app] { Photo::Take(app); });
    add(IconId::Invite, "social.invite_friends", [this] { _invite.Post(); });
}

void SocialHud::BuildCorner()
{
    const auto add = [&](IconId icon, const char* word, float top, std::function<void()> click)
    {
        _root->Add(Ui::IconButton(icon, _app.Loc.T(word), std::move(click), "btn--ghost"))
            .Style().Position(Placement::Absolute).Right(12).Top(top);
    };
    add(IconId::Chat, "chat.title", 84, [this] { _chat->Toggle(); });
    add(IconId::Home, "social.leave", 12, Leaving::Now);
}

void SocialHud::BuildTouch()
{
    _usesTouch = TouchControls::AreWanted(_app.Input);
    if (!_usesTouch)
        return;
    _touch = std::make_unique<TouchControls>(_app.Input, *_root, _app.Settings.TouchControlScale);
    _touch->SetButtons({{.Id = "interact", .Label = _app.Loc.T("touch.interact"), .Icon = IconId::Interact, .Slot = {0, 1},
                         .Held = [&input = _app.Input](bool held) { input.TouchInteract(held); }},
                        {.Id = "jump", .Label = _app.Loc.T("touch.jump"), .Icon = IconId::Jump,
                         .Pressed = [&input = _app.Input] { input.TouchJump(); }}});
    _touch->SetTaps(true);
    _touch->SetButtonDim("interact", true);
}

void SocialHud::SetPeopleCountOnly(bool countOnly)
{
    if (std::exchange(_peopleCountOnly, countOnly) != countOnly)
        _nextRefresh = 0.0;
}

void SocialHud::AddAboveTouch(std::shared_ptr<Element> element)
{
    _root->Insert(_touch ? static_cast<size_t>(_root->IndexOf(_touch->Layer()) + 1) : 0, std::move(element));
}

void SocialHud::Destroyed()
{
    _portalChosen.Reset();
    _gate.reset();
    _chat.reset();
    _touch.reset();
    _usesTouch = false;
    _root->Remove();
    NameTags::Places.clear();
}

// Each frame

void SocialHud::Update()
{
    FindControls();
    ShowPrompt();
    if (InWorld().Time() < _nextRefresh)
        return;
    _nextRefresh = InWorld().Time() + RefreshEvery;
    _title->SetText(_runner.Title());
    ShowPeople();
    NamePlaces();
    SayTip();
}

void SocialHud::FindControls()
{
    const SocialAgent* me = _controls ? nullptr : SocialAgent::Local();
    if (!me)
        return;
    _controls = me->Owner().Get<SocialLocalControls>();
    _portalChosen = _controls->PortalChosen.Subscribe([this](const Portal& portal) { OpenGate(portal); });
}

void SocialHud::ShowPrompt()
{
    static const std::string nothing;
    const std::string& key = _controls ? _controls->PromptKey() : nothing;
    const std::string& text = _controls ? _controls->PromptText() : nothing;
    const Portal* portal = _controls ? _controls->FocusPortal() : nullptr;
    if (key == _promptKey && text == _promptText && portal == _promptPortal)
        return;
    _promptKey = key;
    _promptText = text;
    _promptPortal = portal;
    _prompt->SetText(text.empty() ? PromptFor(key, portal) : text);
    Ui::Toggle(*_promptBox, !_prompt->Text().empty());
    if (_touch)
        _touch->SetButtonDim("interact", key.empty());
}

std::string SocialHud::PromptFor(const std::string& key, const Portal* portal) const
{
    if (key.empty())
        return {};
    if (key == "social.prompt.stand")
        return _app.Loc.T(_usesTouch ? "social.prompt.stand_touch" : key);
    return HowTo(portal ? _app.Loc.T("social.prompt.portal", {GameTitle(portal->GameId)}) : _app.Loc.T(key));
}

void SocialHud::SayTip()
{
    UiRoot& ui = *UiRoot::Instance();
    const SocialAgent* me = SocialAgent::Local();
    const double now = InWorld().Time();
    const bool isOtherwiseBusy = ui.IsHudCovered() || ui.Column().MessagesArea.ChildCount() > 0;
    if (!me || !_rest.HasTime(me->Owner().Position(), now) || isOtherwiseBusy)
        return;
    const std::vector<std::string_view> tips = _runner.Tips();
    const auto tip = std::ranges::find_if(tips, FirstTime);
    if (tip == tips.end())
        return;
    _rest.Told(now);
    ui.Toast(_app.Loc.T(*tip), false, TipSeconds);
}

// People

void SocialHud::ShowPeople()
{
    _count->SetText(_app.Loc.T("social.here", {_app.Loc.Number(static_cast<int64_t>(SocialAgent::All().size()))}));
    std::vector<std::string> lines = _peopleCountOnly ? std::vector<std::string>() : PeopleLines();
    if (_peopleShown == lines)
        return;
    _people->Clear();
    const size_t most = _touch ? CompactPeople : lines.size();
    for (size_t i = 0; i < std::min(most, lines.size()); ++i)
        _people->Add(Ui::Label(lines[i], "small"))
            .Style().WhiteSpace(WhiteSpace::NoWrap).Overflow(Overflow::Hidden).TextOverflow(TextOverflow::Ellipsis);
    if (lines.size() > most)
        _people->Add(Ui::Label(_app.Loc.T("social.more_people", {_app.Loc.Number(static_cast<int64_t>(lines.size() - most))}),
                               "muted", "small"));
    _peopleShown = std::move(lines);
}

std::vector<std::string> SocialHud::PeopleLines() const
{
    const Loc& loc = _app.Loc;
    const auto isFriend = [&](const NetPlayer& player)
    {
        return std::ranges::find(_app.Friends.Friends(), player.UserIdString(), &FriendDto::UserId) !=
               _app.Friends.Friends().end();
    };

    // Oneself where there is room, then friends, then everybody else.
    std::vector<std::string> lines;
    for (const int pass : {0, 1, 2})
        for (const SocialAgent* agent : SocialAgent::All())
        {
            const NetPlayer& player = *agent->Player();
            const bool isMe = &player == NetPlayer::Local();
            if (pass != (isMe ? 0 : isFriend(player) ? 1 : 2) || (isMe && _touch))
                continue;
            std::string line = player.NameWithTag();
            const auto tag = [&](bool holds, const char* key)
            {
                if (holds)
                    line.append(loc.Sep()).append(loc.T(key));
            };
            tag(isMe, "social.you");
            tag(pass == 1, "social.friend");
            tag(player.Input == InputKind::Touch, "social.on_phone");
            tag(!player.Connected, "presence.offline");
            lines.push_back(std::move(line));
        }
    return lines;
}

// Buttons

void SocialHud::ShowEmote(Emote emote)
{
    SocialAgent* me = SocialAgent::Local();
    if (!me)
        return;
    if (me->IsSeated())
        me->StandRpc();
    me->EmoteRpc(emote);
}

// Gates

std::string SocialHud::GameTitle(const std::string& gameId) const
{
    return _app.Catalog.Title(gameId, _app.Loc.Language());
}

void SocialHud::NamePlaces() const
{
    NameTags::Places = _landmarks;
    for (const Portal& portal : _runner.Portals())
        NameTags::Places.push_back({portal.Position + Up * Portal::Height, GameTitle(portal.GameId)});
}

void SocialHud::OpenGate(const Portal& portal)
{
    if (_gate)
        return;
    const Loc& loc = _app.Loc;
    const std::string& gameId = portal.GameId;
    const GameCardDto* card = _app.Catalog.Find(gameId);
    _gate = std::make_unique<SpaceDialog>(*_root, GameTitle(gameId), card ? card->Card.Tagline.Get(loc.Language()) : "", [this] { _gate.reset(); });

    const auto row = Ui::Row();
    row->Style().JustifyContent(Justify::End).MarginTop(12);
    row->Add(Ui::Button(loc.T("common.cancel"), [this] { _gate.reset(); }, "btn--ghost"));
    if (card && card->Playable && CatalogClient::BuildSupports(*card))
    {
        if (_app.Party.PeopleCount() > 1)
            row->Add(Ui::Button(loc.T("game.private_room"), [this, gameId] { Go(gameId, Matchmaking::Private); }));
        row->Add(Ui::Button(loc.T("game.play"), [this, gameId] { Go(gameId, Matchmaking::Quick); }, "btn--primary"));
    }
    else
        _gate->Panel().Add(
            Ui::Label(loc.T(!card || card->Status == "COMING_SOON" ? "game.status.soon" : "game.unavailable"), "badge"));
    _gate->Panel().Add(row);
}

void SocialHud::Go(const std::string& gameId, std::string_view mode)
{
    Wish::Travel(_app, gameId, mode, _app.Loc.T("social.going", {GameTitle(gameId)}));
    _gate.reset();
}

}
