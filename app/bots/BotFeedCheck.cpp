/*
 * Tries out the social feed from within a bot's session and sums the result up in one short
 * string. InSession writes posts and answers its own photo; BeforeLeave then looks for other bots'
 * posts, shares the match result and deletes the photo post again. Both run through Guarded, which
 * turns whatever a check throws into _failed, with _step naming the place. _postId carries the
 * photo post from the first half to the second.
 */
#include "app/bots/BotFeedCheck.h"

#include <algorithm>
#include <filesystem>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "app/StateNames.h"
#include "engine/graphics/Texture.h"
#include "engine/world/Files.h"
#include "platform/audio/voice/VoiceService.h"
#include "platform/core/App.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"
#include "platform/core/social/FeedClient.h"
#include "platform/logic/GameIds.h"
#include "platform/records/ProgressRecords.h"

namespace Zuvo::Shell
{

namespace
{

constexpr std::string_view Reaction = "lantern";
// The longest side, in pixels, that a thumbnail may have.
constexpr int ThumbSide = 320;

// Throwing skips the rest of the running half. A wrong text post ends up as "text:text post" in
// Result.
void Require(bool ok, const std::string& what)
{
    if (!ok)
        throw std::runtime_error(what);
}

/// Every post of a session's bots begins with this, so that they recognise each other.
std::string TagOf(const std::string& sessionId)
{
    return "bot check " + sessionId;
}

/// The newest picture of the game where there are any, else a drawn one.
std::string PhotoBytes()
{
    namespace fs = std::filesystem;
    // With an error code, a folder that cannot be opened gives an empty loop instead of an
    // exception, and the drawn picture is used.
    std::error_code none;
    std::optional<fs::directory_entry> newest;
    for (const fs::directory_entry& file : fs::directory_iterator(LaunchArgs::Get("-zuvo-shots"), none))
        if (file.path().extension() == ".png" && (!newest || file.last_write_time() > newest->last_write_time()))
            newest = file;
    if (newest)
        return ReadFile(newest->path()).value_or("");

    Picture picture(1600, 900);
    // Red grows to the right and green downwards, both within a byte: the pixel at 800, 450 has
    // red 127 and green 100.
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x)
            picture.At(x, y) = {static_cast<uint8_t>(x * 255 / 1600), static_cast<uint8_t>(40 + y * 120 / 900), 90, 255};
    return EncodePng(picture);
}

}

// A failure hides the checks that passed before it. Otherwise the names are joined, as in
// "ok:text+photo+thumb".
std::string BotFeedCheck::Result() const
{
    if (!_failed.empty())
        return _failed;
    return _passed.empty() ? "not_run" : fmt::format("ok:{}", fmt::join(_passed, "+"));
}

// ApiException is caught first, so that a refusal is reported by its code and not by its message.
// _step is read at that moment, so a check must set it before the call it names.
Task<> BotFeedCheck::Guarded(Task<> checks)
{
    try
    {
        co_await std::move(checks);
    }
    catch (const ApiException& refusal)
    {
        _failed = fmt::format("{}:{}", _step, refusal.Code);
    }
    catch (const std::exception& failure)
    {
        _failed = fmt::format("{}:{}", _step, failure.what());
    }
}

// The strings are taken by value because the coroutine outlives the call that started it, and
// BotDriver's own may change meanwhile.
Task<> BotFeedCheck::InSession(std::string sessionId, std::string gameId)
{
    // Raised before the first wait, so that BotDriver neither starts the checks twice nor skips
    // BeforeLeave.
    _started = true;
    co_await Guarded(Post(std::move(sessionId), std::move(gameId)));
    Log::Info("[bot-feed] in session: " + Result() + " voice=" + _voice);
}

Task<> BotFeedCheck::BeforeLeave(std::string sessionId, std::string gameId, std::optional<RewardDto> rewards)
{
    // Keeps the first failure, which the second half could otherwise overwrite.
    if (!_failed.empty())
        co_return;
    co_await Guarded(LookBack(std::move(sessionId), std::move(gameId), std::move(rewards)));
    Log::Info(fmt::format("[bot-feed] before leaving: {} seenOthers={}", Result(), _seenOthers));
}

Task<> BotFeedCheck::Post(std::string sessionId, std::string gameId)
{
    // Invitations are tried only in spaces, where others can drop in.
    if (Logic::GameIds::IsSpace(gameId))
        co_await Invite(sessionId);
    co_await Write(TagOf(sessionId) + " hello from " + gameId);
    co_await ShowPhoto(TagOf(sessionId) + " photo");
    // Works on _postId, so it has to follow ShowPhoto.
    co_await Answer();
    // Noted for the summary, not required: a silent voice state fails nothing.
    _step = "voice";
    _voice = fmt::format("{}:{}", NameOf(_app.Voice->State()), _app.Voice->Summary());
}

Task<> BotFeedCheck::Invite(std::string sessionId)
{
    _step = "invite";
    const PostResponse answer = co_await _app.Feed.InviteAsync("come say hi");
    const PostDto& post = answer.Post;
    // The presence of the invite is tested before its fields are read, and it must lead to this
    // very session.
    Require(post.Kind == "INVITE" && post.Invite && post.Invite->Open && post.Invite->SessionId == sessionId, "invite post");
    Passed("invite");
}

Task<> BotFeedCheck::Write(std::string text)
{
    _step = "text";
    const PostResponse answer = co_await _app.Feed.TextAsync(text, true);
    // Public matters: LookBack finds the other bots' posts through the public list.
    Require(answer.Post.Kind == "TEXT" && answer.Post.Mine && answer.Post.Visibility == "PUBLIC", "text post");
    Passed("text");
}

Task<> BotFeedCheck::ShowPhoto(std::string text)
{
    _step = "upload";
    const MediaUploadResponse upload = co_await _app.Feed.UploadPhotoAsync(PhotoBytes());
    // Only the longer side is held against the limit, so both upright and wide pictures pass.
    Require(upload.Width >= 1 && std::max(upload.Width, upload.Height) <= FeedClient::UploadSide,
            fmt::format("upload size {}x{}", upload.Width, upload.Height));
    const PostResponse answer = co_await _app.Feed.PhotoAsync(upload.MediaId, text, true);
    const PostDto& photo = answer.Post;
    Require(photo.Kind == "PHOTO" && photo.Media && photo.Media->MediaId == upload.MediaId, "photo post");
    // Kept only once the post has proved right; Answer and LookBack rely on it.
    _postId = photo.PostId;
    Passed("photo");

    _step = "thumbnail";
    const std::shared_ptr<Texture> thumb = co_await _app.Feed.ImageAsync(upload.MediaId, true);
    Require(thumb && std::max(thumb->Width(), thumb->Height()) <= ThumbSide, "thumbnail size");
    Passed("thumb");
}

Task<> BotFeedCheck::Answer()
{
    FeedClient& feed = _app.Feed;
    _step = "react";
    co_await feed.ReactAsync(_postId, std::string(Reaction));
    _step = "comment";
    co_await feed.CommentAsync(_postId, "spooky nice");
    const CommentsResponse comments = co_await feed.CommentsAsync(_postId);
    // The post is new and has been commented on once, so any other number means a lost or doubled
    // comment.
    Require(comments.Comments.size() == 1, "comment count");
    const FeedPage mine = co_await feed.ListAsync("mine");
    const auto post = std::ranges::find(mine.Posts, _postId, &PostDto::PostId);
    // The list must agree with both calls above. contains comes before at, which would throw its
    // own, less telling error for a missing key.
    Require(post != mine.Posts.end() && post->MyReaction == Reaction && post->Comments == 1 && post->Reactions.contains(std::string(Reaction)) &&
                post->Reactions.at(std::string(Reaction)) == 1,
            "reaction and comment in the list");
    Passed("react+comment");
}

Task<> BotFeedCheck::LookBack(std::string sessionId, std::string gameId, std::optional<RewardDto> rewards)
{
    FeedClient& feed = _app.Feed;
    _step = "others";
    const FeedPage all = co_await feed.ListAsync("public");
    for (const PostDto& post : all.Posts)
    {
        // Skips the bot's own posts and those without this session's tag. An invitation has no tag
        // and is not counted either.
        if (post.Mine || !post.Text.starts_with(TagOf(sessionId)))
            continue;
        // Counts posts, not bots: one that wrote its greeting and its photo adds two.
        ++_seenOthers;
        if (!post.Media)
            continue;
        _step = "others_photo";
        const std::shared_ptr<Texture> photo = co_await feed.ImageAsync(post.Media->MediaId, false);
        // The full picture must be as wide as its post says.
        Require(photo && photo->Width() == post.Media->Width, "other bot's photo");
    }

    // Needs rewards of this very session, as older ones would not match the shared result. Spaces
    // are left out, since they have no results.
    if (rewards && rewards->SessionId == sessionId && !Logic::GameIds::IsSpace(gameId))
    {
        _step = "share";
        const PostResponse answer = co_await feed.ShareResultAsync(sessionId);
        const std::optional<PostResultDto>& result = answer.Post.Result;
        Require(answer.Post.Kind == "RESULT" && result && result->Coins == rewards->Coins && result->Xp == rewards->Xp,
                "result post matches the rewards");
        Passed("share");
    }

    // Empty when no photo post was made, or when an earlier session's look back has deleted it.
    if (_postId.empty())
        co_return;
    _step = "delete";
    co_await feed.DeletePostAsync(_postId);
    // Fetched anew, so the check rests on what the backend lists now and not on the delete call
    // having returned.
    const FeedPage mine = co_await feed.ListAsync("mine");
    Require(std::ranges::find(mine.Posts, _postId, &PostDto::PostId) == mine.Posts.end(), "deleted post gone");
    _postId.clear();    // a further session has nothing left to delete
    Passed("delete");
}

}
