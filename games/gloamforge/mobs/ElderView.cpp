/*
 * Shows the tall silent figure that climbs from the ground, turns to the viewer, roars, takes a
 * player, and ends by sinking or falling to dust. State changes and stage events start timers;
 * Pose then works through them, and Leaves reports whether the ending is still under way. A fall,
 * once begun, has precedence over the rest. As the timers advance in Pose, the view must keep
 * being animated until Leaves answers false.
 */
#include "games/gloamforge/creatures/SilentHeadModel.h"
#include "games/gloamforge/mobs/CreatureVoice.h"
#include "games/gloamforge/mobs/Kinds.h"
#include "games/gloamforge/mobs/MobView.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge
{

using Platform::Logic::Flat::LengthXZ;

namespace
{

/// Nine metres of silence. It rises from the ground, and moves only while the player here looks elsewhere: then they hear it.
class ElderView final : public MobView
{
public:
    ElderView(Surroundings& around, const MobNet& mob)
        : MobView(around, mob, "ElderSilent"), _model(SilentHeadModel::BuildElder(Place())), _dust(around.GroundColor(mob.Position()))
    {
        Face(1.0f);
    }

    void Happens(const StageEventNet& event) override
    {
        switch (event.Kind)
        {
        case CraftEventKind::PlayerTaken:
            _reach = ReachSeconds;
            break;
        case CraftEventKind::ElderRoars:
            if (event.Detail().HeartsLeft() > 0 && _fallFor < 0.0f)
                Roar();
            break;
        case CraftEventKind::ElderFalls:
            StartFall();
            break;
        case CraftEventKind::ElderGone:
            StartSink();
            break;
        default:
            MobView::Happens(event);
        }
    }
    bool IsAlwaysDrawn() const override { return true; }
    // Counting a fall as leaving keeps MobView::Lingers from turning it into a drop into the void
    // halfway.
    bool IsLeaving() const override { return MobView::IsLeaving() || _fallFor >= 0.0f; }

private:
    static constexpr float RiseSeconds = 3.0f, FallSeconds = 2.8f, RoarSeconds = 2.4f, ReachSeconds = 1.4f;

    void Cry(const char* id, float volume, const FloatRange& pitch) { _voice.Cry(*_model.Head, id, volume, pitch, {10.0f, 140.0f}); }

    void StateChanges(MobState state) override
    {
        if (state == MobState::Emerge)
            StartRise();
        else if (state == MobState::Crumble)
            StartFall();
        else if (state == MobState::Sink)
            StartSink();
    }
    void StartRise()
    {
        _rise = 0.0f;
        _sinks = false;
        _dust = Around.GroundColor(Target());
        Cry("elder.rise", 1.0f, {0.96f, 1.04f});
    }
    void Roar()
    {
        // Makes the next Pulse count the hearts at once instead of up to 0.25 s later.
        _heartsAt = 0.0;
        _tremble = RoarSeconds;
        Cry("elder.roar", 1.0f, {0.96f, 1.04f});
        CraftParticles::Emit(CraftFx::Dust, MobColors::ElderDust, Feet() + Up * 5.1f, 14);
    }
    void StartFall()
    {
        // Both the Crumble state and the ElderFalls event lead here; whichever comes second must
        // not restart the fall.
        if (_fallFor >= 0.0f)
            return;
        _fallFor = _tremble = 0.0f;
        Cry("elder.fall", 0.45f, {0.97f, 1.03f});
        CraftParticles::Emit(CraftFx::Dust, MobColors::ElderDust, Feet() + Up, 30);
        CraftParticles::Emit(CraftFx::Puff, MobColors::ElderDust, Feet() + Up * 0.8f, 10);
    }
    void StartSink()
    {
        // Leaves calls this on each check, so a sink under way must not cry again, and a fall is
        // not broken off.
        if (_sinks || _fallFor >= 0.0f)
            return;
        _sinks = true;
        _tremble = _reach = 0.0f;
        _dust = Around.GroundColor(Feet());
        if (_rise > 0.1f)
            Cry("elder.rise", 0.85f, 0.82f);
    }
    bool Leaves() override
    {
        // True means that the view is still needed: 2.8 s for a fall, else until _rise is back at
        // 0, which takes 3 s from full height.
        if (_fallFor >= 0.0f)
            return _fallFor < FallSeconds;
        StartSink();
        return _rise > 0.0f;
    }

    void Pose() override
    {
        if (_fallFor >= 0.0f)
            return FallDown();
        if (Feet() != Target())
            Move();
        // The exponential makes the turn independent of the frame rate: about half of the
        // remaining angle goes in a second, as 1 - exp(-0.7) is 0.5.
        Face(1.0f - std::exp(-0.7f * Around.Dt));
        const float before = _rise;
        Toward(_rise, _sinks ? 0.0f : 1.0f, 1.0f / RiseSeconds);
        // True on the way up and on the way down, so both throw grit and rumble.
        const bool climbs = _rise != before;
        if (climbs)
            ThrowGrit();

        Drain(_tremble);
        Drain(_reach);
        // _tremble runs from 2.4 down to 0: the roar swells within the first 0.25 s and fades over
        // the last 0.6 s, so 0.3 s left gives 0.5.
        const float roar = SmoothStep((RoarSeconds - _tremble) * 4.0f) * Clamp01(_tremble / 0.6f);
        const float strength = roar * (Around.Calm ? 0.02f : 0.06f), rate = Around.Calm ? 7.0f : 29.0f;
        const float rumble = climbs ? Around.Wave(37.0f) * (Around.Calm ? 0.01f : 0.03f) : 0.0f;
        const float below = 8.9f * (1.0f - SmoothStep(_rise));
        _model.Root->SetLocalPosition({strength * Around.Wave(rate) + rumble, -below, strength * Around.Wave(1.3f * rate, 1.0f)});
        const float nod = 8.0f + 4.0f * Sway(0.31f) + roar * (3.0f * Around.Wave(23.0f) - 30.0f);
        Turn(_model.Head, nod, 7.0f * Sway(0.19f), 10.0f * (1.0f - roar) * Sway(0.23f));

        // Same shape for the grab: up within 0.2 s, down over the last 0.3 s; with 1.3 s left it
        // stands at 0.5. Being the outer Lerp below, it overrides the roar's arm pose.
        const float takes = Clamp01(_reach / 0.3f) * Clamp01((ReachSeconds - _reach) / 0.2f);
        Near(_arms, Lerp(Lerp(3.0f * Sway(0.5f), -30.0f, roar), -80.0f, takes), 8.0f);
        Near(_spread, 4.0f + 30.0f * roar, 8.0f);
        Turn(_model.ArmL, _arms, 0, -_spread);
        Turn(_model.ArmR, _arms, 0, _spread);
        Pulse();
    }

    /// Small moves are corrections; a step is a step.
    void Move()
    {
        constexpr float StepMin = 0.75f;
        const Vec3 way = Target() - Feet();
        Place().SetPosition(Target());
        // A sinking or half-risen figure still follows the target, but silently and without
        // snapping round to the viewer.
        if (LengthXZ(way) <= StepMin || _rise < 0.98f || _sinks)
            return;
        Face(1.0f);
        SoundStep();
    }
    /// Only players who don't watch it hear it come.
    void SoundStep()
    {
        constexpr float Silent = 40.0f, Full = 8.0f, Shakes = 12.0f;
        const auto here = std::ranges::find(Around.Players, true, &Surroundings::Player::Here);
        const Vec3 at = here != Around.Players.end() ? here->Feet : Around.Eye.value_or(Feet());
        const float distance = glm::distance(at, Feet());
        if (distance >= Silent || IsWatched())
            return;
        // Loudness is worked out here, 1 up to 8 m and 0.5 at 24 m; the 60 m range keeps the
        // source from fading it a second time.
        const float near = 1.0f - std::max(0.0f, distance - Full) / (Silent - Full);
        _steps.Beat(Place(), "elder.step", near, {0.92f, 1.04f}, {60.0f, 61.0f});
        if (distance <= Shakes)
            Around.Dip.Nudge(Around.Calm);
    }
    bool IsWatched() const
    {
        using namespace Logic;
        const auto here = std::ranges::find(Around.Players, true, &Surroundings::Player::Here);
        // When the gaze cannot be judged the answer is no, so the step is heard.
        if (!Around.Gaze || here == Around.Players.end() || here->Down || !Around.Gen)
            return false;
        return Gaze::LooksAtElder(Around.Gen->World, *Around.Gaze, Feet(), Gaze::ElderSeen(Around.Fog));
    }

    void ThrowGrit()
    {
        _dustIn -= Around.Dt;
        if (_dustIn > 0.0f)
            return;
        _dustIn = 0.06f;
        CraftParticles::Emit(CraftFx::Dust, _dust, Scatter(Feet(), 1.4f, 0.15f, 0.15f), 3);
        // The comparison serves as the count: one puff in about a third of the cases, else none.
        CraftParticles::Emit(CraftFx::Puff, _dust, Feet() + Up * 0.3f, Uniform(0.0f, 1.0f) < 0.35f);
    }

    /// It slumps into a heap of dust.
    void FallDown()
    {
        _fallFor += Around.Dt;
        const float share = Clamp01(_fallFor / FallSeconds), left = 1.0f - SmoothStep(share), wide = 1.0f + 0.15f * share;
        _model.Root->SetLocalScale(Vec3(wide, std::max(0.01f, left), wide) * _model.Scale);
        Turn(_model.Root, 9.0f * share);
        _dustIn -= Around.Dt;
        if (left > 0.02f && _dustIn <= 0.0f)
        {
            _dustIn = 0.08f;
            const Vec3 at(Uniform(-0.6f, 0.6f), SilentHeadModel::ElderHeight * left * Uniform(0.5f, 1.0f), Uniform(-0.6f, 0.6f));
            CraftParticles::Emit(CraftFx::Dust, MobColors::ElderDust, Feet() + at, 10);
            CraftParticles::Emit(CraftFx::Puff, MobColors::ElderDust, Feet() + Up * 0.5f, Uniform(0.0f, 1.0f) < 0.4f ? 2 : 0);
        }
        // Squared for a quick fade: a quarter is left after 0.55 s, and at 1.1 s the zero makes
        // Fade stop the voice.
        const float heard = std::max(0.0f, 1.0f - _fallFor / 1.1f);
        _voice.Fade(heard * heard);
        ColorVeins(0, 0.0f);
    }
    void Vanish(float, float size) override { _model.Root->SetLocalScale(Vec3(size * _model.Scale)); }
    void Silence() override { _voice.Stop(); }

    // Its veins: two for each heart that the players have still to break

    unsigned HeartsBeating() const
    {
        // Without a world or finale hearts all four bits are set, so the veins show as unbroken.
        if (!Around.Gen || Around.Gen->FinaleHearts.empty())
            return 0b1111;
        unsigned beating = 0;
        for (size_t i = 0; i < std::min<size_t>(SilentHeadModel::VeinCount, Around.Gen->FinaleHearts.size()); ++i)
            beating |= unsigned(Around.Gen->World.Get(Around.Gen->FinaleHearts[i]) == Logic::Block::Heart) << i;
        return beating;
    }
    /// They beat faster the nearer somebody is, and with the heartbeat that the player hears, if there is one.
    void Pulse()
    {
        constexpr float Slow = 48.0f, Fast = 108.0f, PerMeter = 2.0f, NearBy = 30.0f;
        if (Around.Now >= _heartsAt)
        {
            _heartsAt = Around.Now + 0.25;
            _hearts = HeartsBeating();
        }
        // Beats a minute: 48 from 30 m outward, 88 at 10 m, 108 at no distance.
        const float rate = std::clamp(Slow + PerMeter * std::max(0.0f, NearBy - Around.NearestPlayer(Feet())), Slow, Fast);
        // A phase taken from the player's heartbeat is stored too, so the figure's own beat goes
        // on from there when that ends.
        _phase = Around.HeartPhase.value_or(Wrap(_phase + rate * Around.Dt / 60.0f, 1.0f));
        // Two thumps a beat, the second 0.6 as strong at phase 0.22; calm mode swells evenly
        // instead.
        const float beat = Around.Calm ? 0.5f + 0.5f * std::sin(2 * Pi * _phase)
                                       : std::max(std::exp(-9.0f * _phase), 0.6f * std::exp(-14.0f * std::abs(_phase - 0.22f)));
        ColorVeins(_hearts, Lerp(Around.Calm ? 0.6f : 0.45f, 1.0f, beat));
    }
    void ColorVeins(unsigned hearts, float level) const
    {
        const Color lit = (MobColors::VeinLit * level).WithAlpha(1.0f);
        // Division binds before the shift, and the shift before the mask: VeinParts neighbouring
        // pieces share one bit of `hearts`.
        for (size_t i = 0; i < _model.Veins.size(); ++i)
            _model.Veins[i]->SetColor(hearts >> i / SilentHeadModel::VeinParts & 1 ? lit : MobColors::VeinDark);
    }

    SilentHeadModel::Parts _model;
    CreatureVoice _voice, _steps;
    float _rise = 1.0f;                            ///< 0 below the ground, 1 out of it.
    bool _sinks = false;
    float _fallFor = -1.0f;                        ///< Seconds; below 0: it stands.
    float _tremble = 0.0f, _reach = 0.0f;          ///< Seconds left.
    float _arms = 0.0f, _spread = 4.0f;            ///< Degrees
    Color _dust;
    float _dustIn = 0.0f;
    double _heartsAt = 0.0;
    unsigned _hearts = 0b1111;                     ///< A bit for each.
    float _phase = 0.0f;
};

}

std::unique_ptr<MobView> Kinds::Elder(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<ElderView>(around, mob);
}

}
