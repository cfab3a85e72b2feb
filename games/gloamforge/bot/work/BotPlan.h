#pragma once

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Which tools the bot works toward, and what it still lacks for them. Worked out anew each frame.
class BotPlan
{
public:
    explicit BotPlan(BotMind& bot) : _bot(bot) {}

    void Update(const Moment& m);

    ToolTier Tier() const { return _tier; }               ///< The pickaxe's tier.
    ToolTier Sword() const { return _sword; }
    ToolTier Need() const { return _need; }               ///< What the stage's crystals take.
    bool CanMineCrystals() const { return _tier >= _need; }
    bool Armed() const { return _armed; }
    bool Day() const { return _day; }                     ///< And enough of it left to begin something.
    bool IronWork() const { return _ironWork; }           ///< An iron pickaxe is next.
    bool StonePickWanted() const;
    /// A recipe that takes a table is still to come.
    bool TableAhead() const;

    // What is short; 0 or less for enough
    int WoodShort() const { return _woodShort; }          ///< In planks.
    int StoneForTools() const { return _stoneForTools; }
    int StoneForFurnace() const { return _stoneForFurnace; }    ///< With the tools' stone.
    int IronShort() const { return _ironShort; }
    int BlocksShort() const { return _blocksShort; }      ///< To build up with.

private:
    bool CheapIron(const Moment& m);
    int PlanksWanted(const Moment& m, int swordSticks) const;

    BotMind& _bot;
    ToolTier _tier{}, _sword{}, _need{};
    bool _armed = false, _day = false, _wantIron = false, _ironWork = false;
    int _woodShort = 0, _stoneForTools = 0, _stoneForFurnace = 0, _ironShort = 0, _blocksShort = 0;
    double _nextIronLook = 0.0;
};

}
