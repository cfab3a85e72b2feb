#pragma once

#include "games/gloamforge/mobs/MobView.h"

namespace Zuvo::Games::Gloamforge
{

/// What burns in the sun and crumbles when it dies: zombies and all creatures.
class NightMob : public MobView
{
public:
    void Happens(const StageEventNet& event) override;
    bool IsLeaving() const override { return MobView::IsLeaving() || _crumbleFor >= 0.0f || _burnFor >= 0.0f; }

protected:
    NightMob(Surroundings& around, const MobNet& mob, const char* name);

    void Pose() final;
    void StateChanges(MobState state) override;
    bool Leaves() override;

    /// As long as it neither crumbles nor has gone.
    virtual void Live() = 0;
    /// It has just died: what flies about, and how that sounds.
    virtual void FallApart();
    /// `share`: how much of its time is over, 0 up to 1.
    virtual void Crumble(float share) = 0;
    /// How black it is: 0 up to 1.
    virtual void Char(float share) = 0;
    virtual float BodyHeight() const = 0;
    virtual Color DustColor() const = 0;
    virtual void StartBurn();
    /// When it went neither by fire nor by force. True as long as it still shows.
    virtual bool Withdraws() { return false; }

    float BurnShare() const { return _burnFor < 0.0f ? 0.0f : Clamp01(_burnFor / BurnSeconds); }
    bool IsCrumbling() const { return _crumbleFor >= 0.0f; }

private:
    static constexpr float BurnSeconds = 1.2f, CrumbleSeconds = 1.2f;

    void StartCrumble();
    void Burn();
    void Smolder();

    float _crumbleFor = -1.0f, _burnFor = -1.0f;    ///< Seconds; below 0: not yet.
    float _smoke = 0.0f;
};

}
