/*
 * Times the UI panel on one crowded right-to-left screen: a changed label, a frame with nothing
 * changed, a class toggled on the root, the making of the whole screen, and the building of its
 * quads. Crowd fills the element tree and runs a first update in its constructor, so a benchmark
 * that makes one ahead of its loop times only what comes later. It keeps plain pointers to three
 * labels in different surroundings, and ChangeLabel picks one of them through a pointer to member.
 */
#include <benchmark/benchmark.h>

#include "engine/device/Screen.h"
#include "engine/ui/DrawBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "engine/world/Files.h"

// The largest screens there are, all at once: an index of 200 species, a chat of 200 lines and a level's plan. One changed
// label should cost less than 0.5 ms of style and layout.
using namespace Zuvo;

namespace
{

class Crowd
{
public:
    Crowd()
    {
        Screen::SetSize(2400, 1080);
        Ui.Settings.ReferenceSize = {1280, 720};
        // Static, so the sheet is read and parsed for the first Crowd alone; OpenAndLayOut would
        // otherwise time that on every pass.
        static const auto theme = std::make_shared<StyleSheet>(*Resources::Text("Zuvo/UI/zuvo"));
        Ui.AddStyleSheet(theme);
        Ui.Root().AddClass("rtl");
        Ui.Root().Style().Direction(TextDirection::RightToLeft);
        Element& screen = Put(Ui.Root(), std::make_shared<Element>(), {"screen"});
        Element& columns = Put(screen, std::make_shared<Element>(), {"row", "grow"});
        columns.Style().AlignItems(Align::Stretch);

        ScrollView& index = Put(columns, std::make_shared<ScrollView>(), {"panel", "grow"});
        Element& chips = Put(index, std::make_shared<Element>(), {"row", "row--rtl", "wrap"});
        for (int i = 0; i < 200; ++i)
        {
            Element& chip = Put(chips, std::make_shared<Element>(), {"guide-chip", "row", "row--rtl"});
            Put(chip, std::make_shared<Element>(), {"status-dot", "status--online"});
            // Each pass overwrites the pointer, so it ends on the last chip, number 199. Line
            // below ends on the last chat line in the same way.
            Chip = &Put(chip, std::make_shared<Label>("مرغ کُرچ " + std::to_string(i)), {"guide-chip__word"});
        }
        ScrollView& chat = Put(columns, std::make_shared<ScrollView>(), {"chat__messages", "grow"});
        for (int i = 0; i < 200; ++i)
            Line = &Put(chat,
                        std::make_shared<Label>("آرش: بریم تخم‌دزدها؟ سارا هم تا ۲ دقیقهٔ دیگر برمی‌گردد، صبر "
                                                "کن."),
                        {"chat__line"});
        Element& plan = Put(columns, std::make_shared<Element>(), {"lvl-canvas", "grow"});
        // One-wide upright lines at 0, 10, 20 and so on up to 630.
        for (int i = 0; i < 64; ++i)
            Put(plan, std::make_shared<Element>(), {"lvl-grid"}).Style().Left(i * 10).Top(0).Width(1).Height(640);
        Clock = &Put(Ui.Root(), std::make_shared<Label>("۰:۴۲"), {"hud-clock"});
        Clock->Style().Position(Placement::Absolute).Left(0).Top(0);
        Ui.Update(0);
    }

    template <typename T>
    T& Put(Element& to, std::shared_ptr<T> made, std::initializer_list<std::string_view> classes)
    {
        // The classes go on first, because the return line moves the pointer away and leaves it
        // empty.
        for (const std::string_view name : classes)
            made->AddClass(name);
        return to.Add(std::move(made));
    }

    Panel Ui;
    Label* Chip;
    Label* Line;
    Label* Clock;
};

void ChangeLabel(benchmark::State& state, Label* Crowd::*which)
{
    Crowd crowd;
    // The first pass makes i 1 and sets the digits, the second makes it 2 and sets the words. The
    // text thus differs from the one before on every pass, and a label that skips equal text would
    // still have work to do.
    for (int i = 0; auto _ : state)
    {
        (crowd.*which)->SetText(++i % 2 ? "۱۲۳۴" : "تا ۵۶ ثانیه");
        crowd.Ui.Update(i);
    }
}

void OpenAndLayOut(benchmark::State& state)
{
    // The temporary dies at the end of the statement, so the time includes taking the screen down
    // again.
    for (auto _ : state)
        Crowd();
}

void UnchangedFrame(benchmark::State& state)
{
    Crowd crowd;
    for (auto _ : state)
        crowd.Ui.Update(1);
}

void SwitchClassOnTheRoot(benchmark::State& state)
{
    Crowd crowd;
    for (bool on = false; auto _ : state)
    {
        crowd.Ui.Root().ToggleClass("compact", on = !on);
        crowd.Ui.Update(1);
    }
}

void BuildQuads(benchmark::State& state)
{
    Crowd crowd;
    Atlas atlas;
    DrawBuilder builder(atlas);
    for (auto _ : state)
        builder.Build(crowd.Ui.Root(), {2400, 1080}, crowd.Ui.Scale());
    // Four vertices to a quad: 400 vertices count as 100.
    state.counters["quads"] = static_cast<double>(builder.Vertices().size() / 4);
    state.counters["batches"] = static_cast<double>(builder.Batches().size());
}

BENCHMARK_CAPTURE(ChangeLabel, AmongSpecies, &Crowd::Chip)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ChangeLabel, InTheChat, &Crowd::Line)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ChangeLabel, OfTheClock, &Crowd::Clock)->Unit(benchmark::kMicrosecond);
BENCHMARK(UnchangedFrame)->Unit(benchmark::kMicrosecond);
BENCHMARK(SwitchClassOnTheRoot)->Unit(benchmark::kMicrosecond);
BENCHMARK(OpenAndLayOut)->Unit(benchmark::kMicrosecond);
BENCHMARK(BuildQuads)->Unit(benchmark::kMicrosecond);

}
