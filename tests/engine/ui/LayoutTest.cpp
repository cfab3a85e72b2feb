#include "engine/ui/PanelTest.h"

using namespace Zuvo;

namespace
{

class Layout : public PanelTest
{
};

}

TEST_F(Layout, RowsGrowShrinkAndTurnRound)
{
    Element& row = Box(Root(), 300, 50);
    row.Style().FlexDirection(FlexDirection::Row);
    Element &a = Box(row, 100), &b = Box(row, 50);
    b.Style().FlexGrow(1);
    Frame();
    EXPECT_EQ(a.Layout(), (Rect{0, 0, 100, 50}));
    EXPECT_EQ(b.Layout(), (Rect{100, 0, 200, 50}));

    row.Style().FlexDirection(FlexDirection::RowReverse);
    a.Style().Width(400).FlexShrink(1).MarginRight(10);
    Frame();
    EXPECT_EQ(a.Layout(), (Rect{50, 0, 240, 50})) << "fixed widths shrink too, down to their content";
    EXPECT_EQ(b.Layout(), (Rect{0, 0, 50, 50}));
}

TEST_F(Layout, WrappingTextMakesRoomForAButtonAndKeepsItsWords)
{
    Element& row = Box(Root(), 300);
    row.Style().FlexDirection(FlexDirection::Row).AlignItems(Align::Start);
    Label& text = Text(row, "Some words that take more room than there is beside it");
    text.Style().WhiteSpace(WhiteSpace::Normal);
    Element& button = Box(row, 120, 54);
    Frame();
    EXPECT_FLOAT_EQ(button.Layout().X, 180);
    EXPECT_FLOAT_EQ(text.Layout().Width, 180);
    EXPECT_GT(text.Layout().Height, 2 * Fonts::LineHeight * 20);

    row.Style().Width(130);
    Frame();
    EXPECT_NEAR(text.Layout().Width, text.MeasureText("beside").x, 1) << "no narrower than the longest word";
    text.Style().MinWidth(0);
    Frame();
    EXPECT_FLOAT_EQ(text.Layout().Width, 10) << "unless it says so";
}

TEST_F(Layout, LinesKeepTheirHeightWhereAScrollViewGivesWay)
{
    // A dialog: a title, a body that scrolls, some buttons; and a body that hides one box deeper.
    for (const bool nested : {false, true})
    {
        Root().Clear();
        Element& dialog = Box(Root(), 400);
        dialog.Style().MaxHeight(200);
        Label& title = Text(dialog, "Title");
        Element& body = nested ? dialog.Add(std::make_shared<Element>()) : dialog;
        ScrollView& view = body.Add(std::make_shared<ScrollView>());
        Box(view, {}, 500);
        Element& buttons = Box(dialog, {}, 54);
        Frame();
        EXPECT_FLOAT_EQ(dialog.Layout().Height, 200);
        EXPECT_FLOAT_EQ(title.Layout().Height, Fonts::LineHeight * 20);
        EXPECT_FLOAT_EQ(view.Layout().Height, 200 - 54 - title.Layout().Height);
        EXPECT_FLOAT_EQ(buttons.Layout().Bottom(), 200);
    }
    Element& column = Box(Root(), 400);
    column.Style().MaxHeight(50);
    for (int i = 0; i < 4; ++i)
        Text(column, "A line");
    Frame();
    EXPECT_FLOAT_EQ(column.Child(3).Layout().Height, Fonts::LineHeight * 20);
}

TEST_F(Layout, RowsWrap)
{
    Element& row = Box(Root(), 1000);
    row.Style().FlexDirection(FlexDirection::Row).FlexWrap(1);
    for (int i = 0; i < 3; ++i)
        Box(row, {}, 50).Style().FlexBasis(Percent(40)).FlexGrow(1).MinWidth(200);
    Frame();
    EXPECT_EQ(row.Child(1).Layout(), (Rect{500, 0, 500, 50}));
    EXPECT_EQ(row.Child(2).Layout(), (Rect{0, 50, 1000, 50}));
    EXPECT_FLOAT_EQ(row.Layout().Height, 100);
    row.Style().Width(350);
    Frame();
    EXPECT_FLOAT_EQ(row.Layout().Height, 150) << "two of at least 200 no longer fit";
}

TEST_F(Layout, AbsoluteElementsHoldOnToEdgesOrTheirParentsAlignment)
{
    Element& parent = Box(Root(), 400, 300);
    parent.Style().Padding(20).BorderWidth(5);
    const auto place = [&](const std::function<void(const InlineStyle&)>& style)
    {
        Element& made = parent.Add(std::make_shared<Element>());
        style(made.Style().Position(Placement::Absolute).Width(100).Height(50));
        Frame();
        return made.Layout();
    };
    using Style = const InlineStyle&;
    EXPECT_EQ(place([](Style s) { s.Left(10).Top(10); }), (Rect{15, 15, 100, 50})) << "padding doesn't move them";
    EXPECT_EQ(place([](Style s) { s.Right(0).Bottom(0); }), (Rect{295, 245, 100, 50}));
    EXPECT_EQ(place([](Style s) { s.Left(10).Right(20).Width(Unset).Top(0).Bottom(0).Height(Unset); }), (Rect{15, 5, 360, 290}));
    EXPECT_EQ(place([](Style s) { s.Top(Percent(50)).AlignSelf(Align::Center); }), (Rect{150, 150, 100, 50}));
    EXPECT_EQ(place([](Style s) { s.Width(Percent(100)).MaxWidth(Percent(50)).Left(0).Top(0); }), (Rect{5, 5, 195, 50}));
}

TEST_F(Layout, SharesOfAnUnsizedParentCountAsUnset)
{
    Element& parent = Box(Root(), 400);
    Element& child = Box(parent, Percent(50), Percent(50));
    Box(child, 10, 30);
    Frame();
    EXPECT_EQ(child.Layout(), (Rect{0, 0, 200, 30}));
}

TEST_F(Layout, GeometryHandlersSeeEachOthersChangesInOneFrameAndRealOnesOnly)
{
    Element &map = Box(Root(), 100, 100), &meters = Box(Root(), 100, 20);
    meters.Style().Position(Placement::Absolute);
    int calls = 0;
    map.On(UiEventKind::GeometryChanged, [&](UiEvent&)
    {
        ++calls;
        meters.Style().Top(map.Layout().Bottom() + 10);
    });
    Frame();
    EXPECT_EQ(calls, 1);
    EXPECT_FLOAT_EQ(meters.Layout().Y, 110);

    map.Style().Height(100.004f).Opacity(0.5f).Background(White);
    Frame();
    EXPECT_EQ(calls, 1);

    // Two that never agree may not stop the frame.
    map.On(UiEventKind::GeometryChanged, [&](UiEvent&) { map.Style().Height(map.Layout().Height + 1); });
    map.Style().Height(120);
    Frame();
    EXPECT_LT(calls, 10);
}

TEST_F(Layout, HiddenElementsTakeNoRoomAndComeBack)
{
    Element &first = Box(Root(), 100, 100), &second = Box(Root(), 100, 100);
    Label& inside = Text(first, "A");
    Frame();
    first.Style().Display(Display::None);
    Frame();
    EXPECT_FLOAT_EQ(second.Layout().Y, 0);
    EXPECT_FALSE(inside.IsShown());
    inside.SetText("A longer text");
    first.Style().Display(Unset);
    Frame();
    EXPECT_FLOAT_EQ(second.Layout().Y, 100);
    EXPECT_GT(inside.Layout().Height, 0);
}

TEST_F(Layout, LooksAndMovesNeedNoLayout)
{
    struct Counting : Element
    {
        Vec2 MeasureContent(float) override
        {
            ++Times;
            return Vec2(10);
        }
        int Times = 0;
    };
    Element& parent = Box(Root(), 200, 200);
    Counting& element = parent.Add(std::make_shared<Counting>());
    Frame();
    const int before = element.Times;
    for (const auto& at : {&parent, static_cast<Element*>(&element)})
        at->Style()
            .Opacity(0.3f)
            .Translate(5, Percent(50))
            .Rotate(30)
            .Scale(2)
            .Background(Black)
            .TextColor(White)
            .BorderColor(Black);
    Frame();
    EXPECT_EQ(element.Times, before);
}
