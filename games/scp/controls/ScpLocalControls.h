#pragma once

#include "games/scp/controls/ScpTaps.h"
#include "platform/ui/session/LocalPlayer.h"

namespace Zuvo::Games::Scp
{

/// The hands of the player at this device: camera, movement, and the tools of the game by key, button or a tap on the thing itself.
/// It asks only for what can make sense here; the match decides.
class ScpLocalControls final : public Platform::LocalControls
{
public:
    static constexpr double HintEvery = 1.5;    ///< Seconds between two hints after taps that did nothing.

    bool IsActive() const { return _agent && _app; }

    /// What could be used now. Only while active.
    ScpReach Reach() const;
    /// When the player closed their eyes last, by the world's clock.
    double BlinkedAt() const { return _blinkedAt; }

    // What keys and the buttons on the screen do. Each sends its request when there is a chance, and not too often
    void ToggleFlashlight();
    void ToggleNightVision();
    void Scream();
    void PressAcid();
    void Smash();
    void Seal();
    void ToggleHide();
    void PlaceLed();
    void Answer();
    void DrawChalk();
    void LightFlare();
    void TogglePhone();
    void Blink();
    void Spray(bool want);
    /// The button on the screen is held.
    void TouchSpray(bool held);

private:
    void Begin(Platform::App& app) override;
    void Play(Platform::App& app) override;

    /// A tool that rests after each use.
    struct Pause
    {
        double Until = 0.0;
        bool Over() const { return Clock::Time() >= Until; }
        void Begin(double seconds) { Until = Clock::Time() + seconds; }
    };
    /// What was pressed in this frame, until something has used it up.
    struct Presses
    {
        bool Use = false, Alt = false, Interact = false;
    };

    /// Turns the camera to where one can go from there, not at a wall.
    void LookAhead(const Vec3& from);
    bool Offers(ScpTools tool) const { return _agent->Session()->Game().Offers(tool); }
    void UseTools(Presses pressed);
    bool UseWhatIsNear();
    void TapOn(const ScpTap& tap);
    void TapOnMirror(int id);
    void TapOnBrood(int id);
    void Closer() { Hint("touch.closer"); }
    void Hint(const char* key);
    static void Play(const char* sound, float volume, float pitch);

    Ref<ScpAgent> _agent;
    Platform::App* _app = nullptr;
    Ref<Platform::ThirdPersonCamera> _camera;

    Subscription _listening;
    bool _hasLooked = false;    ///< Ahead, at the start.
    bool _wantLight = false;
    bool _spraying = false;    ///< As asked for last.
    bool _touchSpray = false;
    double _blinkedAt = -10.0;
    double _answeredAt = -10.0;
    Pause _blink, _scream, _acid, _smash, _hide, _seal, _led, _answer, _chalk, _flare, _phone;

    double _hintAt = 0.0;      ///< By the process's clock.
    int _tappedMirror = -1;    ///< A second tap on it comes before its glass is seen to fall.
    Pause _sameMirror;
};

}
