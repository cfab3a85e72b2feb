#pragma once

#include <algorithm>
#include <map>

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/gen/SiteGen.h"
#include "games/scp/logic/match/SiteMatch.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp::Logic
{

inline constexpr float StepSeconds = 0.1f;

/// A match without its anomalies, so that only what a test does can happen.
struct QuietMatch : SiteMatch
{
    QuietMatch(std::string_view game, int stage, int players)
        : QuietMatch(SiteGen::Build(SiteSpec::For(*ScpGames::Find(game), stage)), players)
    {
    }
    QuietMatch(SiteMap map, int players) : SiteMatch(std::move(map), players, 7)
    {
        Anomalies.clear();
        for (int i = 0; i < players; ++i)
            AddPlayer(std::string(1, static_cast<char>('a' + i)), false);
        Start();
    }

    void Run(float seconds)
    {
        for (const float end = Time + seconds; Time < end - 0.001f;)
            Tick(StepSeconds);
    }
    /// Past everybody's immunity, and with the anomaly's door open.
    void RunIn() { Run(4.2f); }
    SitePlayer& P(std::string_view id) { return *Player(id); }
    int Count(SiteEventKind kind) const { return static_cast<int>(std::ranges::count(Events, kind, &SiteEvent::Kind)); }
    const SiteEvent* Last(SiteEventKind kind) const
    {
        const auto e = std::ranges::find(Events.rbegin(), Events.rend(), kind, &SiteEvent::Kind);
        return e == Events.rend() ? nullptr : &*e;
    }
};

/// Players who know the way: they gather the fuses, charge the gate and leave.
class Team
{
public:
    explicit Team(SiteMatch& match, float speed = 5.0f) : _match(match), _stride(speed * StepSeconds) {}
    virtual ~Team() = default;

    void Step()
    {
        Move();
        _match.Tick(StepSeconds);
    }
    /// What the players do between two steps of the match.
    void Move()
    {
        for (SitePlayer& p : _match.Players)
            if (p.Alive())
                Act(p);
            else
            {
                _ways.erase(p.Number);
                _fuses.erase(p.Number);
            }
    }

protected:
    virtual void Act(SitePlayer& p) { Walk(p, GoalOf(p)); }

    /// One step along the way to a goal, looking ahead. False once there, or when no way leads there.
    bool Walk(const SitePlayer& p, const Vec3& goal, bool sprint = false)
    {
        Way& way = _ways[p.Number];
        if (way.Points.empty() || way.Goal != goal)
        {
            const auto open = [&](int door) { return _match.Doors[door] != DoorState::Locked; };
            const auto path = _match.Paths.Find(p.Position, goal, open, SitePath::WholeMap, 0.3f);
            if (!path)
                return false;
            way = {goal, *path, 1};
        }
        Vec3 feet = p.Position;
        for (float left = _stride; left > 0.0f && way.Next < way.Points.size();)
        {
            const Vec3 ahead = way.Points[way.Next] - Vec3(feet.x, 0.0f, feet.z);
            const float length = glm::length(ahead);
            feet += length > left ? ahead * (left / length) : ahead;
            left -= length;
            way.Next += left >= 0.0f;
        }
        const Vec3 moved = feet - p.Position;
        const bool moves = LengthXZ(moved) > 0.001f;
        feet.y = _match.Map.HeightAt(feet);
        _match.SetPose(p.Id, feet, moves ? HeadingOf(moved) : p.Yaw, moves, moves && sprint, true, StepSeconds);
        return moves;
    }

    SiteMatch& _match;

private:
    struct Way
    {
        Vec3 Goal{};
        std::vector<Vec3> Points;
        size_t Next = 1;
    };

    /// The nearest fuse that nobody else is after; the panel once the team has all it needs.
    Vec3 GoalOf(const SitePlayer& p)
    {
        if (p.InPocket)
            return _match.Map.PocketExits[p.PocketExit];
        if (_match.GateOpen)
            return _match.Map.EscapeCenter();
        int missing = _match.Needed - _match.Delivered;
        for (const SitePlayer& other : _match.Players)
            missing -= other.Fuses;
        if (missing <= 0)
            return _match.Map.Panel;

        int& goal = _fuses[p.Number];
        const auto lies = [&](int id) { return std::ranges::find(_match.Items, id, &SiteItem::Id) != _match.Items.end(); };
        if (!lies(goal))
            goal = 0;
        const SiteItem* nearest = nullptr;
        for (const SiteItem& item : _match.Items)
        {
            if (item.Id == goal)
                return item.Position;
            const bool taken = std::ranges::any_of(_fuses, [&](const auto& other) { return other.second == item.Id; });
            if (item.Kind == ItemKind::Fuse && !taken && (nearest == nullptr || Away(p, item) < Away(p, *nearest)))
                nearest = &item;
        }
        if (nearest == nullptr)
            return _match.Map.Panel;
        goal = nearest->Id;
        return nearest->Position;
    }
    static float Away(const SitePlayer& p, const SiteItem& item)
    {
        return Platform::Logic::Flat::DistanceXZ(p.Position, item.Position);
    }

    float _stride;
    std::map<int, Way> _ways;     // by player
    std::map<int, int> _fuses;    // by player: the items that they are after
};

}
