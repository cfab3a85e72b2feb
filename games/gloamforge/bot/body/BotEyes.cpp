/*
 * Picks landing places for thrown Watcher's eyes and sends the throw. ThrowUp looks for a block
 * beside the job's target from which it can be dug, ThrowNear for ground around a far goal; both
 * hand their best find to Throw. They share _nextThrow, which spaces out searches and throws
 * alike, while _eyeOffUntil makes CanThrow say no after fruitless searches or a refusal.
 */
#include "games/gloamforge/bot/body/BotEyes.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"

namespace Zuvo::Games::Gloamforge
{

bool BotEyes::ThrowUp(const Moment& m)
{
    constexpr double TryEvery = 0.5, TryFor = 3.0, OffFor = 20.0;
    if (!CanThrow(m) || m.Now < _nextThrow)
        return false;
    _nextThrow = m.Now + TryEvery;
    const Cell target = *_bot.Task.Target();
    if (glm::distance(m.Eye(), target.Center()) <= ThrowFar)
        if (const std::optional<Cell> spot = ThrowSpot(m, target))
            return Throw(m, *spot);
    // The clock starts at the first failed search and runs on over the later ones. After more than
    // 3 s of them, CanThrow stays false for 20 s, and the target has to be reached by building.
    if (!_eyeTriedSince)
        _eyeTriedSince = m.Now;
    if (m.Now - *_eyeTriedSince > TryFor)
    {
        _eyeTriedSince.reset();
        _eyeOffUntil = m.Now + OffFor;
        _bot.Say("no top by {} a Watcher's eye could land on from here: building up instead", target);
    }
    return false;
}

std::optional<Cell> BotEyes::ThrowSpot(const Moment& m, const Cell& target) const
{
    constexpr float Reach = 3.8f;
    std::optional<Cell> best;
    float least = Reach;
    for (int dy = -2; dy <= 2; ++dy)
        for (int dz = -1; dz <= 1; ++dz)
            for (int dx = -1; dx <= 1; ++dx)
            {
                const Cell c = target.Offset(dx, dy, dz), stand = c.Offset(0, 1, 0);
                const Vec3 eye = stand.Feet() + Up * Gaze::EyeHeight;
                const float distance = glm::distance(eye, target.Center());
                // The block is judged by the eye of somebody standing on it: nearer than 3.8 m to
                // the target, with a view of it or only bars between. The target itself can't be
                // the landing. Each find lowers the limit, so the nearest place wins.
                if (c == target || distance >= least || !m.World.CanStand(stand, 2) ||
                    (!CraftReach::VisibleFrom(m.World, eye, target) && !CellTests::BarHides(m.World, eye, target)) ||
                    EyeThrow::ThrowCheck(m.World, m.Eye(), c) != ActionResult::Ok)
                    continue;
                best = c;
                least = distance;
            }
    return best;
}

bool BotEyes::ThrowNear(const Moment& m, const Cell& goal)
{
    if (m.Now < _nextThrow || !_bot.Isles.Known())
        return false;
    _nextThrow = m.Now + 0.5;
    if (glm::distance(m.Eye(), goal.Center()) > ThrowFar)
        return false;
    std::optional<Cell> best;
    int least = std::numeric_limits<int>::max();
    for (int dz = -3; dz <= 3; ++dz)
        for (int dx = -3; dx <= 3; ++dx)
        {
            const int x = goal.X + dx, z = goal.Z + dz;
            // The landing has to be on the goal's own isle and not on its rim.
            if (_bot.Isles.At(x, z) != _bot.Isles.Of(goal) || _bot.Footing.VoidGap(x, z) < 2)
                continue;
            // Squared flat distance plus levels: 2 and 1 blocks aside and 3 levels lower scores 4
            // + 1 + 3 = 8, and beats 3 blocks aside on the same level with 9.
            const int y = m.World.StandAtOrBelow(x, goal.Y + 2, z, 2), score = dx * dx + dz * dz + std::abs(y - goal.Y);
            const Cell landing{x, y - 1, z};
            if (y <= 0 || score >= least || EyeThrow::ThrowCheck(m.World, m.Eye(), landing) != ActionResult::Ok)
                continue;
            best = landing;
            least = score;
        }
    return best && Throw(m, *best);
}

bool BotEyes::Throw(const Moment& m, const Cell& spot)
{
    if (!_bot.Budget(m.Now))
        return false;
    _throwSeq = m.Me.Throw(spot);
    _eyeTriedSince.reset();
    _bot.Building.Climbed();
    _nextThrow = m.Now + 1.5;
    // Holds the bot while the eye flies; a refusal releases it early in OnResult.
    _bot.Hold(m.Now + 1.7);
    _bot.Say("a Watcher's eye thrown at {}", spot);
    return true;
}

void BotEyes::OnResult(ActionResult result, uint32_t request)
{
    constexpr double OffFor = 10.0;
    if (request != _throwSeq || result == ActionResult::Ok)
        return;
    _eyeOffUntil = _bot.Now() + OffFor;
    _bot.Release();
    _bot.Say("the Watcher's eye refused: {}", result);
}

}
