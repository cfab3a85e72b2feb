#include "HeardLog.h"
#include "engine/ui/PanelTest.h"

using namespace Zuvo;
using namespace std::chrono_literals;

namespace
{

class Styles : public PanelTest
{
protected:
    const HeardLog Log;
};

}

TEST_F(Styles, TheThemeIsReadWithoutAWord)
{
    const auto text = Resources::Text("Zuvo/UI/zuvo");
    ASSERT_TRUE(text);
    UseTheme(*text);
    EXPECT_EQ(Log.Lines(), std::vector<std::string>());
    Root().AddClass("compact");
    Element& button =
        Root().Add(std::make_shared<Button>("Go", nullptr, std::initializer_list<std::string_view>{"btn", "btn--ghost"}));
    Frame();
    EXPECT_FLOAT_EQ(button.Resolved().BorderBottom, 5);
    EXPECT_EQ(Color32(button.Resolved().BorderColorTop), Color32(0x4c, 0x5a, 0x9c));
    button.AddClass("btn--primary");
    Frame();
    EXPECT_EQ(Color32(button.Resolved().Background), Color32(0xff, 0xc8, 0x57)) << "a ghost that is switched on is lit";
}

TEST_F(Styles, StrongerRulesWinThenLaterOnesThenInlineValues)
{
    UseTheme(R"(
        :root { --size: 30px; color: #ff0000; }
        .a { width: 10px; height: 1px }
        .a.b { width: 20px }
        .a, .c { width: 15px; height: 2px }
        .outer .a { min-width: 5px; font-size: var(--size) }
        .outer.wide .a { min-width: 50% }
        span { max-width: 7px }
        .a:disabled { opacity: .5 })");
    Element& outer = Box(Root(), 100);
    outer.AddClass("outer");
    Label& a = Text(outer, "A");
    a.AddClass("a");
    a.AddClass("a");
    Frame();
    const ResolvedStyle& s = a.Resolved();
    EXPECT_EQ(s.Width, Length(15));
    EXPECT_EQ(s.Height, Length(2));
    EXPECT_EQ(s.MinWidth, Length(5));
    EXPECT_EQ(s.MaxWidth, Length(7));
    EXPECT_EQ(s.FontSize, 30);
    EXPECT_EQ(s.TextColor, Color(1, 0, 0)) << "inherited";

    a.AddClass("b");
    outer.AddClass("wide");
    outer.SetEnabled(false);
    a.Style().Height(99);
    Frame();
    EXPECT_EQ(s.Width, Length(20));
    EXPECT_EQ(s.MinWidth, Percent(50)) << "a class on a parent restyles what is below it";
    EXPECT_EQ(s.Opacity, 0.5f);
    EXPECT_EQ(s.Height, Length(99));

    a.RemoveClass("b");
    a.Style().Height(Unset);
    outer.Style().TextColor(Black);
    Frame();
    EXPECT_EQ(s.Width, Length(15));
    EXPECT_EQ(s.Height, Length(2)) << "back to the theme";
    EXPECT_EQ(s.TextColor, Black);
    EXPECT_EQ(a.ClassIds().size(), 1u);
}

TEST_F(Styles, MistakesAreNamedWithTheirLineAndCostNoMore)
{
    UseTheme(".a { widht: 3px;\n width: 3 px;\n height: 4px; color: var(--none) }\n.a > .b { width: 1px }\n.a::before { width: "
             "1px }\n.c {");
    for (const char* line : {"line 1: there is no property widht", "line 2: width can't be 3 px",
                             "line 3: nobody set var(--none)", "can't select .a > .b", "line 5: a rule has no end"})
        EXPECT_TRUE(Log.Says(line)) << line << " in\n" << testing::PrintToString(Log.Lines());
    Element& a = Box(Root());
    a.Style().Height(Unset);
    a.AddClass("a");
    Frame();
    EXPECT_EQ(a.Resolved().Height, Length(4));
}

TEST_F(Styles, FadesBeginWithTheirSecondClassAlsoInSlowFrames)
{
    UseTheme(".fade { opacity: 0; transition: opacity .4s } .in { opacity: 1; transition: opacity .2s }");
    for (const double frame : {1.0 / 60, 0.5})
    {
        Element& bubble = Box(Root(), 100, 100);
        bubble.AddClass("fade");
        bubble.Later(16ms, [&] { bubble.AddClass("in"); });
        Frame(frame);
        EXPECT_EQ(bubble.ShownOpacity(), 0) << "the first look is there at once";
        Frame(frame);
        EXPECT_LT(bubble.ShownOpacity(), 0.1f);
        Frame(0.1);
        EXPECT_NEAR(bubble.ShownOpacity(), 0.5f, 0.1f);
        Frame(0.11);
        EXPECT_EQ(bubble.ShownOpacity(), 1);
        bubble.RemoveClass("in");
        Frame(frame);
        Frame(0.2);
        EXPECT_NEAR(bubble.ShownOpacity(), 0.5f, 0.1f) << "out takes the time of the look it goes to";
    }
}

TEST_F(Styles, HoverIsForTheMouseAlone)
{
    UseTheme(".btn:hover { opacity: .7 } .btn:active { translate: 0 3px }");
    Button& button = Press(Root(), nullptr);
    button.AddClass("btn");
    Frame();
    Move(0, button.WorldBound().Center());
    Frame();
    EXPECT_EQ(button.Resolved().Opacity, 0.7f);
    Move(0, Vec2(900, 500));
    Down(1, button);
    Frame();
    EXPECT_EQ(button.Resolved().Opacity, 1.0f);
    EXPECT_EQ(button.Resolved().TranslateY, Length(3));
    Move(1, Vec2(500, 500));
    Frame();
    EXPECT_EQ(button.Resolved().TranslateY, Length(0));
}
