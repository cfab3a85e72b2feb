#pragma once

#include "games/gloamforge/creatures/Rig.h"
#include "games/gloamforge/logic/rules/MobKind.h"

/// Farm animals. At night their eyes can burn.
namespace Zuvo::Games::Gloamforge::AnimalModels
{

/// An animal with its bones to turn, which live as long as `Root`.
struct Parts : Figure
{
    Object* Body = nullptr;
    Object* Head = nullptr;
    std::vector<Object*> Legs;      ///< Front left, front right, back left, back right; a chicken's two.
    std::vector<Object*> Wings;     ///< Left, right; a chicken's only.
    Vec3 BodyRest{0.0f};
    float HalfWidth = 0.0f, Height = 0.0f;    ///< Metres.

    bool EyesLit = false;
    void LightEyes(bool lit);
};

/// Whatever isn't an animal becomes a pig.
Parts Build(Object& parent, Logic::MobKind kind);

/// All burning eyes glow up and down. Once a frame, with the time in seconds.
void Throb(double time);

}
