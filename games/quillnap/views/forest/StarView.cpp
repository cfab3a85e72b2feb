/*
 * Draws the room's shooting stars from their networked state: Draw asks each StarNet whether it is
 * falling or lying and hands it to the matching method, which computes place and size from the
 * time alone. Landing and taking arrive as events and throw sparks; a landing also leaves a Shock,
 * the one thing this view remembers between frames. The index of a star goes into its phases and
 * its hash, so that several stars do not move in step.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/views/EggViews.h"
#include "games/quillnap/views/valley/Places.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace SparkColours;

constexpr float Range = 260, FallRange = 600;
constexpr Vec2 Sky0(90, 120);             // metres out and up: where a star comes from
constexpr float StreakLength = 45, StreakWidth = 1.6f, BeamHeight = 14;
constexpr double FadeSeconds = 5;
constexpr size_t MostShocks = 4;

/// Shooting stars: they fall with a streak, land in a ring of light, and lie glowing until somebody takes them.
class StarView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        for (int i = 0; now.InValley() && i < Room.Stars.Count(); ++i)
        {
            const StarNet& star = Room.Stars[i];
            const StarState state = star.StateAt(now.Now);
            if (state == StarState::Lying && now.Sees(star.Position(), Range, BeamHeight))
                Lying(star, i, now);
            else if (state == StarState::Falling)
                Falling(star, i, now);
        }
        // A ring lives for one second and grows from 0.5 to 5 in width over that time. Rings are
        // finished off even when the player has left the valley, since this loop does not test for
        // it.
        std::erase_if(_shocks, [&](const Shock& s) { return now.Time - s.Start > 1; });
        for (const Shock& shock : _shocks)
        {
            const float width = 0.5f + 4.5f * (now.Time - shock.Start);
            _rings.Add(shock.At, NoRotation, {width, 1, width});
        }
    }

    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        if (e.Kind == EggEventKind::StarLanded)
        {
            Stage.Bursts.Throw(e.Point() + Up * 0.5f, {Candle, 24, 4.5f, 1.2f, 0.16f, -3}, Range);
            // Landings are appended in order, so the front one is the oldest and makes room for
            // the new ring.
            if (_shocks.size() == MostShocks)
                _shocks.erase(_shocks.begin());
            _shocks.push_back({e.Point() + Up * 0.05f, now.Time});
        }
        else if (e.Kind == EggEventKind::StarTaken)
        {
            Stage.Bursts.Throw(e.Point() + Up * 0.6f, {Candle, 20, 3, 1, 0.14f, -2}, Range);
            if (const std::optional<Vec3> head = Places::OverHeadOf(e.Who()))
                Stage.Bursts.Throw(*head, {Candle, 12, 2, 0.9f, 0.1f, -2}, Range);
        }
    }

private:
    struct Shock
    {
        Vec3 At;
        float Start;
    };

    void Lying(const StarNet& star, int i, const Moment& now)
    {
        // Falls from 1 to 0 over the last five seconds before the star goes: with 2.5 s to go it
        // is 0.5. The division is done in double and the result narrowed afterwards.
        const float t = now.Time, left = Clamp01(static_cast<float>((star.GoneAt() - now.Now) / FadeSeconds));
        const Vec3 at = star.Position() + Up * (0.6f + 0.12f * std::sin(2.4f * t + i));
        // The star keeps at least a twentieth of its size until its state changes, while the beam
        // may shrink to nothing.
        const float size = (1 + 0.1f * std::sin(5 * t + i)) * std::max(left, 0.05f), beam = (0.7f + 0.08f * std::sin(3 * t + i)) * left;
        _stars.Add(at, Euler(0, 70 * t + 40 * i, 0), Vec3(size));
        _glows.Add(at, now.Eye.Turn, Vec3(2.6f * size));
        _beams.Add(star.Position(), NoRotation, {beam, BeamHeight, beam});
        if (const float glint = Wrap(0.8f * t + 0.31f * i, 1) / 0.12f; glint < 1)
            _gold.Add(at + EggModels::Around(3.5f * t + 1.6f * i, 0.45f, 0.1f), Euler(45, 120 * t, 45), Vec3(0.09f * (1 - glint) * left));
    }

    /// All players see it come from the same side.
    static Vec3 StartOf(const StarNet& star, int i)
    {
        // The landing time in tenths of a second, so 12.34 s gives 123. It goes into the hash with
        // the index, which lets the next star in the same slot come from another side without
        // sending a direction. The mask keeps the number from being negative when it is narrowed
        // to int.
        const int moment = static_cast<int>(static_cast<int64_t>(star.LandsAt * 10) & 0x7FFFFFFF);
        return star.Position() + EggModels::Around(2 * Pi * ArtHash::Unit(ArtHash::Of(i, moment, 1223)), Sky0.x, Sky0.y);
    }

    void Falling(const StarNet& star, int i, const Moment& now)
    {
        const float share = star.FallShare(now.Now);
        // Squaring the share makes the star speed up: halfway through its time it has covered a
        // quarter of its path. It ends 0.6 m up, the height about which a lying star bobs, so
        // landing causes no great jump.
        const Vec3 start = StartOf(star, i), at = Zuvo::Lerp(start, star.Position() + Up * 0.6f, share * share);
        if (!now.Eye.Near(at, FallRange))
            return;
        _stars.Add(at, Euler(0, 400 * now.Time, 0), Vec3(1.3f));
        _glows.Add(at, now.Eye.Turn, Vec3(4));
        // Back along its way, its flat side to the camera
        const Vec3 back = start - at, along = Normalize(back), toEye = now.Eye.At - at;
        // Takes from the direction to the eye the part that runs along the path. What is left
        // stands at right angles to the streak and turns its flat side as far to the camera as it
        // can.
        Vec3 across = toEye - along * glm::dot(toEye, along);
        // When the star flies straight at or away from the camera, nothing is left to aim by. The
        // path is steep, 120 m down for 90 m across, so its cross product with Right is not zero.
        if (glm::dot(across, across) < 1e-4f)
            across = glm::cross(along, Right);
        // The streak reaches back no farther than the starting point, so it grows as the fall
        // begins; up to half a metre it is left out.
        if (const float length = std::min(glm::length(back), StreakLength); length > 0.5f)
            _streaks.Add(at, LookRotation(across, along), {StreakWidth, length, 1});
    }

    std::vector<Shock> _shocks;    // oldest first
    InstanceSet& _stars = Stage.Set(Kit.StarMesh());
    InstanceSet& _gold = Stage.Gems(Candle);
    InstanceBatch& _glows = Stage.Glows(Kit.WispGlow);
    InstanceBatch& _beams = Stage.Batch(Kit.TubeMesh(), Kit.StarLight, 16);
    InstanceBatch& _streaks = Stage.Batch(Kit.StreakMesh(), Kit.StarLight, 60);
    InstanceBatch& _rings = Stage.Batch(Kit.RingMesh(), Kit.Shock, 6);
};

const bool Joined = EggViews::Join<StarView>();

}

}
