#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/NetClock.h"
#include "engine/net/link/BadNetwork.h"
#include "engine/world/World.h"

namespace Zuvo
{

class NetObject;
class NetSession;
class Transport;

/// Somebody asks to join.
struct ApprovalRequest
{
    uint64_t ClientId;
    std::string Payload;
};

/// The server's answer. Set `Pending` and keep it to answer in a later frame, within 10 seconds.
struct ApprovalResponse
{
    bool Approved = false;
    bool Pending = false;
    /// Tells a refused client why.
    std::string Reason;
};

enum class SceneLoad : uint8_t
{
    Started,
    NotServer,
    Busy,
    UnknownScene
};

/// The process's place in multiplayer games: a server or a client, for one session after the other. One in each world; it
/// stays when the scene changes.
///
/// Everything it raises and calls runs on the main thread at the start of a frame. What is sent leaves at the frame's end;
/// changes of variables and lists with the next tick, 30 times a second.
class NetManager final : public Component
{
public:
    static constexpr int TickRate = 30;

    NetManager();
    ~NetManager() override;

    /// The manager of a world, or none.
    static NetManager* In(const World& world);
    static NetManager* Current() { return In(World::Current()); }

    // Settings, read at each start
    std::string Address = "127.0.0.1";          ///< The server that a client joins: IPv4, as text.
    std::string ListenAddress = "0.0.0.0";
    uint16_t Port = 7777;                         ///< 0 lets a server take a free one and tell it here.
    std::string ConnectionData;                   ///< A client's payload for the server's approval.
    std::vector<std::string> NetworkTemplates;    ///< What the server may spawn; the same on both sides. Empty: all templates.
    std::optional<NetConditions> Conditions;      ///< Play over an artificial bad network.

    // Life
    /// False when already running, or when the port is taken.
    bool StartServer();
    bool StartClient();
    /// What was sent before still arrives, unless it is discarded. Ended when `IsListening` and `ShutdownInProgress` are both
    /// false.
    void Shutdown(bool discardQueued = false);
    bool IsListening() const { return _session != nullptr; }
    bool ShutdownInProgress() const { return _stopping || !_closing.empty(); }

    bool IsServer() const;
    bool IsClient() const;
    /// Has joined: the scene is there with everything in it.
    bool IsConnectedClient() const;
    /// 0 on a server, and before the first welcome. A client keeps it until the next start.
    uint64_t LocalClientId() const { return _localClientId; }
    /// Why the server has ended the last connection; empty when it didn't say.
    const std::string& DisconnectReason() const { return _disconnectReason; }

    /// A client has joined: raised on the server, and on that client itself.
    Event<uint64_t> ClientConnected;
    /// Exactly once for each approved client on the server, however it went; on a client for the end of its own connection,
    /// also of one that never came to be.
    Event<uint64_t> ClientDisconnected;

    // Server
    /// Decides who may join. None: everybody.
    std::function<void(const ApprovalRequest&, const std::shared_ptr<ApprovalResponse>&)> Approve;
    void DisconnectClient(uint64_t clientId, const std::string& reason = {});
    std::vector<uint64_t> ConnectedClients() const;
    /// Replaces the scene here and on all clients.
    SceneLoad LoadScene(const std::string& name);
    Event<const std::string&> LoadCompleted;

    // Everywhere
    std::vector<NetObject*> SpawnedObjects() const;
    /// Whole milliseconds, smoothed; 0 when not measured yet. Clients ask for 0, the server.
    int RoundTripMs(uint64_t clientId = 0) const;
    /// Seconds, always above 0. On a client the time of the server state now arriving.
    double ServerTime() const { return _serverTime; }
    /// When a command sent now will be played on the server; there the same as ServerTime.
    double LocalTime() const { return _localTime; }

    void Created() override;
    void LateUpdate() override;
    int LateOrder() const override { return std::numeric_limits<int>::max(); }
    void Destroyed() override;

private:
    friend class ClientSession;
    friend class NetObject;
    friend class ServerSession;

    /// Which scene of which server this world holds: a client that comes back to it need not load it again.
    struct SceneIdentity
    {
        uint64_t Server = 0;
        uint32_t Number = 0;
        bool operator==(const SceneIdentity&) const = default;
    };

    std::unique_ptr<Transport> OpenTransport(bool listens);
    void Begin(std::unique_ptr<NetSession> session);
    void Receive();
    void ReadClocks();
    void MeetServer(uint64_t instance, double time);
    void HearClock(double time, double arrived);
    void SceneChanged(const std::string& name);
    void EndSession();
    void Spawn(NetObject& object, uint64_t owner);

    std::unique_ptr<NetSession> _session;
    std::vector<std::unique_ptr<Transport>> _closing;
    bool _stopping = false;
    uint64_t _localClientId = 0;
    uint64_t _lastClientId = 0;
    std::string _disconnectReason;

    NetClock _clock;
    uint64_t _lastServer = 0;
    double _now = 0.0;
    double _serverTime = 0.0;
    double _localTime = 0.0;

    /// The scene's own networked objects, by their place in it.
    std::vector<Ref<NetObject>> _placed;
    SceneIdentity _scene;
    Subscription _receiving;
    Subscription _sceneLoaded;
};

}
