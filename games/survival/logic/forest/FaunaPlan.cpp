/*
 * Lists the animals of a map with their homes, drawn from the seed. Bunnies, wolf packs, foxes and
 * a polar bear come in a first round, more bunnies, packs and foxes in a second, then the guards
 * before the dens. Each draw moves its generator on, so the order of the steps is part of the
 * result.
 */
#include "games/survival/logic/forest/FaunaPlan.h"

#include "games/survival/logic/forest/ForestPlacement.h"
#include "games/survival/logic/forest/SnowPlan.h"

namespace Zuvo::Games::Survival::Logic
{

namespace
{

using ForestLayout::S;

struct Band
{
    float Min, Max;
    int Count = 1;
};
constexpr Band Bunnies[] = {{S(18), S(37), 5}, {S(42), S(52), 3}};
constexpr Band Packs[] = {{S(58), S(66)}, {S(73), S(81)}};
constexpr Band Foxes{S(80), S(95)}, PolarBears{S(98), S(110)};

// Degrees off the snow's bearing
constexpr float SnowSide = 26.6f, SnowMiddle = 3.99f;

Vec3 InSnow(SimRandom& rng, const Band& band, float from, float to)
{
    // Drawn in its own statement: the order of two draws within one call's arguments would be left
    // to the compiler.
    const float off = rng.Range(from, to);
    return SnowPlan::At(off, rng.Range(band.Min, band.Max));
}

/// A guard beside the leader of a den, and where it stands.
struct Companion
{
    AnimalKind Leader;
    Vec3 Offset;
};
constexpr Companion Companions[] = {
    {AnimalKind::Wolf, {2, 0, 1}},
    {AnimalKind::Wolf, {-2, 0, 1}},
    {AnimalKind::Alpha, {2.5f, 0, 1}},
    {AnimalKind::Alpha, {-2.5f, 0, 1}},
};

}

std::vector<AnimalSpawn> FaunaPlan::For(uint64_t seed, std::span<const ScoutDen> dens)
{
    // Two generators, so that changing the draws for foxes and bears leaves bunnies and packs
    // where they were.
    SimRandom rng(seed ^ 0xFA0A5);
    SimRandom snow(seed ^ 0x5A0F0);
    std::vector<AnimalSpawn> spawns;
    const auto add = [&](AnimalKind kind, const Vec3& home) { spawns.push_back({kind, home}); };
    const auto bunnies = [&](int times) {
        for (const Band& band : Bunnies)
            for (int i = 0; i < band.Count * times; ++i)
                add(AnimalKind::Bunny, ForestLayout::Clear(rng, band.Min, band.Max, 4));
    };
    const auto pack = [&](const Vec3& center) {
        for (int i = 0; i < 3; ++i)
            add(AnimalKind::Wolf, center + ForestLayout::Offset(rng, 1, 3));
    };
    const auto foxes = [&](float from, float to) {
        const Vec3 first = InSnow(snow, Foxes, from, to);
        add(AnimalKind::Fox, first);
        add(AnimalKind::Fox, first + ForestLayout::Offset(snow, 1.5f, 3));
        return first;
    };

    bunnies(1);
    std::array<Vec3, std::size(Packs)> packs;
    for (size_t i = 0; i < packs.size(); ++i)
    {
        packs[i] = ForestLayout::Clear(rng, Packs[i].Min, Packs[i].Max, 6);
        pack(packs[i]);
    }
    const Vec3 fox = foxes(-SnowSide, SnowSide);
    add(AnimalKind::PolarBear, InSnow(snow, PolarBears, -SnowSide, SnowSide));

    // Twice as many as before: 10 and 6 after 5 and 3, 24 in all.
    bunnies(2);
    // Each new pack is kept away from the first of its own ring, not from the other ring's.
    for (size_t i = 0; i < packs.size(); ++i)
        pack(ForestLayout::Clear(rng, Packs[i].Min, Packs[i].Max, 6, {.AwayFrom = packs[i], .AwayBy = PacksApart}));
    // The second pair lives on the other side of the snow.
    if (SnowPlan::DeltaAngle(SnowPlan::BearingOf(fox), SnowPlan::Bearing()) < 0)
        foxes(SnowMiddle, SnowSide);
    else
        foxes(-SnowSide, -SnowMiddle);

    for (const ScoutDen& den : dens)
    {
        if (den.Guard == AnimalKind::None)
            continue;
        // 4 m from the door, on the side of the camp.
        const Vec3 post = den.Door + Platform::Logic::Flat::DirectionXZ(den.Door, ForestLayout::CampCenter) * 4.0f;
        spawns.push_back({den.Guard, post, den.Scout, true});
        // Two wolves join a Wolf or an Alpha; other guards stand alone. Offsets follow the map's
        // axes, not the den's facing.
        for (const Companion& companion : Companions)
            if (companion.Leader == den.Guard)
                spawns.push_back({AnimalKind::Wolf, post + companion.Offset, den.Scout, false});
    }
    return spawns;
}

}
