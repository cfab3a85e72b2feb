#include "games/scp/logic/anomalies/Anomaly.h"

namespace Zuvo::Games::Scp::Logic
{

/// TODO: no behaviour is written yet.
std::vector<std::unique_ptr<Anomaly>> Anomaly::For(const SiteSpec&, const SiteMap&, Platform::Logic::SimRandom&)
{
    return {};
}

}
