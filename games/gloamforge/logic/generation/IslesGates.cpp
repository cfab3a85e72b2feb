#include <bitset>
#include <limits>
#include <optional>
#include <tuple>

#include "games/gloamforge/logic/generation/IslesPlan.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr int ArrivalRoom = 2;          ///< The 5 × 5 around where one steps out is land ...
constexpr int ArrivalRun = 4;           ///< ... and this many columns beyond ...
constexpr int ArrivalWalkOn = 3;        ///< ... and this many for whoever keeps walking the way they came.
constexpr int FarGateFromRim = 3;       ///< The isle ends 3 to 5 columns behind a gate.
constexpr float FarGateSpare = 3.0f;    ///< Any gate's nearest other gate is its partner, by at least this.
constexpr float GateChoiceSlack = 4.0f;
constexpr int GateSearchBudget = 40000;
constexpr float ShardsTurnCos = 0.9781476f, ShardsTurnSin = 0.2079117f;    ///< 12°
constexpr float Cone = 0.8f, ShardsGateCone = 0.9702957f;        ///< cosines

/// A pair that one isle could have.
struct GateChoice
{
    FarGate Main, Outer;
    int GateD2;
    bool Straight;    ///< facing exactly opposite ways
};

int GateD2(const FarGate& a, const FarGate& b)
{
    return (a.X - b.X) * (a.X - b.X) + (a.Y - b.Y) * (a.Y - b.Y) + (a.Z - b.Z) * (a.Z - b.Z);
}

/// The columns that a gate takes: its posts, its back, and the way to where one steps out.
constexpr bool GateNeeds(int along, int across)
{
    return across == 0 ? along >= -2 && along <= 3 : std::abs(across) == 1 && along >= 0 && along <= 2;
}

template <typename Visit>
bool AllColumns(const FarGate& gate, Visit&& visit)
{
    for (int along = -2; along <= 3; ++along)
        for (int across = -1; across <= 1; ++across)
            if (const Side c = gate.At(along, across); GateNeeds(along, across) && !visit(c.X, c.Z))
                return false;
    return true;
}

/// Whether all land near a gate can still be walked to once its posts stand.
bool GateShutsNone(const IslesPlan& p, int isle, const FarGate& gate)
{
    constexpr int GateRound = 5, Across = 2 * GateRound + 1;
    const auto bit = [](int along, int across) { return static_cast<size_t>((along + GateRound) * Across + across + GateRound); };
    std::bitset<Across * Across> open, reached;
    for (int along = -GateRound; along <= GateRound; ++along)
        for (int across = -GateRound; across <= GateRound; ++across)
        {
            const bool post = (along == -1 && across == 0) || (along == 0 && std::abs(across) == 1);
            const Side c = gate.At(along, across);
            open[bit(along, across)] = !post && p.IsleAt(c.X, c.Z) == isle;
        }
    std::vector<Side> queue{{2, 0}};
    reached.set(bit(2, 0));
    for (size_t next = 0; next < queue.size(); ++next)
        for (const Side& side : Sides)
        {
            const Side to{queue[next].X + side.X, queue[next].Z + side.Z};
            if (std::abs(to.X) > GateRound || std::abs(to.Z) > GateRound || !open[bit(to.X, to.Z)] || reached[bit(to.X, to.Z)])
                continue;
            reached.set(bit(to.X, to.Z));
            queue.push_back(to);
        }
    for (int along = -3; along <= 1; ++along)
        for (int across = -3; across <= 3; ++across)
            if (open[bit(along, across)] && !reached[bit(along, across)])
                return false;
    return true;
}

bool GateFits(const IslesPlan& p, int isle, const FarGate& gate, bool round)
{
    const auto land = [&](int along) {
        const Side c = gate.At(along, 0);
        return p.IsleAt(c.X, c.Z) == isle;
    };
    const auto free = [&](int x, int z) {
        return p.IsleAt(x, z) == isle && p.Held[p.Column(x, z)] == 0 && p.Unheld(x, z, 1, HeldClearing | HeldGate | HeldTower);
    };
    // What fails most often is asked first.
    if (land(-FarGateFromRim) && land(-FarGateFromRim - 1) && land(-FarGateFromRim - 2))
        return false;
    for (int along = 3; along <= 2 + ArrivalRun; ++along)
        if (!land(along))
            return false;
    const Side out = gate.At(2, 0);
    return AllColumns(gate, free) && p.IsleAround(out.X, out.Z, ArrivalRoom, isle) && (!round || GateShutsNone(p, isle, gate));
}

/// Whether someone who walked into the partner this way walks on over land after stepping out here.
bool WalksOn(const IslesPlan& p, const FarGate& gate, int isle, int dx, int dz)
{
    if (dx == -gate.Fx && dz == -gate.Fz)
        return false;
    const Side out = gate.At(2, 0);
    for (int step = 1; step <= ArrivalWalkOn; ++step)
        if (p.IsleAt(out.X + step * dx, out.Z + step * dz) != isle)
            return false;
    return true;
}

/// The tower leaves its isle's gate two places, one on each side.
FarGate TowerIsleGate(const FarIsle& o, bool alongZ)
{
    const int e = o.Ux > 0.0f ? 1 : -1, c = o.Uz > 0.0f ? 1 : -1, out = static_cast<int>(o.R) - 4;
    return alongZ ? FarGate{o.X - 4 * e, o.Top, o.Z - c * out, 0, c} : FarGate{o.X - e * out, o.Top, o.Z - 4 * c, e, 0};
}

std::vector<FarGate> OuterGates(const IslesPlan& p, int isle)
{
    const FarIsle& o = p.Outer[isle - 1];
    std::vector<FarGate> gates;
    const auto consider = [&](const FarGate& gate, bool round) {
        if (GateFits(p, isle, gate, round))
            gates.push_back(gate);
    };
    if (o.Tower)
    {
        consider(TowerIsleGate(o, false), false);
        consider(TowerIsleGate(o, true), false);
        return gates;
    }
    const int reach = static_cast<int>(o.R + o.Wobble());
    for (int z = o.Z - reach; z <= o.Z + reach; ++z)
        for (int x = o.X - reach; x <= o.X + reach; ++x)
            if (p.IsleAt(x, z) == isle)
                for (const Side& way : EastFirst)
                    if (o.Ux * static_cast<float>(way.X) + o.Uz * static_cast<float>(way.Z) > 0.3f)
                        consider({x, o.Top, z, way.X, way.Z}, true);
    return gates;
}

/// Where on the main isle an isle's gate is looked for: straight ahead, or turned away from an axis isle beside it.
struct SearchCone
{
    Vec2 Way;
    float Cos = Cone;
};

SearchCone ConeOf(const IslesPlan& p, const FarIsle& isle)
{
    SearchCone cone{{isle.Ux, isle.Uz}};
    for (const FarIsle& o : p.Outer)
    {
        if (!o.Axis)
            continue;
        cone.Cos = ShardsGateCone;
        if (isle.Axis || o.Ux * isle.Ux + o.Uz * isle.Uz < 0.5f)
            continue;
        const float s = o.Ux * isle.Uz - isle.Ux * o.Uz >= 0.0f ? 1.0f : -1.0f;
        cone.Way = {isle.Ux * ShardsTurnCos - s * isle.Uz * ShardsTurnSin, isle.Uz * ShardsTurnCos + s * isle.Ux * ShardsTurnSin};
    }
    return cone;
}

/// The best outer gate for one on the main isle: a straight pair before a turned one, then the nearest.
std::optional<GateChoice> BestPartner(const IslesPlan& p, int isle, const FarGate& main, const std::vector<FarGate>& outers)
{
    std::optional<GateChoice> best;
    for (const FarGate& outer : outers)
    {
        const GateChoice choice{main, outer, GateD2(main, outer), outer.Fx == -main.Fx && outer.Fz == -main.Fz};
        const bool better = !best || (choice.Straight != best->Straight ? choice.Straight : choice.GateD2 < best->GateD2);
        if (better && WalksOn(p, outer, isle, -main.Fx, -main.Fz) && WalksOn(p, main, 0, -outer.Fx, -outer.Fz))
            best = choice;
    }
    return best;
}

std::vector<GateChoice> GateChoices(const IslesPlan& p, int isle)
{
    const FarIsle& o = p.Outer[isle - 1];
    const std::vector<FarGate> outers = OuterGates(p, isle);
    std::vector<GateChoice> choices;
    if (outers.empty())
        return choices;
    const SearchCone cone = ConeOf(p, o);
    constexpr float None = std::numeric_limits<float>::infinity();
    float straight = None, turned = None;
    for (int z = 0; z < p.Sz; ++z)
        for (int x = 0; x < p.Sx; ++x)
        {
            const float dx = static_cast<float>(x - p.Cx), dz = static_cast<float>(z - p.Cz), away = p.FromBeacon(x, z);
            if (p.Isle[p.Column(x, z)] != 0 || away < 8.0f || away < p.Rim[p.Column(x, z)] - 7.0f ||
                cone.Way.x * dx + cone.Way.y * dz < cone.Cos * away)
                continue;
            for (const Side& way : EastFirst)
            {
                const FarGate main{x, o.Top, z, way.X, way.Z};
                const float inward = -(static_cast<float>(way.X) * dx + static_cast<float>(way.Z) * dz);
                if (inward < 0.38f * away || !GateFits(p, 0, main, true))
                    continue;
                if (const std::optional<GateChoice> choice = BestPartner(p, isle, main, outers))
                {
                    float& least = choice->Straight ? straight : turned;
                    least = std::min(least, static_cast<float>(choice->GateD2));
                    choices.push_back(*choice);
                }
            }
        }

    const float mostStraight = std::sqrt(straight) + GateChoiceSlack, mostTurned = std::sqrt(turned) + GateChoiceSlack;
    std::erase_if(choices, [&](const GateChoice& c) {
        const float most = c.Straight ? mostStraight : mostTurned;
        return static_cast<float>(c.GateD2) > most * most;
    });
    const auto order = [](const GateChoice& c) {
        return std::tuple(!c.Straight, c.GateD2, c.Main.Z, c.Main.X, 2 * c.Main.Fx + c.Main.Fz);
    };
    std::sort(choices.begin(), choices.end(), [&](const GateChoice& a, const GateChoice& b) { return order(a) < order(b); });
    return choices;
}

bool ChoiceSpare(const std::vector<GateChoice>& chosen, const GateChoice& c)
{
    return std::all_of(chosen.begin(), chosen.end(), [&](const GateChoice& other) {
        const float limit = std::sqrt(static_cast<float>(std::max(c.GateD2, other.GateD2))) + FarGateSpare;
        const int nearest = std::min({GateD2(c.Main, other.Main), GateD2(c.Main, other.Outer), GateD2(c.Outer, other.Main),
                                      GateD2(c.Outer, other.Outer)});
        return static_cast<float>(nearest) >= limit * limit;
    });
}

/// One pair for each isle, so that no two pairs come close.
bool ChooseGates(const std::vector<std::vector<GateChoice>>& choices, std::vector<GateChoice>& chosen, int& budget)
{
    if (chosen.size() == choices.size())
        return true;
    for (const GateChoice& c : choices[chosen.size()])
    {
        if (--budget < 0)
            return false;
        if (!ChoiceSpare(chosen, c))
            continue;
        chosen.push_back(c);
        if (ChooseGates(choices, chosen, budget))
            return true;
        chosen.pop_back();
    }
    return false;
}

/// Keeps a gate's columns; on the main isle the ground rises or falls to the gate.
void HoldGate(IslesPlan& p, const FarGate& gate)
{
    AllColumns(gate, [&](int x, int z) {
        p.Hold(x, z, HeldGate, p.IsleAt(x, z) == 0 ? gate.Y : 0);
        return true;
    });
}

void HoldTowerIsle(IslesPlan& p, const FarIsle& o, const FarGate& gate)
{
    const int east = o.Ux > 0.0f ? 1 : -1, north = o.Uz > 0.0f ? 1 : -1;
    TowerSite site{o.X + east, o.Z + north, o.Top, -east, 0};
    if (gate.Fx != 0)
    {
        site.Fx = 0;
        site.Fz = -north;
    }
    HoldTower(p, site);
}

}

void PlanGates(IslesPlan& p)
{
    // The tower isle has the fewest places to choose from, so it chooses first.
    const int isles = static_cast<int>(p.Outer.size());
    int first = 0;
    for (int i = 0; i < isles; ++i)
        if (p.Outer[i].Tower)
            first = i;

    std::vector<std::vector<GateChoice>> choices;
    for (int i = 0; i < isles; ++i)
    {
        choices.push_back(GateChoices(p, (first + i) % isles + 1));
        if (choices.back().empty())
            p.Complete = false;
        if (!p.Complete)
            return;
    }
    std::vector<GateChoice> chosen;
    int budget = GateSearchBudget;
    p.Complete = ChooseGates(choices, chosen, budget);
    for (int i = 0; i < isles && p.Complete; ++i)
    {
        const FarIsle& o = p.Outer[(first + i) % isles];
        p.Gates.push_back(chosen[i].Main);
        p.Gates.push_back(chosen[i].Outer);
        HoldGate(p, chosen[i].Main);
        HoldGate(p, chosen[i].Outer);
        if (o.Tower)
            HoldTowerIsle(p, o, chosen[i].Outer);
    }
}

}
