/*
 * Turns a player's map into a CourseLayout. The map is checked first, then one pass over the parts
 * sorts them into the lists and finds the spawn, the finish and the lowest top. The limits follow
 * from these, and the start and the checkpoints come last, because they need the finished decks
 * and each other's order. UserMade is set, which keeps HurdleAt from counting on a blinker rhythm.
 */
#include "games/parkour/logic/maps/UserCourse.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

#include <fmt/format.h>

#include "base/Text.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/logic/maps/UserMapRules.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Parkour::Logic
{

namespace
{

constexpr float CheckpointRadius = 3.0f;
constexpr float FinishRadius = 2.5f;
constexpr float SweeperArmHeight = 0.8f;
constexpr float FallDepth = 8.0f;        ///< Below the lowest thing to stand on.
constexpr float SplitSpeed = 20.0f;      ///< Metres a second: nobody gets from checkpoint to checkpoint faster.
constexpr float SpawnSpacing = 0.9f;
constexpr float HighestStep = 0.3f, DeepestDrop = 2.0f;    ///< From the start's own height to the deck below a runner.

// An odd R swaps width and depth: a part of 4 by 2 m with R = 1 becomes 2 by 4. The boxes stay
// aligned with the axes.
Vec3 SizeOf(const MapPart& part)
{
    return part.R % 2 == 0 ? Vec3(part.W, part.H, part.D) : Vec3(part.D, part.H, part.W);
}

// Only fixed decks count, with a top from 2 m below to 0.3 m above the point.
bool HasGround(const CourseLayout& course, const Vec3& p)
{
    return std::ranges::any_of(course.Blocks, [&](const StaticBlock& deck)
    { return deck.IsUnder(p) && UserMapRules::InRange(deck.Top(), p.y - DeepestDrop, p.y + HighestStep); });
}

void AddStart(CourseLayout& course, const Vec3& spawn)
{
    // Two rows of four: x at -1.35, -0.45, 0.45 and 1.35 m from the spawn, the second row 0.9 m
    // behind. Places with no deck below are left out, so there may be fewer than eight.
    for (int i = 0; i < 8; ++i)
    {
        const Vec3 place = spawn + Vec3((static_cast<float>(i % 4) - 1.5f) * SpawnSpacing, 0, static_cast<float>(-(i / 4)) * SpawnSpacing);
        if (HasGround(course, place))
            course.SpawnPoints.push_back(place + Up * 0.2f);
    }
    if (course.SpawnPoints.empty())    // Something that moves may carry them.
        course.SpawnPoints = {spawn + Up * 0.2f};
    // Four walls closed around both rows, hence their middle at z -0.45, halfway between the rows.
    course.StartGates = {{spawn + Vec3(0, 1.5f, 1.05f), {4.6f, 3, 0.3f}},
                         {spawn + Vec3(0, 1.5f, -1.95f), {4.6f, 3, 0.3f}},
                         {spawn + Vec3(-2.3f, 1.5f, -0.45f), {0.3f, 3, 3}},
                         {spawn + Vec3(2.3f, 1.5f, -0.45f), {0.3f, 3, 3}}};
    course.Definition.Checkpoints.push_back({.Index = 0, .Position = spawn, .Radius = 6, .RespawnPoint = spawn + Up * 0.2f});
}

void AddCheckpoint(CourseLayout& course, const Vec3& place)
{
    course.CheckpointMarkers.push_back(place);
    std::vector<CheckpointDef>& all = course.Definition.Checkpoints;
    // Measured from the entry before, so the list must not be empty: AddStart has to run first. A
    // checkpoint 46 m further on gets (46 - 6) / 20 = 2 s as its least time, and one closer than 6
    // m gets 0.
    const float way = Platform::Logic::Flat::DistanceXZ(all.back().Position, place);
    all.push_back({static_cast<int>(all.size()), place, CheckpointRadius, place + Up * 0.2f,
                   std::max(0.0f, (way - 2.0f * CheckpointRadius) / SplitSpeed)});
}

}

CourseLayout UserCourse::From(const UserMap& map)
{
    using namespace UserMapRules;
    // Everything below relies on a map that passed; a broken one ends here with an exception that
    // names the rule's code and the part.
    if (const auto problem = Check(map))
        throw std::invalid_argument(fmt::format("map breaks a rule: {} (part {})", problem->Code, problem->Part));

    CourseLayout course{.Look = BuiltinCourses::DefaultLook(), .FinishArchHalfWidth = 2.8f, .UserMade = true,
                        .Name = std::string(Trim(map.Name))};
    Vec3 spawn(0.0f), finish(0.0f);
    float lowest = std::numeric_limits<float>::max();
    for (const MapPart& part : map.Parts)
    {
        const Vec3 place{part.X, part.Y, part.Z}, size = SizeOf(part);
        if (part.T == PartKind::Platform)
            course.Blocks.push_back({place, size});
        else if (part.T == PartKind::Mover)
            course.Movers.push_back({place, place + Vec3(part.Dx, part.Dy, part.Dz), size, part.Period});
        else if (part.T == PartKind::Blinker)
            course.Blinkers.push_back({place, size, part.Period, 0.0f, part.On});
        else if (part.T == PartKind::Sweeper)
            course.Sweepers.push_back({place + Up * SweeperArmHeight, part.Len, part.Speed});
        else if (part.T == PartKind::Spawn)
            spawn = place;
        else if (part.T == PartKind::Finish)
            finish = place;
        // Takes the top of the part, and for a mover that goes down the top at its lower end: Y
        // 10, Dy -3 and H 1 give 7.5.
        if (PartKind::IsSolid(part.T))
            lowest = std::min(lowest, part.Y + std::min(part.T == PartKind::Mover ? part.Dy : 0.0f, 0.0f) + part.H / 2);
    }

    CourseDefinition& rules = course.Definition;
    rules.MapId = "level";
    rules.FinishPosition = finish;
    rules.FinishRadius = FinishRadius;
    // Spawn and finish are included so that neither can lie below the height at which runners are
    // lost.
    rules.KillHeight = std::min({lowest, spawn.y, finish.y}) - FallDepth;
    rules.BoundsMin = {-60.0f, rules.KillHeight - 5.0f, -30.0f};
    rules.BoundsMax = {60.0f, 90.0f, 240.0f};
    rules.LobbyWaitSeconds = 12.0f;

    AddStart(course, spawn);
    // Checkpoints are numbered in the order in which the map lists them, after the start, which is
    // 0.
    for (const MapPart& part : map.Parts)
        if (part.T == PartKind::Checkpoint)
            AddCheckpoint(course, {part.X, part.Y, part.Z});
    return course;
}

}
