#pragma once

#include <fmt/format.h>

#include "app/AppTest.h"
#include "app/LayoutFaults.h"
#include "app/probe/UiLint.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/Files.h"

namespace Zuvo::Shell
{

/// Of five inches. Its buttons and small texts are a hair below what a ruler asks for.
inline constexpr float SmallPhoneDpi = 290.0f;

struct PictureCase
{
    const char* Device;
    int Width, Height;
    float Dpi;
    Vec2 Panel;
    std::string Language;

    friend void PrintTo(const PictureCase& at, std::ostream* out) { *out << at.Device << ' ' << at.Language; }
    static std::string NameOf(const testing::TestParamInfo<PictureCase>& info) { return std::string(info.param.Device) + "_" + info.param.Language; }

    static std::vector<PictureCase> All()
    {
        std::vector<PictureCase> cases;
        for (const char* language : {"fa", "en"})
        {
            cases.push_back({"phone", 2400, 1080, 400, {1280, 720}, language});
            cases.push_back({"small", 1280, 720, SmallPhoneDpi, {1280, 720}, language});
            cases.push_back({"desktop", 1600, 900, 96, {1600, 900}, language});
        }
        return cases;
    }
};

/// Screens as players see them, on three devices in both languages. ZUVO_PICTURES names a folder for pictures of them; without it
/// nothing is drawn, but the layout is looked at all the same.
class PictureFixture : public AppTest, public testing::WithParamInterface<PictureCase>
{
protected:
    PictureFixture()
    {
        SetScreen(GetParam().Width, GetParam().Height, GetParam().Dpi);
        if (_folder)
            _graphics.emplace(World);
    }

    void SetUp() override
    {
        if (!Resources::Find("Zuvo/Fonts/Vazirmatn-Regular"))
            GTEST_SKIP() << "The screens are laid out for the typeface Vazirmatn, which is missing.";
    }

    bool Persian() const { return GetParam().Language == "fa"; }
    std::string Say(const char* fa, const char* en) const { return Persian() ? fa : en; }

    void Look(const std::string& name)
    {
        // The camera needs its time to turn; only the last frame has to show the world.
        Camera* camera = Camera::Main();
        for (const bool last : {false, false, false, true})
        {
            if (camera)
                camera->Owner().SetActive(last);
            Frame(1);
        }
        if (_folder)
            WriteFile(std::filesystem::path(_folder) / fmt::format("{}-{}-{}.png", GetParam().Device, GetParam().Language, name),
                      EncodePng(GraphicsDevice::ReadScreen()));
        // A dialog covers the screen on purpose.
        std::vector<Element*> dialogs;
        Ui().Root().FindAll(dialogs, "modal-layer");
        for (const std::string& fault : LayoutFaults(dialogs.empty() ? Ui().Screens() : *dialogs.back()).Found)
            ADD_FAILURE() << name << ": " << fault;
        if (GetParam().Dpi == SmallPhoneDpi || SomethingPassesOver())
            return;
        for (const UiLint::Problem& problem : UiLint(Ui(), UiItems::Walk(Ui().Document().Panel), false).Problems)
            ADD_FAILURE() << name << ": " << problem.Rule << ", " << UiItems::Describe(*problem.Where.E) << " " << problem.Detail;
    }

private:
    /// News and the way into a game lie over the screen for a moment.
    bool SomethingPassesOver() const
    {
        std::vector<Element*> strips;
        Ui().Overlay().FindAll(strips, "hud-panel");
        return Ui().ToastsBottom() > 0.0f || std::ranges::any_of(strips, [](const Element* strip) { return strip->IsShown(); });
    }

    const char* const _folder = std::getenv("ZUVO_PICTURES");
    std::optional<GraphicsDevice> _graphics;
};

}
