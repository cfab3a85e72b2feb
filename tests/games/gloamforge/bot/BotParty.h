#pragma once

#include <algorithm>

#include "games/gloamforge/logic/stage/CraftStage.h"
#include "games/gloamforge/bot/Newcomer.h"
#include "games/parkour/BotInput.h"

namespace Zuvo::Games::Gloamforge::Testing
{

/// A bot at the controls of a player's machine.
class BotPlayer
{
public:
    explicit BotPlayer(Machine& machine) : Client(machine), Pilot(machine.Runner())
    {
        machine.Here.Create("Bot").Add<Brain>(*this);
    }

    void Think(double seconds)
    {
        Client.Agent()->Motor()->SetInput(_hands);
        const double before = ThreadSeconds();
        _hands->Think(Hands ? *Hands : Pilot, static_cast<float>(seconds));
        const double thought = ThreadSeconds() - before;
        Thought += thought;
        LongestThought = std::max(LongestThought, thought);
        SlowThoughts += thought > 0.008;
        ++Thoughts;
    }
    const BotTally& Tally() const { return Pilot.Mind().Tally; }

    Machine& Client;
    CraftBotPilot Pilot;
    std::unique_ptr<Platform::IBotPilot> Hands;    ///< Somebody who plays by the pilot, but in their own way.
    double Thought = 0.0, LongestThought = 0.0;    ///< Seconds, of all frames and of one.
    int Thoughts = 0, SlowThoughts = 0;            ///< All frames, and those above 8 ms.

private:
    /// It thinks within its own machine's frame, as in the program: then "who is here" means that machine's players.
    struct Brain final : Component
    {
        explicit Brain(BotPlayer& bot) : Bot(bot) {}
        void Update() override { Bot.Think(InWorld().FrameSeconds()); }
        BotPlayer& Bot;
    };

    const std::shared_ptr<Parkour::Testing::BotInput> _hands = std::make_shared<Parkour::Testing::BotInput>();
};

/// A stage played by bots, each on a machine of its own, so that it sees what a player's machine is told. All clocks run ahead together:
/// a night passes in seconds.
class BotParty
{
public:
    BotParty(int stage, int bots, std::string session = "bots")
        : Party({.SessionId = std::move(session), .MapId = StageSpec::MapIdFor(stage), .Capacity = 4, .ExpectedPlayers = Names(bots)})
    {
        for (const std::string& name : Names(bots))
            Party.Connect(name);
        for (Machine& client : Party.Clients)
        {
            Party.AwaitIsland(client);
            Bots.emplace_back(client);
        }
        Party.Hurries = true;
    }

    void Frame()
    {
        constexpr double FrameSeconds = 1.0 / 30;
        Party.Frame(FrameSeconds);
    }
    /// That bot becomes somebody at a phone.
    void MakePerson(int bot)
    {
        for (const CraftAgent* agent : Party.Runner().Agents())
            if (agent->UserId() == Party.Players[bot].UserId)
                agent->Player()->Input = Platform::InputKind::Touch;
        Bots[bot].Hands = std::make_unique<Newcomer>(Bots[bot].Client, Bots[bot].Pilot);
    }
    /// To the stage's outcome. False when it has none in its time.
    bool PlayOut()
    {
        const double end = Clock::Real() + Party.Sim().Spec.TotalSeconds() + 30.0;
        const auto isOver = [](const BotPlayer& bot) { return !bot.Pilot.Outcome().empty(); };
        while (Clock::Real() < end && !std::ranges::all_of(Bots, isOver))
            Frame();
        return std::ranges::all_of(Bots, isOver);
    }

    CraftParty Party;
    std::deque<BotPlayer> Bots;

private:
    static std::vector<std::string> Names(int bots)
    {
        std::vector<std::string> names;
        for (int i = 0; i < bots; ++i)
            names.push_back("bot" + std::to_string(i));
        return names;
    }
};

}
