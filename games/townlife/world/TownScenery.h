#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/Light.h"
#include "engine/world/Object.h"
#include "platform/scenery/Scenery.h"

namespace Zuvo::Platform
{
class DaySky;
}

namespace Zuvo::Games::TownLife
{

/// Everything of the town that is only seen, by day and by night. It stands on the world's own object.
class TownScenery final : public Component
{
public:
    void ApplyDarkness(float dark);
    void ShowFestival(uint8_t hooks, bool lit);

    void Created() override;
    void Update() override;

private:
    void BuildGround();
    void BuildSquare();
    void BuildLamps();
    void BuildGardens();
    void BuildWisps();
    void BuildSky();
    void BuildGarlands();

    Platform::Scenery _scenery;
    Ref<Object> _cafeRoof;
    std::vector<Vec3> _candles;    ///< Where they stand.

    // What the hour changes
    Ref<Light> _sun;
    std::vector<Ref<Light>> _lamps;
    std::vector<std::shared_ptr<Material>> _shines;
    Ref<Platform::DaySky> _sky;
    std::vector<Ref<Object>> _wisps;
    float _time = 0.0f;

    // What the festival changes
    std::vector<Ref<Object>> _hookLanterns;
    Ref<Object> _garland;
};

}
