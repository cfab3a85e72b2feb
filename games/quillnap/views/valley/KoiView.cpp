/*
 * Adds nine fish to an instance set in each frame in which the viewer is in the valley and the
 * pond is in sight. Nothing is kept between frames. A hash of the fish's index gives its ellipse,
 * direction, speed and starting angle, and the time does the rest.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr int Count = 9;
constexpr float Range = 150;
constexpr float Size = 1.8f, Depth = 0.07f;    // old and well fed; only their backs are out of the water

/// Carp in the blossom garden's pond, each on an ellipse of its own.
class KoiView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        const Pool& pond = ValleyLayout::KoiPond;
        if (!now.InValley() || !now.Sees(pond.Centre, Range, pond.RadiusX + pond.RadiusZ))
            return;
        const float t = now.Time;
        for (int i = 0; i < Count; ++i)
        {
            const uint32_t hash = ArtHash::Of(i, 29, 311);
            const float orbit = ArtHash::Chance(hash, 0) * 0.6f + 0.25f;
            const float way = hash & 1 ? -1.0f : 1.0f;
            const float speed = way * (ArtHash::Chance(hash, 1) * 0.14f + 0.08f);
            const float angle = std::sin(0.4f * t + i) * 0.25f + 2 * Pi * ArtHash::Chance(hash, 2) + speed * t;
            const Vec2 reach = orbit * Vec2(pond.RadiusX, pond.RadiusZ);
            const Vec3 at = pond.Centre + Vec3(reach.x * std::cos(angle), -Depth, reach.y * std::sin(angle));
            // The derivative of the place by the angle, turned round for fish whose way is
            // negative. At angle 0 and way 1 it points along +z, which is where a growing angle
            // takes the fish.
            const Vec3 ahead = way * Vec3(-reach.x * std::sin(angle), 0, reach.y * std::cos(angle));
            const float tail = 9 * std::sin(5 * t + 1.7f * i);
            _koi.Add(at, Euler(0, HeadingOf(ahead) + tail, 0), Vec3(Size * (ArtHash::Chance(hash, 3) * 0.4f + 0.85f)));
        }
    }

private:
    InstanceSet& _koi = Stage.Set(Kit.KoiMesh());
};

const bool Joined = EggViews::Join<KoiView>();

}

}
