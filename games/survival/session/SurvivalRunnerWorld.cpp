/*
 * Builds the walkable forest on a client from the server's seed, and keeps its solid parts in step
 * with the replicated lists. Spawned finds the world builder and, on a client, settles the rules
 * before building, because BuildForest reads them to decide on the scouts' dens. FollowServer
 * subscribes to later changes: a new seed builds the forest again, and a changed list entry goes
 * to the Show overload for its type. ShowSolids runs after each build and applies what the lists
 * already hold.
 */
#include "engine/world/World.h"
#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "games/survival/logic/camp/CampSave.h"
#include "games/survival/logic/camp/SurvivalCamp.h"
#include "games/survival/logic/mission/SurvivalTutorial.h"
#include "games/survival/session/SurvivalRunner.h"

// The forest as it is walked on. Server and clients build it from the same seed, and change it by the same lists: what players
// bump into is where the server has it.
namespace Zuvo::Games::Survival
{

namespace
{

constexpr double LightningWarning = 3;    // seconds

}

SurvivalConfig SurvivalRunner::RulesFor(bool tutorial, const CampSave* camp, bool fast)
{
    // The tutorial wins over a camp, and a camp over the plain mission. In the tutorial `fast` has
    // no effect.
    if (tutorial)
        return SurvivalTutorial::Config();
    if (camp)
        return SurvivalCamp::Config(camp, fast);
    SurvivalConfig config;
    if (fast)
    {
        // Day, dusk, night and dawn add up to 40 + 4 + 25 + 4 = 73 seconds.
        config.BriefingSeconds = 5;
        config.DaySeconds = 40;
        config.DuskSeconds = 4;
        config.NightSeconds = 25;
        config.DawnSeconds = 4;
        config.TransmitFromCycle = 2;
    }
    return config;
}

bool SurvivalRunner::IsIndoors(const Vec3& place)
{
    return std::ranges::any_of(SurvivalLayout::Buildings(), [&](const BuildingSpec& building) { return building.Contains(place, 0); });
}

NavigationMesh& SurvivalRunner::WalkableGround() const
{
    // Needs a builder in the world: unlike the Show methods, this does not check for one.
    return *_forest->EnsureNavMesh();
}

bool SurvivalRunner::ClientWorldReady() const
{
    // A world without a builder counts as ready, as there is nothing to wait for.
    return !_forest || _forest->IsBuilt();
}

void SurvivalRunner::FollowServer()
{
    // On the server a new seed does nothing here.
    Seed.Changed.Always([this](uint64_t, uint64_t) { IsServer() ? void() : BuildForest(); });
    FireLevel.Changed.Always([this](uint8_t, uint8_t level) { SurvivalCamp::ApplyLevel(_config, level); });
    Nodes.Changed.Always([this](const ListChange<NodeNetState>& change) { Show(change.Value); });
    Barricades.Changed.Always([this](const ListChange<BarricadeNetState>& change) { Show(change.Value); });
    ScoutStates.Changed.Always([this](const ListChange<ScoutNetState>& change) { Show(change.Value); });
    LightningRpc.Heard.Always([this](const Vec3& at, bool strikes)
    {
        _lightningAt = at;
        // The strike ends the warning at once by setting -1. A warning heard at time 100 lasts
        // until 103.
        _lightningUntil = strikes ? -1 : InWorld().Time() + LightningWarning;
    });
}

/// A player who comes back after a drop still has the forest, but not how it has changed.
void SurvivalRunner::Spawned()
{
    _forest = InWorld().FindFirst<SurvivalWorldBuilder>();
    if (IsServer())
        return;
    const CampSave camp{.Night = CampStart - 1, .Level = FireLevel};
    _config = RulesFor(IsTutorial(), IsCamp() ? &camp : nullptr, FastMission);
    SurvivalCamp::ApplyLevel(_config, FireLevel);
    BuildForest();
}

void SurvivalRunner::BuildForest()
{
    // A seed of 0 means there is none yet. Spawned may come that early; the seed's change handler
    // then calls this again.
    if (!_forest || Seed == 0)
        return;
    const auto dens = ScoutPlan::For(Seed);
    _forest->Build(Seed, Config().Scouts ? std::span<const ScoutDen>(dens) : std::span<const ScoutDen>());
    ShowSolids();
}

void SurvivalRunner::ShowSolids()
{
    for (const NodeNetState& node : Nodes)
        Show(node);
    for (const BarricadeNetState& barricade : Barricades)
        Show(barricade);
    for (const ScoutNetState& scout : ScoutStates)
        Show(scout);
}

void SurvivalRunner::Show(const NodeNetState& node)
{
    // Works both ways: a tree that has something remaining again is set back to standing.
    if (_forest && node.Kind == NodeKind::Tree)
        _forest->SetFelled(node.NodeId, node.Remaining == 0);
}

void SurvivalRunner::Show(const BarricadeNetState& barricade)
{
    // The view takes health as a share of the full value: 50 of 200 gives 0.25.
    if (BarricadeView* view = _forest ? _forest->Barricade(barricade.SocketId) : nullptr)
        view->Set(barricade.Built, static_cast<float>(barricade.Health) / Config().BarricadeHealth);
}

void SurvivalRunner::Show(const ScoutNetState& scout)
{
    if (_forest)
        _forest->SetDenOpen(scout.Index, scout.Unlocked || scout.AtCamp());
}

}
