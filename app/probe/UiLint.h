#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/Names.h"
#include "app/probe/UiItems.h"

namespace Zuvo::Platform
{
class TouchControls;
class UiRoot;
}

namespace Zuvo::Shell
{

/// Looks at an interface like a careful player with a phone: is anything covered, cut off, too small for a finger or for the eyes?
/// During play it also wants the middle of the view free and the HUD column in its place.
class UiLint
{
public:
    static constexpr float MinTouchMm = 5.0f;
    static constexpr float MinTextSp = 10.0f;     ///< Pixels at 160 dots an inch.
    static constexpr size_t MaxProblems = 150;

    struct Problem
    {
        std::string_view Rule;
        UiItem Where;
        std::string Detail;
    };

    /// `items` as `UiItems::Walk` finds them. With a dialog open only that counts.
    UiLint(UiRoot& ui, const std::vector<UiItem>& items, bool inPlay);

    std::vector<Problem> Problems;

    /// No dialog lies over the game.
    static bool IsOpenView(const UiRoot& ui);
    /// What games must not write into: the middle of the view.
    static Rect KeepClear(const Vec2& panel);

private:
    void Add(std::string_view rule, const UiItem& where, std::string detail);

    // Every screen
    void CheckControl(const UiItem& item);
    void CheckText(const UiItem& item);
    void CheckOverlaps(const std::vector<const UiItem*>& items);

    // During play
    void CheckMiddle(const std::vector<UiItem>& items);
    bool MayBeInView(const Element& element) const;
    void CheckColumn();
    void CheckColumnEnd(const std::vector<Element*>& boxes);
    void CheckColumnNeighbours(const std::vector<Element*>& boxes);
    void CheckColumnOnTouch(const TouchControls& touch, const std::vector<Element*>& boxes);

    UiRoot& _ui;
    Panel& _panel;
    const float _pixels;         ///< In a panel unit.
    const float _millimetres;
};

}
