/*
 * Asks the dangers in a fixed order, and the first that claims the frame ends the round: escapes,
 * blows, shots, cover, then the elder.
 */
#include "games/gloamforge/bot/dangers/BotDefence.h"

#include "games/gloamforge/bot/BotMind.h"

namespace Zuvo::Games::Gloamforge
{

/// The most pressing first.
bool BotDefence::Escapes(const Moment& m)
{
    // The chain stops at the first that returns true; those after it aren't called in that frame.
    return _bot.Footing.OutOfLava(m) || _bot.Fireballs.ReturnFire(m) || _bot.Footing.Float(m) || _bot.Escapes.DodgeIcicle(m) ||
           _bot.Listener.DodgeRoar(m) || _bot.Escapes.Flee(m) || _bot.Listener.Evade(m) || _bot.Rooms.LeaveRoom(m) ||
           _bot.Refuges.EscapeBone(m) || _bot.Stalkers.KeepOffElder(m) || _bot.Towers.LeaveTower(m);
}

bool BotDefence::Defend(const Moment& m)
{
    if (Escapes(m))
    {
        // This clears the bow's aim clock, so time spent escaping doesn't count towards its limit.
        _bot.Strikes.LetGo();
        _bot.Bow.LetGo();
        return true;
    }
    if (_bot.Strikes.Strike(m))
    {
        _bot.Bow.LetGo();
        return true;
    }
    if (_bot.Bow.Shoot(m))
        return true;
    if (_bot.Refuges.TakeCover(m))
    {
        _bot.Strikes.LetGo();
        return true;
    }
    if (_bot.Stalkers.KeepElder(m))
        return true;
    _bot.Strikes.FaceComing(m);
    return false;
}

}
