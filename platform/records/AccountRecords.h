#pragma once

#include "platform/records/PeopleRecords.h"

namespace Zuvo::Platform
{

/// What every way of signing in answers with.
struct TokenPair
{
    std::string UserId;
    std::string AccessToken;
    int AccessTokenExpiresIn = 0;    ///< Seconds.
    std::string RefreshToken;        ///< Renews the pair.
};
BOOST_DESCRIBE_STRUCT(TokenPair, (), (UserId, AccessToken, AccessTokenExpiresIn, RefreshToken))

struct GuestCreated : TokenPair
{
    std::string GuestSecret;    ///< Signs this guest in again.
};
BOOST_DESCRIBE_STRUCT(GuestCreated, (TokenPair), (GuestSecret))

struct AppVersionDto
{
    int MinVersionCode = 0;    ///< Older apps have to be updated.
    std::string ServerId;      ///< Stays when the address changes. Older servers have none.
};
BOOST_DESCRIBE_STRUCT(AppVersionDto, (), (MinVersionCode, ServerId))

struct ProfileDto
{
    std::string DisplayName;
    std::string FriendCode;
    std::optional<std::string> Bio;    ///< None yet, or the last one written, which may be empty.
    std::string Language;
    std::string PlayStyle;
    AvatarDto Avatar;
    std::string PresenceVisibility;
    std::string Joinability;
    std::string DmPolicy;
};
BOOST_DESCRIBE_STRUCT(ProfileDto, (),
                      (DisplayName, FriendCode, Bio, Language, PlayStyle, Avatar, PresenceVisibility, Joinability, DmPolicy))

struct WalletSummary
{
    int Balance = 0;    ///< Coins.
    int Gems = 0;
};
BOOST_DESCRIBE_STRUCT(WalletSummary, (), (Balance, Gems))

struct ProgressDto
{
    int Xp = 0;
    int Level = 0;
};
BOOST_DESCRIBE_STRUCT(ProgressDto, (), (Xp, Level))

struct ActivityDto
{
    std::string State;
    OptionalText SessionId;
};
BOOST_DESCRIBE_STRUCT(ActivityDto, (), (State, SessionId))

struct MeDto
{
    std::string UserId;
    std::string Kind;    ///< "GUEST" for guests.
    OptionalText Email;
    ProfileDto Profile;
    WalletSummary Wallet;
    ProgressDto Progress;
    ActivityDto Activity;
};
BOOST_DESCRIBE_STRUCT(MeDto, (), (UserId, Kind, Email, Profile, Wallet, Progress, Activity))

struct NameAvailabilityDto
{
    bool Available = false;
    OptionalText Reason;    ///< "invalid" when the name itself is refused, not taken.
};
BOOST_DESCRIBE_STRUCT(NameAvailabilityDto, (), (Available, Reason))

}
