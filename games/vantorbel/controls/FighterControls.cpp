#include <optional>

#include "engine/graphics/Camera.h"
#include "engine/physics/Physics.h"
#include "games/vantorbel/controls/FighterTaps.h"
#include "games/vantorbel/logic/ClashTrigger.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/ZuvoInput.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/ui/UiRoot.h"
#include "platform/ui/session/LocalPlayer.h"

namespace Zuvo::Games::Vantorbel
{

using namespace Platform;

namespace
{

constexpr float AimRay = 60.0f, AimAir = 40.0f;    ///< Metres: how far the crosshair finds something, and where it points if not.
constexpr double CloserEvery = 1.5;                ///< Seconds.

/// The fighter at this device: a held button fires where the crosshair points, a tap at what it touched.
class FighterControls final : public LocalControls
{
    void Begin(App& app) override
    {
        _me = Owner().Get<ClashAgent>();
        const auto arenaStands = [] { return ClashRunner::Instance() && ClashRunner::Instance()->ClientWorldReady(); };
        // The own back must not hide what the crosshair is on.
        _hold = LocalPlayer::TakeHold(app, *_me->Motor(), {.Shoulder = 0.75f, .FollowHeading = false, .Ready = arenaStands});
        _lookAhead = true;
    }

    void Play(App& app) override
    {
        ZuvoInput& input = app.Input;
        // Taken each frame: what can't be done now isn't done later.
        const std::optional<Vec2> tap = input.TryTakeTap();
        const bool builds = input.ConsumeAltUse();
        if (input.Inventory.WasPressed() && input.Active() == ActiveInput::KeyboardMouse && _hold.Camera)
            _hold.Camera->SetCursorLocked(!_hold.Camera->CursorLocked());

        const ClashRunner* session = ClashRunner::Instance();
        LookAhead(session && session->Phase == ClashPhase::Playing);
        const Camera* camera = TapScreen::CameraOf(_hold.Camera.Get());
        if (!session || !camera || !input.PointerIsGame() || session->Phase != ClashPhase::Playing || _me->Down)
            return DropTap();

        const FighterTaps taps(*session, *_me, *camera);
        const auto now = static_cast<float>(InWorld().Time());
        if (tap)
            Take(app, taps.Pick(*tap), now);
        if (_trigger.TapDue(now))
        {
            if (const std::optional<Vec3> point = taps.AimAt(_target))
                Fire(*point, true, now);
            DropTap();
        }
        if (_trigger.HoldDue(now, input.UseHeld()))
            Fire(CrosshairPoint(*camera), false, now);
        if (builds)
            _me->BuildRpc();
    }

    /// Turns an arriving fighter to the enemy's side: in the lobby, when the match begins, and after each fall.
    void LookAhead(bool plays)
    {
        const bool arrives = std::exchange(_played, plays) != plays || (std::exchange(_wasDown, _me->Down.Value()) && !_me->Down);
        if (!std::exchange(_lookAhead, false) && !arrives)
            return;
        if (_hold.Camera)
            _hold.Camera->TurnTo(_me->Team == 0 ? 90.0f : -90.0f);
    }

    void Take(const App& app, const TapChoice& choice, float now)
    {
        if (choice.Target.IsSomething())
        {
            _target = choice.Target;
            _trigger.Tap(now);
        }
        else if (choice.TooFar && InWorld().Time() >= _closerAt)
        {
            _closerAt = InWorld().Time() + CloserEvery;
            if (UiRoot* ui = UiRoot::Instance())
                ui->Toast(app.Loc.T("touch.closer"));
        }
    }

    void DropTap()
    {
        _trigger.Drop();
        _target = {};
    }

    void Fire(const Vec3& point, bool isTap, float now)
    {
        _trigger.Shot(now, isTap);
        _me->FireRpc(Normalize(point - _me->Head()));
    }

    /// The ray begins near the fighter: what stands between them and the camera is no target.
    Vec3 CrosshairPoint(const Camera& camera) const
    {
        const Ray ray = camera.ViewportToRay({0.5f, 0.5f});
        const Vec3 from = ray.Origin + ray.Direction * (0.9f * _hold.Camera->Distance);
        const LayerMask mask = Layers::Only(ZuvoLayers::World()) | Layers::Only(ZuvoLayers::Player());
        const std::optional<RayHit> hit = Physics::In(InWorld()).Ray(from, ray.Direction, AimRay, mask);
        return hit && &hit->Target->Owner() != &Owner() ? hit->Point : from + ray.Direction * AimAir;
    }

    ClashAgent* _me = nullptr;
    LocalPlayer::Hold _hold;
    bool _lookAhead = false, _played = false, _wasDown = false;
    ClashTrigger _trigger;
    TapTarget _target;         ///< The target of the tap that waits for its turn.
    double _closerAt = 0.0;
};

const bool Joined = Templates::Extend(std::string(ClashRunner::PlayerTemplate), [](Object& fighter) { fighter.Add<FighterControls>(); });

}

}
