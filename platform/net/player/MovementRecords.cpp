#include "platform/net/player/MovementRecords.h"

namespace Zuvo::Platform
{

InputCmd InputCmd::Create(uint32_t seq, Vec2 move, float yawDegrees, InputButtons buttons)
{
    const float square = move.x * move.x + move.y * move.y;
    if (square > 1.0f)
        move /= std::sqrt(square);
    const float turn = std::clamp(Wrap(yawDegrees, 360.0f), 0.0f, 360.0f);
    return {seq, static_cast<int16_t>(RoundToInt(move.x * 1000.0f)), static_cast<int16_t>(RoundToInt(move.y * 1000.0f)),
            static_cast<uint16_t>(std::clamp(RoundToInt(turn * 65536.0f / 360.0f), 0, 65535)), buttons};
}

InputCmd InputCmd::Cut() const
{
    // Thousandths that were rounded up make a move a little longer. It must stay as its owner has played it.
    constexpr float Rounding = 0.002f;
    return glm::length(Move()) <= 1.0f + Rounding ? *this : Create(Seq, Move(), YawDegrees(), Buttons);
}

void InputBatch::Push(const InputCmd& cmd)
{
    if (Count == Capacity)
        std::move(Commands.begin() + 1, Commands.end(), Commands.begin());
    else
        ++Count;
    Commands[Count - 1] = cmd;
}

bool MotorState::operator==(const MotorState& other) const
{
    const auto same = [](auto a, auto b) { return a == b || (std::isnan(a) && std::isnan(b)); };
    const Vec3 apart = Position - other.Position;
    return glm::dot(apart, apart) < 9.9999994e-11f && same(VerticalVelocity, other.VerticalVelocity) && same(Facing, other.Facing) &&
           same(Time, other.Time) && LastSeq == other.LastSeq && Teleports == other.Teleports && Flags == other.Flags;
}

}
