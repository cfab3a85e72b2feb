#pragma once

#include "games/gloamforge/hud/CraftPrompts.h"

namespace Zuvo::Games::Gloamforge
{

/// Leads a newcomer, from where they stand in this moment: to a pickaxe, to a crystal, home with it, and out of any hole. It says one
/// line, and may frame the next block to dig or the place to walk to.
class NextGoal
{
public:
    /// `last`: the `Mark` of the moment before.
    NextGoal(const Noticed& noticed, const std::optional<Logic::Cell>& last)
        : _last(last), _noticed(noticed), _m(noticed.Moment), _say(_m.Say), _ways(noticed.Way), _crystal(_ways.Crystal) {}

    std::optional<Logic::Cell> Mark;
    std::optional<Vec3> TurnHome;    ///< Where the line's arrow points on a way to the beacon that isn't straight.

    /// `hasTip`: another line says already what to do next. Whoever needs something from up there is led out all the same.
    std::string Line(bool hasTip);
    /// A trunk within reach is framed, or the leaves before it.
    std::string StepText(Logic::CraftHint step);
    /// That line with the way to the crystal. Where it turns aside, the line says so instead, and the next place is framed.
    std::string LeadToCrystal(const std::string& line);

    /// They are at the crystal, have lit it, or must dig on their way.
    bool IsPastWalking() const;

private:
    enum class Goal : uint8_t { Beacon, Crystal, Open };    ///< Open: out of a cave or a hole.
    /// How the crystal lies, seen from the player.
    struct Lie
    {
        float Aside, Rise;                   ///< metres
        bool IsNear, IsSeen, IsHidden;
        bool IsBelow, IsAhead, IsBuried;     ///< Ahead: below, but some steps away.
        bool IsFar;
    };

    std::string Follow(Goal goal, const Lead& lead);
    std::string KeyFor(Goal goal, const Lead& lead) const;
    bool IsOverhead(Logic::CraftHint step) const;

    // To the crystal
    std::string ToCrystal();
    Lie LieOfCrystal() const;
    std::string_view KeyFor(const Lie& lie) const;
    std::optional<Logic::Cell> GroundToDig() const;
    std::optional<Logic::Cell> BlockToDig() const;
    std::string UntilNight(const Lie& lie);

    // Home
    std::string HomeWithCrystal();
    std::string_view Another() const;
    std::string ToBeacon();

    const std::optional<Logic::Cell> _last;
    const Noticed& _noticed;
    const CraftMoment& _m;
    const CraftWords& _say;
    const Ways& _ways;
    const std::optional<CrystalSpot>& _crystal;
};

}
