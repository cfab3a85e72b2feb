#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Zuvo::Platform::Logic
{

/// The short messages and questions of the HUD column: repeats become one, few remain, each has its time. Times are seconds on
/// the caller's clock. What leaves is told by its id, added to the caller's list.
class ColumnFeed
{
public:
    static constexpr float FadeIn = 0.15f;     ///< Seconds, as in the theme.
    static constexpr float FadeOut = 0.35f;    ///< Before its time is up.
    static constexpr size_t PhoneBannerTitle = 40, PhoneBannerText = 110;    ///< Letters that a phone has room for.

    struct Item
    {
        int Id = 0;             ///< Never given twice.
        std::string Text;
        bool Danger = false;
        bool Ask = false;       ///< A question: never merged, and notes are cleared without it.
        int Count = 1;          ///< How often the same note came.
        double LastAt = 0.0;
        double Until = 0.0;
        bool Fading = false;
    };

    /// The newest first. Repeats stay where they are.
    const std::vector<Item>& Items() const { return _items; }
    size_t Count() const { return _items.size(); }
    const Item* Find(int id) const;

    /// A note, or one more of the same: then its count is above 1. None for an empty text. Holds until the next change.
    const Item* Post(std::string_view text, bool danger, float seconds, double now);
    const Item& Ask(std::string_view text, float seconds, double now);
    bool Remove(int id);

    /// How many there may be: a banner takes the room of one, and so does each pair of pins.
    static int MessageCap(int deviceCap, int pins, bool banner);
    /// Drops until that many are left, at least one; a question last.
    int Trim(int cap, std::vector<int>& gone);
    /// Plain notes go before alarms and questions, and the one that came longest ago before others. The latest stays: false when
    /// there is no other.
    bool DropOne(std::vector<int>& gone);
    /// As DropOne, but an unanswered question outlasts every note, the latest too.
    bool DropNoteFirst(std::vector<int>& gone);

    int TakeFading(double now, std::vector<int>& into);
    int TakeExpired(double now, std::vector<int>& into);
    void Clear(std::vector<int>& gone);
    void ClearNotes(std::vector<int>& gone);

    /// At most that many letters, cut at a word where that leaves enough, with an ellipsis.
    static std::string Brief(std::string_view text, size_t max);

private:
    Item& Add(std::string_view text, float seconds, double now);
    int Latest() const;
    template <typename Leaves>
    int Take(std::vector<int>& gone, const Leaves& leaves);

    std::vector<Item> _items;
    int _lastId = 0;
};

}
