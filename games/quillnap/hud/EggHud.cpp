#include "games/quillnap/hud/EggHud.h"

#include "engine/input/Controls.h"
#include "engine/world/World.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/core/TapScreen.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/ZuvoInput.h"
#include "platform/logic/Flat.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"
#include "platform/ui/UiRoot.h"
#include "platform/ui/session/Leaving.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr double RefreshEvery = 0.25;
constexpr int CountdownSeconds = 3;
constexpr float StillSpeed = 1.0f, StillSeconds = 0.3f;
constexpr Vec2 ChatCorner{250.0f, 120.0f};

const bool Hooked = []
{
    EggRunner::ClientSpawned.Always([](EggRunner& runner) { EggHud::Attach(runner); });
    return true;
}();

}

void EggHud::Attach(EggRunner& runner)
{
    if (App::Instance() && UiRoot::Instance() && !runner.Owner().Get<EggHud>())
        runner.Owner().Add<EggHud>(runner, *App::Instance());
}

EggHud::EggHud(EggRunner& room, App& app)
    : _room(room), _app(app), _words{app.Loc, TouchControls::AreWanted(app.Input)}, _chat(app, *_root, ChatCorner), _messages(_words)
{
}

EggHud::~EggHud() = default;

// What it is built of

void EggHud::Created()
{
    _root->SetPickable(false);
    UiRoot::Instance()->Hud().Add(_root);
    _lines = std::make_unique<InfoLines>(UiRoot::Instance()->Column().Section(*_root), _words.Touch);

    _big = _root->Add(Ui::Label("", "title", "hud-center-ok"));
    _big->SetPickable(false);
    _big->Style().Position(Placement::Absolute).Top(Percent(35)).AlignSelf(Align::Center).FontSize(72);
    Ui::Toggle(*_big, false);
    _newborn = _root->Add(Ui::Label("", "title", "hud-center-ok"));
    _newborn->SetPickable(false);
    _newborn->Style().Position(Placement::Absolute).Top(Percent(16)).AlignSelf(Align::Center).FontSize(_words.Touch ? 34 : 42);
    Ui::Toggle(*_newborn, false);
    BuildPrompt();
    BuildCorner();
    _panels = std::make_unique<EggPanels>(_app.Loc, *_root, _words.Touch);
    if (_words.Touch)
        _buttons = std::make_unique<HudButtons>(_app, *_root, *this);
    _app.Input.EnableOnly(GameModuleRegistry::Get(Platform::Logic::GameIds::Quillnap)->InputActions);

    _listening.push_back(_panels->Changed.Subscribe([this] { OnPanelChanged(); }));
    _listening.push_back(_room.ClientEvent.Subscribe([this](const EggEvent& e)
    {
        const auto m = Look();
        if (!m)
            return;
        _messages.OnEvent(*m, e);
        if (e.Kind == EggEventKind::Hatched && e.Who() == m->Me.ObjectId())
            NameNewborn(*m, e.Species());
    }));
}

void EggHud::BuildPrompt()
{
    Element& bottom = _root->Add(Ui::Column());
    bottom.SetPickable(false);
    bottom.Style().Position(Placement::Absolute).Bottom(12).Left(Percent(22)).AlignItems(Align::Center);
    if (_words.Touch)
        bottom.Style().Right(HudButtons::Width(_app.Settings.TouchControlScale));
    else
        bottom.Style().Right(Percent(22));

    _promptBox = bottom.Add(Ui::Column("prompt"));
    _promptBox->SetPickable(false);
    _prompt = _promptBox->Add(Ui::Paragraph(""));
    _prompt->Style().MarginTop(0).MarginBottom(0);
    if (_words.Touch)
    {
        _prompt->Style().FontSize(20);
        _promptBox->Style().PaddingTop(4).PaddingBottom(4).PaddingLeft(14).PaddingRight(14);
    }
    _hold = _promptBox->Add(Ui::Bar("hud-fill--progress", _holdFill));
    _hold->Style().Width(Percent(100)).MinWidth(160);
    Ui::Toggle(*_hold, false);
    Ui::Toggle(*_promptBox, false);
}

void EggHud::BuildCorner()
{
    Element& corner = _root->Add(Ui::Column());
    corner.SetPickable(false);
    corner.Style().Position(Placement::Absolute).Right(12).Top(12).AlignItems(Align::End);
    const auto add = [&](IconId icon, const char* word, std::function<void()> click)
    { corner.Add(Ui::IconButton(icon, _app.Loc.T(word), std::move(click), "btn--ghost")); };
    add(IconId::Home, "social.leave", [] { Leaving::Ask(); });
    add(IconId::Chat, "chat.title", [this] { _chat.Toggle(); });
    if (_words.Touch)
        return;
    add(IconId::Pen, "quillnap.touch.pen", [this] { Toggle(EggPanelKind::Pen); });
    add(IconId::Shop, "quillnap.touch.shop", [this] { Toggle(EggPanelKind::Shop); });
    add(IconId::Index, "quillnap.touch.index", [this] { Toggle(EggPanelKind::Index); });
}

void EggHud::Destroyed()
{
    _listening.clear();
    _following.clear();
    _pins.reset();
    _buttons.reset();
    _chat.Close();
    _panels.reset();
    _root->Remove();
}

/// The player's body may come and go.
void EggHud::Hook(EggAgent* me)
{
    if (_me.Get() == me)
        return;
    _following.clear();
    _me = me ? Ref<EggAgent>(*me) : Ref<EggAgent>();
    if (!me)
        return;
    _hasArrived = true;
    const auto answered = [this](EggRequest request, ActionResult result) { _messages.OnResult(request, result); };
    _following.push_back(me->ResultReceived.Subscribe(answered));
    _following.push_back(me->MessageReceived.Subscribe([this](EggMessage message, int value) { _messages.OnMessage(message, value); }));
    if (EggLocalControls* hands = me->Owner().Get<EggLocalControls>())
        _following.push_back(hands->Refused.Subscribe(answered));
    _hints.PlayerCame();
}

// Each frame

std::optional<HudMoment> EggHud::Look() const
{
    const EggAgent* me = EggAgent::Local();
    if (!me || !me->IsSpawned() || !_room.IsSpawned() || _room.Plots.Count() == 0)
        return {};
    const ThirdPersonCamera* view = _app.CurrentCamera();
    return std::optional<HudMoment>(std::in_place, _words, _room, *me, view ? TapScreen::CameraOf(view) : Camera::Main(), _seen);
}

void EggHud::Update()
{
    EggAgent* me = EggAgent::Local();
    Hook(me && me->IsSpawned() ? me : nullptr);
    ReadKeys();
    const std::optional<HudMoment> m = Look();
    ShowPrompt(m ? &*m : nullptr);
    ShowCountdown(m ? &*m : nullptr);
    Ui::Toggle(*_newborn, Clock::Real() < _newbornUntil);
    FollowStall();
    // Who has freed the mouse means the panel that came by itself: from now on it is like any other.
    if (const ThirdPersonCamera* view = MouseCamera(); _openedItself && _panels->Shown() && view && !view->CursorLocked())
        Open(*_panels->Shown(), false);
    _panels->Place();
    if (m)
    {
        _messages.Tick(*m);
        _pins->Warn(*m);
        if (_buttons)
            _buttons->ShowBoost(*m);
        if (m->Seen.Ways != _seen.Ways)
            _nextRefresh = 0.0;
        _seen = m->Seen;
    }
    if (Clock::Real() < _nextRefresh)
        return;
    _nextRefresh = Clock::Real() + RefreshEvery;
    if (m)
        Refresh(*m);
    else if (!_hasArrived)    // else the player is leaving
        _lines->ShowLoading(_words);
}

void EggHud::Refresh(const HudMoment& m)
{
    const TrainNews train = TrainNews::Of(m);
    _pins->Refresh(m, train, _messages.Answers);
    _lines->Refresh(m, train);
    if (_buttons)
        _buttons->Refresh(m, EggLocalControls::Active());
    _hints.Refresh(m);
    _panels->Refresh();
}

void EggHud::ShowPrompt(const HudMoment* m)
{
    const EggLocalControls* hands = m ? EggLocalControls::Active() : nullptr;
    const Prompt prompt = hands ? Prompt::For(*m, *hands) : Prompt();
    const bool namesKeys = _app.Input.Active() == ActiveInput::KeyboardMouse;
    if (_shownPrompt.Changed({prompt, namesKeys}))
    {
        _prompt->SetText(prompt ? prompt.ToText(*m, namesKeys) : "");
        Ui::Toggle(*_promptBox, bool(prompt));
    }
    const bool holds = hands && hands->Holding() && prompt;
    Ui::Toggle(*_hold, holds);
    if (holds)
        Ui::SetFill(*_holdFill, hands->HoldProgress());
}

void EggHud::NameNewborn(const HudMoment& m, int species)
{
    constexpr double Seconds = 2.6;
    const Species* known = SpeciesCatalog::At(species);
    if (!known)
        return;
    _newborn->SetText(m.Joined({EggHudFormat::SpeciesName(m.L, species), EggHudFormat::RarityName(m.L, known->Rarity)}));
    _newbornUntil = Clock::Real() + Seconds;
}

/// The last seconds before a race that the player has joined.
void EggHud::ShowCountdown(const HudMoment* m)
{
    const bool starts = m && m->Room.Race->Joining() && m->Room.Race->InIt(m->Me.ObjectId());
    const int left = starts ? WholeSeconds(m->Room.Race->SecondsLeft(m->Now)) : 0;
    const int count = left <= CountdownSeconds ? left : 0;
    if (!_shownCount.Changed(count))
        return;
    _big->SetText(_app.Loc.Number(count));
    Ui::Toggle(*_big, count > 0);
}

// Keys and buttons

void EggHud::ReadKeys()
{
    const ZuvoInput& input = _app.Input;
    if (input.TypingInChat())
        return;
    if (input.Inventory.WasPressed() || Keyboard::WasPressed(Key::P))
        Toggle(EggPanelKind::Pen);
    if (Keyboard::WasPressed(Key::B))
        Toggle(EggPanelKind::Shop);
    if (Keyboard::WasPressed(Key::I))
        Toggle(EggPanelKind::Index);
    if (input.Interact.WasPressed())
        HandAtStall();
    if (Keyboard::WasPressed(Key::T) || (input.Ping.WasPressed() && _me && _me->Farm->Traps == 0))
        Trap();
    if (Keyboard::WasPressed(Key::L))
        Lock();
}

void EggHud::Trap()
{
    if (!_me)
        return;
    if (_me->Farm->Traps == 0)
        UiRoot::Instance()->Toast(_words.T("quillnap.result.notraps"), true);
    else if (EggLocalControls* hands = EggLocalControls::Active())
        hands->TryTrap();
}

void EggHud::Lock()
{
    const auto m = Look();
    if (!m || m->Plot < 0)
        return;
    if (m->Home.LockedAt(m->Now))
        UiRoot::Instance()->Toast(m->T("quillnap.msg.lock_still", {m->Time(m->Home.LockedUntil - m->Now)}));
    else if (m->Now < m->Home.LockReadyAt)
        UiRoot::Instance()->Toast(m->T("quillnap.msg.lock_cooling", {m->Time(m->Home.LockReadyAt - m->Now)}));
    else if (EggLocalControls* hands = EggLocalControls::Active())
        hands->TryLock();
}

// Panels

void EggHud::Toggle(EggPanelKind kind)
{
    if (_panels->Shown() == kind)
        _panels->Close();
    else
        Open(kind, false);
}

void EggHud::HandAtStall()
{
    const EggLocalControls* hands = EggLocalControls::Active();
    const auto stall = EggPanels::Here();
    if (!hands || !stall || hands->HasFocus() || hands->Holding())
        return;
    // A panel that came by itself left the mouse with the view: the first press takes it.
    if (_panels->Shown() == stall && _openedItself && MouseCamera())
        Open(*stall, false);
    else
        Toggle(*stall);
}

void EggHud::FollowStall()
{
    const auto here = EggPanels::Here();
    const Vec3 feet = _me ? _me->Feet() : Zero;
    if (here != _stall)
    {
        if (_stall && _panels->Shown() == _stall)
            _panels->Close();
        _stall = here;
        _stallStill = 0.0f;
        _stallShown = false;
    }
    const bool isStill = Platform::Logic::Flat::DistanceXZ(_stallFeet, feet) <= StillSpeed * Clock::Delta();
    _stallStill = isStill ? _stallStill + Clock::Delta() : 0.0f;
    _stallFeet = feet;
    if (!here || _stallShown)
        return;
    const bool mayOpen = _stallStill >= StillSeconds && (!_panels->Shown() || _openedItself);
    _stallShown = mayOpen || _panels->Shown() == here;
    if (mayOpen)
        Open(*here, true);
}

ThirdPersonCamera* EggHud::MouseCamera() const { return _app.Input.Active() == ActiveInput::KeyboardMouse ? _app.CurrentCamera() : nullptr; }

void EggHud::Open(EggPanelKind kind, bool byItself)
{
    _openedItself = byItself;
    if (_panels->Shown() == kind)
        OnPanelChanged();
    else
        _panels->Open(kind);
}

/// A player who opens a panel wants to click in it. One that came by itself leaves the mouse with the view.
void EggHud::OnPanelChanged()
{
    if (Element* panel = _panels->ShownRoot(); panel && !(_openedItself && MouseCamera()))
        UiRoot::Instance()->Opened(*panel, [this] { _panels->Close(); });
    if (_buttons)
        _buttons->ShowPanel(_panels->Shown());
}

}
