/*
 * Checks that a farm survives being written as JSON and read back, that saves of versions 1 to 6
 * still load, and that a spoiled save is refused with the name of what is wrong. Rich and
 * OfVersion build the input: one gives a well-filled farm, the other a current save cut down to
 * the keys an older version had. A reading holds a fault text and an optional farm, so the tests
 * look at the fault before they touch the farm.
 */
#include <gtest/gtest.h>

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include "games/quillnap/logic/farm/FarmJson.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/ScriptedRoom.h"

using namespace Zuvo::Games::Quillnap::Logic;
using boost::json::value;

namespace
{

/// A farm with something in every member.
FarmState Rich()
{
    FarmState farm = FarmState::Fresh();
    farm.Money = 1234.5;
    farm.Speed = 6e17;
    farm.Trails = 7;
    farm.Incubators = 4;
    farm.Rebirths = 2;
    farm.NextPetId = 40;
    farm.Pets.push_back({.Id = 7, .S = "lake.heron", .B = 2, .M = 3, .Z = 1.25, .St = 2});
    farm.Eggs.push_back({.Slot = 3, .S = "lake.heron", .B = 2, .Ready = 1'900'000'000, .K = 7, .Inf = true, .Lum = true});
    farm.Index.emplace_back("lake.heron");
    farm.Items.Crystals = 5;
    farm.Items.Tickets = 2;
    farm.Sakura = farm.Blaster = farm.Lute = true;
    farm.Owed = {"hollow.echo"};
    farm.Mounts.push_back({.Id = 9, .S = "lake.heron"});
    farm.Echo = 33;
    // Beyond the 2,147,483,647 of a 32-bit int, so a count narrowed on the way would not come back
    // equal.
    farm.Stats.Hatched = 900'000'000'000;
    return farm;
}

/// As an older game wrote it.
value OfVersion(int version)
{
    FarmState farm = FarmState::Fresh();
    farm.Money = 77.0;
    farm.Eggs.push_back({.Slot = 1, .S = "lake.heron"});
    value save = FarmJson::Write(farm);
    // Erases the keys whose Since is above the version: for version 3, those of 4 and later go.
    const auto drop = [version](value& from, const auto& keys) {
        for (const FarmRules::Key& key : keys)
            if (key.Since > version)
                from.as_object().erase(key.Name);
    };
    if (version > 1)
        drop(save.at("items"), FarmRules::ItemKeys);
    drop(save.at("eggs").at(0), FarmRules::EggKeys);
    // The top level is cut last, because at() throws if the nested member it looks up has already
    // been erased.
    drop(save, FarmRules::TopKeys);
    save.at("v") = version;
    return save;
}

}

TEST(FarmJson, GivesBackTheFarmThatWasWritten)
{
    for (const FarmState& farm : {FarmState::Fresh(), Rich()})
    {
        // Through its text, as it travels.
        const FarmJson::Reading read = FarmJson::Read(boost::json::parse(serialize(FarmJson::Write(farm))));
        // ASSERT leaves the test on a fault, so the next line does not dereference an empty Farm.
        ASSERT_EQ(read.Fault, "");
        EXPECT_EQ(*read.Farm, farm);
    }
}

TEST(FarmJson, KeepsAllThatPlayersCanGather)
{
    ScriptedRoom day(8);
    for (int i = 0; i < 36000; ++i)
    {
        day.Step();
        // Steps 0, 100 and so on up to 35900 make 360 checks of the room.
        if (i % 100 == 0)
            for (const SimPlayer& p : day.Room.Players)
            {
                const FarmJson::Reading read = FarmJson::Read(FarmJson::Write(p.Farm));
                ASSERT_EQ(read.Fault, "") << p.UserId << " at " << day.Room.Now;
                ASSERT_EQ(*read.Farm, p.Farm);
            }
    }
}

TEST(FarmJson, OldSavesLoadAndAreWrittenAsNewOnes)
{
    for (int version = 1; version <= 6; ++version)
    {
        const value save = OfVersion(version);
        EXPECT_EQ(FarmJson::VersionOf(save), version);
        const FarmJson::Reading read = FarmJson::Read(save);
        ASSERT_EQ(read.Fault, "") << version;
        EXPECT_EQ(read.Farm->Money, 77.0);
        EXPECT_EQ(read.Farm->Eggs.size(), 1u);
        // Keys an old save lacks must come back with a fresh farm's values, so all six versions
        // end as the same version 6 object. The order of keys does not matter to the comparison.
        EXPECT_EQ(FarmJson::Write(*read.Farm), OfVersion(6).get_object()) << version;
    }
}

TEST(FarmJson, SaysWhatIsWrongWithASave)
{
    // Each row changes one member of a good save. Keys are judged by the version the save states:
    // "echo" is too new for 3, and a version 6 save relabelled 5 has keys too many. Limits follow
    // the version as well, so treadmill 11 fails at 2.
    const struct
    {
        std::string_view Fault;
        int Version;
        std::string_view Key;  ///< member that gets another value, or goes for "gone"
        std::string_view Becomes;
    } cases[] = {
        {"", 6, "v", "6.0"},
        {"v", 6, "v", R"("6")"},
        {"v", 6, "v", "7"},
        {"keys", 6, "v", "gone"},
        {"keys", 6, "v", "5"},
        {"keys", 3, "echo", "0"},
        {"keys", 4, "owed", "gone"},
        {"keys", 6, "pets", R"([{"id":1}])"},
        {"keys", 6, "stats", R"({"hatched":0})"},
        {"money", 6, "money", "null"},
        {"treadmill", 6, "treadmill", "1.5"},
        {"treadmill", 2, "treadmill", "11"},
        {"trails", 6, "trails", "5"},
        {"", 6, "trails", "7"},
        {"pets", 6, "pets", "7"},
        {"pets", 6, "pets", "[3]"},
        {"pets", 6, "pets", R"([{"id":1,"s":"a.b","b":0,"m":0,"z":2.5,"st":0,"eq":true}])"},
        {"pets", 6, "pets", R"([{"id":1,"s":"a.b","b":0,"m":0,"z":1,"st":0,"eq":1}])"},
        {"eggs", 6, "eggs", R"([{"slot":0,"s":"a.b","b":0,"ready":0,"k":0,"inf":"no","lum":false}])"},
        {"eggs", 2, "eggs", R"([{"slot":0,"s":"a.b","b":0,"ready":0,"k":2,"inf":false}])"},
        {"index", 6, "index", "[1]"},
        {"items", 6, "items", "[]"},
        {"sakura", 6, "sakura", "1"},
        {"owed", 6, "owed", "[null]"},
        {"mounts", 6, "mounts", R"([{"id":1,"s":"a.b","b":0,"m":0,"z":1,"st":0,"eq":false}])"},
        {"stats", 6, "stats", "null"},
    };
    for (const auto& [fault, version, key, becomes] : cases)
    {
        value save = OfVersion(version);
        // "gone" is not JSON, so it cannot clash with a value to parse. The assignment below also
        // adds a key the version lacks, as "echo" at 3.
        if (becomes == "gone")
            save.as_object().erase(key);
        else
            save.as_object()[key] = boost::json::parse(becomes);
        const FarmJson::Reading read = FarmJson::Read(save);
        EXPECT_EQ(read.Fault, fault) << key << " " << becomes;
        // A farm is handed out exactly when there is no fault.
        EXPECT_EQ(read.Farm.has_value(), fault.empty()) << key << " " << becomes;
    }
    // Without an object at the top there are no keys to judge, hence a fault of its own.
    for (const value& other : {value(), value("farm"), value(boost::json::array())})
        EXPECT_EQ(FarmJson::Read(other).Fault, "json");
}
