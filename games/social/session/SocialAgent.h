#pragma once

#include <vector>

#include "base/Allowance.h"
#include "engine/net/NetCall.h"
#include "engine/net/NetVar.h"
#include "platform/net/player/PlayerComponent.h"
#include "platform/net/session/WorldList.h"

namespace Zuvo::Games::Social
{

class SocialSpaceRunner;

/// What makes a player a visitor: they sit and show how they feel. All see it, the server decides.
class SocialAgent final : public Platform::PlayerComponent
{
public:
    /// The character of a social space. Others add their own components after it.
    static void Build(Object& character);

    /// Every character in the game, in the order of their spawn.
    static const std::vector<SocialAgent*>& All() { return Platform::WorldList<SocialAgent>::Here(); }
    /// The agent of the player at this device, or none.
    static SocialAgent* Local() { return OfLocalPlayer<SocialAgent>(); }

    // Written by the server. The order is part of the protocol
    NetVar<Platform::Emote> EmoteNow{*this, "EmoteNow"};
    NetVar<int8_t> Seat{*this, "Seat", -1};    ///< Which of the runner's seats; −1 standing.

    // The player's wishes. Those that aren't possible are dropped without an answer
    ServerCall<Platform::Emote> EmoteRpc{*this, "EmoteRpc", &SocialAgent::OnEmote};
    ServerCall<int> SitRpc{*this, "SitRpc", &SocialAgent::OnSit};
    ServerCall<> StandRpc{*this, "StandRpc", &SocialAgent::OnStand};

    bool IsSeated() const { return Seat >= 0; }

    void Spawned() override;
    void Despawned() override;
    void Update() override;

private:
    void OnEmote(Platform::Emote emote);
    void OnSit(int seat);
    void OnStand();
    void EndEmote();
    void Show();
    void Sound(const char* id, float volume) const;

    Ref<SocialSpaceRunner> _runner;

    // On the server
    Allowance _sits{20.0, 10.0};    ///< More than fingers can press. The other wishes limit themselves.
    // By the world's clock
    double _emoteUntil = 0.0;
    double _nextEmote = 0.0;
    Vec3 _emoteFrom = Zero;

    Ref<Object> _shadow;

    // As last shown
    Platform::Emote _lastEmote = Platform::Emote::None;
    bool _wasSeated = false;
};

}
