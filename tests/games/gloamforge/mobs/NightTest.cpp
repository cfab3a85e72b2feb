#include "games/gloamforge/mobs/NightStage.h"

#include "games/gloamforge/creatures/Stand.h"

namespace Zuvo::Games::Gloamforge::Testing
{

using namespace Logic;

/// Sixty creatures around a player, as phones and desktops show them.
TEST(Night, SixtyCreaturesComeForAPlayer)
{
    Screen::SetSize(320, 144);
    NightStage night(22);
    using enum MobKind;
    constexpr MobKind Kinds[] = {Zombie, Hisser, BoneArcher, Weaver, Zombie, Watcher, Cow, Sheep};
    for (int i = 0; i < 60; ++i)
        night.Put(Kinds[i % std::size(Kinds)], night.Feet() + HeadingVector(static_cast<float>(i) * 97.0f) * (5.0f + 0.35f * static_cast<float>(i)));
    night.LookTo(0);
    night.Party.For(1.5);
    // Each stands on the phone where the server has it.
    EXPECT_GE(night.Views().CountShown(), 60u);
    for (const Mob& mob : night.Stage().Mobs)
    {
        const MobView* const view = night.Views().Find(MobNet::IdOf(mob));
        EXPECT_LT(view && view->IsShown() ? glm::distance(view->Feet(), mob.Position) : 0.0f, 1.5f) << mob.Id;
    }
    const uint16_t gone = MobNet::IdOf(night.Stage().Mobs.back());
    night.Stage().Mobs.pop_back();
    EXPECT_TRUE(night.Party.Until([&] { return !night.Views().Find(gone); }, 2)) << "The phone still shows a creature that is gone.";
    for (const auto& [name, width, height] : {std::tuple("phone", 1600, 720), std::tuple("desktop", 1920, 1080)})
    {
        Screen::SetSize(width, height);
        for (const float heading : {0.0f, 120.0f, 240.0f})
        {
            night.LookTo(heading);
            night.Phone.Here.Frame(1.0 / 60.0);
            Stand::Keep("night-" + std::string(name) + "-" + std::to_string(static_cast<int>(heading)), GraphicsDevice::ReadScreen());
        }
    }
}

/// What creatures have done to a player, and what players wear, shows on their figure.
TEST(Night, PlayersShowWhatHasBefallenThem)
{
    Screen::SetSize(320, 144);
    NightStage night(60);
    CraftPlayer& player = night.Party.Player("ana");
    for (int i = 0; i < 8; ++i)
        night.Put(i % 2 == 0 ? MobKind::FlameSpirit : MobKind::BlackBone, night.Feet() + HeadingVector(static_cast<float>(i) * 14.0f - 50.0f) * 8.0f);
    night.Put(MobKind::Wailer, night.Feet() + HeadingVector(20.0f) * 18.0f);
    player.Items.Add(Item::CarvedPumpkin, 1);
    player.WearsPumpkin = true;
    CraftAgent& agent = *night.Party.Runner().Agents().front();
    agent.FloatUntil = agent.ServerTime() + 60.0;
    night.LookTo(0);
    const auto shows = [&](const char* name) { return night.Views().Owner().Find(name) != nullptr; };
    const auto wears = [&] { return night.Phone.Agent()->Player()->Rig()->Head->Find("PumpkinHead") != nullptr; };
    EXPECT_TRUE(night.Party.Until([&] { return wears() && shows("Float halo") && shows("Spirit light"); }));
    night.Party.For(1.0);
    Screen::SetSize(1600, 720);
    night.LookTo(0);
    night.Phone.Here.Frame(1.0 / 60.0);
    Stand::Keep("night-ember", GraphicsDevice::ReadScreen());

    Screen::SetSize(320, 144);
    player.WearsPumpkin = false;
    agent.FloatUntil = 0.0;
    EXPECT_TRUE(night.Party.Until([&] { return !wears() && !shows("Float halo"); }));
}

}
