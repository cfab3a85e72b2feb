#pragma once

#include "games/gloamforge/hud/CraftPrompts.h"
#include "platform/ui/HudColumn.h"

namespace Zuvo::Games::Gloamforge
{

/// The lines at the top: which stage and how late it is, how full the beacon is and the way there, what the player has in hand and how
/// they are.
class StatusLines
{
public:
    StatusLines(Element& box, const CraftWords& say);

    /// Five times a second. `turnHome`: where the guide's arrow points, if it leads to the beacon.
    void Refresh(const Noticed& noticed, const std::optional<Vec3>& turnHome);

    /// One of eight arrows, clockwise from straight ahead.
    static std::string_view ArrowTo(const CraftMoment& m, const Vec3& point);
    /// That line, and an arrow and the metres there: "Go back to the crafting table (↗ 12 m)". Or that it lies below one's feet, or above.
    static std::string WithWay(const CraftMoment& m, const std::string& line, const Vec3& point);
    /// The arrow to where one turns next, and the metres to where one goes.
    static std::string WithWay(const CraftMoment& m, const std::string& line, const Vec3& next, const Vec3& goal);
    /// That line, and the way to the crystal to go for, round what lies between.
    static std::string WithWayToCrystal(const Noticed& noticed, const std::string& line);
    static Logic::Item Best(const PackNet& pack, std::span<const Logic::Item> bestFirst);

private:
    void ShowLines() const;
    static std::string ClockLine(const CraftMoment& m);
    static std::string AwakeCrystals(const Noticed& noticed);
    std::string Objective(const Noticed& noticed, const std::optional<Vec3>& turnHome);
    std::string WayToBeacon(const CraftMoment& m, const std::optional<Vec3>& turnHome);
    static std::string Gear(const CraftMoment& m);
    void ShowVitals(const CraftMoment& m) const;

    Ref<Label> _stage, _clock, _objective, _gear, _foodName;
    Ref<Element> _vitals, _health, _food;
    bool _saysWay = false;
};

}
