/*
 * Registers the game with the app's GameFacts: its controls, its sounds and the texts of its stage
 * list. Registration happens while the program's statics are set up, and the texts are made later,
 * when the app calls the functions handed over here with a Loc. GroupTitle joins the crystal tier,
 * the realms and the finale into one line, with RealmPart wording each realm; Mark labels single
 * stages.
 */
#include "games/gloamforge/logic/EnumNames.h"
#include "games/gloamforge/logic/rules/StageSpec.h"
#include "platform/core/Loc.h"
#include "platform/logic/GameIds.h"
#include "platform/logic/TextKey.h"
#include "platform/ui/GameFacts.h"

// What the rest of the app shows of the game.
namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

namespace
{

using Logic::Realm;
using Logic::StageKind;
using Logic::StageSpec;
using Platform::Logic::TextKey;

/// Which of the stages lie in a realm: "the deep, 51 to 58, but not 54". None when none does.
std::optional<std::string> RealmPart(const Loc& loc, int first, int last, Realm realm)
{
    // Zero stands for "none found yet", which works as long as stages count from 1. If 51 to 53
    // and 55 to 58 of the group 51 to 60 are in the realm, from ends as 51 and to as 58.
    int from = 0, to = 0;
    for (int stage = first; stage <= last; ++stage)
        if (StageSpec::RealmOf(stage) == realm)
        {
            from = from ? from : stage;
            to = stage;
        }
    if (from == 0)
        return std::nullopt;
    std::string text = loc.T(TextKey("gloamforge.realm.", realm));
    // A realm that fills the group from end to end is named without numbers.
    if (from != first || to != last)
        text = loc.T("gloamforge.stages_realm_run", {text, loc.Number(from), loc.Number(to)});
    // Only gaps inside the run are listed, here 54. Stages 59 and 60 lie beyond its end and are
    // already left out by the run.
    std::string others;
    for (int stage = from; stage <= to; ++stage)
        if (StageSpec::RealmOf(stage) != realm)
            others += (others.empty() ? "" : std::string(loc.Sep())) + loc.Number(stage);
    return others.empty() ? text : loc.T("gloamforge.stages_realm_but", {text, others});
}

/// Which pickaxe the stages need, and where they lie.
std::string GroupTitle(const Loc& loc, int first, int last)
{
    // The first stage speaks for the whole group, so a tier that changed in the middle of one
    // wouldn't show in its title.
    const std::string tier = loc.T(TextKey("gloamforge.tier.", StageSpec::CrystalTierOf(first)));
    std::string title = loc.T("gloamforge.stages_group", {loc.Number(first), loc.Number(last), tier});
    // The order here is the order in the title. A realm without stages in this group adds nothing,
    // not even a separator.
    for (const Realm realm : {Realm::EmberDeep, Realm::FarIsles})
        if (const auto part = RealmPart(loc, first, last, realm))
            title.append(loc.Sep()).append(*part);
    if (first <= StageSpec::FinaleStage && StageSpec::FinaleStage <= last)
        title.append(loc.Sep()).append(loc.T("gloamforge.stages_finale", {loc.Number(StageSpec::FinaleStage)}));
    return title;
}

std::string Mark(const Loc& loc, int stage)
{
    // Any other kind leaves the key null and gives an empty text.
    const StageKind kind = StageSpec::KindOf(stage);
    const char* key = kind == StageKind::Silent   ? "gloamforge.mark.silent"
                      : kind == StageKind::Horde  ? "gloamforge.mark.horde"
                      : kind == StageKind::Finale ? "gloamforge.mark.finale"
                                                  : nullptr;
    return key ? loc.T(key) : std::string();
}

// Must stay above Shown, which reads it: statics of one source file are set up from top to bottom.
const std::string Id(Platform::Logic::GameIds::Gloamforge);

// The variable exists so that its initializer runs Register without anyone calling it. Touch
// labels are handed over as keys and the stage texts as functions, so no Loc is needed this early.
const bool Shown = GameFacts::Register({
    .GameId = Id,
    .Sign = IconId::Dig,
    .Controls = {{IconId::Dig, "gloamforge.touch.dig", std::string(GuideControls::HoldClick)},
                 GuideControls::Strike,
                 {IconId::Shoot, "gloamforge.touch.shoot", std::string(GuideControls::Click)},
                 {IconId::Place, "gloamforge.touch.place", std::string(GuideControls::RightClick)},
                 {IconId::Eat, "gloamforge.touch.eat", std::string(GuideControls::RightClick)},
                 GuideControls::Interact,
                 {IconId::Upgrade, "gloamforge.touch.buildup"},
                 {IconId::Blink, "gloamforge.touch.throw", std::string(GuideControls::RightClick)},
                 {IconId::NextSlot, "gloamforge.touch.next", std::string(GuideControls::Wheel)},
                 {IconId::Craft, "gloamforge.craft", "Tab"},
                 {IconId::Pumpkin, "gloamforge.touch.pumpkin", "P"},
                 GuideControls::Jump,
                 GuideControls::Tap},
    .Sounds = {"song.gloamforge", "amb.cavern"},
    .Stages = GameStages{.Play = {Id, StageSpec::MaxStage, "gloamforge"},
                         .Title = [](const Loc& loc) { return loc.T("gloamforge.stages_title"); },
                         .Mark = Mark,
                         .GroupSize = 10,
                         .GroupTitle = GroupTitle},
});

}

}
