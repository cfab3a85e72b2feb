#include "games/quillnap/hud/HudMoment.h"

#include "games/quillnap/logic/economy/BoostRules.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr float LockReach = 9.0f;    ///< Metres from the lock at which a player counts as home.

const PlotNet& PlotOf(const EggRunner& room, int plot)
{
    static const PlotNet none;
    return plot >= 0 && plot < room.Plots.Count() ? room.Plots[plot] : none;
}

}

HudMoment::HudMoment(const EggWords& words, const EggRunner& room, const EggAgent& me, const Camera* view, const HudMemory& before)
    : EggWords(words), Room(room), Me(me), Farm(me.Farm.Value()), View(view), Now(room.ServerNow()), Feet(me.Owner().Position()),
      Space(Spaces::Of(Feet)), Plot(me.PlotIndex()), Home(PlotOf(room, Plot)), Loading(Home.Loaded == PlotNet::Loading),
      Seen{Ways::Find(*this, before.Ways), before.BeenBeyond || !InValley()}
{
}

bool HudMoment::AtHome() const
{
    return Plot >= 0 && (ValleyLayout::PlotAt(Feet) == Plot ||
                         Platform::Logic::Flat::DistanceXZ(Feet, ValleyLayout::Plot(Plot).LockPost) <= LockReach);
}

bool HudMoment::DimensionKnown() const { return Seen.BeenBeyond || Farm.Candy > 0 || Farm.HasTicket() || Farm.Echo != 0; }

std::string HudMoment::OwnerOf(int plot) const
{
    const std::string_view name = PlotOf(Room, plot).OwnerName.View();
    return name.empty() ? L.T("quillnap.someone") : std::string(name);
}

std::optional<HudMoment::Hunter> HudMoment::HunterNow() const
{
    std::optional<Hunter> nearest;
    for (int i = 0; i < Room.Guardians.Count(); ++i)
    {
        const GuardianNet& guardian = Room.Guardians[i];
        const bool isHunting = guardian.Phase() == GuardianState::Alert || guardian.Phase() == GuardianState::Chase;
        const float metres = Platform::Logic::Flat::DistanceXZ(Feet, guardian.Position());
        if (isHunting && guardian.Target == Me.ObjectId() && (!nearest || metres < nearest->Metres))
            nearest = {i, metres};
    }
    return nearest;
}

HudMoment::Incubators HudMoment::IncubatorsNow() const
{
    if (Loading)
        return {};
    Incubators now{std::min<int>(Farm.Incubators, PlotSpec::IncubatorSpots)};
    const int first = Plot * PlotSpec::IncubatorSpots;
    for (int i = first; i < std::min(first + now.Owned, Room.Incubators.Count()); ++i)
    {
        const IncubatorNet& egg = Room.Incubators[i];
        now.Full += egg.HasEgg();
        now.Ready += egg.ReadyBy(Now);
        if (egg.HasEgg() && egg.Taken == 0)
            now.FirstReadyAt = std::min(now.FirstReadyAt, egg.ReadyAt);
    }
    return now;
}

HudMoment::Boost HudMoment::BoostNow() const
{
    const double t = Me.MotorNow();
    if (!Me.Carrying() && Me.BoostingAt(t))
        return {Boost::Is::On, WholeSeconds(std::min(Me.BoostLeft(t), BoostRules::Seconds))};
    if (const double rest = Me.BoostRestLeft(t); rest > 0.0)
        return {Boost::Is::Resting, WholeSeconds(std::min(rest, BoostRules::RestSeconds))};
    return {};
}

}
