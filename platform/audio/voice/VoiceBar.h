#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "engine/ui/Rect.h"
#include "platform/audio/voice/VoiceInterfaces.h"

namespace Zuvo::Platform
{

class VoiceService;
struct DeviceSettings;

/// What the strip of voice buttons over a game does and shows. Its view only draws it and passes on what is touched. Times are
/// the app's clock in seconds, places are panel pixels.
class VoiceBar
{
public:
    VoiceBar(VoiceService& voice, DeviceSettings& settings) : _voice(voice), _settings(settings), _lastState(StateNow()) {}
    ~VoiceBar();
    VoiceBar(const VoiceBar&) = delete;
    VoiceBar& operator=(const VoiceBar&) = delete;

    // What other parts of the app tell it
    inline static std::function<int()> RttSource;            ///< Round trip in milliseconds, −1 without a measurement.
    inline static std::function<bool()> CheatAvailable;      ///< The player has cheats to use.
    inline static std::function<bool()> CheatActive;
    inline static std::function<void()> CheatPressed;

    struct Toast
    {
        std::string_view Key;
        bool Danger = false;
        float Seconds = 3.5f;
    };
    Event<const Toast&> Says;

    /// Once the view listens: the first bar on a device explains itself.
    void Begin();
    /// Each frame. Push-to-talk is held or not.
    void Tick(bool pushToTalk, double now);

    // Buttons
    struct Button
    {
        bool On = false;
        bool Blocked = false;     ///< Wanted, but it can't be now.
        bool Speaking = false;
    };
    Button Mic() const;
    Button Hear() const;
    Button Sound() const;
    bool CheatShown() const { return CheatAvailable && CheatAvailable(); }
    void ToggleMic();
    void ToggleSound();
    void PressCheat();

    // The hear button: a tap hears others or not, half a second opens the list of people
    void HearDown(int pointer, const Vec2& at, double now);
    void HearMoved(int pointer, const Vec2& at);
    void HearUp(int pointer);
    void HearClicked();

    // Ping
    enum class Ping
    {
        Hidden,
        Ok,
        Slow,
        Bad
    };
    static int Rtt() { return RttSource ? RttSource() : -1; }
    static Ping PingOf(int rtt);

    // People
    bool PeopleOpen() const { return _peopleOpen; }
    void ShowPeople();
    void HidePeople() { _peopleOpen = false; }
    struct Person
    {
        std::string UserId, Name;
        bool Muted = false;
        bool Speaking = false;
    };
    /// The people who were heard, the latest first.
    std::vector<Person> People() const;
    void ToggleMute(const std::string& userId);

    // Place
    /// What the bar must not cover: what is shown of the HUD, each with a size.
    struct Surroundings
    {
        Rect Overlay;
        float BarWidth = 0.0f;
        std::vector<Rect> Buttons;
        std::vector<Rect> Panels;
        std::optional<Rect> Column;    ///< While something is shown there.
    };
    /// From the right and the top of the overlay.
    struct Place
    {
        float Right = 96.0f;
        float Top = 12.0f;
    };
    static Place PlaceIn(const Surroundings& hud);
    /// A modal lies over the HUD, so the bar is hidden.
    void SetCovered(bool covered);
    bool IsCovered() const { return _covered; }

private:
    VoiceState StateNow() const;
    void ToggleHear();
    void Say(const Toast& toast) const { Says.Raise(toast); }

    VoiceService& _voice;
    DeviceSettings& _settings;
    VoiceState _lastState;
    bool _peopleOpen = false;
    bool _covered = false;

    struct Press
    {
        int Pointer;
        Vec2 At;
        double Since;
    };
    std::optional<Press> _hearPress;
    bool _wasLongPress = false;    ///< Its release isn't a tap.
};

}
