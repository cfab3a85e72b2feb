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

/// The game's picture and name, over every game until the player stands in its world. What the HUD column says about loading stays in sight.
/// On the way out it has no words and no button: it only hides the world while that is taken down.
class LoadingCover final : public Component
{
public:
    explicit LoadingCover(App& app) : _app(app) {}

    void LateUpdate() override;
    /// Behind all that makes HUDs: the world may be built in the very next frame, which takes seconds.
    int LateOrder() const override { return 200; }
    void Destroyed() override { Show({}); }

private:
    /// The game whose world or player is still on the way; else empty.
    std::string Awaited() const;
    void Show(const std::string& gameId);

    App& _app;
    std::string _game;
    Ref<Element> _cover;    ///< Its picture.
    Ref<Element> _front;    ///< Words and button.
};

}
