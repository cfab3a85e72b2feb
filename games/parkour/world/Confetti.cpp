/*
 * Hangs four particle systems five metres above a place, one per colour, since the paper's colour
 * comes from its system's material. They are children of `root`, with positions relative to it.
 */
#include "games/parkour/world/Confetti.h"

#include "engine/graphics/Particles.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Parkour
{

void ThrowConfetti(Object& root, const Vec3& over)
{
    constexpr uint32_t Colors[] = {0xFFC857, 0xE0795C, 0x94D2BD, 0xB9A2FF};
    for (const uint32_t color : Colors)
    {
        Object& object = root.AddChild("Confetti");
        object.SetLocalPosition(over + Up * 5.0f);
        // Twelve pieces a second that live 4 to 5 seconds make 48 to 60 at once, which `Max` just
        // holds; raise them together.
        ParticleSystem& paper = object.Add<ParticleSystem>(ParticleSettings{
            .Max = 60, .Rate = 12.0f, .Prewarm = true, .Shape = ParticleShape::Box, .Box = {14, 2, 9}, .Lifetime = {4.0f, 5.0f}, .Speed = 0.3f,
            .Size = 1.0f, .Rotation = VectorRange(Zero, Vec3(360)), .Spin = VectorRange(Vec3(-200), Vec3(200)),
            .Drift = VectorRange({-0.3f, -1.7f, -0.3f}, {0.3f, -1.1f, 0.3f}), .Look = ParticleLook::Mesh});
        MeshData piece;
        piece.Clear();
        piece.Append(UnitMesh::Cube()->Data(), 0, Compose(Zero, NoRotation, {0.07f, 0.005f, 0.13f}), 0);
        paper.Mesh = MakeMesh("Paper", std::move(piece));
        paper.Materials = {Platform::ZuvoMaterials::Glow(Color::Hex(color))};
    }
}

}
