#include "games/quillnap/controls/EggSling.h"

#include "engine/world/World.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/session/ThiefBody.h"
#include "platform/core/App.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/ZuvoInput.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using Platform::Logic::Flat::DistanceXZ;

namespace
{

constexpr float ArenaMargin = 0.5f;
constexpr float AimWithin = 6.0f, TurnedWithin = 1.0f;    // degrees
constexpr double AimTimeout = 0.6, AimSettle = 0.1;
constexpr int TurnSteps = 6;                              // until the server has surely turned the player too: a few always wait there
constexpr float HeadShowRange = 32.0f, CrateShowRange = 10.0f;
constexpr size_t MostWaiting = 8;
constexpr double ShotLife = 3.0;                          // an older one was lost

const PropSight& Sight()
{
    static const PropSight sight;
    return sight;
}

float Between(float a, float b) { return std::abs(DeltaAngle(a, b)); }

/// Where the player looks. On a phone the camera turns with the player and says nothing of its own.
std::optional<float> LookYaw()
{
    const App* app = App::Instance();
    const ThirdPersonCamera* camera = app && app->Input.Active() != ActiveInput::Touch ? app->CurrentCamera() : nullptr;
    return camera ? std::optional(camera->Yaw()) : std::nullopt;
}

// What can be shot at, each where it can be

bool InFight(const EggRunner& room, const EggAgent& me) { return room.Rift->Fighting() && room.Rift->InArena(me.Owner().Position(), ArenaMargin); }
bool CratesLeft(const EggAgent& me) { return me.Farm->Blaster && me.Farm->CratesOpened() < ChompyRules::CrateCount; }

bool NearHead(const EggRunner& room, const Vec3& p)
{
    for (int i = 0; i < room.Monsters.Count(); ++i)
        if (room.Monsters[i].Alive() && DistanceXZ(room.MonsterAt(i, room.ServerNow()), p) <= HeadShowRange)
            return true;
    return false;
}

bool NearCrate(const EggAgent& me)
{
    for (int i = 0; i < ChompyRules::CrateCount; ++i)
        if (!me.Farm->CrateOpened(i) && DistanceXZ(ValleyLayout::Current().CrateSpots[i], me.Owner().Position()) <= CrateShowRange)
            return true;
    return false;
}

}

void EggSling::Begin(EggAgent& me, std::shared_ptr<TurnInput> turn)
{
    _me = me;
    _turn = std::move(turn);
    _aim.reset();
    _waiting.clear();
    _judged = -1;
    _match.reset();
}

const EggRunner* EggSling::Room() const
{
    const EggRunner* room = _me ? EggRunner::Instance() : nullptr;
    return room && room->IsSpawned() ? room : nullptr;
}

bool EggSling::Works() const
{
    const EggRunner* room = Room();
    return room && (InFight(*room, *_me) || room->Raid->On() || CratesLeft(*_me) || _me->SpaceHere() == EggSpace::Dimension);
}

bool EggSling::Shown() const
{
    const EggRunner* room = Room();
    if (!room)
        return false;
    const Vec3 here = _me->Owner().Position();
    const RiftNet& rift = room->Rift;
    const bool boss = rift.Fighting() || (rift.Present() && rift.StageKind() == RiftStage::Rising);
    const EggSpace space = _me->SpaceHere();
    return (boss && rift.InArena(here, ArenaMargin)) || (space == EggSpace::Main && room->Raid->On()) ||
           (space == EggSpace::Dimension && NearHead(*room, here)) || (_me->Farm->Blaster && NearCrate(*_me));
}

bool EggSling::HandsTied() const
{
    return _me->Carrying() || Room()->ServerNow() < _me->StunnedUntil || _me->OnTrain();
}

bool EggSling::CanFire() const
{
    return Works() && !HandsTied() && Clock::Real() >= _readyAt && !IsTurning();
}

// What to shoot at

std::span<const SlingTarget> EggSling::Targets()
{
    _targets.clear();
    const EggRunner* room = Room();
    if (!room)
        return _targets;
    const auto add = [&](int id)
    {
        if (const auto point = room->SlingTargetPoint(id, room->ServerNow()))
            _targets.push_back({id, *point});
    };
    if (InFight(*room, *_me))
        for (int part = 0; part < RiftNet::PartCount; ++part)
            if (room->Rift->PartOpen(part))
                add(part);
    if (room->Raid->On())
        for (int i = 0; i < room->Drones.Count(); ++i)
            if (room->Drones[i].Flying())
                add(SlingTargets::Drone(i));
    if (CratesLeft(*_me))
        for (int i = 0; i < ChompyRules::CrateCount; ++i)
            if (!_me->Farm->CrateOpened(i))
                add(SlingTargets::Crate(i));
    if (_me->SpaceHere() == EggSpace::Dimension)
        for (int i = 0; i < room->Monsters.Count(); ++i)
            if (room->Monsters[i].Alive())
                add(SlingTargets::Head(i));
    return _targets;
}

const SlingTarget* EggSling::Find(int target) const
{
    const auto found = std::ranges::find(_targets, target, &SlingTarget::Index);
    return found == _targets.end() ? nullptr : &*found;
}

const SlingTarget* EggSling::NearestTurn() const
{
    constexpr float SameAngle = 0.001f;
    const Vec3 here = _me->Owner().Position();
    const SlingTarget* best = nullptr;
    float bestTurn = 0.0f, bestWay = 0.0f;
    for (const SlingTarget& target : _targets)
    {
        const float way = DistanceXZ(here, target.Point), turn = Between(RiftRules::YawTo(here, target.Point), _me->Motor()->Facing());
        if (way > RiftRules::Range || !Sight().Clear(here, target.Point))
            continue;
        if (best && !(turn < bestTurn - SameAngle || (turn <= bestTurn + SameAngle && way < bestWay)))
            continue;
        best = &target;
        bestTurn = turn;
        bestWay = way;
    }
    return best;
}

// Firing

bool EggSling::TryFire(int target)
{
    if (!_turn || !Works() || Clock::Real() < _readyAt || IsTurning())
        return false;
    if (HandsTied())
    {
        Shoot(-1, false);    // the room says why not
        return true;
    }
    Targets();
    if (target < 0)
    {
        FireAhead();
        return true;
    }
    const SlingTarget* wanted = Find(target);
    if (!wanted)
        return false;
    const Vec3 here = _me->Owner().Position();
    if (Sling::Passes(here, _me->Motor()->Facing(), wanted->Point, &Sight()))
        Shoot(target);
    else
        AimAt(target, RiftRules::YawTo(here, wanted->Point));
    return true;
}

/// What the player faces, else what they look at, else what is nearest.
void EggSling::FireAhead()
{
    const Vec3 here = _me->Owner().Position();
    const float facing = _me->Motor()->Facing();
    const auto pick = [&](float yaw)
    {
        const int i = Sling::Pick(here, yaw, _targets, -1, &Sight());
        return i < 0 ? nullptr : &_targets[static_cast<size_t>(i)];
    };
    if (const SlingTarget* ahead = pick(facing))
        return Shoot(ahead->Index);
    const std::optional<float> look = LookYaw();
    if (const SlingTarget* other = look ? pick(*look) : NearestTurn())
        return AimAt(other->Index, RiftRules::YawTo(here, other->Point));
    if (look && Between(*look, facing) > AimWithin)
        return AimAt(-1, *look);
    Shoot(-1);
}

void EggSling::AimAt(int target, float bearing)
{
    _aim = {target, bearing, Clock::Real(), {}};
    _turn->Bearing = bearing;
    _turn->Steps = 0;
    _turn->Now = TurnInput::Phase::Player;
    if (OffBearing(_me->Motor()->State().Facing) <= AimWithin && OffBearing(_me->Motor()->Facing()) <= AimWithin)
        FireAimed();
    else
        _turn->Now = TurnInput::Phase::Turning;
}

float EggSling::OffBearing(float facing) const { return Between(facing, _aim->Bearing); }

void EggSling::Tick()
{
    if (!_aim)
        return;
    if (!Works() || HandsTied())
        return StopAiming();
    if (_aim->DoneAt)
    {
        if (Clock::Real() >= *_aim->DoneAt)
            StopAiming();
        return;
    }
    const float off = OffBearing(_me->Motor()->Facing());
    if (_turn->Now == TurnInput::Phase::Turning && off <= TurnedWithin)
        _turn->Now = TurnInput::Phase::Still;
    const bool known = OffBearing(_me->Motor()->State().Facing) <= AimWithin || _turn->Steps >= TurnSteps;
    if ((off <= AimWithin && known) || Clock::Real() - _aim->Since >= AimTimeout)
        FireAimed();
}

void EggSling::FireAimed()
{
    Shoot(_aim->Target);
    const bool turned = _turn->Now != TurnInput::Phase::Player;
    if (turned)
        _turn->Now = TurnInput::Phase::Still;
    _aim->DoneAt = Clock::Real() + (turned ? AimSettle : 0.0);
}

void EggSling::StopAiming()
{
    _aim.reset();
    if (_turn)
        _turn->Now = TurnInput::Phase::Player;
}

void EggSling::Shoot(int target, bool shown)
{
    _readyAt = Clock::Real() + RiftRules::ReloadSeconds;
    _me->FireRpc(target);
    LocalShot shot{.At = Clock::Time(), .Sounded = shown};
    if (shown)
    {
        Targets();
        shot.From = ThiefBody::Hand(*_me);
        if (const int hit = Sling::Pick(_me->Owner().Position(), _me->Motor()->Facing(), _targets, target, &Sight()); hit >= 0)
        {
            shot.Part = _targets[static_cast<size_t>(hit)].Index;
            shot.To = _targets[static_cast<size_t>(hit)].Point;
            shot.Flight = LocalShots::FlightSeconds(glm::distance(shot.From, shot.To));
        }
    }
    if (_waiting.size() == MostWaiting)
        _waiting.pop_front();
    _waiting.push_back(shot);
    if (shown)
        LocalShots::Fired.Raise(shot);
}

// The room's word

std::optional<LocalShot> EggSling::TakeOldest()
{
    while (!_waiting.empty())
    {
        const LocalShot shot = _waiting.front();
        _waiting.pop_front();
        if (Clock::Time() - shot.At <= ShotLife)
            return shot;
    }
    return {};
}

void EggSling::Judge(const EggEvent& shot, int eventCount)
{
    if (!_me || shot.Who() == 0 || shot.Who() != _me->ObjectId())
        return;
    _judged = eventCount;
    _match = TakeOldest();
}

std::optional<LocalShot> EggSling::Answered(int eventCount) const
{
    return eventCount == _judged ? _match : std::nullopt;
}

}
