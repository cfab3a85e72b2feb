/*
 * Finds the sound id for a guardian's mood, the place it comes from, and a random babble for Dr
 * Whisk. The guardians' ids are put together once per mood and kept in static tables, so the views
 * handed out stay valid while cues wait.
 */
#include "games/quillnap/sounds/Voices.h"

#include "base/Random.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr int Guardians = DimensionLayout::LastBiome + 1;

struct Lines
{
    std::array<std::string, Guardians> Of;
    std::string Shadow;

    explicit Lines(const std::string& mood)
    {
        for (int biome = 0; biome < Guardians; ++biome)
            Of[biome] = "guardian." + mood + "." + std::string(Spaces::Spec(biome)->GuardianId);
        Shadow = Of[ValleyLayout::HillBiome] + ".shadow";
    }

    std::string_view Say(int biome, const EggRunner& room) const
    {
        if (biome < 0 || biome >= Guardians)
            return {};
        // In the Light form the hill's guardian uses the plain id. When Merged it does so only at
        // x below 0; otherwise, and also if the room has no such guardian, it gets the shadow id.
        if (biome != ValleyLayout::HillBiome || room.Hill() == HillForm::Light)
            return Of[biome];
        const bool left = biome < room.Guardians.Count() && room.Guardians[biome].Position().x < 0;
        return room.Hill() == HillForm::Merged && left ? Of[biome] : Shadow;
    }
};

}

std::string_view Voices::AlertOf(int biome, const EggRunner& room)
{
    // Built on the first call rather than at program start, because the constructor reads
    // Spaces::Spec.
    static const Lines lines("alert");
    return lines.Say(biome, room);
}

std::string_view Voices::IdleOf(int biome, const EggRunner& room)
{
    static const Lines lines("idle");
    return lines.Say(biome, room);
}

std::optional<Vec3> Voices::MouthOf(int biome, const EggRunner& room)
{
    return biome >= 0 && biome < room.Guardians.Count() ? std::optional(room.Guardians[biome].Position() + Up * 1.5f) : std::nullopt;
}

std::string_view Voices::WhiskBabble()
{
    static constexpr std::string_view Lines[] = {"whisk.babble", "whisk.babble.2", "whisk.babble.3"};
    // The 3 has to match the number of lines above.
    return Lines[Random::Shared().Below(3)];
}

}
