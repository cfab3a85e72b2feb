// The phone's side: an island like the server's, its clock, and how all of it looks now.

#include <fmt/format.h>

#include "engine/world/Tasks.h"
#include "games/gloamforge/logic/generation/WorldGen.h"
#include "games/gloamforge/logic/world/ServersIsland.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

namespace
{

// The hash covers the raw cells, so it can be held against the server's WorldHash to tell whether
// both built the same island.
BuiltWorld Build(const StageSpec& spec)
{
    const auto gen = std::make_shared<StageWorld>(WorldGen::Build(spec));
    return {gen, WorldCodec::Hash(gen->World.RawCells())};
}

Task<BuiltWorld> BuildOffThread(StageSpec spec)
{
    const auto build = [spec] { return Build(spec); };
    std::string failure;
    try
    {
        co_return co_await OnThread(build);
    }
    catch (const std::exception& error)
    {
        // A coroutine can't await or hand over work from inside a handler, so only the message is
        // kept here. The second build runs below, on the calling thread, and holds it up until it
        // is done.
        failure = error.what();
    }
    Log::Warn(fmt::format("[craft] stage {}: building the island off the main thread failed ({}); building it here.", spec.Stage, failure));
    co_return Build(spec);
}

}

void CraftRunner::Spawned()
{
    _island = InWorld().FindFirst<IslandBlocks>();
    if (IsServer())
        return;
    _worldReady = false;
    // Edits that arrive before the island is built are passed over here. Nothing is lost by it:
    // BringIsland lays the whole list over the island once it has its world.
    _editsChanged = Edits.Changed.Subscribe([this](const ListChange<BlockEditNet>& change)
    {
        if (_island && _island->Built() && change.What <= ListChange<BlockEditNet>::Kind::Value)
            Guesses.Apply(_island->World(), change.Value.Cell(), change.Value.Block);
    });
    // BringIsland is static and holds a Ref, because this runner may be gone by the time a wait
    // ends. That is why it tests the runner again after its waits.
    if (_island)
        Start(BringIsland(*this));
}

// Needs an island that has its world. Each edit goes through Guesses, as live changes do, so both
// ways treat the player's unconfirmed changes alike.
void CraftRunner::ApplyEdits()
{
    for (const BlockEditNet& edit : Edits)
        Guesses.Apply(_island->World(), edit.Cell(), edit.Block);
}

/// Built here, or fetched when it came out otherwise; then drawn; then the server may hear of it.
Task<> CraftRunner::BringIsland(Ref<CraftRunner> runner)
{
    const StageSpec spec = StageSpec::For(std::max<int>(1, runner->State->Stage));
    runner->_spec = spec;
    const double began = Clock::Real();
    // A player who comes back after a drop has it already.
    if (!runner->_island->Built())
    {
        const BuiltWorld own = co_await BuildOffThread(spec);
        if (!runner || !runner->_island)
            co_return;
        runner->_islandHash = own.Hash;
        const uint64_t theirs = runner->State->WorldHash;
        // A hash of 0 means that the server has named none, and the phone's own build is played.
        // The launch argument forces a fetch even when the hashes agree.
        if (theirs != 0 && (theirs != own.Hash || LaunchArgs::Has("-zuvo-craft-world-sync")))
        {
            Log::Warn(fmt::format("[craft] stage {}: this device's island differs from the server's ({:X} / {:X}); fetching the server's.",
                                  spec.Stage, own.Hash, theirs));
            const bool fetched = co_await FetchIsland(runner, own);
            if (!runner || !runner->_island)
                co_return;
            runner->_hasServersIsland = fetched;
            runner->_islandHash = fetched ? theirs : own.Hash;
        }
        // Comes after the fetch, which writes the server's blocks into this same Gen on another
        // thread. The island must not use the world while that goes on.
        runner->_island->UseWorld(own.Gen, spec);
    }
    runner->ApplyEdits();

    const double built = Clock::Real();
    const Ref<IslandBlocks> island = runner->_island;
    // A vanished island counts as meshed, or this wait would never end.
    const std::function<bool()> isMeshed = [island] { return !island || island->Meshed(); };
    co_await WaitUntil(isMeshed);
    if (!runner)
        co_return;
    runner->_worldReady = true;
    const auto builtSeconds = static_cast<float>(built - began), meshedSeconds = static_cast<float>(Clock::Real() - built);
    Log::Info(fmt::format("[craft] stage {}: the island is ready: built in {:.1f} s{}, meshed in {:.1f} s.", spec.Stage, builtSeconds,
                          runner->_hasServersIsland ? " (the server's, fetched)" : "", meshedSeconds));

    // The player's own agent may appear later than the island, and the report goes through it. The
    // wait also ends when the runner is gone or no longer spawned, so the agent is looked up
    // afresh afterwards.
    const std::function<bool()> isHere = [runner] { return !runner || !runner->IsSpawned() || runner->LocalAgent(); };
    co_await WaitUntil(isHere);
    if (CraftAgent* const agent = runner ? runner->LocalAgent() : nullptr)
        agent->WorldReadyRpc(builtSeconds, meshedSeconds, runner->_hasServersIsland, runner->_islandHash);
}

/// Asks up to three times, and again whenever nothing comes any more. True when the phone's own island now holds the server's blocks.
Task<bool> CraftRunner::FetchIsland(Ref<CraftRunner> runner, BuiltWorld own)
{
    constexpr int AsksMost = 3;
    // Silence of 8 seconds ends one ask, while the 90 seconds count from the first ask and cover
    // all of them. An ask that falls silent at 30 s is followed by another if any is left; one
    // that does so at 91 s is not.
    constexpr double WorldQuiet = 8.0, WorldFetchMost = 90.0;
    const double began = runner->InWorld().Time();
    bool plain = !WorldCodec::InflatesHere();
    for (int asks = 1; asks <= AsksMost; ++asks)
    {
        runner->_arriving.Expect(runner->InWorld().Time());
        runner->WorldRequestRpc(own.Hash, plain);
        const std::function<bool()> isOver = [runner, began]
        {
            if (!runner || runner->_arriving.IsWhole())
                return true;
            const double now = runner->InWorld().Time();
            return now - runner->_arriving.HeardAt() >= WorldQuiet || now - began >= WorldFetchMost;
        };
        co_await WaitUntil(isOver);
        if (!runner)
            co_return false;
        const double seconds = runner->InWorld().Time() - began;
        if (!runner->_arriving.IsWhole())
        {
            if (asks < AsksMost && seconds < WorldFetchMost)
                continue;
            break;
        }

        const WorldCodec::Bytes wire = runner->_arriving.Join();
        const uint64_t expected = runner->State->WorldHash;
        // The copies keep the bytes and the world alive on the other thread, even if the runner
        // goes meanwhile. Gen is shared, so the caller's BuiltWorld sees the blocks laid here.
        const auto lay = [own, wire, expected] { return ServersIsland::Lay(wire, *own.Gen, expected); };
        const bool laid = co_await OnThread(lay);
        if (!runner)
            co_return false;
        const bool deflated = WorldCodec::IsDeflated(wire);
        if (laid)
        {
            Log::Info(fmt::format("[craft] playing the server's island ({} bytes{}, {:.1f} s after the first ask, {} ask(s)).", wire.size(),
                                  deflated ? " deflated" : "", seconds, asks));
            co_return true;
        }
        Log::Warn(fmt::format("[craft] the server's island arrived damaged ({} bytes{}).", wire.size(),
                              deflated ? " deflated: asking for it plain" : ": asking again"));
        // Once a deflated island has failed, every later ask is for a plain one. A failure on the
        // last ask leaves the loop and ends in false.
        plain = plain || deflated;
    }
    Log::Warn(fmt::format("[craft] the server's island never came ({} of {} parts in {:.0f} s): playing this device's own build.",
                          runner->_arriving.Here(), runner->_arriving.Count(), runner->InWorld().Time() - began));
    co_return false;
}

CraftAgent* CraftRunner::LocalAgent() const
{
    const auto found = std::ranges::find_if(_here, [](const CraftAgent* agent) { return agent->IsClient() && agent->IsOwner(); });
    return found == _here.end() ? nullptr : *found;
}

// The clock

float CraftRunner::Elapsed() const
{
    if (!State->Started)
        return 0.0f;
    // ServerTime may still read slightly less than StartedAt, and the lower bound keeps that from
    // giving negative seconds. Once _endedAt is set, it is the answer from then on.
    return _endedAt.value_or(static_cast<float>(std::max(0.0, ServerTime() - State->StartedAt)));
}

ClockReading CraftRunner::Clock() const
{
    if (!_spec)
        return {};
    ClockReading reading = CraftClock::Read(*_spec, Elapsed());
    reading.Darkness = CraftWeather::DayDark(*_spec, reading);
    return reading;
}

// Measures a straight line to the centre of the torch's cell, whatever stands between. Edits hold
// cells as they are now, so a torch that was removed no longer counts. Each call may walk the
// whole list.
bool CraftRunner::IsLit(const Vec3& place) const
{
    constexpr float Reach = 4.0f;    // metres
    const auto lights = [&place](const BlockEditNet& edit)
    { return edit.Block == Block::Torch && glm::distance(edit.Cell().Center(), place) <= Reach; };
    return std::ranges::any_of(Edits, lights);
}

void CraftRunner::LateUpdate()
{
    // UpdateLook reads _spec without a test; BringIsland sets it before giving the island a world.
    if (!IsSpawned() || IsServer() || !_island || !_island->Built())
        return;
    Guesses.Expire(_island->World(), static_cast<float>(InWorld().Time()));
    if (const CraftAgent* agent = LocalAgent())
        _island->Player = agent->Owner().Position();
    UpdateLook(static_cast<float>(InWorld().FrameSeconds()));
}

void CraftRunner::UpdateLook(float dt)
{
    constexpr float VictoryLightens = 0.25f, VictoryDarkness = 0.2f;    ///< a second; the share that is left
    // Elapsed still runs at this moment, and its value is kept once. This has to precede the call
    // of Clock below, so that the clock already stands still in this frame.
    if (State->Outcome != StageOutcome::Playing && !_endedAt)
        _endedAt = Elapsed();
    const bool isWon = State->Outcome == StageOutcome::Victory;
    if (isWon)
        _victoryLight = MoveTowards(_victoryLight, 1.0f, VictoryLightens * dt);
    _look.Clock = Clock();
    // The victory light takes 4 seconds to fill. After 2 of them it is 0.5 and the factor 0.6, so
    // a darkness of 0.8 shows as 0.48; at the end it shows as 0.16. Before the start there is no
    // darkness.
    _look.Darkness = (State->Started ? _look.Clock.Darkness : 0.0f) * Lerp(1.0f, VictoryDarkness, _victoryLight);
    _look.Night = std::max(1, _look.Clock.Night);
    _look.Fog = CraftWeather::FogOn(*_spec, _look.Clock.Night);
    // 3 of 12 crystals fill 0.25. A stage that needs none shows 0 instead of dividing by zero.
    _look.BeaconFill = State->Needed < 1 ? 0.0f : static_cast<float>(State->Delivered) / static_cast<float>(State->Needed);
    _look.BeaconLit = isWon;
}

}
