#include "app/games/GameRecords.h"

#include <boost/describe/class.hpp>

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "platform/core/ApiClient.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/social/ProgressClient.h"

namespace Zuvo::App::GameRecords
{

BOOST_DESCRIBE_STRUCT(EggFarmSummaryDto, (), (Exists, Rebirths, BestBiome, Pets, Discovered, Hatched))

namespace
{

std::string BiomeName(const Loc& loc, int biome)
{
    const auto* spec = Games::Quillnap::Logic::Spaces::Spec(biome);
    if (!spec)
        return loc.T("quillnap.place.valley");
    const std::string key = "quillnap.biome." + std::string(spec->Id);
    return loc.Has(key) ? loc.T(key) : std::string(loc.IsRtl() ? spec->Fa : spec->En);
}

}

std::string EggFarmLine(const Loc& loc, const EggFarmSummaryDto* farm)
{
    if (!farm)
        return loc.T("quillnap.record.unknown");
    if (!farm->Exists)
        return loc.T("quillnap.record.new");
    return loc.T("quillnap.record.line", {loc.Number(farm->Rebirths), BiomeName(loc, farm->BestBiome), loc.Number(farm->Discovered),
                                          loc.Number(Games::Quillnap::Logic::SpeciesCatalog::Count)});
}

Task<> FillRecord(App& app, Ref<Label> line, std::string gameId)
{
    co_await app.Progress.RefreshAsync();
    if (line && line->GetPanel())
        line->SetText(ProgressClient::Line(app.Loc, gameId, app.Progress.For(gameId)));
}

Task<> FillEggFarm(App& app, Ref<Label> line)
{
    std::optional<EggFarmSummaryDto> farm;
    try
    {
        farm = co_await app.Api.Get<EggFarmSummaryDto>("/v1/quillnap/farm");
    }
    catch (const ApiException&)
    {
        // The line says that it isn't known.
    }
    if (line && line->GetPanel())
        line->SetText(EggFarmLine(app.Loc, farm ? &*farm : nullptr));
}

}
