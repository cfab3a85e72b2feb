/*
 * Runs a server and its clients in one process, stepping them in turn and then moving the shared
 * clock on by one frame. The test object and scenes are registered during static initialisation.
 * Hero turns what reaches it into short notes that tests compare as text, so a change of wording
 * here breaks them.
 */
#include "Party.h"

#include "base/LogOutput.h"

namespace Zuvo::NetTest
{

namespace
{

// NetObject goes on before the component that needs it: added afterwards, it throws. The && chain
// stops at the first registration that returns false.
const bool Registered = Templates::Register("NetTest/Hero", [](Object& object)
{
    object.Add<NetObject>();
    object.Add<Hero>();
}) && Scenes::Register("NetTest/Valley", [](World& world)
{
    Object& runner = world.Create("Runner");
    runner.Add<NetObject>();
    runner.Add<Runner>();
}) && Scenes::Register("NetTest/Home", [](World& world) { world.Create("Home"); });

}

void Hero::Created()
{
    Coins.Changed.Always([this](int before, int now) { Notes.push_back("coins " + std::to_string(before) + ">" + std::to_string(now)); });
    Move.Changed.Always([this](const Motion&, const Motion& now) { MoveDelays.push_back(Clock::Real() - now.Time); });
    Plots.Changed.Always([this](const ListChange<Plot>& change)
    {
        // Indexed by the value of What, so the order must match that enum.
        static constexpr const char* Kinds[] = {"add ", "set ", "remove ", "clear "};
        Notes.push_back(Kinds[static_cast<int>(change.What)] + std::to_string(change.Index) + "=" + std::to_string(change.Value.Kind));
    });
}

void Hero::Spawned()
{
    const Runner* runner = InWorld().FindFirst<Runner>();
    Notes.push_back("spawned " + Name->ToString() + " coins " + std::to_string(Coins) + (IsOwner() ? " own" : "") +
                    (runner && runner->IsSpawned() ? " round " + std::to_string(runner->Round) : ""));
}

void Hero::OnInput(const Motion& motion)
{
    // Serves InputRpc on the server and StampRpc on a client, so the lead is taken on whichever
    // side the call arrives. It is positive when the stamp lies in the past.
    Leads.push_back(InWorld().FindFirst<NetManager>()->ServerTime() - motion.Time);
}

void Hero::OnPart(uint32_t part, const std::vector<uint8_t>& data)
{
    ++Parts;
    // Just the low eight bits of the number count: part 300 looks for bytes of 44.
    for (const uint8_t byte : data)
        PartBytes += byte == static_cast<uint8_t>(part);
}

Party::Party(const char* scene)
{
    Server->Net.ListenAddress = "127.0.0.1";
    // Port 0 lets the system choose. AddClient reads the port from here, so the server has to be
    // started first.
    Server->Net.Port = 0;
    Server->Net.ClientConnected.Always([this](uint64_t id) { Notes.push_back("+" + std::to_string(id)); });
    Server->Net.ClientDisconnected.Always([this](uint64_t id) { Notes.push_back("-" + std::to_string(id)); });
    if (!Server->Net.StartServer())
        throw std::runtime_error("The server doesn't start.");
    if (scene)
        Server->Net.LoadScene(scene);
    Frame();
}

Machine& Party::AddClient(std::optional<NetConditions> conditions, std::string payload)
{
    Clients.push_back(std::make_unique<Machine>());
    NetManager& net = Clients.back()->Net;
    net.Port = Server->Net.Port;
    net.ConnectionData = std::move(payload);
    net.Conditions = conditions;
    net.StartClient();
    return *Clients.back();
}

Machine& Party::Join(std::optional<NetConditions> conditions)
{
    Machine& client = AddClient(conditions);
    if (!Until([&] { return client.Net.IsConnectedClient(); }, 15.0))
        throw std::runtime_error("The client doesn't get in.");
    // Connected there as well
    Until([&] { return std::count(Notes.begin(), Notes.end(), "+" + std::to_string(client.Net.LocalClientId())) > 0; });
    return client;
}

void Party::Frame()
{
    const auto begun = std::chrono::steady_clock::now();
    const auto frame = [](Machine& machine) { machine.Here.Frame(FrameSeconds); };
    if (Server)
        frame(*Server);
    for (const auto& client : Clients)
        if (client)
            frame(*client);
    // Time moves once per frame for all machines together, so Settle's 0.15 s takes about 38
    // frames of 4 ms.
    Clock::Skip(FrameSeconds);
    if (HasStrangers)
        std::this_thread::sleep_until(begun + std::chrono::duration<double>(FrameSeconds));
}

bool Party::Until(const std::function<bool()>& condition, double seconds)
{
    for (const double end = Clock::Real() + seconds; Clock::Real() < end; Frame())
        if (condition())
            return true;
    // The last frame may have fulfilled it just as the time ran out.
    return condition();
}

}
