#pragma once

#include "backend/Core.h"

namespace Zuvo::Backend
{

/// What players share: texts, pictures, results, and invitations into the match they are in.
namespace Feed
{

/// Whether this user may see the post: their own, a public one, or a friend's.
bool MaySee(Database& db, int64_t post, const std::string& user);
/// Pictures that were never posted.
void DropUnused(Core& core);

JsonObject List(Call& call);
JsonObject Write(Call& call);
JsonObject Delete(Call& call);
JsonObject React(Call& call);
JsonObject Comments(Call& call);
JsonObject WriteComment(Call& call);
JsonObject DeleteComment(Call& call);
/// For the operator: the picture, and all posts that show it.
JsonObject DeletePicture(Call& call);

/// On a thread for slow work: puts the decoded picture in place of the Base64 text.
void DecodePictureOf(Call& call);
JsonObject Upload(Call& call);
JsonObject Download(Call& call);

}

}
