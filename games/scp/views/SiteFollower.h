#pragma once

#include <map>

#include "games/scp/views/LightPool.h"
#include "games/scp/views/SiteView.h"

namespace Zuvo::Games::Scp
{

class ScpAgent;
class ScpRunner;

/// Tells the view beside it, in each frame, how the session stands. Also keeps a beam at every player whose flashlight is on.
class SiteFollower final : public Component
{
public:
    void LateUpdate() override;
    int LateOrder() const override { return 10; }

private:
    void TellOfPlayer(SiteView& view, const ScpRunner& session) const;
    void ShowBeams(const ScpRunner& session);
    void Aim(Flashlight& beam, const ScpAgent& player) const;

    std::map<const ScpAgent*, Flashlight> _beams;
};

}
