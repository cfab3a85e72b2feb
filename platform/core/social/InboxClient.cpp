#include "platform/core/social/InboxClient.h"
#include "platform/logic/BackendWords.h"

#include <algorithm>

namespace Zuvo::Platform
{

namespace
{

constexpr const char* NewestPage = "/v1/inbox?limit=30";

}

Task<> InboxClient::Load()
{
    const InboxPage page = co_await Get<InboxPage>(NewestPage);
    _items = page.Items;
    Finish(page);
}

void InboxClient::Clear()
{
    _items.clear();
    _unread = 0;
    _nextBefore.clear();
}

Task<> InboxClient::LoadMoreAsync()
{
    if (!HasMore())
        co_return;
    const InboxPage page = co_await _api.Get<InboxPage>(NewestPage + ("&before=" + _nextBefore));
    for (const InboxItemDto& item : page.Items)
        if (!Holds(item.Id))
            _items.push_back(item);
    Finish(page);
}

void InboxClient::Finish(const InboxPage& page)
{
    _nextBefore = page.NextBefore;
    _unread = page.Unread;
    Changed.Raise();
}

Task<> InboxClient::MarkShownReadAsync()
{
    if (_items.empty() || _unread == 0)
        co_return;
    const JsonObject body{{"upToId", _items.front().Id}};
    const UnreadResponse answer = co_await _api.Post<UnreadResponse>("/v1/inbox/read", body);
    for (InboxItemDto& item : _items)
        item.Read = true;
    _unread = answer.Unread;
    Changed.Raise();
}

Task<> InboxClient::RemoveAsync(std::string id)
{
    co_await _api.Delete<void>("/v1/inbox/" + id);
    std::erase_if(_items, [&](const InboxItemDto& item) { return item.Id == id; });
    Changed.Raise();
}

Task<> InboxClient::AfterAnswer(Task<> answer)
{
    try
    {
        co_await std::move(answer);
    }
    catch (const ApiException&)
    {
        LoadSoon();    // Somebody else may have answered it.
        throw;
    }
    LoadSoon();
}

void InboxClient::Received(const std::string& type, const Json& data)
{
    if (type != Logic::EventNames::InboxNew)
        return;
    const auto item = FromJson<InboxItemDto>(data);
    if (Holds(item.Id))
        return;
    _items.insert(_items.begin(), item);
    _unread += !item.Read;
    ItemReceived.Raise(item);
    Changed.Raise();
}

bool InboxClient::Holds(const std::string& id) const
{
    return std::any_of(_items.begin(), _items.end(), [&](const InboxItemDto& item) { return item.Id == id; });
}

}
