#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

/// How an island travels to a phone that built another one than the server: runs of blocks, deflated where that helps.
/// Decoding never throws: whatever was cut, changed or made up answers false, and the cells are then to be thrown away.
namespace Zuvo::Games::Gloamforge::Logic::WorldCodec
{

using Bytes = std::vector<uint8_t>;

/// What server and phones compare. Never 0, which stands for none.
uint64_t Hash(std::span<const uint8_t> cells);

/// Runs: a block's byte and how many cells it fills, seven bits a byte, lowest first.
Bytes Pack(std::span<const uint8_t> cells);
bool Unpack(std::span<const uint8_t> packed, std::span<uint8_t> into);

/// A byte that says whether the rest is deflated, then the packed runs.
Bytes ForWire(std::span<const uint8_t> packed);
/// For phones whose zlib can't be trusted.
Bytes PlainWire(std::span<const uint8_t> packed);
bool IsDeflated(std::span<const uint8_t> wire);
bool FromWire(std::span<const uint8_t> wire, std::span<uint8_t> into);

/// Raw DEFLATE. Deflating throws std::runtime_error when zlib fails.
Bytes Deflate(std::span<const uint8_t> data);
/// No value for broken data and for more than `most` bytes, so no sender can fill the memory.
std::optional<Bytes> Inflate(std::span<const uint8_t> data, int most);
/// The most that the runs of this many cells can take.
int MostPacked(int cells);

/// Whether deflated islands come back whole here; tried once.
bool InflatesHere();

}
