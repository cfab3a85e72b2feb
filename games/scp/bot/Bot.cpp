/*
 * Holds what a bot knows about the round and what it is doing. Begin with the hands takes a
 * snapshot of the session and must succeed before the rest is used, since the other methods read
 * the agent, position, time and hands it sets. Queries then pick items, mates and places, the job
 * methods keep one task with its goal, and the movement methods write wishes for looking and
 * backing away. Places and items to avoid are kept with an expiry time and outlast the snapshot.
 */
#include "games/scp/bot/Bot.h"

#include <boost/describe/enum.hpp>
#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "base/Text.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;
using namespace Platform::Logic::Flat;

// A job missing from this list would show up without a name in the log, as the lookup falls back
// to an empty string.
BOOST_DESCRIBE_ENUM(Job, None, Search, Fuse, Panel, Wait, Lift, Battery, Extinguisher, Flee, Cupcake, Pocket, Cure, Rest, Regroup, Acid, Free, Escape,
                    Smash, Reboot, Still, Path, Hide, Seal, Case, Egg, Warm, Mirror, Lie, Hold, Indoors, Verge)

namespace
{

constexpr double LostFor = 8.0;    ///< Seconds.

constexpr float LateShare = 0.45f;      ///< Of the time limit: with less left, bots bring whatever is missing.
constexpr float PeoplesReach = 9.0f;    ///< Metres round a person in which fuses are theirs.
constexpr float SicksReach = 30.0f;     ///< The same for cures, round a sick one.

/// Metres: a search that leads this close to a danger is given up.
constexpr float ShunReach = 7.0f;

/// How well a user plays, always the same: 32-bit FNV-1a of the id, in thousandths.
float SkillOf(std::string_view userId)
{
    uint32_t hash = 2166136261u;
    // The cast keeps bytes above 127 from being sign-extended, which would flip the upper bits of
    // the hash on platforms with a signed char. The multiplication is meant to wrap around.
    for (const char unit : userId)
        hash = (hash ^ static_cast<uint8_t>(unit)) * 16777619u;
    // The remainder runs from 0 to 999, so dividing by 999 reaches both 0 and 1.
    return static_cast<float>(hash % 1000) / 999.0f;
}

}

Bot::Bot(ScpRunner& session) : Session(session), _debug(Platform::LaunchArgs::Has("-zuvo-bot-debug")) {}

// Returns false, with nothing changed, while there is no map or no agent of its own. The hands are
// kept by pointer and must stay alive as long as the bot goes on using them. The job and the lists
// of skipped things carry over.
bool Bot::Begin(BotHands& hands)
{
    const auto mine = std::ranges::find_if(Session.Players(), [](const ScpAgent* agent) { return agent->IsOwner(); });
    if (!Session.Map() || mine == Session.Players().end())
        return false;
    if (Me != *mine)
        Skill = SkillOf((*mine)->UserId());
    Me = *mine;
    // Whoever plays in a person's place has no people to help
    Company = BotCompany::IsPerson(*Me->Player()) ? BotCompany() : BotCompany::Now(Me->Player());
    Hands = &hands;
    State = Session.State;
    Status = Me->Status;
    Clock = Session.Clock();
    Feet = Me->Owner().Position();
    Now = Session.InWorld().Time();
    // These wishes last for one step and have to be made again in the next. Since BackAwayFrom
    // only ever adds to RunFrom, it would stay set without this.
    Hush = Freeze = RunFrom = false;
    SneakFrom.reset();
    return true;
}

// What it sees

float Bot::DistanceTo(const Vec3& p) const
{
    return DistanceXZ(Feet, p);
}

bool Bot::IsClear(const Vec3& from, const Vec3& to) const
{
    return Map().ClearLine(from, to, [this](int door) { return DoorOpen(door); });
}

// Compares angles only, with halfAngle counted to each side; walls and distance play no part, so
// pair it with IsClear where they matter.
bool Bot::IsInView(const Vec3& place, float halfAngle) const
{
    return std::abs(DeltaAngle(Status.LookDegrees(), HeadingOf(place - Feet))) <= halfAngle;
}

// Closer than a centimetre there is no usable heading, so the bot counts as faced.
bool Bot::IsFacedFrom(const Vec3& place, float yaw, float halfAngle) const
{
    return DistanceTo(place) < 0.01f || std::abs(DeltaAngle(yaw, HeadingOf(Feet - place))) <= halfAngle;
}

// Measures straight lines, not walks. Without a trail tile on open floor it returns the starting
// point itself.
Vec3 Bot::NearestTrail(const Vec3& from) const
{
    const SiteMap& map = Map();
    Vec3 nearest = from;
    float within = std::numeric_limits<float>::infinity();
    for (size_t tile = 0; tile < map.Trail.size(); ++tile)
        if (!map.Trail[tile] || map.Tiles[tile] != Tile::Floor)
            continue;
        else if (const Vec3 at = map.CenterOf(static_cast<int>(tile)); DistanceXZ(from, at) < within)
        {
            nearest = at;
            within = DistanceXZ(from, at);
        }
    return nearest;
}

bool Bot::IsShunned(int cell) const
{
    const auto shunned = Shunned.find(cell);
    return shunned != Shunned.end() && Now < shunned->second;
}

// With no mate outside the pocket it returns infinity and sets `at` to the bot's own feet, so
// check the distance before using the place.
float Bot::NearestMate(Vec3& at) const
{
    at = Feet;
    float nearest = std::numeric_limits<float>::infinity();
    for (const ScpAgent* mate : Mates())
        if (const float away = DistanceTo(mate->Feet()); !mate->Status->InPocket() && away < nearest)
        {
            nearest = away;
            at = mate->Feet();
        }
    return nearest;
}

const ItemNet* Bot::Nearest(ItemKind kind, float within) const
{
    return Nearest(kind, within, [](const ItemNet&) { return true; });
}

// Halving favours the current goal: at 10 metres it counts as 5 and beats another item at 6, but
// not one at 4. It also lets the goal pass at up to twice `within`. Returns null when nothing
// fits.
const ItemNet* Bot::Nearest(ItemKind kind, float within, const std::function<bool(const ItemNet&)>& counts) const
{
    const ItemNet* nearest = nullptr;
    for (const ItemNet& item : Session.Items)
    {
        const auto skipped = Skipped.find(item.Id);
        if (item.Kind != kind || !item.Seen || !counts(item) || (skipped != Skipped.end() && Now < skipped->second))
            continue;
        // What it goes for already seems half as far: its way may lead away from there at first
        if (const float away = DistanceTo(item.Position()) * (item.Id == GoalItem ? 0.5f : 1.0f); away < within)
        {
            nearest = &item;
            within = away;
        }
    }
    return nearest;
}

// What it leaves to people

bool Bot::HelpsPeople() const
{
    // With a limit of 600 seconds, for example, bots stop holding back once 270 or fewer remain.
    return Company.HasPeople() && !Status.Infected() && Clock.Remaining > LateShare * Spec().TimeLimit;
}

// Empty means there is nobody to leave things to. If people play but none can be found outside the
// pocket, the first spawn stands in for them, so the map needs at least one.
std::optional<Vec3> Bot::Companion() const
{
    if (!HelpsPeople())
        return std::nullopt;
    std::optional<Vec3> nearest;
    for (const ScpAgent* mate : Mates())
        if (BotCompany::IsPerson(*mate->Player()) && !mate->Status->InPocket() && (!nearest || DistanceTo(mate->Feet()) < DistanceTo(*nearest)))
            nearest = mate->Feet();
    return nearest ? nearest : Map().Spawns.front();
}

const ItemNet* Bot::NearestFuse() const
{
    if (LeavesFuses())
        return nullptr;
    const std::optional<Vec3> companion = Companion();
    return Nearest(ItemKind::Fuse, std::numeric_limits<float>::infinity(), [&](const ItemNet& fuse)
    { return !companion || DistanceXZ(fuse.Position(), *companion) > PeoplesReach; });
}

// Leaves a cure alone only while an infected person is within reach of it; other cures stay open
// to the bot.
const ItemNet* Bot::NearestCure() const
{
    const auto isWanted = [&](const ItemNet& cure)
    {
        return std::ranges::any_of(Mates(), [&](const ScpAgent* mate)
        { return mate->Status->Infected() && BotCompany::IsPerson(*mate->Player()) && DistanceXZ(mate->Feet(), cure.Position()) < SicksReach; });
    };
    return Nearest(ItemKind::Cure, std::numeric_limits<float>::infinity(),
                   [&](const ItemNet& cure) { return !Company.HasPeople() || !isWanted(cure); });
}

// What it is about

void Bot::Begin(Job job, const Vec3& goal, int item)
{
    // Restarts the clock and the count even for the same job. Use Take to leave a running job
    // undisturbed.
    Task = job;
    Goal = goal;
    GoalItem = item;
    Since = Now;
    ++Begun;
    Log(fmt::format("job {} at ({:.1f}, {:.1f})", ToLowerAscii(boost::describe::enum_to_string(job, "")), goal.x, goal.z));
}

// Compares job and item but not the goal, so a new place for the same pair is ignored and the old
// Goal stays.
void Bot::Take(Job job, const Vec3& goal, int item)
{
    if (!Is(job) || GoalItem != item)
        Begin(job, goal, item);
}

void Bot::Drop(Job job)
{
    if (Is(job))
        Drop();
}

// Marks the item, and for a search also the cell, before dropping, because both are read from the
// job that is about to end.
void Bot::GiveUp(double seconds)
{
    Skipped[GoalItem] = Now + seconds;
    if (const SiteCell* cell = Map().CellAt(Goal); cell && Is(Job::Search))
        Shunned[cell->Index] = Now + seconds;
    Drop();
}

bool Bot::HasLostWay(Job job) const
{
    return LostWay == job && Now < LostWayAt + LostFor;
}

// Shuns the cell of the danger in any case. A search whose goal is less than 7 metres from it
// loses that goal's cell too and ends; other jobs go on.
void Bot::Shun(const Vec3& danger, double seconds)
{
    if (const SiteCell* cell = Map().CellAt(danger))
        Shunned[cell->Index] = Now + seconds;
    if (!Is(Job::Search) || DistanceXZ(Goal, danger) >= ShunReach)
        return;
    if (const SiteCell* cell = Map().CellAt(Goal))
        Shunned[cell->Index] = Now + seconds;
    Drop();
}

// How it moves

void Bot::LookAt(const Vec3& place)
{
    Hands->Look = HeadingOf(place - Feet);
}

void Bot::LookAwayFrom(const Vec3& place)
{
    Hands->Look = HeadingOf(Feet - place);
}

// The last place named wins, but one call that asks to run is enough for the whole step.
void Bot::BackAwayFrom(const Vec3& place, bool run)
{
    SneakFrom = place;
    RunFrom |= run;
}

// Finds a heading that keeps a sight out of view, or nothing if it is outside the angle already.
// Facing 0 with the sight at 20 and a turn of 60 gives -60, away from it. Set the move first,
// since a walking bot is judged by where it goes. The result is not wrapped to a full circle.
std::optional<float> Bot::Aside(const Vec3& place, const Sight& sight) const
{
    const bool walks = Hands->Move != Zero;
    const float facing = walks ? HeadingOf(Hands->Move) : Status.LookDegrees();
    const float turn = walks ? sight.WhileWalking : sight.WhileStanding;
    const float off = DeltaAngle(facing, HeadingOf(place - Feet));
    if (std::abs(off) > sight.HalfAngle)
        return std::nullopt;
    return facing + (off >= 0.0f ? -turn : turn);
}

void Bot::Log(const std::string& what) const
{
    if (_debug)
        Platform::Log::Info("[scp-bot] " + what);
}

}
