#pragma once

#include <vector>

#include "engine/graphics/Renderer.h"

/// The two tall pale figures: the Silent Head, and the Elder, twice as tall and with veins on its chest.
namespace Zuvo::Games::Gloamforge::SilentHeadModel
{

inline constexpr float Height = 4.28f, ElderHeight = 8.5f;    ///< metres
inline constexpr int VeinCount = 4, VeinParts = 2;

/// What it points to lives as long as `Root`.
struct Parts
{
    Object *Root = nullptr, *Head = nullptr, *ArmL = nullptr, *ArmR = nullptr;
    /// The Elder's: an upper and a lower one for each of its four hearts.
    std::vector<MeshRenderer*> Veins;
    float Scale = 1.0f;
};

Parts Build(Object& parent);
Parts BuildElder(Object& parent);

}
