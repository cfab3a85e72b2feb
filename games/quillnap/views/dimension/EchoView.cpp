/*
 * Shows the ghost dog and the memories still to be found, and throws sparks for the events about
 * them. `Draw` works out poses anew in each frame from the clock, the farm and the players nearby.
 * `OnEvent` draws no model: it throws bursts and moves two deadlines, `_happyUntil` and
 * `_howlsUntil`, which `Echo` compares with the clock in later frames. The memories share their
 * spots and their glow with both halves of the view.
 */
#include "games/quillnap/art/DimensionModels.h"
#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/views/EggViews.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

using namespace SparkColours;

constexpr float EchoRange = 80, MemoryRange = 60;
constexpr float NoticeRange = 9, NeckTurn = 55;    // metres, degrees
constexpr float HappyFor = 6, HowlsFor = 2.4f, HappyForEgg = 12, HowlsForEgg = 3;    // seconds

/// The ghost of a lost dog, which looks at whoever comes near, and the five things it remembers for players to find.
class EchoView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        // Without a farm nobody's finds are known, so the loop ends at once. A memory shows only
        // while this farm lacks it, and only on its own side: those of the main space in the
        // valley, the others outside it.
        for (int i = 0; now.Farm && i < EchoRules::MemoryCount; ++i)
            if (!now.Farm->HasMemory(i) && (EchoRules::SpaceOf(i) == EggSpace::Main) == now.InValley())
                Memory(i, now);
        if (now.Space == EggSpace::Dimension && now.Sees(DimensionLayout::EchoSpot, EchoRange, 3))
            Echo(now);
    }

    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        if (e.Kind == EggEventKind::MemoryFound)
        {
            // The number comes with the event and is an index into `_spots`, so it is checked
            // first. The joy below doesn't need it.
            if (e.Which() >= 0 && e.Which() < EchoRules::MemoryCount)
                Stage.Bursts.Throw(_spots[e.Which()] + Up * 0.8f, {{Ghost, 20, 2.6f, 1.2f, 0.12f, 0.3f}, {Candle, 10, 2, 1, 0.1f, 0.3f}}, EchoRange);
            // Deadlines instead of flags: the mood ends by itself, with no second event to clear
            // it.
            _happyUntil = now.Time + HappyFor;
            if (e.Progress() >= EchoRules::MemoryCount)
                _howlsUntil = now.Time + HowlsFor;
        }
        else if (e.Kind == EggEventKind::EchoEgg)
        {
            _howlsUntil = now.Time + HowlsForEgg;
            _happyUntil = now.Time + HappyForEgg;
            Stage.Bursts.Throw(DimensionLayout::EchoSpot + Up, {Ghost, 24, 3, 1.4f, 0.13f, 0.2f}, EchoRange);
        }
    }

private:
    void Memory(int i, const Moment& now)
    {
        if (!now.Sees(_spots[i], MemoryRange))
            return;
        // `rise` runs from 0 to 1 every 2.5 seconds (1 / 0.4). The share of `i` keeps the memories
        // from moving in step.
        const float t = now.Time, rise = Wrap(0.4f * t + 0.23f * i, 1);
        const Vec3 at = _spots[i] + Up * (0.75f + 0.08f * std::sin(1.6f * t + i));
        const bool flat = i == EchoRules::MemoryCount - 1;    // the photo stands upright
        Stage.Set(Kit.MemoryMesh(i)).Add(at, Euler(flat ? 0 : 15, 40 * t + 70 * i, 0), Vec3(1.4f));
        _glows.Add(at, now.Eye.Turn, Vec3(1.3f + 0.12f * std::sin(2.6f * t + i)));
        // The sine makes the splinter's size 0 at both ends of `rise` and 0.06 in the middle, so
        // its jump back to the start isn't seen.
        _pale.Add(at + EggModels::Around(7 * rise + i, 0.3f, rise - 0.2f), Euler(45, 90 * t, 45), Vec3(0.06f * std::sin(rise * Pi)));
    }

    void Echo(const Moment& now)
    {
        const float t = now.Time;
        // Joy from events runs out, but once the farm has been given the egg the dog is happy for
        // good.
        const bool howls = t < _howlsUntil, happy = t < _happyUntil || (now.Farm && now.Farm->EchoEggGiven());
        const std::optional<float> visitor = TurnToVisitor();
        const float look = visitor.value_or(14 * std::sin(0.6f * t));
        // A howl overrides pitch and roll, even with a visitor there; `look` still follows the
        // visitor meanwhile.
        const float pitch = howls ? -40 : visitor ? -8 : 4 * std::sin(0.9f * t), roll = howls ? 0 : 10 * std::sin(0.5f * t);
        const float wag = howls || happy ? 40 * std::sin(16 * t) : 24 * std::sin(7 * t);

        // Head and tail are placed relative to this matrix, so they bob along with the body.
        const Mat4 body = Compose(DimensionLayout::EchoSpot + Up * (0.05f + 0.06f * std::sin(1.8f * t)), Euler(0, _facing, 0), One);
        _body.Add(body);
        _head.Add(body * Compose(DimensionModels::EchoHeadAt, Euler(pitch, look, roll), One));
        _tail.Add(body * Compose(DimensionModels::EchoTailAt, Euler(0, wag, 0), One));
        _glows.Add(DimensionLayout::EchoSpot + Up * 0.6f, now.Eye.Turn, Vec3(2.2f + 0.15f * std::sin(2.3f * t)));

        // True in the frame in which the wrapped time has just started over, since only then is
        // the remainder smaller than the frame's length. At 0.016 seconds a frame, `every(2)`
        // passes about once in 125 frames.
        const auto every = [&](float seconds) { return Wrap(t, seconds) < now.Delta; };
        if (howls && every(0.25f))
            Stage.Bursts.Throw(TransformPoint(body, DimensionModels::EchoHeadAt) + Up * 0.3f, {Ghost, 4, 1, 1.2f, 0.08f, 0.8f});
        if (happy && every(2))
            Stage.Bursts.Throw(DimensionLayout::EchoSpot + Up, {Candle, 3, 0.8f, 1, 0.07f, 0.4f});
    }

    /// How far it turns its head toward the nearest player, in degrees; none while nobody is near.
    std::optional<float> TurnToVisitor() const
    {
        std::optional<float> turn;
        // Starting at the limit does two jobs: players beyond 9 metres never count, and each
        // closer one lowers the bar for the rest.
        float nearest = NoticeRange;
        for (const EggAgent* a : EggAgent::All())
        {
            const Vec3 way = a->Feet() - DimensionLayout::EchoSpot;
            if (const float metres = LengthXZ(way); metres < nearest)
            {
                nearest = metres;
                // Measured from the body's fixed heading. A player 120 degrees to the side gives
                // 55: the head turns as far as the neck allows.
                turn = std::clamp(DeltaAngle(_facing, HeadingOf(way)), -NeckTurn, NeckTurn);
            }
        }
        return turn;
    }

    const std::array<Vec3, EchoRules::MemoryCount>& _spots = DimensionLayout::Current().MemorySpots;
    const float _facing = HeadingOf(PortalRules::IntoDimension - DimensionLayout::EchoSpot);    // to where players arrive
    float _howlsUntil = 0.0f, _happyUntil = 0.0f;
    InstanceSet& _body = Stage.Set(Kit.EchoBodyMesh());
    InstanceSet& _head = Stage.Set(Kit.EchoHeadMesh());
    InstanceSet& _tail = Stage.Set(Kit.EchoTailMesh());
    InstanceSet& _pale = Stage.Gems(Ghost);
    InstanceBatch& _glows = Stage.Glows(Kit.MemoryGlow);
};

// Initialising this constant is what calls `Join` for the class; nothing else here names the view.
const bool Joined = EggViews::Join<EchoView>();

}

}
