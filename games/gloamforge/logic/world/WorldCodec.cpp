/*
 * Turns block cells into runs and back, and wraps the runs in a message whose first byte tells
 * plain from deflated. Going out, cells pass through Pack and then ForWire, which keeps the
 * deflated form only where it is smaller. Coming in, FromWire undoes both steps and writes
 * straight into the caller's cells, whose number has to match exactly. Nothing is kept between
 * calls but the one answer of InflatesHere.
 */
#include "games/gloamforge/logic/world/WorldCodec.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

#include <zlib.h>

#include "games/gloamforge/logic/world/Block.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldCodec
{

namespace
{

constexpr uint8_t Plain = 0, Deflated = 1;
constexpr int RawStream = -15;    ///< no header, no checksum

Bytes WithFlag(uint8_t flag, std::span<const uint8_t> data)
{
    Bytes wire;
    wire.reserve(data.size() + 1);
    wire.push_back(flag);
    wire.insert(wire.end(), data.begin(), data.end());
    return wire;
}

/// A run's length at the front of the data, which it takes off; 0 for none that counts.
uint64_t TakeLength(std::span<const uint8_t>& data)
{
    uint64_t length = 0;
    // Five bytes at most, so 35 bits, which the 64-bit length holds without overflow. Data that
    // ends early, or a fifth byte with its high bit still set, comes to the 0 below.
    for (int shift = 0; shift < 35 && !data.empty(); shift += 7)
    {
        const uint8_t byte = data.front();
        data = data.subspan(1);
        length |= uint64_t(byte & 0x7F) << shift;
        if (byte < 0x80)
            return length;
    }
    return 0;
}

}

uint64_t Hash(std::span<const uint8_t> cells)
{
    uint64_t hash = 0xCBF29CE484222325;
    // FNV-1a: xor first, then multiply. Both sides must keep this order and these constants, or
    // equal islands would compare as different.
    for (uint8_t cell : cells)
        hash = (hash ^ cell) * 0x100000001B3;
    return std::max<uint64_t>(hash, 1);
}

Bytes Pack(std::span<const uint8_t> cells)
{
    Bytes packed;
    packed.reserve(std::max<size_t>(16, cells.size() / 16));
    for (auto run = cells.begin(); run != cells.end();)
    {
        const auto end = std::find_if(run, cells.end(), [&](uint8_t cell) { return cell != *run; });
        packed.push_back(*run);
        size_t length = end - run;
        // The high bit says that more follows. A run of 300 leaves 0xAC here, its low seven bits
        // (44) with the high bit set, and then 2 as its last byte.
        for (; length > 0x7F; length >>= 7)
            packed.push_back(static_cast<uint8_t>(length & 0x7F) | 0x80);
        packed.push_back(static_cast<uint8_t>(length));
        run = end;
    }
    return packed;
}

bool Unpack(std::span<const uint8_t> packed, std::span<uint8_t> into)
{
    while (!packed.empty())
    {
        const uint8_t block = packed.front();
        packed = packed.subspan(1);
        const uint64_t length = TakeLength(packed);
        // Checked before the fill, so that no run writes past the cells. Runs ahead of a bad one
        // have been written by then.
        if (block >= Blocks::Count || length == 0 || length > into.size())
            return false;
        std::fill_n(into.begin(), length, block);
        into = into.subspan(length);
    }
    // Runs that end early leave cells unfilled, and that counts as failure too.
    return into.empty();
}

Bytes ForWire(std::span<const uint8_t> packed)
{
    try
    {
        if (const Bytes deflated = Deflate(packed); deflated.size() < packed.size())
            return WithFlag(Deflated, deflated);
    }
    catch (const std::exception&)
    {
        // Sent plain it arrives just as well.
    }
    return PlainWire(packed);
}

Bytes PlainWire(std::span<const uint8_t> packed)
{
    return WithFlag(Plain, packed);
}

bool IsDeflated(std::span<const uint8_t> wire)
{
    return !wire.empty() && wire.front() == Deflated;
}

bool FromWire(std::span<const uint8_t> wire, std::span<uint8_t> into)
{
    if (wire.empty())
        return false;
    if (wire.front() == Plain)
        return Unpack(wire.subspan(1), into);
    if (wire.front() != Deflated)
        return false;
    // The cells wanted set the cap: runs that need more room than MostPacked allows could not be
    // valid for them anyway.
    const std::optional<Bytes> packed = Inflate(wire.subspan(1), MostPacked(static_cast<int>(into.size())));
    return packed && Unpack(*packed, into);
}

Bytes Deflate(std::span<const uint8_t> data)
{
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, RawStream, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("zlib does not start");
    // deflateBound gives room for the whole stream, so a single call with Z_FINISH can reach
    // Z_STREAM_END.
    Bytes deflated(deflateBound(&stream, data.size()));
    stream.next_in = const_cast<uint8_t*>(data.data());
    stream.avail_in = static_cast<uInt>(data.size());
    stream.next_out = deflated.data();
    stream.avail_out = static_cast<uInt>(deflated.size());
    const int result = deflate(&stream, Z_FINISH);
    deflated.resize(stream.total_out);
    // Ended before the result is looked at, so that zlib's memory is freed on failure as well.
    deflateEnd(&stream);
    if (result != Z_STREAM_END)
        throw std::runtime_error("zlib does not deflate");
    return deflated;
}

std::optional<Bytes> Inflate(std::span<const uint8_t> data, int most)
{
    z_stream stream{};
    if (data.empty() || most < 1 || inflateInit2(&stream, RawStream) != Z_OK)
        return std::nullopt;
    stream.next_in = const_cast<uint8_t*>(data.data());
    stream.avail_in = static_cast<uInt>(data.size());

    // Room for one byte too many tells a full stream from one without end.
    const size_t limit = static_cast<size_t>(most) + 1;
    Bytes inflated(std::min(limit, std::max<size_t>(4096, 4 * data.size())));
    int result = Z_OK;
    while (result == Z_OK && stream.total_out < limit)
    {
        if (stream.total_out == inflated.size())
            inflated.resize(std::min(limit, 2 * inflated.size()));
        // Set anew each round, since growing may have moved the buffer.
        stream.next_out = inflated.data() + stream.total_out;
        stream.avail_out = static_cast<uInt>(inflated.size() - stream.total_out);
        // Input that was cut short gets no further in the next round: zlib then answers
        // Z_BUF_ERROR, which ends the loop.
        result = inflate(&stream, Z_NO_FLUSH);
    }
    inflated.resize(stream.total_out);
    inflateEnd(&stream);
    return result == Z_STREAM_END && inflated.size() < limit ? std::optional(std::move(inflated)) : std::nullopt;
}

int MostPacked(int cells)
{
    constexpr int Most = std::numeric_limits<int>::max();
    // The worst case is cells that all differ from their neighbours, at two bytes each: 100 cells
    // give 216, with 16 to spare. Near half the range of int the doubling would overflow, so the
    // answer stays at a fixed top there.
    return cells < 1 ? 16 : cells < (Most - 17) / 2 ? 2 * cells + 16 : Most - 1;
}

bool InflatesHere()
{
    static const bool whole = [] {
        Bytes cells(4096);
        for (size_t i = 0; i < cells.size(); ++i)
            cells[i] = i / 37 % 2 == 0 ? 3 : i / 11 % 3 == 0 ? 2 : 0;
        const Bytes wire = ForWire(Pack(cells));
        Bytes back(cells.size());
        // ForWire quietly falls back to plain, which would come back whole without zlib having
        // done anything. That is why the flag is checked first.
        return IsDeflated(wire) && FromWire(wire, back) && back == cells;
    }();
    return whole;
}

}
