#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/session/ThiefBody.h"
#include "games/quillnap/views/EggViews.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

using namespace SparkColours;

constexpr float Range = 120, NetRange = 4;
constexpr float FlyOffSeconds = 3, SwingSeconds = 0.6f;
constexpr int Count = ButterflyBloom::Count, Kinds = 3;
constexpr float Size = 1.7f;    // of the model: they are to be found from afar
constexpr size_t MostSwings = 8;

/// The swarm of the butterfly bloom, which flies off when it ends, and the nets that players catch it with.
class ButterflyView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        const bool on = Room.ButterfliesOn();
        if (!on && _on)
            _endedAt = now.Time;
        _on = on;
        if (on)
            Flutter(now);
        else if (now.Time - _endedAt < FlyOffSeconds)
            FlyOff(now);
        Swings(now);
    }

    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        if (e.Kind != EggEventKind::ButterflyCaught)
            return;
        Stage.Bursts.Throw(e.Point() + Up * 1.2f, {Sky, 12, 2, 0.7f, 0.08f, -1}, Range);
        if (_swings.size() == MostSwings)
            _swings.erase(_swings.begin());
        _swings.push_back({e.Who(), now.Time});
    }

private:
    struct Swing
    {
        uint64_t Player;
        float Start;
    };

    void Flutter(const Moment& now)
    {
        const double since = now.Now - Room.ButterfliesFrom;
        const Vec3 viewer = now.Viewer();
        bool inReach = false;
        for (int i = 0; i < Count; ++i)
        {
            _here[i] = i < Room.Butterflies.Count() && Room.Butterflies[i].Here();
            if (!_here[i])
                continue;
            const ButterflyNet& net = Room.Butterflies[i];
            const Vec3 at = _last[i] = net.PositionAt(since);
            if (now.InValley() && now.Sees(at, Range))
                DrawOne(i, at, net.PositionAt(since + 0.08) - at, 1, now.Time);
            inReach = inReach || DistanceXZ(at, viewer) < NetRange;
        }
        if (inReach && now.Farm && now.Farm->Net && std::ranges::find(_swings, now.Me->ObjectId(), &Swing::Player) == _swings.end())
            Net(*now.Me, Euler(-55 + 4 * std::sin(3 * now.Time), 10, 0));
    }

    /// Up and away, each its own way.
    void FlyOff(const Moment& now)
    {
        const float age = now.Time - _endedAt, rise = age * (2 * age + 2.5f);
        for (int i = 0; i < Count; ++i)
        {
            const uint32_t hash = ArtHash::Of(i, 5, 1213);
            const Vec3 way(0.6f * ArtHash::Sway(hash, 0), 1, 0.6f * ArtHash::Sway(hash, 1));
            if (_here[i] && now.Sees(_last[i] + way * rise, Range))
                DrawOne(i, _last[i] + way * rise, way, 1 - age / FlyOffSeconds, now.Time);
        }
    }

    void DrawOne(int i, const Vec3& at, const Vec3& way, float size, float t)
    {
        const Quat facing = LookRotation({way.x, 0, way.z});
        const float scale = Size * std::max(size, 0.05f), wings = 0.18f + 0.82f * std::abs(std::sin(1.7f * i + 13 * t));
        _kinds[i % Kinds]->Add(at, facing * Euler(-8, 0, 8 * std::sin(2 * t + i)), {scale * wings, scale, scale});
        if (const float twinkle = Wrap(0.37f * i + 0.6f * t, 1) / 0.08f; twinkle < 1)
            _twinkles[i % Kinds]->Add(at - facing * Forward * 0.15f, Euler(45, 120 * t, 45), Vec3(0.05f * scale * (1 - twinkle)));
    }

    void Swings(const Moment& now)
    {
        std::erase_if(_swings, [&](const Swing& s) { return now.Time - s.Start > SwingSeconds; });
        for (const Swing& swing : _swings)
            if (const EggAgent* a = EggAgent::ById(swing.Player))
            {
                const float part = SmoothStep(0, 1, (now.Time - swing.Start) / SwingSeconds);
                Net(*a, Euler(-80 + 100 * part, -40 + 90 * part, -10 + 40 * part));
            }
    }

    void Net(const EggAgent& a, const Quat& turn) { _net.Add(ThiefBody::Hand(a), ThiefBody::Facing(a) * turn, One); }

    bool _on = false;
    float _endedAt = -10.0f;
    std::array<Vec3, Count> _last;        // where each was while they were here
    std::array<bool, Count> _here{};
    std::vector<Swing> _swings;           // oldest first
    std::array<InstanceSet*, Kinds> _kinds{&Stage.Set(Kit.ButterflyMesh(0)), &Stage.Set(Kit.ButterflyMesh(1)), &Stage.Set(Kit.ButterflyMesh(2))};
    std::array<InstanceSet*, Kinds> _twinkles{&Stage.Gems(Sky), &Stage.Gems(Lilac), &Stage.Gems(Candle)};
    InstanceSet& _net = Stage.Set(Kit.NetMesh());
};

const bool Joined = EggViews::Join<ButterflyView>();

}

}
