/*
 * Renders sheets of pets as grids of named cells and expects a pet to be visible in each cell. A
 * test gathers species and mutations and hands them to Show, which spawns a mesh and a name per
 * cell, shoots the picture and compares each cell with the background colour. World, interface and
 * picture positions all come from the same cell size and a picture of 1600 by 900, so they must
 * change together. The portraits go another way: painted pixels are only enlarged and saved.
 */
#include "games/quillnap/Stage.h"

#include "engine/ui/Label.h"
#include "engine/ui/UiDocument.h"
#include "games/quillnap/art/EggArtKit.h"

// All pets to look at, with their names. ZUVO_PICTURES names the folder that the sheets go to.
namespace Zuvo::Games::Quillnap::Testing
{

namespace
{

struct Shown
{
    const Species* Kind;
    Logic::Mutation Mutation = Logic::Mutation::None;
};

class PetSheets : public Stage
{
protected:
    PetSheets()
    {
        Environment::Ambient = AmbientSettings(Color::Hex(0x8A9884));
        AddSun(Euler(42, 25, 0), 0.95f);
        Eye->Background = Color::Hex(0x6F9A78);
        Eye->FieldOfView = 12;
        Eye->Far = 400;
    }

    void Show(const std::vector<Shown>& pets, int columns, const std::string& name)
    {
        const int rows = (static_cast<int>(pets.size()) + columns - 1) / columns;
        // A cell is one world unit, and height is the number of units from the picture's bottom to
        // its top. 24 pets in 6 columns make 4 rows, more than 6 * 9 / 16 = 3.375, so a cell gets
        // 900 / 4 = 225 pixels. With 17 columns and up to 9 rows the width decides: 9.56 units, 94
        // pixels.
        const float height = std::max<float>(rows, columns * 9.0f / 16), pixels = 900 / height;
        Object& sheet = World.Create("Sheet");
        UiDocument& names = sheet.Add<UiDocument>();
        for (size_t i = 0; i < pets.size(); ++i)
        {
            const Vec3 place(i % columns - (columns - 1) * 0.5f, (rows - 1) * 0.5f - i / columns, 0);
            Place(sheet, pets[i], place);
            const std::string_view mutation = Mutations::En(pets[i].Mutation);
            Label& label = names.Panel.Root().Add(
                std::make_shared<Label>(std::string(pets[i].Kind->En) + (mutation.empty() ? "" : ", ") + std::string(mutation)));
            // The interface counts y downwards and the world upwards, hence the minus. The name
            // starts 0.34 cells under the middle.
            label.Style().Position(Placement::Absolute).Left(800 + (place.x - 0.5f) * pixels).Top(450 - (place.y - 0.34f) * pixels).Width(pixels);
            label.Style().TextAlign(TextAlign::Center).FontSize(std::clamp(pixels / 13, 8.0f, 17.0f)).TextColor(Color::Hex(0xFFFFFF));
        }
        // Half of the 12 degrees of FieldOfView is 6, so at this distance the picture shows
        // exactly height units.
        LookFrom({0, 0, -height / 2 / std::tan(6 * DegToRad)}, Zero);
        const Picture picture = Shoot(name);
        for (size_t i = 0; i < pets.size(); ++i)
        {
            const Vec2 middle = Vec2(800, 450) + pixels * Vec2(i % columns - (columns - 1) * 0.5f, (rows - 1) * 0.5f - i / columns);
            EXPECT_GT(Seen(picture, middle, pixels), 0.04f) << pets[i].Kind->Id;
        }
        // Families shows several sheets in one world, so these pets must go before the next ones
        // come.
        sheet.DestroyNow();
    }

    EggArtKit Kit;

private:
    void Place(Object& sheet, const Shown& pet, const Vec3& place)
    {
        const MeshPtr& mesh = Kit.PetMesh(pet.Kind->Index, pet.Mutation);
        const Bounds& bounds = mesh->LocalBounds();
        const float scale = 0.78f / std::max({bounds.Size().x, bounds.Size().y, 0.8f * bounds.Size().z});
        const Quat turn = Euler(-16, 0, 0) * Euler(0, 208, 0);
        // Subtracting the turned and scaled centre puts the middle of the bounds, not the mesh's
        // origin, 0.08 above the cell's middle, which leaves room for the name.
        Kit.Spawn(sheet, std::string(pet.Kind->Id), mesh, place + Vec3(0, 0.08f, 0) - turn * bounds.Center() * scale, turn, Vec3(scale));
    }

    /// How much of a cell's upper part isn't background.
    float Seen(const Picture& picture, const Vec2& middle, float pixels)
    {
        int seen = 0;
        const int half = static_cast<int>(pixels * 0.4f), x = static_cast<int>(middle.x), y = static_cast<int>(middle.y);
        // Picture rows count from the bottom. With 225 pixels a cell, this covers 45 below the
        // middle to 90 above it, so the name, 76 below, doesn't count as pet.
        for (int j = std::max(0, y - half / 2); j < std::min(picture.Height, y + half); ++j)
            for (int i = std::max(0, x - half); i < std::min(picture.Width, x + half); ++i)
                seen += picture.At(i, j) != Color32(Eye->Background);
        return seen / (pixels * pixels);
    }
};

}

TEST_F(PetSheets, Families)
{
    const std::pair<Family, const char*> families[] = {
        {Family::Bird, "birds"},       {Family::Small, "small"}, {Family::Hoofed, "hoofed"},   {Family::Big, "big"},
        {Family::Reptile, "reptiles"}, {Family::Bug, "bugs"},    {Family::Spirit, "spirits"}, {Family::Fish, "sea"},
    };
    constexpr size_t PerSheet = 24;
    for (const auto& [family, name] : families)
    {
        std::vector<Shown> pets;
        int sheets = 0;
        const auto show = [&]
        {
            if (!pets.empty())
                Show(pets, pets.size() > 12 ? 6 : 5, std::string("pets-") + name + std::to_string(++sheets));
            pets.clear();
        };
        for (const Species& species : SpeciesCatalog::All)
            if (species.Family == family)
            {
                pets.push_back({&species});
                if (pets.size() == PerSheet)
                    show();
            }
        // Shows what is left after the last full sheet. If nothing is left, the empty list is
        // skipped.
        show();
    }
}

TEST_F(PetSheets, Everybody)
{
    std::vector<Shown> pets;
    for (const Species& species : SpeciesCatalog::All)
        pets.push_back({&species});
    Show(pets, 17, "pets");
}

TEST_F(PetSheets, Mutations)
{
    std::vector<Shown> pets;
    // As many columns as mutations gives each species a row of its own.
    for (const char* id : {"meadow.bunny", "meadow.chick", "blossom.deer", "lake.frog", "crater.lavacrab", "woods.barkbear"})
        for (int i = 0; i < Mutations::Count; ++i)
            pets.push_back({SpeciesCatalog::ById(id), static_cast<Mutation>(i)});
    Show(pets, Mutations::Count, "pets-mutations");
}

TEST_F(PetSheets, Portraits)
{
    const Picture sheet = PetModels::PaintPortraits(16, 16, 16);
    constexpr int Zoom = 5;
    Picture large(sheet.Width * Zoom, sheet.Height * Zoom);
    for (int y = 0; y < large.Height; ++y)
        for (int x = 0; x < large.Width; ++x)
            large.At(x, y) = sheet.At(x / Zoom, y / Zoom);
    if (const char* folder = std::getenv("ZUVO_PICTURES"))
        WriteFile(std::filesystem::path(folder) / "pets-portraits.png", EncodePng(large));
}

}
