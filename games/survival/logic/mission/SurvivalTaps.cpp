#include "games/survival/logic/mission/SurvivalTaps.h"

#include "games/survival/logic/forest/Polar.h"
#include "games/survival/logic/items/Ranged.h"

namespace Zuvo::Games::Survival::Logic
{

FoeTap SurvivalTaps::ForFoe(float distance, float strikeReach, ItemId weapon, int arrows, bool inSight)
{
    if (distance <= strikeReach)
        return FoeTap::Strike;
    if (!Ranged::IsWeapon(weapon) || distance > Ranged::Spec(weapon).Range || !inSight)
        return FoeTap::Closer;
    return arrows < 1 ? FoeTap::NoArrows : FoeTap::Shoot;
}

float SurvivalTaps::Bearing(float dx, float dz) { return Polar::YawOf(dx, dz); }

float SurvivalTaps::Off(float a, float b) { return std::abs(DeltaAngle(a, b)); }

void TapHold::Start(int kind, int id, float now, bool stickPushed)
{
    Kind = kind;
    Id = id;
    _at = now;
    _seen = false;
    _stickBusy = stickPushed;
}

TapAgain TapHold::Again(int kind, int id, int heldKind, int heldId, bool buttonDown, float now)
{
    const bool held = kind != 0 && kind == heldKind && id == heldId;
    if (!Active() || kind != Kind || id != Id)
        return !held ? TapAgain::New : buttonDown ? TapAgain::Same : TapAgain::Cancel;
    if (now - _at >= RepeatGrace)
        return held ? TapAgain::Cancel : TapAgain::New;
    if (held)
        _at = now;
    return TapAgain::Same;
}

TapHoldStep TapHold::Tick(int heldKind, int heldId, bool stickPushed, float now)
{
    if (!Active())
        return TapHoldStep::Keep;
    if (heldKind == Kind && heldId == Id)
        _seen = true;
    else if (_seen || now - _at > ConfirmWithin)
    {
        Clear();
        return TapHoldStep::Gone;
    }
    if (stickPushed && !_stickBusy)
    {
        Clear();
        return TapHoldStep::End;
    }
    _stickBusy = stickPushed;
    return TapHoldStep::Keep;
}

}
