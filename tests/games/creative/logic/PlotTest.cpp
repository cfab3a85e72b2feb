#include <gtest/gtest.h>

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include "games/creative/logic/PlotHistory.h"
#include "games/creative/logic/PlotJson.h"
#include "games/creative/logic/PlotRules.h"
#include "games/creative/logic/PlotSync.h"

using namespace Zuvo::Games::Creative::Logic;

namespace
{

PlotOp Place(int id, int x, int y, int z, const std::string& kind = "brick", int rot = 0, const std::string& by = "ada")
{
    return PlotOp::Place({id, x, y, z, kind, rot}, by);
}

/// `count` blocks in cells that are free to build in, with ids from 1 on.
std::vector<PlotBlock> Many(int count, const std::string& kind = "stone")
{
    std::vector<PlotBlock> blocks;
    for (int i = 0; i < count; ++i)
        blocks.push_back({i + 1, i % 35, i / 35 % 12, 10 + i / 420, kind, 0});
    return blocks;
}

/// Several people at one plot.
class PlotTest : public testing::Test
{
protected:
    std::string_view Do(const PlotOp& op)
    {
        const PlotBlock* const there = Plot.Find(op.Block.Id);
        const PlotBlock before = there ? *there : PlotBlock();
        const std::string_view result = Plot.Apply(op, May);
        if (result == OpResults::Ok)
            History.Record(op.By, op, before, Plot);
        return result;
    }
    std::string_view Undo(const std::string& who = "ada") { return History.Undo(who, Plot, May).Result; }
    std::string_view Redo(const std::string& who = "ada") { return History.Redo(who, Plot, May).Result; }

    PlotState Plot;
    PlotHistory History;
    std::string Banned;
    const MayEdit May = [this](const std::string& user) { return user != Banned; };
};

}

TEST_F(PlotTest, RefusesWhatCantStand)
{
    ASSERT_EQ(Do(Place(1, 8, 0, 0)), OpResults::Ok);
    const struct
    {
        PlotOp Op;
        std::string_view Result;
    } cases[] = {
        {Place(0, 1, 1, 1, "brick", 0, "eve"), OpResults::BadOp},
        {Place(2, 1, 1, 1, "brick", 0, ""), OpResults::BadOp},
        {PlotOp::Remove(99, "eve"), OpResults::NotAllowed},
        {Place(2, 40, 1, 1, "Stone", 4), OpResults::UnknownKind},
        {Place(2, 40, 1, 1, "stone", 4), OpResults::BadRotation},
        {Place(2, 1, 12, 1), OpResults::OutOfBounds},
        {Place(2, 1, 1, -1), OpResults::OutOfBounds},
        {Place(2, 35, 1, 1), OpResults::OutOfBounds},
        {Place(2, 9, 5, 1), OpResults::Spawn},
        {Place(1, 1, 1, 1), OpResults::DuplicateId},
        {Place(2, 8, 0, 0), OpResults::Occupied},
        {PlotOp::Rotate(1, 4, "ada"), OpResults::BadRotation},
        {PlotOp::Rotate(2, 1, "ada"), OpResults::NotFound},
        {PlotOp::Remove(2, "ada"), OpResults::NotFound},
        {Place(2, 1, 11, 34), OpResults::Ok},
    };
    Banned = "eve";
    for (const auto& c : cases)
        EXPECT_EQ(Do(c.Op), c.Result) << c.Op.ToString() << ", " << c.Op.Block.ToString();
    EXPECT_EQ(Plot.Count(), 2);
}

TEST_F(PlotTest, KeepsItsLimits)
{
    Plot = PlotState::Load(Many(16, "lantern"));
    EXPECT_EQ(Do(Place(17, 0, 0, 0, "lantern")), OpResults::KindLimit);
    EXPECT_EQ(Do(Place(17, 0, 0, 0, "pumpkin")), OpResults::Ok);
    EXPECT_EQ(Do(PlotOp::Remove(1, "ada")), OpResults::Ok);
    EXPECT_EQ(Do(Place(18, 1, 0, 0, "lantern", 0, "bo")), OpResults::Ok);
    EXPECT_EQ(Undo(), OpResults::KindLimit);
    EXPECT_EQ(Undo(), OpResults::Ok) << "a lantern that can't come back doesn't bar the way to the pumpkin before it";
    EXPECT_EQ(Plot.Find(17), nullptr);

    // What is stored already stays, however much it is
    Plot = PlotState::Load(Many(600));
    EXPECT_EQ(Plot.Count(), 600);
    EXPECT_EQ(Do(Place(601, 0, 0, 0, "glass")), OpResults::Limit);
}

TEST_F(PlotTest, UndoNeverTakesBackWhatOthersDid)
{
    Do(Place(1, 0, 0, 0));
    Do(Place(2, 1, 0, 0));
    Do(PlotOp::Rotate(2, 3, "bo"));
    EXPECT_EQ(Undo(), PlotHistory::Changed);
    EXPECT_EQ(Plot.Find(2)->Rot, 3);
    EXPECT_EQ(Undo(), OpResults::Ok) << "the step before still counts";
    EXPECT_EQ(Plot.Find(1), nullptr);

    Do(PlotOp::Remove(2, "ada"));
    Do(Place(3, 1, 0, 0, "glass", 0, "bo"));
    EXPECT_EQ(Undo(), PlotHistory::Changed);
    EXPECT_EQ(Undo(), PlotHistory::Nothing);
    EXPECT_EQ(Plot.At(1, 0, 0), 3);
}

TEST_F(PlotTest, ABlockThatWasTouchedTwiceGoesBackAllTheWay)
{
    Do(Place(1, 0, 0, 0));
    Do(PlotOp::Rotate(1, 1, "ada"));
    Do(PlotOp::Rotate(1, 2, "bo"));
    EXPECT_EQ(Undo("bo"), OpResults::Ok) << "it is as ada left it";
    Do(PlotOp::Remove(1, "ada"));
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(Undo(), OpResults::Ok);
    EXPECT_EQ(Plot.Count(), 0);
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Redo(), OpResults::Ok);
    EXPECT_EQ(Plot.Find(1)->Rot, 1);
    EXPECT_EQ(Redo(), OpResults::Ok);
    EXPECT_EQ(Plot.Count(), 0);
}

TEST_F(PlotTest, UndoAndRedoWalkTheSameWay)
{
    const PlotBlock roof{7, 2, 1, 3, "roof", 1};
    Do(PlotOp::Place(roof, "ada"));
    Do(PlotOp::Remove(7, "ada"));
    EXPECT_EQ(Undo(), OpResults::Ok);
    ASSERT_TRUE(Plot.Find(7));
    EXPECT_EQ(*Plot.Find(7), roof);
    EXPECT_EQ(Redo(), OpResults::Ok);
    EXPECT_EQ(Plot.Count(), 0);
    EXPECT_EQ(Undo(), OpResults::Ok);
    Do(PlotOp::Rotate(7, 2, "ada"));
    EXPECT_EQ(Redo(), PlotHistory::Nothing) << "a new edit ends what could be redone";
    EXPECT_EQ(Undo(), OpResults::Ok);
    EXPECT_EQ(Plot.Find(7)->Rot, 1);
    EXPECT_EQ(Redo(), OpResults::Ok);
    EXPECT_EQ(Plot.Find(7)->Rot, 2);

    // Without the right to edit the step waits
    Banned = "ada";
    EXPECT_EQ(Undo(), OpResults::NotAllowed);
    Banned = "";
    EXPECT_EQ(Undo(), OpResults::Ok);

    History.Clear();
    for (int i = 0; i < 31; ++i)
        Do(Place(100 + i, i, 0, 20));
    for (int i = 0; i < 30; ++i)
        EXPECT_EQ(Undo(), OpResults::Ok);
    EXPECT_EQ(Undo(), PlotHistory::Nothing);
    EXPECT_EQ(Plot.At(0, 0, 20), 100) << "the oldest of 31 is out of reach";
}

TEST_F(PlotTest, SavesInBatchesAndFollowsWhatIsStored)
{
    PlotSync sync(7);
    for (int i = 0; i < 450; ++i)
        sync.Add(Place(i + 1, i % 35, 5, i / 35 + 2));
    ASSERT_EQ(sync.TakeBatch()->size(), 200u);
    EXPECT_EQ(sync.TakeBatch(), nullptr) << "one at a time";
    sync.Add(Place(1000, 0, 0, 30));
    sync.Failed();
    EXPECT_EQ(sync.PendingCount(), 451u);

    const auto* batch = sync.TakeBatch();
    ASSERT_TRUE(batch);
    EXPECT_EQ(batch->front().Block.Id, 1) << "what failed goes first again";
    EXPECT_FALSE(sync.Saved(8, std::nullopt, EverybodyMay));
    sync.TakeBatch();
    sync.Saved(9, std::nullopt, EverybodyMay);

    // Somebody else's block stands where the last edit wanted to go
    sync.TakeBatch();
    sync.Add(Place(1001, 1, 0, 30));
    sync.Add(Place(1002, 2, 0, 30));
    const auto plot = sync.Saved(12, std::vector<PlotBlock>{{5, 1, 0, 30, "sand", 0}}, EverybodyMay);
    ASSERT_TRUE(plot);
    EXPECT_EQ(plot->At(1, 0, 30), 5);
    EXPECT_EQ(plot->At(2, 0, 30), 1002);
    EXPECT_EQ(sync.Revision(), 12);
    ASSERT_EQ(sync.PendingCount(), 1u);
    EXPECT_EQ(sync.TakeBatch()->front().Block.Id, 1002);
}

TEST(PlotJsonTest, ReadsOnlyWhatCanStand)
{
    const auto blocks = PlotJson::ParseBlocks(boost::json::parse(R"([
        {"id":1,"x":0,"y":0,"z":5,"kind":"brick","rot":2},
        {"id":2.0,"x":1,"y":0,"z":5,"kind":"lantern","rot":0,"extra":[1,2]},
        {"id":3,"x":2,"y":0,"z":5,"kind":"brick"},
        {"id":4,"x":2.5,"y":0,"z":5,"kind":"brick","rot":0},
        {"id":1e300,"x":3,"y":0,"z":5,"kind":"brick","rot":0},
        {"id":18446744073709551615,"x":3,"y":0,"z":5,"kind":"brick","rot":0},
        {"id":"5","x":3,"y":0,"z":5,"kind":"brick","rot":0},
        {"id":6,"x":0,"y":0,"z":5,"kind":"brick","rot":0},
        {"id":1,"x":4,"y":0,"z":5,"kind":"brick","rot":0},
        {"id":7,"x":5,"y":0,"z":5,"rot":0},
        {"id":8,"x":5,"y":0,"z":5,"kind":["brick"],"rot":0},
        {"id":-9,"x":5,"y":0,"z":5,"kind":"brick","rot":0},
        {"id":10,"x":2147483647,"y":2147483647,"z":-2147483648,"kind":"brick","rot":0},
        {"id":11,"x":9,"y":7,"z":0,"kind":"brick","rot":0},
        {"id":12,"x":5,"y":0,"z":5,"kind":"brick","rot":7},
        null, 3, "block", [], {}])"));
    const PlotState plot = PlotState::Load(blocks);
    EXPECT_EQ(boost::json::serialize(PlotJson::WriteBlocks(plot.Blocks())),
              R"([{"id":1,"x":0,"y":0,"z":5,"kind":"brick","rot":2},{"id":2,"x":1,"y":0,"z":5,"kind":"lantern","rot":0}])");
    for (const char* nothing : {"null", "{}", "\"[]\"", "7"})
        EXPECT_TRUE(PlotJson::ParseBlocks(boost::json::parse(nothing)).empty()) << nothing;
}

TEST(PlotJsonTest, EditsArriveAsTheyWereMade)
{
    std::vector<PlotOp> ops = {Place(3, 1, 2, 4, "roof", 1), PlotOp::Rotate(3, 2, "bo"), PlotOp::Remove(3, "ada")};
    ops[0].At = 100.0;
    ops[1].At = 1299.5;
    ops[2].At = 1301.0;
    const boost::json::array sent = PlotJson::WriteOps(ops, 1300.0);
    EXPECT_EQ(boost::json::serialize(sent),
              R"([{"op":"place","id":3,"x":1,"y":2,"z":4,"kind":"roof","rot":1,"by":"ada","ageMs":600000},)"
              R"({"op":"rotate","id":3,"rot":2,"by":"bo","ageMs":500},{"op":"remove","id":3,"by":"ada","ageMs":0}])");
    for (size_t i = 0; i < ops.size(); ++i)
    {
        const auto read = PlotJson::ReadOp(sent[i], 1300.0);
        ASSERT_TRUE(read);
        EXPECT_EQ(read->ToString(), ops[i].ToString());
        EXPECT_EQ(read->Block, ops[i].Block);
        EXPECT_EQ(read->At, std::clamp(ops[i].At, 700.0, 1300.0));
    }
    for (const char* broken : {R"({"op":"paint","id":3,"by":"ada"})", R"({"op":"rotate","id":3,"by":"ada"})", R"({"op":"remove","by":"ada"})",
                               R"({"op":"place","id":3,"x":1,"y":2,"kind":"roof","rot":0,"by":"ada"})", "[]", "null"})
        EXPECT_FALSE(PlotJson::ReadOp(boost::json::parse(broken), 0.0)) << broken;
}
