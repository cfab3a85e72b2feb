/*
 * Answers questions about a race's state and does the arithmetic for its pay, its course and its
 * possible times. The NitroRace methods work on Racers and Stage, and only Reset changes them
 * itself. The RaceRules functions keep no state: they split the layout into the same legs through
 * LegStart, and CanFinish builds on BestSeconds, which builds on ShortestWay.
 */
#include "games/quillnap/logic/events/NitroRace.h"

#include <algorithm>
#include <limits>

#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/map/Cm.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic
{

using Platform::Logic::Flat::DirectionXZ;
using Platform::Logic::Flat::DistanceXZ;

int NitroRace::PeopleRunning() const
{
    return static_cast<int>(std::ranges::count_if(Racers, [](const Racer& racer) { return racer.Person && racer.Running(); }));
}

Racer* NitroRace::Of(std::string_view userId)
{
    // The pointer leads into the vector, so adding or clearing racers can leave it dangling.
    const auto found = std::ranges::find(Racers, userId, &Racer::UserId);
    return found == Racers.end() ? nullptr : &*found;
}

bool NitroRace::InIt(std::string_view userId) const
{
    // The stage counts too: after the race, a racer who neither finished nor dropped out would
    // still say Running.
    const Racer* racer = Joining() || Running() ? Of(userId) : nullptr;
    return racer && racer->Running();
}

double NitroRace::SecondsLeft(double now) const
{
    return Joining() ? std::max(0.0, StartsAt - now) : Running() ? std::max(0.0, EndsBy - now) : 0.0;
}

void NitroRace::Reset()
{
    // Number and the times stay as they are, NextAllowedAt among them.
    StarterUserId.clear();
    Stage = RaceStage::None;
    Racers.clear();
    Finishers = PeopleRaced = 0;
}

int RaceRules::SamplesFor(int place, bool podium)
{
    if (place < 1)
        return 0;
    // With a podium, place 1 gets 30 and place 4 gets 5; without one, every finisher gets 5.
    return podium && place <= static_cast<int>(std::size(PlaceSamples)) ? PlaceSamples[place - 1] : FinisherSamples;
}

int RaceRules::TokensFor(int place, bool podium)
{
    return podium && place >= 1 && place <= static_cast<int>(std::size(PlaceTokens)) ? PlaceTokens[place - 1] : 0;
}

const Vec3& RaceRules::Gate() { return ValleyLayout::StallOf(StallKind::RaceGate).Position; }
bool RaceRules::AtGate(const Vec3& p, float slack) { return ValleyLayout::AtStall(p, StallKind::RaceGate, slack); }

namespace
{

/// Where a leg begins; it ends at the ring of the same number.
const Vec3& LegStart(const ValleyLayout& layout, int leg) { return leg == 0 ? layout.RaceStart : layout.RaceRings[leg - 1]; }

}

float RaceRules::CourseLength(const ValleyLayout& layout)
{
    float length = 0.0f;
    for (int leg = 0; leg < RingCount; ++leg)
        length += DistanceXZ(LegStart(layout, leg), layout.RaceRings[leg]);
    return length;
}

int RaceRules::LegOf(const ValleyLayout& layout, int pad)
{
    int nearest = 0;
    float least = std::numeric_limits<float>::infinity();
    for (int leg = 0; leg < RingCount; ++leg)
        if (const float way = SegmentDistance(LegStart(layout, leg), layout.RaceRings[leg], layout.RacePads.at(pad));
            way < least)
        {
            least = way;
            nearest = leg;
        }
    return nearest;
}

float RaceRules::ShortestWay(const ValleyLayout& layout)
{
    float saved = 16.5f;    // at the start and the finish
    for (int ring = 0; ring < RingCount - 1; ++ring)
    {
        const Vec3 into = DirectionXZ(LegStart(layout, ring), layout.RaceRings[ring]);
        const Vec3 out = DirectionXZ(layout.RaceRings[ring], layout.RaceRings[ring + 1]);
        // The directions are unit vectors, so a straight passage saves nothing and a right angle
        // saves 4 * 1.41, about 5.7 metres.
        saved += RingRadius * DistanceXZ(into, out);
    }
    return std::max(0.0f, CourseLength(layout) - saved);
}

double RaceRules::BestSeconds(const ValleyLayout& layout, float groundSpeed)
{
    // Written as a negation so that NaN ends here as well; CanFinish then compares infinity with
    // the limit and says no.
    if (!(groundSpeed > 0.0f))
        return std::numeric_limits<double>::infinity();
    // Metres that one pad wins: measured with the motor, whose speed rises and falls over some steps.
    const double perPad = 1.679999899864197 * groundSpeed + 2.2222221486362392;
    // At 10 m/s a pad wins about 19 metres, so six turn a shortest way of 1000 metres into about
    // 88.6 seconds.
    return std::max(0.0, (ShortestWay(layout) - PadCount * perPad) / groundSpeed);
}

bool RaceRules::CanFinish(const ValleyLayout& layout, double speedStat, float mountFactor)
{
    return BestSeconds(layout, Economy::RunSpeed(speedStat, false, false, mountFactor, false)) <= MaxSeconds;
}

float RaceRules::CrossingFraction(const Vec3& from, const Vec3& to, const Vec3& ring, float radius)
{
    const double fx = double(from.x) - ring.x, fz = double(from.z) - ring.z;
    const double c = fx * fx + fz * fz - double(radius) * radius;
    if (c <= 0.0)
        return 0.0f;
    const double dx = double(to.x) - from.x, dz = double(to.z) - from.z;
    const double a = dx * dx + dz * dz, b = dx * fx + dz * fz, inside = b * b - a * c;
    if (a <= 1e-12 || inside < 0.0)
        return 1.0f;
    // The smaller root is where the move enters the circle. From 10 metres before the centre to
    // the centre, with radius 4: a = 100, b = -100, c = 84, which gives (100 - 40) / 100 = 0.6.
    return static_cast<float>(std::clamp((-b - std::sqrt(inside)) / a, 0.0, 1.0));
}

}
