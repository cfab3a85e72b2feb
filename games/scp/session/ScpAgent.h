#pragma once

#include "base/Allowance.h"
#include "engine/net/NetCall.h"
#include "engine/net/NetVar.h"
#include "games/scp/session/ScpPlayerNet.h"
#include "games/scp/session/ScpRequest.h"
#include "platform/net/player/PlayerComponent.h"

namespace Zuvo::Games::Scp
{

class ScpRunner;

/// A player in a site: what everybody sees of their state, how they move, and what they ask for. Requests name no target: the match
/// knows what is in reach. All players of a session: `ScpRunner::Players`.
class ScpAgent final : public Platform::PlayerComponent
{
public:
    static constexpr float TurnNoticed = 4.0f;    ///< Degrees of looking around that count as being there.

    /// The agent of the player at this device, or none.
    static ScpAgent* Local() { return OfLocalPlayer<ScpAgent>(); }

    NetVar<ScpPlayerNet> Status{*this, "Net"};

    // Requests of the owner
    ServerCall<bool> FlashlightRpc{*this, "FlashlightRpc", &ScpAgent::OnFlashlight, {.Id = 220861145}};
    ServerCall<> BlinkRpc{*this, "BlinkRpc", &ScpAgent::OnBlink, {.Id = 1570353538}};
    ServerCall<bool> NightVisionRpc{*this, "NightVisionRpc", &ScpAgent::OnNightVision, {.Id = 113708080}};
    ServerCall<bool> SprayRpc{*this, "SprayRpc", &ScpAgent::OnSpray, {.Id = 1519545312}};
    ServerCall<> ScreamRpc{*this, "ScreamRpc", &ScpAgent::OnScream, {.Id = 1990167763}};
    ServerCall<> AcidRpc{*this, "AcidRpc", &ScpAgent::OnAcid, {.Id = 429611498}};
    ServerCall<> HideRpc{*this, "HideRpc", &ScpAgent::OnHide, {.Id = 4061706599}};
    ServerCall<> SealRpc{*this, "SealRpc", &ScpAgent::OnSeal, {.Id = 4214715065}};
    ServerCall<> SmashRpc{*this, "SmashRpc", &ScpAgent::OnSmash, {.Id = 3481725166}};
    ServerCall<> PlaceLedRpc{*this, "PlaceLedRpc", &ScpAgent::OnPlaceLed, {.Id = 2888450602}};
    ServerCall<bool> PhoneRpc{*this, "PhoneRpc", &ScpAgent::OnPhone, {.Id = 2922804588}};
    ServerCall<> AnswerRpc{*this, "AnswerRpc", &ScpAgent::OnAnswer, {.Id = 1856701322}};
    ServerCall<> ChalkRpc{*this, "ChalkRpc", &ScpAgent::OnChalk, {.Id = 3779831084}};
    ServerCall<> FlareRpc{*this, "FlareRpc", &ScpAgent::OnFlare, {.Id = 1748141208}};

    /// What became of them; only the owner hears it.
    ClientCall<SiteResult> ResultRpc{*this, "ResultRpc", &ScpAgent::OnResult, {.Id = 704387773}};
    SiteResult LastResult = SiteResult::Ok;
    Event<SiteResult> ResultReceived;

    ScpRunner* Session() const { return _session.Get(); }
    /// Where the player is seen.
    Vec3 Feet() const;

    // On the server, as of the last step that was played
    float ServerYaw = 0.0f;
    bool ServerMoving = false;
    bool ServerSprinting = false;
    double LastActiveAt = -100.0;    ///< By the world's clock.
    void ServerResult(SiteResult result);

    void Spawned() override;
    void Despawned() override;
    void Update() override;
    void Destroyed() override;

private:
    // Requests, on the server
    void Ask(ScpRequest request, bool on = true);
    void OnFlashlight(bool on) { Ask(ScpRequest::Flashlight, on); }
    void OnNightVision(bool on) { Ask(ScpRequest::NightVision, on); }
    void OnPhone(bool on) { Ask(ScpRequest::Phone, on); }
    void OnSpray(bool on) { Ask(ScpRequest::Spray, on); }
    void OnBlink() { Ask(ScpRequest::Blink); }
    void OnScream() { Ask(ScpRequest::Scream); }
    void OnAcid() { Ask(ScpRequest::Acid); }
    void OnHide() { Ask(ScpRequest::Hide); }
    void OnSeal() { Ask(ScpRequest::Seal); }
    void OnSmash() { Ask(ScpRequest::Smash); }
    void OnPlaceLed() { Ask(ScpRequest::PlaceLed); }
    void OnAnswer() { Ask(ScpRequest::Answer); }
    void OnChalk() { Ask(ScpRequest::Chalk); }
    void OnFlare() { Ask(ScpRequest::Flare); }
    void OnResult(SiteResult result);

    void OnServerStepped(const Platform::InputCmd& cmd, bool sprinting);
    void Leave();

    Ref<ScpRunner> _session;
    Subscription _stepped;

    Allowance _requests{6.0, 4.0};
    std::optional<float> _lastYaw;
    float _turned = 0.0f;              ///< Degrees, since turning last counted.
};

}
