#pragma once

#include <optional>

#include "games/quillnap/art/EggArtKit.h"
#include "games/quillnap/valley/ValleyColours.h"

namespace Zuvo::Games::Quillnap
{

/// A map cut into squares, each a mesh, so that what is far away costs nothing. A point off the map goes to the nearest square.
class ChunkGrid
{
public:
    static constexpr float ChunkSize = 60.0f;

    ChunkGrid(EggArtKit& kit, float minX, float minZ, int columns, int rows)
        : _kit(kit), MinX(minX), MinZ(minZ), Columns(columns), Rows(rows), Chunks(static_cast<size_t>(columns) * rows)
    {
    }

    PaletteMesh& At(const Vec3& p);

private:
    EggArtKit& _kit;

public:
    const float MinX, MinZ;
    const int Columns, Rows;
    std::vector<std::optional<PaletteMesh>> Chunks;    ///< Row by row; none where nothing stands.
};

struct LanternPlace
{
    Vec3 At;
    LampKind Kind;
};

/// Where the portraits of a lab banner's species hang, left to right.
struct LabScreen
{
    Vec3 Middle{0.0f}, Right{0.0f};
    float Cell = 0.0f;    ///< Half a portrait's side; 0 before there is a screen.
    float Step = 0.0f;
};

/// What moves in and around the laboratory, for the views that show it.
struct LabSpots
{
    LabScreen LabBannerScreen;
    Vec3 VatSurface{0.0f};
    float VatRadius = 0.0f;
    std::vector<Vec3> CoilTops;    ///< Where sparks fly.
    Vec3 Exp001Spot{0.0f};         ///< Where the experiment shop's sold-out cross stands.
    Quat ExperimentShopFacing = NoRotation;
};

/// The valley while it is drawn, once. Every builder puts its pieces on the ground they stand on.
class ValleyCanvas
{
public:
    static constexpr float ChunkMinX = -180.0f, ChunkMinZ = -120.0f;
    static constexpr int ChunkColumns = 6, ChunkRows = 31;
    static constexpr int HillHalves = 2;
    static constexpr float HillMidZ = 1445.0f;

    ValleyCanvas(EggArtKit& kit, bool persian)
        : Kit(kit), Persian(persian),
          Chunks(kit, ChunkMinX, ChunkMinZ, ChunkColumns, ChunkRows), Cover(kit, ChunkMinX, ChunkMinZ, ChunkColumns, ChunkRows)
    {
    }

    EggArtKit& Kit;
    const bool Persian;    ///< Numbers are written in its digits.

    PaletteMesh& At(const Vec3& p) { return Chunks.At(p); }
    /// The hill exists in two looks, each in four pieces: west and east, south and north.
    PaletteMesh& Hill(HillLook look, const Vec3& p);
    /// A model that lies in one chunk as a whole.
    ModelFrame Model(const Vec3& at, const Quat& turn = NoRotation) { return {At(at), at, turn}; }

    void AddLantern(const Vec3& at, LampKind kind = LampKind::Warm) { Lanterns.push_back({at, kind}); }
    LanternSpot LanternCallback()
    {
        return [this](const Vec3& at, LampKind kind) { AddLantern(at, kind); };
    }
    /// A small hanging one, its glass around the point.
    void Lantern(PaletteMesh& mesh, const Vec3& at, float size);

    // What comes out
    ChunkGrid Chunks;
    ChunkGrid Cover;     ///< Too small to throw shadows, or to be seen from afar.
    std::array<std::optional<PaletteMesh>, 8> HillPieces;    ///< By look, side, half.
    struct Surface
    {
        std::string Name;
        PaletteMesh Shape;
        MaterialPtr Material;
    };
    std::vector<Surface> Surfaces;                           ///< Water and lava, in moving materials.
    std::vector<LanternPlace> Lanterns;
    LabSpots Lab;
};

/// A wide place whose pieces may lie in several chunks.
struct Site
{
    ValleyCanvas& Canvas;
    Vec3 At{0.0f};
    Quat Turn = NoRotation;

    Vec3 Point(const Vec3& local) const { return At + Turn * local; }
    /// To draw a piece that stands there. Its places are still the site's.
    ModelFrame By(const Vec3& local) const { return {Canvas.At(Point(local)), At, Turn}; }
    void Box(const Vec3& centre, const Vec3& size, Paint colour, int slot = PaletteMesh::Lit) const { By(centre).Box(centre, size, colour, slot); }
    void Box(const Vec3& centre, const Vec3& size, const Quat& tilt, Paint colour, int slot = PaletteMesh::Lit) const
    {
        By(centre).Box(centre, size, tilt, colour, slot);
    }
    void Lantern(const Vec3& at, float size) const { Canvas.Lantern(Canvas.At(Point(at)), Point(at), size); }
};

/// x runs across a farm, z inward from its fence.
inline Site PlotSite(ValleyCanvas& canvas, const PlotSpec& plot) { return {canvas, plot.Local(0, 0), LookRotation(plot.Inward)}; }

// The valley's builders, each in the file of its name or of its neighbours'
void NorthCliffs(ValleyCanvas& canvas);
void GroundCover(ValleyCanvas& canvas);
void GateArch(ValleyCanvas& canvas, int biome);
void PlotStatic(ValleyCanvas& canvas, int plot);
void Plaza(ValleyCanvas& canvas);
void Mouth(ValleyCanvas& canvas);
void Stalls(ValleyCanvas& canvas);
void ExperimentShop(ValleyCanvas& canvas, const ModelFrame& shop, float width, float depth);
void Laboratory(ValleyCanvas& canvas, const ModelFrame& lab, float width, float depth);
void Waters(ValleyCanvas& canvas);
void Landmarks(ValleyCanvas& canvas);

// Shared by the builders at the sides
/// A block of the cliffs that close the valley in the north.
void NorthCliff(PaletteMesh& mesh, int atX, float z);
void MouthHill(PaletteMesh& mesh, int atX);
void Silo(const ModelFrame& silo);
void Farmhouse(const ModelFrame& house);
void Windmill(const ModelFrame& mill, float sailTurn);

}
