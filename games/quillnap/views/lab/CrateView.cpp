/*
 * Places the snack crates and decides for each, from the player's Farm, whether its lid is shut or
 * lies open with the snacks showing. The CrateOpened event does not open anything: it sets the
 * time from which Draw moves the lid and throws crumbs.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float Range = 160;
constexpr float PopSeconds = 0.7f, PopHeight = 0.9f;
constexpr uint32_t Crumbs = 0xD9A35A;

// Place and turn are kept apart so that Between can blend them separately; blending whole matrices
// would distort the lid on its way.
struct LidPlace
{
    Vec3 At;
    Quat Turn;
};
constexpr auto At = [](const LidPlace& p) { return Compose(p.At, p.Turn, One); };

/// Three snack crates. A lid that this player has shot off lies upside down behind its crate.
class CrateView final : public EggView
{
public:
    // Puts the pop in the past, so a crate that was opened before the view began shows its lid on
    // the ground without the flight.
    explicit CrateView(ViewStage& stage) : EggView(stage) { _poppedAt.fill(-PopSeconds); }

    void Draw(const Moment& now) override
    {
        for (int i = 0; now.InValley() && i < Count; ++i)
        {
            const Vec3& spot = _spots[i];
            if (!now.Sees(spot, Range))
                continue;
            // Hashed from the index, so a crate has a random look but the same turn in every
            // frame.
            const Quat turn = Euler(0, 360 * ArtHash::Unit(ArtHash::Of(i, 91, 1013)), 0);
            const LidPlace shut{spot + turn * WhiskModels::CrateHinge, turn};
            _crates.Add(spot, turn, One);
            if (!now.Farm || !now.Farm->CrateOpened(i))
            {
                _lids.Add(At(shut));
                continue;
            }
            _snacks.Add(spot, turn, One);
            const Quat fallen = turn * Euler(0, 25, 180);
            // The roll of 180 degrees turns the lid's own axes over, so its -0.06 lifts it: the
            // lid's origin rests 0.01 + 0.06 = 0.07 m above the spot.
            const LidPlace open{spot + turn * Vec3(0.15f, 0.01f, -0.9f) + fallen * Vec3(0, -0.06f, -WhiskModels::CrateSize.z / 2), fallen};
            _lids.Add(At(Between(shut, open, (now.Time - _poppedAt[i]) / PopSeconds)));
        }
    }

    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        if (e.Kind != EggEventKind::CrateOpened || e.Crate() < 0 || e.Crate() >= Count)
            return;
        _poppedAt[e.Crate()] = now.Time;
        Stage.Bursts.Throw(_spots[e.Crate()] + Up * 0.8f, {{Crumbs, 18, 2.6f, 0.9f, 0.08f, -6}, {SparkColours::Star, 8, 2, 0.8f, 0.1f, -2}});
    }

private:
    static constexpr int Count = 3;

    static LidPlace Between(const LidPlace& from, const LidPlace& to, float part)
    {
        // The lid hops 0.9 m at half time, 0.35 s after the event. From 1 on the end place is
        // returned as it is, since the sine would go negative and sink the lid.
        return part >= 1 ? to : LidPlace{Zuvo::Lerp(from.At, to.At, part) + Up * (PopHeight * std::sin(part * Pi)), Slerp(from.Turn, to.Turn, part)};
    }

    const std::array<Vec3, Count>& _spots = ValleyLayout::Current().CrateSpots;
    std::array<float, Count> _poppedAt;
    InstanceSet& _crates = Stage.Set(Kit.CrateMesh(), ShadowCasting::On);
    InstanceSet& _lids = Stage.Set(Kit.CrateLidMesh(), ShadowCasting::On);
    InstanceSet& _snacks = Stage.Set(Kit.SnacksMesh());
};

const bool Joined = EggViews::Join<CrateView>();

}

}
