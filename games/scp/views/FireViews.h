#pragma once

#include <map>

#include "games/scp/session/SiteNet.h"
#include "games/scp/site/looks/SiteShell.h"
#include "games/scp/views/LightPool.h"
#include "games/scp/views/PieceModel.h"

namespace Zuvo::Games::Scp
{

/// Burning tiles, or corroding ones where the mask has been.
class FireViews
{
public:
    explicit FireViews(SiteShell& shell);

    void Set(std::span<const uint16_t> tiles);
    void Update(const Vec3& eye);

private:
    static constexpr size_t MostHeard = 29;    ///< More would drown everything else.

    void Ignite(uint16_t tile);

    SiteShell& _shell;
    bool _corrodes;
    std::map<uint16_t, Object*> _fires;
    std::optional<LightPool> _lights;
};

/// Flares that players have dropped.
class FlareViews
{
public:
    explicit FlareViews(SiteShell& shell) : _shell(shell) {}

    void Set(std::span<const FlareNet> flares, float elapsed);
    Object& Make(const Vec3& at);
    void Update(const Vec3& eye);

private:
    static constexpr int Sparks = 3;

    struct Flare
    {
        Object* Root;
        Vec3 At;
        float Until;
        bool Listed = true;
    };

    SiteShell& _shell;
    std::vector<Flare> _flares;
    std::optional<LightPool> _lights;
};

}
