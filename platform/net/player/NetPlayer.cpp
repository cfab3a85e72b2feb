#include "platform/net/player/NetPlayer.h"

#include <algorithm>

#include "engine/graphics/Camera.h"
#include "platform/audio/voice/NetVoiceTransport.h"
#include "platform/audio/voice/VoiceRelay.h"
#include "platform/avatar/AvatarFactory.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/net/GameRunner.h"
#include "platform/net/server/SessionPlayers.h"

namespace Zuvo::Platform
{

using Logic::CheatAnswer;
using Logic::CheatFlags;
using Logic::CheatOp;
namespace CheatRules = Logic::CheatRules;

namespace
{

constexpr size_t NameBytes = 60;
constexpr size_t TagBytes = 28;

InputKind KindOf(const PlayerIdentity& identity)
{
    if (identity.IsBot)
        return InputKind::Bot;
    return identity.InputType == "touch"            ? InputKind::Touch
           : identity.InputType == "gamepad"        ? InputKind::Gamepad
           : identity.InputType == "keyboard_mouse" ? InputKind::KeyboardMouse
                                                    : InputKind::Unknown;
}

}

void NetPlayer::Build(Object& object, const CharacterBody& body)
{
    object.SetLayer(ZuvoLayers::Player());
    object.Add<NetObject>();
    object.Add<CharacterController>(body);
    object.Add<PredictedMotor>().Visual = object.AddChild("Visual");
    object.Add<NetPlayer>();
}

void NetPlayer::ServerInit(const PlayerIdentity& identity)
{
    UserId = identity.UserId;
    DisplayName = CutUtf8(identity.DisplayName, NameBytes);
    ClanTag = CutUtf8(identity.ClanTag, TagBytes);
    AvatarPacked = identity.Avatar.Pack();
    Input = KindOf(identity);
}

const std::string& NetPlayer::UserIdString() const
{
    if (_userId.empty())
        _userId = UserId->ToString();
    return _userId;
}

const std::string& NetPlayer::NameWithTag() const
{
    if (_nameWithTag.empty())
        _nameWithTag = ClanTag->IsEmpty() ? DisplayName->ToString() : "[" + ClanTag->ToString() + "] " + DisplayName->ToString();
    return _nameWithTag;
}

Object& NetPlayer::Shown() const
{
    return _motor && _motor->Visual ? *_motor->Visual : Owner();
}

NetPlayer* NetPlayer::Local()
{
    const auto found = std::ranges::find(All(), true, &NetPlayer::_isLocal);
    return found == All().end() ? nullptr : *found;
}

NetPlayer* NetPlayer::Find(std::string_view userId)
{
    const auto found = std::ranges::find_if(All(), [&](const NetPlayer* player) { return player->UserId->View() == userId; });
    return found == All().end() ? nullptr : *found;
}

void NetPlayer::Spawned()
{
    const auto forgetName = [this](const auto&, const auto&) { _nameWithTag.clear(); };
    _nameWithTag.clear();
    _listening.clear();
    _listening.push_back(DisplayName.Changed.Subscribe(forgetName));
    _listening.push_back(ClanTag.Changed.Subscribe(forgetName));
    _listening.push_back(AvatarPacked.Changed.Subscribe([this](const auto&, const auto&) { RebuildAvatar(); }));

    _motor = Owner().Get<PredictedMotor>();
    WorldList<NetPlayer>::Add(*this);
    RebuildAvatar();
    if (IsClient() && IsOwner())
        BecomeLocal();
    AnySpawned.Raise(*this);
}

void NetPlayer::GainedOwnership()
{
    if (!_isLocal)
        BecomeLocal();
}

void NetPlayer::BecomeLocal()
{
    for (NetPlayer* player : All())
        player->_isLocal = player == this;
    if (_animator)
        _animator->Local = true;
    LocalSpawned.Raise(*this);
    CheatRpc(CheatOp::State);
}

void NetPlayer::Despawned()
{
    _listening.clear();
    WorldList<NetPlayer>::Remove(*this);
    _isLocal = false;
    AnyDespawned.Raise(*this);
}

void NetPlayer::ResetStatics()
{
    LocalSpawned = {};
    AnySpawned = {};
    AnyDespawned = {};
    ServerLeaveRequested = {};
    ServerCheatRequested = {};
}

void NetPlayer::RebuildAvatar()
{
    if (_rig)
    {
        _rig->Owner().SetActive(false);
        _rig->Owner().Destroy();
    }
    AvatarRig& rig = AvatarFactory::Create(Shown(), AvatarConfig::Unpack(AvatarPacked->View()));
    AvatarAnimator& animator = rig.Owner().Add<AvatarAnimator>();
    animator.Rig = rig;
    animator.Local = IsClient() && IsOwner();
    _rig = rig;
    _animator = animator;
    _lastPosition = Shown().Position();
}

/// What the figure does is read from where it is seen, so it fits every way of moving.
void NetPlayer::Update()
{
    if (!_animator)
        return;
    constexpr float Fastest = 30.0f;    // metres a second: whoever is suddenly elsewhere, as after the app was away, hasn't run there
    const float dt = std::max(static_cast<float>(InWorld().FrameSeconds()), 0.0001f);
    const Vec3 position = Shown().Position();
    const Vec3 velocity = (position - std::exchange(_lastPosition, position)) / dt - Carried;
    _animator->Speed = Approach(_animator->Speed, std::min(std::hypot(velocity.x, velocity.z), Fastest), 10.0f, dt);
    _animator->VerticalSpeed = Approach(_animator->VerticalSpeed, std::clamp(velocity.y, -Fastest, Fastest), 12.0f, dt);
    _animator->Grounded = !_motor || _motor->IsGrounded();
    _animator->Sprinting = _motor && Has(_motor->State().Flags, MotorFlags::Sprinting);
    MakeWayForCamera();
}

void NetPlayer::MakeWayForCamera()
{
    constexpr float Near = 0.65f, Tall = 2.0f;    // metres
    const Camera* const camera = _isLocal ? nullptr : Camera::Main();
    const Vec3 off = camera ? camera->Owner().Position() - Shown().Position() : Vec3(Tall);
    std::hypot(off.x, off.z) < Near && off.y > -Near && off.y < Tall ? _inCamera.Hide(Shown()) : _inCamera.Show();
}

void NetPlayer::OnCheatState(CheatFlags usable, CheatFlags on, CheatOp op, CheatAnswer answer)
{
    CheatsUsable = usable;
    CheatsOn = on;
    if (_motor)
        _motor->SpeedFactor = CheatRules::Has(on, CheatFlags::Speed) ? CheatRules::SpeedFactor : 1.0f;
    if (CheatAnswered)
        CheatAnswered(*this, op, answer);
}

void NetPlayer::OnSpeak(const VoicePacket& packet)
{
    VoiceRelay::Relay(*this, packet, All(), [&](const NetPlayer& listener)
    {
        const GameRunner* runner = GameRunner::Active();
        return SessionPlayers::VoiceClients().contains(listener.OwnerClientId()) &&
               (!runner || runner->VoiceCanHear(UserIdString(), listener.UserIdString()));
    });
}

void NetPlayer::OnHear(const VoicePacket& packet)
{
    NetVoiceTransport::Deliver(UserIdString(), packet);
}

}
