/*
 * Names the tiles of the animal picture, whose painters stand in the table in AnimalSkin.cpp, and
 * offers it as plain pixels or as a texture.
 */
#pragma once

#include "games/gloamforge/creatures/skins/SkinPainting.h"

/// The picture that all animals are covered with.
namespace Zuvo::Games::Gloamforge::AnimalSkin
{

enum Tile : int
{
    PigSkin, PigSnout, PigDark, CowHide, CowMuzzle, Horn, Hoof, Fleece, SheepFace, Feather, Comb, Beak, ChickenLeg,
    Eye, Pink, CowFace, BoarHide, BoarMane, BoarSnout, BoarFace, Tusk,
};

inline constexpr SkinGrid Grid{4, 8};

Picture Pixels();
const std::shared_ptr<Texture>& Skin();

}
