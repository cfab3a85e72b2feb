#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/net/link/Outbox.h"
#include "engine/world/World.h"

namespace Zuvo
{

class NetComponent;
class NetManager;
class NetMember;
class NetSession;

/// The identity of a networked object. Templates and scenes add it first:
///
///     object.Add<NetObject>();
///     object.Add<NetPlayer>();
///
/// Objects of a scene enter the game by themselves, owned by the server. For others the server makes a template, fills it
/// and spawns it; clients make the same template, with all values, behind everything sent before.
class NetObject final : public Component
{
public:
    // Server
    void Spawn(uint64_t owner = 0, bool destroyWithScene = true);
    /// Ignored for what hasn't spawned.
    void Despawn(bool destroy = true);
    void ChangeOwnership(uint64_t clientId);
    void Show(uint64_t clientId);
    void Hide(uint64_t clientId);
    bool IsVisibleTo(uint64_t clientId) const;
    /// Asked for each client at the spawn, and when one joins: before it counts as connected. None: everyone sees it.
    std::function<bool(uint64_t clientId)> VisibilityCheck;

    // Everywhere
    /// Never used twice in a session; stays readable after the end. 0 before the first spawn.
    uint64_t ObjectId() const { return _id; }
    /// 0: the server.
    uint64_t OwnerClientId() const { return _owner; }
    bool IsOwner() const;
    bool IsSpawned() const { return _session != nullptr; }
    bool IsServer() const;
    bool IsClient() const;
    uint64_t CallerId() const;
    /// Part of a scene, not made from a template.
    bool IsPlaced() const { return _isPlaced; }

    template <typename Call>
    void ForEachComponent(const Call& call) const
    {
        for (size_t i = 0; i < _components.size(); ++i)
            if (const Ref<NetComponent> component = _components[i])
                call(*component);
    }

    /// A variable or list as it travels now.
    struct Value
    {
        const char* Name;
        bool ForOwner;    ///< Nobody else gets it.
        std::vector<uint8_t> Bytes;
    };
    /// All of them, to compare machines with each other.
    std::vector<Value> Values() const;

    void Created() override;
    void Destroyed() override;

private:
    friend class ClientSession;
    friend class NetCall;
    friend class NetManager;
    friend class NetMember;
    friend class ServerSession;
    friend class NetSession;

    void Enter(NetSession& session, uint32_t id, uint64_t owner);
    void RaiseSpawned();
    void Leave();
    void RaiseOwnerChanged(uint64_t before, bool gained);
    void MarkChanged();
    size_t IndexOf(const NetComponent& component) const;

    // What travels
    /// Tells apart builds whose members differ.
    uint32_t Layout() const;
    /// Which members to write: what everybody reads, what the owner reads besides, or all.
    enum class Part : uint8_t
    {
        Public,
        Private,
        All
    };
    void WriteValues(NetStream& s, Part part) const;
    void ReadValues(NetStream& s, Part part, uint32_t tick);
    bool HasChanges(Part part) const;
    void WriteChanges(NetStream& s, Part part) const;
    void ReadChanges(NetStream& s, uint32_t tick);
    void ForgetChanges();
    /// Once a tick: fast variables that have come to rest count as changed once more, to travel reliably. True while some
    /// haven't.
    bool SettleFast();
    void ReadFast(NetStream value, size_t member, uint32_t tick);
    void HandleCall(NetStream& s, bool fromOwner);

    NetManager& Manager() const;

    NetSession* _session = nullptr;
    uint32_t _id = 0;
    uint64_t _owner = 0;
    /// The name that the object has while it is made.
    std::string _template;
    /// Index of its template in the session's list, or of the object in its scene.
    uint16_t _origin = 0;
    bool _isPlaced = false;
    LinkSet _observers = 0;
    /// Waits in the session for the next tick.
    bool _changed = false;
    std::vector<Ref<NetComponent>> _components;
    std::vector<NetMember*> _members;
};

}
