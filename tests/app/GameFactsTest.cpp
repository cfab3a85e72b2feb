#include <gtest/gtest.h>

#include "platform/core/Loc.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"
#include "platform/ui/GameFacts.h"

namespace Zuvo::Platform
{

TEST(GameFacts, EveryGameBringsItsOwn)
{
    for (const GameModule* module : GameModuleRegistry::All())
    {
        const GameFacts* facts = GameFacts::Of(module->GameId);
        ASSERT_TRUE(facts) << module->GameId;
        EXPECT_FALSE(facts->Controls.empty()) << module->GameId;
        EXPECT_TRUE(Loc("en").Has("guide." + module->GameId)) << "The guide on its card has no text: guide." << module->GameId;
        EXPECT_EQ(facts->Stages.has_value(), Logic::GameIds::IsStaged(module->GameId)) << module->GameId;
    }
}

TEST(RecordLines, SayWhatIsKnownAndNothingElse)
{
    const Loc loc("en");
    const std::string sep(loc.Sep());
    const auto plays = [&](const char* count, const char* wins) { return loc.T("record.plays", {count, wins}); };
    const struct
    {
        const char* Game;
        const char* Record;
        std::string Line;
    } cases[] = {
        {"parkour", R"({"plays":0,"wins":3})", loc.T("record.none")},
        {"survival", R"({})", loc.T("record.none_tutorial")},
        {"parkour", R"({"plays":3,"wins":1,"bestTimeMs":61200,"bestScore":4})", plays("3", "1") + sep + loc.T("record.best_time", {"1:02"})},
        {"gloamforge", R"({"plays":3,"wins":1,"bestTimeMs":null,"bestScore":4})", plays("3", "1") + sep + loc.T("record.best_stage", {"4"})},
        {"vantorbel", R"({"plays":1,"wins":0,"stats":{"captures":3.5,"deaths":9}})", plays("1", "0") + sep + loc.T("record.stat.captures", {"4"})},
        {"vantorbel", R"({"plays":1,"wins":0,"stats":{"captures":0.4}})", plays("1", "0")},
    };
    for (const auto& test : cases)
    {
        const auto record = FromJson<GameProgressDto>(test.Record);
        EXPECT_EQ(RecordText::For(loc, test.Game, &record), test.Line) << test.Game << test.Record;
    }
    EXPECT_EQ(RecordText::For(loc, "mystery", nullptr), loc.T("record.none"));
}

TEST(GameFacts, ScenesHaveTheirSounds)
{
    const std::tuple<std::string_view, std::string_view, std::string_view> cases[] = {
        {"home", "song.home", "amb.camp"},       {"hub", "song.home", "amb.camp"},
        {"scp173", "song.scp173", "amb.facility"}, {"scp3008", "song.scp3008", "amb.store"},
        {"quillnap", "song.quillnap.930100", "amb.farm"}};
    for (const auto& [scene, song, ambience] : cases)
    {
        const AudioDirector::Sounds sounds = AudioDirector::SoundsFor(scene);
        EXPECT_EQ(sounds.Song, song);
        EXPECT_EQ(sounds.Ambience, ambience);
    }
}

}
