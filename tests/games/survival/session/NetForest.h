#pragma once

#include <map>

#include "engine/world/HeldClock.h"
#include "games/survival/session/FastForest.h"

namespace Zuvo::Games::Survival::Testing
{

/// A player's machine: the same forest, and hands that a test moves.
class Camper
{
public:
    Camper(uint16_t port, const std::optional<NetConditions>& conditions)
    {
        Net.Port = port;
        Net.Conditions = conditions;
        if (!Net.StartClient())
            throw std::runtime_error("The client doesn't start.");
    }

    SurvivalRunner* Session() const { return SurvivalRunner::In(World); }
    /// Its own survivor; none until it has come.
    SurvivorAgent* Me()
    {
        SurvivalRunner* session = Session();
        if (!session)
            return nullptr;
        const auto mine = std::ranges::find_if(session->Agents(), [](const SurvivorAgent* agent) { return agent->IsOwner(); });
        if (mine == session->Agents().end())
            return nullptr;
        if (!std::exchange(_listens, true))
            session->FeedbackRpc.Heard.Always([this](FeedbackKind kind, int) { ++Heard[kind]; });
        return *mine;
    }
    /// `ground` is that of any machine: the forest is the same.
    std::shared_ptr<Legs> Walk(const Vec3& place, NavigationMesh& ground)
    {
        auto legs = std::make_shared<Legs>(*Me(), ground);
        legs->GoTo(place);
        Me()->Motor()->SetInput(legs);
        return legs;
    }

    Zuvo::World World;
    NetManager& Net = World.Create("Network").Add<NetManager>();
    std::map<FeedbackKind, int> Heard;

private:
    bool _listens = false;
};

/// A server and its players in one process, over whatever network there is between them. Time passes with their frames, however busy
/// the machine is.
class NetForest : public FastForest
{
public:
    NetForest() : FastForest("survival.forest", 0)
    {
        Net.ClientConnected.Always([this](uint64_t client)
        {
            const std::string name = "camper" + std::to_string(client);
            Players.push_back({.UserId = name, .DisplayName = name, .ClientId = client, .Connected = true});
            Session->ServerPlayerJoined(Players.back());
        });
    }

    Camper& Add(const std::optional<NetConditions>& conditions = {}, uint16_t port = 0)
    {
        Camper& camper = *Campers.emplace_back(std::make_unique<Camper>(port == 0 ? Net.Port : port, conditions));
        if (!Until([&] { return camper.Me() != nullptr; }, 20))
            throw std::runtime_error("The client doesn't get in.");
        return camper;
    }

    void Frame()
    {
        constexpr double Step = 0.01;
        Clock::Skip(Step);
        World.Frame(Step);
        for (const auto& camper : Campers)
            camper->World.Frame(Step);
        EachFrame.Raise();
    }
    bool Until(const std::function<bool()>& condition, double seconds)
    {
        for (const double end = Clock::Real() + seconds; Clock::Real() < end && !condition();)
            Frame();
        return condition();
    }
    void Pass(double seconds)
    {
        Until([] { return false; }, seconds);
    }

    std::vector<std::unique_ptr<Camper>> Campers;
    Event<> EachFrame;

private:
    HeldClock _clock;    ///< Last: networks say goodbye in real time.
};

}
