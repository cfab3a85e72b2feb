#pragma once

#include "games/survival/session/SurvivorAgent.h"
#include "platform/ui/session/DangerEdge.h"

namespace Zuvo::Games::Survival
{

/// Blows that the player takes, as they feel: a red edge, a buzz, and an arc toward whoever struck.
class Pain
{
public:
    Pain(Element& hud, Platform::App& app) : _edge(hud, app), _app(app) {}

    /// Whose pain it is; none while the player has no body.
    void Follow(SurvivorAgent* me);
    /// Each frame.
    void Update() { _edge.Update(0, Clock::Delta()); }
    /// A blow fell only just now: this is no time for berries.
    bool IsFresh() const { return Clock::Real() < _freshUntil; }

private:
    void Feel(float damage);

    Platform::DangerEdge _edge;
    const Platform::App& _app;
    Ref<SurvivorAgent> _me;
    Subscription _struck;
    double _freshUntil = 0;
};

}
