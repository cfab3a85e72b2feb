#include <fmt/format.h>

#include "games/quillnap/art/WhiskModels.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/views/LivingRoom.h"

namespace Zuvo::Games::Quillnap::Testing
{

/// To be looked at: ZUVO_PICTURES=/tmp test-games-quillnap-views --gtest_filter='Pictures*'
class Pictures : public LivingRoom
{
protected:
    void SetUp() override
    {
        if (!Studio::PicturesWanted())
            GTEST_SKIP();
    }
};

TEST_F(Pictures, Home)
{
    FillFarms();
    Open();
    SimPlayer& ada = Player("ada");
    const PlotSpec& plot = ValleyLayout::Plot(ada.Plot);
    ada.Farm.Items.Chests = 3;
    const auto egg = [&](int slot, const Species& species, EggKind kind, double left, bool luminous = false)
    {
        ada.Farm.Eggs.push_back({.Slot = slot,
                                 .S = std::string(species.Id),
                                 .Ready = static_cast<int64_t>(Room.Sim().UtcNow + left),
                                 .K = static_cast<int>(kind),
                                 .Inf = slot == 1,
                                 .Lum = luminous});
    };
    egg(0, SpeciesCatalog::Slot(6, 7), EggKind::Nest, -2);
    egg(1, SpeciesCatalog::Slot(0, 5), EggKind::Nest, 120);
    egg(2, SpeciesCatalog::Banner(0)[4], EggKind::Rift, 300);
    egg(3, SpeciesCatalog::LabBanner(0)[4], EggKind::Lab, 600);
    egg(4, SpeciesCatalog::Prototype, EggKind::Experiment, 900, true);
    egg(5, SpeciesCatalog::Extinct[1], EggKind::Extinct, 100);
    egg(6, SpeciesCatalog::Echo, EggKind::Secret, 1000);
    egg(7, SpeciesCatalog::Hollow[2], EggKind::Pumpkin, 700);
    Put("ada", plot.Local(15.5f, -4), 200);
    Put("bo", plot.PadCentre, 90);
    Put("cy", plot.Local(28, 3), 90);
    Pass(1.5);
    Follow("home-incubators", plot.Local(12, 0), plot.InwardYaw(), 25, 5);
    Shoot("home-eggs", plot.Incubators[3] - plot.Inward * 4.0f + Up * 2.5f, plot.Incubators[3] + Up * 0.4f);
    Follow("home-pen", plot.Local(30, 0), plot.InwardYaw());
    Follow("home-belt", plot.PadCentre, plot.InwardYaw() + 40, 10, 5);
    ASSERT_EQ(Room.Sim().Hatching.Hatch(ada, 0), ActionResult::Ok);
    Pass(0.25);
    Shoot("home-hatch", plot.Incubators[0] - plot.Inward * 4.0f + Up * 2.0f, plot.Incubators[0] + Up * 1.2f);
    Pass(1);
    Follow("home-newborn", plot.Local(15.5f, -4), plot.InwardYaw());
    SetClock(380);
    Pass(1);
    Follow("home-night", plot.Local(12, 0), plot.InwardYaw(), 14, 7);
}

TEST_F(Pictures, Theft)
{
    FillFarms();
    Open();
    GuardianBrain& hen = Room.Sim().Guardians[0];
    const auto meadow = ValleyLayout::Current().NestsOf(0);
    const Vec3 nest = meadow[0].Position;
    Put("ada", nest + Vec3(1, 0, -5), 180);
    Put("bo", nest + Vec3(-3, 0, -6), 180);
    Put("cy", nest + Vec3(3, 0, -3), 180);
    Pass(0.2);
    Player("ada").Carry = CarriedEgg{.Species = SpeciesCatalog::Slot(0, 7).Index, .Rarity = SpeciesCatalog::Slot(0, 7).Rarity, .Biome = 0, .From = 0};
    Player("bo").StunnedUntil = Room.Sim().Now + 30;
    hen.Position = nest + Vec3(3, 0, 9);
    hen.Wake("ada", Room.Sim().Now - 1);
    Pass(1.1);
    Shoot("theft-chase", nest + Vec3(4, 2.2f, -11), nest + Vec3(0.5f, 1.3f, -4));
    hen.SleepUntil = Room.Sim().Now + 100;
    Pass(3);
    Shoot("theft-asleep", hen.Position + Vec3(4, 2.5f, -6), hen.Position + Up * 1.2f);
    Room.Sim().Guards.Traps.push_back({hen.Position + Vec3(-2, 0, -1), "ada", Room.Sim().Now + 60});
    hen.SleepUntil = 0;
    hen.StuckUntil = Room.Sim().Now + 60;
    Pass(2);
    Shoot("theft-stuck", hen.Position + Vec3(4, 2.5f, -6), hen.Position + Up * 1.2f);
    Room.Sim().Nests[2].Rare = true;
    Room.Sim().Nesting.RareNest = 2;
    Pass(0.5);
    Shoot("theft-rare", meadow[2].Position + Vec3(-3, 3, -14), meadow[2].Position + Up * 2.0f);
    Put("me", meadow[3].Position + Vec3(-6, 0, -16), 0);
    SetClock(380);
    Pass(1);
    Follow("theft-night", meadow[3].Position + Vec3(-6, 0, -16), 0);
}


TEST_F(Pictures, Forest)
{
    FillFarms();
    Open();
    SimPlayer& me = Player("me");
    me.Farm.Forest = true;
    me.Farm.Tree = 4;
    me.Farm.Net = true;
    const Vec3 tree = ValleyLayout::TreeSpot, ring = ValleyLayout::Current().MushroomRingSpot, shrine = ValleyLayout::EnchantShrineSpot;
    Put("me", tree + Vec3(2, 0, -13), 0);
    Pass(0.5);
    Follow("forest-tree", tree + Vec3(0, 0, -22), 0, -8);
    Follow("forest-shrine", shrine + Vec3(0, 0, -3), 0);
    Room.Sim().Butterflies.DebugNow();
    Pass(1);
    const Butterfly& b = Room.Sim().Butterflies.All[0];
    Put("me", b.Spot + Vec3(0.5f, 0, -2.5f), 0);
    Put("ada", b.Spot + Vec3(-4, 0, 1), 150);
    Pass(0.7);
    Shoot("forest-butterflies", b.Spot + Vec3(3, 2, 2), b.Spot + Vec3(0, 1.2f, 0));
    SetClock(330);
    Pass(1);
    Follow("forest-night", tree + Vec3(0, 0, -22), 0, -8);
    Follow("forest-ring", ring + Vec3(0, 0, -5), 0, 16);
    Put("ada", ring + Vec3(0, 0, -1), 180);
    Player("ada").Farm.Lute = true;
    EXPECT_EQ(static_cast<int>(Room.Sim().Forest.PlayLute(Player("ada"))), 0);
    Pass(0.9);
    Shoot("forest-lute", ring + Vec3(1, 2.4f, -8), ring + Up * 1.4f);
    Room.Sim().Stars.DebugNow();
    const ShootingStar star = Room.Sim().Stars.All[0];
    Pass(std::max(0.1, star.LandsAt - Room.Sim().Now - 0.7));
    Shoot("forest-star-falls", star.Position + Vec3(6, 2, -30), star.Position + Up * 12.0f);
    Pass(0.9);
    Shoot("forest-star-lands", star.Position + Vec3(2, 2.4f, -9), star.Position + Up * 1.0f);
    Pass(2);
    Shoot("forest-star-lies", star.Position + Vec3(2, 2.4f, -9), star.Position + Up * 1.0f);
    me.Farm.Forest = false;
    me.WispShown = true;
    me.WispStage = 1;
    Put("me", WispTrail::SpotOf(ValleyLayout::Current(), 1) + Vec3(0, 0, -6), 0);
    Pass(1);
    const Vec3 spot = WispTrail::SpotOf(ValleyLayout::Current(), me.WispStage);
    Shoot("forest-wisp", spot + Vec3(2, 2.4f, -9), spot + Up * 1.4f);
}

TEST_F(Pictures, Dimension)
{
    FillFarms();
    Open();
    Put("me", {2150, 0, 40}, 0);
    Put("ada", {2149, 0, 110}, 30);
    Put("bo", {2152, 0, 112}, 200);
    Pass(0.3);
    const Vec3 portal = PortalRules::HomePortal();
    Shoot("dim-portal", portal + Vec3(5, 3, 9), portal + Up * 2.0f);
    auto& heads = Room.Sim().Heads.All;
    const HeadState states[] = {HeadState::Amble, HeadState::Telegraph, HeadState::Lunge, HeadState::Recover, HeadState::Down};
    for (int i = 0; i < 5; ++i)
    {
        PumpkinHead& h = heads[i];
        h.Index = i;
        h.Biome = 10;
        h.State = states[i];
        h.Position = h.Home = h.LungeFrom = Vec3(2140 + 4 * i, 0, 104);
        h.Wander = h.Position + Vec3(0, 0, -8);
        h.LungeTo = h.Position + Vec3(0, 0, -3);
        h.Yaw = 180;
        h.Hp = 60 - 10 * i;
        h.Until = Room.Sim().Now + (i == 2 ? 0.3 : i == 1 ? 0.5 : 2.0);
        h.RespawnAt = Room.Sim().Now + 29;
    }
    Room.Room().Mirror.Monsters();
    Room.Here.Frame(0.01);
    Pass(0.1);
    Shoot("dim-heads", {2148, 3, 95}, {2148, 1, 104});
    Room.Sim().Pumpkins.DebugNow();
    Pass(0.5);
    const Vec3 pumpkin = Room.Sim().Pumpkins.All[0].Position;
    Shoot("dim-pumpkins", pumpkin + Vec3(2, 2.2f, -7), pumpkin + Up * 0.4f);
    const Vec3 echo = DimensionLayout::EchoSpot;
    Put("me", echo + Vec3(3, 0, 1), 250);
    Pass(0.4);
    Shoot("dim-echo", echo + Vec3(-1, 1.4f, 4), echo + Vec3(1, 0.7f, 0));
    const Vec3 memory = DimensionLayout::Current().MemorySpots[1];
    Shoot("dim-memory", memory + Vec3(1, 1.8f, -4), memory + Up * 0.8f);
    Room.Sim().Train.Riders = {"ada", "bo", "cy", "dee", "eli"};
    for (int8_t seat = 0; const char* rider : {"ada", "bo", "cy", "dee", "eli"})
    {
        Put(rider, {2240, 0, 45});
        Body(rider).TrainSeat = Player(rider).TrainSeat = seat++;
    }
    Room.Sim().Train.Shift += Room.Sim().Train.Elapsed() - 65;    // boarding
    Pass(0.6);
    Shoot("dim-station", {2233, 3.5f, 37}, {2240, 1.2f, 45});
    Shoot("dim-riders", {2239, 2.4f, 40.5f}, {2240, 0.9f, 45});
    Shoot("dim-giant", GiantPumpkin::Position() + Vec3(-14, 4, -4), GiantPumpkin::Position() + Up * 2.4f);
    Shoot("dim-hollow", PortalRules::HollowPortal() + Vec3(4, 3, 9), PortalRules::HollowPortal() + Up * 2.0f);
}

TEST_F(Pictures, Laboratory)
{
    FillFarms();
    Open();
    const Vec3 lab = ValleyLayout::StallOf(StallKind::Laboratory).Position, shop = ValleyLayout::StallOf(StallKind::ExperimentShop).Position;
    Shoot("lab-front", lab + Vec3(-7, 3.5f, -9), lab + Up * 2.0f);
    Shoot("lab-back", lab + Vec3(7, 5, 9), lab + Up * 1.5f);
    Shoot("lab-shop", shop + Vec3(-3, 3, -8), shop + Up * 1.5f);
    const WhiskModels::Frame vault = WhiskModels::VaultFrame(ValleyLayout::Current());
    Player("me").Farm.LostParts = 1;
    Player("me").Farm.Items.DroneParts = 2;
    Pass(0.4);
    Shoot("lab-vault", vault.At + vault.Rotation * Vec3(1, 1.6f, 5), vault.At + Up * 0.9f);
    Player("me").Farm.Blaster = true;
    Player("me").Farm.Chompy = 1;
    Pass(1.2);
    Shoot("lab-vault-open", vault.At + vault.Rotation * Vec3(1, 1.6f, 5), vault.At + Up * 0.9f);
    const Vec3 crate = ValleyLayout::Current().CrateSpots[0], shut = ValleyLayout::Current().CrateSpots[1];
    Shoot("lab-crate-open", crate + Vec3(1, 2, -3.5f), crate + Up * 0.4f);
    Shoot("lab-crate", shut + Vec3(1, 2, -3.5f), shut + Up * 0.4f);
    const Vec3 part = ValleyLayout::Current().LostPartSpots[1];
    Player("me").Farm.Blaster = false;
    Put("me", part + Vec3(1.5f, 0, 1.5f), 200);
    Pass(0.7);
    Shoot("lab-lost-part", part + Vec3(1, 2, -4.5f), part + Up * 0.4f);
    const Vec3 frog = ValleyLayout::FrogPosition();
    Put("me", frog + Vec3(-4, 0, 3), 120);
    Put("ada", frog + Vec3(-3, 0, -1), 80);
    Pass(0.5);
    Player("ada").Farm.Items.Parasites = 100;
    EXPECT_EQ(static_cast<int>(Room.Sim().Frog.Feed(Player("ada"))), 0);
    Pass(0.6);
    Shoot("frog-fed", frog + Vec3(-6, 2.6f, -7), frog + Vec3(-1.5f, 1.2f, 0));
}

TEST_F(Pictures, Garden)
{
    FillFarms();
    Open();
    const Vec3 pond = ValleyLayout::KoiPond.Centre;
    Shoot("garden-koi", pond + Vec3(3, 4, -ValleyLayout::KoiPond.RadiusZ + 4), pond);
    Follow("garden", {2, 0, 1052}, 0);
    Room.Sim().Bloom.Until = Room.Sim().Now + 60;
    Room.Sim().Bloom.Crystals.clear();
    for (int i = 0; i < 6; ++i)
        Room.Sim().Bloom.Crystals.push_back({.Position = {-9.0f + 4 * i, 0, 118.0f + 7 * (i % 3)}});
    Pass(3);
    Follow("garden-bloom", {0, 0, 108}, 0);
    Room.Sim().Hill.DebugForm(HillForm::Merged);
    Pass(0.3);
    Follow("garden-hill", {3, 0, 1400}, 10);
    Shoot("garden-seraph", Room.Sim().Guardians[8].Position + Vec3(5, 4, -9), Room.Sim().Guardians[8].Position + Up * 2.0f);
}

/// Every pet with a rider, seven at a time, from three sides: riders sit on top, their legs beside the mount, and its feet touch the ground.
TEST_F(Pictures, Riders)
{
    FillFarms();
    Open();
    constexpr float Apart = 2.6f, Z = 40;
    const std::array<const char*, 7> riders{"ada", "bo", "cy", "dee", "eli", "fay", "gus"};
    std::vector<const Species*> mounts;
    for (const Species& species : SpeciesCatalog::All)
        mounts.push_back(&species);
    std::ranges::stable_sort(mounts, {}, &Species::Family);
    for (size_t first = 0; first < mounts.size(); first += riders.size())
    {
        for (const auto& [name, heading] : {std::pair("front", 180.0f), std::pair("side", 90.0f), std::pair("back", 0.0f)})
        {
            for (size_t i = 0; i < riders.size(); ++i)
            {
                const Species& mount = *mounts[std::min(first + i, mounts.size() - 1)];
                SimPlayer& rider = Player(riders[i]);
                rider.Farm.Mounts = {{.Id = 900, .S = std::string(mount.Id)}};
                rider.RidingId = 900;
                rider.RidingSpecies = mount.Index;
                Put(rider.UserId, {Apart * (static_cast<float>(i) - 3), 0, Z}, heading);
            }
            Pass(0.7);
            Shoot(fmt::format("riders-{:03}-{}", first, name), {0, 1.6f, Z - 11}, {0, 1.2f, Z});
        }
    }
}

/// A phone's screen, by day and by night, with players around.
TEST_F(Pictures, Phone)
{
    FillFarms();
    Open();
    Screen::SetSize(1170, 540);
    const Vec3 nest = ValleyLayout::Current().NestAt(0).Position;
    const PlotSpec& plot = ValleyLayout::Plot(0);
    const struct
    {
        const char* Name;
        Vec3 Feet;
        float Heading;
    } places[] = {{"farm", plot.Local(10, 2), plot.InwardYaw()},
                  {"plaza", {-8, 0, 26}, 20},
                  {"meadow", nest + Vec3(-2, 0, -7), 15},
                  {"forest", ValleyLayout::TreeSpot + Vec3(4, 0, -18), -10}};
    for (const auto& [hour, clock] : {std::pair("day", 60.0), std::pair("night", 360.0)})
    {
        SetClock(clock);
        for (const auto& place : places)
        {
            const Quat turn = Euler(0, place.Heading, 0);
            Put("me", place.Feet, place.Heading);
            Put("ada", place.Feet + turn * Vec3(2.5f, 0, 3), place.Heading + 150);
            Put("bo", place.Feet + turn * Vec3(-3, 0, 5), place.Heading + 200);
            Player("me").Carry = CarriedEgg{.Species = SpeciesCatalog::Slot(4, 6).Index, .Rarity = Rarity::Legendary, .Biome = 4, .From = 32};
            Pass(1.2);
            Follow(std::string("phone-") + place.Name + "-" + hour, place.Feet, place.Heading, 12, 6);
        }
    }
}

}
