/*
 * Runs the work a survivor does by holding on to a target, and the few actions that are done at
 * once. BeginHold sorts a request: ponds, built plots and items on the ground are dealt with
 * immediately, and the rest is stored as the current hold. ProcessHold then advances that hold by
 * each time step, checking reach and the survivor's condition again every time. Reviving and radio
 * work keep their progress in the mission and act at each step, while other kinds count up to
 * HoldDuration and then act once through Complete. CancelHold ends both sorts.
 */
#include "engine/net/NetManager.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"

// What a survivor does by holding on to something, on the server. It starts in reach, takes its time, and ends when the survivor
// lets go, walks off or falls. A few things are done at once.
namespace Zuvo::Games::Survival
{

namespace
{

// The duration of kinds that HoldDuration doesn't list. Dividing by it gives a progress of 0, and
// the time held never reaches it.
constexpr float Forever = std::numeric_limits<float>::infinity();
/// A request may come from a little farther away than work is done: the player is still walking.
constexpr float AskReach = 3, HandReach = 1.2f, ScoutReach = 0.8f;

/// Beyond what survivors can reach of most things.
float ExtraReach(InteractKind kind)
{
    // Added to InteractRange, so a negative value asks the survivor to come closer: with a range
    // of 2, a fallen survivor must be within 1.7.
    switch (kind)
    {
    case InteractKind::Fire: return 1;
    case InteractKind::Radio: return 3;
    case InteractKind::Survivor: return -0.3f;
    case InteractKind::Scout: return ScoutReach;
    default: return 0;
    }
}

uint8_t Byte(int count)
{
    // Counts go out in one byte. Clamping makes 300 into 255, where a bare cast would wrap it to
    // 44.
    return static_cast<uint8_t>(std::clamp(count, 0, 255));
}

}

bool SurvivorAgent::IsNear(const Vec3& place, float extra) const
{
    // Height is left out, so a slope between the two doesn't matter.
    return DistanceXZ(Position(), place) <= Mission().Config.InteractRange + extra;
}

float SurvivorAgent::HoldDuration(const InteractTarget& target) const
{
    switch (target.Kind)
    {
    case InteractKind::Node:
    {
        const ResourceNode* node = Mission().Resources.Get(target.Id);
        if (node && node->Spec.Kind == NodeKind::Tree)
        {
            constexpr float byAxe[] = {1.6f, 0.6f, 0.8f};    // none, good, strong
            // The grade picks from three entries, so it is clamped to stay inside the array.
            return byAxe[std::clamp(_survivor->Inventory.AxeGrade(), 0, 2)] * ClassPerks::ChopTimeFactor(_survivor->Kit);
        }
        // A node that can't be found gets the ordinary 1.2 seconds; Harvest then decides what
        // comes of it.
        return node && node->Spec.Kind == NodeKind::Chest ? 1.5f * ClassPerks::ChestTimeFactor(_survivor->Kit) : 1.2f;
    }
    case InteractKind::Fire: return 0.6f;
    case InteractKind::Barricade:
    case InteractKind::Bed:
    case InteractKind::Plot: return 1.6f;
    case InteractKind::Stash: return 0.4f;
    case InteractKind::Grinder: return 0.8f;
    case InteractKind::Scout: return 0.7f;
    default: return Forever;
    }
}

void SurvivorAgent::BeginHold(const InteractTarget& target)
{
    if (!_survivor || !_survivor->Vitals.CanAct())
        return;
    // Comes before StopFishing, because a second press at the pond has to reach the fishing that
    // is under way. Any other target ends it.
    if (target.Kind == InteractKind::Pond)
        return Fish(target.Id);
    Mission().StopFishing(*_survivor);
    const std::optional<Vec3> place = _session->TargetPosition(target);
    // A request refused here leaves a hold that is already running as it was.
    if (!place || !IsNear(*place, AskReach))
        return;
    // A plot that isn't built yet goes on to an ordinary hold, which builds it in Complete.
    if (target.Kind == InteractKind::Plot && Mission().Plots[static_cast<size_t>(target.Id)].Built)
        return Tend(target.Id);
    if (target.Kind == InteractKind::Ground)
        return PickUp(target.Id);
    if (target.Kind == InteractKind::Survivor && target.Id == _survivor->Id)
        return;
    // The time starts from zero even if the same target was held before, so work of the timed
    // kinds can't be saved up.
    _held = 0;
    _hold = target;
    Holding = target;
}

void SurvivorAgent::CancelHold()
{
    // Clears the server's own hold and what is replicated of it together, so nobody goes on seeing
    // work that has ended.
    _held = 0;
    _hold = {};
    Holding = {};
    HoldProgress = 0;
}

void SurvivorAgent::ProcessHold(float dt)
{
    const InteractTarget target = _hold;
    const std::optional<Vec3> place = _session->TargetPosition(target);
    // The reach is tighter than in BeginHold for most kinds. A node may be asked for from
    // InteractRange + 3, but must be within InteractRange at the first step, or the hold ends.
    if (!place || !IsNear(*place, ExtraReach(target.Kind)) || !_survivor->Vitals.CanAct())
        return CancelHold();
    _held += dt;
    if (target.Kind == InteractKind::Survivor || target.Kind == InteractKind::Radio)
    {
        // These go on only while the mission answers InProgress. Success and failure alike end the
        // hold.
        if ((target.Kind == InteractKind::Radio ? WorkOnRadio(dt) : ReviveHeld(dt)) != ActionResult::InProgress)
            CancelHold();
        return;
    }
    // For a fire, which takes 0.6 seconds, 0.3 seconds held shows as 0.5.
    HoldProgress = Clamp01(_held / HoldDuration(target));
    if (_held < HoldDuration(target))
        return;
    // One hold gives one result. To chop or feed again, the owner has to begin a new hold.
    Complete(target);
    CancelHold();
}

ActionResult SurvivorAgent::ReviveHeld(float dt)
{
    SurvivorAgent* fallen = _session->AgentBySurvivor(_hold.Id);
    if (!fallen)
        return ActionResult::NotAllowed;
    const ActionResult result = Mission().Revive(*_survivor, fallen->Survivor(), dt);
    // Read after Revive, so the bar includes this step. The progress belongs to the fallen
    // survivor, not to this hold.
    HoldProgress = fallen->Survivor().Vitals.ReviveProgress / Mission().Config.ReviveSeconds;
    return result;
}

ActionResult SurvivorAgent::WorkOnRadio(float dt)
{
    SurvivalMission& mission = Mission();
    // Parts come first; once the radio is repaired, the same hold on it transmits instead.
    if (!mission.Radio.Repaired())
    {
        const ActionResult result = mission.InstallRadioPart(*_survivor, dt);
        HoldProgress = mission.Radio.InstallProgress / mission.Config.RadioInstallSeconds;
        return result;
    }
    // Transmitting makes noise at every step of the hold, while installing a part makes none here.
    _session->AddNoise(Position(), mission.Config.NoiseRadioTransmit);
    const ActionResult result = mission.Transmit(*_survivor, dt);
    HoldProgress = mission.Radio.TransmitProgress / mission.Config.RadioTransmitSeconds;
    return result;
}

void SurvivorAgent::Complete(const InteractTarget& target)
{
    SurvivalMission& mission = Mission();
    switch (target.Kind)
    {
    case InteractKind::Node:
        if (mission.Harvest(*_survivor, target.Id) == ActionResult::Ok)
            _session->AddNoise(Position(), mission.Config.NoiseHarvest);
        break;
    case InteractKind::Fire:
        // Only these two refusals are told to the owner; other results pass silently.
        if (const ActionResult result = mission.FeedFire(*_survivor); result == ActionResult::NotAllowed || result == ActionResult::MissingItem)
            FireResultRpc.ToOwner(result);
        break;
    case InteractKind::Barricade:
    {
        const auto socket = std::ranges::find(mission.Sockets, target.Id, &BarricadeSocket::Id);
        // A socket that is built is repaired; one that isn't, or that can't be found, goes to
        // BuildBarricade.
        if (socket != mission.Sockets.end() && socket->Built)
            mission.RepairBarricade(*_survivor, target.Id);
        else
            mission.BuildBarricade(*_survivor, target.Id);
        break;
    }
    case InteractKind::Stash: mission.Deposit(*_survivor); break;
    case InteractKind::Grinder:
    {
        const int scrap = mission.Grind(*_survivor);
        if (scrap > 0)
            _session->AddNoise(Position(), mission.Config.NoiseRepair);
        // The owner gets an answer even for 0 scrap, but only real grinding makes noise.
        GrindResultRpc.ToOwner(scrap);
        break;
    }
    case InteractKind::Scout: HelpScout(target.Id); break;
    case InteractKind::Bed: CraftResultRpc.ToOwner(mission.BuildBed(*_survivor, target.Id)); break;
    case InteractKind::Plot: CraftResultRpc.ToOwner(mission.BuildPlot(*_survivor, target.Id)); break;
    default: break;
    }
}

/// Unlocks its den first, if it is shut.
void SurvivorAgent::HelpScout(int scout)
{
    SurvivalMission& mission = Mission();
    const Scout& lost = mission.Scouts[static_cast<size_t>(scout)];
    const bool followsMe = lost.State == ScoutState::Following && lost.Leader == _survivor->Id;
    // Settled before Escort is called, since that may change the scout's state. A scout following
    // this survivor is asked to wait, any other to follow.
    ScoutAsk ask = followsMe ? ScoutAsk::Wait : ScoutAsk::Follow;
    ActionResult result = lost.Unlocked ? ActionResult::Ok : mission.UnlockDen(*_survivor, scout);
    // Unlocking and escorting happen in one hold. If a shut den opens, the answer is Follow with
    // Escort's result; if it stays shut, the answer is Unlock with the reason.
    if (result == ActionResult::Ok)
        result = mission.Escort(*_survivor, scout);
    else
        ask = ScoutAsk::Unlock;
    ScoutResultRpc.ToOwner(ask, result, Byte(scout));
}

// Done at once

void SurvivorAgent::PickUp(int groundId)
{
    const GroundItem* lying = Mission().Ground.Get(groundId);
    // Noted before the pick-up, which may take the item off the ground, as the answer still has to
    // name it.
    const ItemId item = lying ? lying->Item : ItemId::None;
    ActionResult result = ActionResult::NotAllowed;
    if (_cooldowns.Pick <= 0 && lying && IsNear(lying->Position, HandReach))
        result = Mission().PickUp(*_survivor, groundId);
    // Only a success starts the pause, so a failed attempt can be repeated at once.
    if (result == ActionResult::Ok)
        _cooldowns.Pick = PickPace;
    PickUpResultRpc.ToOwner(result, item);
}

void SurvivorAgent::Tend(int plot)
{
    if (!IsNear(Farming::PlotSpots[plot], HandReach))
        return;
    ItemStack harvest;
    const TendResult result = Mission().Tend(*_survivor, plot, Position(), harvest);
    TendResultRpc.ToOwner(result, harvest.Item, Byte(harvest.Count));
    // Relies on the order of TendResult: the values up to Harvested are the ones everybody gets to
    // see.
    if (result <= TendResult::Harvested)
        TendFxRpc.ToAll(result, Byte(plot));
}

/// The fisher sees the bite late; the rules allow for it.
void SurvivorAgent::Fish(int pond)
{
    const PondSpec* water = Mission().PondById(pond);
    if (!water)
        return;
    // The round trip comes in milliseconds and the rules take seconds: 120 ms becomes 0.12.
    const float lag = static_cast<float>(NetManager::In(InWorld())->RoundTripMs(OwnerClientId())) / 1000;
    ItemStack caught;
    const FishOutcome outcome = Mission().Fish(*_survivor, pond, water->EdgeDistance(Position()), lag, Position(), caught);
    FishResultRpc.ToOwner(outcome, caught.Item, Byte(caught.Count));
    // Relies on the order of FishOutcome: a value after Caught shows nothing to the others.
    if (outcome <= FishOutcome::Caught)
        FishFxRpc.ToAll(outcome == FishOutcome::Caught);
}

}
