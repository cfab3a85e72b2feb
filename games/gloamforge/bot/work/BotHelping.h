#pragma once

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// What the bot does for the people in its stage. It brings home its part of the crystals and never the last one; then it stays near
/// them, and by night shows them a crystal that is awake.
class BotHelping
{
public:
    explicit BotHelping(BotMind& bot) : _bot(bot) {}

    /// Of the crystals that are missing, those that it may bring.
    int MayBring(const Moment& m, int missing) const;
    /// So near to somebody that it would be taken out of their hands.
    bool IsTheirs(const Cell& cell, float near) const;
    /// With people around, bots hand crystals over in turn: at once, they might bring the last one after all.
    bool IsMyTurn() const;
    /// A table that somebody new to the game can use stays a little longer.
    bool LeavesTable(const Moment& m, const Cell& table, double placedAt) const;
    /// A frame without work of its own. False when there is nobody to keep company.
    bool KeepCompany(const Moment& m);

private:
    bool ShowCrystal(const Moment& m, const Vec3& person);
    /// One that is awake and near them.
    std::optional<Cell> FindCrystal(const Moment& m, const Vec3& person) const;

    BotMind& _bot;
    Cell _beside;                  ///< Where the person was that it follows.
    std::optional<Cell> _shown;    ///< The crystal that it stands by, or is on its way to.
    bool _told = false;
    double _giveUpAt = 0.0;        ///< When it isn't there by then.
    double _nextLook = 0.0;
};

}
