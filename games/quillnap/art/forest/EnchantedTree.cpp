/*
 * Builds the great tree in two layers that must fit on each other: a base with trunk, roots,
 * canopy, vines and pods, and glowing meshes that are laid over it. Both layers take their places
 * from the same tables and helpers, such as the canopy list, VineOf and Rune. Moving a part there
 * moves it in both. The glowing copies are a little larger or stand further out, so that they
 * cover the plain ones. No seed is passed in, since the hashes use fixed numbers.
 */
#include "games/quillnap/art/forest/ForestParts.h"

// The one great tree of the forest. All trees of the game are the same, so that what lights up on it fits.
namespace Zuvo::Games::Quillnap::ForestModels
{

using namespace Platform;

namespace
{

constexpr int Roots = 7, Vines = 10, Runes = 6;
// Each entry must stay below Roots, and other code that walks the pods counts on three of them.
constexpr std::array<int, 3> PodRoots{1, 3, 5};    // pods grow where these roots end
constexpr float PodDistance = 6.15f;

struct LeafMass
{
    Vec3 At, Size;
    uint32_t Colour;
};
constexpr uint32_t LeafDark = 0x2A5E4C;
constexpr LeafMass Canopy[] = {
    {{0, 15.6f, 0}, {11, 6, 11}, Leaf},
    {{5.6f, 13.6f, 1.4f}, {7.5f, 5, 7}, Leaf2},
    {{-5.2f, 14, -1.2f}, {7, 5, 7.5f}, LeafDark},
    {{1.4f, 14.2f, 6}, {7, 4.8f, 7}, Leaf},
    {{-1.6f, 14.4f, -6}, {7, 4.8f, 7}, Leaf2},
    {{4.6f, 16.6f, -4.2f}, {6, 4.2f, 6}, LeafDark},
    {{-4.6f, 16.8f, 4.2f}, {6, 4.2f, 6}, Leaf},
    {{0.4f, 18.6f, 0.2f}, {6.5f, 4, 6.5f}, Leaf2},
};

// Shared by the roots and the pods, which keeps a pod in line with its root. Root 1 stands at 2 *
// Pi / 7 + 0.35, about 1.25 radians.
float RootAngle(int root) { return root * 2 * Pi / Roots + 0.35f; }

struct Vine
{
    Vec3 Top;
    float Length;
};
// Works the vine out afresh from its number, so the base and the bloom get the same top and length
// without storing them.
Vine VineOf(int i)
{
    const uint32_t hash = ArtHash::Of(i, 13, 431);
    return {Around(0.2f * Pi * i + 0.2f * Sway(hash, 0), 5.6f + 1.5f * Chance(hash, 1), 12.6f), 2.2f + 2.4f * Chance(hash, 2)};
}

/// A diamond with three rays, flat on every other face of the lower trunk.
void Rune(const ModelFrame& tree, int i, float lift, uint32_t colour, int slot)
{
    // The cosine of 15 degrees: the middle of a flat face lies nearer to the axis than the corners
    // do.
    constexpr float FaceIn = 0.9659258f;    // of a twelve-sided trunk
    // A face is Pi / 6 wide, so 2 * i takes every other one and 0.5 its middle. At up = 1.9 the
    // corner radius is 3 - 0.1625 = 2.8375 and the face lies at about 2.74, to which the lift is
    // added.
    const float angle = (2 * i + 0.5f) * Pi / 6 + 0.1f, up = 1.9f + 0.25f * (i % 2);
    const ModelFrame rune = tree.Part(Around(angle, (3 - 0.65f * up / 7.6f) * FaceIn + lift, up), LookRotation(Around(angle, 1)));
    rune.Box(Zero, {0.18f, 0.18f, 0.05f}, Euler(0, 0, 45), colour, slot);
    for (int ray = 0; ray < 3; ++ray)
    {
        const Quat turn = Euler(0, 0, 20 * i + 120 * ray);
        rune.Box(turn * Vec3(0, 0.36f, 0), {0.07f, 0.26f, 0.05f}, turn, colour, slot);
    }
}

void Pod(const ModelFrame& pod)
{
    pod.Prism(Zero, 0.08f, 0.06f, 0.5f, 6, MossDark, Lit, false);
    pod.Ball({0, 0.8f, 0}, {0.52f, 0.72f, 0.52f}, 0x7FA86A);
    for (const float s : Sides)
        pod.Box({0.2f * s, 0.5f, 0}, {0.34f, 0.04f, 0.16f}, Euler(0, 0, 25 * s), Moss);
}

void Root(const ModelFrame& tree, int i)
{
    // Both sticks use the same knee, so the root bends there without a gap. It ends at 5.9 and
    // slightly below the ground, just short of PodDistance.
    const Vec3 way = Around(RootAngle(i), 1), knee = way * 4.2f + Vec3(0, 0.3f, 0);
    Stick(tree, way * 2.4f + Vec3(0, 0.75f, 0), knee, 0.75f, Bark);
    Stick(tree, knee, way * 5.9f - Vec3(0, 0.1f, 0), 0.48f, i % 2 ? Bark : BarkDark);
    tree.Box(way * 3.3f + Vec3(0, 0.9f, 0), {0.5f, 0.08f, 1.2f}, LookRotation(way) * Euler(14, 0, 0), Moss);
}

}

// Relative to the foot of the tree. A number out of range gives the first or the last pod.
Vec3 PodAt(int pod) { return Around(RootAngle(PodRoots[std::clamp(pod, 0, static_cast<int>(PodRoots.size()) - 1)]), PodDistance); }
Vec3 CanopyAt(int mass) { return Canopy[std::clamp(mass, 0, static_cast<int>(std::size(Canopy)) - 1)].At; }

void EnchantedTreeBase(PaletteMesh& mesh, const Vec3& at)
{
    const ModelFrame tree{mesh, at};
    tree.Prism(Zero, 3, 2.35f, 7.6f, 12, Bark, Lit, false, 0.1f);
    // Starts 0.1 below the top of the lower trunk with the same radius of 2.35, so that no slit
    // shows between the two.
    tree.Prism({0, 7.5f, 0}, 2.35f, 1.6f, 4.6f, 12, BarkDark, Lit, false, 0.1f);
    for (int i = 0; i < 6; ++i)
    {
        // Pi / 4 puts the ribs on the middle of the faces that the runes leave free: runes stand
        // at 15, 75, 135 degrees and so on, ribs at 45, 105, 165, before the shared 0.1.
        const float angle = i * Pi / 3 + 0.1f + Pi / 4;
        tree.Box(Around(angle, 2.62f, 4.2f), {0.55f, 8.4f, 0.5f}, LookRotation(Around(angle, 1)) * Euler(-4.5f, 0, 0), BarkDark);
    }
    for (int i = 0; i < Roots; ++i)
        Root(tree, i);
    // Branches go to masses 1 to 5 only, so the order of the canopy list matters. They stop inside
    // the leaves: for mass 1 the end is (4.48, 12.4, 1.12).
    for (size_t i = 1; i < 6; ++i)
        Stick(tree, {0, 11.4f, 0}, Canopy[i].At * Vec3(0.8f, 1, 0.8f) - Vec3(0, 1.2f, 0), 0.95f, BarkDark);
    for (size_t i = 0; i < std::size(Canopy); ++i)
        tree.Ball(Canopy[i].At, Canopy[i].Size, Euler(0, 40 * i, 0), Canopy[i].Colour);
    for (int i = 0; i < Vines; ++i)
    {
        const Vine vine = VineOf(i);
        // Runs from 0.8 above the top, hidden in the leaves, down to exactly the vine's length
        // below it, where the gem hangs.
        tree.Box(vine.Top - Vec3(0, vine.Length / 2 - 0.4f, 0), {0.12f, vine.Length + 0.8f, 0.12f}, i % 2 ? Moss : MossDark);
        Gem(tree, vine.Top - Vec3(0, vine.Length + 0.15f, 0), 0.3f, i % 2 ? Gold : Mint, Glow);
    }
    constexpr int Shelves = 16;
    for (int i = 0; i < Shelves; ++i)    // glowing fungi wind up the trunk
    {
        const float angle = 0.62f * i, up = 2.9f + 0.45f * i, wide = 0.9f - 0.02f * i;
        // Follows the taper of whichever trunk piece is at this height, and must change with the
        // two prisms above. Shelf 10 at 7.4 gets 2.37 from the lower one, shelf 11 at 7.85 gets
        // 2.29 from the upper.
        const float trunk = up < 7.6f ? 3 - 0.65f * up / 7.6f : 2.35f - 0.75f * (up - 7.5f) / 4.6f;
        tree.Prism(Around(angle, trunk, up), 0.35f * wide, 0.55f * wide, 0.16f, 6, i % 3 == 0 ? Sky : i % 3 == 1 ? Mint : Lilac, Glow);
    }
    for (int i = 0; i < Runes; ++i)
        Rune(tree, i, 0.03f, BarkPale, Lit);
    for (size_t i = 0; i < PodRoots.size(); ++i)
        Pod(tree.Part(PodAt(i)));
}

PaletteMesh BuildPodLit(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // Has the same centre as the ball in Pod but is 0.04 larger across, so it hides the dull one
    // when placed at the same spot.
    m.Ball({0, 0.8f, 0}, {0.56f, 0.76f, 0.56f}, Gold, Glow);
    m.Prism({0, 1.12f, 0}, 0.14f, 0, 0.16f, 6, 0xFFF8E0, Glow);
    return m;
}

PaletteMesh BuildTreeBloom(EggArtKit& kit)
{
    constexpr uint32_t Blossoms[] = {Rose, Lilac, 0xFFF6FA, Mint};
    constexpr int PerMass = 8;
    PaletteMesh m(kit);
    const ModelFrame tree{m};
    // The lift of 0.07 puts these in front of the pale runes of the base, which have 0.03.
    for (int i = 0; i < Runes; ++i)
        Rune(tree, i, 0.07f, Mint, Glow);
    for (size_t i = 0; i < std::size(Canopy); ++i)
        for (int j = 0; j < PerMass; ++j)
        {
            const uint32_t hash = ArtHash::Of(i, j, 433);
            // Starts at -0.35, so few blossoms sit on the underside of a mass. The square root
            // below keeps the direction at length one.
            const float up = 0.9f * Chance(hash, 0) - 0.35f;
            const Vec3 way = Around(2 * Pi * (j + Chance(hash, 1)) / PerMass, std::sqrt(1 - up * up), up);
            // Sizes are full widths, so 0.5 would be the surface itself and 0.505 lies just
            // outside it.
            Gem(m, Canopy[i].At + way * Canopy[i].Size * 0.505f, 0.55f + 0.35f * Chance(hash, 2), Blossoms[(i + j) % 4], Glow);
        }
    for (int i = 0; i < Vines; ++i)
    {
        const Vine vine = VineOf(i);
        // Sits on the same point as the gem of the base and swallows it, being 0.4 instead of 0.3.
        Gem(m, vine.Top - Vec3(0, vine.Length + 0.15f, 0), 0.4f, Blossoms[i % 4], Glow);
    }
    m.Ring({0, 0.05f, 0}, 6.4f, 6.9f, 1, 40, Mint, Glow);
    return m;
}

}
