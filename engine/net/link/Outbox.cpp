#include "engine/net/link/Outbox.h"

#include <utility>

namespace Zuvo
{

NetStream& Outbox::Begin(NetMessage kind, Delivery how, LinkSet to)
{
    _start = Bytes.size();
    _how = how;
    _to = to;
    const uint8_t head[] = {0, 0, 0, static_cast<uint8_t>(kind)};
    Bytes.insert(Bytes.end(), std::begin(head), std::end(head));
    return _stream;
}

bool Outbox::End()
{
    const size_t whole = Bytes.size() - _start, content = whole - 4;
    if (_to == 0 || (_how == Delivery::Fast && whole > FastLimit) || content > 0xFFFFFF)
    {
        Bytes.resize(_start);
        return _to == 0;
    }
    Bytes[_start] = static_cast<uint8_t>(content);
    Bytes[_start + 1] = static_cast<uint8_t>(content >> 8);
    Bytes[_start + 2] = static_cast<uint8_t>(content >> 16);

    if (!Parcels.empty() && _how != Delivery::Bulk)
    {
        Parcel& last = Parcels.back();
        const bool fits = _how == Delivery::Reliable || last.Size + whole <= FastLimit;
        if (last.What == Parcel::Job::Send && last.How == _how && last.To == _to && fits)
        {
            last.Size += static_cast<uint32_t>(whole);
            return true;
        }
    }
    Parcels.push_back({Parcel::Job::Send, _how, _to, static_cast<uint32_t>(_start), static_cast<uint32_t>(whole)});
    return true;
}

void Outbox::Clear()
{
    Bytes.clear();
    Parcels.clear();
}

void Outbox::MoveTo(Outbox& other)
{
    if (other.IsEmpty())
    {
        std::swap(Bytes, other.Bytes);
        std::swap(Parcels, other.Parcels);
        Clear();
        return;
    }
    const auto offset = static_cast<uint32_t>(other.Bytes.size());
    other.Bytes.insert(other.Bytes.end(), Bytes.begin(), Bytes.end());
    for (Parcel parcel : Parcels)
    {
        parcel.Offset += offset;
        other.Parcels.push_back(parcel);
    }
    Clear();
}

}
