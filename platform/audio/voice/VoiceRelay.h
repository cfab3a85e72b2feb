#pragma once

#include <algorithm>
#include <concepts>
#include <string>
#include <vector>

#include "platform/audio/voice/VoicePacket.h"

namespace Zuvo::Platform
{

/// The player object of a game, as far as voices need it.
template <typename T>
concept SpeakingPlayer = requires(T& player, const VoicePacket& packet, const std::vector<uint64_t>& clients, uint64_t client) {
    { player.OwnerClientId() } -> std::same_as<uint64_t>;
    { player.IsSpawned() } -> std::same_as<bool>;
    { player.Net().IsVisibleTo(client) } -> std::same_as<bool>;
    { player.Connected } -> std::convertible_to<bool>;
    player.HearRpc.To(clients, packet);
};

/// The server's part in voice chat: passes each frame on to those who may hear it, and refuses what isn't a frame or comes too
/// fast. Its state lives as long as the process.
class VoiceRelay
{
public:
    static constexpr double PacketsPerSecond = 30.0;    ///< Speech has 25.
    static constexpr double Burst = 40.0;               ///< How many may come at once, after a hitch.

    /// From a player object that its client has called. `mayHear` is asked for each listener that the rest allows: whether that
    /// client wants voices, and the game lets the two talk.
    template <SpeakingPlayer Player, typename Players, typename MayHear>
    static void Relay(Player& speaker, const VoicePacket& packet, const Players& all, const MayHear& mayHear)
    {
        if (!Accept(speaker.OwnerClientId(), packet))
            return;
        _targets.clear();
        for (const auto& listener : all)
        {
            if (!listener || &*listener == &speaker || !listener->IsSpawned() || !listener->Connected)
                continue;
            const uint64_t client = listener->OwnerClientId();
            if (client != 0 && client != speaker.OwnerClientId() && !std::ranges::count(_targets, client) &&
                speaker.Net().IsVisibleTo(client) && mayHear(*listener))
                _targets.push_back(client);
        }
        if (_targets.empty())
            return;
        speaker.HearRpc.To(_targets, packet);
        ++_relayed;
    }

    /// When a client has gone.
    static void Forget(uint64_t clientId);

    static int Relayed() { return _relayed; }
    static int Dropped() { return _dropped; }
    static std::string Summary();

private:
    static bool Accept(uint64_t clientId, const VoicePacket& packet);

    inline static std::vector<uint64_t> _targets;
    inline static int _relayed = 0;
    inline static int _dropped = 0;
};

}
