/*
 * Chooses the nest that pays best per second, takes its egg and brings it home past the guardian.
 * RaidNow picks the nest through BestNest and resets the grab state when the choice changes;
 * RaidAct walks there, waits for a good moment and asks for the grab, whose answer arrives in
 * OnGrab. With the egg in hand HomeAct does the walking while CarryCheck decides on traps and the
 * lute. Escapes is the shared forecast, used both for choosing a nest and for the moment of the
 * grab. Failed nests are shut out for a while through _avoidUntil.
 */
#include "games/quillnap/bot/jobs/Raiding.h"

#include <boost/describe/enum_to_string.hpp>

#include "games/quillnap/bot/EggBotBrain.h"
#include "games/quillnap/logic/room/Chase.h"
#include "platform/logic/Flat.h"
#include "platform/net/BotCompany.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform::Logic::Flat;

namespace
{

// What an egg is worth, in seconds of its pet's income
constexpr double ValueHorizon = 600.0;

// How much the bot likes what it would do anyway
constexpr double KeepsNest = 1.4, ForestForTree = 1.6, DimensionCandy = 1.25;

constexpr float OthersNest = 30.0f;        ///< Metres: whoever is this near to a nest goes for its egg.
constexpr double WaitCost = 6.0;           ///< Seconds that a guardian will keep it waiting.
constexpr double LuteAhead = 45.0;         ///< Seconds of walking in which a lute gets ready.

// At the nest
constexpr float AtNestRange = 1.5f, StillAtNest = 2.2f, GrabStand = 0.9f;
constexpr double GrabAnswer = 3.0;
constexpr int GrabTries = 3;

// On the way home
constexpr float SafeBeyond = 4.0f;         ///< Metres past the line where guardians turn back.
constexpr float LuteSees = 21.5f;          ///< Metres from a guardian at which it thinks of the lute.

/// Straight south.
Vec3 EscapePoint(const Vec3& from, int biome)
{
    const float middle = Spaces::Spec(biome)->RoadX, half = DimensionLayout::IsDimensionBiome(biome) ? 140.0f : 150.0f;
    // Only an x outside the band is pulled in: with the middle at 0 and a half width of 150, a
    // start at x = 170 runs to 150, while one at 100 keeps its x.
    return {std::clamp(from.x, middle - half, middle + half), 0.0f, Chase::SafeZ(biome) - SafeBeyond};
}

/// The nearest egg of the farthest biome that is open to a player: there the arrow on their screen leads them.
std::optional<int> NextNestOf(const EggAgent& player, const EggRunner& room)
{
    const auto& nests = ValleyLayout::Current().Nests;
    const int open = Gates::OpenTo(player.SpeedStat);
    const auto metres = [&](int nest) { return DistanceXZ(player.Feet(), nests[nest].Position); };
    std::optional<int> next;
    for (int i = 0; i < std::min<int>(room.Nests.Count(), nests.size()); ++i)
    {
        if (!room.Nests[i].HasEgg() || nests[i].Biome > open)
            continue;
        // A higher biome beats any distance; distance decides only within one biome, and on a tie
        // the lower index stays.
        if (!next || nests[i].Biome > nests[*next].Biome || (nests[i].Biome == nests[*next].Biome && metres(i) < metres(*next)))
            next = i;
    }
    return next;
}

/// Where a guardian on its round comes nearest.
Vec3 RingPointNear(int biome, const Vec3& p)
{
    const Vec3& home =
        DimensionLayout::IsDimensionBiome(biome) ? DimensionLayout::Current().HomeOf(biome) : ValleyLayout::Current().GuardianHomes.at(biome);
    return home + DirectionXZ(home, p) * ValleyLayout::PatrolRadius;
}

}

// Which nest

double Raiding::ValueOf(const NestNet& egg, int biome) const
{
    const double income = Economy::PetIncome(SpeciesCatalog::At(egg.Species), biome, Mutation::None, 1.0, 0);
    int equipped = 0;
    double weakest = std::numeric_limits<double>::infinity();
    for (const PetNet& pet : _view.Me->Pets)
        if (pet.Equipped)
        {
            ++equipped;
            weakest = std::min<double>(weakest, pet.Income);
        }
    // A species that is not yet in the index brings its reward on top, whether the pet is kept or
    // sold.
    const double bonus = _view.Me->Index->Has(egg.Species) ? 0.0 : income * Economy::IndexRewardSeconds;
    if (equipped < _view.Farm.Capacity())
        return bonus + income * ValueHorizon;
    // It is sold, or takes the place of the weakest pet.
    return bonus + std::max(income * Economy::SellSeconds, weakest * Economy::SellSeconds + (income - weakest) * ValueHorizon);
}

std::optional<Raiding::Worth> Raiding::WorthOf(int nest) const
{
    const NestNet& egg = _view.Room.Nests[nest];
    const Nest& place = Spaces::NestAt(nest);
    // The nest it is already raiding is exempt from the avoid time and gets the KeepsNest bonus,
    // but the other reasons to refuse still hold for it.
    const bool isMine = _self.Is(Job::Raid) && nest == _nest;
    // While people are in the room a pool bot leaves them the eggs above Epic.
    const bool isLeft = _self.Options.PoolBot && _view.PeopleHere() && egg.Rarity > uint8_t(Rarity::Epic);
    const bool isElsewhere = (_self.Options.Qa & EggBotQa::Dimension) && !DimensionLayout::IsDimensionBiome(place.Biome);
    if (!egg.HasEgg() || isLeft || isElsewhere || !_view.BiomeOpen(place.Biome) || (_self.Clock < _avoidUntil[nest] && !isMine) ||
        SomeoneAtIt(place.Position))
        return {};

    const Vec3 escape = EscapePoint(place.Position, place.Biome), home = _view.Home().Local(1.2f, 2.0f);
    const bool isBeyond = DimensionLayout::IsDimensionBiome(place.Biome);
    // The way back has two legs, a straight run to the escape point and then the trip home from
    // there.
    const float back = DistanceXZ(place.Position, escape) + BotGround::TripLength(escape, home);
    // The bool adds one more second for a dimension. A way of 120 m at 10 m/s and 90 m back at 6
    // m/s makes 12 + 15 + 1 = 28 s, or 29 s from a dimension.
    const double seconds = _self.TripTo(place.Position) / _self.TripSpeed() + back / _self.CarrySpeed(_self.PlannedRideFactor()) + 1.0 + isBeyond;

    double value = ValueOf(egg, place.Biome) * _self.Skill.NestLean[nest];
    const bool wantsForest = _view.Farm.Forest && _view.Farm.Tree < EnchantedTree::EggsNeeded;
    value *= wantsForest && place.Biome == ValleyLayout::ForestBiome ? ForestForTree : isBeyond ? DimensionCandy : 1.0;
    // Another nest must pay more than 1.4 times as much per second to draw the bot away, so small
    // changes in distance don't make it turn back and forth.
    return Worth{value * (isMine ? KeepsNest : 1.0), seconds};
}

bool Raiding::SomeoneAtIt(const Vec3& nest) const
{
    const float mine = _self.DistanceTo(nest);
    return std::ranges::any_of(_view.Others, [&](const EggAgent* other)
    {
        const float theirs = DistanceXZ(other->Feet(), nest);
        // Being near isn't enough: the other one must also be nearer than the bot, so the bot
        // keeps a nest it is closer to itself.
        return _view.IsAble(*other) && theirs < OthersNest && theirs < mine;
    });
}

std::vector<int> Raiding::PeoplesNests() const
{
    std::vector<int> nests;
    if (!_self.Options.PoolBot || !_view.PeopleHere())
        return nests;
    for (const EggAgent* other : _view.Others)
        if (Platform::BotCompany::IsPerson(*other->Player()) && _view.IsAble(*other) && !other->InDimension())
            if (const auto nest = NextNestOf(*other, _view.Room))
                nests.push_back(*nest);
    return nests;
}

std::optional<int> Raiding::BestNest() const
{
    // Stays infinite when no egg is incubating. With no free slot either, each nest then fails the
    // test below and no raid starts.
    double firstReady = std::numeric_limits<double>::infinity();
    for (int slot = 0; slot < _view.IncubatorCount(); ++slot)
        if (const IncubatorNet& egg = _view.Incubator(slot); egg.HasEgg() && !egg.Taken)
            firstReady = std::min(firstReady, egg.ReadyAt - _view.Now);
    const bool hasRoom = _brain.HomeChores.FreeSlots() > 0;
    const std::vector<int> peoples = PeoplesNests();

    std::optional<int> best;
    double score = 0.0;
    for (int nest = 0; nest < std::min(_view.Room.Nests.Count(), Spaces::NestCount()); ++nest)
    {
        const auto worth = std::ranges::find(peoples, nest) == peoples.end() ? WorthOf(nest) : std::nullopt;
        // Without a free slot an incubating egg must be ready by the time the bot is back: if the
        // first is ready in 40 s, a 30 s raid is refused and a 50 s raid may go on.
        if (!worth || (!hasRoom && firstReady > worth->Seconds) || worth->Value / worth->Seconds <= score)
            continue;
        // The costly question comes last, and only for a nest that could win.
        const bool isMine = _self.Is(Job::Raid) && nest == _nest;
        // For the nest under way the forecast is skipped. RaidAct asks it again on the spot, from
        // the real position.
        const Chance chance = isMine ? Chance::Good : Escapes(nest, Spaces::NestAt(nest).Position, true, LuteReady(LuteAhead));
        // Waiting lowers the rate: a value of 300 over 30 s is 10 per second, over 36 s only 8.3,
        // so a nest at 9 would win. The score has to be compared again for that reason.
        const double seconds = worth->Seconds + (chance == Chance::AfterWaiting ? WaitCost : 0.0);
        if (chance == Chance::None || worth->Value / seconds <= score)
            continue;
        best = nest;
        score = worth->Value / seconds;
    }
    return best;
}

bool Raiding::RaidNow()
{
    const auto nest = BestNest();
    if (!nest)
        return false;
    // Choosing the same nest again must leave all this alone, or each new plan would restart the
    // reaction time and the count of tries.
    if (!_self.Is(Job::Raid) || *nest != _nest)
    {
        const BiomeSpec& biome = *Spaces::Spec(Spaces::NestAt(*nest).Biome);
        _self.Say("raid nest {} ({}, {})", *nest, SpeciesCatalog::All.at(_view.Room.Nests[*nest].Species).Id, biome.Id);
        _self.Nav.Clear();
        _self.Busy = false;
        _nest = *nest;
        _atNestSince.reset();
        _grabAskedAt.reset();
        _grabTries = 0;
        // The less skilled, the more often: a Skill of 0.6 gives a chance of 0.4 * 0.25 = 0.1. The
        // draw is made once for each newly chosen nest.
        _reckless = _self.Random.Chance((1.0f - _self.Skill.Skill) * 0.25f);
    }
    _self.Set(Job::Raid, "an egg worth the run");
    return true;
}

Raiding::Chance Raiding::Escapes(int nest, const Vec3& from, bool planning, bool hasLute) const
{
    const int biome = Spaces::NestAt(nest).Biome;
    const GuardianNet* guardian = _view.Guardian(biome);
    if (!guardian)
        return Chance::None;
    // At the nest, a guardian that will still be asleep 1.2 s from now settles the question
    // without a forecast.
    if (!planning && guardian->Asleep(_view.Now + 1.2))
        return Chance::Good;

    // The bot reckons with its own error here: Misjudge bends the guardian's speed, and Margin
    // comes from its skill too. A delay of -1 is passed for a trap or lute that it can't use,
    // including when MaxTrapsOut of its traps are already down.
    Chase::Run run{.From = from,
                   .Toward = EscapePoint(from, biome),
                   .CarrierSpeed = _self.CarrySpeed(planning ? _self.PlannedRideFactor() : _view.Me->MountFactor()),
                   .Guardian = guardian->Position(),
                   .GuardianSpeed = Spaces::Spec(biome)->GuardianSpeed * _self.Skill.Misjudge,
                   .SafeZ = Chase::SafeZ(biome),
                   .Margin = _self.Skill.Margin,
                   .TrapAfter = _view.Farm.Traps > 0 && TrapsDown() < Economy::MaxTrapsOut ? _self.Skill.Reaction : -1.0f,
                   .LuteAfter = hasLute ? _self.Skill.Reaction : -1.0f};
    if (!planning || guardian->Phase() != GuardianState::Patrol)
        return Chase::Escapes(run) ? Chance::Good : Chance::None;

    // By then it is somewhere on its round: as near as it gets, if the bot doesn't want to wait.
    const Chance asItStands = Chase::Escapes(run) ? Chance::AfterWaiting : Chance::None;
    run.Guardian = RingPointNear(biome, from);
    // With a lute in hand, a guardian that comes within LuteRange of the nest on its round can be
    // put to sleep, which is as good as outrunning it.
    const bool sleepsThen = hasLute && DistanceXZ(run.Guardian, from) <= Chase::LuteRange;
    return sleepsThen || Chase::Escapes(run) ? Chance::Good : asItStands;
}

void Raiding::AvoidNest(int nest, double seconds)
{
    // The later end wins, so a short penalty can't cut a long one: at clock 100, 10 more seconds
    // leave an end of 160 as it is. The range check also covers _nest == -1, when no nest has been
    // chosen yet.
    if (nest >= 0 && nest < static_cast<int>(_avoidUntil.size()))
        _avoidUntil[nest] = std::max(_avoidUntil[nest], _self.Clock + seconds);
}

void Raiding::GiveUpNest(double avoidFor, std::string_view why)
{
    AvoidNest(_nest, avoidFor);
    _self.Finish(Job::Raid, why);
}

// At the nest

void Raiding::RaidAct()
{
    if (_nest < 0 || !_view.Room.Nests[_nest].HasEgg())
        return _self.Finish(Job::Raid, "the nest is empty");
    const Nest& nest = Spaces::NestAt(_nest);
    const float distanceToNest = _self.DistanceTo(nest.Position);
    // The range widens from 1.5 to 2.2 m once the grab is asked for, so a small shift doesn't send
    // the bot walking in the middle of a request.
    if (distanceToNest > (_grabAskedAt ? StillAtNest : AtNestRange))
    {
        // A fast runner can't stop on a coin: where it comes to a stand may be a step off, but still in reach.
        const bool hasStopped = _self.Walk(nest.Position - Forward * GrabStand, 0.45f);
        // A bot that came to a stand 1.8 m off goes on to the grab; at 2.5 m it doesn't count as
        // being there, and its time at the nest starts over.
        if (!hasStopped || distanceToNest > StillAtNest)
        {
            _atNestSince.reset();
            if (!hasStopped && _self.Nav.Blocked())
                GiveUpNest(60.0, "no way to the nest");
            return;
        }
    }

    _self.Stand();
    _self.LookAt(nest.Position);
    if (!_atNestSince)
    {
        _atNestSince = _self.Clock;
        // Set once per arrival. With a Reaction of 0.5 and a draw of 0.5 the first grab comes 0.65
        // s after it.
        _grabAt = _self.Clock + _self.Skill.Reaction + 0.3 * _self.Random.NextFloat();
    }
    if (_grabAskedAt)
    {
        // Until the answer comes, or 3 s have passed, nothing else happens here. A missing answer
        // counts as a try and frees Busy; the third one gives the nest up.
        if (_self.Clock - *_grabAskedAt <= GrabAnswer)
            return;
        _grabAskedAt.reset();
        _self.Busy = false;
        if (++_grabTries >= GrabTries)
            GiveUpNest(30.0, "no answer to the grab");
        return;
    }
    if (_self.Clock < _grabAt)
        return;

    const GuardianNet& guardian = *_view.Guardian(nest.Biome);
    const std::string_view name = Spaces::Spec(nest.Biome)->GuardianId;
    const float distance = _self.DistanceTo(guardian.Position());
    // The lute goes first and ends this turn, so the next call judges the guardian anew before any
    // grab.
    if (!_reckless && LuteAtNest(guardian, distance))
        return;
    // Unlike in LuteAtNest, a ready lute counts in favour here, as it may still be played on the
    // run. The wait is measured from the arrival and ends after NestWait.
    if (!_reckless && Escapes(_nest, _view.Position, false, LuteReady(0.0)) == Chance::None)
    {
        _self.LookAt(guardian.Position());
        if (_self.Clock - *_atNestSince > _self.Skill.NestWait)
            GiveUpNest(45.0, "its guardian stays too near");
        return;
    }
    if (!_self.Ask(EggRequest::Grab, _nest))
        return;
    // Marks the request as open. OnGrab or the timeout above clears both this and Busy.
    _grabAskedAt = _self.Clock;
    _self.Busy = true;
    _self.Say("grab at nest {} ({}); its {} {} {:.1f} m off", _nest, SpeciesCatalog::All.at(_view.Room.Nests[_nest].Species).Id, name,
              static_cast<int>(guardian.State), distance);
}

bool Raiding::LuteAtNest(const GuardianNet& guardian, float distance)
{
    const bool couldSleep = LuteReady(0.0) && _self.Clock >= _nextLute && distance <= Chase::LuteRange && !guardian.Asleep(_view.Now);
    // Order matters: the forecast without a lute comes first, so that the lute is spent only if
    // the bot wouldn't get away otherwise. PlayLute sends the request and therefore stands last.
    return couldSleep && Escapes(_nest, _view.Position, false, false) == Chance::None &&
           PlayLute(fmt::format("a guardian stands {:.1f} m off", distance));
}

void Raiding::OnGrab(ActionResult result)
{
    _grabAskedAt.reset();
    _self.Busy = false;
    switch (result)
    {
    case ActionResult::Ok:
        ++_self.Tally.Grabs;
        _self.Say("grabbed nest {}", _nest);
        return _self.PlanNow();
    // No try is counted and no nest avoided; with _grabAskedAt cleared, RaidAct simply asks again.
    case ActionResult::FarmLoading: return;
    case ActionResult::TooFar:
        // The tries are shared with the unanswered requests in RaidAct, so one timeout and two of
        // these also give the nest up.
        _grabAt = std::max(_grabAt, _self.Clock + 0.8);
        if (++_grabTries >= GrabTries)
            GiveUpNest(30.0, "the grab never reached");
        return;
    case ActionResult::Gate: return GiveUpNest(60.0, Refusal("grab", result));
    case ActionResult::LeftForPeople: return GiveUpNest(180.0, Refusal("grab", result));
    // Zero seconds add no avoid time, so the nest can be chosen again as soon as it has an egg.
    case ActionResult::Empty: return GiveUpNest(0.0, Refusal("grab", result));
    default: return GiveUpNest(10.0, Refusal("grab", result));
    }
}

// With the egg

void Raiding::HomeAct()
{
    BotWay way;
    const int biome = _view.Carry().Biome;
    // Goes by position, not by what the guardian does. With SafeZ at 50 the escape point lies at z
    // = 46, but below 48.5 the detour is dropped, so the bot turns for home without having to
    // touch the point.
    const bool isChased = _view.Carry().FromNest() && Spaces::Spec(biome) && Spaces::SpaceOf(biome) == _view.Space &&
                          _view.Position.z >= Chase::SafeZ(biome) - 1.5f;
    if (isChased)
        way.First = EscapePoint(_view.Position, biome);
    const Vec3 justInside = _view.Home().Local(2.0f, 2.0f);
    // Arriving isn't enough: the job stays until the egg is out of its hands. A blocked path is
    // cleared and tried again, since there is no other place to bring the egg.
    if (_self.Walk(justInside, 0.6f, way) && !_view.Carrying())
        _self.Finish(Job::Home, "home");
    else if (_self.Nav.Blocked())
        _self.Nav.Clear();
}

void Raiding::CarryCheck()
{
    const GuardianNet* guardian = _view.Carry().FromNest() ? _view.Guardian(_view.Carry().Biome) : nullptr;
    const bool chases = guardian && (guardian->Phase() == GuardianState::Alert || guardian->Phase() == GuardianState::Chase) &&
                        guardian->Target == Wire::TargetOf(_view.MyId()) && !guardian->Stuck && !guardian->Asleep(_view.Now);
    if (!chases)
    {
        // Both timers are dropped when the chase ends, so a new chase has a reaction time of its
        // own.
        _trapAt.reset();
        _luteAt.reset();
        return;
    }
    const float distance = _self.DistanceTo(guardian->Position());
    // The trap comes first; the lute is looked at only if no trap was asked for in this call.
    if (!TrapCheck(*guardian, distance))
        LuteCheck(distance);
}

bool Raiding::TrapCheck(const GuardianNet& guardian, float distance)
{
    // A trap is for a guardian behind. Without a heading there is no ahead, and the test then lets
    // the trap through.
    const bool isAhead = _self.Nav.Heading() != Zero && glm::dot(_self.Nav.Heading(), guardian.Position() - _view.Position) >= 0.0f;
    if (_view.Farm.Traps < 1 || _self.Clock < _nextTrap || distance > Chase::TrapRange || isAhead || TrapsDown() >= Economy::MaxTrapsOut ||
        TrapAt(_view.Position, 4.0f))
    {
        _trapAt.reset();
        return false;
    }
    if (!_trapAt)
        _trapAt = _self.Clock + _self.Skill.Reaction * (0.6 + 0.8 * _self.Random.NextFloat());
    if (_self.Clock < *_trapAt || !_self.Ask(EggRequest::Trap))
        return false;
    _trapAt.reset();
    _nextTrap = _self.Clock + 1.5;
    _self.Say("a jam trap for the guardian {:.1f} m behind", distance);
    return true;
}

bool Raiding::LuteCheck(float distance)
{
    if (!LuteReady(0.0) || _self.Clock < _nextLute || distance > LuteSees)
    {
        _luteAt.reset();
        return false;
    }
    if (!_luteAt)
        _luteAt = _self.Clock + _self.Skill.Reaction * (0.6 + 0.8 * _self.Random.NextFloat());
    // The timer starts at LuteSees but playing needs LuteRange, so the reaction may already be
    // over when the guardian comes into range.
    if (_self.Clock < *_luteAt || distance > Chase::LuteRange)
        return false;
    _luteAt.reset();
    return PlayLute(fmt::format("a guardian chases, {:.1f} m off", distance));
}

bool Raiding::PlayLute(const std::string& why)
{
    if (!_self.Ask(EggRequest::PlayLute))
        return false;
    // Holds back further requests until OnLute replaces it with a time that fits the answer.
    _nextLute = _self.Clock + 2.5;
    _self.Say("play the forest lute: {}", why);
    return true;
}

void Raiding::OnLute(ActionResult result)
{
    const bool isOk = result == ActionResult::Ok;
    _self.Tally.LutePlays += isOk;
    _nextLute = _self.Clock + (isOk ? 2.0 : result == ActionResult::Stunned ? 0.5 : 5.0);
}

int Raiding::TrapsDown() const
{
    const auto isMine = [this](const TrapNet& trap) { return trap.Owner == _view.MyId() && trap.Until > _view.Now; };
    return static_cast<int>(std::ranges::count_if(_view.Room.Traps.begin(), _view.Room.Traps.end(), isMine));
}

bool Raiding::TrapAt(const Vec3& p, float range) const
{
    // Counts traps of any owner, unlike TrapsDown, so the bot doesn't put its own beside someone
    // else's.
    const auto isHere = [&](const TrapNet& trap) { return trap.Until > _view.Now && DistanceXZ(trap.Position(), p) <= range; };
    return std::ranges::any_of(_view.Room.Traps.begin(), _view.Room.Traps.end(), isHere);
}

}
