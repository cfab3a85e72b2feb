#include "games/creative/hud/BuildTips.h"

#include "games/creative/CreativeAgent.h"
#include "games/creative/CreativeRunner.h"
#include "platform/core/App.h"
#include "platform/core/FirstTime.h"
#include "platform/core/Loc.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Creative
{

using namespace Platform;

namespace
{

constexpr double Pause = 15.0;        // seconds between two
constexpr float TipSeconds = 7.0f;

enum class For : uint8_t
{
    Thumbs,    // computers show their keys all the time
    Owner
};

struct Tip
{
    int Placed;    // from so many blocks on
    For Whom;
    const char* Key;
};

constexpr Tip Tips[] = {{2, For::Thumbs, "creative.tip.kinds_touch"},
                        {6, For::Thumbs, "creative.tip.fix_touch"},
                        {10, For::Thumbs, "creative.tip.tower_touch"},
                        {15, For::Owner, "creative.tip.invite"},
                        {25, For::Owner, "creative.tip.visit"}};

}

void BuildTips::Follow(const CreativeAgent& me)
{
    const double now = Clock::Real();
    if (now < _next)
        return;
    const bool isOwner = _runner.RoleOf(me.UserId()) == CreativeRole::Owner;
    for (const Tip& tip : Tips)
    {
        if (me.Placed < tip.Placed || !(tip.Whom == For::Thumbs ? _touch : isOwner) || !FirstTime(tip.Key))
            continue;
        _next = now + Pause;
        return UiRoot::Instance()->Toast(_app.Loc.T(tip.Key), false, TipSeconds);
    }
}

}
