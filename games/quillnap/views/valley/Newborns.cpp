/*
 * Plays the 5.6 seconds after a hatching, worked out from the pet's age in each frame. Hatch
 * records the pet with its time, Draw removes those whose time is up and draws the others. For the
 * first 2.6 s a pet jumps to its stage and bounces there, then it trots to the pen for 3 s. Its
 * look is read from the pen's net state, while the place where it showed itself is kept in the
 * record, as the trot starts from there.
 */
#include "games/quillnap/views/valley/Newborns.h"

#include "games/quillnap/art/PetModels.h"
#include "games/quillnap/views/ViewStage.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr float Range = 60.0f;     // metres
constexpr float OverHead = 2.1f, HeadReach = 9.0f;    // metres over an owner's feet, and to the incubator from there
constexpr float JumpUpSeconds = 0.45f, JumpDownShare = 0.15f;
constexpr float ProudHeight = 1.4f, ProudMost = 2.2f;    // metres and a factor, while everybody looks: a chick is as grand as a dragon

/// Half an egg, broken in teeth.
MeshPtr HalfShell(EggArtKit& kit)
{
    constexpr uint32_t Outside = 0xF4EAD8, Inside = 0xD8C8A8;
    constexpr int Teeth = 8;
    constexpr float Radius = 0.27f, Height = 0.22f;
    PaletteMesh mesh(kit);
    mesh.Prism(Zero, 0.6f * Radius, Radius, Height, Teeth, Outside);
    // Raised a little above the prism's top, as two faces in one plane would flicker.
    mesh.Disc({0, Height + 0.005f, 0}, 0.9f * Radius, 0.9f * Radius, Teeth, Inside);
    for (int i = 0; i < Teeth; ++i)
    {
        // The half step puts a tooth at the middle of each side, the first at 22.5 degrees. Turned
        // by 45 degrees, the box shows a corner as its point.
        const Quat turn = Euler(0, 360.0f * (i + 0.5f) / Teeth, 0);
        mesh.Box(Vec3(0, Height, 0) + turn * Vec3(0, 0, 0.88f * Radius), {0.11f, 0.11f, 0.03f}, turn * Euler(0, 0, 45), Outside);
    }
    return kit.MakeMesh(mesh, "Half shell");
}

}

Newborns::Newborns(ViewStage& stage) : _stage(stage), _shells(stage.Set(HalfShell(stage.Kit))) {}

void Newborns::Hatch(int plot, int slot, int species, const Moment& now)
{
    _pets.push_back({plot, slot, species, now.Time});
}

void Newborns::Draw(const Moment& now)
{
    std::erase_if(_pets, [&](const Newborn& pet) { return now.Time - pet.Since > Seconds; });
    for (Newborn& pet : _pets)
        DrawOne(pet, now);
}

void Newborns::DrawOne(Newborn& pet, const Moment& now)
{
    const PlotSpec& plot = ValleyLayout::Plot(pet.Plot);
    const Vec3& from = plot.Incubators[static_cast<size_t>(pet.Slot)];
    const Species* species = SpeciesCatalog::At(pet.Species);
    if (!species || !now.Eye.Near(from, Range))
        return;
    const PenPetNet look = LookOf(pet);
    // The trot's share: 0 until 2.6 s, 0.5 at 4.1 s, 1 at 5.6 s.
    const float age = now.Time - pet.Since, on = std::clamp((age - ShowSeconds) / TrotSeconds, 0.0f, 1.0f);
    DrawShell(from + Up * 0.3f, age);
    // Straight across from the incubator: the same local X, one metre past the pen's near edge.
    const Vec3 to = plot.Local(PlotSpec::PenNear + 1.0f, plot.ToLocal(from).X);
    const bool shows = on <= 0.0f;
    const float hop =
        shows ? 0.5f * std::abs(std::sin(5.0f * age)) * (1 - age / ShowSeconds) : std::abs(std::sin(14.0f * age)) * PetModels::Hop(species->Family);
    // At size factor 1, a pet 1 m high is drawn 1.4 times as large. One of 0.5 m would need 2.8
    // and gets 2.2, one of 2 m would need 0.7 and gets 1.2.
    const float proud = std::clamp(ProudHeight / (PetModels::Height(species->Family) * look.SizeFactor()), 1.2f, ProudMost);
    const float size = look.SizeFactor() * SmoothStep(0, 1, age / 0.25f) * Zuvo::Lerp(proud, 1.0f, SmoothStep(0, 1, on / 0.4f));
    // Renewed in each frame of the show, so the pet follows its owner's head. Once it trots the
    // last value stands, or its path would swing about with the owner.
    if (shows)
        pet.Stage = StageOf(pet.Plot, from);
    Vec3 at = shows ? Zuvo::Lerp(from + Up * EggModels::IncubatorEggHeight, pet.Stage, SmoothStep(0, 1, age / JumpUpSeconds))
                    : Zuvo::Lerp(pet.Stage, to, on);
    // Down to the ground within the first 15 % of the trot, 0.45 s; otherwise it would glide
    // through the air all the way to the pen.
    if (!shows)
        at.y = Zuvo::Lerp(pet.Stage.y, to.y, SmoothStep(0, 1, on / JumpDownShare));
    at.y += hop;
    const float heading = shows ? HeadingOf(now.Eye.At - at) + 25 * std::sin(4.0f * age) : HeadingOf(to - pet.Stage);
    _stage.Set(_stage.Kit.PetMesh(pet.Species, static_cast<Mutation>(look.Mutation))).Add(at, Euler(0, heading, 0), Vec3(size));
}

Vec3 Newborns::StageOf(int plot, const Vec3& incubator)
{
    for (const EggAgent* thief : EggAgent::All())
        if (thief->IsSpawned() && thief->PlotIndex() == plot && glm::distance(thief->Feet(), incubator) < HeadReach)
            return thief->Feet() + Up * OverHead;
    return incubator + Up * EggModels::IncubatorEggHeight;
}

void Newborns::DrawShell(const Vec3& at, float age)
{
    constexpr float FlySeconds = 0.9f;
    if (age < ShowSeconds)
        _shells.Add(at, NoRotation, One);
    // Thrown up and pulled down again: highest at 0.35 s, about 1.1 m over the lower half, and 0.4
    // m below it when it vanishes at 0.9 s.
    if (age < FlySeconds)
        _shells.Add(at + Vec3(1.6f * age, 0.5f + 3.5f * age - 5 * age * age, 0.7f * age), Euler(180 + 420 * age, 0, 200 * age), One);
}

PenPetNet Newborns::LookOf(const Newborn& pet) const
{
    // Of several pets of this species the highest id wins: with 12 and 31 in the pen, 31 is taken
    // for the one just hatched.
    PenPetNet newest{.Species = static_cast<uint16_t>(pet.Species), .Size = 100};
    for (int i = 0; i < EggRunner::PenSlotsPerPlot; ++i)
        if (const int slot = EggRunner::PenIndex(pet.Plot, i); slot >= 0 && slot < _stage.Room.PenPets.Count())
            if (const PenPetNet& other = _stage.Room.PenPets[slot]; other.Species == newest.Species && other.Id > newest.Id)
                newest = other;
    return newest;
}

}
