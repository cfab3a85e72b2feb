#pragma once

#include "games/quillnap/bot/jobs/JobFamily.h"

namespace Zuvo::Games::Quillnap
{

/// How a bot gets over long ways faster: on its mount, and, when a test wants it, by the boost that everybody has.
class Riding final : public JobFamily
{
public:
    explicit Riding(EggBotBrain& brain) : JobFamily(brain) {}

    /// Before each frame's job: whether something has ended a boost.
    void WatchBoost();
    /// After it: gets on or off.
    void RideCheck();
    void BoostCheck();

    void OnMount(ActionResult result);
    void OnBoost(ActionResult result);

private:
    bool ShouldGetOff() const;
    bool ShouldGetOn() const;
    const PetNet* BestMount() const;

    bool _askedUp = false;
    double _nextMount = 0.0, _nextBoost = 0.0;
    double _lastBoostUntil = 0.0;
};

}
