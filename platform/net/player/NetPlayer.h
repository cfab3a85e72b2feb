#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "engine/net/NetCall.h"
#include "engine/net/NetVar.h"
#include "engine/physics/CapsuleMove.h"
#include "platform/audio/voice/VoicePacket.h"
#include "platform/avatar/AvatarAnimator.h"
#include "platform/core/ShadowOnly.h"
#include "platform/logic/Cheats.h"
#include "platform/net/player/PredictedMotor.h"
#include "platform/net/session/WorldList.h"

namespace Zuvo::Platform
{

struct PlayerIdentity;

enum class InputKind : uint8_t
{
    Unknown,
    Touch,
    KeyboardMouse,
    Gamepad,
    Bot
};

/// A player in a game: who it is, how it looks, its voice. The game's own player component sits on the same object.
class NetPlayer final : public NetComponent
{
public:
    /// Gives a player template what all of them have: identity, body, movement, and the child that shows the figure. The game
    /// adds its own components after it.
    static void Build(Object& object, const CharacterBody& body = {});

    // Written by the server
    NetVar<FixedText<64>> UserId{*this, "UserId"};
    NetVar<FixedText<64>> DisplayName{*this, "DisplayName"};
    NetVar<FixedText<32>> ClanTag{*this, "ClanTag"};
    NetVar<FixedText<64>> AvatarPacked{*this, "AvatarPacked"};
    NetVar<InputKind> Input{*this, "Input"};
    /// False while the player has dropped and may still come back.
    NetVar<bool> Connected{*this, "Connected", true};

    /// On the server, before the object spawns.
    void ServerInit(const PlayerIdentity& identity);

    const std::string& UserIdString() const;
    /// "[ABC] Sara", or the name alone.
    const std::string& NameWithTag() const;
    bool IsBot() const { return Input == InputKind::Bot; }

    // On the same object
    PredictedMotor* Motor() const { return _motor.Get(); }
    AvatarRig* Rig() const { return _rig.Get(); }
    AvatarAnimator* Animator() const { return _animator.Get(); }
    /// Where the player is seen.
    Object& Shown() const;

    /// Metres a second of what carries the player: their legs don't walk for that.
    Vec3 Carried{0.0f};

    // Calls
    /// The player wants to go: the end of the connection is no accident then.
    ServerCall<> LeaveRpc{*this, "LeaveRpc", &NetPlayer::OnLeave};
    ServerCall<Logic::CheatOp> CheatRpc{*this, "CheatRpc", &NetPlayer::OnCheat};
    /// Usable kinds, those switched on, and the answer to an operation.
    ClientCall<Logic::CheatFlags, Logic::CheatFlags, Logic::CheatOp, Logic::CheatAnswer> CheatStateRpc{*this, "CheatStateRpc",
                                                                                                    &NetPlayer::OnCheatState};
    ServerCall<VoicePacket> SpeakRpc{*this, "SpeakRpc", &NetPlayer::OnSpeak, {.How = Delivery::Fast}};
    ClientCall<VoicePacket> HearRpc{*this, "HearRpc", &NetPlayer::OnHear, {.How = Delivery::Fast}};

    /// As the worker said last; known to the player's own client alone.
    Logic::CheatFlags CheatsUsable = Logic::CheatFlags::None;
    Logic::CheatFlags CheatsOn = Logic::CheatFlags::None;

    // Those of the world whose frame is running
    /// The player at this device, once there is an object for them.
    static NetPlayer* Local();
    /// In the order of their spawn.
    static const std::vector<NetPlayer*>& All() { return WorldList<NetPlayer>::Here(); }
    static NetPlayer* Find(std::string_view userId);

    inline static Event<NetPlayer&> LocalSpawned;
    inline static Event<NetPlayer&> AnySpawned;
    inline static Event<NetPlayer&> AnyDespawned;
    inline static Event<NetPlayer&> ServerLeaveRequested;
    inline static Event<NetPlayer&, Logic::CheatOp> ServerCheatRequested;
    inline static std::function<void(NetPlayer&, Logic::CheatOp, Logic::CheatAnswer)> CheatAnswered;
    /// When a session is over. Everybody is unsubscribed from the five events above.
    static void ResetStatics();

    void Spawned() override;
    void Despawned() override;
    void GainedOwnership() override;
    void Update() override;

private:
    void OnLeave() { ServerLeaveRequested.Raise(*this); }
    void OnCheat(Logic::CheatOp op) { ServerCheatRequested.Raise(*this, op); }
    void OnCheatState(Logic::CheatFlags usable, Logic::CheatFlags on, Logic::CheatOp op, Logic::CheatAnswer answer);
    void OnSpeak(const VoicePacket& packet);
    void OnHear(const VoicePacket& packet);
    void BecomeLocal();
    void RebuildAvatar();
    /// Players may walk through each other's cameras.
    void MakeWayForCamera();

    Ref<PredictedMotor> _motor;
    Ref<AvatarRig> _rig;
    Ref<AvatarAnimator> _animator;
    ShadowOnly _inCamera;
    Vec3 _lastPosition = Zero;
    bool _isLocal = false;
    std::vector<Subscription> _listening;
    mutable std::string _userId;
    mutable std::string _nameWithTag;
};

}
