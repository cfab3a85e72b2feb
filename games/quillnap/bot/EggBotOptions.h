#pragma once

#include <cstdint>
#include <string>

namespace Zuvo::Games::Quillnap
{

/// What a test wants a bot to go for, however far it is: one bit each.
enum class EggBotQa : uint32_t
{
    None = 0,
    Samples = 1,           ///< Buys each of the Experiment Shop's helpers, and uses them at once.
    Vault = 2,             ///< Chompy's crates.
    Forest = 4,
    Butterflies = 8,
    Stars = 16,
    Race = 32,             ///< Makes a mount of any pet, and sits on it.
    Dimension = 64,        ///< Steals and hunts only there.
    Train = 128,
    Echo = 256,
    Pumpkins = 512,
    Boost = 1024,          ///< Runs boosted where it has far to go.
    // It doesn't go for these: they are only `TestWishes`
    Tokens = 1 << 11,
    Rift = 1 << 12,
    Divines = 1 << 13,
    HillLight = 1 << 14,
    HillShadow = 1 << 15,
    HillMerged = 1 << 16,
    Raid = 1 << 17,
    Mech = 1 << 18,
    Wisp = 1 << 19,
    ForestItems = 1 << 20,
    Candy = 1 << 21,
};
constexpr EggBotQa operator|(EggBotQa a, EggBotQa b) { return static_cast<EggBotQa>(uint32_t(a) | uint32_t(b)); }
constexpr bool operator&(EggBotQa a, EggBotQa b) { return (uint32_t(a) & uint32_t(b)) != 0; }

/// How a bot was started. Release builds have no options.
struct EggBotOptions
{
    bool PoolBot = false;       ///< Stands by for people: plays without end, and leaves them the best.
    bool Debug = false;         ///< Logs what it is doing.
    bool Thief = false;         ///< Robs other players.
    bool Rich = false, Items = false;    ///< Only `TestWishes`.
    bool AimRebirth = false;    ///< Is done once it was reborn.
    EggBotQa Qa = EggBotQa::None;
    double RunSeconds = 90.0;    ///< What the whole run may take; the bot is done somewhat earlier.

    /// None of the things that only tests want, for a pool bot.
    static EggBotOptions FromLaunch();
    /// As the log shows them.
    std::string Describe() const;
};

}
