#pragma once

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Breaks blocks: asks to begin, keeps at it as long as the block takes, and asks for the end.
class BotDigging
{
public:
    explicit BotDigging(BotMind& bot) : _bot(bot) {}

    /// Begins on a cell, or on what stands in front of it. When that can't be, the job is planned anew or given up.
    void StartDig(const Moment& m, const Cell& c);
    /// One frame of it.
    void Dig(const Moment& m);
    bool IsDigging() const { return _digging; }
    void Stop() { _digging = false; }
    /// From here it would have to break what somebody else has built.
    bool IsBarred() const { return _barred; }
    void TryFromHere() { _barred = false; }

    /// Whether it may break this now, or what hides it.
    static bool DigLet(const Moment& m, const Cell& c, bool seen);

    void OnResult(ActionResult result, uint32_t request);

private:
    static constexpr float DigReach = 4.4f;    ///< Metres from the eye: what is nearer surely is for the server too.

    static std::optional<Cell> InFront(const Moment& m, const Cell& c);
    void TryAgain(const Moment& m);
    void GiveUp(const char* why);

    BotMind& _bot;
    bool _digging = false;
    bool _barred = false;
    Cell _digCell;
    Block _digBlock = Block::Air;
    double _digReady = 0.0;                    ///< When the break may be asked for.
    bool _breakSent = false;
    double _breakSentAt = 0.0;
    uint32_t _digSeq = 0;
    std::optional<ActionResult> _digAnswer;
    double _nextRequest = 0.0;
};

}
