#pragma once

#include "engine/world/Tasks.h"
#include "platform/core/ApiException.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Platform
{
class App;
struct QueueRequest;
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

void Granted(std::string_view text);
/// Tells a refused player why. They stay where they are, and have more to read.
void Refused(Platform::App& app, const Platform::ApiException& refusal, float seconds);

template <typename T>
Task<> Through(Platform::App& app, Task<T> call, std::string done, float refusalSeconds)
{
    try
    {
        co_await std::move(call);
    }
    catch (const Platform::ApiException& refusal)
    {
        Refused(app, refusal, refusalSeconds);
        co_return;
    }
    Granted(done);
}

template <typename T>
void Make(Platform::App& app, Task<T> call, std::string done, float refusalSeconds = 3.5f)
{
    if (Platform::UiRoot* ui = Platform::UiRoot::Instance())
        ui->ClickAsks();
    Start(Through(app, std::move(call), std::move(done), refusalSeconds));
}

/// On to another game, as `Matchmaking::RequestFor` asks for it. `target` is the user to visit.
void Travel(Platform::App& app, std::string_view gameId, std::string_view mode, std::string done, std::optional<std::string> target = {});

}

}
