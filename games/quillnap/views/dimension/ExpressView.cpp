/*
 * Draws the train where the timetable puts it, together with its smoke. `Draw` turns the room's
 * clock into metres along the track, and car, engine, wheels and steam all follow from that one
 * number. Puffs are kept in a ring with their place and start time, so smoke hangs where it was
 * let out while the train moves on.
 */
#include "games/quillnap/art/DimensionModels.h"
#include "games/quillnap/views/EggViews.h"
#include "games/quillnap/views/dimension/ExpressRide.h"
#include "games/quillnap/views/valley/Places.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace DimensionModels;

constexpr float Range = 170;
constexpr float LocoHalf = LocoLength / 2;
constexpr Vec3 Lamp{-2.55f, 2.1f, 0}, Chimney{-1.65f, 3.4f, 0};    // of the engine
constexpr float PuffSeconds = 2.2f, PuffEvery = 0.18f, PuffEveryIdle = 0.7f;
constexpr uint32_t StationMint = 0x9CFFC8;

/// The phantom express on its rails: engine, car, wheels, lamp and smoke.
class ExpressView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        if (now.InValley())
            return;
        const double clock = Room.TrainElapsed();
        const TrainStage stage = Room.HasBegun() ? TrainSchedule::StageAt(clock) : TrainStage::Idle;
        const float metres = Room.HasBegun() ? TrainSchedule::TrackAt(clock) : 0;
        const Vec3 car = ExpressRide::PointAt(metres);
        // Exchanged before the tests of distance, so that `Steam` can compare two frames in a row
        // even if the train wasn't drawn.
        const float before = std::exchange(_metres, metres);
        if (now.Sees(car, Range, 10))
            Train(metres, now);
        // Asks for nearness alone, so puffs also form while the train itself isn't in view.
        if (now.Eye.Near(car, Range))
            Steam(before, metres, stage, now);
        Smoke(now);
    }

    void OnEvent(const EggEvent& e, const Moment&) override
    {
        if (e.Kind == EggEventKind::Boarded || e.Kind == EggEventKind::LeftTrain)
            if (const std::optional<Vec3> feet = Places::FeetOf(e.Who()))
                Stage.Bursts.Throw(*feet + Up * 0.8f, {StationMint, 10, 1.8f, 0.8f, 0.1f, 0.5f}, Range);
    }

private:
    struct Puff
    {
        Vec3 At{0.0f};
        // An unused puff is already at the end of its life at time 0, so `Smoke` passes over it.
        float Start = -PuffSeconds;
    };

    static ExpressRide::Place Engine(float metres)
    {
        // The engine's middle lies half a car and half an engine behind the car's middle, so the
        // two meet end to end.
        const float middle = metres - CarHalfLength - LocoHalf;
        return {ExpressRide::PointAt(middle), ExpressRide::TurnAt(middle, LocoHalf)};
    }

    void Train(float metres, const Moment& now)
    {
        const ExpressRide::Place car{ExpressRide::PointAt(metres), ExpressRide::TurnAt(metres, CarHalfLength)}, engine = Engine(metres);
        _car.Add(car.At, car.Turn, One);
        _engine.Add(engine.At, engine.Turn, One);
        for (const float x : CarWheelX)
            Axle(car, x, CarWheelRadius, metres);
        for (const float x : LocoWheelX)
            Axle(engine, x, LocoWheelRadius, metres);
        _lamp.Add(engine.At + engine.Turn * Lamp, now.Eye.Turn, Vec3(1.4f));
    }

    void Axle(const ExpressRide::Place& body, float x, float radius, float metres)
    {
        // Rolling without slipping: the angle is the distance divided by the radius. A wheel of
        // radius 0.5 makes a full turn in 3.14 metres, and turns back when `metres` falls.
        for (const float side : {-0.5f, 0.5f})
            _wheels.Add(body.At + body.Turn * Vec3(x, radius + RailTop, side * Gauge), body.Turn * Euler(0, 0, -metres / radius * RadToDeg),
                        Vec3(radius));
    }

    void Steam(float before, float metres, TrainStage stage, const Moment& now)
    {
        constexpr float Start = 0.01f;
        // Passes once, in the frame that crosses 0.01 metres: from 0 to 0.05 throws, from 0.05 to
        // 0.1 doesn't. The first frame has -1 as `before`, so a train met on its way throws
        // nothing.
        if (stage == TrainStage::Out && before >= 0 && before < Start && metres >= Start)
            Stage.Bursts.Throw(ExpressRide::PointAt(metres) + Up * 0.6f, {StationMint, 16, 2.4f, 1, 0.18f, 0.5f});
        if (now.Time < _nextPuff)
            return;
        const bool rides = stage == TrainStage::Out || stage == TrainStage::Back;
        // Counted from now, not from when the puff was due, so a long pause is followed by one
        // puff and not by a heap.
        _nextPuff = now.Time + (rides ? PuffEvery : PuffEveryIdle);
        const ExpressRide::Place engine = Engine(metres);
        // A puff lives 2.2 seconds and a new one comes every 0.18 at the quickest, so at most 13
        // of the 24 are visible and the one overwritten has long faded.
        _puffs[_puff++ % _puffs.size()] = {engine.At + engine.Turn * Chimney, now.Time};
    }

    void Smoke(const Moment& now)
    {
        float sway = 0;
        for (const Puff& puff : _puffs)
        {
            const float age = now.Time - puff.Start, part = age / PuffSeconds;
            // Advanced for dead puffs too: the sway belongs to the slot, and a puff doesn't jump
            // sideways when another one ends.
            sway += 1.7f;
            if (part < 1)
                _smoke.Add(puff.At + Vec3(0.3f * std::sin(sway + age), 1.3f * age, 0), now.Eye.Turn, Vec3((1.8f * part + 0.6f) * (1 - 0.3f * part)));
        }
    }

    float _metres = -1.0f;    // in the last frame
    float _nextPuff = 0.0f;
    size_t _puff = 0;
    std::array<Puff, 24> _puffs;
    InstanceSet& _car = Stage.Set(Kit.TrainCarMesh(), ShadowCasting::On);
    InstanceSet& _engine = Stage.Set(Kit.TrainLocoMesh(), ShadowCasting::On);
    InstanceSet& _wheels = Stage.Set(Kit.TrainWheelMesh());
    InstanceBatch& _lamp = Stage.Glows(Kit.WispGlow);
    InstanceBatch& _smoke = Stage.Glows(Kit.TrainSmoke);
};

const bool Joined = EggViews::Join<ExpressView>();

}

}
