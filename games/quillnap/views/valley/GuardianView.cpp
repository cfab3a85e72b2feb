/*
 * Shows guardians near the camera and smooths the server's coarse steps into a glide. Draw decides
 * for each one whether it is in range, and Show then eases place, speed and yaw and feeds them to
 * the rig. The Seen flag ties frames together: it tells Show whether the kept pose is fresh enough
 * to glide from, and OnEvent whether it may be used for sparks.
 */
#include "games/quillnap/creatures/GuardianModels.h"
#include "games/quillnap/views/EggViews.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

constexpr float Range = 225, NoteRange = 90;     // metres
constexpr float PlaceRate = 10, TurnRate = 8;    // how fast what is shown follows the server's coarse steps

/// The guardians, one a biome, with the jam they are stuck in and the notes that sleepers hum.
class GuardianView final : public EggView
{
public:
    explicit GuardianView(ViewStage& stage) : EggView(stage)
    {
        for (int biome = 0; biome < GuardianModels::Count; ++biome)
        {
            _all[biome].Rig = GuardianModels::Build(biome, stage.Root, stage.Kit);
            _all[biome].Rig->Show(false);
        }
    }

    void Draw(const Moment& now) override
    {
        for (int biome = 0; biome < GuardianModels::Count; ++biome)
        {
            Guardian& g = _all[biome];
            // The room may hold fewer guardians than there are rigs, so the index is tested before
            // it is used; the rigs left over stay hidden.
            const bool here = biome < Room.Guardians.Count() && now.Eye.Near(Room.Guardians[biome].Position(), Range);
            if (here != g.Rig->Shown())
                g.Rig->Show(here);
            if (here)
                Show(g, Room.Guardians[biome], now);
            // Set after Show, which still needs the last frame's value.
            g.Seen = here;
        }
    }

    void OnEvent(const EggEvent& e, const Moment&) override
    {
        if (e.Kind == EggEventKind::Trapped && e.Biome() >= 0 && e.Biome() < GuardianModels::Count && _all[e.Biome()].Seen)
            Stage.Bursts.Throw(_all[e.Biome()].At + Up * 0.5f, {0xC23455, 14, 3.2f, 0.7f, 0.16f, -5});
    }

private:
    struct Guardian
    {
        std::unique_ptr<GuardianRig> Rig;
        Vec3 At{0.0f};
        float Yaw = 0.0f, Speed = 0.0f;
        bool Seen = false;    ///< In the last frame too, so that it may glide.
    };

    void Show(Guardian& g, const GuardianNet& net, const Moment& now)
    {
        // One that comes into range starts right at the server's pose. Otherwise it would slide
        // over from wherever it was last seen.
        if (!g.Seen)
        {
            g.At = net.Position();
            g.Yaw = net.YawDeg;
            g.Speed = 0;
        }
        // The speed is taken from the smoothed way, not the server's, so that the gait fits what
        // is seen. The floor under the divisor covers a frame of no duration.
        const Vec3 before = std::exchange(g.At, Approach(g.At, net.Position(), PlaceRate, now.Delta));
        const float moved = DistanceXZ(g.At, before) / std::max(now.Delta, 1e-4f);
        g.Speed = Approach(g.Speed, moved, TurnRate, now.Delta);
        // Eases the difference, not the angle itself: from 350 to 10 degrees it turns by 20 and
        // not back by 340.
        g.Yaw += Approach(0, DeltaAngle(g.Yaw, net.YawDeg), TurnRate, now.Delta);

        const Quat turn = Euler(0, g.Yaw, 0);
        g.Rig->Root->SetPose(g.At, turn);
        if (g.Rig->Biome == ValleyLayout::HillBiome)
            g.Rig->SetLook(static_cast<SeraphLook>(Room.Hill()));
        const float dark = GuardianModels::AlwaysNight(g.Rig->Biome) ? 1.0f : now.Dark;
        g.Rig->Animate(now.Delta, g.Speed, net.Phase(), net.Stuck != 0, dark, net.Asleep(now.Now));
        if (net.Stuck != 0)
            _jam.Add(g.At + Up * 0.01f, turn, One);
        // Asks the rig how far asleep it is, so the notes grow and fade with that value.
        if (g.Rig->Sleep() > 0.05f && now.Sees(g.At, NoteRange, 5))
            Hum(g, now);
    }

    /// Notes that rise from a sleeper's head.
    void Hum(const Guardian& g, const Moment& now)
    {
        const Vec3 head = g.At + Up * (g.Rig->Height * 0.6f);    // it has lain down
        const int seed = g.Rig->Biome;
        for (int i = 0; i < 3; ++i)
        {
            // The three notes are a third of a cycle apart. The sine makes each one's size zero at
            // both ends, which hides the jump back down; halfway it is largest, 1 above the head.
            const float part = Wrap(0.13f * seed + 0.45f * now.Time + i / 3.0f, 1);
            const float size = 0.8f * g.Rig->Sleep() * std::sin(Pi * part);
            const Vec3 at = head + Vec3(0.35f * std::sin(2 * i + 5 * part + seed), 0.3f + 1.4f * part, 0.2f * std::cos(4 * part + i));
            if (size > 0.02f)
                _notes[(seed + i) % 2]->Add(at, now.Eye.Turn * Euler(0, 0, 18 * std::sin(6 * part + i)), Vec3(size));
        }
    }

    std::array<Guardian, GuardianModels::Count> _all;
    InstanceSet& _jam = Stage.Set(Kit.JamMesh());
    std::array<InstanceSet*, 2> _notes{&Stage.Set(Kit.NoteMesh(5)), &Stage.Set(Kit.NoteMesh(6))};
};

const bool Joined = EggViews::Join<GuardianView>();

}

}
