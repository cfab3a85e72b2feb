#pragma once

#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// What drifts in the air of the realms that have no weather: ash, spores, embers, pollen.
class RealmAir final : public IslandDetail
{
public:
    explicit RealmAir(IslandView& view);

    void Update() override;

private:
    ParticleSystem* _air = nullptr;    ///< None in a land of clear air.
};

}
