#pragma once

#include <optional>

#include "games/quillnap/art/EggModels.h"
#include "games/quillnap/art/pets/PetPaint.h"

namespace Zuvo::Games::Quillnap::PetModels
{

inline constexpr int Lit = PaletteMesh::Lit, Glow = PaletteMesh::Glow;
/// Left, then right.
inline constexpr std::array<float, 2> Sides{-1, 1};

inline Quat Pitch(float degrees) { return Euler(degrees, 0, 0); }
inline Quat Yaw(float degrees) { return Euler(0, degrees, 0); }
inline Quat Roll(float degrees) { return Euler(0, 0, degrees); }
/// A cube turned like this stands on a corner.
inline Quat OnCorner(float yaw = 0) { return Euler(45, yaw, 45); }

/// Where a part of the body lies.
struct Frame
{
    Vec3 Centre{0.0f}, Size{0.0f};

    /// In the middle of its upper side, or just above.
    Vec3 Top(float lift = 0) const { return Centre + Vec3(0, Size.y / 2 + lift, 0); }
};

/// A pet while it is being built. Its parts take their colours in the order they are added, so that order is part of a rainbow
/// pet's look.
class PetParts : public PetPaint
{
public:
    /// `legs` collects what the legs of a mount turn about.
    PetParts(PaletteMesh& mesh, const Species& species, Quillnap::Mutation mutation, std::vector<Vec3>* legs = nullptr)
        : PetPaint(species, mutation), Mesh(mesh), Kind(species), Mutation(mutation), _legs(legs)
    {
    }

    PaletteMesh& Mesh;    ///< Takes colours as they are.
    const Species& Kind;
    const Quillnap::Mutation Mutation;

    template <typename... Ids>
    bool Is(Ids... ids) const
    {
        return ((Kind.Id == ids) || ...);
    }

    // What mutations dress and riders sit on. Sizes are whole extents.
    Frame Torso{{0, 0.25f, 0}, {0.3f, 0.25f, 0.4f}};
    std::optional<Frame> Head;
    struct EyeSpot
    {
        Vec3 At;    ///< The right eye's place; the left one mirrors it.
        float Size;
    };
    std::optional<EyeSpot> EyeFrame;
    const Frame& HeadOrTorso() const { return Head ? *Head : Torso; }

    /// What is added from here on belongs to a leg that hangs from `top`.
    void LegOn(const Vec3& top);
    void LegOff();

    // Solids. Thick boxes have their edges planed off.
    Frame Box(const Vec3& centre, const Vec3& size, Paint colour, int slot = Lit) { return Box(centre, size, NoRotation, colour, slot); }
    Frame Box(const Vec3& centre, const Vec3& size, const Quat& turn, Paint colour, int slot = Lit);
    Frame Ball(const Vec3& centre, const Vec3& size, Paint colour, int slot = Lit);
    void Prism(const Vec3& base, float bottomRadius, float topRadius, float height, int sides, Paint colour, int slot = Lit)
    {
        Prism(base, bottomRadius, topRadius, height, sides, NoRotation, colour, slot);
    }
    void Prism(const Vec3& base, float bottomRadius, float topRadius, float height, int sides, const Quat& turn, Paint colour,
               int slot = Lit, bool caps = true);
    void Disc(const Vec3& centre, float radiusX, float radiusZ, int sides, Paint colour, int slot = Lit, float phase = 0);
    void Stick(const Vec3& from, const Vec3& to, float thickness, Paint colour, int slot = Lit);
    void Gem(const Vec3& centre, float height, Paint colour, int slot = Lit);

    // Ornaments
    void Eyes(float x, float y, float z, float size);
    /// On the front of a ball, at x and y.
    void RoundEyes(const Frame& ball, float x, float y, float size);
    void Sticker(const Frame& ball, float x, float y, const Vec2& size, Paint colour, int slot = Lit);
    /// Shine in the accent colour.
    void GlowingEyes(const Vec3& right, const Vec3& size);
    void Halo(const Vec3& centre, float across);
    void Note(const Vec3& at, float size, Paint colour);
    void Gear(const Vec3& centre, float radius, const Quat& turn, Paint colour);

private:
    std::vector<Vec3>* _legs;
};

// Glowing marks in colours as they are. They face along +z before they are turned.
void Zigzag(PaletteMesh& mesh, Vec3 from, const Vec3& direction, float length, const Quat& facing, Paint colour);
void Sparkle(PaletteMesh& mesh, const Vec3& at, float size, const Quat& turn, Paint colour);

// The families
void Bird(PetParts& pet);
void Small(PetParts& pet);
void Hoofed(PetParts& pet);
void Big(PetParts& pet);
void Reptile(PetParts& pet);
void Bug(PetParts& pet);
void Spirit(PetParts& pet);
void Fish(PetParts& pet);
// Pets that are built like no other
void TitanBot(PetParts& pet);
void StormGolem(PetParts& pet);
/// False for all the rest.
bool OneOfAKind(PetParts& pet);

/// What a mutation adds to a finished pet.
void Dress(PetParts& pet);

}
