// How fast a thief runs, and what else moves them: blows, belts, gates, locked farms, the train.

#include "games/quillnap/logic/map/Plots.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr float GateTarget = 2.3f;     ///< Whoever is drawn out of a locked farm passes its gate this near to the middle: metres.

// A treadmill leads its runner back to its middle: nobody runs quite straight. Metres a second, and slower than anybody who leaves it.
constexpr float GuideAcross = 2.5f, GuideAlong = 0.6f;
constexpr float GuideRate = 3.0f;      ///< Share of the way to the middle, a second.

Vec3 BeltStep(const PlotSpec& plot, const Vec3& position, float dt)
{
    const auto [depth, across] = plot.ToLocal(position);
    const auto back = [](float off, float most) { return std::clamp(-GuideRate * off, -most, most); };
    return (plot.BeltDirection * Treadmill::BeltSpeed + plot.Inward * back(depth - PlotSpec::PadDepth, GuideAlong) +
            plot.Across * back(across - PlotSpec::PadX, GuideAcross)) * dt;
}

/// What brings a coordinate back between two borders, at most `most` at once.
float BackInto(float at, float min, float max, float most)
{
    return at > max ? std::max(max - at, -most) : at < min ? std::min(min - at, most) : 0.0f;
}

/// The phantom express' engine makes way for itself: it comes and goes, so it can't be a wall that somebody might be caught in. It is
/// pushed by the car or pulls it, always on the side of the dimension's station.
Vec3 OutOfEngine(const Vec3& position, float trainMetres, float most)
{
    constexpr float Behind = 4.8f, HalfLength = 2.2f, HalfWidth = 1.25f, Height = 3.0f;    // metres
    const float along = trainMetres - Behind, onRails = std::max(along, 0.0f);
    const Vec3 ahead = ExpressTrack::DirectionAt(onRails), side(ahead.z, 0.0f, -ahead.x);
    const Vec3 off = position - (ExpressTrack::PointAt(onRails) + ahead * (along - onRails));
    const float on = glm::dot(off, ahead), across = glm::dot(off, side);
    if (position.y > Height || std::abs(on) >= HalfLength || std::abs(across) >= HalfWidth)
        return Zero;
    const float toSide = HalfWidth - std::abs(across), toEnd = HalfLength - std::abs(on);
    return toSide <= toEnd ? side * std::copysign(std::min(toSide, most), across) : ahead * std::copysign(std::min(toEnd, most), on);
}

/// Whether an egg that is brought to that farm can be laid down there.
bool HasFreeIncubator(int plot)
{
    const EggRunner* room = EggRunner::Instance();
    if (!room || plot < 0 || plot >= room->Plots.Count())
        return false;
    const int first = plot * PlotSpec::IncubatorSpots;
    const int end = std::min(first + std::min<int>(room->Plots[plot].Incubators, PlotSpec::IncubatorSpots), room->Incubators.Count());
    return std::any_of(room->Incubators.begin() + std::min(first, end), room->Incubators.begin() + end,
                       [](const IncubatorNet& incubator) { return !incubator.HasEgg(); });
}

}

float EggAgent::GroundSpeedAt(const Vec3& feet, double stepTime, uint32_t seq) const
{
    if (HeldAt(stepTime) || stepTime < StunnedUntil)
        return 0.0f;
    // An egg ends a boost: boosted steps that are played once more came before it, and it doesn't slow them.
    const bool isBoosted = BoostedStep(seq, stepTime);
    // At home an egg is laid down within a tenth of a second, if there is room. Were it to slow its thief until then, each trip
    // would end with a jerk.
    const bool isLaidDown = PlotIndex() >= 0 && ValleyLayout::PlotAt(feet) == PlotIndex() && HasFreeIncubator(PlotIndex());
    const bool burdened = Carrying() && !isBoosted && !isLaidDown;
    const float runs = Economy::RunSpeed(SpeedStat, burdened, false, MountFactor(), stepTime < NitroUntil, isBoosted);
    return Treadmill::GroundSpeed(runs, RunningPadAt(feet) >= 0);
}

int EggAgent::RunningPadAt(const Vec3& feet) const
{
    if (feet.y > FeetOnGround)
        return -1;
    const int pad = Treadmill::PadAt({feet.x, 0.0f, feet.z});
    const EggRunner* room = EggRunner::Instance();
    return pad >= 0 && room && pad < room->Plots.Count() && room->Plots[pad].BeltRuns() ? pad : -1;
}

float EggAgent::JumpVelocityNow() const
{
    return MountRules::JumpVelocity(JumpSpeed, GravityValue, Riding());
}

Vec3 EggAgent::Displacement(const Vec3& position, double stepTime, float dt, float speed) const
{
    Vec3 moved = Zero;
    const KnockNet& knock = Knock;
    if (const double seconds = knock.Duration(); knock.At > 0.0 && knock.At <= stepTime && stepTime < knock.At + seconds)
        moved += Vec3(knock.X, 0.0f, knock.Z) * static_cast<float>(dt / seconds);

    const EggSpace space = Spaces::Of(position);
    const float step = speed * dt, most = (speed + PushExtra) * dt;
    if (space == EggSpace::Main)
    {
        if (const int pad = RunningPadAt(position); pad >= 0)
            moved += BeltStep(ValleyLayout::Plot(pad), position, dt);
        moved += LockPush(position, stepTime, step, (speed + LockOutExtra) * dt);
    }
    else if (const EggRunner* room = EggRunner::Instance(); room && room->HasBegun())
        moved += OutOfEngine(position, room->Train->TrackAt(stepTime), most);
    if (const float gate = MaxZIn(space); std::isfinite(gate) && position.z > gate - step)
        moved.z += std::max(gate - step - position.z, -most);
    const SpaceBounds bounds = Spaces::Bounds(space);
    moved.x += BackInto(position.x, bounds.MinX, bounds.MaxX, most);
    moved.z += BackInto(position.z, bounds.MinZ, bounds.MaxZ, most);
    return moved;
}

/// Out of a farm that is locked against the player, through its gate; and away from that gate.
Vec3 EggAgent::LockPush(const Vec3& position, double stepTime, float step, float outCap) const
{
    const EggRunner* room = EggRunner::Instance();
    if (!room || room->Plots.Count() < ValleyLayout::PlotCount)
        return Zero;
    const float outside = -Plots::LockMargin - step;
    for (int plot = 0; plot < ValleyLayout::PlotCount; ++plot)
    {
        const PlotSpec& spec = ValleyLayout::Plot(plot);
        if (plot == PlotIndex() || !room->Plots[plot].LockedAt(stepTime) || !Plots::PutsOut(spec, position, -outside))
            continue;
        const auto [depth, across] = spec.ToLocal(position);
        if (depth <= 0.0f)
            return spec.Inward * (outside - depth);
        Vec3 way = spec.Local(outside, std::clamp(across, -GateTarget, GateTarget)) - position;
        way.y = 0.0f;
        const float length = glm::length(way);
        return length > outCap ? way * (outCap / length) : way;
    }
    return Zero;
}

Vec3 EggAgent::RideDisplacement(const Vec3& position, double stepTime) const
{
    const EggRunner* room = EggRunner::Instance();
    if (!OnTrain() || !room || room->RoomStart < 0.0)
        return Zero;
    const Vec3 way = room->Train->SeatAt(TrainSeat, stepTime) - position;
    return {way.x, 0.0f, way.z};
}

}
