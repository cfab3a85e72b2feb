#pragma once

#include <vector>

#include "base/Event.h"
#include "engine/ui/Label.h"
#include "engine/world/Component.h"

namespace Zuvo
{
class Camera;
}

namespace Zuvo::Platform
{

class App;
class NetPlayer;

/// The names over the other players' heads, in every game, and over places that one can go to. They fade with the distance and
/// never cover the HUD or a nearer name.
class NameTags final : public Component
{
public:
    static constexpr float HeadHeight = 2.2f;    ///< Metres above the feet.
    static constexpr float FadeFrom = 16.0f;     ///< Metres from the camera.
    static constexpr float FadeTo = 26.0f;
    static constexpr float PlaceFadeFrom = 45.0f;    ///< A place is looked for from afar.
    static constexpr float PlaceFadeTo = 60.0f;

    explicit NameTags(App& app) : _app(app) {}
    /// Adds the names to the object, unless it has them already.
    static void Ensure(Object& host, App& app);

    /// For games in the dark: no names at all. Off again at home.
    inline static bool Hidden = false;
    /// For games in which everybody must be told apart: test bots get names too. Off again at home.
    inline static bool NamesBots = false;

    /// For games in which one hides: no names through walls. Off again at home.
    inline static bool StopAtWalls = false;

    struct NamedPlace
    {
        Vec3 Position;    ///< Where the name ends.
        std::string Name;
        bool operator==(const NamedPlace&) const = default;
    };
    /// Set by the HUD of a scene that has some, and emptied when it goes.
    inline static std::vector<NamedPlace> Places;

    void Created() override;
    void LateUpdate() override;
    /// After all movement of the frame: the figures stand where they are drawn.
    int LateOrder() const override { return 100; }
    void Destroyed() override { Clear(); }

private:
    struct Tag
    {
        Ref<NetPlayer> Player;            ///< None for a place.
        NamedPlace Place;
        Ref<Label> Text;
        float Distance = 0.0f;
        float Alpha = 0.0f;               ///< 0 while it isn't shown.
        Vec2 At{0.0f};                    ///< On the panel.
        float Lowest = 0.0f;              ///< As far down as a place's name may go.
    };

    void Clear();
    /// Finds out who came and went, and what must stay free. Twice a second.
    void Scan(Element& layer);
    /// Both are false for a name that can't be seen.
    bool ShowPlayer(Tag& tag, const Camera& camera, const Vec2& panel) const;
    static bool ShowAt(Tag& tag, const Vec3& anchor, float fadeFrom, float fadeTo, const Camera& camera, const Vec2& panel);
    void HideCovered();

    App& _app;
    std::vector<Tag> _tags;
    std::vector<Tag*> _shown;             ///< In this frame.
    std::vector<Ref<Element>> _blockers;
    std::vector<Rect> _taken;
    double _nextScan = 0.0;
    Subscription _home;
};

}
