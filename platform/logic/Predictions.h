#pragma once

#include <algorithm>
#include <iterator>
#include <optional>
#include <vector>

namespace Zuvo::Platform::Logic
{

/// What a client has already shown and the server has yet to confirm: a block placed, an egg snatched. The server answers
/// requests in the order they were sent, so each answer settles the oldest guess that waits; replicated state then removes
/// a guess by its key, and what stays unsettled too long is handed back to be undone.
template <typename T>
class Predictions
{
public:
    struct Entry
    {
        int Key = 0;
        T Data{};
        float At = 0.0f;          ///< Seconds of the caller's clock.
        bool Answered = false;    ///< Accepted, and still held until the state shows it.
    };

    static constexpr float DefaultTimeout = 1.0f;
    float Timeout = DefaultTimeout;

    int Count() const { return static_cast<int>(_entries.size()); }
    const Entry& operator[](int index) const { return _entries.at(static_cast<size_t>(index)); }
    bool Has(int key) const { return Find(key) != _entries.end(); }

    std::optional<T> Get(int key) const
    {
        const auto found = Find(key);
        return found == _entries.end() ? std::nullopt : std::optional<T>(found->Data);
    }

    /// False, and nothing changes, when the key is already guessed.
    bool Add(int key, T data, float now)
    {
        if (Has(key))
            return false;
        _entries.push_back({key, std::move(data), now, false});
        return true;
    }

    std::optional<T> Remove(int key)
    {
        const auto found = Find(key);
        if (found == _entries.end())
            return std::nullopt;
        std::optional<T> data(found->Data);
        _entries.erase(found);
        return data;
    }

    /// Settles the oldest guess without an answer: accepted ones stay, refused ones leave. None when nothing waits.
    std::optional<Entry> Answer(bool ok)
    {
        const auto oldest = std::find_if(_entries.begin(), _entries.end(), [](const Entry& e) { return !e.Answered; });
        if (oldest == _entries.end())
            return std::nullopt;
        oldest->Answered = ok;
        std::optional<Entry> settled(*oldest);
        if (!ok)
            _entries.erase(oldest);
        return settled;
    }

    /// Moves what is older than Timeout to the end of `into`, answered or not; returns how many.
    int TakeExpired(float now, std::vector<Entry>& into)
    {
        const auto old = [&](const Entry& e) { return now - e.At >= Timeout; };
        std::copy_if(_entries.begin(), _entries.end(), std::back_inserter(into), old);
        return static_cast<int>(std::erase_if(_entries, old));
    }

    void TakeAll(std::vector<Entry>& into)
    {
        into.insert(into.end(), _entries.begin(), _entries.end());
        _entries.clear();
    }

private:
    auto Find(int key) const
    {
        return std::find_if(_entries.begin(), _entries.end(), [key](const Entry& e) { return e.Key == key; });
    }

    std::vector<Entry> _entries;
};

}
