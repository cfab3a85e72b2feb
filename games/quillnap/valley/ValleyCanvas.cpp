/*
 * Hands the valley's builders the mesh for a point and creates it on first use, so places where
 * nothing is drawn never get one.
 */
#include "games/quillnap/valley/ValleyCanvas.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

PaletteMesh& MakePiece(EggArtKit& kit, std::optional<PaletteMesh>& piece)
{
    piece.emplace(kit).Coarse = true;
    return *piece;
}

}

PaletteMesh& ChunkGrid::At(const Vec3& p)
{
    // Floor comes before the cast so that points left of the map round down: x = −200 gives −1,
    // clamped to column 0.
    const int column = std::clamp(static_cast<int>(std::floor((p.x - MinX) / ChunkSize)), 0, Columns - 1);
    const int row = std::clamp(static_cast<int>(std::floor((p.z - MinZ) / ChunkSize)), 0, Rows - 1);
    std::optional<PaletteMesh>& chunk = Chunks[column + row * Columns];
    return chunk ? *chunk : MakePiece(_kit, chunk);
}

PaletteMesh& ValleyCanvas::Hill(HillLook look, const Vec3& p)
{
    // Look 1, east, south gives 4 + 2 + 0 = 6. Eight pieces leave room for looks 0 and 1 only.
    std::optional<PaletteMesh>& piece = HillPieces[static_cast<int>(look) * 4 + (p.x >= 0) * HillHalves + (p.z >= HillMidZ)];
    return piece ? *piece : MakePiece(Kit, piece);
}

void ValleyCanvas::Lantern(PaletteMesh& mesh, const Vec3& at, float size)
{
    constexpr uint32_t Iron = 0x1F1C24;
    const ModelFrame lantern{mesh, at, NoRotation, size};
    for (const float y : {0.42f, -0.42f})
        lantern.Box({0, y, 0}, {0.72f, 0.12f, 0.72f}, Iron);
    lantern.Box(Zero, {0.5f, 0.74f, 0.5f}, 0xFFFFFF, PaletteMesh::Lantern);
    lantern.Prism({0, 0.48f, 0}, 0.42f, 0, 0.3f, 4, Euler(0, 45, 0), Iron);
    AddLantern(at);
}

}
