/*
 * Turns what the server sends into scenes, objects, values and calls on this client. Receive parts
 * the arrivals: reliable packets go through TakeOrdered to Take, fast ones through TakeFast. While
 * _isLoading is set, ordered messages gather in _waiting; SceneChanged clears it, and the next
 * Receive goes on with them. _isPlaying is set once Complete has come for the scene, and _hasEnded
 * stops all further data.
 */
#include "engine/net/ClientSession.h"

#include "base/LogOutput.h"

namespace Zuvo
{

ClientSession::ClientSession(NetManager& manager, std::unique_ptr<Transport> transport) : NetSession(manager, std::move(transport)) {}

void ClientSession::Receive()
{
    // Held messages go before newer arrivals. The queue is emptied first, because another scene
    // among them makes TakeOrdered fill it again from the bytes it is still reading.
    if (!_isLoading && !_waiting.empty())
        TakeOrdered(std::exchange(_waiting, {}));

    const Arrivals& arrivals = _transport->Receive();
    for (const Arrivals::Item& item : arrivals.Items)
        switch (item.What)
        {
        case Arrivals::Item::Kind::Opened:
        {
            uint32_t protocol = NetProtocol, templates = TemplatesHash();
            NetStream& s = _out.Begin(NetMessage::Join, Delivery::Reliable, LinkBit(0));
            s.Fields(protocol, templates);
            s.Value(_manager.ConnectionData);
            _out.End();
            break;
        }
        case Arrivals::Item::Kind::Data:
            // Nothing that arrives after the end can replace the reason already given.
            if (_hasEnded)
                break;
            if (item.How == Delivery::Reliable)
                TakeOrdered(arrivals.Content(item));
            else
                TakeFast(arrivals.Content(item), item.At);
            break;
        case Arrivals::Item::Kind::Closed:
            // The reason may wait behind a scene that is still being built.
            ForEachMessage(_waiting, [&](NetMessage kind, std::span<const uint8_t> content, auto)
            {
                if (kind == NetMessage::Refused)
                    NetStream(content).Value(_reason);
                return true;
            });
            _hasEnded = true;
            break;
        }
}

void ClientSession::TakeOrdered(std::span<const uint8_t> packet)
{
    if (_isLoading)
    {
        _waiting.insert(_waiting.end(), packet.begin(), packet.end());
        return;
    }
    const bool isWhole = ForEachMessage(packet, [&](NetMessage kind, std::span<const uint8_t> content, std::span<const uint8_t> rest)
    {
        NetStream s(content);
        const bool goesOn = Take(kind, s);
        if (!s.IsGood())
            GiveUp("a message can't be read");
        // Keeps only what follows the scene message, which itself has been taken.
        if (!goesOn)
            _waiting.assign(rest.begin(), rest.end());
        return goesOn && !_hasEnded;
    });
    if (!isWhole)
        GiveUp("a packet is damaged");
}

bool ClientSession::Take(NetMessage kind, NetStream& s)
{
    uint32_t id = 0;
    // Callers pass id first: reading fills it, and the lookup then uses it. The other fields are
    // read even when there is no such object.
    const auto find = [&](auto& first, auto&... fields)
    {
        s.Fields(first, fields...);
        return Find(id);
    };

    switch (kind)
    {
    case NetMessage::Refused:
        s.Value(_reason);
        _hasEnded = true;
        break;
    case NetMessage::Welcome:
    {
        double time = 0.0;
        s.Fields(_id, _scene.Server, time);
        _manager._localClientId = _id;
        _manager.MeetServer(_scene.Server, time);
        break;
    }
    case NetMessage::Scene:
        EnterScene(s);
        // False just when a load has begun; a scene that needs none lets the next messages go on
        // at once.
        return !_isLoading;
    case NetMessage::Spawn:
        MakeObject(s);
        break;
    case NetMessage::Complete:
        Complete();
        break;
    case NetMessage::Despawn:
    {
        bool destroy = false;
        if (NetObject* object = find(id, destroy))
            Despawn(*object, destroy);
        break;
    }
    case NetMessage::Owner:
    {
        uint64_t owner = 0;
        if (NetObject* object = find(id, owner))
        {
            // Private values follow when this client becomes the owner. They are read before the
            // event, so its handlers find them. When an object goes from client 1 to this one, the
            // event gets 1 and true.
            if (owner == _id)
                object->ReadValues(s, NetObject::Part::Private, 0);
            const uint64_t before = std::exchange(object->_owner, owner);
            object->RaiseOwnerChanged(before, owner == _id);
        }
        break;
    }
    case NetMessage::Changes:
    {
        uint32_t tick = 0;
        s.Packed(id);
        s.Packed(tick);
        if (NetObject* object = Find(id))
            object->ReadChanges(s, tick);
        break;
    }
    case NetMessage::Call:
        s.Packed(id);
        if (NetObject* object = Find(id))
            Handle(*object, s, 0, true);
        break;
    // Kinds that are not handled here are passed over and don't end the session.
    default:
        break;
    }
    return true;
}

/// Ticks, and calls that don't wait for anything. What they speak of may not be here yet, or no longer.
void ClientSession::TakeFast(std::span<const uint8_t> packet, double arrived)
{
    ForEachMessage(packet, [&](NetMessage kind, std::span<const uint8_t> content, auto)
    {
        NetStream s(content);
        // Fast calls that come before Complete are dropped, not kept for later.
        if (kind == NetMessage::Call && _isPlaying)
            return Take(kind, s);
        if (kind != NetMessage::Tick)
            return true;
        uint32_t tick = 0;
        double time = 0.0;
        s.Fields(tick, time);
        // _id is 0 until Welcome has named the server, so earlier times don't reach the clock.
        if (_id)
            _manager.HearClock(time, arrived);
        while (s.IsGood() && s.Remaining() > 0)
        {
            uint64_t id = 0;
            size_t member = 0;
            uint8_t size = 0;
            s.Packed(id);
            s.Packed(member);
            s.Fields(size);
            // Taken whether or not the object is here, to keep in step: 4 bytes for an unknown id
            // are skipped, and the next entry is read from its start.
            const auto value = s.Take(size);
            if (NetObject* object = Find(id))
                object->ReadFast(value, member, tick);
        }
        return true;
    });
}

void ClientSession::EnterScene(NetStream& s)
{
    std::string name;
    s.Packed(_scene.Number);
    s.Value(name);
    if (!s.IsGood())
        return;
    NetSession::End();
    // From here until Complete, Calls leads to _early instead of _out.
    _isPlaying = false;
    // With the identity that the manager already holds, the standing scene is kept. A new number
    // loads again, even under the same name.
    if (name.empty() || (_manager._scene == _scene && !_manager.InWorld().IsLoading()))
        return;
    if (!_manager.InWorld().LoadScene(name))
        return GiveUp("there is no scene " + name);
    _isLoading = true;
}

void ClientSession::SceneChanged(const std::string&)
{
    // Only a load that EnterScene began counts; any other scene change leaves the manager's
    // identity as it was.
    if (std::exchange(_isLoading, false))
        _manager._scene = _scene;
}

void ClientSession::MakeObject(NetStream& s)
{
    uint32_t id = 0, layout = 0, tick = 0;
    uint64_t owner = 0;
    bool isPlaced = false;
    uint16_t origin = 0;
    Vec3 position;
    Quat rotation;
    s.Fields(id, owner, isPlaced, origin, layout, tick, position, rotation);
    if (!s.IsGood())
        return;
    NetObject* object = FindOrigin(isPlaced, origin, position, rotation);
    if (!object || object->IsSpawned())
        return GiveUp("an object is missing");

    object->_isPlaced = isPlaced;
    object->Enter(*this, id, owner);
    _objects.emplace(id, object);
    // Has to come before ReadValues: with other members, the bytes could end up in the wrong ones.
    if (object->Layout() != layout)
        return GiveUp(object->Owner().Name + " has other networked members there");
    object->ReadValues(s, owner == _id ? NetObject::Part::All : NetObject::Part::Public, tick);
    // After a broken read the event is left out, and TakeOrdered ends the session.
    if (s.IsGood())
        object->RaiseSpawned();
}

NetObject* ClientSession::FindOrigin(bool isPlaced, uint16_t origin, const Vec3& position, const Quat& rotation)
{
    if (isPlaced)
    {
        // With 12 placed objects, origin 12 gives null, and so does an object that is gone;
        // MakeObject then gives up.
        NetObject* object = origin < _manager._placed.size() ? _manager._placed[origin].Get() : nullptr;
        if (object)
            object->Owner().SetPose(position, rotation);
        return object;
    }
    Object* made = origin < _templates.size() ? Templates::Create(_manager.InWorld(), _templates[origin], position, rotation) : nullptr;
    return made ? made->Get<NetObject>() : nullptr;
}

void ClientSession::Complete()
{
    _isPlaying = true;
    // Written before the early calls are moved over, so that Loaded is in the outbox ahead of
    // them.
    NetStream& s = _out.Begin(NetMessage::Loaded, Delivery::Reliable, LinkBit(0));
    s.Packed(_scene.Number);
    _out.End();
    _early.MoveTo(_out);
    // Complete comes with each scene, but the event is raised for the first one only.
    if (!std::exchange(_wasAnnounced, true))
        _manager.ClientConnected.Raise(_id);
}

void ClientSession::GiveUp(const std::string& why)
{
    LogLine(LogLevel::Error, "This client and its server don't fit together: " + why + ".");
    // The same for every cause; only the log tells them apart.
    _reason = "VERSION_MISMATCH";
    _hasEnded = true;
}

}
