#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/net/NetObject.h"
#include "engine/net/link/Transport.h"

namespace Zuvo
{

/// Raised whenever the meaning of a message changes: clients in the field may be older than the server.
inline constexpr uint32_t NetProtocol = 1;

/// One stay in one game, as its server or as a client: everything that ends with it. The manager makes a new one for each.
class NetSession
{
public:
    NetSession(NetManager& manager, std::unique_ptr<Transport> transport);
    virtual ~NetSession() = default;

    virtual bool IsServer() const = 0;
    virtual bool IsConnectedClient() const { return false; }
    virtual uint64_t LocalClientId() const { return 0; }
    uint64_t CallerId() const { return _caller; }
    virtual int RoundTripMs(uint64_t clientId) const = 0;

    // The frame
    virtual void Receive() = 0;
    virtual void Send();
    virtual void SceneChanged(const std::string& name) = 0;
    /// The link is gone, with the reason if the server gave one.
    bool HasEnded() const { return _hasEnded; }
    const std::string& Reason() const { return _reason; }

    // Objects. Those of them that change something are the server's; a client logs and ignores them.
    std::vector<NetObject*> Objects() const;
    virtual void Spawn(NetObject& object, uint64_t owner);
    virtual void Despawn(NetObject& object, bool destroy);
    virtual void ChangeOwnership(NetObject& object, uint64_t clientId);
    virtual void Show(NetObject& object, uint64_t clientId);
    virtual void Hide(NetObject& object, uint64_t clientId);
    virtual bool IsVisibleTo(const NetObject&, uint64_t) const { return true; }
    void AddChanged(NetObject& object) { _changed.push_back(&object); }

    // Calls
    /// The links to those of the clients that have joined and see the object.
    virtual LinkSet LinksTo(const NetObject&, const uint64_t*, size_t) const { return 0; }
    virtual LinkSet LinksToAll(const NetObject&) const { return 0; }
    /// Where calls go.
    virtual Outbox& Calls() { return _out; }

    /// Says goodbye to the other side. Whoever holds the transport waits for it.
    void Close(bool discardQueued);
    /// Everything leaves the game; what was made for it is destroyed.
    virtual void End();
    std::unique_ptr<Transport> TakeTransport() { return std::move(_transport); }

protected:
    void Forget(NetObject& object);
    NetObject* Find(uint64_t id) const;
    uint32_t TemplatesHash() const;
    void Handle(NetObject& object, NetStream& call, uint64_t caller, bool fromOwner);

    NetManager& _manager;
    std::unique_ptr<Transport> _transport;
    Outbox _out;
    std::vector<std::string> _templates;
    std::map<uint64_t, NetObject*> _objects;    ///< In the order of their spawn.
    std::vector<NetObject*> _changed;           ///< With something for the next tick.
    uint64_t _caller = 0;
    bool _hasEnded = false;
    std::string _reason;
};

}
