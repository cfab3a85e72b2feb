#pragma once

#include <map>
#include <vector>

#include "engine/world/Object.h"
#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

/// The trees that survivors can fell: one mesh for all that stand in a square of ground, which is made anew when one of them falls
/// or grows back.
class TreesToChop final : public ForestView
{
public:
    TreesToChop(uint64_t seed, Object& root);

    /// One that `falls` before somebody's eyes takes a moment.
    void SetFelled(int node, bool felled, bool falls);
    void Show(const Moment& now) override;

private:
    struct Tree
    {
        const NodeSpec Spec;
        const bool Snowy;
        bool Felled = false;
    };
    struct Grove
    {
        std::vector<Tree*> Trees;
        Ref<Object> Shown;
        bool Dirty = true;
    };
    struct Falling
    {
        Ref<Object> Trunk;
        float Heading;
        float Age = 0;
    };

    void Draw(Grove& grove);
    void Fall(const Tree& tree);

    Object& _root;
    std::map<int, Tree> _trees;    ///< By node.
    std::map<std::pair<int, int>, Grove> _groves;
    std::vector<Falling> _falling;
};

}
