/*
 * Draws traps and crystals straight from the room's net state, so whatever has run out or been
 * taken there is gone in the next frame. Draw picks those in sight, and Crystal adds the stone,
 * its beam and now and then a glint. The one thing that outlasts a frame is the burst thrown when
 * a crystal is taken.
 */
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float TrapRange = 190, CrystalRange = 220;
constexpr double TrapShrinks = 3;    // seconds

/// What lies about in the valley to be stepped into or picked up: jam traps and the great bloom's crystals.
class LyingView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        for (const TrapNet& trap : Room.Traps)
            if (trap.Until > now.Now && now.Sees(trap.Position(), TrapRange))
            {
                // With 1.5 s left the factor is 0.4 + 0.6 * 0.5 = 0.7. It ends at 0.4, where the
                // loop drops the trap.
                const float size = Zuvo::Lerp(0.4f, 1, static_cast<float>((trap.Until - now.Now) / TrapShrinks));
                _traps.Add(trap.Position(), Euler(0, static_cast<float>((13 * trap.Z + 7 * trap.X) % 360), 0), Vec3(size));
            }
        for (int i = 0; i < Room.Crystals.Count(); ++i)
            if (Room.Crystals[i].Here() && now.Sees(Room.Crystals[i].Position(), CrystalRange, 9))
                Crystal(Room.Crystals[i].Position(), i, now);
    }

    void OnEvent(const EggEvent& e, const Moment&) override
    {
        // The index comes with the event, so it is checked before it reaches into the crystals.
        if (e.Kind == EggEventKind::CrystalTaken && e.Which() >= 0 && e.Which() < Room.Crystals.Count())
            Stage.Bursts.Throw(Room.Crystals[e.Which()].Position() + Up * 0.5f,
                               {{0xFF8FC8, 14, 2.6f, 0.8f, 0.13f, -3}, {0xFFFFFF, 6, 1.6f, 0.6f, 0.1f, -1}});
    }

private:
    void Crystal(const Vec3& at, int i, const Moment& now)
    {
        const float t = now.Time, hop = 0.06f + 0.06f * std::sin(2 * t + i), beam = 0.55f + 0.06f * std::sin(3 * t + i);
        _crystals.Add(at + Up * hop, Euler(0, 35 * t + 47 * i, 0), One);
        _beams.Add(at, NoRotation, {beam, 8, beam});
        // Shown for 16 % of a 1.9 s round, about 0.3 s. The sine is 0 at both ends, so the glint
        // swells and fades without a jump.
        if (const float glint = Wrap(t / 1.9f + 0.37f * i, 1) / 0.16f; glint < 1)
            _glints.Add(at + Up * (hop + 0.62f), now.Eye.Turn * Euler(0, 0, 90 * t), Vec3(0.95f * std::sin(glint * Pi)));
    }

    InstanceSet& _traps = Stage.Set(Kit.TrapMesh());
    InstanceSet& _crystals = Stage.Set(Kit.CrystalMesh());
    InstanceSet& _glints = Stage.Set(Kit.GlintMesh());
    InstanceBatch& _beams = Stage.Batch(Kit.TubeMesh(), Kit.CrystalBeam, 12);
};

const bool Joined = EggViews::Join<LyingView>();

}

}
