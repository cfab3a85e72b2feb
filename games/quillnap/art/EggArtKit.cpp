/*
 * Makes meshes for species, mutations, colours and looks, and records what their sub-meshes are
 * made of. MakeMesh turns a palette model into a mesh and notes its slots; SlotsOf reads that
 * record back, and Spawn uses it to give the renderer one material per sub-mesh. The getters here
 * mostly choose a name, a number and a builder's arguments, and leave it to the cache whether
 * anything has to be built.
 */
#include "games/quillnap/art/EggArtKit.h"

#include "engine/graphics/Renderer.h"

namespace Zuvo::Games::Quillnap
{

// Cells count from the top but v counts from the bottom, so the row is turned over: cell 17 is
// column 1, row 1, and gives u 1/16 and v 14/16. A cell past 255 would land below the picture.
UvRect Portraits::PortraitRect(int cell)
{
    return {static_cast<float>(cell % Columns) / Columns, static_cast<float>(Rows - 1 - cell / Columns) / Rows, 1.0f / Columns, 1.0f / Rows};
}

EggArtKit::EggArtKit()
    : KitMaterials(Atlas(), MakeTexture("PetPortraits", PetModels::PaintPortraits(Columns, Rows, Side),
                                        {.Filter = TextureFilter::Point, .Wrap = TextureWrap::Clamp}))
{
}

const std::vector<int>& EggArtKit::SlotsOf(const Mesh* mesh) const
{
    static const std::vector<int> LitOnly{PaletteMesh::Lit};
    const auto known = _slotsOf.find(mesh);
    // Both arms are lasting objects, so the reference does not dangle. A null mesh finds no entry
    // and counts as lit.
    return known != _slotsOf.end() ? known->second : LitOnly;
}

MeshPtr EggArtKit::MakeMesh(const PaletteMesh& model, std::string name)
{
    std::vector<int> slots;
    MeshPtr mesh = model.ToMesh(std::move(name), &slots);
    if (mesh)
    {
        _slotsOf[mesh.get()] = std::move(slots);
        _made.push_back(mesh);
    }
    return mesh;
}

Object& EggArtKit::Spawn(Object& parent, std::string name, const MeshPtr& mesh, const Vec3& position, const Quat& rotation,
                         const Vec3& scale, const MaterialPtr& material)
{
    Object& object = parent.AddChild(std::move(name));
    object.SetLocalPose(position, rotation);
    object.SetLocalScale(scale);
    MeshRenderer& renderer = object.Add<MeshRenderer>(mesh, material);
    const std::vector<int>& slots = SlotsOf(mesh.get());
    // One entry per slot even with a single material, or sub-meshes after the first would have
    // none. This replaces what Add was given, which may be null.
    renderer.Materials = material ? std::vector<MaterialPtr>(slots.size(), material) : PaletteMesh::MaterialsOf(*this, slots);
    return object;
}

const MeshPtr& EggArtKit::EggMesh(int species)
{
    return Cached("Egg", species, [&] { return EggModels::BuildEgg(species, 1.0f, true); });
}

const MeshPtr& EggArtKit::PetMesh(int species, Mutation mutation)
{
    return PetMesh("Pet", species, mutation, 0);
}

const MeshPtr& EggArtKit::FarPetMesh(int species, Mutation mutation)
{
    return PetMesh("FarPet", species, mutation, 0.15f);
}

const MeshPtr& EggArtKit::PetMesh(const char* kind, int index, Mutation mutation, float melt)
{
    // Sixteen numbers for each species: species 3 with mutation 2 is 50. A mutation of 16 or more
    // would share a number with a lower one. `kind` keeps near and far pets apart.
    return Cached(kind, index * 16 + (static_cast<int>(mutation) & 15), [&]
    {
        PaletteMesh model(*this);
        const Species* species = SpeciesCatalog::At(index);
        // An index that the catalog does not know still gives a model, a grey box.
        if (species)
            PetModels::Build(model, *species, mutation);
        else
            model.Box({0, 0.2f, 0}, Vec3(0.4f), 0xCCCCCC);
        if (melt > 0)
            model.Melt(melt);
        return MakeMesh(model, std::string(kind) + " " + std::string(species ? species->Id : "?"));
    });
}

const MeshPtr& EggArtKit::GemMesh(Paint colour)
{
    const Color32 texel = colour;
    // The colour is the number: 255, 211, 107 packs to 0xFFD36B. Alpha is left out, so paints that
    // differ in it alone share a mesh.
    return Cached("Gem", texel.R << 16 | texel.G << 8 | texel.B, [&]
    {
        PaletteMesh model(*this);
        EggModels::Gem(model, Zero, 1.0f, colour, PaletteMesh::Glow);
        return MakeMesh(model, "Gem");
    });
}

const MeshPtr& EggArtKit::RingLit()
{
    return Model("RingLit", [](EggArtKit& kit) { return EggModels::BuildRingStep(kit, 0xFFD36B, PaletteMesh::Glow); });
}
const MeshPtr& EggArtKit::RingDim()
{
    return Model("RingDim", [](EggArtKit& kit) { return EggModels::BuildRingStep(kit, 0x3A3F4A, PaletteMesh::Lit); });
}
const MeshPtr& EggArtKit::DroneEyeMesh()
{
    return Model("DroneEye", [](EggArtKit& kit) { return WhiskModels::BuildDroneEye(kit, false); });
}
const MeshPtr& EggArtKit::DroneEyeHotMesh()
{
    return Model("DroneEyeHot", [](EggArtKit& kit) { return WhiskModels::BuildDroneEye(kit, true); });
}
const MeshPtr& EggArtKit::BarBackMesh()
{
    return Model("BarBack", [](EggArtKit& kit) { return WhiskModels::BuildBar(kit, false); });
}
const MeshPtr& EggArtKit::BarFillMesh()
{
    return Model("BarFill", [](EggArtKit& kit) { return WhiskModels::BuildBar(kit, true); });
}
const MeshPtr& EggArtKit::SocketLitMesh()
{
    return Model("VaultSocketLit", [](EggArtKit& kit) { return WhiskModels::BuildSocket(kit, true); });
}
const MeshPtr& EggArtKit::SocketDimMesh()
{
    return Model("VaultSocketDim", [](EggArtKit& kit) { return WhiskModels::BuildSocket(kit, false); });
}

const MeshPtr& EggArtKit::HeadMesh(int look)
{
    // OneOf has already brought `i` into 0 to 2, so the table is not read with the caller's raw
    // number.
    return OneOf("PumpkinHead", look, 3, [&](EggArtKit& kit, int i) { return DimensionModels::BuildHeadTop(kit, DimensionModels::HeadFaces[i]); });
}

const MeshPtr& EggArtKit::SwirlMesh(int kind)
{
    return OneOf("PortalSwirl", kind, 2, [](EggArtKit& kit, int i)
    {
        return i == 0 ? DimensionModels::BuildSwirl(kit, 0x7A3ACF, 0xE6B8FF) : DimensionModels::BuildSwirl(kit, 0xD8701F, 0xFFF0A0);
    });
}

}
