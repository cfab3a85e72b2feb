#pragma once

#include <vector>

#include "games/survival/logic/creatures/Nightwalker.h"
#include "games/survival/logic/sky/Lightning.h"

namespace Zuvo::Games::Survival
{

using namespace Logic;

class SurvivalRunner;

/// What comes over survivors out there, whatever they do: the nightwalker, and lightning. On the server.
class Dangers
{
public:
    Dangers(SurvivalRunner& session, uint64_t seed);

    void Tick(float dt);
    const Nightwalker& Walker() const { return _walker; }
    int Strikes() const { return _lightning.Strikes; }
    int LightningHits() const { return _hits; }

private:
    void StepWalker(float dt);
    void StepLightning(float dt);
    std::optional<Vec3> PickTarget();

    SurvivalRunner& _session;
    Nightwalker _walker;
    Lightning _lightning;
    std::vector<WalkerSight> _sights;
    int _quarry = 0;    ///< At the last step.
    int _hits = 0;
};

}
