#include "platform/avatar/AvatarFactory.h"

#include <array>
#include <unordered_map>

#include "base/Random.h"
#include "engine/world/Object.h"
#include "platform/avatar/AvatarKit.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Platform
{

namespace
{

/// Where a figure can be seen in any pose, with cape and emotes, around its hips.
const Bounds CullBounds = Bounds::FromCenter({0.0f, 0.25f, 0.0f}, {2.4f, 2.8f, 2.4f});

struct BoneRow
{
    const char* Name;
    int Parent;    ///< −1 is the figure itself.
    Vec3 At;       ///< Units from the parent.
    Ref<Object> AvatarRig::*Field;
};

/// Parents before their children, in the order of `AvatarBone`. The hand slot comes after those that shapes can hang on.
constexpr BoneRow Bones[] = {
    {"Hips", -1, {0, 12, 0}, &AvatarRig::Hips},
    {"Spine", BHips, {0, 0, 0}, &AvatarRig::Spine},
    {"Chest", BSpine, {0, 0, 0}, &AvatarRig::Chest},
    {"Neck", BChest, {0, 12, 0}, &AvatarRig::Neck},
    {"Head", BNeck, {0, 0, 0}, &AvatarRig::Head},
    {"ArmL", BChest, {-6, 10, 0}, &AvatarRig::ArmL},
    {"ForearmL", BArmL, {0, -5, 0}, &AvatarRig::ForearmL},
    {"HandL", BForearmL, {0, -5, 0}, &AvatarRig::HandL},
    {"ArmR", BChest, {6, 10, 0}, &AvatarRig::ArmR},
    {"ForearmR", BArmR, {0, -5, 0}, &AvatarRig::ForearmR},
    {"HandR", BForearmR, {0, -5, 0}, &AvatarRig::HandR},
    {"LegL", BHips, {-2, 0, 0}, &AvatarRig::LegL},
    {"ShinL", BLegL, {0, -6, 0}, &AvatarRig::ShinL},
    {"FootL", BShinL, {0, -6, 0}, &AvatarRig::FootL},
    {"LegR", BHips, {2, 0, 0}, &AvatarRig::LegR},
    {"ShinR", BLegR, {0, -6, 0}, &AvatarRig::ShinR},
    {"FootR", BShinR, {0, -6, 0}, &AvatarRig::FootR},
    {"EyeL", BHead, {-1.5f, 4, 4}, &AvatarRig::EyeL},
    {"EyeR", BHead, {1.5f, 4, 4}, &AvatarRig::EyeR},
    {"Cape", BChest, {0, 11.5f, -2.2f}, &AvatarRig::Cape},
    {"Buddy", -1, {9, 27, -2}, &AvatarRig::Buddy},
    {"HandSlot", BHandR, {0, -1, 1.5f}, &AvatarRig::HandSlot}};
static_assert(std::size(Bones) == BoneCount + 1);

std::vector<Ref<Object>> Skeleton(Object& root, AvatarRig& rig)
{
    std::vector<Ref<Object>> bones;
    bones.reserve(std::size(Bones));
    for (const BoneRow& row : Bones)
    {
        Object& bone = (row.Parent < 0 ? root : *bones[static_cast<size_t>(row.Parent)]).AddChild(row.Name);
        bone.SetLocalPosition(row.At * Unit);
        rig.*row.Field = bone;
        bones.emplace_back(bone);
    }
    bones.pop_back();
    rig.HipsHeight = Bones[BHips].At.y * Unit;
    return bones;
}

/// Where each bone stands in a figure at rest.
const std::array<Vec3, BoneCount>& RestPlaces()
{
    static const auto places = []
    {
        std::array<Vec3, BoneCount> rest;
        for (size_t i = 0; i < BoneCount; ++i)
            rest[i] = Bones[i].At * Unit + (Bones[i].Parent < 0 ? Zero : rest[static_cast<size_t>(Bones[i].Parent)]);
        return rest;
    }();
    return places;
}

/// The description as it is worn, without the ids that nobody knows.
AvatarConfig Known(AvatarConfig cfg)
{
    const auto keep = [](std::string& id, Logic::AvatarIds::List items)
    {
        if (AvatarConfig::Index(items, id) < 0)
            id.clear();
    };
    keep(cfg.Hair, AvatarCatalog::Hair);
    keep(cfg.Top, AvatarCatalog::Top);
    keep(cfg.Bottom, AvatarCatalog::Bottom);
    keep(cfg.Eyes, AvatarCatalog::Eyes);
    return cfg;
}

/// Zombies have lost whatever they wore.
AvatarConfig ZombieConfig()
{
    AvatarConfig cfg;
    cfg.Hair = Random::Shared().NextFloat() < 0.5f ? "messy" : "none";
    cfg.Top = cfg.Bottom = cfg.Eyes = "zombie";
    cfg.Accessory.reset();
    return cfg;
}

AvatarMeshBuilder Compose(const AvatarConfig& cfg, bool zombie, PixelSkin& skin)
{
    AvatarMeshBuilder builder(RestPlaces());
    const Look look(cfg, zombie);
    Kit kit(builder, skin, look, cfg.Eyes);
    if (const Dresser dress = FindDresser(cfg.Costume.value_or("")))
    {
        dress(kit);
        kit.ShadeFigure();
        kit.LiftEyes();
        return builder;
    }
    PaintHead(kit, cfg.Hair);
    PaintBody(kit, cfg.Top, cfg.Accessory == "backpack");
    PaintArm(kit.ArmL, look, cfg.Top, true);
    PaintArm(kit.ArmR, look, cfg.Top, false);
    PaintLeg(kit.LegL, look, cfg.Bottom, true);
    PaintLeg(kit.LegR, look, cfg.Bottom, false);
    kit.ShadeFigure();
    HairBoxes(kit, cfg.Hair);
    TopBoxes(kit, cfg.Top);
    BottomBoxes(kit, cfg.Bottom);
    if (zombie)
        ZombieEyes(kit);
    HatBoxes(kit, cfg.Hat.value_or(""));
    AccessoryBoxes(kit, cfg.Accessory.value_or(""));
    kit.LiftEyes();
    return builder;
}

/// One figure for all who look the same, for as long as any of them is there: bots and zombies come in crowds.
std::shared_ptr<const AvatarFigure> FigureFor(const AvatarConfig& cfg, bool zombie)
{
    static std::unordered_map<std::string, std::weak_ptr<const AvatarFigure>> figures;
    const std::string key = zombie ? "zombie " + cfg.Hair : cfg.Pack();
    if (const auto found = figures.find(key); found != figures.end())
        if (auto figure = found->second.lock())
            return figure;

    PixelSkin skin;
    AvatarMeshBuilder builder = Compose(cfg, zombie, skin);
    const std::shared_ptr<Texture> texture = skin.ToTexture();
    const auto lit = ZuvoMaterials::NewLitTextured(texture, 0.12f);
    const auto figure = std::make_shared<const AvatarFigure>(builder.Finish(lit, lit, ZuvoMaterials::NewUnlitTextured(texture)));
    figure->Mesh->Release();
    std::erase_if(figures, [](const auto& entry) { return entry.second.expired(); });
    figures[key] = figure;
    return figure;
}

}

AvatarRig& AvatarFactory::Create(Object& parent, const AvatarConfig& cfg, bool zombie)
{
    Object& root = parent.AddChild(zombie ? "ZombieModel" : "AvatarModel");
    AvatarRig& rig = root.Add<AvatarRig>();
    rig.Zombie = zombie;
    if (Build::Headless())
        return rig;

    auto bones = Skeleton(root, rig);
    const auto figure = FigureFor(zombie ? ZombieConfig() : Known(cfg), zombie);
    SkinnedRenderer& skin = root.AddChild("Skin").Add<SkinnedRenderer>();
    skin.Mesh = figure->Mesh;
    skin.Materials = figure->Materials;
    skin.Bones = std::move(bones);
    skin.Root = rig.Hips;
    skin.Reach = CullBounds;
    rig.Skin = skin;
    rig.Own(figure);
    return rig;
}

bool AvatarFactory::Dresses(std::string_view costume)
{
    return FindDresser(costume) != nullptr;
}

AvatarMeshStats AvatarFactory::Measure(const AvatarConfig& cfg, bool zombie)
{
    PixelSkin skin;
    const AvatarConfig worn = zombie ? ZombieConfig() : Known(cfg);
    const AvatarMeshBuilder builder = Compose(worn, zombie, skin);
    return {builder.VertexCount(), builder.TriangleCount(), builder.MaterialCount(), builder.Extent(),
            Dresses(worn.Costume.value_or("")) ? worn.Costume : std::nullopt};
}

}
