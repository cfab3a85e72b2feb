#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "base/Random.h"
#include "games/mystery/MysteryWire.h"
#include "games/mystery/logic/StationPlan.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Mystery
{

class MysteryAgent;
class MysteryLocalControls;

/// Plays a whole match like a person, crew or saboteur, and knows no more than one: it sees what its client sees, and acts through
/// the same controls.
class MysteryBotPilot final : public IBotPilot
{
public:
    MysteryBotPilot();

    void Tick(BotHands& hands, float dt) override;
    std::string Outcome() const override;

private:
    /// One frame as the bot sees it.
    struct Moment
    {
        BotHands& Hands;
        float Dt;
        double Now;
        const MysteryViewNet& View;
        MysteryAgent& Me;
        const MysteryLocalControls& Controls;
        Vec3 Position;
        float Elapsed = 0.0f;    ///< Seconds since it first roamed.
    };

    void EnterMeetings(MysteryPhase phase);
    void Talk(const Moment& m);
    void Vote(const Moment& m);

    void Roam(Moment& m);
    void Report(const Moment& m);
    void BeSpirit(const Moment& m);
    void BeSaboteur(const Moment& m);
    void BeCrew(const Moment& m);

    // Ways to pass the time
    void DoTasks(const Moment& m, float strollMin, float strollMax);
    void WorkAt(const Moment& m, const Spot& spot);
    void Wander(const Moment& m);
    void Walk(const Moment& m, const Vec3& target, float stop, bool sprint = false);

    Random _random;

    // Where it goes
    std::optional<Vec3> _goal;
    std::vector<Vec3> _route;
    size_t _next = 0;
    float _repath = 0.0f;
    Vec3 _lastPosition = Zero;
    float _stuck = 0.0f;

    // What it is at
    std::string_view _task;
    double _idleUntil = 0.0;
    std::optional<float> _startLeft;    ///< Match time left when it first roamed.
    float _nextSabotage;
    bool _rangBell = false;
    bool _spiritTalked = false;

    // Meetings
    int _meetings = 0;
    bool _inMeeting = false;
    bool _talked = false;
    std::optional<double> _voteAt;
    bool _voted = false;

    double _nextReport = 0.0;
    bool _listens = false;
    Subscription _listening;
};

}
