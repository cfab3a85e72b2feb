#pragma once

#include <vector>

#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/economy/SpeedCurve.h"
#include "games/quillnap/logic/map/Gates.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"

namespace Zuvo::Games::Quillnap
{

/// The room as the bot's own client sees it in this frame, and nothing else: what the runner and its players replicate. Moments are on
/// the server's clock.
class EggBotView
{
public:
    explicit EggBotView(const EggRunner& room) : Room(room) {}

    void Look(const EggAgent& me);

    const EggRunner& Room;
    const EggAgent* Me = nullptr;               ///< Within a frame only.
    double Now = 0.0;
    Vec3 Position = Zero;
    EggSpace Space = EggSpace::Main;
    int Plot = -1;
    double SpeedStat = 0.0;
    FarmNet Farm;                               ///< What the bot owns.
    std::vector<const EggAgent*> Others;        ///< Everybody else who is here.

    // The bot itself
    uint64_t MyId() const { return Me->ObjectId(); }
    bool FarmReady() const { return Plot >= 0 && Plot < Room.Plots.Count() && !Room.Plots[Plot].Free() && Room.Plots[Plot].Loaded != PlotNet::Loading; }
    bool AtHome() const { return Plot >= 0 && ValleyLayout::PlotAt(Position) == Plot; }
    const PlotSpec& Home() const { return ValleyLayout::Plot(Plot); }
    const CarryNet& Carry() const { return Me->Carry; }
    bool Carrying() const { return Carry().Carrying(); }
    bool Stunned() const { return Now < Me->StunnedUntil; }
    bool OnTrain() const { return Me->OnTrain(); }
    /// Doesn't move, whatever it wants.
    bool Held() const { return Me->HeldAt(Now); }
    bool Riding() const { return Me->Riding(); }
    bool Boosting() const { return Me->BoostingAt(Now); }
    bool Racing() const { return Room.Race->InIt(MyId()); }

    // Where it may go
    int OpenBiome() const { return Gates::OpenTo(SpeedStat, Farm.Forest); }
    bool BiomeOpen(int biome) const
    {
        return DimensionLayout::IsDimensionBiome(biome) ? DimensionGates::IsOpen(biome, SpeedStat) : Gates::IsOpen(biome, SpeedStat, Farm.Forest);
    }
    /// Before the first closed gate, and not right at it.
    bool InReach(const Vec3& p) const { return p.z <= Spaces::MaxZ(Spaces::Of(p), SpeedStat, Farm.Forest) - 1.5f; }

    // The room
    /// Null for a guardian that isn't known.
    const GuardianNet* Guardian(int biome) const { return biome >= 0 && biome < Room.Guardians.Count() ? &Room.Guardians[biome] : nullptr; }
    /// An incubator of the bot's own.
    const IncubatorNet& Incubator(int slot) const { return Room.Incubators[Plot * PlotSpec::IncubatorSpots + slot]; }
    int IncubatorCount() const
    {
        return (Plot + 1) * PlotSpec::IncubatorSpots <= Room.Incubators.Count() ? std::min<int>(Farm.Incubators, PlotSpec::IncubatorSpots) : 0;
    }
    bool PeopleHere() const { return Room.PeopleHere > 0; }
    /// Some other player, whose hands are free, is clearly nearer to a spot than the bot, whose way there is `trip` metres long.
    bool SomeoneNearer(const Vec3& spot, float trip) const;
    const EggAgent* PlayerOf(uint64_t client) const;
    bool IsAble(const EggAgent& other) const { return !other.Carrying() && Now >= other.StunnedUntil; }
};

}
