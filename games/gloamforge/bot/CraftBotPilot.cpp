/*
 * Drives one bot, frame by frame. Tick waits for the stage, the built island and the bot's own
 * agent, has the island indexed, and then lets the concerns in BotMind fill the hands through
 * Play. Between frames, subscriptions made in Attach pass results and stage events on to those
 * concerns. Once the stage is no longer being played, Finish writes the summary, and a summary
 * that isn't empty keeps later frames idle.
 */
#include "games/gloamforge/bot/CraftBotPilot.h"

#include "base/Text.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

namespace
{

// Initializing this constant is what registers the pilot; its value is not read here.
const bool Registered = BotPilots::Register<CraftRunner, CraftBotPilot>();

/// In the order in which they are sent.
std::vector<DebugCommand> CommandsOf(const BotOptions& options)
{
    using enum DebugCommand;
    const std::pair<bool, DebugCommand> wanted[]{{options.LastNight, LastNight}, {options.Kit, Kit}, {options.NextNight, NextNight},
                                                 {options.CrystalsIn, CrystalsIn}, {options.HeartsLeft, HeartsLeft}};
    std::vector<DebugCommand> commands;
    for (const auto& [isWanted, command] : wanted)
        if (isWanted)
            commands.push_back(command);
    return commands;
}

}

float CraftBotPilot::SkillOf(std::string_view userId)
{
    // FNV-1a over UTF-16 units. The remainder runs from 0 to 999, so dividing by 999 reaches both
    // 0 and 1; an empty id gives 261 / 999, about 0.26.
    uint32_t hash = 2166136261u;
    for (const char16_t unit : ToUtf16(userId))
        hash = (hash ^ unit) * 16777619u;
    return static_cast<float>(hash % 1000) / 999.0f;
}

// Members are initialized in the order of their declaration, so `_mind` must stay declared before
// `_commands`, which reads its options.
CraftBotPilot::CraftBotPilot(CraftRunner& runner)
    : _runner(runner), _mind(std::make_unique<BotMind>(runner)), _commands(CommandsOf(_mind->Options))
{
}

// True while there is a body to steer. It may run each frame, for it does its work only when the
// agent is another one than before.
bool CraftBotPilot::Attach()
{
    CraftAgent* const me = _runner.LocalAgent();
    if (!me || me == _mind->_me.Get())
        return me;
    _mind->_me = *me;
    _mind->_skill = SkillOf(me->UserId());
    // Counted afresh, or a new body with fewer arrows than the last would seem to have shot the
    // difference.
    _lastArrows = me->Pack->Count(Item::Arrow);
    // The runner's events outlive an agent. Without this, a second agent would leave two
    // subscriptions to each of them.
    _listening.clear();
    _listening.push_back(me->ResultReceived.Subscribe([this](ActionResult result, uint32_t request) { OnResult(result, request); }));
    _listening.push_back(_runner.EventReceived.Subscribe([this](const StageEventNet& event) { OnStageEvent(event); }));
    _listening.push_back(_runner.ArrowReceived.Subscribe([this](const LaunchNet& launch) { _mind->Fireballs.OnFlight(launch); }));
    return true;
}

// A frame

Moment CraftBotPilot::Look(BotHands& hands) const
{
    // Needs the checks at the top of Tick, since it dereferences the spec, the island and the
    // agent. Hands, world and pack are references, so a Moment is good for its own frame only;
    // feet and time are copies and stay the same throughout it.
    return {.Hands = hands,
            .Me = _mind->Me(),
            .World = _mind->World(),
            .Spec = *_runner.Spec(),
            .Pack = _mind->Me().Pack,
            .Clock = _runner.Clock(),
            .Feet = _mind->Feet(),
            .Now = _mind->Now()};
}

void CraftBotPilot::Tick(BotHands& hands, float)
{
    // Attach comes last, once the stage and the island are there, and before Finish, which reads
    // the agent's pack.
    if (!_outcome.empty() || !_runner.Spec() || !_runner.Island() || !_runner.Island()->Built() || !Attach())
        return;
    if (_runner.State->Outcome != StageOutcome::Playing)
        return Finish();
    if (!_isReady)
    {
        // Asked again each frame until it reports that it is done; play begins with the frame
        // after that.
        _isReady = _mind->Index.IndexReady(_mind->World(), *_runner.Spec());
        return;
    }
    const Moment m = Look(hands);
    if (m.Spec.Realm == Realm::FarIsles)
        _mind->Isles.ReadWhenDue(m.World, m.Now);
    // The far isles are read above this line, so that can go on before the stage has started.
    if (!_runner.State->Started)
        return;
    // Comes before the check for being down, so a bot that is down still sends its commands.
    TestSwitches(m);
    if (RestIfDown())
        return;
    Play(m);
    // Must follow Play: it can take away a sprint that some concern asked for, but can't start
    // one.
    hands.Sprint &= _mind->Senses.MaySprint();
    _mind->Watchers.Guard(m);
    _mind->Aim.NoteYaw(hands, m.Now);
    if (m.Spec.Realm == Realm::FarIsles)
        _mind->Watchers.SendPitch(m);
}

// One frame of choices, the most pressing first. Requests for crafting go out before the defence,
// so they aren't held up by danger. When Defend takes the frame, or the bot has to keep quiet, no
// job is chosen or worked on.
void CraftBotPilot::Play(const Moment& m)
{
    Feel(m);
    _mind->Senses.Update(m);
    _mind->Plan.Update(m);
    _mind->Crafting.Requests(m);
    _mind->Stalkers.WatchSilent(m);
    if (_mind->Defence.Defend(m))
        return;
    if (_mind->Listener.Hushed())
    {
        _mind->Task.Wait(m.Now);
        return m.LookAround(18.0f);
    }
    _mind->Jobs.Choose(m);
    _mind->Jobs.Work(m);
}

/// What has changed around it since the last frame.
void CraftBotPilot::Feel(const Moment& m)
{
    constexpr float Still = 0.05f;
    // The exchange stores the new value and hands back the old, so this holds only in the frame in
    // which the time of day changes.
    if (std::exchange(_part, m.Clock.Part) != m.Clock.Part)
        ForgetSkips();
    if (glm::distance(std::exchange(_lastFeet, m.Feet), m.Feet) > Still)
        _mind->_stillSince = m.Now;
    const int arrows = m.Has(Item::Arrow);
    // A fall in the count is taken for shots: from 12 to 10 adds 2, while going from 10 to 15 adds
    // none.
    _mind->Tally.Shots += std::max(0, std::exchange(_lastArrows, arrows) - arrows);
    _mind->Stations.Update(m);
    _mind->Watchers.ForgetWatcher(m.Now);
    if (m.Spec.Realm != Realm::FarIsles)
        return;
    _mind->Isles.Update(m);
    _mind->Towers.Update();
    _mind->Stalkers.Update(m);
}

/// With each time of day everything is worth another try.
void CraftBotPilot::ForgetSkips()
{
    _mind->Task.ForgetSkips();
    _mind->Listener.ForgetSkips();
    _mind->KeepOut.ForgetShut();
    _mind->Rooms.ForgetSkips();
    _mind->Stalkers.ForgetSkips();
    _mind->Refuges.ForgetBad();
}

bool CraftBotPilot::RestIfDown()
{
    const CraftAgent& me = _mind->Me();
    // Leaves here in every frame but the one in which the bot goes down, so the tally and the
    // clearing below happen once for each fall.
    if (std::exchange(_wasDown, me.Down) == me.Down || !me.Down)
        return me.Down;
    ++(me.Taken ? _mind->Tally.Taken : _mind->Tally.Downs);
    _mind->Say("{}", me.Taken ? "taken by Silent Head" : "down");
    // Jobs, holds and half-done actions belong to the body as it was before the fall, and must not
    // go on when it gets up.
    _mind->Drop();
    _mind->Release();
    _mind->Building.NewJob();
    _mind->Escapes.Forget();
    _mind->Listener.Forget();
    _mind->Refuges.Forget();
    _mind->Rooms.Forget();
    _mind->Towers.Forget();
    _mind->Strikes.LetGo();
    _mind->Bow.LetGo();
    return true;
}

void CraftBotPilot::Finish()
{
    // No event may change the tally any more once it is written.
    _listening.clear();
    const CraftAgent& me = _mind->Me();
    _outcome = _mind->Tally.Summary(_runner.State, me.Delivered, me.Pack->Pickaxe());
    Log::Info("[craft-bot] " + _outcome);
}

void CraftBotPilot::TestSwitches(const Moment& m)
{
    // The list is looked at first, so that an empty one takes nothing from the allowance for
    // requests.
    if (_commands.empty() || !_mind->Budget(m.Now))
        return;
    const DebugCommand command = _commands.front();
    // Removed before any answer, so each command is sent once, even if it is refused.
    _commands.erase(_commands.begin());
    m.Me.DebugRpc(command);
    _mind->Say("asked for debug command {}", static_cast<int>(command));
}

// What it hears

void CraftBotPilot::OnResult(ActionResult result, uint32_t request)
{
    // Each concern gets every result and has to pick out its own; BotBuilding, for one, compares
    // the request's number with that of its last block.
    _mind->Digging.OnResult(result, request);
    _mind->Building.OnResult(result, request);
    _mind->Eyes.OnResult(result, request);
    _mind->Crafting.OnResult(result, request);
    _mind->Treasures.OnResult(result, request);
    _mind->Strikes.OnResult(result, request);
    _mind->Bow.OnResult(result, request);
    _mind->Fireballs.OnResult(result, request);
}

// Handles first what matters whoever caused it, then passes the bot's own events to OnMine. One
// event can therefore count in both, as a broken heart does.
void CraftBotPilot::OnStageEvent(const StageEventNet& event)
{
    if (!_mind->_me)    // The connection is lost, and with it the body.
        return;
    constexpr float Nearby = 10.0f;
    // In the finale broken hearts are the Elder's, so the heart that Treasures keeps must not be
    // forgotten for them.
    const bool isFinale = _runner.Spec()->Kind == StageKind::Finale;
    switch (event.Kind)
    {
    case CraftEventKind::TntLit: _mind->Escapes.NoteTnt(Cell::Of(event.At)); break;
    case CraftEventKind::IcicleCrack: _mind->Escapes.NoteCrack(event.At); break;
    case CraftEventKind::IcicleFell: _mind->Escapes.NoteFall(event.At); break;
    case CraftEventKind::ListenerRoar: _mind->Listener.NoteRoar(event); break;
    case CraftEventKind::SonicBoom:
    case CraftEventKind::ListenerGone: _mind->Listener.RoarIsOver(); break;
    case CraftEventKind::HeartBroken:
        if (!isFinale)
            _mind->Treasures.ForgetHeart();
        break;
    case CraftEventKind::FireballReturned: _mind->Fireballs.MarkReturned(event.Mob); break;
    case CraftEventKind::FireballBurst:
    case CraftEventKind::OrbBroken: _mind->Fireballs.ForgetFire(event.Mob); break;
    case CraftEventKind::TorchSnuffed:
        if (isFinale && glm::distance(event.At, _mind->Feet()) < Nearby)
            _mind->Stalkers.NoteDark();
        break;
    case CraftEventKind::ElderRises: _mind->Say("the Elder: ElderRises"); break;
    case CraftEventKind::ElderFalls: _mind->Say("the Elder: ElderFalls"); break;
    case CraftEventKind::ElderGone: _mind->Say("the Elder: ElderGone"); break;
    default: break;
    }
    if (_mind->IsMine(event))
        OnMine(event);
}

// Keeps the tally, and tells Isles whenever the body has been moved in one jump, as by a gate, a
// fruit or an eye.
void CraftBotPilot::OnMine(const StageEventNet& event)
{
    BotTally& tally = _mind->Tally;
    switch (event.Kind)
    {
    case CraftEventKind::WatcherAngry: _mind->Watchers.NoteAngry(event.Mob); break;
    case CraftEventKind::WailerAims: _mind->Refuges.NoteAim(event.Mob); break;
    case CraftEventKind::HeartBroken:
        if (_runner.Spec()->Kind == StageKind::Finale)
        {
            // The finale has several hearts, which are counted; elsewhere a flag is enough, and
            // the exchange makes the bot speak of it only once.
            ++tally.Hearts;
            _mind->Say("broke one of the Elder's hearts ({} left)", event.Detail().HeartsLeft());
        }
        else if (!std::exchange(tally.HeartBroken, true))
            _mind->Say("broke Silent Head's heart");
        break;
    case CraftEventKind::FireballReturned:
        ++tally.Returned;
        _mind->Say("struck a fireball back");
        break;
    case CraftEventKind::Withered:
        ++tally.Withered;
        _mind->Say("withered by creature {}", event.Mob);
        break;
    case CraftEventKind::PlayerBack: _mind->Isles.Teleported("coming back"); break;
    case CraftEventKind::VoidTook:
        ++tally.VoidFalls;
        _mind->Say("the void took me ({} crystal(s) lost)", event.Detail().Crystals());
        break;
    case CraftEventKind::GatewayUsed:
        ++tally.Gates;
        _mind->Isles.Teleported("a far gate");
        break;
    case CraftEventKind::EchoBlink:
        ++tally.Blinks;
        _mind->Isles.Teleported("an echo fruit");
        break;
    case CraftEventKind::EyeLanded:
        // The hold ends whether the eye has carried the bot or was lost; only the former counts as
        // a journey.
        _mind->Release();
        if (event.Detail().EyeLost())
        {
            _mind->Say("the Watcher's eye was lost");
            break;
        }
        ++tally.Eyes;
        _mind->Isles.Teleported("a Watcher's eye");
        break;
    case CraftEventKind::Floated: ++tally.Floats; break;
    case CraftEventKind::OrbBroken: ++tally.Orbs; break;
    default: break;
    }
}

}
