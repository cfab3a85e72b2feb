#pragma once

#include "platform/records/PeopleRecords.h"

namespace Zuvo::Platform
{

struct ChatMessageDto
{
    std::string MessageId;
    std::string Channel;           ///< "party", "group" for a clan, or else between two.
    OptionalText ConversationId;
    OptionalText SessionId;        ///< Only of messages inside a game.
    std::string SenderId;
    std::string SenderName;
    std::string Kind;
    std::string Body;
    std::string ClientMessageId;
    UtcTime CreatedAt;
};
BOOST_DESCRIBE_STRUCT(ChatMessageDto, (),
                      (MessageId, Channel, ConversationId, SessionId, SenderId, SenderName, Kind, Body, ClientMessageId, CreatedAt))

struct ChatSendResult
{
    std::optional<ChatMessageDto> Message;
    bool Duplicate = false;
};
BOOST_DESCRIBE_STRUCT(ChatSendResult, (), (Message, Duplicate))

struct ChatHistory
{
    std::vector<ChatMessageDto> Messages;
    OptionalText NextCursor;    ///< Leads to the next older page; empty at the end.
};
BOOST_DESCRIBE_STRUCT(ChatHistory, (), (Messages, NextCursor))

struct ConversationDto
{
    std::string ConversationId;
    std::string Kind;    ///< "DM" between two.
    std::vector<UserCard> Members;
    std::optional<UtcTime> LastMessageAt;
    int Unread = 0;
    OptionalText LastReadMessageId;
};
BOOST_DESCRIBE_STRUCT(ConversationDto, (), (ConversationId, Kind, Members, LastMessageAt, Unread, LastReadMessageId))

struct ConversationOpened
{
    std::string ConversationId;
};
BOOST_DESCRIBE_STRUCT(ConversationOpened, (), (ConversationId))

/// Somebody got or read a conversation's messages up to this one.
struct ReceiptNews
{
    std::string ConversationId;
    std::string Kind;    ///< "delivered" or "read".
    std::string UpToMessageId;
};
BOOST_DESCRIBE_STRUCT(ReceiptNews, (), (ConversationId, Kind, UpToMessageId))

struct ConversationsResponse
{
    std::vector<ConversationDto> Conversations;
};
BOOST_DESCRIBE_STRUCT(ConversationsResponse, (), (Conversations))

}
