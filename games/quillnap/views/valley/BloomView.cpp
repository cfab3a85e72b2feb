#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr int Count = 420;
constexpr float Width = 28, Height = 12, Below = 5;    // metres of the box around the camera; in a wider one it hardly snows
constexpr float GardenShare = 0.35f, GardenFade = 20;
constexpr Vec2 Breeze(0.35f, -0.55f);                  // metres a second
constexpr float Grass = 0.04f;

/// Blossom petals in the air: many during the great bloom, some always in the blossom garden. Each one's way is a formula of time,
/// wrapped into a box that goes with the camera.
class BloomView final : public EggView
{
public:
    explicit BloomView(ViewStage& stage) : EggView(stage)
    {
        for (int i = 0; i < Count; ++i)
        {
            const auto own = [hash = ArtHash::Of(i, 19, 401)](int n) { return ArtHash::Chance(hash, n); };
            _all[i] = {
                .Home = {Width * own(0), Height * own(1), Width * own(2)},
                .Fall = 0.9f + 0.8f * own(3),
                .Sway = 0.4f + 0.9f * own(4),
                .Phase = 2 * Pi * own(5),
                .Spin = 60 + 160 * own(6),
                .Size = 0.14f + 0.08f * own(7),
            };
        }
    }

    void Draw(const Moment& now) override
    {
        if (!now.InValley())
            return;
        const int shown = RoundToInt(Count * Clamp01(std::max(Stage.Art.Bloom, GardenShare * InGarden(now.Eye.At.z))));
        for (int i = 0; i < shown; ++i)
            DrawOne(_all[i], now);
    }

private:
    struct Petal
    {
        Vec3 Home;
        float Fall, Sway, Phase, Spin, Size;
    };

    static float InGarden(float z)
    {
        const BiomeSpec& garden = ValleyLayout::Biomes[ValleyLayout::BlossomBiome];
        return Clamp01(1 - std::max(garden.Near - z, z - garden.Far) / GardenFade);
    }

    void DrawOne(const Petal& p, const Moment& now)
    {
        const float t = now.Time;
        const Vec3 corner = now.Eye.At - Vec3(Width / 2, Below, Width / 2);
        const Vec3 drift(Breeze.x * t + p.Sway * std::sin(0.6f * t + p.Phase), -p.Fall * t,
                         Breeze.y * t + 0.6f * p.Sway * std::cos(0.45f * t + 1.3f * p.Phase));
        const Vec3 way = p.Home + drift - corner;
        const Vec3 at = corner + Vec3(Wrap(way.x, Width), Wrap(way.y, Height), Wrap(way.z, Width));
        if (at.y < Grass || !now.Eye.Shows(at, p.Size))
            return;
        const float spin = p.Spin * t;
        _petals.Add(at, Euler(spin + 57 * p.Phase, 0.7f * spin, 30 * p.Phase + 25 * std::sin(2 * t + p.Phase)), Vec3(p.Size));
    }

    std::array<Petal, Count> _all;
    InstanceSet& _petals = Stage.Set(Kit.PetalMesh());
};

const bool Joined = EggViews::Join<BloomView>();

}

}
