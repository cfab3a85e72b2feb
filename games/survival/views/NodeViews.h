#pragma once

#include <map>

#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/ForestView.h"
#include "games/survival/views/NodeView.h"
#include "games/survival/views/TreesToChop.h"

namespace Zuvo::Games::Survival
{

/// All trees, piles and chests that survivors use.
class NodeViews final : public ForestView
{
public:
    NodeViews(const SurvivalRunner& runner, Object& root);

    void Show(const Moment& now) override;
    /// None for an unknown id.
    const NodeView* Get(int id) const;

private:
    void ShowSparkles(const Moment& now);

    const SurvivalRunner& _runner;
    TreesToChop _trees;
    std::map<int, NodeView> _nodes;
    std::vector<Mat4> _sparkles;
};

}
