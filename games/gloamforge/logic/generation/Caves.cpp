#include "games/gloamforge/logic/generation/Caves.h"

#include "games/gloamforge/logic/generation/Noise.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

using Protected = std::function<bool(int, int, int)>;

/// Opens soil and rock within a ball that is flatter than wide.
void Carve(VoxelGrid& grid, const Vec3& at, float radius, const Protected& isProtected)
{
    const int ix = static_cast<int>(at.x), iy = static_cast<int>(at.y), iz = static_cast<int>(at.z);
    const int reach = static_cast<int>(std::ceil(radius));
    for (int y = std::max(2, iy - reach); y <= iy + reach; ++y)
        for (int z = iz - reach; z <= iz + reach; ++z)
            for (int x = ix - reach; x <= ix + reach; ++x)
            {
                const float dx = static_cast<float>(x) + 0.5f - at.x, dz = static_cast<float>(z) + 0.5f - at.z;
                const float dy = (static_cast<float>(y) + 0.5f - at.y) * 1.3f;
                if (dy * dy + dx * dx + dz * dz <= radius * radius && IsSoil(grid.Get(x, y, z)) && !isProtected(x, y, z))
                    grid.SetQuiet(x, y, z, Block::Air);
            }
}

void CarveTunnel(Site& site, SimRandom& rng, bool shaft, const Protected& isProtected)
{
    const StageSpec& s = site.Spec;
    int x = 0, z = 0;
    for (int tries = 0; tries < 20; ++tries)
    {
        x = rng.Range(4, s.SizeX - 4);
        z = rng.Range(4, s.SizeZ - 4);
        if (site.SquaredFromCenter(x, z) >= 100)
            break;
    }

    float height = static_cast<float>(site.HeightAt(x, z));
    if (!shaft)
        height = rng.Range(4.0f, std::max(5.0f, height - 6.0f));
    float heading = rng.Range(0.0f, FullTurn);
    float pitch = shaft ? -0.55f : rng.Range(-0.2f, 0.2f);
    if (shaft)
        height -= 1.0f;

    const int steps = rng.Range(25, 56);
    const float sizeX = static_cast<float>(s.SizeX), sizeY = static_cast<float>(s.SizeY), sizeZ = static_cast<float>(s.SizeZ);
    Vec3 at(static_cast<float>(x) + 0.5f, height, static_cast<float>(z) + 0.5f);
    for (int step = 0; step < steps; ++step)
    {
        const float radius = 0.9f * rng.NextFloat() + 1.1f;
        Carve(site.Grid, at, radius, isProtected);
        const float turn = rng.Range(-0.35f, 0.35f);
        const float tilt = rng.Range(-0.15f, 0.15f);

        float next = std::max(-0.6f, std::min(0.4f, pitch + tilt));
        if (at.y < 4.0f)
            next = std::abs(next);
        heading += turn;
        // A shaft levels out once it is well under ground.
        pitch = next < -0.3f && step > 6 && shaft ? -0.1f : next;

        const float level = Cos(pitch), north = Sin(heading);
        at.x += Cos(heading) * level;
        if (at.x < 3.0f || at.x > sizeX - 3.0f)
            heading = HalfTurn - heading;
        at.z += north * level;
        if (at.z < 3.0f || at.z > sizeZ - 3.0f)
            heading = -heading;
        at.y += Sin(pitch);
        at = {std::clamp(at.x, 2.5f, sizeX - 2.5f), std::clamp(at.y, 3.0f, sizeY - 4.0f), std::clamp(at.z, 2.5f, sizeZ - 2.5f)};
    }
}

}

void CarveCaves(Site& site, SimRandom& rng, const Protected& isProtected)
{
    for (int i = 0; i < site.Spec.Caves; ++i)
        CarveTunnel(site, rng, i % 2 == 0, isProtected);
}

}
