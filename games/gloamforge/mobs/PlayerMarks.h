#pragma once

#include <vector>

#include "engine/graphics/Renderer.h"

namespace Zuvo::Games::Gloamforge
{

class CraftAgent;
class CraftRunner;
class Surroundings;

/// What players look like when they wither or float.
class PlayerMarks
{
public:
    void Update(const Surroundings& around, const CraftRunner& runner);
    /// After the figures were posed: limbs that float hang loose.
    void Pose(const Surroundings& around) const;

private:
    struct Mark
    {
        Ref<CraftAgent> Agent;
        float Wither = 0.0f, Float = 0.0f;     ///< 0..1
        float Smoke = 0.0f, Motes = 0.0f;      ///< Seconds until the next one.
        Ref<MeshRenderer> Halo;
    };

    static void Tint(const Mark& mark);
    static void Shed(Mark& mark, const Surroundings& around, bool withers, bool floats);
    static void ShowHalo(Mark& mark, const Surroundings& around);

    std::vector<Mark> _marks;
};

}
