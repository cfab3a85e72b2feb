/*
 * Draws the eggs that lie in the room's nests, with a glint on those near the viewer when it is
 * dark. Draw takes each nest's state from the room and its place from the valley's layout, both by
 * the same index, and leaves the egg itself to the painter. After the loop it adds at most one
 * beam, over the nest that the room names as rare.
 */
#include "games/quillnap/views/EggViews.h"
#include "games/quillnap/views/valley/EggPainter.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float Range = 190;
constexpr float BeamHeight = 46;
constexpr float GlintRange = 45;    // metres from the player

/// Eggs in nests, and the beam over the room's rare one. By night a glint tells where they lie.
class NestView final : public EggView
{
public:
    explicit NestView(ViewStage& stage) : EggView(stage), _painter(stage), _beamMaterial(stage.Kit.Beam) {}

    void Draw(const Moment& now) override
    {
        // The shorter of the two lists, so the index is valid in both.
        const int count = std::min(Room.Nests.Count(), Spaces::NestCount());
        for (int i = 0; i < count; ++i)
        {
            const NestNet& nest = Room.Nests[i];
            const Vec3 at = Spaces::NestAt(i).Position + Up * EggModels::NestEggHeight;
            if (!nest.HasEgg() || !now.Sees(at, Range))
                continue;
            const float rock = nest.Rare() ? 7 * std::sin(3 * now.Time + i) : 0;
            _painter.Draw(ShownEgg(nest), at, Euler(rock, 37.0f * i, 0), 1, now.Time);
            Glint(at, i, now);
        }
        // The room's index and the nest's own state must agree, or no beam is drawn: the nest may
        // be empty or hold a common egg.
        if (const int rare = Room.RareNest; rare >= 0 && rare < count && Room.Nests[rare].HasEgg() && Room.Nests[rare].Rare())
            Beam(Spaces::NestAt(rare).Position, static_cast<Rarity>(Room.Nests[rare].Rarity), now.Time);
    }

private:
    /// A soft light, and in it a star that turns, shrinks and comes again.
    void Glint(const Vec3& at, int i, const Moment& now)
    {
        // Full up to 22.5 m, half at 33.75 m, nothing from 45 m on, and all of it scaled by the
        // darkness.
        const float bright = now.Dark * Clamp01(2 * (1 - glm::distance(at, now.Viewer()) / GlintRange));
        if (bright < 0.02f)
            return;
        const float size = bright * (0.6f + 0.4f * std::sin(2.2f * now.Time + i));
        _glows.Add(at + Up * 0.3f, now.Eye.Turn, Vec3(1.6f * bright));
        const Quat turn = now.Eye.Turn * Euler(0, 0, 12 * now.Time + 40.0f * i);
        // Two thin bars, crossed at a right angle and turned to the camera, make a star with four
        // points.
        for (const float angle : {0.0f, 90.0f})
            _glints.Add(at + Up * 0.55f, turn * Euler(0, 0, angle), {0.05f * size, 0.75f * size, 0.05f * size});
    }

    void Beam(const Vec3& at, Rarity rarity, float time)
    {
        // The colour goes into the material and not into the instance. That works because there is
        // one beam at most; several would share the last colour set.
        _beamMaterial->BaseColor = Palette::RimColour(rarity).WithAlpha(0.55f);
        const float width = 1.1f + 0.12f * std::sin(3 * time);
        _beam.Add(at, NoRotation, {width, BeamHeight, width});
    }

    EggPainter _painter;
    InstanceSet& _glints = Stage.Gems(0xFFF1C4);
    InstanceBatch& _glows = Stage.Glows(Kit.WispGlow);
    MaterialPtr _beamMaterial;
    InstanceBatch& _beam = Stage.Batch(Kit.TubeMesh(), Kit.Beam, BeamHeight);
};

const bool Joined = EggViews::Join<NestView>();

}

}
