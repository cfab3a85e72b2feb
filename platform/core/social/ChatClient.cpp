#include "platform/core/social/ChatClient.h"

#include "engine/world/Tasks.h"
#include "platform/core/Log.h"
#include "platform/core/NewId.h"
#include "platform/logic/BackendWords.h"

namespace Zuvo::Platform
{

namespace
{

constexpr std::string_view SessionPrefix = "session:";

JsonObject Channel(const std::string& key)
{
    if (key.starts_with(SessionPrefix))
        return {{"kind", "session"}, {"sessionId", key.substr(SessionPrefix.size())}};
    return {{"kind", "conversation"}, {"conversationId", key.substr(key.find(':') + 1)}};
}

}

ChatClient::ChatClient(ApiClient& api, RealtimeClient& realtime, std::function<std::string()> user)
    : _api(api), _realtime(realtime), _user(std::move(user)), _outbox([] { return "m" + NewId().substr(0, 24); }),
      _random(std::hash<std::string>()(NewId()))
{
    _received = realtime.EventReceived.Subscribe([this](const std::string& type, const Json& data) { Received(type, data); });
}

// Out

ChatClient::OutboxItem ChatClient::Send(std::string channelKey, std::string kind, std::string body, double now)
{
    const OutboxItem item = _outbox.Enqueue(std::move(channelKey), std::move(kind), std::move(body), now);
    item->Sender = _user();
    OutboxChanged.Raise(item);
    return item;
}

void ChatClient::Retry(const OutboxItem& item, double now)
{
    _outbox.Retry(*item, now);
    OutboxChanged.Raise(item);
}

std::vector<ChatClient::OutboxItem> ChatClient::Pending() const
{
    std::vector<OutboxItem> own = _outbox.Items();
    std::erase_if(own, [user = _user()](const OutboxItem& item) { return item->Sender != user; });
    return own;
}

void ChatClient::Tick(double now)
{
    if (_realtime.State() != RealtimeState::Online || _outbox.Items().empty())
        return;
    const std::string user = _user();
    for (const OutboxItem& item : _outbox.Due(now))
    {
        if (item->Sender != user)
            continue;
        _outbox.MarkAttempt(*item, now, _random.NextFloat());
        Start(SendItem(item));
    }
}

Task<> ChatClient::SendItem(OutboxItem item)
{
    JsonObject data{{"channel", Channel(item->ChannelKey)},
                    {"clientMessageId", item->ClientMessageId},
                    {"kind", item->Kind},
                    {"body", item->Body}};
    std::optional<ChatMessageDto> message;
    try
    {
        const Json reply = co_await _realtime.Request("chat.send", std::move(data));
        message = FromJson<ChatSendResult>(reply).Message;
        _outbox.Acked(item->ClientMessageId, message ? message->MessageId : "");
    }
    catch (const ApiException& failure)
    {
        _outbox.Rejected(item->ClientMessageId, failure.Code, Logic::ChatOutbox::IsPermanent(failure.Code));
    }
    if (message)
        MessageReceived.Raise(*message);
    OutboxChanged.Raise(item);
    _outbox.Prune();
}

// In

void ChatClient::Received(const std::string& type, const Json& data)
{
    if (type == Logic::EventNames::ChatMessage)
    {
        const auto message = FromJson<ChatMessageDto>(data);
        if (_outbox.MarkSeen(message.MessageId))
            MessageReceived.Raise(message);
    }
    else if (type == Logic::EventNames::ChatReceipt)
    {
        const auto receipt = FromJson<ReceiptNews>(data);
        ReceiptReceived.Raise(receipt.ConversationId, receipt.Kind, receipt.UpToMessageId);
    }
}

Task<ChatHistory> ChatClient::HistoryAsync(std::string conversationId, std::string before)
{
    return _api.Get<ChatHistory>("/v1/chat/conversations/" + conversationId + "/messages?limit=50" +
                                 (before.empty() ? "" : "&before=" + before));
}

Task<ChatHistory> ChatClient::SessionHistoryAsync(std::string sessionId)
{
    return _api.Get<ChatHistory>("/v1/chat/sessions/" + sessionId + "/messages");
}

Task<ConversationsResponse> ChatClient::ConversationsAsync()
{
    return _api.Get<ConversationsResponse>("/v1/chat/conversations");
}

Task<std::string> ChatClient::OpenDmAsync(std::string userId)
{
    const ConversationOpened opened = co_await _api.Post<ConversationOpened>("/v1/chat/dm/" + userId);
    co_return opened.ConversationId;
}

Task<> ChatClient::MarkReadAsync(std::string conversationId, std::string upToMessageId)
{
    JsonObject mark{{"upToMessageId", upToMessageId}, {"kind", "read"}};
    if (_realtime.State() == RealtimeState::Online)
    {
        mark["conversationId"] = conversationId;
        co_await _realtime.Request("chat.ack", std::move(mark));
    }
    else
        co_await _api.Post<void>("/v1/chat/conversations/" + conversationId + "/ack", mark);
    MarkedRead.Raise();
}

void ChatClient::MarkDelivered(std::string conversationId, std::string upToMessageId)
{
    constexpr auto send = [](RealtimeClient& realtime, JsonObject mark) -> Task<>
    {
        try
        {
            co_await realtime.Request("chat.ack", std::move(mark));
        }
        catch (const ApiException& failure)
        {
            Log::Info("Delivery not reported (" + failure.Code + ").");
        }
    };
    if (_realtime.State() == RealtimeState::Online)
        Start(send(_realtime, {{"conversationId", conversationId}, {"upToMessageId", upToMessageId}, {"kind", "delivered"}}));
}

}
