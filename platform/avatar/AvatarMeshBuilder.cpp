/*
 * Turns boxes into corners and triangles that share one set of arrays, and hands these over as one
 * skinned mesh. On picks the bone and the triangle list that later calls use. Box and Limb split
 * their shapes into sides for Face, which places corners through Add and joins them through Quad
 * and Triangle; Joint places and joins its own. Corners are stored in the figure's space next to
 * the bone they follow, so an index from Add holds until Finish moves the arrays away.
 */
#include "platform/avatar/AvatarMeshBuilder.h"

#include <algorithm>
#include <utility>

namespace Zuvo::Platform
{

// In every row Right crossed with Down gives Out; for the top, Right crossed with -Forward is Up.
// Quad takes its corners along these two directions, so its triangles face outwards just as long
// as a row keeps to this.
const AvatarMeshBuilder::Side AvatarMeshBuilder::Sides[6] = {
    {&BoxUv::Front, Forward, -Right, -Up}, {&BoxUv::Back, -Forward, Right, -Up}, {&BoxUv::Right, Right, Forward, -Up},
    {&BoxUv::Left, -Right, -Forward, -Up}, {&BoxUv::Top, Up, Right, -Forward},   {&BoxUv::Bottom, -Up, -Right, -Forward}};

namespace
{

/// Where a point of a face lies on the texture, whose v counts from below: fractions of the face from its upper left corner.
Vec2 SkinUv(const SkinFace& face, float right, float down)
{
    constexpr auto Size = static_cast<float>(PixelSkin::Size);
    // A little inside, or edges would show the face next door.
    const auto along = [](int from, int length, float part)
    { return static_cast<float>(from) + std::clamp(part * static_cast<float>(length), 0.25f, static_cast<float>(length) - 0.25f); };
    // With X 8 and W 8, a `right` of 0 lands on texel 8.25 and a `right` of 1 on 15.75. Down is
    // subtracted from 1 because faces count their rows from the top.
    return {along(face.X, face.W, right) / Size, 1.0f - along(face.Y, face.H, down) / Size};
}

}

AvatarMeshBuilder::AvatarMeshBuilder(std::span<const Vec3> rest) : _rest(rest.begin(), rest.end())
{
    constexpr size_t Corners = 1024;    // of a figure in a rich costume
    _data.Clear(SlotCount);
    _data.Positions.reserve(Corners);
    _data.Normals.reserve(Corners);
    _data.Uvs.reserve(Corners);
    _data.Bones.reserve(Corners);
    _data.Triangles[Matte].reserve(2 * Corners);
}

AvatarMeshBuilder& AvatarMeshBuilder::On(int bone, int slot)
{
    _bone = bone;
    // A slot out of range lands on the nearest one, so Triangle can index its list unchecked. The
    // bone isn't looked at until Add needs its rest place.
    _slot = std::clamp<int>(slot, Matte, Glow);
    return *this;
}

uint32_t AvatarMeshBuilder::Add(const Vec3& local, const Vec3& normal, const Vec2& uv, int bone)
{
    // This comes first because `at` throws for a bone without a rest place, and the four arrays
    // are then still equally long. The place is measured from the current bone even if the corner
    // follows another, which lets Limb and Joint split a shape without moving anything.
    _data.Positions.push_back(_rest.at(static_cast<size_t>(_bone)) + local);
    _data.Normals.push_back(Normalize(normal));
    _data.Uvs.push_back(uv);
    _data.Bones.push_back(static_cast<uint8_t>(bone));
    return static_cast<uint32_t>(_data.Positions.size() - 1);
}

void AvatarMeshBuilder::Triangle(uint32_t a, uint32_t b, uint32_t c)
{
    _data.Triangles[static_cast<size_t>(_slot)].insert(_data.Triangles[static_cast<size_t>(_slot)].end(), {a, b, c});
}

void AvatarMeshBuilder::Quad(uint32_t a, uint32_t b, uint32_t c, uint32_t d)
{
    Triangle(a, b, c);
    Triangle(b, d, c);
}

void AvatarMeshBuilder::Grid(uint32_t start, int rows, int cols)
{
    const auto at = [&](int row, int col) { return start + static_cast<uint32_t>(row * (cols + 1) + col); };

    // Which way round its triangles go, asked of the first cell from the middle on that has an area: poles have none.
    bool flipped = false;
    for (int i = 0; i < rows * cols; ++i)
    {
        // Starts in the middle and wraps around, so that all cells get their turn: with 4 rows and
        // 8 columns the first is row 2, column 4. The answer holds for the whole grid, and if no
        // cell has an area nothing is flipped.
        const int row = (rows / 2 + i / cols) % rows, col = (cols / 2 + i) % cols;
        const uint32_t corner = at(row, col), right = at(row, col + 1), down = at(row + 1, col);
        const auto& p = _data.Positions;
        const Vec3 facing = glm::cross(p[right] - p[corner], p[down] - p[corner]);
        if (glm::dot(facing, facing) < 1e-14f)
            continue;
        flipped = glm::dot(facing, _data.Normals[corner] + _data.Normals[right] + _data.Normals[down]) < 0.0f;
        break;
    }

    for (int row = 0; row < rows; ++row)
        for (int col = 0; col < cols; ++col)
        {
            const uint32_t corner = at(row, col), right = at(row, col + 1), down = at(row + 1, col), across = at(row + 1, col + 1);
            Triangle(corner, flipped ? down : right, flipped ? right : down);
            Triangle(right, flipped ? down : across, flipped ? across : down);
        }
}

AvatarMeshBuilder::Panel AvatarMeshBuilder::Face(const Block& block, const Side& side, const SkinFace& picture, int bone, float from,
                                                 float to)
{
    // The box is thought of as a smaller one, `inner`, with a skin `Round` thick around it.
    // `Round` mustn't exceed the smallest half size, or `inner` turns negative and the clamp below
    // loses its meaning.
    const Vec3 &half = block.Half, inner = half - Vec3(block.Round);
    const bool isRound = block.Round > 0.0f;
    // A face 0.5 wide with edges of 0.05 gives 0.1, so its flat part shows the picture from 0.1 to
    // 0.9 and the strips beside it show the rest.
    const float roundRight = block.Round / (2 * std::abs(glm::dot(side.Right, half)));    // as fractions of the face
    const float roundDown = block.Round / (2 * std::abs(glm::dot(side.Down, half)));
    Panel panel;
    for (int i = 0; i < 4; ++i)
    {
        const float right = static_cast<float>(i % 2), down = i < 2 ? from : to;
        // Where a face is cut its picture ends just short of the line: on a pixel's very border either neighbour shows by chance.
        const float pictureDown = down + (i < 2 && from > 0.0f ? 0.002f : i >= 2 && to < 1.0f ? -0.002f : 0.0f);
        const Vec3 sharp = (side.Out + side.Right * (2 * right - 1) + side.Down * (2 * down - 1)) * half;
        const Vec3 core = glm::clamp(sharp, -inner, inner);
        const auto add = [&](const Vec3& normal, float uvRight, float uvDown)
        {
            const Vec3 place = block.Center + block.Rot * (core + normal * block.Round);
            return Add(place, block.Rot * normal, SkinUv(picture, uvRight, uvDown), bone);
        };
        panel.Flat[i] = add(side.Out, std::clamp(right, roundRight, 1 - roundRight), std::clamp(pictureDown, roundDown, 1 - roundDown));
        // The normal runs from the inner box to the sharp corner, so the three faces that meet in
        // a corner get the same place and normal there and close without a seam. Without rounding
        // that vector would be zero and have no direction, so the flat corner's index serves
        // again.
        panel.Edge[i] = isRound ? add(Normalize(sharp - core), right, pictureDown) : panel.Flat[i];
    }
    const auto& [edge, flat] = panel;
    Quad(flat[0], flat[1], flat[2], flat[3]);
    if (isRound)
    {
        Quad(edge[0], flat[0], edge[2], flat[2]);
        Quad(flat[1], edge[1], flat[3], edge[3]);
        // A cut end gets no strip, as the other half of the limb continues there.
        if (from == 0.0f)
            Quad(edge[0], edge[1], flat[0], flat[1]);
        if (to == 1.0f)
            Quad(flat[2], flat[3], edge[2], edge[3]);
    }
    return panel;
}

void AvatarMeshBuilder::Box(const Vec3& center, const Vec3& size, const BoxUv& uv, const Quat& rot, float round)
{
    // A sharp box takes 24 corners and 12 triangles, a rounded one 48 and 60.
    for (const Side& side : Sides)
        Face({center, size * 0.5f, rot, round}, side, uv.*side.Picture, _bone);
}

void AvatarMeshBuilder::Limb(const Vec3& center, const Vec3& size, const BoxUv& uv, float round, int nextBone)
{
    const Block block{center, size * 0.5f, NoRotation, round};
    const float joint = _rest.at(static_cast<size_t>(nextBone)).y - _rest.at(static_cast<size_t>(_bone)).y;
    // How far down the box the next bone sits: with the top at 0, a height of 0.4 and the joint at
    // -0.15 it is 0.375. The joint must lie between the rounded ends, or the two halves don't meet
    // in a straight line.
    const float cut = (center.y + size.y * 0.5f - joint) / size.y;
    for (const Side& side : Sides)
    {
        const SkinFace& picture = uv.*side.Picture;
        if (side.Out.y != 0.0f)
        {
            Face(block, side, picture, side.Out.y > 0.0f ? _bone : nextBone);
            continue;
        }
        const Panel upper = Face(block, side, picture, _bone, 0.0f, cut), lower = Face(block, side, picture, nextBone, cut, 1.0f);
        // Both end in the same line. Bending opens the outside: what lies between them there has no area until then, and where
        // they close instead it turns its back.
        Quad(upper.Edge[2], upper.Flat[2], lower.Edge[0], lower.Flat[0]);
        Quad(upper.Flat[3], upper.Edge[3], lower.Flat[1], lower.Edge[1]);
        if (side.Out.z != 0.0f)
            Quad(upper.Flat[2], upper.Flat[3], lower.Flat[0], lower.Flat[1]);
        else
        {
            // Bending about the x axis opens a side on one half of the line and closes it on the
            // other. A corner in the middle gives each half its own wedge; one quad across both
            // would cross over itself.
            const uint32_t pivot = Add({center.x + side.Out.x * size.x * 0.5f, joint, center.z}, side.Out, SkinUv(picture, 0.5f, cut));
            Triangle(upper.Flat[2], pivot, lower.Flat[0]);
            Triangle(upper.Flat[3], lower.Flat[1], pivot);
        }
    }
}

void AvatarMeshBuilder::Joint(const Vec3& center, const Vec2& size, const SkinFace& colors, int nextBone)
{
    const Vec2 uv = SkinUv(colors, 0.5f, 0.5f);
    for (const Side& side : Sides)
    {
        if (side.Out.y != 0.0f)
            continue;
        // Three corners on the current bone and three at the same places on the next, so the strip
        // has no height until that one turns. The middle pair lets the two halves of a side open
        // and close separately.
        uint32_t corners[6];
        for (int i = 0; i < 6; ++i)
        {
            const Vec3 way = side.Out + side.Right * static_cast<float>(i % 3 - 1);
            corners[i] = Add(center + way * Vec3{size.x, 0.0f, size.y} * 0.5f, side.Out, uv, i < 3 ? _bone : nextBone);
        }
        Quad(corners[0], corners[1], corners[3], corners[4]);
        Quad(corners[1], corners[2], corners[4], corners[5]);
    }
}

int AvatarMeshBuilder::TriangleCount() const
{
    size_t corners = 0;
    for (const auto& triangles : _data.Triangles)
        corners += triangles.size();
    return static_cast<int>(corners / 3);
}

int AvatarMeshBuilder::MaterialCount() const
{
    return static_cast<int>(std::ranges::count_if(_data.Triangles, [](const auto& triangles) { return !triangles.empty(); }));
}

Bounds AvatarMeshBuilder::Extent() const
{
    return _data.Positions.empty() ? Bounds{Zero, Zero} : _data.FindBounds();
}

AvatarFigure AvatarMeshBuilder::Finish(const std::shared_ptr<Material>& matte, const std::shared_ptr<Material>& shiny,
                                       const std::shared_ptr<Material>& glow)
{
    AvatarFigure figure;
    const std::shared_ptr<Material>* const materials[SlotCount] = {&matte, &shiny, &glow};
    // Materials are picked before the empty lists go, and both keep the order of the slots, so
    // that list and material still match. With just Matte and Glow in use, Glow moves from 2 to 1
    // in both.
    for (size_t slot = 0; slot < SlotCount; ++slot)
        if (!_data.Triangles[slot].empty())
            figure.Materials.push_back(*materials[slot]);
    std::erase_if(_data.Triangles, [](const auto& triangles) { return triangles.empty(); });
    // Bones stand unturned at rest, so moving back by the rest place is the whole way from the
    // figure's space into the bone's. Unused bones get one too, because corners refer to bones by
    // number.
    for (const Vec3& rest : _rest)
        _data.BindPoses.push_back(Compose(-rest, NoRotation, One));
    figure.Mesh = MakeMesh("Avatar", std::exchange(_data, {}));
    return figure;
}

}
