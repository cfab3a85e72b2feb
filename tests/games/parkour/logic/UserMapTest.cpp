/*
 * Takes a small valid starter level and changes one thing at a time to see how the rules, the JSON
 * form, the course built from it and the editor respond. The rules report the first problem as a
 * code and a part index. The same check decides whether a level can become a course, and the
 * editor is expected to keep its parts within those limits. Level supplies a fresh map for each
 * case, so no test depends on another.
 */
#include <gtest/gtest.h>

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include "games/parkour/logic/course/Surfaces.h"
#include "games/parkour/logic/maps/UserCourse.h"
#include "games/parkour/logic/maps/UserMapEditor.h"
#include "games/parkour/logic/maps/UserMapJson.h"

using namespace Zuvo;
using namespace Zuvo::Games::Parkour::Logic;

namespace
{

/// Parts 0 and 2 of the starter are decks, 1 the start, 3 a checkpoint, 4 a deck, 5 the finish.
UserMap Level(const std::function<void(UserMap&)>& change = {})
{
    // The change is applied to a fresh copy; an empty function leaves the starter as it is, which
    // is the valid case the others are measured against.
    UserMap map = UserMapRules::Starter("Level");
    if (change)
        change(map);
    return map;
}

MapPart Mover(float dx, float period)
{
    // Fields not named here keep their defaults. The callers vary only the path and the period,
    // the two things the mover rules weigh against each other.
    return {.T = "mover", .Y = 10, .Z = 20, .W = 3, .H = 1, .D = 3, .Dx = dx, .Period = period};
}

UserMap Parse(const char* json)
{
    return UserMapJson::Parse(boost::json::parse(json));
}

}

TEST(UserMapTest, EveryRuleHasItsCode)
{
    // Every ordered comparison with NaN is false, so a check written as "greater than the limit"
    // would let it through.
    const float nan = std::numeric_limits<float>::quiet_NaN();
    using Change = std::function<void(UserMap&)>;
    // The part is captured by value because the returned function runs after add has ended. The
    // starter has six parts, so whatever is added is part 6.
    const auto add = [](MapPart part) { return Change([part](UserMap& map) { map.Parts.push_back(part); }); };
    // Each case holds a change, the expected code and the part at fault, with -1 for the map as a
    // whole. Many come in pairs around a limit: 32 letters pass and 33 fail, a 12 m path passes
    // with a period of 4.5 and is too fast with 4. Order matters too: 40.25 is also off the
    // half-metre grid but must be reported as out of bounds, and part 2 comes before the fault in
    // part 4. A mover at 35 with a path of 6 ends at 41, so the far end is checked as well.
    const std::tuple<Change, std::string_view, int> cases[] = {
        {{}, "", -1},
        {[](UserMap& m) { m.V = 2; }, "bad_version", -1},
        {[](UserMap& m) { m.Name = "  ab "; }, "bad_name", -1},
        {[](UserMap& m) { m.Name = std::string(33, 'a'); }, "bad_name", -1},
        {[](UserMap& m) { m.Name = std::string(32, 'a'); }, "", -1},
        {[](UserMap& m) { m.Parts.clear(); }, "part_count", -1},
        {[](UserMap& m) { m.Parts.resize(121, m.Parts[0]); }, "part_count", -1},
        {[](UserMap& m) { m.Parts[2].T = "lava"; }, "unknown_part", 2},
        {[](UserMap& m) { m.Parts[2].X = 40.25f; m.Parts[4].T = ""; }, "out_of_bounds", 2},
        {[nan](UserMap& m) { m.Parts[2].Y = nan; }, "out_of_bounds", 2},
        {[](UserMap& m) { m.Parts[2].X = 0.25f; }, "off_grid", 2},
        {[](UserMap& m) { m.Parts[2].X = -39.5f; }, "", -1},
        {[](UserMap& m) { m.Parts[2].W = 20.5f; }, "bad_size", 2},
        {[](UserMap& m) { m.Parts[2].H = 0.75f; }, "bad_size", 2},
        {[](UserMap& m) { m.Parts[2].R = 4; }, "bad_rotation", 2},
        {[](UserMap& m) { m.Parts[1].R = 7; }, "", -1},
        {add(Mover(0, 4)), "bad_path", 6},
        {add(Mover(12.5f, 10)), "bad_path", 6},
        {add(Mover(6, 1.5f)), "bad_timing", 6},
        {add(Mover(12, 4)), "too_fast", 6},
        {add(Mover(12, 4.5f)), "", -1},
        {add({.T = "mover", .X = 35, .Y = 10, .Z = 20, .W = 3, .H = 1, .D = 3, .Dx = 6, .Period = 4}), "out_of_bounds", 6},
        {add({.T = "blinker", .Y = 10, .W = 3, .H = 1, .D = 3, .Period = 3, .On = 0.2f}), "bad_timing", 6},
        {add({.T = "sweeper", .Y = 10, .Len = 3, .Speed = -90}), "", -1},
        {add({.T = "sweeper", .Y = 10, .Len = 3, .Speed = 5}), "bad_sweeper", 6},
        {add({.T = "sweeper", .Y = 10, .Len = 3, .Speed = nan}), "bad_sweeper", 6},
        {[](UserMap& m) { m.Parts[5].T = "spawn"; }, "needs_one_start", -1},
        {[](UserMap& m) { m.Parts.pop_back(); }, "needs_one_finish", -1},
        {[](UserMap& m) { m.Parts.insert(m.Parts.end(), 8, m.Parts[3]); }, "too_many_checkpoints", -1},
        {[](UserMap& m) { std::erase_if(m.Parts, [](const MapPart& p) { return p.T == "platform"; }); }, "no_ground", -1},
    };
    for (int i = 0; const auto& [change, code, part] : cases)
    {
        // No problem is compared as an empty code and part -1, so valid levels share the table
        // with broken ones.
        const auto problem = UserMapRules::Check(Level(change));
        EXPECT_EQ(problem ? problem->Code : "", code) << "case " << i;
        EXPECT_EQ(problem ? problem->Part : -1, part) << "case " << i++;
    }
}

// As JSON

TEST(UserMapTest, ALevelSurvivesItsJourney)
{
    const UserMap map = Level([](UserMap& m)
    {
        m.Name = "پل لرزان";
        m.Parts.push_back(Mover(6, 4.5f));
        m.Parts.push_back({.T = "blinker", .Y = 10, .W = 3, .H = 0.5f, .D = 3, .R = 1, .Period = 3, .On = 0.3f});
        m.Parts.push_back({.T = "sweeper", .Y = 10, .Len = 3, .Speed = -90});
    });
    const std::string text = boost::json::serialize(UserMapJson::ToJson(map));
    EXPECT_EQ(Parse(text.c_str()), map) << text;
    // Pins the order of the members and that Persian letters are written as they are, not as
    // escapes.
    EXPECT_NE(text.find(R"("name":"پل لرزان","parts":[{"t":"platform","x":)"), std::string::npos) << text;
    // 0.3f widened to double reads 0.30000001..., so finding those digits would mean that the
    // number was written without rounding.
    EXPECT_EQ(text.find("0.30000001"), std::string::npos);
}

TEST(UserMapTest, OnlyWhatAKindUsesIsWritten)
{
    // A width set on the start must not reach the JSON, which stays at four members.
    const auto json = UserMapJson::ToJson(Level([](UserMap& m) { m.Parts[1].W = 3; }));
    const auto& marker = json.at("parts").as_array()[1].as_object();
    EXPECT_EQ(marker.size(), 4u);
    // Three decimals are written and exact halves go to the even digit: 0.0625 becomes 0.062 and
    // 0.1875 becomes 0.188. The first pair gives the list its type.
    for (const auto& [value, written] : {std::pair(0.0625f, 0.062), {0.1875f, 0.188}, {0.3f, 0.3}})
        EXPECT_EQ(UserMapJson::ToJson(Level([v = value](UserMap& m) { m.Parts[0].X = v; })).at("parts").at(0).at("x").to_number<double>(),
                  written);
}

TEST(UserMapTest, StrangersMayWriteAnything)
{
    // Only a root that is no object is refused by throwing; everything below is read as far as it
    // makes sense.
    for (const char* json : {"[]", "3", "null", "\"map\""})
        EXPECT_THROW(Parse(json), std::invalid_argument) << json;

    // Values of the wrong type fall back to the defaults, and 1.0 is not accepted as a version.
    // Too large a version is held at the largest int. Entries of parts that are no objects are
    // dropped, while objects stay even if nothing in them is usable. Rotations round halves to
    // even, so 1.5 and 2.5 both give 2 and -0.5 gives 0.
    const std::pair<const char*, UserMap> cases[] = {
        {"{}", {0, "", {}}},
        {R"({"v": 1.0, "name": 5, "parts": {}})", {0, "", {}}},
        {R"({"v": 99999999999999, "name": null})", {std::numeric_limits<int>::max(), "", {}}},
        {R"({"v": 1, "parts": [null, 7, {"t": "spawn", "x": "3", "y": true, "z": null}, []]})", {1, "", {{.T = "spawn"}}}},
        {R"({"v": 1, "parts": [{"r": 1.5}, {"r": 2.5}, {"r": -0.5}, {"r": "1"}, {"t": 4}]})", {1, "", {{.R = 2}, {.R = 2}, {}, {}, {}}}},
    };
    for (const auto& [json, expected] : cases)
        EXPECT_EQ(Parse(json), expected) << json;

    // Numbers beyond every type are read as far out, never as something playable
    const UserMap huge = Parse(R"({"v": 1, "name": "Huge", "parts": [{"t": "platform", "x": 1e300, "y": -1e300, "r": 1e300, "w": 1e39}]})");
    EXPECT_EQ(UserMapRules::Check(huge)->Code, "out_of_bounds");
    // The values must stay finite as floats, and the rotation must stay beyond 3, so that the
    // rules can still reject them.
    EXPECT_TRUE(std::isfinite(huge.Parts[0].X) && huge.Parts[0].R > 3);
}

// As a course

TEST(UserMapTest, ALevelBecomesACourse)
{
    const auto course = std::make_shared<CourseLayout>(UserCourse::From(Level([](UserMap& m)
    {
        m.Name = " Level ";
        // The reference is good only until the next push_back, which may move the parts, so the
        // lift has to be finished before the sweeper is added.
        MapPart& lift = m.Parts.emplace_back(Mover(0, 4));
        lift.Dy = -4;
        lift.W = 4;
        lift.R = 1;
        m.Parts.push_back({.T = "sweeper", .Y = 10.5f, .Z = 14, .Len = 3, .Speed = -90});
    })));
    EXPECT_EQ(course->Name, "Level");
    // The lift's centre drops from 10 to 6 and its top is half a metre higher, so 6.5 - 8 = -1.5.
    EXPECT_EQ(course->KillHeight(), -1.5f) << "8 m below the lift's lowest top";
    // A quarter turn swaps width and depth: 4 by 3 becomes 3 by 4.
    EXPECT_EQ(course->Movers[0].Size, Vec3(3, 1, 4));
    EXPECT_EQ(course->Sweepers[0].Pivot.y, 11.3f);
    EXPECT_EQ(course->Definition.Validate(), std::vector<std::string>());
    // The start sits at index 0 of the definition and is not counted, so the level's only
    // checkpoint is number 1.
    EXPECT_EQ(course->CheckpointCount(), 1);
    EXPECT_FLOAT_EQ(course->Definition.Checkpoints[1].MinSecondsFromPrevious, 0.45f);
    EXPECT_EQ(course->LegStartedAt(1), 0);
    for (const Vec3& spawn : course->SpawnPoints)
        EXPECT_EQ(RouteProblem(course, spawn, JumpRules::Design()), std::nullopt);

    // Without a finish the rules fail, and no course is made.
    EXPECT_THROW(UserCourse::From(Level([](UserMap& m) { m.Parts.pop_back(); })), std::invalid_argument);
}

// In the editor

TEST(UserMapTest, RunnersLineUpWhereThereIsGround)
{
    const auto places = [](float width, float start)
    {
        // Varies the width of the first deck and lifts the start above it; only the number of
        // spawn points is of interest.
        return UserCourse::From(Level([&](UserMap& m) { m.Parts[0].W = width; m.Parts[1].Y += start; })).SpawnPoints.size();
    };
    EXPECT_EQ(places(10, 0), 8u);
    EXPECT_EQ(places(2, 0), 4u) << "two abreast";
    EXPECT_EQ(places(10, 5), 1u) << "a start in the air is nobody's fault but its maker's";
}

TEST(UserMapTest, EditsLandOnTheGrid)
{
    // Halves go away from zero here, unlike in the JSON: 0.25 becomes 0.5 and -0.25 becomes -0.5.
    for (const auto& [v, snapped] : {std::pair(0.25f, 0.5f), {-0.25f, -0.5f}, {0.74f, 0.5f}, {0.75f, 1.0f}, {1.24f, 1.0f}})
        EXPECT_EQ(UserMapEditor::Snap(v), snapped);

    UserMapEditor editor(Level());
    // Add returns the index of the new part. The z of 300 is pulled back to 220, so even a
    // careless click leaves a valid level.
    const int mover = editor.Add("mover", 20.2f, 300), blinker = editor.Add("blinker", 20, 20), arm = editor.Add("sweeper", 0, 14);
    EXPECT_EQ(editor.Problem(), std::nullopt);
    EXPECT_EQ(editor.Map().Parts[mover].Z, 220);
    EXPECT_EQ(editor.Map().Parts[arm].Y, 10.5f) << "on the deck";
    // Change corrects what the callback leaves behind: the rotation wraps from -1 to 3 and the
    // width stops at 20.
    editor.Change(mover, [](MapPart& p) { p.Period = 2.25f, p.R = -1, p.W = 99; });
    editor.Change(blinker, [](MapPart& p) { p.On = 0.625f; });
    editor.Change(arm, [](MapPart& p) { p.Speed = -95; });
    EXPECT_EQ(editor.Map().Parts[mover].Period, 2);
    EXPECT_EQ(editor.Map().Parts[mover].R, 3);
    EXPECT_EQ(editor.Map().Parts[mover].W, 20);
    EXPECT_FLOAT_EQ(editor.Map().Parts[blinker].On, 0.6f);
    EXPECT_EQ(editor.Map().Parts[arm].Speed, -100);
    editor.Rotate(mover);
    EXPECT_EQ(editor.Map().Parts[mover].R, 0);
}

TEST(UserMapTest, StartAndCheckpointsStayOnTheirDecks)
{
    UserMapEditor editor(Level());
    // Reads the map anew on each call, since every edit may move the marker.
    const auto height = [&](int i) { return editor.Map().Parts[i].Y; };
    const float deck = height(1);
    const int tower = editor.Add("platform", 15, 5);
    editor.Change(tower, [&](MapPart& part) { part.Y = deck + 1.0f; });    // its top: 1.5 m above the deck
    editor.Move(1, 15, 5);
    EXPECT_EQ(height(1), deck + 1.5f) << "dragged onto a higher deck";
    // Raising a deck carries the start standing on it: 1 + 2 for the centre and 0.5 to the top
    // make 3.5.
    editor.Change(tower, [](MapPart& part) { part.Y += 2; });
    EXPECT_EQ(height(1), deck + 3.5f) << "its deck was raised";

    // A copy, so that its height can be compared with the one after the edits.
    const MapPart checkpoint = editor.Map().Parts[3];
    const int bridge = editor.Add("platform", checkpoint.X, checkpoint.Z);
    editor.Change(bridge, [](MapPart& part) { part.Y += 5; });
    EXPECT_EQ(height(3), checkpoint.Y) << "a bridge above changes nothing";
}

TEST(UserMapTest, TheEditorForgetsNothing)
{
    UserMapEditor editor(Level());
    // A second start is not added; the index of the present one comes back.
    EXPECT_EQ(editor.Add("spawn", 3, 1), 1) << "there is one start";
    EXPECT_EQ(editor.Add("checkpoint", 0, 30), 6);
    EXPECT_EQ(editor.CheckpointNumber(6), 2);
    // The finish can't be doubled, and -1 says so; a checkpoint can.
    EXPECT_EQ(editor.Duplicate(5), -1);
    EXPECT_EQ(editor.Duplicate(6), 7);
    EXPECT_THROW(editor.Add("lava", 0, 0), std::invalid_argument);
    editor.MarkSaved();
    // The same name and an index that does not exist change nothing, so the saved level must stay
    // clean.
    editor.Rename("Level");
    editor.Remove(99);
    EXPECT_FALSE(editor.Dirty());

    // A drag is one step
    const UserMap before = editor.Map();
    // Records the state once before the drag. The moves pass false to add no steps of their own,
    // so one Undo takes back all twenty.
    editor.Record();
    for (int i = 0; i < 20; ++i)
        editor.Move(0, static_cast<float>(i), 5, false);
    EXPECT_TRUE(editor.Undo());
    EXPECT_EQ(editor.Map(), before);
    EXPECT_TRUE(editor.Redo());
    EXPECT_EQ(editor.Map().Parts[0].X, 19);

    editor.Reset(Level());
    // 61 changes exceed the 60 steps kept, so the oldest is lost and undoing ends at "Level 0"
    // instead of "Level".
    for (int i = 0; i < 61; ++i)
        editor.Rename("Level " + std::to_string(i));
    int steps = 0;
    while (editor.Undo())
        ++steps;
    EXPECT_EQ(steps, 60);
    EXPECT_EQ(editor.Map().Name, "Level 0");
    // A new edit after undoing discards the steps that could have been redone.
    editor.Rename("Anew");
    EXPECT_FALSE(editor.CanRedo());
}
