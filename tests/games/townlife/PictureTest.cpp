#include <gtest/gtest.h>

#include "engine/graphics/Environment.h"
#include "engine/graphics/Light.h"
#include "games/social/Gallery.h"
#include "games/townlife/logic/TownLayout.h"
#include "games/townlife/session/TownAgent.h"
#include "games/townlife/session/TownRunner.h"

// What players see of the town, by day and by night, on a phone in Persian and on a desktop in English.
using namespace Zuvo;
using namespace Zuvo::Games::TownLife;
using namespace Zuvo::Games::Social::Testing;

TEST(Pictures, Town)
{
    LocalBackend backend;
    for (const Handset& handset : {Phone, Desktop})
    {
        Gallery gallery(backend, handset, 20000);
        WorkerProcess worker(backend);
        ASSERT_TRUE(gallery.Player.Enter());
        ASSERT_TRUE(gallery.Player.Travel("townlife"));
        gallery.Take("town-day");
        gallery.WalkTo({-7, 0, 24});
        gallery.LookAlong(35);
        gallery.Take("town-street");
        gallery.WalkTo({22, 0, -1});
        gallery.LookAlong(95);
        gallery.Take("town-day-cafe");
        gallery.WalkTo(TownLayout::Station(TownLayout::CafeCounter));
        gallery.Interact();
        ASSERT_TRUE(gallery.Player.Until([] { return TownAgent::Local()->Job == JobKind::Cafe; }));
        gallery.Take("town-order");

        // Until the night has fallen and the lanterns are handed out
        worker.Signal(SIGUSR2);
        ASSERT_TRUE(gallery.Player.Until([] { return TownRunner::Town()->FestivalNow == FestivalPhase::Active; }));
        gallery.Take("town-night-cafe");
        // One lantern hangs, the next is on its way
        TownAgent& me = *TownAgent::Local();
        gallery.WalkTo(TownLayout::Station(TownLayout::LanternCrateStation));
        me.UseRpc(TownLayout::LanternCrateStation);
        gallery.WalkTo(TownLayout::HookPosition(4) + Vec3(0.8f, 0, 0));
        me.UseRpc(TownLayout::FirstHook + 4);
        gallery.WalkTo(TownLayout::Station(TownLayout::LanternCrateStation) - Vec3(0, 0, 2.5f));    // this side of the crate
        me.UseRpc(TownLayout::LanternCrateStation);
        ASSERT_TRUE(gallery.Player.Until([&] { return me.CarryingLantern && TownRunner::Town()->IsHung(4); }));
        gallery.WalkTo({3.5f, 0, -16.5f});
        gallery.LookAlong(-14);
        gallery.Take("town-night");
        EXPECT_LT(Environment::Fog.Tint.R, 0.5f) << "dark, as its name says";
        int lanterns = 0;
        gallery.Player.World.ForEach<Light>([&](const Light& light)
        { lanterns += light.IsLive() && glm::distance(light.Owner().Position(), TownLayout::HookPosition(4) + Up * 2.0f) < 1; });
        EXPECT_EQ(lanterns, 1) << "the one that hangs there gives light";
        gallery.WalkTo(TownLayout::Station(TownLayout::HomesDoor));
        gallery.LookAlong(270);
        gallery.Interact();
        gallery.Take("town-homes");
    }
}
