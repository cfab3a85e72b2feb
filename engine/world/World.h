#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "engine/world/Object.h"

namespace Zuvo
{

class TaskLoop;

/// The running program: one scene of objects, the clocks and the frame loop. A process has one; tests may make several.
///
/// A frame: the clocks are read once; data from the network (`Receiving`), `Start`, `Update`; tasks go on; `LateUpdate` by
/// order; drawing (`Drawing`); objects destroyed meanwhile leave.
class World
{
public:
    World();
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    /// The one made last, or whose frame began last if that is later.
    static World& Current();

    // Frames
    /// One frame of that length. Programs call Run; tests step by themselves.
    void Frame(double seconds);
    /// Frames until somebody quits; returns the exit code. Sleeps to keep the frame rate.
    int Run();
    /// A request: the frame ends, quit hooks run, Run returns.
    void Quit(int code);
    bool IsQuitting() const { return _exitCode.has_value(); }
    int FrameRate = 60;
    /// Tells every component that the app went to the background or came back. The time between counts for `Delay` alone.
    void Pause(bool paused);

    Event<> Receiving;
    Event<> Drawing;

    // Clocks, in seconds; the same for everybody during a frame
    double Time() const { return _time; }
    double FrameSeconds() const { return _frameSeconds; }
    int FrameCount() const { return _frameCount; }

    // Scenes: one at a time, made by a function registered in Scenes
    /// Replaces the scene at the start of the next frame; false when nobody registered the name.
    bool LoadScene(std::string_view name);
    const std::string& SceneName() const { return _sceneName; }
    bool IsLoading() const { return !_nextScene.empty(); }
    /// After all objects of the new scene were created.
    Event<const std::string&> SceneLoaded;

    // Objects
    Object& Create(std::string name);
    /// Stays, with everything below it, when the scene changes.
    void Keep(Object& root);
    /// The first component of that kind in the world, inactive objects included. Searches everything: keep the Ref.
    template <typename T>
    T* FindFirst() const
    {
        for (const auto& root : _roots)
            if (T* found = root->template GetBelow<T>())
                return found;
        return nullptr;
    }
    template <typename T, typename Call>
    void ForEach(const Call& call) const
    {
        for (size_t i = 0; i < _roots.size(); ++i)
            _roots[i]->template ForEach<T>(call);
    }

    TaskLoop& Tasks() const { return *_tasks; }

private:
    friend class Object;

    void Enrol(Component& component, bool starts, bool updates, bool late);
    void ChangeScene();
    void RunStarts();
    void RunUpdates();
    void RunLateUpdates();
    void RemoveDoomed();

    struct LateEntry
    {
        int Order;
        Ref<Component> Target;
    };

    std::vector<std::unique_ptr<Object>> _roots;
    std::vector<Ref<Object>> _doomed;
    std::vector<Ref<Component>> _starting;
    std::vector<Ref<Component>> _updating;
    std::vector<LateEntry> _late;
    bool _lateSorted = true;

    std::unique_ptr<TaskLoop> _tasks;
    std::string _sceneName;
    std::string _nextScene;
    double _time = 0.0;
    double _frameSeconds = 0.0;
    int _frameCount = 0;
    double _countedUntil;    ///< By `Clock::Real`; the next frame is as long as what has passed since.
    std::optional<int> _exitCode;
};

/// The scenes of the program by name. Each game registers its own while the program loads.
namespace Scenes
{

using Builder = std::function<void(World&)>;

/// `static const bool Registered = Scenes::Register("House", [](World& world) { ... });`
bool Register(std::string name, Builder build);
/// Adds to a scene that code below has registered, such as views that a server's part must not know. Nothing networked.
bool Extend(std::string name, Builder more);
bool Exists(std::string_view name);

}

/// Objects made by name: players and creatures, the same on worker and client.
namespace Templates
{

using Builder = std::function<void(Object&)>;

bool Register(std::string name, Builder build);
/// As with scenes.
bool Extend(std::string name, Builder more);
/// A new object at the top of the scene. It stands at its place before any of its components is created. None for an
/// unknown name.
Object* Create(World& world, std::string_view name, const Vec3& position = Zero, const Quat& rotation = NoRotation);
std::vector<std::string> Names();

}

/// Readings of the current world's clocks, for code that has no object at hand.
namespace Clock
{

inline double Time() { return World::Current().Time(); }
/// The last frame's length: as it was, never clamped.
inline float Delta() { return static_cast<float>(World::Current().FrameSeconds()); }
inline int Frame() { return World::Current().FrameCount(); }
/// Since the process began, read live: for rate limits and time budgets.
double Real();
/// For tests, which have no hours to wait: that clock jumps ahead.
void Skip(double seconds);

}

}
