#pragma once

#include <vector>

#include "games/survival/forest/SurvivalWorldBuilder.h"

namespace Zuvo
{
class ParticleSystem;
}

namespace Zuvo::Games::Survival
{

/// Shows everything of the forest that never changes, as one mesh for each 48 metres of ground. What the game changes is shown
/// by whoever follows the session.
class ForestScenery final : public Component
{
public:
    explicit ForestScenery(const SurvivalWorldBuilder& forest) : _forest(forest) {}

    /// The house or den in which somebody stands has no roof for them; the others get theirs back.
    void OpenRoofOver(const Vec3& place);
    /// The shine around lamps and windows, from 0 by day to 1 at night.
    void SetLamplight(float strength);

    void Created() override;

private:
    struct Covered
    {
        BuildingSpec House;
        Ref<Object> Roof;
    };

    void AddRoof(const BuildingSpec& house, const Color& tint, float pitch);

    const SurvivalWorldBuilder& _forest;
    std::vector<Covered> _covered;
    Ref<ParticleSystem> _shine;
};

}
