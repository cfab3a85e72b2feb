#include "games/quillnap/creatures/GuardianRig.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr int Temple = 7, Forest = 9;    // where steps shake the ground
const Color TipDay = Color::Hex(0xFBE3EC), TipNight = Color::Hex(0xFF6FBF);

Color Blend(const Color& day, const Color& night, float brighter, float dark)
{
    const auto channel = [&](float a, float b) { return a + (b * brighter - a) * dark; };
    return {channel(day.R, night.R), channel(day.G, night.G), channel(day.B, night.B), 1};
}

}

GuardianRig::GuardianRig(int biome, Object& parent, std::string name, const GuardianSpecies& species)
    : Creature(parent, std::move(name)), Biome(biome), Species(species)
{
}

Event<int, const Vec3&>& GuardianRig::Stomped()
{
    static Event<int, const Vec3&> stomped;
    return stomped;
}

void GuardianRig::Animate(float dt, float speed, GuardianState state, bool stuck, float dark, bool asleep)
{
    if (!Model)
        return;
    dt = std::clamp(dt, 0.0f, 0.1f);
    _time += dt;
    _sleep = MoveTowards(_sleep, asleep, dt * (asleep ? 1.6f : 3.0f));
    if (_sleep > 0.5f)
        state = GuardianState::Patrol;
    _stuck = MoveTowards(_stuck, stuck, 6 * dt);
    _alert = MoveTowards(_alert, state == GuardianState::Alert, 7 * dt);
    _chase = MoveTowards(_chase, state == GuardianState::Chase, 3 * dt);
    Walk(dt, speed * (1 - _sleep));

    const GuardianMood mood{.Time = _time, .Gait = _gait, .Beat = std::sin(_gait), .Wiggle = 7 * _stuck * std::sin(15 * _time),
                            .Moving = _moving, .Alert = _alert, .Chase = _chase, .Stuck = _stuck, .Sleep = SmoothStep(0, 1, _sleep)};
    Species.Pose(*this, mood);
    LieDown();
    const float blink = std::abs(Wrap(_time + 1.7f * Biome, 4.2f) / 0.08f - 1);
    OpenEyes((1 - mood.Sleep) * Clamp01(blink));
    Stand(*Model, Legs, {.Gait = _gait, .Stride = Species.Stride * Species.Scale, .Walking = _moving,
                         .Spread = Species.Spread * mood.Sleep});
    Shine(Clamp01(1.25f * dark));
}

void GuardianRig::Walk(float dt, float speed)
{
    const bool held = _stuck >= 0.5f;
    _moving = MoveTowards(_moving, held ? 0.0f : Clamp01(speed / 1.2f), 6 * dt);
    if (!held)
        _gait = Wrap(_gait + dt * speed * Species.Stride, 2 * Pi);
    if ((Biome != Temple && Biome != Forest) || Legs.empty())
        return;
    const int step = Wrap(_gait + Legs[0].Reach * Species.Stride, 2 * Pi) >= Pi;
    if (step != _step && _step >= 0 && _moving > 0.3f)
        Stomped().Raise(Biome, Root->Position());
    _step = step;
}

void GuardianRig::LieDown() const
{
    if (_sleep <= 0)
        return;
    const float k = SmoothStep(0, 1, _sleep), breath = std::sin(1.4f * _time);
    const Vec3 at = Model->LocalPosition();
    Model->SetLocalPose({at.x, (1 - 0.75f * k) * at.y - k * (Species.Sink + 0.02f * breath), at.z},
                        Model->LocalRotation() * Euler(k * (2 + 0.8f * breath), 0, 0));
    Object& nods = *Bones[Species.SleepBone];
    nods.SetLocalRotation(nods.LocalRotation() * Euler(k * (Species.SleepPitch + 3 * breath), 0, 0));
}

void GuardianRig::Shine(float dark) const
{
    if (Eyes)
        Eyes->BaseColor = Blend(Color::Hex(Species.DayEyes), EyeColour, 1 + 0.35f * _chase, dark * (1 - _sleep));
    if (Tips)
        Tips->BaseColor = Blend(TipDay, TipNight, 0.88f + 0.12f * std::sin(7.3f * _time) * std::sin(2.1f * _time) + 0.35f * _chase, dark);
}

void GuardianRig::SetLook(SeraphLook look)
{
    if (Looks.empty())
        return;
    _look = std::clamp(look, SeraphLook::Light, SeraphLook::Split);
    for (size_t i = 0; i < Looks.size(); ++i)
        if (Looks[i])
            Looks[i]->Owner().SetActive(i == static_cast<size_t>(_look));
    Skin = Looks[static_cast<size_t>(_look)];
    EyeColour = Color::Hex(SeraphEyes[static_cast<size_t>(_look)]);
}

}
