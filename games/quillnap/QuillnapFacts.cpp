/*
 * Registers the game's sign, controls, sounds and record line with `GameFacts`. When records are
 * asked for, the entry adds a line that says it is loading and starts a task, which fetches the
 * farm and replaces the text. A failed request and a player without a farm lead to different
 * sentences.
 */
#include "engine/world/Tasks.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "platform/core/ApiClient.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/logic/GameIds.h"
#include "platform/records/FarmRecords.h"
#include "platform/ui/GameFacts.h"

// What the rest of the app shows of the game.
namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

std::string BiomeName(const Loc& loc, int biome)
{
    const auto* spec = Logic::Spaces::Spec(biome);
    // A biome without a spec is named as the valley, so the record line has a place to show in any
    // case.
    if (!spec)
        return loc.T("quillnap.place.valley");
    const std::string key = "quillnap.biome." + std::string(spec->Id);
    // A missing translation falls back on the names in the spec, chosen by the direction of the
    // script.
    return loc.Has(key) ? loc.T(key) : std::string(loc.IsRtl() ? spec->Fa : spec->En);
}

/// `farm` is null when nobody could be asked.
std::string EggFarmLine(const Loc& loc, const EggFarmSummaryDto* farm)
{
    if (!farm)
        return loc.T("quillnap.record.unknown");
    if (!farm->Exists)
        return loc.T("quillnap.record.new");
    return loc.T("quillnap.record.line", {loc.Number(farm->Rebirths), BiomeName(loc, farm->BestBiome), loc.Number(farm->Discovered),
                                          loc.Number(Logic::SpeciesCatalog::Count)});
}

// `line` is taken by value, so the task holds a reference of its own while it waits for the
// answer.
Task<> FillEggFarm(App& app, Ref<Label> line)
{
    // Stays empty if the request throws an `ApiException`, and that is what becomes the null
    // below. Other exceptions leave the task.
    std::optional<EggFarmSummaryDto> farm;
    try
    {
        farm = co_await app.Api.Get<EggFarmSummaryDto>("/v1/quillnap/farm");
    }
    catch (const ApiException&)
    {
        // The line says that it isn't known.
    }
    // The page may have been closed during the wait, so the label is written to only while it
    // still exists and belongs to a panel.
    if (line && line->GetPanel())
        line->SetText(EggFarmLine(app.Loc, farm ? &*farm : nullptr));
}

/// The farm is its player's record.
class QuillnapEntry final : public GameEntry
{
public:
    using GameEntry::GameEntry;

    void AddRecords(const AddLine& add) override { Start(FillEggFarm(_app, add(_app.Loc.T("quillnap.record.loading")))); }
};

// The constant is there for its initialiser, which does the registering; nothing here reads its
// value.
const bool Shown = GameFacts::Register({
    .GameId = std::string(Platform::Logic::GameIds::Quillnap),
    .Sign = IconId::Pen,
    .Controls = {GuideControls::Interact,
                 {IconId::Trap, "quillnap.touch.trap", "T"},
                 {IconId::Seal, "quillnap.touch.lock", "L"},
                 {IconId::Sling, "quillnap.touch.sling", "F"},
                 {IconId::Pen, "quillnap.touch.pen"},
                 {IconId::Shop, "quillnap.touch.shop", "B"},
                 {IconId::Mount, "quillnap.touch.mount", "R"},
                 {IconId::Lute, "quillnap.touch.lute", "G"},
                 {IconId::Boost, "quillnap.touch.boost", "Shift"},
                 GuideControls::Jump,
                 GuideControls::Tap},
    .Sounds = {"song.quillnap.930100", "amb.farm"},
    .Entry = GameFacts::Make<QuillnapEntry>,
});

}

}
