/*
 * Builds what a race needs: hoops, boost pads, arrows, the gate with its lamps and the start line.
 * Small parts come back as meshes of their own, while gate and line are appended to a shared one.
 * RaceLampLocal gives the places of the lamps on the gate, so a lit lamp put there covers its dark
 * housing. Chequered cloths on the gate share one helper that draws both faces.
 */
#include "games/quillnap/art/forest/ForestParts.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

namespace Zuvo::Games::Quillnap::ForestModels
{

namespace
{

constexpr uint32_t Dark = 0x2A2E3A, White = 0xF4F4F0, Black = 0x1E1E24;

/// Cells of a chequered cloth, seen from both sides; the first is the top one on the side of −x.
void Chequers(const ModelFrame& cloth, int columns, int rows, float cell)
{
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            for (const float face : Sides)
            {
                // Subtracting half the count centres the cloth on its frame: three columns of 0.18
                // lie at -0.18, 0 and 0.18. Each face stands 0.02 off the middle.
                const Vec3 at((column - (columns - 1) / 2.0f) * cell, ((rows - 1) / 2.0f - row) * cell, 0.02f * face);
                // The sideways edge flips with the face, which turns the cell's front outwards.
                // Place and colour stay the same, so the patterns match back to back.
                cloth.Mesh.Quad(cloth.Point(at), cloth.Turn * Vec3(-face * cell / 2, 0, 0), cloth.Turn * Vec3(0, cell / 2, 0),
                                (row + column) % 2 ? White : Black);
            }
}

}

PaletteMesh BuildHoop(EggArtKit& kit, int look)
{
    constexpr int Pieces = 24;
    constexpr struct
    {
        uint32_t Colour, Between;
        float Thickness;
        int Slot;
    } Looks[] = {{0xFFD36B, 0xF4FCFF, 0.42f, Glow}, {0x6AE3FF, 0xF4FCFF, 0.32f, Glow}, {0x5A6878, 0x8A96A4, 0.32f, Lit}};
    const auto& own = Looks[std::clamp(look, 0, 2)];
    PaletteMesh m(kit);
    // Piece 24 ends at a full turn, which is where piece 0 begins, so the hoop closes.
    const auto on = [](int i)
    {
        const float angle = 2 * Pi * i / Pieces;
        return Vec3(HoopRadius * std::cos(angle), HoopCentre + HoopRadius * std::sin(angle), 0);
    };
    // One end above the limit is enough to keep a piece. Those that pass through the ground stay
    // whole and leave no gap at the feet.
    for (int i = 0; i < Pieces; ++i)
        if (on(i).y >= -0.3f || on(i + 1).y >= -0.3f)    // the rest lies in the ground
            Stick(m, on(i), on(i + 1), own.Thickness, i % 2 ? own.Between : own.Colour, own.Slot);
    // Half the distance between the points where the circle cuts the ground. The hoop's centre
    // must not be higher than its radius, or the root has no real value.
    const float feet = std::sqrt(HoopRadius * HoopRadius - HoopCentre * HoopCentre);
    for (const float s : Sides)
    {
        m.Box({feet * s, 0.2f, 0}, {0.7f, 0.4f, 0.7f}, Dark);
        m.Box({feet * s, 0.42f, 0}, {0.76f, 0.08f, 0.76f}, own.Colour, own.Slot);
    }
    // The flag's heights are fixed numbers and do not follow the hoop's radius or centre.
    m.Box({0, 7.9f, 0}, {0.06f, 1.3f, 0.06f}, Dark);
    m.Box({0.3f, 8.3f, 0}, {0.54f, 0.34f, 0.03f}, own.Colour, own.Slot);
    return m;
}

PaletteMesh BuildNitroPad(EggArtKit& kit)
{
    PaletteMesh m(kit);
    m.Prism(Zero, 2.5f, 2.425f, 0.05f, 16, 0x2A2A34);
    m.Ring({0, 0.065f, 0}, 2.15f, 2.4f, 1, 16, 0xFF8A3D, Glow);
    return m;
}

PaletteMesh BuildChevron(EggArtKit& kit)
{
    PaletteMesh m(kit);
    for (const float s : Sides)
        m.Box({0.34f * s, 0, -0.25f}, {0.95f, 0.02f, 0.26f}, Euler(0, 38 * s, 0), 0xFFD24D, Glow);
    return m;
}

PaletteMesh BuildLamp(EggArtKit& kit, int colour)
{
    PaletteMesh m(kit);
    // The prism is laid along z and runs from -0.18 to 0.18. The dark lamp on the gate reaches
    // only 0.17 and is thinner, so this one encloses it.
    m.Prism({0, 0, -0.18f}, 0.2f, 0.2f, 0.36f, 10, Euler(90, 0, 0), LampHex[std::clamp(colour, 0, 2)], Glow);
    return m;
}

GateFrame RaceGateFrame()
{
    const Vec3& stall = ValleyLayout::StallOf(StallKind::RaceGate).Position;
    // Takes only x and z from the stall and puts the gate at height 0, without any turn.
    return {{stall.x, 0, stall.z}, NoRotation};
}

// Lamps stand at x = -1.05, 0 and 1.05. Numbers out of range take the nearest lamp.
Vec3 RaceLampLocal(int lamp) { return {1.05f * (std::clamp(lamp, 0, 2) - 1), 5.25f, 0}; }

void RaceGateBase(PaletteMesh& mesh, const Vec3& at, const Quat& rotation)
{
    constexpr float Post = 2.9f, Block = 1.15f;
    const ModelFrame gate{mesh, at, rotation};
    for (const float s : Sides)
    {
        // Four blocks of 1.15 reach 4.6, which ends inside the crossbeam between 4.345 and 4.895.
        for (int i = 0; i < 4; ++i)
            gate.Box({Post * s, (i + 0.5f) * Block, 0}, {0.42f, Block, 0.42f}, i % 2 ? 0xF4F1EA : 0xE8584A);
        gate.Box({Post * s, 5.15f, 0}, {0.05f, 0.9f, 0.05f}, Dark);
        Chequers(gate.Part({(Post + 0.3f) * s, 5.32f, 0}), 3, 3, 0.18f);
    }
    gate.Box({0, 4.62f, 0}, {6.4f, 0.55f, 0.5f}, Dark);
    // Eleven cells make 5.28, which just fits the 5.38 between the posts. The upper edge at 4.43
    // is tucked into the beam.
    Chequers(gate.Part({0, 3.95f, 0}), 11, 2, 0.48f);
    for (int i = 0; i < 3; ++i)
    {
        const ModelFrame lamp = gate.Part(RaceLampLocal(i));
        lamp.Box(Zero, {0.62f, 0.62f, 0.32f}, Dark);
        lamp.Prism({0, 0, -0.17f}, 0.17f, 0.17f, 0.34f, 10, Euler(90, 0, 0), 0x4A3A3E);
    }
    const ModelFrame sign = gate.Part({0, 6.05f, 0});
    for (const float s : Sides)
    {
        sign.Box({0.7f * s, -0.7f, 0}, {0.08f, 1, 0.08f}, Dark);
        // Text for the far side runs the other way, so it reads correctly from there. Up is not
        // turned along, so the gate's rotation should only be about the upright axis.
        EggModels::Text(mesh, EggModels::Bolt, sign.Point(0, 0, 0.08f * s), rotation * Vec3(-s, 0, 0), Up, 0.09f, 0xFFB347, Glow);
    }
    sign.Box(Zero, {2, 0.8f, 0.14f}, Dark);
}

void StartLine(PaletteMesh& mesh, const Vec3& at, const Vec3& along)
{
    constexpr int Rows = 2, Columns = 20;
    constexpr float Cell = 0.45f;
    // Works on the level part of the direction. If nothing is left of it, as with a vertical one,
    // the line faces Forward.
    const Vec3 flat = Normalize(Vec3(along.x, 0, along.z)), ahead = flat == Zero ? Forward : flat, across(ahead.z, 0, -ahead.x);
    // 0.5 and 9.5 are half of one less than the rows and columns, which centres the line on its
    // point. They must change with those counts. The whole line is 9 wide and 0.9 deep.
    for (int row = 0; row < Rows; ++row)
        for (int column = 0; column < Columns; ++column)
            mesh.Quad(at + ahead * (Cell * (row - 0.5f)) + across * (Cell * (column - 9.5f)) + Vec3(0, 0.04f, 0), across * (Cell / 2),
                      ahead * (Cell / 2), (row + column) % 2 ? White : Black);
}

}
