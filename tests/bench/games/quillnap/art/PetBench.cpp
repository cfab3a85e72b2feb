/*
 * Times the building of pet meshes and the painting of a portrait sheet, and reports triangle
 * counts and bytes beside the times.
 */
#include <benchmark/benchmark.h>

#include "games/quillnap/art/EggArtKit.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

/// One pet after another, of all species and mutations.
void BuildPet(benchmark::State& state)
{
    EggArtKit kit;
    size_t next = 0;
    double triangles = 0, most = 0;
    for (auto _ : state)
    {
        PaletteMesh pet(kit);
        // Both indices come from one counter. With 10 species and 4 mutations, pass 13 would take
        // species 3 and mutation 1.
        PetModels::Build(pet, SpeciesCatalog::All[next % SpeciesCatalog::Count], static_cast<Mutation>(next % Mutations::Count));
        const double own = pet.ToMesh("Pet")->TriangleCount();
        triangles += own;
        most = std::max(most, own);
        ++next;
    }
    // By now next equals the number of pets built, so this is the mean.
    state.counters["triangles"] = triangles / next;
    state.counters["most"] = most;
}
BENCHMARK(BuildPet)->Unit(benchmark::kMicrosecond);

void PaintPortraits(benchmark::State& state)
{
    size_t bytes = 0;
    for (auto _ : state)
        bytes = PetModels::PaintPortraits(16, 16, 16).Pixels.size() * sizeof(Color32);
    state.counters["bytes"] = bytes;
}
BENCHMARK(PaintPortraits)->Unit(benchmark::kMicrosecond);

}

}
