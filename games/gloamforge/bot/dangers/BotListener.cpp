#include "games/gloamforge/bot/dangers/BotListener.h"

#include "games/gloamforge/bot/BotMind.h"

namespace Zuvo::Games::Gloamforge
{

BotListener::BotListener(BotMind& bot) : _bot(bot), _listenerSkips(bot.Task) {}

bool BotListener::Hunts() const
{
    return _listenerState == MobState::Chase || _listenerState == MobState::Attack || _listenerState == MobState::Charge;
}

// Hearing and being heard

bool BotListener::Find(const Moment& m)
{
    constexpr double LookEvery = 8.0;
    const auto& mobs = _bot.Runner.Mobs;
    const auto found = std::ranges::find_if(mobs, [](const MobNet& mob) {
        return mob.Kind == MobKind::Listener && mob.State != MobState::Crumble && mob.State != MobState::Sink;
    });
    _listener = found != mobs.end();
    if (!_listener)
    {
        _listenerNoted = false;
        if (_listenerSkips.Review(m.World, [](const Cell&) { return false; }) > 0)
            _bot.Say("the Listener is gone: the work by it again");
        return false;
    }
    _listenerAt = found->Position();
    _listenerState = found->State;
    if (!_listenerSkips.IsEmpty() && m.Now >= _listenerSkipsLookAt)
    {
        _listenerSkipsLookAt = m.Now + LookEvery;
        if (const int free = _listenerSkips.Review(m.World, [&](const Cell& c) { return NearListener(c); }); free > 0)
            _bot.Say("the Listener moved off: {} job(s) by it again", free);
    }
    return true;
}

bool BotListener::Sense(const Moment& m)
{
    constexpr float ListenerHears = 26.0f, HearsUp = 13.0f;
    const float distance = Find(m) ? Flat::DistanceXZ(m.Feet, _listenerAt) : BlockIndex::Everywhere;
    if (distance <= ListenerHears && std::abs(m.Feet.y - _listenerAt.y) <= HearsUp)
    {
        LieLow(m, distance);
        return true;
    }
    StopLyingLow();
    return EarNear(m);
}

/// Not for ever: somebody has to get on with the work.
void BotListener::LieLow(const Moment& m, float distance)
{
    constexpr double HushMost = 75.0, HushOff = 20.0;
    if (!std::exchange(_listenerNoted, true))
    {
        _bot.Legs.Forget();
        _bot.Say("the Listener is up ({:.0f} m off): quiet", distance);
    }
    if (m.Now < _hushOffUntil)
        return StopLyingLow();
    if (!_hushSince)
    {
        _bot.Legs.Forget();
        _hushSince = m.Now;
        _bot.Say("the Listener can hear me ({:.0f} m off): lying low, nothing dug or put down", distance);
    }
    else if (m.Now - *_hushSince > HushMost)
    {
        _bot.Legs.Forget();
        _hushSince.reset();
        _hushOffUntil = m.Now + HushOff;
        _bot.Say("lying low {:.0f} s and the Listener still up: on with the work a moment", HushMost);
    }
}

void BotListener::StopLyingLow()
{
    if (!_hushSince)
        return;
    _bot.Legs.Forget();
    _hushSince.reset();
    _bot.Say("the Listener hears me no more: on with the work");
}

bool BotListener::EarNear(const Moment& m) const
{
    constexpr float EarQuiet = 10.0f;
    const Vec3 body = m.Feet + Up;
    BlockIndex::Walk walk = _bot.Index.Near(_bot.Index.Ear, m.Feet, EarQuiet);
    while (const std::optional<int> index = walk.Next(EarQuiet))
        if (const Cell c = m.World.CellAt(*index); glm::distance(body, c.Center()) <= EarQuiet && m.World.Get(c) == Block::Ear)
            return true;
    return false;
}

// Work beside it

bool BotListener::NearListener(const Cell& c) const
{
    constexpr float ListenerTargetOff = 9.0f, Rise = 6.0f;
    return _listener && Flat::DistanceXZ(c.Center(), _listenerAt) < ListenerTargetOff && std::abs(c.Center().y - _listenerAt.y) < Rise;
}

bool BotListener::LetsBe(const Moment& m, Job job, const Cell& target)
{
    if (!BotTask::OnCell(job) || !NearListener(target))
        return false;
    _listenerSkips.Add(m.World.Index(target));
    _bot.Say("{} at {} let be: the Listener is by it", job, target);
    return true;
}

// Getting away

bool BotListener::Evade(const Moment& m)
{
    constexpr float Slack = 2.0f, Height = 5.0f, Close = 4.5f, Dash = 3.5f, CornerLess = 3.0f;
    constexpr double EvadeMost = 20.0;
    const float distance = Flat::DistanceXZ(m.Feet, _listenerAt);
    const bool far = !_listener || std::abs(m.Feet.y - _listenerAt.y) >= Height;
    if (_evading && (far || distance >= Keep() + Slack))
    {
        StopEvading();
        return false;
    }
    if (_evading && m.Now - _evadeSince > EvadeMost)
    {
        StopEvading();
        _evadeOffUntil = m.Now + 3.0;
        _bot.Say("no way from the Listener for {:.0f} s: on with the work a moment", EvadeMost);
        return false;
    }
    if (!_evading && (far || !BeginEvading(m, distance)))
        return false;

    const Vec3 away = _bot.Aim.AwayFrom(m, _listenerAt);
    if (distance < Close)
        if (const std::optional<Vec3> way = _bot.Legs.SafeWay(m, away))
        {
            _bot.Legs.Forget();
            m.Step(*way);
            if (distance < Dash && Hunts())
            {
                m.Hands.Sprint = true;
                _bot.Senses.AllowSprint();
            }
            return true;
        }
    if (WalkHome(m))
        return true;
    if (const std::optional<Vec3> way = _bot.Legs.SafeWay(m, away))
    {
        m.Step(*way);
        return true;
    }
    if (distance >= CornerLess)
        return true;
    _corneredUntil = m.Now + 1.5;
    return false;
}

bool BotListener::BeginEvading(const Moment& m, float distance)
{
    if (distance >= Keep() || m.Now < _evadeOffUntil)
        return false;
    _bot.Interrupt();
    _evading = true;
    _evadeSince = m.Now;
    _evadePlanAt = 0.0;
    _bot.Say("the Listener {:.1f} m off ({}): away from it", distance, _listenerState);
    return true;
}

/// The beacon is the best place to be, unless the Listener is there.
bool BotListener::WalkHome(const Moment& m)
{
    constexpr double PlanEvery = 2.5;
    if (Flat::DistanceXZ(_bot.Beacon().Center(), _listenerAt) < Keep() + 4.0f)
        return false;
    if (m.Now >= _evadePlanAt)
    {
        _bot.Legs.Forget();
        _evadePlanAt = m.Now + PlanEvery;
    }
    else if (!_bot.Legs.HasPath())
        return false;
    _bot.Legs.Walk(m, _bot.Beacon(), 2.2f, BotLegs::Errand::Flight);
    return _bot.Legs.IsUnderWay(m);
}

void BotListener::StopEvading()
{
    _bot.Legs.Forget();
    _evading = false;
    _bot.Say("clear of the Listener");
}

// The roar

float BotListener::OffLine(const Vec3& from, const Vec3& to, const Vec3& p)
{
    constexpr float RoarBeyond = 4.0f;
    const Vec3 way = Flat::DirectionXZ(from, to);
    const float along = std::clamp(glm::dot(way, Flat::OnGround(p - from)), 0.0f, Flat::DistanceXZ(from, to) + RoarBeyond);
    return Flat::DistanceXZ(p, from + way * along);
}

void BotListener::NoteRoar(const StageEventNet& event)
{
    constexpr float Matters = 3.2f;
    constexpr double RoarSeconds = 2.6;
    const MobNet* const mob = _bot.FindMob(event.Mob);
    if (!mob && !_listener)
        return;
    const Vec3 from = mob ? mob->Position() : _listenerAt;
    if (OffLine(from, event.At, _bot.Feet()) >= Matters)
        return;
    _bot.Interrupt();
    _roarFrom = from;
    _roarTo = event.At;
    _roaring = true;
    _roarUntil = _bot.Now() + RoarSeconds;
    _bot.Say("the Listener roars {} me: off its line", _bot.IsMine(event) ? "at" : "by");
}

bool BotListener::DodgeRoar(const Moment& m)
{
    constexpr float RoarClear = 2.2f;
    if (!_roaring)
        return false;
    if (m.Now >= _roarUntil)
    {
        _bot.Legs.Forget();
        _roaring = false;
        return false;
    }
    if (OffLine(_roarFrom, _roarTo, m.Feet) >= RoarClear)
        return true;
    const Vec3 line = Flat::DirectionXZ(_roarFrom, _roarTo), along = line == Zero ? _bot.Aim.BackOfLook() : line;
    const bool isRight = along.z * (m.Feet.x - _roarFrom.x) - along.x * (m.Feet.z - _roarFrom.z) >= 0.0f;
    const Vec3 aside = Vec3(along.z, 0.0f, -along.x) * (isRight ? 1.0f : -1.0f);
    std::optional<Vec3> way = _bot.Legs.SafeWay(m, aside);
    if (!way)
        way = _bot.Legs.SafeWay(m, -aside);
    if (way)
        m.Step(*way);
    return true;
}

}
