#pragma once

#include "backend/Core.h"
#include "platform/records/ClanRecords.h"
#include "platform/records/PartyRecords.h"

namespace Zuvo::Backend
{

/// Groups that last: an owner, officers, members, a tag before their names and a conversation.
namespace Clans
{

/// Ends the user's requests to join, and takes them out of their clan, if there is one. An heir owns it, or it ends.
void LeaveFor(Core& core, const std::string& user);
/// Invitations that nobody has answered in time.
void DropOld(Core& core);

MyClanDto Mine(Call& call);
ClanSearchPage Search(Call& call);
ClanDto Get(Call& call);
ClanDto Create(Call& call);
ClanDto Change(Call& call);
OkResponse Disband(Call& call);
ClanJoinResult Join(Call& call);
OkResponse Leave(Call& call);
InviteCreated Invite(Call& call);
ClanDto AcceptInvite(Call& call);
OkResponse DeclineInvite(Call& call);
ClanRequestsPage Requests(Call& call);
ClanRequestsPage AcceptRequest(Call& call);
OkResponse DeclineRequest(Call& call);
OkResponse TakeRequestBack(Call& call);
OkResponse SetRole(Call& call);
OkResponse SetOwner(Call& call);
OkResponse RemoveMember(Call& call);
}

}
