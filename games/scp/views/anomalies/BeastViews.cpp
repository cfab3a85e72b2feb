#include "games/scp/anomalies/Beasts.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/site/SiteMap.h"
#include "games/scp/views/anomalies/AnomalyView.h"
#include "platform/logic/Flat.h"

// Those on claws and wings.
namespace Zuvo::Games::Scp
{

using namespace Platform;
using Platform::Logic::Flat::DistanceXZ;

namespace
{

class VoicesView final : public ModelView<VoicesModel>
{
public:
    using ModelView::ModelView;

private:
    void Move() override
    {
        const bool hunts = Now.State == VoicesTraits::Hunting;
        const float step = std::sin(1.3f * Phase), swing = 30 * step * std::min(Speed / 2, 1.0f), t = Time();
        for (size_t i = 0; i < It.Legs.size(); ++i)
            Pose(It.Legs[i], i == 0 || i == 3 ? swing : -swing, 14);
        Pose(It.Head, Now.State == VoicesTraits::Searching ? Vec3(22, 25 * std::sin(4 * t), 0) : Vec3(8, 0, 0), 6);
        Pose(It.Tail, {-8, 18 * std::sin(1.7f * t), 0}, 4);
        Jaw = std::max(Jaw - 0.8f * Delta(), 0.0f);
        Pose(It.Jaw, 34 * Jaw + (hunts ? 8.0f : 0.0f), 12);
        It.Body->SetLocalPosition({0, 0.95f + 0.04f * std::abs(step), 0});
        hunts ? Idle("step", 0, 0.5f, 1.3f, 0.32f, 24) : Idle("scp939.growl", 1, 0.6f, Any(0.85f, 1.05f), Any(6, 12), 24);
    }
};

class ReptileView final : public ModelView<ReptileModel>
{
public:
    using ModelView::ModelView;

private:
    void Move() override
    {
        if (Now.Param != _doses)
            ReptileModel::ShowDoses(It, _doses = Now.Param);
        const bool hunts = Now.State == ReptileTraits::Hunting, bashes = Now.State == ReptileTraits::Bashing;
        const bool dissolves = Now.State == ReptileTraits::Dissolving;
        const float step = std::sin(0.7f * Phase), swing = 26 * step * std::min(Speed / 2, 1.0f), t = Time();
        Rise(It.Body, dissolves ? 0.35f : 0.95f + 0.05f * std::abs(step), dissolves ? 2 : 6);
        for (size_t i = 0; i < It.Legs.size(); ++i)
            Pose(It.Legs[i], i == 0 || i == 3 ? swing : -swing, 10);
        for (size_t i = 0; i < It.Tail.size(); ++i)
            Pose(It.Tail[i], {0, (10 + 6 * static_cast<float>(i)) * std::sin(1.6f * t - 0.7f * static_cast<float>(i)), 0}, 5);
        Jaw = std::max(Jaw - 1.5f * Delta(), 0.0f);
        const float open = hunts || bashes                       ? 12.0f
                           : Now.State == ReptileTraits::Eating ? 8 + 22 * std::abs(std::sin(5 * t))
                                                                 : 2.0f;
        Pose(It.Jaw, std::max(40 * Jaw, open), 12);
        Pose(It.Head, {bashes ? 18 * std::abs(std::sin(7 * t)) : hunts ? -6 : 8, 12 * std::sin(0.6f * t), 0}, 6);
        if (!Due() || Near() > 30)
            return;
        if (dissolves)
            Idle("scp106.hiss", 1, 0.9f, 0.7f, 0.8f, 31);
        else if (hunts || bashes)
        {
            OpenJaw(1);
            Idle("scp682.roar", 1.2f, 0.9f, Any(0.9f, 1.05f), Any(5, 8), 31);
        }
        else if (Speed > 0.3f)
            Idle("step.heavy", 0, 0.7f, 0.7f, 1.1f - 0.6f * Clamp01(Speed / 4), 31);
        else
            WaitFor(0.5f);
    }

    int _doses = -1;
};

class JumperView final : public ModelView<JumperModel>
{
public:
    using ModelView::ModelView;

private:
    void Place() override
    {
        GlideTo(Now.Position(), 0, 2.5f);    // only when it has leapt
        Follow();
    }
    void Move() override
    {
        for (size_t i = 0; i < It.Legs.size(); ++i)
        {
            // Even at rest no two legs are still together
            const float n = static_cast<float>(i), swing = 24 * std::sin(0.9f * n + 3 * Phase) * std::min(Speed / 4, 1.0f) +
                                                           5 * std::sin(2.1f * n + 0.8f * Time());
            Pose(It.Legs[i], {swing, 0, (i % 2 ? 1.0f : -1.0f) * (55 + 0.3f * std::abs(swing))}, 18);
        }
        Pose(It.Head, {0, 10 * std::sin(3.1f * Time()), 0}, 6);
        if (Speed > 0.5f)
            Idle("scp372.skitter", 0.4f, 0.5f, Any(0.9f, 1.2f), 0.22f, 14);
    }
};

class ProwlerView final : public ModelView<ProwlerModel>
{
public:
    using ModelView::ModelView;

private:
    bool Is(uint8_t state) const { return Now.State == state; }

    void Move() override
    {
        const bool charges = Is(ProwlerTraits::Charging), roars = Is(ProwlerTraits::Roaring),
                   smashes = Is(ProwlerTraits::Smashing);
        const float pace = Clamp01(Speed / 3), step = std::sin(1.1f * Phase), t = Time();
        Rise(It.Body, (roars ? 1.25f : smashes ? 1.45f : 1.0f) - (charges ? 0.08f : 0.0f) + pace * std::abs(step) * 0.04f, 6);
        Pose(It.Body, {charges ? 6 : roars ? -28 : smashes ? -48 : 0, 0, 2 * step * pace}, roars || smashes ? 7 : 5);
        Jaw = std::max(Jaw - 1.2f * Delta(), 0.0f);
        HangForelegs(roars || smashes);
        roars || smashes ? Rear(smashes) : Walk((charges ? 38.0f : 24.0f) * step * pace);
        if (Is(ProwlerTraits::Listening))
            Pose(It.Head, {4 * std::sin(5 * t) - 12, 35 * std::sin(1.7f * t), 0}, 6);
        else
            Pose(It.Head, {roars ? 12 : smashes ? -20 : charges ? 10 : 4, 8 * std::sin(0.5f * t), 0}, 6);
        Speak();
    }
    /// Forelegs hang from the root, so that paws stay on the floor. When it rears, they go up with its chest.
    void HangForelegs(bool rears)
    {
        for (size_t i = 0; i < 2; ++i)
        {
            const Vec3 shoulder = _shoulder * Vec3(i == 0 ? 1 : -1, 1, 1);
            const Vec3 at = rears ? It.Body->LocalPosition() + It.Body->LocalRotation() * shoulder : _chest + shoulder;
            It.Legs[i]->SetLocalPosition(Approach(It.Legs[i]->LocalPosition(), at, 10, Delta()));
        }
    }
    /// On its hind legs: to roar, or to strike at lamps.
    void Rear(bool smashes)
    {
        const float strike = smashes ? 35 * std::sin(9 * Time()) : 0.0f, reach = smashes ? -95.0f : -55.0f;
        Pose(It.Legs[0], reach + strike, 10);
        Pose(It.Legs[1], reach - strike, 10);
        Pose(It.Legs[2], 18, 8);
        Pose(It.Legs[3], 18, 8);
        Pose(It.Jaw, smashes ? std::max(30 * Jaw, 3.0f) : 38.0f, 12);
    }
    void Walk(float swing)
    {
        for (size_t i = 0; i < It.Legs.size(); ++i)
            Pose(It.Legs[i], i == 0 || i == 3 ? swing : -swing, 10);
        Pose(It.Jaw, std::max(30 * Jaw, Is(ProwlerTraits::Charging) ? 14.0f : Is(ProwlerTraits::Listening) ? 6.0f : 3.0f), 12);
    }
    void Speak()
    {
        if (!Due() || Near() > 28)
            return;
        if (Is(ProwlerTraits::Listening))
        {
            WaitFor(Any(1.2f, 2.2f));
            return Sound("scp432.snuff", 1.2f, 0.75f, Any(0.9f, 1.1f));
        }
        if (Speed <= 0.3f)
            return WaitFor(0.4f);
        WaitFor(0.75f - 0.47f * Clamp01(Speed / 6));
        Sound("scp432.step", 0, Is(ProwlerTraits::Charging) ? 1.0f : 0.75f, Any(0.85f, 1.05f));
        if (Is(ProwlerTraits::Stalking) && Any(0, 1) < 0.12f)
            Sound("scp432.growl", 1.2f, 0.7f, Any(0.9f, 1.05f));
    }

    const Vec3 _chest = It.Body->LocalPosition(), _shoulder = It.Legs[0]->LocalPosition() - _chest;    ///< At rest.
};

class BreederView final : public ModelView<BreederModel>
{
public:
    BreederView(Object& parent, const AnomalyNet& net) : ModelView(parent, net) { It.Root->SetLocalScale(Vec3(Size())); }

private:
    static constexpr uint8_t Unknown = 255;

    /// Grows up while one looks away.
    float Size() const { return 0.55f + 0.37f * Clamp01(static_cast<float>(Now.Param - 140) / 115.0f); }

    void Legs(float thighL, float thighR, float shinL, float shinR, float rate)
    {
        Pose(It.ThighL, thighL, rate);
        Pose(It.ThighR, thighR, rate);
        Pose(It.ShinL, shinL, rate);
        Pose(It.ShinR, shinR, rate);
    }
    void Wings(float spread, float rate)
    {
        Pose(It.WingL, {0, 0, -spread}, rate);
        Pose(It.WingR, {0, 0, spread}, rate);
    }
    void Upper(float body, float neck, float head, float jaw, float rate, float tilt = 0.0f)
    {
        Pose(It.Body, body, rate);
        Pose(It.Neck, neck, rate);
        Pose(It.Head, {head, 0, tilt}, rate);
        Pose(It.Jaw, jaw, rate + 4);
    }
    void Move() override
    {
        const float size = Size(), pace = Clamp01(Speed / 2), phase = 1.6f * Phase / size, step = std::sin(phase);
        const float bob = 0.05f * pace * std::abs(step), swing = 30 * pace * step, t = Time();
        Scale(It.Root, Vec3(size), 1);
        if (Now.State == BreederTraits::Hunting && _was != Now.State && Near() < 30)
            Sound("scp3199.screech", 2.4f * size, 1, Any(0.95f, 1.1f) / size);
        _was = Now.State;
        if (Now.State != BreederTraits::Roaming)
            _spin = 0.0f;
        switch (Now.State)
        {
        case BreederTraits::Hunting:
        {
            const float leap = 1.5f * swing;
            Rise(It.Hips, 1.1f + bob, 10);
            Upper(24, 62, -80, 28, 10);
            Legs(leap - 25, -25 - leap, 50 + 1.1f * std::max(0.0f, -leap), 50 + 1.1f * std::max(0.0f, leap), 20);
            Wings(24 + 0.8f * std::abs(swing), 16);
            return Idle("step.heavy", 0, 0.7f, Any(1.05f, 1.2f) / size, 0.26f * size, 26);
        }
        case BreederTraits::Bashing:
        {
            const float blow = std::sin(9 * t);
            Rise(It.Hips, 1.08f, 10);
            Upper(30 + 14 * blow, 40 + 22 * blow, -50, 36, 18);
            Legs(-35, -15, 60, 45, 10);
            return Wings(50 + 20 * blow, 18);
        }
        case BreederTraits::Eating:
        {
            const float peck = std::sin(7 * t);
            Rise(It.Hips, 1.06f, 6);
            Upper(30, 110 + 12 * peck, -30, 35 * std::abs(peck), 10);
            Legs(-30, -30, 58, 58, 8);
            return Wings(10, 6);
        }
        case BreederTraits::Laying:
            Rise(It.Hips, 0.73f, 4);
            Upper(-18, -4, 10, 18, 4, 12 * std::sin(3 * t));
            Legs(-72, -72, 120, 120, 4);
            return Wings(40, 4);
        default: Roam(1.18f + bob, 10 * pace * std::sin(2 * phase), swing, size);
        }
    }
    void Roam(float height, float nod, float swing, float size)
    {
        Rise(It.Hips, height, 8);
        Pose(It.Body, 6, 6);
        Pose(It.Neck, 12 + nod, 12);
        if (_spin > 0.0f)    // all the way round, as no neck should
        {
            _spin += 300 * Delta();
            It.Head->SetLocalRotation(Euler(-12 - nod, _spin, 0));
            _spin = _spin >= 360 ? 0.0f : _spin;
        }
        else
        {
            if (Any(0, 1) < 0.08f * Delta())
                _spin = 0.01f;
            Pose(It.Head, {-12 - nod, 40 * std::sin(0.6f * Time() + Seed), 0}, 4);
        }
        Pose(It.Jaw, 0, 9);
        Legs(swing - 25, -25 - swing, 50 + 1.2f * std::max(0.0f, -swing), 50 + 1.2f * std::max(0.0f, swing), 14);
        Wings(8, 6);
        Idle("scp3199.cluck", 2.4f * size, 0.55f, Any(0.9f, 1.1f) / size, Any(3, 7), 22);
    }

    uint8_t _was = Unknown;
    float _spin = 0.0f;    ///< Degrees of a full turn of the head.
};

class SkeletonView final : public ModelView<AllosaurModel>
{
public:
    using ModelView::ModelView;

private:
    void Legs(float left, float right, float rate, float fold)
    {
        Pose(It.ThighL, left - 12 - fold, rate);
        Pose(It.ThighR, right - 12 - fold, rate);
        Pose(It.ShinL, 34 + 1.1f * std::max(0.0f, -left) + 1.9f * fold, rate);
        Pose(It.ShinR, 34 + 1.1f * std::max(0.0f, -right) + 1.9f * fold, rate);
    }
    void Tail(float sway, float lift, float rate)
    {
        for (size_t i = 0; i < It.Tail.size(); ++i)
            Pose(It.Tail[i], {(i == 0 ? 4 : -4) + lift, sway * std::sin(1.4f * Time() - 0.8f * static_cast<float>(i)), 0}, rate);
    }
    void Upper(float body, float neck, float head, float jaw, float rate)
    {
        Pose(It.Body, body, rate);
        Pose(It.Neck, neck, rate);
        Pose(It.Head, head, rate);
        Pose(It.Jaw, jaw, 2 * rate);
    }
    void Arms(float reach, float rate)
    {
        Pose(It.ArmL, -reach, rate);
        Pose(It.ArmR, -reach, rate);
    }
    void Move() override
    {
        const float pace = Clamp01(Speed / 2.5f), step = std::sin(1.1f * Phase), bob = 0.06f * pace * std::abs(step),
                    swing = 28 * step * pace, t = Time();
        Jaw = std::max(Jaw - 0.7f * Delta(), 0.0f);
        switch (Now.State)
        {
        case SkeletonTraits::Hunting:
            Rise(It.Hips, 1.45f + bob, 8);
            Upper(12, 58, -56, 30 * Jaw + 28 * std::abs(std::sin(9 * t)), 8);
            Legs(1.5f * swing, -1.5f * swing, 16, 0);
            Arms(50, 8);
            Tail(5, 6, 8);
            return Idle("scp250.step", 0, 0.85f, Any(0.9f, 1.05f), 0.34f, 30);
        case SkeletonTraits::Bashing:
        {
            const float blow = std::sin(8 * t);
            Upper(16 + 10 * blow, 64 + 14 * blow, -50, 30, 16);
            Legs(-10, 14, 10, 0);
            return Tail(10, 8, 10);
        }
        case SkeletonTraits::Feeding:
        {
            const float bite = std::sin(5 * t);
            Upper(18, 96 + 8 * bite, -40, 30 * std::abs(bite), 7);
            Legs(-6, 6, 6, 8);
            return Tail(8, 10, 6);
        }
        case SkeletonTraits::Dormant: return Sleep();
        default:
            Rise(It.Hips, 1.55f + bob, 4);
            Pose(It.Body, 4, 4);
            Pose(It.Neck, 38 + 6 * pace * std::sin(2.2f * Phase), 6);
            Pose(It.Head, {-38, 25 * std::sin(0.5f * t), 0}, 3);
            Pose(It.Jaw, 42 * Jaw, 10);
            Legs(swing, -swing, 10, 0);
            Arms(30, 4);
            Tail(14, 0, 4);
            if (pace > 0.2f)
                Idle("scp250.step", 0, 0.6f, Any(0.9f, 1.05f), 0.85f, 22);
        }
    }
    /// A heap of bones, as in a museum's cellar.
    void Sleep()
    {
        Rise(It.Hips, 0.55f, 2);
        Upper(4, 82, -62, 0, 2);
        Legs(0, 0, 2, 68);
        Arms(75, 2);
        for (Object* tail : It.Tail)
            Pose(tail, {-5, 22, 0}, 2);
    }
};

class PotlingView final : public ModelView<PotlingModel>
{
public:
    using ModelView::ModelView;

private:
    bool Is(uint8_t state) const { return Now.State == state; }

    void Place() override
    {
        if (Is(PotlingTraits::Emerging))
            ClimbOut();
        else if (Is(PotlingTraits::Clinging))
            Ride();
        else
            Follow();
    }
    /// Over the rim of the vase, down its side head first, and off.
    void ClimbOut()
    {
        const float gone = static_cast<float>(Now.Param) / 255.0f;
        const Vec3 target = Now.Position(),
                   pot = Scene().Map && Scene().Map->HasPot ? Vec3(Scene().Map->Pot.x, 0, Scene().Map->Pot.z) : target;
        const Vec3 out = (target - pot) * Vec3(1, 0, 1), away = glm::length(out) > 0.01f ? Normalize(out) : Forward;
        Vec3 goal;
        Quat facing = LookRotation(away);
        if (gone < 0.3f)
            goal = pot + away * (0.6f + 0.35f * gone / 0.3f) + Up * 2.42f;
        else if (gone < 0.85f)
        {
            goal = pot + away * 1.15f + Up * (2.3f - 1.85f * (gone - 0.3f) / 0.55f);
            facing = LookRotation(0.25f * away - Up, away);
        }
        else
            goal = Lerp(pot + away * 1.15f + Up * 0.45f, target, (gone - 0.85f) / 0.15f);
        GlideTo(goal, 14, 1e9f);
        TurnTo(facing, 10);
        Speed = 0.0f;
    }
    /// On a back, a shoulder or a leg.
    void Ride()
    {
        struct Seat
        {
            Vec3 Offset, Facing;
        };
        constexpr Seat Seats[] = {
            {{0, 0.98f, -0.27f}, {0, 0, 1}}, {{-0.28f, 1.38f, 0}, {1, 0, 0}}, {{0.21f, 0.5f, 0.08f}, {-1, 0, 0}}};
        Speed = 0.0f;
        const AnomalyScene::Player* host = nullptr;
        float nearest = 2.5f;
        for (const AnomalyScene::Player& player : Scene().Players)
            if (const float away = DistanceXZ(player.Feet, Now.Position()); player.Clung && away < nearest)
                std::tie(host, nearest) = std::pair(&player, away);
        if (!host)
            return GlideTo(Now.Position(), 10, 1e9f);
        const Seat& seat = Seats[Now.Param % 3];
        GlideTo(host->Feet + host->Facing * seat.Offset, 18, 1e9f);
        TurnTo(host->Facing * LookRotation(seat.Facing), 14);
    }

    void Arms(float pitch, float swing, float pace, float lag, float roll, float rate)
    {
        const float t = pace * (Time() + Seed);
        Pose(It.ArmL, {swing * std::sin(t) + pitch, 0, roll}, rate);
        Pose(It.ArmR, {swing * std::sin(t + lag) + pitch, 0, -roll}, rate);
    }
    void Move() override
    {
        const float t = Time() + Seed;
        switch (Now.State)
        {
        case PotlingTraits::Clinging:
            It.Body->SetLocalPosition({Any(-0.008f, 0.008f), Any(-0.008f, 0.008f), 0});
            Pose(It.Body, -10, 10);
            Arms(-95, 35, 17, 1.7f, 22, 20);
            Pose(It.Head, 16 * std::sin(11 * t), 16);
            return Chatter(0.55f, 1.3f);
        case PotlingTraits::Prying:
            It.Body->SetLocalPosition({0, 0.02, 0});
            Pose(It.Body, -6 + Any(-3, 3), 16);
            Arms(-135, 28, 19, 2, 14, 22);
            Pose(It.Head, -8, 8);
            return Idle("scp019.scratch", 0.6f, 0.55f, Any(0.9f, 1.15f), 0.4f, 14);
        case PotlingTraits::Emerging:
            It.Body->SetLocalPosition(Zero);
            Pose(It.Body, 10, 8);
            Arms(-110, 25, 9, 1.6f, 12, 14);
            return Pose(It.Head, {-15, 25 * std::sin(2 * t), 0}, 6);
        default: Scamper(t);
        }
    }
    void Scamper(float t)
    {
        const bool hunts = Is(PotlingTraits::Hunting);
        const float pace = Clamp01(Speed / 3), step = pace * std::sin(3 * Phase);
        It.Body->SetLocalPosition({0, 0.05f * std::abs(step), 0});
        Pose(It.Body, {hunts ? 28 : 12, 0, 4 * step}, 10);
        Pose(It.ArmL, hunts ? Vec3(18 * step - 80, 0, 10) : Vec3(28 * step, 0, 6), hunts ? 14 : 12);
        Pose(It.ArmR, hunts ? Vec3(-80 - 18 * step, 0, -10) : Vec3(-28 * step, 0, -6), hunts ? 14 : 12);
        Pose(It.Head, hunts ? Vec3(-12, 0, 0) : Vec3(4, 45 * std::sin(0.9f * t), 10 * std::sin(0.7f * t)), hunts ? 8 : 4);
        constexpr uint8_t Crumbling = 226;
        const float shake = Now.Param >= Crumbling ? 0.01f : 0.0f;
        It.Root->SetLocalPosition({Any(-shake, shake), 0, Any(-shake, shake)});
        if (hunts)
            Chatter(0.45f, 2.2f);
        else if (Near() < 9)
            Chatter(0.3f, 5);
    }
    /// One at a time, however many there are.
    void Chatter(float volume, float every)
    {
        if (!Due() || Time() < Scene().NextChatter)
            return;
        WaitFor(every * Any(0.8f, 1.3f));
        Scene().NextChatter = Time() + 0.45f;
        if (Near() < 16)
            Sound("scp019.chatter", 0.4f, volume, Any(0.92f, 1.15f));
    }
};

class BeeView final : public ModelView<BeeModel>
{
public:
    using ModelView::ModelView;

private:
    void Place() override
    {
        const Vec3 at = Now.Position();
        GlideTo({at.x, std::max(0.0f, at.y - 0.6f) + 1.3f + 0.05f * std::sin(7 * (Time() + Seed)), at.z}, 12, 4);
        TurnTo(Heading(), 10);
    }
    void Move() override
    {
        const float t = Time() + Seed, beat = 55 * std::sin(95 * t);
        It.WingL->SetLocalRotation(Euler(0, 0, beat));
        It.WingR->SetLocalRotation(Euler(0, 0, -beat));
        It.Body->SetLocalRotation(Euler(8 * std::sin(3 * t), 0, 10 * std::sin(2.3f * t)));
        Idle("scp066.buzz", 0, 0.45f, Any(0.95f, 1.1f), 1.2f, 10);
    }
};

}

std::unique_ptr<AnomalyView> MakeBeastView(Object& parent, const AnomalyNet& net)
{
    switch (net.Kind)
    {
    case AnomalyKind::Voices: return MakeView<VoicesView>(parent, net);
    case AnomalyKind::Reptile: return MakeView<ReptileView>(parent, net);
    case AnomalyKind::Jumper: return MakeView<JumperView>(parent, net);
    case AnomalyKind::Prowler: return MakeView<ProwlerView>(parent, net);
    case AnomalyKind::Breeder: return MakeView<BreederView>(parent, net);
    case AnomalyKind::Skeleton: return MakeView<SkeletonView>(parent, net);
    case AnomalyKind::Potling: return MakeView<PotlingView>(parent, net);
    case AnomalyKind::Bee: return MakeView<BeeView>(parent, net);
    default: return nullptr;
    }
}

}
