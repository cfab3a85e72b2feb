#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace Zuvo::Platform::Logic
{

enum class OutboxStatus
{
    Pending,
    Sent,
    Failed
};

struct OutboxItem
{
    std::string ClientMessageId;    ///< The same for every try, so that the backend knows a repeat.
    std::string Sender;             ///< User id.
    std::string ChannelKey;
    std::string Kind;
    std::string Body;
    OutboxStatus Status = OutboxStatus::Pending;
    int Attempts = 0;
    double NextAttemptAt = 0.0;     ///< Seconds on the caller's clock.
    std::string ServerMessageId;
    std::string Error;              ///< Code of the last refusal.
};

/// Chat messages on their way out: when each is due, which are given up, and which of the incoming ones were seen before.
class ChatOutbox
{
public:
    using Item = std::shared_ptr<OutboxItem>;

    static constexpr int MaxAttempts = 5;
    static constexpr size_t SeenCapacity = 2000;

    /// `newId` makes the ids of messages.
    explicit ChatOutbox(std::function<std::string()> newId) : _newId(std::move(newId)) {}

    /// As they were queued.
    const std::vector<Item>& Items() const { return _items; }

    Item Enqueue(std::string channelKey, std::string kind, std::string body, double now);
    std::vector<Item> Due(double now) const;
    void MarkAttempt(OutboxItem& item, double now, float jitter01) const;
    void Acked(std::string_view clientMessageId, const std::string& serverMessageId);
    void Rejected(std::string_view clientMessageId, std::string_view errorCode, bool permanent);
    /// Gives a failed one all its tries again.
    void Retry(OutboxItem& item, double now) const;
    /// Lets go of what was sent.
    void Prune();

    /// False for a message seen before, and for one without an id.
    bool MarkSeen(const std::string& serverMessageId);

    /// No later try would be taken either.
    static bool IsPermanent(std::string_view code);

private:
    OutboxItem* Find(std::string_view clientMessageId) const;

    std::function<std::string()> _newId;
    std::vector<Item> _items;
    std::unordered_set<std::string> _seen;
    std::deque<std::string> _seenOrder;    ///< The oldest first.
};

}
