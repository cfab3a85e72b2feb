/*
 * Fills a CourseLayout from the calls of a recipe. Leg sets the mirror, the offset along z and the
 * shifts in time and angle, and the pieces added after it take these until the next Leg. Start and
 * Finish write their coordinates without that state, and Start has to come before the first
 * Checkpoint, because checkpoints are numbered in the order they are added.
 */
#include "games/parkour/logic/course/CourseBuilder.h"

namespace Zuvo::Games::Parkour::Logic
{

namespace
{

// By leg, as a share of a period.
constexpr float TimeShifts[CourseBuilder::Legs] = {0.0f, 0.5f, 0.25f};

constexpr float BlinkPeriod = 3.0f, BlinkOn = 0.62f;
constexpr float BeyondFinish = 24.0f;    ///< Room to run on, in metres.

}

CourseBuilder::CourseBuilder(std::string_view mapId, float legPitch)
{
    C.Legs = Legs;
    C.LegPitch = legPitch;
    CourseDefinition& rules = C.Definition;
    rules.MapId = mapId;
    rules.KillHeight = 0.0f;
    rules.FinishRadius = 4.0f;
    rules.BoundsMin = {-60.0f, -10.0f, -20.0f};
    rules.TimeLimitSeconds = 600.0f;
    rules.ResultsSeconds = 15.0f;
}

void CourseBuilder::Start(float ground)
{
    C.StartGates.push_back({{0.0f, ground + 1.3f, 6.2f}, {14.0f, 3.0f, 0.4f}});
    // Rows at z -3.5 and -1, with x from -5.25 to 5.25 in steps of 3.5.
    for (int i = 0; i < 8; ++i)
        C.SpawnPoints.push_back({-5.25f + static_cast<float>(i % 4) * 3.5f, ground, -3.5f + static_cast<float>(i / 4) * 2.5f});
    C.Definition.Checkpoints.push_back({.Index = 0, .Position = {0.0f, ground, 0.0f}, .Radius = 6.0f,
                                        .RespawnPoint = {0.0f, ground + 0.2f, -2.0f}});
}

void CourseBuilder::Finish(float x, float y, float z)
{
    // The last leg has an even number and so isn't mirrored, which is why x stays as it is. The
    // bounds below read this position, so it is set first.
    C.Definition.FinishPosition = {x, y, z + static_cast<float>(Legs - 1) * C.LegPitch};
    C.Definition.BoundsMax = {60.0f, 80.0f, C.Finish().z + BeyondFinish};
}

void CourseBuilder::Leg(int leg)
{
    _mirror = leg % 2 == 1;
    _dz = C.LegPitch * static_cast<float>(leg);
    _shift = TimeShifts[leg];
    _angle = static_cast<float>(leg * 120 % 360);
}

void CourseBuilder::Block(float x, float y, float z, float w, float h, float d, bool decor)
{
    C.Blocks.push_back({Place(x, y, z), {w, h, d}, decor});
}

void CourseBuilder::Mover(const Vec3& a, const Vec3& b, const Vec3& size, float period, float phase)
{
    phase += _shift;
    // One subtraction is enough for a phase below 1: 0.7 on the second leg makes 1.2, and so 0.2.
    C.Movers.push_back({Place(a.x, a.y, a.z), Place(b.x, b.y, b.z), size, period, phase >= 1.0f ? phase - 1.0f : phase});
}

void CourseBuilder::Sweeper(float x, float y, float z, float length, float degreesPerSecond, float startAngle)
{
    // Mirroring x turns a direction of 30 degrees into 150 and reverses the turn. The leg's own
    // angle is added afterwards: on the second leg 120 + 150 = 270.
    const float angle = _angle + (_mirror ? 180.0f - startAngle : startAngle);
    C.Sweepers.push_back({Place(x, y, z), length, _mirror ? -degreesPerSecond : degreesPerSecond, Wrap(angle, 360.0f)});
}

void CourseBuilder::Blinker(float x, float y, float z, float side, float phase)
{
    C.Blinkers.push_back({Place(x, y, z), {side, 0.6f, side}, BlinkPeriod, _shift + phase, BlinkOn});
}

void CourseBuilder::Checkpoint(float x, float y, float z)
{
    // The index is the size before the push, so it matches the place in the list.
    C.Definition.Checkpoints.push_back({.Index = static_cast<int>(C.Definition.Checkpoints.size()), .Position = Place(x, y, z),
                                        .Radius = 4.5f, .RespawnPoint = Place(x, y + 0.2f, z - 1.0f),
                                        .MinSecondsFromPrevious = 2.5f});
}

}
