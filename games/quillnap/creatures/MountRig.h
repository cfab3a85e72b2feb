#pragma once

#include "base/Event.h"
#include "games/quillnap/creatures/Creature.h"

namespace Zuvo::Games::Quillnap
{

/// A pet large enough to ride, with legs that trot. Hidden until somebody shows it.
class MountRig final : public Creature
{
public:
    static constexpr float Size = 1.6f;           ///< Size of a grown pet that is ridden.
    static constexpr float Stride = 1.7f;         ///< Metres on each turn of its gait.
    static constexpr float SwingDegrees = 34.0f;

    /// `species` is an index into the catalogue; an unknown one is a grey box.
    MountRig(Object& parent, EggArtKit& kit, int species, Mutation mutation);

    const int Species;
    const Quillnap::Mutation Mutation;

    /// `speed` in metres a second.
    void Pose(const Vec3& feet, const Quat& facing, float speed, bool grounded, float dt);
    Vec3 SaddleWorld() const { return PointOf(0, _saddle, 0); }
    /// No rider's legs reach down its sides.
    bool IsBroad() const { return _isBroad; }

    /// A foot came down: tells where, and whose.
    static Event<const Vec3&, int>& Stepped();

private:
    struct MountLeg
    {
        float Phase;    ///< Diagonal legs go together.
        float Tuck;     ///< In the air front legs fold forward (−1), hind legs backward.
    };
    void Step(float moving);

    std::vector<MountLeg> _legs;    ///< The k-th is bone k + 1.
    Vec3 _saddle{0, 0.4f, 0};
    bool _floats = false, _sideways = false, _isBroad = false;
    float _gait = 0.0f, _time = 0.0f, _speed = 0.0f, _air = 0.0f;
    int _half = -1;
};

}
