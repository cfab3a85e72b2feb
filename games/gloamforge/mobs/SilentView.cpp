/*
 * Shows a mob that is put straight onto the server's position in each frame, while it turns slowly
 * and its head and arms sway. Outside code gets it only as a MobView, through the factory function
 * at the end.
 */
#include "games/gloamforge/creatures/SilentHeadModel.h"
#include "games/gloamforge/mobs/Kinds.h"
#include "games/gloamforge/mobs/MobView.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

/// It never walks while anybody looks: it stands there, and then it stands here.
class SilentView final : public MobView
{
public:
    SilentView(Surroundings& around, const MobNet& mob) : MobView(around, mob, "SilentHead"), _model(SilentHeadModel::Build(Place())) {}

private:
    void Pose() override
    {
        Place().SetPosition(Target());
        // The exponential makes the turn independent of the frame rate: about 70 % of the angle is
        // gone after one second.
        if (Around.Eye)
            Face(1.0f - std::exp(-1.2f * Around.Dt));
        else
            Place().SetRotation(Slerp(Place().Rotation(), Euler(0, TargetYaw, 0), 1.0f - std::exp(-1.2f * Around.Dt)));
        Turn(_model.Head, 6.0f + 4.0f * Around.Wave(0.37f), 8.0f * Around.Wave(0.21f), 11.0f * Around.Wave(0.29f));
        Near(_arms, State() == MobState::Take ? -78.0f : 3.0f * Around.Wave(0.6f), 10.0f);
        Turn(_model.ArmL, _arms, 0, -4);
        Turn(_model.ArmR, _arms, 0, 4);
    }
    // Colours and size are ignored, so it doesn't fade.
    void Vanish(float, float) override {}

    SilentHeadModel::Parts _model;
    float _arms = 0.0f;    ///< Degrees
};

}

std::unique_ptr<MobView> Kinds::SilentHead(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<SilentView>(around, mob);
}

}
