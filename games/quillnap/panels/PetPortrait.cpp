#include "games/quillnap/panels/PetPortrait.h"

#include "engine/ui/VectorPainter.h"
#include "games/quillnap/art/EggArtKit.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

void Box(VectorPainter& painter, const Vec2& from, const Vec2& to, Color32 color)
{
    painter.FillColor = color.ToColor();
    painter.BeginPath();
    painter.MoveTo(from);
    painter.LineTo({to.x, from.y});
    painter.LineTo(to);
    painter.LineTo({from.x, to.y});
    painter.ClosePath();
    painter.Fill();
}

/// Pixel for pixel. Each run of one colour reaches half a pixel under the next ones, so no gaps shine through.
void PaintFace(VectorPainter& painter, int cell)
{
    constexpr int Side = Portraits::Side;
    static const Picture sheet = PetModels::PaintPortraits(Portraits::Columns, Portraits::Rows, Side);
    const int left = cell % Portraits::Columns * Side, top = (Portraits::Rows - cell / Portraits::Columns) * Side - 1;
    const Rect& area = painter.Content;
    const Vec2 pixel = area.Size() / static_cast<float>(Side);
    for (int y = 0; y < Side; ++y)
        for (int x = 0, end; x < Side; x = end)
        {
            const Color32 color = sheet.At(left + x, top - y);
            for (end = x + 1; end < Side && sheet.At(left + end, top - y) == color; ++end)
                ;
            const Vec2 to = area.Min() + Vec2(static_cast<float>(end) + 0.5f, static_cast<float>(y) + 1.5f) * pixel;
            Box(painter, area.Min() + Vec2(x, y) * pixel, glm::min(to, area.Max()), color);
        }
}

}

PetPortrait::PetPortrait(float side)
{
    SetPickable(false);
    Style().Width(side).Height(side).FlexShrink(0);
    SetDrawing([this](VectorPainter& painter)
    {
        if (_cell >= 0)
            PaintFace(painter, _cell);
    });
}

void PetPortrait::Show(int species)
{
    const int cell = SpeciesCatalog::At(species) ? species : Portraits::EggPortrait;
    if (std::exchange(_cell, cell) != cell)
        Repaint();
}

void PetPortrait::ShowEgg() { Show(SpeciesCatalog::None); }

}
