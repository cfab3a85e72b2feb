#include <gtest/gtest.h>

#include "games/quillnap/hud/Layout.h"
#include "games/quillnap/hud/Watcher.h"
#include "games/quillnap/panels/Farms.h"

// The moments that matter, as players see them: on phone and desktop, in both languages. Nothing may be cut off or lie over
// something else, and the next thing to do is always there.
using namespace Zuvo;
using namespace Zuvo::Games::Quillnap;
using namespace Zuvo::Games::Quillnap::Testing;

namespace
{

const Nest& EasyNest(int biome)
{
    const ValleyLayout& valley = ValleyLayout::Current();
    const auto easy = [&](const Nest& nest) { return valley.Grid.ClearWay({0, 0, nest.Position.z}, nest.Position, 0.6f); };
    return *std::ranges::find_if(valley.NestsOf(biome), easy);
}

/// Looks whether everything can be read.
void Take(Watcher& w, const std::string& name)
{
    w.Pass(0.4);
    for (const std::string& fault : FaultsOf(*UiRoot::Instance()))
        ADD_FAILURE() << name << ": " << fault;
    w.Draw(name);
}

}

class Moments : public testing::TestWithParam<Handset>
{
};

TEST_P(Moments, OfANewcomer)
{
    Watcher w(GetParam());
    w.Pass(1.0);
    Take(w, "1-arrival");
    w.Pass(2.0);
    Take(w, "2-tip");
    const Nest& nest = EasyNest(0);
    w.GoTo(nest.Position + Vec3(1, 0, -1), 20);
    EXPECT_NE(w.Prompt(), "");
    Take(w, "3-nest");
    w.Hands().TryInteract();
    w.Pass(0.2);
    Take(w, "4-grabbing");
    EXPECT_TRUE(w.Until([&] { return w.Body().Carrying(); }, 4));
    w.Until([&] { return w.Seen().Guardians[0].Phase() == GuardianState::Chase; }, 5);
    Take(w, "5-chased");
    EXPECT_TRUE(w.Until([&] { return w.Seen().ServerNow() < w.Body().StunnedUntil; }, 20));
    w.Draw("5-caught");
}

TEST_P(Moments, OfAFarmer)
{
    Watcher w(GetParam(), MakeRich, 320);
    for (int slot = 0; slot < 5; ++slot)
        AddEgg(w.Farmer().Farm, slot, SpeciesCatalog::Slot(slot + 2, slot + 1), w.Sim().UtcNow + slot * 400 - 10);
    w.Pass(3.0);
    Take(w, "6-farm");
    w.Here().FindFirst<EggHud>()->Toggle(EggPanelKind::Pen);
    w.Body().Interact(EggInteract::Hatch, 0);
    Take(w, "6-hatched");
    w.Here().FindFirst<EggHud>()->Toggle(EggPanelKind::Pen);
    w.GoTo(ValleyLayout::Plot(w.Body().PlotIndex()).PadCentre, 90);
    Take(w, "7-treadmill");
}

TEST_P(Moments, OfFights)
{
    Watcher w(GetParam(), [](SimPlayer& p)
    {
        MakeRich(p);
        p.Invulnerable = true;
    });
    w.Pass(3.0);
    w.Sim().Raid.DebugNow(false);
    w.GoTo({0, 0, 140}, 0);
    Take(w, "8-raid");
    ASSERT_TRUE(w.Sim().Rift.DebugNow(RiftBoss::Mech));
    Take(w, "9-rift-warned");
    w.Pass(31);
    w.GoTo(w.Seen().Rift->ArenaCentre() + Vec3(0, 0, -12), 0);
    w.Pass(6);
    Take(w, "10-mech");
}

TEST_P(Moments, OfARace)
{
    Watcher w(GetParam(), MakeRich);
    w.Pass(3.0);
    w.GoTo(RaceRules::Gate() + Vec3(0, 0, -3), 0);
    Take(w, "11-gate");
    w.Hands().TryMount();
    w.Pass(0.5);
    w.Hands().TryRace();
    w.Pass(1);
    Take(w, "12-gathering");
    w.Until([&] { return w.Seen().Race->SecondsLeft(w.Seen().ServerNow()) < 2.9; }, 15);
    Take(w, "13-countdown");
    w.Until([&] { return w.Seen().Race->Running(); }, 5);
    w.Pass(2);
    Take(w, "14-race");
}

TEST_P(Moments, BeyondThePortal)
{
    Watcher w(GetParam(), MakeRich);
    w.Pass(12.0);    // the tips are gone
    w.GoTo(DimensionLayout::StallOf(StallKind::TicketBooth).Position + Vec3(0, 0, 2), 180);
    Take(w, "15-booth");
    w.Sim().Pumpkins.DebugNow();
    w.Sim().Moon.Debug(true);
    w.GoTo({2150, 0, 180}, 0);
    Take(w, "16-dimension");
    w.Sim().Train.DebugNow(w.Farmer());
    w.Pass(1);
    Take(w, "17-boarding");
    w.Hands().TryBoard(true);
    w.Until([&] { return w.Seen().Train->Moving(); }, 25);
    w.Pass(1);
    Take(w, "18-train");
}

TEST_P(Moments, InTheForest)
{
    Watcher w(GetParam(), [](SimPlayer& p)
    {
        MakeRich(p);
        p.Invulnerable = true;
    });
    w.Pass(3.0);
    w.Sim().Butterflies.DebugNow();
    w.GoTo(ValleyLayout::EnchantShrineSpot + Vec3(0, 0, 2), 180);
    Take(w, "19-shrine");
    w.GoTo(ValleyLayout::Current().MushroomRingSpot + Vec3(0, 0, -6), 0);
    Take(w, "20-forest");
}

INSTANTIATE_TEST_SUITE_P(On, Moments, testing::Values(Handset{"phone", "fa"}, Handset{"phone", "en"}, Handset{"desktop", "fa"}, Handset{"desktop", "en"}),
                         [](const auto& info) { return std::string(info.param.Device) + "_" + info.param.Language; });
