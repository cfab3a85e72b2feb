#pragma once

#include <functional>
#include <limits>
#include <map>

#include "base/Allowance.h"
#include "engine/net/NetCall.h"
#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/economy/Shops.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "games/quillnap/logic/room/SimEvent.h"
#include "games/quillnap/session/EggRequests.h"
#include "games/quillnap/session/wire/FarmNet.h"
#include "games/quillnap/session/wire/PlayerNet.h"
#include "platform/logic/Predictions.h"
#include "platform/net/player/PlayerComponent.h"
#include "platform/net/session/WorldList.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

struct EggEvent;
class RequestDesk;

/// A thief of the valley: what all machines know of one player, what that player may ask for, and how they move.
///
/// Everything that bends a step (an egg in hand, a mount, a boost, a blow, a locked farm) is worked out from the values below,
/// on the server and on the owner's device alike. `EggAgentMoves.cpp` holds the moves, `EggAgentBoost.cpp` what the owner shows
/// before the server has answered.
class EggAgent final : public Platform::PlayerComponent
{
public:
    /// What travels when a request came before the player's farm. Whoever hears the answer is told `ActionResult::FarmLoading`.
    static constexpr ActionResult FarmLoading = static_cast<ActionResult>(200);

    // Those of the current world
    static const std::vector<EggAgent*>& All() { return Platform::WorldList<EggAgent>::Here(); }
    /// The player at this device, or none.
    static EggAgent* Local();
    /// None for 0.
    static EggAgent* ById(uint64_t networkObjectId);
    static EggAgent* ByOwner(uint64_t clientId);

    // Written by the server. The order is part of the protocol; moments are on the server's clock
    NetVar<double> SpeedStat{*this, "SpeedStat"};
    NetVar<CarryNet> Carry{*this, "Carry"};
    NetVar<uint8_t> Plot{*this, "Plot", 255};
    NetVar<double> StunnedUntil{*this, "StunnedUntil"};
    NetVar<bool> OnTreadmill{*this, "OnTreadmill"};
    NetVar<KnockNet> Knock{*this, "Knock"};
    NetVar<FarmNet> Farm{*this, "Farm", ReadBy::Owner};
    NetVar<bool> Training{*this, "Training", ReadBy::Owner};
    NetVar<IndexNet> Index{*this, "Index", ReadBy::Owner};
    NetList<PetNet> Pets{*this, "Pets", ReadBy::Owner};
    NetVar<MountNet> Mount{*this, "Mount"};
    NetVar<double> NitroUntil{*this, "NitroUntil"};
    NetVar<WispNet> Wisp{*this, "Wisp", ReadBy::Owner};
    NetVar<MushroomNet> Mushroom{*this, "Mushroom", ReadBy::Owner};
    NetList<PetNet> Mounts{*this, "Mounts", ReadBy::Owner};
    NetVar<EggSpace> Space{*this, "Space"};
    NetVar<double> HoldUntil{*this, "HoldUntil"};
    NetVar<int8_t> TrainSeat{*this, "TrainSeat", -1};
    NetVar<double> BoostUntil{*this, "BoostUntil"};
    NetVar<double> BoostReadyAt{*this, "BoostReadyAt"};
    NetVar<BoostStepsNet> BoostSteps{*this, "BoostSteps"};

    // How the player stands
    /// Where the player is seen.
    Vec3 Feet() const { return _player->Shown().Position(); }
    /// The farm that is theirs, or -1.
    int PlotIndex() const { return Plot < 8 ? Plot.Value() : -1; }
    bool Carrying() const { return Carry->Carrying(); }
    bool Riding() const { return Mount->IsRiding(); }
    float MountFactor() const { return Mount->SpeedFactor(); }
    /// Only the owner's device knows.
    bool ForestOpen() const { return Farm->Forest; }
    /// Where the server last put the player, and where the body is: they differ for a moment behind a portal.
    EggSpace SpaceKind() const { return Space <= EggSpace::Hollow ? Space.Value() : EggSpace::Main; }
    EggSpace SpaceHere() const { return Spaces::Of(Owner().Position()); }
    bool InDimension() const { return SpaceKind() != EggSpace::Main; }
    bool OnTrain() const { return TrainSeat >= 0; }
    /// The server has moved the player, who stands still until everybody knows.
    bool HeldAt(double serverTime) const { return serverTime < HoldUntil || OnTrain(); }

    // Clocks: of the player's own steps, of the picture that this machine shows, of the server
    double MotorNow() const { return IsClient() && IsOwner() ? LocalTime() : ServerTime(); }
    double ViewNow() const { return _motor && _motor->IsSpawned() ? _motor->RenderTime() : MotorNow(); }
    double ServerTimeNow() const { return ServerTime(); }

    // Moves: EggAgentMoves.cpp
    static constexpr float JumpSpeed = 6.5f, GravityValue = -20.0f, MaxFall = 30.0f;
    static constexpr float PushExtra = 12.0f;       ///< Metres a second, on top of the player's own, at which borders push back.
    static constexpr float LockOutExtra = 20.0f;    ///< The same for a farm that locks with the player inside.
    static constexpr float FeetOnGround = 0.3f;     ///< Metres: higher up no treadmill carries.
    /// Metres a second over the ground, in the step of that number and time.
    float GroundSpeedAt(const Vec3& feet, double stepTime, uint32_t seq) const;
    /// The plot whose treadmill runs under these feet, or -1.
    int RunningPadAt(const Vec3& feet) const;
    float JumpVelocityNow() const;
    /// How far north the closed gates let the player go.
    float MaxZ() const { return MaxZIn(SpaceHere()); }
    float MaxZIn(EggSpace space) const { return Spaces::MaxZ(space, SpeedStat, ForestOpen()); }
    /// What blows, belts, gates and locked farms add to a step, in metres.
    Vec3 Displacement(const Vec3& position, double stepTime, float dt, float speed) const;
    Vec3 LockPush(const Vec3& position, double stepTime, float step, float outCap) const;
    Vec3 RideDisplacement(const Vec3& position, double stepTime) const;

    // Boost: ten seconds at double speed. What the owner's device shows may be ahead of the server: EggAgentBoost.cpp
    /// The player presses. False when nothing was sent, since an answer is still due.
    bool RequestBoost();
    bool BoostPending() const { return _boostGuess.Count() > 0; }
    double BoostUntilNow() const;
    double BoostReadyAtNow() const;
    bool BoostingAt(double serverTime) const;
    double BoostLeft(double serverTime) const;
    double BoostRestLeft(double serverTime) const;
    bool BoostedStep(uint32_t seq, double stepTime) const;

    // What the player asks for. Each costs the server one of the player's tokens; the answer comes as `ResultReceived`
    /// For everything that stands around; see there what `arg` is.
    void Interact(EggInteract kind, int arg = 0);

private:
    /// Costs a token; then the room answers.
    template <EggRequest Request, typename... Numbers>
    void Ask(Numbers... with)
    {
        PassOn(Request, {static_cast<int>(with)...});
    }
    void PassOn(EggRequest request, const RequestNumbers& with);
    void OnInteract(EggInteract kind, int arg, uint32_t seq);

    ServerCall<EggInteract, int, uint32_t> InteractRpc{*this, "InteractRpc", &EggAgent::OnInteract};

public:
    ServerCall<> TrapRpc{*this, "TrapRpc", &EggAgent::Ask<EggRequest::Trap>};
    ServerCall<BuyItem> BuyRpc{*this, "BuyRpc", &EggAgent::Ask<EggRequest::Buy, BuyItem>};
    ServerCall<> EquipBestRpc{*this, "EquipBestRpc", &EggAgent::Ask<EggRequest::EquipBest>};
    ServerCall<int, bool> EquipRpc{*this, "EquipRpc", &EggAgent::Ask<EggRequest::Equip, int, bool>};
    ServerCall<int> SellRpc{*this, "SellRpc", &EggAgent::Ask<EggRequest::Sell, int>};
    ServerCall<int> FuseRpc{*this, "FuseRpc", &EggAgent::Ask<EggRequest::Fuse, int>};
    ServerCall<> RebirthRpc{*this, "RebirthRpc", &EggAgent::Ask<EggRequest::Rebirth>};
    ServerCall<> FeedFrogRpc{*this, "FeedFrogRpc", &EggAgent::Ask<EggRequest::FeedFrog>};
    ServerCall<> OpenChestRpc{*this, "OpenChestRpc", &EggAgent::Ask<EggRequest::OpenChest>};
    /// With the target that was aimed at, from SlingTargets, or a negative number.
    ServerCall<int> FireRpc{*this, "FireRpc", &EggAgent::Ask<EggRequest::Fire, int>};
    /// Three pets.
    ServerCall<int, int, int> OfferRpc{*this, "OfferRpc", &EggAgent::Ask<EggRequest::Offer, int, int, int>};
    ServerCall<BossItem> BossShopRpc{*this, "BossShopRpc", &EggAgent::Ask<EggRequest::BossShop, BossItem>};
    ServerCall<uint8_t> UseLuminousRpc{*this, "UseLuminousRpc", &EggAgent::Ask<EggRequest::UseLuminous, uint8_t>};
    ServerCall<> UseCharmRpc{*this, "UseCharmRpc", &EggAgent::Ask<EggRequest::UseCharm>};
    ServerCall<> FuseShrineRpc{*this, "FuseShrineRpc", &EggAgent::Ask<EggRequest::FuseShrine>};
    /// Eggs in three incubators.
    ServerCall<uint8_t, uint8_t, uint8_t> LabOfferRpc{*this, "LabOfferRpc", &EggAgent::Ask<EggRequest::LabOffer, uint8_t, uint8_t, uint8_t>};
    ServerCall<ExperimentItem> ExperimentShopRpc{*this, "ExperimentShopRpc", &EggAgent::Ask<EggRequest::ExperimentShop, ExperimentItem>};
    ServerCall<BoosterKind> UseBoosterRpc{*this, "UseBoosterRpc", &EggAgent::Ask<EggRequest::UseBooster, BoosterKind>};
    ServerCall<> OpenVaultRpc{*this, "OpenVaultRpc", &EggAgent::Ask<EggRequest::OpenVault>};
    /// With the butterfly that was aimed at, or a negative number.
    ServerCall<int> CatchRpc{*this, "CatchRpc", &EggAgent::Ask<EggRequest::Catch, int>};
    ServerCall<> ShrineTradeRpc{*this, "ShrineTradeRpc", &EggAgent::Ask<EggRequest::ShrineTrade>};
    ServerCall<int> UseEssenceRpc{*this, "UseEssenceRpc", &EggAgent::Ask<EggRequest::UseEssence, int>};
    ServerCall<int> UseStarRpc{*this, "UseStarRpc", &EggAgent::Ask<EggRequest::UseStar, int>};
    /// Up or down; pet 0 is the first mount.
    ServerCall<bool, int> MountRpc{*this, "MountRpc", &EggAgent::Ask<EggRequest::Mount, bool, int>};
    ServerCall<> StartRaceRpc{*this, "StartRaceRpc", &EggAgent::Ask<EggRequest::StartRace>};
    ServerCall<> JoinRaceRpc{*this, "JoinRaceRpc", &EggAgent::Ask<EggRequest::JoinRace>};
    ServerCall<> PlayLuteRpc{*this, "PlayLuteRpc", &EggAgent::Ask<EggRequest::PlayLute>};
    ServerCall<> BuyTicketRpc{*this, "BuyTicketRpc", &EggAgent::Ask<EggRequest::BuyTicket>};
    /// On, or off again.
    ServerCall<bool> BoardRpc{*this, "BoardRpc", &EggAgent::Ask<EggRequest::Board, bool>};
    ServerCall<> PumpkinBuyRpc{*this, "PumpkinBuyRpc", &EggAgent::Ask<EggRequest::PumpkinBuy>};

    // What comes back, on the owner's device
    Event<EggRequest, ActionResult> ResultReceived;
    Event<EggMessage, int> MessageReceived;
    EggRequest LastRequest{};
    ActionResult LastResult{};
    int ResultCount = 0;
    int Earned = 0;    ///< Coins in this visit.

    // For the room's server
    void ServerResult(EggRequest request, ActionResult result);
    void ServerMessage(EggMessage message, int value = 0);
    /// The way the stick pushes, x and z of the ground.
    Vec2 ServerMoveInput() const;
    /// World time of the last request, step or jump.
    double LastActiveAt() const { return _activeAt; }
    /// The room has granted a boost that was pressed before that step.
    void ServerBoostSteps(uint32_t fromSeq);
    void ServerCutBoostSteps();
    /// True when a snatch has to wait for the steps that were played before it.
    bool ServerDeferSnatch(int arg, uint32_t seq);

    void Spawned() override;
    void OwnerChanged(uint64_t before, uint64_t now) override;
    void Despawned() override;
    void Destroyed() override;
    void Update() override;

private:
    friend class ThiefMotorRules;

    ServerCall<double, uint32_t> BoostRpc{*this, "BoostRpc", &EggAgent::OnBoost};
    ClientCall<EggRequest, ActionResult> ResultRpc{*this, "ResultRpc", &EggAgent::OnResult};
    ClientCall<EggMessage, int> MessageRpc{*this, "MessageRpc", &EggAgent::OnMessage};

    /// None where no room runs.
    RequestDesk* Desk() const;
    bool Spend();
    void OnBoost(double pressedAt, uint32_t fromSeq);
    void OnResult(EggRequest request, ActionResult result);
    void OnMessage(EggMessage message, int value);
    void OnServerStepped(const Platform::InputCmd& cmd);
    void ServerSnatchNow();
    void ListenToServer();
    void Replay();

    // What the owner guesses
    static constexpr int BoostKey = 0;               ///< One boost waits at a time.
    static constexpr double BoostBusyPause = 0.6;    ///< Seconds without another press after the server was too busy.
    struct BoostGuess
    {
        double At;        ///< Pressed.
        uint32_t From;    ///< The first step that runs boosted.
    };
    struct SnatchCut
    {
        uint32_t Seq;    ///< From this step on the boost is over, since an egg was snatched. 0: the boost goes on.
        double At;
    };
    bool MayGuessBoost(double t) const;
    void GuessSnatch(int victimClient);
    bool SeenInLagWindow(int victimClient, double t) const;
    float AnswerWait(bool snatch) const;
    /// The earliest one expected; a Seq of 0 for none.
    SnatchCut OwnCut() const;
    bool BoostedStep(uint32_t seq, double stepTime, uint32_t cut) const;
    void SettleBoost(ActionResult result);
    void SettleSnatch(ActionResult result);
    void BoostStepsChanged(const BoostStepsNet& before, const BoostStepsNet& now);
    void BoostUntilChanged(double before, double now);
    void DropOldGuesses();
    void ForgetGuesses();
    void OnRoomEvent(const EggEvent& e);

    std::vector<Subscription> _listening;

    // Server
    Allowance _requests{10.0, 8.0};
    double _boostBusyToldAt = -10.0;    ///< By the process's clock.
    double _activeAt = -100.0;
    Vec2 _serverMove{0.0f};
    double _steppedAt = -100.0;
    struct WaitingSnatch
    {
        int Arg;
        uint32_t Seq;
        double At;
    };
    std::optional<WaitingSnatch> _waitingSnatch;

    // Owner
    Platform::Logic::Predictions<BoostGuess> _boostGuess;
    Platform::Logic::Predictions<SnatchCut> _snatchCuts;
    int _snatchKey = 0;
    double _boostBusyAt = -10.0;
    std::map<uint64_t, double> _immuneUntil;    ///< Agents that nobody can snatch from, by their object.
    double _robbedUntil = 0.0;                  ///< Whoever was robbed can't snatch back at once.
};

}
