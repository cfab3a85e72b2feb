#pragma once

#include "engine/net/NetStream.h"
#include "games/scp/logic/AnomalyKind.h"
#include "games/scp/logic/match/ScpWire.h"
#include "games/scp/logic/match/SiteEvent.h"
#include "games/scp/logic/match/SiteRecords.h"

namespace Zuvo::Games::Scp::Logic
{
struct SiteCamera;
}

// What travels of a match, but for its players. Positions are whole centimetres, headings 1/256 turns, moments the match's own
// seconds. Structs travel as they lie in memory: a change to any of them needs a new ScpGames::Protocol.
namespace Zuvo::Games::Scp
{

using namespace Logic;

/// A heading in one byte.
struct TurnNet
{
    uint8_t Turns = 0;

    static TurnNet From(float degrees);
    float Degrees() const { return static_cast<float>(Turns) * 360.0f / 256.0f; }
    bool operator==(const TurnNet&) const = default;
};

/// The match as a whole.
struct SiteStateNet
{
    static constexpr uint8_t EntranceShut = 255;

    uint8_t Game = 0;              ///< Its place in the table of games.
    uint8_t Stage = 0;
    SiteOutcome Outcome = SiteOutcome::Playing;
    bool Started = false;
    uint8_t Needed = 0;            ///< Fuses.
    uint8_t Delivered = 0;
    uint8_t Lives = 0;
    bool GateOpen = false;
    float GateChargeAt = -1.0f;    ///< −1: it hasn't begun.
    double StartedAt = 0.0;        ///< By the server's clock.
    uint8_t Entrance = 0;          ///< The open entrance of the cabinet maze, or `EntranceShut`.

    bool Running() const { return Started && Outcome == SiteOutcome::Playing; }
    bool Charging() const { return GateChargeAt >= 0.0f && !GateOpen; }
    bool operator==(const SiteStateNet&) const = default;
};
static_assert(sizeof(SiteStateNet) == 32);

struct AnomalyNet
{
    uint16_t Id = 0;
    AnomalyKind Kind = AnomalyKind::None;    ///< What it looks like.
    uint8_t State = 0;                       ///< `AnomalyTraits.h` tells what this, `Param` and `Ref` mean.
    int32_t X = 0, Y = 0, Z = 0;
    TurnNet Yaw;
    uint8_t Param = 0;
    uint16_t Ref = NoRef;

    Vec3 Position() const { return {ScpWire::Meters(X), ScpWire::Meters(Y), ScpWire::Meters(Z)}; }
    float YawDegrees() const { return Yaw.Degrees(); }
    bool operator==(const AnomalyNet&) const = default;
};
static_assert(sizeof(AnomalyNet) == 20);

struct ItemNet
{
    uint16_t Id = 0;
    ItemKind Kind = ItemKind::Fuse;
    bool Seen = false;    ///< Somebody of the team has spotted it.
    int32_t X = 0, Z = 0;

    static ItemNet From(const SiteItem& item);
    Vec3 Position() const { return {ScpWire::Meters(X), 0.0f, ScpWire::Meters(Z)}; }
    bool operator==(const ItemNet&) const = default;
};
static_assert(sizeof(ItemNet) == 12);

struct AcidNet
{
    float FloodAt = -1.0f;    ///< −1: idle.
    float ReadyAt = 0.0f;     ///< The panel works again.

    bool Alarm(float elapsed) const { return FloodAt >= 0.0f && elapsed < FloodAt; }
    bool Flooding(float elapsed) const;
    bool Ready(float elapsed) const { return elapsed >= ReadyAt; }
    bool operator==(const AcidNet&) const = default;
};
static_assert(sizeof(AcidNet) == 8);

struct CameraNet
{
    CameraState State = CameraState::Dead;
    TurnNet Yaw;    ///< Where an idle one began to sweep: it sweeps by the clock, without another word.

    float YawDegrees() const { return Yaw.Degrees(); }
    float FacingAt(const SiteCamera& camera, float elapsed) const;
    bool operator==(const CameraNet&) const = default;
};
static_assert(sizeof(CameraNet) == 2);

struct TeslaNet
{
    float FireAt = -1.0f;    ///< −1: idle.
    float ReadyAt = 0.0f;

    bool Charging(float elapsed) const { return FireAt >= 0.0f && elapsed < FireAt; }
    bool Firing(float elapsed) const;
    bool operator==(const TeslaNet&) const = default;
};
static_assert(sizeof(TeslaNet) == 8);

struct FlareNet
{
    int32_t X = 0, Z = 0;
    float Until = 0.0f;
    uint8_t Player = 0;    ///< Number of the player who lit it.

    static FlareNet From(const BurningFlare& flare);
    Vec3 Position() const { return {ScpWire::Meters(X), 0.0f, ScpWire::Meters(Z)}; }
    bool operator==(const FlareNet&) const = default;
};
static_assert(sizeof(FlareNet) == 16);

/// A chalk mark in one number.
namespace ChalkNet
{

uint32_t Pack(const ChalkMark& mark);
inline int Tile(uint32_t mark) { return static_cast<int>(mark >> 8); }
inline uint8_t Dir(uint32_t mark) { return mark >> 4 & 3; }
inline int Player(uint32_t mark) { return mark & 15; }

}

/// Something that happened, as clients hear of it.
struct SiteEventNet
{
    SiteEventKind Kind = SiteEventKind::Breach;
    uint64_t Who = 0;        ///< The `ObjectId` of the player it concerns; 0 for none.
    Vec3 At = Zero;
    SiteEventValue Value;
    uint16_t Anomaly = 0;    ///< Its `AnomalyNet::Id`; 0 for none.

    void Serialize(NetStream& s)
    {
        int number = Value.Number();
        s.Value(Kind);
        s.Value(Who);
        s.Fields(At);
        s.Value(number);
        s.Value(Anomaly);
        Value = number;
    }
};

}
