#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"

namespace Zuvo::Games::Scp::Logic
{

class PlagueAnomaly final : public Anomaly
{
public:
    PlagueAnomaly() : Anomaly(AnomalyKind::Plague) {}
    void Tick(SiteMatch&, float) override {}  // TODO: its behaviour
};

}
