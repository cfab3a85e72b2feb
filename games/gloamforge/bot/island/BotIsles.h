#pragma once

#include <map>
#include <unordered_set>

#include "games/gloamforge/bot/BotMoment.h"
#include "games/gloamforge/logic/world/IslesMap.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// The far isles: which one the bot stands on, how it gets to the others, and which of the finale's hearts are its own to break. On any
/// other island there is no map, and all is one land.
class BotIsles
{
public:
    explicit BotIsles(BotMind& bot) : _bot(bot) {}

    /// Reads the map when there is none, or when it has changed.
    void ReadWhenDue(const VoxelGrid& world, double now);
    void Update(const Moment& m);
    void OnCellChanged(const VoxelGrid& world, const Cell& c, Block before, Block after);
    /// The stage has put the bot somewhere else.
    void Teleported(const char* why);

    bool Known() const { return _map.has_value(); }
    int At(int x, int z) const { return _map ? _map->IsleAt(x, z) : -1; }
    int Of(const Cell& c) const { return At(c.X, c.Z); }
    /// Also over the void, where it came from.
    int Mine() const { return _myIsle >= 0 ? _myIsle : _lastIsle; }
    Vec3 MiddleOfMine() const;
    std::optional<Cell> CenterOfMine(const VoxelGrid& world) const;
    /// On an isle other than the bot's.
    bool OnOther(const Cell& c) const { return Of(c) >= 0 && Mine() >= 0 && Of(c) != Mine(); }
    /// On an outer isle other than the bot's: what is there comes last.
    bool Away(const Cell& c) const { return Of(c) >= 1 && Of(c) != Mine(); }
    bool OnPillar(const Cell& c) const { return _pillarCells.contains(c); }
    /// Not an isle's last floor.
    bool MayDigGround(const VoxelGrid& world, const Cell& c) const;

    // Ways
    bool HasGates() const { return !_ends.empty(); }
    /// The first gateway on the way to a cell's isle.
    std::optional<Cell> GateToward(const Cell& c, const Moment& m);
    /// A gateway that didn't take the bot.
    void Doubt(const Cell& gate, double now);
    /// Metres to a cell, also on other isles; none when there is no way.
    std::optional<float> WayCost(const Moment& m, const Cell& c);

    // Crystals and hearts
    std::optional<Cell> NearestPillarCrystal(const Moment& m);
    const std::vector<Cell>& Hearts() const { return _hearts; }
    /// Players share the hearts by the quarters around the beacon; late in the last night everybody breaks any.
    bool IsMyHeart(const Cell& heart) const;
    bool AnyHeartFree(const Moment& m) const;
    int MyHeartsLeft(const Moment& m) const;

private:
    static constexpr int MaxIsles = 16;

    /// One direction of a pair of gateways.
    struct GateEnd
    {
        Cell Feet, Out;
        int From, To;
    };
    struct Way
    {
        float Cost;
        Vec3 At;            ///< Where one arrives.
        int First = -1;     ///< The gateway to take first, of `_ends`.
        bool Done = false;
    };

    void ReadMap(const VoxelGrid& world, double now);
    void PlanWays(const Moment& m);
    void TakeGates(int from, double now);
    bool Doubted(const Cell& gate, double now) const;
    int MyRank(int& players) const;
    int HeartOwner(const Cell& heart, int players) const;

    BotMind& _bot;
    std::optional<IslesMap> _map;
    double _mapReadAt = -100.0;
    bool _gatesChanged = false, _islesDirty = false;
    std::vector<GateEnd> _ends;
    std::unordered_set<Cell> _pillarCells;    ///< Each top, with the cells above and below.
    std::vector<Cell> _hearts;                ///< All that were ever seen.
    std::map<int, double> _gateDoubt;         ///< Gateways, by their index in the grid, and until when they are left alone.

    int _myIsle = -1, _lastIsle = 0;
    std::optional<uint8_t> _teleports;      ///< The motor's count.

    std::array<Way, MaxIsles> _ways;
    int _waysFrom = -2;
    double _waysAt = -100.0;
};

}
