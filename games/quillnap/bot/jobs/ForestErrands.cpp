/*
 * Runs a bot's side errands in the forest: following the wisp, waking the tree, fetching the lute
 * and playing the mushroom ring's game. For each, a Now method takes the job if it is worth it and
 * an Act method carries it out step by step. The bot mostly just walks to a place and stands
 * there; success is read from the farm's state, and a wait that runs out counts as failure. A
 * failure sets that errand's own time before which it isn't taken up again. The tree, the lute and
 * the mushrooms share one waiting clock, so taking one of them up resets it.
 */
#include "games/quillnap/bot/jobs/ForestErrands.h"

#include "games/quillnap/bot/EggBotBrain.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr float Detour = 260.0f, TreeStand = 4.6f;             ///< Metres.
constexpr int GamesAtMost = 3;
constexpr int OwedAtMost = 8;                                  ///< Gifts: with more the prize would be lost.

// Seconds
constexpr double NoWayPause = 120.0, LongPause = 300.0;
constexpr double TreeWait = 6.0, LuteWait = 2.5, GameWait = 4.0, OnMushroom = 1.2;

}

// The caller passes the time of its own errand, so the others stay open to the bot. The pause is
// set before the job ends.
void ForestErrands::GiveUp(double& notBefore, double pause, std::string_view why)
{
    notBefore = _self.Clock + pause;
    _self.Finish(_self.Current(), why);
}

// The wisp

bool ForestErrands::WispStill() const
{
    const WispNet& wisp = _view.Me->Wisp;
    return wisp.Showing() && !_view.Farm.Forest && !_view.Carrying() && _self.Clock >= _wispAt && _view.BiomeOpen(ValleyLayout::BiomeAt(wisp.Spot()));
}

bool ForestErrands::WispNow()
{
    if (!WispStill() || (_self.Options.Qa & EggBotQa::Dimension))
        return false;
    _self.Set(Job::Wisp, fmt::format("the Wisp shows (spot {})", _view.Me->Wisp->Stage));
    return true;
}

void ForestErrands::WispAct()
{
    if (!WispStill())
        return _self.Finish(Job::Wisp, _view.Farm.Forest ? "the Wisp's trail is done" : "the Wisp is gone");
    // Standing there is all that it does; when the trail moves on, the next call walks to the new
    // spot.
    if (_self.Walk(_view.Me->Wisp->Spot(), 1.0f))
        _self.Glance();
    else if (_self.Nav.Blocked())
        GiveUp(_wispAt, NoWayPause, "no way to the Wisp");
}

// The tree

bool ForestErrands::TreeStill() const
{
    return !_view.Carrying() && _view.Farm.Tree == EnchantedTree::EggsNeeded && ForestOpen() && _self.Clock >= _treeAt;
}

bool ForestErrands::TreeNow()
{
    if (!TreeStill())
        return false;
    _thereSince.reset();
    // Chosen once, from the side that the bot comes from, so the goal doesn't shift as it walks.
    _treeStand = BotGround::StandNear(ValleyLayout::TreeSpot, TreeStand, _view.Position);
    _self.Set(Job::Tree, "three forest eggs brought: the Enchanted Tree");
    return true;
}

void ForestErrands::TreeAct()
{
    if (!TreeStill())
        return _self.Finish(Job::Tree, _view.Farm.TreeBloomed() ? "the Enchanted Tree bloomed" : "the tree is let be");
    if (!_self.Walk(_treeStand, 0.8f))
    {
        // Only unbroken standing counts towards the wait.
        _thereSince.reset();
        if (_self.Nav.Blocked())
            GiveUp(_treeAt, NoWayPause, "no way to the tree");
        return;
    }
    _self.LookAt(ValleyLayout::TreeSpot);
    if (!_thereSince)
        _thereSince = _self.Clock;
    if (_self.Clock - *_thereSince > TreeWait)
        GiveUp(_treeAt, 60.0, "the tree did not bloom");
}

// The lute

bool ForestErrands::LuteStill() const
{
    return !_view.Farm.Lute && !_view.Carrying() && !LeavesToPeople() && _self.Clock >= _luteAt;
}

bool ForestErrands::LuteNow()
{
    const Vec3& lute = ValleyLayout::Current().LuteSpot;
    // Unless it may go anywhere, the lute must be within 260 m of travel.
    if (!LuteStill() || !ForestOpen() || (!Anywhere() && _self.TripTo(lute) > Detour))
        return false;
    // It lies behind roots, open to the side away from the road.
    const float out = lute.x >= 0.0f ? 1.0f : -1.0f, front = _view.Position.z < lute.z ? -4.8f : 4.8f;
    // Two points: first beside the roots on the bot's side, then in to the lute. For a lute at x
    // 20, z 50 and a bot at z 40 they are (21.2, 45.2) and (21, 50).
    _luteWay = {lute + Vec3(1.2f * out, 0.0f, front), lute + Vec3(out, 0.0f, 0.0f)};
    _luteStep = 0;
    _thereSince.reset();
    _self.Set(Job::Lute, "the forest lute behind its roots");
    return true;
}

void ForestErrands::LuteAct()
{
    if (!LuteStill())
        return _self.Finish(Job::Lute, _view.Farm.Lute ? "the forest lute is ours" : "the lute is let be");
    // The corner may be cut by 0.9 m, but the last point has to be reached closely.
    const bool isLast = _luteStep + 1 == _luteWay.size();
    if (!_self.Walk(_luteWay[_luteStep], isLast ? 0.4f : 0.9f))
    {
        _thereSince.reset();
        if (_self.Nav.Blocked())
            GiveUp(_luteAt, LongPause, "no way to the lute");
        return;
    }
    if (!isLast)
    {
        ++_luteStep;
        return;
    }
    _self.Glance();
    if (!_thereSince)
        _thereSince = _self.Clock;
    if (_self.Clock - *_thereSince > LuteWait)
        GiveUp(_luteAt, LongPause, "standing at the lute did not pick it up");
}

// The mushrooms light up in turn, and want to be stepped on in the same order

bool ForestErrands::MushroomStill() const
{
    return !_view.Farm.Mushrooms && !_view.Carrying() && !LeavesToPeople() && _self.Clock >= _mushroomAt;
}

bool ForestErrands::MushroomNow()
{
    // The prize needs a place: a free slot, or fewer than eight gifts still owed.
    const bool hasRoom = _brain.HomeChores.FreeSlots() > 0 || _view.Farm.OwedCount < OwedAtMost;
    if (!MushroomStill() || _gamesLost >= GamesAtMost || !ForestOpen() || _view.Me->Mushroom->RetryIn(_view.Now) > 0.0 || _view.Racing() ||
        !hasRoom || (!Anywhere() && _self.TripTo(ValleyLayout::Current().MushroomRingSpot) > Detour))
        return false;
    _thereSince.reset();
    // Zero means that no round has been seen yet; MushroomAct tells by it a game that never began
    // from one that was lost.
    _round = 0;
    _self.Set(Job::Mushroom, "the mushroom ring");
    return true;
}

void ForestErrands::MushroomAct()
{
    if (_view.Farm.Mushrooms)
        return _self.Finish(Job::Mushroom, "the mushroom ring's Secret Egg is ours");
    const bool plays = _view.Me->Mushroom->Active();
    _self.Busy = plays;
    if (plays)
        return PlayGame();
    // Once a round was seen, an inactive game without the prize is a lost one. It counts towards
    // the three after which the bot stops trying.
    if (_round == 0)
        return StartGame();
    ++_gamesLost;
    GiveUp(_mushroomAt, MushroomRing::RetrySeconds + 1.0, "the mushroom ring's game is lost");
}

void ForestErrands::StartGame()
{
    if (!_self.Walk(ValleyLayout::Current().MushroomRingSpot, 0.3f))
    {
        _thereSince.reset();
        if (_self.Nav.Blocked())
            GiveUp(_mushroomAt, LongPause, "no way into the mushroom ring");
        return;
    }
    _self.Glance();
    if (!_thereSince)
        _thereSince = _self.Clock;
    if (_self.Clock - *_thereSince <= GameWait)
        return;
    // A game that doesn't begin counts as lost too, so the bot can't wait here again and again.
    ++_gamesLost;
    GiveUp(_mushroomAt, 45.0, "the mushroom ring's game did not begin");
}

void ForestErrands::PlayGame()
{
    const MushroomNet& game = _view.Me->Mushroom;
    // A new round starts from its first mushroom, by way of the middle.
    if (std::exchange(_round, game.Round) != game.Round)
    {
        _stepped = 0;
        _toMiddle = true;
        _onMushroomSince.reset();
        _self.Say("mushroom round {}", game.Round);
    }
    // The game has counted a step. Only this moves the bot on to the next mushroom; standing on
    // one is not enough.
    if (game.Repeating() && game.Step > _stepped)
    {
        _stepped = game.Step;
        _onMushroomSince.reset();
        _toMiddle = true;
    }
    if (game.Repeating() && _stepped < game.Length())
        return StepOn(game.SequenceAt(_stepped));
    const Vec3& middle = ValleyLayout::Current().MushroomRingSpot;
    // Between turns it waits in the middle and watches. Once it has arrived there, the flag stays
    // cleared and the next step can start at once.
    _toMiddle = !_self.Walk(middle, 0.4f, {.Direct = true}) && _toMiddle;
    const int lit = game.LitAt(_view.Now);
    _self.LookAt(lit >= 0 ? MushroomNet::MushroomAt(lit) : middle);
}

void ForestErrands::StepOn(int mushroom)
{
    const Vec3& middle = ValleyLayout::Current().MushroomRingSpot;
    const Vec3 at = MushroomNet::MushroomAt(mushroom);
    if (_toMiddle)
    {
        // Arriving or being within 0.8 m will do, so it doesn't linger over the exact middle.
        _toMiddle = !_self.Walk(middle, 0.6f, {.Direct = true}) && _self.DistanceTo(middle) > 0.8f;
        return;
    }
    // Once it has arrived, the time is kept and it no longer walks, even if it is pushed a little.
    if (!_onMushroomSince && _self.Walk(at, 0.55f, {.Direct = true}))
        _onMushroomSince = _self.Clock;
    if (!_onMushroomSince)
        return;
    _self.Stand();
    _self.LookAt(at);
    if (_self.Clock - *_onMushroomSince <= OnMushroom)
        return;
    // It didn't count: once more.
    _onMushroomSince.reset();
    // After 1.2 s without a counted step it goes back to the middle first, so that it steps onto
    // the mushroom anew.
    _toMiddle = true;
}

}
