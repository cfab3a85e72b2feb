#pragma once

#include "base/Event.h"
#include "engine/net/FixedText.h"
#include "engine/net/NetComponent.h"

namespace Zuvo
{

/// A value that the server writes and clients read: `NetVar<int> Coins{*this, "Coins"};`
///
/// Read it like the value itself (`Coins`, `Farm->Level`), write it with `=`. Writing an equal value does nothing. Clients
/// get the latest value of each network tick, so they may miss what lay between two ticks, never the last.
template <typename T>
class NetVar final : public NetMember
{
public:
    NetVar(NetComponent& component, const char* name, ReadBy readers = ReadBy::Everyone, Delivery how = Delivery::Reliable)
        : NetMember(component, name, readers, how, sizeof(T))
    {
    }
    NetVar(NetComponent& component, const char* name, const T& initial, ReadBy readers = ReadBy::Everyone)
        : NetMember(component, name, readers, Delivery::Reliable, sizeof(T)), _value(initial)
    {
    }

    const T& Value() const { return _value; }
    operator const T&() const { return _value; }
    const T* operator->() const { return &_value; }

    const T& operator=(const T& value)
    {
        T next = value;
        ClearGaps(next);
        if (IsSameValue(_value, next) || !MayWrite())
            return _value;
        const T before = std::exchange(_value, std::move(next));
        MarkChanged();
        Changed.Raise(before, _value);
        return _value;
    }
    const T& operator=(const NetVar& other) { return *this = other._value; }

    /// Before and now. On the server inside the write; on clients once everything that came with it has been applied.
    /// Not for the value an object enters the game with.
    Event<const T&, const T&> Changed;

private:
    void WriteAll(NetStream& s) override { s.Value(_value); }
    void ReadAll(NetStream& s) override { s.Value(_value); }
    void WriteChanges(NetStream& s) override { s.Value(_value); }
    void ReadChanges(NetStream& s) override
    {
        _before = _value;
        s.Value(_value);
    }
    void RaiseChanged() override
    {
        if (!IsSameValue(_before, _value))
            Changed.Raise(T(_before), _value);
    }

    T _value{};
    T _before{};
};

}
