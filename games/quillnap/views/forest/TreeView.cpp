/*
 * Draws what the player's Farm says has been woken at the tree and the shrine, on top of the
 * places that ValleyLayout gives. Draw reads the number of pods, the bloom and the open shrine in
 * each frame, so a player who joins with progress sees it at once; OnEvent adds just the bursts at
 * the moment of change. Petals and rising gems have no stored state: their places follow from
 * their index and the time, and they shrink to nothing before they start again.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace SparkColours;

constexpr float TreeRange = 240, ShrineRange = 130;
constexpr int Petals = 24;
constexpr float FallFrom = 13;

/// What this player has woken in the forest: the enchanted tree's pods and its bloom, and the shrine that opens with it.
class TreeView final : public EggView
{
public:
    explicit TreeView(ViewStage& stage) : EggView(stage)
    {
        // The layout knows which way the shrine faces, and both the open shrine and the bowl must
        // turn with it. With no such prop the default of 180 degrees stays; with several, the last
        // one counts.
        for (const Prop& prop : ValleyLayout::Current().Props)
            if (prop.Kind == PropKind::EnchantShrine)
                _shrineTurn = Euler(0, prop.Yaw, 0);
    }

    void Draw(const Moment& now) override
    {
        // Pods, bloom and shrine belong to a player's progress, so without a Farm there is nothing
        // to show.
        if (!now.Farm || !now.InValley())
            return;
        if (now.Sees(Tree + Up * 10.0f, TreeRange, 15))
            TreeLights(*now.Farm, now);
        if (now.Farm->ShrineOpen() && now.Sees(Shrine, ShrineRange, 3))
            OpenShrine(now.Time);
    }

    void OnEvent(const EggEvent& e, const Moment&) override
    {
        // Progress counts from one and pods from zero: a Progress of 3 bursts at PodAt(2), the
        // last pod that TreeLights draws for three eggs.
        if (e.Kind == EggEventKind::TreeEgg)
            Stage.Bursts.Throw(Tree + ForestModels::PodAt(e.Progress() - 1) + Up * 0.8f, {Candle, 18, 2.6f, 1.2f, 0.13f, -1}, TreeRange);
        else if (e.Kind == EggEventKind::TreeBloomed)
        {
            for (int i = 0; i < 4; ++i)
                Stage.Bursts.Throw(Tree + ForestModels::CanopyAt(i), {i % 2 ? Lilac : Pink, 20, 5, 2.2f, 0.25f, -1.5f}, TreeRange);
            Stage.Bursts.Throw(Tree + Up * 2.0f, {Mint, 26, 4, 1.8f, 0.16f, -0.5f}, TreeRange);
        }
        else if (e.Kind == EggEventKind::EssenceMade)
            Stage.Bursts.Throw(Bowl() + Up * 0.3f, {{Mint, 22, 2.8f, 1.2f, 0.13f, -0.5f}, {Lilac, 14, 2.2f, 1.1f, 0.11f, -0.5f}}, ShrineRange);
    }

private:
    static inline const Vec3 &Tree = ValleyLayout::TreeSpot, &Shrine = ValleyLayout::EnchantShrineSpot;

    Vec3 Bowl() const { return Shrine + _shrineTurn * ForestModels::ShrineBowl; }

    void TreeLights(const FarmNet& farm, const Moment& now)
    {
        const float t = now.Time;
        for (int i = 0; i < farm.TreeEggs(); ++i)
        {
            const Vec3 pod = Tree + ForestModels::PodAt(i);
            _pods.Add(pod, NoRotation, Vec3(1 + 0.05f * std::sin(2.2f * t + 2 * i)));
            _glows.Add(pod + Up * 0.82f, now.Eye.Turn, Vec3(1.6f + 0.2f * std::sin(2.2f * t + i)));
        }
        if (!farm.TreeBloomed())
            return;
        _bloom.Add(Tree, NoRotation, One);
        for (int i = 0; i < 4; ++i)
        {
            // The auras grow with darkness: their middle size is 0.55 * 6 = 3.3 at Dark 0 and 6 at
            // Dark 1. They sit at canopy places 0, 2, 4 and 6, so CanopyAt must accept indices up
            // to 6.
            const float size = (0.55f + 0.45f * now.Dark) * (6 + 1.5f * std::sin(0.9f * t + 1.7f * i));
            _auras.Add(Tree + ForestModels::CanopyAt(2 * i) - Up * 1.5f, now.Eye.Turn, Vec3(size));
        }
        for (int i = 0; i < Petals; ++i)
            Petal(i, t);
    }

    void Petal(int i, float t)
    {
        // Depends on the index alone, so a petal keeps its column, speed and phase from frame to
        // frame and from one fall to the next.
        const uint32_t hash = ArtHash::Of(i, 3, 1201);
        // A fall takes between 10 and 16 seconds, and the first draw from the hash spreads the
        // starts so that the petals do not drop together.
        const float fallen = Wrap(ArtHash::Chance(hash, 0) + t / (10 + 6 * ArtHash::Chance(hash, 1)), 1);
        // Grows over the first sixth of the fall and shrinks over the last 8%: at 0.96 it is half
        // size. Being zero at both ends hides the jump from the ground back to the top.
        const float size = 0.16f * std::sin(std::min(6 * fallen, 1.0f) * Pi / 2) * std::min((1 - fallen) / 0.08f, 1.0f);
        const Vec3 sway(0.8f * std::sin(0.7f * t + i), FallFrom * (1 - fallen), 0.8f * std::cos(0.6f * t + i));
        _colours[i % 3]->Add(Tree + sway + EggModels::Around(2 * Pi * ArtHash::Chance(hash, 2), 2.5f + 6.5f * ArtHash::Chance(hash, 3)),
                             Euler(90 * t + 20 * i, 60 * t, 30), {size, 0.4f * size, size});
    }

    void OpenShrine(float t)
    {
        _shrine.Add(Shrine, _shrineTurn, One);
        for (int i = 0; i < 6; ++i)
        {
            // The six gems are a sixth of a rise apart, which makes the stream even. The colour
            // index starts at 1, so they take turns in lilac and mint and leave out pink.
            const float rise = Wrap(0.3f * t + i / 6.0f, 1);
            _colours[1 + i % 2]->Add(Bowl() + EggModels::Around(0.6f * t + Pi / 3 * i, 0.25f * (1 + rise), 0.25f + 1.6f * rise),
                                     Euler(45, 90 * t, 45), Vec3(0.07f * (1 - rise)));
        }
    }

    Quat _shrineTurn = Euler(0, 180, 0);
    InstanceSet& _pods = Stage.Set(Kit.PodLitMesh());
    InstanceSet& _bloom = Stage.Set(Kit.TreeBloomMesh());
    InstanceSet& _shrine = Stage.Set(Kit.ShrineOpenMesh());
    std::array<InstanceSet*, 3> _colours{&Stage.Gems(Pink), &Stage.Gems(Lilac), &Stage.Gems(Mint)};
    InstanceBatch& _glows = Stage.Glows(Kit.WispGlow);
    InstanceBatch& _auras = Stage.Glows(Kit.EnchantAura);
};

const bool Joined = EggViews::Join<TreeView>();

}

}
