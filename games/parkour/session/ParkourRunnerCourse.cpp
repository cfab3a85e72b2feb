#include <fmt/format.h>

#include "base/Text.h"
#include "engine/world/World.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/logic/maps/UserCourse.h"
#include "games/parkour/logic/maps/UserMapJson.h"
#include "games/parkour/session/ParkourRunner.h"
#include "games/parkour/world/ParkourWorld.h"
#include "platform/core/ApiClient.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/Log.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/net/server/BackendWorkerClient.h"
#include "platform/net/server/Retry.h"
#include "platform/records/LevelRecords.h"
#include "platform/ui/UiRoot.h"

// Which course is run. The server decides; clients build the same from its id, or download the same version of the level.
namespace Zuvo::Games::Parkour
{

using namespace Platform;

namespace
{

constexpr int ServerTries = 5;
constexpr int PhoneTries = 6;    ///< Over 15 s: without the course, its player loses the race.
constexpr size_t MapIdBytes = 60, LevelNameBytes = 120;

CourseLayout ReadLevel(const LevelVersionDto& level)
{
    return UserCourse::From(UserMapJson::Parse(level.Data));
}

std::string Named(std::string_view mapId)
{
    return mapId.empty() ? "(none)" : std::string(mapId);
}

}

void ParkourRunner::UseLayout(Course layout)
{
    _layout = std::move(layout);
    if (!_world)
        _world = InWorld().FindFirst<ParkourWorld>();
    if (_world)
        _world->Build(_layout);
    CourseChosen.Raise();
}

bool ParkourRunner::WorldReady() const
{
    return _layout && (!_world || _world->IsBuilt());
}

// Server

Task<> ParkourRunner::ServerLoad(const SessionAssignment& assignment)
{
    if (assignment.MapId.starts_with(LevelMapPrefix))
    {
        const Course level = co_await ServerLevel(assignment.SessionId, assignment.MapId);
        co_return UseLayout(level);
    }
    Course course = BuiltinCourses::ById(assignment.MapId);
    if (!course)
    {
        Log::Warn("[parkour] map " + Named(assignment.MapId) + " is none of ours; playing the Lantern Carnival.");
        course = BuiltinCourses::Default();
    }
    MapId = course->Definition.MapId;
    Log::Info(fmt::format("[parkour] course {}: {} decks, {} movers, {} scythes, {} tiles.", course->Definition.MapId, course->Blocks.size(),
                          course->Movers.size(), course->Sweepers.size(), course->Blinkers.size()));
    UseLayout(std::move(course));
}

Task<Course> ParkourRunner::ServerLevel(std::string sessionId, std::string mapId)
{
    const LevelVersionDto level = co_await RetryContent([&] { return Backend->Level(sessionId); }, "[parkour] level load", ServerTries);
    auto course = std::make_shared<CourseLayout>(ReadLevel(level));
    course->Definition.MapId = mapId;

    MapId = CutUtf8(mapId, MapIdBytes);
    LevelVersion = level.VersionId;
    LevelName = CutUtf8(course->Name, LevelNameBytes);
    Playtest = level.Kind == "PLAYTEST";
    Log::Info(fmt::format("[parkour] level {} version {} ({}): {} platforms, {} movers, {} checkpoints.", Log::Short(level.LevelId), level.Number,
                          level.Kind, course->Blocks.size(), course->Movers.size(), course->CheckpointCount()));
    co_return course;
}

// Clients

void ParkourRunner::Spawned()
{
    _world = InWorld().FindFirst<ParkourWorld>();
    if (_world)
    {
        _world->ShortcutOpenUntil = [this] { return double(ShortcutOpenUntil); };
        _world->GateClosed = [this](double time) { return GateClosed(time); };
    }
    if (IsServer())
        return;
    // A player who comes back to a session still has its course.
    if (!_layout && !_loading)
        FindCourse();
}

void ParkourRunner::FindCourse()
{
    if (!LevelVersion->IsEmpty())
    {
        _loading = true;
        Start(LoadForClient(this, LevelVersion->ToString()));
    }
    else if (!MapId->IsEmpty())
        UseBuiltin(MapId->View());
    else
    {
        _mapDeadline = InWorld().Time() + MapWaitSeconds;
        _mapChanged = MapId.Changed.Subscribe([this](const auto&, const auto& now) { UseBuiltin(now.View()); });
    }
}

void ParkourRunner::UseBuiltin(std::string_view mapId)
{
    if (_layout)
        return;
    _mapDeadline.reset();
    _mapChanged.Reset();
    Course course = BuiltinCourses::ById(mapId);
    if (!course)
    {
        Log::Warn("[parkour] map " + Named(mapId) + " is unknown to this build; drawing the Lantern Carnival.");
        course = BuiltinCourses::Default();
    }
    UseLayout(std::move(course));
}

Task<> ParkourRunner::LoadForClient(Ref<ParkourRunner> runner, std::string versionId)
{
    const std::string name = "[parkour] level " + Log::Short(versionId);
    try
    {
        const auto download = [&] { return App::Instance()->Api.Get<LevelVersionDto>("/v1/levels/versions/" + versionId); };
        const LevelVersionDto level = co_await RetryContent(download, name, PhoneTries);
        if (!runner)
            co_return;
        runner->UseLayout(std::make_shared<CourseLayout>(ReadLevel(level)));
        co_return;
    }
    catch (const std::exception& failure)
    {
        Log::Error(name + " could not be built: " + failure.what());
    }
    if (!runner || !App::Instance())
        co_return;
    if (UiRoot* ui = UiRoot::Instance())
        ui->Toast(App::Instance()->Loc.T("level.load_failed"), true, 5.0f);
    if (SessionCoordinator* session = SessionCoordinator::Instance())
        session->Leave();
}

}
