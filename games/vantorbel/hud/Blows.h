#pragma once

#include "games/vantorbel/session/ClashRunner.h"
#include "platform/ui/session/DangerEdge.h"

namespace Zuvo::Games::Vantorbel
{

/// Blows as they feel: a red edge and an arc toward the shooter for those taken, a mark on the crosshair for those given. The
/// crosshair turns grey over what bolts don't reach.
class Blows
{
public:
    Blows(ClashRunner& session, Platform::App& app, Element& hud);

    /// Each frame of the match.
    void Update(const ClashAgent& me);
    /// When the results come.
    void Hide();

private:
    void OnBolt(const BoltSeen& bolt);
    void RingCore(int team) const;
    void Feel(const ClashAgent& me);
    void Cheer(const ClashAgent& me);
    void ShowCrosshair(const ClashAgent& me);

    const ClashRunner& _session;
    Platform::App& _app;
    Platform::DangerEdge _edge;
    Ref<Element> _crosshair, _mark;
    Subscription _bolts;

    Ref<const ClashAgent> _me;
    int _hp = 0, _kills = 0;
    // The last blow, in the clock's seconds: health and bolts come in any order
    double _hurtAt = -1.0, _struckAt = -1.0;
    Vec3 _toShooter{0.0f};
    double _markedUntil = 0.0, _goldenUntil = 0.0;
};

}
