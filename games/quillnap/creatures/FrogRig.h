#pragma once

#include <optional>

#include "base/Event.h"
#include "games/quillnap/creatures/Creature.h"

namespace Zuvo::Games::Quillnap
{

/// The hungry frog on its lily pad. It breathes, croaks, catches flies, looks at whoever comes, and burps when it was fed.
class FrogRig final : public Creature
{
public:
    static constexpr float CroakCycle = 6.0f, CroakSeconds = 1.0f, BurpSeconds = 1.4f, TongueSeconds = 0.4f;
    static constexpr float PadHeight = 0.37f;    ///< Height of the pad's top, where it sits.

    FrogRig(Object& parent, EggArtKit& kit);

    /// `target`: the point it looks at, or none.
    void Animate(float dt, const std::optional<Vec3>& target, float dark);
    void Burp();
    /// True once for each burp, when something comes out of its mouth.
    bool TakePuff() { return std::exchange(_puffDue, false); }
    Vec3 Mouth() const;

    // Where its mouth is
    static Event<const Vec3&>& Croaked();
    static Event<const Vec3&>& Burped();

private:
    struct Throat
    {
        float Swollen = 0, Jaw = 0, Lean = 0, Squint = 0;
    };
    float Croak();
    Throat BurpNow();
    float Tongue();
    void LookAt(const std::optional<Vec3>& target, float dt, const Throat& throat);
    bool Burping() const { return _time - _burpAt < BurpSeconds; }

    MaterialPtr _eyes;
    float _time = 0.0f, _burpAt = -100.0f, _tongueAt = -100.0f, _nextTongue = 7.0f;
    int _croaked = -1;    ///< The cycle whose croak was heard last.
    bool _puffed = true, _puffDue = false;
};

}
