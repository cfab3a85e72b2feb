/*
 * Lays out the mushroom ring, makes its melody and tells which mushroom glows or is being stepped
 * on.
 */
#include "games/quillnap/logic/events/MushroomGame.h"

#include "games/quillnap/logic/economy/Gifts.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic
{

Vec3 MushroomRing::MushroomAt(const Vec3& middle, int i)
{
    // The second modulo brings negative numbers back into the ring: -1 becomes 4.
    const Vec3 offset = OffsetsCm[(i % Count + Count) % Count].ToMetres();
    return {middle.x + offset.x, 0.0f, middle.z + offset.z};
}

MushroomRing::Melody MushroomRing::Sequence(Platform::Logic::SimRandom& rng)
{
    Melody melody;
    melody[0] = rng.Range(0, Count);
    for (int i = 1; i < SequenceLength; ++i)
    {
        const int other = rng.Range(0, Count - 1);
        // Skips the previous mushroom while keeping the others equally likely: after 2, draws 0 to
        // 3 become 0, 1, 3, 4.
        melody[i] = other >= melody[i - 1] ? other + 1 : other;
    }
    return melody;
}

int MushroomRing::LitAt(std::span<const int> sequence, int round, double showAt, double now)
{
    const double step = std::floor((now - showAt) / ShowStep);
    // Written as a negation so that a NaN time also yields -1.
    if (!(step >= 0.0) || step >= std::min(LengthOf(round), static_cast<int>(sequence.size())))
        return -1;
    // Each step ends with 0.2 seconds of dark. At 1.7 seconds the third note glows; at 1.5 nothing
    // does.
    return now - (showAt + ShowStep * step) < LitSeconds ? sequence[static_cast<size_t>(step)] : -1;
}

int MushroomRing::Beside(const Vec3& middle, const Vec3& body, float reach)
{
    int nearest = -1;
    for (int i = 0; i < Count; ++i)
        if (const float way = Platform::Logic::Flat::DistanceXZ(MushroomAt(middle, i), body); way <= reach)
        {
            nearest = i;
            // Shrinking the reach leaves the nearest one; on a tie the later wins.
            reach = way;
        }
    return nearest;
}

bool MushroomRing::HasRoom(int freeSlot, const FarmState& farm) { return freeSlot >= 0 || Gifts::CanOwe(farm); }

// Games, the melody and the times stay as they were.
void MushroomGame::Reset()
{
    UserId.clear();
    Phase = MushroomPhase::None;
    Round = Step = 0;
    Beside = LastStepped = -1;
}

}
