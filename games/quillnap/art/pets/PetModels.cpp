/*
 * Turns a species and a mutation into a pet's mesh, and gives the proportions and movement of each
 * family. Both public builders set up a PetParts and run the same steps: shape the body, dress it,
 * then move ghostly pets to another slot. A mount also hands back its leg pivots, saddle point and
 * back width.
 */
#include "games/quillnap/art/pets/PetParts.h"

namespace Zuvo::Games::Quillnap::PetModels
{

using namespace Platform;

namespace
{

struct Manner
{
    float Height, Pace, Hop;
    bool Floats;
};

Manner Of(Family family)
{
    switch (family)
    {
    case Family::Bird: return {0.64f, 0.85f, 0.06f, false};
    case Family::Small: return {0.64f, 1.15f, 0.1f, false};
    case Family::Hoofed: return {1, 1, 0.035f, false};
    case Family::Big: return {1.32f, 0.7f, 0.04f, false};
    case Family::Reptile: return {0.42f, 0.55f, 0.015f, false};
    case Family::Bug: return {0.46f, 0.5f, 0.015f, false};
    case Family::Spirit: return {0.85f, 0.8f, 0.015f, true};
    case Family::Fish: return {0.52f, 0.65f, 0.015f, true};
    }
    // Catches a value that matches no case.
    return {0.64f, 0.85f, 0.015f, false};
}

void Shape(PetParts& pet)
{
    if (OneOfAKind(pet))
        return;
    switch (pet.Kind.Family)
    {
    case Family::Bird: return Bird(pet);
    case Family::Small: return Small(pet);
    case Family::Hoofed: return Hoofed(pet);
    case Family::Big: return Big(pet);
    case Family::Reptile: return Reptile(pet);
    case Family::Bug: return Bug(pet);
    case Family::Spirit: return Spirit(pet);
    default: return Fish(pet);
    }
}

void Build(PetParts& pet)
{
    Shape(pet);
    Dress(pet);
    // Comes last so that it also covers what Dress has added to Lit.
    if (Ghostly(pet.Kind, pet.Mutation))
        pet.Mesh.MoveSlot(Lit, PaletteMesh::Ghost);
}

}

void Build(PaletteMesh& mesh, const Species& species, Mutation mutation)
{
    PetParts pet(mesh, species, mutation);
    Build(pet);
}

MountFrame BuildMount(PaletteMesh& skinned, const Species& species, Mutation mutation)
{
    MountFrame mount;
    // LegOn appends its pivots here: entry i belongs to bone i + 1, as bone 0 is the rest of the
    // body.
    PetParts pet(skinned, species, mutation, &mount.LegPivots);
    Build(pet);
    // Read after Build, since a shape may replace the default Torso.
    mount.Saddle = pet.Torso.Top();
    mount.BackWidth = pet.Torso.Size.x;
    return mount;
}

bool Ghostly(const Species& species, Mutation mutation)
{
    return mutation == Mutation::Spectral || species.Id == "ghost.echo" || species.Id == "manor.phantomlord" || species.Id == "hollow.spookling";
}

float Height(Family family) { return Of(family).Height; }
float Pace(Family family) { return Of(family).Pace; }
float Hop(Family family) { return Of(family).Hop; }
bool Floats(Family family) { return Of(family).Floats; }

}
