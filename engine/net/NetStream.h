#pragma once

#include <array>
#include <bit>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

#include "base/Math.h"
#include "engine/net/PlainValue.h"

namespace Zuvo
{

static_assert(std::endian::native == std::endian::little, "Values travel as they lie in memory.");

class NetStream;

/// A type with one routine for both directions: `void Serialize(NetStream& s) { s.Fields(Position, Facing, LastSeq); }`
template <typename T>
concept HasSerialize = requires(T& value, NetStream& s) { value.Serialize(s); };

/// Bytes on their way out, or in. Reading past the end gives zeros and makes the stream bad: whoever reads a message drops
/// it then, so a Serialize routine needs no checks of its own.
class NetStream
{
public:
    explicit NetStream(std::vector<uint8_t>& out) : _out(&out) {}
    explicit NetStream(std::span<const uint8_t> in) : _at(in.data()), _end(in.data() + in.size()) {}

    bool IsReading() const { return !_out; }
    bool IsGood() const { return _good; }
    void Fail() { _good = false; }
    /// Bytes left to read.
    size_t Remaining() const { return static_cast<size_t>(_end - _at); }
    /// The next bytes as a stream of their own.
    NetStream Take(size_t size)
    {
        size = _good ? std::min(size, Remaining()) : 0;
        _at += size;
        return NetStream(std::span(_at - size, size));
    }

    void Bytes(void* data, size_t size)
    {
        if (_out)
        {
            const size_t start = _out->size();
            _out->resize(start + size);
            std::memcpy(_out->data() + start, data, size);
        }
        else if (_good && size <= Remaining())
        {
            std::memcpy(data, _at, size);
            _at += size;
        }
        else
        {
            _good = false;
            std::memset(data, 0, size);
        }
    }

    /// Members one after the other, each at its natural width without padding.
    template <typename... T>
    void Fields(T&... fields)
    {
        (Field(fields), ...);
    }

    /// A whole number in as few bytes as it needs, 7 bits in each.
    void Packed(uint64_t& number);
    template <typename T>
    void Packed(T& number)
    {
        uint64_t wide = number;
        Packed(wide);
        number = static_cast<T>(wide);
    }

    /// One argument, variable or list entry: whole numbers packed, floats as they are, texts and byte arrays with their
    /// length, types with a Serialize by it, other plain structs as they lie in memory.
    template <typename T>
    void Value(T& value)
    {
        if constexpr (HasSerialize<T>)
            value.Serialize(*this);
        else if constexpr (std::is_same_v<T, std::vector<uint8_t>> || std::is_same_v<T, std::string>)
            Block(value);
        else if constexpr (std::is_enum_v<T>)
        {
            auto number = static_cast<std::underlying_type_t<T>>(value);
            Value(number);
            value = static_cast<T>(number);
        }
        else if constexpr (std::is_integral_v<T> && sizeof(T) > 1)
        {
            // Zig-zag: small negative numbers stay short.
            using Wide = std::make_unsigned_t<T>;
            Wide wide = static_cast<Wide>(value);
            if constexpr (std::is_signed_v<T>)
                wide = static_cast<Wide>((wide << 1) ^ (value < 0 ? ~Wide(0) : Wide(0)));
            Packed(wide);
            if constexpr (std::is_signed_v<T>)
                wide = static_cast<Wide>((wide >> 1) ^ (~(wide & 1) + 1));
            value = static_cast<T>(wide);
        }
        else
            Field(value);
    }

private:
    template <typename T>
    void Field(T& field)
    {
        if constexpr (std::is_same_v<T, bool>)
        {
            uint8_t byte = field;
            Bytes(&byte, 1);
            field = byte != 0;
        }
        else if constexpr (HasSerialize<T>)
            field.Serialize(*this);
        else
        {
            static_assert(PlainValue<T>, "Give this type a Serialize routine.");
            if (_out)
                ClearGaps(field);
            Bytes(&field, sizeof field);
        }
    }

    template <typename T, size_t N>
    void Field(std::array<T, N>& fields)
    {
        if constexpr (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>)
            Bytes(fields.data(), sizeof fields);
        else
            for (T& field : fields)
                Field(field);
    }

    template <typename Container>
    void Block(Container& block)
    {
        uint64_t size = block.size();
        Packed(size);
        if (IsReading())
        {
            if (size > Remaining())
                return Fail();
            block.resize(size);
        }
        Bytes(block.data(), size);
    }

    std::vector<uint8_t>* _out = nullptr;
    const uint8_t* _at = nullptr;
    const uint8_t* _end = nullptr;
    bool _good = true;
};

inline void NetStream::Packed(uint64_t& number)
{
    if (_out)
    {
        uint64_t rest = number;
        for (; rest > 0x7F; rest >>= 7)
            _out->push_back(static_cast<uint8_t>(rest | 0x80));
        _out->push_back(static_cast<uint8_t>(rest));
        return;
    }
    number = 0;
    for (int shift = 0; shift < 64; shift += 7)
    {
        uint8_t byte = 0;
        Bytes(&byte, 1);
        number |= static_cast<uint64_t>(byte & 0x7F) << shift;
        if (byte < 0x80)
            return;
    }
    Fail();
}

}
