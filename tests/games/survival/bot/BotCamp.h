#pragma once

#include "base/ThreadSeconds.h"
#include "engine/world/HeldClock.h"
#include "games/parkour/BotInput.h"
#include "games/survival/bot/SurvivalBotPilot.h"
#include "games/survival/session/FastForest.h"

namespace Zuvo::Games::Survival::Testing
{

/// A player's machine with a bot at its controls.
class BotPlayer
{
public:
    explicit BotPlayer(uint16_t port)
    {
        Net.Port = port;
        if (!Net.StartClient())
            throw std::runtime_error("The client doesn't start.");
    }

    SurvivorAgent* Me()
    {
        SurvivalRunner* session = SurvivalRunner::In(World);
        if (!session)
            return nullptr;
        const auto mine = std::ranges::find_if(session->Agents(), [](const SurvivorAgent* agent) { return agent->IsOwner(); });
        return mine == session->Agents().end() ? nullptr : *mine;
    }
    void Frame(double seconds)
    {
        if (SurvivorAgent* me = Me())
        {
            if (!Pilot)
                Pilot.emplace(*SurvivalRunner::In(World));
            me->Motor()->SetInput(_hands);
            const double start = ThreadSeconds();
            _hands->Think(*Pilot, static_cast<float>(seconds));
            ThoughtFor = ThreadSeconds() - start;
        }
        World.Frame(seconds);
    }

    Zuvo::World World;
    NetManager& Net = World.Create("Network").Add<NetManager>();
    std::optional<SurvivalBotPilot> Pilot;
    double ThoughtFor = 0;    ///< Seconds of the last frame.

private:
    const std::shared_ptr<Parkour::Testing::BotInput> _hands = std::make_shared<Parkour::Testing::BotInput>();
};

/// Bots alone in the forest, each on a machine of its own, so that it sees what a player's machine is told. All clocks run ahead
/// together: a night passes in seconds.
class BotCamp : public FastForest
{
public:
    explicit BotCamp(const std::string& mapId, int bots) : FastForest(mapId, 0)
    {
        Net.ClientConnected.Always([this](uint64_t client)
        {
            const std::string name = "bot" + std::to_string(client);
            Players.push_back({.UserId = name, .DisplayName = name, .IsBot = true, .ClientId = client, .Connected = true});
            Session->ServerPlayerJoined(Players.back());
        });
        for (int i = 0; i < bots; ++i)
        {
            BotPlayer& bot = *Bots.emplace_back(std::make_unique<BotPlayer>(Net.Port));
            if (!Until([&] { return bot.Pilot.has_value(); }, 200))
                throw std::runtime_error("The bot doesn't get in.");
        }
    }

    void Frame()
    {
        constexpr double Step = 1.0 / 30;
        Clock::Skip(Step);
        World.Frame(Step);
        for (const auto& bot : Bots)
            bot->Frame(Step);
        EachFrame.Raise();
    }
    bool Until(const std::function<bool()>& condition, double seconds)
    {
        for (int i = static_cast<int>(seconds * 30); i > 0 && !condition(); --i)
            Frame();
        return condition();
    }
    std::string Outcome(size_t bot) const { return Bots.at(bot)->Pilot->Outcome(); }
    bool AllDone() const
    {
        return std::ranges::all_of(Bots, [](const auto& bot) { return bot->Pilot && !bot->Pilot->Outcome().empty(); });
    }

    std::vector<std::unique_ptr<BotPlayer>> Bots;
    Event<> EachFrame;

private:
    HeldClock _clock;    ///< Last: networks say goodbye in real time.
};

}
