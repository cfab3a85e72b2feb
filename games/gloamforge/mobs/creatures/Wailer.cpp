/*
 * Drifts a ghost after its networked target and plays its eyes, mouth, tendrils and departure.
 * Events, state changes and shots merely set countdown timers; Move drains them and turns them
 * into shares from 0 to 1 for the helpers that pose the parts. Departure runs on _riseFor, which
 * counts up instead: negative means staying, and once started it fades, lifts and shrinks the
 * model.
 */
#include "games/gloamforge/mobs/CreatureView.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

/// A ghost whose eyes stay shut until it aims. It never walks off: it rises and fades.
class WailerView final : public CreatureView
{
public:
    WailerView(Surroundings& around, const MobNet& mob) : CreatureView(around, mob, {}, MobColors::WailerDust), _last(Feet()) { Weight = 2.5f; }

    void Happens(const StageEventNet& event) override
    {
        if (event.Kind == CraftEventKind::WailerWails)
        {
            _wail = WailSeconds;
            Voice.Cry(*Parts.Body, "wailer.wail", 1.0f, {0.92f, 1.06f}, Heard);
        }
        else if (event.Kind == CraftEventKind::WailerAims)
        {
            // The maximum lengthens the time the eyes stay open but does not cut short a longer
            // one already running.
            _eyesFor = std::max(_eyesFor, 1.1f);
            Around.SoundWithin(44.0f, "wailer.aim", Parts.Eyes->Position(), 0.9f, {0.95f, 1.05f});
        }
        else
            CreatureView::Happens(event);
    }
    bool IsAlwaysDrawn() const override { return true; }
    // It counts as leaving from the moment the rise begins, not just when it ends.
    bool IsLeaving() const override { return CreatureView::IsLeaving() || _riseFor >= 0.0f; }

    std::optional<Vec3> Muzzle() const override { return IsCrumbling() ? std::nullopt : std::optional(Feet() + Up * 1.75f); }
    void Shoots() override
    {
        _spit = SpitSeconds;
        _eyesFor = std::max(_eyesFor, 0.45f);
    }

private:
    static constexpr CreatureVoice::Range Heard{8.0f, 90.0f};
    static constexpr float WailSeconds = 2.2f, SpitSeconds = 0.5f, RiseSeconds = 1.6f;

    void StateChanges(MobState state) override
    {
        CreatureView::StateChanges(state);
        if (state == MobState::Aim)
            _eyesFor = std::max(_eyesFor, 1.1f);
        else if (state == MobState::Rise)
            _riseFor = std::max(_riseFor, 0.0f);
    }
    // Starts the rise if it has not begun and returns true until it is complete. The time itself
    // advances in Move, so Move must keep running meanwhile.
    bool Withdraws() override
    {
        // Turns -1 into 0 but leaves a rise under way where it is, so repeated calls do not
        // restart it.
        _riseFor = std::max(_riseFor, 0.0f);
        return _riseFor < RiseSeconds;
    }

    float Move() override
    {
        const Vec3 now = glm::distance(Feet(), Target()) > 8.0f ? Target() : Zuvo::Approach(Feet(), Target(), 5.0f, Around.Dt);
        Place().SetPose(now, Slerp(Place().Rotation(), Euler(0, TargetYaw, 0), 1.0f - std::exp(-2.5f * Around.Dt)));
        _velocity = Zuvo::Approach(_velocity, (now - _last) / std::max(Around.Dt, 0.0001f), 3.0f, Around.Dt);
        _last = now;

        const bool aims = State() == MobState::Aim;
        // Renewed while it aims, so the eyes stay open a moment after the aim ends.
        if (aims)
            _eyesFor = std::max(_eyesFor, 0.35f);
        for (float* timer : {&_eyesFor, &_spit, &_wail})
            Drain(*timer);
        const bool sees = aims || _eyesFor > 0.0f || _spit > 0.0f;
        Toward(_eyesOpen, sees ? 1.0f : 0.0f, 1.0f / (sees ? 0.22f : 0.45f));
        if (_riseFor >= 0.0f)
            _riseFor += Around.Dt;
        // A negative _riseFor clamps to 0, so a ghost that stays is neither lifted nor faded.
        const float rise = Clamp01(_riseFor / RiseSeconds), spit = Swell(_spit, SpitSeconds);
        // _wail counts down from 2.2: the cry swells over the first 0.3 seconds and dies over the
        // last 0.4. With 2.05 left, 0.15 / 0.3 gives half strength.
        const float wail = _wail > 0.0f ? Clamp01(_wail / 0.4f) * Clamp01((WailSeconds - _wail) / 0.3f) : 0.0f;
        // The mouth begins to glow 0.45 seconds into the aim and is at its full aiming glow after
        // 0.9.
        const float aim = aims ? Clamp01((StateFor - 0.45f) / 0.45f) : 0.0f;

        SetBody({Shake(0.1f, 50.0f), 0.14f * Sway(0.8f), -0.25f * spit});
        Turn(Parts.Body, (aims ? -5.0f * _eyesOpen : 0.0f) - 9.0f * spit - 6.0f * wail + 2.0f * Sway(0.53f), 0, 2.5f * Sway(0.41f, Seed));
        RiseAway(rise);
        // The lids open from a slit of 0.12 height; below that the eyes are hidden altogether.
        Size(Parts.Eyes, _eyesOpen > 0.01f ? Vec3(1, 0.12f + 0.88f * _eyesOpen, 1) : Zero);
        OpenMouth(spit, wail, aim);
        WaveTendrils(rise, 28.0f * std::max(wail, 0.6f * spit));
        const float faint = (1.0f - rise) * (0.42f + 0.1f * _eyesOpen);
        Parts.Faint({faint, faint, faint});
        return (1.0f - rise) * (Around.Calm ? 1.0f : 0.9f + 0.1f * Around.Wave(17.0f));
    }

    /// Up, and thinner and thinner.
    void RiseAway(float share)
    {
        // Height grows with the square of the share, so it leaves slowly: 0.55 at half way, 2.2 at
        // the end. The shrinking belongs to the last 45 percent.
        const float left = 1.0f - SmoothStep((share - 0.55f) / 0.45f), height = 2.2f * share * share;
        // The floor of 0.01 keeps the root's scale from becoming zero.
        const float width = std::max((1.0f - 0.35f * share) * left, 0.01f);
        Parts.Root->SetLocalPosition(Up * height);
        Parts.Root->SetLocalScale({width, std::max((1.0f + 0.15f * share) * left, 0.01f), width});
        // Motes belong to a rise in progress, and are spared when nobody is near enough to see
        // them.
        if (share <= 0.0f || share >= 1.0f || !Around.Near(Feet(), 50.0f))
            return;
        _motes += Around.Dt;
        if (_motes < 0.08f)
            return;
        _motes = 0.0f;
        CraftParticles::Emit(CraftFx::Motes, MobColors::WailerMotes, Scatter(Feet(), 1.4f, height + 0.8f, height + 2.8f), 2);
    }

    /// Tall to wail, round to spit, with fire behind it.
    void OpenMouth(float spit, float wail, float aim)
    {
        // A spit opens the mouth fully, a wail to 0.9 and aiming to 0.3. Fire shows for spit and
        // aim, not for a wail.
        const float open = Clamp01(std::max({0.9f * wail, 0.3f * aim, spit})), fire = std::max(spit, aim);
        const Vec3 tall(0.6f + 0.25f * open, 0.3f + 1.3f * open, 1), round(0.6f + 0.55f * open, 0.3f + open, 1);
        Size(Parts.Mouth, open <= 0.02f ? Zero : wail > spit ? tall : round);
        Size(Parts.MouthFire, fire > 0.02f ? Vec3(0.4f + 0.6f * fire) : Zero);
    }

    /// They trail behind, and open like a flower when it cries.
    void WaveTendrils(float rise, float flare)
    {
        // Taken into the ghost's own frame, so the tendrils trail correctly whichever way it
        // faces. The sway limit of 22 degrees is reached at a speed of about 2.4.
        const Vec3 way = glm::inverse(Place().Rotation()) * _velocity;
        const float pitch = std::clamp(9.0f * way.z, -22.0f, 22.0f), roll = std::clamp(-9.0f * way.x, -22.0f, 22.0f), calm = 1.0f - 0.6f * rise;
        for (int i = 0; i < static_cast<int>(Parts.Tendrils.size()); ++i)
        {
            const auto at = static_cast<float>(i);
            // The product is reduced as a double, before the float loses precision in a long
            // session. 2000 * Pi is 1000 whole turns, and 0.77 of it is 770, so neither sine below
            // jumps at the wrap.
            const float phase = static_cast<float>(std::fmod((1.1 + 0.13 * i) * Around.Now, 2000 * Pi)) + 1.7f * at + Seed;
            // Places the tendrils in a grid of three by three: number 0 flares to (-1, -1), number
            // 4 in the middle not at all, number 8 to (1, 1).
            const float row = flare * static_cast<float>(i / 3 - 1), column = flare * static_cast<float>(i % 3 - 1);
            Turn(Parts.Tendrils[i], calm * (pitch + 9.0f * std::sin(phase) + row), 0, calm * (roll + 7.0f * std::sin(0.77f * phase + 1.3f) + column));
            // Tips share the index of their tendril, so both lists must be equally long. The later
            // phase makes the tip follow the root.
            Turn(Parts.TendrilTips[i], 0.6f * pitch + 14.0f * std::sin(phase - 0.9f), 0, 0.6f * roll + 10.0f * std::sin(0.77f * phase - 0.6f));
        }
    }

    // Adds a last wail at a pitch of 0.6, far below the usual one, to what the base class does.
    void FallApart() override
    {
        CreatureView::FallApart();
        Voice.Cry(*Parts.Body, "wailer.wail", 0.9f, 0.6f, Heard);
        CraftParticles::Emit(CraftFx::Puff, MobColors::WailerMist, Feet() + Up * 2.0f, 14);
        CraftParticles::Emit(CraftFx::Motes, MobColors::WailerMotes, Feet() + Up * 2.0f, 20);
    }

    Vec3 _last, _velocity{0.0f};
    float _eyesOpen = 0.0f;                                     ///< 0..1
    float _eyesFor = 0.0f, _spit = 0.0f, _wail = 0.0f;          ///< Seconds left.
    float _riseFor = -1.0f;                                     ///< Seconds; below 0: it stays.
    float _motes = 0.0f;
};

}

std::unique_ptr<MobView> Kinds::Wailer(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<WailerView>(around, mob);
}

}
