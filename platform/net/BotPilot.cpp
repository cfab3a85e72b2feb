/*
 * Asks the registered makers in order until one returns a pilot, so the earlier wins where two
 * would accept.
 */
#include "platform/net/BotPilot.h"

#include <vector>

namespace Zuvo::Platform
{

namespace
{

std::vector<BotPilots::Maker>& Makers()
{
    // Built on first use, so registering during static initialisation works.
    static std::vector<BotPilots::Maker> makers;
    return makers;
}

}

bool BotPilots::Register(Maker make)
{
    Makers().push_back(std::move(make));
    return true;
}

std::unique_ptr<IBotPilot> BotPilots::Make(GameRunner& session)
{
    for (const Maker& make : Makers())
        if (auto pilot = make(session))
            return pilot;
    return nullptr;
}

}
