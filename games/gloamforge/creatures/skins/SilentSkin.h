#pragma once

#include "games/gloamforge/creatures/skins/SkinPainting.h"

/// The picture that the Silent Head and the Elder are covered with.
namespace Zuvo::Games::Gloamforge::SilentSkin
{

enum Tile : int
{
    Flesh, Cloth, Face, EyeBlack, Glint,
};

inline constexpr SkinGrid Grid{4, 2};

const std::shared_ptr<Texture>& Skin();

}
