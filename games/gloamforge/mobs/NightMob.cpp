/*
 * Runs a creature's burning and crumbling on two clocks that count once they are 0 or more.
 * Events, state changes and the loss of the server's mob can each start them, so both starters
 * ignore a repeated call. Pose advances the clocks and leaves the figure to Live until it
 * crumbles; a burn that has run its time leads into the crumble.
 */
#include "games/gloamforge/mobs/NightMob.h"

namespace Zuvo::Games::Gloamforge
{

NightMob::NightMob(Surroundings& around, const MobNet& mob, const char* name) : MobView(around, mob, name)
{
}

void NightMob::Happens(const StageEventNet& event)
{
    if (event.Kind == CraftEventKind::ZombieCrumbles)
        StartCrumble();
    else if (event.Kind == CraftEventKind::MobBurns)
        StartBurn();
    else
        MobView::Happens(event);
}

void NightMob::StateChanges(MobState state)
{
    if (state == MobState::Burn)
        StartBurn();
    else if (state == MobState::Crumble)
        StartCrumble();
}

bool NightMob::Leaves()
{
    // Pose alone advances this clock, so it has to go on being posed while it leaves.
    if (IsCrumbling())
        return _crumbleFor < CrumbleSeconds;
    if (_burnFor < 0.0f && State() != MobState::Burn && State() != MobState::Crumble)
        return Withdraws();
    // Gone while burning or dying: the crumble still plays out first.
    StartCrumble();
    return true;
}

void NightMob::StartCrumble()
{
    if (IsCrumbling())
        return;
    _crumbleFor = 0.0f;
    Silence();
    FallApart();
}

void NightMob::FallApart()
{
    Around.Sound("break", Feet(), 0.6f, 0.7f);
    CraftParticles::Emit(CraftFx::Dust, _burnFor >= 0.0f ? MobColors::Ash : DustColor(), Feet() + Up * (BodyHeight() / 2), 40);
}

void NightMob::StartBurn()
{
    if (_burnFor >= 0.0f || IsCrumbling())
        return;
    _burnFor = 0.0f;
    Around.Sound("fire.feed", Feet() + Up, 0.55f, {1.1f, 1.3f});
}

void NightMob::Pose()
{
    Drain(Hurt);
    Drain(Attack);
    if (_burnFor >= 0.0f)
        Burn();
    // Asked after Burn, which may have started the crumble in this very frame; Live is then
    // skipped at once.
    if (!IsCrumbling())
        return Live();
    _crumbleFor += Around.Dt;
    Crumble(Clamp01(_crumbleFor / CrumbleSeconds));
}

void NightMob::Burn()
{
    _burnFor += Around.Dt;
    Char(BurnShare());
    Smolder();
    if (_burnFor >= BurnSeconds)
        StartCrumble();
}

void NightMob::Smolder()
{
    constexpr float Every = 0.05f;
    constexpr int MostAtOnce = 3;
    _smoke += Around.Dt;
    // After a frame of 0.5 s three puffs come and 0.35 s are left over; the cap below cuts that to
    // 0.15, so a long halt doesn't smoke on for many frames.
    for (int i = 0; i < MostAtOnce && _smoke >= Every; ++i)
    {
        _smoke -= Every;
        const Vec3 at = Scatter(Feet(), 0.3f, 0.15f, BodyHeight());
        CraftParticles::Emit(CraftFx::Smoke, MobColors::Smoke, at, 1);
        // The comparison serves as the count: one ember in 45 % of cases, else none.
        CraftParticles::Emit(CraftFx::Embers, MobColors::Ember, at, Uniform(0.0f, 1.0f) < 0.45f);
    }
    _smoke = std::min(_smoke, MostAtOnce * Every);
}

}
