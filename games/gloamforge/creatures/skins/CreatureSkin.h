#pragma once

#include "games/gloamforge/creatures/skins/SkinPainting.h"

/// The picture that all night creatures and their projectiles are covered with.
namespace Zuvo::Games::Gloamforge::CreatureSkin
{

enum Tile : int
{
    Moss, Bark, HisserFace, Crack, Bone, BoneDark, Skull, Ember, BowWood, Sinew, Rag, Chitin, WeaverLeg, RedEye,
    Shadow, VioletEye, Hide, WingBone, PaleEye, BatFur, BatWing, Shaft, Feather, Iron, DarkFeather, Dark, Fang,
    BatFace, Marking, Teeth, ListenerHide, ListenerPlate, Core, ListenerFace, Feeler, ListenerTeeth, WailerHide,
    WailerFace, WailerTendril, WailerEye, WailerMouth, Fire, FireCore, SpiritCore, SpiritFace, SpiritCrack, Rod,
    BlackBone, BlackBoneDark, BlackSkull, BlackTeeth, WhiteEye, Blade, BladeEdge, Grip, Shell, ShellRim, ShellInner,
    ShellFace, ShellSkin, Orb, OrbCore, WatcherEye,
};

inline constexpr SkinGrid Grid{8, 8};

Picture Pixels();
const std::shared_ptr<Texture>& Skin();

}
