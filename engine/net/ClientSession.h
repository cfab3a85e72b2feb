#pragma once

#include "engine/net/NetManager.h"
#include "engine/net/NetSession.h"

namespace Zuvo
{

/// A client's side: builds what the server shows it, in the server's order, and keeps it up to date.
///
/// While a scene is being built everything behind it waits, and so do calls that objects make as they spawn: the server
/// gets them once this client counts as connected.
class ClientSession final : public NetSession
{
public:
    ClientSession(NetManager& manager, std::unique_ptr<Transport> transport);

    bool IsServer() const override { return false; }
    bool IsConnectedClient() const override { return _isPlaying; }
    uint64_t LocalClientId() const override { return _id; }
    int RoundTripMs(uint64_t) const override { return _transport->RoundTripMs(0); }

    void Receive() override;
    void SceneChanged(const std::string& name) override;
    Outbox& Calls() override { return _isPlaying ? _out : _early; }

private:
    void TakeOrdered(std::span<const uint8_t> packet);
    /// False when the rest has to wait.
    bool Take(NetMessage kind, NetStream& s);
    void TakeFast(std::span<const uint8_t> packet, double arrived);

    void EnterScene(NetStream& s);
    void MakeObject(NetStream& s);
    NetObject* FindOrigin(bool isPlaced, uint16_t origin, const Vec3& position, const Quat& rotation);
    void Complete();
    /// The server's data can't be understood: the two builds differ.
    void GiveUp(const std::string& why);

    uint64_t _id = 0;
    NetManager::SceneIdentity _scene;
    bool _isLoading = false;
    bool _isPlaying = false;
    bool _wasAnnounced = false;
    std::vector<uint8_t> _waiting;    ///< Ordered messages behind the scene that is being built.
    Outbox _early;
};

}
