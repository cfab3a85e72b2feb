#pragma once

#include "backend/Core.h"
#include "platform/records/FeedRecords.h"

namespace Zuvo::Backend
{

/// What players share: texts, pictures, results, and invitations into the match they are in.
namespace Feed
{

/// Whether this user may see the post: their own, a public one, or a friend's.
bool MaySee(Database& db, int64_t post, const std::string& user);
/// Some of the pictures that were never posted. True when there are more.
bool DropUnused(Core& core);
/// That member of the body as others may read it, line by line; none when it is blank. A link is refused, and so is too long a text.
std::optional<std::string> TextOf(const Call& call, std::string_view member, int longest);

FeedPage List(Call& call);
PostResponse Write(Call& call);
OkResponse Delete(Call& call);
OkResponse React(Call& call);
CommentsResponse Comments(Call& call);
CommentResponse WriteComment(Call& call);
OkResponse DeleteComment(Call& call);
/// For the operator: the picture, and all posts that show it.
OkResponse DeletePicture(Call& call);

/// On a thread for slow work: puts the decoded picture in place of the Base64 text.
void DecodePictureOf(Call& call);
MediaUploadResponse Upload(Call& call);
JsonObject Download(Call& call);

}

}
