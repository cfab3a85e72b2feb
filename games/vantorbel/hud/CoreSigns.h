#pragma once

#include <array>

#include "games/vantorbel/session/ClashRunner.h"
#include "platform/ui/Ui.h"

namespace Zuvo
{
class Camera;
}
namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Vantorbel
{

/// A sign over each core says whose it is. One out of sight waits at the screen's edge, on the side where to turn.
class CoreSigns
{
public:
    /// Signs keep out from behind the corner's buttons and the shop.
    CoreSigns(Platform::App& app, Element& hud, const Element& corner, const Element& shop, bool isTouch);

    /// Each frame. A fallen core needs no sign; that of the player's team cries out while it's `struck`.
    void Update(const ClashRunner& session, const ClashAgent& me, bool struck);
    void Hide();

private:
    /// Shares of the screen, from its upper left corner.
    struct Place
    {
        Vec2 At;
        float Highest = 0.0f;    ///< Signs there must not stand above it.
        float Away = 0.0f;       ///< Metres to the core.
        int Beyond = 0;          ///< −1 or 1 for what is out of sight, on the left or the right.
    };
    Place PlaceOf(const Camera& camera, const Vec3& point) const;

    Platform::App& _app;
    Ref<Element> _hud;
    const Element &_corner, &_shop;
    const float _lowest;                 ///< Share of the screen: above touch buttons, or below the shop.
    std::array<Ref<Label>, 2> _signs;    ///< By team.
};

}
