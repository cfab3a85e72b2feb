/*
 * Packs the server's state of a player into single bytes for replication. Fractions are rounded by
 * what the reader must be able to tell apart: what runs out is mostly rounded up, so that 0 means
 * gone, and some gauges are rounded down, so that a full value means it was reached.
 */
#include "games/scp/session/ScpPlayerNet.h"

#include <cmath>

#include "games/scp/logic/match/SitePlayer.h"
#include "games/scp/logic/match/SiteRules.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Within its range; what isn't a number becomes the least.
uint8_t Byte(float value, int least = 0, int most = 100)
{
    // Finiteness is tested before the cast, because converting a NaN to an integer is undefined.
    // Infinity, too, becomes the least value.
    return static_cast<uint8_t>(std::isfinite(value) ? std::clamp(value, float(least), float(most)) : float(least));
}
// Whole numbers pick this overload and may use the full byte, whereas the one for floats stops at
// 100 unless told otherwise.
uint8_t Byte(int value) { return static_cast<uint8_t>(std::clamp(value, 0, 255)); }

// Ties go to the even number in the default rounding mode: 2.5 becomes 2, and 3.5 becomes 4.
uint8_t Rounded(float value) { return Byte(std::nearbyint(value)); }

/// A player without such a gauge holds a negative value.
uint8_t Optional(float value) { return value >= 0.0f ? static_cast<uint8_t>(Rounded(value) + 1) : 0; }

// Ors the values of all flags that are set. Each flag must be a single bit of its own, and eight
// of them fill the byte: `Down` with `Light` gives 1 + 4 = 5.
template <typename Flag>
uint8_t Bits(std::initializer_list<std::pair<Flag, bool>> flags)
{
    uint8_t bits = 0;
    for (const auto& [flag, set] : flags)
        bits |= set ? uint8_t(flag) : 0;
    return bits;
}

}

// `elapsed` must be on the same clock as the player's `Until` times, since they are compared with
// it and subtracted from it.
ScpPlayerNet ScpPlayerNet::From(const SitePlayer& p, float elapsed)
{
    // Designated initialisers have to follow the order of the struct's fields. A negative
    // `RespawnIn` while down means no return: it sets `Out`, and the seconds are clamped to 0. An
    // infection with 0.2 seconds left is sent as 1, as 0 would read as healthy. A haunt of 0 is
    // sent as 1 and one of 100 as 101, leaving 0 for players without that gauge.
    return {.Flags = Bits<ScpPlayerFlags>({{ScpPlayerFlags::Down, p.Down},
                                           {ScpPlayerFlags::Escaped, p.Escaped},
                                           {ScpPlayerFlags::Light, p.LightOn() && p.Alive()},
                                           {ScpPlayerFlags::EyesClosed, !p.EyesOpen()},
                                           {ScpPlayerFlags::Out, p.Down && p.RespawnIn < 0.0f},
                                           {ScpPlayerFlags::Pocket, p.InPocket},
                                           {ScpPlayerFlags::Nvg, p.Nvg},
                                           {ScpPlayerFlags::Spraying, p.Spraying && p.Charge > 0.0f}}),
            .Fuses = Byte(p.Fuses),
            .Battery = Byte(std::ceil(p.Battery)),
            .Blink = Rounded(p.BlinkMeter * 100.0f),
            .Look = TurnNet::From(p.Yaw),
            .Respawn = Byte(std::ceil(p.RespawnIn), 0, 255),
            .Inserting = Rounded(p.Inserting / SiteRules::InsertSeconds * 100.0f),
            .PocketExit = static_cast<uint8_t>(p.InPocket ? p.PocketExit : 0),
            .PocketLeft = p.InPocket ? Byte(std::ceil(p.PocketUntil - elapsed), 0, 255) : uint8_t(0),
            .Rest = Byte(std::ceil(p.Rest)),
            .Infection = p.Infected() ? Byte(std::ceil(p.Infection), 1, 255) : uint8_t(0),
            .Charge = Byte(std::ceil(p.Charge)),
            .Haunt = Optional(p.Haunt),
            .Flags2 = Bits<ScpPlayerFlags2>({{ScpPlayerFlags2::Paralyzed, p.Paralyzed},
                                             {ScpPlayerFlags2::Hidden, p.Hidden},
                                             {ScpPlayerFlags2::CarriesCase, p.Cases > 0},
                                             {ScpPlayerFlags2::PhoneOff, p.PhoneOff},
                                             {ScpPlayerFlags2::Answered, p.Answered},
                                             {ScpPlayerFlags2::Stung, p.StungUntil > elapsed},
                                             {ScpPlayerFlags2::Warned, p.Warned},
                                             {ScpPlayerFlags2::Frozen, p.FrozenUntil > elapsed}}),
            .Urge = Optional(p.Urge),
            .Stalk = Byte(p.Stalk),
            .Leds = Byte(p.Leds),
            .Clung = Byte(p.Clung),
            .Exposure = Byte(std::floor(p.Exposure)),
            .Nerve = Byte(std::floor(p.Nerve)),
            .Chalk = Byte(p.Chalk),
            .Cold = Byte(std::floor(p.Cold)),
            .Flares = Byte(p.Flares),
            .Dots = Byte(std::ceil(p.Dots)),
            .Glance = Rounded(p.Glance)};
}

}
