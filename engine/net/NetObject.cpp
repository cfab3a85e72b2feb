/*
 * Gives an object its place in a session and turns its members into bytes and back. Requests such
 * as Spawn or Hide are passed on to the manager or session. Enter collects the components and
 * their members into flat lists, and a position in these lists is the address used by changes,
 * fast values and calls, so both sides must build them alike. Leave detaches the members again but
 * keeps the id and owner readable.
 */
#include "engine/net/NetObject.h"

#include <algorithm>
#include <stdexcept>

#include "engine/net/NetCall.h"
#include "engine/net/NetManager.h"
#include "engine/net/NetSession.h"
#include "engine/world/Guarded.h"

namespace Zuvo
{

void NetObject::Created()
{
    _template = Owner().Name;
    if (Owner().Get<NetComponent>())
        throw std::logic_error(Owner().Name + ": the NetObject is added before any networked component.");
}

void NetObject::Destroyed()
{
    if (_session)
        _session->Despawn(*this, true);
}

NetManager& NetObject::Manager() const
{
    NetManager* manager = NetManager::In(InWorld());
    if (!manager)
        throw std::logic_error("This world has no NetManager.");
    return *manager;
}

void NetObject::Spawn(uint64_t owner, bool destroyWithScene)
{
    Manager().Spawn(*this, owner);
    // The spawn may have been refused for lack of a session; _session tells whether the object is
    // in the game.
    if (_session && !destroyWithScene)
        InWorld().Keep(Owner());
}

void NetObject::Despawn(bool destroy)
{
    // On a client the call does nothing.
    if (_session && IsServer())
        _session->Despawn(*this, destroy);
}

void NetObject::ChangeOwnership(uint64_t clientId)
{
    if (_session && clientId != _owner)
        _session->ChangeOwnership(*this, clientId);
}

void NetObject::Show(uint64_t clientId)
{
    if (_session)
        _session->Show(*this, clientId);
}

void NetObject::Hide(uint64_t clientId)
{
    if (_session)
        _session->Hide(*this, clientId);
}

bool NetObject::IsVisibleTo(uint64_t clientId) const
{
    return _session && _session->IsVisibleTo(*this, clientId);
}

bool NetObject::IsOwner() const
{
    return _session && _session->LocalClientId() == _owner;
}

bool NetObject::IsServer() const
{
    const NetManager* manager = NetManager::In(InWorld());
    return manager && manager->IsServer();
}

bool NetObject::IsClient() const
{
    const NetManager* manager = NetManager::In(InWorld());
    return manager && manager->IsClient();
}

uint64_t NetObject::CallerId() const
{
    return _session ? _session->CallerId() : 0;
}

void NetObject::Enter(NetSession& session, uint32_t id, uint64_t owner)
{
    _session = &session;
    _id = id;
    _owner = owner;
    _observers = 0;
    _components.clear();
    _members.clear();
    Owner().ForEach<NetComponent>([&](NetComponent& component)
    {
        _components.push_back(component);
        // Members follow component by component: if the first has two and the second three, they
        // get indexes 0 to 1 and 2 to 4.
        _members.insert(_members.end(), component._members.begin(), component._members.end());
    });
    for (NetMember* member : _members)
    {
        // From here on the member counts as spawned, and its writes are recorded for sending.
        member->_net = this;
        member->_changed = member->_settles = false;
        member->_unsettled = 0;
        member->_tick = 0;
        // Drops what an earlier session may have left; otherwise old list operations would be sent
        // in this one.
        member->ForgetChanges();
    }
}

void NetObject::RaiseSpawned()
{
    ForEachComponent([](NetComponent& c) { Guarded([&] { c.Spawned(); }, c); });
}

void NetObject::Leave()
{
    // Raised before the members are detached, so handlers still find a spawned object.
    ForEachComponent([](NetComponent& c) { Guarded([&] { c.Despawned(); }, c); });
    for (NetMember* member : _members)
        member->_net = nullptr;
    _session = nullptr;
    _changed = false;
}

void NetObject::RaiseOwnerChanged(uint64_t before, bool gained)
{
    // Two passes: the components have heard OwnerChanged before the first GainedOwnership runs.
    ForEachComponent([&](NetComponent& c) { Guarded([&] { c.OwnerChanged(before, _owner); }, c); });
    if (gained)
        ForEachComponent([](NetComponent& c) { Guarded([&] { c.GainedOwnership(); }, c); });
}

void NetObject::MarkChanged()
{
    // The object enters the session's list once, however many members change while the mark is
    // set.
    if (!_changed)
        _session->AddChanged(*this);
    _changed = true;
}

size_t NetObject::IndexOf(const NetComponent& component) const
{
    // A component that isn't found gives the size of the list, an index that HandleCall refuses.
    const auto found = std::find(_components.begin(), _components.end(), &component);
    return static_cast<size_t>(found - _components.begin());
}

uint32_t NetObject::Layout() const
{
    // An FNV-1a style hash over names and sizes in member order. Renaming, reordering or resizing
    // a member changes it; swapping a type for another of equal size, or changing readers or
    // delivery, doesn't.
    uint32_t hash = 2166136261;
    const auto mix = [&](std::string_view text, uint32_t size)
    {
        for (const char c : text)
            hash = (hash ^ static_cast<uint8_t>(c)) * 16777619;
        hash = (hash ^ size) * 16777619;
    };
    for (const NetMember* member : _members)
        mix(member->_name, member->_valueSize);
    return hash;
}

namespace
{

constexpr bool Belongs(ReadBy readers, auto part)
{
    using Part = decltype(part);
    // For a member with ReadBy::Owner, Public gives true == false and skips it, Private gives
    // false == false and takes it.
    return part == Part::All || (part == Part::Public) == (readers == ReadBy::Everyone);
}

}

std::vector<NetObject::Value> NetObject::Values() const
{
    std::vector<Value> values;
    for (NetMember* member : _members)
    {
        Value& value = values.emplace_back(Value{member->_name, member->_readers == ReadBy::Owner, {}});
        // Writes straight into the new entry, which must be finished before the next emplace_back
        // can move it.
        NetStream s(value.Bytes);
        member->WriteAll(s);
    }
    return values;
}

void NetObject::WriteValues(NetStream& s, Part part) const
{
    // No indexes are written here, so ReadValues must be called with the same part to stay in
    // step.
    for (NetMember* member : _members)
        if (Belongs(member->_readers, part))
            member->WriteAll(s);
}

void NetObject::ReadValues(NetStream& s, Part part, uint32_t tick)
{
    for (NetMember* member : _members)
        if (Belongs(member->_readers, part))
        {
            member->ReadAll(s);
            // Fast values of this tick or an older one are refused from now on.
            member->_tick = tick;
        }
}

bool NetObject::HasChanges(Part part) const
{
    return std::any_of(_members.begin(), _members.end(),
                       [&](const NetMember* m) { return m->IsDue() && Belongs(m->_readers, part); });
}

/// Variables first: whoever hears of a list's change may read them.
void NetObject::WriteChanges(NetStream& s, Part part) const
{
    // The index goes in front of each member's changes, so the reader doesn't depend on this order
    // to find its target.
    for (const bool lists : {false, true})
        for (size_t i = 0; i < _members.size(); ++i)
            if (NetMember& member = *_members[i]; member.IsDue() && Belongs(member._readers, part) && member.IsList() == lists)
            {
                s.Packed(i);
                member.WriteChanges(s);
            }
}

void NetObject::ReadChanges(NetStream& s, uint32_t tick)
{
    // Reads to the end of the stream, which therefore may hold nothing but this object's changes.
    while (s.IsGood() && s.Remaining() > 0)
    {
        size_t index = 0;
        s.Packed(index);
        if (index >= _members.size())
            return s.Fail();
        NetMember& member = *_members[index];
        member._tick = tick;
        // Here the mark means "read in this update". It delays RaiseChanged until the whole update
        // is in, and a member that occurs twice still raises it once.
        member._changed = true;
        Guarded([&] { member.ReadChanges(s); }, member);
    }
    for (NetMember* member : _members)
        if (std::exchange(member->_changed, false))
            Guarded([&] { member->RaiseChanged(); }, *member);
}

void NetObject::ForgetChanges()
{
    for (NetMember* member : _members)
    {
        // A fast variable that is still moving isn't due and keeps its state.
        if (!member->IsDue())
            continue;
        member->_settles = false;
        // A fast variable written again after SettleFast had marked it keeps that change; for
        // reliable members the mark is cleared.
        member->_changed = member->_changed && member->_how == Delivery::Fast;
        member->ForgetChanges();
    }
}

bool NetObject::SettleFast()
{
    bool moves = false;
    for (NetMember* member : _members)
        if (member->_how == Delivery::Fast && (member->_changed || member->_unsettled > 0))
        {
            // With _unsettled at 3 and no new value, three calls leave 2, 1 and 0, and the third
            // sets _settles. A changed variable skips the countdown, which also keeps the unsigned
            // counter from going below 0.
            member->_settles = !member->_changed && --member->_unsettled == 0;
            moves |= !member->_settles;
        }
    return moves;
}

void NetObject::ReadFast(NetStream value, size_t index, uint32_t tick)
{
    if (index >= _members.size())
        return;
    NetMember& member = *_members[index];
    // The signed difference survives the counter's wrap: tick 2 after 4294967295 gives 3 and
    // counts as newer. A repeated tick gives 0 and is dropped.
    if (static_cast<int32_t>(tick - member._tick) <= 0)
        return;
    member._tick = tick;
    member.ReadChanges(value);
    Guarded([&] { member.RaiseChanged(); }, member);
}

void NetObject::HandleCall(NetStream& s, bool fromOwner)
{
    size_t component = 0;
    uint32_t id = 0;
    s.Packed(component);
    s.Fields(id);
    // A component that is gone leaves an empty reference in its place, so the indexes of the
    // others don't shift.
    if (!s.IsGood() || component >= _components.size() || !_components[component])
        return;
    // The direction must fit this machine: a server runs calls meant for the server, a client the
    // others. On the server the sender must also be the owner, unless the call accepts anyone. The
    // first match ends the search; without one the call is dropped silently.
    for (const NetCall* call : _components[component]->_calls)
        if (call->_id == id && call->_toServer == IsServer() && (!call->_toServer || fromOwner || call->_fromAnyone))
            return Guarded([&] { call->_handler(s); }, *call);
}

}
