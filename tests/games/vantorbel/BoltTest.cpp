#include <gtest/gtest.h>

#include "games/vantorbel/FastArena.h"
#include "games/vantorbel/session/server/ClashRoom.h"

using namespace Zuvo;
using namespace Zuvo::Platform;
using namespace Zuvo::Games::Vantorbel;
using namespace Zuvo::Games::Vantorbel::Testing;

namespace
{

struct Idle final : IBotPilot
{
    void Tick(BotHands&, float) override {}
    std::string Outcome() const override { return ""; }
};

}

/// Clients are told where it began and ended, and find out the rest.
TEST(ArenaBoltTest, WhoSeesABoltKnowsWhatItHit)
{
    BotArena arena(ClashArenas::IceFortId, 2);
    for (const auto& bot : arena.Bots)
        bot->Pilot = std::make_unique<Idle>();
    arena.Start();
    std::string heard;
    const ClashRunner& session = *arena.Bots[0]->Session();
    const auto name = [](const ClashAgent* fighter) { return fighter ? fighter->UserId() : "nobody"; };
    const Subscription listening = arena.Bots[0]->Session()->BoltFlew.Subscribe([&](const BoltSeen& bolt)
    {
        heard = name(bolt.Shooter) + (bolt.HasHurt() ? " hurts " : bolt.HasHit() ? " hits " : " misses ");
        heard += bolt.Fighter ? bolt.Fighter->UserId() : bolt.Piece ? std::string(bolt.Piece->Part == ArenaPart::Core ? "core" : "stone") : "";
    });

    const ClashArena& place = session.Arena();
    const Vec3 stone = place.Cover[6].Center * Vec3(1, 0, 1), open{0, 0.05f, 0};
    struct { const char* Means; Vec3 From, Rival, At; } cases[] = {
        {"bot1 hurts bot2", open, open + Vec3(8, 0, 0), open + Vec3(8, 1, 0)},
        {"bot1 hits stone", stone - Vec3(0, 0, 5), stone + Vec3(0, 0, 2.5f), stone + Up},
        {"bot1 hurts core", place.Core(1) - Vec3(12, 0, 0), open, place.Core(1) + Up},
        {"bot1 misses ", open, open + Vec3(0, 0, 6), open + Vec3(9, 3, 0)},
    };
    for (const auto& c : cases)
    {
        arena.Agent("bot1").Motor()->ServerTeleport(c.From + Up * 0.05f, 0);
        arena.Agent("bot2").Motor()->ServerTeleport(c.Rival + Up * 0.05f, 0);
        arena.Pass(0.7);
        heard.clear();
        ClashAgent& shooter = arena.Agent("bot1");
        arena.Session->Room()->Fire(shooter, c.At - shooter.Head());
        arena.Until([&] { return !heard.empty(); }, 1);
        EXPECT_EQ(heard, c.Means);
    }
}
