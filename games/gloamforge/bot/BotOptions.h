#pragma once

namespace Zuvo::Games::Gloamforge
{

/// What a test asks of its bots. Release builds have no options, and servers answer the commands only with `-zuvo-debug-commands`.
struct BotOptions
{
    bool Debug = false;         ///< Says what it thinks.

    // On the far isles
    bool Pillar = false;        ///< Takes a pillar's crystal first.
    bool Gates = false;         ///< Goes to the outer isles first.
    bool Eye = false;           ///< Travels by Watcher's eyes.

    // Debug commands that it sends once the stage runs
    bool Kit = false;           ///< Everything that the far isles take.
    bool NextNight = false;
    bool LastNight = false;
    bool CrystalsIn = false;
    bool HeartsLeft = false;    ///< All but one of the finale's hearts are broken.

    static BotOptions FromLaunch();
};

}
