/*
 * Builds a ridden pet and moves it from the speed and place its caller passes in each frame. Pose
 * smooths that input into speed, air and gait, and everything that swings or bobs is derived from
 * these three. Pets that float leave Pose early, so they neither swing legs nor raise Stepped.
 */
#include "games/quillnap/creatures/MountRig.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr float BroadBack = 0.55f;    ///< Metres, before the mount grows to its size.

std::string NameOf(int species)
{
    const Logic::Species* known = SpeciesCatalog::At(species);
    return "Mount " + (known ? std::string(known->Id) : std::to_string(species));
}

}

MountRig::MountRig(Object& parent, EggArtKit& kit, int species, Quillnap::Mutation mutation)
    : Creature(parent, NameOf(species)), Species(species), Mutation(mutation)
{
    RigBuilder b(*Model, kit);
    if (const Logic::Species* known = SpeciesCatalog::At(species))
    {
        const PetModels::MountFrame frame = PetModels::BuildMount(b, *known, mutation);
        _saddle = frame.Saddle;
        _isBroad = frame.BackWidth > BroadBack;
        _floats = PetModels::Floats(known->Family);
        _sideways = known->Family == Family::Reptile || known->Family == Family::Bug;
        for (const Vec3& pivot : frame.LegPivots)
        {
            // Front left and hind right get phase 0, the other two Pi. Pose turns bone i + 1 for
            // leg i, so no other bone may come before the legs.
            const bool front = pivot.z > 0.001f, left = pivot.x < 0;
            b.AddBone("Leg" + std::to_string(_legs.size()), 0, pivot);
            _legs.push_back({.Phase = front == left ? 0 : Pi, .Tuck = front ? -1.0f : 1.0f});
        }
    }
    else
        b.Box({0, 0.25f, 0}, {0.4f, 0.5f, 0.6f}, 0xCCCCCC);
    Wear(b, Bounds::FromCenter({0, 0.6f, 0}, {2.2f, 2, 2.6f}));
    Root->SetLocalScale(Vec3(Size));
    Show(false);
}

// Shared by all mounts and made on first use, so a listener can be added before any mount exists.
Event<const Vec3&, int>& MountRig::Stepped()
{
    static Event<const Vec3&, int> stepped;
    return stepped;
}

void MountRig::Pose(const Vec3& feet, const Quat& facing, float speed, bool grounded, float dt)
{
    if (!Model)
        return;
    dt = std::clamp(dt, 0.0f, 0.1f);
    _time += dt;
    _speed = Approach(_speed, std::isfinite(speed) ? std::max(0.0f, speed) : 0, 8, dt);
    _air = MoveTowards(_air, !grounded, dt * (grounded ? 8 : 6));
    Root->SetPose(feet, facing);
    // At 3.4 m/s the gait makes two turns a second, which is four half turns and so four calls of
    // Stepped.
    _gait = Wrap(_gait + dt * _speed / Stride * 2 * Pi, 2 * Pi);
    const float moving = Clamp01(_speed / 1.5f), sway = moving * std::sin(_gait);
    if (_floats)
        return Hold(0.22f + 0.05f * std::sin(2.2f * _time), 8 * moving, 0, 4 * std::sin(1.5f * _time));

    Step(moving);
    Hold((1 - _air) * std::abs(sway) * (_legs.empty() ? 0.12f : 0.05f), 4 * moving - 6 * _air, 0, 2 * sway);
    for (size_t i = 0; i < _legs.size(); ++i)
    {
        // The swing fades out in the air while the tuck fades in: at _air = 1 a front leg is held
        // at -28 degrees, a hind leg at 28.
        const float swing = (1 - _air) * moving * std::sin(_gait + _legs[i].Phase) * SwingDegrees;
        const int bone = static_cast<int>(i) + 1;
        _sideways ? Turn(bone, 0, swing) : Turn(bone, swing + 28 * _air * _legs[i].Tuck);
    }
}

void MountRig::Step(float moving)
{
    const int half = _gait >= Pi;
    if (half != _half && _half >= 0 && moving > 0.3f && _air < 0.5f && !_legs.empty())
        Stepped().Raise(Root->Position(), Species);
    // Kept up to date even when no step is told, or landing could report a half turn that passed
    // in the air. The initial -1 mutes the first frame.
    _half = half;
}

}
