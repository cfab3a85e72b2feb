#pragma once

#include <vector>

#include "games/survival/logic/creatures/Nightwalker.h"
#include "games/survival/logic/sky/Lightning.h"

namespace Zuvo::Games::Survival
{

using namespace Logic;

class SurvivalRoom;

/// What comes over survivors out there, whatever they do: the nightwalker, and lightning.
class Dangers
{
public:
    explicit Dangers(SurvivalRoom& room);

    void Tick(float dt);
    const Nightwalker& Walker() const { return _walker; }
    int Strikes() const { return _lightning.Strikes; }
    int LightningHits() const { return _hits; }

private:
    void StepWalker(float dt);
    void StepLightning(float dt);
    std::optional<Vec3> PickTarget();

    SurvivalRoom& _room;
    Nightwalker _walker;
    Lightning _lightning;
    std::vector<WalkerSight> _sights;
    int _quarry = 0;    ///< At the last step.
    int _hits = 0;
};

}
