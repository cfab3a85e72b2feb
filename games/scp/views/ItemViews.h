#pragma once

#include <map>

#include "games/scp/session/SiteNet.h"
#include "games/scp/site/looks/SiteShell.h"
#include "games/scp/views/PieceModel.h"

namespace Zuvo::Games::Scp
{

/// What lies about to be picked up. It turns and shines, to be found in the dark.
class ItemViews
{
public:
    explicit ItemViews(SiteShell& shell) : _shell(shell) {}

    void Set(std::span<const ItemNet> items);
    Object& Make(Logic::ItemKind kind, const Vec3& at);
    void Update();

private:
    SiteShell& _shell;
    std::map<uint16_t, Object*> _items;
    std::map<Logic::ItemKind, PieceModel> _models;
};

}
