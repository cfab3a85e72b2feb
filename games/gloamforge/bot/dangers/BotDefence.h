#pragma once

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// What can't wait: the first danger that needs the hands gets them for the frame.
class BotDefence
{
public:
    explicit BotDefence(BotMind& bot) : _bot(bot) {}

    /// True when the frame is taken, and no work is done in it.
    bool Defend(const Moment& m);

private:
    bool Escapes(const Moment& m);

    BotMind& _bot;
};

}
