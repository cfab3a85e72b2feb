/*
 * Follows a boss's parts from one frame to the next and lets those that are shot off drop and lie
 * there. `FollowParts` spots the change in health and calls `ComeOff`, which has the derived class
 * choose the resting place through `Settle`; `DrawFallen` then moves each piece there by the
 * clock. `Begin` has to come first for another rift, or pieces and health of the last one would
 * carry over.
 */
#include "games/quillnap/views/events/BossShow.h"

#include "games/quillnap/creatures/Creature.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float FallSeconds = 1.1f;
constexpr float CloseSeconds = static_cast<float>(Logic::RiftSchedule::CloseSeconds), SinkMetres = 3.2f;

/// A part that has no health yet, since its phase is still to come, is whole.
bool ShowsBroken(const RiftNet& rift, int part)
{
    if (rift.Won())
        return true;
    return (rift.Fighting() || rift.Failed()) && rift.Phase >= Logic::RiftRules::PhaseOf(part);
}

Quat TurnOf(const Mat4& place)
{
    // Columns 2 and 1 of the matrix are its z and y axes, here forward and up.
    return LookRotation(Vec3(place[2]), Vec3(place[1]));
}

}

void BossShow::Begin(const RiftNet& rift)
{
    // Taken as the last frame's health, so parts already at 0 don't count as shot off just now.
    _hp = rift.Hp;
    _yaw.reset();
    for (Piece& piece : Pieces)
        piece.Fall = {};
}

float BossShow::Face(const RiftMoment& rift, bool shown, float rate)
{
    const float wanted = rift.Rift.Yaw();
    // Turns the short way: from 350 to 10 degrees is 20 onward, not 340 back. A boss that wasn't
    // shown takes the wanted heading at once.
    _yaw = _yaw && shown ? *_yaw + Approach(0, DeltaAngle(*_yaw, wanted), rate, rift.Now.Delta) : wanted;
    return *_yaw;
}

uint32_t BossShow::FollowParts(const RiftMoment& rift, const Creature& boss, bool shown)
{
    uint32_t off = 0;
    for (int part = 0; part < RiftNet::PartCount; ++part)
    {
        // Exchanged ahead of the `continue`, so the memory also keeps up for parts that are whole.
        const uint8_t hp = rift.Rift.HpOf(part), before = std::exchange(_hp[part], hp);
        if (hp > 0 || !rift.Rift.HasPart(part) || !ShowsBroken(rift.Rift, part))
            continue;
        const int piece = PieceOf(part);
        const bool justNow = before > 0 && shown && rift.Known && !rift.Rift.Failed();
        if (piece >= 0)
            off |= 1u << piece;
        if (justNow)
        {
            const Mat4 place = piece >= 0 ? PlaceOf(piece) : Compose(rift.Rift.PartPoint(part, rift.Now.Now), NoRotation, One);
            Break(part, Vec3(place[3]));
            if (piece >= 0)
                ComeOff(piece, Vec3(place[3]), TurnOf(place), rift.Time(), false);
        }
        else if (piece >= 0 && !Pieces[piece].Fall.On)
            ComeOff(piece, HangsAt(piece), boss.Root->Rotation(), rift.Time() - 2 * FallSeconds, true);
    }
    return off;
}

void BossShow::ComeOff(int piece, const Vec3& from, const Quat& turn, float start, bool landed)
{
    Fallen& fall = Pieces[piece].Fall;
    // Filled before `Settle`, which works from `From` and adds the resting place.
    fall = {.From = from, .FromTurn = turn, .Start = start, .On = true, .Landed = landed};
    Settle(piece, fall);
}

void BossShow::DrawFallen(const RiftMoment& rift)
{
    const float closed = rift.ClosingAt < 0 ? 0 : Clamp01((rift.Time() - rift.ClosingAt) / CloseSeconds);
    for (Piece& piece : Pieces)
    {
        Fallen& fall = piece.Fall;
        if (!fall.On)
            continue;
        const float part = Clamp01((rift.Time() - fall.Start) / FallSeconds);
        // The square makes it gather speed: a quarter of the way after half the time. Once the
        // rift closes, it sinks into the ground in the same manner.
        const Vec3 at = Zuvo::Lerp(fall.From, fall.RestAt, part * part) - Up * (SinkMetres * closed * closed);
        piece.Model->Add(at, Slerp(fall.FromTurn, fall.RestTurn, std::sqrt(part)), One);
        // The exchange runs only once the fall is over; it marks the landing and returns the old
        // mark, so dust rises a single time.
        if (part >= 1 && !std::exchange(fall.Landed, true))
            Stage.Bursts.Throw({fall.RestAt.x, piece.DustHeight, fall.RestAt.z}, {Grain::Dust, 10, 3, 1, 1.3f, -1}, Range);
    }
}

}
