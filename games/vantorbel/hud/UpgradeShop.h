#pragma once

#include <array>

#include "games/vantorbel/session/ClashRunner.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{
class Loc;
}

namespace Zuvo::Games::Vantorbel
{

/// What a team can buy. It stands there all the time, but for touch screens, which have no room: a button opens it.
class UpgradeShop
{
public:
    UpgradeShop(const Platform::Loc& loc, Element& parent, bool isTouch);

    Element& Root() const { return *_root; }
    void Toggle();
    void Hide();
    /// Each frame. On touch screens it keeps beside the column of lines.
    void Place() const;
    void Refresh(const ClashRunner& session, const ClashAgent& me);

private:
    const Platform::Loc& _loc;
    const bool _isTouch;
    Ref<Element> _root;
    std::array<Ref<Button>, 3> _buttons;    ///< By upgrade.
};

}
