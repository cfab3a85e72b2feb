#pragma once

#include "games/survival/hud/HudMoment.h"
#include "platform/ui/HudColumn.h"

namespace Zuvo::Games::Survival
{

/// Leads a new player through the tutorial and a camp: a banner says what to do, and a light shows where.
class NewcomerGuide
{
public:
    ~NewcomerGuide() { Hide(); }

    void Refresh(const HudMoment& m, Platform::HudColumn& column);
    void Hide();

    /// Where the tutorial's present step is done; none where it can't be, or anywhere.
    static std::optional<Vec3> Target(const HudMoment& m);

private:
    struct Advice
    {
        std::string What, More;
        std::optional<Vec3> Place;
    };

    static std::optional<Advice> ForTutorial(const HudMoment& m);
    static std::optional<Advice> ForCamp(const HudMoment& m);
    void ShowBeacon(const std::optional<Vec3>& at);

    bool _hasBegun = false;      ///< Players who look around for the first time see where to go.
    bool _isSpeaking = false;    ///< The banner is its own.
    Ref<Object> _beacon;
};

}
