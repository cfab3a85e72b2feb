#pragma once

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Where the way that is being planned must not lead: near the Listener and the Elder, into hot rooms and towers, behind others' torches.
class BotZones
{
public:
    explicit BotZones(BotMind& bot) : _bot(bot) {}

    /// Before a search from there.
    void Prepare(const Moment& m, const Cell& start);
    bool IsAnywhere() const { return _listener.Radius > 0.0f || _elder.Radius > 0.0f || _avoidRooms != 0 || _avoidTowers != 0 || !_shut.empty(); }
    bool AlsoAvoid(const Cell& c) const;
    /// The way to a target has failed, maybe only because of the creatures: then it is worth another try once they are gone.
    void Blame(int cell) const;
    /// It would have to dig there, and somebody's torch is in the way.
    void Shut(const Cell& c) { _shut.push_back(c); }
    void ForgetShut() { _shut.clear(); }

private:
    struct Zone
    {
        Vec3 Center = Zero;
        float Radius = 0.0f;    ///< 0 for none.

        bool InZone(const Cell& c) const;
    };

    BotMind& _bot;
    Zone _listener, _elder;
    mutable int _elderHits = 0;
    std::vector<Cell> _shut;
    uint32_t _avoidRooms = 0, _avoidTowers = 0;    ///< By their numbers, a bit each.
};

}
