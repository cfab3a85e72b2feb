/*
 * Fixes the exact texts that stand for refusals and for events on the realtime channel. Codes are
 * in capitals with underscores; event names are in small letters, with a dot between subject and
 * news. They are compared as plain text, as ChatOutbox::IsPermanent does, so case and spelling
 * count. Each constant is an inline view of a literal: it lives as long as the program, and
 * several sources can include it without clashing definitions.
 */
#pragma once

#include <string_view>

/// The words that the backend and its clients know each other's news and refusals by.
namespace Zuvo::Platform::Logic
{

/// Why a call was refused. What players read about each is in the language tables, under "error." and the code in small letters.
namespace Codes
{

// Any call
inline constexpr std::string_view BadRequest = "BAD_REQUEST";
// The value also makes the language key: "UNAUTHORIZED" is looked up as "error.unauthorized". A
// changed value therefore needs the same change in the tables and at the other end of the
// connection, while the C++ name can change alone.
inline constexpr std::string_view Unauthorized = "UNAUTHORIZED";
inline constexpr std::string_view TokenExpired = "TOKEN_EXPIRED";
inline constexpr std::string_view InvalidCredentials = "INVALID_CREDENTIALS";
inline constexpr std::string_view Banned = "BANNED";
// Permanent for chat: IsPermanent lists it, so waiting does not help a message refused this way.
inline constexpr std::string_view Forbidden = "FORBIDDEN";
inline constexpr std::string_view NotFound = "NOT_FOUND";
inline constexpr std::string_view Conflict = "CONFLICT";
// Not on the permanent list of ChatOutbox, and neither are Internal and Network: a message refused
// with one of them can stay pending until its tries run out.
inline constexpr std::string_view RateLimited = "RATE_LIMITED";
inline constexpr std::string_view Internal = "INTERNAL";
inline constexpr std::string_view Network = "NETWORK";
// Differs from VersionConflict only in the last word; each has its own language key, so the two
// can't stand in for each other.
inline constexpr std::string_view VersionMismatch = "VERSION_MISMATCH";
inline constexpr std::string_view VersionConflict = "VERSION_CONFLICT";

// People and what they write
inline constexpr std::string_view NameTaken = "NAME_TAKEN";
inline constexpr std::string_view EmailTaken = "EMAIL_TAKEN";
inline constexpr std::string_view AlreadyLinked = "ALREADY_LINKED";
// Blocked and NotFriends both end a chat message at once, through IsPermanent.
inline constexpr std::string_view Blocked = "BLOCKED";
inline constexpr std::string_view NotFriends = "NOT_FRIENDS";
inline constexpr std::string_view FriendsFull = "FRIENDS_FULL";
// An outbox item keeps its Body from one try to the next, so a refusal over the text itself, this
// one or MessageRejected, would only be repeated. Both are on the permanent list for that reason.
inline constexpr std::string_view LinksNotAllowed = "LINKS_NOT_ALLOWED";
inline constexpr std::string_view MessageRejected = "MESSAGE_REJECTED";

// Parties and clans
inline constexpr std::string_view AlreadyInParty = "ALREADY_IN_PARTY";
inline constexpr std::string_view NotInParty = "NOT_IN_PARTY";
inline constexpr std::string_view NotPartyLeader = "NOT_PARTY_LEADER";
// Kept apart from PartyTooLarge, so that each refusal has its own text in the language tables.
inline constexpr std::string_view PartyFull = "PARTY_FULL";
inline constexpr std::string_view PartyTooLarge = "PARTY_TOO_LARGE";
inline constexpr std::string_view MembersNotReady = "MEMBERS_NOT_READY";
inline constexpr std::string_view AlreadyInClan = "ALREADY_IN_CLAN";
inline constexpr std::string_view ClanClosed = "CLAN_CLOSED";
inline constexpr std::string_view ClanFull = "CLAN_FULL";

// On the way into a game
inline constexpr std::string_view AlreadyQueued = "ALREADY_QUEUED";
inline constexpr std::string_view InSession = "IN_SESSION";
inline constexpr std::string_view NoActiveSession = "NO_ACTIVE_SESSION";
inline constexpr std::string_view ReconnectWindowClosed = "RECONNECT_WINDOW_CLOSED";
inline constexpr std::string_view SessionState = "SESSION_STATE";
inline constexpr std::string_view SessionLoading = "SESSION_LOADING";
inline constexpr std::string_view SessionFull = "SESSION_FULL";
inline constexpr std::string_view SessionClosed = "SESSION_CLOSED";
inline constexpr std::string_view TicketInvalid = "TICKET_INVALID";
// Not permanent for chat either: a new code is retried by the outbox unless it is added to the
// list in IsPermanent.
inline constexpr std::string_view Timeout = "TIMEOUT";
inline constexpr std::string_view StageLocked = "STAGE_LOCKED";

// What players build and own
inline constexpr std::string_view HouseClosed = "HOUSE_CLOSED";
inline constexpr std::string_view PlotClosed = "PLOT_CLOSED";
inline constexpr std::string_view InvalidLayout = "INVALID_LAYOUT";
inline constexpr std::string_view InvalidLevel = "INVALID_LEVEL";
inline constexpr std::string_view LevelNotBeaten = "LEVEL_NOT_BEATEN";
inline constexpr std::string_view TooManyLevels = "TOO_MANY_LEVELS";
inline constexpr std::string_view AlreadyOwned = "ALREADY_OWNED";
inline constexpr std::string_view NotOwned = "NOT_OWNED";
// Coins and gems have separate codes, so the text shown can name the currency that is short.
inline constexpr std::string_view InsufficientCoins = "INSUFFICIENT_COINS";
inline constexpr std::string_view InsufficientGems = "INSUFFICIENT_GEMS";

}

/// What the backend tells clients over the realtime channel.
namespace EventNames
{

// Receivers tell events apart by the whole text, so the order of this list means nothing and a new
// name can go beside its group.
inline constexpr std::string_view QueueStarted = "queue.started";
inline constexpr std::string_view QueueWaiting = "queue.waiting";
inline constexpr std::string_view QueueMatched = "queue.matched";
// The double "l" is part of the agreed text; "queue.canceled" would not match it.
inline constexpr std::string_view QueueCancelled = "queue.cancelled";
inline constexpr std::string_view SessionJoin = "session.join";
inline constexpr std::string_view SessionLeft = "session.left";
inline constexpr std::string_view SessionReleased = "session.released";
inline constexpr std::string_view SessionExpired = "session.expired";
inline constexpr std::string_view SessionFailed = "session.failed";
inline constexpr std::string_view SessionRewards = "session.rewards";
inline constexpr std::string_view PartyInvite = "party.invite";
// An underscore joins words after the dot, so that a name still has a single dot between subject
// and news.
inline constexpr std::string_view PartyInviteEnded = "party.invite_ended";
inline constexpr std::string_view PartyUpdated = "party.updated";
inline constexpr std::string_view PartyLeft = "party.left";
inline constexpr std::string_view PartyWaiting = "party.waiting";    ///< The leader can't begin, for this member isn't ready.
// Shares its last part with ClanRequest, so the part after the dot is not enough to know an event
// by.
inline constexpr std::string_view FriendRequest = "friend.request";
inline constexpr std::string_view FriendAdded = "friend.added";
inline constexpr std::string_view FriendRemoved = "friend.removed";
inline constexpr std::string_view PresenceUpdated = "presence.updated";
// ChatOutbox::MarkSeen tells a repeated message from a new one by its server id.
inline constexpr std::string_view ChatMessage = "chat.message";
inline constexpr std::string_view ChatReceipt = "chat.receipt";
inline constexpr std::string_view InboxNew = "inbox.new";
inline constexpr std::string_view ClanInvite = "clan.invite";
inline constexpr std::string_view ClanRequest = "clan.request";
inline constexpr std::string_view ClanJoined = "clan.joined";
inline constexpr std::string_view ClanLeft = "clan.left";
inline constexpr std::string_view ClanUpdated = "clan.updated";

}

}
