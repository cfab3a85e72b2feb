// What players ask for, what cheats and debug commands do, and the word that a phone's island stands.

#include <cmath>

#include <fmt/format.h>

#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "games/gloamforge/session/server/CraftRoom.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

// A debug command goes its own way and gets no ServerResult. Any other request gets one, under the
// number it came with, whether it worked or not.
void CraftRoom::Answer(CraftAgent& agent, const PlayerRequest& request)
{
    if (request.What == Ask::Debug)
        return Debug(agent, static_cast<DebugCommand>(request.Thing));
    const ActionResult result = Act(agent, request);
    // Flushing before the answer sends events and state ahead of the result. StartMine skips this,
    // so events it may add wait until TellEvents next runs; _eventsTold remembers where that has
    // to go on.
    if (request.What != Ask::StartMine)
        Flush();
    agent.ServerResult(request.Number, result);
}

ActionResult CraftRoom::Act(CraftAgent& agent, const PlayerRequest& request)
{
    // Players reach and strike from where they are now, not from where the last step saw them.
    WritePose(agent, false, 0.0f);
    const std::string& id = agent.UserId();
    const Cell cell = request.Cell();
    // Thing means something else in each request: an item for Place and Eat, a recipe for Craft
    // and Smelt, on or off for Wear. Count matters to Smelt alone.
    switch (request.What)
    {
    case Ask::StartMine: return Sim->Hands.StartMine(id, cell);
    case Ask::Break: return Sim->Hands.Break(id, cell);
    case Ask::Place: return Sim->Hands.Place(id, cell, static_cast<Item>(request.Thing));
    case Ask::Craft: return Sim->Crafting.Craft(id, static_cast<Recipe>(request.Thing));
    case Ask::Smelt: return Sim->Crafting.Smelt(id, static_cast<Recipe>(request.Thing), request.Count);
    case Ask::Eat: return Sim->Crafting.Eat(id, static_cast<Item>(request.Thing));
    case Ask::Deposit: return Sim->Crystals.Deposit(id);
    case Ask::Attack: return Sim->Strikes.Attack(id);
    case Ask::Interact: return Sim->Hands.Interact(id, cell);
    case Ask::Wear: return Sim->Hands.Wear(id, request.Thing != 0);
    case Ask::Throw: return Sim->Isles.Throw(id, cell);
    // Answer turns debug commands off before they get here. A value that matches no case ends in
    // NotNow as well.
    case Ask::Debug: break;
    }
    return ActionResult::NotNow;
}

void CraftRoom::Flush()
{
    // The order matters. Events go first, because KindOf may need a creature's entry in the
    // runner's list that SyncMobs is about to remove, and because Mirror ends the floating of
    // players who are no longer alive. The report comes last, when the tally has counted every
    // event up to now.
    TellEvents();
    Mirror();
    SyncMobs();
    ReportWhenOver();
}

void CraftRoom::Jumped(const CraftAgent& agent)
{
    // A jump is heard only while the stage runs, and from where the agent is at this moment.
    if (Sim->Running())
        Sim->Listener.Heard(agent.Owner().Position(), agent.UserId());
}

// Cheats

void CraftRoom::CheatGod(const PlayerIdentity& player, bool on)
{
    // Somebody the stage doesn't know is passed over. The flag is not among what Mirror copies, so
    // nothing has to be sent.
    if (CraftPlayer* known = Sim->Find(player.UserId))
        known->Invulnerable = on;
}

bool CraftRoom::CheatItems(const PlayerIdentity& player)
{
    if (!Sim->CheatKit(player.UserId))
        return false;
    // The new items reach the phone through Pack, which Mirror fills. Events, if the kit adds any,
    // wait for the next TellEvents.
    Mirror();
    return true;
}

bool CraftRoom::CheatFinish(const PlayerIdentity& player)
{
    if (!Sim->CheatWin())
        return false;
    Log::Info(fmt::format("[craft] {}: the stages cheat ends stage {} as won (the session pays nobody).", player.DisplayName, Sim->Spec.Stage));
    // Once the outcome is no longer Playing, this also reports it and finishes the runner, all
    // within the cheat's own call.
    Flush();
    return true;
}

// Debug builds

void CraftRoom::Debug([[maybe_unused]] CraftAgent& agent, [[maybe_unused]] DebugCommand what)
{
#ifndef ZUVO_RELEASE
    // Game servers run debug builds too: these need a word at the start, and whoever plays with them is paid nothing.
    if (!Platform::LaunchArgs::Has("-zuvo-debug-commands") || !Sim->Running())
        return;
    // Set before the command is looked at, so one that is unknown or finds nothing to do marks the
    // session too. ReportWhenOver then notes "debug" for all players, not just for whoever asked.
    _debugged = true;
    std::string done;
    switch (what)
    {
    case DebugCommand::LastNight:
        // One second short of dusk, so that night still falls by the stage's own clock: with dusk
        // at 1500 the clock goes to 1499.
        Sim->SkipTo(CraftClock::DuskOf(Sim->Spec, Sim->Spec.Nights) - 1.0f);
        done = "the clock jumps to the last night";
        break;
    // Returns past the lines below: it moves no clock, and it flushes and logs for itself.
    case DebugCommand::Listener: return DebugListener(agent);
    case DebugCommand::NextNight: done = Sim->DebugNextDusk(); break;
    case DebugCommand::HeartsLeft: done = Sim->DebugHeartsLeft(1); break;
    case DebugCommand::CrystalsIn: done = Sim->DebugCrystalsIn(); break;
    case DebugCommand::Kit: done = Sim->DebugIslesKit(agent.UserId()); break;
    case DebugCommand::Elder: done = Sim->DebugElder(); break;
    default: return;
    }
    // The phones' clocks follow the jump.
    _startedAt = Runner.ServerTime() - Sim->Elapsed;
    // Mirror sends the new start along. With server time 1000 and 400 seconds elapsed after the
    // jump, the start becomes 600, and 1000 - 600 gives the 400 again.
    Flush();
    Log::Info(fmt::format("[debug] {}: {} (stage {}).", agent.Player()->NameWithTag(), done, Sim->Spec.Stage));
#endif
}

void CraftRoom::DebugListener(const CraftAgent& agent)
{
    const CraftPlayer* player = Sim->Find(agent.UserId());
    if (!player || !player->Alive())
        return;
    const std::string& name = agent.Player()->NameWithTag();
    const std::optional<Vec3> room = RoomNear(player->Position);
    if (!room)
        return Log::Info(fmt::format("[debug] {}: no room for the Listener near them (stage {}).", name, Sim->Spec.Stage));
    // Copied before the flush, so the log names the place where it came up, whatever happens to it
    // afterwards.
    const Vec3 at = Sim->Listener.Call(*room).Position;
    Flush();
    Log::Info(fmt::format("[debug] {}: the Listener comes up at {:.1f}, {:.1f}, {:.1f} (stage {}).", name, at.x, at.y, at.z, Sim->Spec.Stage));
}

std::optional<Vec3> CraftRoom::RoomNear(const Vec3& feet) const
{
    // Rings from the inside out, eight directions each, so the first hit lies on the nearest ring
    // that has room. At most 32 columns are tried.
    for (int radius = 3; radius <= 6; ++radius)
        for (int eighth = 0; eighth < 8; ++eighth)
        {
            const float angle = static_cast<float>(eighth) * 45.0f * DegToRad;
            // Only x and z grow with the radius: at radius 3 and 45 degrees the point lies about
            // 2.1 away along both. The 0.05 lifts it off the floor, where a rounding error could
            // otherwise pick the cell below the feet.
            const Cell column = Cell::Of(feet + Vec3(std::cos(angle), 0.05f, std::sin(angle)) * Vec3(radius, 1.0f, radius));
            // A negative height means that this column has nowhere to stand.
            if (const int y = Sim->Walking.StandingNear(column.X, column.Y, column.Z, 3, 3); y >= 0)
                return Cell{column.X, y, column.Z}.Feet();
        }
    return std::nullopt;
}

// Islands

void CraftRoom::WorldReady(const CraftAgent& agent, float builtSeconds, float meshedSeconds, bool serversIsland, uint64_t islandHash)
{
    // Noted before the check below, so this client gets no more copies even when Ready turns the
    // word down.
    _copies.Done(agent.OwnerClientId());
    if (!_start.Ready(agent.UserId()))
        return;
    const std::string& name = agent.Player()->NameWithTag();
    // These numbers come from the phone. std::clamp cannot bound a NaN, so that becomes 0 first;
    // 12000 is logged as 9999.
    const auto clean = [](float seconds) { return std::isnan(seconds) ? 0.0f : std::clamp(seconds, 0.0f, 9999.0f); };
    Log::Info(fmt::format("[craft] {}: island ready {:.1f} s after joining (built in {:.1f} s{}, meshed in {:.1f} s); {}.", name,
                          static_cast<float>(Now()) - _start.JoinedAt(agent.UserId()).value_or(0.0f), clean(builtSeconds),
                          serversIsland ? ", the server's, fetched" : "", clean(meshedSeconds),
                          Sim->Started ? "the stage was running" : fmt::format("{} of {} not ready yet", _start.NotReady(), _start.Present())));
    // A different hash is only logged. The player already counts as ready and plays on.
    if (islandHash != _copies.Hash())
        Log::Warn(
            fmt::format("[craft] {}: plays an island other than the server's ({:X} / {:X}): its blocks and crystals may differ from the server's.",
                        name, islandHash, _copies.Hash()));
}

void CraftRoom::SendIsland(uint64_t client, uint64_t theirHash, bool plain)
{
    // Serve counts the copy as soon as it hands out the bytes. When it refuses, the client is sent
    // nothing.
    const WorldCodec::Bytes* const bytes = _copies.Serve(client, plain, Now());
    if (!bytes)
        return;
    // Rounded up, so a remainder gets a part of its own: 9000 bytes make 12999 / 4000 = 3 parts of
    // 4000, 4000 and 1000, while 8000 bytes make just 2.
    const size_t parts = (bytes->size() + IslandCopies::PartBytes - 1) / IslandCopies::PartBytes;
    for (size_t part = 0; part < parts; ++part)
    {
        const auto from = bytes->begin() + static_cast<ptrdiff_t>(part * IslandCopies::PartBytes);
        const auto size = std::min<ptrdiff_t>(IslandCopies::PartBytes, bytes->end() - from);
        Runner.WorldPartRpc.To(client, static_cast<uint16_t>(part), static_cast<uint16_t>(parts), WorldCodec::Bytes(from, from + size));
    }
    Log::Info(fmt::format("[craft] client {}: sent the server's island ({} bytes{}, {} parts, copy {}); its own build was {:X}, the server's {:X}.",
                          client, bytes->size(), WorldCodec::IsDeflated(*bytes) ? " deflated" : plain ? " plain, as asked" : "", parts,
                          _copies.CopiesOf(client), theirHash, _copies.Hash()));
}

}
