/*
 * Adds the small shapes and glows that move around a mutated pet. Draw picks one or two effects
 * for the mutation and hands them the pet and the time, and each effect adds copies to batches it
 * gets from the stage. Nothing is remembered between calls: place and size follow from the time,
 * the pet's measures and its Own or Id, so the same input gives the same picture. Distances
 * sideways scale with Size, heights mainly with Top.
 */
#include "games/quillnap/views/valley/PetMarks.h"

#include "games/quillnap/art/ArtHash.h"

namespace Zuvo::Games::Quillnap
{

using namespace SparkColours;

void PetMarks::Draw(Mutation mutation, const MarkedPet& pet, const Moment& now)
{
    const float t = now.Time;
    // Swings by depth to either side of size: 1.9 with a depth of 0.12 runs from 1.78 to 2.02. Six
    // times Own, in radians, spreads pets over nearly a full turn of the wave.
    const auto breath = [&](float size, float depth, float rate) { return size + depth * std::sin(rate * t + 6 * pet.Own); };
    switch (mutation)
    {
    case Mutation::None: break;
    case Mutation::Gold: Orbit(_stage.Gems(Star), pet, t); break;
    case Mutation::Diamond: Orbit(_stage.Gems(Ice), pet, t); break;
    case Mutation::Rainbow: Orbit(_stage.Batch(_kit.WhiteGem(), _kit.Rainbow), pet, t); break;
    case Mutation::Bloom: Orbit(_stage.Set(_kit.PetalMesh()), pet, t); break;
    case Mutation::SpiritBloom:
        Aura(_kit.Aura, breath(1.9f, 0.12f, 2.4f), pet, now);
        Orbit(_stage.Gems(Pink), pet, t);
        break;
    case Mutation::Mecha: Flash(Cyan, pet, 0.8f, 0.12f, t); break;
    case Mutation::Fractured: Flash(Violet, pet, 0.9f, 0.16f, t); break;
    case Mutation::Luminous:
        Aura(_kit.LuminousAura, breath(2.0f, 0.15f, 2.1f), pet, now);
        Climb(pet, t);
        break;
    case Mutation::Scrambled:
        Aura(_kit.ScrambleAura, breath(1.8f, 0.12f, 2.7f), pet, now);
        Scramble(pet, t);
        break;
    case Mutation::Skeletal: Smoke(Wisp, pet, 0.35f, 0.5f, 0.8f, t); break;
    case Mutation::Enchanted:
        Aura(_kit.EnchantAura, breath(2.1f, 0.15f, 2.3f), pet, now);
        Twinkle(pet, t);
        break;
    case Mutation::Spectral:
        Aura(_kit.MemoryGlow, breath(1.9f, 0.12f, 1.9f), pet, now);
        Smoke(Ghost, pet, 0.3f, 0.6f, 0.6f, t);
        break;
    case Mutation::Zombified: Drip(pet, t); break;
    }
}

void PetMarks::Aura(const MaterialPtr& light, float size, const MarkedPet& pet, const Moment& now)
{
    _stage.Glows(light).Add(pet.At + Up * (pet.Top / 2), now.Eye.Turn, Vec3(size * pet.Top));
}

/// Two on opposite sides.
template <typename Copies>
void PetMarks::Orbit(Copies& copies, const MarkedPet& pet, float t)
{
    for (int n = 0; n < 2; ++n)
    {
        const Vec3 way = EggModels::Around(6 * pet.Own + 2.2f * t + n * Pi, 0.42f * pet.Size, 0.6f * pet.Top + 0.1f * std::sin(3 * t + n));
        copies.Add(pet.At + way, Euler(120 * t, 150 * t, 60.0f * n), Vec3(0.09f));
    }
}

/// A spark that jumps off now and then.
void PetMarks::Flash(uint32_t colour, const MarkedPet& pet, float rate, float shown, float t)
{
    // The spark shows only at the start of each cycle: at a rate of 0.8 a cycle takes 1.25 of t,
    // and with shown at 0.12 the spark is there for 0.15 of that time.
    const float part = Wrap(rate * t + 3 * pet.Own, 1);
    if (part >= shown)
        return;
    const Vec3 aside = HeadingVector(360 * pet.Own + 200 * part) * (0.26f * pet.Size);
    _stage.Gems(colour).Add(pet.At + Up * ((1.8f * part + 0.45f) * pet.Top) + aside, Euler(200 * t, 300 * t, 0), Vec3(0.075f));
}

/// A wisp that rises from the back and fades.
void PetMarks::Smoke(uint32_t colour, const MarkedPet& pet, float rate, float shown, float from, float t)
{
    // Dividing by shown stretches the visible share of the cycle to 0 to 1, which the curves below
    // rely on; from 1 on, nothing is drawn.
    const float part = Wrap(rate * t + 2.3f * pet.Own, 1) / shown;
    if (part >= 1)
        return;
    const float size = std::max(0.075f * std::sin(part * Pi), 0.005f);
    const Vec3 sway(0.09f * pet.Size * std::sin(9 * pet.Own + 5 * part), (0.95f * part + from) * pet.Top, 0.07f * pet.Size * std::cos(4 * part));
    _stage.Gems(colour).Add(pet.At + sway, Euler(45, 60 * t, 45), {size, 1.6f * size, size});
}

void PetMarks::Drip(const MarkedPet& pet, float t)
{
    const float part = Wrap(0.45f * t + 3.1f * pet.Own, 1);
    // The factor 5 belongs to the limit of 0.2 below: the sine makes one half wave by then, from
    // zero through the full 0.06 at 0.1 and back to zero. Changing one alone would cut the drop
    // off at a visible size.
    const float size = 0.06f * std::sin(5 * part * Pi);
    if (part < 0.2f && size > 0.004f)
        _stage.Gems(Slime).Add(pet.At + Up * ((3 * part + 0.7f) * pet.Top) + HeadingVector(360 * pet.Own) * (0.2f * pet.Size),
                               Euler(45, 90 * t, 45), Vec3(size));
}

void PetMarks::Climb(const MarkedPet& pet, float t)
{
    for (int n = 0; n < 2; ++n)
    {
        // The two run half a cycle apart. Size falls to zero as part nears 1, so the jump back to
        // the bottom goes unseen.
        const float part = Wrap(pet.Own + 0.45f * t + 0.5f * n, 1);
        _stage.Gems(Gold).Add(pet.At + EggModels::Around(6 * pet.Own + n * Pi + 3 * part, 0.3f * pet.Size, pet.Top * (1.1f * part + 0.2f)),
                              Euler(45, 90 * t, 45), Vec3(0.07f * (1 - part)));
    }
}

void PetMarks::Scramble(const MarkedPet& pet, float t)
{
    for (int n = 0; n < 2; ++n)
        _stage.Gems(n ? Candy : Yolk)
            .Add(pet.At + EggModels::Around(6 * pet.Own + 3.4f * t + n * Pi, 0.45f * pet.Size, pet.Top * (0.35f + 0.3f * std::sin(1.9f * t + 2 * n))),
                 Euler(160 * t, 210 * t, 0), Vec3(0.085f));
}

/// Three stars that shine up somewhere else each time.
void PetMarks::Twinkle(const MarkedPet& pet, float t)
{
    for (int i = 0; i < 3; ++i)
    {
        // The whole part numbers the showing, the rest is its progress: 3.25 is a quarter through
        // showing 3, with a size of about 0.078. The hash takes only the whole part, so a star
        // keeps its place while it shines and moves when its size is zero.
        const float clock = 1.7f * pet.Own + 0.8f * t + 0.33f * i, turn = std::floor(clock);
        const uint32_t hash = ArtHash::Of(pet.Id, i, static_cast<int>(turn));
        const float size = 0.11f * std::sin((clock - turn) * Pi);
        if (size > 0.005f)
            _stage.Gems(i % 2 ? Lilac : Mint)
                .Add(pet.At +
                         EggModels::Around(2 * Pi * ArtHash::Chance(hash, 0), 0.4f * pet.Size, pet.Top * (0.9f * ArtHash::Chance(hash, 1) + 0.2f)),
                     Euler(45, 90 * t + 40 * i, 45), Vec3(size));
    }
}

}
