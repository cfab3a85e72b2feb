#include "base/Random.h"
#include "games/quillnap/creatures/bosses/WhiskRig.h"
#include "games/quillnap/views/EggViews.h"
#include "games/quillnap/views/HealthBars.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace SparkColours;

constexpr float Range = 220, WhiskRange = 300;
constexpr float WhiskSize = 1.5f;
constexpr float ArriveSeconds = 3, LeaveSeconds = 3.5f;
constexpr float WarpSeconds = 0.6f;                             // a drone's first moment
constexpr float ZapLead = DroneRules::ZapWarning, FlashSeconds = 0.22f;
constexpr double FlashLate = 0.5;                               // no lightning for a zap that was this long ago
constexpr float FallSeconds = 0.9f, WreckSeconds = 14, SinkSeconds = 1;
constexpr float FlyOffSeconds = 2.5f;

/// Whether something that happens this often a second happens in this frame.
bool Chance(float perSecond, const Moment& now) { return Random::Shared().NextFloat() < perSecond * now.Delta; }

/// Dr Whisk over the plaza, and his drones: they circle, charge over a ring on the ground, strike, and fall.
class RaidView final : public EggView
{
public:
    explicit RaidView(ViewStage& stage) : EggView(stage), _whisk(stage.Root, stage.Kit)
    {
        _whisk.Root->SetPose(RaidNet::WhiskAt(), NoRotation);
        _whisk.Root->SetLocalScale(Vec3(WhiskSize));
        _whisk.Show(false);
    }

    void Draw(const Moment& now) override
    {
        const RaidNet& raid = Room.Raid;
        if (raid.Active() && raid.Number != _number)
        {
            _number = raid.Number;
            _drones = {};
            _known = false;
        }
        Whisk(raid, now);
        const int count = std::min(Room.Drones.Count(), DroneRules::Max);
        for (int i = 0; i < DroneRules::Max; ++i)
        {
            if (i < count)
                Follow(_drones[i], Room.Drones[i], i, now);
            else if (const Drone gone = std::exchange(_drones[i], {}); gone.Flying && now.Eye.Near(gone.At, Range))
                _leaving[i] = {gone.At, gone.Yaw, now.Time};
            FlyOff(_leaving[i], now.Time);
        }
        _known = raid.Active();
    }

    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        const float t = now.Time;
        switch (e.Kind)
        {
        case EggEventKind::RaidWarned:
            _talksUntil = t + 6;
            break;
        case EggEventKind::RaidStarted:
            _talksUntil = t + 3;
            _shakesUntil = t + 2.5f;
            if (_whisk.Shown())
                Stage.Bursts.Throw(RaidNet::WhiskAt() + Up * 1.5f, {Electric, 24, 6, 1, 0.2f, -1}, WhiskRange);
            break;
        case EggEventKind::DroneDown:
            _shakesUntil = std::max(_shakesUntil, t + 1.5f);
            break;
        case EggEventKind::RaidEnded:
            _talksUntil = t + 4;
            break;
        default:
            break;
        }
    }

private:
    /// A drone as it was seen last.
    struct Drone
    {
        bool Known = false, Flying = false;
        Vec3 At{0.0f};
        float Yaw = 0;
        float DownAt = 0;
        double ZapAt = 0;    ///< When the charge that is shown was fired.
        bool Zapped = false;
        float FlashAt = -1;
        Vec3 FlashFrom{0.0f};
    };
    /// A drone that nobody shot down goes home.
    struct Leaving
    {
        Vec3 From{0.0f};
        float Yaw = 0, Start = -FlyOffSeconds;
    };

    void Whisk(const RaidNet& raid, const Moment& now)
    {
        const Vec3 at = RaidNet::WhiskAt();
        if (raid.Active())
            _leftAt = now.Time;
        const float leave = raid.Active() ? 0 : Clamp01((now.Time - _leftAt) / LeaveSeconds);
        const float arrive = raid.Active() ? Clamp01(static_cast<float>(now.Now - raid.WarnedAt) / ArriveSeconds) : 1;
        _whisk.Show(leave < 1 && now.Eye.Near(at, WhiskRange));
        if (!_whisk.Shown())
        {
            _whiskYaw.reset();
            return;
        }
        const float toViewer = HeadingOf(now.Eye.At - at);
        _whiskYaw = _whiskYaw ? *_whiskYaw + Approach(0, DeltaAngle(*_whiskYaw, toViewer), 1.2f, now.Delta) : toViewer;
        const bool shakes = now.Time < _shakesUntil;
        _whisk.Pose({.Arrive = arrive, .Leave = leave, .Yaw = *_whiskYaw, .Time = now.Time,
                     .Talk = now.Time < _talksUntil ? 1 : raid.Warning() ? 0.35f : 0, .Shake = static_cast<float>(shakes)});
        for (int i = 0; i < 3; ++i)
        {
            const float length = (2 + leave - arrive) * 1.5f * (0.7f + 0.25f * std::sin(29 * now.Time + 2.1f * i));
            _thrust.Add(_whisk.Thruster(i), NoRotation, {1.2f, length, 1.2f});
        }
        if (shakes && Chance(18, now))
            Stage.Bursts.Throw(_whisk.WhiskTip(), {Candle, 4, 2.5f, 0.5f, 0.12f, -5}, WhiskRange);
    }

    void Follow(Drone& drone, const DroneNet& net, int i, const Moment& now)
    {
        const Vec3 at = net.PositionAt(now.Now);
        const bool near = now.InValley() && now.Eye.Near(at, Range);
        if (net.Down())
        {
            if (!drone.Known)    // it has lain there for a while
                drone = {.At = at, .Yaw = 47.0f * i, .DownAt = now.Time - 2 * FallSeconds};
            else if (drone.Flying)
            {
                drone.DownAt = now.Time;
                Stage.Bursts.Throw(drone.At, {{Candle, 22, 5, 0.8f, 0.16f, -6}, {Electric, 10, 3, 0.6f, 0.12f, -2}, {Grain::Gear, 6, 3.5f, 1, 0.6f, -9},
                                              {Grain::Smoke, 5, 1.2f, 1.2f, 0.7f, 0.8f}}, Range);
            }
            drone.Known = true;
            drone.Flying = false;
            if (near)
                Wreck(drone, i, now);
            return;
        }
        drone.Known = drone.Flying = true;
        drone.At = at;
        if (net.Charging() && net.ZapAt != drone.ZapAt)
        {
            drone.ZapAt = net.ZapAt;
            drone.Zapped = false;
        }
        if (!drone.Zapped && drone.ZapAt > 0 && now.Now >= drone.ZapAt)
        {
            drone.Zapped = true;
            if (now.Now < drone.ZapAt + FlashLate && near)
                Strike(drone, now.Time);
        }
        if (near)
            Fly(drone, net, i, now);
    }

    void Strike(Drone& drone, float time)
    {
        drone.FlashAt = time;
        drone.FlashFrom = drone.At;
        const Vec3 ground(drone.At.x, 0.05f, drone.At.z);
        Stage.Bursts.Throw(ground, {Electric, 14, 4, 0.5f, 0.12f, -3}, Range);
        Stage.Waves.Spread(ground, 0.4f, 1.3f * DroneRules::ZapRadius, Kit.ZapRing, time);
    }

    /// From small to too large to its size.
    static float WarpedIn(float share) { return share >= 1 ? 1 : std::max(0.02f, std::sin(share * Pi / 2) * (1 + 0.25f * std::sin(share * Pi))); }

    void Fly(Drone& drone, const DroneNet& net, int i, const Moment& now)
    {
        const float t = now.Time;
        const float arrived = Room.Raid->On() ? Clamp01(static_cast<float>(now.Now - Room.Raid->StartsAt) / WarpSeconds) : 1;
        if (arrived > 0 && arrived < 1 && _known && Chance(15, now))
            Stage.Bursts.Throw(drone.At, {Electric, 4, 2.5f, 0.4f, 0.12f, 0}, Range);

        const float angle = static_cast<float>(net.AngleNow(now.Now)), way = net.Way < 0 ? -1 : 1;
        drone.Yaw = HeadingOf({-way * std::sin(angle), 0, way * std::cos(angle)});
        const Vec3 at = drone.At + Up * (0.1f * std::sin(1.3f * i + 3.1f * t));
        const Mat4 body = Compose(at, Euler(net.Charging() ? 0 : 9, drone.Yaw, 4 * std::sin(2.3f * t + i)), Vec3(WarpedIn(arrived)));
        _bodies.Add(body);
        for (int hub = 0; hub < 4; ++hub)    // neighbours turn against each other
            _rotors.Add(body * Compose(WhiskModels::RotorHubs[hub], Euler(0, Wrap(37 * i + 1700 * t + 90 * hub, 360) * (hub % 2 ? -1 : 1), 0), One));
        (net.Charging() ? _hotEyes : _eyes).Add(body);
        if (net.Charging())
            Charge(drone.At, at, Clamp01(1 - static_cast<float>(net.ZapAt - now.Now) / ZapLead), now);
        if (t - drone.FlashAt < FlashSeconds)
            Lightning(drone.FlashFrom, t);
        if (net.Hp > 0 && net.Hp < 255)
            _bars.Add(at + Up * 0.55f, net.HpShare(), now.Eye.Turn);
    }

    /// Where it will strike: the light widens until it does.
    void Charge(const Vec3& spot, const Vec3& at, float full, const Moment& now)
    {
        constexpr float Radius = DroneRules::ZapRadius;
        const float wide = Radius * (0.35f + 0.65f * full), edge = Radius * (1 + (full > 0.7f ? 0.06f * std::sin(34 * now.Time) : 0));
        _cones.Add({spot.x, 0.02f, spot.z}, NoRotation, {wide, std::max(0.5f, at.y - 0.25f), wide});
        _rings.Add({spot.x, 0.04f, spot.z}, NoRotation, {edge, 1, edge});
        if (Chance(21, now))
            Stage.Bursts.Throw(at - Up * 0.3f, {Electric, 2, 1.2f, 0.25f, 0.08f, -2}, Range);
    }

    void Lightning(const Vec3& from, float time)
    {
        const float height = std::max(0.5f, from.y - 0.2f), turn = Wrap(900 * time, 360);
        _bolts.Add(from - Up * 0.2f, Euler(180, turn, 0), {1.6f, height, 1.6f});
        _bolts.Add(from - Up * 0.2f, Euler(180, turn + 120, 0), {1.2f, 0.9f * height, 1.2f});
    }

    void Wreck(const Drone& drone, int i, const Moment& now)
    {
        const float age = now.Time - drone.DownAt;
        const Vec3 ground(drone.At.x, 0, drone.At.z);
        if (age < FallSeconds)
        {
            const float part = age / FallSeconds;
            const Vec3 at = Zuvo::Lerp(drone.At, ground + Up * 0.3f, part * part);
            _bodies.Add(at, Euler(300 * part, 200 * part + drone.Yaw, 120 * part), One);
            if (Chance(24, now))
                Stage.Bursts.Throw(at, {Grain::Smoke, 1, 0.6f, 0.9f, 0.45f, 0.6f}, Range);
            if (age + now.Delta >= FallSeconds)
                Stage.Bursts.Throw(ground + Up * 0.2f, {Candle, 16, 2.5f, 0.5f, 0.1f, -5}, Range);
            return;
        }
        const float sunk = (age - WreckSeconds) / SinkSeconds, left = 1 - Clamp01(sunk);
        if (sunk > 1)
            return;
        _wrecks.Add(ground - Up * (0.4f * (1 - left)), Euler(0, drone.Yaw, 0), Vec3(0.4f + 0.6f * left));
        const float rise = Wrap(0.7f * now.Time + 0.17f * i, 1), size = (0.25f + 0.55f * rise) * left;
        if (size > 0.02f)
            _smoke.Add(ground + Vec3(0.1f * std::sin(i + now.Time), 0.4f + 2.2f * rise, 0.1f * std::cos(0.8f * now.Time + i)),
                       Euler(0, Wrap(40 * now.Time, 360), 0), Vec3(size));
    }

    void FlyOff(const Leaving& drone, float time)
    {
        const float part = (time - drone.Start) / FlyOffSeconds;
        if (part >= 1)
            return;
        const Vec3 at = drone.From + Up * (60 * part * part) + HeadingVector(drone.Yaw) * (12 * part);
        const Mat4 body = Compose(at, Euler(-20 * part, drone.Yaw, 0), Vec3(1 - 0.5f * part));
        _bodies.Add(body);
        _eyes.Add(body);
        for (int i = 1; i <= 3; ++i)
        {
            const float size = std::max(0.01f, 0.14f * (1 - part) * (4 - i) / 3);
            _trail.Add(at - Up * (0.5f * i + 2 * part * i), Euler(45, Wrap(200 * time, 360), 45), {size, 2 * size, size});
        }
    }

    WhiskRig _whisk;
    std::optional<float> _whiskYaw;
    float _talksUntil = 0, _shakesUntil = 0;
    float _leftAt = -LeaveSeconds;    // he was last needed here

    std::array<Drone, DroneRules::Max> _drones;
    std::array<Leaving, DroneRules::Max> _leaving;
    int _number = -1;
    bool _known = false;    // the raid was on in the last frame

    InstanceSet& _bodies = Stage.Set(Kit.DroneBodyMesh(), ShadowCasting::On);
    InstanceSet& _rotors = Stage.Set(Kit.DroneRotorMesh());
    InstanceSet& _eyes = Stage.Set(Kit.DroneEyeMesh());
    InstanceSet& _hotEyes = Stage.Set(Kit.DroneEyeHotMesh());
    InstanceSet& _wrecks = Stage.Set(Kit.DroneWreckMesh(), ShadowCasting::On);
    InstanceSet& _smoke = Stage.Set(Kit.SmokeMesh());
    InstanceSet& _bolts = Stage.Set(Kit.BoltMesh(), ShadowCasting::Off, 6);
    InstanceSet& _thrust = Stage.Set(Kit.FlameMesh(), ShadowCasting::Off, 5);
    InstanceSet& _trail = Stage.Gems(Electric);
    InstanceBatch& _cones = Stage.Batch(Kit.ZapConeMesh(), Kit.ZapCone);
    InstanceBatch& _rings = Stage.Batch(Kit.RingMesh(), Kit.ZapRing);
    HealthBars _bars{Stage};
};

const bool Joined = EggViews::Join<RaidView>();

}

}
