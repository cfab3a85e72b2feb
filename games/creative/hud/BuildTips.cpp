#include "games/creative/hud/BuildTips.h"

#include "games/creative/session/CreativeAgent.h"
#include "games/creative/session/CreativeRunner.h"
#include "games/creative/world/BlockLook.h"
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
constexpr const char* FrontTip = "creative.tip.front_touch";

enum class For : uint8_t
{
    Thumbs,    // computers show their keys all the time
    Owner
};

struct Tip
{
    int Placed;    // blocks that have to be placed first
    For Whom;
    const char* Key;
};

constexpr Tip Tips[] = {{2, For::Thumbs, "creative.tip.kinds_touch"},
                        {6, For::Thumbs, "creative.tip.fix_touch"},
                        {10, For::Thumbs, "creative.tip.tower_touch"},
                        {15, For::Owner, "creative.tip.invite"},
                        {25, For::Owner, "creative.tip.visit"}};

}

void BuildTips::Follow(const CreativeAgent& me, std::string_view kindInHand)
{
    const HudColumn& column = UiRoot::Instance()->Column();
    if (column.BannerShown())
        return;    // it leaves a phone no room
    // Later, a whole roof would lie the wrong way round. Among other notes, the next one would push it out unread.
    if (_touch && BlockLook::HasFront(kindInHand) && column.MessagesArea.ChildCount() == 0 && FirstTime(FrontTip))
        return Tell(FrontTip);
    if (Clock::Real() < _next)
        return;
    const bool isOwner = _runner.RoleOf(me.UserId()) == CreativeRole::Owner;
    for (const Tip& tip : Tips)
    {
        if (me.Placed < tip.Placed || !(tip.Whom == For::Thumbs ? _touch : isOwner) || !FirstTime(tip.Key))
            continue;
        return Tell(tip.Key);
    }
}

void BuildTips::Tell(const char* key)
{
    _next = Clock::Real() + Pause;
    UiRoot::Instance()->Toast(_app.Loc.T(key), false, TipSeconds);
}

}
