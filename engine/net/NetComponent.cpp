/*
 * Ties networked variables and lists to the NetObject they share. A component finds that object on
 * first use and keeps it; its members register while the component is constructed, so their
 * declaration order becomes the order in which NetObject later numbers them. Writers ask MayWrite
 * first, then report through MarkChanged.
 */
#include "engine/net/NetComponent.h"

#include <stdexcept>

#include "base/LogOutput.h"
#include "engine/net/NetManager.h"
#include "engine/world/Guarded.h"

namespace Zuvo
{

void NetComponent::OwnerChanged(uint64_t, uint64_t) {}

NetObject& NetComponent::Net() const
{
    if (!_net)
        _net = Owner().GetInParents<NetObject>();
    if (!_net)
        throw std::logic_error(TypeName(typeid(*this)) + " needs a NetObject on its object, added first.");
    return *_net;
}

double NetComponent::ServerTime() const
{
    const NetManager* manager = NetManager::In(InWorld());
    return manager ? manager->ServerTime() : Clock::Real();
}

double NetComponent::LocalTime() const
{
    const NetManager* manager = NetManager::In(InWorld());
    return manager ? manager->LocalTime() : Clock::Real();
}

NetMember::NetMember(NetComponent& component, const char* name, ReadBy readers, Delivery how, size_t valueSize)
    : _component(component), _name(name), _valueSize(static_cast<uint32_t>(valueSize)), _readers(readers), _how(how)
{
    // Sixteen of the 255 bytes stay free for the address: a value of 239 bytes passes, one of 240
    // throws.
    if (how == Delivery::Fast && valueSize > FastSize - 16)
        throw std::logic_error(std::string(name) + " is too long for fast delivery.");
    for (const NetMember* other : component._members)
        if (std::string_view(other->_name) == name)
            throw std::logic_error("Two members of a networked component are called " + std::string(name) + ".");
    component._members.push_back(this);
}

std::string Describe(const NetMember& member)
{
    return TypeName(typeid(member._component)) + "." + member._name;
}

bool NetMember::MayWrite() const
{
    // Without _net the object is outside a session, so first values can be set on any machine.
    if (!_net || _net->IsServer())
        return true;
    LogLine(LogLevel::Error, Describe(*this) + " is written by the server only.");
    return false;
}

void NetMember::MarkChanged()
{
    // Nothing is marked before the spawn; NetObject::Enter sets _net and starts with clear marks.
    if (!_net)
        return;
    _changed = true;
    _net->MarkChanged();
}

}
