#include "app/probe/UiProbe.h"

#include <algorithm>

#include <boost/system/system_error.hpp>
#include <fmt/format.h>

#include "app/StartTools.h"
#include "app/StateNames.h"
#include "app/probe/ProbeDoor.h"
#include "app/probe/UiLint.h"
#include "base/Text.h"
#include "engine/device/Screen.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "engine/world/World.h"
#include "platform/audio/voice/VoiceService.h"
#include "platform/core/App.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Loc.h"
#include "platform/core/Log.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/TouchControls.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Shell
{

namespace
{

const bool Registered = StartTools::Register("-zuvo-probe", [](const ToolStart& start) { start.Root.Add<UiProbe>(start.App, start.Session); });

constexpr std::string_view Commands = "ui, lint, state, type, show, clear";

/// None without an interface.
Panel* ThePanel()
{
    const UiRoot* ui = UiRoot::Instance();
    return ui ? &ui->Document().Panel : nullptr;
}

/// Screen pixels in a panel unit.
float PxPerUnit(const Panel& panel)
{
    return static_cast<float>(Screen::Width()) / std::max(1.0f, panel.Size().x);
}

int64_t Rounded(float value)
{
    return static_cast<int64_t>(std::nearbyint(value));
}

JsonArray Px(const Rect& box, float k)
{
    return {Rounded(box.X * k), Rounded(box.Y * k), Rounded(box.Width * k), Rounded(box.Height * k)};
}

void PutPlace(JsonObject& into, const Rect& box, float k)
{
    into["x"] = Rounded(box.X * k);
    into["y"] = Rounded(box.Y * k);
    into["w"] = Rounded(box.Width * k);
    into["h"] = Rounded(box.Height * k);
}

JsonObject ToReply(const UiItem& item, const Element* modal, float k)
{
    JsonObject one{{"k", item.Kind}, {"t", item.Text}};
    PutPlace(one, item.Visible, k);
    if (UiItems::IsBelow(*item.E, modal))
        one["m"] = true;
    if (!item.E->IsEnabled())
        one["off"] = true;
    if (item.InScroll)
        one["scroll"] = true;
    if (item.Visible != item.Full)
        one["full"] = Px(item.Full, k);
    if (!item.E->Name.empty())
        one["n"] = item.E->Name;
    if (const auto classes = UiItems::ClassesOf(*item.E); !classes.empty())
        one["c"] = JsonArray(classes.begin(), classes.end());
    return one;
}

JsonObject ToReply(const UiLint::Problem& problem, float k)
{
    JsonObject one{{"p", problem.Rule}, {"k", problem.Where.Kind}, {"t", problem.Where.Text}};
    PutPlace(one, problem.Where.Visible, k);
    one["d"] = problem.Detail;
    return one;
}

}

UiProbe::~UiProbe() = default;

void UiProbe::Created()
{
    const int port = ParseNumber<uint16_t>(LaunchArgs::Get("-zuvo-probe-port")).value_or(UsualPort);
    try
    {
        _door = std::make_unique<ProbeDoor>(port, [this](const std::string& line) { return Handle(line); });
        Log::Info(fmt::format("UI probe listening on 127.0.0.1:{}", port));
    }
    catch (const boost::system::system_error& failure)
    {
        Log::Warn(fmt::format("UI probe could not listen on {}: {}", port, failure.what()));
    }
}

void UiProbe::Destroyed()
{
    _door.reset();
}

void UiProbe::Update()
{
    _statistics.AddFrame(Clock::Delta());
}

std::string UiProbe::Handle(std::string_view line)
{
    line = Trim(line);
    const size_t space = line.find(' ');
    const std::string_view command = line.substr(0, space), argument = space == line.npos ? "" : line.substr(space + 1);
    if (command == "ui" || command == "lint")
        return ToJson(Snapshot(command == "lint"));
    if (command == "state")
        return ToJson(State());
    if (command == "type")
        return ToJson(TypeText(argument));
    if (command == "show")
        return ToJson(Show(Trim(argument)));
    if (command == "clear")
    {
        _statistics.Clear();
        return ToJson(JsonObject{{"ok", true}});
    }
    return ToJson(JsonObject{{"error", fmt::format("unknown command '{}' ({})", command, Commands)}});
}

// What there is

JsonObject UiProbe::Header() const
{
    const UiRoot* const ui = UiRoot::Instance();
    const Screen::Area safe = Screen::SafeArea();
    const auto whole = [](float value) { return static_cast<int64_t>(value); };
    JsonObject header{
        {"screen", JsonArray{Screen::Width(), Screen::Height()}},
        {"dpi", std::nearbyint(Screen::Dpi() * 10.0) / 10.0},
        {"orientation", Screen::Orientation()},
        {"safe", JsonArray{whole(safe.X), whole(safe.Y), whole(safe.Width), whole(safe.Height)}},
        {"zones", ui ? Json(Zones(*ui)) : Json()},
        {"flow", _session ? NameOf(_session->Flow().State()) : "-"},
        {"scene", InWorld().SceneName()},
        {"lang", _app ? Json(_app->Loc.Language()) : Json()},
        {"voice", _app && _app->Voice ? Json(Voice()) : Json()},
    };
    if (!ui)
        return header;
    const Panel& panel = ui->Document().Panel;
    const Element* modals = panel.Root().Find("", "modals");
    header["panel"] = JsonArray{Rounded(panel.Size().x), Rounded(panel.Size().y)};
    header["modals"] = modals ? modals->ChildCount() : 0;
    if (const Element* focused = panel.Focused())
        header["focus"] = UiItems::Describe(*focused);
    return header;
}

JsonObject UiProbe::Voice() const
{
    VoiceService& voice = *_app->Voice;
    return {{"state", NameOf(voice.State())},      {"mic", voice.MicOn()},          {"open", voice.VoiceOpen()},
            {"partyOnly", voice.PartyOnly()},      {"hear", voice.HearEnabled()},   {"speaking", voice.Speaking()},
            {"sent", voice.FramesSent()},          {"recv", voice.FramesReceived()}, {"heard", voice.SpeakersHeard().size()},
            {"speakers", voice.Speakers().size()}};
}

JsonObject UiProbe::Zones(const UiRoot& ui) const
{
    const Panel& panel = ui.Document().Panel;
    const float k = PxPerUnit(panel);
    JsonObject zones{{"keepClear", Px(UiLint::KeepClear(panel.Size()), k)}};
    const HudColumn& column = ui.Column();
    if (column.Active())
        zones["column"] = Px(column.Bounds(), k);
    if (column.Touch() && column.Touch()->RestRing().Height > 1.0f)
        zones["stickRest"] = Px(column.Touch()->RestRing(), k);

    const auto seen = [](const Element* element) { return UiItems::Shown(*element) && UiItems::Valid(element->WorldBound()); };
    std::vector<Element*> buttons;
    ui.Overlay().FindAll(buttons, "touch-btn");
    std::erase_if(buttons, [&](const Element* button) { return !seen(button); });
    if (!buttons.empty())
    {
        Rect all = buttons.front()->WorldBound();
        for (const Element* button : buttons)
            all = Rect::FromCorners(glm::min(all.Min(), button->WorldBound().Min()), glm::max(all.Max(), button->WorldBound().Max()));
        zones["buttons"] = Px(all, k);
    }
    if (const Element* bar = ui.Overlay().Find("voice-bar"); bar && seen(bar))
        zones["voice"] = Px(bar->WorldBound(), k);
    return zones;
}

bool UiProbe::InPlay() const
{
    return _session && _session->Flow().State() == Logic::FlowState::InGame && UiRoot::Instance() && UiLint::IsOpenView(*UiRoot::Instance());
}

JsonObject UiProbe::Snapshot(bool lint) const
{
    JsonObject reply = Header();
    JsonArray items, problems;
    UiRoot* const ui = UiRoot::Instance();
    if (Panel* panel = ThePanel())
    {
        const std::vector<UiItem> found = UiItems::Walk(*panel);
        const float k = PxPerUnit(*panel);
        const Element* modal = UiItems::TopModal(*panel);
        for (const UiItem& item : found)
            items.push_back(ToReply(item, modal, k));
        if (lint)
            for (const UiLint::Problem& problem : UiLint(*ui, found, InPlay()).Problems)
                problems.push_back(ToReply(problem, k));
    }
    reply["items"] = std::move(items);
    if (lint && ui)
        reply["problems"] = std::move(problems);
    return reply;
}

JsonObject UiProbe::State()
{
    JsonObject reply = Header();
    _statistics.Write(reply, InWorld(), _app);
    return reply;
}

// What it does

JsonObject UiProbe::Show(std::string_view text) const
{
    Panel* const panel = ThePanel();
    if (!panel || text.empty())
        return {{"ok", false}};
    const std::vector<UiItem> items = UiItems::WalkEverything(*panel);
    auto found = std::ranges::find_if(items, [&](const UiItem& item) { return Trim(item.Text) == text; });
    if (found == items.end())
        found = std::ranges::find_if(items, [&](const UiItem& item)
        { return item.Kind != "scroll" && ToLowerAscii(item.Text).find(ToLowerAscii(text)) != std::string::npos; });    // a view holds it, and more
    if (found == items.end())
        return {{"ok", false}};
    // It passes the call on to the views around it.
    for (Element* above = found->E->Parent(); above; above = above->Parent())
        if (auto* view = dynamic_cast<ScrollView*>(above))
        {
            view->ScrollTo(*found->E);
            break;
        }
    return {{"ok", true}, {"t", found->Text}, {"k", found->Kind}};
}

JsonObject UiProbe::TypeText(std::string_view text) const
{
    Panel* const panel = ThePanel();
    for (Element* at = panel ? panel->Focused() : nullptr; at; at = at->Parent())
        if (auto* field = dynamic_cast<TextField*>(at))
        {
            field->SetValue(text);
            return {{"ok", true}, {"field", UiItems::Describe(*field)}};
        }
    return {{"error", "no text field has focus"}};
}

}
