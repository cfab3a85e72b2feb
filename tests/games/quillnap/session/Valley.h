#pragma once

#include <deque>
#include <map>
#include <memory>
#include <thread>

#include "engine/net/NetManager.h"
#include "engine/world/HeldClock.h"
#include "engine/world/World.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/session/Thief.h"
#include "games/quillnap/session/server/EggRoom.h"

namespace Zuvo::Games::Quillnap::Testing
{

using namespace Platform;

/// A room on its server. Without a backend farms are fresh and last as long as the visit.
class Valley
{
public:
    explicit Valley(SessionAssignment assignment = {.SessionId = "day", .MapId = std::string(ValleyLayout::MapId), .Capacity = 8}, uint16_t port = 0,
                    BackendWorkerClient* backend = nullptr)
        : _assignment(std::move(assignment))
    {
        Net.ListenAddress = "127.0.0.1";
        Net.Port = port;
        if (!Net.StartServer())
            throw std::runtime_error("The server doesn't start.");
        Net.LoadScene("Quillnap");
        Here.Frame(0.0);
        Here.Frame(0.0);
        Runner = EggRunner::Instance();
        Runner->Backend = backend;
        Runner->ServerBegin(_assignment);
        Net.Approve = [this](const ApprovalRequest& request, const std::shared_ptr<ApprovalResponse>& response)
        {
            response->Approved = true;
            PlayerIdentity& player = Identity(request.Payload);
            player.ClientId = request.ClientId;
            Runner->ServerPlayerApproved(player);
        };
        Net.ClientConnected.Always([this](uint64_t id) { Admit(*Of(id)); });
        Net.ClientDisconnected.Always([this](uint64_t id)
        {
            if (const PlayerIdentity* player = Of(id))
                Runner->ServerPlayerDisconnected(*player);
        });
    }

    EggRoom& Room() const { return *Runner->Room(); }
    EggSim& Sim() const { return Room().Sim; }

    PlayerIdentity& Identity(const std::string& userId)
    {
        const auto known = std::ranges::find(_players, userId, &PlayerIdentity::UserId);
        return known != _players.end() ? *known : _players.emplace_back(PlayerIdentity{.UserId = userId, .DisplayName = userId});
    }
    /// Somebody without a client, whom the server moves. None when there is no farm for them.
    EggAgent* Join(const std::string& userId)
    {
        Runner->ServerPlayerApproved(Identity(userId));
        Pass(0.2);    // the farm comes
        Admit(Identity(userId));
        return Room().AgentOf(userId);
    }

    /// By the server alone, as fast as it goes.
    void Pass(double seconds)
    {
        for (int i = static_cast<int>(seconds * 60 + 0.5); i > 0; --i)
        {
            Clock::Skip(1.0 / 60);
            Here.Frame(1.0 / 60);
        }
    }

    Thief& Enter(const std::string& userId, std::optional<NetConditions> network = {})
    {
        return *Thieves.emplace_back(std::make_unique<Thief>(userId, Net.Port, network));
    }
    /// With all clients. Time passes as outside, or slower where the machine is busy: frames are of one length.
    bool Until(const std::function<bool()>& condition, double seconds)
    {
        constexpr double Frame = 1.0 / 100;
        for (const double end = Clock::Real() + seconds; Clock::Real() < end && !condition();)
        {
            const auto begun = std::chrono::steady_clock::now();
            HurryEggs();
            Here.Frame(Frame);
            if (++_frames % ClientsEvery == 0)
                for (const auto& thief : Thieves)
                    thief->Here.Frame(Frame * ClientsEvery);
            Clock::Skip(Frame);
            std::this_thread::sleep_until(begun + std::chrono::duration<double>(Frame));
        }
        return condition();
    }

    World Here;
    NetManager& Net = Here.Create("Network").Add<NetManager>();
    EggRunner* Runner = nullptr;
    std::function<void(SimPlayer&)> Prepare = [](SimPlayer&) {};    ///< Whoever joins.
    std::vector<std::unique_ptr<Thief>> Thieves;
    int ClientsEvery = 1;    ///< Frames of the server to one of theirs.

private:
    /// Nobody wants to wait for chicks in a test.
    void HurryEggs()
    {
        for (SimPlayer& p : Sim().Players)
            for (EggRecord& egg : p.Farm.Eggs)
                egg.Ready = std::min(egg.Ready, static_cast<int64_t>(Sim().UtcNow) + 2);
    }
    void Admit(const PlayerIdentity& player)
    {
        Runner->ServerPlayerJoined(player);
        if (SimPlayer* p = Sim().Find(player.UserId))
            Prepare(*p);
        Room().Mirror.All();
    }
    PlayerIdentity* Of(uint64_t clientId)
    {
        const auto found = std::ranges::find(_players, clientId, &PlayerIdentity::ClientId);
        return found == _players.end() ? nullptr : &*found;
    }

    const SessionAssignment _assignment;
    std::deque<PlayerIdentity> _players;
    int _frames = 0;
    HeldClock _clock;
};

}
