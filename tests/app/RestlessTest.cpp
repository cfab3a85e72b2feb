#include <cstdlib>

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "app/Catalogue.h"
#include "app/Restless.h"
#include "base/Text.h"
#include "engine/device/Device.h"
#include "games/creative/session/CreativeAgent.h"
#include "games/creative/session/PlotSpace.h"
#include "games/gloamforge/logic/stage/CraftStage.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "games/mystery/logic/StationMap.h"
#include "games/mystery/session/MysteryAgent.h"
#include "games/mystery/session/MysteryRunner.h"
#include "games/mystery/session/server/MysteryRoom.h"
#include "games/quillnap/logic/farm/FarmJson.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/session/server/EggRoom.h"
#include "games/scp/logic/match/SiteMatch.h"
#include "games/scp/session/ScpAgent.h"
#include "games/scp/session/ScpRunner.h"
#include "games/social/session/SocialAgent.h"
#include "games/social/session/SocialSpaceRunner.h"
#include "games/survival/logic/forest/ForestLayout.h"
#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"
#include "games/survival/session/server/SurvivalRoom.h"
#include "games/townlife/logic/TownLayout.h"
#include "games/townlife/session/TownAgent.h"
#include "games/vantorbel/session/ClashAgent.h"
#include "games/vantorbel/session/ClashRunner.h"
#include "games/vantorbel/session/server/ClashRoom.h"
#include "platform/logic/GameIds.h"
#include "platform/logic/PlazaLayout.h"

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

void UseValley(Random& random)
{
    using namespace Quillnap;
    EggAgent* me = EggAgent::Local();
    switch (random.Below(8))
    {
    case 0: return me->BuyRpc(static_cast<BuyItem>(random.Below(7)));
    case 1: return me->TrapRpc();
    case 2: return me->EquipBestRpc();
    case 3: return me->MountRpc(random.Below(2) == 0, 0);
    default: return me->Interact(static_cast<EggInteract>(random.Below(12)), random.Below(24));
    }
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

void DigAndBuild(Random& random)
{
    using namespace Gloamforge::Logic;
    Gloamforge::CraftAgent* me = Gloamforge::CraftAgent::Local();
    const Cell feet = Cell::Of(me->Owner().Position());
    const Cell near{feet.X + random.Below(3) - 1, feet.Y + random.Below(4) - 1, feet.Z + random.Below(3) - 1};
    switch (random.Below(7))
    {
    case 0: me->StartMine(near); break;
    case 1: me->Break(near); break;
    case 2: me->Place(near, static_cast<Item>(random.Below(12))); break;
    case 3: me->Interact(near); break;
    case 4: me->CraftRpc(static_cast<Recipe>(random.Below(25))); break;
    case 5: me->DepositRpc(); break;
    default: me->AttackRpc(); break;
    }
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

/// Whoever is taken hangs where they were.
bool IsTaken(const std::string& user)
{
    return NetPlayer::Find(user)->Owner().Get<Scp::ScpAgent>()->Status->Down();
}

void UseTools(Random& random)
{
    Scp::ScpAgent* me = NetPlayer::Local()->Owner().Get<Scp::ScpAgent>();
    const bool on = random.Below(2) == 0;
    switch (random.Below(12))
    {
    case 0: return me->FlashlightRpc(on);
    case 1: return me->SprayRpc(on);
    case 2: return me->NightVisionRpc(on);
    case 3: return me->PhoneRpc(on);
    case 4: return me->PlaceLedRpc();
    case 5: return me->ChalkRpc();
    case 6: return me->FlareRpc();
    case 7: return me->ScreamRpc();
    case 8: return me->SmashRpc();
    case 9: return me->SealRpc();
    case 10: return me->AcidRpc();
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
        if (std::ranges::count(Survival::Logic::ItemRules::RadioParts, stack.Item) == 0)    // Those stay behind, for the others.
            words += fmt::format(" {}x{}", stack.Count, static_cast<int>(stack.Item));
    return words;
}

/// Each dawn brings back whoever is out.
int DawnsOfForest()
{
    const Survival::Logic::ClockReading& now = Survival::SurvivalRunner::Instance()->Room()->Sim.Now();
    return now.Cycle + (now.Phase == Survival::Logic::DayPhase::Dawn ? 1 : 0);
}

void UseForest(Random& random)
{
    namespace Rules = Survival::Logic;
    Survival::SurvivorAgent* me = Survival::SurvivorAgent::Local();
    const auto item = static_cast<Rules::ItemId>(random.Range(1, 52));
    switch (random.Below(8))
    {
    case 0: return me->EndHoldRpc();
    case 1: return me->StrikeRpc();
    case 2: return me->DropItemRpc(item);
    case 3: return me->UseItemRpc(item);
    case 4: return me->CraftRpc(static_cast<Rules::RecipeId>(random.Range(1, 18)));
    default: return me->BeginHoldRpc({static_cast<Survival::InteractKind>(random.Range(1, 15)), random.Below(40)});
    }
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
    const auto seats = static_cast<int>(Social::SocialSpaceRunner::Instance()->Seats().size());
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
    {.Id = std::string(GameIds::Quillnap), .MapId = "quillnap.darudove", .Has = FarmOf, .Press = UseValley,
     .NewDocuments = {{"farm", ToJson(Quillnap::FarmJson::Write(Quillnap::FarmState::Fresh()))}}},
    {.Id = std::string(GameIds::Gloamforge), .MapId = "gloamforge.stage.2", .Has = PackOf, .Press = DigAndBuild},
    {.Id = "scp106", .MapId = "scp106.stage.3", .Has = FateOf, .Floats = IsTaken, .Press = UseTools},
    {.Id = std::string(GameIds::Survival), .MapId = "survival.forest", .Has = SurvivorOf, .Round = DawnsOfForest,
     .IsInside = Within(Survival::Logic::ForestLayout::HalfSize), .Press = UseForest},
    {.Id = std::string(GameIds::Mystery), .MapId = "mystery.polar-station", .Has = SeatOf, .Press = WorkAndVote},
    {.Id = std::string(GameIds::Parkour), .MapId = "parkour.lantern-carnival"},
    {.Id = std::string(GameIds::Vantorbel), .MapId = "vantorbel.graveyard", .Has = FighterOf},
    {.Id = std::string(GameIds::Creative), .MapId = "creative.island", .Has = BuilderOf, .Press = Build},
    {.Id = std::string(GameIds::Hub), .MapId = "hub.plaza", .IsInside = Within(Platform::Logic::PlazaLayout::BoundaryRadius), .Floats = Sits,
     .Press = SitAndWave},
    {.Id = std::string(GameIds::House), .MapId = "", .Floats = Sits, .Press = SitAndWave},
    {.Id = std::string(GameIds::TownLife), .MapId = "townlife.town", .IsInside = Within(TownLife::TownLayout::Bound), .Floats = Sits, .Press = Work},
};

/// Seeds take turns with a game's maps, and with the anomalies.
Game SomewhereElse(Game game, size_t seed)
{
    if (Scp::Logic::ScpGames::Find(game.Id))
    {
        const Scp::Logic::ScpGame& anomaly = Scp::Logic::ScpGames::All[seed % Scp::Logic::ScpGames::All.size()];
        game.Id = anomaly.Id;
        game.MapId = anomaly.MapIdFor(static_cast<int>(seed) % anomaly.Stages + 1);
    }
    if (game.Id == GameIds::Gloamforge)
        game.MapId = fmt::format("{}{}", Gloamforge::Logic::StageSpec::MapPrefix, seed % Gloamforge::Logic::StageSpec::MaxStage + 1);
    for (const GameCardDto& card : Catalogue().Games)
        if (card.GameId == game.Id && !card.Maps.empty())
            game.MapId = card.Maps[seed % card.Maps.size()].MapId;
    return game;
}

int NumberFrom(const char* variable)
{
    const char* const text = std::getenv(variable);
    return text ? ParseNumber<int>(text).value_or(1) : 1;
}

class RestlessTest : public testing::TestWithParam<Game>
{
protected:
    RestlessTest() { Device::SetHeadless(true); }
    ~RestlessTest() override { Device::SetHeadless(false); }
};

}

/// Names the game where a test fails.
static void PrintTo(const Game& game, std::ostream* out)
{
    *out << game.Id;
}

/// ZUVO_RESTLESS=50 plays 50 sessions of each game, of ten minutes each. ZUVO_RESTLESS_FROM=7 begins with seed 7.
TEST_P(RestlessTest, WhateverPlayersDoTheWorldHolds)
{
    const char* const wanted = std::getenv("ZUVO_RESTLESS");
    const int sessions = NumberFrom("ZUVO_RESTLESS"), first = NumberFrom("ZUVO_RESTLESS_FROM");
    for (int seed = first; seed < first + sessions; ++seed)
    {
        const HeardLog log;
        const Game game = wanted ? SomewhereElse(GetParam(), static_cast<size_t>(seed)) : GetParam();
        Session session(game, static_cast<uint64_t>(seed));
        session.Play(wanted ? 600.0 : 45.0);
        if (wanted)
            fmt::print("{}, seed {}: played {:.0f} s\n", game.MapId, seed, session.Now());
        for (const std::string& fault : session.Faults)
            ADD_FAILURE() << game.MapId << ", seed " << seed << ", " << fault;
        for (const std::string& line : log.Lines(LogLevel::Error))
            ADD_FAILURE() << game.MapId << ", seed " << seed << ", logged: " << line;
    }
}

INSTANTIATE_TEST_SUITE_P(AllGames, RestlessTest, testing::ValuesIn(Played), [](const auto& game) { return game.param.Id; });

}
