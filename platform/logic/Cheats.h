#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Zuvo::Platform::Logic
{

/// Kinds of cheat that the backend may allow a player in a session. Whoever uses one is paid nothing for it.
enum class CheatFlags : uint8_t
{
    None = 0,
    God = 1,
    Speed = 2,
    Items = 4,
    Stages = 8
};

constexpr CheatFlags operator|(CheatFlags a, CheatFlags b) { return CheatFlags(uint8_t(a) | uint8_t(b)); }
constexpr CheatFlags operator&(CheatFlags a, CheatFlags b) { return CheatFlags(uint8_t(a) & uint8_t(b)); }
constexpr CheatFlags operator^(CheatFlags a, CheatFlags b) { return CheatFlags(uint8_t(a) ^ uint8_t(b)); }

/// What a player asks for: two switches and two actions that the game carries out once.
enum class CheatOp : uint8_t
{
    State,
    God,
    Speed,
    Items,
    Finish
};

enum class CheatAnswer : uint8_t
{
    Ok,
    NotAllowed,
    NotNow    ///< Allowed, but the game could not do it now.
};

namespace CheatRules
{

inline constexpr CheatFlags All = CheatFlags(15);
inline constexpr float SpeedFactor = 2.0f;
/// The order of every listing of names.
inline constexpr CheatFlags Each[] = {CheatFlags::God, CheatFlags::Speed, CheatFlags::Items, CheatFlags::Stages};

constexpr CheatFlags Clean(int bits) { return CheatFlags(bits & 15); }
constexpr bool Has(CheatFlags set, CheatFlags one) { return one != CheatFlags::None && (set & one) == one; }
CheatFlags Needs(CheatOp op);
constexpr bool IsSwitch(CheatOp op) { return op == CheatOp::God || op == CheatOp::Speed; }
/// Empty for anything but a single kind.
std::string_view NameOf(CheatFlags one);
std::vector<std::string> Names(CheatFlags set);
/// Unknown names are ignored; case and white space around a name do not count.
CheatFlags FromNames(const std::vector<std::string>& names);

}

/// What one player may use, has switched on and has used; the worker keeps it through reconnections.
class CheatLedger
{
public:
    CheatFlags Allowed() const { return _allowed; }
    CheatFlags On() const { return _on; }
    CheatFlags Used() const { return _used; }
    CheatFlags Reported() const { return _reported; }
    CheatFlags Unreported() const { return CheatFlags(uint8_t(_used) & ~uint8_t(_reported)); }
    CheatFlags Usable(CheatFlags supported) const { return supported & _allowed; }

    /// At every approval of the player's connection. Switches that are no longer allowed go off.
    void Allow(CheatFlags allowed);
    /// Flips switches at once; the actions are only allowed here, and marked used when the game has done them.
    CheatAnswer Press(CheatOp op, CheatFlags supported);
    /// True when that kind was not used before.
    bool MarkUsed(CheatFlags kind);
    void MarkReported(CheatFlags kinds) { _reported = _reported | (kinds & _used); }

private:
    CheatFlags _allowed = CheatFlags::None;
    CheatFlags _on = CheatFlags::None;
    CheatFlags _used = CheatFlags::None;
    CheatFlags _reported = CheatFlags::None;
};

}
