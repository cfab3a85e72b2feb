#pragma once

#include <optional>

#include "engine/navigation/NavigationAgent.h"
#include "games/survival/logic/creatures/Steering.h"
#include "games/survival/logic/mission/Survivor.h"

namespace Zuvo::Games::Survival
{

using namespace Logic;

/// How a creature walks. Metres, degrees a second, m/s².
struct Gait
{
    float Radius, Height;
    float AngularSpeed, Acceleration;
    float StoppingDistance = 0.3f;
    AvoidanceQuality Avoidance = AvoidanceQuality::Low;
    bool SlipsThrough = false;    ///< Barricades don't hold it up.
};

/// What a survivor deals to a creature.
struct Blow
{
    float Damage;
    float Stun;    ///< Seconds.
    const Survivor& By;
    Vec3 From;
};

/// The body of whatever lives in the forest, on the server: it walks the ground, falls and lies for a moment when it dies, and
/// says when its mind is due. What the mind then wants comes back as a command.
class Creature
{
public:
    static constexpr float ThinkSeconds = 0.2f;
    static constexpr float FallSeconds = 1.6f;
    /// A goal that moves by less keeps the way it has.
    static constexpr float SameGoal = 0.75f;
    static constexpr float NearMesh = 8;    ///< Metres from a planned place to the ground there.

    /// Creatures think in five groups, by their id, so that no step has to think for all.
    Creature(Object& body, const Gait& gait, int id = 0);

    void SetGait(const Gait& gait);
    Object& Body() const { return _agent->Owner(); }
    Vec3 Position() const { return Body().Position(); }
    float Yaw() const;
    /// The flat direction of its next steps; none while it has nowhere to go.
    std::optional<Vec3> Way() const;

    /// After each step: the seconds to think about, when it is time.
    std::optional<float> NextThought(float dt);
    template <typename Command>
    void Obey(const Command& command)
    {
        command.Move == AnimalMove::MoveTo ? Go(command.Destination, command.Speed) : Stop();
    }
    void Go(const Vec3& goal, float speed, float sameGoal = SameGoal);
    void Stop();

    /// It falls.
    void Die();
    /// At once, without a fall.
    void Vanish();
    bool IsGone() const { return _gone; }
    void ComeBack(const Vec3& place);

    uint8_t Attacks = 0;    ///< Keeps counting.

private:
    Ref<NavigationAgent> _agent;
    std::optional<Vec3> _goal;
    float _sinceThought;
    std::optional<float> _falling;    ///< Seconds left.
    bool _gone = false;
};

}
