/*
 * Keeps the half of a network session that server and client share: the table of spawned objects
 * by id, the list of changed ones, and the outbox that Send hands to the transport. Operations
 * reserved for the server only log an error here. Objects leave through Despawn, which End repeats
 * until the table is empty.
 */
#include "engine/net/NetSession.h"

#include "base/LogOutput.h"
#include "engine/net/NetManager.h"

namespace Zuvo
{

namespace
{

void RefuseToClient(const char* what)
{
    LogLine(LogLevel::Error, std::string("Only the server ") + what + " networked objects.");
}

}

NetSession::NetSession(NetManager& manager, std::unique_ptr<Transport> transport)
    : _manager(manager), _transport(std::move(transport)),
      _templates(manager.NetworkTemplates.empty() ? Templates::Names() : manager.NetworkTemplates)
{
}

void NetSession::Send()
{
    _transport->Send(_out);
}

std::vector<NetObject*> NetSession::Objects() const
{
    std::vector<NetObject*> objects;
    for (const auto& [id, object] : _objects)
        objects.push_back(object);
    return objects;
}

void NetSession::Spawn(NetObject&, uint64_t)
{
    RefuseToClient("spawns");
}

void NetSession::ChangeOwnership(NetObject&, uint64_t)
{
    RefuseToClient("gives away");
}

void NetSession::Show(NetObject&, uint64_t)
{
    RefuseToClient("shows");
}

void NetSession::Hide(NetObject&, uint64_t)
{
    RefuseToClient("hides");
}

void NetSession::Despawn(NetObject& object, bool destroy)
{
    Forget(object);
    object.Leave();
    if (destroy)
        object.Owner().Destroy();
}

void NetSession::Forget(NetObject& object)
{
    _objects.erase(object.ObjectId());
    std::erase(_changed, &object);
}

NetObject* NetSession::Find(uint64_t id) const
{
    const auto found = _objects.find(id);
    return found == _objects.end() ? nullptr : found->second;
}

uint32_t NetSession::TemplatesHash() const
{
    // FNV-1a over the names in order. The <= takes in each closing zero, so "ab", "c" and "a",
    // "bc" are different input.
    uint32_t hash = 2166136261;
    for (const std::string& name : _templates)
        for (size_t i = 0; i <= name.size(); ++i)
            hash = (hash ^ static_cast<uint8_t>(name.c_str()[i])) * 16777619;
    return hash;
}

void NetSession::Handle(NetObject& object, NetStream& call, uint64_t caller, bool fromOwner)
{
    // CallerId answers with this only while the call runs; 0 means that no client's call is being
    // handled.
    _caller = caller;
    object.HandleCall(call, fromOwner);
    _caller = 0;
}

void NetSession::Close(bool discardQueued)
{
    if (!discardQueued)
        Send();
    _transport->Close(discardQueued);
}

void NetSession::End()
{
    while (!_objects.empty())
    {
        // Newest first. Despawn erases the entry and with it the iterator, so each round looks
        // again.
        NetObject& object = *_objects.rbegin()->second;
        Despawn(object, !object.IsPlaced());
    }
}

}
