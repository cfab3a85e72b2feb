/*
 * Poses, voices and lights one huge mob that rises from the ground, listens, roars and sinks
 * again. Events and state changes only start clocks and sounds; Move then runs those clocks and
 * builds the pose from them in a fixed order. Most poses are shares that blend over one another:
 * _low, _lean and _rear, with _out covering the time when it is still half buried. Stoop bends the
 * finished pose under a low ceiling, and Glow comes last, running the heartbeat and the rings of a
 * charge. A charge ends in Boom, by sinking, or by running out.
 */
#include "games/gloamforge/mobs/CreatureView.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge
{

using Platform::Logic::Flat::LengthXZ;

namespace
{

/// Blind, and as large as a door. It climbs out of the ground, turns to every sound, and roars until the air breaks.
class ListenerView final : public CreatureView
{
public:
    ListenerView(Surroundings& around, const MobNet& mob)
        : CreatureView(around, mob, {"zombie.hit", 0.95f, {0.52f, 0.62f}, BlowSeconds, true}, MobColors::ListenerDust),
          _dust(around.GroundColor(mob.Position())), _beatIn(Uniform(0.2f, 1.0f))
    {
    }

    void Happens(const StageEventNet& event) override
    {
        switch (event.Kind)
        {
        case CraftEventKind::ListenerGone:
            ThrowGrit(10, 4);
            break;
        case CraftEventKind::ListenerRoar:
            // The Charge state starts the charge too. Whichever comes second changes nothing,
            // because StartCharge ignores a charge that is running.
            StartCharge();
            break;
        case CraftEventKind::SonicBoom:
            Boom(event.At, event.Who != 0);
            break;
        default:
            CreatureView::Happens(event);
        }
    }
    void HearsSound(const Vec3& at) override
    {
        constexpr float HearReach = 24.0f;
        // Once it is gone it hears nothing more. Otherwise the latest sound replaces the one
        // before, even if that one was nearer.
        if (_gone || glm::distance(Feet(), at) > HearReach)
            return;
        _heardAt = at;
        _heardTime = Around.Now;
    }
    bool IsAlwaysDrawn() const override { return true; }

private:
    static constexpr float BlowSeconds = 0.6f;
    static constexpr CreatureVoice::Range Heard{2.0f, 36.0f};

    // What it does

    void StateChanges(MobState state) override
    {
        if (State() == MobState::Charge)
            _chargeFor = -1.0f;
        CreatureView::StateChanges(state);
        if (state == MobState::Emerge)
        {
            // Only here is it put below the ground. _rise begins at 1, so a view made for a mob
            // that already stands shows it standing.
            _rise = 0.0f;
            _gone = false;
            _beatIn = 0.5f;
            _dust = Around.GroundColor(Target());
            ThrowGrit(16, 6);
            Voice.Cry(*Parts.Head, "listener.emerge", 1.0f, {0.96f, 1.04f}, Heard);
        }
        else if (state == MobState::Sniff)
            NextSound = Around.Now + Uniform(0.2f, 0.6f);
        else if (state == MobState::Charge)
            StartCharge();
        else if (state == MobState::Sink)
        {
            _chargeFor = -1.0f;
            _dust = Around.GroundColor(Feet());
            Voice.Cry(*Parts.Head, "listener.emerge", 0.85f, {0.8f, 0.86f}, Heard);
        }
    }
    // Neither a charge nor the 1.2 seconds after a boom can be broken by a blow of the arms.
    bool MayStrike() const override { return CreatureView::MayStrike() && _chargeFor < 0.0f && _boomFor < 0.0f; }
    bool Withdraws() override
    {
        // The cry is heard once: not if the Sink state has already given it, and not on a second
        // call, when _gone is set.
        if (State() != MobState::Sink && !_gone && _rise > 0.0f)
            Voice.Cry(*Parts.Head, "listener.emerge", 0.8f, 0.8f, Heard);
        _gone = true;
        // True as long as some of it is still above the ground and has to go down.
        return _rise > 0.0f;
    }
    void StartCharge()
    {
        // A second start must not set the clock back or repeat the roar.
        if (_chargeFor >= 0.0f)
            return;
        _chargeFor = 0.0f;
        // The first ring then comes with the next call of Ring, without a wait.
        _ringIn = 0.0f;
        Voice.Cry(*Parts.Head, "listener.roar", 1.0f, {0.97f, 1.03f}, Heard);
    }
    void ThrowGrit(int crumbs, int puffs) const
    {
        const Color ground = Around.GroundColor(Feet());
        CraftParticles::Emit(CraftFx::Dust, ground, Feet() + Up * 0.2f, crumbs);
        CraftParticles::Emit(CraftFx::Puff, ground, Feet() + Up * 0.3f, puffs);
    }

    // The point is fixed to the head, so it follows each nod and also the bend of Stoop.
    Vec3 Mouth() const { return TransformPoint(Parts.Head->LocalToWorld(), Vec3(0, -2.1f, 6.0f) * Parts.Unit); }

    /// Rings run from its mouth to where it ends, as fast as a shout.
    void Boom(const Vec3& end, bool struck)
    {
        constexpr float Spacing = 1.2f, RingSpeed = 45.0f;
        constexpr int MostRings = 14;
        _blaze = 1.0f;
        // The boom takes over from the charge. Both clocks read below 0 when they are off, so 0
        // means just started.
        _chargeFor = -1.0f;
        _boomFor = 0.0f;
        Voice.Cry(*Parts.Head, "listener.boom", 1.0f, {0.96f, 1.04f}, Heard);

        const Vec3 mouth = Mouth();
        const float distance = glm::distance(mouth, end);
        // An end too close to the mouth gives no usable direction, and dividing by a distance of
        // zero must be avoided.
        const Vec3 ahead = distance > 0.3f ? (end - mouth) / distance : Place().ForwardAxis();
        ShimmerRings::Ring ring{.Facing = ahead, .Alpha = Around.Calm ? 0.45f : 0.75f, .Tint = MobColors::BoomRing};
        const auto shimmer = [&](float along, float drift, float life, float from, float to)
        {
            ring.At = mouth + ahead * along;
            ring.Drift = ahead * drift;
            // The delay is what makes the rings travel: one 9 m away appears after 0.2 seconds.
            ring.Delay = along / RingSpeed;
            ring.Life = life;
            ring.From = from;
            ring.To = to;
            Around.Rings.Shimmer(ring);
        };
        shimmer(0.0f, 3.0f, 0.4f, 0.35f, 1.4f);
        // A distance of 9 m gives 7.5, rounded up to 8 rings, each in the middle of its eighth of
        // the way. Beyond 16.8 m the number stays at 14 and the gaps widen.
        const int count = std::clamp(static_cast<int>(std::ceil(distance / Spacing)), 1, MostRings);
        for (int i = 0; i < count; ++i)
            shimmer(distance * (static_cast<float>(i) + 0.5f) / static_cast<float>(count), 2.5f, 0.42f, 0.3f, 1.1f);
        // The same ring object serves all calls, so this must stay behind the loop, or the rings
        // on the way would burst as well.
        ring.Burst = true;
        shimmer(distance, 0.0f, 0.55f, 0.5f, struck ? 2.4f : 1.9f);
    }

    // How it moves

    bool Sniffs() const { return State() == MobState::Sniff && !_gone; }
    bool Charges() const { return _chargeFor >= 0.0f; }
    // A chase counts as hunting only above a speed of 3.05; a slower one keeps the calm pose and
    // heartbeat.
    bool Hunts() const { return Charges() || State() == MobState::Attack || (State() == MobState::Chase && Speed > 3.05f); }
    float ChargeShare() const { return Charges() ? Clamp01(_chargeFor / 2.0f) : 0.0f; }

    float Move() override
    {
        // Climb sets _out and _climbs for the methods after it, and Step sets _swing for the arms.
        // Stoop adds to rotations that Step, SwingArms and Listen have written, so it must follow
        // them. Glow needs the final pose, because its rings start at the mouth.
        Follow(6.0f, 8.0f);
        RunTimers();
        Climb();
        Step();
        SwingArms();
        Listen();
        OpenJaw();
        Stoop();
        return (0.4f + 0.6f * SmoothStep(_rise)) * Glow();
    }

    void RunTimers()
    {
        const bool sinks = _gone || State() == MobState::Sink;
        if (Charges())
            _chargeFor += Around.Dt;
        // In the Charge state the clock may run on. A charge begun by the roar event alone is
        // dropped after 2.5 seconds if no boom has ended it.
        if (sinks || (State() != MobState::Charge && _chargeFor > 2.5f))
            _chargeFor = -1.0f;
        if (_boomFor >= 0.0f)
            _boomFor += Around.Dt;
        if (_boomFor > 1.2f)
            _boomFor = -1.0f;
        // A single heave of half a second that peaks after 0.25. The clock itself runs on to 1.2,
        // because jaw and glow take longer to settle.
        _boom = _boomFor >= 0.0f ? std::sin(Clamp01(2.0f * _boomFor) * Pi) : 0.0f;
        Toward(_low, Sniffs() ? 1.0f : 0.0f, 2.5f);
        Toward(_lean, Hunts() && !Charges() ? 1.0f : 0.0f, 2.0f);
        Toward(_rear, 0.0f, 2.5f);
        Toward(_blaze, 0.0f, 1.5f);
        if (Charges())
        {
            // Taking the larger value lets a charge raise the pose quickly, in 0.45 seconds, while
            // the step towards 0 above lets it fade slowly once the charge is over.
            _rear = std::max(_rear, SmoothStep(_chargeFor / 0.45f));
            _blaze = std::max(_blaze, SmoothStep(_chargeFor / 1.2f));
        }
        // Under a low ceiling it may rear up to a fifth at most. _stoop is still that of the last
        // frame here.
        _rear = std::min(_rear, 1.0f - 0.8f * _stoop);
    }

    void Climb()
    {
        const float before = _rise;
        // The rates are one over the time for the whole way. Sinking by state takes its time,
        // while a mob that is simply gone has to vanish faster.
        if (_gone || State() == MobState::Sink)
            Toward(_rise, 0.0f, 1.0f / (State() == MobState::Sink ? 2.6f : 0.9f));
        else
            Toward(_rise, 1.0f, State() == MobState::Emerge ? 1.0f / 3.0f : 1.5f);
        // It counts as climbing only while _rise really changes, so trembling and dust stop at
        // either end.
        _climbs = _rise != before;
        // The arms start to come free at a rise of 0.25 and are out at 0.85.
        _out = SmoothStep((_rise - 0.25f) / 0.6f);
        // At rise 0 it lies its full height and another 1.2 below the ground.
        Parts.Root->SetLocalPosition({_climbs ? 0.03f * Around.Wave(41.0f) : 0.0f, -(1.0f - SmoothStep(_rise)) * (Parts.Height + 1.2f), 0});
        _dustIn -= Around.Dt;
        if (!_climbs || _dustIn > 0.0f)
            return;
        _dustIn = 0.07f;
        CraftParticles::Emit(CraftFx::Dust, _dust, Scatter(Feet(), 0.9f, 0.15f, 0.15f), 2);
        // The comparison serves as the count: one puff in about three out of ten cases, otherwise
        // none.
        CraftParticles::Emit(CraftFx::Puff, _dust, Feet() + Up * 0.25f, Uniform(0.0f, 1.0f) < 0.3f);
    }

    void Step()
    {
        const bool isUp = _rise >= 1.0f;
        // The legs hang still until it is fully out, even if the mob is already moving.
        _pace = isUp ? Clamp01(Speed / 3.6f) : 0.0f;
        // Stride stands first so that it runs every frame; behind the other tests it would be
        // skipped whenever one of them fails.
        if (Stride(3.0f) && Speed > 0.6f && isUp && Around.Near(Feet(), 18.0f))
        {
            Around.Sound("step.heavy", Feet(), 0.55f, {0.55f, 0.66f});
            CraftParticles::Emit(CraftFx::Dust, Around.GroundColor(Feet()), Feet() + Up * 0.1f, 2);
        }
        _swing = (22.0f - 12.0f * _stoop) * _pace * std::sin(Gait);
        // Cutting off the negative half of the sine lets a knee bend only one way. The other leg
        // is half a cycle behind.
        const auto knee = [&](float phase) { return 22.0f * _low + 28.0f * _pace * std::max(std::sin(Gait + 1.2f + phase), 0.0f); };
        Turn(Parts.LegL, _swing - 12.0f * _low, 0, -3.0f - 6.0f * _rear);
        Turn(Parts.LegR, -_swing - 12.0f * _low, 0, 3.0f + 6.0f * _rear);
        Turn(Parts.ShinL, knee(0.0f));
        Turn(Parts.ShinR, knee(Pi));
        const float down = Parted(Parts.BodyRest.y + Parts.LegL->LocalPosition().y, std::abs(_swing) + 12.0f * _low, 5.0f * Parts.Unit);
        SetBody({Shake(0.06f, 50.0f) + 0.014f * ChargeShare() * Around.Wave(53.0f), -down, 0});
        Turn(Parts.Body, 0, 0, 3.0f * _pace * std::sin(Gait));
    }

    /// Up over its head, and down on whoever is there.
    static float Blow(float stride, float share)
    {
        // The arm is up at share 0.3 and down at -48 degrees from 0.5 on. Halfway down, at 0.4, it
        // is at -78. Both branches give -108 at 0.3, so there is no jump.
        return share < 0.3f ? Lerp(stride, -108.0f, SmoothStep(share / 0.3f)) : -108.0f + 60.0f * SmoothStep((share - 0.3f) / 0.2f);
    }

    void SwingArms()
    {
        const float flail = _climbs ? 12.0f * (1.0f - _out) * Around.Wave(4.5f) : 0.0f;
        // The blow owns the arms until share 0.6 and then hands them back to the walking pose.
        const float share = StrikeShare(), strikes = Attack > 0.0f ? 1.0f - SmoothStep((share - 0.6f) / 0.4f) : 0.0f;
        const float fore = Lerp(Lerp(Lerp(-10.0f - 10.0f * _low, -32.0f, _rear), -6.0f, strikes), -20.0f, 1.0f - _out);
        for (const auto& [side, s] : Rig::Sides)
        {
            // The layers are blended in rising order of rank: stride and lean, then rearing, then
            // the blow, and last the climb. While _out is 0, the arms point up at -150 degrees
            // whatever else goes on.
            float pitch = Lerp(0.7f * s * _swing - 14.0f * _lean - 40.0f * _low, -38.0f, _rear), roll = 4.0f + 46.0f * _rear;
            pitch = Lerp(pitch, Blow(pitch, share), strikes);
            roll = Lerp(roll, 10.0f, strikes);
            pitch = Lerp(-150.0f, pitch, _out) - s * flail;
            roll = Lerp(12.0f, roll, _out);
            Turn(side == 0 ? Parts.ArmL : Parts.ArmR, pitch, 0, s * roll);
            Turn(side == 0 ? Parts.ForeL : Parts.ForeR, fore);
        }
        const float heave = share < 0.3f ? -8.0f * SmoothStep(share / 0.3f) : -8.0f + 24.0f * SmoothStep((share - 0.3f) / 0.2f);
        const float chest = 6.0f + 8.0f * _lean + 18.0f * _low - 22.0f * _rear + 18.0f * _boom + strikes * heave;
        Turn(Parts.Chest, Lerp(-10.0f, chest, _out), 4.0f * (1.0f - _rear) * Sway(0.37f), -2.0f * _pace * std::sin(Gait));
    }

    /// Head and feelers turn to the last sound.
    void Listen()
    {
        // The cap keeps the number small for the cast to float; anything older than 2.5 seconds
        // has no effect anyway.
        const auto age = static_cast<float>(std::min(Around.Now - _heardTime, 10.0));
        // Interest fades in a straight line: one second after the sound it is 0.6. Until it is
        // fully out of the ground it does not turn to sounds.
        const float heard = _rise >= 1.0f ? Clamp01(1.0f - age / 2.5f) : 0.0f;
        float yaw = 0.0f, pitch = 0.0f;
        if (heard > 0.0f)
        {
            const Vec3 way = _heardAt - Parts.Head->Position();
            yaw = DeltaAngle(HeadingOf(Place().ForwardAxis()), HeadingOf(way));
            // Negative pitch looks up. The floor of 0.3 tames the angle for a sound almost
            // straight above or below.
            pitch = -std::atan2(way.y, std::max(LengthXZ(way), 0.3f)) * RadToDeg;
        }
        const float sway = Sniffs() ? 26.0f * Sway(1.7f) : 14.0f * Sway(0.31f);
        // The head turns at most 45 degrees towards a sound. While it sniffs, the sound has half
        // the weight, so the searching sway remains visible.
        Near(_headYaw, (1.0f - _rear) * Lerp(sway, std::clamp(yaw, -45.0f, 45.0f), heard * (Sniffs() ? 0.4f : 0.8f)), 4.0f);
        const float nod = Lerp(20.0f * _low - 6.0f * _lean - 4.0f, 8.0f, _rear) - 14.0f * _boom;
        Turn(Parts.Head, Lerp(-28.0f, nod, _out), _headYaw, 9.0f * (1.0f - _low) * (1.0f - _rear) * Sway(0.43f));

        const float twitch = age < 0.4f ? (1.0f - age / 0.4f) * 10.0f * std::sin(55.0f * age) : 0.0f;
        // This holds pitch - 20 between -60 and -28 and adds 38, so the result runs from -22 to
        // 10. A level sound gives 10, and one 40 degrees up gives -22.
        const float reach = pitch - 20.0f < -60.0f ? -22.0f : std::min(pitch - 20.0f, -28.0f) + 38.0f;
        for (const auto& [side, s] : Rig::Sides)
        {
            const float quiver = 4.0f * _low * Sway(24.0f);
            const float x = 5.0f * Sway(0.9f, s) + heard * reach - 38.0f + (side == 0 ? twitch : 0.8f * twitch) + quiver - 100.0f * Hurt;
            // The feelers make up what the head has not turned yet, up to 55 degrees.
            const float y = s * (20.0f + 14.0f * _low) + heard * std::clamp(yaw - _headYaw, -55.0f, 55.0f) + 6.0f * Sway(0.7f, Seed + s);
            Turn(side == 0 ? Parts.FeelerL : Parts.FeelerR, Lerp(x, -160.0f, _rear), Lerp(y, 12.0f * s, _rear));
            Turn(side == 0 ? Parts.FeelerL2 : Parts.FeelerR2, 30.0f + 8.0f * Sway(1.3f, 1.7f * s) + 1.5f * quiver);
        }
    }

    /// It walks where people do, and is half a metre too tall for that.
    bool IsCeilingLow() const
    {
        constexpr float Shoulder = 0.7f;
        if (!Around.Gen)
            return false;
        const Logic::VoxelGrid& world = Around.Gen->World;
        // Its middle and four points around it are tested, and one low spot is enough, so it bends
        // before its shoulders meet the edge.
        for (const Vec3& aside : {Zero, Vec3(Shoulder, 0, 0), Vec3(-Shoulder, 0, 0), Vec3(0, 0, Shoulder), Vec3(0, 0, -Shoulder)})
        {
            Logic::Cell floor = Logic::Cell::Of(Feet() + aside + Up * 0.05f);
            floor.Y += world.IsSolid(floor);    // a step
            // Low means a gap of exactly two cells: with the feet in cell 5, cells 5 and 6 are
            // free and 7 is solid. A spot that is still solid after the step up is a wall and does
            // not count.
            if (!world.IsSolid(floor) && !world.IsSolid(floor.Offset(0, 1, 0)) && world.IsSolid(floor.Offset(0, 2, 0)))
                return true;
        }
        return false;
    }
    /// Whatever pose it has, its back bends and its knees give, until its feet stand on the ground again.
    void Stoop()
    {
        Toward(_stoop, IsCeilingLow() ? 1.0f : 0.0f, 4.0f);
        if (_stoop <= 0.0f)
            return;
        const float share = SmoothStep(_stoop);
        // The bend is put on top of the rotation the bone has now. That works only because those
        // bones are turned afresh every frame; otherwise the bends would add up.
        const auto bend = [share](Object* bone, float degrees) { bone->SetLocalRotation(Euler(share * degrees, 0, 0) * bone->LocalRotation()); };
        Parts.Chest->SetLocalRotation(Slerp(Parts.Chest->LocalRotation(), Euler(68, 0, 0), share));
        bend(Parts.Head, -54);
        // Looks for the lowest point of the bent pose, trying two points at the bottom of each
        // shin, one behind and one in front.
        float sole = Parts.Body->Position().y;
        for (const auto& [arm, fore, leg, shin] :
             {std::tuple(Parts.ArmL, Parts.ForeL, Parts.LegL, Parts.ShinL), {Parts.ArmR, Parts.ForeR, Parts.LegR, Parts.ShinR}})
        {
            bend(arm, -15);
            bend(fore, -85);
            bend(leg, -80);
            bend(shin, 90);
            for (const float along : {-2.6f, 5.4f})
                sole = std::min(sole, TransformPoint(shin->LocalToWorld(), Vec3(0, -8, along) * Parts.Unit).y);
        }
        // Moves the body by the gap between that lowest point and the root, down if the feet hang
        // in the air and up if they have sunk in.
        Parts.Body->SetLocalPosition(Parts.Body->LocalPosition() - Up * (sole - Parts.Root->Position().y));
    }

    void OpenJaw()
    {
        const float charge = ChargeShare();
        // The jaw begins to open at a charge of 0.1 and is wide at 0.85, which is 0.2 and 1.7
        // seconds into the roar.
        float wanted = Charges() ? 2.5f * charge * Around.Wave(37.0f) + 40.0f * SmoothStep((charge - 0.1f) / 0.75f) : 0.0f;
        // After the boom it stays open for 0.35 seconds and is shut by 0.9.
        if (_boomFor >= 0.0f)
            wanted = std::max(wanted, 44.0f * (1.0f - SmoothStep((_boomFor - 0.35f) / 0.55f)));
        // The widest wish wins, so a blow or the climb cannot close a jaw that roars.
        wanted = std::max({wanted, 14.0f * StrikeSwell(), 12.0f * (1.0f - _out)});
        Toward(_jaw, wanted, 160.0f);
        Turn(Parts.Jaw, _jaw);
    }

    // Its heart, which is seen and heard

    float Glow()
    {
        // The beat has to run first, because it sets the _pulse that the glow below is made of.
        Beat();
        Ring();
        if (Sniffs() && !Around.IsOver && Around.Now >= NextSound)
        {
            NextSound = Around.Now + Uniform(1.1f, 2.1f);
            Around.SoundWithin(18.0f, "listener.sniff", Parts.Head->Position(), 0.75f, {0.92f, 1.06f});
        }
        // Between beats the glow rests at 0.18. A fresh beat lifts it to 0.6, or to 0.78 when it
        // hunts with a full lean.
        float glow = 0.18f + _pulse * ((0.6f + 0.18f * _lean) * (Around.Calm ? 0.8f : 1.0f) - 0.18f);
        glow = Lerp(glow, Around.Calm ? 0.95f : 0.86f + 0.14f * Around.Wave(29.0f), _blaze);
        // The boom can only brighten: full light for 0.1 seconds, then down to 0.25 at 0.9, unless
        // the heart shines brighter.
        return _boomFor >= 0.0f ? std::max(glow, 1.0f - 0.75f * SmoothStep((_boomFor - 0.1f) / 0.8f)) : glow;
    }

    void Beat()
    {
        _beatIn -= Around.Dt;
        if (_beatIn <= 0.0f && !Around.IsOver)
        {
            // The order decides: a charge beats fastest even if it is not fully out, and being
            // half buried outranks sniffing. Otherwise the lean shortens the pause from 1.2 to 0.6
            // seconds.
            const float every = Charges() ? 0.42f : _rise < 1.0f ? 1.6f : Sniffs() ? 0.9f : 1.2f - 0.6f * _lean;
            _beatIn = every * Uniform(0.96f, 1.04f);
            _pulse = 1.0f;
            _secondIn = 0.19f;
            const float pitch = Hunts() ? 1.06f : 1.0f;
            if (Around.Near(Feet(), 30.0f))
                Hum.Beat(*Parts.Chest, "listener.heartbeat", Hunts() ? 0.85f : 0.65f, {pitch * 0.98f, pitch * 1.02f}, {2.5f, 30.0f});
        }
        // The weaker second beat follows 0.19 seconds later. It fires once, since the first test
        // fails as soon as the time has run out.
        if (_secondIn > 0.0f && (_secondIn -= Around.Dt) <= 0.0f)
            _pulse = std::max(_pulse, 0.6f);
        Toward(_pulse, 0.0f, Around.Calm ? 2.5f : 4.2f);
    }

    /// While it draws breath, the air before its mouth shimmers.
    void Ring()
    {
        // The countdown sits last in the test, so it runs only during the first two seconds of a
        // charge.
        if (!Charges() || _chargeFor >= 2.0f || (_ringIn -= Around.Dt) > 0.0f)
            return;
        const float charge = ChargeShare();
        const Vec3 ahead = Place().ForwardAxis();
        // The rings follow ever closer, from 0.32 down to 0.12 seconds apart.
        _ringIn = (0.32f - 0.2f * charge) * (Around.Calm ? 1.6f : 1.0f);
        Around.Rings.Shimmer({.At = Mouth() + ahead * 0.3f, .Facing = ahead, .Drift = ahead * 1.4f, .Life = 0.55f, .From = 0.2f,
                              .To = 0.8f + 0.4f * charge, .Alpha = 0.2f + 0.2f * charge, .Tint = MobColors::ChargeRing});
    }

    bool _gone = false;                 ///< The server has none any more: it sinks by itself.
    float _rise = 1.0f;                 ///< 0 below the ground, 1 out of it.
    float _out = 1.0f;                  ///< The same for its arms, which come later.
    bool _climbs = false;
    Color _dust;                        ///< Colour of the ground it climbs through.
    float _dustIn = 0.0f;               ///< Seconds

    float _chargeFor = -1.0f, _boomFor = -1.0f;    ///< Seconds; below 0: not now.
    // Strength of the heave that the boom sends through chest and head, 0 to 1.
    float _boom = 0.0f;
    float _low = 0.0f, _lean = 0.0f, _rear = 0.0f, _blaze = 0.0f;    ///< How much of each pose it shows: sniffing, hunting, roaring.
    float _stoop = 0.0f;                ///< How low it bends under a ceiling.
    // Share of full walking pace, and the swing of the legs in degrees. Step sets both for the
    // arms and chest.
    float _pace = 0.0f, _swing = 0.0f;
    float _headYaw = 0.0f, _jaw = 0.0f;            ///< Degrees
    Vec3 _heardAt{0.0f};
    // Far enough back that at time 0 nothing seems to have been heard.
    double _heardTime = -10.0;

    float _beatIn, _secondIn = 0.0f, _ringIn = 0.0f;    ///< Seconds
    // Brightness of the last heartbeat, 1 when fresh and falling to 0.
    float _pulse = 0.0f;
};

}

std::unique_ptr<MobView> Kinds::Listener(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<ListenerView>(around, mob);
}

}
