/*
 * Draws the turning discs of the portals with sparks drawn into them, and throws a burst when
 * somebody passes through. The viewer's space decides which portals are drawn: one in the valley,
 * two outside it. `Swirl` does the work for each and takes everything from the clock, so nothing
 * is remembered between frames.
 */
#include "games/quillnap/art/DimensionModels.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace SparkColours;

constexpr float Range = 100, PassRange = 120, HidingRange = 4;
constexpr uint32_t Purple = 0xB18CFF;

/// What turns in the three portals, and the flash when somebody steps through.
class PortalView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        if (now.InValley())
            return Swirl(0, PortalRules::MainPortal(), PortalRules::MainFacing, now);
        Swirl(1, PortalRules::HomePortal(), PortalRules::HomeFacing, now);
        Swirl(1, PortalRules::HollowPortal(), PortalRules::HollowFacing, now);
    }

    void OnEvent(const EggEvent& e, const Moment&) override
    {
        const bool in = e.Kind == EggEventKind::PortalIn;
        // One burst serves both ways; only the main colour differs, purple going in and candle
        // coming home.
        if (in || e.PortalHomeward())
            Stage.Bursts.Throw(e.Point() + Up * 1.2f, {{in ? Purple : Candle, 22, 3.2f, 1, 0.13f, 0.4f}, {Ghost, 10, 2.2f, 0.9f, 0.1f, 0.6f}},
                               PassRange);
    }

private:
    /// Whoever has just stepped out stands so close that their camera is still behind the portal.
    static bool HidesPlayer(const Vec3& middle, const Vec3& facing, const Moment& now)
    {
        const auto side = [&](const Vec3& p) { return glm::dot(p - middle, facing); };
        // `side` is the signed distance from the portal's plane, so a negative product means that
        // the plane lies between camera and player. With the camera at -2 and the player at 1 it
        // is -2, and the swirl is left out; beyond 4 metres it stays.
        return side(now.Eye.At) * side(now.Viewer()) < 0 && now.Eye.Near(middle, HidingRange);
    }

    void Swirl(int kind, const Vec3& foot, float facing, const Moment& now)
    {
        const Vec3 middle = foot + Up * DimensionModels::SwirlHeight;
        const Quat turn = Euler(0, facing, 0);
        if (!now.Sees(middle, Range, 3) || HidesPlayer(middle, turn * Forward, now))
            return;
        const float t = now.Time;
        _swirls[kind]->Add(middle, turn * Euler(0, 0, -70 * t), Vec3(2 * DimensionModels::SwirlRadius * (1 + 0.03f * std::sin(2.1f * t))));
        // Sparks drift in from the rim
        for (int i = 0; i < 6; ++i)
        {
            // Six sparks, 60 degrees and a sixth of a run apart. Each run takes about 2.9 seconds,
            // and the size is 0 at both ends, so the jump back to the rim isn't seen.
            const float part = Wrap(0.35f * t + i / 6.0f, 1), angle = 0.6f * t + Pi / 3 * i, size = 0.09f * std::sin(part * Pi);
            // From 1.3 times the swirl's radius, just outside it, in to 0.3.
            const float radius = (1.3f - part) * DimensionModels::SwirlRadius;
            (kind == 0 ? _purple : _gold)
                .Add(middle + turn * Vec3(std::cos(angle) * radius, std::sin(angle) * radius, 0), Euler(45, 120 * t + 30 * i, 45), Vec3(size));
        }
    }

    // Indexed by `kind`: 0 for the valley's portal, 1 for the two on the other side.
    std::array<InstanceSet*, 2> _swirls{&Stage.Set(Kit.SwirlMesh(0), ShadowCasting::Off, 4), &Stage.Set(Kit.SwirlMesh(1), ShadowCasting::Off, 4)};
    InstanceSet& _purple = Stage.Gems(Purple);
    InstanceSet& _gold = Stage.Gems(Candle);
};

const bool Joined = EggViews::Join<PortalView>();

}

}
