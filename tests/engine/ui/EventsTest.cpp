/*
 * Plays made-up pointers and keys into a panel and checks how events travel, what makes a click,
 * who holds a captured finger or the focus, and how sliders, scroll views and toggles answer. The
 * tests build elements under Root, call Frame to lay them out, and only then press, since
 * positions come from the layout. Handlers write into Journal or local counters, which are
 * compared afterwards. Pointer 0 is the mouse, higher numbers are fingers.
 */
#include "engine/ui/PanelTest.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

using namespace Zuvo;

namespace
{

// Watch marks an event on its way down with v and on its way back up with ^, so Journal reads as
// the route an event took.
class Events : public PanelTest
{
protected:
    /// Writes down every event of a kind that comes by.
    void Watch(Element& element, const std::string& name, UiEventKind what)
    {
        element.On(what, [this, name](UiEvent&) { Journal += name + "v "; }, Phase::TrickleDown);
        element.On(what, [this, name](UiEvent&) { Journal += name + "^ "; });
    }

    std::string Journal;
};

}

TEST_F(Events, GoDownToTheTargetAndBackUp)
{
    Element &outer = Box(Root(), 200, 200), &inner = Box(outer, 100, 100);
    Watch(outer, "outer", UiEventKind::PointerDown);
    Watch(inner, "inner", UiEventKind::PointerDown);
    Frame();
    Down(1, inner);
    EXPECT_EQ(Journal, "outerv innerv inner^ outer^ ");

    Journal.clear();
    // The handler from Watch was added to outer earlier and still writes its v. After the stop
    // neither inner nor outer's handler for the way up is called.
    const Subscription stopper = outer.Listen(UiEventKind::PointerDown, [](UiEvent& e) { e.Stop(); }, Phase::TrickleDown);
    Down(2, inner);
    EXPECT_EQ(Journal, "outerv ") << "stopped on the way down it never reaches its target";
}

TEST_F(Events, ARootThatIgnoresPickingStillSeesPressesOnItsChildren)
{
    Element &hud = Box(Root(), Percent(100), Percent(100)), &slot = Box(hud, 100, 100);
    hud.SetPickable(false);
    Watch(hud, "hud", UiEventKind::PointerDown);
    Frame();
    Down(1, slot);
    // Here only the unpickable hud lies under the finger, so it gets nothing; the single pair in
    // the journal comes from the press on its child.
    Down(2, Vec2(500, 500));
    EXPECT_EQ(Journal, "hudv hud^ ");
}

TEST_F(Events, ClicksNeedDownAndUpOnTheSameElement)
{
    int clicks = 0, cards = 0;
    Element& card = Box(Root(), 300, 200);
    card.On(UiEventKind::Click, [&](UiEvent&) { ++cards; });
    Button& button = Press(card, [&] { ++clicks; });
    Label& word = Text(button, "Go");
    Element& picture = Box(card, 100, 50);
    Frame();

    Tap(button);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(cards, 0) << "a button keeps its click";
    Down(1, word);
    Up(1, button.WorldBound().Min() + Vec2(2));
    EXPECT_EQ(clicks, 2) << "anywhere on the button will do";
    Down(1, Vec2(50, 48));
    Up(1, Vec2(50, 57));
    EXPECT_EQ(clicks, 3) << "a thumb rolls over the edge";
    Tap(picture);
    EXPECT_EQ(cards, 1) << "what has no use for a click leaves it to the nearest that has";
    // Down on one child and up on another makes a click on the card that holds both. With the tap
    // on the picture and the mouse slipping off the button below, that gives the 3 cards expected
    // at the end; the tap on the disabled button adds none.
    Down(1, button);
    Up(1, picture);
    EXPECT_EQ(clicks, 3);
    Down(0, Vec2(50, 48));
    Up(0, Vec2(50, 57));
    EXPECT_EQ(clicks, 3) << "a mouse leaves it on purpose";
    button.SetEnabled(false);
    Tap(button);
    EXPECT_EQ(clicks, 3);
    EXPECT_EQ(cards, 3) << "released on another part of the same card";
}

TEST_F(Events, SeveralFingersPlayAtOnce)
{
    // One holds the stick, one looks round, the third presses a button.
    Element& layer = Root().Add(std::make_shared<Element>());
    layer.Style().Fill();
    Vec2 stick(0), look(0);
    layer.On(UiEventKind::PointerDown, [&](UiEvent& e) { layer.Capture(e.Pointer); });
    layer.On(UiEventKind::PointerMove, [&](UiEvent& e) { (e.Pointer == 1 ? stick : look) = e.Position; });
    int clicks = 0;
    Button& jump = Press(Root(), [&] { ++clicks; });
    Button& other = Press(Root(), [&] { ++clicks; });
    Frame();

    Down(1, Vec2(100, 500));
    Down(2, Vec2(800, 300));
    Down(3, jump);
    Down(4, other);
    Move(1, Vec2(120, 480));
    // The finger is now over the jump button, yet its moves still go to the layer, which captured
    // it on the press.
    Move(2, jump.WorldBound().Center());
    Up(3, jump);
    Up(4, other);
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(stick, Vec2(120, 480));
    EXPECT_EQ(look, jump.WorldBound().Center()) << "a captured finger stays with its captor over anything";
    Up(2, jump);
    EXPECT_EQ(clicks, 2) << "it went down elsewhere";
}

TEST_F(Events, AHandlerMayThrowItsOwnTreeAwayAndOpenTheNext)
{
    std::string said;
    Element& modals = Box(Root(), 400, 400);
    const std::function<void(std::string)> open = [&](std::string name)
    {
        Element& modal = modals.Add(std::make_shared<Element>());
        const Ref<Element> layer = modal;
        // Would write "late" if the click went on to the modal after the button's handler removed
        // it; the expected text has none.
        modal.On(UiEventKind::Click, [&](UiEvent&) { said += "late "; });
        Press(modal, [&, layer, name]
        {
            // The handler goes on using its captures after removing the tree it belongs to, so the
            // running closure has to outlive its button. The name is captured by copy because the
            // parameter of open is gone by the time of the click.
            layer->Remove();
            said += name + " ";
            if (name == "first")
                open("second");
        });
    };
    open("first");
    Frame();
    Tap(modals.Child(0).Child(0));
    Frame();
    ASSERT_EQ(modals.ChildCount(), 1u);
    Tap(modals.Child(0).Child(0));
    EXPECT_EQ(said, "first second ");
    EXPECT_EQ(modals.ChildCount(), 0u);

    // And everything, from inside an event that still has a way to go.
    Element& inner = Box(Box(Root(), 100, 100), 50, 50);
    // Runs during the press of Tap, so the rest of that event and the release that follows must
    // cope with a target no longer in the tree.
    inner.On(UiEventKind::PointerDown, [&](UiEvent&) { Root().Clear(); });
    Frame();
    Tap(inner);
    EXPECT_EQ(Root().ChildCount(), 0u);
}

TEST_F(Events, AFailingHandlerEndsItselfOnly)
{
    Element& card = Box(Root(), 100, 100);
    Watch(card, "card", UiEventKind::PointerDown);
    Element& inner = Box(card, 50, 50);
    // The exception must not reach the test nor keep the event from climbing to the card. The
    // second tap shows that the panel still works afterwards.
    inner.On(UiEventKind::PointerDown, [](UiEvent&) { throw std::runtime_error("On purpose."); });
    Frame();
    Tap(inner);
    Tap(inner);
    EXPECT_EQ(Journal, "cardv card^ cardv card^ ");
}

TEST_F(Events, HandlersMayEndThemselves)
{
    Element& box = Box(Root(), 100, 100);
    int calls = 0;
    // The handler captures the variable this call is about to fill, which works because it first
    // runs in Frame, after the assignment. The second change of size would call it again if
    // resetting from inside had failed.
    Subscription once = box.Listen(UiEventKind::GeometryChanged, [&](UiEvent&)
    {
        ++calls;
        once.Reset();
    });
    Frame();
    box.Style().Width(200);
    Frame();
    EXPECT_EQ(calls, 1);
}

TEST_F(Events, CaptureEndsWhenItsHolderIsHiddenRemovedOrRobbed)
{
    Element &a = Box(Root(), 100, 100), &b = Box(Root(), 100, 100);
    Watch(a, "lost", UiEventKind::CaptureLost);
    const auto take = [&]
    {
        Journal.clear();
        Down(1, Vec2(50, 50));
        a.Capture(1);
    };
    Frame();
    take();
    b.Capture(1);
    EXPECT_EQ(Journal, "lostv lost^ ");
    // Ends the press, so that the next take starts with a finger that is up.
    Up(1, Vec2(0));

    take();
    a.Style().Display(Display::None);
    // Hiding takes the capture away when the frame is processed, whereas robbing and removing are
    // expected to tell the holder at once.
    Frame();
    EXPECT_EQ(Journal, "lostv lost^ ");
    EXPECT_FALSE(a.HasCapture(1));
    Up(1, Vec2(0));

    a.Style().Display(Unset);
    Frame();
    take();
    a.Remove();
    EXPECT_EQ(Journal, "lostv lost^ ");
}

TEST_F(Events, PausingCancelsEveryFinger)
{
    Element& button = Box(Root(), 100, 100);
    Watch(button, "gone", UiEventKind::PointerCancel);
    int clicks = 0;
    button.On(UiEventKind::Click, [&](UiEvent&) { ++clicks; });
    Frame();
    Down(1, button);
    Down(2, button);
    Panel.CancelPointers();
    EXPECT_EQ(Journal, "gonev gone^ gonev gone^ ");
    // The press was cancelled, so this release has nothing to complete and makes no click.
    Up(1, button);
    EXPECT_EQ(clicks, 0);
}

TEST_F(Events, FingersThatSlideOffAreTold)
{
    Element& slot = Box(Root(), 66, 66);
    Watch(slot, "left", UiEventKind::PointerLeave);
    Frame();
    Down(1, slot);
    Move(1, Vec2(60, 60));
    EXPECT_EQ(Journal, "");
    Move(1, Vec2(200, 60));
    EXPECT_EQ(Journal, "leftv left^ ");
}

TEST_F(Events, PickingTakesWhatIsSeenOnTop)
{
    Element &below = Box(Root(), 300, 300), &view = Box(Root(), 100, 100), &child = Box(view, 200, 200);
    below.Style().Position(Placement::Absolute).Left(0).Top(0);
    view.Style().Position(Placement::Absolute).Left(0).Top(0);
    Frame();
    EXPECT_EQ(Panel.Pick({150, 150}), &child) << "children reach beyond their parents";
    view.Style().Overflow(Overflow::Hidden);
    Frame();
    EXPECT_EQ(Panel.Pick({150, 150}), &below);
    EXPECT_EQ(Panel.Pick({50, 50}), &child);
    child.SetPickable(false);
    EXPECT_EQ(Panel.Pick({50, 50}), &view);
    view.Style().Visibility(Visibility::Hidden);
    Frame();
    EXPECT_EQ(Panel.Pick({50, 50}), &below);
    // The expected picks fit a turn about the centre (150, 150). The square of 300 shrinks to 150,
    // and its corners now point along the axes, 106 from the centre: (150, 240) is 90 away and
    // inside. Along the diagonal it reaches only 75, and (90, 90) is about 85 away.
    below.Style().Rotate(45).Scale(0.5f);
    Frame();
    EXPECT_EQ(Panel.Pick({150, 240}), &below);
    EXPECT_EQ(Panel.Pick({90, 90}), &Root()) << "the corner has turned away";
    EXPECT_EQ(Panel.Pick({5000, 90}), nullptr);
}

TEST_F(Events, FocusFollowsPressesAndEndsWithItsElement)
{
    TextField& field = Root().Add(std::make_shared<TextField>());
    Button &next = Press(Root(), nullptr), &send = Press(Root(), nullptr);
    next.SetFocusable(false);
    Element& ground = Box(Root(), 100, 100);
    Watch(field, "out", UiEventKind::FocusOut);
    Frame();

    Tap(field);
    EXPECT_TRUE(field.HasFocus());
    Tap(next);
    EXPECT_TRUE(field.HasFocus()) << "a button that takes no focus leaves it where it is";
    Tap(send);
    EXPECT_FALSE(field.HasFocus());
    Strike(Key::Space);
    Tap(field);
    Tap(ground);
    EXPECT_EQ(Panel.Focused(), nullptr);

    Journal.clear();
    field.Focus();
    field.Style().Display(Display::None);
    Frame();
    EXPECT_EQ(Journal, "outv out^ ");
    field.Style().Display(Unset);
    Frame();
    field.Focus();
    // No Frame follows: removing a focused element has to send FocusOut at once, while hiding it
    // above waited for the frame.
    field.Remove();
    EXPECT_EQ(Journal, "outv out^ outv out^ ");
    EXPECT_EQ(Panel.Focused(), nullptr);
}

TEST_F(Events, KeysNeverPressButtons)
{
    int clicks = 0;
    Button& button = Press(Root(), [&] { ++clicks; });
    Frame();
    Tap(button);
    ASSERT_TRUE(button.HasFocus());
    for (const Key key : {Key::Space, Key::Enter})
        Strike(key);
    EXPECT_EQ(clicks, 1) << "the clicked button keeps the focus, and Space is jump";
}

TEST_F(Events, SlidersFollowTheirOwnFinger)
{
    UseTheme(".slider__thumb { position: absolute; width: 20px }");
    Slider& slider = Root().Add(std::make_shared<Slider>(0.0f, 10.0f, 5.0f));
    slider.Style().Width(200).Height(54);
    std::vector<float> values;
    slider.ValueChanged.Always([&](float, float now) { values.push_back(now); });
    Frame();
    // The thumb's centre travels from x = 10 to 190, so 145 means (145 − 10) / 180 × 10 = 7.5 and
    // 163 means 8.5. The finger's press alone reports nothing; the first value comes with its
    // move. At 5000 the value is held at 10, and the second finger changes nothing.
    Down(1, Vec2(145, 20));
    Move(1, Vec2(163, 24));
    Down(2, Vec2(20, 20));
    Move(1, Vec2(5000, 400));
    Up(1, Vec2(5000, 400));
    Up(2, Vec2(20, 20));
    EXPECT_EQ(values, (std::vector<float>{8.5f, 10.0f}));
    Tap(slider);
    EXPECT_EQ(slider.Value(), 5.0f);
    Down(0, Vec2(145, 20));
    EXPECT_EQ(slider.Value(), 7.5f) << "a mouse needs no page to scroll";
    Up(0, Vec2(145, 20));
}

TEST_F(Events, APageScrollsUnderASlider)
{
    UseTheme(".slider__thumb { position: absolute; width: 20px }");
    ScrollView& page = Root().Add(std::make_shared<ScrollView>());
    page.Style().Width(200).Height(100);
    Slider& slider = page.Add(std::make_shared<Slider>(0.0f, 10.0f, 5.0f));
    slider.Style().Width(200).Height(300);
    Frame();
    Down(1, Vec2(30, 80));
    // The finger goes 20 up but only 3 sideways, so the page takes it. The later 57 sideways must
    // not bring it back to the slider.
    Move(1, Vec2(33, 60));
    Move(1, Vec2(90, 40));
    Up(1, Vec2(90, 40));
    Frame();
    EXPECT_GT(page.Offset().y, 10);
    EXPECT_EQ(slider.Value(), 5.0f);
}

TEST_F(Events, TogglesTurnWithAnyPartOfThem)
{
    Toggle& toggle = Root().Add(std::make_shared<Toggle>("Vibration"));
    Frame();
    Tap(toggle);
    EXPECT_TRUE(toggle.Value());
    toggle.SetEnabled(false);
    Tap(toggle);
    EXPECT_TRUE(toggle.Value());
}
