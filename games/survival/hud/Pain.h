#pragma once

#include "games/survival/hud/HudMoment.h"
#include "platform/ui/session/DangerEdge.h"

namespace Zuvo::Games::Survival
{

/// Blows that the player takes, as they feel: a red edge, a buzz, and an arc toward whoever struck. The edge also grows while
/// something that hunts comes closer.
class Pain
{
public:
    Pain(Element& hud, Platform::App& app) : _edge(hud, app), _app(app) {}

    /// Whose pain it is; none while the player has no body.
    void Follow(SurvivorAgent* me);
    /// Nobody fears anything in the firelight.
    void Fear(const HudMoment& m);
    /// Each frame.
    void Update() { _edge.Update(_fear, Clock::Delta()); }
    /// A blow fell only just now: this is no time for berries.
    bool IsFresh() const { return Clock::Real() < _freshUntil; }

private:
    void Feel(float damage);

    Platform::DangerEdge _edge;
    const Platform::App& _app;
    Ref<SurvivorAgent> _me;
    Subscription _struck;
    double _freshUntil = 0;
    float _fear = 0;    ///< 0 to 1
};

}
