#include <gtest/gtest.h>

#include "engine/device/DeviceEvents.h"
#include "engine/input/InputActions.h"
#include "engine/world/Files.h"

using namespace Zuvo;

namespace
{

/// The actions as they ship, all enabled, with nothing held.
class Input : public testing::Test
{
protected:
    InputActions Actions{Resources::Text("Zuvo/Input/zuvo-input").value()};
    InputMap& Player = *Actions.Find("Player");
    std::vector<DeviceKind> Kinds;    ///< Of the controls behind what was performed, without repeats.

    Input()
    {
        Player.SetEnabled(true);
        Actions.Performed.Always([this](const InputAction& action)
        {
            if (const DeviceKind kind = action.ActiveControl()->Device; Kinds.empty() || Kinds.back() != kind)
                Kinds.push_back(kind);
        });
    }
    ~Input() override
    {
        for (int key = 0; key < static_cast<int>(Key::Count); ++key)
            DeviceEvents::Push(KeyEvent{static_cast<Key>(key), false});
        for (int control = 0; control < static_cast<int>(GamepadControl::Count); ++control)
            DeviceEvents::Push(GamepadEvent{static_cast<GamepadControl>(control), 0.0f});
        for (int button = 0; button < 3; ++button)
            DeviceEvents::Push(MouseButtonEvent{button, false});
        DeviceEvents::Advance();
        DeviceEvents::Advance();
    }

    InputAction& operator[](std::string_view name) { return *Player.Find(name); }

    static void Frame(std::initializer_list<DeviceEvent> events = {})
    {
        for (const DeviceEvent& event : events)
            DeviceEvents::Push(event);
        DeviceEvents::Advance();
    }
    static KeyEvent Down(Key key) { return {key, true}; }
    static KeyEvent Up(Key key) { return {key, false}; }
};

}

TEST_F(Input, HasEveryActionWithItsKeyAndButton)
{
    struct Case
    {
        const char* Action;
        DeviceEvent Event;
        Vec2 Value;
        DeviceKind Kind;
    };
    using Pad = GamepadControl;
    const Case cases[] = {
        {"Move", Down(Key::W), {0, 1}, DeviceKind::Keyboard},
        {"Move", Down(Key::Left), {-1, 0}, DeviceKind::Keyboard},
        {"Move", GamepadEvent{Pad::LeftStickY, 1}, {0, 1}, DeviceKind::Gamepad},
        {"Look", MouseMoveEvent{{5, -7}}, {5, 7}, DeviceKind::Mouse},
        {"Look", GamepadEvent{Pad::RightStickX, -1}, {-1, 0}, DeviceKind::Gamepad},
        {"Jump", Down(Key::Space), {1, 0}, DeviceKind::Keyboard},
        {"Jump", GamepadEvent{Pad::South, 1}, {1, 0}, DeviceKind::Gamepad},
        {"Sprint", Down(Key::LeftShift), {1, 0}, DeviceKind::Keyboard},
        {"Interact", Down(Key::E), {1, 0}, DeviceKind::Keyboard},
        {"UseItem", MouseButtonEvent{0, true}, {1, 0}, DeviceKind::Mouse},
        {"UseItem", GamepadEvent{Pad::RightTrigger, 1}, {1, 0}, DeviceKind::Gamepad},
        {"AltUse", MouseButtonEvent{1, true}, {1, 0}, DeviceKind::Mouse},
        {"Inventory", Down(Key::Tab), {1, 0}, DeviceKind::Keyboard},
        {"Ping", MouseButtonEvent{2, true}, {1, 0}, DeviceKind::Mouse},
        {"Chat", Down(Key::Enter), {1, 0}, DeviceKind::Keyboard},
        {"PushToTalk", Down(Key::V), {1, 0}, DeviceKind::Keyboard},
        {"Menu", GamepadEvent{Pad::Start, 1}, {1, 0}, DeviceKind::Gamepad},
        {"Rotate", Down(Key::R), {1, 0}, DeviceKind::Keyboard},
        {"Undo", Down(Key::Z), {1, 0}, DeviceKind::Keyboard},
        {"Redo", Down(Key::Y), {1, 0}, DeviceKind::Keyboard},
        {"Cycle", WheelEvent{{}, -1}, {-1, 0}, DeviceKind::Mouse},
        {"Cycle", GamepadEvent{Pad::RightShoulder, 1}, {1, 0}, DeviceKind::Gamepad},
    };
    for (const Case& c : cases)
    {
        SCOPED_TRACE(c.Action);
        ASSERT_NE(Player.Find(c.Action), nullptr);
        Frame({c.Event});
        EXPECT_EQ((*this)[c.Action].Value(), c.Value);
        EXPECT_EQ((*this)[c.Action].ActiveControl()->Device, c.Kind);
        Frame({Up(Key::W), Up(Key::Left), GamepadEvent{Pad::LeftStickY, 0}, GamepadEvent{Pad::RightStickX, 0}});
    }
    EXPECT_EQ(Player.Actions().size(), 16u);
}

TEST_F(Input, ATapWithinOneFrameCountsOnceAndForThatFrameOnly)
{
    for (const auto& [action, down, up] : {std::tuple<const char*, DeviceEvent, DeviceEvent>
             {"Jump", Down(Key::Space), Up(Key::Space)},
             {"Cycle", GamepadEvent{GamepadControl::RightShoulder, 1}, GamepadEvent{GamepadControl::RightShoulder, 0}},
             {"Move", Down(Key::W), Up(Key::W)}})
    {
        SCOPED_TRACE(action);
        Frame({down, up});
        EXPECT_TRUE((*this)[action].WasPressed());
        EXPECT_TRUE((*this)[action].IsHeld());
        EXPECT_EQ(glm::length((*this)[action].Value()), 1.0f);
        Frame();
        EXPECT_FALSE((*this)[action].WasPressed());
        EXPECT_FALSE((*this)[action].IsHeld());
        EXPECT_EQ((*this)[action].Value(), Vec2(0.0f));
    }
    Frame({Down(Key::Space)});
    Frame({KeyEvent{Key::Space, true, true}});
    EXPECT_TRUE((*this)["Jump"].IsHeld());
    EXPECT_FALSE((*this)["Jump"].WasPressed());
}

TEST_F(Input, TwoKeysLeadAsFarAsOneAndMotionEndsWithItsFrame)
{
    Frame({Down(Key::W), Down(Key::D), MouseMoveEvent{{4, 0}}, MouseMoveEvent{{6, 2}}});
    EXPECT_NEAR(glm::length((*this)["Move"].Value()), 1.0f, 1e-6f);
    EXPECT_EQ((*this)["Look"].Value(), Vec2(10, -2));
    Frame({Down(Key::S)});
    EXPECT_EQ((*this)["Move"].Value(), Vec2(1, 0));
    EXPECT_EQ((*this)["Look"].Value(), Vec2(0, 0));
}

TEST_F(Input, AHeldOrRestingStickNeverTakesTheLeadBack)
{
    const auto stick = [](float x) { return GamepadEvent{GamepadControl::LeftStickX, x}; };
    Frame({stick(0.8f)});
    Frame({MouseMoveEvent{{20, 0}}});
    for (int i = 0; i < 200; ++i)
        Frame({stick(0.8f + 0.03f * static_cast<float>(i % 3)), MouseMoveEvent{{20, 0}}});
    Frame({stick(0.0f)});
    for (int i = 0; i < 200; ++i)
        Frame({stick(0.1f * static_cast<float>(i % 3))});
    EXPECT_EQ(Kinds, (std::vector{DeviceKind::Gamepad, DeviceKind::Mouse}));
    EXPECT_LT(glm::length((*this)["Move"].Value()), 0.1f);

    Frame({GamepadEvent{GamepadControl::South, 1}});
    for (int i = 0; i < 200; ++i)
        Frame({MouseMoveEvent{{static_cast<float>(i % 3 - 1), 1}}});
    EXPECT_EQ(Kinds.back(), DeviceKind::Gamepad) << "a table that shakes is nobody's doing";
}

TEST_F(Input, ATriggerHeldHalfwayIsPressedOnce)
{
    int presses = 0;
    for (int i = 0; i < 100; ++i)
    {
        Frame({GamepadEvent{GamepadControl::RightTrigger, 0.5f + 0.04f * static_cast<float>(i % 2 ? 1 : -1)}});
        presses += (*this)["UseItem"].WasPressed();
    }
    EXPECT_EQ(presses, 1);
}

TEST_F(Input, EnablingHearsWhatIsHeldButNoOldPress)
{
    (*this)["Jump"].SetEnabled(false);
    Frame({Down(Key::Space)});
    EXPECT_EQ((*this)["Jump"].Value(), Vec2(0.0f));
    (*this)["Jump"].SetEnabled(true);
    EXPECT_TRUE((*this)["Jump"].IsHeld());
    EXPECT_FALSE((*this)["Jump"].WasPressed());
}

TEST_F(Input, RebindingTakesTheNextKeyAndEscapeCancelsIt)
{
    InputAction& jump = (*this)["Jump"];
    std::vector<bool> answers;
    const auto done = [&](bool taken) { answers.push_back(taken); };

    Actions.Rebind(jump, 0, done);
    Frame({MouseMoveEvent{{50, 0}}, WheelEvent{{}, 1}, GamepadEvent{GamepadControl::East, 1}});
    EXPECT_TRUE(answers.empty()) << "only keys and mouse buttons will do";
    Frame({Down(Key::Escape), Up(Key::Escape)});
    EXPECT_EQ(answers, std::vector{false});
    EXPECT_FALSE((*this)["Menu"].WasPressed()) << "the press that ends a rebinding does nothing else";
    EXPECT_EQ(jump.Bindings()[0].EffectivePath(), "<Keyboard>/space");

    Actions.Rebind(jump, 0, done);
    Frame({Down(Key::E)});
    EXPECT_EQ(answers, (std::vector{false, true}));
    EXPECT_FALSE(jump.WasPressed());
    EXPECT_FALSE((*this)["Interact"].WasPressed());
    Frame({Up(Key::E)});
    Frame({Down(Key::E)});
    EXPECT_TRUE(jump.WasPressed());
    Frame({Up(Key::E), Down(Key::Space)});
    EXPECT_FALSE(jump.WasPressed());
}

TEST_F(Input, OverridesSurviveAsTextAndBrokenOnesChangeNothing)
{
    Actions.Rebind((*this)["Jump"], 0, nullptr);
    Frame({MouseButtonEvent{1, true}});
    const std::string saved = Actions.SaveOverrides();
    Actions.RemoveOverrides();
    EXPECT_EQ(Actions.SaveOverrides(), "[]");
    Frame({Down(Key::Space)});
    EXPECT_TRUE((*this)["Jump"].WasPressed()) << "the usual key again";
    Actions.LoadOverrides(saved);
    EXPECT_EQ((*this)["Jump"].Bindings()[0].EffectivePath(), "<Mouse>/rightButton");

    for (const char* broken : {"", "{", "{}", "[1]", R"([{"action":"Player/Jump","binding":"x","path":"<Keyboard>/a"}])",
                               R"([{"action":"Player/Jump","binding":0,"path":"<Keyboard>/nothing"}])"})
    {
        SCOPED_TRACE(broken);
        EXPECT_THROW(Actions.LoadOverrides(broken), std::runtime_error);
        EXPECT_EQ(Actions.SaveOverrides(), saved);
    }
    Actions.LoadOverrides(R"([{"action":"Player/Gone","binding":0,"path":"<Keyboard>/a"}])");
    EXPECT_EQ(Actions.SaveOverrides(), "[]");
    EXPECT_THROW(InputActions(R"({"maps":[{"name":"A","actions":[{"name":"B","bindings":["<Keyboard>/any"]}]}]})"),
                 std::runtime_error);
}

TEST_F(Input, KeysAreAlsoReadDirectly)
{
    Frame({Down(Key::F)});
    EXPECT_TRUE(Keyboard::WasPressed(Key::F) && Keyboard::IsHeld(Key::F) && Keyboard::IsPresent());
    Frame();
    EXPECT_TRUE(!Keyboard::WasPressed(Key::F) && Keyboard::IsHeld(Key::F));
}
