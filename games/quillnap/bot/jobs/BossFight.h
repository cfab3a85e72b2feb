#pragma once

#include "games/quillnap/bot/jobs/Dodge.h"
#include "games/quillnap/bot/jobs/JobFamily.h"

namespace Zuvo::Games::Quillnap
{

/// The fight at a rift: a bot goes there in time, shoots the boss's open parts from a spot of its own, and steps out of every strike.
class BossFight final : public JobFamily
{
public:
    explicit BossFight(EggBotBrain& brain) : JobFamily(brain) {}

    bool RiftNow();
    void RiftAct();
    /// It is in the fight: it neither leaves for a train nor stops to think.
    bool InArena(float margin) const { return _self.Is(Job::Rift) && Rift().InArena(_view.Position, margin); }

private:
    const RiftNet& Rift() const { return _view.Room.Rift; }
    void GiveUp(std::string_view why);

    void Fight(int part);
    /// The one to shoot; none between two phases.
    std::optional<int> PickPart();

    // Where to stand, for a part or, before the fight, for none
    void PickSpot(const std::optional<int>& part);
    bool SpotGood(const std::optional<int>& part) const;
    int Crowd(const Vec3& p) const;
    /// When two bots stand on one spot, one of them moves.
    bool MustMakeRoom() const;

    // Strikes
    bool DodgeStrikes();
    bool Threatened(const Vec3& p, float margin) const;
    /// When the beam comes over a point; infinite when it won't.
    double BeamReaches(const Vec3& p, float margin) const;
    Vec3 SafePoint(const Vec3& from, double timeLeft) const;
    Vec3 LastResort(const Vec3& from) const;

    int _rift = -1, _gaveUp = -1;    ///< Numbers of rifts.
    std::optional<int> _part;
    std::optional<Vec3> _spot;
    double _spotAt = 0.0;
    bool _moving = false;
    Dodge _dodge;
};

}
