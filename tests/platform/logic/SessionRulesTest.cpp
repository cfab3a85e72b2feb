#include <gtest/gtest.h>

#include <cmath>

#include "platform/logic/AppUpdate.h"
#include "platform/logic/BackendAddress.h"
#include "platform/logic/Cheats.h"
#include "platform/logic/GameIds.h"
#include "platform/logic/Predictions.h"
#include "platform/logic/SessionFlow.h"
#include "platform/logic/TapPick.h"

using namespace Zuvo::Platform::Logic;
using enum FlowState;
using enum FlowSignal;

TEST(SessionFlow, TakesTheOrdinaryRoadAndSurvivesDrops)
{
    struct Step
    {
        FlowSignal Signal;
        const char* Session;
        bool Accepted;
        FlowState After;
        int Attempts;
    };
    constexpr Step Steps[] = {
        {QueueCancelled, "", false, Home, 0},     {QueueStarted, "", true, Queued, 0},      {LeftSession, "", false, Queued, 0},
        {Matched, "s1", true, Allocating, 0},     {JoinTicket, "s1", true, Connecting, 0},  {JoinTicket, "s1", true, Connecting, 0},
        {Connected, "", true, InGame, 0},         {Disconnected, "", true, Reconnecting, 0}, {ConnectFailed, "", true, Reconnecting, 1},
        {ConnectFailed, "", true, Reconnecting, 2}, {Connected, "", true, InGame, 2},       {Disconnected, "", true, Reconnecting, 0},
        {SessionEnded, "", true, Results, 0},     {SessionFailed, "", false, Results, 0},   {ResultsDismissed, "", true, Home, 0},
    };
    SessionFlow flow;
    int changes = 0;
    flow.Changed.Always([&](FlowState before, FlowState after) { changes += before != after; });
    for (const Step& step : Steps)
    {
        EXPECT_EQ(flow.Apply(step.Signal, step.Session), step.Accepted) << int(step.Signal);
        EXPECT_EQ(flow.State(), step.After);
        EXPECT_EQ(flow.ReconnectAttempts(), step.Attempts);
        EXPECT_EQ(flow.IsCurrent("s1"), step.After >= Allocating);
        EXPECT_EQ(flow.IsJoining("s1"), step.After == Connecting || step.After == InGame || step.After == Results);
    }
    EXPECT_EQ(changes, 9);
    EXPECT_TRUE(flow.SessionId().empty());
}

TEST(SessionFlow, WhoLeavesIsNotHeldUpByTheNextConnection)
{
    SessionFlow flow;
    flow.BeginSwitching();
    EXPECT_EQ(flow.Link(), FlowLink::Switching);
    flow.BeginLeaving();
    flow.EndSwitching();
    flow.BeginSwitching();
    EXPECT_EQ(flow.Link(), FlowLink::Leaving);
    flow.ArriveHome();
    EXPECT_EQ(flow.Link(), FlowLink::Held);
}

TEST(Predictions, AnswersSettleTheOldestFirst)
{
    Predictions<char> guesses;
    EXPECT_TRUE(guesses.Add(1, 'a', 0.0f));
    EXPECT_FALSE(guesses.Add(1, 'x', 0.0f));
    guesses.Add(2, 'b', 0.0f);
    guesses.Add(3, 'c', 0.5f);
    EXPECT_EQ(guesses.Answer(true)->Key, 1);
    EXPECT_EQ(guesses.Answer(false)->Data, 'b');
    EXPECT_EQ(guesses.Answer(true)->Key, 3);
    EXPECT_FALSE(guesses.Answer(true).has_value());

    std::vector<Predictions<char>::Entry> expired;
    EXPECT_EQ(guesses.TakeExpired(1.0f, expired), 1);
    EXPECT_EQ(expired[0].Key, 1);
    EXPECT_EQ(guesses.Remove(3), 'c');
    EXPECT_FALSE(guesses.Remove(3).has_value());
}

TEST(Cheats, SwitchesAreMarkedUsedAndActionsWaitForTheGame)
{
    CheatLedger ledger;
    ledger.Allow(CheatFlags::Speed | CheatFlags::Items);
    EXPECT_EQ(ledger.Press(CheatOp::God, CheatRules::All), CheatAnswer::NotAllowed);
    EXPECT_EQ(ledger.Press(CheatOp(129), CheatRules::All), CheatAnswer::NotAllowed);
    EXPECT_EQ(ledger.Press(CheatOp::Items, CheatRules::All), CheatAnswer::Ok);
    EXPECT_EQ(ledger.Used(), CheatFlags::None);
    EXPECT_EQ(ledger.Press(CheatOp::Speed, CheatFlags::God), CheatAnswer::NotAllowed);
    EXPECT_EQ(ledger.Press(CheatOp::Speed, CheatRules::All), CheatAnswer::Ok);
    EXPECT_EQ(ledger.On(), CheatFlags::Speed);
    ledger.Allow(CheatFlags::God);
    EXPECT_EQ(ledger.On(), CheatFlags::None);
    EXPECT_EQ(ledger.Unreported(), CheatFlags::Speed);
    ledger.MarkReported(CheatRules::All);
    EXPECT_EQ(ledger.Unreported(), CheatFlags::None);
    EXPECT_FALSE(ledger.MarkUsed(CheatFlags::Stages));

    EXPECT_EQ(CheatRules::Names(CheatRules::All), (std::vector<std::string>{"god", "speed", "items", "stages"}));
    EXPECT_EQ(CheatRules::FromNames({" GOD ", "x", "stages"}), CheatFlags::God | CheatFlags::Stages);
    EXPECT_FALSE(CheatRules::Has(CheatFlags::God, CheatFlags::None));
}

TEST(GameIds, AnomalyGamesAreTheirPrefixAndDigits)
{
    for (const char* id : {"scp49", "SCP173", "scp-173", "scp17a", ""})
        EXPECT_FALSE(GameIds::IsScp(id)) << id;
    EXPECT_TRUE(GameIds::IsStaged("scp173"));
    ProtocolVersions::Register("scp173", 7);
    ProtocolVersions::Register("house", 5);
    EXPECT_EQ(ProtocolVersions::For("scp173"), 7);
    EXPECT_EQ(ProtocolVersions::For("house"), 1);
    EXPECT_FALSE(ProtocolVersions::IsCompiledIn("scp999"));
}

TEST(BackendAddress, AcceptsOnlyFullWebAddresses)
{
    for (const char* url : {"", "  ", "ftp://host", "10.0.0.2:8080", "http://", "http://host:0", "http://a b/", "http://host:99999"})
        EXPECT_FALSE(BackendAddress::IsValid(url)) << url;
    constexpr const char* Channels[][2] = {
        {"http://127.0.0.1:8080", "ws://127.0.0.1:8080/v1/realtime"},
        {" https://10.0.0.2/api/ ", "wss://10.0.0.2/v1/realtime"},
        {"https://10.0.0.2:443", "wss://10.0.0.2/v1/realtime"},
        {"https://10.0.0.2:8443/api", "wss://10.0.0.2:8443/v1/realtime"},
    };
    for (const auto& [url, channel] : Channels)
        EXPECT_EQ(BackendAddress::Parse(url)->RealtimeUrl(), channel);
}

TEST(StoreLinks, FallBackToTheBackendsOwnDownload)
{
    const StoreTarget plain = StoreLinks::UpdatePage("store://zuvo", " ", "", "http://127.0.0.1:8080/");
    EXPECT_EQ(plain.AppUri, "");
    EXPECT_EQ(plain.WebUrl, "http://127.0.0.1:8080/download/zuvo.apk");
    EXPECT_EQ(StoreLinks::UpdatePage("store://zuvo", "com.store", "https://s", "").AppPackage, "com.store");
    EXPECT_FALSE(AppUpdate::Required(10, 10));
    EXPECT_TRUE(AppUpdate::Required(9, 10));
}

TEST(TapPick, PrefersRankThenNearness)
{
    TapPick pick;
    pick.Offer(1, 1, NAN, 50, 9);
    pick.Offer(1, 2, 60, 50, 9);
    EXPECT_FALSE(pick.Found());
    pick.Offer(1, 3, 10, 50, 1);
    pick.Offer(1, 4, 10, 50, 1);
    EXPECT_EQ(pick.Id(), 3);
    pick.Offer(2, 5, 40, 50, 2);
    EXPECT_EQ(pick.Id(), 5);

    EXPECT_TRUE(TapRule::IsTap(0.3f, 16, 1));
    EXPECT_FALSE(TapRule::IsTap(-0.1f, 0, 1));
    EXPECT_FLOAT_EQ(TapRule::FingerPixels(480, 1), 24);
    EXPECT_NEAR(TapRule::FingerPixels(0, 6), 37.795f, 0.001f);
    EXPECT_FLOAT_EQ(TapRule::DistanceToSegment(3, 4, 0, 0, 0, 0), 5);
}
