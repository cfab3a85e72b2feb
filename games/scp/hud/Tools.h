#pragma once

#include <functional>
#include <memory>

#include "games/scp/hud/ScpMoment.h"
#include "platform/ui/TouchControls.h"

namespace Zuvo::Games::Scp
{

class ScpLocalControls;

/// The game's tools under the player's thumb.
class ToolButtons
{
public:
    /// None: the player has no body yet, and buttons do nothing.
    using Hands = std::function<ScpLocalControls*()>;

    ToolButtons(Platform::ZuvoInput& input, Element& hud, float scale, const ScpWords& say, const SiteSpec& spec, const Hands& hands);

    void Refresh(const ScpMoment& m);
    Platform::TouchControls& Touch() { return _touch; }
    /// Counted from the right.
    int Columns() const { return _columns; }

private:
    Platform::TouchControls _touch;
    int _columns = 1;
};

/// What the keys do, for players with a keyboard.
std::string KeyHelpOf(const ScpWords& say);

}
