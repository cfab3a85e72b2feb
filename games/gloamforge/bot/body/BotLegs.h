#pragma once

#include "games/gloamforge/bot/BotMoment.h"
#include "games/gloamforge/bot/island/BotRoutes.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Takes the bot to places: plans a way, follows it step by step, has what is in the way dug, and notices when it is stuck.
class BotLegs
{
public:
    explicit BotLegs(BotMind& bot) : _bot(bot) {}

    /// On an errand for the job the bot may dig, and gives the job up when there is no way. Whoever flees does neither.
    enum class Errand { Job, Flight };
    /// One frame on the way to a cell, or to within `near` metres of it on the ground. True when it has arrived.
    bool Walk(const Moment& m, const Cell& goal, float near, Errand errand);
    /// The last walk on an errand for the job has arrived. Where it leads is up to the job from there.
    bool HasArrived() const { return _routeEnded; }

    /// The way is planned anew.
    void Forget()
    {
        _path.reset();
        _plan.reset();
    }
    /// As if nothing had been walked yet.
    void StartOver()
    {
        NewGoal();
        _replans = 0;
    }
    /// The errand leads somewhere else now.
    void NewGoal()
    {
        Forget();
        _routeEnded = false;
    }
    /// The bot stands somewhere else at once.
    void Moved(const Vec3& feet, double now);
    void Progress(const Vec3& feet, double now)
    {
        _progressAt = now;
        _progressFrom = feet;
    }
    /// Again with another way; false once too many have failed.
    bool MayReplan()
    {
        Forget();
        return ++_replans <= MaxTries;
    }
    void PlanNotBefore(double time) { _walkRetryAt = std::max(_walkRetryAt, time); }
    /// Has a way, or is still working it out.
    bool HasPath() const { return _path || _plan; }
    /// This frame there was no way.
    bool FailedAt(double now) const { return _walkFailedAt == now; }
    /// Still on the way there, or at least moving.
    bool IsUnderWay(const Moment& m) const { return _path || m.Hands.Move != Zero; }
    /// Whether a cell that is still to be walked through fulfils that.
    template <typename Test>
    bool LeadsThrough(const Test& test) const
    {
        return _path && std::any_of(_path->begin() + static_cast<ptrdiff_t>(std::min(_step, _path->size())), _path->end(),
                                    [&](const PathStep& step) { return test(step.To); });
    }
    bool IsAtGate() const { return _gateLeg.has_value(); }

    // Single steps, without a way
    /// Whether it may step there: on ground, out of lava, off the void. Jumps onto a block.
    bool StepAhead(const Moment& m, const Vec3& way) const;
    bool StepToward(const Moment& m, const Cell& c) const;
    /// Hanging on a block's edge it would wait for ground for ever.
    void GetOffEdge(const Moment& m) const;
    /// The first way that it may step, of that one and those beside it.
    std::optional<Vec3> SafeWay(const Moment& m, const Vec3& away) const;

    static Vec3 Turned(const Vec3& way, float degrees);

    static Cell StandCell(const VoxelGrid& world, const Vec3& feet);

private:
    static constexpr int MaxTries = 3;    ///< Ways on which it may get stuck, for one job.

    /// A way that is being worked out, a bit in each frame.
    struct Plan
    {
        Cell Goal;            ///< Where the bot wants to be,
        Cell Leg;             ///< and where it gets on foot: a gateway, if that is on another isle.
        Errand For;
        bool Possible = true;
        bool operator==(const Plan&) const = default;
    };

    bool IsHome(const Cell& goal, Errand errand) const;
    void StraightOn(const Moment& m, const Cell& goal) const;
    void BeginPlan(const Moment& m, const Cell& goal, float near, Errand errand);
    void BeginSearch(const Moment& m, const Cell& goal, float near, Errand errand);
    void FinishPlan(const Moment& m);
    void NoWay(const Moment& m, const Plan& plan);
    bool IsLongWay() const;
    void RefuseLongWay(const Moment& m);
    bool FallIn(const Moment& m) const;
    bool Follow(const Moment& m, Errand errand);
    void TakeStep(const Moment& m, const PathStep& step, Errand errand);
    void GetUnstuck(const Moment& m, const PathStep& step, Errand errand);
    void InGate(const Moment& m, Errand errand);
    Cell GateFront(const VoxelGrid& world, const Cell& gate) const;
    void GiveUp(const Moment& m, Errand errand);

    BotMind& _bot;
    BotRoutes _routes;

    std::optional<Plan> _plan;
    std::optional<BotRoutes::Route> _path;
    size_t _step = 0;
    bool _pathWhole = true;
    bool _routeEnded = false;
    int _replans = 0;
    double _walkRetryAt = 0.0;        ///< No new way before.
    double _walkFailedAt = -100.0;
    bool _straightOn = false;         ///< There is no way home: straight toward it then.

    // The last place from which it got on
    double _progressAt = 0.0;
    Vec3 _progressFrom = Zero;

    // The way leads into a gateway
    std::optional<Cell> _gateLeg;
    std::optional<double> _inGateSince;
};

}
