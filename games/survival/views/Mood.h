#pragma once

#include "base/Event.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

class ForestLifeView;

/// What is heard of the whole: music that follows dark, fog and threats, and a sound for each thing that players are told of.
class Mood final : public ForestView
{
public:
    Mood(SurvivalRunner& runner, const ForestLifeView& life);

    void Show(const Moment& now) override;

private:
    void ScanThreats(const Vec3& me);
    void UpdateTension(const Moment& now);

    const SurvivalRunner& _runner;
    const ForestLifeView& _life;
    Subscription _told;
    float _nextScan = 0;
    int _nearZombies = 0;
    float _nearest = 1e9f;    ///< Metres to the nearest threat.
};

}
