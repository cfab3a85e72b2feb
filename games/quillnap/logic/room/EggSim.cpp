#include "games/quillnap/logic/room/EggSim.h"

#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/logic/events/RiftRules.h"

namespace Zuvo::Games::Quillnap::Logic
{

bool ClockState::Night() const { return EggClock::IsNight(Elapsed()); }

EggSim::EggSim(uint64_t seed, const ValleyLayout& layout)
    : Seed(seed), Layout(layout), Dimension(DimensionLayout::For(layout.Id)), Sight(layout), _dimensionSight(Dimension)
{
    Nests.reserve(Layout.Nests.size() + Dimension.Nests.size());
    for (const auto* nests : {&Layout.Nests, &Dimension.Nests})
        for (const Nest& nest : *nests)
            LayEgg(Nests.emplace_back(NestState{nest}), false);

    SimRandom valley = Stream(4), dimension = Stream(22);
    Guardians.reserve(ValleyLayout::BiomeCount + DimensionLayout::BiomeCount);
    for (int biome = 0; biome < ValleyLayout::BiomeCount; ++biome)
        Guardians.emplace_back(Layout, biome, valley);
    for (int biome = DimensionLayout::FirstBiome; biome <= DimensionLayout::LastBiome; ++biome)
        Guardians.emplace_back(Dimension, biome, dimension);

    for (int i = 0; i < static_cast<int>(Plots.size()); ++i)
        Plots[i] = {.Index = i, .Spec = &ValleyLayout::Plot(i)};
    for (int i = 0; i < static_cast<int>(Heads.size()); ++i)
        Heads[i].Index = i;

    // What fills up while the room runs has its room now: steps don't allocate.
    Events.reserve(128);
    Traps.reserve(Plots.size() * Economy::MaxTrapsOut);
    _barrage.reserve(Plots.size());
    _peopleOpen.reserve(Plots.size());
    _othersOpen.reserve(Plots.size());
    _dimBodies.reserve(Plots.size());
    _crossings.reserve(RaceRules::MaxRacers);
    _targets.reserve(44);
    _hits.reserve(44);
}

/// SplitMix64 over the seed and the stream's number.
uint64_t EggSim::Mix(uint64_t seed, uint64_t stream)
{
    uint64_t z = seed + stream * 0x9E3779B97F4A7C15u;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9u;
    z = (z ^ z >> 27) * 0x94D049BB133111EBu;
    return z ^ z >> 31;
}

void EggSim::Emit(SimEventKind kind, SimEvent event)
{
    event.Kind = kind;
    Events.push_back(std::move(event));
}

void EggSim::StartClock(double now)
{
    Started = true;
    RoomStart = now;
    NextRareAt = now + RareFirstSeconds;
    NextBloomAt = now + GreatBloom::StartOf(0);
    NextRiftAt = now + RiftSchedule::WarningAt(0);
    NextRaidAt = now + RaidSchedule::WarningAt(0);
    NextButterfliesAt = now + ButterflyBloom::StartOf(0);
    NextStarsAt = now + ShootingStars::NightStart(0);
    NextPumpkinsAt = now + PumpkinCollection::StartOf(0);
}

void EggSim::Step(double now, float dt, double utcNow)
{
    if (!Started)
        StartClock(now);
    Now = now;
    UtcNow = utcNow;
    const float passed = std::max(dt, 0.0f);

    StepHill();
    for (SimPlayer& p : Players)
        p.Trail.Remember(p.Position, Now);
    for (SimPlayer& p : Players)
        StepPlayer(p, passed);
    FlyHomeOverdue();
    RefillNests();
    StepRift();
    for (; Now >= NextRareAt; NextRareAt += RareEverySeconds)
        PlaceRareEgg();
    StepBloom();
    StepRaid(passed);
    PickUpCrystals();
    PickUpLostParts();
    StepButterflies();
    StepStars();
    PickUpStars();
    PickUpLute();
    StepWisps();
    StepMushrooms();
    StepRace();
    UnseatInArena();
    StepDimension(passed);
    if (passed > 0.0f)
        for (GuardianBrain& guardian : Guardians)
            guardian.Step(*this, Now, passed);
    std::erase_if(Traps, [&](const Trap& trap) { return trap.Until <= Now; });
}

void EggSim::StepHill()
{
    const int night = HillForms::NightAt(Elapsed());
    if (night == HillNight)
        return;
    HillNight = night;
    HillFormForced = false;
    HillForm = HillForms::InForce(Seed, Elapsed());
    ++Totals.HillNights;
    Emit(SimEventKind::HillForm, {.Biome = ValleyLayout::HillBiome, .Level = HillNight, .Item = static_cast<int>(HillForm)});
}

void EggSim::DebugHillForm(Logic::HillForm form)
{
    HillForm = form;
    HillFormForced = true;
    Emit(SimEventKind::HillForm, {.Biome = ValleyLayout::HillBiome, .Level = HillNight, .Item = static_cast<int>(HillForm)});
}

}
