#pragma once

#include "games/survival/hud/HudMoment.h"
#include "platform/ui/HudColumn.h"

namespace Zuvo::Games::Survival
{

/// Leads a new player through the first day: a banner that says what to do, and a light that stands where.
class TutorialGuide
{
public:
    ~TutorialGuide() { Hide(); }

    void Refresh(const HudMoment& m, Platform::HudColumn& column);
    void Hide();

    /// Where the present step is done; none where it can't be, or anywhere.
    static std::optional<Vec3> Target(const HudMoment& m);

private:
    void ShowBeacon(const std::optional<Vec3>& at);

    Ref<Object> _beacon;
};

}
