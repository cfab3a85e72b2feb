#include "Seen.h"
#include "engine/graphics/FrameCounters.h"
#include "engine/graphics/Quality.h"
#include "games/gloamforge/views/Stage.h"
#include "platform/scenery/Sky.h"

namespace Zuvo::Games::Gloamforge::Testing
{

using namespace Logic;

class ViewPictures : public ViewedStage
{
protected:
    void TearDown() override { EXPECT_GT(_pictures, 0) << "nothing was found to look at"; }

    /// A picture in which the island's blocks must be seen.
    void ShootLand(const std::string& name)
    {
        const Picture picture = Shoot(name);
        std::vector<Object*> land;
        World.ForEach<MeshRenderer>([&](const MeshRenderer& part)
        {
            if (part.IsScenery)
                land.push_back(&part.Owner());
        });
        EXPECT_GT(SeenOf(land, picture), 0.05) << name;
    }
    /// The same for its sky.
    void ShootSky(const std::string& name)
    {
        const Picture picture = Shoot(name);
        EXPECT_GT(SeenOf({&World.FindFirst<Platform::Sky>()->Owner()}, picture), 0.001) << name;    // at night, little but moon and stars
    }

    /// The beacon as seen from a few steps away.
    void StandBeforeBeacon(float away = 11.0f)
    {
        const Vec3 beacon = Blocks->Gen().Beacon.Feet();
        for (float heading = 20.0f; heading < 380.0f; heading += 15.0f)
            if (const Vec3 eye = beacon + HeadingVector(heading) * away + Up * 3.2f; Grid().LineOfSight(eye, beacon + Up * 1.6f))
                return LookFrom(eye, beacon + Up * 1.2f);
        LookFrom(beacon + Vec3(9.0f, 12.0f, 9.0f), beacon);
    }
    /// Somewhere below the ground with room to look around, deepest first.
    void StandInCave(int least = 7)
    {
        const VoxelGrid& grid = Grid();
        for (int y = 6; y < grid.SizeY(); ++y)
            for (int z = 8; z < grid.SizeZ() - 8; z += 3)
                for (int x = 8; x < grid.SizeX() - 8; x += 3)
                {
                    if (!grid.CanStand(x, y, z, 3) || grid.Surface(x, z) < y + 4)
                        continue;
                    const Vec3 eye = Cell{x, y, z}.Feet() + Up * 1.9f;
                    for (float heading = 0.0f; heading < 360.0f; heading += 30.0f)
                        if (const Vec3 far = eye + HeadingVector(heading) * static_cast<float>(least); grid.LineOfSight(eye, far))
                            return LookFrom(eye, far - Up * 1.2f);
                }
        FAIL() << "no cave";
    }
    /// On the ground, a step or so from here.
    void PutTorches(const Vec3& around, int count, float away)
    {
        for (int i = 0; i < count; ++i)
        {
            const Vec3 at = around + HeadingVector(360.0f * static_cast<float>(i) / static_cast<float>(count) + 25.0f) * away;
            const Cell cell = Cell::Of(at);
            Grid().Set({cell.X, Grid().Surface(cell.X, cell.Z), cell.Z}, Block::Torch);
        }
    }

private:
    /// How much those things take up of the picture that was just taken.
    double SeenOf(const std::vector<Object*>& things, const Picture& picture)
    {
        ++_pictures;
        for (Object* thing : things)
            thing->SetActive(false);
        World.Frame(0.0);
        for (Object* thing : things)
            thing->SetActive(true);
        return Seen(picture, GraphicsDevice::ReadScreen());
    }

    int _pictures = 0;
};

TEST_F(ViewPictures, AWholeDay)
{
    for (const int stage : {11, 13})
    {
        Open(stage);
        const std::string land = "day-" + std::to_string(stage) + "-";
        StandBeforeBeacon();
        BuildAll();
        SetTime(1, DayPart::Day);
        ShootLand(land + "1-noon");
        SetTime(1, DayPart::Dusk, 0.45f);
        ShootLand(land + "2-dusk");
        SetTime(1, DayPart::Night);
        Pass(1.0f);
        ShootLand(land + "3-night");
        PutTorches(Blocks->Gen().Beacon.Feet(), 5, 4.0f);
        Pass(1.0f);
        ShootLand(land + "4-night-torches");
        SetTime(2, DayPart::Night);
        ShootLand(land + "5-second-night");
        SetTime(1, DayPart::Dawn, 0.5f);
        ShootLand(land + "6-dawn");
    }
}

TEST_F(ViewPictures, Caves)
{
    Open(1);
    StandInCave();
    BuildAll();
    SetTime(1, DayPart::Day);
    ShootLand("cave-1-day");
    const VoxelGrid& grid = Grid();
    const Vec3 ahead = Eye->Owner().Position() + Eye->Owner().ForwardAxis() * 4.0f;
    Cell cell = Cell::Of(ahead);
    cell.Y = grid.StandAtOrBelow(cell.X, cell.Y, cell.Z, 1);
    Grid().Set(cell, Block::Torch);
    Pass(1.0f);
    ShootLand("cave-2-torch");
    SetTime(1, DayPart::Night);
    ShootLand("cave-3-night");
    Grid().Set(cell, Block::Air);
    Pass(1.0f);
    ShootLand("cave-4-night-dark");
}

/// Geodes, lichen, icicles, ears and eyeblossoms, by night and lit by what shines there.
TEST_F(ViewPictures, TheDeepDark)
{
    int stage = StageSpec::DeepDarkFrom;
    while (StageSpec::For(stage).Kind != StageKind::DeepDark)
        ++stage;
    Open(stage);
    for (const Block block : {Block::Ear, Block::Eyeblossom, Block::Amethyst, Block::Icicle, Block::Lava})
    {
        const VoxelGrid& grid = Grid();
        int tries = 0;
        for (int i = 0; i < grid.CellCount() && tries == 0; ++i)
        {
            const Cell cell = grid.CellAt(i);
            if (grid.Get(cell) != block)
                continue;
            for (float heading = 0.0f; heading < 360.0f && tries == 0; heading += 30.0f)
                if (const Vec3 eye = cell.Center() + HeadingVector(heading) * 4.5f + Up * 1.4f; grid.LineOfSight(cell.Center() + Up * 0.8f, eye))
                {
                    LookFrom(eye, cell.Center());
                    ++tries;
                }
        }
        if (tries == 0)
            continue;
        BuildAll();
        SetTime(1, DayPart::Night, 0.9f);
        Pass(0.5f);
        ShootLand("deep-" + std::string(Logic::Blocks::Name(block)));
    }
}

/// A phone's own size and quality.
TEST_F(ViewPictures, OnAPhone)
{
    Quality::Set("Low");
    Open(1);
    StandBeforeBeacon();
    BuildAll();
    Screen::SetSize(844, 390);
    ShootLand("phone-1-day");
    SetTime(1, DayPart::Night);
    Pass(0.5f);
    Screen::SetSize(844, 390);
    ShootLand("phone-2-night");
    StandInCave();
    BuildAll();
    SetTime(1, DayPart::Day);
    ShootLand("phone-3-cave");
    Quality::Set("Medium");
}

TEST_F(ViewPictures, TheSky)
{
    Open(1);
    StandBeforeBeacon();
    const Vec3 eye = Blocks->Gen().Beacon.Feet() + Up * 14.0f;
    LookFrom(eye, eye + HeadingVector(150.0f) + Up * 0.6f);
    BuildAll();
    ShootSky("sky-1-noon");
    SetTime(1, DayPart::Night);
    LookFrom(eye, eye + HeadingVector(210.0f) + Up * 0.35f);
    ShootSky("sky-2-night");
    SetTime(1, DayPart::Dusk, 0.5f);
    ShootSky("sky-3-dusk");
}

TEST_F(ViewPictures, TheBeaconWakes)
{
    Open(1);
    StandBeforeBeacon(9.0f);
    BuildAll();
    SetTime(1, DayPart::Night);
    View->Look.BeaconFill = 0.6f;
    World.Frame(3.0);
    ShootLand("beacon-1-half");
    View->Look.BeaconLit = true;
    View->Look.Darkness *= 0.2f;
    World.Frame(3.0);
    ShootLand("beacon-2-lit");
    const Vec3 beacon = Blocks->Gen().Beacon.Feet();
    LookFrom(beacon + Vec3(-34.0f, 12.0f, -34.0f), beacon + Up * 6.0f);
    BuildAll();
    ShootLand("beacon-3-far");
}

TEST_F(ViewPictures, RainAndStorm)
{
    for (int stage = 3; stage < 50; ++stage)
        if (const StageSpec spec = StageSpec::For(stage); spec.Biome != Biome::Taiga && CraftWeather::SkyOn(spec, 1) == CraftWeather::Sky::Storm)
        {
            Open(stage);
            StandBeforeBeacon();
            BuildAll();
            SetTime(1, DayPart::Dusk, 0.3f);
            World.Frame(11.0);    // Rain takes its time.
            Pass(1.5f);
            ShootLand("storm-1-dusk");
            SetTime(1, DayPart::Night);
            Pass(1.0f);
            ShootLand("storm-2-night");
            break;
        }
}

TEST_F(ViewPictures, OtherRealms)
{
    struct Place
    {
        const char* Name;
        int Stage;
    };
    for (const auto& [name, stage] : {Place{"ember-crimson", 52}, Place{"ember-soul", 54}, Place{"ember-wastes", 55}, Place{"isles-pale", 76},
                                      Place{"isles-spires", 78}, Place{"finale", 100}})
    {
        Open(stage);
        StandBeforeBeacon(13.0f);
        BuildAll();
        ShootLand(std::string(name) + "-1-day");
        SetTime(1, DayPart::Night);
        Pass(0.6f);
        ShootLand(std::string(name) + "-2-night");
    }
}

}
