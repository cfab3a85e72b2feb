#pragma once

#include "games/survival/logic/forest/ShrinePlan.h"
#include "games/survival/views/AnimalViews.h"
#include "games/survival/views/Beacons.h"
#include "games/survival/views/CultViews.h"
#include "games/survival/views/ScoutViews.h"

namespace Zuvo::Games::Survival
{

/// Everything that lives in the forest besides survivors and zombies. It also knows where each is seen, which is where players aim.
class ForestLifeView final : public ForestView
{
public:
    ForestLifeView(const SurvivalRunner& runner, Object& root);

    void Show(const Moment& now) override;

    // Where it is seen; none while it isn't
    std::optional<Vec3> AnimalAt(int id) const { return _animals.AnimalAt(id); }
    std::optional<Vec3> KeeperAt(int id) const { return _cult.KeeperAt(id); }

    /// The nearest animal that hunts, or keeper who attacks or comes for the camp.
    std::optional<Vec3> NearestHunter(const Vec3& from) const;

private:
    void ShowPeddler(bool isHere);
    bool IsShrineCalling() const;

    const SurvivalRunner& _runner;
    Object& _root;
    Beacons _beacons;
    AnimalViews _animals;
    ScoutViews _scouts;
    CultViews _cult;
    Ref<Object> _peddler;
    const ShrineSpec _shrine;
    const int _shrineChest;       ///< Its node.
    const size_t _shrineBeacon, _homeBeacon;
};

}
