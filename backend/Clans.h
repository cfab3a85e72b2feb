#pragma once

#include "backend/Core.h"

namespace Zuvo::Backend
{

/// Groups that last: an owner, officers, members, a tag before their names and a conversation.
namespace Clans
{

JsonObject Mine(Call& call);
JsonObject Search(Call& call);
JsonObject Get(Call& call);
JsonObject Create(Call& call);
JsonObject Change(Call& call);
JsonObject Disband(Call& call);
JsonObject Join(Call& call);
JsonObject Leave(Call& call);
JsonObject Invite(Call& call);
JsonObject AcceptInvite(Call& call);
JsonObject DeclineInvite(Call& call);
JsonObject Requests(Call& call);
JsonObject AcceptRequest(Call& call);
JsonObject DeclineRequest(Call& call);
JsonObject TakeRequestBack(Call& call);
JsonObject SetRole(Call& call);
JsonObject SetOwner(Call& call);
JsonObject RemoveMember(Call& call);

}

}
