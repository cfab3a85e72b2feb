#include "app/games/StageList.h"

#include "platform/core/App.h"
#include "platform/core/Loc.h"

namespace Zuvo::Shell::StageList
{

namespace
{

constexpr int FirstRows = 10;    ///< Stages that are seen without scrolling.

}

std::shared_ptr<Element> Build(App& app, const GameStages& stages, std::function<void(int stage)> choose)
{
    const Loc& loc = app.Loc;
    const StagedPlay& play = stages.Play;
    const int open = play.OpenStage(app), reachable = play.ReachableStage(app);
    auto list = Ui::Scroll("stages");
    list->Style().MaxHeight(360).FlexShrink(1);
    const int group = stages.GroupSize > 0 ? stages.GroupSize : play.Stages;
    for (int first = 1; first <= play.Stages; first += group)
    {
        if (group < play.Stages)
        {
            Label& heading = list->Add(Ui::Label(stages.GroupTitle(loc, first, first + group - 1), "small", "muted"));
            heading.Style().WhiteSpace(WhiteSpace::Normal).MarginTop(first == 1 ? 0 : 8);
        }
        Element& row = list->Add(Ui::Row("wrap"));
        for (int stage = first; stage < first + group; ++stage)
        {
            const std::string mark = stages.Mark(loc, stage), text = loc.Number(stage) + (mark.empty() ? "" : " " + mark);
            const char* look = stage == open ? "btn--primary" : "btn--ghost";
            Button& button = row.Add(Ui::Button(text, [choose, stage] { choose(stage); }, look, "btn--compact"));
            button.Style().MinWidth(62).MinHeight(54);
            button.SetEnabled(stage <= reachable);
            if (stage == open && open > FirstRows)
                list->ScrollTo(button);
        }
    }
    return list;
}

}
