#include "games/gloamforge/session/CraftParty.h"
#include "games/gloamforge/views/Stage.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::Games::Gloamforge::Testing
{

using namespace Logic;

/// A phone in a real session: what the server's stage does is seen there.
TEST(SessionView, ShowsWhatHappensOnTheServer)
{
    CraftParty party({.SessionId = "session", .MapId = StageSpec::MapIdFor(1), .Capacity = 4, .ExpectedPlayers = {"a"}});
    Machine& phone = party.Join("a");
    ASSERT_TRUE(party.Until([&] { return phone.Runner().State->Started; }));
    CraftWorldView& view = *phone.Here.FindFirst<CraftWorldView>();
    ASSERT_TRUE(view.Built());

    const auto isLit = [&]
    {
        bool lit = false;
        phone.Here.ForEach<MeshRenderer>([&](const MeshRenderer& part) { lit |= part.Owner().Name == "LitTnt" && part.Owner().IsActive(); });
        return lit;
    };
    VoxelGrid& stage = party.Sim().World();
    const Cell cell = Cell::Of(phone.Agent()->Owner().Position()).Offset(5, 4, 0);
    EXPECT_FALSE(isLit());
    stage.Set(cell, Block::TntLit);
    EXPECT_TRUE(party.Until(isLit, 5.0));
    stage.Set(cell, Block::Air);
    EXPECT_TRUE(party.Until([&] { return !isLit(); }, 5.0));
}

/// Whoever left their game and comes back is sent to the crystal that they lit, though another is nearer.
TEST(SessionView, KnowsACrystalByItsTorch)
{
    constexpr uint8_t HeartsLeft = 4;
    Platform::LaunchArgs::Set({"-zuvo-debug-commands"});
    CraftParty party({.SessionId = "session", .MapId = StageSpec::MapIdFor(1), .Capacity = 4, .ExpectedPlayers = {"a"}});
    Machine& phone = party.Join("a");
    ASSERT_TRUE(party.Until([&] { return phone.Runner().State->Started; }));
    CraftStage& stage = party.Sim();
    const Cell feet = Cell::Of(phone.Agent()->Owner().Position() + Up * 0.05f), near = feet.Offset(3, 0, 0), lit = feet.Offset(0, 0, 5);
    for (const Cell& crystal : {near, lit})
        stage.World().Set(crystal, Block::CrystalOre);
    const CraftWorldView& view = *phone.Here.FindFirst<CraftWorldView>();
    std::optional<CrystalSpot> last;
    const auto isNext = [&](const Cell& crystal)
    { return party.Until([&] { return view.NextCrystal(feet.Feet(), 10.0f, last).value_or(CrystalSpot()).At == crystal.Center(); }, 5.0); };
    for (const Cell& chosen : {near, lit})
    {
        last = CrystalSpot{(chosen == near ? lit : near).Center()};
        stage.World().Set(chosen.Offset(0, 0, 1), Block::Torch);
        EXPECT_TRUE(isNext(chosen)) << "by day they choose, whichever wakes first";
        stage.World().Set(chosen.Offset(0, 0, 1), Block::Air);
    }

    last.reset();
    stage.SkipTo(CraftClock::DuskOf(stage.Spec, 1) + stage.Spec.DuskSeconds + 0.9f * stage.Spec.NightSeconds);    // all are awake
    phone.Agent()->DebugRpc(HeartsLeft);    // a command for the last stage only: here it just tells the new time
    EXPECT_TRUE(isNext(near));
    stage.World().Set(lit.Offset(0, 0, 1), Block::Torch);
    EXPECT_TRUE(isNext(lit));
}

}
