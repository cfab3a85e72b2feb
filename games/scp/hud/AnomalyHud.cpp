#include "games/scp/hud/AnomalyHud.h"

namespace Zuvo::Games::Scp
{

namespace
{

std::array<AnomalyHud, 256>& Records()    // as many as the kind's byte can tell apart
{
    static std::array<AnomalyHud, 256> records;
    return records;
}

}

const AnomalyHud& AnomalyHud::Of(AnomalyKind kind) { return Records()[static_cast<size_t>(kind)]; }

bool AnomalyHud::Add(AnomalyKind kind, const AnomalyHud& known)
{
    Records()[static_cast<size_t>(kind)] = known;
    return true;
}

}
