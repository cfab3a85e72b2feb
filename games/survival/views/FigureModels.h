#pragma once

#include "games/survival/logic/creatures/CultSpec.h"
#include "platform/avatar/AvatarAnimator.h"

/// The forest's other people, dressed from the players' wardrobe.
namespace Zuvo::Games::Survival::FigureModels
{

struct Figure
{
    Ref<Object> Root;    ///< A child of the parent; what moves.
    Ref<Platform::AvatarAnimator> Animator;
};

Figure MakeCultist(Logic::CultKind kind, Object& parent);
/// A child with a kerchief in their own colour.
Figure MakeScout(int scout, Object& parent);
/// With a cart, at his place.
Figure MakePeddler(Object& parent);
Figure MakeZombie(Object& zombie);

}
