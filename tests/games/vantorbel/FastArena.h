#pragma once

#include <deque>
#include <stdexcept>

#include "engine/net/NetManager.h"
#include "engine/world/HeldClock.h"
#include "games/parkour/BotInput.h"
#include "games/vantorbel/bot/ClashBotPilot.h"
#include "games/vantorbel/session/ClashRunner.h"
#include "platform/Await.h"
#include "platform/core/LaunchArgs.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Vantorbel::Testing
{

using namespace Platform;

/// A game server whose fighters have nobody at the other end, so that minutes pass in moments. Matches are short.
class FastArena
{
public:
    explicit FastArena(std::string_view mapId = ClashArenas::GraveyardId, int capacity = 8) : _own(std::make_unique<Zuvo::World>()), World(*_own)
    {
        Begin(mapId, capacity);
    }
    /// In a world of the test's own.
    FastArena(Zuvo::World& world, std::string_view mapId) : World(world) { Begin(mapId, 8); }
    virtual ~FastArena() { LaunchArgs::Set({}); }

    ClashAgent& Join(const std::string& userId, const std::string& partyId = "", uint64_t client = 0, bool isPerson = false)
    {
        PlayerIdentity& player = Players.emplace_back(PlayerIdentity{
            .UserId = userId, .DisplayName = userId, .InputType = isPerson ? "touch" : "", .PartyId = partyId, .ClientId = client});
        const int n = static_cast<int>(Players.size());
        player.Avatar = {.Skin = n % 4, .Hair = n % 2 == 0 ? "short" : "bun", .HairColor = n % 5, .TopColor = 4 + 3 * n, .BottomColor = 2 + n};
        Session->ServerPlayerJoined(player);
        return Agent(userId);
    }
    PlayerIdentity& Player(std::string_view userId) { return *std::ranges::find(Players, userId, &PlayerIdentity::UserId); }
    ClashAgent& Agent(std::string_view userId)
    {
        return **std::ranges::find(Session->Fighters(), userId, [](const ClashAgent* fighter) { return std::string_view(fighter->UserId()); });
    }
    void Leave(const std::string& userId) { Session->ServerPlayerLeft(Player(userId)); }
    /// Whether the user is in the arena.
    bool Has(std::string_view userId) const
    {
        return std::ranges::any_of(Session->Fighters(), [&](const ClashAgent* fighter) { return fighter->UserId() == userId; });
    }

    virtual void Frame(double seconds = 1.0 / 30)
    {
        Clock::Skip(seconds);
        World.Frame(seconds);
    }
    void Pass(double seconds)
    {
        for (int i = static_cast<int>(seconds * 30 + 0.5); i > 0; --i)
            Frame();
    }
    bool Until(const std::function<bool()>& condition, double seconds)
    {
        for (int i = static_cast<int>(seconds * 30); i > 0 && !condition(); --i)
            Frame();
        return condition();
    }
    /// Past the lobby, and past the moments in which nobody can be hurt.
    void Start()
    {
        if (!Until([this] { return Session->Phase == ClashPhase::Playing; }, 20))
            throw std::runtime_error("The match doesn't start.");
        Pass(3);
    }

private:
    void Begin(std::string_view mapId, int capacity)
    {
        LaunchArgs::Set({"-zuvo-fast"});
        Net.ListenAddress = "127.0.0.1";
        Net.Port = 0;
        if (!Net.StartServer())
            throw std::runtime_error("The server doesn't start.");
        Net.LoadScene(std::string(ClashRunner::Scene));
        Pass(0.1);
        Session = ClashRunner::In(World);
        Session->Started.Always([this] { ++Starts; });
        Session->Finished.Always([this](const GameOutcome& outcome) { Outcomes.push_back(outcome); });
        Assignment.MapId = mapId;
        Assignment.Capacity = capacity;
        Platform::Testing::Await(World, Session->ServerLoad(Assignment));
        Session->ServerBegin(Assignment);
    }

    std::unique_ptr<Zuvo::World> _own;

public:
    Zuvo::World& World;
    NetManager& Net = World.Create("Network").Add<NetManager>();
    SessionAssignment Assignment;
    ClashRunner* Session = nullptr;
    std::deque<PlayerIdentity> Players;
    int Starts = 0;
    std::vector<GameOutcome> Outcomes;
};

/// A player's machine with a bot at its controls.
class BotPlayer
{
public:
    /// None: the game's own pilot.
    using MakePilot = std::function<std::unique_ptr<IBotPilot>(ClashRunner&)>;

    explicit BotPlayer(uint16_t port, MakePilot makePilot = {}) : _makePilot(std::move(makePilot))
    {
        Net.Port = port;
        if (!Net.StartClient())
            throw std::runtime_error("The client doesn't start.");
    }

    ClashRunner* Session() const { return ClashRunner::In(World); }
    void Frame(double seconds)
    {
        ClashRunner* const session = Session();
        const auto isMine = [](const ClashAgent* fighter) { return fighter->IsOwner(); };
        if (session && session->ClientWorldReady())
            if (const auto me = std::ranges::find_if(session->Fighters(), isMine); me != session->Fighters().end())
            {
                if (!Pilot)
                    Pilot = _makePilot ? _makePilot(*session) : std::make_unique<ClashBotPilot>(*session);
                (*me)->Motor()->SetInput(_hands);
                _hands->Think(*Pilot, static_cast<float>(seconds));
            }
        World.Frame(seconds);
    }

    Zuvo::World World;
    NetManager& Net = World.Create("Network").Add<NetManager>();
    std::unique_ptr<IBotPilot> Pilot;

private:
    const MakePilot _makePilot;
    const std::shared_ptr<Parkour::Testing::BotInput> _hands = std::make_shared<Parkour::Testing::BotInput>();
};

/// Bots among themselves, each on a machine of its own, so that it sees what a player's machine is told. All clocks run ahead
/// together.
class BotArena : public FastArena
{
public:
    /// With `person` the first of them plays that way, and counts as one.
    BotArena(std::string_view mapId, int bots, BotPlayer::MakePilot person = {}, bool isShort = true) : FastArena(mapId)
    {
        if (!isShort)
            LaunchArgs::Set({});
        for (int i = 0; i < bots; ++i)
            Assignment.ExpectedPlayers.push_back("bot" + std::to_string(i + 1));
        Session->ServerBegin(Assignment);    // now they are expected
        Net.ClientConnected.Always([this, hasPerson = bool(person)](uint64_t client)
        { Join("bot" + std::to_string(Players.size() + 1), "", client, hasPerson && Players.empty()); });
        for (int i = 0; i < bots; ++i)
        {
            BotPlayer& bot = *Bots.emplace_back(std::make_unique<BotPlayer>(Net.Port, i == 0 ? person : BotPlayer::MakePilot()));
            if (!Until([&] { return bot.Pilot != nullptr; }, 200))
                throw std::runtime_error("The bot doesn't get in.");
        }
    }

    void Frame(double seconds = 1.0 / 30) override
    {
        FastArena::Frame(seconds);
        for (const auto& bot : Bots)
            bot->Frame(seconds);
    }

    std::vector<std::unique_ptr<BotPlayer>> Bots;

private:
    HeldClock _clock;    ///< Last: networks say goodbye in real time.
};

}
