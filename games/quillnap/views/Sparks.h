#pragma once

#include <initializer_list>
#include <span>
#include <vector>

#include "games/quillnap/art/InstanceSet.h"

namespace Zuvo::Games::Quillnap
{

class ViewStage;
struct ViewCone;

/// What a spray is made of: splinters of a colour, or one of a few small models.
struct Grain
{
    enum Shapes : uint32_t { Dust = 1u << 24, Bubble, Gear, Smoke, Shard };

    uint32_t Look = 0;    ///< 0xRRGGBB, or a shape.

    constexpr Grain(uint32_t look) : Look(look) {}
};

/// A short shower of them from one point, up and outward.
struct Spray
{
    Grain Of = 0;
    int Count = 0;
    float Speed = 0;      ///< Metres a second.
    float Life = 0;       ///< Seconds.
    float Size = 0;       ///< Metres, at first.
    float Gravity = 0;    ///< Metres a second²; positive ones rise.
};

/// The colours that things in the valley sparkle in.
namespace SparkColours
{
inline constexpr uint32_t Star = 0xFFD36B, Gold = 0xFFE9A8, Violet = 0xD9A3FF, Pink = 0xFF9AD0, Cyan = 0x7FF6FF, Ice = 0xCFF4FF,
                          Green = 0x7CFF8A, Yolk = 0xFFD24D, Candy = 0xFF7AC8, Mint = 0x9CF0C8, Lilac = 0xE6B8FF, Wisp = 0xCFE8FF,
                          Ghost = 0xBFE4FF, Slime = 0xB8F06A, Sky = 0x8FE3FF, Electric = 0x8FE9FF, Amethyst = 0xB57CFF,
                          Orange = 0xFF9A3A, Candle = 0xFFE08A, Ember = 0xFF6A2E;
}

/// All sprays of the moment. A grain's way follows from its number and its spray's, so only sprays are remembered.
class Sparks
{
public:
    static constexpr int Most = 96;           ///< Sprays at a time; a new one takes the oldest's place.
    static constexpr float Range = 190.0f;    ///< Metres: nobody sees them from farther.

    explicit Sparks(ViewStage& stage) : _stage(stage) { _live.reserve(Most); }

    void Throw(const Vec3& at, std::span<const Spray> sprays, float range = Range);
    void Throw(const Vec3& at, std::initializer_list<Spray> sprays, float range = Range) { Throw(at, std::span(sprays), range); }
    void Throw(const Vec3& at, const Spray& spray, float range = Range) { Throw(at, std::span(&spray, 1), range); }

    /// Before the frame's first spray.
    void LookFrom(const ViewCone& eye, float time);
    void Draw();

private:
    struct Live
    {
        Vec3 At;
        float Start;
        Spray What;
        int Seed;
        InstanceSet* Set;
    };

    InstanceSet& SetOf(Grain grain);

    ViewStage& _stage;
    std::vector<Live> _live;    // oldest first
    Vec3 _eye{0.0f};
    float _time = 0.0f;
    int _thrown = 0;
};

}
