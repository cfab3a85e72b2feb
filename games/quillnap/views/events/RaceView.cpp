/*
 * Draws the nitro race and the flames behind fast runners. The constructor works out where rings
 * and pads stand and which way they face; Draw then picks what to show from the race state and the
 * distance to the eye. Lamps and flames are handled before the test for a race, because runners
 * can be fast without one. Single moments, such as a ring taken or a finish, arrive through
 * OnEvent and are thrown as bursts.
 */
#include "games/quillnap/logic/events/NitroRace.h"
#include "games/quillnap/session/ThiefBody.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace SparkColours;

constexpr float RingRange = 320, PadRange = 200, GateRange = 160, FlameRange = 140;
// Has height alone, so it can be added to a ring's place without applying the ring's turn.
constexpr Vec3 HoopMiddle{0, ForestModels::HoopCentre, 0};
constexpr uint32_t Water = 0x6AE3FF, Frost = 0xCFF6FF, Flame = 0xFF8A3D;
constexpr Spray Confetti[] = {{0xFF8FC8, 18, 4, 1.6f, 0.14f, -3}, {0x6AC8FF, 18, 4, 1.6f, 0.14f, -3}};
// By place: first, second, third.
constexpr uint32_t PlaceColours[] = {Star, Water, Flame};

// Drops the height so that things stand upright on a slope. The two ends must not be right above
// each other, or no direction is left.
Quat Along(const Vec3& way) { return LookRotation({way.x, 0, way.z}); }

/// Trails behind a runner: open at its root, pointed at its end.
PaletteMesh BuildBoostStreak(EggArtKit& kit)
{
    // Built pointing down, so that the quarter turn in Streaks lays it out behind the runner.
    const Quat down = Euler(180, 0, 0);
    PaletteMesh m(kit);
    m.Prism(Zero, 0.3f, 0, 1, 8, down, 0x6FE3FF, PaletteMesh::Glow, false);
    m.Prism(Zero, 0.16f, 0, 0.7f, 6, down, Frost, PaletteMesh::Glow, false);
    return m;
}

/// The nitro race: hoops with a light over the next one, pads, the lamps of the start, and flames behind whoever is fast.
class RaceView final : public EggView
{
public:
    explicit RaceView(ViewStage& stage) : EggView(stage)
    {
        const ValleyLayout& valley = ValleyLayout::Current();
        Vec3 from = valley.RaceStart;
        for (size_t i = 0; i < _rings.size(); ++i)
        {
            // Each ring faces away from the one before it, and the first away from the start, so
            // racers meet it head on.
            _rings[i] = {OnGround(valley.RaceRings[i]), Along(valley.RaceRings[i] - from)};
            from = valley.RaceRings[i];
        }
        for (size_t i = 0; i < _pads.size(); ++i)
        {
            // A pad points along the leg it lies on: on leg 2 from ring 1 to ring 2, on leg 0 from
            // the start to ring 0.
            const int leg = RaceRules::LegOf(valley, static_cast<int>(i));
            _pads[i] = {OnGround(valley.RacePads[i]), Along(valley.RaceRings[leg] - (leg < 1 ? valley.RaceStart : valley.RaceRings[leg - 1]))};
        }
    }

    void Draw(const Moment& now) override
    {
        const RaceNet& race = Room.Race;
        if (now.Eye.Near(_gate.At, GateRange))
            for (int lamp = 0; lamp < LampsLit(race, now); ++lamp)
                _lamps[lamp]->Add(_gate.At + _gate.Rotation * ForestModels::RaceLampLocal(lamp), _gate.Rotation, One);
        // A different phase for each agent keeps their flames from flickering in step.
        float phase = 0;
        for (const EggAgent* a : EggAgent::All())
            Hurry(*a, phase++, now.Time, now);
        if (!race.Joining() && !race.Running())
            return;
        // Without a player of one's own, the id 0 is asked for.
        Hoops(race.NextRingOf(now.Me ? now.Me->ObjectId() : 0), now);
        for (const Spot& pad : _pads)
            if (now.Eye.Near(pad.At, PadRange))
                Pad(pad, now.Time);
    }

    void OnEvent(const EggEvent& e, const Moment&) override
    {
        switch (e.Kind)
        {
        case EggEventKind::RaceCalled:
            return Stage.Bursts.Throw(_gate.At + Up * 5.3f, {Star, 22, 3.6f, 1.3f, 0.15f, -2}, GateRange);
        case EggEventKind::RaceStarted:
            return Stage.Bursts.Throw(OnGround(ValleyLayout::Current().RaceStart) + Up * 1.5f,
                                      {{Green, 20, 4, 1.4f, 0.15f, -3}, {Star, 16, 3.4f, 1.2f, 0.13f, -3}}, GateRange);
        case EggEventKind::RaceRing:
            // The ring number comes with the event and is used as an index, so it is checked
            // first. The last ring bursts in the star colour.
            if (e.Which() >= 0 && e.Which() < RaceRules::RingCount)
                Stage.Bursts.Throw(_rings[e.Which()].At + HoopMiddle,
                                   {e.Which() == RaceRules::RingCount - 1 ? Star : Water, 18, 4.2f, 0.9f, 0.16f, -1}, RingRange);
            return;
        case EggEventKind::Nitro:
            return Stage.Bursts.Throw(e.Point() + Up * 0.3f, {Flame, 20, 4.5f, 0.7f, 0.14f, -2}, PadRange);
        case EggEventKind::RaceFinished:
            return Cheer(e);
        default:
            return;
        }
    }

private:
    struct Spot
    {
        Vec3 At;
        Quat Turn;
    };
    static Vec3 OnGround(const Vec3& p) { return {p.x, 0, p.z}; }

    void Cheer(const EggEvent& e)
    {
        const EggAgent* racer = EggAgent::ById(e.Who());
        // The racer may be gone by the time the event arrives; the cheer then goes up at the last
        // ring.
        const Vec3 over = (racer ? racer->Feet() : _rings.back().At) + Up * 2.2f;
        Stage.Bursts.Throw(over, Confetti, RingRange);
        // Places count from 1, the colours from 0. From fourth place on there is confetti alone.
        if (e.Place() >= 1 && e.Place() <= static_cast<int>(std::size(PlaceColours)))
            Stage.Bursts.Throw(over, {PlaceColours[e.Place() - 1], 24, 5, 1.8f, 0.17f, -2}, RingRange);
    }

    /// The first blinks while racers gather; then they count down, and all stay lit for a moment.
    static int LampsLit(const RaceNet& race, const Moment& now)
    {
        // Negative once the race has started, so a running race keeps all three lamps lit for its
        // first two seconds.
        const double left = race.StartsAt - now.Now;
        if (race.Running())
            return left > -2 ? 3 : 0;
        if (!race.Joining())
            return 0;
        // With more than 3 s left the first lamp is on for half of every second. Then 2.5 s left
        // gives one lamp, 1.5 s two, and 0.4 s three.
        return left > 3 ? Wrap(now.Time, 1) < 0.5f : left > 2 ? 1 : left > 1 ? 2 : 3;
    }

    /// `next`: the ring that this player must take, or -1.
    void Hoops(int next, const Moment& now)
    {
        using namespace ForestModels;
        for (int i = 0; i < RaceRules::RingCount; ++i)
        {
            const Spot& ring = _rings[i];
            if (!now.Eye.Near(ring.At, RingRange))
                continue;
            // With `next` at 2, rings 0 and 1 are passed, 2 is next and the others idle. With -1
            // they are all idle.
            const HoopLook look = next < 0 || i > next ? Idle : i == next ? Next : Passed;
            _hoops[look]->Add(ring.At, ring.Turn, Vec3(look == Next ? 1 + 0.03f * std::sin(6 * now.Time) : 1));
            if (look != Next)
                continue;
            const float wide = 1.2f + 0.15f * std::sin(4 * now.Time);
            // The light starts at the top of the hoop, so it doesn't fill the opening.
            _beam.Add(ring.At + Up * (HoopCentre + HoopRadius), NoRotation, {wide, 14, wide});
            // Turned with the eye, so the flat glow faces the player.
            _glow.Add(ring.At + HoopMiddle, now.Eye.Turn, Vec3(3.2f));
        }
    }

    /// Three arrows run along it.
    void Pad(const Spot& pad, float time)
    {
        _padModels.Add(pad.At, pad.Turn, One);
        for (int i = 0; i < 3; ++i)
        {
            // The arrows are a third of a lap apart and run from 1.6 behind the middle to 1.6
            // ahead of it. They grow from 0.6 to 1.1 at the middle and shrink again, which softens
            // the jump back.
            const float way = Wrap(1.4f * time + i / 3.0f, 1), size = 0.6f + 0.5f * std::sin(Pi * way);
            _chevrons.Add(pad.At + pad.Turn * Vec3(0, 0.07f, 3.2f * way - 1.6f), pad.Turn, {size, 1, size});
        }
    }

    void Hurry(const EggAgent& a, float phase, float time, const Moment& now)
    {
        if (!a.IsSpawned())
            return;
        // The agent's own view time, not now.Now, is what its nitro, boost and stun times are
        // compared with.
        const double seen = a.ViewNow();
        const bool nitro = seen < a.NitroUntil;
        // Having boost isn't enough: carrying, being stunned or held, or a treadmill hides the
        // streaks. Nitro flames are not held back by these.
        const bool boost = a.BoostingAt(seen) && !a.Carrying() && seen >= a.StunnedUntil && !a.HeldAt(seen) && !a.OnTreadmill;
        if ((!nitro && !boost) || !now.Eye.Near(a.Feet(), FlameRange))
            return;
        const Quat facing = ThiefBody::Facing(a);
        // The exhaust sits lower and further back when riding, so it comes out behind the mount
        // and not inside it.
        const Vec3 exhaust = a.Feet() + (a.Riding() ? Up * 0.75f - facing * Forward * 1.15f : Up * 0.95f - facing * Forward * 0.35f);
        if (boost)
            Streaks(exhaust, facing, phase, time);
        if (nitro)
            Burn(exhaust, facing, phase, time);
    }

    void Burn(const Vec3& at, const Quat& facing, float phase, float time)
    {
        // The sines differ in speed, so the length flickers unevenly between about 0.48 and 1.44.
        const float length = 1.2f * (0.8f + 0.25f * std::sin(37 * time + phase) + 0.15f * std::sin(23 * time));
        _flames.Add(at, facing * Euler(90, 0, 0), {0.7f, length, 0.7f});
        for (int i = 0; i < 3; ++i)
        {
            // Three embers, a third of the way apart, drift back from 0.4 to 2 behind and shrink
            // to nothing before they start again.
            const float way = Wrap(3 * time + i / 3.0f + 0.2f * phase, 1);
            const Vec3 sway(0.2f * std::sin(9 * time + 2.1f * i), 0.15f * std::cos(7 * time + 1.7f * i), 0);
            (i == 1 ? _gold : _orange)
                .Add(at - facing * Forward * (0.4f + 1.6f * way) + sway, Euler(45, Wrap(200 * time, 360), 45), Vec3(0.08f * (1 - way)));
        }
    }

    void Streaks(const Vec3& at, const Quat& facing, float phase, float time)
    {
        // Tips the downward mesh so that its point trails behind the runner.
        const Quat back = facing * Euler(90, 0, 0);
        _streaks.Add(at, back, {0.5f, 1.6f * (0.85f + 0.2f * std::sin(31 * time + 1.3f * phase) + 0.1f * std::sin(19 * time)), 0.5f});
        // Two thin streaks beside the main one; the side also shifts the phase, so they don't
        // stretch together.
        for (const float side : {-1.0f, 1.0f})
            _streaks.Add(at + facing * Right * (0.34f * side) + Up * 0.28f, back,
                         {0.16f, 1.9f * (0.9f + 0.25f * std::sin(27 * time + 1.7f * side + phase)), 0.16f});
        for (int i = 0; i < 3; ++i)
        {
            const float way = Wrap(0.2f * phase + 3.4f * time + i / 3.0f, 1);
            // In the runner's own axes: puffs go from 0.5 to 2.5 behind while they sway, and the
            // middle one is frost coloured.
            const Vec3 behind(0.25f * std::sin(8 * time + 2.3f * i), 0.2f * std::cos(6 * time + 1.9f * i), -0.5f - 2 * way);
            (i == 1 ? _frost : _cyan).Add(at + facing * behind, Euler(45, Wrap(220 * time, 360), 45), Vec3(0.07f * (1 - way)));
        }
    }

    std::array<Spot, RaceRules::RingCount> _rings;
    std::array<Spot, RaceRules::PadCount> _pads;
    // Read once, when the view is made; lamps, the range test and the call burst all use this
    // frame.
    const ForestModels::GateFrame _gate = ForestModels::RaceGateFrame();

    std::array<InstanceSet*, 3> _hoops{&Stage.Set(Kit.HoopMesh(ForestModels::Next)), &Stage.Set(Kit.HoopMesh(ForestModels::Idle)),
                                       &Stage.Set(Kit.HoopMesh(ForestModels::Passed))};
    std::array<InstanceSet*, 3> _lamps{&Stage.Set(Kit.LampMesh(0)), &Stage.Set(Kit.LampMesh(1)), &Stage.Set(Kit.LampMesh(2))};
    InstanceSet& _padModels = Stage.Set(Kit.NitroPadMesh());
    InstanceSet& _chevrons = Stage.Set(Kit.ChevronMesh());
    InstanceSet& _flames = Stage.Set(Kit.FlameMesh(), ShadowCasting::Off, 5);
    InstanceSet& _streaks = Stage.Set(Kit.MakeMesh(BuildBoostStreak(Kit), "BoostStreak"), ShadowCasting::Off, 3);
    InstanceSet &_gold = Stage.Gems(Star), &_orange = Stage.Gems(Flame), &_cyan = Stage.Gems(Water), &_frost = Stage.Gems(Frost);
    InstanceBatch& _beam = Stage.Batch(Kit.TubeMesh(), Kit.StarLight, 16);
    InstanceBatch& _glow = Stage.Glows(Kit.WispGlow);
};

// Initialising this constant is what calls Join, so nothing else here has to name the view.
const bool Joined = EggViews::Join<RaceView>();

}

}
