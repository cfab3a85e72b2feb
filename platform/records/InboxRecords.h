#pragma once

#include "platform/records/PeopleRecords.h"

namespace Zuvo::Platform
{

/// What a notice tells besides who did it, if its kind has anything to tell.
struct NoticeData
{
    OptionalText Ping;    ///< "come_play", "join_party" or "boo".
    OptionalText Name;    ///< Of a clan.
    OptionalText Tag;     ///< Of a clan.
};
BOOST_DESCRIBE_STRUCT(NoticeData, (), (Ping, Name, Tag))

/// Something that happened to the user.
struct InboxItemDto
{
    std::string Id;
    std::string Kind;      ///< "PING", "FRIEND_REQUEST", "PARTY_INVITE", "CLAN_INVITE", "HOUSE_INVITE"…
    std::optional<UserCard> Actor;
    OptionalText RefId;    ///< What its buttons act on: an invitation, a house, a plot.
    NoticeData Data;
    UtcTime CreatedAt;
    bool Read = false;
    bool Expired = false;    ///< What it offers is over.
};
BOOST_DESCRIBE_STRUCT(InboxItemDto, (), (Id, Kind, Actor, RefId, Data, CreatedAt, Read, Expired))

struct InboxPage
{
    std::vector<InboxItemDto> Items;
    int Unread = 0;
    OptionalText NextBefore;    ///< Leads to the next older page; empty at the end.
};
BOOST_DESCRIBE_STRUCT(InboxPage, (), (Items, Unread, NextBefore))

struct UnreadResponse
{
    int Unread = 0;
};
BOOST_DESCRIBE_STRUCT(UnreadResponse, (), (Unread))

}
