/*
 * Registers the parkour game's icon, controls, sounds, gate and menu entry with GameFacts, by way
 * of a constant's initialiser.
 */
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/logic/GameIds.h"
#include "platform/ui/GameFacts.h"

// What the rest of the app shows of the game.
namespace Zuvo::Games::Parkour
{

using namespace Platform;

namespace
{

using enum Shape;

/// Steps of cloud with a flag on the highest.
constexpr Piece Emblem[] = {{Ball, 0xD9D2F5, {-0.6f, 0.2f, 0}, {0.8f, 0.34f, 0.6f}},
                            {Ball, 0xD9D2F5, {0, 0.55f, 0}, {0.8f, 0.34f, 0.6f}},
                            {Ball, 0xD9D2F5, {0.6f, 0.9f, 0}, {0.8f, 0.34f, 0.6f}},
                            {Cylinder, 0x3A3540, {0.6f, 1.25f, 0}, {0.05f, 0.3f, 0.05f}},
                            {Cube, 0xFFC857, {0.8f, 1.42f, 0}, {0.36f, 0.24f, 0.04f}, Vec3(0.0f), Glows}};

class ParkourEntry final : public GameEntry
{
public:
    using GameEntry::GameEntry;

    // The action captures this entry, so the entry must live at least as long as the choices it
    // hands out.
    Choices More() override
    {
        return {{_app.Loc.T("level.player_levels"), [this] { _door.OpenPage("levels"); }}};
    }
};

// The constant exists for its initialiser, which calls Register during static initialisation, so
// nothing here has to call it. Emblem is constexpr and thus ready by then, whatever the order of
// initialisation.
const bool Shown = GameFacts::Register({
    .GameId = std::string(Platform::Logic::GameIds::Parkour),
    .Sign = IconId::Sprint,
    .Controls = {GuideControls::Jump, GuideControls::Run},
    .Sounds = {"song.parkour", "amb.carnival"},
    .Gate = PlazaGate{1, 0x8E6CEF, Emblem},
    .Entry = GameFacts::Make<ParkourEntry>,
});

}

}
