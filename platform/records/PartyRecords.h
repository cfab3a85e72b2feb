#pragma once

#include "platform/records/PeopleRecords.h"

namespace Zuvo::Platform
{

struct PartyMemberDto : UserCard
{
    bool Ready = false;
    bool IsLeader = false;
    bool IsBot = false;
    bool Online = false;
    std::string Activity;    ///< "IN_SESSION" while playing.
    OptionalText SessionId;
};
BOOST_DESCRIBE_STRUCT(PartyMemberDto, (UserCard), (Ready, IsLeader, IsBot, Online, Activity, SessionId))

struct PartyQueueDto
{
    std::string EntryId;
    std::string GameId;
    std::string Mode;
    UtcTime Since;
};
BOOST_DESCRIBE_STRUCT(PartyQueueDto, (), (EntryId, GameId, Mode, Since))

struct PartyDto
{
    std::string PartyId;
    std::string LeaderId;
    int Version = 0;    ///< Rises with each change: an older copy never replaces a newer one.
    std::string ConversationId;
    int MaxSize = 0;
    std::vector<PartyMemberDto> Members;
    std::optional<PartyQueueDto> Queue;
};
BOOST_DESCRIBE_STRUCT(PartyDto, (), (PartyId, LeaderId, Version, ConversationId, MaxSize, Members, Queue))

struct PartyResponse
{
    std::optional<PartyDto> Party;
};
BOOST_DESCRIBE_STRUCT(PartyResponse, (), (Party))

/// Into a party.
struct InviteDto
{
    std::string InviteId;
    std::string PartyId;
    UserCard From;
    int MemberCount = 0;
    UtcTime ExpiresAt;
};
BOOST_DESCRIBE_STRUCT(InviteDto, (), (InviteId, PartyId, From, MemberCount, ExpiresAt))

struct InvitesResponse
{
    std::vector<InviteDto> Invites;
};
BOOST_DESCRIBE_STRUCT(InvitesResponse, (), (Invites))

struct InviteCreated
{
    std::string InviteId;
    UtcTime ExpiresAt;
};
BOOST_DESCRIBE_STRUCT(InviteCreated, (), (InviteId, ExpiresAt))

/// Whoever invited has left the party, or it was too long ago.
struct InviteEnded
{
    std::string InviteId;
};
BOOST_DESCRIBE_STRUCT(InviteEnded, (), (InviteId))

}
