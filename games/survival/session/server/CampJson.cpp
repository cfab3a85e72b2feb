/*
 * Turns a camp's save into a JSON object and back. Both ways go through CampRecord, whose plain
 * fields give the stored form, while CampSave holds the game's own types. Parse reads the record,
 * fills in defaults and leaves out entries that say nothing; ToJson clamps and rounds the numbers
 * before writing. The stock is handled apart, through the table of stock items, which links each
 * key to its item.
 */
#include "games/survival/session/server/CampJson.h"

#include <algorithm>
#include <cmath>

#include "games/survival/logic/camp/SurvivalCamp.h"

namespace Zuvo::Games::Survival
{

using namespace Logic;

namespace
{

struct BarricadeRecord
{
    int Socket = 0;
    double Health = 0;
};
// Lists the members for reflection. A field that is added to the struct but not here stays unknown
// to it.
BOOST_DESCRIBE_STRUCT(BarricadeRecord, (), (Socket, Health))

struct KitRecord
{
    std::string UserId;
    int Sack = 5;
    int Axe = 0;
};
BOOST_DESCRIBE_STRUCT(KitRecord, (), (UserId, Sack, Axe))

struct PlotRecord
{
    int Plot = -1;
    int Crop = 0;
    int Growth = 0;
    bool Watered = false;
};
BOOST_DESCRIBE_STRUCT(PlotRecord, (), (Plot, Crop, Growth, Watered))

struct CampRecord
{
    int Night = 0;
    int Level = 1;
    double Fire = 0.5;
    // Kept as raw JSON, since its keys come from the StockItems table and not from fields.
    Json Stock;
    std::vector<BarricadeRecord> Barricades;
    std::vector<KitRecord> Kits;
    int Seed = 0;
    int Epoch = 0;
    std::vector<int> Looted, Taken;
    int Bench = 1;
    int Rescued = 0, Clues = 0, Beds = 0, ScoutNights = 0;
    std::vector<PlotRecord> Plots;
    // Optional, so that a document without them can still be told apart from one that says 0.
    // Parse takes both as 0.
    std::optional<int> Completions, Difficulty;
};
BOOST_DESCRIBE_STRUCT(CampRecord, (), (Night, Level, Fire, Stock, Barricades, Kits, Seed, Epoch, Looted, Taken, Bench, Rescued, Clues, Beds,
                                       ScoutNights, Plots, Completions, Difficulty))

/// Halves to the even digit.
double Rounded(double value, double digits)
{
    // `digits` is the factor, not the number of digits: 0.1234 with 1000 becomes 123 / 1000 =
    // 0.123.
    return std::nearbyint(value * digits) / digits;
}

}

CampSave CampJson::Parse(const JsonObject& document)
{
    const auto record = FromJson<CampRecord>(Json(document));
    // Designated initializers must follow the order in which the struct declares its fields, so a
    // new one has to go in at its place.
    CampSave camp{.Night = record.Night,
                  .Level = record.Level,
                  .Fire = static_cast<float>(record.Fire),
                  .Completions = record.Completions.value_or(0),
                  .Difficulty = record.Difficulty.value_or(0),
                  .Seed = record.Seed,
                  .Epoch = record.Epoch,
                  .Looted = record.Looted,
                  .Taken = record.Taken,
                  .Bench = record.Bench,
                  .Rescued = record.Rescued,
                  .Clues = record.Clues,
                  .Beds = record.Beds,
                  .ScoutNights = record.ScoutNights};
    // Goes by the table, not by the document, so unknown keys are ignored, and so are counts of 0
    // or less.
    for (const SurvivalCamp::StockItem& item : SurvivalCamp::StockItems)
        if (const int count = JsonView(record.Stock)[item.Key].Int(); count > 0)
            camp.Stock[item.Item] = count;
    for (const BarricadeRecord& one : record.Barricades)
        camp.Barricades.push_back({one.Socket, static_cast<float>(one.Health)});
    for (const KitRecord& one : record.Kits)
        if (!one.UserId.empty())
            camp.Kits.push_back({one.UserId, one.Sack, one.Axe});
    for (const PlotRecord& one : record.Plots)
        camp.Plots.push_back({one.Plot, static_cast<CropKind>(one.Crop), one.Growth, one.Watered});
    return camp;
}

JsonObject CampJson::ToJson(const CampSave& camp)
{
    CampRecord record{.Night = camp.Night,
                      .Level = camp.Level,
                      .Fire = Rounded(std::clamp(camp.Fire, 0.0f, 1.0f), 1000),
                      .Seed = camp.Seed,
                      .Epoch = camp.Epoch,
                      .Looted = camp.Looted,
                      .Taken = camp.Taken,
                      .Bench = camp.Bench,
                      .Rescued = camp.Rescued,
                      .Clues = camp.Clues,
                      .Beds = camp.Beds,
                      .ScoutNights = camp.ScoutNights};
    JsonObject stock;
    for (const SurvivalCamp::StockItem& item : SurvivalCamp::StockItems)
        if (const auto found = camp.Stock.find(item.Item); found != camp.Stock.end() && found->second > 0)
            stock[item.Key] = found->second;
    record.Stock = std::move(stock);
    for (const CampBarricade& one : camp.Barricades)
        record.Barricades.push_back({one.Socket, Rounded(one.Health, 10)});
    for (const CampKit& one : camp.Kits)
        record.Kits.push_back({one.UserId, one.Sack, one.Axe});
    for (const CampPlot& one : camp.Plots)
        record.Plots.push_back({one.Plot, static_cast<int>(one.Crop), one.Growth, one.Watered});
    // The namespace is needed, because inside this method the plain name finds CampJson::ToJson
    // first.
    return ParseJson(Zuvo::ToJson(record)).as_object();
}

}
