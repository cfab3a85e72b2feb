#pragma once

#include "base/Task.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Social
{

/// A question in the middle of the game, open as long as it lives.
class SpaceDialog
{
public:
    /// Over a HUD, which may go before the dialog does. `close` lets go of it.
    SpaceDialog(Element& hud, std::string_view title, std::string_view text, std::function<void()> close);
    ~SpaceDialog();
    SpaceDialog(const SpaceDialog&) = delete;
    SpaceDialog& operator=(const SpaceDialog&) = delete;

    Element& Panel() const { return *_panel; }

private:
    const std::shared_ptr<Element> _panel = Platform::Ui::Panel("modal");
};

/// What the player asks of the backend from within a space. They read how it went.
namespace Wish
{

void Make(Platform::App& app, Task<> call, std::string done, float refusalSeconds = 3.5f);
/// On to another game, as `Matchmaking::RequestFor` asks for it. `target` is the user to visit.
void Travel(Platform::App& app, std::string_view gameId, std::string_view mode, std::string done, std::optional<std::string> target = {});

}

}
