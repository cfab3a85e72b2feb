#pragma once

#include <string>
#include <string_view>

#include <boost/describe/class.hpp>

namespace Zuvo::Platform
{

enum class QualityPreset
{
    Low,
    Medium,
    High
};

/// What the player chose on this device. Everybody reads and changes the one record of the app: whoever changes it calls Save,
/// and Apply where the engine must follow. The names are those of the saved record: never rename a member.
struct DeviceSettings
{
    static constexpr std::string_view Key = "zuvo.device.settings.v1";
    static constexpr int CurrentVersion = 4;

    int Version = 0;
    std::string Language = "fa";
    QualityPreset Quality = QualityPreset::Medium;
    int TargetFps = 60;                 ///< 30 to 240 are applied.
    bool Fullscreen = true;
    int ResolutionWidth = 0;
    int ResolutionHeight = 0;

    float MouseSensitivity = 1.0f;      ///< Gamepads too.
    float TouchSensitivity = 1.0f;
    bool InvertY = false;
    bool AutoCamera = true;             ///< On touch the camera may swing behind a moving player.

    float MasterVolume = 0.9f;
    float MusicVolume = 0.6f;
    float SfxVolume = 0.9f;
    float VoiceVolume = 1.0f;
    bool VoiceMic = false;              ///< Speaks without a held button.
    bool VoiceHear = true;
    std::string VoiceScope = "all";     ///< Or "party".
    bool VoiceHintShown = false;
    bool TapHintShown = false;

    bool Vibration = true;
    bool ReduceFlashing = false;        ///< Less flashing, shaking and blinking.
    float UiScale = 1.0f;
    float TouchControlScale = 1.0f;
    bool LargeText = false;

    /// Until the app is closed; never saved, so sound is never off at a start.
    bool SoundMuted = false;

    static DeviceSettings Load();
    /// From the saved text. `upgraded` when the record should be saved again in its new form.
    static DeviceSettings FromSaved(std::string_view json, bool mobile, bool& upgraded);
    void Save() const;
    /// Quality, frame rate and volume go to the engine.
    void Apply() const;

    /// Which of the engine's quality levels a preset means.
    static int QualityIndex(QualityPreset preset);
};
BOOST_DESCRIBE_STRUCT(DeviceSettings, (),
                      (Version, Language, Quality, TargetFps, Fullscreen, ResolutionWidth, ResolutionHeight, MouseSensitivity,
                       TouchSensitivity, InvertY, AutoCamera, MasterVolume, MusicVolume, SfxVolume, VoiceVolume, VoiceMic, VoiceHear,
                       VoiceScope, VoiceHintShown, TapHintShown, Vibration, ReduceFlashing, UiScale, TouchControlScale, LargeText))

}
