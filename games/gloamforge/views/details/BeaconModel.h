#pragma once

#include "engine/graphics/Light.h"
#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// The crystal over the beacon. It grows with every crystal that is brought home, and at last throws a beam into the sky.
class BeaconModel final : public IslandDetail
{
public:
    explicit BeaconModel(IslandView& view);

    void Update() override;

private:
    const Vec3 _place;
    Object& _crystal;
    Light* _light;
    Object* _beam;
    ParticleSystem* _halo;
    std::optional<float> _shown;    ///< 0..1 of what it needs, 1.4 once it shines.
};

}
