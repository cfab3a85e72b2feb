#pragma once

#include <array>
#include <deque>
#include <map>
#include <memory>

#include "platform/core/ApiClient.h"
#include "platform/records/FeedRecords.h"

namespace Zuvo
{
class Texture;
}

namespace Zuvo::Platform
{

/// What players post: texts, photos, invitations and results. It keeps none of them, only the pictures shown last.
class FeedClient
{
public:
    static constexpr std::array<std::string_view, 3> Reactions{"lantern", "spooky", "laugh"};
    static constexpr int UploadSide = 1280;    ///< Pixels on the longest side of a photo as it is sent.
    static constexpr int UploadQuality = 88;
    static constexpr size_t KeptImages = 60;

    explicit FeedClient(ApiClient& api) : _api(api) {}

    /// "friends", "mine" or "public". `before` is the last page's cursor.
    Task<FeedPage> ListAsync(std::string filter, std::string before = {});

    // Posting
    Task<PostResponse> TextAsync(std::string text, bool everyone);
    /// A photo is two calls: its upload, then its post.
    Task<MediaUploadResponse> UploadPhotoAsync(std::string imageBytes);
    Task<PostResponse> PhotoAsync(std::string mediaId, std::string text, bool everyone);
    /// Into the session the user is in.
    Task<PostResponse> InviteAsync(std::string text);
    Task<PostResponse> ShareResultAsync(std::string sessionId);
    Task<> DeletePostAsync(std::string postId);

    // Answering
    /// One per user: an empty kind takes it back.
    Task<> ReactAsync(std::string postId, std::string kind);
    Task<CommentsResponse> CommentsAsync(std::string postId);
    Task<CommentResponse> CommentAsync(std::string postId, std::string text);
    Task<> DeleteCommentAsync(std::string commentId);
    /// Follows an invitation. The protocols are `CatalogClient::SpokenProtocols`.
    Task<> JoinAsync(std::string postId, JsonObject protocolVersions);

    /// None for bytes that are no picture.
    Task<std::shared_ptr<Texture>> ImageAsync(std::string mediaId, bool thumb);

    /// Any PNG or JPEG as a JPEG of at most UploadSide; what can't be read stays as it is, for the backend to refuse.
    static std::string PrepareUpload(const std::string& imageBytes);

private:
    Task<PostResponse> Post(JsonObject body);
    /// Names what is written, so that the backend knows a repeat after a lost answer.
    template <typename T>
    Task<T> Write(std::string path, JsonObject body);
    void Answered()
    {
        _written = {};
        _uploaded = {};
    }

    /// A call whose answer got lost: the backend may have carried it out.
    struct Unanswered
    {
        std::string What;
        std::string RequestId;
    };

    ApiClient& _api;
    Unanswered _written;
    std::pair<size_t, MediaUploadResponse> _uploaded;    ///< Until it is posted, by the hash of its bytes.
    std::map<std::string, std::shared_ptr<Texture>> _images;
    std::deque<std::string> _imageOrder;    ///< The oldest first.
};

}
