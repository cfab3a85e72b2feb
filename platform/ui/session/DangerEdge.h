#pragma once

#include "platform/core/App.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{

/// How danger feels, over any game's HUD: a red edge that a blow lights up, one that grows while danger nears, and an arc round the
/// middle of the screen on the side that the blow came from. Add it first, so that words and buttons lie above it.
///
///     _danger.Hurt(0.5f, shooter->Position() - me->Position());
///     _danger.Update(fear, seconds);    // each frame
class DangerEdge
{
public:
    DangerEdge(Element& hud, App& app);

    /// Pain of a blow, 0 to 1. It adds up to at most 1 and is gone after a second or less.
    void Hurt(float strength);
    /// Pain of a blow from a known side: `way` leads from the player, not from the camera, to where it came from.
    void Hurt(float strength, const Vec3& way);
    /// Shows that side: of a blow, in games that learn late who struck, or each frame of what is after the player.
    void Point(const Vec3& way);

    /// Each frame. `fear`: how near danger is, 0 to 1.
    void Update(float fear, float seconds);
    /// When the player is out, or the results come.
    void Lift();

private:
    App& _app;
    Element &_edge, &_side;
    float _pain = 0.0f, _fear = 0.0f, _sideLight = 0.0f;
    Vec3 _way = Zero;
};

}
