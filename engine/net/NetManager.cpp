/*
 * Runs one network session at a time for a world and drives it from the frame. Receive reads the
 * clocks, lets the session take in what has arrived and ends it when due; LateUpdate sends.
 * Shutdown just closes the session, and the next Receive completes the end through EndSession. The
 * transport then moves to _closing and stays there until it reports closed, so it outlives its
 * session.
 */
#include "engine/net/NetManager.h"

#include <algorithm>

#include "base/LogOutput.h"
#include "engine/net/ClientSession.h"
#include "engine/net/NetComponent.h"
#include "engine/net/ServerSession.h"

namespace Zuvo
{

namespace
{

// Plain pointers, not owners: the constructor adds an entry and the destructor must remove it, or
// In would follow a dead one.
std::vector<NetManager*> Managers;

/// Commands wait for the server's next step: one tick at most, and half of one for the network's unevenness.
constexpr double StepsAhead = 1.5 / NetManager::TickRate;

}

NetManager::NetManager()
{
    Managers.push_back(this);
}

NetManager::~NetManager()
{
    std::erase(Managers, this);
}

NetManager* NetManager::In(const World& world)
{
    for (NetManager* manager : Managers)
        if (&manager->InWorld() == &world)
            return manager;
    return nullptr;
}

void NetManager::Created()
{
    InWorld().Keep(Owner());
    _receiving = InWorld().Receiving.Subscribe([this] { Receive(); });
    _sceneLoaded = InWorld().SceneLoaded.Subscribe([this](const std::string& name) { SceneChanged(name); });
    ReadClocks();
}

void NetManager::Destroyed()
{
    // The world ends with it: the others hear of that, but nobody here.
    if (_session)
    {
        // Shutdown has already closed a stopping session.
        if (!_stopping)
            _session->Close(false);
        // Naming the class bypasses an override of End in the session's own type.
        // ClientDisconnected isn't raised either, unlike in EndSession.
        _session->NetSession::End();
        _session.reset();
    }
    _closing.clear();
}

std::unique_ptr<Transport> NetManager::OpenTransport(bool listens)
{
    // A client may start while an old transport is still closing, a server may not.
    if (_session || (listens && !_closing.empty()))
        return nullptr;
    return Transport::Open({listens ? ListenAddress : Address, Port, listens, Conditions});
}

bool NetManager::StartServer()
{
    auto transport = OpenTransport(true);
    if (!transport)
        return false;
    // This overwrites a setting: after a start with 0, the next start asks for the port found now.
    Port = transport->Port();
    Begin(std::make_unique<ServerSession>(*this, std::move(transport)));
    // A scene that is already there raises no SceneLoaded for the new session, so it is reported
    // by hand. During a load the event does it.
    if (!InWorld().IsLoading())
        SceneChanged(InWorld().SceneName());
    return true;
}

bool NetManager::StartClient()
{
    auto transport = OpenTransport(false);
    if (!transport)
        return false;
    Begin(std::make_unique<ClientSession>(*this, std::move(transport)));
    return true;
}

void NetManager::Begin(std::unique_ptr<NetSession> session)
{
    _session = std::move(session);
    // Cleared at the start rather than at the end, so that both stay readable after a session is
    // over.
    _localClientId = 0;
    _disconnectReason.clear();
}

void NetManager::Shutdown(bool discardQueued)
{
    // A second call changes nothing, not even with another discardQueued.
    if (!_session || _stopping)
        return;
    // The process may end with this frame: what is queued goes out now.
    _stopping = true;
    _session->Close(discardQueued);
}

bool NetManager::IsServer() const
{
    return _session && _session->IsServer();
}

bool NetManager::IsClient() const
{
    return _session && !_session->IsServer();
}

bool NetManager::IsConnectedClient() const
{
    return _session && _session->IsConnectedClient();
}

void NetManager::ReadClocks()
{
    // From 1 up: in many replicated fields a time of 0 means "not set".
    _now = Clock::Real() + 1.0;
    // A round trip of 80 ms gives 0.08 + 0.05 = 0.13 seconds here.
    _clock.Advance(_now, RoundTripMs() * 0.001 + StepsAhead);
    _serverTime = IsServer() ? _now : _clock.ServerTime();
    _localTime = IsServer() ? _now : _clock.LocalTime();
}

void NetManager::MeetServer(uint64_t instance, double time)
{
    // Another server's clock has nothing to do with the samples held so far. Coming back to the
    // same instance keeps them.
    if (std::exchange(_lastServer, instance) != instance)
        _clock.Restart();
    _clock.Sample(time, _now);
    _serverTime = _clock.ServerTime();
    _localTime = _clock.LocalTime();
}

void NetManager::HearClock(double time, double arrived)
{
    // Adds the same second as ReadClocks does, so that arrival times and _now share one scale.
    _clock.Sample(time, arrived + 1.0);
}

void NetManager::Receive()
{
    // Done even without a session, since ShutdownInProgress stays true until this list is empty.
    std::erase_if(_closing, [](const auto& transport) { return transport->IsClosed(); });
    ReadClocks();
    if (!_session)
        return;
    if (!_stopping)
        _session->Receive();
    // Asked again because a handler run by Receive may have called Shutdown.
    if (_stopping || _session->HasEnded())
        EndSession();
}

void NetManager::LateUpdate()
{
    if (_session && !_stopping)
        _session->Send();
}

void NetManager::EndSession()
{
    // Must be read while the session exists: afterwards IsClient is false and the event would be
    // lost.
    const bool wasClient = IsClient();
    _session->End();
    _disconnectReason = _session->Reason();
    if (!_stopping)
        _session->Close(false);
    _closing.push_back(_session->TakeTransport());
    _session.reset();
    _stopping = false;
    // Last: the handler may start the next session.
    if (wasClient)
        ClientDisconnected.Raise(_localClientId);
}

void NetManager::SceneChanged(const std::string& name)
{
    _scene = {};
    _placed.clear();
    // Called for its side effects: it caches the NetObject, and throws now for a component that
    // has none.
    InWorld().ForEach<NetComponent>([](NetComponent& component) { component.Net(); });
    InWorld().ForEach<NetObject>([&](NetObject& object)
    {
        // Spawned objects that outlived the scene change don't belong to the new scene.
        if (!object.IsSpawned())
            _placed.push_back(object);
    });
    if (_session)
        _session->SceneChanged(name);
}

void NetManager::DisconnectClient(uint64_t clientId, const std::string& reason)
{
    // The cast relies on IsServer being true for a ServerSession alone.
    if (IsServer())
        static_cast<ServerSession&>(*_session).DisconnectClient(clientId, reason);
}

std::vector<uint64_t> NetManager::ConnectedClients() const
{
    return IsServer() ? static_cast<ServerSession&>(*_session).ConnectedClients() : std::vector<uint64_t>();
}

SceneLoad NetManager::LoadScene(const std::string& name)
{
    if (!IsServer())
        return SceneLoad::NotServer;
    if (InWorld().IsLoading())
        return SceneLoad::Busy;
    return InWorld().LoadScene(name) ? SceneLoad::Started : SceneLoad::UnknownScene;
}

std::vector<NetObject*> NetManager::SpawnedObjects() const
{
    return _session ? _session->Objects() : std::vector<NetObject*>();
}

int NetManager::RoundTripMs(uint64_t clientId) const
{
    return _session ? _session->RoundTripMs(clientId) : 0;
}

void NetManager::Spawn(NetObject& object, uint64_t owner)
{
    if (!_session)
        return LogLine(LogLevel::Error, "A networked object can't spawn before the network runs.");
    // A second spawn is ignored without a message and doesn't change the owner.
    if (!object.IsSpawned())
        _session->Spawn(object, owner);
}

}
