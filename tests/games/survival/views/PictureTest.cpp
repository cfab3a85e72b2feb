#include "games/survival/views/ForestStage.h"

// The forest as players see it. Look at the pictures: the tests only know what they cost.
namespace Zuvo::Games::Survival
{

using namespace Testing;

namespace Map = SurvivalLayout;

TEST(ForestPictures, TheCampThroughADay)
{
    ForestStage stage(4);
    const Vec3 eye(6, 3.4f, -13), fire(0, 1.2f, 0);
    stage.LookFrom(eye, fire);
    stage.SetFire(1);
    stage.GoTo(1, DayPhase::Day, 60);
    stage.Pass(1);
    stage.Shoot("camp-1-day");
    stage.GoTo(1, DayPhase::Dusk, 5);
    stage.Pass(1);
    stage.Shoot("camp-2-dusk");
    stage.GoTo(1, DayPhase::Night, 20);
    stage.Pass(3);
    stage.Shoot("camp-3-night");
    stage.SetFire(3);
    stage.Pass(4);
    stage.Shoot("camp-4-night-fire3");
    stage.SetFire(6);
    stage.Pass(4);
    stage.Shoot("camp-5-night-fire6");
    stage.SetFire(1, 0);
    stage.Pass(4);
    stage.Shoot("camp-6-embers");
}

namespace
{

/// Overwrites the first entries of a list, whatever the server has there.
template <typename T>
void Put(NetList<T>& list, std::span<const T> entries)
{
    for (int i = 0; i < static_cast<int>(entries.size()); ++i)
        i < list.Count() ? list.Set(i, entries[static_cast<size_t>(i)]) : list.Add(entries[static_cast<size_t>(i)]);
}

}

TEST(ForestPictures, Animals)
{
    ForestStage stage;
    const auto walk = [&](float speed, AnimalState state)
    {
        std::vector<AnimalNetState> animals;
        for (int kind = 1; kind <= 6; ++kind)
        {
            const float run = std::fmod(static_cast<float>(stage.World.Time()) * speed, 3.0f);
            animals.push_back({.Id = static_cast<int16_t>(900 + kind), .Kind = static_cast<AnimalKind>(kind), .State = state, .X = 2.1f * kind - 7.5f,
                               .Z = -7 - run, .Yaw = YawByte(205), .Health = 200, .Bites = state == AnimalState::Attack ? uint8_t(stage.World.Time() * 3) : uint8_t(0)});
        }
        Put<AnimalNetState>(stage.Session->Animals, animals);
    };
    stage.Put(stage.Agent(), {7, 0, 3});
    stage.LookFrom({-2.5f, 2.1f, -16.5f}, {-0.2f, 0.8f, -8});
    stage.GoTo(1, DayPhase::Day, 50);
    stage.Cue([&] { walk(3.5f, AnimalState::Chase); });
    stage.Pass(1.2);
    stage.Shoot("animals-run");
    stage.Cue([&] { walk(0, AnimalState::Attack); });
    stage.GoTo(1, DayPhase::Night, 30);
    stage.Pass(1);
    stage.Shoot("animals-night");
}

TEST(ForestPictures, PeopleOfTheForest)
{
    ForestStage stage;
    stage.Put(stage.Agent(), {7, 0, 3});
    stage.SetFire(2);
    stage.Cue([&]
    {
        const float step = std::fmod(static_cast<float>(stage.World.Time()) * 1.5f, 3.0f);
        const CultNetState keepers[] = {
            {.Id = 1, .Kind = CultKind::Brute, .State = CultState::March, .X = -6, .Z = -6 - step, .Yaw = YawByte(190), .Health = 255, .Raider = true},
            {.Id = 2, .Kind = CultKind::Caster, .State = CultState::Cast, .X = -3.6f, .Z = -8, .Yaw = YawByte(190), .Health = 255, .Swings = uint8_t(stage.World.Time())},
            {.Id = 3, .Kind = CultKind::Brute, .State = CultState::Dead, .X = -7.5f, .Z = -9, .Yaw = YawByte(150)}};
        Put<CultNetState>(stage.Session->Cultists, keepers);
        const OrbNetState orb{.Id = static_cast<int16_t>(stage.World.Time()), .FromX = -3.6f, .FromZ = -8, .ToX = 3, .ToZ = -13, .Speed = 10};
        Put<OrbNetState>(stage.Session->Orbs, std::span(&orb, 1));
        const ScoutNetState scouts[] = {{.Index = 0, .State = ScoutState::Following, .X = -1.6f, .Z = -7 - step, .Yaw = YawByte(200)},
                                        {.Index = 1, .State = ScoutState::WaitingForBed, .X = 0.4f, .Z = -8, .Yaw = YawByte(200)},
                                        {.Index = 2, .State = ScoutState::Following, .X = 2, .Z = -8, .Yaw = YawByte(180)},
                                        {.Index = 3, .State = ScoutState::Following, .X = 3.4f, .Z = -8.5f, .Yaw = YawByte(170)}};
        Put<ScoutNetState>(stage.Session->ScoutStates, scouts);
        stage.Session->Walker = WalkerNetState{.X = 5.6f, .Z = -8, .Yaw = YawByte(200), .State = NightwalkerState::Watching};
        MissionNetState mission = stage.Session->Mission;
        mission.PeddlerHere = true;
        stage.Session->Mission = mission;
    });
    stage.LookFrom({-1, 2.2f, -16}, {-0.6f, 1.4f, -7});
    for (const auto phase : {DayPhase::Day, DayPhase::Night})
    {
        stage.GoTo(1, phase, 40);
        stage.Pass(1.3);
        stage.Shoot(phase == DayPhase::Day ? "people-day" : "people-night");
    }
}

TEST(ForestPictures, AFight)
{
    ForestStage stage(4);
    stage.SetFire(2);
    stage.GoTo(2, DayPhase::Night, 10);
    const ItemStack gear[] = {{ItemId::Lantern, 1}, {ItemId::Crossbow, 1}, {ItemId::Arrows, 12},
                              {ItemId::Wood, 1},    {ItemId::Wood, 1},     {ItemId::Wood, 1}};
    const Vec3 places[] = {{-2, 0, -15}, {1.5f, 0, -16}, {3.8f, 0, -13.5f}, {-4.5f, 0, -13}};
    for (size_t i = 0; i < 4; ++i)
    {
        for (const ItemStack& item : gear)
            stage.Agent(i).Survivor().Inventory.TryAdd(item.Item, item.Count);
        stage.Agent(i).Survivor().Vitals.SetInvulnerable(true);
        stage.Put(stage.Agent(i), places[i], 180);
        if (i % 2 == 0)
            stage.Agent(i).Body->UseItem(ItemId::Lantern);
    }
    for (const Vec3& place :
         {Vec3(-4, 0, -22), Vec3(-1, 0, -23), Vec3(2, 0, -24), Vec3(5, 0, -22), Vec3(0, 0, -26), Vec3(7, 0, -20), Vec3(-7, 0, -19)})
        stage.AddZombie(place);
    stage.LookFrom({-1.5f, 3.2f, -9}, {0, 1, -18});
    stage.Pass(1.6);
    for (const ZombieAgent* zombie : stage.Session->Zombies())
        EXPECT_TRUE(zombie->Owner().GetBelow<Renderer>()) << "nobody fights what they don't see";
    stage.Shoot("fight-1");
    stage.Agent(1).Body->Strike();
    stage.Agent(0).Body->Strike();
    stage.Pass(0.2);
    stage.Shoot("fight-2");
    stage.LookFrom({3, 2, -26}, {0, 1.2f, -14});
    stage.Pass(0.8);
    stage.Shoot("fight-3-from-outside");
    for (const auto& [device, size] : {std::pair("phone", Int2(2400, 1080)), {"desktop", Int2(1600, 900)}})
    {
        stage.LookAsPlayer(8);
        stage.Shoot(std::string("fight-4-") + device, size);
    }
}

TEST(ForestPictures, AsThePlayerSeesThem)
{
    ForestStage stage(3);
    stage.SetFire(2);
    const struct
    {
        const char* Name;
        Vec3 Place;
        float Facing;
    } views[] = {{"home", {3, 0, -9}, -20}, {"path", {10, 0, 12}, 42}, {"wood", {-30, 0, 8}, 100}};
    for (const auto phase : {DayPhase::Day, DayPhase::Night})
    {
        stage.GoTo(2, phase, 50);
        for (const auto& view : views)
        {
            stage.Put(stage.Agent(), view.Place, view.Facing);
            stage.Pass(1);
            stage.LookAsPlayer();
            for (const auto& [device, size] : {std::pair("phone", Int2(2400, 1080)), {"desktop", Int2(1600, 900)}})
                stage.Shoot(std::string("player-") + view.Name + (phase == DayPhase::Day ? "-day-" : "-night-") + device, size);
        }
    }
}

TEST(ForestPictures, TheCampAtWork)
{
    ForestStage stage(4);
    stage.SetFire(3);
    SurvivalMission& mission = stage.Mission();
    for (BarricadeSocket& socket : mission.Sockets)
        if (socket.Id % 3 != 0)
        {
            socket.Built = true;
            socket.Health = socket.Id % 2 ? 180.0f : 60.0f;
        }
    stage.Cue([&]
    {
        PlotNetState plots[] = {{0, true, CropKind::Carrot, 255, true}, {1, true, CropKind::Pumpkin, 255, false}, {2, true, CropKind::Carrot, 120, false},
                                {3, true, CropKind::Pumpkin, 90, true}, {4, true}, {5, false}};
        Put<PlotNetState>(stage.Session->Plots, plots);
        const ScoutNetState scouts[] = {{.Index = 0, .State = ScoutState::Rescued, .Bed = 0, .X = -3.2f, .Z = 6.8f},
                                        {.Index = 1, .State = ScoutState::Rescued, .Bed = 1, .X = 3.2f, .Z = 6.8f}};
        Put<ScoutNetState>(stage.Session->ScoutStates, scouts);
        MissionNetState state = stage.Session->Mission;
        state.BedMask = 3;
        state.BenchLevel = 4;
        state.PeddlerHere = true;
        stage.Session->Mission = state;
    });
    stage.Put(stage.Agent(0), {-5, 0, -4.4f}, 0);
    stage.Put(stage.Agent(1), {5.5f, 0, -4.2f}, 180);
    stage.Put(stage.Agent(2), {1.8f, 0, 1.6f}, 220);
    stage.Put(stage.Agent(3), {-1.5f, 0, 2}, 150);
    for (const auto phase : {DayPhase::Day, DayPhase::Night})
    {
        const std::string when = phase == DayPhase::Day ? "-day" : "-night";
        stage.GoTo(2, phase, 40);
        stage.Pass(1);
        stage.LookFrom({11, 5, -14}, {3, 0.6f, -3});
        stage.Shoot("work-garden" + when);
        stage.LookFrom({-9, 4, -6}, {1, 0.8f, 4});
        stage.Shoot("work-beds" + when);
    }
    stage.LookFrom({3, 2.5f, -19}, {-4, 1.2f, -14});
    stage.GoTo(2, DayPhase::Day, 40);
    stage.Pass(1);
    stage.Shoot("work-peddler");
}

TEST(ForestPictures, Weather)
{
    ForestStage stage(2);
    stage.SetFire(3);
    WeatherKind weather{};
    stage.Cue([&]
    {
        MissionNetState mission = stage.Session->Mission;
        mission.Weather = weather;
        stage.Session->Mission = mission;
    });
    stage.LookFrom({5, 2.6f, -13}, {0, 1.4f, 0});
    for (const auto& [kind, name] :
         {std::pair(WeatherKind::Rain, "rain"), {WeatherKind::Storm, "storm"}, {WeatherKind::Snow, "snow"}, {WeatherKind::Blizzard, "blizzard"}})
        for (const auto phase : {DayPhase::Day, DayPhase::Night})
        {
            weather = kind;
            stage.GoTo(1, phase, 40);
            stage.Pass(1.3);
            if (kind == WeatherKind::Storm)
            {
                stage.Session->LightningRpc.Heard.Raise({-6, 0, 4}, false);
                stage.Session->LightningRpc.Heard.Raise({6, 0, 14}, true);
            }
            stage.Shoot(std::string("weather-") + name + (phase == DayPhase::Day ? "-day" : "-night"), {1200, 675});
        }
}

TEST(ForestPictures, TheFogWall)
{
    ForestStage stage;
    stage.SetFire(1);
    const float wall = SurvivalLayout::FogWall(1);
    const Vec3 out = Normalize(Map::AbandonedBus), beside(out.z, 0, -out.x);    // along a path
    for (const auto phase : {DayPhase::Day, DayPhase::Dusk, DayPhase::Night})
    {
        stage.GoTo(1, phase, 5);
        stage.Put(stage.Agent(), out * (wall - 12), HeadingOf(out));
        stage.Pass(0.5);
        stage.LookFrom(out * (wall - 18) + beside * 2.0f + Up * 3.0f, out * wall + Up * 1.8f);
        stage.Shoot(phase == DayPhase::Day ? "wall-day" : phase == DayPhase::Dusk ? "wall-dusk" : "wall-night", {1200, 675});
    }
}

TEST(ForestPictures, Places)
{
    ForestStage stage;
    stage.SetFire(6);
    const ShrineSpec shrine = ShrinePlan::For(stage.Session->Seed);
    const auto ponds = PondPlan::For(stage.Session->Seed);
    const struct
    {
        const char* Name;
        Vec3 Place;
        float Away = 16, High = 4;
    } places[] = {{"tower", Map::RangerTower, 20},   {"radio", Map::RadioTower, 20, 5},    {"truck", Map::OldTruck, 11},
                  {"bus", Map::AbandonedBus, 15},    {"graveyard", Map::Graveyard, 18},    {"lake", Map::Lake, 24, 5},
                  {"cabin", Map::LakeCabin, 14},     {"bigcabin", Map::BigCabin().Center}, {"barn", Map::Barn().Center},
                  {"ruins", Map::AbandonedCamp, 10}, {"coal", Map::CoalPit, 11},           {"shrine", shrine.Center, 24, 7},
                  {"pond", ponds[1].Center, 11, 3},  {"ice", ponds.back().Center, 15, 4}};
    for (const auto phase : {DayPhase::Day, DayPhase::Night})
    {
        stage.GoTo(2, phase, 30);
        stage.Pass(3.5);
        for (const auto& place : places)
        {
            const Vec3 way = Normalize(Vec3(place.Place.x, 0, place.Place.z));
            stage.LookFrom(place.Place - (way * 0.9f + Vec3(way.z, 0, -way.x) * 0.45f) * place.Away + Up * place.High, place.Place + Up * 1.5f);
            stage.Shoot(std::string("place-") + place.Name + (phase == DayPhase::Day ? "-day" : "-night"), {1200, 675});
        }
    }
}

}
