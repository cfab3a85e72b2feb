#pragma once

#include <string_view>

#include "games/survival/logic/mission/SurvivalConfig.h"

namespace Zuvo::Games::Survival::Logic
{

class SurvivalMission;

/// Travels.
enum class TutorialStep : uint8_t { ChopWood, PickUpWood, FeedFire, OpenChest, StoreIt, Barricade, Night, Done };

/// Walks a new player through one day and one night. It only watches the mission; whoever is ahead of a step has done it.
class SurvivalTutorial
{
public:
    static constexpr std::string_view MapId = "survival.tutorial";
    static constexpr int StepCount = 7;

    explicit SurvivalTutorial(SurvivalMission& mission) : _m(mission) {}
    static SurvivalConfig Config();

    TutorialStep Step = TutorialStep::ChopWood;

    bool Complete() const { return Step == TutorialStep::Done; }
    /// After each step of the mission.
    void Tick();

private:
    bool Met(TutorialStep step) const;
    bool WoodInHand() const;
    bool AnyBarricade() const;
    bool Grown() const;

    SurvivalMission& _m;
};

}
