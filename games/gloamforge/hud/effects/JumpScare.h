#pragma once

#include "platform/ui/Ui.h"

namespace Zuvo::Games::Gloamforge
{

/// The Silent One's face over everything, for a moment: it has got the player.
class JumpScare
{
public:
    static constexpr float Seconds = 1.9f;

    explicit JumpScare(Element& layer) : _layer(layer) {}
    ~JumpScare() { Remove(); }

    void Show(double now);
    /// Each frame.
    void Update(double now);
    void Remove();

private:
    void Build();

    Element& _layer;
    std::shared_ptr<Element> _veil;
    Ref<Element> _face;
    double _since = 0.0;
};

}
