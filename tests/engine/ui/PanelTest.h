#pragma once

#include <gtest/gtest.h>

#include "engine/device/Screen.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "engine/world/Files.h"

namespace Zuvo
{

/// A panel of 1000 × 600 units, one pixel each, with fingers that tests move. Nothing is drawn.
class PanelTest : public testing::Test
{
protected:
    PanelTest()
    {
        Screen::SetSize(1000, 600);
        Panel.Settings.ReferenceSize = {1000.0f, 600.0f};
    }

    Element& Root() { return Panel.Root(); }

    /// An element of that size, added to another.
    Element& Box(Element& to, Length width = {}, Length height = {})
    {
        Element& made = to.Add(std::make_shared<Element>());
        made.Style().Width(width).Height(height).FlexShrink(0);
        return made;
    }
    Label& Text(Element& to, std::string_view text) { return to.Add(std::make_shared<Label>(text)); }
    Button& Press(Element& to, std::function<void()> click)
    {
        Button& made = to.Add(std::make_shared<Button>("", std::move(click)));
        made.Style().Width(100).Height(50).FlexShrink(0);
        return made;
    }

    void Frame(double seconds = 1.0 / 60) { Panel.Update(Time += seconds); }

    void Touch(PointerEvent::Phase what, int finger, const Vec2& at) { Panel.Receive({PointerEvent{what, finger, at}}); }
    void Down(int finger, const Vec2& at) { Touch(PointerEvent::Phase::Down, finger, at); }
    void Move(int finger, const Vec2& at) { Touch(PointerEvent::Phase::Move, finger, at); }
    void Up(int finger, const Vec2& at) { Touch(PointerEvent::Phase::Up, finger, at); }
    void Down(int finger, const Element& on) { Down(finger, on.WorldBound().Center()); }
    void Up(int finger, const Element& on) { Up(finger, on.WorldBound().Center()); }
    void Tap(const Element& on, int finger = 1)
    {
        const Vec2 at = on.WorldBound().Center();
        Down(finger, at);
        Up(finger, at);
    }
    void Type(std::string_view text) { Panel.Receive({TextEvent{std::string(text)}}); }
    void Strike(Key key) { Panel.Receive({KeyEvent{key, true}, KeyEvent{key, false}}); }

    void UseTheme(std::string_view text) { Panel.AddStyleSheet(std::make_shared<StyleSheet>(text)); }

    double Time = 10.0;
    Zuvo::Panel Panel;
};

inline std::ostream& operator<<(std::ostream& out, const Rect& r)
{
    return out << r.X << ", " << r.Y << ", " << r.Width << " x " << r.Height;
}

}
