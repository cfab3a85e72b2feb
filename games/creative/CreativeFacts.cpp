/*
 * Makes the creative game known to the rest of the app while the program loads: its sign,
 * controls, sounds, statistic, gate and the ways to enter it. The registration names
 * `CreativeEntry` as the type that offers those ways, and it builds them anew on each request.
 */
#include "engine/world/Tasks.h"
#include "games/creative/session/PlotVisit.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/GameIds.h"
#include "platform/ui/GameFacts.h"

// What the rest of the app shows of the game.
namespace Zuvo::Games::Creative
{

using namespace Platform;

namespace
{

using enum Shape;

/// Three bricks.
constexpr Piece Emblem[] = {{Cube, 0x5FBF7F, {-0.35f, 0.3f, 0}, {0.6f, 0.6f, 0.6f}},
                            {Cube, 0xE8A33D, {0.35f, 0.3f, 0}, {0.6f, 0.6f, 0.6f}, {0, 6, 0}},
                            {Cube, 0xE57F9A, {0.02f, 0.9f, 0}, {0.6f, 0.6f, 0.6f}, {0, -14, 0}}};

class CreativeEntry final : public GameEntry
{
public:
    using GameEntry::GameEntry;

    Choices Ways(bool friends) override
    {
        const Loc& loc = _app.Loc;
        // The plot's choice starts a task when picked and reaches the app through this entry, so
        // the entry has to live as long as the choice can be picked.
        Choices ways{{loc.T("creative.my_plot"), [this] { Start(GoToPlot(_app)); }, true}, {loc.T("creative.challenge"), ToQueue(Matchmaking::Quick)}};
        if (friends)
            ways.push_back({loc.T("creative.private_challenge"), ToQueue(Matchmaking::Private)});
        return ways;
    }
};

// Initialising this constant is what registers the game. The gate has the same colour as the
// emblem's first brick.
const bool Shown = GameFacts::Register({
    .GameId = std::string(Platform::Logic::GameIds::Creative),
    .Sign = IconId::Build,
    .Controls = {{IconId::Place, "creative.touch.place", std::string(GuideControls::Click)},
                 {IconId::Remove, "creative.touch.remove", std::string(GuideControls::RightClick)},
                 {IconId::Rotate, "creative.touch.rotate", "R"},
                 {IconId::Undo, "creative.touch.undo", "Z"},
                 {IconId::Redo, "creative.touch.redo", "Y"},
                 GuideControls::Jump,
                 GuideControls::Tap},
    .Sounds = {"song.creative", "amb.harbor"},
    .Stat = "blocksPlaced",
    .Gate = PlazaGate{3, 0x5FBF7F, Emblem},
    .Entry = GameFacts::Make<CreativeEntry>,
});

}

}
