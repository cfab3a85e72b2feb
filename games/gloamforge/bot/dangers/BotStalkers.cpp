/*
 * Turns the bot's look to the Silent Head or the Elder, backs off from the Elder, holds it in view
 * for a party, and puts off work beside it. Update finds the Elder and settles who keeps it; the
 * other Elder methods go by the position it stored, so they are as fresh as its last call.
 * WatchSilent prefers a Silent Head and falls back on that position. Both share one clock and one
 * glance schedule, which start anew once neither has been there.
 */
#include "games/gloamforge/bot/dangers/BotStalkers.h"

#include "games/gloamforge/bot/BotMind.h"

namespace Zuvo::Games::Gloamforge
{

BotStalkers::BotStalkers(BotMind& bot) : _bot(bot), _elderSkips(bot.Task) {}

// Watching

const MobNet* BotStalkers::Silent() const
{
    const auto& mobs = _bot.Runner.Mobs;
    const auto found = std::ranges::find(mobs, MobKind::SilentHead, &MobNet::Kind);
    return found == mobs.end() ? nullptr : &*found;
}

void BotStalkers::WatchSilent(const Moment& m)
{
    const MobNet* const silent = Silent();
    const std::optional<Vec3> at = silent ? std::optional(silent->Position()) : _elder;
    const std::optional<float> yaw = at ? LookToward(m, *at, !silent) : std::nullopt;
    _watchingSilent = yaw.has_value();
    if (yaw)
        m.Hands.Look = yaw;
    // Being out of range does not stop the clock. Only when neither is there does the bot need its
    // reaction time again.
    if (!at)
        _silentSince.reset();
}

std::optional<float> BotStalkers::LookToward(const Moment& m, const Vec3& at, bool isElder)
{
    constexpr float SilentFar = 34.0f, ElderMore = 10.0f, SilentTorch = 6.5f, ElderTorch = 8.0f, TorchInstead = 16.0f;
    const float distance = Flat::DistanceXZ(m.Feet, at);
    if (distance > (isElder ? ElderHoldNow(m) + ElderMore : SilentFar))
        return std::nullopt;
    if (!_silentSince)
    {
        _silentSince = m.Now;
        _nextGlance = m.Now + _random.Range(6.0f, 14.0f) * (_bot.Skill() + 0.5f);
    }
    // Reaction time: 5 s at skill 0, 3 s at 0.5, 1 s at 1.
    if (m.Now - *_silentSince < 5.0 - 4.0 * _bot.Skill())
        return std::nullopt;
    // Settled before the torch, which may go down even during a glance away. For the keeper of the
    // Elder Glances is not called at all, so no glance begins.
    const bool glances = !(isElder && _keeper) && Glances(m);
    if (distance <= (isElder ? ElderTorch : SilentTorch))
        LightUp(m, 2.0);
    if (glances)
        return std::nullopt;
    const float yaw = _bot.Aim.YawTo(m, at);
    if (!_bot.Watchers.IsInLine(m, yaw))
        return yaw;
    // A light helps as well, and no Watcher minds it.
    if (distance <= TorchInstead)
        LightUp(m, 5.0);
    return std::nullopt;
}

bool BotStalkers::Glances(const Moment& m)
{
    // At skill 1 a glance lasts 0.8 s and the next comes 9 to 21 s after its end; at skill 0 it
    // lasts 2.5 s, with 3 to 7 s between.
    if (m.Now >= _nextGlance)
    {
        _glanceUntil = m.Now + 2.5 - 1.7 * _bot.Skill();
        _nextGlance = _glanceUntil + _random.Range(6.0f, 14.0f) * (_bot.Skill() + 0.5f);
    }
    return m.Now < _glanceUntil;
}

/// Not while it digs: a torch at its feet would stand before the block.
bool BotStalkers::LightUp(const Moment& m, double every)
{
    // Placing stands last in the chain, so it is tried only when nothing else forbids it. The wait
    // starts only once a torch is down; a failed try may be repeated in the next frame.
    if (m.Has(Item::Torch) == 0 || m.Now < _nextTorch || m.World.InLight(m.Feet + Up, 0.0f) || _bot.Building.OnColumn(m.Feet) ||
        _bot.Digging.IsDigging() || !_bot.Stations.PlaceTorchAtFeet(m))
        return false;
    _nextTorch = m.Now + every;
    return true;
}

// The Elder

float BotStalkers::ElderHoldNow(const Moment& m)
{
    return Gaze::ElderHold(CraftWeather::FogNow(m.Spec, m.Clock));
}

void BotStalkers::Update(const Moment& m)
{
    constexpr double DecideEvery = 0.5, LookEvery = 8.0;
    const auto& mobs = _bot.Runner.Mobs;
    const auto found = std::ranges::find_if(mobs, [](const MobNet& mob) {
        return mob.Kind == MobKind::ElderSilent && mob.State != MobState::Crumble && mob.State != MobState::Sink;
    });
    _elder = found == mobs.end() ? std::nullopt : std::optional(found->Position());
    if (!_elder)
        _keeper = false;
    else if (m.Now >= _keeperLook)
    {
        _keeperLook = m.Now + DecideEvery;
        if (const bool keeps = KeepsElder(m); keeps != std::exchange(_keeper, keeps))
            _bot.Say(keeps ? "I keep the Elder in view" : "another keeps the Elder in view");
    }
    // While the Elder is there, the put-off cells are reviewed every 8 s. Once it is gone the wait
    // is skipped, and NearElder is then false for any cell.
    if (_elderSkips.IsEmpty() || (_elder && m.Now < _elderSkipsLookAt))
        return;
    _elderSkipsLookAt = m.Now + LookEvery;
    const int free = _elderSkips.Review(m.World, [&](const Cell& c) { return NearElder(c); });
    if (free > 0 && _elder)
        _bot.Say("the Elder moved off: {} job(s) by it again", free);
    else if (free > 0)
        _bot.Say("the Elder is gone: the work by it again");
}

bool BotStalkers::NearElder(const Cell& c) const
{
    constexpr float ElderOff = 4.5f, Rise = 6.0f;
    return _elder && Flat::DistanceXZ(c.Center(), *_elder) < ElderOff && std::abs(c.Center().y - _elder->y) < Rise;
}

bool BotStalkers::LetsBe(const Moment& m, Job job, const Cell& target)
{
    if (!BotTask::OnCell(job) || !NearElder(target))
        return false;
    _elderSkips.Add(m.World.Index(target));
    _bot.Say("{} at {} let be: the Elder is by it", job, target);
    return true;
}

bool BotStalkers::KeepOffElder(const Moment& m)
{
    constexpr float ElderOff = 4.5f, ElderClear = 7.0f, Rise = 4.0f;
    // Two distances keep the bot from wavering: it starts backing off within 4.5 m and goes on up
    // to 7 m. At 6 m it moves only if it was already backing off in the last call.
    const bool isClose = _elder && Flat::DistanceXZ(m.Feet, *_elder) < (_offElder ? ElderClear : ElderOff) && std::abs(_elder->y - m.Feet.y) <= Rise;
    const std::optional<Vec3> way = isClose ? _bot.Legs.SafeWay(m, _bot.Aim.AwayFrom(m, *_elder)) : std::nullopt;
    _offElder = way.has_value();
    if (!way)
        return false;
    m.LookAt(*_elder);
    m.Step(*way);
    _bot.Interrupt();
    _bot.Legs.PlanNotBefore(m.Now + 0.5);
    return true;
}

/// Several bots may be about as near as the nearest: the one whose id comes first keeps it.
bool BotStalkers::KeepsElder(const Moment& m) const
{
    constexpr float KeeperSlack = 4.0f;
    const float own = Flat::DistanceXZ(m.Feet, *_elder);
    float nearest = own;
    std::vector<const CraftAgent*> others;
    for (const CraftAgent* agent : _bot.Runner.Agents())
        if (agent != &m.Me && !agent->Down)
        {
            others.push_back(agent);
            nearest = std::min(nearest, Flat::DistanceXZ(agent->Owner().Position(), *_elder));
        }
    // At 10 m, with another bot at 8 m, both are within 8 + 4 = 12 m and the lower id keeps the
    // Elder; at 13 m this bot is out. A lone bot is never the keeper, so it still glances away.
    if (others.empty() || own > nearest + KeeperSlack)
        return false;
    return std::ranges::none_of(others, [&](const CraftAgent* other) {
        return Flat::DistanceXZ(other->Owner().Position(), *_elder) <= nearest + KeeperSlack && other->UserId() < m.Me.UserId();
    });
}

bool BotStalkers::KeepElder(const Moment& m) const
{
    constexpr float KeepInside = 3.0f, Nearest = 7.5f;
    if (!_keeper || !_elder || Flat::DistanceXZ(m.Feet, *_elder) < 0.01f)
        return false;
    m.LookAt(*_elder);
    const Vec3 way = Flat::DirectionXZ(m.Feet, *_elder);
    // Closes in to 3 m inside the hold distance, but not past 7.5 m, which lies outside the 7 m of
    // KeepOffElder. A hold of 12 m brings it to 9 m, one of 9 m to 7.5 m. It counts as keeping
    // even when it takes no step.
    if (Flat::DistanceXZ(m.Feet, *_elder) > std::max(Nearest, ElderHoldNow(m) - KeepInside) && _bot.Legs.StepAhead(m, way))
        m.Step(way);
    return true;
}

}
