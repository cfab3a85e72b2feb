/*
 * Keeps a column of timed notes and questions, the newest added at the front. Post merges a
 * repeated note into the one already there, while Ask always adds. TakeFading and then TakeExpired
 * follow each item to its end, and Trim cuts the column to a cap. Apart from Remove, whatever
 * takes items out appends their ids to the caller's list, which is never emptied here.
 */
#include "platform/logic/ColumnFeed.h"

#include <algorithm>
#include <tuple>

#include "base/Text.h"

namespace Zuvo::Platform::Logic
{

const ColumnFeed::Item* ColumnFeed::Find(int id) const
{
    const auto found = std::find_if(_items.begin(), _items.end(), [id](const Item& item) { return item.Id == id; });
    return found == _items.end() ? nullptr : &*found;
}

ColumnFeed::Item& ColumnFeed::Add(std::string_view text, float seconds, double now)
{
    Item& made = *_items.emplace(_items.begin());
    made.Id = ++_lastId;
    made.Text = text;
    made.LastAt = now;
    // A negative time counts as zero, so Until is never earlier than now.
    made.Until = now + std::max(0.0f, seconds);
    return made;
}

const ColumnFeed::Item* ColumnFeed::Post(std::string_view text, bool danger, float seconds, double now)
{
    if (text.empty())
        return nullptr;
    // Questions are skipped: a note with the same words as a question becomes an item of its own.
    const auto same = std::find_if(_items.begin(), _items.end(), [&](const Item& item) { return !item.Ask && item.Text == text; });
    if (same == _items.end())
    {
        Item& made = Add(text, seconds, now);
        made.Danger = danger;
        return &made;
    }
    ++same->Count;
    same->Danger |= danger;
    same->LastAt = now;
    // A repeat can lengthen the stay but not shorten it: with Until at 10, three more seconds
    // posted at 4 leave 10, and posted at 9 make 12.
    same->Until = std::max(same->Until, now + std::max(0.0f, seconds));
    // Lets TakeFading report the item again when its new end comes near.
    same->Fading = false;
    return &*same;
}

const ColumnFeed::Item& ColumnFeed::Ask(std::string_view text, float seconds, double now)
{
    Item& made = Add(text, seconds, now);
    made.Ask = true;
    return made;
}

bool ColumnFeed::Remove(int id)
{
    return std::erase_if(_items, [id](const Item& item) { return item.Id == id; }) > 0;
}

int ColumnFeed::MessageCap(int deviceCap, int pins, bool banner)
{
    // Two pins take the room of one message, rounded up: a cap of 5 with a banner and 3 pins
    // leaves 5 - 1 - 2 = 2. At least one message always fits.
    return std::max(1, deviceCap - (banner ? 1 : 0) - (std::max(0, pins) + 1) / 2);
}

int ColumnFeed::Trim(int cap, std::vector<int>& gone)
{
    int dropped = 0;
    while (static_cast<int>(_items.size()) > std::max(1, cap) && DropNoteFirst(gone))
        ++dropped;
    return dropped;
}

int ColumnFeed::Latest() const
{
    // Of items with equal times max_element picks the first, which is the one added last.
    const auto latest =
        std::max_element(_items.begin(), _items.end(), [](const Item& a, const Item& b) { return a.LastAt < b.LastAt; });
    return latest == _items.end() ? -1 : static_cast<int>(latest - _items.begin());
}

bool ColumnFeed::DropOne(std::vector<int>& gone)
{
    const int latest = Latest();
    const auto matters = [](const Item& item) { return item.Danger || item.Ask; };
    int drop = -1;
    for (int i = 0; i < static_cast<int>(_items.size()); ++i)
    {
        if (i == latest)
            continue;
        const Item& item = _items[i];
        // Plain notes go before dangers and questions, and within a group the least recently
        // posted goes first. On equal times "<=" moves on to the item further back, which was
        // added earlier.
        if (drop < 0 || matters(item) < matters(_items[drop]) ||
            (matters(item) == matters(_items[drop]) && item.LastAt <= _items[drop].LastAt))
            drop = i;
    }
    // Happens when the column is empty or holds only the latest item, which is always spared; Trim
    // then stops.
    if (drop < 0)
        return false;
    gone.push_back(_items[drop].Id);
    _items.erase(_items.begin() + drop);
    return true;
}

bool ColumnFeed::DropNoteFirst(std::vector<int>& gone)
{
    // False sorts before true, so this finds a plain note first, then a danger, then a question,
    // the oldest of each.
    const auto first = std::ranges::min_element(_items, {}, [](const Item& item) { return std::tuple(item.Ask, item.Danger, item.LastAt); });
    // With notes and questions mixed, even the latest note goes before any question. When there is
    // only one sort, DropOne decides and spares the latest.
    if (first == _items.end() || first->Ask || std::ranges::none_of(_items, &Item::Ask))
        return DropOne(gone);
    gone.push_back(first->Id);
    _items.erase(first);
    return true;
}

int ColumnFeed::TakeFading(double now, std::vector<int>& into)
{
    int taken = 0;
    // The flag makes each item reported once per fade; it stays in the column until TakeExpired
    // removes it.
    for (Item& item : _items)
        if (!item.Fading && item.Until - FadeOut <= now)
        {
            item.Fading = true;
            into.push_back(item.Id);
            ++taken;
        }
    return taken;
}

template <typename Leaves>
int ColumnFeed::Take(std::vector<int>& gone, const Leaves& leaves)
{
    const size_t before = gone.size();
    std::erase_if(_items, [&](const Item& item)
    {
        if (!leaves(item))
            return false;
        gone.push_back(item.Id);
        return true;
    });
    return static_cast<int>(gone.size() - before);
}

int ColumnFeed::TakeExpired(double now, std::vector<int>& into)
{
    return Take(into, [now](const Item& item) { return item.Until <= now; });
}

void ColumnFeed::Clear(std::vector<int>& gone)
{
    Take(gone, [](const Item&) { return true; });
}

void ColumnFeed::ClearNotes(std::vector<int>& gone)
{
    Take(gone, [](const Item& item) { return !item.Ask; });
}

std::string ColumnFeed::Brief(std::string_view text, size_t max)
{
    std::u32string letters = ToUtf32(text);
    if (max < 2 || letters.size() <= max)
        return std::string(text);
    // Cuts at a blank only in the second half: "Stage three cleared" with max 10 breaks at 5 and
    // gives "Stage…". Otherwise max - 1 letters stay, leaving room for the ellipsis.
    const size_t blank = letters.rfind(U' ', max - 1);
    letters.resize(blank != std::u32string::npos && blank >= max / 2 ? blank : max - 1);
    constexpr std::u32string_view Loose = U" \u00B7,\u060C\u061B:";
    // Drops separators left before the ellipsis. If nothing else remains, npos + 1 wraps to 0 and
    // the text becomes empty.
    letters.resize(letters.find_last_not_of(Loose) + 1);
    return FromUtf32(letters) + "…";
}

}
