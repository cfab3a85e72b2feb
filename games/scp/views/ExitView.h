#pragma once

#include "games/scp/site/looks/SiteShell.h"
#include "games/scp/views/LightPool.h"

namespace Zuvo::Games::Scp
{

/// What takes the fuses and leads out: panel, sign and light of a lift, or a truck in the village.
class ExitView
{
public:
    explicit ExitView(SiteShell& shell);

    void Set(int delivered, int needed, bool open);
    /// One can walk into the panel: from inside, it isn't drawn.
    void Update(const Vec3& eye);

private:
    void Panel(SiteShell& shell);
    void Truck(SiteShell& shell);
    void Slots(Object& parent, const Vec3& first, const Vec2& step, const Vec3& size);

    Object* _panel = nullptr;
    std::vector<MeshRenderer*> _slots;
    MeshRenderer* _sign = nullptr;
    Light* _light = nullptr;
    std::optional<std::array<int, 3>> _shown;
};

}
