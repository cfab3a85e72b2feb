#pragma once

#include "games/gloamforge/logic/generation/WorldGen.h"
#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// A flat meadow with one player where nothing comes by itself, so a test sees only what it put there.
class Arena
{
public:
    enum class At { Day, Night };
    static constexpr int Size = 96, Height = 32, Ground = 10;

    static StageSpec Quiet(int stage, At at)
    {
        StageSpec s = StageSpec::For(stage);
        s.ZombiesPerNight = {};
        s.WatchersPerNight = s.DayWatchers = s.FlyersLastNight = s.WailersPerNight = s.SilentNights = s.Animals = 0;
        s.FogPerNight = {};
        s.Nights = 1;
        s.NightSeconds = 10000.0f;
        if (at == At::Night)
            s.FirstDaySeconds = s.DuskSeconds = 0.0f;
        else
            s.FirstDaySeconds = 10000.0f;
        return s;
    }

    explicit Arena(int stage, At at = At::Day, StageWorld world = WorldGen::Flat(Size, Height, Ground))
        : Arena(Quiet(stage, at), std::move(world))
    {
    }
    explicit Arena(const StageSpec& spec, StageWorld world = WorldGen::Flat(Size, Height, Ground))
        : Stage(spec, std::move(world), 1, 5), P(Stage.AddPlayer("me"))
    {
        P.Items.Clear();
        P.Position = Feet(20, 20);
        Stage.Start();
        Run(0.1f);
    }

    CraftStage Stage;
    CraftPlayer& P;
    std::vector<CraftEvent> Told;    ///< since the last `Forget`

    static Vec3 Feet(int x, int z, int y = Ground) { return Cell{x, y, z}.Feet(); }
    void Set(int x, int y, int z, Block b) { Stage.World().Set({x, y, z}, b); }
    void Wall(int x, int z0, int z1, int height = 3, Block b = Block::Stone)
    {
        for (int z = z0; z <= z1; ++z)
            for (int y = 0; y < height; ++y)
                Set(x, Ground + y, z, b);
    }
    void Roof(int x0, int z0, int x1, int z1, int y = Ground + 4)
    {
        for (int z = z0; z <= z1; ++z)
            for (int x = x0; x <= x1; ++x)
                Set(x, y, z, Block::Stone);
    }

    void Run(float seconds)
    {
        for (int left = static_cast<int>(std::round(seconds * 10.0f)); left > 0; --left)
        {
            Stage.Tick(0.1f);
            Hear();
        }
    }
    /// Until it happens; false when it doesn't within that many seconds.
    template <typename What>
    bool RunUntil(float seconds, What what)
    {
        for (int left = static_cast<int>(seconds * 10.0f); left >= 0; --left)
        {
            if (what())
                return true;
            Run(0.1f);
        }
        return false;
    }
    /// Requests tell at once.
    void Hear()
    {
        Told.insert(Told.end(), Stage.Events.begin(), Stage.Events.end());
        Stage.ClearEvents();
    }
    void Forget() { Told.clear(); }
    int Count(CraftEventKind kind) const
    {
        return static_cast<int>(std::count_if(Told.begin(), Told.end(), [&](const CraftEvent& e) { return e.Kind == kind; }));
    }
    const CraftEvent* Last(CraftEventKind kind) const
    {
        const auto last = std::find_if(Told.rbegin(), Told.rend(), [&](const CraftEvent& e) { return e.Kind == kind; });
        return last == Told.rend() ? nullptr : &*last;
    }

    Mob& Add(MobKind kind, int x, int z, int y = Ground) { return Stage.Creatures.SpawnForTest(kind, Feet(x, z, y)); }
    void LookAt(const Vec3& at)
    {
        const Vec3 way = at - P.Eye();
        P.Yaw = HeadingOf(way);
        P.Pitch = -std::atan2(way.y, std::hypot(way.x, way.z)) * RadToDeg;
    }
};

}
