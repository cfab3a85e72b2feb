#include "games/scp/views/anomalies/AnomalyEffects.h"

#include <algorithm>

#include "engine/graphics/Camera.h"
#include "games/scp/anomalies/Things.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/match/SiteRules.h"
#include "games/scp/session/ScpAgent.h"
#include "games/scp/session/ScpRunner.h"
#include "platform/audio/AudioDirector.h"
#include "platform/logic/Flat.h"
#include "platform/net/player/PredictedMotor.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Pieces.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;
using Platform::Logic::Flat::DistanceXZ;

namespace
{

constexpr float DustSeconds = 0.9f, StainSeconds = 14.0f, StainShrinks = 9.0f, StreakSeconds = 0.3f, GlimpseSeconds = 1.6f;
constexpr float StreakWidth = 0.014f;
constexpr float FoamSeconds = 0.8f, FoamPerSecond = 45.0f;

float Any(float from, float to) { return Random::Shared().Range(from, to); }

Object& Scrap(Object& owner, const char* name, Shape shape, uint32_t tint, float smoothness, const Vec3& at, const Vec3& size,
              const Quat& turn = NoRotation)
{
    Object& scrap = Build::Part(owner, name, MeshOf(shape), MaterialOf(tint, smoothness), at, size, turn);
    scrap.Get<MeshRenderer>()->Casting = ShadowCasting::Off;
    return scrap;
}

/// Armed at first, then true each time it has run out.
bool Strikes(std::optional<float>& next, const AnomalyScene& scene, float first, float firstMost, float least, float most)
{
    if (!next)
        next = scene.Time + Any(first, firstMost);
    if (scene.IsOver || scene.Time < *next)
        return false;
    next = scene.Time + Any(least, most);
    return true;
}

}

// What passes

void AnomalyEffects::Dust(const Vec3& at)
{
    for (int i = 0; i < 8; ++i)
        _dust.push_back({&Scrap(_owner, "Dust", Shape::Cube, 0x8E5A40, 0.1f, at + Random::Shared().InsideUnitBall() * 0.15f,
                                Vec3(Any(0.04f, 0.09f)), Random::Shared().Rotation()),
                         0.0f,
                         {Any(-1.2f, 1.2f), Any(0.6f, 2), Any(-1.2f, 1.2f)}});
}

void AnomalyEffects::Stain(const Vec3& at)
{
    _stains.push_back({&Scrap(_owner, "Stain", Shape::Cylinder, 0x070707, 0.8f, {at.x, at.y + 0.012f, at.z},
                              {Any(0.6f, 1), 0.004f, Any(0.6f, 1)})});
    if (_stains.size() <= MostStains)
        return;
    _stains.front().Thing->Destroy();
    _stains.erase(_stains.begin());
}

void AnomalyEffects::Streak(const Vec3& from, const Vec3& to)
{
    const Vec3 way = to - from;
    if (const float length = glm::length(way); length >= 0.2f)
        _streaks.push_back({&Scrap(_owner, "Streak", Shape::Cube, 0x070708, Platform::Glows, (from + to) * 0.5f,
                                   {StreakWidth, StreakWidth, length}, LookRotation(way))});
}

void AnomalyEffects::Glimpse(const Vec3& at, const Vec3& eye)
{
    Object& eyes = WoodsEyesModel::Build(_owner);
    eyes.SetLocalPosition(at + Up * 1.8f);
    eyes.SetLocalRotation(LookRotation(eye - eyes.LocalPosition()));
    _glimpses.push_back({&eyes});
}

void AnomalyEffects::Age(PassingList& things, float dt, float until)
{
    std::erase_if(things,
                  [=](Passing& thing)
                  {
        thing.Age += dt;
        if (thing.Age < until)
            return false;
        thing.Thing->Destroy();
        return true;
    });
}

void AnomalyEffects::Fade(float dt)
{
    Age(_dust, dt, DustSeconds);
    Age(_stains, dt, StainSeconds);
    Age(_streaks, dt, StreakSeconds);
    Age(_glimpses, dt, GlimpseSeconds);
    Age(_foam, dt, FoamSeconds);
    for (Passing& mote : _dust)
    {
        mote.Velocity.y -= 9.8f * dt;
        Vec3 at = mote.Thing->LocalPosition() + mote.Velocity * dt;
        if (at.y < 0.02f)
        {
            at.y = 0.02f;
            mote.Velocity *= 0.3f;
        }
        mote.Thing->SetLocalPosition(at);
        mote.Thing->SetLocalScale(mote.Thing->LocalScale() * std::max(0.0f, 1 - 1.4f * dt));
    }
    for (const Passing& stain : _stains)
        if (stain.Age > StainShrinks)
            stain.Thing->SetLocalScale(stain.Thing->LocalScale() * Vec3(1 - 0.3f * dt, 1, 1 - 0.3f * dt));
    for (const Passing& streak : _streaks)
    {
        const float width = StreakWidth * (1 - streak.Age / StreakSeconds);
        streak.Thing->SetLocalScale({width, width, streak.Thing->LocalScale().z});
    }
    for (const Passing& flake : _foam)
    {
        flake.Thing->SetLocalPosition(flake.Thing->LocalPosition() + flake.Velocity * dt);
        flake.Thing->SetLocalScale(Vec3(0.05f + 0.25f * flake.Age));
    }
}

void AnomalyEffects::Spray(const ScpRunner& session, float dt)
{
    constexpr float Hand = 1.2f, Before = 0.4f, Wide = 20.0f;
    _foamDue += FoamPerSecond * dt;
    const int flakes = static_cast<int>(_foamDue);
    _foamDue -= static_cast<float>(flakes);
    for (const ScpAgent* player : session.Players())
    {
        if (!player->Status->Spraying() || player->Status->Down())
            continue;
        const float look = player->Status->LookDegrees();
        for (int i = 0; i < flakes; ++i)
            _foam.push_back({&Scrap(_owner, "Foam", Shape::Cube, 0xF2F6F8, 0.1f, player->Feet() + Up * Hand + HeadingVector(look) * Before,
                                    Vec3(0.05f), Random::Shared().Rotation()),
                             0.0f,
                             (HeadingVector(look + Any(-Wide, Wide)) + Up * Any(-0.15f, 0.1f)) * (SiteRules::SprayRange / FoamSeconds)});
    }
}

// The woods

void AnomalyEffects::StalkedWoods(const ScpRunner& session, const AnomalyScene& scene)
{
    const int steps = WoodsTraits::StepsToTake(*session.Spec());
    for (const auto& [player, eyes] : _eyes)    // whoever left, too
        eyes->SetActive(false);
    for (const ScpAgent* player : session.Players())
        if (const ScpPlayerNet& status = player->Status; status.Stalk >= steps - 1 && !status.Down() && !status.Escaped())
            HangEyes(*player, std::max(0, steps - status.Stalk), scene);
    if (Strikes(_nextHowl, scene, 12, 25, 18, 40))
        AudioDirector::Hit("scp860.howl", scene.Ear + HeadingVector(Any(0, 360)) * Any(18, 30) + Up * 2.0f, 0.7f,
                           Any(0.85f, 1.05f));
}

void AnomalyEffects::HangEyes(const ScpAgent& player, int stepsLeft, const AnomalyScene& scene)
{
    Object*& eyes = _eyes[player.ObjectId()];
    const Vec3 feet = player.Feet(), back = -HeadingVector(player.Motor()->Facing());
    const Vec3 goal =
        feet + back * (0.8f + 1.6f * static_cast<float>(stepsLeft)) + Up * (1.9f + 0.05f * std::sin(2 * scene.Time));
    if (!eyes)
    {
        eyes = &WoodsEyesModel::Build(_owner);
        eyes->SetLocalPosition(goal);
    }
    eyes->SetActive(true);
    eyes->SetLocalPosition(Approach(eyes->LocalPosition(), goal, 4, scene.Delta));
    eyes->SetLocalRotation(LookRotation(feet + Up * 1.6f - eyes->LocalPosition()));
    const bool blinks = Wrap(scene.Time + static_cast<float>(player.ObjectId() % 97) * 0.37f, 4.2f) < 0.12f;
    eyes->SetLocalScale({1, blinks ? 0.1f : 1.0f, 1});
}

// The cabinet maze

void AnomalyEffects::CabinetMaze(const ScpRunner& session, const AnomalyScene& scene)
{
    for (const ScpAgent* player : session.Players())
    {
        if (player->Status->Down())
            continue;
        const Vec3 feet = player->Feet();
        Walked& walked = _walked.try_emplace(player->ObjectId(), Walked{feet}).first->second;
        const float step = DistanceXZ(walked.At, feet);
        walked.At = feet;
        const SiteCell* cell = session.Map()->CellAt(feet);
        if (step < 1.5f && cell && cell->Glass)
            walked.OnGlass += step;
        if (walked.OnGlass < 0.75f)
            continue;
        walked.OnGlass = 0.0f;
        AudioDirector::Hit("scp432.glass", feet + Up * 0.05f, 0.8f, Any(0.88f, 1.12f));
    }
    if (Strikes(_nextBang, scene, 15, 30, 25, 55))
        AudioDirector::Hit("scp432.bang", scene.Ear + HeadingVector(Any(0, 360)) * 14.0f, 0.55f, Any(0.9f, 1.05f));
}

void AnomalyEffects::Breathe(const ScpRunner& session, int darkCell, const AnomalyScene& scene)
{
    const Camera* const camera = Camera::Main();
    if (darkCell < 0 || !camera || scene.IsOver || scene.Time < _nextBreath)
        return;
    const auto me = std::ranges::find_if(session.Players(),
                                         [](const ScpAgent* player) { return player->IsOwner() && !player->Status->Down(); });
    if (me == session.Players().end())
        return;
    const SiteCell* cell = session.Map()->CellAt((*me)->Feet());
    if (!cell || cell->Index != darkCell)
        return;
    _nextBreath = scene.Time + Any(3.5f, 6);
    AudioDirector::Hit("scp066.breath", scene.Ear - camera->Owner().ForwardAxis() * 0.9f + Up * 0.1f, 0.75f, Any(0.92f, 1.04f));
}

}
