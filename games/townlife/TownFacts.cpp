#include "platform/logic/GameIds.h"
#include "platform/ui/GameFacts.h"

// What the rest of the app shows of the game.
namespace Zuvo::Games::TownLife
{

using namespace Platform;

namespace
{

using enum Shape;

/// A cottage with a light in its window.
constexpr Piece Emblem[] = {{Cube, 0xF2D8C0, {0, 0.32f, 0}, {0.9f, 0.64f, 0.7f}},
                            {Roof, 0xC9566B, {0, 0.62f, 0}, {1.2f, 0.5f, 0.95f}},
                            {Cube, 0xFFC857, {0.22f, 0.36f, 0.35f}, {0.2f, 0.22f, 0.03f}, Vec3(0.0f), Glows},
                            {Cube, 0x6B4A33, {-0.18f, 0.22f, 0.35f}, {0.22f, 0.44f, 0.03f}}};

/// Nobody wins or loses here.
class TownEntry final : public GameEntry
{
public:
    using GameEntry::GameEntry;

    void AddRecords(const AddLine&) override {}
};

const bool Shown = GameFacts::Register({
    .GameId = std::string(Platform::Logic::GameIds::TownLife),
    .Sign = IconId::Shop,
    .Controls = {GuideControls::Interact, GuideControls::Jump, GuideControls::Tap},
    .Sounds = {"song.townlife", "amb.town"},
    .Gate = PlazaGate{4, 0xE57F9A, Emblem},
    .Entry = GameFacts::Make<TownEntry>,
});

}

}
