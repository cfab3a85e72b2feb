#include "games/quillnap/session/server/RoomMirror.h"

#include "games/quillnap/logic/events/BloodMoon.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/session/server/EggRoom.h"
#include "games/quillnap/session/server/ShowList.h"

namespace Zuvo::Games::Quillnap
{

using Wire::Dm;
using Wire::Fit;
using Wire::Round;

namespace
{

// What a client gets of lists that have no end of their own
constexpr int MaxTraps = 24, MaxCrystals = 24, MaxButterflies = 30, MaxStars = 4, MaxPumpkins = 30;

constexpr double UtcSlack = 0.5;    ///< Seconds: the offset isn't sent for less.

/// A countdown in tenths: so it changes ten times a second, not with every bit.
float TenthsUp(double seconds)
{
    return seconds > 0.0 ? std::ceil(static_cast<float>(seconds) * 10.0f) / 10.0f : 0.0f;
}

uint16_t SpeciesIndex(std::string_view id)
{
    return static_cast<uint16_t>(SpeciesCatalog::Index(id));    // -1 becomes none
}

PetNet PetOf(const PetRecord& pet)
{
    return {.Id = pet.Id,
            .Species = SpeciesIndex(pet.S),
            .Biome = Fit<uint8_t>(pet.B),
            .Mutation = Fit<uint8_t>(pet.M),
            .Size = Wire::Percent(pet.Z),
            .Star = Fit<uint8_t>(pet.St),
            .Equipped = pet.Eq,
            .Income = static_cast<float>(Economy::PetIncome(pet))};
}

PetNet MountOf(const PetRecord& mount)
{
    PetNet net = PetOf(mount);
    net.Equipped = false;
    net.Income = 0.0f;
    return net;
}

FarmNet FarmOf(const SimPlayer& p)
{
    const FarmState& farm = p.Farm;
    const FarmItems& items = farm.Items;
    FarmNet net{.Money = farm.Money,
                .IncomePerSec = p.IncomeNow(),
                .Treadmill = Fit<uint8_t>(farm.Treadmill),
                .Trails = Fit<uint16_t>(farm.Trails),
                .Pen = Fit<uint8_t>(farm.Pen),
                .Incubators = Fit<uint8_t>(farm.Incubators),
                .Lock = Fit<uint8_t>(farm.Lock),
                .Traps = Fit<uint8_t>(farm.Traps),
                .Rebirths = Fit<uint8_t>(farm.Rebirths),
                .BestBiome = Fit<uint8_t>(farm.BestBiome),
                .Discovered = Fit<uint16_t>(static_cast<int64_t>(farm.Index.size())),
                .Hatched = Fit<int32_t>(farm.Stats.Hatched),
                .Crystals = items.Crystals,
                .Parasites = items.Parasites,
                .Chests = items.Chests,
                .Sakura = farm.Sakura,
                .Tokens = items.Tokens,
                .Potions = items.Potions,
                .Charms = items.Charms,
                .Luminous = items.Luminous,
                .RiftEggs = items.RiftEggs,
                .Mastery = farm.Mastery,
                .CharmLeft = TenthsUp(p.CharmLeft),
                .Samples = items.Samples,
                .DroneParts = Fit<uint8_t>(items.DroneParts),
                .SpeedBoosts = items.SpeedBoosts,
                .LuckBoosts = items.LuckBoosts,
                .Serums = items.Serums,
                .LabTickets = items.LabTickets,
                .LostParts = Fit<uint8_t>(farm.LostParts),
                .Blaster = farm.Blaster,
                .Chompy = Fit<uint8_t>(farm.Chompy),
                .LabPity = Fit<uint8_t>(farm.LabPity),
                .MechPoints = farm.MechPoints,
                .SpeedBoostLeft = TenthsUp(p.SpeedBoostLeft),
                .LuckBoostLeft = TenthsUp(p.LuckBoostLeft),
                .Butterflies = items.Butterflies,
                .Essences = items.Essences,
                .Stars = items.Stars,
                .Forest = farm.Forest,
                .Tree = Fit<uint8_t>(farm.Tree),
                .Net = farm.Net,
                .Lute = farm.Lute,
                .Mushrooms = farm.Mushrooms,
                .MountCount = Fit<uint8_t>(farm.MountCount()),
                .LuteReadyAt = p.LuteReadyAt,
                .Candy = items.Candy,
                .Tickets = items.Tickets,
                .Echo = Fit<uint8_t>(farm.Echo)};
    net.SetOwed(farm.Owed);
    return net;
}

CarryNet CarryOf(const std::optional<CarriedEgg>& egg)
{
    if (!egg)
        return {};
    return {.Species = static_cast<uint16_t>(egg->Species),
            .Rarity = static_cast<uint8_t>(egg->Rarity),
            .Biome = Fit<uint8_t>(egg->Biome),
            .From = Fit<int16_t>(egg->From),
            .Remaining = egg->Remaining,
            .Kind = static_cast<uint8_t>(egg->Kind),
            .Infested = egg->Infested,
            .Luminous = egg->Luminous};
}

}

RoomMirror::RoomMirror(EggRoom& room)
    : _room(room), _agentOf([&room](const std::string& userId) { return room.AgentId(userId); }),
      _playerOf([&room](const std::string& userId) { return room.Sim.Find(userId); })
{
}

void RoomMirror::Begin()
{
    EggRunner& runner = _room.Runner;
    const auto fill = [](auto& list, size_t count, const auto& empty)
    {
        for (size_t i = 0; i < count; ++i)
            list.Add(empty);
    };
    fill(runner.Plots, _room.Sim.Plots.size(), PlotNet());
    fill(runner.Incubators, _room.Sim.Plots.size() * PlotSpec::IncubatorSpots, IncubatorNet());
    fill(runner.PenPets, _room.Sim.Plots.size() * EggRunner::PenSlotsPerPlot, PenPetNet());
    All();
}

void RoomMirror::All()
{
    if (!_room.Runner.IsSpawned())
        return;
    Clocks();
    Rift();
    Raid();
    Seasons();
    Nests();
    Guardians();
    for (const PlotState& plot : _room.Sim.Plots)
        Plot(plot);
    Lying();
    for (const SimPlayer& p : _room.Sim.Players)
        if (EggAgent* a = _room.AgentOf(p.UserId))
            Agent(*a, p);
}

void RoomMirror::Clocks()
{
    EggRunner& runner = _room.Runner;
    const EggSim& sim = _room.Sim;
    runner.RoomStart = sim.RoomStart;
    runner.RareNest = sim.Nesting.RareNest;
    runner.PeopleHere = Fit<uint8_t>(sim.PeopleHere);
    runner.BloomUntil = sim.Bloom.On() ? sim.Bloom.Until : 0.0;
    const SimPlayer* fed = sim.Frog.LooksAt();
    runner.FrogTarget = fed ? _room.AgentId(fed->UserId) : 0;
    runner.HillForm = static_cast<uint8_t>(sim.Hill.Form);
    if (const double offset = sim.UtcNow - sim.Now; std::abs(offset - runner.UtcOffset) > UtcSlack)
        runner.UtcOffset = offset;
    runner.Experiment001InStock = sim.Lab.Experiment001InStock();
    runner.NextRiftBoss = static_cast<uint8_t>(sim.Rift.NextBoss());
}

// What comes and goes

void RoomMirror::Monsters()
{
    if (!_room.Runner.IsSpawned())
        return;
    const double now = _room.Sim.Now;
    Show(_room.Runner.Monsters, _room.Sim.Heads.All, HeadRules::Slots,
         [&](const PumpkinHead& head) { return MonsterNet::Of(head, _room.AgentId(head.Target), now); },
         [now](const MonsterNet& old, const MonsterNet& fresh) { return MonsterNet::Keeps(old, fresh, now); });
}

void RoomMirror::Seasons()
{
    EggRunner& runner = _room.Runner;
    const EggSim& sim = _room.Sim;
    const bool butterflies = sim.Butterflies.On(), pumpkins = sim.Pumpkins.On();
    runner.ButterfliesFrom = butterflies ? sim.Butterflies.From : 0.0;
    runner.ButterfliesUntil = butterflies ? sim.Butterflies.Until : 0.0;
    Show(runner.Butterflies, sim.Butterflies.All, butterflies ? MaxButterflies : 0, &ButterflyNet::Of);
    Show(runner.Stars, sim.Stars.All, MaxStars, &StarNet::Of);
    runner.Race = RaceNet::Of(sim.Race, _agentOf, _playerOf, runner.Race);

    Monsters();
    runner.PumpkinsUntil = pumpkins ? sim.Pumpkins.Until : 0.0;
    Show(runner.Pumpkins, sim.Pumpkins.All, pumpkins ? MaxPumpkins : 0, &PumpkinNet::Of);
    runner.BloodMoonUp = sim.Moon.Up;
    runner.NextBloodMoon = BloodMoon::NextCycle(sim.Seed, sim.Elapsed());
    runner.Train = TrainNet::Of(sim.Train, sim.Train.Elapsed(), sim.Train.Origin(), _agentOf);
}

// The valley

void RoomMirror::Nests()
{
    const auto& nests = _room.Sim.Nests;
    Show(_room.Runner.Nests, nests, static_cast<int>(nests.size()), [](const NestState& nest)
    {
        return NestNet{.Species = static_cast<uint16_t>(nest.Species),    // -1 becomes none
                       .Rarity = static_cast<uint8_t>(nest.Rarity),
                       .Flags = nest.Rare,
                       .Infested = nest.HasEgg() && nest.Infested};
    });
}

void RoomMirror::Guardians()
{
    const double now = _room.Sim.Now;
    const auto& guardians = _room.Sim.Guardians;
    Show(_room.Runner.Guardians, guardians, static_cast<int>(guardians.size()), [&](const GuardianBrain& guardian)
    {
        return GuardianNet{.X = Dm(guardian.Position.x),
                           .Z = Dm(guardian.Position.z),
                           .YawDeg = Wire::Degrees(guardian.Yaw),
                           .State = static_cast<uint8_t>(guardian.State),
                           .Stuck = guardian.IsStuck(now),
                           .Target = Wire::TargetOf(_room.AgentId(guardian.TargetUserId)),
                           .SleepAt = GuardianNet::SleepMark(guardian.SleepUntil, now)};
    });
}

void RoomMirror::Lying()
{
    const EggSim& sim = _room.Sim;
    Show(_room.Runner.Traps, sim.Guards.Traps, MaxTraps, [this](const Trap& trap)
    { return TrapNet{Dm(trap.Position.x), Dm(trap.Position.z), _room.AgentId(trap.OwnerUserId), trap.Until}; });
    Show(_room.Runner.Crystals, sim.Bloom.Crystals, MaxCrystals, [](const Crystal& crystal)
    { return CrystalNet{Dm(crystal.Position.x), Dm(crystal.Position.z), crystal.Taken}; });
}

void RoomMirror::Plot(const PlotState& plot)
{
    PlotNet net;
    if (plot.Owner)
    {
        net.OwnerUserId = plot.Owner->UserId;
        net.OwnerName = _room.NameOf(plot.Owner->UserId);
        net.LockedUntil = plot.LockedUntil;
        net.LockReadyAt = plot.LockReadyAt;
        if (!plot.Owner->Loading)
        {
            const FarmState& farm = plot.Owner->Farm;
            net.Treadmill = Fit<uint8_t>(farm.Treadmill);
            net.Pen = Fit<uint8_t>(farm.Pen);
            net.Incubators = Fit<uint8_t>(farm.Incubators);
            net.Loaded = _room.Farms.IsTemporary(plot.Owner->UserId) ? PlotNet::LoadedTemporary : PlotNet::LoadedSaved;
            net.Sakura = farm.Sakura;
        }
    }
    _room.Runner.Plots.Set(plot.Index, net);
    const bool loaded = net.Loaded != PlotNet::Loading;
    Incubators(plot, loaded);
    Pen(plot.Index, loaded ? plot.Owner : nullptr);
}

void RoomMirror::Incubators(const PlotState& plot, bool loaded)
{
    for (int slot = 0; slot < PlotSpec::IncubatorSpots; ++slot)
    {
        IncubatorNet net;
        const EggRecord* egg = loaded && slot < plot.Owner->Farm.Incubators ? plot.Owner->Farm.EggIn(slot) : nullptr;
        if (const Species* species = egg ? SpeciesCatalog::ById(egg->S) : nullptr)
            net = {.Species = SpeciesIndex(egg->S),
                   .Rarity = static_cast<uint8_t>(species->Rarity),
                   .Biome = Fit<uint8_t>(egg->B),
                   .ReadyAt = static_cast<double>(egg->Ready) - _room.Runner.UtcOffset,
                   .Taken = plot.Taken[slot],
                   .Kind = static_cast<uint8_t>(egg->Kind()),
                   .Infested = egg->Inf,
                   .Luminous = egg->Lum};
        _room.Runner.Incubators.Set(plot.Index * PlotSpec::IncubatorSpots + slot, net);
    }
}

void RoomMirror::Pen(int plot, const SimPlayer* owner)
{
    int i = 0;
    if (owner)
        for (const PetRecord& pet : owner->Farm.Pets)
            if (pet.Eq && pet.Species() && i < EggRunner::PenSlotsPerPlot)
                _room.Runner.PenPets.Set(EggRunner::PenIndex(plot, i++), {.Id = pet.Id,
                                                                          .Species = SpeciesIndex(pet.S),
                                                                          .Mutation = Fit<uint8_t>(pet.M),
                                                                          .Size = Wire::Percent(pet.Z),
                                                                          .Star = Fit<uint8_t>(pet.St)});
    for (; i < EggRunner::PenSlotsPerPlot; ++i)
        _room.Runner.PenPets.Set(EggRunner::PenIndex(plot, i), {});
}

// The players

void RoomMirror::Agent(EggAgent& a, const SimPlayer& p)
{
    const FarmState& farm = p.Farm;
    a.SpeedStat = farm.Speed;
    a.Carry = CarryOf(p.Carry);
    a.Plot = static_cast<uint8_t>(p.Plot);
    a.StunnedUntil = p.StunnedUntil;
    a.OnTreadmill = p.OnTreadmill;
    a.Training = p.Training;
    a.Farm = FarmOf(p);
    IndexNet index;
    for (const std::string& species : farm.Index)
        index.Set(SpeciesCatalog::Index(species));
    a.Index = index;
    Show(a.Pets, farm.Pets, std::numeric_limits<int>::max(), &PetOf);
    Show(a.Mounts, farm.Mounts, std::numeric_limits<int>::max(), &MountOf);

    a.Mount = MountNet::Of(p);
    a.NitroUntil = p.NitroUntil;
    a.Wisp = WispNet::Of(p);
    a.Mushroom = MushroomNet::Of(_room.Sim.Mushrooms, p);
    a.Space = p.Space();
    if (!p.OnTrain() && a.OnTrain() && !p.HasMove())
        a.TrainSeat = -1;    // whoever gets on is seated by the move there
    if (p.BoostUntil < a.BoostUntil || p.Carrying())
        a.ServerCutBoostSteps();
    a.BoostUntil = p.BoostUntil;
    a.BoostReadyAt = p.BoostReadyAt;
}

}
