#include <utility>
#include <vector>

#include "app/flow/LoginScreen.h"
#include "app/games/GuideLegend.h"
#include "app/tabs/TabPage.h"
#include "engine/ui/Slider.h"
#include "platform/audio/voice/VoiceService.h"
#include "platform/core/App.h"
#include "platform/core/AppConfig.h"
#include "platform/core/DeviceSettings.h"
#include "platform/core/Loc.h"
#include "platform/core/ZuvoInput.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Shell
{

namespace
{

/// What the player may choose on this device. Every choice is saved and takes effect at once.
class SettingsTab final : public TabPage
{
public:
    explicit SettingsTab(const PagePlace& place) : TabPage(place) {}

    void Render() override;

private:
    /// What is stored, and what the player reads.
    using Options = std::vector<std::pair<std::string, std::string>>;

    void Section(std::string_view title) { _page->Add(Ui::Label(_app.Loc.T(title), "subtitle")); }
    void Choice(std::string_view label, const Options& options, std::string_view current, std::function<void(const std::string&)> set);
    void OnOff(std::string_view label, bool on, std::function<void(bool)> set);
    void Toggle(std::string_view label, bool& value);
    void Slider(std::string_view label, float low, float high, float& value);
    Element& Line(std::string_view label, std::string_view size);
    void AddVoice();
    void AddAbout();

    /// A click that changes something: the page shows it, unless the change has replaced the page.
    void Change(const std::function<void()>& set);
    void Save();

    Ref<ScrollView> _page;
};
const bool Registered = HomePages::Register<SettingsTab>("settings");

void SettingsTab::Render()
{
    const Loc& loc = _app.Loc;
    DeviceSettings& settings = _app.Settings;
    const Vec2 offset = _page ? _page->Offset() : Vec2(0.0f);
    _root.Clear();
    _page = _root.Add(Ui::Scroll("grow"));
    _page->SetOffset(offset);

    Section("settings.general");
    Choice("settings.language", {{"fa", "فارسی"}, {"en", "English"}}, settings.Language, [this](const std::string& language)
    {
        _app.Settings.Language = language;
        _app.Loc.SetLanguage(language);
    });

    Section("settings.graphics");
    Choice("settings.quality", {{"0", loc.T("settings.low")}, {"1", loc.T("settings.medium")}, {"2", loc.T("settings.high")}},
           std::to_string(static_cast<int>(settings.Quality)),
           [&settings](const std::string& preset) { settings.Quality = static_cast<QualityPreset>(std::stoi(preset)); });
    Choice("settings.fps", {{"30", loc.Number(30)}, {"60", loc.Number(60)}, {"120", loc.Number(120)}}, std::to_string(settings.TargetFps),
           [&settings](const std::string& rate) { settings.TargetFps = std::stoi(rate); });
    Toggle("settings.reduce_flashing", settings.ReduceFlashing);

    Section("settings.controls");
    const bool touches = _app.Input.Active() == ActiveInput::Touch;
    if (touches)
    {
        Slider("settings.touch_sensitivity", 0.2f, 3.0f, settings.TouchSensitivity);
        Slider("settings.touch_size", 0.7f, 1.5f, settings.TouchControlScale);
    }
    else
    {
        _page->Add(GuideLegend::BuildKeys(loc));
        Slider("settings.mouse_sensitivity", 0.2f, 3.0f, settings.MouseSensitivity);
    }
    Toggle("settings.invert_y", settings.InvertY);
    if (touches)
        Toggle("settings.auto_camera", settings.AutoCamera);
    Toggle("settings.vibration", settings.Vibration);

    Section("settings.audio");
    Slider("settings.master", 0.0f, 1.0f, settings.MasterVolume);
    Slider("settings.music", 0.0f, 1.0f, settings.MusicVolume);
    Slider("settings.sfx", 0.0f, 1.0f, settings.SfxVolume);
    Slider("settings.voice", 0.0f, 1.0f, settings.VoiceVolume);
    AddVoice();
    OnOff("settings.sound", !settings.SoundMuted, [&settings](bool on) { settings.SoundMuted = !on; });

    AddAbout();
}

void SettingsTab::AddVoice()
{
    if (!_app.Voice)
        return;
    VoiceService& voice = *_app.Voice;
    OnOff("settings.voice_auto", voice.AutoMic(), [&voice](bool on) { voice.SetAutoMic(on); });
    OnOff("settings.voice_hear", voice.HearEnabled(), [&voice](bool on) { voice.SetHear(on); });
    Choice("settings.voice_scope", {{"all", _app.Loc.T("voice.everyone")}, {"party", _app.Loc.T("voice.party_only")}},
           voice.PartyOnly() ? "party" : "all", [&voice](const std::string& scope) { voice.SetPartyOnly(scope == "party"); });
}

void SettingsTab::AddAbout()
{
    const Loc& loc = _app.Loc;
    Section("settings.about");
    Element& row = _page->Add(Ui::Row("wrap", "list-item"));
    row.Add(Ui::Label(loc.T("settings.version", {AppConfig::Version}), "grow"));
    row.Add(Ui::Button(loc.T("privacy.open"), [this] { PrivacyPolicy::Show(_app); }, "btn--ghost", "btn--compact"));
    if (!AppConfig::AllowsOverride())
        return;
    Section("settings.developer");
    _page->Add(Ui::Paragraph(loc.T("settings.server_now", {_app.Config.BackendUrl}), "muted"));
    _page->Add(ServerAddress::Form(_app));
}

// Rows

Element& SettingsTab::Line(std::string_view label, std::string_view size)
{
    Element& row = _page->Add(Ui::Row("list-item"));
    row.Add(Ui::Label(_app.Loc.T(label), size));
    return row;
}

void SettingsTab::Choice(std::string_view label, const Options& options, std::string_view current, std::function<void(const std::string&)> set)
{
    Element& row = Line(label, "grow");
    for (const auto& [value, shown] : options)
        row.Add(Ui::Button(shown, [this, set, value = value] { Change([&] { set(value); }); }, value == current ? "btn--primary" : "btn--ghost"));
}

void SettingsTab::OnOff(std::string_view label, bool on, std::function<void(bool)> set)
{
    Choice(label, {{"on", _app.Loc.T("common.on")}, {"off", _app.Loc.T("common.off")}}, on ? "on" : "off",
           [set = std::move(set)](const std::string& value) { set(value == "on"); });
}

void SettingsTab::Toggle(std::string_view label, bool& value)
{
    Line(label, "grow").Add(Ui::Button(_app.Loc.T(value ? "common.on" : "common.off"), [this, &value] { Change([&] { value = !value; }); },
                                       value ? "btn--primary" : "btn--ghost"));
}

void SettingsTab::Slider(std::string_view label, float low, float high, float& value)
{
    auto& slider = Line(label, "setting__name").Add(Ui::Styled(std::make_shared<Zuvo::Slider>(low, high, value), "grow"));
    slider.Style().MinWidth(220);
    slider.ValueChanged.Always([this, &value](float, float now)
    {
        value = now;
        Save();
    });
}

void SettingsTab::Change(const std::function<void()>& set)
{
    const Ref<SettingsTab> self = this;
    const DeviceSettings& settings = _app.Settings;
    set();    // Another language builds the whole home anew.
    settings.Save();
    settings.Apply();
    if (self)
        Render();
}

void SettingsTab::Save()
{
    _app.Settings.Save();
    _app.Settings.Apply();
}

}

}
