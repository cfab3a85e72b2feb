#pragma once

#include <array>
#include <optional>

#include "engine/net/NetManager.h"
#include "engine/net/NetSession.h"
#include "engine/net/link/Gate.h"

namespace Zuvo
{

/// The server's side: who is there, what each of them may see, and what has changed.
///
/// A client's way: it greets with its payload, the game approves it, it gets the scene with everything in it, reports that
/// all is built, and from then on it plays. Values and spawns reach it from the moment its snapshot is taken, calls only
/// once it plays: it would otherwise hear seconds of events at once.
class ServerSession final : public NetSession
{
public:
    ServerSession(NetManager& manager, std::unique_ptr<Transport> transport);

    bool IsServer() const override { return true; }
    int RoundTripMs(uint64_t clientId) const override;

    void Receive() override;
    void Send() override;
    void SceneChanged(const std::string& name) override;
    void End() override;

    void Spawn(NetObject& object, uint64_t owner) override;
    void Despawn(NetObject& object, bool destroy) override;
    void ChangeOwnership(NetObject& object, uint64_t clientId) override;
    void Show(NetObject& object, uint64_t clientId) override;
    void Hide(NetObject& object, uint64_t clientId) override;
    bool IsVisibleTo(const NetObject& object, uint64_t clientId) const override;
    LinkSet LinksTo(const NetObject& object, const uint64_t* clients, size_t count) const override;
    LinkSet LinksToAll(const NetObject& object) const override;

    void DisconnectClient(uint64_t clientId, const std::string& reason);
    std::vector<uint64_t> ConnectedClients() const;

private:
    enum class Stage : uint8_t
    {
        Greeting,
        Asking,
        Approved,    ///< Waits for the server's scene.
        Loading,     ///< Has its snapshot, builds the scene.
        Playing,
        Leaving
    };

    struct Client
    {
        Stage At = Stage::Greeting;
        uint64_t Id = 0;
        double Since = 0.0;                            ///< When the greeting came, later when the request did.
        uint32_t Address = 0;
        std::shared_ptr<ApprovalResponse> Response;
        bool WasAnnounced = false;                     ///< ClientConnected has been raised.

        // What games don't meter themselves: an honest client stays below a third of this.
        Allowance Messages{400, 200};
        Allowance Bytes{128 * 1024, 64 * 1024};
        Allowance Excess{400, 200};                    ///< Dropped messages until the link is cut.
    };

    /// A request whose client is gone. If it is approved after all, the game must hear that it has left.
    struct Orphan
    {
        uint64_t Id;
        std::shared_ptr<ApprovalResponse> Response;
    };

    // Clients
    void MakeRoom();
    void Greet(int link, NetStream& s);
    void Take(int link, NetMessage kind, std::span<const uint8_t> content);
    void AnswerRequests();
    void Refuse(int link, const std::string& reason);
    void Lose(int link);
    void SayGoodbye();
    int LinkOf(uint64_t clientId) const;
    LinkSet LinksAt(Stage from, Stage to) const;

    // What they see
    void Welcome(int link);
    void SendScene(int link);
    /// The owner's link, if the object has one who sees it.
    LinkSet OwnerLink(const NetObject& object) const;
    bool MaySee(const NetObject& object, uint64_t clientId) const;
    void SendSpawn(NetObject& object, LinkSet to);
    void WriteSpawn(NetObject& object, LinkSet to, NetObject::Part part);
    void Enter(NetObject& object, uint64_t owner);

    // Changes
    void Tick();
    void SendChanges(NetObject& object);
    void SendFast();

    std::array<std::optional<Client>, MaxLinks> _clients;
    std::vector<Orphan> _orphans;
    std::vector<uint64_t> _gone;
    uint64_t _instance;
    uint32_t _sceneNumber = 0;
    uint32_t _lastObjectId = 0;
    uint32_t _tick = 0;
    double _nextTick = 0.0;
};

}
