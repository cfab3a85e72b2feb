// What players, HUD and bots ask of a room: how long, how many, where.

#include "engine/web/Json.h"
#include "games/quillnap/logic/economy/Banners.h"
#include "games/quillnap/logic/economy/Shops.h"
#include "games/quillnap/logic/events/BloodMoon.h"
#include "games/quillnap/logic/events/ChompyRules.h"
#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/logic/events/GreatBloom.h"
#include "games/quillnap/logic/events/Sling.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/session/server/EggRoom.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

template <typename List>
bool Has(const List& list, int i)
{
    // Refuses negative indices too, so callers can pass on a "none" of -1 unchecked.
    return i >= 0 && i < list.Count();
}

template <typename List, typename Test>
int CountOf(const List& list, Test test)
{
    // The test may be a pointer to a member, as `DronesLeft` passes it, because the ranges
    // algorithm calls it through `std::invoke`.
    return static_cast<int>(std::ranges::count_if(list.begin(), list.end(), test));
}

}

double EggRunner::ServerUtc() const
{
    if (_room)
        return _room->UtcNow();
    // An offset of exactly 0 is taken as not told yet, and this device's own clock stands in for
    // it.
    return UtcOffset != 0.0 ? ServerNow() + UtcOffset : std::chrono::duration<double>(UtcNow().time_since_epoch()).count();
}

// Timetables take 0 for a room that hasn't begun: the first of each event is still to come.

double EggRunner::SecondsToNextBloom() const { return GreatBloom::UntilNext(Elapsed()); }
double EggRunner::SecondsToNextRift() const { return RiftSchedule::UntilNext(Elapsed()); }
double EggRunner::SecondsToNextRaid() const { return RaidSchedule::UntilNext(Elapsed()); }
double EggRunner::SecondsToNextButterflies() const { return ButterflyBloom::UntilNext(Elapsed()); }

int EggRunner::BannerNow() const { return RiftBanners::InForce(ServerUtc()); }
double EggRunner::BannerSecondsLeft() const { return RiftBanners::SecondsLeft(ServerUtc()); }
int EggRunner::LabBannerNow() const { return LabBanners::InForce(ServerUtc()); }
double EggRunner::LabBannerSecondsLeft() const { return LabBanners::SecondsLeft(ServerUtc()); }

double EggRunner::Experiment001RestockIn() const
{
    return Experiment001InStock ? 0.0 : ExperimentShop::UntilRestock(ServerUtc());
}

double EggRunner::BloodMoonSecondsLeft() const
{
    // `SetsAt` counts from the room's start, so `RoomStart` turns it into a moment on the server's
    // clock. With a start at 100 and a setting at 500, server time 540 leaves 60 seconds.
    return BloodMoonUp && HasBegun() ? SecondsTo(RoomStart + BloodMoon::SetsAt(EggClock::Cycle(Elapsed()))) : 0.0;
}

double EggRunner::SecondsToBloodMoon() const
{
    // 0 means either that the moon is up or that no day is known for it; ask `BloodMoonOn` to tell
    // them apart.
    return !BloodMoonUp && NextBloodMoon >= 0 && HasBegun() ? SecondsTo(RoomStart + BloodMoon::RisesAt(NextBloodMoon)) : 0.0;
}

int EggRunner::TrainBoardingStation() const
{
    const TrainStage stage = TrainStageNow();
    return stage == TrainStage::Boarding ? TrainRules::DimensionStation : stage == TrainStage::AtHollow ? TrainRules::HollowStation : -1;
}

EggRunner::Missed EggRunner::TrainMisses() const
{
    if (!HasBegun())
        return {};
    // The overlap comes in seconds since the room's start, so the elapsed time is taken off: at
    // 300, a `BackAt` of 420 gives 120. What is already past becomes 0, and an infinite moment
    // stays infinite.
    const ExpressWarning::Overlap overlap = ExpressWarning::Misses(Elapsed(), TrainShift());
    return {overlap.Missed, std::max(0.0, overlap.BackAt - Elapsed()), std::max(0.0, overlap.FirstAt - Elapsed())};
}

int EggRunner::DronesLeft() const { return CountOf(Drones, &DroneNet::Flying); }

EggAgent* EggRunner::FrogLooksAt() const { return EggAgent::ById(FrogTarget); }

Logic::HillForm EggRunner::Hill() const
{
    // Inside the class the plain name is the replicated value, while before `::` it is the enum. A
    // number beyond `Merged` is shown as `Light` instead of being cast to a form that doesn't
    // exist.
    return HillForm <= static_cast<int>(HillForm::Merged) ? static_cast<Logic::HillForm>(HillForm.Value()) : Logic::HillForm::Light;
}

// The agent must be spawned before its object id is compared with those in the race.
bool EggRunner::Racing(const EggAgent* a) const { return a && a->IsSpawned() && Race->InIt(a->ObjectId()); }

Vec3 EggRunner::ButterflyAt(int i, double serverTime) const
{
    // Butterflies take the seconds since their bloom began, whereas monsters and drones take the
    // server's time itself.
    return Has(Butterflies, i) ? Butterflies[i].PositionAt(serverTime - ButterfliesFrom) : Zero;
}

Vec3 EggRunner::MonsterAt(int i, double serverTime) const
{
    return Has(Monsters, i) ? Monsters[i].PositionAt(serverTime) : Zero;
}

Vec3 EggRunner::PortalOf(EggSpace space) { return PortalRules::PortalOf(space); }

std::optional<Vec3> EggRunner::SlingTargetPoint(int target, double serverTime) const
{
    // A part of the boss is settled here, so with the rift closed it yields none and is not tried
    // as another kind of target.
    if (SlingTargets::IsPart(target))
        return Rift->Open() ? std::optional(Rift->PartPoint(target, serverTime)) : std::nullopt;
    if (const int drone = SlingTargets::DroneOf(target); Has(Drones, drone))
        return Drones[drone].PositionAt(serverTime);
    if (const int head = SlingTargets::HeadOf(target); Has(Monsters, head))
        return Monsters[head].AimAt(serverTime);
    if (const int crate = SlingTargets::CrateOf(target); crate >= 0)
        return ChompyRules::AimPoint(ValleyLayout::Current().CrateSpots[crate]);
    return std::nullopt;
}

int EggRunner::PenIndex(int plot, int i)
{
    // `i` may be 16, the one place beyond the ordinary sixteen; 17 is refused.
    if (plot < 0 || plot >= ValleyLayout::PlotCount || i < 0 || i >= PenSlotsPerPlot)
        return -1;
    // The ordinary places come first for all plots, and the extra ones follow in a block of their
    // own. Plot 2 with `i` 5 gives 2 × 16 + 5 = 37; were there 6 plots, its extra place would be 6
    // × 16 + 2 = 98.
    return i < PenSlots ? plot * PenSlots + i : ValleyLayout::PlotCount * PenSlots + plot;
}

}
