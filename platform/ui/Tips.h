#pragma once

#include "engine/ui/Element.h"

namespace Zuvo::Platform
{

/// Tells an icon's word, its `Tooltip`: beside a mouse that rests on it, and to a finger that stays on it. Such a finger doesn't
/// press the button.
class Tips
{
public:
    /// What fingers hold for another reason carries this class: they get no tip there.
    static constexpr std::string_view HeldClass = "held";
    static constexpr std::chrono::milliseconds After{500};

    /// Listens to the whole panel and shows its tips in the layer.
    Tips(Element& root, Element& layer);

private:
    void OnMove(const UiEvent& event);
    void OnDown(const UiEvent& event);
    void OnUp(const UiEvent& event);
    void Await(Element* owner);
    void Show();
    void Hide();
    void Place() const;

    Element& _layer;
    Ref<Element> _owner;    ///< Under the mouse or the finger.
    Ref<Element> _tip;
    std::shared_ptr<ScheduledCall> _wait;
    int _finger = -1;       ///< On the owner.
    Vec2 _downAt{0.0f};
    bool _answered = false;    ///< This touch has shown a tip: it isn't a click.
};

}
