#include "platform/core/DeviceSettings.h"

#include <algorithm>

#include "base/Math.h"
#include "base/Text.h"
#include "engine/audio/AudioListener.h"
#include "engine/device/Device.h"
#include "engine/graphics/Quality.h"
#include "engine/web/Json.h"
#include "engine/world/Files.h"
#include "engine/world/World.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"

namespace Zuvo::Platform
{

DeviceSettings DeviceSettings::Load()
{
    bool upgraded = false;
    DeviceSettings settings = FromSaved(Preferences::Get(Key), Device::IsMobile(), upgraded);
    if (upgraded)
        settings.Save();
    if (const std::string language = LaunchArgs::Get("-zuvo-lang"); language == "fa" || language == "en")
        settings.Language = language;
    return settings;
}

DeviceSettings DeviceSettings::FromSaved(std::string_view json, bool mobile, bool& upgraded)
{
    upgraded = false;
    DeviceSettings settings;
    if (json.empty())
    {
        settings.Version = CurrentVersion;
        settings.Quality = mobile ? QualityPreset::Low : QualityPreset::Medium;
        return settings;
    }

    try
    {
        settings = FromJson<DeviceSettings>(json, JsonNames::Exact);
    }
    catch (const JsonError& failure)
    {
        Log::Warn(std::string("The saved settings can't be read, so the usual ones hold: ") + failure.what());
        settings = {};
    }
    // Before version 2 the default was 30 frames; before 3 everybody got Persian, whatever they had chosen.
    if (settings.Version < 2 && settings.TargetFps == 30)
        settings.TargetFps = 60;
    if (settings.Version < 3)
        settings.Language = "fa";
    upgraded = settings.Version < CurrentVersion;
    settings.Version = std::max(settings.Version, CurrentVersion);
    return settings;
}

void DeviceSettings::Save() const
{
    Preferences::Set(Key, ToJson(*this, JsonNames::Exact));
    Preferences::Save();
}

void DeviceSettings::Apply() const
{
    Zuvo::Quality::Set(QualityIndex(Quality));
    World::Current().FrameRate = std::clamp(TargetFps, 30, 240);
    AudioListener::Volume = SoundMuted ? 0.0f : Clamp01(MasterVolume);
}

int DeviceSettings::QualityIndex(QualityPreset preset)
{
    constexpr std::string_view Names[] = {"Low", "Medium", "High"};
    const int place = std::clamp(static_cast<int>(preset), 0, 2);
    const auto levels = Zuvo::Quality::Levels();
    for (size_t i = 0; i < levels.size(); ++i)
        if (EqualsIgnoreCase(levels[i].Name, Names[place]))
            return static_cast<int>(i);
    return RoundToInt(static_cast<float>(place) * 0.5f * static_cast<float>(levels.size() - 1));
}

}
