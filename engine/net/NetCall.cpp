/*
 * Registers a component's remote calls and opens the messages that carry them. Each BeginTo method
 * checks whether this side may send and to whom; Begin then writes the address, Send adds the
 * arguments, and End closes the message. A null message means that nothing is sent.
 */
#include "engine/net/NetCall.h"

#include <stdexcept>

#include "base/LogOutput.h"
#include "engine/net/NetSession.h"
#include "engine/world/Guarded.h"

namespace Zuvo
{

namespace
{

// FNV-1a, so that both ends get the same id from the same name. Without the cast, bytes from 128
// up would hash differently where char is signed.
uint32_t HashOf(std::string_view name)
{
    uint32_t hash = 2166136261;
    for (const char c : name)
        hash = (hash ^ static_cast<uint8_t>(c)) * 16777619;
    return hash;
}

}

NetCall::NetCall(NetComponent& component, const char* name, const CallOptions& options, bool toServer, Handler handler)
    : _component(component), _name(name), _id(options.Id ? options.Id : HashOf(name)), _how(options.How), _toServer(toServer),
      _fromAnyone(options.FromAnyone), _handler(std::move(handler))
{
    // Ids need to differ only within a component, for messages name the component too. Throwing
    // before push_back leaves no pointer to a call that was never finished.
    for (const NetCall* other : component._calls)
        if (other->_id == _id)
            throw std::logic_error(std::string(name) + " and " + other->_name + " have the same call id.");
    component._calls.push_back(this);
}

std::string Describe(const NetCall& call)
{
    return TypeName(typeid(call._component)) + "." + call._name;
}

NetStream* NetCall::Refuse(const char* why) const
{
    LogLine(LogLevel::Error, Describe(*this) + " was not sent: " + why + ".");
    return nullptr;
}

NetStream* NetCall::Begin(LinkSet to)
{
    NetObject& net = _component.Net();
    // End asks for Calls again, so the session must not change its outbox in between.
    NetStream& message = net._session->Calls().Begin(NetMessage::Call, _how, to);
    uint64_t id = net.ObjectId();
    size_t component = net.IndexOf(_component);
    message.Packed(id);
    message.Packed(component);
    message.Fields(_id);
    return &message;
}

NetStream* NetCall::BeginToServer()
{
    const NetObject& net = _component.Net();
    if (!net.IsSpawned())
        return Refuse("its object is in no game");
    if (net.IsServer())
        return Refuse("this is the server");
    if (!net.IsOwner() && !_fromAnyone)
        return Refuse("only the owner may");
    return Begin(LinkBit(0));
}

NetStream* NetCall::BeginTo(const uint64_t* clients, size_t count)
{
    const NetObject& net = _component.Net();
    if (!net.IsSpawned())
        return Refuse("its object is in no game");
    if (!net.IsServer())
        return Refuse("only the server may");
    const LinkSet links = net._session->LinksTo(net, clients, count);
    // Having nobody to send to is no error and is not logged.
    return links ? Begin(links) : nullptr;
}

NetStream* NetCall::BeginToOwner()
{
    const uint64_t owner = _component.Net().OwnerClientId();
    return BeginTo(&owner, 1);
}

NetStream* NetCall::BeginToAll()
{
    const NetObject& net = _component.Net();
    if (!net.IsSpawned() || !net.IsServer())
        return BeginTo(nullptr, 0);
    const LinkSet links = net._session->LinksToAll(net);
    return links ? Begin(links) : nullptr;
}

void NetCall::End()
{
    if (!_component.Net()._session->Calls().End())
        Refuse("it is too long for its delivery");
}

}
