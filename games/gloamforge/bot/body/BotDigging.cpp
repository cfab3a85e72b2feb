/*
 * Breaks a block by an exchange of requests and answers. StartDig picks the cell that the eye
 * really meets, checks that it may be dug and sends the start; from then on Dig, run once a frame,
 * waits out the breaking time, sends the break and acts on the answer. OnResult only stores
 * answers in between, matched by the number of the latest request, so a new request has to replace
 * _digSeq and clear _digAnswer together.
 */
#include "games/gloamforge/bot/body/BotDigging.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/logic/stage/shared/Waking.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

/// A column under the bot's own body.
bool UnderBody(const Cell& c, const Vec3& eye)
{
    constexpr float Half = 0.45f;
    // Half a block plus 0.45 m of body on each axis: with the eye at x 10.2, column 9 (middle 9.5,
    // 0.7 m off) counts, column 11 (middle 11.5, 1.3 m off) doesn't.
    return std::abs(eye.x - (static_cast<float>(c.X) + 0.5f)) < Half + 0.5f && std::abs(eye.z - (static_cast<float>(c.Z) + 0.5f)) < Half + 0.5f;
}

}

/// The cell itself when the eye sees it.
std::optional<Cell> BotDigging::InFront(const Moment& m, const Cell& c)
{
    constexpr float Beyond = 0.6f;
    if (CraftReach::VisibleFrom(m.World, m.Eye(), c))
        return c;
    const Vec3 way = c.Center() - m.Eye();
    // The ray runs past the middle of the cell, so that it still meets a hidden cell's cover or
    // the cell itself; no hit leaves nothing to dig.
    const std::optional<VoxelHit> hit = m.World.Raycast(m.Eye(), way, glm::length(way) + Beyond, false);
    return hit ? std::optional(hit->Cell) : std::nullopt;
}

bool BotDigging::DigLet(const Moment& m, const Cell& c, bool seen)
{
    // Reach and rules are tested on the block that would be dug first, which may be the cover and
    // not the cell asked for.
    const std::optional<Cell> first = seen ? c : InFront(m, c);
    return first && CraftReach::Dig(m.World, &m.Spec, m.Clock, m.Eye(), *first, m.Pack.Pickaxe()) == ActionResult::Ok &&
           glm::distance(m.Eye(), first->Center()) <= DigReach;
}

void BotDigging::StartDig(const Moment& m, const Cell& c)
{
    if (_bot.Listener.Hushed())
        return _bot.Task.Wait(m.Now);
    if (m.Now < _nextRequest)
        return;
    if (!m.Me.Motor()->IsGrounded())
        return _bot.Legs.GetOffEdge(m);
    const std::optional<Cell> first = InFront(m, c);
    if (!first)
        return _bot.Legs.Forget();
    const Block b = m.World.Get(*first);
    if (b == Block::CrystalOre && !Waking::CrystalAwake(m.Spec, m.Clock, *first))
        return;
    // Two solid blocks must lie under a block that it stands on, or digging it could open the way
    // into the void.
    if (m.World.VoidBelow && UnderBody(*first, m.Eye()) && CellTests::SolidUnder(m.World, *first) < 2)
    {
        _bot.Say("not digging {}: the void is under it", *first);
        return TryAgain(m);
    }
    if (*first != _bot.Task.Target() && _bot.Stations.Theirs(m.World, *first, b))
    {
        _bot.Say("leaving {} at {} alone", Blocks::Name(b), *first);
        // Only blocks in the way are spared like this, not the target itself. A cell on the route
        // is shut as well, so that the next plan leads around it.
        _barred = true;
        if (c != _bot.Task.Target())
            _bot.KeepOut.Shut(c);
        return TryAgain(m);
    }

    const ToolTier pickaxe = m.Pack.Pickaxe();
    const ActionResult may = CraftReach::Dig(m.World, &m.Spec, m.Clock, m.Eye(), *first, pickaxe);
    if (may != ActionResult::Ok || glm::distance(m.Eye(), first->Center()) > DigReach)
    {
        _bot.Say("cannot dig {} ({}): {}", *first, Blocks::Name(b), may);
        return _bot.Skip(m.World);
    }
    if (!_bot.Budget(m.Now))
        return;
    _digSeq = m.Me.StartMine(*first);
    _digAnswer.reset();
    _digging = true;
    _digCell = *first;
    _digBlock = b;
    _breakSent = false;
    // The pickaxe sets the breaking time; the extra 0.15 s keeps the break request from coming too
    // early.
    _digReady = m.Now + Blocks::BreakSeconds(b, pickaxe) + 0.15;
    _nextRequest = m.Now + 0.05;
}

void BotDigging::TryAgain(const Moment& m)
{
    if (!_bot.Legs.MayReplan())
        _bot.Skip(m.World);
}

void BotDigging::Dig(const Moment& m)
{
    constexpr double AskAgainAfter = 0.25, AnswerWithin = 2.0;
    const bool refused = _digAnswer && *_digAnswer != ActionResult::Ok;
    if (!_breakSent)
    {
        // The block can vanish before the break was asked for; the dig is then over and counts as
        // progress.
        if (m.World.Get(_digCell) == Block::Air)
        {
            _digging = false;
            _bot.Legs.Progress(m.Feet, m.Now);
        }
        else if (refused)
        {
            _bot.Say("start refused at {}: {}", _digCell, *_digAnswer);
            if (*_digAnswer == ActionResult::NeedsTool)
                return _bot.Skip(m.World);
            _bot.Interrupt();
        }
        else if (m.Now >= _digReady && _bot.Budget(m.Now))
        {
            // The answer to the start has to go first, or the next frame would take it for the
            // answer to the break.
            _digAnswer.reset();
            _digSeq = m.Me.Break(_digCell);
            _breakSent = true;
            _breakSentAt = m.Now;
        }
        return;
    }

    const double passed = m.Now - _breakSentAt;
    if (!_digAnswer)
        return passed > AnswerWithin ? GiveUp("no answer") : void();
    switch (*_digAnswer)
    {
    case ActionResult::Ok:
        _digging = false;
        _bot.Legs.Progress(m.Feet, m.Now);
        return;
    case ActionResult::TooSoon:
        if (passed <= AskAgainAfter)
            return;
        // Asks for the break again in a later frame without a new start: the ready time is already
        // reached.
        _digAnswer.reset();
        _breakSent = false;
        _digReady = m.Now;
        return;
    case ActionResult::Full:
        _digging = false;
        return _bot.Task.End();
    default: return GiveUp(nullptr);
    }
}

void BotDigging::GiveUp(const char* why)
{
    // Without a reason the stored answer is printed, so null may be passed only once an answer has
    // come.
    if (why)
        _bot.Say("break at {}: {}", _digCell, why);
    else
        _bot.Say("break at {}: {}", _digCell, *_digAnswer);
    _bot.Interrupt();
}

void BotDigging::OnResult(ActionResult result, uint32_t request)
{
    if (request != _digSeq)
        return;
    _digAnswer = result;
    // The start is answered with Ok too; only the Ok to the break means that the crystal was
    // fetched.
    if (result != ActionResult::Ok || !_breakSent || _digBlock != Block::CrystalOre)
        return;
    _bot.Targets.Took(_digCell);
    _bot.Building.Took(_digCell);
}

}
