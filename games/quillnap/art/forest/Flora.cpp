/*
 * Builds the smaller growth of the forest, from glowing trees and crystals to ferns, toadstools
 * and boulders, and tells where lamps belong on those props that shine. The builders append to a
 * shared mesh at a given place and scale. Variation comes from the hash passed in, from which
 * several of them draw a further hash for each part. Lamp places are kept apart from the meshes,
 * so their heights have to be changed along with the models.
 */
#include "games/quillnap/art/forest/ForestParts.h"

namespace Zuvo::Games::Quillnap::ForestModels
{

using namespace Platform;

// Does nothing for kinds without a lamp. The lantern may be empty, which shine checks, so callers
// can pass none.
void ForestLights(const Logic::Prop& prop, const Vec3& at, const LanternSpot& lantern)
{
    const auto shine = [&](const Vec3& place)
    {
        if (lantern)
            lantern(at + place, LampKind::Ghost);
    };
    switch (prop.Kind)
    {
    // The height grows with the prop's scale because the tree is built with that scale too. The
    // shrine below has a fixed height.
    case PropKind::GlowTree: return shine({0, 2.7f * prop.Scale, 0});
    case PropKind::CrystalTree: return shine({0, 3.4f * prop.Scale, 0});
    case PropKind::EnchantShrine: return shine({0, 1.9f, 0});
    case PropKind::EnchantedTree:
        // Pulls the lamp in towards the trunk, from 6.15 to 4.92, and lifts it 3.5 above the pod's
        // foot. PodAt clamps, so a larger count would only repeat the last pod.
        for (int pod = 0; pod < 3; ++pod)
            shine(PodAt(pod) * 0.8f + Vec3(0, 3.5f, 0));
        return;
    default: return;
    }
}

void GlowTree(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& yaw, uint32_t hash)
{
    const ModelFrame tree{mesh, at, yaw, scale};
    tree.Prism(Zero, 0.42f, 0.3f, 3.5f, 8, Euler(0, 0, 3), Bark, Lit, false, 0.2f);
    for (int i = 0; i < 3; ++i)
    {
        // 2.1 radians is roughly a third of a turn. The random part is the same for all three
        // roots, so it turns them together and keeps their spacing.
        const float angle = 2.1f * i + 2 * Chance(hash, 0);
        tree.Box(Around(angle, 0.45f, 0.18f), {0.28f, 0.36f, 0.75f}, LookRotation(Around(angle, 1)) * Euler(25, 0, 0), BarkDark);
    }
    tree.Ball({0, 4.4f, 0}, {4.2f, 2.8f, 4}, Vary(Leaf, hash));
    tree.Ball({0.9f, 5.5f, -0.3f}, {2.8f, 2.1f, 2.7f}, Vary(Leaf2, hash >> 3));
    for (int i = 0; i < 4; ++i)    // fruits of light
    {
        // The low 16 bits keep the number small and positive, while the index gives each fruit its
        // own hash.
        const uint32_t own = ArtHash::Of(hash & 0xFFFF, i, 401);
        const float length = 0.35f + 0.45f * Chance(own, 0);
        // Steps of 1.57 give each fruit about a quarter of the crown, and the random part moves it
        // within that quarter.
        const Vec3 top = Around(1.57f * i + 0.8f * Chance(own, 1), 1.1f + 0.6f * Chance(own, 2), 3.4f);
        tree.Box(top - Vec3(0, length / 2, 0), {0.04f, length, 0.04f}, MossDark);
        Gem(tree, top - Vec3(0, length + 0.12f, 0), 0.32f, own & 1 ? Gold : Mint, Glow);
    }
}

void CrystalTree(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& yaw, uint32_t hash)
{
    constexpr uint32_t Crystals[] = {Sky, Lilac, Mint};
    const ModelFrame tree{mesh, at, yaw, scale};
    tree.Disc({0, 0.02f, 0}, 1, 0.9f, 8, 0xB8B0D8);
    tree.Prism(Zero, 0.3f, 0.2f, 2.3f, 6, 0xC9B8F0, Lit, true, 0.3f);
    for (int i = 0; i < 5; ++i)
    {
        const uint32_t own = ArtHash::Of(hash & 0xFFFF, i, 409);
        // Spire 0 is the leader: it leans little, from 4 degrees on, and is 1.3 times as long. The
        // others start at 18 degrees.
        const float tilt = i == 0 ? 4 + 12 * Chance(own, 0) : 18 + 20 * Chance(own, 0), length = 1.1f * (1 + Chance(own, 1)) * (i == 0 ? 1.3f : 1);
        // The tilt is applied first and the turn after it, so the spires fan out around the trunk
        // 72 degrees apart.
        const Quat way = Euler(0, 72 * i + 30 * Chance(own, 2), 0) * Euler(tilt, 0, 0);
        const ModelFrame spire = tree.Part({0, 2.1f, 0}, way);
        // Its foot is lit: light and shade make the crystal readable.
        spire.Prism(Zero, 0.1f, 0.2f, 0.3f * length, 5, Palette::Shade(Crystals[(hash + i) % 3], 0.8f), Lit, false);
        // Takes over at 0.3 of the length with the radius of 0.2 at which the foot ends, so both
        // read as one crystal.
        spire.Prism({0, 0.3f * length, 0}, 0.2f, 0, 0.7f * length, 5, Crystals[(hash + i) % 3], Glow, false);
    }
    for (int i = 0; i < 3; ++i)
    {
        const uint32_t own = ArtHash::Of(hash & 0xFFFF, i, 419);
        tree.Prism(Around(2 * Pi * Chance(own, 0), 0.6f), 0.09f, 0, 0.35f + 0.3f * Chance(own, 1), 5, Euler(22 * Sway(own, 2), 0, 22 * Sway(own, 3)),
                   Crystals[i], Glow, false);
    }
}

// Takes the yaw in degrees, as each of the five fronds adds its own 72 degree step to it.
void GlowFern(PaletteMesh& mesh, const Vec3& at, float scale, float yawDegrees, uint32_t hash)
{
    for (int i = 0; i < 5; ++i)
    {
        const ModelFrame frond{mesh, at, Euler(0, 72 * i + yawDegrees, 0), scale};
        frond.Box({0, 0.22f, 0.34f}, {0.14f, 0.03f, 0.72f}, Euler(-28, 0, 0), Vary(0x3F8A4A, hash));
        frond.Box({0, 0.42f, 0.7f}, {0.08f, 0.04f, 0.16f}, Euler(-10, 0, 0), hash & 4 ? Sky : Mint, Glow);
    }
}

void Toadstool(PaletteMesh& mesh, const Vec3& at, float scale, int index, uint32_t hash)
{
    // The hash sets only how many stools there are. Their size, place and colour come from the
    // index, so equal indices look alike even with different hashes.
    for (int i = 0; i < (hash & 1 ? 3 : 2); ++i)
    {
        const uint32_t own = ArtHash::Of(index, i, 421);
        const bool violet = own & 2;
        const float size = (0.8f + 0.6f * Chance(own, 0)) * scale * (i == 0 ? 1.3f : 1);
        // The offset uses the group's scale rather than the stool's own size, so the larger first
        // stool is not pushed further out.
        const ModelFrame stool{mesh, at + Vec3(Sway(own, 1), 0, Sway(own, 2)) * 0.45f * scale, NoRotation, size};
        stool.Prism(Zero, 0.065f, 0.055f, 0.36f, 6, 0xE8E2D6, Lit, false);
        stool.Prism({0, 0.34f, 0}, 0.32f, 0.07f, 0.2f, 8, violet ? 0x6A5ACD : 0x2F8A86);
        for (int spot = 0; spot < 3; ++spot)
        {
            const float angle = 2.1f * spot + 2 * Chance(own, 3);
            // The cap falls 0.2 over a width of 0.25, a slope of about 38 degrees. The spot is
            // tipped by that first and then turned to its place around the cap.
            stool.Box(Around(angle, 0.2f, 0.445f), {0.08f, 0.03f, 0.08f}, Euler(0, -angle * RadToDeg, 0) * Euler(0, 0, -38),
                      violet ? Mint : Sky, Glow);
        }
    }
}

void MossBoulder(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& yaw, uint32_t hash)
{
    const ModelFrame rock{mesh, at, yaw, scale};
    constexpr Vec3 Half{1.4f, 0.95f, 1.2f}, Middle{0, 0.55f, 0};
    rock.Ball(Middle, Half * 2.0f, Vary(0x6E7A70, hash));
    // Smaller than the rock but 0.2 higher. Before the tilt its top is at 1.56 against 1.5 for the
    // stone, so moss covers the top and bare rock shows below.
    rock.Ball(Middle + Vec3(0, 0.2f, 0), {2.72f, 1.62f, 2.32f}, Euler(9, 0, -7), Vary(Moss, hash >> 3));
    for (int i = 0; i < 3; ++i)    // lichen shines on its sides
    {
        const float angle = 2.2f * i + 2 * Chance(hash, 0), up = 0.12f * i - 0.25f;
        const Vec3 way = Around(angle, std::sqrt(1 - up * up), up);
        // Dividing by the half sizes gives the normal of a stretched ball, so the patch lies flat.
        // The plain direction would tilt it wherever the three sizes differ.
        rock.Box(Middle + way * Half, {0.34f, 0.22f, 0.08f}, LookRotation(way / Half), i == 1 ? Sky : Mint, Glow);
    }
}

}
