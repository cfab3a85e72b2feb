#pragma once

#include "engine/world/World.h"
#include "platform/core/App.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Platform
{

/// Adds a game's HUD to its scene as soon as the session has arrived, and somebody looks. A line in the HUD's own file:
///
///     const bool Joined = HudStarter<ParkourHud, ParkourRunner>::Join(ParkourRunner::Scene);
///
/// The HUD is a component made from session and app. Servers and bots without an interface never have one.
template <typename Hud, typename Session>
class HudStarter final : public Component
{
public:
    using Ready = bool (*)(const Session&);

    /// `ready`: what the HUD can't do without is there as well.
    static bool Join(std::string_view scene, Ready ready = [](const Session&) { return true; })
    {
        return Scenes::Extend(std::string(scene), [ready](World& world)
        {
            if (UiRoot::Instance())
                world.Create("Hud").Add<HudStarter>(ready);
        });
    }

    explicit HudStarter(Ready ready) : _ready(ready) {}

    void Update() override
    {
        if (_isDone || !App::Instance() || !UiRoot::Instance())
            return;
        Session* session = InWorld().template FindFirst<Session>();
        if (!session || !session->IsSpawned() || session->IsServer() || !_ready(*session))
            return;
        _isDone = true;
        Owner().template Add<Hud>(*session, *App::Instance());
    }

private:
    const Ready _ready;
    bool _isDone = false;
};

}
