#pragma once

#include <optional>
#include <string>

#include "backend/Core.h"
#include "platform/records/InboxRecords.h"

namespace Zuvo::Backend
{

/// Friends, blocks, what others see of a user, and the inbox.
namespace People
{

UserCard Card(Database& db, const std::string& user);
std::string NameOf(Database& db, const std::string& user);
bool Exists(Database& db, const std::string& user);
bool IsBot(Database& db, const std::string& user);
bool AreFriends(Database& db, const std::string& a, const std::string& b);
/// By either of the two.
bool IsBlocked(Database& db, const std::string& a, const std::string& b);
/// The user of the member `userId`: somebody else who exists, or refused.
std::string OtherUser(const Call& call);

PresenceDto PresenceFor(Core& core, const std::string& user, const std::string& viewer);
/// Tells friends and party what the user does now.
void Announce(Core& core, const std::string& user);

/// Puts a notice into the user's inbox. `reference` is what its buttons act on.
void Notify(Core& core, const std::string& user, std::string_view kind, const std::string& actor, const std::string& reference = {},
            const NoticeData& data = {});
/// The request or invitation has lapsed: its buttons vanish.
void ExpireNotices(Core& core, const std::string& reference);
/// It was answered, and is no news any more.
void DropNotices(Core& core, const std::string& reference);
/// Refuses anyone who sends too much into the other's inbox; strangers sooner.
void RequireRestraint(const Call& call, const std::string& other);
/// Refuses the caller when too many from the same address have come to that person, or to that clan, without being known there.
void RequireNoCrowd(const Call& call, RateLimit& limit, const std::string& receiver);

FriendsResponse Friends(Call& call);
FriendRequestsResponse FriendRequests(Call& call);
FriendRequestResult RequestFriend(Call& call);
OkResponse AcceptFriend(Call& call);
OkResponse DeclineFriend(Call& call);
OkResponse RemoveFriend(Call& call);
BlockedResponse Blocks(Call& call);
OkResponse Block(Call& call);
OkResponse Report(Call& call);
/// For the operator: what was reported, the newest first.
JsonObject Reports(Call& call);
OkResponse Ping(Call& call);

InboxPage Inbox(Call& call);
UnreadResponse ReadInbox(Call& call);
OkResponse DeleteNotice(Call& call);
}

}
