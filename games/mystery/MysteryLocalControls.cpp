/*
 * Turns the local player's buttons and taps into requests to the server. Each frame Update works
 * out which spot, statue or victim is in reach, then lets a tap, the held interact button and the
 * use button act on that focus. What is offered rests on the latest view held by MysteryClient.
 * MysteryRunner has its own checks of distance and rules for the same deeds, so the two must be
 * kept in step.
 */
#include "games/mystery/MysteryLocalControls.h"

#include <boost/describe/enum_to_string.hpp>

#include "engine/graphics/Camera.h"
#include "engine/world/World.h"
#include "games/mystery/MysteryAgent.h"
#include "games/mystery/MysteryClient.h"
#include "games/mystery/MysteryStatue.h"
#include "games/mystery/logic/Station.h"
#include "games/mystery/logic/StationMap.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/TapScreen.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/ZuvoInput.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/logic/MapScale.h"
#include "platform/logic/TapPick.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Mystery
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

constexpr float CameraDistance = 5.0f;
constexpr float TapFarthest = Platform::Logic::MapScale::M(25);
constexpr float FingerMm = 6.0f, PersonFinger = 0.6f;

/// This player has something to do there.
bool Wanted(const MysteryViewNet& v, const Spot& spot)
{
    switch (spot.Kind)
    {
    case SpotKind::Bell: return v.Emergencies > 0 && v.Sabotage != SabotageKind::Heater;
    // The spot's id must equal the enumerator's name, letter for letter; renaming either one hides
    // the fix without any compile error.
    case SpotKind::Fix: return v.Sabotage != SabotageKind::None && spot.Id == boost::describe::enum_to_string(v.Sabotage, "");
    case SpotKind::Console: return std::ranges::any_of(v.Tasks, [&](const TaskNet& t) { return !t.Done && Station::Tasks[t.Task].Id == spot.Id; });
    case SpotKind::Chore: return v.IsSpirit();
    }
    return false;
}

/// Spirits do chores, the living everything else.
bool IsOpen(const MysteryViewNet& v, const Spot& spot)
{
    // Both sides must agree: for a spirit at a console this is false == true and fails, for the
    // living at a chore true == false.
    return (spot.Kind == SpotKind::Chore) == v.IsSpirit() && Wanted(v, spot);
}

std::string PromptFor(const Spot& spot)
{
    switch (spot.Kind)
    {
    case SpotKind::Bell: return "mystery.prompt.bell";
    case SpotKind::Fix: return "mystery.prompt.fix." + ToLowerAscii(spot.Id);
    case SpotKind::Chore: return "mystery.prompt.chore." + std::string(spot.Id);
    case SpotKind::Console: break;
    }
    return "mystery.prompt.task";
}

/// The nearest within reach; −1 for none.
template <typename List, typename Id, typename Place>
int Nearest(const List& all, const Vec3& me, float reach, const Id& idOf, const Place& placeOf)
{
    int nearest = -1;
    // The reach shrinks to the best distance so far, and a negative id leaves a thing out. The
    // first find may lie exactly on the limit, later ones must be strictly nearer: with a reach of
    // 2 and distances 2, 1.5 and 1.5, the second wins.
    for (const auto& each : all)
        if (const float distance = DistanceXZ(me, placeOf(each)); idOf(each) >= 0 && distance <= reach && (nearest < 0 || distance < reach))
        {
            nearest = idOf(each);
            reach = distance;
        }
    return nearest;
}

/// Something a tap may have meant.
struct Candidate
{
    int Kind, Id, Rank;
    Vec3 Foot;
    float Height, HalfWidth;
    float Finger;
    bool NeedsSight = true;
};

Candidate SpotShape(const Spot& spot, int kind, int index, float finger)
{
    switch (spot.Kind)
    {
    case SpotKind::Fix: return {kind, index, 0, spot.Position, 2.1f, 0.45f, finger};
    case SpotKind::Chore: return {kind, index, 0, spot.Position + Up * 0.95f, 0.5f, 0.25f, finger};
    // Spans 0.85 to 1.3 above the spot, and needs no clear line of sight, unlike the other shapes.
    case SpotKind::Bell: return {kind, index, 0, spot.Position + Up * 0.85f, 0.45f, 0.3f, finger, false};
    case SpotKind::Console: break;
    }
    return {kind, index, 0, spot.Position, 1.35f, 0.45f, finger};
}

MysteryStatue* StatueOf(int seat)
{
    const auto found = std::ranges::find_if(MysteryStatue::All(), [seat](const MysteryStatue* s) { return s->VictimSeat == seat; });
    return found == MysteryStatue::All().end() ? nullptr : *found;
}

}

void MysteryLocalControls::Activate(MysteryAgent& agent)
{
    _agent = agent;
    _app = App::Instance();
    if (!_app)
        return;
    PredictedMotor& motor = *agent.Motor();
    ThirdPersonCamera& camera = _app->GameplayCamera(motor.Visual ? motor.Visual.Get() : &Owner(), true);
    camera.Distance = CameraDistance;
    // Holds the camera as a Ref that is tested at each call, so movement falls back to a yaw of 0
    // once the camera is gone.
    motor.SetInput(std::make_shared<PlayerMotorInput>(_app->Input, [camera = Ref(camera)] { return camera ? camera->Yaw() : 0.0f; }));
    camera.SetCursorLocked(_app->Input.Active() == ActiveInput::KeyboardMouse);
}

void MysteryLocalControls::Update()
{
    if (!_app || !_agent)
        return;
    // Taken before the checks below, so a tap made while there is no view is used up and not acted
    // on later.
    const std::optional<Vec2> tap = _app->Input.TryTakeTap();
    const MysteryClient* client = MysteryClient::Instance();
    if (!client || !client->HasView())
        return;
    const MysteryViewNet& v = client->View();
    // Must come first: the tap and button handlers below compare against this frame's focus.
    FindFocus(v);
    if (tap && v.Phase == MysteryPhase::Roam)
        TapAt(v, *tap);
    HoldReport();
    HoldWork();
    // The press is consumed even with nobody in reach, so it cannot freeze someone who comes near
    // later.
    if (_app->Input.ConsumeUse() && _focusVictim >= 0)
        _agent->FreezeRpc(static_cast<uint8_t>(_focusVictim));
    if (ThirdPersonCamera* camera = _app->CurrentCamera(); camera && _app->Input.Menu.WasPressed())
        camera->SetCursorLocked(!camera->CursorLocked());
}

// What is in reach

void MysteryLocalControls::ClearFocus()
{
    _focusSpot = _focusStatue = _focusVictim = -1;
    _promptKey.clear();
    _promptArg.clear();
}

// Looks for a statue first, and one in reach rules out spots and victims. A spot and a victim can
// be in focus together, since they use different buttons, but then the spot's prompt is shown.
void MysteryLocalControls::FindFocus(const MysteryViewNet& v)
{
    ClearFocus();
    // Spirits may go on through meetings; the living act only while roaming.
    const bool canPlay = v.IsSpirit() ? v.Phase != MysteryPhase::Lobby && v.Phase != MysteryPhase::Ended
                                      : v.State == PlayerState::Active && v.Phase == MysteryPhase::Roam;
    if (!canPlay)
        return;
    const Vec3 me = Owner().Position();
    const auto placeOf = [](const auto* thing) { return thing->Owner().Position(); };
    if (!v.IsSpirit())
        _focusStatue = Nearest(MysteryStatue::All(), me, StationMap::ReportReach, [](const MysteryStatue* s) { return int(s->VictimSeat); }, placeOf);
    if (_focusStatue >= 0)
    {
        _promptKey = "mystery.prompt.report";
        return;
    }

    const auto& spots = StationMap::Current().Spots;
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 0; i < spots.size(); ++i)
        if (const float distance = DistanceXZ(me, spots[i].Position); distance <= StationMap::Reach(spots[i]) && distance < nearest && IsOpen(v, spots[i]))
        {
            _focusSpot = static_cast<int>(i);
            nearest = distance;
        }
    if (_focusSpot >= 0)
    {
        const Spot& spot = spots[static_cast<size_t>(_focusSpot)];
        _promptKey = PromptFor(spot);
        if (spot.Kind == SpotKind::Console)
            _promptArg = "mystery.task." + std::string(spot.Id);
    }

    const auto victimOf = [&](const MysteryAgent* a) { return CouldFreeze(v, a->Seat) ? int(a->Seat) : -1; };
    _focusVictim = Nearest(MysteryAgent::All(), me, StationMap::FreezeReach, victimOf, placeOf);
    if (_focusVictim >= 0 && _promptKey.empty())
        _promptKey = "mystery.prompt.freeze";
}

/// If only they stood near enough.
bool MysteryLocalControls::CouldFreeze(const MysteryViewNet& v, int seat) const
{
    // Leaves distance out, so FindFocus can add the reach and TapOnPerson can tell too far from
    // not allowed.
    return v.IsSaboteur() && v.State == PlayerState::Active && v.FreezeCooldown <= 0.0f && seat != v.You && !v.IsPartner(seat) && v.IsActive(seat);
}

// Held buttons

void MysteryLocalControls::HoldReport()
{
    if (_focusStatue < 0 || !_app->Input.InteractHeld())
    {
        _reportHeld = 0.0f;
        _reported = false;
        return;
    }
    _reportHeld += Clock::Delta();
    // The mark is set by the first frame past the limit, so holding on does not send the report
    // again.
    if (_reportHeld >= ReportHoldSeconds && !std::exchange(_reported, true))
        _agent->ReportRpc(static_cast<uint8_t>(_focusStatue));
}

void MysteryLocalControls::HoldWork()
{
    // Asked on its own line, not inside the condition below, so the latch hears of focus and
    // movement even while the button is held. A statue in reach hides the spot from it, as
    // reporting uses the same button.
    const bool isLatched = _latch.Holds(_focusStatue >= 0 ? -1 : _focusSpot, glm::length(_app->Input.MoveValue()), _agent->WorkSpot, Clock::Real());
    const bool wants = _focusStatue < 0 && _focusSpot >= 0 && (isLatched || _app->Input.InteractHeld());
    if (std::exchange(_working, wants) == wants)
        return;
    if (wants)
        _agent->BeginWorkRpc(static_cast<uint8_t>(_focusSpot));
    else
        _agent->EndWorkRpc();
}

// Taps

void MysteryLocalControls::TapAt(const MysteryViewNet& v, const Vec2& tap)
{
    const Camera* camera = TapScreen::CameraOf(_app->CurrentCamera());
    if (!camera || (v.State != PlayerState::Active && !v.IsSpirit()))
        return;
    const Vec3 me = Owner().Position();
    const float finger = TapScreen::Finger(FingerMm);
    Platform::Logic::TapPick pick;
    const auto offer = [&](const Candidate& c)
    {
        if (DistanceXZ(me, c.Foot) > TapFarthest)
            return;
        const float pixels = TapScreen::PixelsToUpright(*camera, c.Foot, c.Height, tap);
        const Vec3 middle = c.Foot + Up * (c.Height / 2);
        // A thing counts when the tap is no farther away than its half width on screen plus the
        // finger's margin: 20 pixels and 30 let a tap 45 pixels off count. The sight test comes
        // last, so it runs only for shapes that passed.
        const float radius = TapScreen::HalfWidth(*camera, middle, c.HalfWidth) + c.Finger;
        if (pixels <= radius && !(c.NeedsSight && TapScreen::Blocked(*camera, middle, ZuvoLayers::SolidMask(), 0.25f)))
            pick.Offer(c.Kind, c.Id, pixels, radius, c.Rank);
    };

    const auto& spots = StationMap::Current().Spots;
    for (size_t i = 0; i < spots.size(); ++i)
        if (IsOpen(v, spots[i]))
            offer(SpotShape(spots[i], TapSpot, static_cast<int>(i), finger));
    if (!v.IsSpirit())
        for (const MysteryStatue* statue : MysteryStatue::All())
            offer({TapStatue, statue->VictimSeat, 1, statue->Owner().Position(), 1.8f, 0.35f, finger});
    // Who taps a person means no console behind them.
    for (const MysteryAgent* other : MysteryAgent::All())
        if (other != _agent.Get())
            offer({TapPerson, other->Seat, 1, other->Player()->Shown().Position(), 1.8f, 0.3f, PersonFinger * finger});

    if (!pick.Found())
        return;
    // Ids mean a seat for people and statues but an index for spots, so the kind decides who may
    // read them.
    if (pick.Kind() == TapPerson)
        TapOnPerson(v, pick.Id());
    else if (pick.Kind() == TapStatue)
        TapOnStatue(pick.Id());
    else
        TapOnSpot(pick.Id());
}

void MysteryLocalControls::TapOnPerson(const MysteryViewNet& v, int seat)
{
    const MysteryAgent* person = MysteryAgent::Find(seat);
    // Freezes only the victim in focus. For anybody else the hint to come closer is given when
    // distance is the one thing missing; otherwise the tap stays silent.
    if (seat == _focusVictim)
        _agent->FreezeRpc(static_cast<uint8_t>(seat));
    else if (person && CouldFreeze(v, seat) && DistanceXZ(Owner().Position(), person->Owner().Position()) > StationMap::FreezeReach)
        Closer();
}

void MysteryLocalControls::TapOnStatue(int seat)
{
    // A tap cannot report a statue that is out of focus. For the one in focus _confirm decides
    // whether this tap settles it; if not, the player is told to tap again.
    if (seat != _focusStatue)
    {
        const MysteryStatue* statue = StatueOf(seat);
        if (statue && DistanceXZ(Owner().Position(), statue->Owner().Position()) > StationMap::ReportReach)
            Closer();
    }
    else if (_confirm.Tap(seat, Clock::Real()))
        _agent->ReportRpc(static_cast<uint8_t>(seat));
    else
        Say("mystery.report_again", TapConfirm::Window);
}

void MysteryLocalControls::TapOnSpot(int index)
{
    const Spot& spot = StationMap::Current().Spots[static_cast<size_t>(index)];
    // Only the bell asks for a second tap; other spots start the latch at once, which HoldWork
    // then treats like a held button. The bell shares _confirm with statues, which pass seat
    // numbers, so its id must differ from any seat.
    if (index != _focusSpot)
    {
        if (DistanceXZ(Owner().Position(), spot.Position) > StationMap::Reach(spot))
            Closer();
    }
    else if (spot.Kind != SpotKind::Bell || _confirm.Tap(BellConfirmId, Clock::Real()))
        _latch.Start(index, Clock::Real());
    else
        Say("mystery.bell_again", TapConfirm::Window);
}

void MysteryLocalControls::Closer()
{
    // However often the player taps, the hint shows at most once per CloserEvery.
    if (Clock::Real() < _closerAt)
        return;
    _closerAt = Clock::Real() + CloserEvery;
    Say("touch.closer", 3.5f);
}

void MysteryLocalControls::Say(const char* key, float seconds) const
{
    if (UiRoot* ui = UiRoot::Instance())
        ui->Toast(_app->Loc.T(key), false, seconds);
}

}
