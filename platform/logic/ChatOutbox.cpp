/*
 * Keeps chat messages until they are acknowledged or given up, but sends nothing itself. The
 * caller queues with Enqueue, asks Due what to send, calls MarkAttempt for each try, and passes
 * the answer to Acked or Rejected. Without MarkAttempt an item stays due at every poll. Items are
 * shared, so a handle still shows its state after Prune has dropped it from the list.
 */
#include "platform/logic/ChatOutbox.h"

#include <algorithm>

#include "platform/logic/BackendWords.h"
#include "platform/logic/Backoff.h"

namespace Zuvo::Platform::Logic
{

ChatOutbox::Item ChatOutbox::Enqueue(std::string channelKey, std::string kind, std::string body, double now)
{
    auto item = std::make_shared<OutboxItem>();
    item->ClientMessageId = _newId();
    item->ChannelKey = std::move(channelKey);
    item->Kind = std::move(kind);
    item->Body = std::move(body);
    item->NextAttemptAt = now;
    _items.push_back(item);
    return item;
}

std::vector<ChatOutbox::Item> ChatOutbox::Due(double now) const
{
    std::vector<Item> due;
    std::copy_if(_items.begin(), _items.end(), std::back_inserter(due),
                 [now](const Item& item) { return item->Status == OutboxStatus::Pending && item->NextAttemptAt <= now; });
    return due;
}

void ChatOutbox::MarkAttempt(OutboxItem& item, double now, float jitter01) const
{
    ++item.Attempts;
    // Attempts is raised first, so the first wait is about 2 s (1.5 to 2.5 with jitter); from the
    // fifth on, 32 s is capped to 20 before jitter.
    item.NextAttemptAt = now + Backoff::Delay(item.Attempts, 1.0, 20.0, jitter01);
}

OutboxItem* ChatOutbox::Find(std::string_view clientMessageId) const
{
    // Gives null once Prune has removed the item, so Acked and Rejected ignore late answers to it.
    const auto found = std::find_if(_items.begin(), _items.end(), [&](const Item& item) { return item->ClientMessageId == clientMessageId; });
    return found == _items.end() ? nullptr : found->get();
}

void ChatOutbox::Acked(std::string_view clientMessageId, const std::string& serverMessageId)
{
    OutboxItem* item = Find(clientMessageId);
    if (!item)
        return;
    item->ServerMessageId = serverMessageId;
    item->Status = OutboxStatus::Sent;
    // A later MarkSeen with this id then returns false, so the sender's own message is not taken
    // for a new one.
    MarkSeen(serverMessageId);
}

void ChatOutbox::Rejected(std::string_view clientMessageId, std::string_view errorCode, bool permanent)
{
    OutboxItem* item = Find(clientMessageId);
    if (!item)
        return;
    item->Error = errorCode;
    // Otherwise the item stays Pending and comes due at the time MarkAttempt set.
    if (permanent || item->Attempts >= MaxAttempts)
        item->Status = OutboxStatus::Failed;
}

void ChatOutbox::Retry(OutboxItem& item, double now) const
{
    if (item.Status != OutboxStatus::Failed)
        return;
    item.Error.clear();
    item.Status = OutboxStatus::Pending;
    item.Attempts = 0;
    item.NextAttemptAt = now;
}

void ChatOutbox::Prune()
{
    std::erase_if(_items, [](const Item& item) { return item->Status == OutboxStatus::Sent; });
}

bool ChatOutbox::MarkSeen(const std::string& serverMessageId)
{
    if (serverMessageId.empty() || !_seen.insert(serverMessageId).second)
        return false;
    _seenOrder.push_back(serverMessageId);
    // The 2001st id pushes out the oldest, which would then count as new again. The set is cleared
    // first, while front() still holds that id.
    if (_seenOrder.size() > SeenCapacity)
    {
        _seen.erase(_seenOrder.front());
        _seenOrder.pop_front();
    }
    return true;
}

bool ChatOutbox::IsPermanent(std::string_view code)
{
    constexpr std::string_view Permanent[] = {Codes::Blocked,         Codes::NotFriends,      Codes::Forbidden,
                                              Codes::LinksNotAllowed, Codes::MessageRejected, Codes::BadRequest};
    return std::find(std::begin(Permanent), std::end(Permanent), code) != std::end(Permanent);
}

}
