#pragma once

#include "games/quillnap/hud/HudMoment.h"
#include "games/quillnap/panels/EggPanels.h"
#include "games/quillnap/texts/EggShown.h"
#include "platform/ui/TouchControls.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Quillnap
{

class EggHud;
class EggLocalControls;

/// The round buttons of players who play by touch. They come and go with what can be done, and say where something waits.
class HudButtons
{
public:
    HudButtons(Platform::App& app, Element& hud, EggHud& owner);

    /// Each frame: boost and hand change in an instant.
    void Follow(const HudMoment& m, const EggLocalControls* hands);
    void Refresh(const HudMoment& m, const EggLocalControls* hands);
    void ShowPanel(std::optional<EggPanelKind> open);

    /// Width that they take from the screen's right edge on.
    static float Width(float scale);

private:
    struct Ride
    {
        bool HasMount, IsRiding, HasLute;
        int LuteSeconds;

        bool operator==(const Ride&) const = default;
    };
    struct Farm
    {
        int Traps, ReadyEggs;
        bool IsHome, IsLocked, CanBuy, CanOpenChest, ShowsSling;

        bool operator==(const Farm&) const = default;
    };

    void ShowBoost(const HudMoment& m);
    static Farm FarmOf(const HudMoment& m, bool showsSling);
    void Badge(std::string_view id, int number);

    const Platform::Loc& _loc;
    Platform::TouchControls _touch;
    EggShown<Ride> _ride;
    EggShown<Farm> _farm;
    EggShown<bool> _reaches;    ///< Something is there for the hand.
    EggShown<std::tuple<HudMoment::Boost::Is, int, bool, bool>> _boost;
    bool _hasBoosted = false;
};

}
