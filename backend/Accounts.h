#pragma once

#include "backend/Core.h"
#include "platform/records/AccountRecords.h"
#include "platform/records/ProgressRecords.h"

namespace Zuvo::Backend
{

/// Signing in, profiles, and what an operator may grant.
namespace Accounts
{

/// Cheats that are granted to the user, as the bits that games know.
enum Cheat
{
    God = 1,
    Speed = 2,
    Items = 4,
    Stages = 8
};

constexpr int BotSlots = 16;    ///< Accounts for standby bots.

/// Names that read the same are the same: case, half-spaces and the Arabic forms of two letters don't count.
std::string NameKey(std::string_view name);
int LevelFor(int64_t xp);
/// Whether the user exists and the token, a good one, was made since an operator last ended the account's sign-ins.
bool IsWelcome(Database& db, const std::string& user, std::string_view token);
/// The look as it is stored.
AvatarDto LookOf(std::string_view stored);
AppVersionDto Version(Call& call);
GuestCreated SignUpGuest(Call& call);
TokenPair SignInGuest(Call& call);
TokenPair Refresh(Call& call);
TokenPair SignInBot(Call& call);
TokenPair SignUp(Call& call);
TokenPair SignIn(Call& call);
TokenPair LinkMail(Call& call);
OkResponse SignOut(Call& call);
NameAvailabilityDto IsNameFree(Call& call);

MeDto Me(Call& call);
ProfileDto ChangeProfile(Call& call);
AvatarDto ChangeAvatar(Call& call);
ProgressResponse Progress(Call& call);
/// The operator's command.
OkResponse Grant(Call& call);

// Before the call reaches the core, on a thread for slow work
/// Puts the password's hash in place of the password.
void HashPasswordOf(Call& call);
/// Refuses a wrong mail or password; sets the user.
void CheckPasswordOf(Call& call);

void DropOldTokens(Core& core);

}

}
