/*
 * Registers the game's icon, control hints, sounds, shown statistic and plaza gate with the app's
 * table of game facts, through a constant whose initialiser runs at program start.
 */
#include "platform/logic/GameIds.h"
#include "platform/ui/GameFacts.h"

// What the rest of the app shows of the game.
namespace Zuvo::Games::Mystery
{

using namespace Platform;

namespace
{

using enum Shape;

/// A magnifying glass.
constexpr Piece Emblem[] = {{Cylinder, 0x8FD3E0, {0.1f, 0.75f, 0}, {0.8f, 0.05f, 0.8f}, {90, 0, 0}, Glows},
                            {Cylinder, 0x2A3E52, {0.1f, 0.75f, -0.02f}, {0.98f, 0.05f, 0.98f}, {90, 0, 0}},
                            {Cylinder, 0x6B4A33, {-0.42f, 0.25f, 0}, {0.14f, 0.32f, 0.14f}, {0, 0, -45}}};

// The statistic's name matches the key under which the runner's FinishMatch reports each player's
// finished tasks.
const bool Shown = GameFacts::Register({
    .GameId = std::string(Platform::Logic::GameIds::Mystery),
    .Sign = IconId::Freeze,
    .Controls = {GuideControls::Interact, {IconId::Freeze, "mystery.touch.freeze", std::string(GuideControls::Click)}, GuideControls::Tap},
    .Sounds = {"song.mystery", "amb.station"},
    .Stat = "tasksDone",
    .Gate = PlazaGate{2, 0x4FB3C9, Emblem},
});

}

}
