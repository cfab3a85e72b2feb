#include "games/survival/views/ArrowsView.h"

#include "base/Random.h"
#include "engine/physics/Physics.h"
#include "games/survival/logic/items/Ranged.h"
#include "games/survival/session/ZombieAgent.h"
#include "platform/audio/AudioDirector.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/scenery/Scenery.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using enum Platform::Shape;

namespace
{

constexpr float Arc = 0.035f;            // of the way, at its middle
constexpr float RingRadius = 0.6f;       // metres
constexpr int RingPoints = 28;
constexpr float AimEvery = 0.1f;         // seconds

// Along +z, the head at the origin
constexpr Piece Arrow[] = {
    {Cube, 0xB08A5A, {0, 0, -0.36f}, {0.022f, 0.022f, 0.72f}},
    {Cube, 0x4A4F57, {0, 0, 0.02f}, {0.0528f, 0.0528f, 0.09f}, {0, 0, 45}, 0.5f},
    {Cube, 0xE9E2D0, {0, 0, -0.64f}, {0.005f, 0.07f, 0.12f}},
    {Cube, 0xE9E2D0, {0, 0, -0.64f}, {0.07f, 0.005f, 0.12f}},
};
constexpr Piece Bolt[] = {
    {Cube, 0x6B4A2E, {0, 0, -0.22f}, {0.03f, 0.03f, 0.44f}},
    {Cube, 0x4A4F57, {0, 0, 0.02f}, {0.072f, 0.072f, 0.07f}, {0, 0, 45}, 0.5f},
    {Cube, 0xE9E2D0, {0, 0, -0.39f}, {0.005f, 0.05f, 0.08f}},
    {Cube, 0xE9E2D0, {0, 0, -0.39f}, {0.05f, 0.005f, 0.08f}},
};

void Sound(const char* id, const Vec3& place, float volume, float spread)
{
    AudioDirector::Hit(id, place, volume, 1 + Random::Shared().Range(-spread, spread));
}

}

void ArrowsView::Shot(const Vec3& from, const Vec3& to, ItemId weapon, bool hit)
{
    const bool isBolt = weapon == ItemId::Crossbow;
    Sound(isBolt ? "crossbow.loose" : "bow.loose", from, 0.9f, 0.06f);
    if (_flights.size() >= Max)
    {
        _flights.front().Arrow->Destroy();
        _flights.pop_front();
    }
    Object& arrow = _root.AddChild("Arrow");
    Scenery pieces;
    pieces.Add(isBolt ? Bolt : Arrow, Mat4(1.0f));
    pieces.Finish(arrow, false);
    const float time = std::max(glm::distance(from, to) / Ranged::Spec(weapon).ArrowSpeed, 0.06f);
    Place(_flights.emplace_back(Flight{arrow, from, to, time, hit ? 0.12f : 3.0f, hit}), 0);
}

void ArrowsView::Place(const Flight& flight, float way)
{
    const Vec3 course = flight.To - flight.From;
    const float arc = glm::length(course) * Arc;
    flight.Arrow->SetLocalPose(flight.From + course * way + Up * (std::sin(Pi * way) * arc),
                               LookRotation(course + Up * (std::cos(Pi * way) * Pi * arc)));
}

void ArrowsView::Show(const Moment& now)
{
    std::erase_if(_flights, [&](Flight& flight)
    {
        flight.Age += now.Delta;
        if (!flight.Landed)
            Place(flight, Clamp01(flight.Age / flight.Time));
        if (!flight.Landed && flight.Age >= flight.Time)
        {
            flight.Landed = true;
            Sound(flight.Hit ? "arrow.hit" : "arrow.miss", flight.To, 0.8f, 0.08f);
        }
        if (flight.Age <= flight.Time + flight.Stay)
            return false;
        flight.Arrow->Destroy();
        return true;
    });
    ShowAim(now);
}

// Aim

void ArrowsView::ShowAim(const Moment& now)
{
    if (now.Time >= _nextAim)
    {
        _nextAim = now.Time + AimEvery;
        _aim = FindAim();
    }
    if (_aim && !_ring)
    {
        _ring = _root.AddChild("AimRing");
        _ring->SetActive(false);
        LineRenderer& line = _ring->Add<LineRenderer>();
        line.Materials = {ZuvoMaterials::Glow(Color::Hex(0xFF7A45))};
        line.Width = 0.06f;
        line.Loop = true;
        line.Casting = ShadowCasting::Off;
        for (int i = 0; i < RingPoints; ++i)    // with four notches
            line.Points.push_back(HeadingVector(360.0f * static_cast<float>(i) / RingPoints) * (i % 7 == 0 ? 0.82f * RingRadius : RingRadius));
    }
    if (!_ring)
        return;
    if (_aim)
    {
        const Vec3 place(_aim->x, 0.07f, _aim->z);
        _ring->SetLocalPose(_ring->IsActiveSelf() ? Approach(_ring->LocalPosition(), place, 40, now.Delta) : place, AngleAxis(90 * now.Time, Up));
    }
    _ring->SetActive(_aim.has_value());
}

/// The same choice as the server's, by the same questions.
std::optional<Vec3> ArrowsView::FindAim() const
{
    constexpr float EyeHeight = 1.35f, ChestHeight = 1;
    const SurvivorAgent* me = SurvivorAgent::Local();
    if (!me || me->Vitals->Life != LifeState::Alive || !Ranged::IsWeapon(me->BeltWeapon()) || me->BeltArrows() < 1)
        return std::nullopt;
    const WeaponSpec& weapon = Ranged::Spec(me->BeltWeapon());
    const Vec3 from = me->Position();
    const LayerMask walls = ZuvoLayers::SolidMask() & ~Layers::Only(ZuvoLayers::Barricade());
    std::optional<Vec3> best;
    float bestScore = std::numeric_limits<float>::max();
    const auto consider = [&](const Vec3& foe)
    {
        const Ranged::Aim aim = Ranged::InCone(weapon, foe.x - from.x, foe.z - from.z, me->Motor()->Facing());
        if (!aim.Hits || aim.Score >= bestScore ||
            Physics::In(me->InWorld()).IsBlocked(from + Up * EyeHeight, foe + Up * ChestHeight, walls))
            return;
        bestScore = aim.Score;
        best = foe;
    };
    for (const ZombieAgent* zombie : _runner.Zombies())
        if (zombie->State != ZombieState::Dead)
            consider(zombie->Place());
    for (const AnimalNetState& animal : _runner.Animals)
        if (!animal.Gone && animal.State != AnimalState::Dead)
            consider({animal.X, 0, animal.Z});
    for (const CultNetState& keeper : _runner.Cultists)
        if (!keeper.Gone && keeper.State != CultState::Dead)
            consider({keeper.X, 0, keeper.Z});
    return best;
}

}
