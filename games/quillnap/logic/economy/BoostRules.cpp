#include "games/quillnap/logic/economy/BoostRules.h"

#include <algorithm>

namespace Zuvo::Games::Quillnap::Logic::BoostRules
{

double StartFor(double requestTime, double now)
{
    return requestTime <= now ? std::max(requestTime, now - RequestSlack) : now;    // a time that isn't a number means now
}

uint32_t FirstStep(uint32_t fromSeq, uint32_t played)
{
    const uint32_t next = played + 1;
    return std::clamp(fromSeq, next, next + MaxLeadSteps);
}

bool StepBoosted(uint32_t seq, double stepTime, const StepWindow& window)
{
    if (window.Cut != 0 && seq >= window.Cut)
        return false;
    if (window.To == 0)
        return stepTime < window.Until;
    return seq >= window.From && seq < window.To && stepTime < window.Until + StepSlack;
}

}
