#include "games/parkour/FastRace.h"

#include <filesystem>

#include <fmt/format.h>

#include "DrawnWorld.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/Files.h"
#include "engine/world/HeldClock.h"
#include "games/parkour/hud/ParkourHud.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/world/ParkourWorld.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/ui/UiTest.h"
#include "platform/ui/session/NameTags.h"

// Every course in play, as phones and desktops show it. ZUVO_PICTURES names the folder that the pictures go to.
namespace Zuvo::Games::Parkour
{

using namespace Testing;

namespace
{

struct Look
{
    std::string_view Course;
    Platform::Testing::Handset On;
};

void PrintTo(const Look& look, std::ostream* to)
{
    *to << look.Course << " on a " << look.On.Device;
}

class ParkourPictures : public Platform::UiTest, public testing::WithParamInterface<Look>
{
protected:
    ParkourPictures() : _device(World)
    {
        Device::SetHeadless(false);
        Draw(true);
        GetParam().On.Show(TheApp());
        Platform::NameTags::Ensure(TheApp().Root, TheApp());

        World.Keep(TheApp().Root);
        Draw(false);
    }
    ~ParkourPictures() override { Device::SetHeadless(true); }

    void Shoot(FastRace& race, const char* name, double least = 20000)
    {
        Draw(true);
        for (int i = 0; i < 20; ++i)    // bubbles fade in
        {
            TheApp().CurrentCamera()->Owner().Get<Camera>()->SetEnabled(i == 19);
            race.Frame();
        }
        Zuvo::Testing::ExpectWorldDrawn(name, least);
        Draw(false);
        const char* folder = std::getenv("ZUVO_PICTURES");
        WriteFile(std::filesystem::path(folder ? folder : testing::TempDir()) /
                      fmt::format("{}-{}-{}.png", GetParam().Course, GetParam().On.Device, name),
                  EncodePng(GraphicsDevice::ReadScreen()));
    }

    /// Nobody can jump at what they don't see.
    void ExpectPlatformsSeenWhereTheyCarry(const CourseLayout& layout)
    {
        const ParkourWorld& course = *World.FindFirst<ParkourWorld>();
        std::vector<const Object*> movers, blinkers;
        for (size_t i = 0; i < course.Owner().ChildCount(); ++i)
            if (const Object& part = course.Owner().Child(i); part.Get<Renderer>())
            {
                if (part.Name == "Mover")
                    movers.push_back(&part);
                else if (part.Name == "Blink")
                    blinkers.push_back(&part);
            }
        ASSERT_EQ(movers.size(), layout.Movers.size());
        ASSERT_EQ(blinkers.size(), layout.Blinkers.size());
        for (size_t i = 0; i < movers.size(); ++i)
            EXPECT_LT(glm::distance(movers[i]->LocalPosition(), layout.Movers[i].At(course.ShownTime())), 0.1f) << "mover " << i;
        for (size_t i = 0; i < blinkers.size(); ++i)
            EXPECT_EQ(blinkers[i]->IsActive(), layout.Blinkers[i].Solid(course.ShownTime())) << "blinker " << i;
    }

private:
    /// Only when somebody looks: a race has ten thousand frames.
    void Draw(bool on)
    {
        GetParam().On.SetScreen();
        if (!on)
        {
            Screen::SetSize(16, 16);
            Screen::SetSafeArea({0, 0, 16, 16});
        }
        if (Platform::ThirdPersonCamera* camera = TheApp().CurrentCamera())
            camera->Owner().Get<Camera>()->SetEnabled(on);
        Root->Document().SetEnabled(on);
    }

    GraphicsDevice _device;
};

}

TEST_P(ParkourPictures, FromTheCountdownToTheResults)
{
    const char* names[] = {"MoonFox", "سارا", "آرش", "Owlet", "نسیم"};
    FastRace race(World, std::string(GetParam().Course), {std::begin(names), std::end(names)});
    const HeldClock clock;    // However long drawing takes, the countdown waits for its picture.
    race.UseBots();
    RunnerAgent& me = race.Agent(names[0]);
    race.Session->Owner().Add<ParkourHud>(*race.Session, TheApp()).Whom = me;

    Platform::ThirdPersonCamera& camera = TheApp().GameplayCamera(me.Motor()->Visual.Get(), false);
    camera.Distance = 6.5f;
    camera.Owner().Get<Camera>()->Far = race.Session->Layout()->Look.FarClip();

    TheApp().Settings.ReduceFlashing = true;    // Else tiles that are gone shine through now and then.
    ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Countdown; }, 30));
    race.Pass(0.5);
    ExpectPlatformsSeenWhereTheyCarry(*race.Session->Layout());
    Shoot(race, "1-countdown");
    const float pitch = race.Session->Layout()->LegPitch;
    for (const auto& [part, name] : {std::pair(0.17f, "2-start"), {0.45f, "3-middle"}, {0.8f, "4-end"}, {1.3f, "5-next"}})
    {
        ASSERT_TRUE(race.Until([&, part = part] { return me.Owner().Position().z > pitch * part && me.Motor()->IsGrounded(); }, 300));
        race.Session->LocalEvent.Raise(RunnerEventKind::Checkpoint, me.Checkpoint());
        Shoot(race, name);
    }
    const auto isThrough = [&]
    {
        const StandingNet* mine = race.Session->StandingOf(me.RunnerIndex);
        return (mine && mine->Finished) || race.Session->Phase != RacePhase::Racing;    // Some bots run out of time.
    };
    ASSERT_TRUE(race.Until(isThrough, 600));
    if (race.Session->Phase == RacePhase::Racing)
    {
        race.Pass(1.0);
        Shoot(race, "6-waiting", 6000);    // There is not much behind the finish.
    }
    ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Results; }, 600));
    race.Pass(1.0);
    Shoot(race, "7-results");
}

INSTANTIATE_TEST_SUITE_P(All, ParkourPictures, testing::ValuesIn([]
{
    std::vector<Look> looks;
    for (const std::string_view id : BuiltinCourses::Ids)
        for (const auto& handset : {Platform::Testing::Phone, Platform::Testing::Desktop})
            looks.push_back({id, handset});
    if (!std::getenv("ZUVO_PICTURES"))
        looks.resize(2);    // nobody is going to look
    return looks;
}()));

}
