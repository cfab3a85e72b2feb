#pragma once

#include <unordered_set>

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Tables and furnaces: the bot puts its own down where it works and takes the table along again, and uses what it finds. Knows which
/// blocks are somebody else's.
class BotStations
{
public:
    explicit BotStations(BotMind& bot) : _bot(bot) {}

    /// Whether one is at hand, a few times a second.
    void Update(const Moment& m);
    void LookNow() { _nextStations = 0.0; }
    bool NearTable() const { return _nearTable; }
    bool NearFurnace() const { return _nearFurnace; }
    const std::optional<Cell>& MyTable() const { return _myTable; }

    // A recipe or a furnace job that is possible but for the way there
    void WantNothing() { _tableWanted = _furnaceWanted = false; }
    void WantTable() { _tableWanted = true; }
    void WantFurnace() { _furnaceWanted = true; }
    std::optional<Cell> Wanted(const Moment& m);

    std::optional<Cell> FurnaceTarget(const Moment& m);
    std::optional<Cell> SmeltSpot(const Moment& m);
    /// Its own table, once it is done there.
    std::optional<Cell> PickupTable(const Moment& m);

    /// Puts one down beside the bot. True when that was asked for.
    bool PlaceStation(const Moment& m, Item item);
    void Placed(const Cell& c, Block station);
    void PlaceRefused(double now);
    /// The server finds none at hand. After a few times the bot believes it.
    void Missing(const Moment& m, Station station);
    void Found(Station station) { (station == Station::Table ? _tableRefusals : _furnaceRefusals) = 0; }

    bool PlaceTorchAtFeet(const Moment& m);
    /// Somebody else's block is left standing.
    bool Theirs(const VoxelGrid& world, const Cell& c, Block b) const;

    static constexpr float StationStop = 3.8f;    ///< Metres from the feet to its middle: at hand for the server as well.

private:
    std::optional<Cell> NearestStation(const Moment& m, Station station, float max) const;
    bool StandsNear(const Moment& m, Station station) const;
    std::optional<Cell> PlaceSpot(const Moment& m) const;
    bool BodyIn(const Moment& m, const Cell& c) const;

    BotMind& _bot;
    bool _nearTable = false, _nearFurnace = false;
    bool _tableWanted = false, _furnaceWanted = false;
    double _nextStations = 0.0;
    double _tableDoubtUntil = 0.0, _furnaceDoubtUntil = 0.0;
    int _tableRefusals = 0, _furnaceRefusals = 0;
    double _tablePlacedAt = 0.0;
    std::optional<Cell> _myTable, _myFurnace;
    std::unordered_set<int> _myTorches;
    double _placeRetryAt = 0.0;
    size_t _spotTurn = 0;    ///< Where the search for a place begins.
};

}
