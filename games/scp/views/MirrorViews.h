#pragma once

#include <map>

#include "games/scp/site/looks/SiteShell.h"

namespace Zuvo::Games::Scp
{

/// Mirrors on the walls, whole or broken, and the net that hangs before the specimen's own until it breaks out.
class MirrorViews
{
public:
    explicit MirrorViews(SiteShell& shell);

    void Break(int id);
    void Update(bool breached, float dt);

private:
    void Build(int cell);
    void HangNet(const Logic::SiteMirror& mirror);

    SiteShell& _shell;
    std::shared_ptr<Material> _glass;
    std::map<int, MeshRenderer*> _cells;
    std::vector<bool> _broken;
    Object* _net = nullptr;
    float _fall = 0.0f;    ///< How far the net has fallen, 0..1.
};

}
