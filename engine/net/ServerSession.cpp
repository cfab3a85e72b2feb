/*
 * Runs the server's side of a game: it leads each link from greeting through approval and scene
 * loading to playing, and decides which links observe which object. Receive takes in arrivals,
 * then answers requests and reports those who left; Send passes on queued messages each frame and,
 * when a tick is due, first adds the changes gathered since the last. Each object's _observers
 * bits are the shared state: spawning sets them, Hide, Lose and SceneChanged clear them, and calls
 * and changes go by them. A link counts for spawns only from Loading on.
 */
#include "engine/net/ServerSession.h"

#include <algorithm>
#include <map>
#include <random>
#include <stdexcept>
#include <vector>

#include "engine/net/NetComponent.h"
#include "engine/world/Guarded.h"

namespace Zuvo
{

namespace
{

// Counted anew for each of two waits, since Greet resets Since: ten seconds to greet, then ten for
// the game's answer.
constexpr double HandshakeSeconds = 10.0;
/// An honest client greets with its first packet. When more strangers than this stay silent, some must go sooner.
constexpr int MaxSilent = 16;
constexpr double SilentSeconds = 0.5;
constexpr int Crowded = 48;    ///< With more links than this, each new stranger costs a silent one its place.
constexpr double TickSeconds = 1.0 / NetManager::TickRate;

}

ServerSession::ServerSession(NetManager& manager, std::unique_ptr<Transport> transport) : NetSession(manager, std::move(transport))
{
    std::random_device random;
    // Two 32-bit draws side by side; the | 1 keeps the number from being zero.
    _instance = static_cast<uint64_t>(random()) << 32 | random() | 1;
}

// Clients

int ServerSession::LinkOf(uint64_t clientId) const
{
    for (int link = 0; link < MaxLinks; ++link)
        if (const auto& client = _clients[static_cast<size_t>(link)]; client && client->Id == clientId && client->At != Stage::Leaving)
            return link;
    return -1;
}

LinkSet ServerSession::LinksAt(Stage from, Stage to) const
{
    // Both ends are included, and stages compare by their declared order: a new stage must be
    // placed with these ranges in mind.
    LinkSet links = 0;
    for (int link = 0; link < MaxLinks; ++link)
        if (const auto& client = _clients[static_cast<size_t>(link)]; client && client->At >= from && client->At <= to)
            links |= LinkBit(link);
    return links;
}

int ServerSession::RoundTripMs(uint64_t clientId) const
{
    const int link = clientId ? LinkOf(clientId) : -1;
    return link < 0 ? 0 : _transport->RoundTripMs(link);
}

std::vector<uint64_t> ServerSession::ConnectedClients() const
{
    std::vector<uint64_t> ids;
    for (const auto& client : _clients)
        if (client && client->At == Stage::Playing)
            ids.push_back(client->Id);
    std::sort(ids.begin(), ids.end());
    return ids;
}

void ServerSession::Receive()
{
    const Arrivals& arrivals = _transport->Receive();
    for (const Arrivals::Item& item : arrivals.Items)
    {
        auto& client = _clients[item.Link];
        switch (item.What)
        {
        case Arrivals::Item::Kind::Opened:
            client = Client{.Since = _manager._now, .Address = item.Address};
            MakeRoom();
            break;
        case Arrivals::Item::Kind::Closed:
            Lose(item.Link);
            client.reset();
            _out.Release(item.Link);
            break;
        case Arrivals::Item::Kind::Data:
            ForEachMessage(arrivals.Content(item), [&](NetMessage kind, std::span<const uint8_t> content, auto)
            {
                Take(item.Link, kind, content);
                return client && client->At != Stage::Leaving;
            });
            break;
        }
    }
    AnswerRequests();
    SayGoodbye();
}

/// The oldest from the address that has most of them: whoever comes alone has time to greet.
void ServerSession::MakeRoom()
{
    if (std::popcount(LinksAt(Stage::Greeting, Stage::Playing)) <= Crowded)
        return;
    // Say 49 links are open, three silent from one address and one from another: the oldest of the
    // three goes. When no address has more than one silent link, none goes.
    std::map<uint32_t, std::vector<int>> silent;
    for (LinkSet rest = LinksAt(Stage::Greeting, Stage::Greeting); rest; rest &= rest - 1)
        silent[_clients[static_cast<size_t>(std::countr_zero(rest))]->Address].push_back(std::countr_zero(rest));
    const auto most = std::ranges::max_element(silent, {}, [](const auto& crowd) { return crowd.second.size(); });
    if (most != silent.end() && most->second.size() > 1)
        Refuse(*std::ranges::min_element(most->second, {}, [this](int link) { return _clients[static_cast<size_t>(link)]->Since; }), {});
}

void ServerSession::Take(int link, NetMessage kind, std::span<const uint8_t> content)
{
    Client& client = *_clients[static_cast<size_t>(link)];
    const double now = _manager._now;
    if (client.At == Stage::Leaving)
        return;
    // A message over either allowance is dropped and charged to Excess; only when that runs out
    // too does the client have to go.
    if (!client.Messages.Take(now) || !client.Bytes.Take(now, static_cast<double>(content.size())))
    {
        if (!client.Excess.Take(now))
            client.Id ? DisconnectClient(client.Id, {}) : Refuse(link, {});
        return;
    }

    NetStream s(content);
    if (kind == NetMessage::Join && client.At == Stage::Greeting)
        Greet(link, s);
    else if (kind == NetMessage::Loaded && client.At == Stage::Loading)
    {
        uint32_t scene = 0;
        s.Packed(scene);
        // A client may still be reporting scene 2 when the server has already sent it scene 3;
        // counting that would start play before it has loaded the right one.
        if (!s.IsGood() || scene != _sceneNumber)
            return;
        client.At = Stage::Playing;
        // A scene change leads the client through Loading again, but the game hears of it once.
        if (!std::exchange(client.WasAnnounced, true))
            _manager.ClientConnected.Raise(client.Id);
    }
    else if (kind == NetMessage::Call && client.At == Stage::Playing)
    {
        uint64_t id = 0;
        s.Packed(id);
        if (NetObject* object = Find(id); object && (object->_observers & LinkBit(link)))
            Handle(*object, s, client.Id, object->OwnerClientId() == client.Id);
    }
}

void ServerSession::Greet(int link, NetStream& s)
{
    Client& client = *_clients[static_cast<size_t>(link)];
    uint32_t protocol = 0, templates = 0;
    ApprovalRequest request;
    // Read and compared ahead of the payload, whose form may differ between versions. An empty
    // greeting reads as protocol 0 and is refused here.
    s.Fields(protocol, templates);
    if (protocol != NetProtocol || templates != TemplatesHash())
        return Refuse(link, "VERSION_MISMATCH");
    s.Value(request.Payload);
    if (!s.IsGood())
        return Refuse(link, {});

    client.At = Stage::Asking;
    client.Since = _manager._now;
    client.Id = request.ClientId = ++_manager._lastClientId;
    // Shared with the game, which may keep its copy and answer in a later frame while Pending is
    // set.
    client.Response = std::make_shared<ApprovalResponse>();
    if (const auto approve = _manager.Approve)
        Guarded([&, response = client.Response] { approve(request, response); }, "NetManager.Approve");
    else
        client.Response->Approved = true;
}

/// Takes the game's answers, ends what has taken too long, and lets in whoever waited for the scene.
void ServerSession::AnswerRequests()
{
    const double tooLongAgo = _manager._now - HandshakeSeconds;
    for (int link = 0; link < MaxLinks; ++link)
    {
        auto& client = _clients[static_cast<size_t>(link)];
        if (!client)
            continue;
        // Ahead of the time limit, so an answer that came in just now counts, even past the ten
        // seconds.
        if (client->At == Stage::Asking && !client->Response->Pending)
        {
            if (client->Response->Approved)
                client->At = Stage::Approved;
            else
                Refuse(link, client->Response->Reason);
        }
        if (client->At < Stage::Approved && client->Since < tooLongAgo)
            Refuse(link, {});
        // Counted afresh for each link, as Refuse takes the link out of Greeting: of 20 old silent
        // ones four go, and 16 stay.
        if (client->At == Stage::Greeting && client->Since < _manager._now - SilentSeconds &&
            std::popcount(LinksAt(Stage::Greeting, Stage::Greeting)) > MaxSilent)
            Refuse(link, {});
        if (client->At == Stage::Approved && !_manager.InWorld().IsLoading())
            Welcome(link);
    }
    // Their clients left while the game was still deciding. A use count of one means that only
    // this list holds the response, so no answer can come. A late approval is still reported as a
    // disconnect.
    std::erase_if(_orphans, [&](const Orphan& orphan)
    {
        if (orphan.Response->Pending)
            return orphan.Response.use_count() == 1;
        if (orphan.Response->Approved)
            _gone.push_back(orphan.Id);
        return true;
    });
}

void ServerSession::Refuse(int link, const std::string& reason)
{
    std::string text = reason;
    _out.Begin(NetMessage::Refused, Delivery::Reliable, LinkBit(link)).Value(text);
    _out.End();
    _out.Drop(link);
    Lose(link);
}

/// From now on it gets nothing and is seen by nobody. What it owned is taken back, and the game told, in SayGoodbye.
void ServerSession::Lose(int link)
{
    auto& client = _clients[static_cast<size_t>(link)];
    // Refuse has often been here before the link closes; the second visit must not report the
    // client twice.
    if (!client || client->At == Stage::Leaving)
        return;
    client->At = Stage::Leaving;
    // Link numbers are used again: a bit left behind would make the next client on this link an
    // observer of objects it was never sent.
    for (const auto& [id, object] : _objects)
        object->_observers &= ~LinkBit(link);
    if (!client->Response)
        return;
    // Moved, not copied: AnswerRequests relies on the use count to see when the game has let go of
    // its copy.
    if (client->Response->Pending)
        _orphans.push_back({client->Id, std::move(client->Response)});
    else if (client->Response->Approved)
        _gone.push_back(client->Id);
}

void ServerSession::DisconnectClient(uint64_t clientId, const std::string& reason)
{
    if (const int link = clientId ? LinkOf(clientId) : -1; link >= 0)
        Refuse(link, reason);
}

void ServerSession::SayGoodbye()
{
    // Handlers may disconnect more.
    for (size_t i = 0; i < _gone.size(); ++i)
    {
        // Copied out, because a handler that disconnects someone makes _gone grow and may move its
        // contents.
        const uint64_t id = _gone[i];
        for (NetObject* object : Objects())
            if (object->IsSpawned() && object->OwnerClientId() == id)
                ChangeOwnership(*object, 0);
        // Raised after the objects went back to the server, owner 0, so that handlers find them
        // already taken over.
        _manager.ClientDisconnected.Raise(id);
    }
    _gone.clear();
}

void ServerSession::End()
{
    for (int link = 0; link < MaxLinks; ++link)
        Lose(link);
    SayGoodbye();
    NetSession::End();
}

// What they see

void ServerSession::SceneChanged(const std::string& name)
{
    ++_sceneNumber;
    // Back to Approved: AnswerRequests welcomes them again, with everything they may see, as soon
    // as the world has finished loading.
    for (auto& client : _clients)
        if (client && (client->At == Stage::Loading || client->At == Stage::Playing))
            client->At = Stage::Approved;
    for (const auto& [id, object] : _objects)
        object->_observers = 0;
    for (size_t i = 0; i < _manager._placed.size(); ++i)
        if (const Ref<NetObject> object = _manager._placed[i]; object && !object->IsSpawned())
        {
            object->_isPlaced = true;
            object->_origin = static_cast<uint16_t>(i);
            // Nobody is told yet, as no link is at Loading or Playing now; SendScene brings the
            // object to clients later.
            Enter(*object, 0);
        }
    _manager.LoadCompleted.Raise(name);
}

void ServerSession::Welcome(int link)
{
    Client& client = *_clients[static_cast<size_t>(link)];
    double time = _manager.ServerTime();
    _out.Begin(NetMessage::Welcome, Delivery::Reliable, LinkBit(link)).Fields(client.Id, _instance, time);
    _out.End();
    SendScene(link);
}

void ServerSession::SendScene(int link)
{
    Client& client = *_clients[static_cast<size_t>(link)];
    client.At = Stage::Loading;
    std::string name = _manager.InWorld().SceneName();
    NetStream& scene = _out.Begin(NetMessage::Scene, Delivery::Reliable, LinkBit(link));
    scene.Packed(_sceneNumber);
    scene.Value(name);
    _out.End();

    // The scene's own objects first: others look for them when they spawn.
    for (const bool placed : {true, false})
        for (NetObject* object : Objects())
            if (object->IsPlaced() == placed && MaySee(*object, client.Id))
                SendSpawn(*object, LinkBit(link));
    _out.Begin(NetMessage::Complete, Delivery::Reliable, LinkBit(link));
    _out.End();
}

LinkSet ServerSession::OwnerLink(const NetObject& object) const
{
    // Owner 0 is the server, which has no link. An owner that can't see the object gets none
    // either, so nothing is written to it.
    const int link = object._owner ? LinkOf(object._owner) : -1;
    return link < 0 ? 0 : object._observers & LinkBit(link);
}

bool ServerSession::MaySee(const NetObject& object, uint64_t clientId) const
{
    bool may = !object.VisibilityCheck;
    // The result stays false unless the check says otherwise, so a check that doesn't finish
    // leaves the object hidden.
    if (!may)
        Guarded([&] { may = object.VisibilityCheck(clientId); }, object);
    return may;
}

/// The state as it is now; what changed since the last tick goes to the others first, so that nobody gets it twice.
void ServerSession::SendSpawn(NetObject& object, LinkSet to)
{
    SendChanges(object);
    // Set before OwnerLink is asked, which finds the owner only among the observers.
    object._observers |= to;
    const LinkSet owner = to & OwnerLink(object);
    if (owner)
        WriteSpawn(object, owner, NetObject::Part::All);
    if (to & ~owner)
        WriteSpawn(object, to & ~owner, NetObject::Part::Public);
}

void ServerSession::WriteSpawn(NetObject& object, LinkSet to, NetObject::Part part)
{
    NetStream& s = _out.Begin(NetMessage::Spawn, Delivery::Reliable, to);
    uint32_t layout = object.Layout();
    Vec3 position = object.Owner().Position();
    Quat rotation = object.Owner().Rotation();
    s.Fields(object._id, object._owner, object._isPlaced, object._origin, layout, _tick, position, rotation);
    object.WriteValues(s, part);
    _out.End();
}

void ServerSession::Spawn(NetObject& object, uint64_t owner)
{
    const auto named = std::find(_templates.begin(), _templates.end(), object._template);
    if (named == _templates.end())
        throw std::logic_error(object._template + " is not among the networked templates.");
    object._isPlaced = false;
    // Greet has compared the hash of the list, so the index names the same template on each
    // client.
    object._origin = static_cast<uint16_t>(named - _templates.begin());
    Enter(object, owner);
}

void ServerSession::Enter(NetObject& object, uint64_t owner)
{
    object.Enter(*this, ++_lastObjectId, owner);
    _objects.emplace(object.ObjectId(), &object);
    LinkSet to = 0;
    for (LinkSet rest = LinksAt(Stage::Loading, Stage::Playing); rest; rest &= rest - 1)
    {
        const int link = std::countr_zero(rest);
        if (MaySee(object, _clients[static_cast<size_t>(link)]->Id))
            to |= LinkBit(link);
    }
    SendSpawn(object, to);
    // Behind the spawn message: what handlers change then reaches clients that have been told of
    // the object.
    object.RaiseSpawned();
}

void ServerSession::Despawn(NetObject& object, bool destroy)
{
    NetStream& s = _out.Begin(NetMessage::Despawn, Delivery::Reliable, object._observers);
    s.Fields(object._id, destroy);
    _out.End();
    NetSession::Despawn(object, destroy);
}

void ServerSession::ChangeOwnership(NetObject& object, uint64_t clientId)
{
    // While the old owner still counts: private changes up to now go to it, not to the next.
    SendChanges(object);
    const uint64_t before = std::exchange(object._owner, clientId);
    const LinkSet gains = OwnerLink(object);
    const auto write = [&](LinkSet to) -> NetStream&
    {
        NetStream& s = _out.Begin(NetMessage::Owner, Delivery::Reliable, to);
        s.Fields(object._id, clientId);
        return s;
    };
    // Only the new owner needs the private values. With observers on links 0, 1 and 2 and the new
    // owner on 1, link 1 gets them, while 0 and 2 just learn the new owner's id.
    object.WriteValues(write(gains), NetObject::Part::Private);
    _out.End();
    write(object._observers & ~gains);
    _out.End();
    object.RaiseOwnerChanged(before, false);
}

void ServerSession::Show(NetObject& object, uint64_t clientId)
{
    const int link = LinkOf(clientId);
    // Earlier stages get nothing here: SendScene goes by MaySee when their turn comes.
    if (link >= 0 && _clients[static_cast<size_t>(link)]->At >= Stage::Loading && !(object._observers & LinkBit(link)))
        SendSpawn(object, LinkBit(link));
}

void ServerSession::Hide(NetObject& object, uint64_t clientId)
{
    const int link = LinkOf(clientId);
    if (link < 0 || !(object._observers & LinkBit(link)))
        return;
    bool destroy = !object.IsPlaced();
    _out.Begin(NetMessage::Despawn, Delivery::Reliable, LinkBit(link)).Fields(object._id, destroy);
    _out.End();
    object._observers &= ~LinkBit(link);
}

bool ServerSession::IsVisibleTo(const NetObject& object, uint64_t clientId) const
{
    const int link = LinkOf(clientId);
    return link >= 0 && (object._observers & LinkBit(link));
}

LinkSet ServerSession::LinksTo(const NetObject& object, const uint64_t* clients, size_t count) const
{
    LinkSet links = 0;
    // Clients still loading are left out, though they may observe objects already. An id listed
    // twice counts once.
    for (int link = 0; link < MaxLinks; ++link)
        if (const auto& client = _clients[static_cast<size_t>(link)];
            client && client->At == Stage::Playing && std::find(clients, clients + count, client->Id) != clients + count)
            links |= LinkBit(link);
    return links & object._observers;
}

LinkSet ServerSession::LinksToAll(const NetObject& object) const
{
    return object._observers & LinksAt(Stage::Playing, Stage::Playing);
}

// Changes

void ServerSession::Send()
{
    const double now = _manager._now;
    if (now >= _nextTick)
    {
        // Keeps the pace without bunching up. If a tick were 0.05 s, one due at 10.00 and run at
        // 10.01 would put the next at 10.05; run at 11.00, it would be followed by one at once,
        // not by twenty.
        _nextTick = std::max(_nextTick + TickSeconds, now);
        Tick();
    }
    NetSession::Send();
}

void ServerSession::Tick()
{
    ++_tick;
    for (NetObject* object : _changed)
    {
        // The answer decides whether the object stays listed for another tick. Removal waits until
        // SendFast has walked the whole list.
        object->_changed = object->SettleFast();
        SendChanges(*object);
    }
    SendFast();
    std::erase_if(_changed, [](const NetObject* object) { return !object->_changed; });
}

/// All reliable changes of one object, in one message: built once for everybody, except for an owner who reads more.
void ServerSession::SendChanges(NetObject& object)
{
    if (!object.HasChanges(NetObject::Part::All))
        return;
    const auto write = [&](LinkSet to, NetObject::Part part)
    {
        if (!to || !object.HasChanges(part))
            return;
        NetStream& s = _out.Begin(NetMessage::Changes, Delivery::Reliable, to);
        s.Packed(object._id);
        s.Packed(_tick);
        object.WriteChanges(s, part);
        _out.End();
    };
    // Without private changes the owner shares the message of the others; with them it gets one of
    // its own holding both parts.
    const LinkSet owner = object.HasChanges(NetObject::Part::Private) ? OwnerLink(object) : 0;
    write(owner, NetObject::Part::All);
    write(object._observers & ~owner, NetObject::Part::Public);
    // Also when nobody observes: whoever sees the object later gets its values with the spawn.
    object.ForgetChanges();
}

/// The server's clock for everybody, with what moves. Objects that the same clients see share a datagram.
void ServerSession::SendFast()
{
    LinkSet to = 0, reached = 0;
    const auto close = [&]
    {
        if (to)
            _out.End();
        to = 0;
    };
    const auto open = [&](LinkSet links) -> NetStream&
    {
        close();
        to = links;
        reached |= links;
        double time = _manager.ServerTime();
        NetStream& s = _out.Begin(NetMessage::Tick, Delivery::Fast, links);
        s.Fields(_tick, time);
        return s;
    };

    NetStream* s = nullptr;
    for (NetObject* object : _changed)
        for (size_t i = 0; i < object->_members.size(); ++i)
        {
            NetMember& member = *object->_members[i];
            if (member._how != Delivery::Fast || !std::exchange(member._changed, false))
                continue;
            member._unsettled = NetMember::SettleTicks;
            const LinkSet readers = member._readers == ReadBy::Everyone ? object->_observers : OwnerLink(*object);
            if (!readers)
                continue;
            // The first entry always opens a message, because to is still 0 and readers is not; s
            // is therefore set before its first use.
            if (readers != to || _out.MessageSize() + NetMember::FastSize > FastLimit)
                s = &open(readers);
            s->Packed(object->_id);
            s->Packed(i);
            // An index, not a pointer, because Bytes may move as it grows. One byte holds the
            // length, so a value must stay within 255 bytes: with start 40 and 16 bytes written,
            // the size is 57, and 57 - 40 - 1 gives 16.
            const size_t start = _out.Bytes.size();
            _out.Bytes.push_back(0);
            member.WriteAll(*s);
            _out.Bytes[start] = static_cast<uint8_t>(_out.Bytes.size() - start - 1);
        }
    close();
    // Whoever got no moving object still needs the clock: with links 0 to 2 active and 0 and 1
    // reached, link 2 gets a message of tick and time alone.
    if (const LinkSet rest = LinksAt(Stage::Loading, Stage::Playing) & ~reached)
    {
        open(rest);
        close();
    }
}

}
