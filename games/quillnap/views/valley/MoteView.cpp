/*
 * Draws two rings of rising gems, and does so in the valley alone. Both work without state: a
 * gem's height, angle and size follow from its index and the time. The shrine's ring depends on
 * how near the viewer is, the altar's on whether the altar is in sight.
 */
#include "games/quillnap/views/EggViews.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform::Logic::Flat;

namespace
{

constexpr float ShrineReach = 12, ShrineFade = 3;    // metres
constexpr float AltarRange = 90;

/// Light that rises where something can be offered: from the rift's altar, and from the hidden shrine once a player is near.
class MoteView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        if (!now.InValley())
            return;
        Shrine(now);
        Altar(now);
    }

private:
    void Shrine(const Moment& now)
    {
        const Vec3 spot = ValleyLayout::Current().ShrineSpot, way = now.Viewer() - spot;
        // Measured along the ground: 0 at 12 m and beyond, 0.5 at 10.5 m, 1 from 9 m inwards. At 0
        // the loop below doesn't run.
        const float near = Clamp01((ShrineReach - LengthXZ(way)) / ShrineFade);
        for (int i = 0; near > 0 && i < 9; ++i)
        {
            // Steps of about 1/9 spread the nine gems evenly over the climb. Their size is 0 at
            // the bottom and at the top, which hides the jump back.
            const float rise = Wrap(0.12f * now.Time + 0.111f * i, 1);
            _pale.Add(spot + EggModels::Around(0.3f * now.Time + 2.3f * i, 0.8f * rise + 0.5f, 2.2f * rise + 0.4f),
                      Euler(45, 60 * now.Time + 40 * i, 45), Vec3(near * 0.07f * std::sin(rise * Pi)));
        }
    }

    void Altar(const Moment& now)
    {
        const Vec3& altar = ValleyLayout::StallOf(StallKind::RiftAltar).Position;
        if (!now.Sees(altar, AltarRange, 4))
            return;
        for (int i = 0; i < 8; ++i)
        {
            // Unlike the shrine's, these start at full size and shrink to nothing on the way up.
            const float rise = Wrap(0.25f * now.Time + 0.125f * i, 1);
            _violet.Add(altar + EggModels::Around(0.8f * now.Time + Pi / 4 * i, 0.9f * rise + 0.3f, 2.6f * rise + 0.5f),
                        Euler(0, 90 * now.Time + 45 * i, 45), Vec3(0.11f * (1 - rise)));
        }
    }

    InstanceSet& _pale = Stage.Gems(0xE6DCF5);
    InstanceSet& _violet = Stage.Gems(SparkColours::Violet);
};

const bool Joined = EggViews::Join<MoteView>();

}

}
