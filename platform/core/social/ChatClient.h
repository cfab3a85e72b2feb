#pragma once

#include "base/Random.h"
#include "platform/core/ApiClient.h"
#include "platform/core/RealtimeClient.h"
#include "platform/logic/ChatOutbox.h"
#include "platform/records/ChatRecords.h"

namespace Zuvo::Platform
{

/// Chat in parties, clans, sessions and between two. What is sent waits in an outbox until the backend has it; what comes in is
/// told once. The outbox outlasts a sign-out, but sends each message as its writer alone.
class ChatClient
{
public:
    using OutboxItem = std::shared_ptr<Logic::OutboxItem>;

    /// `user` tells who is signed in; empty for nobody.
    ChatClient(ApiClient& api, RealtimeClient& realtime, std::function<std::string()> user);

    /// Queues a message: "TEXT", or "QUICK" with the key of a phrase. The channel is "session:" and its id, or any other word, a
    /// colon and a conversation's id. `now` is Clock::Real() here and below.
    OutboxItem Send(std::string channelKey, std::string kind, std::string body, double now);
    /// Sends a message again that was given up.
    void Retry(const OutboxItem& item, double now);
    /// Once a frame: sends what is due, while the channel is online.
    void Tick(double now);
    /// The user's own messages that the backend doesn't have yet, or that were given up.
    std::vector<OutboxItem> Pending() const;
    Event<const OutboxItem&> OutboxChanged;

    /// Also raised for the user's own messages, once the backend has them.
    Event<const ChatMessageDto&> MessageReceived;
    /// Conversation, "delivered" or "read", and the last message it holds for.
    Event<const std::string&, const std::string&, const std::string&> ReceiptReceived;

    /// Fifty messages, the newest first; `before` is the last page's cursor.
    Task<ChatHistory> HistoryAsync(std::string conversationId, std::string before = {});
    Task<ChatHistory> SessionHistoryAsync(std::string sessionId);
    Task<ConversationsResponse> ConversationsAsync();
    /// The id of the conversation with that user.
    Task<std::string> OpenDmAsync(std::string userId);
    Task<> MarkReadAsync(std::string conversationId, std::string upToMessageId);
    Event<> MarkedRead;
    /// Only while online: it isn't worth a retry.
    void MarkDelivered(std::string conversationId, std::string upToMessageId);

private:
    void Received(const std::string& type, const Json& data);
    Task<> SendItem(OutboxItem item);

    ApiClient& _api;
    RealtimeClient& _realtime;
    const std::function<std::string()> _user;
    Logic::ChatOutbox _outbox;
    Random _random;
    Subscription _received;
};

}
