/*
 * Finds points on a player's figure from its bones, and falls back to heights above the feet where
 * a figure or bone is missing. Only the middle between the hands has no such fallback.
 */
#include "games/quillnap/session/ThiefBody.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

/// Or null: bots, servers, and players whose figure isn't there yet.
const AvatarRig* FigureOf(const EggAgent& a)
{
    const AvatarRig* rig = a.Player()->Rig();
    // A rig without bones counts as no figure, so callers need only one null check before they
    // look at single bones, which may be missing too.
    return rig && rig->HasBones() ? rig : nullptr;
}

}

Vec3 ThiefBody::Hand(const EggAgent& a)
{
    const AvatarRig* figure = FigureOf(a);
    return figure && figure->HandR ? figure->HandR->Position() + Up * 0.15f : a.Feet() + Up * 1.4f;
}

std::optional<Vec3> ThiefBody::BetweenHands(const EggAgent& a)
{
    const AvatarRig* figure = FigureOf(a);
    if (!figure || !figure->HandL || !figure->HandR)
        return std::nullopt;
    return (figure->HandL->Position() + figure->HandR->Position()) * 0.5f;
}

Vec3 ThiefBody::Head(const EggAgent& a)
{
    const AvatarRig* figure = FigureOf(a);
    return figure && figure->Head ? figure->Head->Position() : a.Feet() + Up * 1.7f;
}

Quat ThiefBody::Facing(const EggAgent& a)
{
    return a.Player()->Shown().Rotation();
}

}
