#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/net/NetStream.h"
#include "games/gloamforge/logic/stage/shared/CraftWire.h"

namespace Zuvo::Games::Gloamforge
{

enum class Ask : uint8_t { StartMine, Break, Place, Craft, Smelt, Eat, Deposit, Attack, Interact, Wear, Throw, Debug };

/// For those who try a stage out, in debug builds. The numbers travel.
enum class DebugCommand : uint8_t
{
    LastNight = 1,
    Listener,      ///< Comes up beside whoever asks.
    NextNight,
    HeartsLeft,    ///< All but one of the finale's hearts are broken.
    CrystalsIn,
    Kit,           ///< Everything that the far isles take.
    Elder
};

/// What a player asks the server to do, and when: before their body's step of that number. Ground changes under those who dig and
/// build, so the server does both in the order in which they happened on the player's phone.
struct PlayerRequest
{
    static constexpr double Burst = 10.0, PerSecond = 8.0;    ///< The player's allowance.

    uint32_t Number = 0;    ///< Counted from 1.
    uint32_t Step = 0;
    Ask What{};
    uint8_t Thing = 0;      ///< The item, the recipe, the debug command, on or off.
    uint8_t Count = 0;
    uint16_t X = 0, Z = 0;
    uint8_t Y = 0;

    Logic::Cell Cell() const { return Logic::CraftWire::CellOf(X, Y, Z); }
    void Serialize(NetStream& s)
    {
        s.Packed(Number);
        s.Packed(Step);
        s.Fields(What, Thing, Count, X, Z, Y);
    }
};

/// The latest requests, oldest first. They travel again with each of the next steps: a lost packet holds nobody up.
struct RequestBatch
{
    static constexpr size_t Most = 8;

    std::vector<PlayerRequest> Requests;

    void Serialize(NetStream& s);
};

/// The server's side: each request once, in order, when the body gets to its step.
class RequestInbox
{
public:
    /// A request, or a copy of it that came with a step and may be ahead of others.
    void Receive(const PlayerRequest& request, double now);
    /// The next request that is due. If the player's steps stop arriving, it is due after 0.3 s anyway.
    std::optional<PlayerRequest> Next(uint32_t step, double now);
    /// A new connection counts from 1 again.
    void Clear() { *this = {}; }

private:
    static constexpr size_t MostWaiting = 32;
    static constexpr double PatienceSeconds = 0.3;

    struct Waiting
    {
        PlayerRequest Request;
        double Since;
    };
    std::vector<Waiting> _waiting;    ///< By number.
    uint32_t _next = 1;
};

}
