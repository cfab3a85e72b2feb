#include "platform/core/social/FeedClient.h"

#include <algorithm>

#include <openssl/evp.h>

#include "base/Text.h"
#include "engine/graphics/Texture.h"
#include "engine/world/Tasks.h"

namespace Zuvo::Platform
{

namespace
{

const char* VisibleTo(bool everyone)
{
    return everyone ? "PUBLIC" : "FRIENDS";
}

std::string ToBase64(const std::string& bytes)
{
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    const int length = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), reinterpret_cast<const unsigned char*>(bytes.data()),
                                       static_cast<int>(bytes.size()));
    text.resize(static_cast<size_t>(length));
    return text;
}

JsonObject WithText(JsonObject body, const std::string& text)
{
    if (!Trim(text).empty())
        body["text"] = text;
    return body;
}

}

Task<FeedPage> FeedClient::ListAsync(std::string filter, std::string before)
{
    return _api.Get<FeedPage>("/v1/feed?filter=" + filter + (before.empty() ? "" : "&before=" + before));
}

Task<PostResponse> FeedClient::Post(JsonObject body)
{
    return _api.Post<PostResponse>("/v1/feed/posts", body);
}

Task<PostResponse> FeedClient::TextAsync(std::string text, bool everyone)
{
    return Post({{"kind", "TEXT"}, {"text", text}, {"visibility", VisibleTo(everyone)}});
}

Task<PostResponse> FeedClient::PhotoAsync(std::string mediaId, std::string text, bool everyone)
{
    return Post(WithText({{"kind", "PHOTO"}, {"mediaId", mediaId}, {"visibility", VisibleTo(everyone)}}, text));
}

Task<PostResponse> FeedClient::InviteAsync(std::string text)
{
    return Post(WithText({{"kind", "INVITE"}}, text));
}

Task<PostResponse> FeedClient::ShareResultAsync(std::string sessionId)
{
    return Post({{"kind", "RESULT"}, {"sessionId", sessionId}});
}

Task<> FeedClient::DeletePostAsync(std::string postId)
{
    return _api.Delete<void>("/v1/feed/posts/" + postId);
}

Task<> FeedClient::ReactAsync(std::string postId, std::string kind)
{
    return _api.Put<void>("/v1/feed/posts/" + postId + "/reaction", JsonObject{{"kind", kind.empty() ? Json() : Json(kind)}});
}

Task<CommentsResponse> FeedClient::CommentsAsync(std::string postId)
{
    return _api.Get<CommentsResponse>("/v1/feed/posts/" + postId + "/comments");
}

Task<CommentResponse> FeedClient::CommentAsync(std::string postId, std::string text)
{
    return _api.Post<CommentResponse>("/v1/feed/posts/" + postId + "/comments", JsonObject{{"text", text}});
}

Task<> FeedClient::DeleteCommentAsync(std::string commentId)
{
    return _api.Delete<void>("/v1/feed/comments/" + commentId);
}

Task<> FeedClient::JoinAsync(std::string postId, JsonObject protocolVersions)
{
    return _api.Post<void>("/v1/feed/posts/" + postId + "/join", JsonObject{{"protocolVersions", std::move(protocolVersions)}});
}

// Pictures: reading, scaling and writing a camera's photo takes a good part of a second on a phone

std::string FeedClient::PrepareUpload(const std::string& imageBytes)
{
    std::optional<Picture> photo = DecodePicture(imageBytes);
    if (!photo)
        return imageBytes;
    const float scale = static_cast<float>(UploadSide) / static_cast<float>(std::max(photo->Width, photo->Height));
    if (scale < 1.0f)
    {
        const auto side = [scale](int pixels) { return std::max(1, RoundToInt(scale * static_cast<float>(pixels))); };
        photo = Resized(*photo, side(photo->Width), side(photo->Height));
    }
    return EncodeJpeg(*photo, UploadQuality);
}

Task<MediaUploadResponse> FeedClient::UploadPhotoAsync(std::string imageBytes)
{
    auto encode = [bytes = std::move(imageBytes)] { return ToBase64(PrepareUpload(bytes)); };
    const std::string data = co_await OnWorker(std::move(encode));
    const JsonObject body{{"data", data}};
    co_return co_await _api.Post<MediaUploadResponse>("/v1/media", body);
}

Task<std::shared_ptr<Texture>> FeedClient::ImageAsync(std::string mediaId, bool thumb)
{
    const std::string key = mediaId + (thumb ? ":t" : ":f");
    if (const auto known = _images.find(key); known != _images.end())
        co_return known->second;

    std::string bytes = co_await _api.GetBytes("/v1/media/" + mediaId + (thumb ? "?thumb=true" : ""));
    auto decode = [bytes = std::move(bytes)] { return DecodePicture(bytes); };
    std::optional<Picture> picture = co_await OnWorker(std::move(decode));
    if (!picture)
        co_return nullptr;
    const std::shared_ptr<Texture> texture = MakeTexture(key, *std::move(picture), {.Wrap = TextureWrap::Clamp});
    if (_images.insert_or_assign(key, texture).second)
        _imageOrder.push_back(key);
    if (_imageOrder.size() > KeptImages)
    {
        _images.erase(_imageOrder.front());
        _imageOrder.pop_front();
    }
    co_return texture;
}

}
