#pragma once

#include <functional>
#include <optional>

#include "engine/physics/Collider.h"
#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "games/quillnap/valley/EggSideChunks.h"

namespace Zuvo::Games::Quillnap
{

/// Everything solid on the game's maps, the same on server and clients. Servers build it whole; a client builds the wide land
/// beside the valley around its player.
class EggWorld final : public Component
{
public:
    static EggWorld* Instance() { return _instance.Get(); }

    /// Where this client's player stands, while that is in the main valley. The room says so.
    static inline std::function<std::optional<Vec3>()> LocalBody = [] { return std::nullopt; };

    /// Once; what comes later does nothing. `allSides`: on a server.
    void Build(bool allSides);
    bool Built() const { return _root != nullptr; }
    /// A client may let its player go when everything around stands.
    bool SidesReady();

    /// The rift's boss is solid while it is up. Once a frame is fine.
    void SetBoss(bool up, const Vec3& centre, RiftBoss boss);
    static constexpr float BossRadius(RiftBoss boss) { return boss == RiftBoss::Mech ? 2.25f : 2.3f; }

    int ColliderCount() const { return _colliders; }
    int SideColliders() const { return _sideColliders; }
    int SideCollidersTotal() const { return _sides ? _sides->Colliders() : 0; }

    void Created() override { _instance = this; }
    void Update() override;
    void Destroyed() override;

private:
    Object& Solid(Object& parent, std::string name, const Vec3& at);
    void Box(std::string name, const Vec3& centre, const Vec3& size);
    /// Stands from the ground to its height, and ends round.
    void Pillar(Object& parent, std::string name, const Vec3& feet, float radius, float height);
    void PropPillar(Object& parent, const Prop& prop);
    void Wall(const std::string& name, float x, float minZ, float maxZ, std::optional<float> gapZ);
    void Ridge(const std::string& name, const SpaceBounds& bounds, std::optional<float> eastGapZ = {}, std::optional<float> westGapZ = {});
    void BuildStall(const Stall& stall);
    void BuildArches(std::span<const BiomeSpec> biomes);
    void BuildDimension();
    void BuildChunk(EggSideChunks::Chunk& chunk);

    static inline Ref<EggWorld> _instance;

    Object* _root = nullptr;
    Object* _sideRoot = nullptr;
    Object* _boss = nullptr;
    RiftBoss _bossKind = RiftBoss::Overlord;
    std::unique_ptr<EggSideChunks> _sides;
    bool _streams = false;
    int _colliders = 0, _sideColliders = 0, _chunksBuilt = 0;

    // Results of the last look around
    std::vector<EggSideChunks::Chunk*> _near;
    bool _ringWhole = false;
    Vec3 _ringFrom{0.0f};
};

}
