#include <gtest/gtest.h>

#include <map>
#include <vector>

#include "engine/web/Json.h"

using namespace Zuvo;

namespace
{

enum class Mood
{
    Calm,
    Wild
};

struct Card
{
    std::string Name;
    std::optional<std::string> Clan;
};
BOOST_DESCRIBE_STRUCT(Card, (), (Name, Clan))

struct Look
{
    static constexpr bool WritesNulls = true;
    std::optional<std::string> Hat = "cap";
    std::string Hair;
};
BOOST_DESCRIBE_STRUCT(Look, (), (Hat, Hair))

struct Guest
{
    OptionalText Clan;
    Look Wears;
};
BOOST_DESCRIBE_STRUCT(Guest, (), (Clan, Wears))

struct Room : Card
{
    int Seats = 4;
    float Volume = 0.7f;
    double Money = 6.0;
    bool Open = true;
    Mood Feeling = Mood::Wild;
    std::vector<Card> Guests;
    std::map<std::string, int> Scores;
    std::array<int, 2> Deeds = {1, 2};
    std::optional<UtcTime> Since;
    Json Extra;
};
BOOST_DESCRIBE_STRUCT(Room, (Card), (Seats, Volume, Money, Open, Feeling, Guests, Scores, Deeds, Since, Extra))

}

TEST(Json, RecordsTravelInBothNamings)
{
    Room room;
    room.Name = "لانه \"1\"\n";
    room.Guests = {{"Sara", "OWL"}};
    room.Scores = {{"NightsSurvived", 3}};
    const std::string camel = ToJson(room);
    EXPECT_EQ(camel, R"({"name":"لانه \"1\"\n","seats":4,"volume":0.7,"money":6.0,"open":true,"feeling":1,)"
                     R"("guests":[{"name":"Sara","clan":"OWL"}],"scores":{"nightsSurvived":3},"deeds":[1,2]})");
    EXPECT_EQ(ToJson(Card{"A"}, JsonNames::Exact), R"({"Name":"A","Clan":null})");
    for (const JsonNames names : {JsonNames::CamelCase, JsonNames::Exact})
        EXPECT_EQ(ToJson(FromJson<Room>(ToJson(room, names), names)).substr(0, 90), camel.substr(0, 90));
}

TEST(Json, WhatIsEmptyStaysOutUnlessItSaysSomething)
{
    const std::string bare = ToJson(Guest{.Wears = {.Hat = {}, .Hair = "short"}});
    EXPECT_EQ(bare, R"({"wears":{"hair":"short","hat":null}})");
    EXPECT_EQ(FromJson<Guest>(bare).Wears.Hat, std::nullopt);
    EXPECT_EQ(FromJson<Guest>(ToJson(Guest{.Clan = "OWL"})).Clan, "OWL");
}

TEST(Json, ReadingKeepsWhatIsAbsentAndRefusesWhatDoesNotFit)
{
    const auto room = FromJson<Room>(R"({"name":null,"guests":null,"seats":null,"unknown":[1],"volume":1,"deeds":[9],
                                        "since":"2024-02-29T01:30:00.5+03:30","extra":{"b":1,"a":1.0}})");
    EXPECT_EQ(room.Seats, 4);
    EXPECT_EQ(room.Volume, 1.0f);
    EXPECT_EQ(room.Deeds, (std::array<int, 2>{9, 2}));
    EXPECT_EQ(ToText(*room.Since), "2024-02-28T22:00:00.500Z");
    EXPECT_EQ(WriteJson(room.Extra), R"({"b":1,"a":1.0})");

    struct Wrong
    {
        const char* Text;
        const char* Message;
    };
    for (const Wrong& wrong :
         {Wrong{R"({"seats":"6"})", "Seats is not"}, Wrong{R"({"seats":3000000000})", "Seats is not"},
          Wrong{R"({"guests":[{"name":"a"},{"name":5}]})", "Guests[1].Name is not a text"},
          Wrong{R"({"since":"yesterday"})", "Since is not a time"}, Wrong{"[]", "The document is not"},
          Wrong{"{\"seats\":1} x", "Not JSON"}, Wrong{"", "Not JSON"}, Wrong{"{\"name\":\"\xFF\"}", "Not JSON"}})
    {
        try
        {
            FromJson<Room>(wrong.Text);
            ADD_FAILURE() << wrong.Text;
        }
        catch (const JsonError& error)
        {
            EXPECT_NE(std::string(error.what()).find(wrong.Message), std::string::npos) << error.what();
        }
    }
    EXPECT_THROW(ParseJson(std::string(5000, '[')), JsonError);
}

TEST(Json, DocumentsComeBackAsTheyWere)
{
    const std::string text =
        R"({"z":1,"a":1.0,"n":-9223372036854775808,"u":18446744073709551615,"d":0.1,"e":1.7976931348623157e+308,)"
        R"("t":5e-324,"x":123456789.12345679,"s":"\u0001\\/","l":[true,null,{}]})";
    EXPECT_EQ(WriteJson(ParseJson(text)), text);
    bool repeats = false;
    ParseJson(R"({"a":{"b":1},"b":{"b":1}})", &repeats);
    EXPECT_FALSE(repeats);
    EXPECT_EQ(WriteJson(ParseJson(R"({"a":{"k":1,"\u006b":2}})", &repeats)), R"({"a":{"k":2}})");
    EXPECT_TRUE(repeats);
}

TEST(Json, ViewsGiveTheFallbackForWhatIsMissing)
{
    const Json answer = ParseJson(R"({"error":{"code":"NOT_FOUND","n":6.0,"half":6.5,"far":3000000000},"list":[{"x":"y"}]})");
    const JsonView view(answer);
    EXPECT_EQ(view["error"]["code"].Text("INTERNAL"), "NOT_FOUND");
    EXPECT_EQ(view["oops"]["code"].Text("INTERNAL"), "INTERNAL");
    EXPECT_EQ(view["error"]["n"].Int(), 6);
    EXPECT_EQ(view["error"]["half"].Int(-1), -1);
    EXPECT_EQ(view["error"]["far"].Int(-1), -1);
    EXPECT_EQ(view["list"].At(0)["x"].Text(), "y");
    EXPECT_FALSE(view["list"].At(1).Exists());
}
