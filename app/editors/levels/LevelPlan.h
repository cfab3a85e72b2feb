#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "app/Names.h"
#include "engine/ui/ScrollView.h"
#include "games/parkour/logic/maps/UserMapEditor.h"

namespace Zuvo::Platform
{
class Loc;
}

namespace Zuvo::Shell
{

namespace Course = Games::Parkour::Logic;

/// A level that is being built, and what the player has in hand.
struct LevelDraft
{
    Course::UserMapEditor Editor;
    int Selected = -1;           ///< Place in the list of parts; −1 for none.
    std::string_view Tool;       ///< Kind of part that taps on the plan place; empty for none.
    bool Locked = false;         ///< Only to be looked at.

    /// None when nothing is selected.
    const Course::MapPart* Part() const
    {
        const auto& parts = Editor.Map().Parts;
        return Selected >= 0 && Selected < std::ssize(parts) ? &parts[Selected] : nullptr;
    }
};

/// The course from above: x to the right, z upwards. Parts are placed, chosen, dragged, and made larger at their corner.
class LevelPlan : public Tracked
{
public:
    /// `changed` is called when the map or the selection has changed; for a drag, when it ends.
    LevelPlan(const Loc& loc, LevelDraft& draft, std::function<void()> changed);

    const std::shared_ptr<ScrollView> Root;

    void DrawParts();
    /// −1 or 1. What is in the middle stays there.
    void Zoom(int step);
    /// The start in sight, low in the picture.
    void ScrollToStart();

private:
    // Canvas pixels and metres
    float Scale() const;
    float PxX(float x) const;
    float PxY(float z) const;
    Vec2 ToMap(const Vec2& canvas) const;
    Vec2 OnCanvas(const UiEvent& event) const;
    Vec2 ViewSize() const { return Root->ContentRect().Size(); }

    void BuildCanvas();
    std::shared_ptr<Element> PartView(int index, const Course::MapPart& part) const;
    std::string LabelOf(int index, const Course::MapPart& part) const;
    /// A box of the plan by its corner of least x and most z, in metres.
    void Place(Element& element, float left, float top, float w, float d) const;
    void PlacePart(Element& element, const Course::MapPart& part) const;

    /// −1 for open ground.
    int HitTest(const Vec2& at) const;
    void OnDown(UiEvent& event);
    void OnMove(UiEvent& event);
    void OnUp(UiEvent& event);
    void OnClick(UiEvent& event);
    void BeginDrag(UiEvent& event, bool resize, const Vec2& grab);
    void EndDrag();
    void Resize(const Vec2& to);

    const Loc& _loc;
    LevelDraft& _draft;
    const std::function<void()> _changed;

    int _zoom = 3;
    Ref<Element> _canvas, _parts;
    std::map<int, Ref<Element>> _views;    ///< By place in the list.

    int _pointer = -1;                     ///< Drags.
    Vec2 _downAt{0.0f};                    ///< On the canvas.
    Vec2 _grab{0.0f};                      ///< In metres: from the part to the finger, or the corner that stays while the part grows.
    bool _resizing = false;
    bool _recorded = false;                ///< The drag is more than a tap, and can be undone.
};

/// At most two decimals, in the language's digits.
std::string FormatNumber(const Loc& loc, float value);

}
