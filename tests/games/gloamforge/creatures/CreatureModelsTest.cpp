#include "games/gloamforge/creatures/AnimalModels.h"
#include "games/gloamforge/creatures/CreatureModels.h"
#include "games/gloamforge/creatures/SilentHeadModel.h"
#include "games/gloamforge/creatures/skins/AnimalSkin.h"
#include "games/gloamforge/creatures/skins/CreatureSkin.h"
#include "games/gloamforge/creatures/Stand.h"

namespace Zuvo::Games::Gloamforge::Testing
{

using Logic::MobKind;

using CreatureModels::Shape;

class CreatureModelsTest : public Stand
{
};

/// One wrong number in a plan, and a creature hangs in the air or has lost a limb.
TEST_F(CreatureModelsTest, BodiesAreBuiltAsPlanned)
{
    struct Body
    {
        Shape Form;
        size_t Bones;
        int Boxes;
        float Height;
    };
    for (const auto& [shape, bones, boxes, height] : {Body{Shape::Hisser, 7, 39, 1.5625f}, {Shape::BoneArcher, 17, 61, 1.9f}, {Shape::Weaver, 19, 50, 0.85f},
                                                      {Shape::Watcher, 14, 26, 2.9f}, {Shape::NightFlyer, 7, 34, 0.36f}, {Shape::Bat, 3, 11, 0.0875f},
                                                      {Shape::Listener, 17, 58, 2.6f}, {Shape::Wailer, 23, 23, 3.4875f}, {Shape::FlameSpirit, 5, 21, 1.5f},
                                                      {Shape::BlackBone, 14, 45, 2.385f}, {Shape::Shell, 5, 10, 1.0f}})
    {
        const CreatureModels::Parts parts = CreatureModels::Build(World.Create("Place"), shape);
        SCOPED_TRACE(parts.Root->Name);
        EXPECT_EQ(parts.Bones.size(), bones);
        EXPECT_EQ(parts.Skin->Mesh->TriangleCount(), boxes * 12);
        EXPECT_NEAR(parts.Height, height, 1e-4f);
    }
    const auto pig = AnimalModels::Build(World.Create("Place"), MobKind::Pig), same = AnimalModels::Build(World.Create("Place"), MobKind::Zombie);
    EXPECT_EQ(pig.Skin->Mesh, same.Skin->Mesh);
    EXPECT_NEAR(pig.Height, 15.7f * 0.95f / 16, 1e-4f);
    EXPECT_NEAR(pig.HalfWidth, 5 * 0.95f / 16, 1e-4f);
    EXPECT_EQ(AnimalModels::Build(World.Create("Place"), MobKind::Chicken).Wings.size(), 2u);
}

/// All devices paint the same pixels.
TEST_F(CreatureModelsTest, SkinsArePaintedAsEver)
{
    struct Dot
    {
        int Tile;
        Int2 At;
        Color32 Tint;
    };
    const auto expect = [](const Picture& skin, const SkinGrid& grid, std::initializer_list<Dot> dots)
    {
        for (const auto& [tile, at, tint] : dots)
        {
            const Int2 pixel = grid.CornerOf(tile) + at;
            EXPECT_EQ(skin.At(pixel.x, pixel.y), tint) << "tile " << tile;
        }
    };
    expect(CreatureSkin::Pixels(), CreatureSkin::Grid,
           {{CreatureSkin::BoneDark, {0, 0}, {170, 162, 140}}, {CreatureSkin::BoneDark, {3, 7}, {161, 153, 132}}, {63, {8, 8}, {0, 0, 0, 0}}});
    expect(AnimalSkin::Pixels(), AnimalSkin::Grid,
           {{AnimalSkin::Fleece, {0, 0}, {219, 216, 208}},
            {AnimalSkin::PigSkin, {0, 0}, {235, 156, 151}},
            {AnimalSkin::Eye, {7, 3}, {240, 238, 232}}});
}

/// Everybody, large.
TEST_F(CreatureModelsTest, Sheet)
{
    ContactSheet sheet(6);
    int shown = 0;
    const auto show = [&](float height, const std::function<void(Object&)>& build)
    {
        Object& place = World.Create("Figure " + std::to_string(++shown));
        place.SetRotation(Euler(0, 208, 0));
        build(place);
        const float far = height * 2.9f;
        LookFrom({0, height * 0.5f + far * 0.22f, -far}, {0, height * 0.48f, 0});
        sheet.Add(Portray(place, 480));
        place.DestroyNow();
    };
    for (int shape = 0; shape <= static_cast<int>(Shape::Shell); ++shape)
        show(1, [&](Object& place)
        {
            const CreatureModels::Parts parts = CreatureModels::Build(place, static_cast<Shape>(shape));
            const Vec3 size = parts.Skin->Mesh->LocalBounds().Size();
            parts.Faint(White * 0.52f);
            place.SetLocalScale(Vec3(1.0f / std::max(size.y, 0.7f * std::max(size.x, size.z))));
        });
    for (const MobKind kind : {MobKind::Pig, MobKind::Cow, MobKind::Sheep, MobKind::Chicken, MobKind::EmberBoar})
        show(1, [&](Object& place)
        {
            const AnimalModels::Parts parts = AnimalModels::Build(place, kind);
            place.SetLocalScale(Vec3(0.8f / parts.Height));
        });
    show(SilentHeadModel::Height, [](Object& place) { SilentHeadModel::Build(place); });
    show(SilentHeadModel::ElderHeight, [](Object& place) { SilentHeadModel::BuildElder(place); });
    show(1, [](Object& place)
    {
        SilentHeadModel::Build(place);
        place.SetPosition({0, -3.3, 0});
    });
    Keep("everybody", sheet.Joined());
}

}
