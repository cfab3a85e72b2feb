#pragma once

#include <gtest/gtest.h>

#include "app/AppRoot.h"
#include "app/flow/HomeFlow.h"
#include "app/home/HomeScreen.h"
#include "engine/device/DeviceEvents.h"
#include "engine/device/Screen.h"
#include "engine/world/World.h"
#include "platform/Await.h"
#include "platform/OwnData.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Loc.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Shell
{

/// The whole client, from its first frame, on a phone of 2400 × 1080 pixels. Tests see and touch what players do.
class AppTest : public testing::Test
{
    Platform::Testing::OwnData _data;

protected:
    AppTest()
    {
        SetScreen(2400, 1080, 400);
    }
    ~AppTest() override { LaunchArgs::Set({}); }

    void SetScreen(int width, int height, float dpi)
    {
        Screen::SetSize(width, height);
        Screen::SetDpi(dpi);
        Screen::SetSafeArea({0, 0, static_cast<float>(width), static_cast<float>(height)});
    }

    /// `panel`: how large the interface is, which on phones is 1280 × 720.
    void StartClient(const std::string& backend, std::string_view language = "en", const Vec2& panel = {1280, 720})
    {
        LaunchArgs::Set({"-zuvo-backend", backend});
        World.LoadScene(AppRoot::BootScene);
        World.Frame(0);
        Ui().Document().Panel.Settings.ReferenceSize = panel;
        TheApp().Loc.SetLanguage(language);
    }

    static Platform::App& TheApp() { return *Platform::App::Instance(); }
    static UiRoot& Ui() { return *UiRoot::Instance(); }
    HomeScreen& Home() { return *World.FindFirst<AppRoot>()->Flow()->Home(); }

    void Frame(double seconds = 1.0 / 60)
    {
        DeviceEvents::Advance();
        World.Frame(seconds);
    }
    void Pass(double seconds)
    {
        for (int i = static_cast<int>(seconds * 60 + 0.5); i > 0; --i)
            Frame();
    }
    bool Until(const std::function<bool()>& done)
    {
        return Testing::RunUntil(World, [&]
        {
            DeviceEvents::Advance();
            return done();
        });
    }

    // What is on the screen
    static TextElement* FindText(std::string_view text)
    {
        std::vector<TextElement*> all;
        Ui().Root().FindAll(all);
        const auto found = std::find_if(all.begin(), all.end(), [&](const TextElement* at) { return at->Text() == text && at->IsShown(); });
        return found == all.end() ? nullptr : *found;
    }
    bool Shows(std::string_view key)
    {
        return Until([&, text = TheApp().Loc.T(key)] { return FindText(text) != nullptr; });
    }

    static void BringIntoSight(Element& element)
    {
        for (Element* above = element.Parent(); above; above = above->Parent())
            if (auto* view = dynamic_cast<ScrollView*>(above))
                return view->ScrollTo(element);
    }
    void Tap(const Element& element)
    {
        const Vec2 at = element.WorldBound().Center() * Ui().Document().Panel.Scale();
        for (const auto phase : {PointerEvent::Phase::Down, PointerEvent::Phase::Up})
        {
            DeviceEvents::Push(PointerEvent{phase, 1, at});
            Frame();
        }
    }
    /// Waits for it first.
    void TapText(std::string_view key)
    {
        const TextElement* found = nullptr;
        ASSERT_TRUE(Until([&]
        {
            found = FindText(TheApp().Loc.T(key));
            return found && !found->WorldBound().IsEmpty();
        })) << key;
        Tap(*found);
    }

    Zuvo::World World;
};

}
