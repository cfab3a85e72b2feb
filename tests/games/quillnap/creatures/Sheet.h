#pragma once

#include "games/quillnap/Stage.h"

#include "Seen.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiDocument.h"
#include "games/quillnap/art/EggArtKit.h"

namespace Zuvo::Games::Quillnap::Testing
{

/// Creatures in a meadow at noon, side by side in several poses, each with a line under it.
class Sheet : public Stage
{
protected:
    Sheet()
    {
        Environment::Ambient = AmbientSettings(Color::Hex(0x8A9884));
        AddSun(Euler(46, 28, 0), 0.72f).Shadows = LightShadows::Soft;
        Eye->Background = Color::Hex(0xBFD9D6);
        Eye->FieldOfView = 12;
        Eye->Far = 900;
        PaletteMesh ground(Kit);
        ground.Quad(Zero, {300, 0, 0}, {0, 0, 300}, 0x86A868);
        Kit.Spawn(World.Create("Meadow"), "Ground", Kit.MakeMesh(ground, "Ground"), Zero, NoRotation, One);
    }

    struct Cell
    {
        std::string Caption;
        std::function<void(Object& stand)> Fill;    ///< Puts a creature on its stand and poses it.
    };
    /// One picture for each, put together. `size`: how many metres fit across the shorter side of one.
    void Show(const std::vector<Cell>& cells, int columns, float size, const std::string& name, float turn = 150)
    {
        const int rows = (static_cast<int>(cells.size()) + columns - 1) / columns, width = 1600 / columns, height = 900 / rows;
        Picture sheet(width * columns, height * rows, Eye->Background);
        Screen::SetSize(width, height);
        Eye->FieldOfView = 24;
        const float distance = size * std::max(1.0f, static_cast<float>(height) / width) / 2 / std::tan(12 * DegToRad);
        const Vec3 middle(0, 0.33f * size, 0);
        LookFrom(middle + Euler(14, 0, 0) * Vec3(0, 0, -distance), middle);
        for (size_t i = 0; i < cells.size(); ++i)
        {
            Object& stand = World.Create("Stand");
            stand.SetRotation(Euler(0, turn, 0));
            Panel& panel = stand.Add<UiDocument>().Panel;
            panel.Settings.ReferenceSize = {width, height};
            Label& label = panel.Root().Add(std::make_shared<Label>(cells[i].Caption));
            label.Style().Position(Placement::Absolute).Left(0).Top(height - 32).Width(width);
            label.Style().TextAlign(TextAlign::Center).FontSize(17).TextColor(Color::Hex(0x1E2A1E));
            World.Frame(0);
            const Picture empty = GraphicsDevice::ReadScreen();
            cells[i].Fill(stand);
            World.Frame(1.0 / 60);
            const Picture cell = GraphicsDevice::ReadScreen();
            EXPECT_GT(Seen(cell, empty), 0.01) << name << ": " << cells[i].Caption;
            for (int y = 0; y < height; ++y)    // pictures begin at the bottom
                for (int x = 0; x < width; ++x)
                    sheet.At(static_cast<int>(i) % columns * width + x,
                             (rows - 1 - static_cast<int>(i) / columns) * height + y) = cell.At(x, y);
            stand.DestroyNow();
        }
        Keep(sheet, name);
    }

    EggArtKit Kit;
};

}
