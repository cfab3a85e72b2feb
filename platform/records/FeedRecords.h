#pragma once

#include <map>

#include "platform/records/PeopleRecords.h"

namespace Zuvo::Platform
{

struct PostMediaDto
{
    std::string MediaId;
    int Width = 0;
    int Height = 0;
};
BOOST_DESCRIBE_STRUCT(PostMediaDto, (), (MediaId, Width, Height))

/// Invites to the author's session.
struct PostInviteDto
{
    std::string SessionId;
    bool Open = false;
    std::optional<UtcTime> ExpiresAt;
};
BOOST_DESCRIBE_STRUCT(PostInviteDto, (), (SessionId, Open, ExpiresAt))

struct PostResultDto
{
    std::string Outcome;
    bool Completed = false;
    std::optional<int> Placement;
    int Coins = 0;
    int Xp = 0;
};
BOOST_DESCRIBE_STRUCT(PostResultDto, (), (Outcome, Completed, Placement, Coins, Xp))

struct PostDto
{
    std::string PostId;
    std::string Kind;    ///< "TEXT", "PHOTO", "INVITE" or "RESULT".
    UserCard Author;
    OptionalText Text;
    std::optional<PostMediaDto> Media;
    OptionalText GameId;
    std::optional<PostInviteDto> Invite;
    std::optional<PostResultDto> Result;
    std::string Visibility;    ///< "PUBLIC" or "FRIENDS".
    UtcTime CreatedAt;
    std::map<std::string, int> Reactions;    ///< How many of each kind.
    OptionalText MyReaction;
    int Comments = 0;
    bool Mine = false;
};
BOOST_DESCRIBE_STRUCT(PostDto, (),
                      (PostId, Kind, Author, Text, Media, GameId, Invite, Result, Visibility, CreatedAt, Reactions, MyReaction, Comments,
                       Mine))

struct FeedPage
{
    std::vector<PostDto> Posts;
    OptionalText NextCursor;    ///< Leads to the next older page; empty at the end.
};
BOOST_DESCRIBE_STRUCT(FeedPage, (), (Posts, NextCursor))

struct PostResponse
{
    PostDto Post;
    std::optional<bool> Duplicate;    ///< Only of requests that name themselves: written before.
};
BOOST_DESCRIBE_STRUCT(PostResponse, (), (Post, Duplicate))

struct CommentDto
{
    std::string CommentId;
    std::string PostId;
    UserCard Author;
    std::string Text;
    UtcTime CreatedAt;
};
BOOST_DESCRIBE_STRUCT(CommentDto, (), (CommentId, PostId, Author, Text, CreatedAt))

struct CommentsResponse
{
    std::vector<CommentDto> Comments;
};
BOOST_DESCRIBE_STRUCT(CommentsResponse, (), (Comments))

struct CommentResponse
{
    CommentDto Comment;
    std::optional<bool> Duplicate;    ///< As of a post.
};
BOOST_DESCRIBE_STRUCT(CommentResponse, (), (Comment, Duplicate))

struct MediaUploadResponse
{
    std::string MediaId;
    int Width = 0;
    int Height = 0;
};
BOOST_DESCRIBE_STRUCT(MediaUploadResponse, (), (MediaId, Width, Height))

}
