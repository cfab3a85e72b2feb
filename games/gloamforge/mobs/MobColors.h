/*
 * Holds the shared colours that views tint with and emit particles in. CreatureView blends toward
 * Charred as a creature burns, and ElderView switches its veins between VeinLit and VeinDark.
 */
#pragma once

#include "base/Color.h"

/// What creatures crumble to, and what flies about them.
namespace Zuvo::Games::Gloamforge::MobColors
{

// FloatTint lies above 1 in each channel, so as a factor it brightens.
inline constexpr Color
    Charred{0.2f, 0.17f, 0.15f}, Ash{0.32f, 0.3f, 0.29f}, Smoke{0.16f, 0.15f, 0.14f}, Ember{1.0f, 0.5f, 0.16f},
    ZombieDust{0.55f, 0.6f, 0.55f}, MossDust{0.3f, 0.4f, 0.2f}, BoneDust{0.82f, 0.79f, 0.7f}, ChitinDust{0.16f, 0.14f, 0.16f},
    HideDust{0.2f, 0.22f, 0.27f}, ListenerDust{0.17f, 0.18f, 0.2f}, WailerDust{0.84f, 0.83f, 0.8f}, BlackBoneDust{0.14f, 0.13f, 0.13f},
    ShellDust{0.45f, 0.3f, 0.56f}, ElderDust{0.82f, 0.8f, 0.76f},
    WatcherMotes{0.22f, 0.1f, 0.34f}, CoreMotes{0.45f, 0.95f, 0.92f}, WailerMist{0.7f, 0.7f, 0.72f}, WailerMotes{0.62f, 0.62f, 0.66f},
    ChargeRing{0.72f, 1.0f, 0.97f}, BoomRing{0.6f, 1.0f, 0.95f}, SpiritLight{1.0f, 0.52f, 0.2f},
    VeinLit{0.62f, 0.1f, 0.1f}, VeinDark{0.07f, 0.03f, 0.03f},
    WitherTint{0.58f, 0.52f, 0.6f}, WitherSmoke{0.09f, 0.07f, 0.1f},
    FloatTint{1.14f, 1.14f, 1.26f}, FloatMote{0.86f, 0.88f, 1.0f}, Halo{0.82f, 0.86f, 1.0f};

}
