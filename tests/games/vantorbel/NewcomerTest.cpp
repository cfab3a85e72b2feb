#include <gtest/gtest.h>

#include "base/Random.h"
#include "games/vantorbel/FastArena.h"
#include "games/vantorbel/session/server/ClashRoom.h"
#include "platform/logic/Flat.h"

// How a newcomer fares among the usual bots, over many whole matches. By hand, since it takes minutes:
//     ZUVO_MATCHES=20 build/bin/test-games-vantorbel --gtest_filter='*Newcomer*'
namespace Zuvo::Games::Vantorbel::Testing
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

/// Somebody who plays for the first time: walks to the enemy's core and shoots at whoever comes, late and not well. Before each new
/// thing they stand and read. No barriers, no upgrades, no well.
class Newcomer final : public IBotPilot
{
public:
    explicit Newcomer(ClashRunner& session) : _session(session), _ways(session.Arena()) {}

    void Tick(BotHands& hands, float) override
    {
        const auto mine = std::ranges::find_if(_session.Fighters(), [](const ClashAgent* fighter) { return fighter->IsOwner(); });
        if (mine == _session.Fighters().end() || _session.Phase != ClashPhase::Playing)
            return;
        ClashAgent& me = **mine;
        if (me.Down)
            return Read(_knowsFalls);
        Read(_knowsArena);
        const Vec3 at = me.Owner().Position(), core = _session.Arena().Core(1 - me.Team);
        const ClashAgent* const rival = Nearest(me);
        const bool coreStands = _session.CoreFraction(1 - me.Team) > 0.0f;
        const bool atCore = coreStands && DistanceXZ(at, core) < ClashArenas::BotCoreStandoff && _ways.IsSeen(at, core);
        const bool seesRival = rival && DistanceXZ(at, rival->Owner().Position()) < Eyes && _ways.IsSeen(at, rival->Owner().Position());
        if (atCore)
            Read(_knowsCore);
        if (Clock::Real() < _readsUntil)
            return;
        if (seesRival)
            ShootAt(me, rival, rival->Owner().Position() + Up);
        else if (atCore)
            ShootAt(me, nullptr, core + Up * 1.6f);
        const Vec3 goal = coreStands || !rival ? core : rival->Owner().Position();
        if (!atCore && !(seesRival && DistanceXZ(at, rival->Owner().Position()) < 9.0f))
            hands.Move = Platform::Logic::Flat::DirectionXZ(at, _ways.Find(at, goal).front());
    }
    std::string Outcome() const override { return ""; }

private:
    static constexpr float Eyes = 18.0f, ErrorDegrees = 4.0f;
    static constexpr double Reaction = 0.5, ShotEvery = 0.7;

    void Read(bool& known)
    {
        if (!std::exchange(known, true))
            _readsUntil = Clock::Real() + 20;
    }

    const ClashAgent* Nearest(const ClashAgent& me) const
    {
        const ClashAgent* nearest = nullptr;
        const auto away = [&](const ClashAgent& other) { return DistanceXZ(other.Owner().Position(), me.Owner().Position()); };
        for (const ClashAgent* other : _session.Fighters())
            if (other->Team != me.Team && !other->Down && (!nearest || away(*other) < away(*nearest)))
                nearest = other;
        return nearest;
    }

    void ShootAt(ClashAgent& me, const ClashAgent* target, const Vec3& point)
    {
        const double now = Clock::Real();
        if (std::exchange(_target, target) != target)
            _next = std::max(_next, now + Reaction);
        if (now < _next)
            return;
        _next = now + ShotEvery;
        const auto error = [] { return Random::Shared().Range(-ErrorDegrees, ErrorDegrees); };
        me.FireRpc(Euler(error(), error(), 0) * Normalize(point - me.Head()));
    }

    ClashRunner& _session;
    ArenaWays _ways;
    const ClashAgent* _target = nullptr;
    double _next = 0.0, _readsUntil = 0.0;
    bool _knowsArena = false, _knowsFalls = false, _knowsCore = false;
};

}

TEST(NewcomerTest, WinsAThirdOfTheMatches)
{
    const char* const wanted = std::getenv("ZUVO_MATCHES");
    if (!wanted)
        GTEST_SKIP() << "only by hand";
    const char* const players = std::getenv("ZUVO_PLAYERS");
    const int matches = std::atoi(wanted);
    int won = 0;
    for (int i = 0; i < matches; ++i)
    {
        const ClashArena& map = ClashArenas::All()[static_cast<size_t>(i) % ClashArenas::All().size()];
        BotArena arena(map.Id, players ? std::atoi(players) : 4, [](ClashRunner& session) { return std::make_unique<Newcomer>(session); }, false);
        ASSERT_TRUE(arena.Until([&] { return !arena.Outcomes.empty(); }, 800));
        const PlayerOutcome& me = *std::ranges::find(arena.Outcomes[0].Players, "bot1", &PlayerOutcome::UserId);
        won += me.Completed;
        printf("%2d %-24s %3.0f s: %-4s %2.0f knocked down, %2d times down, %4.0f damage to the core\n", i + 1, std::string(map.Id).c_str(),
               arena.Outcomes[0].DurationSeconds, me.Completed ? "won" : me.Stats.contains("draw") ? "draw" : "lost", double(me.Stats.at("kills")),
               arena.Session->Room()->Match.Get("bot1")->Downs, double(me.Stats.at("coreDamage")));
    }
    printf("%d of %d won\n", won, matches);
    EXPECT_GE(won * 3, matches);
}

}
