#pragma once

#include <array>

#include "engine/world/Object.h"
#include "games/survival/logic/creatures/AnimalSpec.h"

namespace Zuvo::Games::Survival
{

using Logic::AnimalKind;

/// An animal's parts that move: the root goes where the animal is, everything else is relative to it.
struct AnimalModel
{
    Ref<Object> Root;
    Ref<Object> Body;                   ///< Bobs, lunges, falls.
    std::array<Ref<Object>, 4> Legs;    ///< At the hips: front left, front right, hind left, hind right.
};

namespace AnimalModels
{

/// Faces +z.
AnimalModel Make(AnimalKind kind, Object& parent);

}

}
