#pragma once

#include <functional>

#include "games/scp/logic/SiteScript.h"

namespace Zuvo::Games::Scp::Logic
{

/// The anomaly is out, and players can be taken at once. Tests put one anomaly in and see what it does.
struct Encounter : QuietMatch
{
    Encounter(std::string_view game, int stage, int players) : QuietMatch(game, stage, players) { Begin(); }
    Encounter(SiteMap map, int players) : QuietMatch(std::move(map), players) { Begin(); }

    template <class Class, class... Arguments>
    Class& Put(const Vec3& at, Arguments&&... arguments)
    {
        auto anomaly = std::make_unique<Class>(std::forward<Arguments>(arguments)...);
        Class& put = *anomaly;
        put.Position = at;
        put.Id = static_cast<int>(Anomalies.size()) + 1;
        Anomalies.push_back(std::move(anomaly));
        return put;
    }
    SitePlayer& Stand(std::string_view id, const Vec3& at, float yaw = 0.0f)
    {
        SetPose(id, at, yaw, false, false, true, StepSeconds);
        return P(id);
    }
    /// Steps until something holds; false when it doesn't within that time.
    bool Until(float seconds, const std::function<bool()>& holds)
    {
        for (const float end = Time + seconds; Time < end;)
        {
            if (holds())
                return true;
            Tick(StepSeconds);
        }
        return holds();
    }
    /// To the middle of the first blackout.
    void Darken()
    {
        while (!SiteClock::Read(Spec, Elapsed).Blackout)
            Elapsed += 1.0f;
        Elapsed += 2.0f;
        Tick(StepSeconds);
    }
    /// To a moment from which the lights stay on for that many seconds.
    void Daylight(float seconds)
    {
        for (float lit = 0.0f; lit < seconds; Elapsed += 1.0f)
            lit = SiteClock::Read(Spec, Elapsed).Blackout ? 0.0f : lit + 1.0f;
        Elapsed -= seconds;
    }

private:
    void Begin()
    {
        Elapsed = Spec.ReleaseAfter;
        for (SitePlayer& p : Players)
            p.ImmuneUntil = 0.0f;
        Tick(StepSeconds);
    }
};

/// One lit hall without furniture, 80 m wide. A wall with a shut door in it runs north along x = 40, if asked for. Players
/// start in the south-western corner.
struct Hall : Encounter
{
    static constexpr Vec3 Door{40.5f, 0.0f, 40.5f};

    explicit Hall(
        std::string_view game, int players = 1, int stage = 1, bool wall = false,
        const std::function<void(SiteMap&)>& furnish = [](SiteMap&) {})
        : Encounter(Build(game, stage, wall, furnish), players)
    {
    }

private:
    static SiteMap Build(std::string_view game, int stage, bool wall, const std::function<void(SiteMap&)>& furnish)
    {
        SiteMap map(SiteSpec::For(*ScpGames::Find(game), stage));
        for (int z = 1; z < map.Spec.Depth() - 1; ++z)
            for (int x = 1; x < map.Spec.Width() - 1; ++x)
                if (x != 40 || !wall)
                    map.Tiles[map.Index(x, z)] = Tile::Floor;
        for (int i = 0; i < static_cast<int>(map.Cells.size()); ++i)
            map.Cells[i] = {.X = i % map.CellsX(), .Z = i / map.CellsX(), .Index = i, .Kind = RoomKind::Room, .Distance = 5};
        map.Cells[0].Kind = RoomKind::Spawn;
        map.Spawns = {{4.5f, 0.0f, 4.5f}};
        map.AnomalyStart = {60.5f, 0.0f, 60.5f};
        if (wall)
        {
            const int cell = map.CellAt(Door)->Index;
            map.Doors.push_back({.CellA = cell, .CellB = cell, .Center = Door, .Width = 3.0f});
            for (int z = 39; z <= 41; ++z)
            {
                map.Tiles[map.Index(40, z)] = Tile::Door;
                map.DoorAt[map.Index(40, z)] = 0;
            }
        }
        furnish(map);
        return map;
    }
};

}
