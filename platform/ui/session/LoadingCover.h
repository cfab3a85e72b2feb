#pragma once

#include <string>

#include "engine/world/Component.h"

namespace Zuvo
{
class Element;
}

namespace Zuvo::Platform
{

class App;

/// The game's picture and name, over every game until its world has arrived. What the HUD column says about loading stays in sight.
class LoadingCover final : public Component
{
public:
    explicit LoadingCover(App& app) : _app(app) {}

    void LateUpdate() override;
    /// Behind all that makes HUDs: the world may be built in the very next frame, which takes seconds.
    int LateOrder() const override { return 200; }
    void Destroyed() override { Show({}); }

private:
    /// The game whose world is still on its way; else empty.
    static std::string Awaited();
    void Show(const std::string& gameId);

    App& _app;
    std::string _game;
    Ref<Element> _cover;
};

}
