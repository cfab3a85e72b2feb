/*
 * Builds a real island for each of five lands and takes pictures of it by day and by night, from
 * near the beacon and from above. For each land it finds the first stage, generates that stage,
 * looks for an open view of the beacon and waits until the surroundings are meshed. Light, sky and
 * fog are set anew before each pair of pictures. The near view is checked for variety and for
 * unpainted pixels; the one from above is just kept for looking at.
 */
#include <set>

#include "games/gloamforge/blocks/Scene.h"
#include "games/gloamforge/logic/stage/sky/CraftFog.h"

namespace Zuvo::Games::Gloamforge::Testing
{

namespace
{

struct Land
{
    const char* Name;
    Logic::Biome Biome;
    uint32_t DaySky, NightSky, DayAmbient, NightAmbient, Sun;
};
constexpr Land Lands[] = {
    {"meadow", Logic::Biome::Meadow, 0x9AA9B4, 0x0D111C, 0x8494A0, 0x161C30, 0xFFE2B8},
    {"taiga", Logic::Biome::Taiga, 0xC8D4E0, 0x141C2A, 0xA0AEBE, 0x1E2840, 0xF0F4FF},
    {"mushroom", Logic::Biome::Mushroom, 0x9A88A8, 0x120C18, 0x867896, 0x1E1430, 0xF4E0FF},
    {"crimson-wood", Logic::Biome::CrimsonWood, 0x5A1820, 0x1A0507, 0x704048, 0x261012, 0xFF9C8C},
    {"echo-grove", Logic::Biome::EchoGrove, 0x857A98, 0x08060D, 0x8A80A2, 0x16122A, 0xEAD8FF},
};

int FirstStageOf(Logic::Biome biome)
{
    // Returns the lowest stage with this land. It ends only if some stage has it, so a land added
    // to the table must occur in the game.
    int stage = 1;
    while (Logic::Biomes::For(stage) != biome)
        ++stage;
    return stage;
}

}

class IslandPictures : public IslandScene
{
protected:
    void SetTime(const Land& land, const Logic::StageSpec& spec, const IslandDrawing& island, bool night)
    {
        const Color sky = Color::Hex(night ? land.NightSky : land.DaySky);
        Environment::Fog.Enabled = true;
        // Fog and background share one colour, so that far land fades into the sky without an
        // edge.
        Environment::Fog.Tint = Eye->Background = sky;
        Environment::Ambient = AmbientSettings(Color::Hex(night ? land.NightAmbient : land.DayAmbient));
        Sun->Tint = Color::Hex(night ? 0x6F86C0 : land.Sun);
        Sun->Intensity = night ? 0.1f : 0.5f;    // More, and snow would lose its pattern.
        island.ApplyFog(Logic::CraftFog::Density(spec, night ? 1.0f : 0.0f, spec.FogOn(1)));
    }

    /// From where somebody some steps away sees the beacon.
    static Vec3 ClearView(const Logic::VoxelGrid& grid, const Vec3& beacon)
    {
        // Tries 24 headings, 15 degrees apart, from 9 m out and 3 m up, and takes the first with a
        // free line to a point 1.2 m above the beacon's foot. If none is free, the view is from 20
        // m above.
        for (float heading = 0.0f; heading < 360.0f; heading += 15.0f)
            if (const Vec3 eye = beacon + HeadingVector(heading) * 9.0f + Up * 3.0f; grid.LineOfSight(eye, beacon + Up * 1.2f))
                return eye;
        return beacon + Up * 20.0f;
    }

    /// Many colours, and nothing unpainted.
    static void ExpectSights(const Picture& picture, const std::string& name)
    {
        std::set<uint32_t> colors;
        for (const Color32& pixel : picture.Pixels)
            colors.insert(pixel.Packed());
        EXPECT_GT(colors.size(), 500u) << name;
        EXPECT_FALSE(colors.contains(Color32(255, 0, 255).Packed())) << name;
    }

    void BuildAll(IslandBlocks& island)
    {
        Eye->SetEnabled(false);
        // Meshing follows the player, who must be placed before this. The limit of 3000 frames
        // turns an island that never finishes into a failure instead of an endless loop.
        for (int i = 0; i < 3000 && !island.Meshed(); ++i)
            World.Frame(1.0 / 60.0);
        Eye->SetEnabled(true);
        EXPECT_TRUE(island.Meshed());
    }
};

/// Each land as a phone shows it, by day and by night.
TEST_F(IslandPictures, EveryRealmIsThereToLookAt)
{
    for (const Land& land : Lands)
    {
        const Logic::StageSpec spec = Logic::StageSpec::For(FirstStageOf(land.Biome));
        IslandBlocks& island = Use(Logic::WorldGen::Build(spec), spec);
        const Vec3 beacon = island.Gen().Beacon.Feet(), eye = ClearView(island.World(), beacon);
        island.Player = beacon;
        LookFrom(eye, beacon + Up);
        BuildAll(island);
        for (const bool night : {false, true})
        {
            const std::string name = std::string("island-") + land.Name + (night ? "-night" : "-day");
            SetTime(land, spec, *island.Drawing(), night);
            // Needed in each round, because the picture from above has moved the camera away.
            LookFrom(eye, beacon + Up);
            ExpectSights(Shoot(name), name);
            LookFrom(beacon + Vec3(-34.0f, 30.0f, -34.0f), beacon);
            Shoot(name + "-above");
        }
    }
}

}
