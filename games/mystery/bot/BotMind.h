#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "base/Random.h"
#include "games/mystery/bot/BotMemory.h"
#include "games/mystery/bot/BotSight.h"
#include "games/mystery/logic/StationPlan.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Mystery
{

/// What a bot can ask of the server by itself. Everything else goes through its hands.
class IBotRequests
{
public:
    virtual ~IBotRequests() = default;
    virtual void Say(ChatChannel channel, const Phrase& phrase) = 0;
    virtual void Vote(int target) = 0;
    virtual void Sabotage(SabotageKind kind) = 0;
};

/// Decides what a bot does, crew or saboteur.
class BotMind
{
public:
    BotMind(IBotRequests& requests, uint64_t seed);

    void Think(const BotSight& s, Platform::BotHands& hands);
    /// What somebody else said at the table.
    void Hear(int speaker, const Phrase& phrase, bool isTyped = false);
    /// The task it is at, or none.
    std::string_view Task() const { return _task; }
    /// Seconds since it first roamed.
    float Elapsed() const { return _elapsed; }

private:
    void EnterMeetings(const BotSight& s);
    void Talk(const BotSight& s);
    Phrase Words(const MysteryViewNet& v);
    /// Where it says it was. A saboteur names the place of a task, true or not, but never where it happened.
    int Alibi(const MysteryViewNet& v) const;
    /// Where it says somebody was when it happened, or none. A saboteur makes that up.
    std::optional<int> SceneOf(int seat, const MysteryViewNet& v) const;
    void Vote(const BotSight& s);
    /// Whom it votes for, or none.
    std::optional<int> Choice(const MysteryViewNet& v) const;
    /// Whom it suspects enough by now.
    std::optional<int> Hunch(const MysteryViewNet& v) const;

    void Roam(const BotSight& s, Platform::BotHands& hands);
    void BeSpirit(const BotSight& s, Platform::BotHands& hands);
    void BeSaboteur(const BotSight& s, Platform::BotHands& hands);
    void BeCrew(const BotSight& s, Platform::BotHands& hands);
    /// Nobody there to see it.
    bool IsAlone(const BotSight& s, const Figure& prey) const;
    /// Nobody in its own room: the station notices where a sabotage comes from.
    bool IsUnseen(const BotSight& s) const;
    bool WantsMeeting(const BotSight& s) const;

    // Ways to pass the time
    void DoTasks(const BotSight& s, Platform::BotHands& hands);
    void WorkAt(const BotSight& s, Platform::BotHands& hands, const Spot& spot);
    void Wander(const BotSight& s, Platform::BotHands& hands);
    void Walk(const BotSight& s, Platform::BotHands& hands, const Vec3& target, float stop, bool sprint = false);

    IBotRequests& _requests;
    Random _random;
    BotMemory _memory;
    int _me = 0;    ///< Its seat.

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
    double _restUntil = 0.0;
    std::optional<float> _startLeft;    ///< Match time left when it first roamed.
    float _elapsed = 0.0f;
    float _nextSabotage;
    double _huntsSince = 0.0;           ///< When it could freeze again.
    bool _spiritTalked = false;

    // Meetings
    int _zone = 0;                      ///< Where the last one met it.
    int _alibi = 0;                     ///< Where it was at the newest clue since then.
    int _statueIn = 0;                  ///< The room of the statue it found last; its own may be the next one.
    float _clueAt = 0.0f;               ///< Match time of that clue.
    int _meetings = 0;
    float _metAt = 0.0f;                ///< `Elapsed` at the end of the last one.
    bool _inMeeting = false;
    bool _isAccused = false;
    std::optional<Phrase> _said;        ///< At this table.
    std::optional<double> _talkAt, _voteAt;
    bool _voted = false;
};

}
