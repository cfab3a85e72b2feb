/*
 * Plays one fighter from `Tick`, which reads the session, writes the walking direction into the
 * hands and sends shots, barrier and purchase as RPCs. The steps run in a fixed order, and one
 * that takes the tick keeps the later ones from running. All timers compare with `_now`, which
 * `Tick` sets before any step, just as it fills `_ways` before anything steers or looks. Shots at
 * fighters and at the core share one cooldown. Once the match is over, the outcome text is
 * written, and from then on it stops all further work.
 */
#include "games/vantorbel/bot/ClashBotPilot.h"

#include <algorithm>

#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "base/Random.h"
#include "engine/world/World.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"
#include "platform/logic/Flat.h"
#include "platform/net/BotCompany.h"

namespace Zuvo::Games::Vantorbel
{

using namespace Platform;
using Platform::Logic::Flat::DirectionXZ;
using Platform::Logic::Flat::DistanceXZ;

namespace
{

// Initialising this ties the pilot to `ClashRunner`; the value itself isn't read here.
const bool Registered = BotPilots::Register<ClashRunner, ClashBotPilot>();

// Metres
constexpr float AtPlace = 1.2f;          ///< Near enough to a shard or the barrier's spot.
constexpr float InWell = 2.0f;
constexpr float Sight = 12.0f;           ///< Shoots whoever it sees this near.
constexpr float HuntRange = 11.0f;
constexpr float SpawnClearance = 6.5f;    ///< Keeps out of where the others arrive, which burns.
// A bot that hasn't come this far from its last noted position counts as getting nowhere.
constexpr float Progress = 0.35f;

constexpr float EnoughEnergy = 24.0f;    ///< For a barrier, with a little left.

// Seconds
constexpr double SiegeEvery = 2.5;    ///< Between shots at a core: faster, and it falls before a newcomer has found the way back to it.
// `ShotEvery` is a little longer than the rules' own interval, which leaves a margin between two
// requests.
constexpr double GatherFor = 8.0, TurnFor = 0.3, ShotEvery = ClashRules::FireInterval + 0.05, StuckAfter = 0.9, SidestepFor = 0.9, PlanEvery = 0.25;

// With people in the match
constexpr float Shoulders = 0.8f;                                                  // metres between two who stand
constexpr double NoticeFor = 1.0, ForgetAfter = 2.0;                               // seconds
constexpr float StrayStanding = 0.5f, StrayRunning = 1.0f, FullRun = 5.0f;         // metres beside the target; metres a second
constexpr double AlertFor = 4.0;                                                   // seconds after a blow: looks as far as bolts fly
constexpr double DefendFor = 8.0;                                                  // seconds after each hit
constexpr float InDanger = 0.6f;                                                   // what is left of a core then
constexpr double SiegeTogether = 1.5;                                              // as `SiegeEvery`, beside a person

bool HasPeople(const ClashAgent& me)
{
    return BotCompany::Now(me.Player()).HasPeople();
}

// Someone who has lost the connection no longer counts, so bots stop making allowances for them.
bool IsPerson(const ClashAgent& fighter)
{
    return fighter.Player()->Connected && BotCompany::IsPerson(*fighter.Player());
}

bool WatchesOnly()
{
    // Without the check for empty, two empty answers would match and make the bot passive.
    const std::string watcher = LaunchArgs::Get("-zuvo-bot-passive");
    return !watcher.empty() && watcher == LaunchArgs::Get("-zuvo-bot-name");
}

}

ClashBotPilot::ClashBotPilot(ClashRunner& session) : _session(session), _isPassive(WatchesOnly()) {}

// Null while no fighter in the session is owned here. It is looked up anew on each tick, so no
// pointer to the own fighter is kept.
ClashAgent* ClashBotPilot::Me() const
{
    const auto mine = std::ranges::find_if(_session.Fighters(), [](const ClashAgent* fighter) { return fighter->IsOwner(); });
    return mine == _session.Fighters().end() ? nullptr : *mine;
}

void ClashBotPilot::Tick(BotHands& hands, float)
{
    ClashAgent* const me = Me();
    if (!me || !_outcome.empty() || _session.Phase == ClashPhase::Lobby)
        return;
    if (_session.Phase == ClashPhase::Over)
        return Conclude(*me);
    if (me->Down || _isPassive)
        return;
    _now = Clock::Real();
    // Made once, on the first tick that gets this far, and kept for the rest of the match.
    if (!_ways)
        _ways.emplace(_session.Arena());
    // Teams are 0 and 1, so `1 - Team` is the other one. With its core gone, the well, the barrier
    // and the upgrade are all passed over.
    if (_session.CoreFraction(1 - me->Team) <= 0.0f)
        return Hunt(*me, hands);
    // `Build` is asked only when `Gather` lets go. If neither takes the tick, the bot fights on
    // and both are tried again next time, until the barrier has been requested.
    if (!_built && (Gather(*me, hands) || Build(*me, hands)))
        return;
    Shop(*me);
    // A bot that has just fired doesn't walk in that tick. Between shots `ShootSomebody` returns
    // false, and defending or advancing goes on.
    if (!ShootSomebody(*me) && !Defend(*me, hands))
        Advance(*me, hands);
    if (hands.Move == Vec3(0.0f) && HasPeople(*me))
        StepAside(*me, hands);
}

// The plan

bool ClashBotPilot::Gather(const ClashAgent& me, BotHands& hands)
{
    // Once `_buildAt` is set the bot is turning to build, and must not be drawn back to the shard.
    if (me.Energy > EnoughEnergy || _buildAt)
        return false;
    const Vec3 at = me.Owner().Position(), shard = _session.Arena().Shard(me.Team, 0);
    if (DistanceXZ(at, shard) > AtPlace)
    {
        hands.Move = Steer(at, shard);
        return true;
    }
    // The wait starts on arrival, not on setting out, so a long way there doesn't shorten it.
    if (!_gatherUntil)
        _gatherUntil = _now + GatherFor;
    return _now < *_gatherUntil;
}

/// Left and right of the way out, each team mate at a place of their own.
Vec3 ClashBotPilot::BarrierSpot(const ClashAgent& me) const
{
    constexpr float AcrossFrom[] = {1, -1, 2, -2};    // of the first one's distance to the middle line
    // The place is the number of team mates listed before this one, so all bots agree on it
    // without talking. The third of a team gets place 2 and factor 2: the same spot, twice as far
    // from the middle line. A fifth would share the first one's.
    int place = 0;
    for (const ClashAgent* mate : _session.Fighters())
    {
        if (mate == &me)
            break;
        place += mate->Team == me.Team;
    }
    return _session.Arena().BarrierSpot(me.Team) * Vec3(1, 1, AcrossFrom[place % 4]);
}

bool ClashBotPilot::Build(ClashAgent& me, BotHands& hands)
{
    const Vec3 at = me.Owner().Position(), spot = BarrierSpot(me);
    if (me.Energy < ClashRules::BarrierCost)
        return false;
    // The distance counts only until the turn has begun; after that a small drift can't restart
    // the walk.
    if (!_buildAt && DistanceXZ(at, spot) > AtPlace)
    {
        hands.Move = Steer(at, spot);
        return true;
    }
    // Barriers stand across the builder's view: at the enemy first.
    hands.Move = Right * (me.Team == 0 ? 0.05f : -0.05f);
    // Set once. The tiny move above turns the fighter during these 0.3 seconds, before the request
    // goes out.
    if (!_buildAt)
        _buildAt = _now + TurnFor;
    if (_now < *_buildAt)
        return true;
    me.BuildRpc();
    // Noted when the request is sent, without waiting for an answer, so it is made once a match.
    _built = true;
    return true;
}

void ClashBotPilot::Shop(ClashAgent& me)
{
    const int level = _session.LevelOf(me.Team, Upgrade::Sparks);
    // The level belongs to the team, so a mate's purchase also ends this. `_bought` prevents a
    // second request while the level still reads 0.
    if (_bought || level > 0 || me.Energy < ClashRules::Cost(Upgrade::Sparks, level))
        return;
    me.BuyRpc(Upgrade::Sparks);
    _bought = true;
}

bool ClashBotPilot::ShootSomebody(ClashAgent& me)
{
    // This stands before the cooldown check so that blows between shots are noticed too. `_hp`
    // starts at 0 and rises again after a respawn, and neither looks like a blow. `HasPeople`
    // comes last because the exchange has to happen in any case.
    if (const int left = me.Hp; left < std::exchange(_hp, left) && HasPeople(me))
        _alertUntil = _now + AlertFor;
    if (_now < _nextShot)
        return false;
    const float sight = _now < _alertUntil ? ClashRules::Range : Sight;
    const auto isTarget = [&](const ClashAgent* other)
    {
        const Vec3 at = other->Owner().Position();
        return other->Team != me.Team && !other->Down && DistanceXZ(at, me.Owner().Position()) < sight && IsSeen(me, at);
    };
    // Takes the first match in the session's order, not the nearest.
    const auto target = std::ranges::find_if(_session.Fighters(), isTarget);
    if (target == _session.Fighters().end())
        return false;
    const std::optional<Vec3> aim = AimAt(me, **target);
    if (aim)
        FireAt(me, *aim);
    // False while the target is still being noticed, so the bot keeps moving meanwhile.
    return aim.has_value();
}

std::optional<Vec3> ClashBotPilot::AimAt(const ClashAgent& me, const ClashAgent& target)
{
    const Vec3 chest = target.Owner().Position() + Up;
    if (!HasPeople(me))
        return chest;
    // The exchanges note this sighting before any return below, or the next call would measure
    // from an outdated one.
    const double since = _now - std::exchange(_seenAt, _now);
    const float steps = DistanceXZ(std::exchange(_targetWas, chest), chest);
    // A new target, or one unseen for over two seconds, starts the notice period afresh. That also
    // discards `steps`, which may have been measured from somebody else's position.
    if (std::exchange(_target, &target) != &target || since > ForgetAfter)
        _noticedAt = _now;
    if (_now - _noticedAt < NoticeFor)
        return std::nullopt;
    const float speed = since > 0.0 ? steps / static_cast<float>(since) : 0.0f;
    // A target that moved 1.5 metres in 0.5 seconds runs at 3, which is 0.6 of a full run, so the
    // shot strays by up to 0.8 metres sideways and 0.4 in height. From 5 metres a second on it
    // stays at 1 metre.
    const float stray = Lerp(StrayStanding, StrayRunning, Clamp01(speed / FullRun));
    Random& random = Random::Shared();
    return chest + Vec3(random.Range(-stray, stray), random.Range(-stray, stray) / 2, random.Range(-stray, stray));
}

const ClashAgent* ClashBotPilot::PersonAtCore(int team) const
{
    const auto isThere = [&](const ClashAgent* fighter)
    {
        const float away = DistanceXZ(fighter->Owner().Position(), _session.Arena().Core(team));
        // The range is that of a bolt: whoever could hit the core from there counts as being at
        // it.
        return fighter->Team != team && !fighter->Down && away < ClashRules::Range && IsPerson(*fighter);
    };
    const auto person = std::ranges::find_if(_session.Fighters(), isThere);
    return person == _session.Fighters().end() ? nullptr : *person;
}

/// Against people, bots turn back when their core is struck: the nearest, half the team at most, and from beyond the well only once the
/// core is in danger. Those beside people don't, they come along: a team that defends loses.
bool ClashBotPilot::Defend(ClashAgent& me, BotHands& hands)
{
    const float left = _session.CoreFraction(me.Team);
    // The last value is kept until the next call, so damage done while other steps took the tick
    // is still noticed. Each further loss starts the eight seconds again.
    if (left < std::exchange(_coreLeft, left))
        _defendsUntil = _now + DefendFor;
    const auto& fighters = _session.Fighters();
    const bool besidePeople = std::ranges::any_of(fighters, [&](const ClashAgent* mate) { return mate->Team == me.Team && IsPerson(*mate); });
    const ClashArena& arena = _session.Arena();
    const auto away = [&](const ClashAgent* fighter) { return DistanceXZ(fighter->Owner().Position(), arena.Core(me.Team)); };
    // With 0.6 of the core or less left, distance no longer excuses anybody.
    const bool isTooFar = left > InDanger && away(&me) > arena.CoreX + ClashArenas::WellRadius;
    if (_now >= _defendsUntil || besidePeople || !HasPeople(me) || isTooFar)
        return false;
    const auto isMate = [&](const ClashAgent* other) { return other->Team == me.Team && !other->Down; };
    const auto isNearer = [&](const ClashAgent* other) { return isMate(other) && away(other) < away(&me); };
    const auto isRaider = [&](const ClashAgent* other) { return other->Team != me.Team && !other->Down && away(other) < ClashRules::Range; };
    const auto raider = std::ranges::find_if(fighters, isRaider);
    // `isMate` includes this bot. Of four standing mates, one with a single mate nearer goes (2 <
    // 4), and one with two nearer stays (4 >= 4). Odd numbers round up: two of three go, and a
    // lone survivor does too.
    if (raider == fighters.end() || 2 * std::ranges::count_if(fighters, isNearer) >= std::ranges::count_if(fighters, isMate))
        return false;
    Chase(me, **raider, hands);
    return true;
}

void ClashBotPilot::Advance(ClashAgent& me, BotHands& hands)
{
    const Vec3 at = me.Owner().Position(), core = _session.Arena().Core(1 - me.Team);
    const bool isTogether = PersonAtCore(1 - me.Team);    // nobody is left alone there, whatever the well may offer
    // While the well is open the bot stands in it and leaves the core alone, unless a person is
    // already attacking there.
    if (_session.WellOpen && !isTogether)
    {
        if (DistanceXZ(at, ClashArena::Well) > InWell)
            hands.Move = Steer(at, ClashArena::Well);
        return;
    }
    // Being near isn't enough: with something in between, it walks on until the core is in view.
    if (DistanceXZ(at, core) > ClashArenas::BotCoreStandoff || !IsSeen(me, core))
    {
        hands.Move = Steer(at, core);
        hands.Sprint = true;
    }
    else if (_now >= _nextShot && _now >= _nextSiege)
    {
        FireAt(me, core + Up * 1.6f);
        // `FireAt` has already set the general cooldown. This longer one holds for the core alone,
        // so rivals can still be shot in between.
        _nextSiege = _now + (isTogether ? SiegeTogether : SiegeEvery);
    }
}

void ClashBotPilot::Hunt(ClashAgent& me, BotHands& hands)
{
    const Vec3 at = me.Owner().Position();
    const ClashAgent* prey = nullptr;
    const auto distance = [&](const ClashAgent& fighter) { return DistanceXZ(at, fighter.Owner().Position()); };
    // Picks the nearest rival still standing. With none left, the bot stays where it is.
    for (const ClashAgent* other : _session.Fighters())
        if (other->Team != me.Team && !other->Down && (!prey || distance(*other) < distance(*prey)))
            prey = other;
    if (prey)
        Chase(me, *prey, hands);
}

void ClashBotPilot::Chase(ClashAgent& me, const ClashAgent& prey, BotHands& hands)
{
    const Vec3 at = me.Owner().Position();
    Vec3 goal = prey.Owner().Position();
    if (DistanceXZ(at, goal) <= HuntRange && IsSeen(me, goal))
    {
        // `AimAt` is asked only when a shot is due. Without an aim the bot waits here, since it is
        // near enough already.
        if (const std::optional<Vec3> aim = _now >= _nextShot ? AimAt(me, prey) : std::nullopt)
            FireAt(me, *aim);
        return;
    }
    const Vec3 spawn = _session.Arena().SpawnCenter(prey.Team);
    // Prey 2 metres from its spawn centre is approached only to the point 6.5 metres out on the
    // bot's own side. The half metre less in the test leaves prey close to that ring as the goal.
    if (DistanceXZ(goal, spawn) < SpawnClearance - 0.5f)
        goal = spawn + DirectionXZ(spawn, at) * SpawnClearance;
    hands.Move = Steer(at, goal);
}

// Hands and feet

/// Across the arena: that keeps the distance to the well and the cores.
void ClashBotPilot::StepAside(const ClashAgent& me, BotHands& hands) const
{
    const Vec3 at = me.Owner().Position();
    const auto& fighters = _session.Fighters();
    const auto isInside = [&](const ClashAgent* other)
    { return other != &me && !other->Down && DistanceXZ(other->Owner().Position(), at) < Shoulders; };
    const auto other = std::ranges::find_if(fighters, isInside);
    if (other == fighters.end())
        return;
    const float apart = at.z - (*other)->Owner().Position().z;
    const bool comesFirst = std::ranges::find(fighters, &me) < other;    // tells two on the same spot apart
    // The two get opposite signs and so part: the one with the larger z goes up, the other down.
    // On equal z, the one listed first goes up.
    hands.Move = Vec3(0, 0, apart > 0.0f || (apart == 0.0f && comesFirst) ? 1 : -1);
}

Vec3 ClashBotPilot::Steer(const Vec3& from, const Vec3& to)
{
    // Plans again after 0.25 seconds, when the goal has moved by more than a metre, or when the
    // next turn is reached. Otherwise the old turn stays good, which saves searching on each tick.
    if (_now >= _planAt || DistanceXZ(to, _goal) > 1.0f || DistanceXZ(from, _turn) < 0.3f)
    {
        _planAt = _now + PlanEvery;
        _goal = to;
        // Only the first point of the way is kept, and `front` needs `Find` to return at least
        // one.
        _turn = _ways->Find(from, to).front();
    }
    const Vec3 ahead = DirectionXZ(from, _turn);
    // Measured from the last noted position rather than from tick to tick, so slow but steady
    // walking still counts as progress.
    if (glm::distance(from, _lastPosition) > Progress)
    {
        _lastPosition = from;
        _progressAt = _now;
    }
    else if (_now - _progressAt > StuckAfter && _now > _sidestepUntil)
    {
        _sidestepUntil = _now + SidestepFor;
        // The side changes with each attempt, so if one way round is blocked the next attempt goes
        // the other way.
        _side = -_side;
        _progressAt = _now;
    }
    // Walking along x with `_side` at 1 gives (0.2, 0, -1) before normalising: almost square to
    // the way, with a slight pull forward. At -1 the z is turned round.
    return _now < _sidestepUntil ? Normalize(ahead * 0.2f + Vec3(ahead.z, 0, -ahead.x) * _side) : ahead;
}

bool ClashBotPilot::IsSeen(const ClashAgent& me, const Vec3& place) const
{
    const Vec3 at = me.Owner().Position();
    // A rival's barrier doesn't count as being in the way, so the bot shoots at what stands behind
    // it.
    const auto isInTheWay = [&](const BarrierNet& barrier) { return barrier.Team == me.Team && barrier.Footprint().Crosses(at, place); };
    return _ways->IsSeen(at, place) && std::ranges::none_of(_session.Barriers, isInTheWay);
}

void ClashBotPilot::FireAt(ClashAgent& me, const Vec3& point)
{
    ++_shots;
    _nextShot = _now + ShotEvery;
    // The direction starts at the head, not at the owner's position, which `IsSeen` and the
    // distances use.
    me.FireRpc(Normalize(point - me.Head()));
}

void ClashBotPilot::Conclude(const ClashAgent& me)
{
    const ClashOutcome outcome = _session.Outcome;
    const bool won = outcome == (me.Team == 0 ? ClashOutcome::TeamAWins : ClashOutcome::TeamBWins);
    const char* const result = outcome == ClashOutcome::Draw ? "draw" : outcome == ClashOutcome::Aborted ? "aborted" : won ? "won" : "lost";
    const auto yes = [](bool is) { return is ? "True" : "False"; };
    // `built` and `upgrade` tell what this bot requested, and `shots` counts requests to fire. An
    // end reason without a name is written as "?".
    _outcome = fmt::format("clash:{},reason={},kills={},shots={},built={},upgrade={}", result,
                           boost::describe::enum_to_string(_session.EndReason.Value(), "?"), int(me.Kills), _shots, yes(_built), yes(_bought));
    Log::Info("[clash-bot] " + _outcome);
}

}
