/*
 * Shows a zombie with the avatar figure and animator of the platform, changed only by tint and
 * scale. The base class chooses in each frame between Live and Crumble and calls Char while it
 * burns; this class supplies the walk, the lurch, the groans and the colours. In Ember Deep, Live
 * also keeps it partly charred until a real burn takes over.
 */
#include "games/gloamforge/mobs/Kinds.h"
#include "games/gloamforge/mobs/NightMob.h"
#include "platform/avatar/AvatarAnimator.h"
#include "platform/avatar/AvatarFactory.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

using namespace Platform;

/// A player's figure, gone green.
class ZombieView final : public NightMob
{
public:
    // The first groan is put off by a random time, so zombies that appear together don't groan
    // together.
    ZombieView(Surroundings& around, const MobNet& mob)
        : NightMob(around, mob, "Zombie"), _rig(AvatarFactory::Create(Place(), {}, true)), _animator(_rig->Owner().Add<AvatarAnimator>()),
          _nextGroan(around.Now + Uniform(2.0f, 8.0f))
    {
        _animator->Rig = _rig;
    }

    void Happens(const StageEventNet& event) override
    {
        if (event.Kind == CraftEventKind::ZombieHit)
        {
            _swing = 0.25f;
            Around.Sound("hit", Feet(), 0.6f, {0.85f, 1.05f});
        }
        else if (event.Kind == CraftEventKind::ZombieAttacks)
        {
            _swing = 0.4f;
            Around.Sound("zombie.hit", Feet(), 0.7f, {0.9f, 1.1f});
        }
        else
            NightMob::Happens(event);
    }

private:
    void Live() override
    {
        Follow(1e9f, 10.0f);
        _animator->Speed = Speed;
        if (_swing > 0.0f)
        {
            // Drained before the turn, so the last turn is by exactly 0 and leaves the figure
            // upright. A lurch of 0.4 s runs through 15 × 0.4 = 6 radians, almost a whole sway;
            // one of 0.25 s through little more than half.
            Drain(_swing);
            Turn(&_rig->Owner(), 12.0f * std::sin(15.0f * _swing));
        }
        if (Around.Now > _nextGroan)
        {
            _nextGroan = Around.Now + Uniform(5.0f, 11.0f);
            Around.Sound("zombie.groan", Feet(), 0.55f, {0.85f, 1.1f});
        }
        // Live still runs during a burn, right after Burn has set the colour. Without the second
        // test Scorch would paint over it.
        if (Around.Is(Logic::Realm::EmberDeep) && BurnShare() == 0.0f)
            Scorch();
    }

    /// In the ember realm they smoulder all the time.
    void Scorch()
    {
        Char(0.55f);
        if (Around.Now < _nextEmber)
            return;
        _nextEmber = Around.Now + Uniform(0.5f, 1.3f);
        if (Around.Near(Feet(), 24.0f))
            CraftParticles::Emit(CraftFx::Embers, MobColors::Ember, Scatter(Feet(), 0.3f, 0.4f, 1.7f), 1);
    }

    void StartBurn() override
    {
        if (BurnShare() == 0.0f && !IsCrumbling())
            Around.Sound("zombie.groan", Feet() + Up, 0.6f, {1.15f, 1.3f});
        NightMob::StartBurn();
    }
    void Char(float share) override { Tint(Lerp(White, MobColors::Charred, share)); }
    // Ends at 4 % of its size and not at 0; halfway through it is 0.52.
    void Crumble(float share) override { _rig->Owner().SetLocalScale(Vec3(1.0f - 0.96f * share)); }
    void Vanish(float colours, float size) override
    {
        // Alpha is put back to 1, so it darkens and stays opaque.
        Tint((White * colours).WithAlpha(1.0f));
        _rig->Owner().SetLocalScale(Vec3(size));
    }
    // Live no longer runs once it crumbles, so the animator would otherwise keep the last speed
    // and walk on.
    void Silence() override { _animator->Speed = 0.0f; }
    float BodyHeight() const override { return 1.8f; }
    Color DustColor() const override { return Around.Is(Logic::Realm::EmberDeep) ? MobColors::Ash : MobColors::ZombieDust; }

    void Tint(const Color& color) const
    {
        if (_rig->Skin)
            _rig->Skin->SetColor(color);
    }

    // Has to stay declared before the animator, which is added to the rig's owner: members are
    // initialised in the order of their declaration.
    Ref<AvatarRig> _rig;
    Ref<AvatarAnimator> _animator;
    float _swing = 0.0f;    ///< Seconds left of a lurch.
    double _nextGroan, _nextEmber = 0.0;
};

}

std::unique_ptr<MobView> Kinds::Zombie(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<ZombieView>(around, mob);
}

}
