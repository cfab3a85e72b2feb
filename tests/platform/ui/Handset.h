#pragma once

#include <string>
#include <string_view>

#include "engine/device/Screen.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/core/Loc.h"
#include "platform/core/ZuvoInput.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Platform::Testing
{

/// A phone or a desktop with the app, and the language that its player reads.
struct Handset
{
    const char* Device;
    const char* Language;
    float ButtonSize = 1.0f;

    bool IsPhone() const { return std::string_view(Device) == "phone"; }
    bool IsPersian() const { return std::string_view(Language) == "fa"; }
    /// For the names of pictures and tests.
    std::string Name() const { return std::string(Device) + "-" + Language + (ButtonSize > 1.0f ? "-large" : ""); }

    void SetScreen() const
    {
        const Int2 size = IsPhone() ? Int2(2400, 1080) : Int2(1600, 900);
        Screen::SetSize(size.x, size.y);
        Screen::SetDpi(IsPhone() ? 400.0f : 96.0f);
        Screen::SetSafeArea({0, 0, static_cast<float>(size.x), static_cast<float>(size.y)});
    }
    /// The app's interface, for a player who knows the first hints.
    UiRoot& Show(App& app) const
    {
        app.Loc.SetLanguage(Language);
        app.Input.SetActive(IsPhone() ? ActiveInput::Touch : ActiveInput::KeyboardMouse);
        app.Settings.TapHintShown = app.Settings.VoiceHintShown = true;
        app.Settings.TouchControlScale = ButtonSize;
        UiRoot& ui = UiRoot::Instance() ? *UiRoot::Instance() : UiRoot::Create(app.Root);
        ui.Document().Panel.Settings.ReferenceSize = IsPhone() ? Vec2(1280, 720) : Vec2(1600, 900);
        ui.SetDirection(app.Loc.IsRtl());
        return ui;
    }
};
inline constexpr Handset Phone{"phone", "fa"}, Desktop{"desktop", "en"};

}
