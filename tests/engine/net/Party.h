#pragma once

#include <functional>
#include <memory>
#include <thread>

#include "engine/net/NetCall.h"
#include "engine/net/NetList.h"
#include "engine/net/NetManager.h"
#include "engine/net/NetVar.h"
#include "engine/world/HeldClock.h"

namespace Zuvo::NetTest
{

struct Plot
{
    uint8_t Kind = 0;
    float Growth = 0.0f;    // 3 bytes of padding before it
    bool operator==(const Plot&) const = default;
};

/// Movement: changes at every step, and the newest wins.
struct Motion
{
    Vec3 Position;
    double Time = 0.0;

    void Serialize(NetStream& s) { s.Fields(Position, Time); }
    bool operator==(const Motion&) const = default;
};

/// A player object that writes down all that happens to it.
class Hero final : public NetComponent
{
public:
    NetVar<FixedText<32>> Name{*this, "Name"};
    NetVar<int> Coins{*this, "Coins"};
    NetVar<int> Level{*this, "Level", 1};
    NetVar<Plot> Secret{*this, "Secret", ReadBy::Owner};
    NetVar<Motion> Move{*this, "Move", ReadBy::Everyone, Delivery::Fast};
    NetList<Plot> Plots{*this, "Plots"};
    NetList<int> Hints{*this, "Hints", ReadBy::Owner};

    ServerCall<int, std::string> BuyRpc{*this, "BuyRpc", &Hero::OnBuy};
    ServerCall<Plot> PlantRpc{*this, "PlantRpc", &Hero::OnPlant, {.Id = 47285013}};
    ServerCall<Motion> InputRpc{*this, "InputRpc", &Hero::OnInput, {.How = Delivery::Fast}};
    ClientCall<Motion> StampRpc{*this, "StampRpc", &Hero::OnInput, {.How = Delivery::Fast}};
    ServerCall<> WaveRpc{*this, "WaveRpc", &Hero::OnWave, {.FromAnyone = true}};
    ClientCall<int> AnswerRpc{*this, "AnswerRpc", &Hero::OnAnswer};
    ClientCall<uint32_t, std::vector<uint8_t>> PartRpc{*this, "PartRpc", &Hero::OnPart, {.How = Delivery::Bulk}};

    void OnBuy(int item, const std::string& note) { Notes.push_back("buy " + std::to_string(item) + note); }
    void OnPlant(const Plot& plot) { Plots.Add(plot); }
    void OnInput(const Motion& motion);
    void OnWave() { Notes.push_back("wave from " + std::to_string(CallerId())); }
    void OnAnswer(int answer) { Notes.push_back("answer " + std::to_string(answer)); }
    void OnPart(uint32_t part, const std::vector<uint8_t>& data);

    void Created() override;
    void Spawned() override;
    void Despawned() override
    {
        Notes.push_back("despawned");
        if (IsClient())
            LastWords = Notes;
    }
    void OwnerChanged(uint64_t, uint64_t now) override { Notes.push_back("owner " + std::to_string(now)); }
    void GainedOwnership() override { Notes.push_back("gained, secret " + std::to_string(Secret->Kind)); }

    int Count(const std::string& note) const { return static_cast<int>(std::count(Notes.begin(), Notes.end(), note)); }

    inline static std::vector<std::string> LastWords;    ///< All notes of the client's object that left last.
    std::vector<std::string> Notes;
    std::vector<double> MoveDelays;    ///< Seconds from the write on the server to here.
    std::vector<double> Leads;         ///< Server time when a call arrives, less the time it was stamped with.
    size_t PartBytes = 0;
    uint32_t Parts = 0;
};

/// The one object of the test's scenes.
class Runner final : public NetComponent
{
public:
    NetVar<int> Round{*this, "Round"};
    NetList<int> Seats{*this, "Seats"};
    ServerCall<> AskRpc{*this, "AskRpc", &Runner::OnAsk, {.FromAnyone = true}};
    ClientCall<int> TellRpc{*this, "TellRpc", &Runner::OnTell};

    void OnAsk() { TellRpc.To(CallerId(), 7); }
    void OnTell(int answer) { Told += answer; }
    void Spawned() override
    {
        ++Spawns;
        if (IsClient())
            AskRpc();
    }

    int Told = 0;
    int Spawns = 0;
};

/// One machine: a world with a manager, stepped by hand.
struct Machine
{
    Machine() : Net(Here.Create("Network").Add<NetManager>()) {}

    Hero& Spawn(uint64_t owner, const Vec3& position = Zero)
    {
        Object* object = Templates::Create(Here, "NetTest/Hero", position);
        object->Get<NetObject>()->Spawn(owner);
        return *object->Get<Hero>();
    }
    Hero* FindHero() const { return Here.FindFirst<Hero>(); }
    Hero* FindOwnHero() const
    {
        Hero* own = nullptr;
        Here.ForEach<Hero>([&](Hero& hero) { own = hero.IsOwner() ? &hero : own; });
        return own;
    }

    World Here;
    NetManager& Net;
};

/// A server and its clients in one process, on loopback. Time passes with their frames, however busy the machine is.
class Party
{
public:
    static constexpr double FrameSeconds = 0.004;

    /// Starts the server on a free port.
    explicit Party(const char* scene = nullptr);

    Machine& AddClient(std::optional<NetConditions> conditions = {}, std::string payload = "hello");
    /// Adds one and waits until it has joined.
    Machine& Join(std::optional<NetConditions> conditions = {});

    void Frame();
    bool Until(const std::function<bool()>& condition, double seconds = 5.0);
    void For(double seconds)
    {
        Until([] { return false; }, seconds);
    }
    /// Long enough for everything sent to arrive on a good network.
    void Settle() { For(0.15); }

    std::vector<std::string> Notes;    ///< Of the server: who came and went.
    std::unique_ptr<Machine> Server = std::make_unique<Machine>();
    std::vector<std::unique_ptr<Machine>> Clients;
    bool HasStrangers = false;    ///< Threads of their own take part: frames take as long as they last.

private:
    HeldClock _clock;    ///< Last: goodbyes take their time when the party is over.
};

}
