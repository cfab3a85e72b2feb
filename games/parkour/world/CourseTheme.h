#pragma once

#include "games/parkour/logic/course/CourseLayout.h"
#include "platform/scenery/Scenery.h"
#include "platform/scenery/Sky.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Parkour
{

using namespace Logic;
using Platform::PrimitiveType;
using Platform::Scenery;
using Platform::ZuvoMaterials::Glow;
using Platform::ZuvoMaterials::Lit;

/// How a course is dressed: its containers, towers and ruins, what its platforms hang from, what its arms are, and what stands
/// around it. Nothing of it is solid. Each kind of decor has a class of its own in `themes/`.
class CourseTheme
{
public:
    static std::unique_ptr<CourseTheme> For(const CourseLayout& course);
    virtual ~CourseTheme() = default;

    /// A block of the course that is no plain deck.
    virtual void AddBlock(Scenery& to, const StaticBlock& block) = 0;
    /// What a moving platform carries along, relative to its centre.
    virtual void AddFittings(Scenery&, const MovingPlatform&) const {}
    /// Relative to the pivot, pointing along +x.
    virtual void AddArm(Scenery& to, const Sweeper& arm) const = 0;
    virtual void AddScenery(Scenery& to) = 0;
    /// The dome too.
    virtual void AddSkyline(Platform::Sky& sky) const = 0;

    /// Has lamps.
    static bool IsWide(const StaticBlock& block) { return block.Size.x >= 8.0f; }

    static constexpr Color PolePurple = Color::Hex(0x2B2140);
    /// 2.5 m high.
    void AddLamp(Scenery& to, const Vec3& floor, const Color& pole, const Color& glow, PrimitiveType shape, float size);

    /// Where light comes from.
    std::vector<Vec3> Lanterns;
    const Color LanternLight;
    /// What the air is full of, down where the clouds are.
    const Color Haze;
    /// Some tiles of the decks have a touch of it.
    const Color Accent;

protected:
    CourseTheme(const CourseLayout& course, uint32_t lanternLight, uint32_t haze, uint32_t accent)
        : LanternLight(Color::Hex(lanternLight)), Haze(Color::Hex(haze)), Accent(Color::Hex(accent)), Course(course), Look(course.Look)
    {
    }

    /// One at each side of a block.
    void AddSideLamps(Scenery& to, const StaticBlock& block, const Color& pole, const Color& glow, PrimitiveType shape, float size);
    /// A skyline from -6 to 6, once in each direction.
    static void AddAllRound(Platform::Sky& sky, const std::shared_ptr<Mesh>& skyline, const Color& tint);
    /// Calls it for the four corners of the first deck and of the one under the finish, `inset` metres from both edges.
    template <typename Call>
    void ForEachCorner(float inset, const Call& call) const
    {
        for (const StaticBlock* deck : {&Course.Blocks.front(), &Course.DeckUnder(Course.Finish())})
            for (const float x : {-1.0f, 1.0f})
                for (const float z : {-1.0f, 1.0f})
                    call(Vec3(deck->Center.x + x * (deck->Size.x * 0.5f - inset), deck->Top(), deck->Center.z + z * (deck->Size.z * 0.5f - inset)));
    }

    const CourseLayout& Course;
    const CourseLook& Look;
};

// Each in the file of its name
std::unique_ptr<CourseTheme> MakeCarnivalTheme(const CourseLayout& course);
std::unique_ptr<CourseTheme> MakeHarborTheme(const CourseLayout& course);
std::unique_ptr<CourseTheme> MakeClockworkTheme(const CourseLayout& course);
std::unique_ptr<CourseTheme> MakeFrostTheme(const CourseLayout& course);
std::unique_ptr<CourseTheme> MakeJungleTheme(const CourseLayout& course);

}
