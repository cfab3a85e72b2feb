#pragma once

#include <map>
#include <vector>

#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/FigureModels.h"
#include "games/survival/views/Follower.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

/// The keepers of the mist, and the orbs that they throw.
class CultViews final : public ForestView
{
public:
    CultViews(const SurvivalRunner& runner, Object& root) : _runner(runner), _root(root) {}

    void Show(const Moment& now) override;
    /// None while it isn't shown.
    std::optional<Vec3> KeeperAt(int id) const;

private:
    struct CultView
    {
        FigureModels::Figure Figure;
        Follower Way;
        CultNetState Last;
        float Fall = 0;
        float Jolt = 0;    ///< 1 when struck, then falling to 0.
    };
    /// It never changes on its way: everybody flies it alike.
    struct OrbView
    {
        Ref<Object> Shown;
        Vec3 From, To;
        float Flight;       ///< Seconds.
        float Flown = 0;
        bool IsThere = false;
    };
    struct Burst
    {
        Ref<Object> Shown;
        float Left;
    };

    void Show(const CultNetState& state, const Moment& now);
    static void Sound(CultView& keeper, const CultNetState& before);
    void FlyOrbs(float dt);
    void Land(const OrbView& orb);

    const SurvivalRunner& _runner;
    Object& _root;
    std::map<int, CultView> _keepers;    ///< By id.
    std::map<int, OrbView> _orbs;        ///< By id.
    std::vector<Burst> _bursts;
};

}
