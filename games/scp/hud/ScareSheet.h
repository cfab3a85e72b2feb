#pragma once

#include "platform/ui/Ui.h"

namespace Zuvo::Games::Scp
{

/// What the face of an anomaly is drawn on: a few rounded strokes, as somebody who got away would draw it.
class ScareSheet
{
public:
    static constexpr Vec2 Size{600, 600};
    static constexpr Color Pitch{0.02f, 0.02f, 0.025f};

    /// Smaller sheets than the whole face lie in its middle.
    ScareSheet(Element& face, const Color& ground, float width = Size.x) : _on(face.Add(Platform::Ui::Column()))
    {
        _on->SetPickable(false);
        _on->Style().Position(Placement::Absolute).Left((Size.x - width) / 2).Top(0).Width(width).Height(Size.y)
            .Overflow(Overflow::Hidden).Radius(48).Background(ground);
    }

    /// From the upper left; turned clockwise about its middle.
    void Stroke(float left, float top, float width, float height, float angle, const Color& color) const
    {
        Element& stroke = _on->Add(Platform::Ui::Column());
        stroke.SetPickable(false);
        stroke.Style().Position(Placement::Absolute).Left(left).Top(top).Width(width).Height(height).Rotate(angle).Background(color)
            .Radius(std::min(width, height) * Rounding);
    }
    void Dot(float left, float top, float size, const Color& color) const
    {
        Element& dot = _on->Add(Platform::Ui::Column());
        dot.SetPickable(false);
        dot.Style().Position(Placement::Absolute).Left(left).Top(top).Width(size).Height(size).Radius(size / 2).Background(color);
    }
    /// Two that differ only in where they begin.
    void Pair(float left, float right, float top, float width, float height, const Color& color) const
    {
        Stroke(left, top, width, height, 0, color);
        Stroke(right, top, width, height, 0, color);
    }
    void Row(int count, float left, float step, float top, float width, float height, const Color& color, float angle = 0) const
    {
        for (int i = 0; i < count; ++i)
            Stroke(left + step * static_cast<float>(i), top, width, height, angle, color);
    }

private:
    static constexpr float Rounding = 0.22f;    ///< Of a stroke's thinner side.

    Ref<Element> _on;
};

}
