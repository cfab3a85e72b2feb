#pragma once

#include <map>

#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/Sight.h"
#include "games/quillnap/logic/room/RoomState.h"
#include "games/quillnap/logic/room/features/BloomFeature.h"
#include "games/quillnap/logic/room/features/BoostFeature.h"
#include "games/quillnap/logic/room/features/BossPayFeature.h"
#include "games/quillnap/logic/room/features/ButterflyFeature.h"
#include "games/quillnap/logic/room/features/CandyFeature.h"
#include "games/quillnap/logic/room/features/FarmFeature.h"
#include "games/quillnap/logic/room/features/ForestFeature.h"
#include "games/quillnap/logic/room/features/FrogFeature.h"
#include "games/quillnap/logic/room/features/GuardFeature.h"
#include "games/quillnap/logic/room/features/HandFeature.h"
#include "games/quillnap/logic/room/features/HatchFeature.h"
#include "games/quillnap/logic/room/features/HeadFeature.h"
#include "games/quillnap/logic/room/features/HillFeature.h"
#include "games/quillnap/logic/room/features/IncubatorFeature.h"
#include "games/quillnap/logic/room/features/LabFeature.h"
#include "games/quillnap/logic/room/features/MechFeature.h"
#include "games/quillnap/logic/room/features/MemoryFeature.h"
#include "games/quillnap/logic/room/features/MoonFeature.h"
#include "games/quillnap/logic/room/features/MushroomFeature.h"
#include "games/quillnap/logic/room/features/NestFeature.h"
#include "games/quillnap/logic/room/features/PortalFeature.h"
#include "games/quillnap/logic/room/features/PumpkinFeature.h"
#include "games/quillnap/logic/room/features/RaceFeature.h"
#include "games/quillnap/logic/room/features/RaidFeature.h"
#include "games/quillnap/logic/room/features/RideFeature.h"
#include "games/quillnap/logic/room/features/RiftFeature.h"
#include "games/quillnap/logic/room/features/RiftMarketFeature.h"
#include "games/quillnap/logic/room/features/SlingFeature.h"
#include "games/quillnap/logic/room/features/StarFeature.h"
#include "games/quillnap/logic/room/features/TrainFeature.h"
#include "games/quillnap/logic/room/features/VaultFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// One room of the egg game: eight farms, the valley, the dimension, and every rule of both. The room server adds players,
/// writes where they stand, steps the room ten times a second, passes their requests to the features, and reads `Events`. No
/// clock, no I/O: the same seed and the same calls give the same room, bit for bit.
///
/// An action answers the first of its conditions that fails, in the order of its source, and then has changed nothing.
class EggSim : public RoomState
{
public:
    explicit EggSim(uint64_t seed, const ValleyLayout& layout = ValleyLayout::Current());
    EggSim(const EggSim&) = delete;    // plots point at players
    EggSim& operator=(const EggSim&) = delete;

    const uint64_t Seed;
    const ValleyLayout& Layout;
    const DimensionLayout& Dimension;
    const PropSight Sight;

    /// On by dt seconds, to the server's time. The first step starts the room's clock and may have a dt of 0. After a pause the
    /// room catches up: each event that was due meanwhile takes place, and ends if its time has passed.
    void Step(double now, float dt, double utcNow);

    // Players come, get their farms, leave
    /// The player with this id if already here. Plot -1 takes the first free one; null when there is none or it is taken.
    /// Without a farm the player waits on a fresh one until `AttachFarm`.
    SimPlayer* AddPlayer(const std::string& userId, int plot, std::optional<FarmState> farm, bool isBot, bool isPerson,
                         double utcNow);
    void AttachFarm(SimPlayer& p, FarmState farm);
    void BeginReload(SimPlayer& p) { p.Loading = true; }
    bool RemovePlayer(std::string_view userId);
    SimPlayer* Find(std::string_view userId);
    const SimPlayer* Find(std::string_view userId) const { return const_cast<EggSim*>(this)->Find(userId); }
    /// Whether eggs may change hands between this player's farm and others: both sides of a theft must be saved.
    static bool Tradable(const SimPlayer* p) { return p && !p->Unsaved && !p->Away; }
    /// Brought to the current version and mended where a save and its upgrades disagree.
    static FarmState Normalized(FarmState farm);
    int KeptWaitsCount() const { return static_cast<int>(_keptWaits.size()); }
    /// A move that the room orders: the client holds still until it knows.
    void MoveBody(SimPlayer& p, const Vec3& to, float yaw, double hold);
    /// The highest biome of the valley that anybody has opened. Bots count only while there are no people: what the valley lays out
    /// lies where some person can go.
    int BestOpen() const;
    /// Whether a bot has to leave something to people.
    bool GivesWay(const SimPlayer& p) const { return p.IsBot && PeopleHere > 0; }

    /// See `RoomFeature::Stream`.
    SimRandom Stream(uint64_t number) const;

    // Eggs: out of the nests, into somebody's incubators, and hatched
    HillFeature Hill{*this};
    NestFeature Nesting{*this};
    HandFeature Hands{*this};
    GuardFeature Guards{*this};
    IncubatorFeature Incubators{*this};
    HatchFeature Hatching{*this};
    FrogFeature Frog{*this};

    // The farm, and how its owner gets about
    FarmFeature Farming{*this};
    RideFeature Riding{*this};
    BoostFeature Boosts{*this};
    RaceFeature Race{*this};

    // Fights, and what they pay for
    RiftFeature Rift{*this};
    MechFeature Mech{*this};
    BossPayFeature BossPay{*this};
    RaidFeature Raid{*this};
    SlingFeature Slingshot{*this};
    VaultFeature Vault{*this};
    RiftMarketFeature RiftMarket{*this};
    LabFeature Lab{*this};

    // What the valley has in store
    BloomFeature Bloom{*this};
    ButterflyFeature Butterflies{*this};
    StarFeature Stars{*this};
    ForestFeature Forest{*this};
    MushroomFeature Mushrooms{*this};

    // Beyond the portal
    PortalFeature Portals{*this};
    MoonFeature Moon{*this};
    TrainFeature Train{*this};
    HeadFeature Heads{*this};
    PumpkinFeature Pumpkins{*this};
    CandyFeature Candy{*this};
    MemoryFeature Memories{*this};

private:
    static constexpr double PortalSnatchGrace = 1.5;    ///< out of a portal, until the player can see who waits there

    void StartClock(double now);
    void StepPlayer(SimPlayer& p, double seconds);
    void StepTraining(SimPlayer& p, double seconds);
    void RunDown(SimPlayer& p, double seconds);
    void PassGates(SimPlayer& p);

    void CancelCarriesFrom(const SimPlayer& owner);
    void KeepWaits(const SimPlayer& p);
    void GiveBackWaits(SimPlayer& p);
    void CountPeople();

    std::map<std::string, KeptWaits, std::less<>> _keptWaits;
};

}
