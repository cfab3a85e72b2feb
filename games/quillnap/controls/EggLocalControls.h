#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "base/Pace.h"
#include "games/quillnap/controls/EggHold.h"
#include "games/quillnap/controls/EggSling.h"
#include "games/quillnap/controls/EggTargets.h"
#include "platform/ui/session/LocalPlayer.h"

namespace Zuvo::Games::Quillnap
{

/// The hands of the player at this device: moves them, finds what they could do where they stand, and asks the room for it.
///
/// HUD and panels read here what is in focus and what may be pressed, and ask through the operations that begin with `Try`. These
/// say false when nothing was sent: too soon, too far away, or in vain anyway. The room checks everything again.
class EggLocalControls final : public Platform::LocalControls
{
public:
    /// Those of this device's player, or none.
    static EggLocalControls* Active() { return _active.Get(); }
    EggAgent* Agent() const { return _me.Get(); }

    /// A request that would surely fail was not sent. Say it as if the room had answered.
    Event<EggRequest, ActionResult> Refused;
    /// Something around the player was asked for, and with what.
    Event<EggInteract, int> Asked;

    // What is around
    bool HasFocus() const { return _focus.has_value(); }
    /// What the one button would do now. Only with `HasFocus`.
    const EggTarget& Focus() const { return *_focus; }
    /// What can be tapped, near or far.
    const std::vector<EggTarget>& TapTargets();

    // What takes a moment
    bool Holding() const { return _hold.Holding(); }
    EggInteract HoldKind() const { return _hold.Kind(); }
    /// 0 to 1.
    float HoldProgress() const { return _hold.Progress(); }
    void CancelHold() { _hold.Cancel(); }
    bool OpeningVault() const { return _hold.Holding(EggInteract::Vault); }
    bool Catching() const { return _hold.Holding(EggInteract::Catch); }

    // Around the player
    /// Does what is in focus, if anything.
    bool TryInteract();
    bool TryLock();
    bool TryFeedFrog();
    bool TryOpenVault();
    bool TryShrineTrade();
    /// On the train, or off it.
    bool TryBoard(bool on);
    /// Calls a race, or joins the one that is called.
    bool TryRace();

    // Slingshot
    /// Picks the target by itself unless one of `SlingTargets` is given.
    bool TryFire(int target = -1) { return _sling.TryFire(target); }
    /// The button on the screen is held down: shoots again and again.
    void HoldFire(bool held) { _holdFire = held; }
    bool SlingShown() const { return _sling.Shown(); }
    bool CanFire() const { return _sling.CanFire(); }
    int AimingAt() const { return _sling.AimingAt(); }

    // On the way
    bool TryTrap();
    bool TryBoost();
    bool TryPlayLute();
    /// 0: the mount that was chosen last.
    bool TryMount(int petId = 0);
    bool TryDismount();
    bool TryToggleMount();

    // At stalls
    bool TryOffer(int petA, int petB, int petC);
    bool TryLabOffer(int slotA, int slotB, int slotC);
    bool TryBossBuy(BossItem item);
    bool TryExperimentBuy(ExperimentItem item);
    bool TryBuyTicket();
    bool TryPumpkinBuy();

    // What the farm holds
    bool TryOpenChest();
    bool TryUseLuminous(int slot);
    bool TryUseCharm();
    bool TryUseBooster(BoosterKind kind);
    bool TryUseEssence(int petId);
    bool TryUseStar(int petId);

    // Where the player is
    bool AtLab() const { return At(StallKind::Laboratory); }
    bool AtFarmShop() const { return At(StallKind::TrailShop) || At(StallKind::TrapStall); }
    bool AtPetStand() const { return At(StallKind::SellStand) || At(StallKind::FuseMachine); }
    bool AtIndexBoard() const { return At(StallKind::IndexBoard); }
    bool AtAltar() const { return At(StallKind::RiftAltar); }
    bool AtBossShop() const { return At(StallKind::BossShop); }
    bool AtExperimentShop() const { return At(StallKind::ExperimentShop); }
    bool AtRaceGate() const { return At(StallKind::RaceGate); }
    bool AtTicketBooth() const { return At(StallKind::TicketBooth); }
    bool AtGiantPumpkin() const { return At(StallKind::GiantPumpkin); }
    bool AtFrog() const;
    bool AtShrine() const;
    bool AtEnchantShrine() const;
    bool AtVault() const;
    EggSpace SpaceHere() const { return _me ? _me->SpaceHere() : EggSpace::Main; }
    bool InDimension() const { return SpaceHere() != EggSpace::Main; }
    /// The station whose train door is near enough, or -1.
    int StationHere() const;
    bool TrainBoardsHere() const;

    // What the player can do there
    bool HasBothDivines() const { return _me && EggTargets::HasBothDivines(*_me); }
    bool CanFeedFrog() const { return AtFrog() && _me->Farm->CanFeedFrog(); }
    bool CanFuseShrine() const { return AtShrine() && HasBothDivines(); }
    bool CanOpenVault() const { return AtVault() && _me->Farm->CanOpenVault(); }
    bool CanBuyTicket() const { return AtTicketBooth() && _me->Farm->CanBuyTicket(); }
    bool CanBuyPumpkinEgg() const { return AtGiantPumpkin() && _me->Farm->CanBuyPumpkinEgg(); }
    bool LuteReady() const;

    // How the player fares
    bool OnTrain() const { return _me && _me->OnTrain(); }
    bool HeldNow() const;
    bool Boosting() const;
    bool Racing() const;
    /// The ring to ride through next.
    struct Ring
    {
        int Index;
        Vec3 Place;
    };
    std::optional<Ring> NextRing() const;
    bool Riding() const { return _me && _me->Riding(); }
    /// The pet that `TryMount` takes, or 0.
    int ChosenMount() const;

    void Destroyed() override;

private:
    // EggLocalControls.cpp: life and input
    void Begin(Platform::App& app) override;
    void Play(Platform::App& app) override;
    void Connect();
    void OnResult(EggRequest request, ActionResult result);
    void FollowTeleport();
    void AdvanceHold(const EggRunner& room);
    void ReadKeys();
    void ReadTrigger(bool pressed, bool held);
    /// None before it lives.
    const EggRunner* Room() const;

    // EggLocalControlsTaps.cpp
    void TapAt(const EggRunner& room, const Vec2& tap);

    // EggLocalControlsRequests.cpp
    void Act(const EggTarget& target);
    bool Ask(EggInteract kind, int arg);
    bool BoardingAsked() const;
    bool At(StallKind kind) const;
    bool Within(const Vec3& place, float metres) const;
    /// Tells the player to come closer. Always false.
    bool Closer();
    void Tell(std::string_view key, Pace& pace);
    /// Always false.
    bool Refuse(EggRequest request, ActionResult why);
    void Refuse(const EggTarget& left);
    std::optional<ActionResult> BoostObstacle(const EggRunner& room, double t) const;
    void BoostAfterHold();
    /// What a request is about: the same one again waits until the room has answered. Else the second press of an eager finger is
    /// refused, and that covers what the first one did. Where it would undo the first one, it waits a moment longer.
    struct Wish
    {
        EggRequest What;
        int With = 0;
    };
    /// Sends it unless that was not allowed, too soon after the last of its kind, or asked already.
    template <typename Call>
    bool Send(bool allowed, Pace& pace, const Wish& wish, const Call& call)
    {
        if (!_me || !allowed || Waits(wish) || !pace.Take(Clock::Real()))
            return false;
        _asked[static_cast<size_t>(wish.What)] = {wish.With, Clock::Real()};
        call(*_me);
        return true;
    }
    bool Waits(const Wish& wish) const;

    inline static Ref<EggLocalControls> _active;

    Ref<EggAgent> _me;
    Platform::App* _app = nullptr;
    Ref<Platform::ThirdPersonCamera> _camera;
    bool _swings = false;       ///< The player wants the camera to follow them round.
    bool _connected = false;    ///< The motor follows the input.
    Subscription _results, _shots;
    std::optional<uint8_t> _teleports;

    std::optional<EggTarget> _focus;
    std::vector<EggTarget> _near, _tappable;
    int _tappableFrame = -1;

    EggHold _hold;
    EggSling _sling;
    bool _holdFire = false;

    struct AskedFor
    {
        int With = 0;
        double At = -10.0;    ///< Long ago once it is answered.
        double Granted = -10.0;
    };
    std::array<AskedFor, static_cast<size_t>(EggRequest::Boost) + 1> _asked;
    std::optional<double> _boardAskedAt;
    std::optional<double> _boostAt;    ///< A press that waits for the end of a hold, by the motor's time.
    int _chosenMount = 0;

    static constexpr Pace Presses{0.15};    ///< Fingers are faster than the server cares to answer.
    Pace _interactPace = Presses, _shopPace = Presses, _chestPace = Presses, _mountPace = Presses, _racePace = Presses, _lutePace = Presses,
         _boardPace = Presses, _ticketPace = Presses, _pumpkinPace = Presses, _boostPace = Presses;
    Pace _trapPace{0.3}, _closerPace{1.5}, _lockWherePace{1.5}, _stillPace{1.5}, _refusedPace{1.5};
};

}
