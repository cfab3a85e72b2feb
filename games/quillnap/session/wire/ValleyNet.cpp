/*
 * Squeezes a guardian's waking time into 16 bits of tenths of a second and restores it against the
 * server's time.
 */
#include "games/quillnap/session/wire/ValleyNet.h"

namespace Zuvo::Games::Quillnap
{

uint16_t GuardianNet::SleepMark(double sleepUntil, double serverTime)
{
    if (!(sleepUntil > serverTime) || std::isinf(sleepUntil))
        return 0;
    const auto mark = static_cast<uint16_t>(static_cast<int64_t>(std::floor(sleepUntil * 10.0)));
    // 0 means awake, so that mark becomes the tick before it.
    return mark == 0 ? 65535 : mark;
}

double GuardianNet::SleepLeft(double serverTime) const
{
    if (SleepAt == 0)
        return 0.0;
    const double now = serverTime * 10.0, tick = std::floor(now);
    // The cast to 16 bits undoes the wrap: waking at 7000 s is mark 4464, and at 6995 s that minus
    // 69950 becomes 50 ticks.
    const auto ticksLeft = static_cast<int16_t>(SleepAt - static_cast<int64_t>(tick));
    return std::max(0.0, (tick - now + ticksLeft) / 10.0);
}

double GuardianNet::SleepEnds(double serverTime) const
{
    const double left = SleepLeft(serverTime);
    return left > 0.0 ? serverTime + left : 0.0;
}

}
