#pragma once

#include <map>

#include "games/scp/views/SiteView.h"
#include "games/scp/views/anomalies/AnomalyEffects.h"
#include "games/scp/views/anomalies/FloorShadows.h"

namespace Zuvo::Games::Scp
{

class ScpRunner;

/// Shows every anomaly that the session replicates, and what events do to them. Stands at the
/// world's origin.
class AnomalyViews final : public Component
{
public:
    /// None when it isn't there.
    AnomalyView* Find(uint16_t id) const;

    void LateUpdate() override;
    int LateOrder() const override { return 15; }    // the site draws its lamps after it
    void Destroyed() override { _views.clear(); }

private:
    void Listen(ScpRunner& session);
    void Match(const ScpRunner& session);
    void LookAround(const ScpRunner& session);
    void OnEvent(const SiteEventNet& event);

    Ref<ScpRunner> _session;
    Ref<SiteView> _site;
    Subscription _events;
    AnomalyScene _scene;
    std::map<uint16_t, std::unique_ptr<AnomalyView>> _views;
    std::optional<AnomalyEffects> _effects;
    std::optional<FloorShadows> _shadows;
};

}
