#pragma once

#include "games/quillnap/views/EggView.h"

namespace Zuvo::Games::Quillnap
{

/// A pet as its mutation sees it.
struct MarkedPet
{
    Vec3 At;       ///< On the ground below it.
    float Size;
    float Top;     ///< Metres above the ground.
    float Own;     ///< 0 to 1, so that no two move alike.
    int Id;
};

/// What flies around mutated pets.
class PetMarks
{
public:
    explicit PetMarks(ViewStage& stage) : _stage(stage), _kit(stage.Kit) {}

    void Draw(Mutation mutation, const MarkedPet& pet, const Moment& now);

private:
    void Aura(const MaterialPtr& light, float size, const MarkedPet& pet, const Moment& now);
    template <typename Copies>
    void Orbit(Copies& copies, const MarkedPet& pet, float t);
    void Flash(uint32_t colour, const MarkedPet& pet, float rate, float shown, float t);
    void Smoke(uint32_t colour, const MarkedPet& pet, float rate, float shown, float from, float t);
    void Drip(const MarkedPet& pet, float t);
    void Climb(const MarkedPet& pet, float t);
    void Scramble(const MarkedPet& pet, float t);
    void Twinkle(const MarkedPet& pet, float t);

    ViewStage& _stage;
    EggArtKit& _kit;
};

}
