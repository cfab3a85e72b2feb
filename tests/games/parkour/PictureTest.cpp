#include "games/parkour/FastRace.h"

#include <filesystem>

#include <fmt/format.h>

#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/Files.h"
#include "games/parkour/hud/ParkourHud.h"
#include "games/parkour/hud/RaceResults.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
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
    bool Phone;
};

void PrintTo(const Look& look, std::ostream* to)
{
    *to << look.Course << (look.Phone ? " on a phone" : " on a desktop");
}

class ParkourPictures : public Platform::UiTest, public testing::WithParamInterface<Look>
{
protected:
    ParkourPictures() : _device(World)
    {
        Device::SetHeadless(false);
        const bool phone = GetParam().Phone;
        if (!phone)
        {
            Screen::SetSize(1600, 900);
            Screen::SetDpi(96);
            Screen::SetSafeArea({0, 0, 1600, 900});
            Root->Document().Panel.Settings.ReferenceSize = {1600, 900};
        }
        TheApp().Loc.SetLanguage(phone ? "fa" : "en");
        Root->SetDirection(phone);
        Input().SetActive(phone ? ActiveInput::Touch : ActiveInput::KeyboardMouse);
        NameTags::Ensure(TheApp().Root, TheApp());

        World.Keep(TheApp().Root);
        World.Keep(_eye);
        _eye.IsMainCamera = true;
        Draw(false);
    }
    ~ParkourPictures() override { Device::SetHeadless(true); }

    void Shoot(FastRace& race, const std::function<void(Object& eye)>& place, const char* name)
    {
        Draw(true);
        _camera.Far = race.Session->Layout()->Look.FarClip();
        for (int i = 0; i < 3; ++i)
        {
            place(_eye);
            race.Frame();
        }
        Draw(false);
        const Look look = GetParam();
        const char* folder = std::getenv("ZUVO_PICTURES");
        WriteFile(std::filesystem::path(folder ? folder : testing::TempDir()) /
                      fmt::format("{}-{}-{}.png", look.Course, look.Phone ? "phone" : "desktop", name),
                  EncodePng(GraphicsDevice::ReadScreen()));
    }

private:
    /// Only when somebody looks: a race has ten thousand frames.
    void Draw(bool on)
    {
        _camera.SetEnabled(on);
        Root->Document().SetEnabled(on);
    }

    GraphicsDevice _device;
    Object& _eye = World.Create("Eye");
    Camera& _camera = _eye.Add<Camera>();
};

}

TEST_P(ParkourPictures, FromTheCountdownToTheResults)
{
    const char* names[] = {"MoonFox", "سارا", "آرش", "Owlet", "نسیم"};
    FastRace race(World, std::string(GetParam().Course), {std::begin(names), std::end(names)});
    race.UseBots();
    RunnerAgent& me = race.Agent(names[0]);
    race.Session->Owner().Add<ParkourHud>(*race.Session, TheApp()).Whom = me;

    const auto behindMe = [&me](Object& eye)
    {
        const Quat turn = Euler(18, 0, 0);
        eye.SetPose(me.Motor()->Visual->Position() + Vec3(0, 1.6f, 0) - turn * Forward * 6.5f, turn);
    };

    ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Countdown; }, 30));
    race.Pass(0.5);
    Shoot(race, behindMe, "1-countdown");
    const float pitch = race.Session->Layout()->LegPitch;
    for (const auto& [part, name] : {std::pair(0.12f, "2-start"), {0.45f, "3-middle"}, {0.8f, "4-end"}, {1.3f, "5-next"}})
    {
        ASSERT_TRUE(race.Until([&] { return me.Owner().Position().z > pitch * part && me.Motor()->IsGrounded(); }, 300));
        race.Session->LocalEvent.Raise(RunnerEventKind::Checkpoint, me.Checkpoint());
        Shoot(race, behindMe, name);
    }
    ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Results; }, 600));
    race.Pass(1.0);
    const auto beyondTheFinish = [&race](Object& eye)
    { eye.SetPose(race.Session->Layout()->Finish() + RaceResults::FinishEye, Euler(RaceResults::FinishPitch, 180, 0)); };
    Shoot(race, beyondTheFinish, "6-results");
}

INSTANTIATE_TEST_SUITE_P(All, ParkourPictures, testing::ValuesIn([]
{
    std::vector<Look> looks;
    for (const std::string_view id : BuiltinCourses::Ids)
        for (const bool phone : {true, false})
            looks.push_back({id, phone});
    return looks;
}()));

}
