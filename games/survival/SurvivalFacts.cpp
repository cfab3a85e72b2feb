/*
 * Hands GameFacts one record of the game during static initialisation, so no other code has to
 * call in. The record joins the game's id to its icon, control hints, sounds, statistic and plaza
 * gate, and Make<SurvivalEntry> leads from there to the entry screens.
 */
#include "games/survival/SurvivalEntry.h"
#include "platform/logic/GameIds.h"
#include "platform/ui/GameFacts.h"

// What the rest of the app shows of the game.
namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

using enum Shape;

/// A fire.
constexpr Piece Emblem[] = {{Cylinder, 0x6B4A33, {0, 0.12f, 0}, {0.16f, 0.5f, 0.16f}, {0, 25, 90}},
                            {Cylinder, 0x6B4A33, {0, 0.12f, 0}, {0.16f, 0.5f, 0.16f}, {0, -25, 90}},
                            {Cone, 0xFF8A3D, {0, 0.15f, 0}, {0.6f, 0.95f, 0.6f}, Vec3(0.0f), Glows},
                            {Cone, 0xFFC857, {0, 0.15f, 0.12f}, {0.34f, 0.6f, 0.34f}, Vec3(0.0f), Glows}};

// Private to this file and kept only so that its initialiser makes the call. Emblem is constexpr,
// so it is complete before this runs and lasts as long as the program.
const bool Shown = GameFacts::Register({
    .GameId = std::string(Platform::Logic::GameIds::Survival),
    .Sign = IconId::Flare,
    .Controls = {GuideControls::Interact,
                 GuideControls::Strike,
                 {IconId::Shoot, "survival.touch.shoot", std::string(GuideControls::RightClick)},
                 {IconId::Answer, "survival.touch.call_help"},
                 {IconId::None, "touch.ping", std::string(GuideControls::MiddleClick)},
                 GuideControls::Jump,
                 GuideControls::Tap},
    .Sounds = {"song.survival", "amb.forest"},
    .Stat = "nightsSurvived",
    .NeverPlayed = "record.none_tutorial",
    .Gate = PlazaGate{0, 0xE8A33D, Emblem},
    .Entry = GameFacts::Make<SurvivalEntry>,
});

}

}
