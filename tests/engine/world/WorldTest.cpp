#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "HeardLog.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"

using namespace Zuvo;
using namespace std::chrono_literals;

namespace
{

using Journal = std::vector<std::string>;

struct Scribe : Component
{
    Scribe(Journal& journal, std::string name, int order = 0) : Notes(journal), Name(std::move(name)), Order(order) {}

    void Note(const char* what) { Notes.push_back(Name + " " + what); }
    void Created() override { Note("created"); }
    void Started() override { Note("start"); }
    void Update() override { Note("update"); }
    void LateUpdate() override { Note("late"); }
    int LateOrder() const override { return Order; }
    void Destroyed() override { Note("destroyed"); }

    Journal& Notes;
    std::string Name;
    int Order;
};

}

TEST(World, CallsHooksInTheirOrder)
{
    Journal notes;
    World world;
    Object& object = world.Create("Fox");
    object.Add<Scribe>(notes, "view");
    object.Add<Scribe>(notes, "camera", LateOrderCamera);
    world.Frame(0.1);
    EXPECT_EQ(notes, (Journal{"view created", "camera created", "view start", "camera start", "view update", "camera update",
                              "camera late", "view late"}));

    notes.clear();
    object.SetActive(false);
    world.Frame(0.1);
    EXPECT_TRUE(notes.empty());
    object.Destroy();
    const Ref<Object> ref = object;
    EXPECT_TRUE(ref);
    world.Frame(0.1);
    EXPECT_FALSE(ref);
    EXPECT_EQ(notes, (Journal{"view destroyed", "camera destroyed"}));
}

TEST(World, FailuresEndOnlyThemselvesAndSayWhere)
{
    struct Clumsy : Component
    {
        void Update() override { throw std::runtime_error("tripped"); }
    };
    const auto fall = []() -> Task<>
    {
        co_await NextFrame();
        throw std::runtime_error("fell");
    };
    Journal notes;
    World world;
    Object& fox = world.Create("Fox");
    fox.Add<Clumsy>();
    fox.Add<Scribe>(notes, "view");
    const HeardLog log;
    Start(fall());
    world.Frame(0.1);
    EXPECT_EQ(notes.back(), "view late");
    const std::vector<std::string> errors = log.Lines(LogLevel::Error);
    ASSERT_EQ(errors.size(), 2u);
    EXPECT_EQ(errors[0], "Clumsy of \"Fox\": tripped");
    EXPECT_NE(errors[1].find("TestBody(): fell"), std::string::npos) << errors[1];

    Scenes::Register("WorldTest.Ruin", [](World&) { throw std::runtime_error("no roof"); });
    world.LoadScene("WorldTest.Ruin");
    try
    {
        world.Frame(0.1);
        ADD_FAILURE() << "there is nothing to go on with";
    }
    catch (const std::runtime_error& failure)
    {
        EXPECT_STREQ(failure.what(), "The scene WorldTest.Ruin can't be built: no roof");
    }
}

/// Or players couldn't read what they are told on coming back, and the app would wait once more before it connects again.
TEST(World, StandsStillWhileTheAppIsAwayButDelaysEnd)
{
    struct Phone : Component
    {
        static Task<> Connect(bool& hasTried)
        {
            co_await Delay(15s);
            hasTried = true;
        }
        void Update() override
        {
            if (InWorld().FrameCount() == 2)
                return InWorld().Quit(0);
            Start(Connect(HasTried));
            InWorld().Pause(true);
            Clock::Skip(3600.0);
            InWorld().Pause(false);
        }
        bool HasTried = false;
    };
    World world;
    const Phone& phone = world.Create("Phone").Add<Phone>();
    world.Run();
    EXPECT_LT(world.Time(), 600.0);
    EXPECT_TRUE(phone.HasTried);
}

TEST(World, KeepsLocalPlacesAndComposesThem)
{
    World world;
    Object& parent = world.Create("Parent");
    Object& child = parent.AddChild("Child");
    child.SetLocalPosition({0, 0, 2});
    EXPECT_EQ(child.Position(), Vec3(0, 0, 2));
    parent.SetLocalPose({1, 0, 0}, Euler(0, 90, 0));
    parent.SetLocalScale({1, 1, 3});
    EXPECT_NEAR(glm::length(child.Position() - Vec3(7, 0, 0)), 0, 1e-5f);
    child.SetPosition({4, 0, 0});
    EXPECT_NEAR(glm::length(child.LocalPosition() - Vec3(0, 0, 1)), 0, 1e-5f);
    child.SetParent(nullptr);
    EXPECT_NEAR(glm::length(child.Position() - Vec3(0, 0, 1)), 0, 1e-5f);
}

TEST(World, ChangingTheSceneLeavesWhatIsKept)
{
    static Journal notes;
    notes.clear();
    Scenes::Register("WorldTest.Home", [](World& world) { world.Create("Home").Add<Scribe>(notes, "home"); });
    World world;
    const Ref<Object> old = world.Create("Old"), root = world.Create("Root");
    world.Keep(*root);
    std::string reported;
    world.SceneLoaded.Always([&](const std::string& name) { reported = name + (notes.empty() ? " too early" : ""); });

    EXPECT_FALSE(world.LoadScene("Nowhere"));
    EXPECT_TRUE(world.LoadScene("WorldTest.Home"));
    world.Frame(0.1);
    EXPECT_FALSE(old);
    EXPECT_TRUE(root);
    EXPECT_EQ(reported, "WorldTest.Home");
    EXPECT_NE(world.FindFirst<Scribe>(), nullptr);
}

TEST(Tasks, StartAtOnceAndGoOnBetweenUpdateAndLateUpdate)
{
    Journal notes;
    World world;
    world.Create("Fox").Add<Scribe>(notes, "fox");
    const auto work = [](Journal& out) -> Task<>
    {
        out.push_back("begun");
        co_await NextFrame();
        out.push_back("one frame");
        co_await Delay(1s);
        out.push_back("one second");
    };
    Start(work(notes));
    EXPECT_EQ(notes.back(), "begun");
    world.Frame(0.5);
    EXPECT_EQ(notes, (Journal{"fox created", "begun", "fox start", "fox update", "one frame", "fox late"}));
    world.Frame(0.5);
    EXPECT_EQ(notes.back(), "fox late");
    world.Frame(0.5);
    EXPECT_EQ(notes[notes.size() - 2], "one second");
}

TEST(Tasks, WaitNoLessWhenTheyBeginInALongFrame)
{
    World world;
    bool isOver = false;
    const auto work = [](bool& over) -> Task<>
    {
        co_await Delay(1s);
        over = true;
    };
    const Subscription first = world.Receiving.Subscribe([&]
    {
        if (world.FrameCount() == 1)
            Start(work(isOver));
    });
    world.Frame(8.0);
    world.Frame(0.5);
    EXPECT_FALSE(isOver);
    world.Frame(0.5);
    EXPECT_TRUE(isOver);
}

/// Each world ends in the middle of its workers' answers.
TEST(Tasks, WorldsMayEndWhileWorkersAnswer)
{
    const auto ask = [](int steps) -> Task<>
    {
        const auto work = [steps]
        {
            for (volatile int i = 0; i < steps; i = i + 1)
                continue;
        };
        co_await OnThread(work);
    };
    for (int ended = 0; ended < 3000; ++ended)
    {
        World world;
        for (int task = 0; task < 12; ++task)
            Start(ask((ended * 37 + task * 91) % 3000));
        for (volatile int i = 0; i < ended * 53 % 6000; i = i + 1)
            continue;
    }
}

TEST(Tasks, ResultsAndFailuresOfWorkersComeBackToTheFrame)
{
    World world;
    const auto main = std::this_thread::get_id();
    std::atomic<int> done = 0;
    const auto work = [](std::thread::id home, std::atomic<int>& count) -> Task<int>
    {
        const int sum = co_await OnThread([home] { return std::this_thread::get_id() == home ? 0 : 40; });
        EXPECT_EQ(std::this_thread::get_id(), home);
        try
        {
            co_await OnThread([] { throw std::runtime_error("no island"); });
        }
        catch (const std::runtime_error& failure)
        {
            EXPECT_STREQ(failure.what(), "no island");
            ++count;
        }
        co_return sum + 2;
    };
    const SharedTask<int> shared(work(main, done));
    int results = 0;
    const auto wait = [](SharedTask<int> task, int& out) -> Task<> { out += co_await task.Wait(); };
    Start(wait(shared, results));
    Start(wait(shared, results));
    for (int i = 0; i < 2000 && results < 84; ++i)
    {
        world.Frame(0.01);
        std::this_thread::sleep_for(1ms);
    }
    EXPECT_EQ(results, 84);
    EXPECT_EQ(done, 1);
}
