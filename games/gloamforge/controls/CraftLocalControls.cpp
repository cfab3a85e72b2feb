#include "games/gloamforge/controls/CraftLocalControls.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/device/DeviceEvents.h"
#include "engine/graphics/Camera.h"
#include "engine/world/World.h"
#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/logic/stage/shared/Placing.h"
#include "platform/audio/AudioDirector.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/TapScreen.h"
#include "platform/core/ZuvoInput.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/logic/Flat.h"
#include "platform/scenery/Build.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;
using Platform::Logic::Flat::LengthXZ;

namespace
{

constexpr float CameraDistance = 4.2f, CameraShoulder = 0.6f;    // aside, so that the player's head doesn't hide what they aim at
constexpr float ShaftDistance = 0.6f;    // The figure is hidden there.
constexpr float ShoulderRate = 10.0f;
// Degrees. Steeply up one looks out of the player's eyes: from behind, their own head would hide the block above it.
constexpr float UpFrom = -35.0f, UpTo = -55.0f, UpMost = -80.0f;
constexpr float TurnStep = 0.05f;    // share of the stick: nobody falls off a ledge by turning
constexpr float MoveStep = 0.3f;     // the same, to the middle of the block that they stand on

// Seconds
constexpr double SameCellEvery = 0.6, DigTickEvery = 0.24, StrikeEvery = 0.5, ShootEvery = 0.95, DeliverEvery = 1.5, ThrowEvery = 1.05,
                 InteractEvery = 0.8, NoToolEvery = 0.8, HintEvery = 1.5, VainEvery = 2.0, StepEvery = 8.0, WearPatience = 2.0,
                 TapSeconds = 0.3;    // Whoever lets go this soon thinks that a tap of the button is enough.

/// Walls on all sides, at most two blocks apart: from above one would see nothing but one's own head.
bool IsInShaft(const PlayerView& view)
{
    constexpr int Wide = 2;
    const Cell head = Bodies::StandCellOf(view.Feet).Offset(0, 1, 0);
    const auto room = [&](const Cell& step)
    {
        int cells = 0;
        for (Cell c = head + step; cells < Wide && (!view.World.IsSolid(c) || view.World.Get(c) == Block::Leaves); c = c + step)
            ++cells;
        return cells;
    };
    return 1 + room({1, 0, 0}) + room({-1, 0, 0}) <= Wide && 1 + room({0, 0, 1}) + room({0, 0, -1}) <= Wide;
}

/// How far back the camera may stand: in leaves, which nobody sees from within, but not behind them, nor above those beside it.
float RoomForCamera(const PlayerView& view)
{
    constexpr float Height = 1.6f, Step = 0.2f, Before = 1.2f, ShowsFigure = 1.8f;    // metres
    constexpr std::array HereAndAround{Cell{0, 0, 0}, Cell{1, 0, 0}, Cell{-1, 0, 0}, Cell{0, 0, 1}, Cell{0, 0, -1}};
    const Vec3 start = view.Feet + Up * Height + HeadingVector(view.Yaw + 90.0f) * CameraShoulder;
    const Vec3 back = Euler(view.Pitch, view.Yaw, 0.0f) * -Forward;
    const int overHead = Bodies::StandCellOf(view.Feet).Y + 2;
    const auto isLeaves = [&view](const Cell& cell) { return view.World.Get(cell) == Block::Leaves; };
    // Leaves right before their eyes would fill the picture: seen from behind the figure, they open.
    const std::optional<VoxelHit> ahead = view.World.Raycast(view.Eye, -back, Before, false);
    const float least = ahead && isLeaves(ahead->Cell) ? ShowsFigure : 0.0f;
    bool inLeaves = false;
    std::optional<int> roof;
    for (float distance = Step; distance < CameraDistance + Step / 2; distance += Step)    // the last one is where the camera would stand
    {
        const Cell cell = Cell::Of(start + back * distance);
        if ((inLeaves && !isLeaves(cell)) || (roof && cell.Y > *roof))
            return std::max(distance - Step, least);
        inLeaves = isLeaves(cell);
        if (!roof && cell.Y >= overHead && std::ranges::any_of(HereAndAround, [&](const Cell& side) { return isLeaves(cell + side); }))
            roof = cell.Y;
    }
    return CameraDistance;
}

/// What keeps a player from a step, as a text's key, and the block that has to go.
struct StepTrouble
{
    std::string_view Text;
    std::optional<Cell> Block;
};

/// A block above them, where they don't look, or else that they walk. `isPit`: a wall too high to jump is told of as well.
StepTrouble WhatKeepsFromStep(const VoxelGrid& world, const Cell& feet, float yaw, std::string_view walks, bool isPit)
{
    const Vec3 way = HeadingVector(yaw);
    const Cell ahead = std::abs(way.x) > std::abs(way.z) ? Cell{way.x > 0.0f ? 1 : -1, 0, 0} : Cell{0, 0, way.z > 0.0f ? 1 : -1};
    const Cell step = feet + ahead, wall = step.Offset(0, 1, 0), roof = feet.Offset(0, 2, 0), above = step.Offset(0, 2, 0);
    if (isPit && world.IsSolid(step) && world.IsSolid(wall) && !world.IsSolid(roof) && !world.IsSolid(above))
        return {"gloamforge.goal.out", wall};
    if (!world.IsSolid(step) || world.IsSolid(wall))
        return {};
    return world.IsSolid(roof)    ? StepTrouble{"gloamforge.jump_roof", roof}
           : world.IsSolid(above) ? StepTrouble{"gloamforge.jump_step", above}
                                  : StepTrouble{walks, std::nullopt};
}

/// Where they aim, or else on the ground before them. In narrow shafts nobody gets to see that, and the camera sees corners that hands
/// don't reach: there a torch stands at their feet, and a table or a furnace wherever there is room.
std::optional<Cell> PlaceFor(const PlayerView& view, Item item, const std::optional<Cell>& aimed)
{
    constexpr float Before = 1.4f, Sole = 0.05f;    // metres
    const Block block = Blocks::PlacedAs(item);
    const auto holds = [&](const Cell& cell)
    {
        const bool isOnBody = Blocks::IsSolid(block) && Bodies::Overlaps(cell, view.Feet, Bodies::PlayerRadius, Bodies::PlayerHeight);
        return !isOnBody && Placing::Room(view.World, cell) == ActionResult::Ok &&
               Placing::May(view.Runner.Island()->Gen(), view.Eye, cell, block) == ActionResult::Ok;
    };
    const Cell feet = Bodies::StandCellOf(view.Feet);
    if (block == Block::Torch)
        return (aimed && holds(*aimed)) || !holds(feet) ? aimed : feet;
    const bool isStation = block == Block::CraftingTable || block == Block::Furnace;
    if (aimed && (!isStation || holds(*aimed)))
        return aimed;
    for (const float aside : {0.0f, 45.0f, -45.0f, 90.0f, -90.0f})
        for (const int up : {0, 1, -1})
        {
            const Cell ground = Cell::Of(view.Feet + HeadingVector(view.Yaw + aside) * Before + Up * Sole).Offset(0, up, 0);
            if (view.World.IsSolid(ground.Offset(0, -1, 0)) && holds(ground))
                return ground;
        }
    return aimed;
}

const bool Joined = Templates::Extend(std::string(CraftRunner::PlayerTemplate), [](Object& player) { player.Add<CraftLocalControls>(); });

}

CraftLocalControls::CraftLocalControls()
    : _buildUp({.Jump = [this] { _app->Input.TouchJump(); },
                .PickUp =
                    [this](const Cell& cell, Block block)
                {
                    if (!_tapDig)
                        _tapDig = TapDig{cell, block, {}};
                },
                .Hint = [this](std::string_view key) { Hint(key); },
                .Frame = [this](const Cell& cell) { Frame(cell); },
                .Place = [this](const Cell& cell, Item item)
                {
                    Swing();
                    return _agent->Place(cell, item);
                }})
{
}

CraftLocalControls::~CraftLocalControls() = default;

void CraftLocalControls::Begin(App& app)
{
    CraftAgent& agent = *Owner().Get<CraftAgent>();
    _agent = agent;
    _app = &app;
    if (!agent.Runner())
        return;
    _answers = agent.ResultReceived.Subscribe([this](ActionResult result, uint32_t request) { OnResult(result, request); });
    _senses.Threats.Follow(*agent.Runner());

    PredictedMotor& motor = *agent.Motor();
    const auto groundStands = [&agent] { return agent.Runner() && !agent.Runner()->Piloted && agent.Runner()->ClientWorldReady(); };
    LocalPlayer::Hold hold = LocalPlayer::TakeHold(app, motor, {.Distance = CameraDistance, .Shoulder = CameraShoulder, .FollowHeading = false,
                                                                  .TurnStep = TurnStep, .Ready = groundStands});
    _camera = hold.Camera;
    _camera->CollisionMask = Layers::Only(ZuvoLayers::Overhead());
    _camera->MinDistance = 0.1f;    // Farther, it would look into the ground from a wall right behind the player.
    _camera->MinPitch = UpMost;
    _camera->TurnTo(HeadingOf(agent.Owner().ForwardAxis()));
    _turn = std::move(hold.Input);
    if (!Build::Headless())
        _marks = std::make_unique<HandMarks>(motor.Visual ? *motor.Visual : Owner());
}

void CraftLocalControls::Destroyed()
{
    _marks.reset();
    _answers.Reset();
}

// Each frame

void CraftLocalControls::Play(App&)
{
    if (!_agent->Runner())
        return;
    const std::optional<Vec2> tap = _app->Input.TryTakeTap();
    const CraftRunner& runner = *_agent->Runner();
    if (runner.Piloted)
        return;
    _hotbar.Refresh(_agent->Pack);
    if (_wear && (_agent->Pumpkin == _wear->On || Now() >= _wear->Until))
        _wear.reset();
    if (!_camera || !runner.Island() || !runner.Island()->Built())
        return;
    SwingView();
    TellPitch(_camera->Pitch());
    ReadHotbarKeys();

    const PlayerView view(*_agent, runner, _camera->Yaw(), _camera->Pitch());
    const float looksUp = Clamp01((view.Pitch - UpFrom) / (UpTo - UpFrom));
    _camera->Distance = IsInShaft(view) ? ShaftDistance : Lerp(RoomForCamera(view), ShaftDistance, looksUp);
    // Out of the player's eyes one looks straight ahead: from beside them, past the very block that they walk into.
    const bool isCramped = _camera->HidesFigure(0.0f) && _camera->HidesFigure(CameraShoulder);
    const float shoulder = isCramped ? 0.0f : Lerp(CameraShoulder, 0.0f, looksUp);
    _camera->Shoulder = Approach(_camera->Shoulder, shoulder, ShoulderRate, static_cast<float>(InWorld().FrameSeconds()));
    _senses.Look(view, TapScreen::CameraOf(_camera.Get()), _hotbar.InHand());
    Wishes wishes = ReadWishes();
    wishes.Tap = tap;
    if (view.CanAct() && _app->Input.PointerIsGame())
        Act(view, wishes);
    else
    {
        _tapDig.reset();
        StopDigging();
        _buildUp.Stop();
    }

    FaceWork(view);

    if (!_marks)
        return;
    const AvatarRig* rig = _agent->Player()->Rig();
    _marks->Hold(rig ? rig->HandSlot.Get() : nullptr, view.Pickaxe);
    std::optional<Cell> outlined;
    if (_tapDig)
        outlined = _tapDig->Cell;
    else if (_framed && Now() < _framed->Until && view.World.Get(_framed->Cell) != Block::Air)
        outlined = _framed->Cell;
    else if (Sight().Target && !Sight().Front)
        outlined = Sight().Target->Cell;
    _marks->MarkWay(view.CanAct() ? _way : std::nullopt);
    _marks->Outline(view.CanAct() ? outlined : std::nullopt, DigProgress());
    _marks->Glow(runner.State->Started ? view.Clock.Darkness : 0.0f, static_cast<float>(InWorld().FrameSeconds()));
}

void CraftLocalControls::ReadHotbarKeys()
{
    _hotbar.Step(_app->Input.ConsumeCycle());
    if (_app->Input.TypingInChat())
        return;
    if (_app->Input.Inventory.WasPressed())
        ToggleCraft();
    for (const DeviceEvent& event : DeviceEvents::ThisFrame())
    {
        const auto* key = std::get_if<KeyEvent>(&event);
        if (!key || !key->Down || key->Repeat)
            continue;
        const int digit = static_cast<int>(key->Which) - static_cast<int>(Key::Digit1);
        if (digit >= 0 && digit < _hotbar.VisibleCount() && digit < Logic::Hotbar::MaxSlots)
            _hotbar.Select(digit);
        if (key->Which == Key::P && (CanWear() || Wearing()))
            ToggleWear();
    }
}

/// Read in every frame, so that no press waits until it would surprise.
CraftLocalControls::Wishes CraftLocalControls::ReadWishes() const
{
    ZuvoInput& input = _app->Input;
    Wishes wishes;
    wishes.Press = input.ConsumeUse();
    wishes.Held = input.UseHeld();
    wishes.Alt = input.ConsumeAltUse();
    wishes.Interact = input.ConsumeInteract();
    wishes.PlaceHeld = _placeHeld || (!input.TypingInChat() && input.AltUse.IsHeld());
    return wishes;
}

void CraftLocalControls::TellPitch(float pitch)
{
    constexpr float Counts = 2.0f;    // degrees
    constexpr double Soon = 0.1, Sometimes = 2.0;
    const bool turned = std::abs(pitch - _pitchTold) >= Counts;
    if (!_look.Ready(turned ? Now() + Sometimes - Soon : Now()))
        return;
    _look.Next = Now() + Sometimes;
    _pitchTold = pitch;
    _agent->LookRpc(static_cast<int8_t>(std::clamp(RoundToInt(pitch), -90, 90)));
}

// Acting

void CraftLocalControls::Act(const PlayerView& view, const Wishes& wishes)
{
    if (wishes.Tap)
    {
        _tapDig.reset();
        OnTap(view, *wishes.Tap);
    }
    if (wishes.Press || wishes.Held || wishes.Alt || !TapDigHolds(view))
        _tapDig.reset();
    UseHand(view, wishes);
    if (wishes.Alt)
        UseItem(view);
    _buildUp.Update(view, _hotbar.InHand(), Sight().BuildsUp, wishes.PlaceHeld);
    Deliver(view, wishes.Interact);
    TellStep(view);
}

void CraftLocalControls::Frame(const Cell& cell)
{
    constexpr double ShownFor = 3.0;
    _framed = Framed{cell, Now() + ShownFor};
}

/// Whoever jumps in a low tunnel, or under a tree's crown, and gets nowhere; or pushes on against a step.
void CraftLocalControls::TellStep(const PlayerView& view)
{
    constexpr float Risen = 0.05f, Aside = 1.0f;    // metres
    const bool isOnGround = view.Agent.Motor()->IsGrounded();
    if (isOnGround)
        _tookOff = Bodies::StandCellOf(view.Feet);
    const bool hasRisen = view.Feet.y > static_cast<float>(_tookOff.Y) + Risen && LengthXZ(view.Feet - _tookOff.Center()) < Aside;
    const bool pushes = PushesInVain(view);
    if (Sight().BuildsUp || _dig || !(isOnGround ? pushes : hasRisen))
        return;
    const std::string_view walks = _app->Input.Active() == ActiveInput::Touch ? "gloamforge.jump_up_touch" : "gloamforge.jump_up_keys";
    const auto [text, block] = WhatKeepsFromStep(view.World, _tookOff, view.Yaw, isOnGround ? walks : "", !isOnGround && _isInLowPit);
    // The same one again and again would keep the pinned lines away for good.
    if (text.empty() || (text == _stepTold && !_step.Ready(Now())))
        return;
    _stepTold = text;
    _step.Next = Now() + StepEvery;
    if (block)
        Frame(*block);
    Hint(text);
}

/// Straight ahead for a while, and on the spot.
bool CraftLocalControls::PushesInVain(const PlayerView& view)
{
    constexpr float Ahead = 0.7f, Spot = 0.2f;    // share of the stick, metres
    constexpr double Seconds = 0.8;
    if (_app->Input.MoveValue().y < Ahead || LengthXZ(view.Feet - _pushedFrom) > Spot)
    {
        _pushedFrom = view.Feet;
        _push.Next = Now() + Seconds;
    }
    return _push.Ready(Now());
}

/// Strikes what is near, shoots what is far, and digs the rest of the time.
void CraftLocalControls::UseHand(const PlayerView& view, const Wishes& wishes)
{
    const bool wants = wishes.Press || wishes.Held;
    if (wishes.Press)
        _pressedAt = Now();
    if (wishes.Press && Sight().DangerBehind && !Sight().HasThreat() && _app->Input.Active() == ActiveInput::Touch)
    {
        StopDigging();
        return SwingTo(view, *Sight().DangerBehind);
    }
    if (Sight().HasThreat() && wants && (wishes.Press || _strike.Ready(Now())))
    {
        StopDigging();
        return Strike();
    }
    if (Sight().BowReady && wants)
    {
        StopDigging();
        return Shoot();
    }
    if (wishes.Held || (wishes.Press && !Sight().HasThreat()))
        return DigTarget(view, wishes);
    if (_dig && !_tapDig && Now() - _pressedAt < TapSeconds)
        Hint("gloamforge.tap.hold");
    GoOnDigging(view);
}

bool CraftLocalControls::MayDig(const CraftSight::AimedBlock& target) const
{
    const bool justBroken = target.Cell == _broke && !_sameCell.Ready(Now());
    return Blocks::IsBreakable(target.Block) && !target.IsAsleep && !target.NeedsTool && !justBroken;
}

void CraftLocalControls::DigTarget(const PlayerView& view, const Wishes& wishes)
{
    const auto& target = Sight().Target;
    if (target)
        _vain.Next = Now() + VainEvery;
    if (wishes.Held && target && MayDig(*target))
    {
        Dig(view, target->Cell);
        return;
    }
    GoOnDigging(view);
    if (wishes.Press && !_tapDig && target && target->NeedsTool && !target->IsAsleep)
        NoTool();
    else if (!_tapDig && !target && (wishes.Press || _vain.Take(Now(), VainEvery)))
        Hint(Sight().IsHidden ? "gloamforge.tap.hidden" : "gloamforge.result.toofar");
}

void CraftLocalControls::GoOnDigging(const PlayerView& view)
{
    if (!_tapDig)
        StopDigging();
    else if (Dig(view, _tapDig->Cell))
    {
        const std::optional<Cell> then = _tapDig->Then;
        _tapDig.reset();
        if (then)
            TapBlock(view, *then);    // More may lie before it.
    }
}

bool CraftLocalControls::Dig(const PlayerView& view, const Cell& cell)
{
    constexpr float LeastSeconds = 0.05f;
    if (!_dig || _dig->Cell != cell)
    {
        if (!_agent->MayDig())
            return false;
        _dig = {cell, Now(), 0.0f};
        _agent->StartMine(cell);
    }
    const float seconds = std::max(Blocks::BreakSeconds(view.World.Get(cell), view.Pickaxe), LeastSeconds);
    _dig->Progress = Clamp01(static_cast<float>(Now() - _dig->Since) / seconds);
    if (_tick.Take(Now(), DigTickEvery))
    {
        Sound("dig", 0.35f, 0.15f);
        Swing();
    }
    if (_dig->Progress < 1.0f)
        return false;
    _agent->Break(cell);
    _broke = cell;
    _sameCell.Next = Now() + SameCellEvery;
    StopDigging();
    return true;
}

void CraftLocalControls::FaceWork(const PlayerView& view)
{
    constexpr float Below = 0.6f, Enough = 20.0f;    // metres aside, degrees
    const Vec2 walk = _app->Input.MoveValue();
    const std::optional<Vec3>& middle = _buildUp.Middle();
    const Vec3 way = middle ? *middle - view.Feet : _dig ? _dig->Cell.Center() - view.Feet : Zero;
    const float bearing = HeadingOf(way);
    const bool isOff = LengthXZ(way) > Below && std::abs(DeltaAngle(_agent->Motor()->Facing(), bearing)) > Enough;
    const bool turns = glm::dot(walk, walk) < 0.01f && (middle || isOff);
    _turn->Bearing = bearing;
    _turn->Step = middle ? MoveStep : TurnStep;
    _turn->Now = turns ? TurnInput::Phase::Turning : TurnInput::Phase::Player;
}

void CraftLocalControls::SwingTo(const PlayerView& view, const Vec3& creature)
{
    constexpr float Aside = 25.0f;    // degrees: straight ahead it would stand behind the player's back, where no tap gets at it
    _swingTo = HeadingOf(creature - view.Feet) - Aside;
}

void CraftLocalControls::SwingView()
{
    constexpr float Rate = 720.0f;    // degrees a second: quick, and one still sees which way it goes
    if (!_swingTo)
        return;
    const float left = DeltaAngle(_camera->Yaw(), *_swingTo), step = Rate * static_cast<float>(InWorld().FrameSeconds());
    _camera->TurnTo(_camera->Yaw() + std::clamp(left, -step, step));
    if (std::abs(left) <= step)
        _swingTo.reset();
}

void CraftLocalControls::Strike()
{
    if (!_strike.Take(Now(), StrikeEvery))
        return;
    _agent->AttackRpc();
    Sound("hit", 0.5f, 0.1f);
    Swing();
}

/// The server chooses between a strike and a shot.
void CraftLocalControls::Shoot()
{
    if (!_strike.Ready(Now()) || !_shot.Take(Now(), ShootEvery))
        return;
    _agent->AttackRpc();
    Swing();
}

void CraftLocalControls::NoTool()
{
    if (!_noTool.Take(Now(), NoToolEvery))
        return;
    Sound("craft.notool", 0.55f, 0.05f);
    Swing();
}

void CraftLocalControls::UseItem(const PlayerView& view)
{
    const auto& target = Sight().Target;
    if (target && Blocks::IsInteractive(target->Block))
        return Interact(target->Cell);
    const Item item = _hotbar.InHand();
    if (item == Item::None)
        return Hint("gloamforge.hand_empty");
    if (Logic::Hotbar::Throws(item))
        return ThrowEye();
    if (Logic::Hotbar::Eats(item))
    {
        _agent->EatRpc(item);
        return;
    }
    if (Sight().BuildsUp)
        return _buildUp.Start(view, item);
    const std::optional<Cell> aimed = target ? std::optional(target->Place) : std::nullopt;
    const std::optional<Cell> place = PlaceFor(view, item, aimed);
    if (!place)
        return Hint("gloamforge.place_aim");
    _agent->Place(*place, item);
    Swing();
}

void CraftLocalControls::Interact(const Cell& cell)
{
    if (cell == _used && !_interact.Ready(Now()))
        return;
    _used = cell;
    _interact.Next = Now() + InteractEvery;
    _agent->Interact(cell);
    Swing();
}

void CraftLocalControls::ThrowEye()
{
    constexpr int ThrowMeters = 24;
    const auto& aim = Sight().ThrowAim;
    const ActionResult result = aim ? aim->Result : ActionResult::NothingThere;
    if (result == ActionResult::Hidden)
        return Hint("gloamforge.eye_hidden");
    if (result == ActionResult::NoSupport)
        return Hint("gloamforge.eye_nosupport");
    if (result != ActionResult::Ok)
        return HintText(
            _app->Loc.T(result == ActionResult::TooFar ? "gloamforge.eye_toofar" : "gloamforge.eye_aim", {_app->Loc.Number(ThrowMeters)}));
    if (!_throw.Take(Now(), ThrowEvery))
        return;
    _agent->Throw(aim->Cell);
    Swing();
}

/// Hands over crystal after crystal while the player stands by the beacon.
void CraftLocalControls::Deliver(const PlayerView& view, bool asked)
{
    if (!Sight().NearBeacon || !view.Has(Item::Crystal) || (!asked && !_deliver.Ready(Now())))
        return;
    _deliver.Next = Now() + DeliverEvery;
    _agent->DepositRpc();
}

// The pumpkin

bool CraftLocalControls::CanWear() const
{
    return _agent && _agent->Pack->Has(Item::CarvedPumpkin);
}

bool CraftLocalControls::Wearing() const
{
    return _wear ? _wear->On : _agent && _agent->Pumpkin;
}

void CraftLocalControls::ToggleWear()
{
    const bool on = !Wearing();
    if (!_app || !_agent || _agent->Down || !_agent->Runner() || !_agent->Runner()->State->IsPlaying() || (on && !CanWear()))
        return;
    _wear = {on, _agent->WearRpc(on), Now() + WearPatience};
}

void CraftLocalControls::OnResult(ActionResult result, uint32_t request)
{
    _buildUp.OnResult(result, request);
    if (_wear && _wear->Request == request && result != ActionResult::Ok)
        _wear.reset();
}

// What others notice

void CraftLocalControls::Swing() const
{
    if (AvatarAnimator* animator = _agent->Player()->Animator())
        animator->PlayStrike();
}

void CraftLocalControls::Sound(const char* id, float volume, float spread) const
{
    if (AudioDirector* audio = AudioDirector::Instance())
        audio->Play(id, volume, Random::Shared().Range(1.0f - spread, 1.0f + spread));
}

std::string CraftLocalControls::TextOf(std::string_view key) const
{
    return _app->Loc.T(key);
}

void CraftLocalControls::HintText(const std::string& text)
{
    constexpr float Seconds = 3.5f;
    if (UiRoot* ui = UiRoot::Instance(); ui && _hint.Take(Now(), HintEvery))
        ui->Toast(text, false, Seconds);
}

}
