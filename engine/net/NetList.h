/*
 * Replicates a list by recording operations and replaying them. A change on the server passes the
 * write check, is encoded into _changes when the object is spawned, and is then applied locally.
 * WriteChanges sends that record with its length in front; ReadChanges decodes it on the other
 * side and runs the same Apply, which raises Changed. WriteAll and ReadAll carry the whole content
 * instead and raise nothing.
 */
#pragma once

#include "base/Event.h"
#include "engine/net/NetComponent.h"

namespace Zuvo
{

/// What has happened to a list. The value is the new one, or the one removed.
template <typename T>
struct ListChange
{
    enum class Kind : uint8_t
    {
        Add,
        Value,       ///< An entry was overwritten.
        RemoveAt,
        Clear
    };
    Kind What;
    int Index;
    const T& Value;
};

/// A list that the server writes and clients read: `NetList<PlotNet> Plots{*this, "Plots"};`
///
/// Single operations travel, not the list. Each raises its event on every machine, in the server's order, right after it
/// was applied.
template <typename T>
class NetList final : public NetMember
{
public:
    NetList(NetComponent& component, const char* name, ReadBy readers = ReadBy::Everyone)
        : NetMember(component, name, readers, Delivery::Reliable, sizeof(T))
    {
    }

    int Count() const { return static_cast<int>(_items.size()); }
    const T& operator[](int index) const { return _items.at(static_cast<size_t>(index)); }
    auto begin() const { return _items.begin(); }
    auto end() const { return _items.end(); }

    void Add(const T& value) { Write(Kind::Add, Count(), value); }
    /// Writing an equal value does nothing.
    void Set(int index, const T& value)
    {
        // Stored entries went through Clean as well, so both sides are compared in the same form.
        // A bad index throws here, before anything is recorded.
        if (!IsSameValue((*this)[index], Clean(value)))
            Write(Kind::Value, index, value);
    }
    // Reading the entry first makes a bad index throw before the operation is recorded.
    void RemoveAt(int index) { Write(Kind::RemoveAt, index, T((*this)[index])); }
    void Clear()
    {
        // Clearing an empty list sends nothing and raises no event.
        if (!_items.empty())
            Write(Kind::Clear, 0, T{});
    }

    Event<const ListChange<T>&> Changed;

private:
    using Kind = typename ListChange<T>::Kind;

    static T Clean(T value)
    {
        ClearGaps(value);
        return value;
    }

    void Write(Kind kind, int index, const T& value)
    {
        if (!MayWrite())
            return;
        // The copy is taken before the list changes: in Add(list[0]) the argument refers into
        // _items, and push_back may move that storage.
        T clean = Clean(value);
        if (IsSpawned())
        {
            NetStream s(_changes);
            s.Value(kind);
            // Add needs no index, because the receiver appends at its own Count.
            if (kind != Kind::Add && kind != Kind::Clear)
                s.Packed(index);
            if (kind == Kind::Add || kind == Kind::Value)
                s.Value(clean);
            MarkChanged();
        }
        // Recording comes before applying: if a Changed handler writes to this list again, its
        // operation lands behind this one and clients replay both in the right order.
        Apply(kind, index, std::move(clean));
    }

    void Apply(Kind kind, int index, T value)
    {
        const auto at = _items.begin() + index;
        switch (kind)
        {
        case Kind::Add:
            _items.push_back(value);
            break;
        case Kind::Value:
            *at = value;
            break;
        case Kind::RemoveAt:
            // Just the index of a removal travels, so the removed value for the event is taken
            // from the local entry.
            value = std::move(*at);
            _items.erase(at);
            break;
        case Kind::Clear:
            _items.clear();
            break;
        }
        // The event refers to this local value, which is gone once Raise returns; a handler that
        // needs it later must copy it.
        Changed.Raise({kind, index, value});
    }

    void WriteAll(NetStream& s) override
    {
        uint64_t count = _items.size();
        s.Packed(count);
        for (T& item : _items)
            s.Value(item);
    }
    void ReadAll(NetStream& s) override
    {
        uint64_t count = 0;
        s.Packed(count);
        // Checked before assign allocates: a count of 1000 with 40 bytes left fails here.
        if (count > s.Remaining())
            return s.Fail();
        _items.assign(count, T{});
        for (T& item : _items)
            s.Value(item);
    }
    void WriteChanges(NetStream& s) override
    {
        uint64_t size = _changes.size();
        s.Packed(size);
        s.Bytes(_changes.data(), size);
    }
    void ReadChanges(NetStream& s) override
    {
        uint64_t size = 0;
        s.Packed(size);
        if (size > s.Remaining())
            return s.Fail();
        // Marks where this list's record ends. With 50 bytes remaining and a size of 20, the loop
        // stops at 30 and leaves those to the next member.
        const size_t rest = s.Remaining() - size;
        while (s.IsGood() && s.Remaining() > rest)
        {
            Kind kind{};
            int index = Count();
            T value{};
            s.Value(kind);
            if (kind != Kind::Add && kind != Kind::Clear)
                s.Packed(index);
            if (kind == Kind::Add || kind == Kind::Value)
                s.Value(value);
            const bool needsEntry = kind == Kind::Value || kind == Kind::RemoveAt;
            // Apply doesn't check its index, so it must be refused here. With 3 entries, Value and
            // RemoveAt accept 0 to 2.
            if (kind > Kind::Clear || (needsEntry && (index < 0 || index >= Count())))
                s.Fail();
            if (s.IsGood())
                Apply(kind, kind == Kind::Clear ? 0 : index, std::move(value));
        }
    }
    void ForgetChanges() override { _changes.clear(); }
    bool IsList() const override { return true; }

    std::vector<T> _items;
    /// Operations since the last tick, as they will travel.
    std::vector<uint8_t> _changes;
};

}
