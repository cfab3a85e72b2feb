#pragma once

#include "games/survival/hud/InfoLines.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Survival
{

/// What to do next and where to go: the mission's goal, what the night brings, the way home, and the way to whoever is lost.
class Goals
{
public:
    static constexpr const char *TonightPin = "survival.tonight", *ScoutsPin = "survival.scouts";
    static constexpr double LongSeconds = 15;    ///< A new goal is told at length, on phones too.

    explicit Goals(const Platform::App& app) : _app(app) {}

    InfoLines::Texts Refresh(const HudMoment& m, Platform::HudColumn& column);

private:
    std::string MissionGoal(const HudMoment& m);
    std::string CampGoal(const HudMoment& m, Platform::HudColumn& column) const;
    std::string CampChip(const HudMoment& m) const;
    void ShowTonight(const HudMoment& m, Platform::HudColumn& column) const;
    static std::string Way(const HudMoment& m, const Vec3& to);
    static std::string WayToPart(const HudMoment& m);
    static std::string WayHome(const HudMoment& m);
    static std::string WayToClue(const HudMoment& m);

    const Platform::App& _app;
    std::string _goal;         ///< Its key.
    double _longUntil = 0;
};

}
