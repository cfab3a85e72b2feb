#pragma once

#include <limits>

#include "games/quillnap/hud/EggWords.h"
#include "games/quillnap/hud/Ways.h"
#include "games/quillnap/session/EggRunner.h"

namespace Zuvo::Games::Quillnap
{

/// What the HUD keeps from frame to frame.
struct HudMemory
{
    Quillnap::Ways Ways;
    bool BeenBeyond = false;      ///< The portal.
};

/// What the HUD speaks about: the player and the room, as they are in this frame.
struct HudMoment : EggWords
{
    /// `view`: the camera that arrows follow, if any.
    HudMoment(const EggWords& words, const EggRunner& room, const EggAgent& me, const Camera* view, const HudMemory& before);

    const EggRunner& Room;
    const EggAgent& Me;
    const FarmNet& Farm;
    const Camera* const View;
    const double Now;             ///< On the server's clock, like all moments that travel.
    const Vec3 Feet;
    const EggSpace Space;
    const int Plot;               ///< -1 without one.
    const PlotNet& Home;          ///< An empty one without a plot.
    const bool Loading;           ///< The saved farm hasn't come yet.
    const HudMemory Seen;

    bool InValley() const { return Space == EggSpace::Main; }
    /// How long something lasts and where it is: `far` takes the time, an arrow and metres, `here` the time alone.
    std::string TimeAndWay(std::string_view far, std::string_view here, int seconds, const Way& way) const
    {
        return way ? T(far, {Time(seconds), way.Arrow(), way.Metres}) : T(here, {Time(seconds)});
    }
    /// On the own plot, or beside its lock.
    bool AtHome() const;
    /// A newcomer who has left the farm for the first egg.
    bool OnFirstWay() const { return !Loading && Farm.Hatched == 0 && !Me.Carrying() && Plot >= 0 && !AtHome() && IncubatorsNow().Full == 0; }
    /// In this visit or an earlier one.
    bool DimensionKnown() const;
    std::string OwnerOf(int plot) const;

    /// The nearest guardian that is after the player.
    struct Hunter
    {
        int Guardian;
        float Metres;
    };
    std::optional<Hunter> HunterNow() const;

    struct Incubators
    {
        int Owned = 0, Full = 0, Ready = 0;
        double FirstReadyAt = std::numeric_limits<double>::infinity();    ///< On the server's clock.

        bool IsFull() const { return Full >= Owned; }
    };
    /// The incubators of the player's farm.
    Incubators IncubatorsNow() const;

    struct Boost
    {
        enum class Is : uint8_t { Ready, On, Resting };
        Is State = Is::Ready;
        int Seconds = 0;
    };
    Boost BoostNow() const;
};

}
