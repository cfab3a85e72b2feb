#include <future>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/write.hpp>

#include "app/FakeHome.h"
#include "app/StartTools.h"
#include "app/flow/LoginScreen.h"
#include "app/probe/UiLint.h"
#include "platform/core/Log.h"

namespace Zuvo::Shell
{

namespace
{

class Probe : public FakeHome<>
{
protected:
    /// Below those that the system gives to outgoing connections.
    static uint16_t Port() { return static_cast<uint16_t>(20000 + ::getpid() % 12000); }

    void Begin()
    {
        FakeHome::Begin();
        ASSERT_TRUE(Shows("login.play_guest"));
    }
    void Open()
    {
        LaunchArgs::Set({"-zuvo-probe-port", std::to_string(Port())});
        StartTools::Start("-zuvo-probe", {.Root = World.FindFirst<AppRoot>()->Owner(), .App = &TheApp(), .Session = SessionCoordinator::Instance()});
    }

    /// As a developer's tool does, while the client runs on.
    Json Ask(std::string line)
    {
        auto answer = std::async(std::launch::async, [line = std::move(line)]
        {
            using boost::asio::ip::tcp;
            boost::asio::io_context io;
            tcp::socket socket(io);
            socket.connect({boost::asio::ip::address_v4::loopback(), Port()});
            boost::asio::write(socket, boost::asio::buffer(line));
            std::string reply;
            boost::system::error_code end;
            boost::asio::read(socket, boost::asio::dynamic_buffer(reply), end);
            return reply;
        });
        EXPECT_TRUE(Until([&] { return answer.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }));
        return ParseJson(answer.get());
    }
};

}

TEST_F(Probe, TellsAndDoesWhatItIsAsked)
{
    Begin();
    Open();
    const Json screen = Ask("ui\r\n");
    EXPECT_EQ(JsonView(screen)["flow"].Text(), "Home");
    const JsonArray& items = *JsonView(screen)["items"].Array();
    EXPECT_TRUE(std::ranges::any_of(items, [](const Json& item)
    { return JsonView(item)["t"].Text() == "Play as a guest" && JsonView(item)["k"].Text() == "button"; }));

    TextField& name = *Ui().Root().Find<TextField>("", LoginScreen::NameFieldName);
    EXPECT_EQ(JsonView(Ask("type x\n"))["error"].Text(), "no text field has focus");
    name.Focus();
    EXPECT_TRUE(JsonView(Ask("type Moon Fox\n"))["ok"].Bool());
    EXPECT_EQ(name.Value(), "Moon Fox");
    EXPECT_EQ(JsonView(Ask("show PLAY AS\n"))["t"].Text(), "Play as a guest");
    EXPECT_FALSE(JsonView(Ask("show \n"))["ok"].Bool(true));
    EXPECT_EQ(JsonView(Ask("UI\n"))["error"].Text(), "unknown command 'UI' (ui, lint, state, type, show, clear)");

    Log::Warn("the lantern went out");
    const Json state = Ask("state\n");
    EXPECT_TRUE(JsonView(state)["logs"].At(0).Text().ends_with("Warning: [zuvo] the lantern went out"));
    EXPECT_GT(JsonView(state)["frames"]["n"].Int(), 0);
    EXPECT_GT(JsonView(state)["api"].Size(), 0u);
    Ask("clear\n");
    EXPECT_EQ(JsonView(Ask("state\n"))["logs"].Size(), 0u);
}

TEST_F(Probe, FindsWhatAPlayerWouldStumbleOver)
{
    Begin();
    const std::string text = "Words that need some room";
    const auto place = [](Element& element, float x, float y) { element.Style().Position(Placement::Absolute).Left(x).Top(y); };
    struct Case
    {
        std::string Rule;    ///< Empty for a screen without a fault.
        std::function<void(Element& screen)> Build;
    };
    const Case cases[] = {
        {"", [&](Element& screen) { screen.Add(Ui::Button(text, {})).Style().AlignSelf(Align::Start); }},
        {"covered", [&](Element& screen)
         {
             screen.Add(Ui::Button(text, {})).Style().AlignSelf(Align::Start);
             Element& above = screen.Add(std::make_shared<Element>());
             above.Style().Fill();
         }},
        {"offscreen", [&](Element& screen) { place(screen.Add(Ui::Button(text, {})), -200, 300); }},
        {"small", [&](Element& screen) { screen.Add(Ui::IconButton(IconId::Skin, text, {})).Style().Width(30).Height(60).MinWidth(0); }},
        {"text-clipped", [&](Element& screen) { screen.Add(Ui::Label(text)).Style().Width(80); }},
        {"text-cut", [&](Element& screen) { screen.Add(Ui::Paragraph(text)).Style().Width(100).Height(30); }},
        {"", [&](Element& screen) { screen.Add(Ui::Paragraph(text)).Style().Width(100); }},
        {"tiny-text", [&](Element& screen) { screen.Add(Ui::Label(text)).Style().FontSize(9); }},
        {"overlap", [&](Element& screen)
         {
             place(screen.Add(Ui::Label(text)), 20, 20);
             place(screen.Add(Ui::Label(text)), 60, 30);
         }},
        {"in-view", [&](Element& screen) { place(screen.Add(Ui::Label(text)), 600, 300); }},
        {"", [&](Element& screen) { place(screen.Add(Ui::Label(text, "hud-center-ok")), 600, 300); }},
    };
    for (const Case& c : cases)
    {
        const auto screen = std::make_shared<Element>();
        screen->Style().Fill();
        c.Build(*screen);
        Ui().ShowScreen(screen);
        Pass(0.1);
        std::string found;
        for (const UiLint::Problem& problem : UiLint(Ui(), UiItems::Walk(Ui().Document().Panel), true).Problems)
            found += std::string(problem.Rule) + " (" + problem.Detail + ") ";
        EXPECT_EQ(found.substr(0, found.find(' ')), c.Rule) << found;
    }
}

}
