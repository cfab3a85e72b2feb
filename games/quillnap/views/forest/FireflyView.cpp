#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr int Count = 40;
constexpr float Width = 26;    // metres after which their pattern repeats
constexpr float Edge = 8;

/// Fireflies in the enchanted forest, brighter at night. Few, but always those around the camera.
class FireflyView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        const float inForest = Clamp01((now.Eye.At.z - ValleyLayout::Biomes[ValleyLayout::ForestBiome].Near + Edge) / (2 * Edge));
        if (!now.InValley() || inForest <= 0)
            return;
        const float bright = (0.45f + 0.55f * now.Dark) * inForest, t = now.Time;
        const Vec3 corner = now.Eye.At - Vec3(Width / 2, 0, Width / 2);
        for (int i = 0; i < Count; ++i)
        {
            const uint32_t hash = ArtHash::Of(i, 11, 1231);
            const auto own = [hash](int n) { return ArtHash::Chance(hash, n); };
            const float size = 0.06f * bright * std::sin(2.1f * i + (1.1f + 0.7f * own(5)) * t);
            if (size < 0.004f)
                continue;
            const float x = Width * own(0) + 1.2f * std::sin((0.3f + 0.2f * own(1)) * t + i);
            const float z = Width * own(2) + 1.2f * std::cos((0.25f + 0.2f * own(3)) * t + 2 * i);
            const float height = 0.5f + 2.6f * own(4) + 0.3f * std::sin(0.9f * t + i);
            const Vec3 at(corner.x + Wrap(x - corner.x, Width), height, corner.z + Wrap(z - corner.z, Width));
            (i % 3 ? _mint : _gold).Add(at, Euler(45, 50 * t + 13 * i, 45), Vec3(size));
        }
    }

private:
    InstanceSet& _mint = Stage.Gems(SparkColours::Mint);
    InstanceSet& _gold = Stage.Gems(SparkColours::Candle);
};

const bool Joined = EggViews::Join<FireflyView>();

}

}
