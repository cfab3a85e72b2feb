#include <gtest/gtest.h>

#include "engine/web/Json.h"
#include "platform/core/DeviceSettings.h"

namespace Zuvo::Platform
{

TEST(DeviceSettings, OldRecordsAreUpgraded)
{
    const struct
    {
        const char* Saved;
        int Fps;
        const char* Language;
        bool Upgraded;
    } cases[] = {
        {"", 60, "fa", false},
        {R"({"Version":1,"TargetFps":30,"Language":"en"})", 60, "fa", true},
        {R"({"Version":2,"TargetFps":30,"Language":"en"})", 30, "fa", true},
        {R"({"Version":3,"TargetFps":30,"Language":"en"})", 30, "en", true},
        {R"({"Version":4,"TargetFps":1000,"Language":"en","SoundMuted":true,"Odd":[]})", 1000, "en", false},
        {"no json", 60, "fa", true},
        {R"({"Version":4,"Language":7})", 60, "fa", true},
    };
    for (const auto& test : cases)
    {
        SCOPED_TRACE(test.Saved);
        bool upgraded = !test.Upgraded;
        const DeviceSettings settings = DeviceSettings::FromSaved(test.Saved, false, upgraded);
        EXPECT_EQ(settings.TargetFps, test.Fps);
        EXPECT_EQ(settings.Language, test.Language);
        EXPECT_EQ(upgraded, test.Upgraded);
        EXPECT_EQ(settings.Version, DeviceSettings::CurrentVersion);
        EXPECT_FALSE(settings.SoundMuted);
    }
    bool upgraded = false;
    EXPECT_EQ(DeviceSettings::FromSaved("", true, upgraded).Quality, QualityPreset::Low);
    EXPECT_EQ(ToJson(DeviceSettings(), JsonNames::Exact).substr(0, 53), R"({"Version":0,"Language":"fa","Quality":1,"TargetFps":)");
}

}
