#pragma once

#include "base/Random.h"
#include "games/parkour/bot/BotLegs.h"
#include "games/parkour/session/ParkourRunner.h"

namespace Zuvo::Games::Parkour
{

class RunnerAgent;

/// Races like a person of some skill: finds its way from surface to surface, waits for platforms and arms, hesitates, and now and
/// then jumps when it shouldn't. The same user always plays alike.
class ParkourBotPilot final : public Platform::IBotPilot
{
public:
    /// For the local player, or for that one.
    explicit ParkourBotPilot(ParkourRunner& session, Ref<RunnerAgent> whom = {}) : _session(session), _whom(whom) {}

    void Tick(Platform::BotHands& hands, float dt) override;
    std::string Outcome() const override { return _outcome; }

private:
    /// One frame as the bot sees it.
    struct Moment
    {
        Platform::BotHands& Hands;
        Vec3 Position;
        double Clock;       ///< The course's clock.
        double Now;         ///< World time: for its own patience.
        bool Grounded;
    };
    /// A jump onto a surface.
    struct Landing
    {
        Vec3 Point;
        float Flight;       ///< Seconds in the air,
        float Stand;        ///< and then on it, until the next jump.
    };

    RunnerAgent* Me() const;
    void Build(const std::string& userId);
    void SummarizeRace(const RunnerAgent& me);
    void NoticeFallsAndProgress(const Moment& m, int checkpoint);
    void ChooseGoal(const Vec3& goal, int checkpoint, double t);
    void Forget();

    // Ways to get on
    void Run(const Moment& m, const Vec3& goal);
    void Wander(const Moment& m, const Vec3& goal);
    void Unstick(const Moment& m);
    void Hop(const Moment& m, int to, int after);
    void Jump(const Moment& m, const Landing& landing);

    // Thinking a jump through
    void DrawMood(const Surface& from, const Surface& to);
    Landing LandingPoint(const Surface& on, int after, const Vec3& from, double t) const;
    Vec3 TakeoffPoint(const Surface& from, const Surface& to, const Vec3& landing, double t) const;
    bool CanJump(const Surface& to, int after, const Vec3& from, const Landing& landing, double t) const;
    bool CanLeave(const Surface& from, const Surface& to, double since) const;
    float FlightShove(const Vec3& from, const Vec3& to, double t, float flight) const;

    std::string Describe(int surface) const;
    void Trace(const std::string& line) const;

    ParkourRunner& _session;
    const Ref<RunnerAgent> _whom;
    std::string _outcome;

    // Its character
    Random _random;
    float _skill = 0.6f;    ///< 0.2 to 0.95.

    // What it knows of the course
    Course _built;
    std::unique_ptr<Surfaces> _surfaces;
    std::unique_ptr<BotLegs> _legs;

    // Where it wants to go
    int _goalIndex = -1;
    int _goalSurface = -1;
    std::vector<int> _route;

    // The jump it is about to make, or makes
    int _hopTo = -1;
    float _reaction = 0.0f;                  ///< Seconds it takes to see that it can jump.
    bool _mistake = false;
    std::optional<double> _readySince;
    std::optional<double> _waitingSince;
    bool _waiting = false;
    bool _flying = false;
    Vec3 _landAt{0.0f};
    double _landTime = 0.0;

    std::optional<double> _startAt;
    std::optional<Vec3> _lastPosition;
    double _progressAt = 0.0;
    int _falls = 0;
};

}
