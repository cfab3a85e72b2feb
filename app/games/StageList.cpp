#include "app/games/StageList.h"

#include <algorithm>
#include <optional>

#include "games/gloamforge/logic/rules/StageSpec.h"
#include "games/scp/logic/site/SiteSpec.h"
#include "games/scp/session/ScpPlay.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/logic/GameIds.h"
#include "platform/ui/Ui.h"

namespace Zuvo::App::StageList
{

namespace
{

using Games::Gloamforge::Logic::Realm;
using Games::Gloamforge::Logic::StageKind;
using Games::Gloamforge::Logic::StageSpec;
using Games::Scp::Logic::ScpGames::Find;
using Games::Scp::Logic::SiteSpec;
using Games::Scp::Logic::StageFlavor;

constexpr int GroupSize = 10;

bool IsGloamforge(const StagedPlay& play) { return play.GameId == Logic::GameIds::Gloamforge; }

/// Which of the stages lie in a realm: "the deep, 51 to 58, but not 54". None when none does.
std::optional<std::string> RealmPart(const Loc& loc, int first, int last, Realm realm)
{
    constexpr const char* names[] = {"overworld", "emberdeep", "farisles"};
    int from = 0, to = 0;
    for (int stage = first; stage <= last; ++stage)
        if (StageSpec::RealmOf(stage) == realm)
        {
            from = from ? from : stage;
            to = stage;
        }
    if (from == 0)
        return std::nullopt;
    std::string text = loc.T(std::string("gloamforge.realm.") + names[static_cast<size_t>(realm)]);
    if (from != first || to != last)
        text = loc.T("gloamforge.stages_realm_run", {text, loc.Number(from), loc.Number(to)});
    std::string others;
    for (int stage = from; stage <= to; ++stage)
        if (StageSpec::RealmOf(stage) != realm)
            others += (others.empty() ? "" : std::string(loc.Sep())) + loc.Number(stage);
    return others.empty() ? text : loc.T("gloamforge.stages_realm_but", {text, others});
}

}

std::string Title(const Loc& loc, const StagedPlay& play)
{
    if (IsGloamforge(play))
        return loc.T("gloamforge.stages_title");
    return loc.T("scp.stages_title", {Games::Scp::ScpPlay::NumberOf(loc, *Find(play.GameId))});
}

std::string Mark(const Loc& loc, const StagedPlay& play, int stage)
{
    const char* key = nullptr;
    if (IsGloamforge(play))
    {
        const StageKind kind = StageSpec::KindOf(stage);
        key = kind == StageKind::Silent   ? "gloamforge.mark.silent"
              : kind == StageKind::Horde  ? "gloamforge.mark.horde"
              : kind == StageKind::Finale ? "gloamforge.mark.finale"
                                          : nullptr;
    }
    else
    {
        const StageFlavor flavor = SiteSpec::FlavorOf(*Find(play.GameId), stage);
        key = flavor == StageFlavor::Emergency ? "scp.mark.emergency" : flavor == StageFlavor::Long ? "scp.mark.long" : nullptr;
    }
    return key ? loc.T(key) : std::string();
}

std::string GroupTitle(const Loc& loc, int first, int last)
{
    constexpr const char* tiers[] = {"hand", "wood", "stone", "iron", "diamond"};
    const std::string tier = loc.T(std::string("gloamforge.tier.") + tiers[static_cast<size_t>(StageSpec::CrystalTierOf(first))]);
    std::string title = loc.T("gloamforge.stages_group", {loc.Number(first), loc.Number(last), tier});
    for (const Realm realm : {Realm::EmberDeep, Realm::FarIsles})
        if (const auto part = RealmPart(loc, first, last, realm))
            title.append(loc.Sep()).append(*part);
    if (first <= StageSpec::FinaleStage && StageSpec::FinaleStage <= last)
        title.append(loc.Sep()).append(loc.T("gloamforge.stages_finale", {loc.Number(StageSpec::FinaleStage)}));
    return title;
}

std::shared_ptr<Element> Build(App& app, const StagedPlay& play, std::function<void(int stage)> choose)
{
    const Loc& loc = app.Loc;
    const int open = play.OpenStage(app), reachable = play.ReachableStage(app);
    auto list = Ui::Scroll("stages");
    list->Style().MaxHeight(360).FlexShrink(1);
    const int group = IsGloamforge(play) ? GroupSize : play.Stages;
    for (int first = 1; first <= play.Stages; first += group)
    {
        if (group < play.Stages)
        {
            Label& heading = list->Add(Ui::Label(GroupTitle(loc, first, first + group - 1), "small", "muted"));
            heading.Style().WhiteSpace(WhiteSpace::Normal).MarginTop(first == 1 ? 0 : 8);
        }
        Element& row = list->Add(Ui::Row("wrap"));
        for (int stage = first; stage < first + group; ++stage)
        {
            const std::string mark = Mark(loc, play, stage), text = loc.Number(stage) + (mark.empty() ? "" : " " + mark);
            const char* look = stage == open ? "btn--primary" : "btn--ghost";
            Button& button = row.Add(Ui::Button(text, [choose, stage] { choose(stage); }, look, "btn--compact"));
            button.Style().MinWidth(62).MinHeight(54);
            button.SetEnabled(stage <= reachable);
            if (stage == open && open > GroupSize)
                list->ScrollTo(button);
        }
    }
    return list;
}

}
