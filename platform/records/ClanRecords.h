#pragma once

#include "platform/records/PeopleRecords.h"

namespace Zuvo::Platform
{

struct ClanCardDto
{
    std::string ClanId;
    std::string Name;
    std::string Tag;
    std::string Emblem;
    std::string JoinPolicy;    ///< "OPEN", "REQUEST" or "INVITE_ONLY".
    std::string Description;
    int MemberCount = 0;
    int MaxMembers = 0;
};
BOOST_DESCRIBE_STRUCT(ClanCardDto, (), (ClanId, Name, Tag, Emblem, JoinPolicy, Description, MemberCount, MaxMembers))

struct ClanMemberDto
{
    std::string UserId;
    std::string DisplayName;
    AvatarDto Avatar;
    std::string Role;    ///< "OWNER", "OFFICER" or "MEMBER".
    UtcTime JoinedAt;
    bool Online = false;
};
BOOST_DESCRIBE_STRUCT(ClanMemberDto, (), (UserId, DisplayName, Avatar, Role, JoinedAt, Online))

struct ClanDto : ClanCardDto
{
    std::string OwnerId;
    OptionalText MyRole;            ///< Empty for a stranger.
    OptionalText ConversationId;    ///< Likewise.
    int PendingRequests = 0;
    std::vector<ClanMemberDto> Members;
};
BOOST_DESCRIBE_STRUCT(ClanDto, (ClanCardDto), (OwnerId, MyRole, ConversationId, PendingRequests, Members))

struct ClanInviteDto
{
    std::string InviteId;
    ClanCardDto Clan;
    UserCard From;
    UtcTime ExpiresAt;
};
BOOST_DESCRIBE_STRUCT(ClanInviteDto, (), (InviteId, Clan, From, ExpiresAt))

/// The user asks to join.
struct MyClanRequestDto
{
    std::string RequestId;
    ClanCardDto Clan;
    UtcTime CreatedAt;
};
BOOST_DESCRIBE_STRUCT(MyClanRequestDto, (), (RequestId, Clan, CreatedAt))

struct MyClanDto
{
    std::optional<ClanDto> Clan;
    std::vector<ClanInviteDto> Invites;
    std::vector<MyClanRequestDto> Requests;
};
BOOST_DESCRIBE_STRUCT(MyClanDto, (), (Clan, Invites, Requests))

struct ClanSearchPage
{
    std::vector<ClanCardDto> Clans;
};
BOOST_DESCRIBE_STRUCT(ClanSearchPage, (), (Clans))

/// Somebody asks to join the user's clan.
struct ClanJoinRequestDto
{
    std::string RequestId;
    UserCard User;
    UtcTime CreatedAt;
};
BOOST_DESCRIBE_STRUCT(ClanJoinRequestDto, (), (RequestId, User, CreatedAt))

struct ClanRequestsPage
{
    std::vector<ClanJoinRequestDto> Requests;
};
BOOST_DESCRIBE_STRUCT(ClanRequestsPage, (), (Requests))

struct ClanJoinResult
{
    std::string Status;    ///< "joined" at once, or else a request was filed.
    OptionalText RequestId;
};
BOOST_DESCRIBE_STRUCT(ClanJoinResult, (), (Status, RequestId))

}
