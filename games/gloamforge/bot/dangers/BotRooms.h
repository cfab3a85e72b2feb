#pragma once

#include "games/gloamforge/bot/work/BotTask.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Leaving a dangerous place on foot, but not for ever: after a while the bot gets on with its work.
class BotLeaving
{
public:
    BotLeaving(BotMind& bot, const char* place) : _bot(bot), _place(place) {}

    bool MayBegin(double now) const { return now >= _leaveOffUntil; }
    void Begin(double now);
    bool IsUnderWay() const { return _leaving; }
    void End();
    void Forget() { _leaving = false; }
    /// True as long as it gets on.
    bool Walk(const Moment& m, const Cell& out);

private:
    BotMind& _bot;
    const char* const _place;
    bool _leaving = false;
    double _leaveSince = 0.0, _leaveOffUntil = 0.0;
};

/// The fortress rooms of the Ember Deep. One is hot while a Flame Spirit is out near its cage: the bot leaves it, and comes back to the
/// work there once it is quiet.
class BotRooms
{
public:
    explicit BotRooms(BotMind& bot);

    void Sense(const Moment& m);
    /// Whether a target lies in a hot room. It is let be then, but for the cage itself when the bot is fit for it.
    bool LetsBe(const Moment& m, Job job, const Cell& target);
    void ForgetSkips() { _roomSkips.Clear(); }
    /// True while it gets out of one.
    bool LeaveRoom(const Moment& m);
    void Forget() { _leaving.Forget(); }

    bool IsHot(const Cell& c) const { return HotRoomAt(c) >= 0; }
    bool InRooms(const Cell& c, uint32_t rooms) const;
    /// All but the one it is in, and the one whose cage it is after.
    uint32_t RoomsToAvoid(const Cell& start) const;

    /// The room around a cage.
    static bool InRoom(const Cell& cage, const Cell& c);

private:
    static constexpr size_t MostRooms = 31;

    void HotRooms(const Moment& m);
    int HotRoomAt(const Cell& c) const;
    int CageJobRoom() const;

    BotMind& _bot;
    std::vector<Cell> _hot, _hotBefore;    ///< The cages of hot rooms, now and in the frame before.
    Postponed _roomSkips;
    double _roomSkipsLookAt = 0.0;
    BotLeaving _leaving;
};

/// The towers of the far isles. One is hot while two of its Shells are open.
class BotTowers
{
public:
    explicit BotTowers(BotMind& bot) : _bot(bot), _leaving(bot, "tower") {}

    void Update();
    /// True while it gets out of one.
    bool LeaveTower(const Moment& m);
    void Forget() { _leaving.Forget(); }

    int TowerAt(const Cell& c) const;
    bool InTowers(const Cell& c, uint32_t towers) const;
    /// All but the one it is in, and the one with its target.
    uint32_t TowersToAvoid(const Cell& start) const;

private:
    struct Tower
    {
        Vec3 At;          ///< Its first Shell.
        int Open = 0;
    };

    BotMind& _bot;
    std::vector<Tower> _towers;
    uint32_t _hotTowers = 0;    ///< By their numbers, a bit each.
    BotLeaving _leaving;
};

}
