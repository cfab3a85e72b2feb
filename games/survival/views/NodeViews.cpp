#include "games/survival/views/NodeViews.h"

#include "engine/graphics/Renderer.h"
#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "platform/scenery/PrimitiveMeshes.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

NodeViews::NodeViews(const SurvivalRunner& runner, Object& root) : _runner(runner), _trees(runner.Forest()->Seed(), root)
{
    for (const NodeSpec& node : SurvivalLayout::Nodes(runner.Forest()->Seed()))
        _nodes.try_emplace(node.Id, node, root, _trees);
}

void NodeViews::Show(const Moment& now)
{
    for (const NodeNetState& state : _runner.Nodes)
        if (const auto node = _nodes.find(state.NodeId); node != _nodes.end())
            node->second.Set(state);
    _trees.Show(now);
    ShowSparkles(now);
}

/// A small diamond turns above whatever holds something.
void NodeViews::ShowSparkles(const Moment& now)
{
    constexpr float Seen = 60;    // metres
    _sparkles.clear();
    for (const auto& [id, node] : _nodes)
        if (const float size = node.Sparkle(); size > 0 && glm::distance(now.Eye, node.Position()) < Seen)
            _sparkles.push_back(Compose(node.Position() + Up * (1.4f + 0.05f * std::sin(2 * now.Time + static_cast<float>(id))),
                                        AngleAxis(70 * now.Time, Up) * Euler(45, 0, 35), Vec3(size * 0.75f)));
    DrawInstances({.Mesh = PrimitiveMeshes::Get(PrimitiveType::Cube), .Material = ZuvoMaterials::Glow(Color::Hex(0xFFE9A8)),
                   .WorldBounds = Bounds::FromCenter(now.Eye, Vec3(2 * Seen))}, _sparkles);
}

const NodeView* NodeViews::Get(int id) const
{
    const auto node = _nodes.find(id);
    return node == _nodes.end() ? nullptr : &node->second;
}

}
