#pragma once

#include <array>
#include <memory>
#include <optional>

#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{
class Loc;
}

namespace Zuvo::Games::Quillnap
{

class EggPanel;

enum class EggPanelKind : uint8_t
{
    // Open anywhere
    Pen, Shop, Index,
    // Belong to a stall
    Altar, BossShop, Lab, ExperimentShop, Shrine, TicketBooth, GiantPumpkin,
};

/// The game's panels over a HUD. One is open at a time; each is made when it is first asked for.
///
///     _panels(app.Loc, *_root, touch)
///     _panels.Toggle(EggPanelKind::Shop);    // a key or button
///     _panels.Place();                       // each frame
///     _panels.Refresh();                     // four times a second
class EggPanels
{
public:
    static constexpr int Count = static_cast<int>(EggPanelKind::GiantPumpkin) + 1;

    EggPanels(const Platform::Loc& loc, Element& hud, bool touch);
    ~EggPanels();

    const Platform::Loc& L;
    const bool Touch;

    /// Instead of the one that is open.
    void Open(EggPanelKind kind);
    void Close();
    void Toggle(EggPanelKind kind);
    std::optional<EggPanelKind> Shown() const { return _shown; }
    /// Root of the open panel; none when all are closed.
    Element* ShownRoot() const;
    /// Another one is open now, or none. Panels have buttons that close them or open another, so listen here to free the cursor.
    Event<> Changed;

    /// The panel of the stall where the player stands.
    static std::optional<EggPanelKind> Here();

    /// What hasn't changed costs one comparison. Waits for the player and the room to be there.
    void Refresh();
    /// Beside the HUD column, clear of stick and buttons.
    void Place();

private:
    EggPanel& Panel(EggPanelKind kind);
    std::unique_ptr<EggPanel> Make(EggPanelKind kind);
    void BuildAnew();

    Ref<Element> _hud;
    std::array<std::unique_ptr<EggPanel>, Count> _panels;
    std::optional<EggPanelKind> _shown;
    Subscription _directionChanged;
};

}
