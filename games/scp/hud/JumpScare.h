#pragma once

#include "games/scp/hud/ScpMoment.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Scp
{

/// The face of whoever got the player, over everything for a moment. Children play: it frightens by coming suddenly, not by what it
/// shows, and for those who want less flashing it fades in softly and stands still.
class JumpScare
{
public:
    struct Fright
    {
        float Seconds;
        bool HasOwnSound;    ///< Else the common "Boo!"
    };
    static constexpr Fright Taken{1.9f, true}, Dissolved{1.9f, false}, Startled{0.55f, false}, Spooked{0.9f, true};

    JumpScare(const Platform::App& app, Element& layer) : _app(app), _layer(layer) {}
    ~JumpScare() { Remove(); }

    void Show(AnomalyKind kind, const Fright& fright);
    bool IsShown() const { return _until > 0; }
    /// Each frame.
    void Update();

    /// The face of that kind, or the statue's.
    static void Draw(Element& on, AnomalyKind kind);

private:
    void Build(AnomalyKind kind);
    void Remove();

    const Platform::App& _app;
    Element& _layer;
    std::shared_ptr<Element> _veil;
    Ref<Element> _face;
    AnomalyKind _kind = AnomalyKind::None;
    double _since = 0, _until = 0;    ///< Real time.
};

}
