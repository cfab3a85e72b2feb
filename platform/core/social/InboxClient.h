#pragma once

#include "platform/core/social/BackendCopy.h"
#include "platform/records/InboxRecords.h"

namespace Zuvo::Platform
{

/// What happened to the user, the newest first, loaded page by page.
class InboxClient final : public BackendCopy
{
public:
    InboxClient(ApiClient& api, RealtimeClient& realtime) : BackendCopy(api, realtime, "Inbox") {}

    const std::vector<InboxItemDto>& Items() const { return _items; }
    /// How many there are in all, not only among the loaded ones.
    int Unread() const { return _unread; }
    bool HasMore() const { return !_nextBefore.empty(); }
    Event<const InboxItemDto&> ItemReceived;

    /// The next older page.
    Task<> LoadMoreAsync();
    Task<> MarkShownReadAsync();
    Task<> RemoveAsync(std::string id);
    /// For requests and invitations that are answered elsewhere than in the inbox: their notice goes with the answer.
    Task<> AfterAnswer(Task<> answer);

private:
    Task<> Load() override;
    void Clear() override;
    void Received(const std::string& type, const Json& data) override;
    bool Holds(const std::string& id) const;
    void Finish(const InboxPage& page);

    std::vector<InboxItemDto> _items;
    int _unread = 0;
    std::string _nextBefore;
};

}
