#pragma once

#include <functional>
#include <map>
#include <ranges>

#include "games/scp/logic/match/SiteRules.h"
#include "games/scp/session/ScpAgent.h"
#include "games/scp/session/ScpRunner.h"
#include "platform/net/BotCompany.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Scp
{

/// What a bot is about.
enum class Job : uint8_t
{
    None,
    // In every game
    Search, Fuse, Panel, Wait, Lift, Battery, Extinguisher, Flee,
    // In some
    Cupcake, Pocket, Cure, Rest, Regroup, Acid, Free, Escape, Smash, Reboot, Still, Path, Hide, Seal, Case, Egg, Warm, Mirror, Lie, Hold,
    Indoors, Verge,
};

/// A bot as its pilot and its lessons share it: what it sees, what it is about, and how it moves in this step. It sees what its client
/// is sent, as a person's screen does. Distances are metres over ground.
class Bot
{
public:
    explicit Bot(ScpRunner& session);

    /// A new step. False as long as there is no site, or nobody to play.
    bool Begin(Platform::BotHands& hands);

    // What it sees

    ScpRunner& Session;
    Ref<ScpAgent> Me;                       ///< Absent after a lost connection, until the next step.
    Platform::BotHands* Hands = nullptr;    ///< Valid during a step.
    SiteStateNet State;
    ScpPlayerNet Status;          ///< Its own.
    SiteClockReading Clock;
    Vec3 Feet = Zero;
    double Now = 0.0;             ///< World time.
    float Skill = 0.0f;           ///< 0..1, the same for a user in every match.

    const SiteMap& Map() const { return *Session.Map(); }
    const SiteSpec& Spec() const { return Map().Spec; }
    AnomalyKind Game() const { return Session.Game().Kind; }
    Vec3 Eye() const { return Feet + Up * SiteRules::EyeHeight; }
    float DistanceTo(const Vec3& p) const;
    bool IsClear(const Vec3& from, const Vec3& to) const;
    /// Whether nothing hides a point `height` metres above that place.
    bool CanSee(const Vec3& place, float height) const { return IsClear(Eye(), place + Up * height); }
    /// Whether the place lies within `halfAngle` degrees of where it looks.
    bool IsInView(const Vec3& place, float halfAngle) const;
    /// Whether somebody at a place, who faces that way, has the bot within `halfAngle` degrees in front.
    bool IsFacedFrom(const Vec3& place, float yaw, float halfAngle) const;
    bool DoorOpen(int door) const { return Session.DoorOpen(door); }
    bool IsShunned(int cell) const;

    /// The nearest place on the forest's trail.
    Vec3 NearestTrail(const Vec3& from) const;

    /// All that look like it.
    auto Seen(AnomalyKind kind) const
    {
        return std::ranges::subrange(Session.Anomalies.begin(), Session.Anomalies.end()) |
               std::views::filter([kind](const AnomalyNet& a) { return a.Kind == kind; });
    }
    /// The first that looks like it and fits, or none.
    template <typename Fits>
    const AnomalyNet* Find(AnomalyKind kind, const Fits& fits) const
    {
        for (const AnomalyNet& anomaly : Seen(kind))
            if (fits(anomaly))
                return &anomaly;
        return nullptr;
    }
    /// The nearest that looks like it and fits, or none.
    template <typename Fits>
    const AnomalyNet* Nearest(AnomalyKind kind, float within, const Fits& fits) const
    {
        const AnomalyNet* nearest = nullptr;
        for (const AnomalyNet& anomaly : Seen(kind))
            if (const float away = DistanceTo(anomaly.Position()); away < within && fits(anomaly))
            {
                nearest = &anomaly;
                within = away;
            }
        return nearest;
    }
    /// Everybody else who is up and still in the site.
    auto Mates() const
    {
        return std::views::all(Session.Players()) | std::views::filter([this](const ScpAgent* agent)
        {
            return agent != Me.Get() && !agent->Status->Down() && !agent->Status->Escaped();
        });
    }
    /// Infinite, and the bot's own place, when nobody is there.
    float NearestMate(Vec3& at) const;
    /// An item that the team has spotted, or none.
    const ItemNet* Nearest(ItemKind kind, float within) const;

    // What it leaves to people

    Platform::BotCompany Company;
    int Brought = 0;    ///< Fuses that it has put in.

    /// Where to keep company: with the nearest person, or where people come back in. None among bots, none while it is sick, and none
    /// when time runs out and every hand is needed.
    std::optional<Vec3> Companion() const;
    /// It has had its share: the other fuses are people's to bring.
    bool LeavesFuses() const { return HelpsPeople() && Brought + Status.Fuses >= Company.ShareOf(State.Needed); }
    /// The nearest fuse for it to fetch, or none. Those beside a person are theirs.
    const ItemNet* NearestFuse() const;
    /// The nearest cure for it, or none. Those near a sick person are theirs.
    const ItemNet* NearestCure() const;

    // What it is about

    Job Task = Job::None;
    Vec3 Goal = Zero;
    int GoalItem = 0;                 ///< 0: none.
    double Since = 0.0;               ///< It began then.
    int Begun = 0;                    ///< How many jobs it has begun so far.
    Job LostWay = Job::None;          ///< The last job that no way led to,
    double LostWayAt = 0.0;           ///< and when.
    std::map<int, double> Skipped;    ///< Items that it leaves alone, and until when.
    std::map<int, double> Shunned;    ///< Cells that it doesn't search, and until when.

    bool Is(Job job) const { return Task == job; }
    void Begin(Job job, const Vec3& goal, int item = 0);
    /// Begins it, unless the bot is at it already.
    void Take(Job job, const Vec3& goal, int item = 0);
    void Drop() { Task = Job::None; }
    void Drop(Job job);
    /// Gives up what it is about for that many seconds, to try something else first.
    void GiveUp(double seconds);
    /// Lately no way led to that job.
    bool HasLostWay(Job job) const;
    /// Searches elsewhere for that many seconds.
    void Shun(const Vec3& danger, double seconds = 10.0);

    // How it moves in this step

    bool Hush = false;                ///< It doesn't run.
    bool Freeze = false;              ///< It stands still.
    std::optional<Vec3> SneakFrom;    ///< It backs away from there,
    bool RunFrom = false;             ///< in a hurry.

    void LookAt(const Vec3& place);
    void LookAwayFrom(const Vec3& place);
    void BackAwayFrom(const Vec3& place, bool run);
    /// Keeps something out of view that does harm when looked at. Degrees: how close it may come, and how far to turn aside.
    struct Sight
    {
        float HalfAngle, WhileWalking, WhileStanding;
    };
    /// The heading that turns the place out of view; none when it isn't in view.
    std::optional<float> Aside(const Vec3& place, const Sight& sight) const;

    /// Says what it does, when asked to.
    void Log(const std::string& what) const;

private:

    /// There are people, there is time, and it is well: a sick one looks for a cure, or turns where it harms least.
    bool HelpsPeople() const;
    const ItemNet* Nearest(ItemKind kind, float within, const std::function<bool(const ItemNet&)>& counts) const;

    const bool _debug;
};

}
