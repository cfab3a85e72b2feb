/*
 * Hands the game's sign, controls, sounds, stat and plaza gate to `GameFacts` during static
 * initialisation, so nothing here has to be called. The gate's emblem is a small table of glowing
 * cones.
 */
#include "platform/logic/GameIds.h"
#include "platform/ui/GameFacts.h"

// What the rest of the app shows of the game.
namespace Zuvo::Games::Vantorbel
{

using namespace Platform;

namespace
{

using enum Shape;

/// A core, cracked.
constexpr Piece Emblem[] = {{Cone, 0xFF8A7A, {0, 0.55f, 0}, {0.56f, 0.75f, 0.56f}, Vec3(0.0f), Glows},
                            {Cone, 0xE2574C, {0, 0.55f, 0}, {0.56f, 0.5f, 0.56f}, {180, 0, 0}, Glows},
                            {Cone, 0xFFB0A0, {0.42f, 0.2f, 0}, {0.22f, 0.4f, 0.22f}, {0, 0, -18}, Glows}};

// The constant is there for its initialiser, which does the registering. `Emblem` is constexpr, so
// it is ready by then.
const bool Shown = GameFacts::Register({
    .GameId = std::string(Platform::Logic::GameIds::Vantorbel),
    .Sign = IconId::Fire,
    .Controls = {{IconId::Fire, "clash.touch.fire", std::string(GuideControls::Click)},
                 {IconId::Build, "clash.touch.build", std::string(GuideControls::RightClick)},
                 {IconId::Upgrade, "clash.upgrades_short"},
                 GuideControls::Jump,
                 GuideControls::Tap},
    .Sounds = {"song.vantorbel", "amb.graveyard"},
    .Stat = "captures",
    .Gate = PlazaGate{5, 0xE2574C, Emblem},
});

}

}
