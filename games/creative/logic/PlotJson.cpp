/*
 * Turns blocks and edits into JSON and back. Reading is strict about numbers: Read takes whole
 * ones that fit an int, and ReadBlock or ReadOp gives up the entry when a needed one is missing.
 * Whether a kind, a cell or a user makes sense is left to PlotState. Times travel as ages, so
 * writer and reader each count from their own `now`.
 */
#include "games/creative/logic/PlotJson.h"

#include <algorithm>
#include <limits>

#include <boost/describe/enum_to_string.hpp>
#include <boost/mp11/algorithm.hpp>

#include "base/Text.h"

namespace Zuvo::Games::Creative::Logic
{

namespace
{

using boost::json::array;
using boost::json::object;
using boost::json::value;

// Both directions clamp to this, which also keeps the age within an int when it is written.
constexpr double OldestMs = 600'000.0;

/// "place", as edits travel and are stored.
std::string NameOf(PlotOpKind kind)
{
    return ToLowerAscii(boost::describe::enum_to_string(kind, ""));
}

std::optional<PlotOpKind> KindCalled(std::string_view name)
{
    // Compares with what NameOf writes for each enumerator, so a new kind of edit is read without
    // a change here. Case counts: "place" is found, "Place" is not.
    std::optional<PlotOpKind> called;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<PlotOpKind>>([&](auto kind)
    {
        if (name == NameOf(kind.value))
            called = kind.value;
    });
    return called;
}

/// False when the member is missing or no number that fits.
bool Read(const object& from, std::string_view key, int& into)
{
    const value* const member = from.if_contains(key);
    if (!member || !member->is_number())
        return false;
    const double number = member->to_number<double>();
    // The range comes before the cast, because casting a double that doesn't fit an int is
    // undefined. Written as a negation it refuses NaN too. 3.0 passes as 3, while 2.5 would become
    // 2 and is refused. `into` stays untouched on failure.
    if (!(number >= std::numeric_limits<int>::min() && number <= std::numeric_limits<int>::max()) || number != static_cast<int>(number))
        return false;
    into = static_cast<int>(number);
    return true;
}

std::string Text(const object& from, std::string_view key)
{
    const value* const member = from.if_contains(key);
    return member && member->is_string() ? std::string(std::string_view(member->get_string())) : std::string();
}

std::optional<PlotBlock> ReadBlock(const value& from)
{
    const object* const entry = from.if_object();
    if (!entry)
        return std::nullopt;
    // A missing kind becomes an empty text and doesn't fail here; PlotState::Check refuses kinds
    // it doesn't know.
    PlotBlock block{.Kind = Text(*entry, "kind")};
    const bool isWhole = Read(*entry, "id", block.Id) && Read(*entry, "x", block.X) && Read(*entry, "y", block.Y) &&
                         Read(*entry, "z", block.Z) && Read(*entry, "rot", block.Rot);
    return isWhole ? std::optional(std::move(block)) : std::nullopt;
}

/// The members of a block, after those that stand there already.
object& Write(object& to, const PlotBlock& block)
{
    to["id"] = block.Id;
    to["x"] = block.X;
    to["y"] = block.Y;
    to["z"] = block.Z;
    to["kind"] = block.Kind;
    to["rot"] = block.Rot;
    return to;
}

}

std::vector<PlotBlock> PlotJson::ParseBlocks(const value& blocks)
{
    std::vector<PlotBlock> read;
    if (const array* const list = blocks.if_array())
        for (const value& entry : *list)
            if (auto block = ReadBlock(entry))
                read.push_back(std::move(*block));
    return read;
}

array PlotJson::WriteBlocks(std::span<const PlotBlock> blocks)
{
    array written;
    for (const PlotBlock& block : blocks)
    {
        object entry;
        // Write returns a reference to `entry`, so this moves the local object into the array
        // instead of copying it.
        written.push_back(std::move(Write(entry, block)));
    }
    return written;
}

std::optional<PlotOp> PlotJson::ReadOp(const value& op, double now)
{
    const object* const entry = op.if_object();
    if (!entry)
        return std::nullopt;
    const std::optional<PlotOpKind> kind = KindCalled(Text(*entry, "op"));
    if (!kind)
        return std::nullopt;
    // A missing user stays empty here, and PlotState::Apply answers such an edit with BadOp.
    PlotOp read{.Op = *kind, .By = Text(*entry, "by")};
    if (read.Op == PlotOpKind::Place)
    {
        // The members of the block stand beside "op" and "by" in the same object, so the whole
        // edit is read as a block.
        auto block = ReadBlock(op);
        if (!block)
            return std::nullopt;
        read.Block = std::move(*block);
    }
    else if (!Read(*entry, "id", read.Block.Id) || (read.Op == PlotOpKind::Rotate && !Read(*entry, "rot", read.Block.Rot)))
        return std::nullopt;
    // Stays 0 when "ageMs" is missing or unusable: the edit then counts as made just now rather
    // than being refused.
    int age = 0;
    Read(*entry, "ageMs", age);
    // With `now` at 1000 s, an age of 2500 ms gives 997.5. Negative ages count as 0, and those
    // above the limit give 400.
    read.At = now - std::clamp(static_cast<double>(age), 0.0, OldestMs) / 1000.0;
    return read;
}

array PlotJson::WriteOps(std::span<const PlotOp> ops, double now)
{
    array written;
    for (const PlotOp& op : ops)
    {
        object entry{{"op", NameOf(op.Op)}};
        if (op.Op == PlotOpKind::Place)
            Write(entry, op.Block);
        else
            entry["id"] = op.Block.Id;
        if (op.Op == PlotOpKind::Rotate)
            entry["rot"] = op.Block.Rot;
        entry["by"] = op.By;
        // The reverse of ReadOp: 997.5 at 1000 s gives 2500. A time after `now` gives 0, and
        // fractions of a millisecond are cut off.
        entry["ageMs"] = static_cast<int>(std::clamp((now - op.At) * 1000.0, 0.0, OldestMs));
        written.push_back(std::move(entry));
    }
    return written;
}

}
