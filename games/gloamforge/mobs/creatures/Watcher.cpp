/*
 * Shows a tall mob that teleports, carries blocks and reacts to being looked at. Move blends its
 * poses by two levels: _stare, worked out locally from the player's gaze, and _angry, which
 * follows the networked state. The order in Move matters: the chest is posed before the arms, and
 * Carry comes after SwingArms because it places the hands on a block that hangs from the chest.
 * Blinks come from events, from jumps that Follow reports and from disappearing.
 */
#include "games/gloamforge/creatures/EffectModels.h"
#include "games/gloamforge/mobs/CreatureView.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

/// Nobody should look at it. Whoever does sees it look back before it gets angry.
class WatcherView final : public CreatureView
{
public:
    // Whether it was day is recorded at creation and does not change; the stare range depends on
    // it later.
    WatcherView(Surroundings& around, const MobNet& mob)
        : CreatureView(around, mob, {.Reaches = true}, MobColors::WatcherMotes), _bornByDay(around.IsDay)
    {
    }

    void Happens(const StageEventNet& event) override
    {
        if (event.Kind == CraftEventKind::WatcherAngry)
        {
            Voice.Cry(*Parts.Head, "watcher.scream", 1.0f, {0.96f, 1.04f}, {2.0f, 36.0f});
            // Anger starts at least half way up at once, and Move eases the rest.
            _angry = std::max(_angry, 0.5f);
        }
        else if (event.Kind == CraftEventKind::WatcherBlink)
        {
            Blink(event.At, 16, 0.9f, {0.95f, 1.05f});
            // Remembered so that a withdrawal right after this does not show the same blink twice.
            _blinkedAt = Around.Now;
        }
        else
            CreatureView::Happens(event);
    }

private:
    /// It is gone from there, or comes to be there.
    static void Blink(const Vec3& feet, int motes, float volume, const FloatRange& pitch)
    {
        CraftParticles::Emit(CraftFx::Motes, MobColors::WatcherMotes, feet + Up * 1.5f, motes);
        Surroundings::Sound("watcher.blink", feet + Up * 1.5f, volume, pitch);
    }
    // Returns false at once: the blink is the whole farewell and there is nothing more to play.
    bool Withdraws() override
    {
        if (Around.Now - _blinkedAt >= 0.5)
            Blink(Feet(), 18, 0.8f, 0.95f);
        return false;
    }
    // Replaces the base class's falling apart; it vanishes in a larger, deeper blink.
    void FallApart() override { Blink(Feet(), 32, 0.9f, 0.8f); }
    void Silence() override
    {
        CreatureView::Silence();
        if (_carried)
            _carried->SetActive(false);
    }

    float Move() override
    {
        // A true result is treated as an arrival out of nowhere: it restarts the thin shape and
        // blinks at the new place.
        if (Follow(3.0f, 9.0f))
        {
            _appear = AppearSeconds;
            Blink(Feet(), 14, 0.8f, {1.02f, 1.12f});
        }
        const bool isAngry = State() == MobState::Angry;
        Toward(_angry, isAngry ? 1.0f : 0.0f, isAngry ? 5.0f : 1.2f);
        Drain(_appear);
        // Out of nothing it comes thin and tall.
        const float thin = _appear / AppearSeconds;
        // Right after arriving it is 0.4 wide and 1.12 tall, and is back to its own shape when
        // _appear has run out.
        Parts.Root->SetLocalScale({1.0f - 0.6f * thin, 1.0f + 0.12f * thin, 1.0f - 0.6f * thin});

        Stride(2.4f);
        const float step = Walk(Clamp01(Speed / 4.5f), 24.0f, 30.0f);
        SetBody({Shake(0.06f), 0, 0});
        Turn(Parts.Chest, 4.0f + 10.0f * _angry, 0, 2.0f * Sway(0.5f));
        SwingArms(step);
        Carry();
        Stare();
        HumAlong(isAngry);
        return Lerp(0.7f + 0.25f * _stare, Around.Calm ? 0.95f : 0.9f + 0.1f * Around.Wave(23.0f), _angry);
    }

    void SwingArms(float step)
    {
        const float idle = 3.0f * Sway(0.8f), tremble = 8.0f * _angry * Around.Wave(9.0f);
        // The arms swing against each other while calm and blend toward a trembling reach at -72
        // degrees as anger grows.
        Turn(Parts.ArmL, Lerp(idle - 0.35f * step, tremble - 72.0f, _angry), -10.0f * _angry, -3.0f - 10.0f * _angry);
        Turn(Parts.ArmR, Lerp(0.35f * step - idle, -72.0f - tremble, _angry), 10.0f * _angry, 3.0f + 10.0f * _angry);
        Turn(Parts.ForeL, -6.0f - 18.0f * _angry);
        Turn(Parts.ForeR, -6.0f - 18.0f * _angry);
        // A strike overrides the right arm's pose from above. The arm comes down from -160 to -30
        // degrees between a quarter and three quarters of the strike.
        if (Attack > 0.0f)
            Turn(Parts.ArmR, -160.0f + 130.0f * SmoothStep((StrikeShare() - 0.25f) * 2.0f), -10, 8);
    }

    /// The stage's own test, for the player here.
    bool IsLookedAt() const
    {
        using namespace Logic;
        // Without a gaze, a generated world or leave to anger it, the answer is no.
        if (!Around.Gaze || !Around.MayAnger || !Around.Gen)
            return false;
        // Daylight counts if it was day when this view was created and still is.
        const float far = Gaze::StareFarFor(Around.Spec, Around.Fog, _bornByDay && Around.IsDay);
        return Gaze::LooksAt(Around.Gen->World, *Around.Gaze, Feet(), far, Gaze::StareUsesPitch(Around.Spec));
    }
    void Stare()
    {
        // The gaze test comes last, so it is skipped while the mob is angry or the awe still
        // lasts.
        const bool held = State() != MobState::Angry && Around.Now >= Around.AweUntil && IsLookedAt();
        // Held, the stare fills in StareSeconds; let go, it empties within one second. The head
        // therefore turns gradually and does not flip on a brief glance.
        _stare = Clamp01(_stare + (held ? Around.Dt / Logic::Gaze::StareSeconds : -Around.Dt));
        const float yaw = Around.Gaze && _stare > 0.0f ? std::clamp(HeadingTo(Place(), Around.Gaze->Eye), -70.0f, 70.0f) : 0.0f;

        const Quat idle = Euler(4.0f + 5.0f * Around.Wave(0.33f), 10.0f * Sway(0.21f), 7.0f * Sway(0.27f));
        const Quat angry = Euler(-6.0f + 4.0f * Around.Wave(41.0f), 5.0f * Around.Wave(37.0f), 9.0f * Around.Wave(29.0f));
        // Stare blends idle into looking back, then anger blends over both, so at full anger the
        // stare no longer shows in the head's pose.
        Parts.Head->SetLocalRotation(Slerp(Slerp(idle, Euler(-4, yaw, 16), SmoothStep(_stare)), angry, _angry));
        const float wide = 1.0f + 0.15f * _stare + 0.35f * _angry;
        Size(Parts.Eyes, {wide, wide, 1});
        const float mouth = (0.55f + 0.45f * std::abs(Around.Wave(6.5f))) * _angry;
        Size(Parts.Mouth, mouth > 0.01f ? Vec3(1, mouth, 1) : Zero);
    }

    void HumAlong(bool isAngry)
    {
        if (Around.Now < NextSound || !Around.Near(Feet(), 30.0f))
            return;
        const float pitch = isAngry ? 1.12f : 1.0f;
        Hum.Cry(*Parts.Head, "watcher.hum", isAngry ? 0.95f : 0.7f, {pitch * 0.96f, pitch * 1.04f}, {3.0f, 48.0f});
        // Waits for the length of the hum just begun plus a pause, so hums do not overlap; 3
        // seconds stand in when no length is known.
        NextSound = Around.Now + (Hum.Seconds() > 0.0 ? Hum.Seconds() : 3.0) + Uniform(0.3f, 1.8f);
    }

    /// In both hands, whatever was dug near it.
    void Carry()
    {
        const bool carries = State() == MobState::Carry;
        if (_carried)
            _carried->SetActive(carries);
        if (!carries)
            return;
        const float unit = Parts.Unit;
        // During the first two seconds it keeps asking which block was taken nearby, and without
        // an answer keeps the one it had, at first Dirt.
        if (StateFor < 2.0f)
            _block = Around.TakenNear(Feet()).value_or(_block);
        // The part is made at the first carry and afterwards just shown or hidden.
        if (!_carried)
            _carried = &Platform::Build::Part(*Parts.Chest, "Carried", EffectModels::BlockMesh(_block),
                                              EffectModels::AtlasMaterial(Around.Spec ? Around.Spec->Biome : Logic::Biome::Meadow),
                                              {0, -5.0f * unit, 14.0f * unit}, Vec3(0.6f));
        // Set anew while carrying, so a block found late, or a different one next time, replaces
        // the mesh.
        _carried->Get<MeshRenderer>()->Mesh = EffectModels::BlockMesh(_block);

        const Quat frame = Parts.Root->Rotation();
        const Vec3 side = frame * Right * 0.34f, at = _carried->Position();
        const float upper = 12.6f * unit, lower = 13.2f * unit;
        // The hands go 0.34 to either side of the block's middle. The third argument is a point
        // outward and below the shoulder.
        Reach({Parts.ArmL, Parts.ForeL, upper, lower}, at - side, Parts.ArmL->Position() + frame * Vec3(-0.5, -0.4, -0.2), 1.0f);
        Reach({Parts.ArmR, Parts.ForeR, upper, lower}, at + side, Parts.ArmR->Position() + frame * Vec3(0.5, -0.4, -0.2), 1.0f);
    }

    static constexpr float AppearSeconds = 0.3f;

    const bool _bornByDay;
    float _angry = 0.0f, _stare = 0.0f;    ///< 0..1
    float _appear = 0.0f;                  ///< Seconds left.
    double _blinkedAt = -10.0;
    // Null until the first carry, so Silence and Carry test it.
    Object* _carried = nullptr;
    Logic::Block _block = Logic::Block::Dirt;
};

}

std::unique_ptr<MobView> Kinds::Watcher(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<WatcherView>(around, mob);
}

}
