#include "platform/core/social/FeedClient.h"

#include <algorithm>

#include <openssl/evp.h>

#include "base/Text.h"
#include "engine/graphics/Texture.h"
#include "engine/world/Tasks.h"
#include "platform/core/NewId.h"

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

template <typename T>
Task<T> FeedClient::Write(std::string path, JsonObject body)
{
    const std::string what = path + WriteJson(body);
    if (_written.What != what)
        _written = {what, NewId()};
    body["requestId"] = _written.RequestId;
    T answer;
    try
    {
        answer = co_await _api.Post<T>(std::move(path), body);
    }
    catch (const ApiException& failure)
    {
        if (!failure.LeavesOpen())
            Answered();
        throw;
    }
    Answered();
    co_return answer;
}

Task<PostResponse> FeedClient::Post(JsonObject body)
{
    return Write<PostResponse>("/v1/feed/posts", std::move(body));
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
    return Write<CommentResponse>("/v1/feed/posts/" + postId + "/comments", {{"text", text}});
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
        // A JPEG shows what colour clear pixels have. Made smaller with their alpha, they would lose it and turn black.
        for (Color32& pixel : photo->Pixels)
            pixel.A = 255;
        const auto side = [scale](int pixels) { return std::max(1, RoundToInt(scale * static_cast<float>(pixels))); };
        photo = Resized(*photo, side(photo->Width), side(photo->Height));
    }
    return EncodeJpeg(*photo, UploadQuality);
}

Task<MediaUploadResponse> FeedClient::UploadPhotoAsync(std::string imageBytes)
{
    const size_t photo = std::hash<std::string>()(imageBytes);
    if (_uploaded.first == photo && !_uploaded.second.MediaId.empty())
        co_return _uploaded.second;
    auto encode = [bytes = std::move(imageBytes)] { return ToBase64(PrepareUpload(bytes)); };
    const std::string data = co_await OnThread(std::move(encode));
    const JsonObject body{{"data", data}};
    const MediaUploadResponse answer = co_await _api.Post<MediaUploadResponse>("/v1/media", body);
    _uploaded = {photo, answer};
    co_return answer;
}

Task<std::shared_ptr<Texture>> FeedClient::ImageAsync(std::string mediaId, bool thumb)
{
    const std::string key = mediaId + (thumb ? ":t" : ":f");
    if (const auto known = _images.find(key); known != _images.end())
        co_return known->second;

    std::string bytes = co_await _api.GetBytes("/v1/media/" + mediaId + (thumb ? "?thumb=true" : ""));
    auto decode = [bytes = std::move(bytes)] { return DecodePicture(bytes); };
    std::optional<Picture> picture = co_await OnThread(std::move(decode));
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
