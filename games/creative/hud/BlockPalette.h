#pragma once

#include <functional>
#include <vector>

#include "platform/ui/Ui.h"

namespace Zuvo
{
class World;
}

namespace Zuvo::Platform
{
class App;
class TouchControls;
}

namespace Zuvo::Games::Creative
{

/// The kinds of blocks at the lower edge, each as it looks, with the name of the chosen one above.
class BlockPalette
{
public:
    /// `touch` when it has to leave the round buttons their place.
    BlockPalette(Platform::App& app, World& world, Element& hud, const Platform::TouchControls* touch, std::function<void(int slot)> choose);

    /// −1 for none.
    void Select(int slot);
    void SetVisible(bool visible) { Platform::Ui::Toggle(_box, visible); }

private:
    Platform::App& _app;
    Element& _box;
    Label& _name;
    std::vector<Element*> _slots;
    int _shown = -2;
};

}
