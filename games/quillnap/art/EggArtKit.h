/*
 * Turns a name and a number into one shared mesh. A getter reaches the same lookup, directly or
 * through a small helper; on a miss it runs the builder, and it hands back a reference to the
 * map's own entry. Most builders return a palette model that passes through MakeMesh, where its
 * material slots are noted; others return a finished mesh, which gets no slots and so counts as
 * lit. Getters can be called in any order, but a name and number must stand for one builder with
 * one set of arguments, since a hit returns whatever was built first.
 */
#pragma once

#include <map>

#include "engine/world/Object.h"
#include "games/quillnap/art/DimensionModels.h"
#include "games/quillnap/art/EggModels.h"
#include "games/quillnap/art/ForestModels.h"
#include "games/quillnap/art/KitMaterials.h"
#include "games/quillnap/art/PetModels.h"
#include "games/quillnap/art/WhiskModels.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"

namespace Zuvo::Games::Quillnap
{

/// What the pets' portraits are painted on: 16 × 16 cells, read from the top left.
struct Portraits
{
    static constexpr int Side = 16, Columns = 16, Rows = 16;

    // The extra pictures follow the numbers of the species. Both have to fit into the 256 cells,
    // so there is room for 254 species.
    static constexpr int EggPortrait = SpeciesCatalog::Count;        ///< A plain egg.
    static constexpr int OffPortrait = SpeciesCatalog::Count + 1;    ///< A dark screen.
    static UvRect PortraitRect(int cell);
};

/// The art of one scene: colours, materials and every small model, each made when it is first asked for. The valley owns it;
/// views borrow it and draw its meshes with an `InstanceSet`.
class EggArtKit : public Palette, public KitMaterials, public Portraits
{
public:
    EggArtKit();
    // Getters hand out references into this kit's maps, so it stays one object; with copying
    // deleted there is no implicit move either.
    EggArtKit(const EggArtKit&) = delete;
    EggArtKit& operator=(const EggArtKit&) = delete;

    /// What each sub-mesh of a mesh from here is made of. Any other mesh counts as lit.
    const std::vector<int>& SlotsOf(const Mesh* mesh) const;
    /// Keeps a mesh of your own with its slots. Null when it holds nothing.
    MeshPtr MakeMesh(const PaletteMesh& model, std::string name);
    /// An object that shows a mesh, in its own materials or all in one.
    Object& Spawn(Object& parent, std::string name, const MeshPtr& mesh, const Vec3& position, const Quat& rotation,
                  const Vec3& scale, const MaterialPtr& material = nullptr);

    // Eggs and pets
    const MeshPtr& EggMesh(int species);
    // One shell serves all species, as eggs differ in skin, not shape. It is 1.17 times the size
    // of EggMesh, which leaves the margin that shows as the outline.
    const MeshPtr& RimMesh() { return Plain("EggRim", [] { return EggModels::BuildEgg(0, 1.17f, false); }); }
    const MeshPtr& PetMesh(int species, Mutation mutation);
    /// A lump in its colours, for a pet that is a few pixels high.
    const MeshPtr& FarPetMesh(int species, Mutation mutation);
    // The gem glows and has size 1, so the scale it is drawn at sets how big it is.
    const MeshPtr& GemMesh(Paint colour);
    const MeshPtr& WhiteGem() { return GemMesh(0xFFFFFF); }
    const MeshPtr& SpotsMesh() { return Model("InfestedSpots", EggModels::BuildInfestSpots); }
    const MeshPtr& MonsterEggMesh() { return Model("MonsterEgg", EggModels::BuildMonsterEgg); }
    const MeshPtr& RiftEggMesh() { return Model("RiftEgg", EggModels::BuildRiftEgg); }
    const MeshPtr& LabEggMesh() { return Model("LabEgg", EggModels::BuildLabEgg); }
    const MeshPtr& ExperimentCageMesh() { return Model("ExperimentCage", EggModels::BuildExperimentCage); }
    const MeshPtr& ExtinctEggMesh() { return Model("ExtinctEgg", EggModels::BuildExtinctEgg); }
    const MeshPtr& SecretEggMesh() { return Model("SecretEgg", ForestModels::BuildSecretEgg); }
    const MeshPtr& PumpkinEggMesh() { return Model("PumpkinEgg", DimensionModels::BuildPumpkinEgg); }
    const MeshPtr& GhostEggMesh() { return Model("GhostEgg", DimensionModels::BuildGhostEgg); }

    // Items and effects
    const MeshPtr& TrapMesh() { return Model("JamTrap", EggModels::BuildTrap); }
    const MeshPtr& JamMesh() { return Model("Jam", EggModels::BuildJam); }
    const MeshPtr& JamBlobMesh() { return Model("JamBlob", EggModels::BuildJamBlob); }
    const MeshPtr& SplatMesh() { return Model("JamSplat", EggModels::BuildSplat); }
    // The same shape as RingDim, but in the glow slot, where RingDim takes the scene's light.
    const MeshPtr& RingLit();
    const MeshPtr& RingDim();
    const MeshPtr& Hourglass() { return Model("Hourglass", EggModels::BuildHourglass); }
    const MeshPtr& Puff() { return Model("Puff", EggModels::BuildPuff); }
    const MeshPtr& CrystalMesh() { return Model("SakuraCrystal", EggModels::BuildCrystal); }
    const MeshPtr& GlintMesh() { return Model("Glint", EggModels::BuildGlint); }
    const MeshPtr& PetalMesh() { return Model("Petal", EggModels::BuildPetal); }
    const MeshPtr& QuadMesh() { return Model("Quad", EggModels::BuildQuad); }
    const MeshPtr& ChestMesh() { return Model("MonsterChest", EggModels::BuildChest); }
    const MeshPtr& ChestLidMesh() { return Model("MonsterChestLid", EggModels::BuildChestLid); }
    const MeshPtr& KoiMesh() { return Model("Koi", EggModels::BuildKoi); }
    const MeshPtr& BubbleMesh() { return Model("Bubble", EggModels::BuildBubble); }
    const MeshPtr& HaloMesh() { return Model("Halo", EggModels::BuildHalo); }
    const MeshPtr& ShardMesh() { return Model("RiftShard", EggModels::BuildShard); }
    const MeshPtr& AbyssCrystalMesh() { return Model("AbyssCrystal", EggModels::BuildAbyssCrystal); }
    // The same builder as the arena's tube, with a corner every 36 degrees where that one has one
    // every 7.5.
    const MeshPtr& TubeMesh() { return Plain("Tube", [] { return EggModels::BuildBeam(10); }); }
    const MeshPtr& ArenaTubeMesh() { return Plain("ArenaTube", [] { return EggModels::BuildBeam(48); }); }
    // The inner edge at 0.9 leaves a band 0.1 wide at scale 1; the disc below comes from the same
    // builder with no hole.
    const MeshPtr& RingMesh() { return Plain("FlatRing", [] { return EggModels::BuildFlatRing(64, 0.9f); }); }
    const MeshPtr& DiscMesh() { return Plain("FlatDisc", [] { return EggModels::BuildFlatRing(48, 0.0f); }); }
    const MeshPtr& TearMesh() { return Plain("RiftTear", EggModels::BuildTear); }

    // Machines
    const MeshPtr& DroneBodyMesh() { return Model("DroneBody", WhiskModels::BuildDroneBody); }
    const MeshPtr& DroneRotorMesh() { return Model("DroneRotor", WhiskModels::BuildDroneRotor); }
    const MeshPtr& DroneEyeMesh();
    const MeshPtr& DroneEyeHotMesh();
    const MeshPtr& DroneWreckMesh() { return Model("DroneWreck", WhiskModels::BuildDroneWreck); }
    const MeshPtr& RocketMesh() { return Model("MechRocket", WhiskModels::BuildRocket); }
    const MeshPtr& LandingPadMesh() { return Model("MechLandingPad", WhiskModels::BuildLandingPad); }
    const MeshPtr& SmokeMesh() { return Model("Smoke", WhiskModels::BuildSmoke); }
    const MeshPtr& GearBitMesh() { return Model("GearBit", WhiskModels::BuildGearBit); }
    const MeshPtr& BoltMesh() { return Model("Bolt", WhiskModels::BuildBolt); }
    const MeshPtr& FlameMesh() { return Model("Flame", WhiskModels::BuildFlame); }
    const MeshPtr& BeamFireMesh() { return Model("BeamFire", WhiskModels::BuildBeamFire); }
    const MeshPtr& BeamCoreMesh() { return Model("BeamCore", WhiskModels::BuildBeamCore); }
    const MeshPtr& BarBackMesh();
    const MeshPtr& BarFillMesh();
    const MeshPtr& SoldOutMesh() { return Model("SoldOut", WhiskModels::BuildSoldOut); }
    const MeshPtr& ZapConeMesh() { return Plain("ZapCone", [] { return WhiskModels::BuildCone(20); }); }
    const MeshPtr& StripMesh() { return Plain("Strip", WhiskModels::BuildStrip); }
    const MeshPtr& FanMesh() { return Plain("Fan", [] { return WhiskModels::BuildFan(90.0f, 16); }); }
    const MeshPtr& VaultDoorMesh() { return Model("VaultDoor", WhiskModels::BuildVaultDoor); }
    const MeshPtr& SocketLitMesh();
    const MeshPtr& SocketDimMesh();
    const MeshPtr& LostPartMesh(int part) { return OneOf("LostPart", part, 2, WhiskModels::BuildLostPart); }
    const MeshPtr& CrateMesh() { return Model("SnackCrate", WhiskModels::BuildCrate); }
    const MeshPtr& CrateLidMesh() { return Model("SnackCrateLid", WhiskModels::BuildCrateLid); }
    const MeshPtr& SnacksMesh() { return Model("Snacks", WhiskModels::BuildSnacks); }

    // Forest and race
    const MeshPtr& PodLitMesh() { return Model("TreePodLit", ForestModels::BuildPodLit); }
    const MeshPtr& TreeBloomMesh() { return Model("TreeBloom", ForestModels::BuildTreeBloom); }
    const MeshPtr& ShrineOpenMesh() { return Model("ShrineOpen", ForestModels::BuildShrineOpen); }
    const MeshPtr& LuteMesh() { return Model("ForestLute", ForestModels::BuildLute); }
    const MeshPtr& NetMesh() { return Model("ButterflyNet", ForestModels::BuildNet); }
    const MeshPtr& WispMesh() { return Model("Wisp", ForestModels::BuildWisp); }
    const MeshPtr& StarMesh() { return Model("ShootingStar", ForestModels::BuildStar); }
    const MeshPtr& StreakMesh() { return Plain("Streak", ForestModels::BuildStreak); }
    const MeshPtr& NitroPadMesh() { return Model("NitroPad", ForestModels::BuildNitroPad); }
    const MeshPtr& ChevronMesh() { return Model("NitroChevron", ForestModels::BuildChevron); }
    const MeshPtr& ButterflyMesh(int kind) { return OneOf("Butterfly", kind, 3, ForestModels::BuildButterfly); }
    // The 5 matches ForestModels::RingMushrooms. A sixth mushroom needs both raised, or it would
    // get the fifth one's mesh.
    const MeshPtr& MushroomLitMesh(int index) { return OneOf("MushroomLit", index, 5, ForestModels::BuildMushroomLit); }
    // Takes its count from the colour table: with seven colours 0 to 6 are told apart, and a
    // longer table widens the range by itself.
    const MeshPtr& NoteMesh(int colour) { return OneOf("Note", colour, static_cast<int>(ForestModels::NoteHex.size()), ForestModels::BuildNote); }
    // `look` is a ForestModels::HoopLook: Next is 0, Idle 1, Passed 2.
    const MeshPtr& HoopMesh(int look) { return OneOf("RaceHoop", look, 3, ForestModels::BuildHoop); }
    const MeshPtr& LampMesh(int colour) { return OneOf("RaceLamp", colour, static_cast<int>(ForestModels::LampHex.size()), ForestModels::BuildLamp); }

    // Dimension
    const MeshPtr& HeadBodyMesh() { return Model("PumpkinHeadBody", DimensionModels::BuildHeadBody); }
    const MeshPtr& HeadMesh(int look);
    const MeshPtr& SmallPumpkinMesh() { return Model("SmallPumpkin", DimensionModels::BuildSmallPumpkin); }
    const MeshPtr& EchoBodyMesh() { return Model("EchoBody", DimensionModels::BuildEchoBody); }
    const MeshPtr& EchoHeadMesh() { return Model("EchoHead", DimensionModels::BuildEchoHead); }
    const MeshPtr& EchoTailMesh() { return Model("EchoTail", DimensionModels::BuildEchoTail); }
    const MeshPtr& TrainCarMesh() { return Model("TrainCar", DimensionModels::BuildCar); }
    const MeshPtr& TrainLocoMesh() { return Model("TrainLoco", DimensionModels::BuildLoco); }
    const MeshPtr& TrainWheelMesh() { return Model("TrainWheel", DimensionModels::BuildWheel); }
    const MeshPtr& GiantPumpkinMesh() { return Model("GiantPumpkin", DimensionModels::BuildGiantPumpkin); }
    const MeshPtr& MemoryMesh(int memory) { return OneOf("Memory", memory, 5, DimensionModels::BuildMemory); }
    const MeshPtr& SwirlMesh(int kind);

    using Key = std::pair<std::string_view, int>;    ///< Names are literals.
    /// All that were ever asked for: for tests that look out for what nobody draws.
    const std::map<Key, MeshPtr>& Models() const { return _models; }

private:
    // Both public forms end here. `kind` is kept in the cache key as a view, so it has to be a
    // literal.
    const MeshPtr& PetMesh(const char* kind, int species, Mutation mutation, float melt);

    // The one place that fills `_models`. `build` runs during the call and is not kept, so it may
    // hold references to the caller's locals.
    template <typename Build>
    const MeshPtr& Cached(std::string_view name, int key, const Build& build)
    {
        // The entry is made before the build. If the build yields null, the entry stays in the map
        // as null and the next request tries again.
        MeshPtr& mesh = _models[{name, key}];
        // Reads as `mesh ? mesh : (mesh = build())`. Both arms are the map's own entry, so the
        // reference returned is not to a temporary.
        return mesh ? mesh : mesh = build();
    }
    // For builders that return a finished mesh. It goes past MakeMesh, so no slots are noted and
    // SlotsOf reports a single lit part; Spawn without a material would show it that way.
    template <typename Build>
    const MeshPtr& Plain(std::string_view name, const Build& build)
    {
        return Cached(name, 0, build);
    }
    // The number is fixed at 0, so the name alone tells such models apart. It is also copied into
    // a string as the mesh's own name.
    template <typename Build>
    const MeshPtr& Model(std::string_view name, const Build& build)
    {
        return Cached(name, 0, [&] { return MakeMesh(build(*this), std::string(name)); });
    }
    /// One of a few looks; a number beyond them takes the nearest.
    template <typename Build>
    const MeshPtr& OneOf(std::string_view name, int index, int count, const Build& build)
    {
        // Done before the lookup, so numbers out of range share the entry of the nearest: of 3
        // looks, -4 gives 0 and 9 gives 2. `count` has to be at least 1, as clamp needs its limits
        // in order.
        index = std::clamp(index, 0, count - 1);
        return Cached(name, index, [&] { return MakeMesh(build(*this, index), std::string(name) + std::to_string(index)); });
    }

    // A map's entries stay where they are when others are added, so a reference from a getter
    // outlasts later requests.
    std::map<Key, MeshPtr> _models;
    std::map<const Mesh*, std::vector<int>> _slotsOf;
    // This also holds meshes that a caller made through MakeMesh and has let go, so each such call
    // adds to the kit for the rest of its life.
    std::vector<MeshPtr> _made;    // so that no other mesh ever takes the address of one in `_slotsOf`
};

}
