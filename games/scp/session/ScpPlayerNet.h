#pragma once

#include <algorithm>

#include "games/scp/logic/match/SiteRules.h"
#include "games/scp/session/SiteNet.h"

namespace Zuvo::Games::Scp::Logic
{
struct SitePlayer;
}

namespace Zuvo::Games::Scp
{

enum class ScpPlayerFlags : uint8_t
{
    Down = 1,
    Escaped = 2,
    Light = 4,
    EyesClosed = 8,
    Out = 16,
    Pocket = 32,
    Nvg = 64,
    Spraying = 128
};

enum class ScpPlayerFlags2 : uint8_t
{
    Paralyzed = 1,
    Hidden = 2,
    CarriesCase = 4,
    PhoneOff = 8,
    Answered = 16,
    Stung = 32,
    Warned = 64,
    Frozen = 128
};

/// A player as everybody sees them. Gauges go from 0 to 100 unless told otherwise; what belongs to one anomaly has its meaning in
/// that one's class.
struct ScpPlayerNet
{
    uint8_t Flags = 0;
    uint8_t Fuses = 0;
    uint8_t Battery = 100;
    uint8_t Blink = 100;
    TurnNet Look;
    uint8_t Respawn = 0;       ///< Seconds.
    uint8_t Inserting = 0;     ///< How far the fuse is in.
    uint8_t PocketExit = 0;    ///< Leads out of the pocket dimension.
    uint8_t PocketLeft = 0;    ///< Seconds.
    uint8_t Rest = 100;
    uint8_t Infection = 0;     ///< Seconds left; 0: healthy.
    uint8_t Charge = 0;        ///< What the spray has left.
    uint8_t Haunt = 0;         ///< 0 for none, else one more than the level. So is `Urge`.
    uint8_t Flags2 = 0;
    uint8_t Urge = 0;
    uint8_t Stalk = 0;
    uint8_t Leds = 0;
    uint8_t Clung = 0;
    uint8_t Exposure = 0;
    uint8_t Nerve = 0;
    uint8_t Chalk = 0;
    uint8_t Cold = 0;
    uint8_t Flares = 0;
    uint8_t Dots = 0;
    uint8_t Glance = 0;

    static ScpPlayerNet From(const SitePlayer& player, float elapsed);

    bool Has(ScpPlayerFlags flag) const { return (Flags & uint8_t(flag)) != 0; }
    bool Has(ScpPlayerFlags2 flag) const { return (Flags2 & uint8_t(flag)) != 0; }
    bool Down() const { return Has(ScpPlayerFlags::Down); }
    bool Escaped() const { return Has(ScpPlayerFlags::Escaped); }
    bool Light() const { return Has(ScpPlayerFlags::Light); }
    bool EyesClosed() const { return Has(ScpPlayerFlags::EyesClosed); }
    bool Out() const { return Has(ScpPlayerFlags::Out); }    ///< Down, and no life was left.
    bool Plays() const { return !Out() && !Escaped(); }      ///< Up and about, or coming back.
    bool InPocket() const { return Has(ScpPlayerFlags::Pocket); }
    bool Nvg() const { return Has(ScpPlayerFlags::Nvg); }
    bool Spraying() const { return Has(ScpPlayerFlags::Spraying); }
    bool Paralyzed() const { return Has(ScpPlayerFlags2::Paralyzed); }
    bool Hidden() const { return Has(ScpPlayerFlags2::Hidden); }
    bool CarriesCase() const { return Has(ScpPlayerFlags2::CarriesCase); }
    bool PhoneOff() const { return Has(ScpPlayerFlags2::PhoneOff); }
    bool Answered() const { return Has(ScpPlayerFlags2::Answered); }
    bool Stung() const { return Has(ScpPlayerFlags2::Stung); }
    bool Warned() const { return Has(ScpPlayerFlags2::Warned); }
    bool Frozen() const { return Has(ScpPlayerFlags2::Frozen); }

    bool Tired() const { return Rest <= Logic::SiteRules::TiredRest; }
    bool Infected() const { return Infection != 0; }
    bool Haunted() const { return Haunt != 0; }
    int HauntLevel() const { return std::max(Haunt - 1, 0); }
    int UrgeLevel() const { return std::max(Urge - 1, 0); }
    float LookDegrees() const { return Look.Degrees(); }

    bool operator==(const ScpPlayerNet&) const = default;
};
static_assert(sizeof(ScpPlayerNet) == 25);

}
