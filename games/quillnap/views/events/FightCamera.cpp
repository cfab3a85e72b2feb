#include "games/quillnap/views/EggViews.h"
#include "platform/core/ThirdPersonCamera.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float Metres = 6, Rate = 1.5f;
constexpr float ArenaMargin = 2;

/// Steps back in front of a boss: it is five times as tall as a player, and what to shoot at is at its top.
class FightCamera final : public EggView
{
public:
    using EggView::EggView;
    ~FightCamera() override
    {
        if (_camera)
            _camera->StepBack = 0;
    }

    void Draw(const Moment& now) override
    {
        if (const Camera* eye = _camera ? nullptr : Camera::Main())
            if (ThirdPersonCamera* camera = eye->Owner().Get<ThirdPersonCamera>())
                _camera = *camera;
        if (!_camera)
            return;
        const RiftNet& rift = Room.Rift;
        const bool fights = now.Me && rift.Standing() && rift.InArena(now.Me->Feet(), ArenaMargin);
        _camera->StepBack = Approach(_camera->StepBack, fights ? Metres : 0, Rate, now.Delta);
    }

private:
    Ref<ThirdPersonCamera> _camera;
};

const bool Joined = EggViews::Join<FightCamera>();

}

}
