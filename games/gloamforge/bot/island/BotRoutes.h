#pragma once

#include <limits>

#include "games/gloamforge/bot/island/BlockIndex.h"
#include "games/gloamforge/logic/stage/sky/CraftClock.h"
#include "games/gloamforge/logic/world/VoxelPath.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// Plans ways for a bot: what it may dig through, what it keeps out of, and what it would rather go around.
class BotRoutes
{
public:
    using Route = std::vector<PathStep>;

    static constexpr float LegLeast = 8.0f;     ///< Metres nearer to the goal; a way that ends before it must gain as much.
    static constexpr float LegsFrom = 32.0f;    ///< Metres to the goal from where on such ways are worth asking for.

    /// What a search goes by. Whatever it points to must last until the search is over.
    struct Terms
    {
        const VoxelGrid* World = nullptr;
        const StageSpec* Spec = nullptr;
        ClockReading Clock;
        ToolTier Tier = ToolTier::Hand;             ///< The pickaxe's tier.
        bool Dig = true;
        bool Lava = false;                          ///< There is some: keeps out of it, and if possible away from it.
        bool Gates = false;                         ///< Keeps out of gateways other than the goal.
        std::function<bool(const Cell&)> Also;      ///< Further cells to keep out of.
        int Places = VoxelPath::BotRouteNodes;      ///< How many cells may be looked at.
        const BlockIndex* Ears = nullptr;
        int EarKind = -1;
    };

    BotRoutes();
    BotRoutes(const BotRoutes&) = delete;    // the search calls back

    /// Begins a search. With `legs` the way may end before the goal, if it leads much nearer.
    void Begin(const Terms& terms, const Cell& start, const Cell& goal, float near, bool legs);
    /// Looks at `places` more places. True when the search is over.
    bool Continue(int places);
    /// Then: none when there is no way.
    std::optional<Route> Take() { return std::exchange(_best, std::nullopt); }
    /// The way reaches its goal.
    bool Whole() const { return _whole; }
    /// All of it at once.
    std::optional<Route> Find(const Terms& terms, const Cell& start, const Cell& goal, float near, bool legs);

    // The rules, for whoever asks about a single cell
    static bool Built(Block b);                 ///< By players.
    static bool Burns(Block b);
    static bool LavaCell(const VoxelGrid& world, const Cell& c);
    static bool LavaBeside(const VoxelGrid& world, const Cell& c);
    /// Must not be broken on the way.
    static bool Kept(const VoxelGrid& world, const StageSpec& spec, const ClockReading& clock, const Cell& c);
    /// Negative for never.
    static float DigSeconds(const StageSpec& spec, ToolTier tier, Block b);
    static bool EarHearsBreak(const VoxelGrid& world, const BlockIndex* ears, int kind, const Cell& c);

    /// What a crystal costs to fetch, by metres on the way, up, and home, and by the seconds until it wakes.
    static float CrystalCost(float way, float rise, float wakeIn, float home, bool carrying);

    static float Flat(const Cell& a, const Cell& b);

private:
    /// Searches go from careful to bold: away from lava, past it where there is no other way, along it.
    enum class Care { Away, Past, Along, Done };

    void Search(Care care);
    Care Judge();
    float Short(const std::optional<Route>& route) const;
    bool IsUseful(const std::optional<Route>& route) const { return Short(route) <= Flat(_start, _goal) - LegLeast; }
    bool AvoidCell(const Cell& c);
    float DigScaleCell(const Cell& c) const;

    Terms _terms;
    VoxelPath::Search _search;
    VoxelPath::Options _options;
    std::array<float, Blocks::Count> _digSeconds{};
    Cell _start, _goal;
    bool _legs = false;
    Care _care = Care::Done;
    std::optional<Route> _best;
    bool _whole = false;
    int _marginHits = 0;      ///< Cells that were refused because they lie beside lava.
};

}
