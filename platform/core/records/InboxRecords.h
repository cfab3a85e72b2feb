#pragma once

#include "platform/core/records/PeopleRecords.h"

namespace Zuvo::Platform
{

/// Something that happened to the user.
struct InboxItemDto
{
    std::string Id;
    std::string Kind;      ///< "PING", "FRIEND_REQUEST", "PARTY_INVITE", "CLAN_INVITE", "HOUSE_INVITE"…
    UserCard Actor;
    std::string RefId;     ///< What its buttons act on: an invitation, a house, a plot.
    JsonObject Data;
    UtcTime CreatedAt;
    bool Read = false;
    bool Expired = false;    ///< What it offers is over.
};
BOOST_DESCRIBE_STRUCT(InboxItemDto, (), (Id, Kind, Actor, RefId, Data, CreatedAt, Read, Expired))

struct InboxPage
{
    std::vector<InboxItemDto> Items;
    int Unread = 0;
    std::string NextBefore;    ///< Leads to the next older page; empty at the end.
};
BOOST_DESCRIBE_STRUCT(InboxPage, (), (Items, Unread, NextBefore))

struct UnreadResponse
{
    int Unread = 0;
};
BOOST_DESCRIBE_STRUCT(UnreadResponse, (), (Unread))

}
