/*
 * Runs a world's frames and keeps the recipes that scenes and templates are built from. `Run`
 * turns the time that `Clock::Real` has counted into frame lengths, and `Frame` takes each through
 * the world's clock, its components and its tasks. The lists of components and doomed objects hold
 * `Ref`s, so an entry whose target dies in the middle of a frame reads as absent and is swept out
 * later. Holding or skipping the real clock acts on the whole process, and so on the length of the
 * frames that `Run` makes.
 */
#include "engine/world/World.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <map>
#include <stdexcept>

#include "engine/world/Guarded.h"
#include "engine/world/HeldClock.h"
#include "engine/world/SharedClock.h"
#include "engine/world/Tasks.h"

namespace Zuvo
{

namespace
{

const double ProcessStart = SharedClock::Now();
std::atomic<double> Skipped = 0.0;
std::atomic<int> Holders = 0;    // each a `HeldClock`
std::vector<World*> Worlds;

/// What scenes and templates are made by. They are registered while the program loads, in no certain order.
template <typename Made>
struct Recipes
{
    using Builder = std::function<void(Made&)>;

    static Recipes& All()
    {
        // Made on first use, so that a registration finds the maps ready however early it runs.
        static Recipes all;
        return all;
    }
    void Make(std::string_view name, Made& made) const
    {
        // The name must be registered, as the result of `find` isn't tested: `LoadScene` and
        // `Templates::Create` ask first. Extensions follow in the order they were added.
        Build.find(name)->second(made);
        const auto [first, last] = More.equal_range(name);
        for (auto extension = first; extension != last; ++extension)
            extension->second(made);
    }

    std::map<std::string, Builder, std::less<>> Build;
    std::multimap<std::string, Builder, std::less<>> More;
};

}

static double SinceProcessStart()
{
    return SharedClock::Now() - ProcessStart;
}

double Clock::Real()
{
    return (Holders > 0 ? 0.0 : SinceProcessStart()) + Skipped;
}

bool HeldClock::IsHeld()
{
    return Holders > 0;
}

HeldClock::HeldClock()
{
    // From a whole second on, so that all that goes by ticks comes out the same each time.
    const double now = Clock::Real();
    // Only the first holder moves the clock: at 12.3 it sets 13.0, and `Real` stays there until
    // the last one goes.
    if (Holders++ == 0)
        Skipped = std::ceil(now);
}

HeldClock::~HeldClock()
{
    // Goes on from the held reading without a jump: held at 13.0 with 20 seconds since the start,
    // `Skipped` becomes -7, and 20 - 7 is 13.
    if (--Holders == 0)
        Clock::Skip(-SinceProcessStart());
}

void Clock::Skip(double seconds)
{
    Skipped = Skipped + seconds;
}

World::World() : _tasks(std::make_unique<TaskLoop>()), _countedUntil(Clock::Real())
{
    Worlds.push_back(this);
}

World::~World()
{
    // By index and with the size read each time, so that a root added while components end is
    // reached too.
    for (size_t i = 0; i < _roots.size(); ++i)
        _roots[i]->EndComponents();
    _roots.clear();
    _tasks.reset();
    std::erase(Worlds, this);
}

World& World::Current()
{
    return *Worlds.back();
}

void World::Frame(double seconds)
{
    // Moves this world to the back of the list, which makes it the current one for all that runs
    // in the frame.
    std::erase(Worlds, this);
    Worlds.push_back(this);
    SharedClock::Frame();

    _frameSeconds = seconds;
    _time += seconds;
    ++_frameCount;
    // This only moves the clock of `Delay`. What has become due wakes in `RunFrame`, after the
    // updates.
    _tasks->Advance(seconds);

    if (!_nextScene.empty())
        ChangeScene();
    Receiving.Raise();
    RunStarts();
    RunUpdates();
    _tasks->RunFrame();
    RunLateUpdates();
    Drawing.Raise();
    RemoveDoomed();
}

int World::Run()
{
    _countedUntil = Clock::Real();
    double due = SharedClock::Now();
    while (!_exitCode)
    {
        const double begun = SharedClock::Now();
        const double now = Clock::Real();
        Frame(now - std::exchange(_countedUntil, now));
        // Counts on from the last due time, so that small delays don't add up, but never falls
        // behind the start of this frame. At 60 frames a second, 1.000 becomes 1.017; if the frame
        // began at 1.200 it becomes 1.200, and the next frame follows at once instead of a burst
        // to catch up.
        due = std::max(due + 1.0 / std::max(FrameRate, 1), begun);
        SharedClock::SleepUntil(due);
    }
    ForEach<Component>([](Component& component) { Guarded([&] { component.Quitting(); }, component); });
    return *_exitCode;
}

void World::Quit(int code)
{
    if (!_exitCode)
        _exitCode = code;
}

void World::Pause(bool paused)
{
    if (!paused)
    {
        const double now = Clock::Real();
        // After 30 seconds away the tasks' clock moves by 30, and the exchange keeps those seconds
        // out of the next frame's length.
        _tasks->Advance(now - std::exchange(_countedUntil, now));
    }
    ForEach<Component>([paused](Component& component) { Guarded([&] { component.Paused(paused); }, component); });
}

bool World::LoadScene(std::string_view name)
{
    if (!Scenes::Exists(name))
        return false;
    _nextScene = name;
    return true;
}

void World::ChangeScene()
{
    // Emptied before the scene is built, so that a `LoadScene` from its builder stands as a
    // request for the next frame.
    _sceneName = std::exchange(_nextScene, {});
    std::vector<Ref<Object>> old;
    for (const auto& root : _roots)
        if (!root->_kept)
            old.push_back(*root);
    // Goes through `Ref`s rather than `_roots`, because destroying one root may also take away
    // another that is still to come.
    for (const Ref<Object>& root : old)
        if (root)
            root->DestroyNow();
    try
    {
        Recipes<World>::All().Make(_sceneName, *this);
    }
    catch (const std::exception& failure)
    {
        throw std::runtime_error("The scene " + _sceneName + " can't be built: " + failure.what());
    }
    SceneLoaded.Raise(_sceneName);
}

Object& World::Create(std::string name)
{
    _roots.push_back(std::unique_ptr<Object>(new Object(*this, std::move(name), nullptr)));
    return *_roots.back();
}

void World::Keep(Object& root)
{
    root._kept = true;
}

void World::Enrol(Component& component, bool starts, bool updates, bool late)
{
    if (starts)
        _starting.push_back(component);
    if (updates)
        _updating.push_back(component);
    if (late)
    {
        _late.push_back({component.LateOrder(), component});
        _lateSorted = false;
    }
}

void World::RunStarts()
{
    // The count is fixed beforehand: what enrols during this pass starts in the next frame. A
    // component that isn't live yet keeps its entry and is asked again each frame.
    for (size_t i = 0, count = _starting.size(); i < count; ++i)
        if (const Ref<Component> component = _starting[i]; component && component->_live)
        {
            // Cleared before the call, so that even a start that fails isn't repeated. The sweep
            // below removes the empty entry.
            _starting[i] = nullptr;
            Guarded([&] { component->Started(); }, component);
        }
    std::erase_if(_starting, [](const Ref<Component>& c) { return !c; });
}

void World::RunUpdates()
{
    bool gone = false;
    for (size_t i = 0, count = _updating.size(); i < count; ++i)
    {
        // A copy, since an update may enrol components and move the list's memory.
        const Ref<Component> component = _updating[i];
        gone |= !component;
        if (component && component->_live)
            Guarded([&] { component->Update(); }, component);
    }
    if (gone)
        std::erase_if(_updating, [](const Ref<Component>& c) { return !c; });
}

void World::RunLateUpdates()
{
    // Marked as sorted before the loop, so that an entry added or found dead during it asks for a
    // new sort next frame. Equal orders keep the order of enrolment.
    if (!std::exchange(_lateSorted, true))
    {
        std::erase_if(_late, [](const LateEntry& e) { return !e.Target; });
        std::stable_sort(_late.begin(), _late.end(), [](const LateEntry& a, const LateEntry& b) { return a.Order < b.Order; });
    }
    for (size_t i = 0, count = _late.size(); i < count; ++i)
    {
        const Ref<Component> component = _late[i].Target;
        if (!component)
            _lateSorted = false;
        else if (component->_live)
            Guarded([&] { component->LateUpdate(); }, component);
    }
}

void World::RemoveDoomed()
{
    // The size is read anew each time: objects doomed by these removals go in the same pass.
    for (size_t i = 0; i < _doomed.size(); ++i)
        if (const Ref<Object> object = _doomed[i])
            object->DestroyNow();
    _doomed.clear();
}

bool Scenes::Register(std::string name, Builder build)
{
    // A second registration of a name returns false and leaves the first in place.
    return Recipes<World>::All().Build.emplace(std::move(name), std::move(build)).second;
}

bool Scenes::Extend(std::string name, Builder more)
{
    Recipes<World>::All().More.emplace(std::move(name), std::move(more));
    return true;
}

bool Scenes::Exists(std::string_view name)
{
    return Recipes<World>::All().Build.contains(name);
}

bool Templates::Register(std::string name, Builder build)
{
    return Recipes<Object>::All().Build.emplace(std::move(name), std::move(build)).second;
}

bool Templates::Extend(std::string name, Builder more)
{
    Recipes<Object>::All().More.emplace(std::move(name), std::move(more));
    return true;
}

Object* Templates::Create(World& world, std::string_view name, const Vec3& position, const Quat& rotation)
{
    const auto& recipes = Recipes<Object>::All();
    if (!recipes.Build.contains(name))
        return nullptr;
    // The whole name while it is built: two games may each have a Player, and the network has to tell them apart.
    Object& object = world.Create(std::string(name));
    object.SetLocalPose(position, rotation);
    recipes.Make(name, object);
    // What follows the last slash: "a/Player" becomes "Player". Without a slash, `npos + 1` wraps
    // to 0 and the whole name stays.
    object.Name = name.substr(name.rfind('/') + 1);
    return &object;
}

std::vector<std::string> Templates::Names()
{
    std::vector<std::string> names;
    for (const auto& [name, build] : Recipes<Object>::All().Build)
        names.push_back(name);
    return names;
}

}
