#include <cstdlib>

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "app/Restless.h"
#include "base/Text.h"
#include "engine/device/Device.h"
#include "games/creative/CreativeAgent.h"
#include "games/creative/PlotSpace.h"
#include "games/gloamforge/logic/stage/CraftStage.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "games/mystery/MysteryAgent.h"
#include "games/mystery/MysteryRunner.h"
#include "games/mystery/logic/StationMap.h"
#include "games/mystery/server/MysteryRoom.h"
#include "games/quillnap/logic/farm/FarmJson.h"
#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/session/server/EggRoom.h"
#include "games/scp/logic/match/SiteMatch.h"
#include "games/scp/session/ScpAgent.h"
#include "games/scp/session/ScpRunner.h"
#include "games/social/SocialAgent.h"
#include "games/social/SocialSpaceRunner.h"
#include "games/survival/logic/forest/ForestLayout.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/server/SurvivalRoom.h"
#include "games/townlife/TownAgent.h"
#include "games/townlife/logic/TownLayout.h"
#include "games/vantorbel/session/ClashAgent.h"
#include "games/vantorbel/session/ClashRunner.h"
#include "games/vantorbel/session/server/ClashRoom.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Shell::Restless
{

namespace
{

using namespace Games;
namespace GameIds = Platform::Logic::GameIds;
using Words = std::optional<std::string>;

/// No further from the middle than that, in metres.
auto Within(float half)
{
    return [half](const Vec3& place) { return std::abs(place.x) < half && std::abs(place.z) < half; };
}

// Quillnap

Words FarmOf(const std::string& user)
{
    const Quillnap::EggRoom* room = Quillnap::EggRunner::Instance()->Room();
    const Quillnap::SimPlayer* p = room ? room->Sim.Find(user) : nullptr;
    return p ? Words(fmt::format("{} pets, a treadmill of level {}", p->Farm.Pets.size(), p->Farm.Treadmill)) : std::nullopt;
}

// Gloamforge

Words PackOf(const std::string& user)
{
    Gloamforge::Logic::CraftStage* stage = Gloamforge::CraftRunner::Instance()->Sim();
    const Gloamforge::Logic::CraftPlayer* p = stage ? stage->Find(user) : nullptr;
    if (!p || !p->Present)
        return std::nullopt;
    std::array<uint8_t, Gloamforge::Logic::Items::Kinds> counts{};
    p->Items.CopyTo(counts);
    return fmt::format("items {}", fmt::join(counts, " "));
}

// The anomaly games

Words FateOf(const std::string& user)
{
    const Scp::SiteMatch* match = Scp::ScpRunner::Instance()->Sim();
    const auto p = match ? std::ranges::find(match->Players, user, &Scp::SitePlayer::Id) : decltype(match->Players.begin())();
    if (!match || p == match->Players.end() || !p->Present)
        return std::nullopt;
    return p->Escaped ? "freedom" : p->Down && p->RespawnIn < 0.0f ? "no life left" : "a life";
}

void UseTools(Random& random)
{
    Scp::ScpAgent* me = NetPlayer::Local()->Owner().Get<Scp::ScpAgent>();
    switch (random.Below(5))
    {
    case 0: return me->FlashlightRpc(random.Below(2) == 0);
    case 1: return me->SprayRpc(random.Below(2) == 0);
    case 2: return me->PlaceLedRpc();
    case 3: return me->ChalkRpc();
    default: return me->HideRpc();
    }
}

// Shelterwood

Words SurvivorOf(const std::string& user)
{
    Survival::SurvivalRoom* room = Survival::SurvivalRunner::Instance()->Room();
    const Survival::Logic::Survivor* p = room ? room->Sim.FindByUser(user) : nullptr;
    if (!p)
        return std::nullopt;
    std::string words = p->Vitals.State == Survival::Logic::LifeState::Alive ? "a life, a bag of" : "no life, a bag of";
    for (const auto& stack : p->Inventory.Snapshot())
        words += fmt::format(" {}x{}", stack.Count, static_cast<int>(stack.Item));
    return words;
}

// Who Froze?

Words SeatOf(const std::string& user)
{
    const Mystery::MysteryRoom* room = Mystery::MysteryRunner::Instance()->Room();
    if (!room)
        return std::nullopt;
    const auto& players = room->Match.Players();
    const auto p = std::ranges::find(players, user, &Mystery::MysteryPlayer::UserId);
    return p == players.end() ? std::nullopt : Words(fmt::format("role {}, {} tasks done", static_cast<int>(p->Role), p->TasksDone));
}

void WorkAndVote(Random& random)
{
    Mystery::MysteryAgent* me = Mystery::MysteryAgent::Local();
    const auto seat = static_cast<uint8_t>(random.Range(1, 4));
    switch (random.Below(4))
    {
    case 0: return me->FreezeRpc(seat);
    case 1: return me->ReportRpc(seat);
    case 2: return me->VoteRpc(seat);
    default: return me->BeginWorkRpc(static_cast<uint8_t>(random.Below(static_cast<int>(Mystery::StationMap::Current().Spots.size()))));
    }
}

// Vantorbel

Words FighterOf(const std::string& user)
{
    const Vantorbel::ClashRoom* room = Vantorbel::ClashRunner::In(World::Current())->Room();
    if (!room)
        return std::nullopt;
    const auto& players = room->Match.Players();
    const auto p = std::ranges::find(players, user, &Vantorbel::ClashPlayer::Id);
    return p == players.end() || !p->Present ? std::nullopt : Words(fmt::format("{} wins, {} barriers built", p->Kills, p->Built));
}

// Isle Maker

Words BuilderOf(const std::string& user)
{
    const NetPlayer* player = NetPlayer::Find(user);
    return player ? Words(fmt::format("{} blocks placed", player->Owner().Get<Creative::CreativeAgent>()->Placed.Value())) : std::nullopt;
}

void Build(Random& random)
{
    Creative::CreativeAgent* me = Creative::CreativeAgent::Local();
    const auto byte = [&random](int below) { return static_cast<uint8_t>(random.Below(below)); };
    const Int3 feet = Creative::PlotSpace::CellAt(me->Owner().Position());
    if (random.Below(5) == 0)
        return me->UndoRpc();
    me->PlaceRpc(static_cast<uint8_t>(feet.x + byte(3)), static_cast<uint8_t>(feet.y + byte(3)), static_cast<uint8_t>(feet.z + byte(3)), byte(10), 0);
}

// Places to be

void SitAndWave(Random& random)
{
    Social::SocialAgent* me = Social::SocialAgent::Local();
    const auto seats = static_cast<int>(WorldSlot<Social::SocialSpaceRunner>::Current()->Seats().size());
    switch (random.Below(4))
    {
    case 0: return me->StandRpc();
    case 1: return me->EmoteRpc(Emote::Wave);
    default: return me->SitRpc(random.Below(seats));
    }
}

bool Sits(const std::string& user)
{
    return NetPlayer::Find(user)->Owner().Get<Social::SocialAgent>()->IsSeated();
}

void Work(Random& random)
{
    random.Below(2) == 0 ? SitAndWave(random) : TownLife::TownAgent::Local()->UseRpc(random.Below(TownLife::TownLayout::StationCount));
}

const Game Played[] = {
    {.Id = std::string(GameIds::Quillnap), .MapId = "quillnap.darudove", .Has = FarmOf,
     .NewDocuments = {{"farm", ToJson(Quillnap::FarmJson::Write(Quillnap::FarmState::Fresh()))}}},
    {.Id = std::string(GameIds::Gloamforge), .MapId = "gloamforge.stage.2", .Has = PackOf},
    {.Id = "scp106", .MapId = "scp106.stage.3", .Has = FateOf, .Press = UseTools},
    {.Id = std::string(GameIds::Survival), .MapId = "survival.forest", .Has = SurvivorOf, .IsInside = Within(Survival::Logic::ForestLayout::HalfSize)},
    {.Id = std::string(GameIds::Mystery), .MapId = "mystery.polar-station", .Has = SeatOf, .Press = WorkAndVote},
    {.Id = std::string(GameIds::Parkour), .MapId = "parkour.lantern-carnival"},
    {.Id = std::string(GameIds::Vantorbel), .MapId = "vantorbel.graveyard", .Has = FighterOf},
    {.Id = std::string(GameIds::Creative), .MapId = "creative.island", .Has = BuilderOf, .Press = Build},
    {.Id = std::string(GameIds::Hub), .MapId = "hub.plaza", .Floats = Sits, .Press = SitAndWave},
    {.Id = std::string(GameIds::House), .MapId = "", .Floats = Sits, .Press = SitAndWave},
    {.Id = std::string(GameIds::TownLife), .MapId = "townlife.town", .IsInside = Within(TownLife::TownLayout::Bound), .Floats = Sits, .Press = Work},
};

class RestlessTest : public testing::TestWithParam<Game>
{
protected:
    RestlessTest() { Device::SetHeadless(true); }
    ~RestlessTest() override { Device::SetHeadless(false); }
};

}

/// ZUVO_RESTLESS=50 plays so many sessions of each game, of ten minutes each.
TEST_P(RestlessTest, WhateverPlayersDoTheWorldHolds)
{
    const char* const wanted = std::getenv("ZUVO_RESTLESS");
    const int sessions = wanted ? ParseNumber<int>(wanted).value_or(1) : 1;
    for (int seed = 1; seed <= sessions; ++seed)
    {
        const HeardLog log;
        Session session(GetParam(), static_cast<uint64_t>(seed));
        session.Play(wanted ? 600.0 : 45.0);
        for (const std::string& fault : session.Faults)
            ADD_FAILURE() << "seed " << seed << ", " << fault;
        for (const std::string& line : log.Lines(LogLevel::Error))
            ADD_FAILURE() << "seed " << seed << ", logged: " << line;
    }
}

INSTANTIATE_TEST_SUITE_P(AllGames, RestlessTest, testing::ValuesIn(Played), [](const auto& game) { return game.param.Id; });

}
