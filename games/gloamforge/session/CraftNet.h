#pragma once

#include <array>
#include <cstdint>

#include "engine/net/NetStream.h"
#include "games/gloamforge/logic/rules/MobKind.h"
#include "games/gloamforge/logic/rules/MobState.h"
#include "games/gloamforge/logic/stage/CraftEvent.h"
#include "games/gloamforge/logic/stage/CraftPlayer.h"
#include "games/gloamforge/logic/stage/Projectile.h"
#include "games/gloamforge/logic/stage/shared/ActionResult.h"
#include "games/gloamforge/logic/stage/shared/CraftWire.h"

namespace Zuvo::Games::Gloamforge::Logic
{
struct Mob;
}

// What travels between a stage's server and its players. Plain records go byte by byte as they lie in memory.
namespace Zuvo::Games::Gloamforge
{

/// How the stage stands.
struct CraftStateNet
{
    uint8_t Stage = 0;
    Logic::StageOutcome Outcome = Logic::StageOutcome::Playing;
    bool Started = false;
    int16_t Needed = 0;        ///< crystals
    int16_t Delivered = 0;
    double StartedAt = 0.0;    ///< Server time; 0 before.
    uint64_t WorldHash = 0;    ///< Hash of the server's island as it was made.

    bool IsPlaying() const { return Started && Outcome == Logic::StageOutcome::Playing; }
    bool operator==(const CraftStateNet&) const = default;
};
static_assert(sizeof(CraftStateNet) == 24);

/// A cell that isn't as the island was made.
struct BlockEditNet
{
    uint16_t X = 0, Z = 0;
    uint8_t Y = 0;
    Logic::Block Block = Logic::Block::Air;

    static BlockEditNet Of(const Logic::Cell& cell, Logic::Block block)
    {
        return {Logic::CraftWire::Across(cell.X), Logic::CraftWire::Across(cell.Z), Logic::CraftWire::Up(cell.Y), block};
    }
    Logic::Cell Cell() const { return Logic::CraftWire::CellOf(X, Y, Z); }
    bool operator==(const BlockEditNet&) const = default;
};
static_assert(sizeof(BlockEditNet) == 6);

struct MobNet
{
    int32_t X = 0, Z = 0;      ///< centimetres
    uint16_t Id = 0;
    int16_t Y = 0;             ///< centimetres
    Logic::MobKind Kind{};
    Logic::MobState State{};
    uint8_t Yaw = 0;           ///< 256 to a full turn
    uint8_t Health = 0;        ///< 255 is all it had

    static MobNet From(const Logic::Mob& mob);
    static uint16_t IdOf(const Logic::Mob& mob);
    Vec3 Position() const { return {Logic::CraftWire::Meters(X), Logic::CraftWire::Meters(Y), Logic::CraftWire::Meters(Z)}; }
    float YawDegrees() const { return Yaw * 360.0f / 256.0f; }
    bool operator==(const MobNet&) const = default;
};
static_assert(sizeof(MobNet) == 16);

/// What a player carries: one count for each kind of item. Rules that ask an inventory ask this as well.
struct PackNet
{
    std::array<uint8_t, Logic::Items::Kinds> Counts{};    ///< 255 for more.

    static PackNet From(const Logic::Inventory& items);
    int Count(Logic::Item item) const
    {
        const auto index = static_cast<size_t>(item);
        return item != Logic::Item::None && index < Counts.size() ? Counts[index] : 0;
    }
    bool Has(Logic::Item item) const { return Count(item) > 0; }
    Logic::ToolTier Pickaxe() const { return Logic::Tools::Pickaxe(*this); }
    bool operator==(const PackNet&) const = default;
};

/// A player's furnace job.
struct SmeltNet
{
    static constexpr uint8_t NoRecipe = 255;

    uint8_t Recipe = NoRecipe;
    uint8_t Left = 0;
    uint8_t Progress = 0;      ///< 255 when the present one is done
    Logic::SmeltStatus Status = Logic::SmeltStatus::Working;

    /// Why a job has ended shows for a moment longer.
    static SmeltNet From(const Logic::CraftPlayer& player, float stageTime);
    bool Busy() const { return Recipe != NoRecipe && Left != 0; }
    bool operator==(const SmeltNet&) const = default;
};

/// Something that players can see happen.
struct StageEventNet
{
    Logic::CraftEventKind Kind{};
    uint64_t Who = 0;          ///< The network object of the player concerned, or 0.
    Vec3 At{0.0f};
    int32_t Value = 0;
    uint16_t Mob = 0;          ///< The creature's or projectile's id.

    Logic::EventDetail Detail() const { return Logic::EventDetail(Value); }
    void Serialize(NetStream& s)
    {
        s.Value(Kind);
        s.Value(Who);
        s.Value(At);
        s.Value(Value);
        s.Value(Mob);
    }
};

/// A projectile that sets out, or turns. Phones fly their own copy from there.
struct LaunchNet
{
    uint16_t Id = 0;
    Vec3 From{0.0f};
    Vec3 Velocity{0.0f};
    bool ByPlayer = false;
    Logic::ProjectileKind Kind{};

    static LaunchNet Of(const Logic::Projectile& projectile);
    void Serialize(NetStream& s)
    {
        s.Value(Id);
        s.Value(From);
        s.Value(Velocity);
        s.Value(ByPlayer);
        s.Value(Kind);
    }
};

/// Ids of creatures and projectiles in events.
constexpr uint16_t WireId(int id) { return static_cast<uint16_t>(id < 0 ? 0 : id > 65535 ? 65535 : id); }

}
