#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float InFront = 1.5f;     // metres from its middle toward the camera, or it would stick in it
constexpr float FullSizeAt = 14;    // metres from the camera; from farther off it stays as large on the screen

/// A golden ring on whatever the slingshot can hit in a fight: the boss's open parts, drones, and beyond the portal pumpkin heads.
class TargetMarks final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        if (!now.Me)
            return;
        if (now.Space == EggSpace::Dimension)
            for (int i = 0; i < Room.Monsters.Count(); ++i)
                if (Room.Monsters[i].Alive())
                    Mark(Room.Monsters[i].AimAt(now.Now), i, now);
        if (!now.InValley())
            return;
        const RiftNet& rift = Room.Rift;
        for (int part = 0; part < RiftNet::PartCount; ++part)
            if (rift.PartOpen(part))
                Mark(rift.PartPoint(part, now.Now), part, now);
        if (Room.Raid->On())
            for (int i = 0; i < Room.Drones.Count(); ++i)
                if (Room.Drones[i].Flying())
                    Mark(Room.Drones[i].PositionAt(now.Now), i, now);
    }

private:
    void Mark(const Vec3& at, int i, const Moment& now)
    {
        if (glm::distance(at, now.Me->Feet()) > Logic::RiftRules::Range)
            return;
        const Vec3 toEye = now.Eye.At - at;
        const float size = std::max(glm::length(toEye) / FullSizeAt, 1.0f) * (0.75f + 0.06f * std::sin(5 * now.Time + i));
        for (const float ring : {1.0f, 0.92f})    // one alone is thin on a phone
            _rings.Add(at + Normalize(toEye) * InFront, now.Eye.Turn * Euler(-90, 0, 0), {ring * size, 1, ring * size});
    }

    InstanceBatch& _rings = Stage.Batch(Kit.RingMesh(), Kit.StarLight);
};

const bool Joined = EggViews::Join<TargetMarks>();

}

}
