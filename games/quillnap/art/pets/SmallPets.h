#pragma once

#include "games/quillnap/art/pets/PetParts.h"

namespace Zuvo::Games::Quillnap::PetModels
{

/// The measures of a cat, a hare or a pup: they differ in ears, tail and length.
struct SmallPlan
{
    explicit SmallPlan(const PetParts& pet);

    bool Hare, Fox, Cat, Pup, Mouse, Masked, Seal, GlowingEyes;
    float Length;
    float Y;                ///< Height of the body's middle.
    float HeadY, HeadZ;
    float Face, Rear;       ///< z of the head's front and of the body's back.
};

/// What single species of the family wear.
void Adorn(PetParts& pet, const SmallPlan& plan);

}
