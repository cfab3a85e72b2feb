#include "games/survival/views/TreesToChop.h"

#include "games/survival/forest/ForestSolids.h"
#include "games/survival/forest/looks/TreeModels.h"
#include "games/survival/logic/forest/SnowPlan.h"
#include "platform/scenery/Scenery.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr float FallSeconds = 1.1f, LieSeconds = 1.6f;

float HeadingOf(const NodeSpec& tree)
{
    return 37.0f * static_cast<float>(tree.Id);
}

std::pair<int, int> CellOf(const Vec3& place)
{
    return {RoundToInt(place.x / Scenery::Cell), RoundToInt(place.z / Scenery::Cell)};
}

}

TreesToChop::TreesToChop(uint64_t seed, Object& root) : _root(root)
{
    for (const NodeSpec& node : SurvivalLayout::Nodes(seed))
        if (node.Kind == NodeKind::Tree)
        {
            Tree& tree = _trees.try_emplace(node.Id, Tree{node, SnowPlan::Contains(node.Position)}).first->second;
            _groves[CellOf(node.Position)].Trees.push_back(&tree);
        }
}

void TreesToChop::SetFelled(int node, bool felled, bool falls)
{
    const auto found = _trees.find(node);
    if (found == _trees.end() || std::exchange(found->second.Felled, felled) == felled)
        return;
    _groves[CellOf(found->second.Spec.Position)].Dirty = true;
    if (felled && falls)
        Fall(found->second);
}

void TreesToChop::Show(const Moment& now)
{
    for (auto& [cell, grove] : _groves)
        if (std::exchange(grove.Dirty, false))
            Draw(grove);
    std::erase_if(_falling, [&](Falling& falling)
    {
        falling.Age += now.Delta;
        const float fallen = std::min(falling.Age / FallSeconds, 1.0f);
        falling.Trunk->SetLocalRotation(Euler(86 * fallen * fallen, falling.Heading, 0));
        if (falling.Age < FallSeconds + LieSeconds)
            return false;
        falling.Trunk->Destroy();
        return true;
    });
}

void TreesToChop::Draw(Grove& grove)
{
    if (grove.Shown)
        grove.Shown->Destroy();
    grove.Shown = _root.AddChild("TreesToChop");
    Scenery pieces;
    for (const Tree* tree : grove.Trees)
        TreeModels::Add(pieces, tree->Felled ? TreeModels::TreeLook::Stump : TreeModels::LookOf(false, tree->Snowy), tree->Spec.Position,
                        HeadingOf(tree->Spec), ForestSolids::NodeTreeScale, true);
    pieces.Finish(*grove.Shown);
}

/// Away from the camp.
void TreesToChop::Fall(const Tree& tree)
{
    Object& trunk = _root.AddChild("FallingTree");
    trunk.SetLocalPosition(tree.Spec.Position + Up * 0.5f);
    Scenery pieces;
    TreeModels::Add(pieces, TreeModels::LookOf(false, tree.Snowy), Zero, 0, ForestSolids::NodeTreeScale, true);
    pieces.Finish(trunk);
    _falling.push_back({trunk, ForestLayout::FacingCamp(tree.Spec.Position) + 180});
}

}
