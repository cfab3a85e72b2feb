#pragma once

#include "games/scp/site/looks/SiteShell.h"

namespace Zuvo::Games::Scp
{

/// The cowbell on its stand.
class BellView
{
public:
    explicit BellView(SiteShell& shell);

    void Ring();
    void Update();

private:
    Object* _bell = nullptr;
    double _rungAt = -10.0;
};

/// The ways out of the pocket dimension, of which one is right.
class PocketView
{
public:
    explicit PocketView(SiteShell& shell);

    /// Shows it, or none.
    void Hint(int exit);

private:
    struct Exit
    {
        MeshRenderer *Disc, *Beam;
    };

    std::vector<Exit> _exits;
    std::shared_ptr<Material> _red, _green;
    std::shared_ptr<Material> _redBeam, _greenBeam;    ///< Seen through walls.
};

}
