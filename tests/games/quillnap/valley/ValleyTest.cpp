/*
 * Builds the whole valley, views it from chosen places and judges the pictures and counters: how
 * many colours are seen, how bright pixels are, what changed between two shots, and what a frame
 * costs. The Valley fixture sets up farms that differ from one another, and its LookFrom and
 * Follow pass pose, daylight and view on to the art before a picture is taken. State set on the
 * art stays until it is set again, so tests that compare two pictures keep the view and change one
 * thing. Quality is set outside the fixture, so the tests that lower it put it back.
 */
#include "games/quillnap/Stage.h"

#include <set>

#include "engine/graphics/FrameCounters.h"
#include "engine/graphics/Quality.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/events/PhantomExpress.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/valley/EggValleyArt.h"

namespace Zuvo::Games::Quillnap::Testing
{

// Holds the built valley and moves the eye through it. Pictures are 1600 x 900, with row 0 at the
// bottom.
class Valley : public Stage
{
protected:
    Valley() : Art(EggValleyArt::Build(World.Create("Room")))
    {
        // Gives the farms different looks, so that many variants are in view at once: 1 is the
        // player's own, 2 is locked, 5 has the sakura and 6 has no owner. Farm 4, for example,
        // gets treadmill 5, 4 incubators, belt 1 and portrait 36.
        for (int i = 0; i < PlotView::Plots; ++i)
            Art.SetPlot(i, {.Owned = i != 6, .Mine = i == 1, .Locked = i == 2, .Treadmill = static_cast<uint8_t>(i + 1), .Incubators = static_cast<uint8_t>(i),
                            .Belt = static_cast<uint8_t>(i % 3), .Portrait = i * 9, .Sakura = i == 5});
    }

    /// As the game's view does once a frame.
    void LookFrom(const Vec3& eye, const Quat& turn, float daylight = 1)
    {
        Eye->Owner().SetPose(eye, turn);
        // Lanterns go on below half daylight, so dusk at 0.55 still has them off.
        Art.SetDaylight(daylight, daylight < 0.5f);
        Art.SetView(turn, Eye->FieldOfView, 16.0f / 9);
        Art.UpdateCamera(eye);
        // Read after UpdateCamera, because the far clip depends on whether the eye is in the
        // dimension. Read earlier, it would be that of the previous place.
        Eye->Far = Art.FarClipNow();
        Eye->Background = Art.FogColor();
    }
    /// From behind a player who stands there.
    void Follow(const Vec3& feet, float heading, float daylight = 1)
    {
        // Looks down by 9 degrees from 6 behind a point 1.7 above the feet. That puts the eye
        // about 5.9 back and 2.6 above the ground.
        const Quat turn = Euler(9, heading, 0);
        LookFrom(feet + Vec3(0, 1.7f, 0) - turn * Forward * 6.0f, turn, daylight);
    }
    static int Brightness(const Picture& picture, int x, int y)
    {
        // The sum runs from 0 to 765; the channels are added as int, so they can't overflow.
        const Color32 c = picture.At(x, y);
        return c.R + c.G + c.B;
    }
    static std::set<uint32_t> ColoursOf(const Picture& picture)
    {
        // The number of different colours stands for how much is in view: an empty picture has
        // only a few.
        std::set<uint32_t> colours;
        for (const Color32& c : picture.Pixels)
            colours.insert(c.Packed());
        return colours;
    }

    EggValleyArt& Art;
};

TEST_F(Valley, IsDrawnWithinAPhonesBudgetEverywhere)
{
    constexpr struct
    {
        const char* Name;
        Vec3 Feet;
        float Heading;
    } Places[] = {
        {"farms", {0, 0, -60}, 20},    {"plaza", {0, 0, 24}, 0},     {"market", {20, 0, 40}, -60},   {"meadow", {4, 0, 110}, 10},
        {"woods", {-12, 0, 300}, -20}, {"lake", {40, 0, 450}, 50},   {"desert", {-10, 0, 640}, 25},  {"snow", {10, 0, 790}, -25},
        {"crater", {-8, 0, 930}, 20},  {"blossom", {2, 0, 1052}, 0}, {"temple", {-12, 0, 1250}, 25}, {"hill", {3, 0, 1400}, 10},
        {"forest", {-5, 0, 1560}, 8},  {"end", {0, 0, 1670}, 0},     {"sides", {420, 0, 330}, 60},
    };
    constexpr struct
    {
        const char* Name;
        float Daylight;
    } Hours[] = {{"day", 1}, {"dusk", 0.55f}, {"night", 0}};
    // The budget is for the weakest phones, so it is measured at the lowest quality.
    Quality::Set("Low");
    for (const auto& hour : Hours)
        for (const auto& place : Places)
        {
            if (hour.Daylight < 1 && !PicturesWanted())
                continue;    // costs the same at any hour
            Follow(place.Feet, place.Heading, hour.Daylight);
            const Picture picture = Shoot(std::string("valley-") + place.Name + "-" + hour.Name);
            EXPECT_GT(ColoursOf(picture).size(), 500u) << place.Name;
        }
    // Of 350 calls and 150,000 triangles: eggs, pets and players need theirs.
    EXPECT_LT(FrameCounters::Read(FrameCounter::DrawCalls)->Highest, 150);
    // Highest is the peak over the frames drawn, so one check after the loop covers each place.
    EXPECT_LT(FrameCounters::Read(FrameCounter::Triangles)->Highest, 120000);
    // The checks above are EXPECT, which carries on after a failure, so the quality is put back
    // even then.
    Quality::Set("Medium");
}

TEST_F(Valley, TheDimensionIsDrawnWithinAPhonesBudgetEverywhere)
{
    constexpr struct
    {
        const char* Name;
        Vec3 Feet;
        float Heading;
    } Places[] = {
        {"arrival", {2150, 0, 31}, 0},      {"portal", {2150, 0, 36}, 180},   {"plaza", {2120, 0, 60}, 130},      {"station", {2228, 0, 36}, 60},
        {"train", {2237, 0, 41}, 325},      {"tunnel", {2280, 0, 40}, 70},    {"graveyard", {2152, 0, 100}, 0},   {"graves", {2120, 0, 180}, 40},
        {"crypts", {2200, 0, 230}, -60},    {"swamp", {2150, 0, 282}, 0},     {"bog", {2110, 0, 380}, 30},        {"pools", {2190, 0, 420}, -20},
        {"manor", {2148, 0, 482}, 0},       {"house", {2165, 0, 588}, 98},    {"garden", {2120, 0, 620}, 200},    {"end", {2150, 0, 660}, 5},
        {"hollow", {2586, 0, 45}, 90},      {"pumpkin", {2604, 0, 38}, 60},   {"hollowportal", {2600, 0, 32}, 190}, {"void", {2420, 3, 64}, 270},
    };
    // What views draw there
    EggArtKit& kit = Art.Kit();
    // Places a mesh as a still object. These things move in the game and aren't part of the built
    // valley, but their cost belongs in the budget.
    const auto show = [&](const MeshPtr& mesh, const Vec3& at, float heading, float size = 1)
    {
        kit.Spawn(World.Create("Moving"), mesh->Name, mesh, at, Euler(0, heading, 0), Vec3(size));
    };
    show(kit.GiantPumpkinMesh(), GiantPumpkin::Position(), 0);
    // The swirl is scaled by its diameter, so its mesh is taken to be 1 across.
    for (const Vec3& portal : {PortalRules::HomePortal(), PortalRules::HollowPortal()})
        show(kit.SwirlMesh(1), portal + Vec3(0, DimensionModels::SwirlHeight, 0), 0, 2 * DimensionModels::SwirlRadius);
    // Half the car plus half the locomotive lies between their middles, so the two stand end to
    // end.
    const Vec3 car = ExpressTrack::Points[0], loco = car - Vec3(DimensionModels::CarHalfLength + DimensionModels::LocoLength / 2, 0, 0);
    show(kit.TrainCarMesh(), car, 0);
    show(kit.TrainLocoMesh(), loco, 0);
    // Sets two wheels half a gauge to either side. A wheel's middle is its radius above the rail
    // top, so its rim rests on the rail; the mesh is taken to have a radius of 1.
    const auto axle = [&](const Vec3& middle, float radius)
    {
        for (const float side : {-1.0f, 1.0f})
            show(kit.TrainWheelMesh(), middle + Vec3(0, radius + DimensionModels::RailTop, DimensionModels::Gauge / 2 * side), 0, radius);
    };
    for (const float x : DimensionModels::CarWheelX)
        axle(car + Vec3(x, 0, 0), DimensionModels::CarWheelRadius);
    for (const float x : DimensionModels::LocoWheelX)
        axle(loco + Vec3(x, 0, 0), DimensionModels::LocoWheelRadius);
    show(kit.EchoBodyMesh(), DimensionLayout::EchoSpot, 0);
    // The body isn't turned, so the offsets of head and tail can be added as they are.
    show(kit.EchoHeadMesh(), DimensionLayout::EchoSpot + DimensionModels::EchoHeadAt, 0);
    show(kit.EchoTailMesh(), DimensionLayout::EchoSpot + DimensionModels::EchoTailAt, 0);
    show(kit.HeadBodyMesh(), {2146, 0, 104}, 180);
    show(kit.HeadMesh(0), Vec3(2146, 0, 104) + DimensionModels::HeadAt, 180);

    // All the extras stand in the world by now, so they count in every picture below.
    Quality::Set("Low");
    for (const auto& place : Places)
    {
        Follow(place.Feet, place.Heading);
        const Picture picture = Shoot(std::string("dimension-") + place.Name);
        EXPECT_GT(ColoursOf(picture).size(), 500u) << place.Name;
    }
    EXPECT_LT(FrameCounters::Read(FrameCounter::DrawCalls)->Highest, 150);
    EXPECT_LT(FrameCounters::Read(FrameCounter::Triangles)->Highest, 120000);
    Quality::Set("Medium");
}

TEST_F(Valley, WhatLightsUpInTheForestCoversItsPlace)
{
    EggArtKit& kit = Art.Kit();
    for (const Prop& prop : ValleyLayout::Current().Props)
    {
        MeshPtr lit;
        // How far before the prop the player stands. The camera is almost 6 further back, so a
        // tree is seen from about 22 and the others from about 10.
        float away = 4;
        if (prop.Kind == PropKind::EnchantedTree)
            lit = kit.TreeBloomMesh(), away = 16;
        else if (prop.Kind == PropKind::EnchantShrine)
            lit = kit.ShrineOpenMesh();
        else if (prop.Kind == PropKind::RingMushroom)
            lit = kit.MushroomLitMesh(ForestModels::MushroomIndexOf(prop.Yaw));
        else
            continue;
        // A ring mushroom's yaw tells which note it has, not a side to look at, so all of them are
        // seen from heading 0.
        const Vec3 front = HeadingVector(prop.Kind == PropKind::RingMushroom ? 0 : prop.Yaw);
        // Turned round to face the prop, at night, when a glow shows best.
        Follow(prop.Position + front * away, HeadingOf(-front), 0);
        const std::string name = "forest-" + std::string(NameOf(prop.Kind)) + std::to_string(static_cast<int>(prop.Yaw));
        const Picture dark = Shoot(name + "-dark");
        // Only the shrine's mesh is turned with its prop. What is lit here stays for later rounds,
        // but then it is in both pictures and doesn't count as a change.
        kit.Spawn(World.Create("Lit"), lit->Name, lit, prop.Position, Euler(0, prop.Kind == PropKind::EnchantShrine ? prop.Yaw : 0, 0), One);
        const Picture shining = Shoot(name + "-lit");
        int brighter = 0;
        // Both pictures have the same view, so pixels can be compared one by one. A rise of more
        // than 30 in green counts as lit.
        for (size_t i = 0; i < dark.Pixels.size(); ++i)
            brighter += shining.Pixels[i].G > dark.Pixels[i].G + 30;
        // 800 of 1,440,000 pixels are enough, since a mushroom covers little of the screen.
        EXPECT_GT(brighter, 800) << name;
    }
}

TEST_F(Valley, ShowsWhatStandsAroundThePlaza)
{
    // Taken from the layout, so these two views follow when the gate or the brook is moved.
    const Vec3 RaceGate = ForestModels::RaceGateFrame().At, Brook = ValleyLayout::Brook[1];
    const struct
    {
        const char* Name;
        Vec3 From, To;
    } views[] = {
        {"farm", {-14, 5, -52}, {-45, 0, -62}}, {"pen", {-40, 4, -60}, {-110, 0, -60}}, {"trails", {-30, 2.5f, 47}, {-40, 1.5f, 45}},
        {"sell", {31, 2.5f, 43}, {40, 1.5f, 45}}, {"fuse", {-14, 2.5f, 60}, {-22, 1.5f, 62}}, {"index", {22, 3.5f, 54}, {22, 3.2f, 62}},
        {"frog", {44, 2.5f, 47}, {51, 1, 46}}, {"altar", {-29, 3, 63}, {-36, 1, 66}}, {"boss", {29, 2.5f, 64}, {36, 1.7f, 66}},
        {"experiments", {43, 2.5f, 60}, {50, 1.7f, 62}}, {"lab", {-42, 2.5f, 60}, {-50, 1.7f, 62}}, {"mouth", {10, 6, -70}, {-10, 3, -110}},
        {"koi", {-72, 6, 1105}, {-100, 0, 1125}}, {"statue", {-20, 5, 1320}, {-48, 7, 1340}},
        {"portal", {-44, 3, 18}, {-56, 2.5f, 24}}, {"race", {RaceGate.x + 4, 4, RaceGate.z - 11}, RaceGate + Vec3(0, 3, 0)},
        {"brook", {Brook.x + 8, 5, Brook.z - 10}, Brook}, {"glade", {-20, 3, 1585}, {0, 4, 1610}},
    };
    for (const auto& view : views)
    {
        // Aims from one point at the other, so the thing to be seen ends up in the middle of the
        // picture.
        LookFrom(view.From, LookRotation(view.To - view.From));
        // Something stands in the middle: more than ground and sky.
        const Picture picture = Shoot(std::string("detail-") + view.Name);
        // Only a window of 500 x 300 pixels round the middle counts, so scenery at the edges can't
        // make up for a missing object.
        std::set<uint32_t> middle;
        for (int y = 300; y < 600; ++y)
            for (int x = 550; x < 1050; ++x)
                middle.insert(picture.At(x, y).Packed());
        EXPECT_GT(middle.size(), 150u) << view.Name;
    }
}

TEST_F(Valley, TheHillTakesItsFormOnBothSidesAtOnce)
{
    // Two points low in the picture, on the ground to the left and right of the path, at equal
    // distances from the middle.
    constexpr int Left = 300, Right = 1300, Ground = 200;
    const auto shoot = [&](HillForm form)
    {
        Art.SetHillForm(form);
        Follow({0, 0, 1400}, 0);
        return Shoot("hill-" + std::to_string(static_cast<int>(form)));
    };
    // The three are shot in this order, with the same view, so only the form of the hill differs.
    const Picture light = shoot(HillForm::Light), shadow = shoot(HillForm::Shadow), merged = shoot(HillForm::Merged);
    // The limits leave a gap: light ground is above 400 and shadow ground below 330, so neither
    // can pass for the other.
    EXPECT_GT(Brightness(light, Left, Ground), 400);
    EXPECT_GT(Brightness(light, Right, Ground), 400);
    EXPECT_LT(Brightness(shadow, Left, Ground), 330);
    EXPECT_LT(Brightness(shadow, Right, Ground), 330);
    // Merged is light on the left and dark on the right.
    EXPECT_GT(Brightness(merged, Left, Ground), Brightness(merged, Right, Ground) + 150);
    // Going back to Light must leave nothing of the other forms behind, down to the last pixel.
    EXPECT_EQ(shoot(HillForm::Light).Pixels, light.Pixels);
}

TEST_F(Valley, ComesBackAsItWasFromTheDimension)
{
    Art.SetCurtain(1);
    Follow({0, 0, 200}, 0);
    const Picture before = Shoot("curtain");
    // An x of 2150 lies in the dimension, and going there is enough to switch the art over.
    Follow({2150, 0, 110}, 0);
    EXPECT_TRUE(Art.InDimension());
    EXPECT_EQ(Art.FarClipNow(), DimensionArt::FarClip);
    EXPECT_GT(ColoursOf(Shoot("dimension")).size(), 100u);
    Follow({0, 0, 200}, 0);
    EXPECT_FALSE(Art.InDimension());
    const Picture after = Shoot("curtain");
    // But for the curtain's shimmer
    int changed = 0;
    // Small changes, up to 12 in green, are let through, and fewer than 1000 of 1,440,000 pixels
    // may change by more.
    for (size_t i = 0; i < before.Pixels.size(); ++i)
        changed += std::abs(before.Pixels[i].G - after.Pixels[i].G) > 12;
    EXPECT_LT(changed, 1000);

    // The eye stays where it is, so only the curtain can make the next picture differ.
    Art.SetCurtain(-1);
    const Picture open = Shoot("open");
    EXPECT_NE(open.Pixels, after.Pixels);
}

TEST_F(Valley, AFarmShowsWhoseItIs)
{
    const PlotSpec& plot = ValleyLayout::Plot(3);
    // Stands 9 outside the gate and 3 above it, looking in.
    const Vec3 eye = plot.Gate - plot.Inward * 9.0f + Vec3(0, 3, 0);
    const auto shoot = [&](const PlotLook& look)
    {
        Art.SetPlot(3, look);
        LookFrom(eye, LookRotation(plot.Gate + Vec3(0, 1.5f, 0) - eye));
        // No time passes in this frame, so nothing animated can make two pictures of the same look
        // differ.
        World.Frame(0);    // farms are built at the end of a frame
        return GraphicsDevice::ReadScreen().Pixels;
    };
    // Owned, mine and locked have the same incubators, so any difference comes from the one flag
    // that was changed.
    const auto free = shoot({}), owned = shoot({.Owned = true, .Incubators = 3}), mine = shoot({.Owned = true, .Mine = true, .Incubators = 3}),
               locked = shoot({.Owned = true, .Locked = true, .Incubators = 3});
    EXPECT_NE(free, owned);
    EXPECT_NE(owned, mine);
    EXPECT_NE(owned, locked);
    // Shown again after the others, the same look must give the same pixels.
    EXPECT_EQ(shoot({.Owned = true, .Incubators = 3}), owned);
    // There is no farm 8: setting it does nothing, and asking for it gives the default look.
    Art.SetPlot(8, {.Owned = true});
    EXPECT_EQ(Art.LookOf(8), PlotLook());
}

TEST_F(Valley, LanternsLightTheirSurroundingsAtNight)
{
    const auto shoot = [&](bool lit)
    {
        Follow({-9.5f, 0, 40}, 0, 0);
        // At daylight 0, Follow has just put the lanterns on. This sets them as asked, and the
        // camera is updated again so that the change takes hold before the picture.
        Art.SetDaylight(0, lit);
        Art.UpdateCamera(Eye->Owner().Position());
        return Shoot(lit ? "lit" : "unlit");
    };
    const Picture dark = shoot(false), lit = shoot(true);
    int warmer = 0;
    // Lantern light is warm, so it is looked for in red. More than 20000 pixels is about 1.4% of
    // the picture, more than the lamps themselves would need.
    for (size_t i = 0; i < lit.Pixels.size(); ++i)
        warmer += lit.Pixels[i].R > dark.Pixels[i].R + 20;
    EXPECT_GT(warmer, 20000);
}

TEST_F(Valley, TheSidesAreBuiltAroundWhoeverLooks)
{
    SidesView& sides = Art.Sides();
    // The first look at this place counts as a jump: with nothing built here yet, the limit per
    // frame doesn't apply.
    Follow({700, 0, 500}, 90);
    EXPECT_GT(sides.BuiltLastFrame(), 2) << "after a jump all in sight must stand at once";
    const int live = sides.LiveChunks();
    // Forty steps of 20, each a frame of its own. No step may build more than the limit, or
    // running would stutter.
    for (float x = 700; x < 1500; x += 20)    // running: little by little
    {
        Follow({x, 0, 500}, 90);
        EXPECT_LE(sides.BuiltLastFrame(), SidesView::BuildsPerFrame);
    }
    // After 800 units, chunks that were kept would have piled up; less than twice the first count
    // shows that they are dropped.
    EXPECT_LT(sides.LiveChunks(), 2 * live) << "what lies behind must go";

    // Nobody sees more than what is ahead.
    Art.SetView(Euler(0, 90, 0), 60, 16.0f / 9);
    // The same place is used for both directions, so the number of copies drawn depends on the
    // view alone.
    Art.UpdateCamera({900, 3, 500});
    const int ahead = sides.CopiesDrawn();
    Art.SetView(Euler(90, 0, 0), 60, 16.0f / 9);    // straight down: no heading, no culling
    Art.UpdateCamera({900, 3, 500});
    EXPECT_LT(ahead, sides.CopiesDrawn());
    // Without this, culling everything would pass as well.
    EXPECT_GT(ahead, 0);
}

}
