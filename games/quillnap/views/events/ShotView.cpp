#include "games/quillnap/session/LocalShots.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float StartRange = 190, LandRange = 240;
constexpr size_t MostShots = 24, MostSplats = 16;
constexpr float SplatSeconds = 2.2f, SplatFades = 0.6f;    // the second is the end of the first
constexpr float SameShot = 3;                              // metres between where a shot was drawn to and where it splashed
constexpr uint32_t Jam = 0xC23455, Cream = 0xFFF3E8;

/// Jam out of slingshots: flying, bursting on what it hits, sticking to the ground where it hits nothing. The blaster's jam has
/// cream on it.
class ShotView final : public EggView
{
public:
    explicit ShotView(ViewStage& stage) : EggView(stage)
    {
        _shots.reserve(MostShots);
        _splats.reserve(MostSplats);
    }

    void OnShot(const ShownShot& shot, const Moment& now) override
    {
        if (shot.Flown)
        {
            for (Shot& flying : _shots)
                flying.Splashes |= glm::distance(flying.To, shot.To) < SameShot;
            return;
        }
        if (!now.Eye.Near(shot.From, StartRange) && !now.Eye.Near(shot.To, StartRange))
            return;
        if (_shots.size() == MostShots)
            _shots.erase(_shots.begin());
        _shots.push_back({shot.From, shot.To, now.Time, LocalShots::FlightSeconds(glm::distance(shot.From, shot.To)), shot.Hit, shot.Splashed,
                          shot.Cream || shot.Splashed});
    }

    void Draw(const Moment& now) override
    {
        std::erase_if(_shots, [&](const Shot& shot)
        {
            const float way = (now.Time - shot.Start) / shot.Flight;
            way < 1 ? Fly(shot, way, now.Time) : Land(shot, now);
            return way >= 1;
        });
        std::erase_if(_splats, [&](const Splat& splat) { return now.Time - splat.Start > SplatSeconds; });
        for (const Splat& splat : _splats)
        {
            const float age = now.Time - splat.Start, left = std::min((SplatSeconds - age) / SplatFades, 1.0f);
            const float size = std::max((0.6f + 0.5f * Clamp01(age / 0.12f)) * left, 0.01f);
            _splatModels.Add(splat.At, Euler(0, splat.Yaw, 0), {size, 1, size});
        }
    }

private:
    struct Shot
    {
        Vec3 From, To;
        float Start, Flight;    ///< Seconds.
        bool Hits, Splashes, Creamy;

        Vec3 At(float way) const
        {
            const float rise = 0.12f * glm::distance(From, To) + 0.6f;
            return Zuvo::Lerp(From, To, way) + Up * (rise * std::sin(Pi * way));
        }
    };
    struct Splat
    {
        Vec3 At;
        float Start, Yaw;
    };

    void Fly(const Shot& shot, float way, float time)
    {
        const float wobble = 1 + 0.12f * std::sin(40 * time + shot.Start);
        _blobs.Add(shot.At(way), LookRotation(shot.To - shot.From) * Euler(Wrap(400 * time, 360), 0, 0), {wobble, 1 / wobble, wobble});
        if (!shot.Creamy)
            return;
        for (int i = 1; i <= 2; ++i)
            _cream.Add(shot.At(std::max(way - 0.07f * i, 0.0f)), Euler(Wrap(300 * time + 70 * i, 360), 40 * i, 0), Vec3(0.1f - 0.025f * i));
    }

    void Land(const Shot& shot, const Moment& now)
    {
        if (!now.Eye.Near(shot.To, LandRange))
            return;
        const Spray drops = shot.Hits ? Spray{Jam, 12, 3.2f, 0.7f, 0.12f, -9} : Spray{Jam, 8, 2.4f, 0.7f, 0.12f, -9};
        Stage.Bursts.Throw(shot.To, drops, LandRange);
        if (shot.Splashes)
        {
            Stage.Bursts.Throw(shot.To, {{Jam, 22, 6.5f, 0.8f, 0.16f, -7}, {Cream, 12, 4.5f, 0.7f, 0.14f, -6}}, LandRange);
            Stage.Waves.Spread(Vec3(shot.To.x, std::max(shot.To.y - 0.08f, 0.0f), shot.To.z), 0.3f, 3, Kit.Shock, now.Time);
        }
        if (shot.Hits)
            return;
        if (_splats.size() == MostSplats)
            _splats.erase(_splats.begin());
        _splats.push_back({{shot.To.x, 0.01f, shot.To.z}, now.Time, Wrap(37 * shot.To.x + 13 * shot.To.z, 360)});
    }

    // Oldest first
    std::vector<Shot> _shots;
    std::vector<Splat> _splats;
    InstanceSet& _blobs = Stage.Set(Kit.JamBlobMesh());
    InstanceSet& _splatModels = Stage.Set(Kit.SplatMesh());
    InstanceSet& _cream = Stage.Gems(Cream);
};

const bool Joined = EggViews::Join<ShotView>();

}

}
