#pragma once

#include <optional>
#include <string>
#include <vector>

#include "backend/Core.h"
#include "platform/records/PartyRecords.h"

namespace Zuvo::Backend
{

/// Up to eight who play together: one leads, all say when they are ready.
namespace Parties
{

inline constexpr int MaxSize = 8;

std::optional<std::string> PartyOf(Database& db, const std::string& user);
std::string LeaderOf(Database& db, const std::string& party);
std::vector<std::string> Members(Database& db, const std::string& party);
bool AreTogether(Database& db, const std::string& a, const std::string& b);
/// Whether all of the party may follow its member into that session, even in private: they went there together, or the member leads them.
bool IsOpenToAll(Database& db, const std::string& party, const std::string& member, const std::string& session);
/// The party as its members see it, with a new version.
void Announce(Core& core, const std::string& party);
/// The two no longer play together: `user` leaves the party or, as its leader, sends `other` away.
void Separate(Core& core, const std::string& user, const std::string& other);
/// Nobody can accept it any more, and whoever was invited hears of it. An unknown id is fine.
void EndInvite(Core& core, const std::string& invite);
/// Takes the user out of the party, if there is one.
void LeaveFor(Core& core, const std::string& user);
/// Frees up to `most` standby bots of parties that don't play, for a match that lacks them.
void GiveBotsBack(Core& core, int most);
/// Somebody else leads once the leader has been away for a while.
void Tick(Core& core);
/// The leader's queue took them: everybody says anew when they are ready for the next game.
void ResetReady(Core& core, const std::string& party);
/// Invitations that lapsed, and parties whose people all left the app long ago.
void DropOld(Core& core);

PartyResponse Current(Call& call);
InvitesResponse Invites(Call& call);
PartyResponse Create(Call& call);
InviteCreated Invite(Call& call);
PartyResponse Accept(Call& call);
OkResponse Decline(Call& call);
OkResponse Leave(Call& call);
OkResponse Kick(Call& call);
OkResponse Lead(Call& call);
OkResponse Ready(Call& call);
}

}
