/*
 * Keeps the bot dark and quiet near a prowler, and gets it away when one hunts. Urgent first drops
 * the jobs tied to an entrance that has changed, then lets Flee run or lie low, and only when
 * there is no need for that lets HoldOn wait for a way out. Act marks junctions with chalk during
 * a search.
 */
#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/site/GridSteps.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// It hears you run and sees your light. When it roars, get round some corners, and lie low there. Chalk shows where you have been.
class ProwlerLesson final : public Lesson
{
public:
    Lights Wanted(const Bot& bot, bool isDark) override { return {isDark && !ProwlerNear(bot, 16.0f), false}; }

    void Meet(Bot& bot, const AnomalyNet& prowler) override { bot.Hush |= !Hunts(prowler) && bot.DistanceTo(prowler.Position()) < 20.0f; }

    bool Urgent(Bot& bot) override
    {
        // The exchange stores the new entrance and hands back the old one, so the jobs are dropped
        // once for each change.
        if (std::exchange(_entrance, bot.State.Entrance) != bot.State.Entrance)
            for (const Job toOldExit : {Job::Panel, Job::Lift, Job::Wait, Job::Hold})
                bot.Drop(toOldExit);
        // HoldOn isn't called while Flee returns true, so it can't replace a flight with its own
        // job.
        return Flee(bot) || HoldOn(bot);
    }

    void Act(Bot& bot) override
    {
        const int node = bot.Map().Maze->NodeAt(bot.Feet);
        // Only nodes with three or more ways are worth a mark. The test for a negative node must
        // come before Degree, which needs a real one.
        if (!bot.Is(Job::Search) || bot.Status.Chalk == 0 || bot.Now < _nextChalk || node < 0 || bot.Map().Maze->Degree(node) < 3)
            return;
        const auto isNear = [&](uint32_t mark) { return bot.DistanceTo(bot.Map().CenterOf(ChalkNet::Tile(mark))) < 4.0f; };
        if (std::ranges::any_of(bot.Session.Chalk, isNear))
            return;
        _nextChalk = bot.Now + 5.0;
        bot.Me->ChalkRpc();
        bot.Log("chalk");
    }

private:
    static constexpr double FleeFor = 4.0;

    static bool Hunts(const AnomalyNet& prowler) { return prowler.State == ProwlerTraits::Roaring || prowler.State == ProwlerTraits::Charging; }

    static bool ProwlerNear(const Bot& bot, float within)
    {
        return bot.Find(AnomalyKind::Prowler, [&](const AnomalyNet& prowler) { return bot.DistanceTo(prowler.Position()) < within; }) != nullptr;
    }

    /// One that is after somebody close by, or in sight.
    static const AnomalyNet* ProwlerHunting(const Bot& bot, float within)
    {
        return bot.Find(AnomalyKind::Prowler, [&](const AnomalyNet& prowler)
        {
            const Vec3 at = prowler.Position();
            const float away = bot.DistanceTo(at);
            // Closer than 8 metres a hunter counts even behind a wall. Farther off it takes a
            // clear line from the bot's eye to a point 1.2 above the beast's position.
            return Hunts(prowler) && away < within && (away < 8.0f || bot.Map().ClearLine(bot.Eye(), at + Up * 1.2f, [](int) { return false; }));
        });
    }

    bool Flee(Bot& bot)
    {
        // A flight runs its 4 seconds without a new choice, so the refuge doesn't change at every
        // step of the beast.
        if (bot.Is(Job::Flee) && bot.Now - bot.Since < FleeFor)
            return true;
        const AnomalyNet* beast = ProwlerHunting(bot, 18.0f);
        if (const auto refuge = beast ? MazeFlee(bot, beast->Position()) : std::nullopt)
        {
            bot.Begin(Job::Flee, *refuge);
            return true;
        }
        // The flight is over and no new refuge was found. With a prowler still within 22 metres
        // the bot lies down where it stands, for 5 seconds at skill 0 and 3 at skill 1.
        if (bot.Is(Job::Flee))
        {
            bot.Drop();
            if (ProwlerNear(bot, 22.0f))
                bot.Begin(Job::Lie, bot.Feet);
        }
        if (bot.Is(Job::Lie) && bot.Now - bot.Since >= Lerp(5.0f, 3.0f, bot.Skill))
            bot.Drop();
        return bot.Is(Job::Lie);
    }

    /// A node that the bot reaches before the beast; no dead end, if possible.
    static std::optional<Vec3> MazeFlee(const Bot& bot, const Vec3& beast)
    {
        const MazePlan& maze = *bot.Map().Maze;
        const int here = maze.NodeAt(bot.Feet), there = maze.NodeAt(beast);
        if (here < 0 || there < 0)
            return std::nullopt;
        const std::vector<int> mine = maze.Steps(here), its = maze.Steps(there);
        // Without an active entrance this is -1, which matches no node.
        const int exit = bot.Map().ActiveEntrance < 0 ? -1 : maze.Entrances[static_cast<size_t>(bot.Map().ActiveEntrance)].Node;
        std::optional<Vec3> refuge;
        float best = std::numeric_limits<float>::lowest();
        for (int node = 0; node < maze.Count(); ++node)
        {
            const int steps = mine[static_cast<size_t>(node)], chase = its[static_cast<size_t>(node)];
            // At 5 steps for the bot and 12 for the beast a node scores 12 - 6 = 6, or -8 as a
            // dead end. A dead end can still win when nothing better qualifies, since best starts
            // at the lowest float.
            const float score = static_cast<float>(chase) - 1.2f * static_cast<float>(steps) - (maze.DeadEnd(node) ? 14.0f : 0.0f);
            // The refuge must be 3 to 12 steps away and strictly nearer to the bot than to the
            // beast; a tie is lost.
            if (node == exit || steps < 3 || steps > 12 || chase <= steps || score <= best)
                continue;
            best = score;
            refuge = maze.Center(node);
        }
        return refuge;
    }

    /// While the way out is shut there is nowhere to bring fuses to.
    static bool HoldOn(Bot& bot)
    {
        const bool waits = bot.State.Entrance == SiteStateNet::EntranceShut && (bot.Status.Fuses > 0 || bot.State.GateOpen || bot.State.Charging());
        // A hold that is under way keeps its goal. Taking the feet each time would let the place
        // drift with the bot.
        if (waits)
            bot.Take(Job::Hold, bot.Is(Job::Hold) ? bot.Goal : bot.Feet);
        else
            bot.Drop(Job::Hold);
        return waits;
    }

    int _entrance = -1;
    double _nextChalk = 0.0;
};

const bool Learned = Lessons::Add<ProwlerLesson>(AnomalyKind::Prowler);

}

}
