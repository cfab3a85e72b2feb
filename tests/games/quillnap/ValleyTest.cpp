/*
 * Renders the valley from 15 places at three times of day, 45 frames in all, without judging them
 * by any expectation. The fixture builds the art once and gives its plots different states; for
 * each frame the camera and light are set first, then the stage draws and keeps the picture if a
 * folder was named.
 */
#include "games/quillnap/Stage.h"

#include "engine/graphics/FrameCounters.h"
#include "games/quillnap/valley/EggValleyArt.h"

namespace Zuvo::Games::Quillnap::Testing
{

class Valley : public Stage
{
protected:
    // Stage is constructed first, so the world and its camera exist when the room is built.
    Valley() : Art(EggValleyArt::Build(World.Create("Room")))
    {
        // Each plot differs, so one picture shows many states: plot 6 has no owner, 2 is locked
        // and 5 has the sakura.
        for (int i = 0; i < 8; ++i)
            Art.SetPlot(i, {.Owned = i != 6, .Mine = i == 1, .Locked = i == 2, .Treadmill = static_cast<uint8_t>(i + 1), .Incubators = static_cast<uint8_t>(i),
                            .Belt = static_cast<uint8_t>(i % 3), .Portrait = i * 9, .Sakura = i == 5});
    }

    /// From behind a player who stands there.
    void Look(const Vec3& feet, float heading, float daylight, float pitch = 9)
    {
        const Quat turn = Euler(pitch, heading, 0);
        const Vec3 eye = feet + Vec3(0, 1.7f, 0) - turn * Forward * 6.0f;
        Eye->Owner().SetPose(eye, turn);
        // Dusk at 0.55 stays above the switch at 0.5; only night passes true.
        Art.SetDaylight(daylight, daylight < 0.5f);
        Art.SetView(turn, Eye->FieldOfView, 16.0f / 9);
        Art.UpdateCamera(eye, Spaces::Of(feet));
        // Read after the daylight, view and camera are set, so they belong to this shot.
        Eye->Far = Art.FarClipNow();
        Eye->Background = Art.FogColor();
    }

    EggValleyArt& Art;
};

TEST_F(Valley, Pictures)
{
    constexpr struct
    {
        const char* Name;
        Vec3 Feet;
        float Heading;
    } places[] = {
        {"farms", {0, 0, -60}, 20},     {"plaza", {0, 0, 24}, 0},        {"market", {20, 0, 40}, -60},  {"meadow", {4, 0, 110}, 10},     {"woods", {-12, 0, 300}, -20},
        {"lake", {40, 0, 450}, 50},     {"desert", {-10, 0, 640}, 25},   {"snow", {10, 0, 790}, -25},   {"crater", {-8, 0, 930}, 20},    {"blossom", {2, 0, 1052}, 0},
        {"temple", {-12, 0, 1250}, 25}, {"hill", {3, 0, 1400}, 10},      {"forest", {-5, 0, 1560}, 8},  {"end", {0, 0, 1670}, 0},
        {"sides", {420, 0, 330}, 60},
    };
    constexpr struct
    {
        const char* Name;
        float Daylight;
    } hours[] = {{"day", 1}, {"dusk", 0.55f}, {"night", 0}};
    for (const auto& hour : hours)
        for (const auto& place : places)
        {
            Look(place.Feet, place.Heading, hour.Daylight);
            Shoot(std::string("valley-") + place.Name + "-" + hour.Name);
        }
}

}
