/*
 * Keeps one rig for each rider and sets it under the player in Pose, which runs through the
 * agents, finds or makes their ride, and shows it. A ride that no agent claimed in this pass is
 * erased, and its rig with it. Seat then bends the rider's own bones to fit the mount. Draw has
 * nothing left to do, as the rigs are made under the stage's root and not added as instances.
 */
#include "games/quillnap/creatures/MountRig.h"
#include "games/quillnap/session/ThiefBody.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float Range = 200;
constexpr float GrowSeconds = 0.35f;
constexpr float SmallestSize = 0.6f, LargestSize = 1.6f;    // of a mount, as a factor

/// A grown mount is there at once; a new one jumps up, a little too far.
float Grown(float share) { return share >= 1 ? 1 : 0.35f + 0.65f * share + 0.12f * std::sin(Pi * share); }

/// The pets that players ride, and how players sit on them.
class MountView final : public EggView
{
public:
    using EggView::EggView;

    void Pose(const Moment& now) override
    {
        for (auto& [rider, ride] : _rides)
            ride.Ridden = false;
        // RideOf takes the value out of Mount and builds a rig for its species, so both have to be
        // checked before it is called.
        for (const EggAgent* a : EggAgent::All())
            if (a->IsSpawned() && a->Riding() && SpeciesCatalog::At(a->Mount->Species))
                Show(*a, RideOf(*a, now.Time), now);
        std::erase_if(_rides, [](const auto& entry) { return !entry.second.Ridden; });
    }
    void Draw(const Moment&) override {}

    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        // A rider without a ride is no loss here: RideOf sets the time itself when it makes one.
        if (e.Kind == EggEventKind::Mounted)
            if (const auto ride = _rides.find(e.Who()); ride != _rides.end())
                ride->second.Since = now.Time;
    }

private:
    struct Ride
    {
        std::unique_ptr<MountRig> Rig;
        float Since = 0;
        bool Ridden = false;
    };

    /// A rider who changes to another mount doesn't wait for it to grow.
    Ride& RideOf(const EggAgent& a, float time)
    {
        const MountNet& mount = a.Mount.Value();
        // The number comes from the net state; one beyond the known mutations becomes the last of
        // them.
        const auto mutation = static_cast<Mutation>(std::min<int>(mount.Mutation, Mutations::Count - 1));
        // The key is the rider and not the mount, so after a change the entry and its Since remain
        // and just the rig is built anew.
        const auto [entry, isNew] = _rides.try_emplace(a.ObjectId());
        Ride& ride = entry->second;
        if (isNew)
            ride.Since = time;
        if (!ride.Rig || ride.Rig->Species != mount.Species || ride.Rig->Mutation != mutation)
            ride.Rig = std::make_unique<MountRig>(Stage.Root, Kit, mount.Species, mutation);
        ride.Ridden = true;
        return ride;
    }

    static void Show(const EggAgent& a, Ride& ride, const Moment& now)
    {
        const Vec3 feet = a.Feet();
        // A rig out of range is hidden but kept, and is spared the posing below.
        ride.Rig->Show(now.Eye.Near(feet, Range));
        if (!ride.Rig->Shown())
            return;
        // A size of 0 means none was given and counts as 1; others are held between 0.6 and 1.6.
        const float size = a.Mount->Size ? std::clamp(a.Mount->SizeFactor(), SmallestSize, LargestSize) : 1;
        ride.Rig->Root->SetLocalScale(Vec3(MountRig::Size * size * Grown(Clamp01((now.Time - ride.Since) / GrowSeconds))));
        const AvatarAnimator* figure = a.Player()->Animator();
        const float speed = figure ? figure->Speed : 0;
        ride.Rig->Pose(feet, ThiefBody::Facing(a), speed, !figure || figure->Grounded, now.Delta);
        const AvatarRig* rider = a.Player()->Rig();
        // A stunned rider isn't seated, so their bones are left as they are.
        if (rider && rider->HasBones() && now.Now >= a.StunnedUntil)
            Seat(*rider, *ride.Rig, ThiefBody::Facing(a), a.Carrying(), speed, now.Time);
    }

    static void Seat(const AvatarRig& rider, const MountRig& mount, const Quat& facing, bool carrying, float speed, float time)
    {
        // Half haste at speed 4: the hips then tip by 2 degrees and the spine by 8 + 5 = 13.
        const float haste = Clamp01(speed / 8);
        const bool broad = mount.IsBroad();    // then the legs lie on its back
        rider.Hips->SetPose(mount.SaddleWorld() + Up * ((broad ? 0.12f : 0.04f) + 0.02f * haste * std::sin(9 * time)),
                            facing * Euler(4 * haste, 0, 0));
        const auto turn = [](const Ref<Object>& bone, float pitch, float roll = 0)
        {
            // Single bones may be missing, and those are passed over. The hips above are used
            // unchecked, so call this just for a rig that has bones.
            if (bone)
                bone->SetLocalRotation(Euler(pitch, 0, roll));
        };
        turn(rider.Spine, 8 + 10 * haste);
        turn(rider.Chest, 2 * std::sin(1.6f * time));
        turn(rider.LegL, broad ? -92 : -72, -26);
        turn(rider.LegR, broad ? -92 : -72, 26);
        for (const Ref<Object>& shin : {rider.ShinL, rider.ShinR})
            turn(shin, broad ? 8 : 84);
        for (const Ref<Object>& foot : {rider.FootL, rider.FootR})
            turn(foot, -12);
        // Arms that carry something keep the pose they have.
        if (carrying)
            return;
        turn(rider.ArmL, -50, -10);
        turn(rider.ArmR, -50, 10);
        for (const Ref<Object>& forearm : {rider.ForearmL, rider.ForearmR})
            turn(forearm, -36);
    }

    std::map<uint64_t, Ride> _rides;    // by the rider's object
};

const bool Joined = EggViews::Join<MountView>();

}

}
