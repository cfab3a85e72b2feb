#pragma once

#include <memory>

#include "engine/net/NetVar.h"
#include "games/social/session/SocialSpaceRunner.h"
#include "games/townlife/logic/TownWork.h"

namespace Zuvo::Games::TownLife
{

using namespace Logic;

class TownRoom;
class TownWorld;

/// The session of the town: a social space with a day clock, small jobs that the backend pays, and a lantern festival. On clients it
/// offers the stations, and shows the hour and the lanterns; what a player's use of a station does, the server's `TownRoom` decides.
class TownRunner final : public Social::SocialSpaceRunner
{
public:
    static constexpr std::string_view Scene = "TownLife";
    static constexpr std::string_view TownspersonTemplate = "Zuvo/Prefabs/Townsperson";

    /// The session of the scene now loaded, or none.
    static TownRunner* Town() { return dynamic_cast<TownRunner*>(Active()); }

    // Written by the server. The order is part of the protocol
    NetVar<double> ClockStart{*this, "ClockStart"};
    NetVar<FestivalPhase> FestivalNow{*this, "FestivalNow"};
    NetVar<double> FestivalEndsAt{*this, "FestivalEndsAt"};    ///< While there is one.
    NetVar<double> FestivalNextAt{*this, "FestivalNextAt"};    ///< At the earliest.
    NetVar<uint8_t> Hooks{*this, "Hooks"};                     ///< A bit each: it holds a lantern.

    bool IsHung(int hook) const { return Hooks >> hook & 1; }
    /// Seconds since the town's first morning, which TownClock asks for.
    double DayTime() const { return ServerTime() - ClockStart; }

    /// The town at its server. None on clients, and none before the session begins.
    TownRoom* Room() const { return _room.get(); }

    TownRunner();
    ~TownRunner() override;

    std::string GameId() const override;
    std::string Title() const override;
    std::vector<std::string_view> Tips() const override;
    const std::vector<Social::SeatSpot>& Seats() const override { return _seats; }
    const std::vector<Social::SpaceInteraction>& Interactions() const override { return _interactions; }
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    void ServerPlayerLeft(const Platform::PlayerIdentity& player) override;

    void Update() override;
    void LateUpdate() override;

protected:
    std::string_view PlayerTemplate() const override { return TownspersonTemplate; }
    Vec3 SpawnPoint(int index) const override;
    void BuildWorld() override;
    void ServerSpawned(const Platform::PlayerIdentity& player, Social::SocialAgent& agent) override;

private:
    friend class TownRoom;

    std::unique_ptr<TownRoom> _room;
    Ref<TownWorld> _world;
    std::vector<Social::SeatSpot> _seats;
    std::vector<Social::SpaceInteraction> _interactions;    ///< On clients.
};

}
