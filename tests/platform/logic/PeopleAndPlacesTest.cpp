#include <gtest/gtest.h>

#include "platform/logic/AccountRules.h"
#include "platform/logic/ChatText.h"
#include "platform/logic/HouseLayout.h"
#include "platform/logic/PlazaLayout.h"

using namespace Zuvo::Platform::Logic;

TEST(AccountRules, NamesAreReadable)
{
    struct Case
    {
        std::string Name;
        NameRule Rule;
    };
    const Case cases[] = {{"  ab ", NameRule::TooShort},
                          {std::string(25, 'a'), NameRule::TooLong},
                          {std::string(24, 'a'), NameRule::Ok},
                          {"a🦉b", NameRule::Characters},
                          {"___", NameRule::NoLetterOrDigit},
                          {"ـــ", NameRule::NoLetterOrDigit},
                          {"ab!", NameRule::Characters},
                          {"", NameRule::Ok},
                          {"م‌هی", NameRule::Ok},
                          {"سارا ۱۲", NameRule::Ok},
                          {"क्षत्रिय", NameRule::Ok},
                          {"a\tb", NameRule::Characters}};
    for (const Case& one : cases)
        EXPECT_EQ(AccountRules::CheckName(one.Name), one.Rule) << one.Name;
}

TEST(AccountRules, MailsAndPasswords)
{
    for (const char* good : {" Sara@Example.com ", "a@b.ir", "a@b.c.de", "a@b..cd"})
        EXPECT_FALSE(AccountRules::EmailProblem(good)) << good;
    for (const std::string bad : {"a b@c.de", "a@bcde", "a@b@c.de", "a@bc.d", "@b.de", "a@.de", "", "a\u00A0b@c.de"})
        EXPECT_EQ(AccountRules::EmailProblem(bad), "error.bad_request.email") << bad;
    EXPECT_FALSE(AccountRules::EmailProblem(std::string(64, 'a') + "@b.de"));
    EXPECT_TRUE(AccountRules::EmailProblem(std::string(65, 'a') + "@b.de"));
    for (const auto& [length, good] : {std::pair(7, false), {8, true}, {128, true}, {129, false}})
        EXPECT_EQ(!AccountRules::PasswordProblem(std::string(static_cast<size_t>(length), ' ')), good) << length;
}

TEST(NameCheck, HearsOnlyTheAnswerToTheLatestEdit)
{
    NameCheck check("Sara");
    EXPECT_TRUE(check.Edit("Nima"));
    const auto first = check.Due();
    ASSERT_TRUE(first);
    EXPECT_TRUE(check.Edit("Nima2"));
    EXPECT_FALSE(check.Answer(first->Ticket, true, ""));
    const auto second = check.Due();
    EXPECT_TRUE(check.Answer(second->Ticket, false, "invalid"));
    EXPECT_EQ(check.LineKey(), "name_check.refused");
    EXPECT_TRUE(check.MarkTaken(" Nima2 "));
    EXPECT_EQ(check.LineKey(), "name_check.taken");
    EXPECT_FALSE(check.Edit(" Sara "));
    EXPECT_FALSE(check.Due());
    EXPECT_EQ(check.LineKey(), std::nullopt);
    check.Edit("a!");
    EXPECT_FALSE(check.Due());
    EXPECT_EQ(check.LineKey(), "name_check.characters");
}

TEST(NameCheck, OffersAnotherName)
{
    struct Case
    {
        const char* Name;
        int Number;
        const char* Other;
    };
    for (const Case& one : {Case{"Sara", 42, "Sara 0042"}, Case{"سارا", 7, "سارا ۰۰۰۷"}, Case{"", -3, "9997"},
                            Case{"abcdefghijklmnopqrstuvwxyzabcd", 1, "abcdefghijklmnopqrs 0001"},
                            Case{"abcdefghijklmnopqr stuv", 1, "abcdefghijklmnopqr 0001"}})
        EXPECT_EQ(NameCheck::WithDigits(one.Name, one.Number), one.Other);
}

TEST(ChatText, CleansLinesAndRefusesLinks)
{
    struct Case
    {
        std::string Line;
        std::optional<std::string> Clean;
    };
    const Case cases[] = {{" hi\t \n\u202E\x01 there ", "hi there"},
                          {"", {}},
                          {" \n", {}},
                          {"HTTPS://x", {}},
                          {"see www.x", {}},
                          {"my-site.COM!", {}},
                          {"x.com", "x.com"},
                          {"go.community", "go.community"},
                          {"ab.co", {}},
                          {"سلام.ir", "سلام.ir"},
                          {"سلامab.ir", "سلامab.ir"},
                          {"well... me too", "well... me too"},
                          {"ok.me", {}},
                          {"3.5 or 4.0", "3.5 or 4.0"},
                          {std::string(10, 'a') + "🎃", std::string(10, 'a') + "🎃"},
                          {std::string(12, 'a'), {}},
                          {"a\u00A0b", "a\u00A0b"},
                          {"مُحَمَّدٌ", "مُحَمَّدٌ"},
                          {"o\u0301\u0302\u0303\u202E\u0304\u200D\u0305\u0306k", "o\u0301\u0302\u0303\u0304\u200Dk"},
                          {"o\u0301\u0302\u0303\u0304\u200B\u0305\u2060\u0306\u00AD\u0307\u2028\u0307\uFFFC\u0307\U000E0020\u0308"
                           "🏽\u0308\uFFFF\u0308k\u0301",
                           "o\u0301\u0302\u0303\u0304\u200Bk\u0301"},
                          {"❤\uFE0F❤\uFE0F❤\uFE0F❤\uFE0F❤\uFE0F", "❤\uFE0F❤\uFE0F❤\uFE0F❤\uFE0F❤\uFE0F"}};
    for (const Case& one : cases)
        EXPECT_EQ(ChatText::Clean(one.Line, one.Line[0] == 'a' ? 11 : 160), one.Clean) << one.Line;
}

TEST(HouseLayout, NamesTheFirstFault)
{
    HouseRules rules;
    rules.MaxItems = 4;
    rules.Entrance = {{5, 0}};
    rules.Items = {{"rug", {"rug", 3, 2, HouseLayer::Floor, 2, {}}},
                   {"chair", {"chair", 1, 1, HouseLayer::Object, 2, {}}},
                   {"sofa", {"sofa", 2, 1, HouseLayer::Object, 2, "store.sofa"}}};
    using Items = std::vector<Placement>;
    struct Case
    {
        Items Layout;
        std::optional<LayoutFault> Fault;
    };
    const Case cases[] = {
        {{{"rug", 0, 0, 0}, {"chair", 1, 1, 0}}, {}},
        {{{"rug", 4, 0, 0}}, {}},
        {{{"rug", 9, 10, 0}, {"rug", 10, 0, 1}}, {}},
        {Items(5, {"what", 0, 0, 0}), LayoutFault{"too_many_items", -1}},
        {{{"", 0, 0, 0}}, LayoutFault{"unknown_item", 0}},
        {{{"sofa", 0, 0, 9}}, LayoutFault{"not_owned", 0}},
        {{{"chair", 0, 0, 4}}, LayoutFault{"bad_value", 0}},
        {{{"chair", 0, 0, 0}, {"chair", 1, 0, 0}, {"chair", 2, 0, 0}}, LayoutFault{"item_limit", 2}},
        {{{"rug", 10, 0, 0}}, LayoutFault{"out_of_bounds", 0}},
        {{{"rug", INT32_MAX, 0, 0}}, LayoutFault{"out_of_bounds", 0}},
        {{{"chair", 3, 3, 0}, {"chair", 3, 3, 1}}, LayoutFault{"overlap", 1}},
        {{{"rug", 0, 5, 0}, {"chair", 5, 0, 0}}, LayoutFault{"blocks_entrance", 1}},
    };
    for (const Case& one : cases)
        EXPECT_EQ(HouseLayout::Check(rules, one.Layout, {}), one.Fault) << (one.Fault ? one.Fault->Code : "fine");
    EXPECT_FALSE(HouseLayout::Check(rules, {{"sofa", 0, 0, 1}}, {"store.sofa"}));
    const Items shared = {{"chair", 1, 1, 0}, {"rug", 0, 0, 0}};
    EXPECT_EQ(HouseLayout::ItemAt(rules, shared, 1, 1), 0);
    EXPECT_EQ(HouseLayout::ItemAt(rules, shared, 2, 1), 1);
    EXPECT_EQ(HouseLayout::ItemAt(rules, shared, 3, 1), -1);
}

TEST(PlazaLayout, StandsWhereEveryMachineSeesIt)
{
    const auto near = [](PlazaLayout::Point point, float x, float z)
    {
        EXPECT_NEAR(point.first, x, 2e-4f);
        EXPECT_NEAR(point.second, z, 2e-4f);
    };
    near(PlazaLayout::Gate(0), 20.3516f, -11.75f);
    near(PlazaLayout::Gate(5), -20.3516f, -11.75f);
    EXPECT_EQ(PlazaLayout::Spawn(0), PlazaLayout::Spawn(32));
    EXPECT_EQ(PlazaLayout::Spawn(-1), PlazaLayout::Spawn(31));
    near(PlazaLayout::Lamp(0), 30.05f * 0.974928f, 30.05f * 0.222521f);
    const auto trees = PlazaLayout::TreeSpots();
    ASSERT_EQ(trees.size(), 138u);
    const std::pair<size_t, PlazaLayout::Tree> known[] = {{0, {-21.3909f, 34.4823f, 0.9841f}},
                                                          {1, {-31.4356f, -31.5844f, 1.4499f}},
                                                          {2, {33.5940f, 44.0534f, 1.2173f}},
                                                          {137, {-51.4136f, 22.6768f, 0.9367f}}};
    for (const auto& [i, tree] : known)
    {
        near({trees[i].X, trees[i].Z}, tree.X, tree.Z);
        EXPECT_NEAR(trees[i].Scale, tree.Scale, 1e-4f);
    }
}
