#include "games/quillnap/views/EggViews.h"
#include "games/quillnap/views/valley/EggPainter.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float Range = 190;
constexpr float BeamHeight = 46;

/// Eggs in nests, and the beam over the room's rare one.
class NestView final : public EggView
{
public:
    explicit NestView(ViewStage& stage) : EggView(stage), _painter(stage), _beamMaterial(stage.Kit.Beam) {}

    void Draw(const Moment& now) override
    {
        const int count = std::min(Room.Nests.Count(), Spaces::NestCount());
        for (int i = 0; i < count; ++i)
        {
            const NestNet& nest = Room.Nests[i];
            const Vec3 at = Spaces::NestAt(i).Position + Up * EggModels::NestEggHeight;
            if (!nest.HasEgg() || !now.Sees(at, Range))
                continue;
            const float rock = nest.Rare() ? 7 * std::sin(3 * now.Time + i) : 0;
            _painter.Draw(ShownEgg(nest), at, Euler(rock, 37.0f * i, 0), 1, now.Time);
        }
        if (const int rare = Room.RareNest; rare >= 0 && rare < count && Room.Nests[rare].HasEgg() && Room.Nests[rare].Rare())
            Beam(Spaces::NestAt(rare).Position, static_cast<Rarity>(Room.Nests[rare].Rarity), now.Time);
    }

private:
    void Beam(const Vec3& at, Rarity rarity, float time)
    {
        _beamMaterial->BaseColor = Palette::RimColour(rarity).WithAlpha(0.55f);
        const float width = 1.1f + 0.12f * std::sin(3 * time);
        _beam.Add(at, NoRotation, {width, BeamHeight, width});
    }

    EggPainter _painter;
    MaterialPtr _beamMaterial;
    InstanceBatch& _beam = Stage.Batch(Kit.TubeMesh(), Kit.Beam, BeamHeight);
};

const bool Joined = EggViews::Join<NestView>();

}

}
