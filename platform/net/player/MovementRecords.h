#pragma once

#include <array>
#include <cstdint>

#include "engine/net/NetStream.h"

namespace Zuvo::Platform
{

/// Buttons of one movement step.
enum class InputButtons : uint8_t
{
    None = 0,
    Jump = 1,
    Sprint = 2,
    Interact = 4,    ///< Never set by the motor.
    Use = 8          ///< Never set by the motor.
};

constexpr InputButtons operator|(InputButtons a, InputButtons b) { return InputButtons(uint8_t(a) | uint8_t(b)); }
constexpr bool Has(InputButtons set, InputButtons one) { return (uint8_t(set) & uint8_t(one)) != 0; }

/// One step of 1/30 s of a player's controls. 11 bytes on the wire.
struct InputCmd
{
    uint32_t Seq = 0;     ///< Counted by the owner from 1; 0 is no step.
    int16_t MoveX = 0;    ///< Thousandths, to the right.
    int16_t MoveY = 0;    ///< Thousandths, forward.
    uint16_t Yaw = 0;     ///< What the move is relative to, 65536 to a full turn.
    InputButtons Buttons = InputButtons::None;

    /// The move is cut to a length of 1; any heading in degrees will do.
    static InputCmd Create(uint32_t seq, Vec2 move, float yawDegrees, InputButtons buttons);

    /// With the move cut to a length of 1: only our own client does that by itself.
    InputCmd Cut() const;

    Vec2 Move() const { return {MoveX / 1000.0f, MoveY / 1000.0f}; }
    float YawDegrees() const { return Yaw * 360.0f / 65536.0f; }

    void Serialize(NetStream& s) { s.Fields(Seq, MoveX, MoveY, Yaw, Buttons); }
};

/// The latest commands, oldest first. Each travels in four batches, so that three lost in a row cost nothing.
struct InputBatch
{
    static constexpr uint8_t Capacity = 4;

    uint8_t Count = 0;
    std::array<InputCmd, Capacity> Commands;

    /// Drops the oldest when full.
    void Push(const InputCmd& cmd);

    void Serialize(NetStream& s)
    {
        s.Fields(Count);
        if (Count > Capacity)
            Count = Capacity;
        for (uint8_t i = 0; i < Count; ++i)
            Commands[i].Serialize(s);
    }
};

/// How a character stands, and two small counters of its motor.
enum class MotorFlags : uint8_t
{
    None = 0,
    Grounded = 1,
    Sprinting = 2,
    Moving = 4,
    Counters = 0xF8    ///< Bits 3 to 5: steps in the air; 6 and 7: steps that a jump press is still remembered.
};

constexpr MotorFlags operator|(MotorFlags a, MotorFlags b) { return MotorFlags(uint8_t(a) | uint8_t(b)); }
constexpr MotorFlags operator&(MotorFlags a, MotorFlags b) { return MotorFlags(uint8_t(a) & uint8_t(b)); }
constexpr bool Has(MotorFlags set, MotorFlags one) { return (set & one) != MotorFlags::None; }

/// The server's word on a player's movement. 34 bytes on the wire.
struct MotorState
{
    Vec3 Position{0.0f};
    float VerticalVelocity = 0.0f;    ///< Metres a second, up.
    float Facing = 0.0f;              ///< Heading in degrees.
    uint32_t LastSeq = 0;             ///< The last command played; 0 before the first.
    double Time = 0.0;                ///< When that command was given, by the server's clock.
    uint8_t Teleports = 0;            ///< Changes with each teleport, and only that matters.
    MotorFlags Flags = MotorFlags::None;

    void Serialize(NetStream& s) { s.Fields(Position, VerticalVelocity, Facing, LastSeq, Time, Teleports, Flags); }
    /// Positions a hundredth of a millimetre apart are the same.
    bool operator==(const MotorState& other) const;
};

}
