#pragma once

#include <array>
#include <optional>

#include "games/quillnap/art/InstanceSet.h"
#include "games/quillnap/valley/ChunkSet.h"
#include "games/quillnap/valley/SidesModels.h"

namespace Zuvo::Games::Quillnap
{

/// The wide land on both sides of the valley, built around the camera as it moves. Its ground, cliffs and buildings are one mesh
/// for each square of 240 m; its thousands of props and rocks are copies of a few dozen models.
class SidesView
{
public:
    static constexpr float DrawDistance = 260.0f, CoverDistance = 120.0f;    ///< Cover is what players walk through.
    static constexpr float BuildDistance = 300.0f, ReleaseDistance = 420.0f;
    static constexpr float JumpDistance = 80.0f;    ///< After a longer move everything in sight is built at once.
    static constexpr int BuildsPerFrame = 2;
    static constexpr float HillGroundFromZ = 1356;    ///< The hill's colours run this far into the temple's end.

    /// Builds the models and tells where lanterns stand.
    SidesView(Object& root, EggArtKit& kit, const LanternSpot& lantern);

    /// What the camera sees across, to leave out the rest. Without it everything near is drawn.
    void SetView(const Quat& rotation, float fieldOfView, float aspect);
    /// Once a frame: builds, lets go and draws.
    void Update(const Vec3& camera, HillForm form, const Vec3& sunForward, bool sunCasts);
    void Hide();

    // For tests and probes
    int LiveChunks() const { return static_cast<int>(_live.size()); }
    int BuiltLastFrame() const { return _builtLastFrame; }
    int CopiesDrawn() const { return _copies; }

private:
    /// A model drawn in many copies.
    struct Kind
    {
        InstanceSet Set;
        std::optional<InstanceSet> Casters;    ///< Drawn apart: what throws a shadow into the picture may itself be behind the camera.
        float Distance, Reach, Top;
    };
    struct Item
    {
        Mat4 Place;
        Kind* Look;
        Kind* InShadow;    ///< Takes its place where the hill lies in shadow; or none.
        float DrawSq, Reach, Top;
    };
    static constexpr int CellsAcross = 4;
    struct Cell
    {
        std::vector<Item> Items;
        GroundArea Area;
        float Top = 0;
    };
    struct Chunk
    {
        int Side, Column, Row;
        GroundArea Area;      ///< The ground of its square.
        GroundArea Bounds;    ///< The ground under all that it shows.
        MeshRenderer* Ground;
        bool Stale = false;
        std::array<Cell, CellsAcross * CellsAcross> Cells;
    };

    // Models
    Kind* AddKind(const PaletteMesh& model, const std::string& name, bool shadows, float distance, float maxScale);
    Kind* AddPropKind(const Prop& first, HillLook look);
    void AddPartKind(SidesModels::PartLook look);
    void WarmSwatches();

    // Squares
    static GroundArea AreaOf(int side, int column, int row);
    void BuildWithin(float distance, int budget);
    void Build(std::unique_ptr<Chunk>& slot, int side, int column, int row);
    bool BuildMesh(const Chunk& chunk);
    void FillCell(Cell& cell);
    void AddItem(Cell& cell, const Vec3& at, float yaw, const Vec3& scale, Kind* look, Kind* inShadow);
    void Release(size_t live);

    // Drawing
    bool InView(const GroundArea& area) const;
    float Bearing(float x, float z) const;
    bool ShadowNear(const Vec3& at, float top, float reach) const;
    void Draw();

    Object& _root;
    EggArtKit& _kit;
    const ValleySides& _sides;
    PaletteMesh _builder;
    std::vector<std::unique_ptr<Kind>> _kinds;
    std::array<Kind*, std::size(PropKinds)> _props{}, _propsInShadow{};
    std::array<Kind*, SidesModels::PartLooks> _parts{};

    std::vector<std::unique_ptr<Chunk>> _grid;
    std::vector<Chunk*> _live;
    std::vector<std::unique_ptr<Chunk>> _pool;
    std::vector<int> _scratch;

    Vec3 _camera{0.0f};
    HillForm _form = HillForm::Light;
    bool _started = false;
    float _viewYaw = 0, _halfView = 180;
    Vec3 _shadowStep{0.0f};    ///< Where the shadow of a point 1 m high falls.
    float _shadowDistance = 0;
    int _builtLastFrame = 0, _copies = 0;
};

}
