#include <cstdlib>
#include <filesystem>

#include "engine/graphics/Stage.h"
#include "engine/world/Files.h"
#include "platform/avatar/AvatarAnimator.h"
#include "platform/avatar/AvatarFactory.h"

// Two sheets to look at: the whole wardrobe from both sides, and every movement in six steps. ZUVO_PICTURES names the folder
// they go to.
using namespace Zuvo;
using namespace Zuvo::Platform;

namespace
{

constexpr int TileWidth = 330, TileHeight = 300, Steps = 6;

class AvatarSheet : public Stage
{
protected:
    AvatarSheet()
    {
        Environment::Ambient = AmbientSettings({0.38f, 0.42f, 0.52f}, {0.28f, 0.27f, 0.31f}, {0.14f, 0.13f, 0.16f});
        Sun({1.0f, 0.95f, 0.88f}, 0.85f, {40, 150, 0});
        Sun({0.7f, 0.8f, 1.0f}, 0.28f, {20, -140, 0});
        Sun({0.9f, 0.86f, 1.0f}, 0.4f, {25, 10, 0});
        Show(UnitMesh::Plane(), Paint(Color::Hex(0x3C4560), Shader::Lit), Zero, Vec3(3));
        Eye.Background = Color::Hex(0x2A3148);
        LookFrom(6, TileWidth);
    }

    /// 2.7 metres of height fill the picture from any distance: room for a wizard's hat.
    void LookFrom(float metres, int width)
    {
        const Vec3 at{0, 1.17f, 0}, from{0, 1.17f + 0.1f * metres, metres};
        Eye.Target = MakeRenderTexture("Tile", width, TileHeight, 4);
        Eye.FieldOfView = 2 * std::atan(1.35f / metres) * RadToDeg;
        Eye.Owner().SetLocalPose(from, LookRotation(at - from));
        _empty = Look();
    }

    void Sun(const Color& tint, float intensity, const Vec3& turn)
    {
        Light& sun = Shine(LightKind::Directional, Zero, Euler(turn));
        sun.Tint = tint;
        sun.Intensity = intensity;
    }

    AvatarAnimator& Stand(const AvatarConfig& cfg, float x, float yaw, bool zombie = false)
    {
        Object& place = _world.Create("Place");
        place.SetLocalPose({x, 0, 0}, Euler(0, yaw, 0));
        AvatarRig& rig = AvatarFactory::Create(place, cfg, zombie);
        AvatarAnimator& animator = rig.Owner().Add<AvatarAnimator>();
        animator.Rig = rig;
        animator.SetEnabled(false);
        animator.Step(1.0f / 60);
        _figures.emplace_back(place);
        return animator;
    }

    void Clear()
    {
        for (const Ref<Object>& figure : _figures)
            figure->DestroyNow();
        _figures.clear();
    }

    /// The camera's picture as the next tile. Each of the figures must take up its part of it.
    void Add(Picture& sheet, int figures)
    {
        const Picture tile = Look();
        int covered = 0;
        for (size_t i = 0; i < tile.Pixels.size(); ++i)
            covered += !(tile.Pixels[i] == _empty.Pixels[i]);
        EXPECT_GT(covered, figures * 4500) << "tile " << _tiles;
        const int columns = sheet.Width / tile.Width, column = _tiles % columns, row = _tiles / columns;
        for (int y = 0; y < TileHeight; ++y)
            std::copy_n(&tile.At(0, y), tile.Width, &sheet.At(column * tile.Width, sheet.Height - (row + 1) * TileHeight + y));
        ++_tiles;
    }

    static void Save(const Picture& sheet, const char* name)
    {
        const char* folder = std::getenv("ZUVO_PICTURES");
        WriteFile(std::filesystem::path(folder ? folder : testing::TempDir()) / name, EncodePng(sheet));
    }

    std::vector<Ref<Object>> _figures;
    Picture _empty;
    int _tiles = 0;
};

}

TEST_F(AvatarSheet, Wardrobe)
{
    std::vector<AvatarConfig> looks;
    const auto each = [&](Logic::AvatarIds::List ids, const auto& wear)
    {
        for (const std::string_view id : ids)
        {
            AvatarConfig look;
            look.Accessory.reset();
            const int n = static_cast<int>(looks.size());
            look.Skin = n % Logic::AvatarIds::SkinTones;
            look.HairColor = n * 3 % Logic::AvatarIds::HairColors;
            look.TopColor = (n * 5 + 4) % Logic::AvatarIds::ClothColors;
            look.BottomColor = (n * 7 + 2) % Logic::AvatarIds::ClothColors;
            look.Eyes = AvatarCatalog::Eyes[n % 4];
            wear(look, std::string(id));
            looks.push_back(look);
        }
    };
    each(AvatarCatalog::Costume, [](AvatarConfig& look, const std::string& id) { look.Costume = id; });
    each(AvatarCatalog::Hair, [](AvatarConfig& look, const std::string& id) { look.Hair = id; });
    each(AvatarCatalog::Top, [](AvatarConfig& look, const std::string& id) { look.Top = id; });
    each(AvatarCatalog::Bottom, [](AvatarConfig& look, const std::string& id) { look.Bottom = id; });
    each(AvatarCatalog::Hat, [](AvatarConfig& look, const std::string& id) { look.Hat = id; });
    each(AvatarCatalog::Accessory, [](AvatarConfig& look, const std::string& id) { look.Accessory = id; });

    Picture sheet(8 * TileWidth, 6 * TileHeight);
    for (const AvatarConfig& look : looks)
    {
        Stand(look, 0.62f, 20);
        Stand(look, -0.62f, 200);
        Add(sheet, 2);
        Clear();
    }
    Save(sheet, "avatar-wardrobe.png");
}

TEST_F(AvatarSheet, Movement)
{
    /// What a figure does for two seconds, and in how many more the six steps follow each other.
    struct Movement
    {
        void (*Do)(AvatarAnimator&);
        float Seconds;
        void (*Then)(AvatarAnimator&) = nullptr;
        bool Zombie = false;
    };
    const Movement movements[] = {
        {[](AvatarAnimator&) {}, 3.3f},
        {[](AvatarAnimator& a) { a.Speed = 1.6f; }, 1.3f / 1.6f},
        {[](AvatarAnimator& a) { a.Speed = 5.4f; }, 2.05f / 5.4f},
        {[](AvatarAnimator& a) { a.Speed = 7.6f, a.Sprinting = true; }, 2.05f / 7.6f},
        {[](AvatarAnimator& a) { a.Speed = 3; }, 0.35f, [](AvatarAnimator& a) { a.Grounded = false, a.VerticalSpeed = 5; }},
        {[](AvatarAnimator& a) { a.Grounded = false, a.VerticalSpeed = -7; }, 0.6f},
        {[](AvatarAnimator& a) { a.Grounded = false, a.VerticalSpeed = -11.5f; }, 0.3f, [](AvatarAnimator& a) { a.Grounded = true; }},
        {[](AvatarAnimator&) {}, 0.42f, [](AvatarAnimator& a) { a.PlayStrike(); }},
        {[](AvatarAnimator& a) { a.Emote = Emote::Wave; }, 0.7f},
        {[](AvatarAnimator& a) { a.Emote = Emote::Dance; }, 1.8f},
        {[](AvatarAnimator& a) { a.Emote = Emote::Cheer; }, 0.52f},
        {[](AvatarAnimator&) {}, 0.4f, [](AvatarAnimator& a) { a.Sitting = true; }},
        {[](AvatarAnimator&) {}, 0.5f, [](AvatarAnimator& a) { a.Downed = true; }},
        {[](AvatarAnimator& a) { a.Speed = 1.2f; }, 1 / 1.2f, nullptr, true}};

    constexpr float Frame = 1.0f / 120;
    const char* costumes[] = {"", "lantern_keeper", "", "wizard", "", "", "knight", "", "", "chef", "", "", "chicken", ""};
    Picture sheet(2 * Steps * TileWidth * 2 / 3, 7 * TileHeight);
    LookFrom(18, Steps * TileWidth * 2 / 3);
    for (size_t i = 0; i < std::size(movements); ++i)
    {
        AvatarConfig look;
        look.Skin = static_cast<int>(i) % 6;
        look.TopColor = static_cast<int>(i) % 12;
        look.Accessory = i % 4 == 2 ? "lantern" : i % 4 == 0 ? "scarf" : "cape";
        look.Costume = costumes[i];
        for (int step = 0; step < Steps; ++step)
        {
            AvatarAnimator& figure = Stand(look, 1.76f * (2.5f - static_cast<float>(step)), -40, movements[i].Zombie);
            movements[i].Do(figure);
            for (int frame = 0; frame < 240; ++frame)
                figure.Step(Frame);
            if (movements[i].Then)
                movements[i].Then(figure);
            for (float t = 0; t < movements[i].Seconds * static_cast<float>(step) / Steps; t += Frame)
                figure.Step(Frame);
        }
        Add(sheet, Steps);
        Clear();
    }
    Save(sheet, "avatar-movement.png");
}
