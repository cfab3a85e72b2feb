#include <gtest/gtest.h>

#include "base/Random.h"
#include "engine/world/World.h"
#include "games/scp/logic/gen/SiteGen.h"
#include "games/scp/site/looks/SiteShell.h"

using namespace Zuvo;
using namespace Zuvo::Games::Scp;
using namespace Zuvo::Games::Scp::Logic;

namespace
{

SiteMap Generate(std::string_view game, int stage) { return SiteGen::Build(SiteSpec::For(*ScpGames::Find(game), stage)); }

int Shown(const Object& site)
{
    int sum = 0;
    site.ForEach<MeshRenderer>([&](const MeshRenderer& renderer)
    {
        const auto* mesh = renderer.Mesh.get();
        sum += mesh && !mesh->LocalBounds().IsEmpty();
    });
    return sum;
}

}

/// What is switched off because nobody could see it must really be out of sight, also with all doors open.
TEST(SiteShell, HidesOnlyWhatIsBehindWalls)
{
    Random random(7);
    double shown = 0.0;
    int looks = 0;
    for (const ScpGame& game : ScpGames::All)
        for (const int stage : {1, 4, 15})
        {
            const SiteMap map = SiteGen::Build(SiteSpec::For(game, stage));
            for (int i = 0; i < 40 && SiteZones::IsSite(map.Spec.Zone); ++i)
            {
                const Vec3 from(random.Range(0.0f, 9.0f * static_cast<float>(map.CellsX())), 0.0f,
                                random.Range(0.0f, 9.0f * static_cast<float>(map.CellsZ())));
                if (!map.OnFloor(from))
                    continue;
                const std::vector<bool> seen = SiteShell::SeenFrom(map, map.CellAt(from)->Index);
                shown += static_cast<double>(std::ranges::count(seen, true)) / static_cast<double>(seen.size());
                ++looks;
                for (int k = 0; k < 200; ++k)
                {
                    const Vec3 to = from + HeadingVector(random.Range(0.0f, 360.0f)) * random.Range(3.0f, 45.0f);
                    const SiteCell* there = map.CellAt(to);
                    ASSERT_TRUE(!there || seen[static_cast<size_t>(there->Index)] ||
                                !map.ClearLine(from, to, [](int) { return true; }))
                        << game.Id << " " << stage << ": " << from.x << "," << from.z << " sees " << to.x << "," << to.z;
                }
            }
        }
    EXPECT_LT(shown / looks, 0.4) << "and most of a site is";
}

TEST(SiteShell, StandsAroundTheStartAtOnceAndElsewhereSoon)
{
    for (const char* game : {"scp173", "scp087", "scp265", "scp432"})
    {
        const SiteMap map = Generate(game, 20);
        World world;
        const SiteShell whole(world.Create("Whole"), map, false);
        SiteShell growing(world.Create("Growing"), map, true);
        EXPECT_TRUE(whole.CellsBuilt());
        EXPECT_FALSE(growing.CellsBuilt()) << game;
        EXPECT_GT(Shown(growing.Site()), 1) << game;
        for (int frame = 0; frame < 1000 && !growing.CellsBuilt(); ++frame)
            growing.BuildPending();
        EXPECT_EQ(Shown(growing.Site()), Shown(whole.Site())) << game;
    }
}

TEST(SiteShell, FarCellsComeBackForAPhoto)
{
    const SiteMap map = Generate("scp173", 20);
    World world;
    SiteShell shell(world.Create("Site"), map, false);
    Camera& eye = world.Create("Eye").Add<Camera>();
    eye.Far = 45.0f;
    eye.Aspect = 1.5f;
    eye.Owner().SetPosition(map.Spawns.front() + Up * 1.6f);
    shell.Cull(eye);
    const SiteCell& far = map.Cells[static_cast<size_t>(map.ExitCell)];
    ASSERT_FALSE(shell.Near(far.Index));
    EXPECT_FALSE(shell.CellRoot(far.Index).IsActive());

    shell.ShowAround(far.Center(), 20.0f);
    EXPECT_TRUE(shell.CellRoot(far.Index).IsActive());
    shell.EndShowAround();
    EXPECT_FALSE(shell.CellRoot(far.Index).IsActive());
    EXPECT_TRUE(shell.CellRoot(map.SpawnCell).IsActive());
}
