#pragma once

#include <gtest/gtest.h>

#include "backend/Players.h"

// The way into a match, step by step.
namespace Zuvo::Backend::Testing
{

inline JsonObject QueueFor(std::string_view game, int version, JsonObject more = {})
{
    JsonObject body{{"gameId", game}, {"protocolVersion", version}, {"mode", "QUICK"}, {"platform", "test"}, {"inputType", "none"}};
    for (const auto& member : more)
        body[member.key()] = member.value();
    return body;
}

inline std::unique_ptr<Player> StandbyBot(const Server& server, int slot)
{
    auto bot = std::make_unique<Player>(server, "", false);
    const Answer answer = Caller(server).Post("/v1/auth/bot", {{"key", server.Secret("BotKey")}, {"slot", slot}});
    bot->Token = answer["accessToken"].Text();
    bot->Id = answer["userId"].Text();
    bot->Connect();
    return bot;
}

/// Into the leader's party, which begins with the first guest.
inline void PartyUp(Player& leader, Player& guest)
{
    leader.Befriend(guest);
    leader.Post("/v1/parties/current/invites", {{"userId", guest.Id}});
    guest.Post("/v1/parties/invites/" + JsonView(guest.Expect("party.invite"))["inviteId"].Text() + "/accept");
}

/// With the ticket that comes now, or came.
inline void Arrive(Player& player, const Worker& worker)
{
    EXPECT_EQ(worker.Report("redeem", {{"ticket", JsonView(player.Expect("session.join"))["ticket"].Text()}})["userId"].Text(), player.Id);
}

/// Queues, is matched, and stands in the worker's room.
inline Json Enter(Player& player, Worker& worker, const JsonObject& queue)
{
    EXPECT_EQ(player.Post("/v1/matchmaking/queue", queue).Error(), "");
    Json assignment = worker.Assignment();
    worker.Poll();
    EXPECT_EQ(worker.Report("ready").Error(), "");
    Arrive(player, worker);
    return assignment;
}

}
