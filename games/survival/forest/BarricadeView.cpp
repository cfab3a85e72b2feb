#include "games/survival/forest/BarricadeView.h"

#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/Collider.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Survival
{

/// It doesn't carve: paths lead through it, so that a siege comes to a stand before it and tears it down.
void BarricadeView::Created()
{
    constexpr Vec3 Center = Up * (Size.y / 2);
    Object& blocker = Owner().AddChild("Blocker");
    blocker.SetLayer(Platform::ZuvoLayers::Barricade());
    blocker.Add<BoxCollider>(Size, Center);
    blocker.Add<NavigationObstacle>(Size, Center, false);
    _blocker = blocker;
    Set(false, 0);
}

void BarricadeView::Set(bool built, float health)
{
    _blocker->SetActive(built);
    if (Ghost)
        Ghost->SetActive(!built);
    if (!Built)
        return;
    Built->SetActive(built);
    if (built)
        Built->SetLocalScale({1, 0.6f + 0.4f * Clamp01(health), 1});
}

}
