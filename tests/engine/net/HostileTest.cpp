#include <gtest/gtest.h>

#include <atomic>
#include <fstream>

#include <arpa/inet.h>
#include <enet/enet.h>
#include <poll.h>
#include <unistd.h>

#include "Party.h"
#include "base/Random.h"
#include "engine/net/NetSession.h"
#include "engine/net/link/Gate.h"

using namespace Zuvo;
using namespace Zuvo::NetTest;

namespace
{

sockaddr_in LocalAddress(uint16_t port)
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address;
}

/// Megabytes in use; not meaningful with a sanitizer, which keeps freed memory for a while.
double MemoryInUse()
{
#ifdef ZUVO_SANITIZE
    return 0;
#else
    size_t all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return static_cast<double>(resident) * 4096 / 1e6;
#endif
}

/// Sits between a client and its server, from where it can speak in the client's name.
class Meddler
{
public:
    using Datagram = std::vector<uint8_t>;
    /// Gets each of the client's datagrams and sends what it likes besides.
    using Trick = std::function<void(const Datagram&, const std::function<void(const Datagram&)>& send)>;

    Meddler(uint16_t serverPort, Trick trick) : _trick(std::move(trick))
    {
        sockaddr_in address = LocalAddress(0), server = LocalAddress(serverPort);
        socklen_t size = sizeof address;
        bind(_front, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(_front, reinterpret_cast<sockaddr*>(&address), &size);
        connect(_back, reinterpret_cast<sockaddr*>(&server), size);
        Port = ntohs(address.sin_port);
        _thread = std::thread([this] { Run(); });
    }
    ~Meddler()
    {
        _stop = true;
        _thread.join();
        close(_front);
        close(_back);
    }

    uint16_t Port;
    std::atomic<bool> Meddles = false;
    std::atomic<bool> KeepsAnswers = false;    ///< The client's, to long transfers. All others pass.
    std::atomic<size_t> BytesOut = 0;          ///< From the server.

private:
    Datagram Passing(const Datagram& datagram) const
    {
        constexpr size_t Answer = sizeof(ENetProtocolAcknowledge);
        if (!KeepsAnswers || datagram.empty())
            return datagram;
        size_t at = datagram[0] & 0x80 ? 4 : 2;
        Datagram passing(datagram.begin(), datagram.begin() + static_cast<ptrdiff_t>(at));
        for (; at + Answer <= datagram.size() && (datagram[at] & ENET_PROTOCOL_COMMAND_MASK) == ENET_PROTOCOL_COMMAND_ACKNOWLEDGE; at += Answer)
            if (datagram[at + 1] != static_cast<uint8_t>(Delivery::Bulk))
                passing.insert(passing.end(), datagram.begin() + static_cast<ptrdiff_t>(at), datagram.begin() + static_cast<ptrdiff_t>(at + Answer));
        passing.insert(passing.end(), datagram.begin() + static_cast<ptrdiff_t>(at), datagram.end());
        return passing;
    }
    void Run()
    {
        sockaddr_in client{};
        std::array<uint8_t, 65536> data;
        while (!_stop)
        {
            std::array<pollfd, 2> waits{{{_front, POLLIN, 0}, {_back, POLLIN, 0}}};
            poll(waits.data(), 2, 5);
            socklen_t length = sizeof client;
            for (ssize_t size; (size = recvfrom(_front, data.data(), data.size(), MSG_DONTWAIT, reinterpret_cast<sockaddr*>(&client), &length)) >= 0;)
            {
                const Datagram datagram = Passing(Datagram(data.data(), data.data() + size));
                send(_back, datagram.data(), datagram.size(), 0);
                if (Meddles)
                    _trick(datagram, [&](const Datagram& extra) { send(_back, extra.data(), extra.size(), 0); });
            }
            for (ssize_t size; (size = recv(_back, data.data(), data.size(), MSG_DONTWAIT)) >= 0; BytesOut += static_cast<size_t>(size))
                sendto(_front, data.data(), static_cast<size_t>(size), 0, reinterpret_cast<sockaddr*>(&client), sizeof client);
        }
    }

    Trick _trick;
    int _front = socket(AF_INET, SOCK_DGRAM, 0);
    int _back = socket(AF_INET, SOCK_DGRAM, 0);
    std::atomic<bool> _stop = false;
    std::thread _thread;
};

/// An honest player beside the attack: its calls are answered and its movement flows all the while.
struct Witness
{
    explicit Witness(Party& party) : Here(party), Client(party.Join()), There(party.Server->Spawn(Client.Net.LocalClientId()))
    {
        party.Until([&] { return Client.FindHero(); });
    }

    void PlayFor(double seconds)
    {
        Hero& copy = *Client.FindHero();
        copy.MoveDelays.clear();
        const int before = Sent;
        double next = 0;
        Here.Until([&]
        {
            if (Clock::Real() < next)
                return false;
            next = Clock::Real() + 1.0 / 30;
            There.Move = {Vec3(++Sent, 0, 0), Clock::Real()};
            copy.BuyRpc(Sent, "");
            return false;
        }, seconds);
        Here.Settle();
        EXPECT_EQ(There.Count("buy " + std::to_string(Sent)), 1);
        EXPECT_EQ(std::count_if(There.Notes.begin(), There.Notes.end(), [](const std::string& n) { return n.starts_with("buy"); }), Sent);
        EXPECT_GE(copy.MoveDelays.size(), size_t(Sent - before) * 9 / 10);
        std::sort(copy.MoveDelays.begin(), copy.MoveDelays.end());
        EXPECT_LT(copy.MoveDelays[copy.MoveDelays.size() * 9 / 10], 0.08);
    }

    Party& Here;
    Machine& Client;
    Hero& There;
    int Sent = 0;
};

}

TEST(Hostile, StrangersDatagramsDoNothing)
{
    Party party;
    party.HasStrangers = true;
    Witness witness(party);
    witness.PlayFor(0.3);
    const double memory = MemoryInUse();
    std::atomic<bool> stop = false;
    std::thread stranger([&, port = party.Server->Net.Port]
    {
        Random random(7);
        const sockaddr_in server = LocalAddress(port);
        while (!stop)
        {
            const int out = socket(AF_INET, SOCK_DGRAM, 0);
            for (int i = 0; i < 50; ++i)
            {
                // Noise, whole and cut; some of it looks like a connect, a known player, or a question for a cookie.
                std::vector<uint8_t> datagram(static_cast<size_t>(random.Below(i % 10 ? 200 : 5000)));
                for (uint8_t& byte : datagram)
                    byte = static_cast<uint8_t>(random.Next());
                if (datagram.size() > 4 && i % 3)
                {
                    const uint16_t head = htons(i % 3 == 1 ? 0x8FFF : 0x8000 | random.Below(8));
                    std::memcpy(datagram.data(), &head, 2);
                    datagram[4] = static_cast<uint8_t>(0x80 | random.Below(14));
                    if (i % 3 == 1)
                        datagram.resize(52), datagram[4] = 0x82;
                }
                sendto(out, datagram.data(), datagram.size(), 0, reinterpret_cast<const sockaddr*>(&server), sizeof server);
            }
            close(out);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));    // 10,000 a second
        }
    });
    witness.PlayFor(3);
    stop = true;
    stranger.join();
    EXPECT_LT(MemoryInUse() - memory, 5);
    EXPECT_EQ(party.Notes.size(), 1u);
    party.Join();    // and there is still room
}

TEST(Hostile, DamagedAndForgedDatagramsOfAClientHurtNobodyElse)
{
    Random random(3);
    const auto damage = [&](const Meddler::Datagram& datagram, const auto& send)
    {
        for (int i = 0; i < 8; ++i)
        {
            Meddler::Datagram bad = datagram;
            for (int flips = 1 + random.Below(4); flips > 0; --flips)
                bad[static_cast<size_t>(random.Below(static_cast<int>(bad.size())))] = static_cast<uint8_t>(random.Next());
            if (i % 2)
                bad.resize(static_cast<size_t>(random.Below(static_cast<int>(bad.size()))));
            send(bad);
        }
    };
    // Empty packets that wait for one which never comes, each to be kept until then.
    uint16_t sequence = 0;
    const auto hoard = [&](const Meddler::Datagram& datagram, const auto& send)
    {
        for (int i = 0; i < 20; ++i)
        {
            Meddler::Datagram bad(datagram.begin(), datagram.begin() + 2);
            bad[0] &= 0x3F;    // no time stamp
            for (int k = 0; k < 140; ++k)
            {
                ENetProtocolSendUnreliable packet{};
                packet.header.command = ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE;
                packet.header.reliableSequenceNumber = htons(3000);
                packet.unreliableSequenceNumber = htons(++sequence);
                const auto* bytes = reinterpret_cast<const uint8_t*>(&packet);
                bad.insert(bad.end(), bytes, bytes + sizeof packet);
            }
            send(bad);
        }
    };
    for (const Meddler::Trick& trick : {Meddler::Trick(damage), Meddler::Trick(hoard)})
    {
        Party party;
        party.HasStrangers = true;
        Witness witness(party);
        Meddler meddler(party.Server->Net.Port, trick);
        Machine& victim = party.AddClient();
        victim.Net.Shutdown(true);
        party.Until([&] { return !victim.Net.IsListening() && !victim.Net.ShutdownInProgress(); });
        victim.Net.Port = meddler.Port;
        victim.Net.StartClient();
        ASSERT_TRUE(party.Until([&] { return victim.Net.IsConnectedClient(); }));
        Hero& hero = party.Server->Spawn(victim.Net.LocalClientId());
        party.Settle();
        const double memory = MemoryInUse();
        meddler.Meddles = true;
        party.Until([&]
        {
            if (Hero* mine = victim.FindOwnHero())
                mine->InputRpc({Vec3(1, 2, 3), 1}), mine->PlantRpc({1, 1}), mine->BuyRpc(1, "apple");
            return false;
        }, 1);
        witness.PlayFor(2);
        EXPECT_LT(MemoryInUse() - memory, 15);
        EXPECT_TRUE(hero.IsSpawned());
        EXPECT_GT(hero.Plots.Count(), 0);
        EXPECT_EQ(witness.There.Plots.Count(), 0);
    }
}

TEST(Hostile, WrongMessagesFloodsAndOversizedCountsAreDropped)
{
    Party party;
    party.HasStrangers = true;
    Witness witness(party);
    Hero& target = witness.There;
    Hero& own = party.Server->Spawn(2);
    const double memory = MemoryInUse();

    // A client of our own build, and what it could send if it were changed.
    const auto enter = [&](Outbox& box)
    {
        auto link = Transport::Open({"127.0.0.1", party.Server->Net.Port, false, {}});
        double joined = 0;
        party.Until([&]
        {
            for (const Arrivals::Item& item : link->Receive().Items)
                if (item.What == Arrivals::Item::Kind::Opened)
                {
                    uint32_t protocol = NetProtocol, templates = 2166136261;
                    for (const std::string& name : Templates::Names())
                        for (size_t i = 0; i <= name.size(); ++i)
                            templates = (templates ^ static_cast<uint8_t>(name.c_str()[i])) * 16777619;
                    std::string payload = "x";
                    NetStream& s = box.Begin(NetMessage::Join, Delivery::Reliable, 1);
                    s.Fields(protocol, templates);
                    s.Value(payload);
                    box.End();
                    uint32_t scene = 1;
                    box.Begin(NetMessage::Loaded, Delivery::Reliable, 1).Packed(scene);    // too early: ignored
                    box.End();
                    joined = Clock::Real();
                }
            if (joined > 0 && Clock::Real() > joined + 0.1)
            {
                uint32_t scene = 1;
                box.Begin(NetMessage::Loaded, Delivery::Reliable, 1).Packed(scene);
                box.End();
                link->Send(box);
                return true;
            }
            link->Send(box);
            return false;
        });
        party.Settle();
        return link;
    };
    Outbox box;
    auto link = enter(box);
    ASSERT_EQ(party.Notes.back(), "+2");

    const auto call = [&](uint64_t object, uint64_t component, uint32_t id, const std::vector<uint8_t>& rest)
    {
        NetStream& s = box.Begin(NetMessage::Call, Delivery::Reliable, 1);
        s.Packed(object);
        s.Packed(component);
        s.Fields(id);
        box.Bytes.insert(box.Bytes.end(), rest.begin(), rest.end());
        box.End();
    };
    constexpr uint32_t Plant = 47285013;
    const std::vector<uint8_t> plot{1, 0, 0, 0, 0, 0, 0, 0};
    call(target.ObjectId(), 0, Plant, plot);           // somebody else's object
    call(99, 0, Plant, plot);                          // no such object, component, call
    call(own.ObjectId(), 7, Plant, plot);
    call(own.ObjectId(), ~0ull, Plant, plot);
    call(own.ObjectId(), 0, 12345, plot);
    call(own.ObjectId(), 0, Plant, {1, 2, 3});         // too short
    uint32_t buy = 2166136261;
    for (const char c : std::string_view("BuyRpc"))
        buy = (buy ^ static_cast<uint8_t>(c)) * 16777619;
    call(own.ObjectId(), 0, buy, {2, 0xFF, 0xFF, 0xFF, 0xFF, 0x7F, 'x'});    // a text of 34 GB
    for (int kind = 0; kind < 20; ++kind)
    {
        box.Begin(static_cast<NetMessage>(kind), Delivery::Reliable, 1).Packed(kind);
        box.End();
    }
    call(own.ObjectId(), 0, Plant, plot);              // the honest one behind all that
    link->Send(box);
    party.Settle();
    EXPECT_EQ(target.Plots.Count(), 0);
    EXPECT_EQ(own.Plots.Count(), 1);
    EXPECT_EQ(own.Count("spawned  coins 0"), 1);

    // 20,000 calls a second: a share gets through, and the link is cut.
    own.Notes.clear();
    const double start = Clock::Real();
    witness.Here.Until([&]
    {
        for (int i = 0; i < 80; ++i)
            call(own.ObjectId(), 0, Plant, plot);
        link->Send(box);
        return party.Notes.back() == "-2";
    }, 5);
    EXPECT_EQ(party.Notes.back(), "-2");
    EXPECT_LT(own.Plots.Count(), 400 + 200 * (Clock::Real() - start) + 2);
    witness.PlayFor(1);
    EXPECT_LT(MemoryInUse() - memory, 15);
}

TEST(Hostile, SilentStrangersMakeRoom)
{
    Party party;
    party.HasStrangers = true;
    std::vector<std::unique_ptr<Transport>> links;
    for (int i = 0; i < 36; ++i)
        links.push_back(Transport::Open({"127.0.0.1", party.Server->Net.Port, false, {}}));
    // A few hold their places for a while, and players get in.
    int gone = 0;
    party.Until([&]
    {
        for (const auto& link : links)
            for (const Arrivals::Item& item : link->Receive().Items)
                gone += item.What == Arrivals::Item::Kind::Closed;
        return gone >= 36 - 16;
    }, 9);
    EXPECT_EQ(gone, 36 - 16);
    EXPECT_TRUE(party.Join().Net.IsConnectedClient());
    EXPECT_EQ(party.Notes.size(), 1u);
}

TEST(Hostile, WhoNeverAnswersATransferIsNotSentItForEver)
{
    Party party;
    party.HasStrangers = true;
    Meddler meddler(party.Server->Net.Port, {});
    Machine& client = party.AddClient();
    client.Net.Shutdown();
    party.Until([&] { return !client.Net.IsListening() && !client.Net.ShutdownInProgress(); });
    client.Net.Port = meddler.Port;
    client.Net.StartClient();
    ASSERT_TRUE(party.Until([&] { return client.Net.IsConnectedClient(); }));
    Hero& hero = party.Server->Spawn(client.Net.LocalClientId());
    ASSERT_TRUE(party.Until([&] { return client.FindHero(); }));
    Hero& copy = *client.FindHero();

    meddler.KeepsAnswers = true;
    meddler.BytesOut = 0;
    for (uint32_t part = 0; part < 200; ++part)
        hero.PartRpc.ToOwner(part, std::vector<uint8_t>(4000));
    const double start = Clock::Real();
    int sent = 0;
    party.Until([&]
    {
        if (client.Net.IsListening() && ++sent % 10 == 0)
            copy.BuyRpc(sent, "");    // Everything else is answered.
        return party.Server->Net.ConnectedClients().empty();
    }, 20);
    EXPECT_TRUE(party.Server->Net.ConnectedClients().empty());
    EXPECT_NEAR(Clock::Real() - start, 12.5, 3.0);
    EXPECT_LT(meddler.BytesOut, 2'000'000u);
}

TEST(Hostile, UnfinishedConnectionsMakeRoom)
{
    // From each of three addresses, 40 connections that are begun again and again, and whose answers nobody reads.
    Party party;
    party.HasStrangers = true;
    const sockaddr_in server = LocalAddress(party.Server->Net.Port);
    std::atomic<bool> stop = false;
    std::thread strangers([&]
    {
        std::vector<int> sockets;
        std::vector<uint32_t> cookies;
        for (int i = 0; i < 120; ++i)
        {
            sockaddr_in own = LocalAddress(0);
            own.sin_addr.s_addr = htonl(INADDR_LOOPBACK + 1 + static_cast<uint32_t>(i % 3));
            const int out = sockets.emplace_back(socket(AF_INET, SOCK_DGRAM, 0));
            bind(out, reinterpret_cast<const sockaddr*>(&own), sizeof own);
            connect(out, reinterpret_cast<const sockaddr*>(&server), sizeof server);
            Wire::Gate::Hello hello;
            send(out, &hello, sizeof hello, 0);
            pollfd wait{out, POLLIN, 0};
            poll(&wait, 1, 1000);
            recv(out, &hello, sizeof hello, 0);
            cookies.push_back(hello.Cookie);
        }
        for (uint32_t round = 0; !stop; ++round)
            for (size_t i = 0; i < sockets.size() && !stop; ++i)
            {
                struct
                {
                    uint16_t Head = htons(0x8FFF), SentTime = 0;
                    ENetProtocolConnect Connect{};
                } __attribute__((packed)) knock;
                knock.Connect.header = {0x82, 0xFF, htons(1)};    // To be acknowledged.
                knock.Connect.mtu = htonl(1200);
                knock.Connect.windowSize = htonl(65536);
                knock.Connect.channelCount = htonl(3);
                knock.Connect.connectID = round;
                knock.Connect.data = htonl(cookies[i]);
                send(sockets[i], &knock, sizeof knock, 0);
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            }
        for (const int out : sockets)
            close(out);
    });
    party.For(1.5);
    EXPECT_TRUE(party.Join().Net.IsConnectedClient());
    stop = true;
    strangers.join();
}

TEST(Hostile, WhoNeverAnswersTheGoodbyeMakesRoom)
{
    // From three addresses, one connection after another that is completed and then falls silent for good.
    Party party;
    party.HasStrangers = true;
    std::atomic<bool> stop = false;
    std::thread strangers([&, port = party.Server->Net.Port]
    {
        const sockaddr_in server = LocalAddress(port);
        ENetAddress there{server.sin_addr.s_addr, port};
        for (uint32_t i = 0; !stop; ++i)
        {
            ENetAddress own{htonl(INADDR_LOOPBACK + 1 + i % 3), 0};
            ENetHost* host = enet_host_create(&own, 1, 3, 0, 0);
            Wire::Gate::Hello hello;
            const ENetBuffer question{&hello, sizeof hello};
            ENetBuffer answer{&hello, sizeof hello};
            ENetAddress from;
            enet_socket_send(host->socket, &there, &question, 1);
            pollfd wait{host->socket, POLLIN, 0};
            poll(&wait, 1, 200);
            enet_socket_receive(host->socket, &from, &answer, 1);
            enet_host_connect(host, &there, 3, hello.Cookie);
            ENetEvent event;
            enet_host_service(host, &event, 50);
            enet_host_flush(host);
            enet_host_destroy(host);
        }
    });
    party.For(3);
    Machine& client = party.AddClient();
    EXPECT_TRUE(party.Until([&] { return client.Net.IsConnectedClient(); }, 5)) << "sooner than ENet gives silent ones up";
    stop = true;
    strangers.join();
}
