#include <gtest/gtest.h>

#include "engine/physics/Physics.h"
#include "games/scp/logic/gen/SiteGen.h"
#include "games/scp/site/SiteSolid.h"
#include "platform/core/ZuvoLayers.h"

using namespace Zuvo;
using namespace Zuvo::Games::Scp;
using namespace Zuvo::Games::Scp::Logic;

namespace
{

/// A stage's site as bodies feel it.
struct Standing
{
    Standing(const ScpGame& game, int stage) : Map(SiteGen::Build(SiteSpec::For(game, stage))) { Solid.Build(Map); }

    bool Blocked(const Vec3& from, const Vec3& to) { return Physics::In(Here).IsBlocked(from, to, Layers::All); }
    void SetDoors(DoorState state)
    {
        for (const SiteDoor& door : Map.Doors)
            Solid.SetDoor(door.Id, state);
    }
    Vec3 Knee(int x, int z) const
    {
        const Vec3 middle = SiteMap::Center(x, z);
        return {middle.x, Map.HeightAt(middle) + 0.4f, middle.z};
    }

    SiteMap Map;
    World Here;
    SiteSolid& Solid = Here.Create("Site").Add<SiteSolid>();
};

bool IsHole(const SiteMap& map, int x, int z)
{
    return map.Stairwell() && map.Stairs->Hole[static_cast<size_t>(map.Index(x, z))];
}

}

/// On every tile of every site: a floor where one can walk, and no way but where the map has one.
TEST(SiteSolidTest, BodiesFeelWhatTheMapSays)
{
    for (const ScpGame& game : ScpGames::All)
        for (const int stage : {1, 14, 30})
        {
            SCOPED_TRACE(testing::Message() << game.Id << " stage " << stage);
            Standing site(game, stage);
            const SiteMap& map = site.Map;
            site.SetDoors(DoorState::Open);
            int wrong = 0;
            for (int z = 1; z < map.D - 1 && wrong < 5; ++z)
                for (int x = 1; x < map.W - 1; ++x)
                {
                    if (!map.Passable(x, z, nullptr) || map.OnPot(x, z))
                        continue;
                    const Vec3 knee = site.Knee(x, z);
                    const auto floor = Physics::In(site.Here).Ray(knee, -Up, 3.0f, Layers::All);
                    const bool carries = floor && std::abs(floor->Distance - 0.4f) < 0.12f;
                    wrong += carries == IsHole(map, x, z);
                    for (const auto& [nx, nz] : {std::pair(x + 1, z), std::pair(x, z + 1)})
                        if (map.At(nx, nz) == Tile::Wall)
                            wrong += !site.Blocked(knee, SiteMap::Center(nx, nz) + Up * knee.y);
                        else if (map.Passable(nx, nz, nullptr))
                            wrong += site.Blocked(knee, site.Knee(nx, nz));
                    if (wrong > 0)
                        ADD_FAILURE() << "at " << x << ", " << z << (carries ? "" : ", where nothing carries");
                    if (wrong >= 5)
                        break;
                }
        }
}

/// Its roads lead on; there is no ground under them.
TEST(SiteSolidTest, NobodyFollowsARoadOutOfTheVillage)
{
    Standing site(*ScpGames::Find("scp265"), 1);
    const VillagePlan& village = *site.Map.Village;
    for (const int exit : village.Exits)
    {
        const Vec3 road = village.Center(exit) + Up, out = VillagePlan::Step(village.Outward(exit));
        EXPECT_TRUE(site.Blocked(road, road + out * 6.0f)) << exit;
    }
}

TEST(SiteSolidTest, DoorsStopWhoTheyShould)
{
    Standing site(*ScpGames::Find("scp173"), 1);
    const auto inner = std::ranges::find_if(site.Map.Doors, [](const SiteDoor& door) { return !door.Gate && !door.Chamber; });
    const Vec3 across = inner->AcrossX ? Forward : Right, middle = inner->Center + Up;
    const auto shut = [&] { return site.Blocked(middle - across, middle + across); };
    EXPECT_TRUE(shut());
    for (const auto& [state, stops] : {std::pair(DoorState::Open, false), std::pair(DoorState::Locked, true),
                                       std::pair(DoorState::Broken, false), std::pair(DoorState::Closed, true)})
    {
        site.Solid.SetDoor(inner->Id, state);
        EXPECT_EQ(shut(), stops) << int(state);
        EXPECT_NE(site.Solid.IsOpen(inner->Id), stops);
    }

    // Before the server's word has come
    const auto yes = [](int) { return true; };
    site.Solid.OpenAhead(inner->Center - across, 2.2f, yes);
    EXPECT_FALSE(shut());
    site.Solid.OpenAhead(inner->Center - across, 2.2f, [](int) { return false; });
    EXPECT_TRUE(shut()) << "somebody holds it";
    site.Solid.SetDoor(inner->Id, DoorState::Locked);
    site.Solid.OpenAhead(inner->Center - across, 2.2f, yes);
    EXPECT_TRUE(shut());
    site.Solid.SetDoor(static_cast<int>(site.Map.Doors.size()), DoorState::Open);
    site.Solid.SetDoor(-1, DoorState::Open);
}
