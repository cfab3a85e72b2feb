#pragma once

#include "games/gloamforge/creatures/CreatureModels.h"
#include "games/gloamforge/mobs/CreatureVoice.h"
#include "games/gloamforge/mobs/Kinds.h"
#include "games/gloamforge/mobs/NightMob.h"

namespace Zuvo::Games::Gloamforge
{

/// A creature with a model of its own. Each kind says in `Move` how it stands, walks and strikes.
class CreatureView : public NightMob
{
public:
    void Happens(const StageEventNet& event) override;
    void SeesHurt(const Vec3& at) override;

protected:
    /// How it sounds when it strikes, and how long that takes.
    struct Blow
    {
        const char* Sound = "zombie.hit";
        float Volume = 0.7f;
        FloatRange Pitch{0.75f, 0.9f};
        float Seconds = 0.4f;
        bool Reaches = false;       ///< It strikes whenever a player beside it is hurt.
    };

    CreatureView(Surroundings& around, const MobNet& mob, const Blow& blow, const Color& dust);

    /// Poses its bones for this frame. The answer is how much it glows, 0..1.
    virtual float Move() = 0;
    virtual void Lunge();
    virtual bool MayStrike() const { return Attack <= 0.0f; }

    // What many of them do alike
    /// `length`: metres for a double step. True when a foot has just come down.
    bool Stride(float length);
    /// Legs with knees, at some share of a full step. The answer is how far they swing. The body comes down as they part, so that
    /// one foot always stands on the ground.
    float Walk(float share, float swing, float bend);
    /// How much the body shakes from a blow.
    float Shake(float strength, float rate = 55.0f) const { return Hurt > 0.0f ? strength * std::sin(rate * Hurt) : 0.0f; }
    void SetBody(const Vec3& offset) const { Parts.Body->SetLocalPosition(Parts.BodyRest + offset - Up * _parted); }
    /// 0 up to 1 as the strike goes on.
    float StrikeShare() const { return Attack > 0.0f ? 1.0f - Attack / _blow.Seconds : 0.0f; }
    float StrikeSwell() const { return Swell(Attack, _blow.Seconds); }

    /// Two bones reach for a point, the joint toward another. `share`: how far they leave their present pose.
    struct Arm
    {
        Object *Upper, *Lower;
        float UpperLength, LowerLength;
    };
    void Reach(const Arm& arm, const Vec3& target, const Vec3& pole, float share) const;
    /// Turns a bone that hangs down so that it points that way.
    void Point(Object& bone, const Vec3& rest, const Vec3& way, float share = 1.0f) const;

    void Silence() override;
    void Live() final;
    void Char(float) override {}
    void Crumble(float share) override;
    void Vanish(float colours, float size) override;
    float BodyHeight() const override { return Parts.Height; }
    Color DustColor() const override { return _dust; }

    CreatureModels::Parts Parts;
    CreatureVoice Voice;            ///< Its cries.
    CreatureVoice Hum;              ///< What else is heard of it all the time.
    double NextSound;
    float Weight = 0.0f;            ///< How a dead one drops from the air, m/s².
    float Gait = 0.0f;              ///< Radians
    float StateFor = 0.0f;          ///< Seconds since its state has changed.

    void StateChanges(MobState state) override
    {
        StateFor = 0.0f;
        NightMob::StateChanges(state);
    }

private:
    Color LitColor() const { return Lerp(White, MobColors::Charred, BurnShare()); }

    const Blow _blow;
    const Color _dust;
    float _fall = 0.0f;             ///< Metres a second
    float _parted = 0.0f;           ///< Metres that the body is lower for it.
};

}
