/*
 * Draws the pumpkins that can be collected and the giant one, outside the valley only. The small
 * ones come straight from the room's list in each frame. A purchase is an event: `OnEvent` notes
 * its time in `_thudAt`, and `Giant` works out the wobble from it in the frames that follow.
 */
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace SparkColours;

constexpr float SmallRange = 110, GiantRange = 140;
constexpr float WobbleSeconds = 1.2f;
constexpr Vec3 GiantFace{-3.1f, 2.6f, 0};    // it looks west

/// The small pumpkins that are to be collected, and the giant one that sells eggs.
class PumpkinView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        if (now.InValley())
            return;
        Giant(now);
        // Full size until 2 seconds are left, half at 1 second, and at 0 the loop below doesn't
        // run at all.
        const float size = Clamp01(0.5f * static_cast<float>(Room.PumpkinsSecondsLeft()));    // they shrink at the end
        for (int i = 0; size > 0 && i < Room.Pumpkins.Count(); ++i)
            if (Room.Pumpkins[i].Here() && now.Sees(Room.Pumpkins[i].Position(), SmallRange))
                Small(Room.Pumpkins[i].Position(), i, size, now);
    }

    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        if (e.Kind == EggEventKind::PumpkinTaken)
            Stage.Bursts.Throw(e.Point() + Up * 0.4f, {{Orange, 14, 2.4f, 0.8f, 0.12f, -3}, {Candle, 6, 1.8f, 0.7f, 0.1f, -1}}, SmallRange);
        if (e.Kind != EggEventKind::PumpkinEggBought)
            return;
        _thudAt = now.Time;
        Stage.Bursts.Throw(GiantPumpkin::Position() + Up * 3.0f, {{Orange, 26, 4.5f, 1.4f, 0.18f, -4}, {Candle, 14, 3.4f, 1.2f, 0.14f, -3}},
                           GiantRange);
    }

private:
    void Small(const Vec3& at, int i, float size, const Moment& now)
    {
        const float t = now.Time;
        // The index shifts bob and turn, so neighbours don't move in step.
        _small.Add(at + Up * (0.05f + 0.05f * std::sin(2.2f * t + 0.9f * i)), Euler(0, 47 * i + 12 * std::sin(0.8f * t + i), 0), Vec3(size));
        _glows.Add(at + Up * 0.28f, now.Eye.Turn, Vec3(size * (0.9f + 0.1f * std::sin(3 * t + i))));
    }

    void Giant(const Moment& now)
    {
        const Vec3& at = GiantPumpkin::Position();
        if (!now.Sees(at, GiantRange, 8))
            return;
        const float age = now.Time - _thudAt;
        // The wobble fades to under a hundredth of its strength by 1.2 seconds, so cutting it off
        // there doesn't show.
        const float wobble = age < WobbleSeconds ? 0.14f * std::sin(14 * age) * std::exp(-4 * age) : 0;
        // Height gets the opposite sign to width: it grows flatter as it spreads.
        _giant.Add(at, NoRotation, {1 + wobble, 1 - wobble, 1 + wobble});
        // Unlike the small ones' glow, this one keeps a fixed direction, since it belongs to the
        // carved face and not to the camera.
        _glows.Add(at + GiantFace, LookRotation(Right), Vec3(4.2f + 0.3f * std::sin(1.7f * now.Time)));
    }

    // Far enough back that no wobble plays at time 0.
    float _thudAt = -10.0f;
    InstanceSet& _small = Stage.Set(Kit.SmallPumpkinMesh(), ShadowCasting::On);
    InstanceSet& _giant = Stage.Set(Kit.GiantPumpkinMesh(), ShadowCasting::On);
    InstanceBatch& _glows = Stage.Glows(Kit.PumpkinGlow);
};

const bool Joined = EggViews::Join<PumpkinView>();

}

}
