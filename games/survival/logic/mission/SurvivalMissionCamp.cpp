// What a camp keeps: restored when the group comes back, exported whenever something changed. Bad values never stop a camp.

#include <algorithm>
#include <cmath>

#include "games/survival/logic/camp/SurvivalCamp.h"
#include "games/survival/logic/mission/SurvivalMission.h"

namespace Zuvo::Games::Survival::Logic
{

void SurvivalMission::RestoreCamp(const CampSave& save)
{
    CampNightsDone = std::clamp(save.Night, 0, SurvivalCamp::MaxNights);
    CampCompletions = std::max(0, save.Completions);
    Fire.Restore(save.Level, save.Fire);
    SurvivalCamp::ApplyLevel(Config, Fire.Level);
    Stock.Restore(save.Stock);

    for (const CampKit& kit : save.Kits)
    {
        const auto known = std::find_if(_kits.begin(), _kits.end(), [&](const CampKit& it) { return it.UserId == kit.UserId; });
        if (known != _kits.end())
            *known = kit;
        else if (!kit.UserId.empty())
            _kits.push_back(kit);
    }
    for (const CampBarricade& saved : save.Barricades)
        if (BarricadeSocket* socket = SocketById(saved.Socket); socket && saved.Health > 0)
        {
            socket->Built = true;
            socket->Health = std::min(saved.Health, Config.BarricadeHealth);
        }

    CampSeed = std::max(0, save.Seed);
    BenchLevel = std::clamp(save.Bench, 1, Crafting::MaxBench);
    BedMask = save.Beds & ScoutPlan::AllBeds;
    CluesFound = save.Clues & ScoutPlan::AllScouts;
    ScoutNights = std::clamp(save.ScoutNights, 0, SurvivalCamp::MaxScoutNights);

    for (const CampPlot& saved : save.Plots)
    {
        if (saved.Plot < 0 || saved.Plot >= Farming::Plots)
            continue;
        FarmPlot& plot = Plots[saved.Plot];
        plot.Plant(saved.Crop <= CropKind::Pumpkin ? saved.Crop : CropKind::None);
        if (plot.Crop == CropKind::None)
            continue;
        plot.Growth = Clamp01(static_cast<float>(saved.Growth) / 100.0f);
        plot.Watered = saved.Watered;
    }

    int bed = 0;
    for (Scout& scout : Scouts)
    {
        if (!(save.Rescued >> scout.Index & 1))
            continue;
        while (bed < static_cast<int>(ScoutPlan::BedSpots.size()) && !(BedMask >> bed & 1))
            ++bed;
        scout.Unlocked = true;
        const bool sleeps = bed < static_cast<int>(ScoutPlan::BedSpots.size());
        scout.State = sleeps ? ScoutState::Rescued : ScoutState::WaitingForBed;
        scout.Bed = sleeps ? bed++ : -1;
    }

    // On a morning with new chests everything else lies there again, too.
    const bool sameFill = save.Epoch == Resources.ChestEpoch;
    for (int id : save.Looted)
        Resources.MarkLooted(id, sameFill);
    LitterGround(true, sameFill ? std::span<const int>(save.Taken) : std::span<const int>(), true);
}

CampSave SurvivalMission::ExportCamp()
{
    CampSave save{.Night = CampNightsDone,
                  .Level = Fire.Level,
                  .Fire = static_cast<float>(std::nearbyint(Clamp01(Fire.Fill()) * 1000.0) / 1000.0),
                  .Completions = CampCompletions,
                  .Seed = CampSeed,
                  .Epoch = Resources.ChestEpoch,
                  .Bench = BenchLevel,
                  .Clues = CluesFound,
                  .Beds = BedMask,
                  .ScoutNights = ScoutNights};
    for (const Scout& scout : Scouts)
        save.Rescued |= scout.AtCamp() << scout.Index;
    for (const ResourceNode& node : Resources.Nodes())
        if (node.Spec.Kind == NodeKind::Chest && !node.Absent && !node.Active)
            save.Looted.push_back(node.Spec.Id);
    for (size_t i = 0; i < _groundSpots.size(); ++i)
        if (_groundSpots[i].Item != ItemId::Wood && !StillLying(i))
            save.Taken.push_back(static_cast<int>(i));
    for (const SurvivalCamp::StockItem& material : SurvivalCamp::StockItems)
        if (const int count = Stock.Get(material.Item))
            save.Stock[material.Item] = std::min(count, SurvivalCamp::StockCap);
    for (const BarricadeSocket& socket : Sockets)
        if (socket.Built && socket.Health > 0)
            save.Barricades.push_back({socket.Id, std::min(socket.Health, Config.BarricadeHealth)});
    for (const auto& [id, s] : Survivors)
        KeepKit(s);
    save.Kits = _kits;
    constexpr float Hair = 0.0001f;    // or 53 per cent, loaded and saved, would be 52
    for (const FarmPlot& plot : Plots)
        if (plot.Built)
            save.Plots.push_back({plot.Id, plot.Crop, static_cast<int>(plot.Growth * 100.0f + Hair), plot.Watered});
    return save;
}

/// Sack and axe, for when the player comes again. Of too many, those longest away are forgotten.
void SurvivalMission::KeepKit(const Survivor& s)
{
    if (s.IsBot || s.UserId.empty())
        return;
    std::erase_if(_kits, [&](const CampKit& kit) { return kit.UserId == s.UserId; });
    _kits.push_back({s.UserId, s.Inventory.BaseSack(), s.Inventory.AxeGrade()});
    while (_kits.size() > SurvivalCamp::MaxKits)
    {
        const auto away = std::find_if(_kits.begin(), _kits.end(),
                                       [&](const CampKit& kit) { return kit.UserId != s.UserId && !FindByUser(kit.UserId); });
        if (away == _kits.end())
            return;
        _kits.erase(away);
    }
}

MissionCheckpoint SurvivalMission::CreateCheckpoint() const
{
    MissionCheckpoint point{.Elapsed = Clock.Elapsed,
                            .FogState = Fog.State,
                            .FogDensity = Fog.Density,
                            .FogTarget = Fog.Target,
                            .Fuel = Fire.Fuel,
                            .FireLevel = Fire.Level,
                            .FireFill = Fire.Fill(),
                            .Stock = Stock.Snapshot(),
                            .RadioInstalled = {Radio.Installed.begin(), Radio.Installed.end()},
                            .Transmitted = Radio.Transmitted};
    for (const BarricadeSocket& socket : Sockets)
        point.Barricades.push_back({socket.Id, socket.Built, socket.Health});
    for (const auto& [id, s] : Survivors)
        point.Survivors.push_back({s.UserId, s.Kit, s.Vitals.Health, s.Vitals.Stamina, s.Vitals.Hunger, s.Vitals.State,
                                   s.Inventory.Snapshot(), s.NightsSurvived});
    return point;
}

}
