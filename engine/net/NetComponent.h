#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/net/NetObject.h"

namespace Zuvo
{

class NetCall;
class NetMember;

/// A component whose members are the same on the server and on every client that sees the object: derive from it and
/// declare `NetVar`, `NetList`, `ServerCall` and `ClientCall` members, which register themselves. Its object carries a
/// `NetObject`, added first.
class NetComponent : public Component
{
public:
    // Hooks, on the server and on clients alike
    /// The object has entered the game: all first values of all its components are there, and `IsOwner` is right.
    virtual void Spawned() {}
    /// It leaves the game; everything can still be read.
    virtual void Despawned() {}
    /// The owner's client has changed; 0 is the server.
    virtual void OwnerChanged(uint64_t before, uint64_t now);
    /// On the client that owns it from now on, with all owner-only values there. May follow right after `Spawned`.
    virtual void GainedOwnership() {}

    NetObject& Net() const;
    bool IsServer() const { return Net().IsServer(); }
    bool IsClient() const { return Net().IsClient(); }
    bool IsSpawned() const { return Net().IsSpawned(); }
    /// On the owner's client; on the server for objects without one.
    bool IsOwner() const { return Net().IsOwner(); }
    uint64_t OwnerClientId() const { return Net().OwnerClientId(); }
    uint64_t ObjectId() const { return Net().ObjectId(); }
    /// Seconds on the server's clock, and when a command sent now will be played there. Without a network: the process's time.
    double ServerTime() const;
    double LocalTime() const;
    /// The client whose call is running.
    uint64_t CallerId() const { return Net().CallerId(); }

private:
    friend class NetCall;
    friend class NetMember;
    friend class NetObject;

    mutable Ref<NetObject> _net;
    std::vector<NetMember*> _members;
    std::vector<NetCall*> _calls;
};

/// The readers of a variable or list, besides the server.
enum class ReadBy : uint8_t
{
    Everyone,
    Owner    ///< Never sent to anybody else.
};

/// What a variable and a list have in common: a place in their component, readers, and changes to send.
class NetMember
{
public:
    NetMember(const NetMember&) = delete;
    NetMember& operator=(const NetMember&) = delete;

protected:
    NetMember(NetComponent& component, const char* name, ReadBy readers, Delivery how, size_t valueSize);
    virtual ~NetMember() = default;

    /// Only the server writes, or anybody before the object has entered a game. Logs a refusal.
    bool MayWrite() const;
    /// Sends the change with the next network tick.
    void MarkChanged();
    bool IsSpawned() const { return _net != nullptr; }

private:
    friend class NetObject;
    friend class ServerSession;
    /// `Hero.Coins`
    friend std::string Describe(const NetMember& member);

    /// Ticks without a new value after which a fast variable counts as at rest.
    static constexpr uint8_t SettleTicks = 3;
    /// The longest fast value, with its address.
    static constexpr size_t FastSize = 255;

    virtual void WriteAll(NetStream& s) = 0;
    /// Silently: first values raise no events.
    virtual void ReadAll(NetStream& s) = 0;
    virtual void WriteChanges(NetStream& s) = 0;
    virtual void ReadChanges(NetStream& s) = 0;
    /// After all variables of an update were read.
    virtual void RaiseChanged() {}
    virtual void ForgetChanges() {}
    virtual bool IsList() const { return false; }

    NetComponent& _component;
    const char* _name;
    uint32_t _valueSize;
    ReadBy _readers;
    Delivery _how;

    bool IsDue() const { return _how == Delivery::Fast ? _settles : _changed; }

    // While spawned
    NetObject* _net = nullptr;
    bool _changed = false;

    // Fast variables
    uint8_t _unsettled = 0;    ///< Ticks until the last value is sent once more, reliably.
    bool _settles = false;     ///< With this tick.
    uint32_t _tick = 0;        ///< On clients: of the value held, so that none older replaces it.
};

}
