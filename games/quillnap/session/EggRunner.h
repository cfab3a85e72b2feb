#pragma once

#include "engine/net/NetCall.h"
#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/quillnap/logic/economy/HillForms.h"
#include "games/quillnap/logic/events/PhantomExpress.h"
#include "games/quillnap/session/wire/EggEvent.h"
#include "games/quillnap/session/wire/RaceNet.h"
#include "games/quillnap/session/wire/RaidNet.h"
#include "games/quillnap/session/wire/RiftNet.h"
#include "games/quillnap/session/wire/SeasonNet.h"
#include "games/quillnap/session/wire/TrainNet.h"
#include "games/quillnap/session/wire/ValleyNet.h"
#include "platform/net/GameRunner.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

class EggAgent;
class EggRoom;
class EggWorld;

/// One room of the egg game, as everybody in it sees it: HUD, views, sounds, controls and bots read it here.
///
/// The server runs the room in an `EggRoom` and writes what changes into the values below. They are mostly moments on the
/// server's clock; the questions further down compare them with that clock, so countdowns run on without a message.
class EggRunner final : public Platform::GameRunner
{
public:
    static constexpr std::string_view Scene = "Quillnap";
    static constexpr std::string_view PlayerTemplate = "Zuvo/Prefabs/Thief";

    /// The session of the current world, or none.
    static EggRunner* Instance() { return dynamic_cast<EggRunner*>(Active()); }

    // Written by the server. The order is part of the protocol
    NetVar<double> RoomStart{*this, "RoomStart", -1.0};    ///< Negative before the room has begun.
    NetVar<int> RareNest{*this, "RareNest", -1};
    NetVar<uint8_t> PeopleHere{*this, "PeopleHere"};
    NetVar<double> BloomUntil{*this, "BloomUntil"};      ///< This and the like: 0 while there is none.
    NetVar<uint64_t> FrogTarget{*this, "FrogTarget"};
    NetVar<RiftNet> Rift{*this, "Rift"};
    NetVar<uint8_t> HillForm{*this, "HillForm"};
    NetVar<double> UtcOffset{*this, "UtcOffset"};          ///< From the server's clock to UTC.
    NetList<NestNet> Nests{*this, "Nests"};                ///< By global nest index.
    NetList<GuardianNet> Guardians{*this, "Guardians"};    ///< By biome.
    NetList<PlotNet> Plots{*this, "Plots"};
    NetList<IncubatorNet> Incubators{*this, "Incubators"};    ///< By plot × 8 + incubator.
    NetList<PenPetNet> PenPets{*this, "PenPets"};        ///< By `PenIndex`.
    NetList<TrapNet> Traps{*this, "Traps"};
    NetList<CrystalNet> Crystals{*this, "Crystals"};
    NetVar<RaidNet> Raid{*this, "Raid"};
    NetList<DroneNet> Drones{*this, "Drones"};
    NetVar<bool> Experiment001InStock{*this, "Experiment001InStock", true};
    NetVar<uint8_t> NextRiftBoss{*this, "NextRiftBoss"};
    NetVar<double> ButterfliesFrom{*this, "ButterfliesFrom"};
    NetVar<double> ButterfliesUntil{*this, "ButterfliesUntil"};
    NetList<ButterflyNet> Butterflies{*this, "Butterflies"};
    NetList<StarNet> Stars{*this, "Stars"};
    NetVar<RaceNet> Race{*this, "Race"};
    NetList<MonsterNet> Monsters{*this, "Monsters"};
    NetList<PumpkinNet> Pumpkins{*this, "Pumpkins"};
    NetVar<double> PumpkinsUntil{*this, "PumpkinsUntil"};
    NetVar<bool> BloodMoonUp{*this, "BloodMoonUp"};
    NetVar<int> NextBloodMoon{*this, "NextBloodMoon", -1};    ///< A day of the room.
    NetVar<TrainNet> Train{*this, "Train"};

    // What happens, on clients
    /// Each thing once, in order.
    Event<const EggEvent&> ClientEvent;
    int ClientEventCount = 0;
    /// Shots once more, just before: whoever has shown theirs ahead of the room finds it again here.
    Event<const EggEvent&> ShotJudged;

    // Clocks, in seconds
    double ServerNow() const { return ServerTime(); }
    /// Since the room's first step; 0 before it.
    double Elapsed() const { return HasBegun() ? std::max(0.0, ServerNow() - RoomStart) : 0.0; }
    /// Banners and the shop's stock go by it.
    double ServerUtc() const;
    bool HasBegun() const { return RoomStart >= 0.0; }

    // What is on, what comes next, and in how many seconds
    double BloomSecondsLeft() const { return SecondsTo(BloomUntil); }
    bool BloomOn() const { return BloomSecondsLeft() > 0.0; }
    double SecondsToNextBloom() const;
    double SecondsToNextRift() const;
    RiftBoss NextBoss() const { return NextRiftBoss == 1 ? RiftBoss::Mech : RiftBoss::Overlord; }
    int BannerNow() const;
    double BannerSecondsLeft() const;
    double SecondsToNextRaid() const;
    int LabBannerNow() const;
    double LabBannerSecondsLeft() const;
    double Experiment001RestockIn() const;
    bool ButterfliesOn() const { return ButterfliesSecondsLeft() > 0.0; }
    double ButterfliesSecondsLeft() const { return SecondsTo(ButterfliesUntil); }
    double SecondsToNextButterflies() const;
    bool PumpkinsOn() const { return PumpkinsSecondsLeft() > 0.0; }
    double PumpkinsSecondsLeft() const { return SecondsTo(PumpkinsUntil); }
    bool BloodMoonOn() const { return BloodMoonUp; }
    double BloodMoonSecondsLeft() const;
    double SecondsToBloodMoon() const;

    // The train, by its timetable
    TrainStage TrainStageNow() const { return Train->StageAt(ServerNow()); }
    double TrainElapsed() const { return HasBegun() ? std::max(0.0, Train->Elapsed(ServerNow())) : 0.0; }
    double TrainShift() const { return HasBegun() ? Train->Origin - RoomStart : 0.0; }
    /// Where players can get in, or -1.
    int TrainBoardingStation() const;
    /// What somebody who boards now won't see; the times are seconds from now, infinite for nothing.
    struct Missed
    {
        ExpressMiss What = ExpressMiss::None;
        double BackIn = 0.0;
        double FirstIn = std::numeric_limits<double>::infinity();
    };
    Missed TrainMisses() const;

    /// Drones that still fly.
    int DronesLeft() const;

    // Players and places. Beyond the end of a list lies nothing: the zero vector
    EggAgent* FrogLooksAt() const;
    Logic::HillForm Hill() const;
    bool Racing(const EggAgent* a) const;
    Vec3 ButterflyAt(int i, double serverTime) const;
    Vec3 MonsterAt(int i, double serverTime) const;
    static Vec3 PortalOf(EggSpace space);
    /// Where to aim for a target of `SlingTargets`; none for what isn't there.
    std::optional<Vec3> SlingTargetPoint(int target, double serverTime) const;

    static constexpr int PenSlots = 16, PenSlotsPerPlot = 17;
    /// A plot's place in `PenPets`: sixteen for each plot, then one more for each. -1 for none.
    static int PenIndex(int plot, int i);

    /// The room itself, on its server; none on clients.
    EggRoom* Room() const { return _room.get(); }
    EggWorld* World() const { return _world.Get(); }

    /// From the server to everybody, or to one player.
    void SendEvent(const EggEvent& e);
    void SendEvent(const EggEvent& e, uint64_t clientId);

    EggRunner();
    ~EggRunner() override;

    // GameRunner
    std::string GameId() const override;
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    Platform::GameRoom* ServerRoom() const override;
    Platform::Logic::CheatFlags SupportedCheats() const override;
    bool ClientWorldReady() const override;

    void Created() override;
    void Spawned() override;
    void Update() override;

private:
    friend class EggRoom;

    ClientCall<EggEventKind, uint64_t, uint64_t, int, int, int> EventRpc{*this, "EventRpc", &EggRunner::OnEvent};

    void OnEvent(EggEventKind kind, uint64_t a, uint64_t b, int c, int d, int extra);
    double SecondsTo(double moment) const { return std::max(0.0, moment - ServerNow()); }
    /// The rift's boss stands in everybody's way while it is up.
    void PlaceBoss(double time);

    std::unique_ptr<EggRoom> _room;
    Ref<EggWorld> _world;
    bool _clientBuilt = false;
};

}
