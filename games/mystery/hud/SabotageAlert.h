#pragma once

#include <optional>
#include <string>
#include <vector>

#include "games/mystery/MysteryWire.h"
#include "platform/core/App.h"

namespace Zuvo::Games::Mystery
{

class MysteryAgent;

/// A line pinned to the HUD column while something is sabotaged: what, which way to where it is mended, and how long is left.
class SabotageAlert
{
public:
    static constexpr std::string_view Pin = "mystery.alert";
    // Metres
    static constexpr float WayHere = 3.0f;          ///< Nearer, and the line needs no arrow.
    static constexpr float WayReplan = 2.0f;        ///< Who has walked so far gets a new way, as does who waits:
    static constexpr double WayReplanSeconds = 1.5;
    static constexpr float WayTurnReached = 1.2f;

    explicit SabotageAlert(App& app) : _app(app) {}

    /// Each frame; without the player's character it shows no way.
    void Refresh(const MysteryViewNet& v, const MysteryAgent* me);
    void Hide();

private:
    /// The next thing to walk to, and what is left of the way.
    struct Way
    {
        Vec3 Next;
        float Left;
    };
    /// What the line says.
    struct Shown
    {
        SabotageKind Kind;
        bool HasWay;
        int Sector;     ///< Eighths of a turn, clockwise from straight ahead; −1 for no arrow.
        int Metres;
        int Seconds;    ///< Of the heater.

        bool operator==(const Shown&) const = default;
    };

    std::optional<Way> WayTo(SabotageKind kind, const Vec3& at);
    int ArrowSector(const Vec3& direction) const;
    std::string Text(const Shown& line) const;

    App& _app;
    std::optional<Shown> _shown;

    // The way, as last planned
    SabotageKind _wayKind = SabotageKind::None;
    Vec3 _wayFrom = Zero;
    double _wayPlannedAt = 0.0;
    std::vector<Vec3> _way;    ///< What is left of it, the next point first.
};

}
